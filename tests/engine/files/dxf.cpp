// DXF files against an independent reader and writer of the format, python3-ezdxf.
#include "../describe.h"
#include "../sample_document.h"

#include "files/files.h"

#include <QBuffer>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace engine::files {
namespace {

// What the script says when it has something to complain about.
std::string run(const char *script, const QStringList &arguments) {
    QProcess python;
    python.setProcessChannelMode(QProcess::MergedChannels);
    python.start("/usr/bin/python3", QStringList(QString(TEST_DATA "/") + script) + arguments);
    python.waitForFinished(100000);
    return python.exitCode() == 0 && python.exitStatus() == QProcess::NormalExit
               ? ""
               : "failed: " + python.readAll().toStdString();
}

class DxfOfOthers : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder = new QTemporaryDir;
        ASSERT_EQ(run("write_drawings.py", {folder->path()}), "");
    }
    static void TearDownTestSuite() { delete folder; }
    static inline QTemporaryDir *folder = nullptr;

    template <class S>
    static std::vector<S> all(const Document &document) {
        std::vector<S> found;
        for (const EntityPtr &entity : document.entities(document.model()))
            if (const S *shape = entity->as<S>()) found.push_back(*shape);
        return found;
    }
};

TEST_F(DxfOfOthers, IsReadInEveryVersion) {
    for (const char *version : {"R12", "R2000", "R2004", "R2007", "R2010", "R2013", "R2018"}) {
        SCOPED_TRACE(version);
        const Loaded text = load(folder->filePath(QString(version) + ".dxf"));
        const Loaded binary = load(folder->filePath(QString(version) + "-binary.dxf"));
        ASSERT_TRUE(text && binary);
        EXPECT_TRUE(text.messages.empty());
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
        EXPECT_EQ(d.linetypes()[RecordId<Linetype>{std::uint32_t(wall.linetype - linetypeOwn)}].name, "DASHED");
        EXPECT_EQ(wall.extras->thickness, 2.5);
        EXPECT_EQ(wall.properties().items.size(), 3u);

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
        EXPECT_EQ(all<Foreign>(d).size(), 2u);
        if (std::string_view(version) == "R12") continue;

        EXPECT_EQ(d.entities(d.model()).back()->id, lines[0]) << "brought to the front";
        EXPECT_EQ(all<MultilineText>(d).at(0).text.string, "Memoria\nsegunda línea");
        const std::vector<Hatch> hatches = all<Hatch>(d);
        ASSERT_EQ(hatches.size(), 3u) << "a solid, and a hatch with an island in its hole";
        EXPECT_TRUE(hatches[1].loops.at(1).cutOut);
        EXPECT_EQ(hatches[1].fill->name, "ANSI31");
        EXPECT_NEAR(hatches[1].fill->scale, 0.5, 1e-9);
        EXPECT_EQ(d.images()[all<ImageReference>(d).at(0).image].name, "fotos/fachada.png");
        ASSERT_EQ(d.layouts().count(), 3);
        const Layout &sheet = *d.layouts().find(u"Planta");
        EXPECT_EQ(d.entities(sheet.space).size(), 2u);
        EXPECT_EQ(d.entities(sheet.space)[0]->as<Viewport>()->scale, 2);
    }
}

} // namespace
} // namespace engine::files
