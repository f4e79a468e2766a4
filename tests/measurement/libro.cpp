// The workbook that others open: what stands in its cells.
#include "libro.h"
#include "azar.h"
#include "consultas.h"
#include "escritura.h"
#include "lectura.h"
#include "registros_bc3.h"

#include <QRegularExpression>
#include <QtEndian>
#include <gmock/gmock.h>
#include <zlib.h>

using namespace medicion;

namespace {

// The parts of a packed file, by their names
QMap<QString, QString> partes(const QByteArray &zip) {
    QMap<QString, QString> all;
    // ZIP stores its numbers with the lowest byte first, in two or four bytes and at any offset,
    // hence no plain cast.
    const auto number = [&](qsizetype at) { return qFromLittleEndian<quint32>(zip.constData() + at); };
    const auto half = [&](qsizetype at) { return qFromLittleEndian<quint16>(zip.constData() + at); };
    // PK\1\2 begins each entry of the central directory. Its fixed part has 46 bytes, so the
    // search can go on behind it.
    for (qsizetype at = 0; (at = zip.indexOf("PK\1\2", at)) >= 0; at += 46) { // the list at its end
        // Offset 42 leads to the local header: 30 fixed bytes, then a name and an extra field.
        // Their lengths have to be taken from there, since the extra field may differ from the one
        // in the directory.
        const qsizetype entry = number(at + 42), data = entry + 30 + half(entry + 26) + half(entry + 28);
        // The directory gives the unpacked size beforehand, so the buffer fits and one call of
        // inflate is enough.
        QByteArray text(number(at + 24), 0);
        z_stream stream{};
        stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(zip.constData() + data));
        stream.avail_in = number(at + 20);
        stream.next_out = reinterpret_cast<Bytef *>(text.data());
        stream.avail_out = uInt(text.size());
        // Negative window bits mean raw deflate data, without the zlib header, as ZIP stores it.
        // Parts are expected to be deflated.
        inflateInit2(&stream, -MAX_WBITS);
        inflate(&stream, Z_FINISH);
        inflateEnd(&stream);
        all[QString::fromUtf8(zip.mid(at + 46, half(at + 28)))] = QString::fromUtf8(text);
    }
    return all;
}

// The filled cells of a sheet: "A2 text" or "H3 =formula → result"
QStringList celdas(const QMap<QString, QString> &parts, int sheet) {
    // A cell with t="s" doesn't hold its text but the position of it in the shared strings, so
    // these are gathered first and in their order.
    QStringList texts, cells;
    // Groups of a cell: 1 its name, 2 the mark of a shared text, 3 the formula, 4 the stored
    // value. Cells without a value, such as merely formatted ones, don't match and are left out.
    static const QRegularExpression text("<si><t[^>]*>([^<]*)</t></si>"),
        cell("<c r=\"(\\w+)\"[^>]*?( t=\"s\")?(?: t=\"str\")?>(?:<f>([^<]*)</f>)?<v>([^<]*)</v></c>");
    for (const auto &found : text.globalMatch(parts["xl/sharedStrings.xml"]))
        texts += found.captured(1);
    for (const auto &found : cell.globalMatch(parts[QString("xl/worksheets/sheet%1.xml").arg(sheet)])) {
        QString value = found.captured(4);
        // Only quotes are turned back, so that expected formulas can be written plainly. Other
        // entities stay as they are in the XML.
        const QString formula = found.captured(3).replace("&quot;", "\"");
        bool number = false;
        // Twelve digits hide the noise of binary fractions: 583.5600000000001 reads 583.56.
        // Positions of shared texts pass through unchanged.
        if (const double x = value.toDouble(&number); number) value = QString::number(x, 'g', 12);
        cells += found.captured(1) + ' ' + (formula.isEmpty() ? "" : '=' + formula + " → ") +
                 (found.captured(2).isEmpty() ? value : texts.value(value.toInt()));
    }
    return cells;
}

