// DXF files against an independent reader and writer of the format, python3-ezdxf.
#include "../describe.h"
#include "../sample_document.h"

#include "files/files.h"
#include "geometry/curves.h"
#include "render/printing.h"

#include <QBuffer>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <gmock/gmock.h>
#include <random>

namespace engine::files {
namespace {

// What the script says; the test fails when the script does.
std::string run(const char *script, const QStringList &arguments) {
    QProcess python;
    // Errors of the script go into the same text as its output, so that a failing test shows them.
    python.setProcessChannelMode(QProcess::MergedChannels);
    python.start("/usr/bin/python3", QStringList(QString(TEST_DATA "/") + script) + arguments);
    python.waitForFinished(100000);
    const std::string said = python.readAll().toStdString();
    EXPECT_TRUE(python.exitStatus() == QProcess::NormalExit && python.exitCode() == 0) << said;
    return said;
}

// The script runs once for the whole suite and leaves its drawings in one folder. The tests read
// them from there and add files of their own.
class DxfOfOthers : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder = new QTemporaryDir;
        run("write_drawings.py", {folder->path()});
    }
    static void TearDownTestSuite() { delete folder; }
    // A pointer, because the folder has to last from the first test to the last: QTemporaryDir
    // creates it when constructed and removes it when destroyed.
    static inline QTemporaryDir *folder = nullptr;

    template <class S>
    static std::vector<S> all(const Document &document) {
        // Copies in the order of the model, so that the indices used below, such as arcs[1],
        // depend on the order of the entities in the file.
        std::vector<S> found;
        for (const EntityPtr &entity : document.entities(document.model()))
            if (const S *shape = entity->as<S>()) found.push_back(*shape);
        return found;
    }
};

