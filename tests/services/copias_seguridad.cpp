// Copies that the program makes by itself.
#include "copias_seguridad.h"
#include "ajustes.h"
#include "carpetas.h"
#include "files/files.h"
#include "reloj.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <thread>

namespace {

class Copias : public testing::Test {
protected:
    void SetUp() override {
        before = CarpetasEnUso();
        FijaCarpetas({{}, folder.path() + '/', {}});
    }
    void TearDown() override {
        FijaCarpetas(before);
        adelantoReloj = 0;
    }
    QStringList copies() const { return QDir(CarpetaSegFiles()).entryList(QDir::Files); }
    QTemporaryDir folder;
    Carpetas before;
    QStringList history;
    const std::function<void(const QString &)> tell = [this](const QString &line) { history += line; };
};

} // namespace

TEST_F(Copias, OnlyOfUnsavedDrawings) {
    engine::Document d;
    d.setFileName("Casa.dwg");
    GuardaCopiaSeguridad(d, tell);
    EXPECT_EQ(history.size() + copies().size(), 0);

    engine::Undo drawing(d); // a command that runs leaves in the drawing what it has drawn
    drawing.keepInCopies();
    const engine::Id line = d.add(engine::Line{{0, 0}, {1, 1}});
    const engine::Undo turning(d); // another one has taken out for the moment what it turns
    d.remove(line);
    GuardaCopiaSeguridad(d, tell);
    ASSERT_EQ(copies().size(), 1);
    EXPECT_TRUE(copies()[0].startsWith("BKQ-") && copies()[0].endsWith(".vdml"));
    EXPECT_EQ(history.size(), 2);
    EXPECT_EQ(d.fileName(), "Casa.dwg");
    EXPECT_TRUE(d.modified()) << "the drawing itself is still unsaved";
    const engine::files::Loaded copy = engine::files::load(CarpetaSegFiles() + copies()[0]);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy.document->entities(copy.document->model()).size(), 1u);

    d.setFileName("otra obra/Casa.dwg");
    GuardaCopiaSeguridad(d, tell);
    EXPECT_EQ(copies().size(), 2);
}

TEST_F(Copias, OfTwoProgramsInTheSameSecondBothStay) {
    std::vector<std::thread> programs;
    for (int n = 0; n < 6; ++n)
        programs.emplace_back([] {
            engine::Document d;
            d.add(engine::Line{{0, 0}, {1, 1}});
            GuardaCopiaSeguridad(d, [](const QString &) {});
        });
    for (std::thread &program : programs)
        program.join();
    EXPECT_EQ(copies().size(), 6);
}

TEST_F(Copias, OneThatFailsIsTold) {
    EXPECT_TRUE(QFile(folder.filePath("SegFiles")).open(QIODevice::WriteOnly)); // no folder can be made there
    engine::Document d;
    d.add(engine::Line{{0, 0}, {1, 1}});
    EXPECT_FALSE(GuardaCopiaSeguridad(d, tell));
    EXPECT_EQ(history.size(), 2);
}

TEST_F(Copias, OldOnesGo) {
    QDir().mkpath(CarpetaSegFiles());
    for (const char *name : {"BKQ-a.vdml", "BKQ-b.vdcl", "mine.vdml", "BKQ-c.txt"})
        QFile(CarpetaSegFiles() + name).open(QIODevice::WriteOnly);
    adelantoReloj = ajustes.DiasBorradoCopiaSeguridad * 86400;
    BorraCopiasAntiguas();
    EXPECT_EQ(copies().size(), 4) << "the last day counts";
    adelantoReloj += 86400;
    BorraCopiasAntiguas();
    EXPECT_EQ(copies(), QStringList({"BKQ-c.txt", "mine.vdml"}));
}