TEST(Libro, HouseWithADoorInItsWall) {
    Base base;
    const Casa casa(base);
    const auto parts = partes(Libro(base, false));
    // The first eight cells are the headings. The wall is 6 x 4.25 x 2.5 = 63.75, and the door,
    // counted by the piece, is -6 without any size.
    EXPECT_EQ(celdas(parts, 1).mid(8), QStringList({"A2 Ed.1 Pl.1 Rec.1", "A3 Norte", "B3 MUR", "C3 6", "D3 4.25",
                                                    "F3 2.5", "H3 =ROUND(PRODUCT(C3:G3),2) → 63.75", "A4 Puerta",
                                                    "B4 P1", "C4 -6", "H4 =ROUND(PRODUCT(C4:G4),2) → -6"}));
    // The door takes 6 x 1.2 x 2.1 = 15.12 off the 63.75 of the wall, and the 48.63 left cost
    // 583.56 at 12. H7 holds the unit in the midst of G7:I7, which does no harm because PRODUCT
    // passes over text in a range.
    const QStringList budget = celdas(parts, 2);
    for (const char *cell :
         {"A2 Capítulo 01 Albañilería", "A3 01.001 m2 Enfoscado", "G6 =ROUND(PRODUCT(B6:F6),2) → -15.12",
          "G7 =SUM(G5:G6) → 48.63", "H7 m2", "I7 12", "J7 =ROUND(PRODUCT(G7:I7),2) → 583.56",
          "A8 =CONCATENATE(\"Total \",A2) → Total Capítulo 01 Albañilería", "J8 =SUM(J2:J7) → 583.56"})
        EXPECT_TRUE(budget.contains(cell)) << cell << "\n" << budget.join('\n').toStdString();
    // Behind the three headings. The formula cuts off 9 characters, which is "Capítulo " with its
    // space, and would cut wrongly if that word changed in the second sheet.
    EXPECT_EQ(celdas(parts, 3).mid(3),
              QStringList({"A2 =RIGHT(Mediciones_y_Presupuesto!A2,LEN(Mediciones_y_Presupuesto!A2)-9) → 01 Albañilería",
                           "B2 =Mediciones_y_Presupuesto!J8 → 583.56", "C2 =B2/B3*100 → 100",
                           "A3 TOTAL PRESUPUESTO DE EJECUCION MATERIAL", "B3 =SUM(B2:B2) → 583.56"}));
    EXPECT_TRUE(celdas(partes(Libro(base, true)), 2).contains("A3 01.001 (E01) m2 Enfoscado"));
}

TEST(Libro, TextsOfOthersAreNeitherFormulasNorCodes) {
    Base base;
    const Casa casa(base);
    Ejecuta(base, Lado::Proyecto, "UPDATE @Partidas SET Texto='=1+1'");
    // An ampersand begins an entity in XML and a code in the page header of a spreadsheet. The
    // name is also very long, and the workbook must still come out readable.
    Ejecuta(base, Lado::Proyecto, "UPDATE @DatosGenerales SET Proyecto=?1", "R&G " + QString(300, '&'));
    // Text stands here without an arrow. As a formula celdas would show it with its result behind.
    EXPECT_TRUE(celdas(partes(Libro(base, false)), 2).contains("A4 =1+1"));
}

TEST(Libro, LongTextsGoOnInTheNextRow) {
    Base base;
    const Casa casa(base);
    // 3299 characters. The last space is trimmed, since the pieces are put together again without
    // one at the end.
    const QString text = QString("Enfoscado maestreado y fratasado ").repeated(100).trimmed();
    Ejecuta(base, Lado::Proyecto, "UPDATE @Partidas SET Texto=?1", text);
    const QStringList budget = celdas(partes(Libro(base, false)), 2).filter("maestreado");
    ASSERT_GT(budget.size(), 1);
    QStringList parts;
    for (const QString &cell : budget)
        parts += cell.section(' ', 1);
    // Joining with one space gives the text back only if it was cut at spaces and nothing was lost
    // or repeated.
    EXPECT_EQ(parts.join(' '), text);
}

