// Good files of each kind, for the readers to be given damaged ones: corpus FOLDER
#include "../engine/sample_document.h"

#include "escritura_vkd.h"
#include "files/files.h"

#include <QDir>
#include <QGuiApplication>

using namespace engine;

int main(int argc, char **argv) {
    const QGuiApplication application(argc, argv);
    const QDir folder(argv[1]);
    const sample::Drawing full;
    Document small;
    small.add(Line{{0, 0}, {1, 0}});
    small.add(Text{"a", {0, 0}, 1});
    bool good = true;
    const auto write = [&](const QString &name, const QByteArray &content) {
        QFile file(folder.filePath(name));
        // The earlier result comes last in the chain, so a file is still written after another has
        // failed, while one failure is enough for the exit code. Empty content counts as a failure
        // too.
        good = folder.mkpath(name.section('/', 0, 0)) && file.open(QIODevice::WriteOnly) && file.write(content) > 0 && good;
    };
    const auto save = [&](const QString &name, const Document &document) {
        good = folder.mkpath(name.section('/', 0, 0)) && files::save(document, folder.filePath(name)) && good;
    };
    save("native/full.vdml", full.document);
    save("native/small.vdml", small);
    save("native/small.vdcl", small);
    save("dxf/full.dxf", full.document);
    save("dxf/small.dxf", small);
    // Spelt out by hand, to have a POLYLINE with separate VERTEX and SEQEND records whatever the
    // writer makes of a polyline.
    write("dxf/old.dxf", "0\nSECTION\n2\nENTITIES\n0\nPOLYLINE\n8\n0\n66\n1\n70\n16\n71\n2\n72\n2\n0\nVERTEX\n10\n0\n20\n0\n70\n64\n"
                         "0\nVERTEX\n10\n1\n20\n0\n0\nSEQEND\n0\nSPLINE\n71\n2\n40\n0\n10\n1\n20\n2\n0\nENDSEC\n0\nEOF\n");
    save("dwg/full.dwg", full.document);
    save("dwg/small.dwg", small);
    write("patterns/a", "*BRICK,wall\n45,0,0,0,1,.5,-.5\nA,.5,-.2,[\"GAS\",STANDARD,S=.1],-.25\n");
    QFile older(CASES "/legacy_format/planta.vkd");
    // If the sample cannot be opened, its copy would be empty, and write reports that as well.
    good = older.open(QIODevice::ReadOnly) && good;
    write("vkd/plan.vkd", older.readAll());
    // The full drawing goes through the conversion first, so that the readers also get a file with
    // many kinds of record.
    write("vkd/full.vkd", vkd::EscribeArchivo(vkd::Convierte(full.document, true).archivo));
    return good ? 0 : 1;
}
