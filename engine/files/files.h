// Drawings from and to files. The ending tells the format: .vdml .vdcl .vdf .vdi (our own), .dxf, .dwg.
// No byte of a file is trusted; a damaged one gives what could be read, and a message.
#pragma once

#include "document/document.h"

#include <QIODevice>
#include <QStringList>
#include <functional>

namespace engine::files {

using Progress = std::function<bool(double)>; // 0 to 1; false stops

struct Loaded {
    std::unique_ptr<Document> document; // null when nothing could be read
    // What went wrong or was left out, one code and its subject each: the program puts it into words.
    enum class Problem {
        NotFound,
        Unreadable,
        UnknownFormat,
        TooOld,
        TooNew,
        Damaged,
        Skipped,
        Redrawn,  // something simpler
        Loosened, // complete, but without what tied it to others
        Stopped
    };
    struct Message {
        Problem problem;
        QString detail; // a kind of entity, a place in the file
        int count = 1;
    };
    std::vector<Message> messages;
    explicit operator bool() const { return document != nullptr; }
};
Loaded load(const QString &path, const Progress &progress = {}); // the name without regard to case

struct Saved {
    bool done = false;
    QString error;                           // the system's words; empty: stopped
    std::vector<Loaded::Message> messages{}; // what that format has no place for
    explicit operator bool() const { return done; }
};
// With writeWhole: the old file stays until the new one is whole.
Saved save(const Document &document, const QString &path, const Progress &progress = {});

// The path as it is spelt on disk, found without regard to case; empty when there is none.
QString findFile(const QString &path);

// The single formats, for memory and clipboard as well.
namespace native {
Loaded read(QByteArrayView data, const Progress &progress = {});
bool write(const Document &document, QIODevice &to, const Progress &progress = {});
QByteArray writeCompressed(const Document &document, const Progress &progress = {}); // empty: stopped
} // namespace native
namespace dxf {
Loaded read(QByteArrayView data, const Progress &progress = {});
bool write(const Document &document, QIODevice &to, const Progress &progress = {},
           std::vector<Loaded::Message> *lost = nullptr);
} // namespace dxf
namespace dwg {
Loaded read(QByteArrayView data, const Progress &progress = {});
bool write(const Document &document, QIODevice &to, const Progress &progress = {},
           std::vector<Loaded::Message> *lost = nullptr);
} // namespace dwg

// Patterns and line types from .pat and .lin files.
std::vector<HatchPattern> readPatterns(const QString &path);
// How much larger `b` is drawn than `a`; nothing when they are different patterns. Where they begin does not count.
std::optional<double> patternRatio(const HatchPattern &a, const HatchPattern &b);
std::vector<Linetype> readLinetypes(const QString &path);

} // namespace engine::files
