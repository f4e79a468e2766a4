/*
 * Checks how drawings and plain bytes are written to disk, read back and found by name, each test
 * inside a temporary folder that is deleted when it ends. Several tests put a first file in place,
 * provoke a failure or a special case, and then compare the bytes left at the path and the names
 * left in the folder. FullDisk makes writes fail for as long as it lives.
 */
#include "../sample_document.h"

#include "files/files.h"
#include "files/whole_file.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <atomic>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <thread>

namespace engine::files {
namespace {

QByteArray contentOf(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

TEST(Files, EachEndingHasItsFormat) {
    QTemporaryDir folder;
    Document document;
    const Id id = document.add(Line{{0, 0}, {3, 4}});
    // The id was given before the first save, so each format has to bring the line back under the
    // same one.
    for (const char *name : {"a.vdml", "a.VDCL", "a.vdf", "a.vdi", "a.dxf", "a.DWG"}) {
        const QString path = folder.filePath(name);
        const Saved saved = save(document, path);
        ASSERT_TRUE(saved) << name << ": " << saved.error.toStdString();
        const Loaded loaded = load(path);
        ASSERT_TRUE(loaded) << name;
        EXPECT_TRUE(loaded.document->find(id)) << name;
        EXPECT_EQ(loaded.document->fileName(), path);
    }
    EXPECT_FALSE(save(document, folder.filePath("a.txt")));
    EXPECT_EQ(load(folder.filePath("none.vdml")).messages.at(0).problem, Loaded::Problem::NotFound);
}

TEST(Files, NamesAreFoundWithoutRegardToCase) {
    QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkpath("Objet2d"));
    const QString path = folder.filePath("Objet2d/Peña.vdml");
    ASSERT_TRUE(save(Document(), path));
    EXPECT_EQ(findFile(folder.filePath("OBJET2D/PEÑA.VDML")), path);
    EXPECT_EQ(findFile(folder.filePath("objet2d\\peña.vdml")), path);
    EXPECT_EQ(findFile(folder.filePath("objet2d/otra.vdml")), QString());
}

TEST(Files, AFailedSaveLeavesTheOldFile) {
    QTemporaryDir folder;
    const QString path = folder.filePath("a.vdml");
    ASSERT_TRUE(save(Document(), path));
    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup);
    // Read back rather than repeated from the line above, since Qt also reports the flags of the
    // current user beside those of the owner.
    const QFile::Permissions permissions = QFile::permissions(path);
    const QByteArray old = contentOf(path);

    const sample::Drawing drawing;
    EXPECT_FALSE(save(drawing.document, path, [](double) { return false; }));
    EXPECT_EQ(contentOf(path), old);
    ASSERT_TRUE(save(drawing.document, path));
    EXPECT_NE(contentOf(path), old);
    EXPECT_EQ(QFile::permissions(path), permissions);
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), 1);
}

// No file grows beyond that size, as on a full disk.
class FullDisk {
public:
    explicit FullDisk(rlim_t size) {
        // By default this signal ends the process. Ignored, a write beyond the limit fails with an
        // error instead.
        std::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit is lowered: a process without privileges can't raise a hard limit
        // again, and the destructor has to.
        const rlimit small{size, before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before{};
};

TEST(Files, AFullDiskLeavesTheOldFileAndSaysSo) {
    QTemporaryDir folder;
    const QString path = folder.filePath("a.txt");
    ASSERT_TRUE(writeWhole(path, "old"));
    const auto inPieces = [](QIODevice &to) { // that does not look
        for (int i = 0; i < 100; ++i)
            to.write(QByteArray(1000, 'x'));
        return true;
    };
    // inPieces writes 100 * 1000 = 100000 bytes, so it fails at the first byte, halfway, or one
    // byte before the end. It returns true all the same, so writeWhole must notice by itself. The
    // other write is one byte too long for each room.
    for (const int room : {0, 50000, 99999}) {
        const FullDisk disk(room);
        const Written many = writeWhole(path, inPieces), few = writeWhole(path, QByteArray(room + 1, 'x'));
        EXPECT_FALSE(many || few) << room;
        EXPECT_FALSE(many.error.isEmpty() || few.error.isEmpty()) << room;
        EXPECT_EQ(contentOf(path), "old");
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList("a.txt"));
}

TEST(Files, ManyMaySaveIntoOneFolderAtTheSameMoment) {
    const QTemporaryDir folder;
    std::atomic<int> refused = 0;
    std::vector<std::thread> programs;
    // Each thread has a target of its own, so they can only get in each other's way through what
    // writeWhole puts beside it.
    for (int n = 0; n < 6; ++n)
        programs.emplace_back([&, path = folder.filePath(QString::number(n))] {
            for (int i = 0; i < 100; ++i)
                if (!writeWhole(path, "x")) ++refused;
        });
    for (std::thread &program : programs)
        program.join();
    EXPECT_EQ(refused, 0);
}

TEST(Files, ALinkStaysALinkAndWhatAKillLeftGoes) {
    QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkdir("real"));
    ASSERT_TRUE(writeWhole(folder.filePath("real/a"), "old"));
    ASSERT_TRUE(QFile::link("real/a", folder.filePath("link")));
    // The first name has eight digits after the prefix and must go; the second has a word there
    // and must stay. Both lie beside the real file, not beside the link.
    for (const char *left : {"real/.~varko-01234567", "real/.~varko-notas"})
        ASSERT_TRUE(QFile(folder.filePath(left)).open(QIODevice::WriteOnly));
    ASSERT_TRUE(writeWhole(folder.filePath("link"), "new"));
    EXPECT_TRUE(QFileInfo(folder.filePath("link")).isSymLink());
    EXPECT_EQ(contentOf(folder.filePath("real/a")), "new");
    EXPECT_EQ(QDir(folder.filePath("real")).entryList(QDir::Files | QDir::Hidden), QStringList({".~varko-notas", "a"}));
}

} // namespace
} // namespace engine::files