TEST(Libro, LinesWithoutUnitsAddNothing) {
    Base base;
    const Casa casa(base);
    // UdCal stays null: a note that has a length but no units.
    Ejecuta(base, Lado::Proyecto, "INSERT INTO @PartidasMedi(IdPartida,Texto,Lo) VALUES(?1,'Nota',3)", casa.partida);
    const QStringList budget = celdas(partes(Libro(base, false)), 2);
    // The note takes row 5 and pushes wall and door down to 6 and 7. The sum moves to G8 and is
    // still 48.63.
    EXPECT_TRUE(budget.contains("C5 3") && budget.contains("G8 =SUM(G5:G7) → 48.63"))
        << budget.join('\n').toStdString();
    // There must be no formula in G5: PRODUCT passes over empty cells and would add the 3 of the
    // length.
    EXPECT_TRUE(budget.filter("G5 ").isEmpty());
}

TEST(Libro, EachChapterHasItsItems) {
    Base base;
    // Out of order on purpose, with capitals, small letters, a letter beyond ASCII and no
    // reference at all.
    for (const char *code : {"ñ", "b", "N", "A", "a1", "Z", ""}) {
        const qint64 chapter = Escribe(base, Lado::Proyecto, Capitulo{.Referencia = code, .Texto = code});
        const qint64 item = GuardaPartida(
            base, Lado::Proyecto,
            {.IdCapitulo = chapter, .Referencia = "E", .TextoResumido = QString("de ") + code, .Precio1 = 1});
        // One unit each, so that the item has something measured.
        Escribe(base, Lado::Proyecto, PartidaMedi{.IdPartida = item, .UdCal = 1});
    }
    QStringList chapters, items;
    // A heading such as "A2 Capítulo b b" gives its text from the fourth word on. Totals don't
    // match, since they are formulas, and items are known by their .001, as counting starts again
    // in each chapter.
    for (const QString &cell : celdas(partes(Libro(base, false)), 2))
        if (cell.contains(QRegularExpression("^A\\d+ Capítulo")))
            chapters += cell.section(' ', 3);
        else if (cell.contains(".001"))
            items += cell.section("de ", 1);
    // Without reference first, then without regard to capitals, and ñ behind z.
    EXPECT_EQ(chapters, QStringList({"", "A", "a1", "b", "N", "Z", "ñ"}));
    // All items were given the same reference, so only their texts show that each stands below its
    // own chapter.
    EXPECT_EQ(items, chapters);
}

TEST(Libro, EmptyProject) {
    Base base;
    const auto parts = partes(Libro(base, false));
    EXPECT_EQ(celdas(parts, 1).size(), 8);
    // Without chapters there are no rows to add up, so the total is a plain 0 and no formula.
    EXPECT_EQ(celdas(parts, 3).mid(3), QStringList({"A2 TOTAL PRESUPUESTO DE EJECUCION MATERIAL", "B2 0"}));
}

// What a BC3 file says that the items cost, with the quantities of its chapters. Those of the measured lines must be
// the same.
double totalDe(const QByteArray &file) {
    const auto read = bc3::Lee(file);
    QHash<QString, double> prices, quantities;
    double total = 0;
    // One pass is enough only while the order holds: prices (C) before the chapters that use them
    // (D), and these before the measured lines (N). A price that came later would count as 0.
    for (const bc3::Registro &record : read.lista) {
        // N names its parent before the item, divided by a backslash, so the last name is the one
        // wanted. The values are in field 2 of D and in field 4 of C and N.
        QByteArrayView names = record.campo(1), rest = record.campo(record.letra == 'D' ? 2 : 4);
        const QString code = read.texto(names.sliced(names.lastIndexOf('\\') + 1));
        if (record.letra == 'C' && !code.endsWith('#')) prices[code] = bc3::Numero(rest).value_or(0);
        // One # at the end marks a chapter and two mark the root, which lists chapters and not
        // items.
        if (record.letra == 'D' && code.endsWith('#') && !code.endsWith("##"))
            while (!rest.isEmpty()) {
                const QString item = read.texto(bc3::Corta(rest, '\\'));
                // Each item has three parts: code, factor and quantity. The factor is passed over.
                bc3::Corta(rest, '\\');
                quantities[item] = bc3::Numero(bc3::Corta(rest, '\\')).value_or(0);
                // Rounded item by item, as the budget is. Rounding only the sum would differ by
                // cents.
                total += Redondeo(quantities[item] * prices.value(item));
            }
        if (record.letra != 'N') continue;
        double sum = 0;
        while (!rest.isEmpty()) {
            // A line has six parts. Its kind and its text are passed over, and units and three
            // sizes remain.
            bc3::Corta(rest, '\\'), bc3::Corta(rest, '\\');
            std::array<Medida, 4> sizes;
            for (Medida &size : sizes)
                size = bc3::Numero(bc3::Corta(rest, '\\'));
            // A line without anything to count gives no value and adds 0.
            sum += Parcial(sizes[0], sizes[1], sizes[2], sizes[3], {}).value_or(0);
        }
        EXPECT_NEAR(sum, quantities.value(code), 1e-6) << code.toStdString();
        EXPECT_NEAR(bc3::Numero(record.campo(3)).value_or(0), quantities.value(code), 1e-6) << code.toStdString();
    }
    return total;
}

