// What a file holds is made by all cores, and goes into the drawing piece after piece: while some pieces are taken, the
// next ones are being made.
#pragma once

#include <QtConcurrent>
#include <span>
#include <vector>

namespace engine::files {

// make(Piece &) in any order; take(Piece &) in theirs, until it says false. freely(const Piece &): whether others may
// be made while that one is taken.
template <class Piece, class Make, class Take, class Freely = bool (*)(const Piece &)>
void makeAhead(std::vector<Piece> &pieces, Make make, Take take, Freely freely = [](const Piece &) { return true; }) {
    struct Batch {
        std::span<Piece> pieces{};
        QFuture<void> done{};
        ~Batch() { // they must not outlive what they work on, also when the user wants no more
            done.cancel();
            try {
                done.waitForFinished();
            } catch (...) {
            }
        }
    } next;
    std::span<Piece> left = pieces;
    const auto start = [&] {
        next.pieces = left.first(std::min(left.size(), 4 * std::size_t(QThread::idealThreadCount())));
        left = left.subspan(next.pieces.size());
        next.done = QtConcurrent::map(next.pieces.begin(), next.pieces.end(), make);
    };
    start();
    while (!next.pieces.empty()) {
        next.done.waitForFinished();
        const std::span<Piece> now = next.pieces;
        const auto free = std::find_if_not(now.rbegin(), now.rend(), freely).base();
        for (auto piece = now.begin();; ++piece) {
            if (piece == free) start();
            if (piece == now.end()) break;
            if (!take(*piece)) return;
        }
    }
}

} // namespace engine::files
