// A small drawing with every kind of entity and record, and a value other than the usual in every field.
// For whoever reads, writes, draws or copies drawings.
#pragma once

#include "document/document.h"

#include <map>

namespace engine::sample {

// Fills one document in the constructor and keeps the ids of the named entities, so that one of
// them can be looked up without searching.
struct Drawing {
    Document document;
    std::map<QString, Id> entities; // by what they show: "line", "mask", "mirrored insert" …

    Drawing() {
        // Holds to the end of the constructor and so covers each step below.
        const WithoutUndo quiet(document);
        // Has to come first: it sets the ids of styles, layers, blocks and the image that the
        // later steps put into their entities.
        records();
        shapes();
        fills();
        texts();
        dimensions();
        inserts();
        paper();
        values();
    }

private:
    TextStyleId italic;
    RecordId<Linetype> gas;
    LayerId walls, hidden;
    DimensionStyleId metres;
    ImageId photo;
    BlockId door, house;

    // Gives each entity the layer walls. An empty space means the model. A name used twice would
    // keep the second id alone, though both entities stay in the document.
    template <class Shape>
    Id add(const QString &name, Shape shape, SpaceId where = {}) {
        Entity entity;
        entity.layer = walls;
        entity.shape = std::move(shape);
        return entities[name] = document.add(std::move(entity), where ? where : document.model());
    }
    // The block is added empty, because its space has to exist before entities can go into it.
    BlockId define(const QString &name, Point base, std::vector<Entity> content, const Properties &own = {}) {
        const BlockId block = document.add(Block{.name = name, .base = base, .properties = own});
        for (Entity &entity : content)
            document.add(std::move(entity), document.blocks()[block].space);
        return block;
    }
    // Different kinds of value and some awkward ones: a name that comes twice, signs outside
    // Latin-1, 70000, which 16 bits can't hold, 303 letters in one text, an empty one, and ^I,
    // which DXF uses for a tab.
    static Properties properties() {
        Properties p;
        p.add("TIPO", "Tabique de ladrillo ½ pie, 日本");
        p.add("Pborrado", Point{1, 2, 3});
        p.add("Pborrado", Point{4, 5, 6}, Property::MovingPosition);
        p.add("ESPESOR", 0.15);
        p.add("SEÑAL", 0);
        p.add("CUENTA", 70000, Property::Int32);
        p.add("MEMORIA", QString(300, u'm') + "fin");
        p.add("VACIA", QString());
        p.add("m^2", "12 m^2 ^I");
        return p;
    }

