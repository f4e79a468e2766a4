#include "../sample_document.h"

#include "files/files.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <gtest/gtest.h>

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

} // namespace
} // namespace engine::files