TEST_F(DxfOfOthers, IsReadInEveryVersion) {
    // Each version is read as text and as binary. Both must give the same description, so the
    // checks that follow need only the text.
    for (const char *version : {"R12", "R2000", "R2004", "R2007", "R2010", "R2013", "R2018"}) {
        SCOPED_TRACE(version);
        const Loaded text = load(folder->filePath(QString(version) + ".dxf"));
        const Loaded binary = load(folder->filePath(QString(version) + "-binary.dxf"));
        ASSERT_TRUE(text && binary);
        // No message other than the one about this type is accepted.
        for (const Loaded::Message &message : text.messages)
            EXPECT_EQ(message.detail, "MULTILEADER");
        EXPECT_EQ(sample::describe(*text.document), sample::describe(*binary.document));

        const Document &d = *text.document;
        EXPECT_EQ(d.layers().find(u"MUROS")->color, 3);
        EXPECT_TRUE(d.layers().find(u"Baño")->frozen);
        EXPECT_TRUE(d.layers().find(u"Apagada")->off);
        const auto lines = d.all({.kinds = {Kind::Line}});
        ASSERT_EQ(lines.size(), 1u);
        const Entity &wall = d[lines[0]];
        EXPECT_TRUE(*wall.as<Line>() == (Line{{0, 0, 1}, {5, 2, 0}}));
        EXPECT_EQ(wall.color, 30);
        // Values from linetypeOwn on stand for records of the table, and the difference is the
        // number of the record.
        EXPECT_EQ(d.linetypes()[RecordId<Linetype>{std::uint32_t(wall.linetype - linetypeOwn)}].name, "DASHED");
        EXPECT_EQ(wall.thickness(), 2.5);
        EXPECT_EQ(wall.properties().items.size(), 4u);

        const std::vector<Arc> arcs = all<Arc>(d);
        ASSERT_EQ(arcs.size(), 2u);
        EXPECT_NEAR(arcs[1].centre.x, 3, 1e-9) << "drawn on a plane that is seen from behind";
        EXPECT_NEAR(arcs[1].start, pi / 2, 1e-9);
        const Text title = all<Text>(d).at(0);
        EXPECT_EQ(title.string, "Salón %%c12");
        EXPECT_EQ(title.horizontal, HAlign::Centre);
        EXPECT_EQ(title.position, (Point{3, 20}));
        const Insert door = all<Insert>(d).at(0);
        EXPECT_EQ(d.blocks()[door.block].base, (Point{0.5, 0}));
        EXPECT_EQ(door.xScale, -1);
        EXPECT_EQ(door.attributes.at(0).text.string, "7");
        const Dimension dimension = all<Dimension>(d).at(0);
        EXPECT_EQ(dimension.second, (Point{4, 7}));
        EXPECT_EQ(d.dimensionStyles()[dimension.style].name, "EZDXF");
        EXPECT_EQ(d.blocks().find(u"*D1"), nullptr) << "we draw dimensions ourselves";
        // R12 has one entity fewer that is kept without being understood.
        EXPECT_EQ(all<Foreign>(d).size(), std::string_view(version) == "R12" ? 2u : 3u);
        if (std::string_view(version) == "R12") {
            EXPECT_EQ(d.layouts().count(), 1) << "nothing stands on the paper";
            continue;
        }

        // The list goes from back to front, so the last entity is the one on top.
        EXPECT_EQ(d.entities(d.model()).back()->id, lines[0]) << "brought to the front";
        EXPECT_EQ(all<MultilineText>(d).at(0).text.string, "Memoria\nsegunda línea");
        EXPECT_EQ(all<MultilineText>(d).at(1).text.string, "Nota") << "with an arrow";
        const std::vector<Hatch> hatches = all<Hatch>(d);
        ASSERT_EQ(hatches.size(), 4u) << "a solid, an arrow, and a hatch with an island in its hole";
        EXPECT_TRUE(hatches[2].loops.at(1).cutOut);
        EXPECT_EQ(hatches[2].fill->name, "ANSI31");
        EXPECT_NEAR(hatches[2].fill->scale, 0.5, 1e-9);
        EXPECT_EQ(d.images()[all<ImageReference>(d).at(0).image].name, "fotos/fachada.png");
        ASSERT_EQ(d.layouts().count(), 4);
        const Layout &sheet = *d.layouts().find(u"Planta");
        EXPECT_EQ(d.entities(sheet.space).size(), 2u);
        EXPECT_EQ(d.entities(sheet.space)[0]->as<Viewport>()->scale, 2);
        EXPECT_EQ(sheet.print.windowFrom, (Point{-300, -350})) << "turned to the left, 1/50";
        // The window is the sheet of 297 by 420 enlarged 50 times, 14850 by 21000, from the corner
        // at (-300, -350). It ends at (14550, 20650).
        EXPECT_EQ(sheet.print.windowTo, (Point{297 * 50 - 300, 420 * 50 - 350}));
    }
}

TEST_F(DxfOfOthers, GetBackWhatWeDontUse) {
    // The drawing is loaded, saved in one of the two formats, loaded again and saved as DXF for
    // the script. What is lost on either way is missing from what the script says.
    for (const char *way : {"way.dxf", "way.dwg"}) {
        SCOPED_TRACE(way);
        const QString first = folder->filePath(way), last = folder->filePath("back.dxf");
        ASSERT_TRUE(save(*load(folder->filePath("R2010.dxf")).document, first));
        const Loaded loaded = load(first);
        ASSERT_TRUE(loaded && save(*loaded.document, last));
        const std::string said = run("check_drawing.py", {last});
        // Each of these is looked for anywhere in the output, so other lines and their order don't
        // matter.
        for (const char *line :
             {"layer: Apagada (10, 200, 30) 1", "layer: Baño None 0", "circle: 256 (190, 190, 190) 0.50",
              "group: MESA CIRCLE LINE", "plot styles: Planta gris.ctb", "paper: ezdxf_(420.00_x_297.00_MM) 5.0 8.0 1",
              "arrow to: {\\fArial|b0|i0;Memoria}", "moved texts: 2", "Layout2: VIEWPORT 1",
              "view: Patio 10.0 20.0 3.0", "axes: Solar 5.0 1.0", "page set-up: A1 841.0"})
            EXPECT_NE(said.find(line), said.npos) << line << "\n" << said;
    }
}