    void records() {
        // Records come before those that hold their ids: the linetype needs the text style, the
        // layer the linetype, the dimension style the text style. Arrow blocks are given by name,
        // so "FLECHA" may be used before it is defined further down.
        TextStyle style{
            .name = "Cursiva", .font = "Times New Roman", .height = 0.3, .widthFactor = 0.8, .oblique = 0.2};
        style.look = TextStyle::Bold | TextStyle::Italic;
        style.effects = TextStyle::Mirrored;
        style.properties = properties();
        italic = document.add(style);
        document.add(TextStyle{.name = "Trazos", .font = "txt.shx"});

        Linetype line{.name = "GAS", .description = "Gas ____GAS____"};
        // A dash, a gap with a text in it, a dot of length 0 and a gap; negative lengths are gaps.
        line.elements = {
            {.length = 0.5},
            {.length = -0.2, .text = "GÁS", .style = italic, .scale = 0.1, .rotation = 0.3, .offset = {-0.1, -0.05}},
            {.length = 0},
            {.length = -0.25}};
        line.properties = properties();
        gas = document.add(line);

        // Codes from linetypeOwn on mean the document's own linetypes, with the value of the
        // record's id added.
        walls = document.add(Layer{.name = "MUROS",
                                   .color = 3,
                                   .linetype = linetypeOwn + LinetypeCode(gas.value),
                                   .weight = 0.35f,
                                   .properties = properties()});
        hidden = document.add(Layer{.name = "Cotas Ñ", .color = 200, .linetype = 2, .frozen = true, .locked = true});
        document.add(Layer{.name = "Apagada 0,15/2", .locked = true, .off = true});

        DimensionStyle dimension{
            .name = "Metros", .extensionColor = 11, .lineColor = 12, .textColor = colorByLayer, .arrowBlock = "FLECHA"};
        dimension.extensionLines = false;
        dimension.extensionBeyond = 0.07;
        dimension.extensionOffset = 0.06;
        dimension.arrowSize = 0.25;
        dimension.textStyle = italic;
        dimension.textHeight = 0.2;
        dimension.textGap = 0.03;
        dimension.textHorizontal = true;
        dimension.textAbove = false;
        dimension.linearPrecision = 3;
        dimension.angularUnit = DimensionStyle::Grads;
        dimension.angularPrecision = 4;
        dimension.scaleFactor = 100;
        dimension.minimumThickness = 0.04;
        dimension.properties = properties();
        metres = document.add(dimension);
        document.add(DimensionStyle{.name = "Pies",
                                    .dimensionLine = false,
                                    .textColor = 3,
                                    .arrowBlock = {},
                                    .textStyle = italic,
                                    .textAbove = false,
                                    .linearUnit = DimensionStyle::Architectural,
                                    .hidden = true});

        HatchPattern bricks{.name = "LADRILLO", .description = "Aparejo"};
        // Level joints 0.25 apart. The upright ones are 0.25 long with gaps of 0.25, and each next
        // row is moved 0.25, half their period, so they alternate as in a brick wall.
        bricks.rows = {{.angle = 0, .origin = {0, 0}, .step = {0, 0.25}},
                       {.angle = pi / 2, .origin = {0.1, 0}, .step = {0.25, 0.25}, .dashes = {0.25, -0.25}}};
        bricks.properties = properties();
        document.add(bricks);
        photo = document.add(Image{.name = "fotos/fachada.png", .width = 64, .height = 32, .properties = properties()});

        define("FLECHA", {}, {Entity{.shape = Line{{0, 0}, {-1, 0.2}}}, Entity{.shape = Line{{0, 0}, {-1, -0.2}}}});
        Attribute number{
            .tag = "NUMERO", .prompt = "Número de puerta", .text = {"P1", {0.2, 0.2}, 0.1, 0, 1, 0, italic}};
        // Leaves colour, linetype and weight to the insert in two of its parts, and carries a
        // definition that inserts can fill in with an attribute.
        door =
            define("PUERTA", {0.5, 0, 0},
                   {Entity{.color = colorByBlock, .shape = Line{{0, 0}, {0, 0.8}}},
                    Entity{.linetype = linetypeByBlock, .weight = weightByBlock, .shape = Arc{{0, 0}, 0.8, 0, pi / 2}},
                    Entity{.shape = AttributeDefinition{Rare<Attribute>(number)}}},
                   properties());
        // Holds the door mirrored and turned, so the door has to be defined before.
        house = define("CASA", {},
                       {Entity{.shape = Insert{door, {3, 0}, -1, 1, pi / 2}}, Entity{.shape = Circle{{0, 0}, 2}}});
        document.change(house, [](Block &b) { b.file = "casas/A.dwg"; });
    }

    void shapes() {
        add("line", Line{{0, 0, 1}, {5, 2.5, 2}});
        add("point-like line", Line{{1, 1}, {1, 1}});
        // The end angle, about 8.14, is past a full turn of 6.28, so the arc passes through 0.
        add("arc", Arc{{2, 2}, 1.5, 5, 5 + pi});
        add("circle", Circle{{4, 2, 0.5}, 1});
        add("ellipse", Ellipse{{8, 2}, 2, 1, 0.5});
        add("part of an ellipse", Ellipse{{8, 6}, 2, 1, 0.5, 1, 4});
        // The points share the height 1, the first side is curved and the second widens from 0.1
        // to 0.3; the next polyline has another height at each point instead.
        add("polyline", Polyline{{{{0, 5, 1}, 0.5}, {{2, 5, 1}, 0, 0.1f, 0.3f}, {{2, 7, 1}}}, true});
        add("polyline in space", Polyline{{{{0, 5, 1}}, {{2, 5, 2}}, {{2, 7, 3}}}});
        add("smooth curve", Polyline{{{{0, 10}}, {{2, 11}}, {{4, 9}}, {{6, 10}}}, false, true});
        add("closed smooth curve", Polyline{{{{0, 15}}, {{2, 16}}, {{4, 14}}}, true, true});
        // The negative height makes it extend to the other side of its corner, before the turn by
        // 0.3.
        add("rectangle", Rectangle{{10, 10}, 4, -2, 0.3});
        add("point", PointMark{{1, 9, 2}});
        add("point of fixed size", PointMark{{2, 9}, -300});
        const Point corners[] = {{0, 45}, {2, 45}, {2, 46, 1}, {0, 46, 1}};
        Foreign face{"3DFACE"};
        // The corners in DXF codes, 10 to 13 for x, 20 to 23 for y, 30 to 33 for z. They repeat
        // the array above, so both have to change together.
        face.data = "0\n3DFACE\n10\n0\n20\n45\n30\n0\n11\n2\n21\n45\n31\n0\n12\n2\n22\n46\n32\n1\n13\n0"
                    "\n23\n46\n33\n1\n";
        for (int i = 0; i < 4; ++i)
            face.lines.push_back({corners[i], corners[(i + 1) % 4]});
        add("face", std::move(face));
        add("image", ImageReference{photo, {20, 0}, 4, 0.1});
        add("clipped image", ImageReference{photo, {20, 5}, 4, 0, {{0, 0}, {40, 0}, {20, 30}}});
        document.change(entities["line"], [&](Entity &e) {
            e.color = 30;
            e.linetype = linetypeOwn + LinetypeCode(gas.value);
            e.linetypeScale = 0.5f;
            e.weight = 0.5f;
            e.extras = properties();
            e.setHyperlink("https://example.org/muro?a=1&b=2");
            e.setThickness(2.7);
        });
        document.change(entities["circle"], [&](Entity &e) {
            e.layer = hidden;
            e.linetype = linetypeInvisible;
            // The line has to be in the map already; operator[] would otherwise add an empty id
            // under its name.
            e.editProperties([&](Properties &p) { p.add("PAREJA", entities["line"]); });
        });
    }

