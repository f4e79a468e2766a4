// Makes the files that the program ships, when it is built: what the program itself knows best (settings, commands,
// palette, template drawing, arrow blocks), and the text files of this folder in the form that it writes.
#include "ajustes.h"
#include "biblioteca.h"
#include "bloques.h"
#include "comandos.h"
#include "ficheros.h"
#include "files/files.h"
#include "files/whole_file.h"
#include "ini.h"
#include "unidad_dibujo.h"
#include "windows_1252.h"

#include <QCoreApplication>
#include <QDir>
#include <QDirIterator>
#include <QtEndian>

using namespace engine;

namespace {

// The target folder with its final slash. main sets it before anything is written, since names are
// simply appended to it.
QString carpeta;

// The exit status 1 lets the build notice that the files are not complete.
void fail(const QString &what) {
    qCritical().noquote() << what;
    std::exit(1);
}

void escribe(const QString &name, const QByteArray &bytes) {
    // The name may contain folders, as those of the copied texts can, so they are made first.
    QDir().mkpath(QFileInfo(carpeta + name).path());
    if (const files::Written written = files::writeWhole(carpeta + name, bytes); !written) fail(written.error);
}

void escribeTexto(const QString &name, QString text) {
    // The text must come with plain \n; a \r\n already in it would turn into \r\r\n.
    escribe(name, AWindows1252(text.replace("\n", "\r\n")));
}

void guarda(const Document &document, const QString &name) {
    if (const files::Saved saved = files::save(document, carpeta + name); !saved) fail(saved.error);
}

// Little-endian numbers of 32 bits.
QByteArray tabla(std::span<const std::uint32_t> numbers) {
    // Four bytes for each number, left unset because the next line fills them all: 10 becomes 0A
    // 00 00 00.
    QByteArray bytes(static_cast<qsizetype>(numbers.size() * 4), Qt::Uninitialized);
    qToLittleEndian<std::uint32_t>(numbers.data(), static_cast<qsizetype>(numbers.size()), bytes.data());
    return bytes;
}

void ajustesYAlias() {
    // The file is built from nothing, so that no key from an earlier run stays in it.
    QFile::remove(carpeta + "VARKO.IND");
    FicheroIni file(carpeta + "VARKO.IND");
    Ajustes nuevos;
    // So that a new user's lines meet.
    nuevos.Aproximacion = SnapEnd | SnapMiddle | SnapNearest | SnapPoint | SnapIntersection;
    EscribeAjustes(file, nuevos);
    // These keys are taken out after EscribeAjustes has written the settings, and before the file
    // is stored.
    for (const auto &[section, key] : {std::pair{u"Valores", u"Paleta"}, {u"Datos Impresion", u"Plumillas"}})
        file.borra(section, key); // they lie in the folder of each user
    if (!file.graba()) fail("VARKO.IND");

    QString text = "; Alias de comandos: en cada línea el comando en las columnas 1 a 15, \"=\" en la 16 y el alias a "
                   "continuación.\n; Se cambian también en Herramientas > Alias.\n\n";
    // leftJustified fills up to 15 characters but doesn't cut, so a longer key would push the "="
    // out of column 16. The first entry of the table is passed over, and commands without a key
    // get no line.
    for (const Comando &command : TablaComandos().subspan(1))
        if (!command.clave.isEmpty())
            text += command.clave.toString().leftJustified(15) + '=' + command.alias.toString() + '\n';
    escribeTexto("varko.pgp", text);
}

void tablasDeColores() {
    std::vector<std::uint32_t> palette, pens;
    // Each colour becomes three numbers of 32 bits, red first: 0xFF8000 is stored as 255, 128, 0
    // and takes 12 bytes.
    for (const std::uint32_t rgb : defaultPalette())
        palette.insert(palette.end(), {rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF});
    escribe("Varko.Pal", tabla(palette));
    for (std::uint32_t color = 0; color < 256; ++color)
        pens.push_back(color); // printed as drawn
    // resize leaves the 256 colours alone and fills only the new second half, one width for each
    // colour: 10 is 0.1 mm. The table has 2048 bytes in all.
    pens.resize(512, 10);      // in hundredths of a millimetre
    escribe("Varko.pim", tabla(pens));
}

Fill solido() {
    Fill fill;
    fill.kind = Fill::Solid;
    return fill;
}

// The tip is the origin, the dimension line comes from the left, and the size is 1.
std::vector<std::pair<QString, std::vector<Entity>>> flechas() {
    const auto shape = [](Shape s) { return std::vector{Entity{.id = {}, .layer = {}, .shape = std::move(s)}}; };
    const auto closed = [&](std::vector<Point> points, bool solid) {
        Polyline p{{}, true};
        for (const Point point : points)
            p.vertices.push_back({point});
        if (solid) p.fill = solido();
        return shape(p);
    };
    std::vector<std::pair<QString, std::vector<Entity>>> blocks;
    for (const auto &[degrees, length] : {std::pair{15, 1.0}, {30, 0.9}, {90, 0.5}}) {
        // degrees is the whole opening of the tip, so dividing by 360 instead of 180 gives half of
        // it in radians. For 30 degrees and length 0.9 this is 0.9 * tan 15°, about 0.24 to each
        // side of the line.
        const double half = length * std::tan(degrees * pi / 360);
        const QString name = "VARKO_COTA_F" + QString::number(degrees);
        // The open form runs from one end through the tip to the other; the one with R joins the
        // same three points into a filled triangle.
        blocks.emplace_back(name, shape(Polyline{{{{-length, half}}, {{0, 0}}, {{-length, -half}}}}));
        blocks.emplace_back(name + 'R', closed({{0, 0}, {-length, half}, {-length, -half}}, true));
    }
    blocks.emplace_back("VARKO_COTA_OBLIC", shape(Line{{-0.5, -0.5}, {0.5, 0.5}}));
    // The same slanted stroke as a filled strip, about 0.11 wide.
    blocks.emplace_back("VARKO_COTA_OBLICG",
                        closed({{-0.54, -0.46}, {-0.46, -0.54}, {0.54, 0.46}, {0.46, 0.54}}, true));
    for (const bool solid : {false, true}) {
        const QString end = solid ? "R" : "";
        const Rare<Fill> fill = solid ? Rare(solido()) : Rare<Fill>();
        // Half the width of a tip of length 1 that opens 30 degrees, about 0.27. Its body lies at
        // positive x, opposite to the arrows above.
        const double half = std::tan(pi / 12);
        blocks.emplace_back("VARKO_COTA_CIRC" + end, shape(Circle{{0, 0}, 0.25, fill}));
        blocks.emplace_back("VARKO_COTA_RECT" + end,
                            closed({{-0.25, -0.25}, {0.25, -0.25}, {0.25, 0.25}, {-0.25, 0.25}}, solid));
        blocks.emplace_back("VARKO_COTA_EXT" + end, closed({{0, 0}, {1, half}, {1, -half}}, solid)); // from outside
    }
    return blocks;
}

void dibujos(const QString &source) {
    Document plantilla;
    for (auto &[name, entities] : flechas()) {
        Document block;
        NormalizaEntidadesBloque(block, entities, true);
        for (const Entity &entity : entities)
            block.add(entity);
        guarda(block, name + ".vdi");
        // The template carries only the arrow that its dimension style names below. Both places
        // must have the same name, and it must be one that flechas makes.
        if (name == u"VARKO_COTA_F15R") plantilla.importAsBlock(block, name);
    }
    for (HatchPattern &pattern : files::readPatterns(source + "Varko.pat"))
        plantilla.add(std::move(pattern));
    for (Linetype &linetype : files::readLinetypes(source + "Varko.lin"))
        plantilla.add(std::move(linetype));
    plantilla.change(plantilla.current().dimensionStyle,
                     [](DimensionStyle &style) { style.arrowBlock = "VARKO_COTA_F15R"; });
    plantilla.setModified(false);
    guarda(plantilla, "Varko.vdml");
}

// The library: a block file for each description, in the same folders, under the title that the user reads.
void biblioteca(const QString &source) {
    QDirIterator files(source, {"*.txt"}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        BloqueDeBiblioteca bloque = LeeBloque(files.next());
        // Only the innermost folder counts, so files from deeper levels land directly under
        // Objet2d.
        QString folder = files.fileInfo().dir().dirName();
        // The capital comes before the comparison with Cajetines, which heeds case.
        folder[0] = folder[0].toUpper();
        Document document;
        NormalizaEntidadesBloque(document, bloque.entidades, true);
        for (const Entity &entity : bloque.entidades)
            document.add(entity);
        if (folder != u"Cajetines") // these are in millimetres of paper, all others in metres
            PonUnidad(document, 0, true);
        // guarda, unlike escribe, doesn't create folders.
        QDir().mkpath(carpeta + "Objet2d/" + folder);
        // The title is cut at the first " (": "Mesa (redonda)" would be saved as Mesa.vdi. Titles
        // in one folder must therefore differ before the parenthesis, or the later block replaces
        // the earlier.
        guarda(document, "Objet2d/" + folder + '/' + bloque.titulo.section(" (", 0, 0) + ".vdi");
    }
}

} // namespace