// The model is read in pieces by several threads, a block as a whole: both must hold the same, damaged or not.
TEST(Dxf, ALongModelReadsAsALongBlock) {
    // A group of DXF is a line with the code and a line with the value.
    const auto group = [](int code, auto value) { return QStringLiteral("%1\n%2\n").arg(code).arg(value).toLatin1(); };
    const auto point = [&](double x, double y) { return group(10, x) + group(20, y); };
    QByteArray things;
    for (int i = 1; i < 9000; ++i) {
        const auto entity = [&](const char *type, int part = 0) {
            // Each i has room for four handles, from i * 4 on: for i = 5 the line gets 14 and the
            // text 15, in hex. The layers are in no table of this file, and NUEVA first turns up
            // at i = 3000, far into the model.
            return group(0, type) + group(5, QString::number(i * 4 + part, 16)) +
                   group(8, i % 3000 ? "MUROS" : "NUEVA");
        };
        things += entity("LINE") + point(i, 0) + group(11, i) + group(21, 1);
        // The texts "0" and "LINE" look like the code and the type with which an entity begins.
        // Whoever looks for a place to cut the model must not be deceived by them.
        if (i % 5 == 0) things += entity("TEXT", 1) + point(i, 2) + group(40, 1) + group(1, i % 10 ? "0" : "LINE");
        if (i % 7 == 0)
            things += entity("POLYLINE", 2) + entity("VERTEX") + point(i, 1) + entity("VERTEX") + point(i, 3) +
                      entity("SEQEND");
        if (i % 11 == 0) things += entity("INSERT", 3) + group(2, "PUERTA") + point(i, 4) + group(70, i % 33 ? 1 : 3);
        if (i % 13 == 0) things += entity("SUN", 1);
    }
    const auto drawing = [&](const QByteArray &model, const QByteArray &inBlock) {
        const auto section = [&](const char *name, const QByteArray &content) {
            return group(0, "SECTION") + group(2, name) + content + group(0, "ENDSEC");
        };
        const auto block = [&](const char *name, const QByteArray &content) {
            return group(0, "BLOCK") + group(2, name) + content + group(0, "ENDBLK");
        };
        return section("BLOCKS", block("PUERTA", {}) + block("TODO", inBlock)) + section("ENTITIES", model) +
               group(0, "EOF");
    };
    // With a fixed seed the damage is the same in every run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int damages = 0; damages < 4; ++damages) {
        SCOPED_TRACE(damages);
        const Loaded model = dxf::read(drawing(things, {})), block = dxf::read(drawing({}, things));
        ASSERT_TRUE(model && block);
        const auto &one = model.document->entities(model.document->model());
        const auto &other = block.document->entities(block.document->blocks().find(u"TODO")->space);
        // 8999 lines and 1799 texts make 10798 already, so the damage may cost some entities, but
        // not a large part of the model.
        EXPECT_GT(one.size(), 10000u);
        EXPECT_TRUE(std::ranges::equal(one, other, [](const EntityPtr &a, const EntityPtr &b) { return *a == *b; }));
        // at() throws if one list is shorter than the other, so the numbers of messages are
        // compared as well.
        for (std::size_t i = 0; i < std::max(model.messages.size(), block.messages.size()); ++i) {
            EXPECT_EQ(model.messages.at(i).detail, block.messages.at(i).detail);
            EXPECT_EQ(model.messages.at(i).count, block.messages.at(i).count);
        }
        // The first round reads the things undamaged. After each round some bytes are cut out at a
        // random place, 1, 8, 15 and then 22, and the gaps add up.
        things.remove(qsizetype(random() % unsigned(things.size())), 1 + damages * 7);
    }
    double reached = 0;
    // Returning false asks the reader to stop. It must then give no document, and the last
    // progress that it reports may not be far beyond the 0.3 at which it was asked.
    const Loaded stopped = dxf::read(drawing(things, {}), [&](double done) { return (reached = done) < 0.3; });
    EXPECT_FALSE(stopped);
    EXPECT_LT(reached, 0.7);
}

