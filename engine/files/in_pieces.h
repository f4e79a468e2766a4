// Work that is done in pieces: all cores make them ready, and they are used one after the other. While some are used,
// the next ones are being made ready.
#pragma once

#include <QtConcurrent>
#include <span>
#include <vector>

namespace engine::files {

// makeReady(Piece &) in any order; use(Piece &) in theirs, until it says false.
template <class Piece, class MakeReady, class Use>
void inPieces(std::vector<Piece> &pieces, MakeReady makeReady, Use use) {
    if (pieces.size() == 1) {
        makeReady(pieces[0]);
        use(pieces[0]);
        return;
    }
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
        next.done = QtConcurrent::map(next.pieces.begin(), next.pieces.end(), makeReady);
    };
    start();
    while (!next.pieces.empty()) {
        next.done.waitForFinished();
        const std::span<Piece> now = next.pieces;
        start();
        for (Piece &piece : now)
            if (!use(piece)) return;
    }
}

} // namespace engine::files