int main(int argc, char **argv) {
    const QCoreApplication application(argc, argv);
    if (argc != 3) fail("genera SOURCE TARGET");
    const QString source = QString::fromLocal8Bit(argv[1]) + '/';
    carpeta = QString::fromLocal8Bit(argv[2]) + '/';
    QDir().mkpath(carpeta);

    QDirIterator texts(source, {"*.pat", "*.lin", "*.pgl", "*.pgp", "*.txt", "*.dat"}, QDir::Files,
                       QDirIterator::Subdirectories);
    while (texts.hasNext()) {
        QFile file(texts.next());
        if (!file.open(QIODevice::ReadOnly)) fail(file.errorString());
        const QString name = QDir(source).relativeFilePath(file.fileName());
        // The pattern *.txt also finds the build script and the block descriptions; the latter are
        // input for biblioteca below and aren't shipped as text.
        if (name != u"CMakeLists.txt" && !name.startsWith("bloques/"))
            escribeTexto(name, QString::fromUtf8(file.readAll()));
    }
    escribe("IMPRESION.DAT", {}); // wanted by the first run, read by nobody
    ajustesYAlias();
    tablasDeColores();
    // Patterns and line types are read from the source folder, not from the converted copies
    // written above.
    dibujos(source);
    for (const char *base : {"_Varko.mdb", "Proyecto.mdb", "GNueva.mdb"})
        medicion::CreaBase(carpeta + base);
    biblioteca(source + "bloques");
}