TEST(Dxf, BringsBackWhatOnlyWeKnow) {
    sample::Drawing drawing;
    drawing.document.sendToBack(drawing.entities["hatch"]);
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing.document, file));
    const Loaded loaded = dxf::read(file.data());
    ASSERT_TRUE(loaded);
    EXPECT_TRUE(loaded.messages.empty());
    // Patterns and pictures have no more there.
    drawing.document.change(drawing.document.patterns().at(0).id, [](HatchPattern &p) {
        p.description.clear();
        p.properties = {};
    });
    drawing.document.change(drawing.document.images().at(0).id, [](Image &i) { i.properties = {}; });
    // Handles and order must both return, which includes the hatch that was sent to the back.
    EXPECT_EQ(loaded.document->ids(loaded.document->model()), drawing.document.ids(drawing.document.model()));
    sample::expectSame(sample::describe(drawing.document), sample::describe(*loaded.document));
}

TEST(Dxf, AidsOfTheScreenAreShownToNobodyElse) {
    Document drawing;
    const Loop room{{{{0, 0}}, {{4, 0}}, {{4, 3}}, {{0, 3}}}};
    for (const Shape &shape : {Shape(Hatch{{room}, Fill{.kind = Fill::Slash}}), Shape(Line{{0, 0}, {1, 0}})})
        drawing.change(drawing.add(shape),
                       [](Entity &aid) { aid.editProperties([](Properties &p) { p.add(printing::screenOnly, 1); }); });
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing, file));
    // simplified() turns each run of white space into one blank, so that groups can be looked for
    // as a single line of text.
    const QByteArray written = file.data().simplified();
    // Group 60 with the value 1 makes an entity invisible. It is looked for directly in front of
    // the data of the line and of the hatch.
    EXPECT_TRUE(written.contains(" 60 1 100 AcDbLine ") && written.contains(" 60 1 100 AcDbHatch "));
    EXPECT_FALSE(written.contains("AcDbPolyline")) << "which would show the hatch";
    EXPECT_EQ(dxf::read(file.data()).document->ids(drawing.model()), drawing.ids(drawing.model()));
}

TEST(Dxf, TextsOfFixedSizeAreAsLargeAsInTheirWindow) {
    Document drawing;
    drawing.setView(drawing.model(), {.height = 8});
    drawing.setWindowHeight(200);
    drawing.add(Text{.string = "A", .fixedHeight = -300});
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing, file));
    // A view 8 high in a window of 200 makes 0.04 for each part of the window, and the 0.12
    // expected is three of these. The search starts at the text, since group 40 occurs elsewhere
    // too.
    EXPECT_GT(file.data().indexOf("\n 40\r\n0.12\r\n", file.data().indexOf("AcDbText")), 0);
}

TEST(Dxf, AHatchOfPiecesThatOverlapAroundAnIslandStaysOne) {
    Document drawing;
    Hatch hatch;
    // Four bars form a ring from 0 to 9 and overlap at its corners. The fifth box lies free in the
    // opening from 1 to 8, so it is filled and not a hole.
    for (const Box &bar :
         {Box({0, 0}, {9, 1}), Box({0, 8}, {9, 9}), Box({0, 0}, {1, 9}), Box({8, 0}, {9, 9}), Box({4, 4}, {5, 5})}) {
        Loop &loop = hatch.loops.emplace_back();
        for (const Point corner : bar.corners())
            loop.vertices.push_back({corner});
    }
    drawing.add(hatch);
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing, file));
    const Loaded loaded = dxf::read(file.data());
    ASSERT_TRUE(loaded);
    const std::vector<EntityPtr> &read = loaded.document->entities(loaded.document->model());
    ASSERT_EQ(read.size(), 1U);
    // The loops must return as they were, without being merged, reordered or marked as cut out.
    EXPECT_EQ(read[0]->as<Hatch>()->loops, hatch.loops);
}

