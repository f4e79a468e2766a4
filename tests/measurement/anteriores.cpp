// What a room that is measured again keeps: each new face follows one that was there.
#include "anteriores.h"

#include <gmock/gmock.h>

using namespace medicion;

TEST(Anteriores, EachFaceFollowsOne) {
    struct Case {
        std::vector<double> before, now;
        std::vector<int> follow; // the place of each new one's forerunner
    };
    for (const auto &[before, now, follow] : std::vector<Case>{
             {{3.5, 4.5}, {3.5, 5.5}, {0, 1}},         // one is longer
             {{3.5, 4.5}, {4.4, 4.5}, {0, 1}},         // and now nearly as long as the other
             {{3.5, 4.5}, {4.5, 5.5}, {1, 0}},         // or longer than that
             {{3.5, 4.5}, {4, 6}, {0, 1}},             // all have changed
             {{4, 4, 4}, {4, 4, 4}, {0, 1, 2}},        // alike, but each with its own reference
             {{3.5, 4.5}, {1.5, 2.9, 3.5}, {1, 1, 0}}, // one is parted in two
             {{3.5, 4.5}, {3.5, 3.5, 4.5}, {0, 0, 1}}, // a new one like another
             {{2, 3, 4.5}, {4.9}, {2}},
             {{}, {3}, {-1}}, // some are gone; there was none
         }) {
        const auto faces = [](const std::vector<double> &lengths) {
            std::vector<Paramento> all;
            for (const double length : lengths)
                all.push_back({.Lo = length});
            return all;
        };
        const std::vector<Paramento> old = faces(before);
        for (std::size_t i = 0; i < now.size(); ++i) {
            const Paramento *one = Antecesor(old, faces(now), i);
            EXPECT_EQ(one ? int(one - old.data()) : -1, follow[i]) << now[i] << " among " << now.size();
        }
    }
}
