#include "files/whole_file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRandomGenerator>
#include <cerrno>
#include <filesystem>

#ifdef Q_OS_UNIX
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#else
#include <io.h>
#endif

namespace engine::files {
namespace {

const QString draftName = QStringLiteral(".~varko-"); // and eight digits

// A file is held until it closes, and a crash leaves it behind. False: another program holds it.
bool hold(const QFile &open, bool waits = false) {
#ifdef Q_OS_UNIX
    return ::flock(open.handle(), waits ? LOCK_EX : LOCK_EX | LOCK_NB) == 0;
#else
    Q_UNUSED(waits);
    return open.isOpen(); // the system keeps others from removing it
#endif
}

// The new file while it is being written, beside the one that it will replace.
class Draft final : public QFile {
public:
    explicit Draft(const QString &folder) {
        do {
            close();
            setFileName(QDir(folder).filePath(
                draftName + QString::number(QRandomGenerator::global()->generate(), 16).rightJustified(8, '0')));
            made = open(WriteOnly | NewOnly | Unbuffered);
            if (made) hold(*this, true);
        } while (made != exists()); // the name was taken, or another program swept the file away before it was held
    }
    ~Draft() override {
        close();
        if (made) QFile::remove(fileName()); // the member refuses after an error
    }

    bool seek(qint64 to) override { return writeWaiting() && QFile::seek(to); }
    QString failure; // the first one: a later piece that fits again would leave a hole

    // Only now is it known whether all could be written.
    bool finish() {
        if (writeWaiting() && !reachDisk(handle())) failure = qt_error_string(errno);
        return failure.isEmpty();
    }
    bool replace(const QString &target) {
#ifndef Q_OS_UNIX
        close(); // an open file keeps its name there
#endif
        std::error_code error;
        std::filesystem::rename(QFileInfo(fileName()).filesystemFilePath(), QFileInfo(target).filesystemFilePath(),
                                error);
        if (error) failure = qt_error_string(error.value());
        made = bool(error);
        return !error;
    }

    // A program that was killed leaves its draft behind; nobody holds it any more.
    static void sweep(const QString &folder) {
        for (const QString &name : QDir(folder).entryList({draftName + "????????"}, QDir::Files | QDir::Hidden)) {
            QFile left(QDir(folder).filePath(name));
            if (!left.open(ReadWrite | ExistingOnly) || !hold(left)) continue;
            // While it is held, or its owner might take it for his own. Some systems want it closed.
            if (!QFile::remove(left.fileName())) left.remove();
        }
    }

protected:
    qint64 writeData(const char *data, qint64 size) override {
        if (size >= most) return writeWaiting() && writeNow(data, size) ? size : -1;
        waiting.append(data, size);
        return waiting.size() < most || writeWaiting() ? size : -1;
    }

private:
    bool writeWaiting() {
        const QByteArray all = std::exchange(waiting, {});
        return writeNow(all.constData(), all.size());
    }
    // The system takes what fits and names the cause only when the rest is tried.
    bool writeNow(const char *data, qint64 size) {
        for (qint64 at = 0; at < size && failure.isEmpty();) {
            const qint64 written = QFile::writeData(data + at, size - at);
            if (written <= 0) failure = errorString();
            at += written;
        }
        return failure.isEmpty();
    }

    static constexpr qint64 most = 1 << 20; // that waits until it is worth a call
    QByteArray waiting;
    bool made = false;
#ifdef Q_OS_UNIX
    static bool reachDisk(int handle) {
        return ::fsync(handle) == 0 || errno == EINVAL || errno == ENOTSUP;
    }
#else
    static bool reachDisk(int handle) {
        return ::_commit(handle) == 0;
    }
#endif
};

// The rename itself must reach the disk, or a power cut brings back neither file.
void syncFolder(const QString &folder) {
#ifdef Q_OS_UNIX
    const int handle = ::open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle >= 0) {
        ::fsync(handle);
        ::close(handle);
    }
#else
    Q_UNUSED(folder);
#endif
}

} // namespace

Written writeWhole(const QString &path, const std::function<bool(QIODevice &)> &write) {
    QFileInfo target(path);
    for (int links = 0; target.isSymLink() && links < 64; ++links) // it stays a link
        target.setFile(target.symLinkTarget());
    if (target.exists() && !(target.isFile() && target.isWritable())) // protected against a rename too
        return {false, qt_error_string(target.isDir() ? EISDIR : EACCES)};

    Draft::sweep(target.absolutePath());
    Draft draft(target.absolutePath());
    if (!draft.isOpen()) return {false, draft.errorString()};
    if (!write(draft)) return {false, draft.failure};
    if (target.exists()) draft.setPermissions(target.permissions());
    if (!draft.finish() || !draft.replace(target.filePath())) return {false, draft.failure};
    syncFolder(target.absolutePath());
    return {true, {}};
}

Written writeWhole(const QString &path, const QByteArray &bytes) {
    return writeWhole(path, [&](QIODevice &to) { return to.write(bytes) == bytes.size(); });
}

Contents readWhole(const QString &path) {
    const QFileInfo info(path);
    if (info.exists() && !info.isFile()) return {false, {}, qt_error_string(info.isDir() ? EISDIR : EINVAL)};
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return {false, {}, file.errorString()};
    const QByteArray bytes = file.readAll();
    if (file.error() != QFile::NoError) return {false, {}, file.errorString()};
    return {true, bytes, {}};
}

} // namespace engine::files