    void fills() {
        // Filled by position: colour 5 comes second, angle 0.25 and scale 0.5 follow the name,
        // then the outline is on and the mask off.
        const auto fill = [](Fill::Kind kind, const QString &name = {}) {
            return Fill{kind, 5, 6, name, 0.25, 0.5, true, false};
        };
        add("solid circle", Circle{{30, 0}, 1, fill(Fill::Solid)});
        add("arc with lines", Arc{{33, 0}, 1, 0, 2, fill(Fill::Lines)});
        add("ellipse with a picture", Ellipse{{36, 0}, 1.5, 1, 0, 0, 2 * pi, fill(Fill::Picture, "fotos/teja.png")});
        add("polyline with a pattern",
            Polyline{{{{30, 3}}, {{32, 3}, 1}, {{32, 5}}}, true, false, fill(Fill::Pattern, "LADRILLO")});
        add("rectangle with blocks", Rectangle{{34, 3}, 3, 2, 0, fill(Fill::BlockTile, "PUERTA")});
        Fill mask;
        mask.mask = true;
        mask.outline = false;
        add("mask", Rectangle{{30, 0}, 1, 1, 0, mask});
        // A rectangle from which a circle is cut out: two points with bulge 1 make two half
        // circles of radius 1 about (36, 12), so half of it lies beyond the edge at x 36.
        Hatch hatch{
            {Loop{{{{30, 10}}, {{36, 10}}, {{36, 14}}, {{30, 14}}}}, Loop{{{{35, 12}, 1}, {{37, 12}, 1}}, true}},
            fill(Fill::Crossed)};
        add("hatch", hatch);
        hatch.fill = fill(Fill::Pattern, "LADRILLO");
        add("hatch with a pattern", hatch);
        hatch.loops[0].smooth = true;
        hatch.fill = Fill{.kind = Fill::Solid, .color = 9, .name = {}};
        add("solid hatch", hatch);
    }

    void texts() {
        add("text", Text{"Salón %%c12 ²", {0, 20}, 0.5, 0.3, 1.2f, 0, italic, HAlign::Centre, VAlign::Middle});
        add("text of fixed height", Text{"Escala", {0, 21}, 0.5, 0, 1, -250});
        // Height 0 leaves it to the style, which has 0.3.
        add("text of the style's height", Text{"Cursiva", {5, 21}, 0, 0, 1, 0, italic, HAlign::Right, VAlign::Top});
        // The looks start at letters 0, 7 and 15. "Memoria:" with the tab, the a in braces, the
        // backslash, the b and the line break takes 15 letters, so the third look starts with the
        // second line. Braces and backslashes have a meaning of their own in DXF text, so they
        // need care when written.
        add("several lines", MultilineText{{"Memoria:\t{a}\\b\nsegunda línea, larga y sin fin",
                                            {0, 25},
                                            0.25,
                                            0.1,
                                            1,
                                            0,
                                            italic,
                                            HAlign::Centre,
                                            VAlign::Bottom},
                                           3,
                                           1.5f,
                                           std::vector{LetterLook{0, 2, 0.75f, 4, TextStyle::Bold, "Arial"},
                                                       LetterLook{7}, LetterLook{15, 1, 0, 0, TextStyle::Underline}}});
        add("text along an arc", ArcText{"Rotonda", {10, 25}, 3, 0.5, 2.5, 0.4, italic});
    }

