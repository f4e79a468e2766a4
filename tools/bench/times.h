// Takes the time of what is done, and prints a line about it.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>

template <class Work>
double milliseconds(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// What a user may wait for one of several steps, with room for a machine that does other things too.
inline constexpr double longestStep = 150; // ms

// work(i), with the mean and the worst of several times. `atMost`: milliseconds that the mean may take, in a plan of
// 4,000 flats. `more`: megabytes of something, for the end of the line, and how many these may be.
template <class Work>
void measure(const char *what, int times, Work work, double atMost = 0, const std::function<double()> &more = {},
             const char *of = "", double mostMore = 0) {
    double sum = 0, worst = 0;
    for (int i = 0; i < times; ++i) {
        const double time = milliseconds([&] { work(i); });
        sum += time;
        worst = std::max(worst, time);
    }
    std::printf("  %-44s %10.3f ms", what, sum / times);
    if (atMost) std::printf("%s at most %4.0f", sum / times > atMost ? " !" : "  ", atMost);
    if (times > 1) std::printf("   worst %8.1f%s", worst, worst > std::max(longestStep, 2 * atMost) ? " !" : "  ");
    if (const double mb = more ? more() : 0) {
        std::printf("  %s%8.1f MB %s", mostMore && mb > mostMore ? "!" : " ", mb, of);
        if (mostMore) std::printf(", at most %.0f", mostMore);
    }
    std::printf("\n");
    std::fflush(stdout);
}
