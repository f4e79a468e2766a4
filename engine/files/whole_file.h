// The one way to write a file: whole or not at all, whatever the disk does. What was there stays until the new one is
// complete and on the disk. For every file of the user's and the program's own; only data bases look after themselves.
//
//     if (const Written written = writeWhole(path, bytes); !written) tell(written.error);
//     writeWhole(path, [&](QIODevice &to) { return picture.save(&to, "PNG"); });   // piece by piece
#pragma once

#include <QFile>
#include <QString>
#include <functional>

namespace engine::files {

struct Written {
    bool done = false;
    QString error{}; // the system's words for what went wrong; empty when `write` gave up by itself
    explicit operator bool() const { return done; }
};
Written writeWhole(const QString &path, const QByteArray &bytes);
// `write` gives up with false. It need not look whether each piece could be written.
Written writeWhole(const QString &path, const std::function<bool(QIODevice &)> &write);

// Only of regular files: a pipe would wait for ever, a device have no end.
struct Contents {
    bool done = false;
    QByteArray bytes{};
    QString error{}; // the system's words
    explicit operator bool() const { return done; }
};
Contents readWhole(const QString &path);

} // namespace engine::files