    void dimensions() {
        DimensionDetails own;
        own.textHeight = 0.5;
        own.arrowSize = 0.4;
        own.textGap = 0.02;
        own.scaleFactor = 1000;
        own.extensionBeyond = 0.01;
        own.extensionOffset = 0.09;
        own.lineColor = 7;
        own.extensionColor = 8;
        // Looked up by name, because records() keeps no id for this style.
        own.textStyle = document.textStyles().id(u"Trazos");
        own.textColor = 4;
        own.precision = 1;
        own.linearUnit = DimensionStyle::Engineering;
        own.arrowBlock = "PUERTA";
        // In DXF <> stands for the measured value.
        own.text = "<> aprox.";
        own.textAt = Point{2.5, 33};
        add("linear dimension", Dimension{Dimension::Linear, metres, {0, 30}, {5, 31}, {0, 32}, 0.1});
        add("aligned dimension", Dimension{Dimension::Aligned, metres, {0, 30}, {5, 31}, {0, 33}, 0, own});
        add("diameter", Dimension{Dimension::Diameter, metres, {10, 30}, {11, 31}, {12, 32}});
        add("radius", Dimension{Dimension::Radius, metres, {10, 30}, {11, 31}, {12, 32}});
        DimensionDetails corner;
        corner.vertex = {15, 30};
        add("angle", Dimension{Dimension::Angular, metres, {17, 30}, {15, 32}, {16, 31}, 0, corner});
        corner.vertex = {20, 33};
        corner.end = {24, 34};
        add("angle of two lines", Dimension{Dimension::AngularLines, metres, {21, 30}, {23, 30}, {22, 31}, 0, corner});
        document.change(entities["angle of two lines"], [](Entity &e) { e.as<Dimension>()->second = {20, 31}; });
    }

    void inserts() {
        // Fills in the door's definition of the same tag, with "P7" in place of "P1" and a place
        // in the drawing, not in the block: (0.7, 40.2) for an insert at (0, 40).
        Attribute number{.tag = "NUMERO",
                         .prompt = {},
                         .text = {"P7", {0.7, 40.2}, 0.1, 0, 1, 0, italic},
                         .layer = hidden,
                         .color = 6,
                         .hidden = true};
        add("insert", Insert{door, {0, 40}, 1, 1, 0.5, {number}});
        // Mirrored, with unequal scales, and the door inside is mirrored again.
        add("mirrored insert", Insert{house, {10, 40}, -2, 0.5, 1});
    }

    void paper() {
        Layout sheet{.name = "Planta baja", .background = 0xFFFFE0};
        // One mm for 0.05 units: 1 : 50 if a unit is a metre.
        sheet.print = {.paperMm = 1,
                       .drawingUnits = 0.05,
                       .windowFrom = {1, 2},
                       .windowTo = {40, 28},
                       .rotation = 0.3,
                       .left = 5,
                       .top = 6,
                       .right = 7,
                       .bottom = 8};
        sheet.print.landscape = sheet.print.centred = sheet.print.blackAndWhite = true;
        sheet.print.paper = "A3";
        sheet.print.paperSize = {297, 420};
        sheet.print.printer = "Plóter";
        sheet.print.copies = 2;
        Pens pens;
        pens.width[3] = 0.7f;
        pens.color[3] = 0x102030;
        sheet.print.pens = pens;
        sheet.properties = properties();
        // The layout's space can be asked for once it has been added, and the entities below go
        // there.
        const LayoutId layout = document.add(sheet);
        const SpaceId space = document.layouts()[layout].space;
        document.add(
            Layout{.name = "Alzados", .print = {.paperMm = 10, .extents = true, .fit = true, .centred = true}});
        document.add(Layout{.name = "Detalles", .print = {.fit = true, .blackAndWhite = true}});
        add("title", Text{"Planta baja", {1, 1}, 0.5}, space);
        // Comes before the viewport, which takes its id as outline. The circle is 20 high and the
        // viewport 18, so the two don't coincide.
        const Id outline = add("outline", Circle{{20, 14}, 10}, space);
        add("viewport", Viewport{{20, 14}, 20, 18, {5, 5}, 0.02, 0.1, outline, std::vector<LayerId>{hidden}}, space);
        document.setView(space, {{20, 14}, 30, 0.2});
        document.setView(document.model(), {{10, 20}, 60, 0});
    }

    void values() {
        document.setProperties(properties());
        document.changeCurrent([&](Current &c) {
            // Filled by position, so the order has to match the fields of Current: layer, colour,
            // linetype, weight, text style and height, alignments, dimension style.
            c = {walls,       4,     linetypeOwn + LinetypeCode(gas.value), 0.25f, italic, 0.4, HAlign::Right,
                 VAlign::Top, metres};
        });
        document.changeSettings([](Settings &s) {
            s.snaps = SnapEnd | SnapMiddle;
            s.ortho = s.gridShown = true;
            // Off, so the mask from fills() hides nothing when this is drawn.
            s.masks = false;
            s.gridBase = {3, 4};
            s.orthoAngle = 0.1;
            s.gridX = 0.5;
            s.gridY = 0.25;
            s.gridLimits = Box({0, 0}, {100, 50});
            s.pointMode = 35;
            s.pointSize = 0.2;
            s.linetypeScale = 2.5;
            s.lastPoint = {7, 8, 9};
            s.displayUnits = 2;
            s.realUnits = 5;
            s.palette[3] = 0x00C000;
        });
    }
};

} // namespace engine::sample