TEST(Dxf, AHatchOfPiecesThatTouchHasNoHoles) {
    Document drawing;
    const auto loop = [](std::initializer_list<Point> points) {
        Loop made;
        for (const Point p : points)
            made.vertices.push_back({p});
        return made;
    };
    // A wall, and the corner that it leaves open where another one arrives; they may overlap by half a millimetre.
    for (const double x : {5.43, 5.4295})
        drawing.add(Hatch{
            {loop({{5.43, 7.75}, {3.59, 7.75}, {3.59, 8}, {5.5, 8}}), loop({{x, 7.75}, {x + 0.07, 8}, {5.5, 7.75}})}});
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing, file));
    const Loaded loaded = dxf::read(file.data());
    ASSERT_TRUE(loaded);
    for (const EntityPtr &entity : loaded.document->entities(loaded.document->model()))
        for (const Loop &read : std::get<Hatch>(entity->shape).loops)
            EXPECT_FALSE(read.cutOut);
}

TEST(Dxf, WhatIsCutOutOfAHatchAtItsEdgeStaysCutOut) {
    Document drawing;
    const auto loop = [](const Box &box, bool cutOut) {
        Loop made{.vertices = {}, .cutOut = cutOut};
        for (const Point corner : box.corners())
            made.vertices.push_back({corner});
        return made;
    };
    const double rounding = 1e-9;
    // The hole lies within the edge, sticks out by a rounding error, or is half outside.
    for (const double sticksOut : {0., rounding, 0.15})
        drawing.add(
            Hatch{{loop({{0, 0}, {10, 10}}, false), loop({{9.7 + sticksOut, 5}, {10 + sticksOut, 5.3}}, true)}});
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(drawing, file));
    const Loaded loaded = dxf::read(file.data());
    ASSERT_TRUE(loaded);
    std::vector<double> areas;
    for (const EntityPtr &entity : loaded.document->entities(loaded.document->model()))
        areas.push_back(curves::area(curves::visible(entity->as<Hatch>()->loops, 1e-3)));
    // The hole measures 0.3 by 0.3, which leaves 100 - 0.09 = 99.91. Where it sticks out by 0.15,
    // half of it cuts nothing, and 100 - 0.045 = 99.955 remain.
    EXPECT_THAT(areas, testing::Pointwise(testing::DoubleNear(1e-5), {99.91, 99.91, 99.955}));
}

TEST(Dxf, OthersFindNoFaultAndSeeTheSame) {
    const QTemporaryDir folder;
    const sample::Drawing drawing;
    ASSERT_TRUE(save(drawing.document, folder.filePath("a.dxf")));
    const std::string said = run("check_drawing.py", {folder.filePath("a.dxf")});
    // The output is compared as a whole, so a change to the sample drawing or to what the script
    // prints has to be repeated in this text.
    EXPECT_EQ(
        said,
        R"(Model: 3DFACE 1 ARC 2 CIRCLE 2 DIMENSION 6 ELLIPSE 3 HATCH 8 IMAGE 2 INSERT 2 LINE 2 LWPOLYLINE 8 MTEXT 1 POINT 2 POLYLINE 1 SPLINE 2 TEXT 10 WIPEOUT 1
Planta baja: CIRCLE 1 TEXT 1 VIEWPORT 2
Alzados: VIEWPORT 1
Detalles: VIEWPORT 1
layers: 0 Apagada 0_15_2 Cotas Ñ Defpoints MUROS
blocks: CASA FLECHA PUERTA _None
styles: Cursiva STANDARD Trazos
data: 1000 TIPO 1000 Tabique de ladrillo ½ pie, \U+65E5\U+672C 1000 Pborrado 1010 (1.0, 2.0, 3.0) 1000 Pborrado 1011 (4.0, 5.0, 6.0) 1000 ESPESOR
dimension: INSERT LINE TEXT
)");
    ASSERT_TRUE(save(Document(), folder.filePath("empty.dxf")));
    // Here nothing is compared: run() itself fails the test if the script finds fault and ends
    // with an error.
    run("check_drawing.py", {folder.filePath("empty.dxf")});
}

} // namespace
} // namespace engine::files