TEST(Libro, AllDocumentsComeToTheSame) {
    Base base;
    const Casa casa(base);
    azar::Azar azar;
    QStringList done;
    for (int i = 0; i < 300; ++i) {
        // The changes pile up on the same project, and done keeps their names so that a failure
        // can tell what led to it.
        ASSERT_TRUE(EnTransaccion(base, [&] { done += azar::cambia(base, azar); }));
        if (i % 5) continue;
        // Only multiples of 5 get here, so this is true for every fifteenth i. In the other rounds
        // the empty measure takes the wanted budget back.
        const bool fitted = i % 3 == 0; // to a wanted budget, by second prices
        ASSERT_TRUE(EnTransaccion(base, [&] { AjustaProyecto(base, fitted ? Medida(5000) : Medida()); }));
        constexpr char first[] = "SELECT Ppto1 FROM @DatosGeneralesV";
        // The workbook shows second prices and the BC3 file first ones, so each is compared with
        // its own total.
        const double page = Dato<double>(base, Lado::Proyecto, "SELECT Ppto2 FROM @DatosGeneralesV"),
                     atFirstPrices = Dato<double>(base, Lado::Proyecto, first);
        const std::string last = done.mid(std::max<qsizetype>(0, done.size() - 5)).join(", ").toStdString();
        const QByteArray file = bc3::Exporta(base, {});
        ASSERT_NEAR(totalDe(file), atFirstPrices, 0.001) << last;
        if (Base other; i % 25 == 0) { // and read again
            bc3::Importa(other, Lado::Proyecto, {.bc3 = file});
            ASSERT_NEAR(Dato<double>(other, Lado::Proyecto, first), atFirstPrices, 0.001) << last;
        }
        // The last cell of the summary is the total, and its last word the result behind the
        // arrow.
        const QStringList summary = celdas(partes(Libro(base, false)), 3);
        ASSERT_NEAR(summary.last().section(' ', -1).toDouble(), page, 0.001) << last;
        // The tree rounds each face, before it is multiplied.
        double rounding = 0.01;
        // How far the tree may be off: for each line its count times the price times one plus its
        // size, at two hundredths. Dearer and larger lines allow more.
        for (Consulta line(base, Lado::Proyecto, R"(
                 SELECT abs(coalesce(l.Ud/m.UdCal,0))*q.Precio1*
                   (1+abs(coalesce(l.Lo,1)*coalesce(l.La,1)*coalesce(l.Al,1)*coalesce(l.Ax,1)))
                 FROM @Lineas l JOIN @PartidasMedi m USING(IdLinea) JOIN @Partidas q ON q.IdPartida=m.IdPartida)");
             line.siguienteFila();)
            rounding += 0.02 * std::abs(line.valor<double>(0));
        // The allowance is reckoned with first prices, which page follows only while no budget is
        // wanted.
        if (fitted) continue;
        ASSERT_NEAR(Presupuesto(base), page, rounding) << last;
    }
}

} // namespace
