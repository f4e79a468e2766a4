// The settings file, and the folders of a new user.
#include "ajustes.h"
#include "carpetas.h"
#include "ini.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

void write(const QString &path, const QByteArray &bytes) {
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(bytes);
}
QByteArray read(const QString &path) {
    QFile file(path);
    // The marker tells a missing file from an empty one.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("(none)");
}

// Points the program's folders into a temporary one for the length of a test. The former folders
// must be saved before the new ones are set, and they are put back even when an assertion ends the
// test early.
class EnCarpetas : public testing::Test {
protected:
    void SetUp() override {
        before = CarpetasEnUso();
        FijaCarpetas({folder.path() + "/programa/", folder.path() + "/datos/Varko6/", folder.path() + "/comun/"});
        // The user's own folder is deliberately not made: creating it is part of what the
        // first-run test checks.
        QDir().mkpath(CarpetaDatosComun());
    }
    void TearDown() override { FijaCarpetas(before); }
    QTemporaryDir folder;
    Carpetas before;
};

} // namespace

TEST(FicheroIni, KeepsWhatItDoesNotKnow) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.ind");
    // Section and key differ in case from what is asked for below, and \xD3 is a capital Ó in one
    // byte, so matching must ignore case for accented letters too.
    write(path, "; mine\r\n[Otra]\r\nx=1\r\n\r\n[valores]\r\nDIMENSI\xD3N EJES = 40\r\nParticiones a "
                "ejes=1\r\nnota\r\n\r\n[Fin]\r\ny=2\r\n");
    FicheroIni file(path);
    EXPECT_EQ(file.leeEntero(u"Valores", u"Dimensión ejes", 100), 40);
    // The line stays where it is with its key spelled as before; only the blanks around "=" go.
    file.escribe(u"Valores", u"Dimensión ejes", 50);
    // A new key goes behind the last line of its section, ahead of the blank one, and the quotes
    // keep the outer blanks of its value.
    file.escribe(u"Valores", u"Nueva", u" a ");
    // A new section is put at the end. Greek letters don't fit the file's one-byte characters and
    // are written as \U+ and four hex digits.
    file.escribe(u"Colores", u"Αθήνα", 0.5);
    ASSERT_TRUE(file.graba());
    EXPECT_EQ(read(path),
              "; mine\r\n[Otra]\r\nx=1\r\n\r\n[valores]\r\nDIMENSI\xD3N EJES=50\r\nParticiones a ejes=1\r\nnota\r\n"
              "Nueva=\" a \"\r\n\r\n[Fin]\r\ny=2\r\n[Colores]\r\n\\U+0391\\U+03B8\\U+03AE\\U+03BD\\U+03B1=0.5\r\n");
    // Read through a new object, so the values come from the disk and not from what the first one
    // remembers.
    EXPECT_EQ(FicheroIni(path).leeTexto(u"VALORES", u"nueva"), " a ");
    EXPECT_EQ(FicheroIni(path).leeReal(u"Colores", u"Αθήνα", 0), 0.5);
}

TEST(FicheroIni, ReadsNumbersAsWindowsDoes) {
    const QTemporaryDir folder;
    write(folder.filePath("a.ind"), "[V]\nhex=0x1F\nbad=12a\ncomma=1,5\npoint=1.5\nyes=-1\nno=0\n");
    const FicheroIni file(folder.filePath("a.ind"));
    EXPECT_EQ(file.leeEntero(u"V", u"hex", 0), 31);
    // A number with letters behind it gives the default, not the 12 it begins with.
    EXPECT_EQ(file.leeEntero(u"V", u"bad", 7), 7);
    EXPECT_EQ(file.leeReal(u"V", u"comma", 0), 1.5);
    EXPECT_EQ(file.leeReal(u"V", u"point", 0), 1.5);
    // −1 counts as true as well as 1.
    EXPECT_TRUE(file.leeLogico(u"V", u"yes", false));
    EXPECT_FALSE(file.leeLogico(u"V", u"no", true));
    EXPECT_TRUE(file.leeLogico(u"V", u"none", true));
}

TEST_F(EnCarpetas, LengthsAreKeptInMetres) {
    FicheroIni file(folder.filePath("VARKO.IND"));
    // Unit 1 is the centimetre: the default camera distance of 0.06 m is then read as 6 and the
    // height of 3 m as 300.
    file.escribe(u"Valores", u"Unidades reales", 1);
    ajustes = LeeAjustes(file);
    EXPECT_DOUBLE_EQ(ajustes.DistanciaCamara, 6);
    EXPECT_DOUBLE_EQ(ajustes.AlturaGeneral, 300);
    EXPECT_DOUBLE_EQ(ajustes.FactorUnidades(), 0.01);
    // 4 cm must reach the file as 0.04, whatever the unit in use.
    ajustes.EspesorCamara = 4;
    EscribeAjustes(file, ajustes);
    EXPECT_EQ(file.leeTexto(u"Camaras", u"Distancia"), "0.06");
    EXPECT_EQ(file.leeTexto(u"Camaras", u"Espesor"), "0.04");
    EXPECT_EQ(file.leeTexto(u"Valores", u"Paleta"), "Varko.Pal") << "so that the user's folder can move";
    EXPECT_EQ(LeeAjustes(file), ajustes) << "everything written is read back";
    // The settings are global, so a test that changes them has to leave the defaults behind.
    ajustes = {};
}

TEST_F(EnCarpetas, OddValuesDoNoHarm) {
    FicheroIni file(folder.filePath("VARKO.IND"));
    file.escribe(u"Valores", u"Unidades reales", -3);
    file.escribe(u"Valores", u"Unidades dibujo", 9);
    file.escribe(u"Valores", u"Orto", 2);
    file.escribe(u"Valores", u"Modo Particiones", 2);
    file.escribe(u"Valores", u"Resolución Arcos", 0);
    file.escribe(u"Valores", u"Dimensión Señales", -5);
    file.escribe(u"Valores", u"Factor Escala", 0);
    file.escribe(u"Particiones", u"Par4", 0);
    file.escribe(u"Puertas", u"TamP1", 1e300);
    file.escribe(u"Valores", u"Directorio Bloques", CarpetaPrograma() + "bloques");
    // Read while Orto is still 2; the comparison below takes place after it has become 1.
    const Ajustes a = LeeAjustes(file);
    EXPECT_FALSE(a.ModoOrto) << "on only when it is 1";
    file.escribe(u"Valores", u"Orto", 1);
    // A file that doesn't exist gives the defaults, so one comparison shows that each odd value
    // written above was replaced by its default. The blocks folder inside the program's folder
    // counts as the default too.
    EXPECT_EQ(LeeAjustes(file), LeeAjustes(FicheroIni(folder.filePath("none"))));
    EXPECT_EQ(a.ResolucionArcos, 100);
    // A folder outside the program's is the user's choice and is kept.
    file.escribe(u"Valores", u"Directorio Bloques", folder.path() + "/bloques");
    EXPECT_EQ(LeeAjustes(file).DirectorioBloques, folder.path() + "/bloques");
}

TEST_F(EnCarpetas, FirstRunCopiesTheDefaultFiles) {
    // Each file contains its own name, so the checks below can tell which one was copied even
    // where the copy is spelled differently.
    for (const char *name : {"Varko.ind", "Varko.pgp", "Varko.pat", "varko.pim", "valcarpin.dat", "IMPRESION.DAT"})
        write(CarpetaDatosComun() + name, name);
    // The installed file may be read-only; the copy must not inherit that, or the settings could
    // not be saved.
    QFile::setPermissions(CarpetaDatosComun() + "Varko.ind", QFile::ReadOwner);
    EXPECT_EQ(Creadatosiniciales(), QStringList()) << "the files for other languages may be missing";
    EXPECT_EQ(read(CarpetaDatos() + "VARKO.IND"), "Varko.ind");
    EXPECT_TRUE(QFileInfo(CarpetaDatos() + "VARKO.IND").isWritable());
    EXPECT_EQ(read(CarpetaDatos() + "IMPRESION.DAT"), "IMPRESION.DAT");
    EXPECT_TRUE(QDir(CarpetaSegFiles()).exists());

    // VARKO.IND marks a user who has been here before. While it exists nothing is copied, not even
    // the file removed two lines below.
    write(CarpetaDatos() + "VARKO.IND", "mine");
    write(CarpetaDatos() + "varko.pgp", "mine");
    QFile::remove(CarpetaDatos() + "valcarpin.dat");
    EXPECT_EQ(Creadatosiniciales(), QStringList());
    EXPECT_EQ(read(CarpetaDatos() + "VARKO.IND"), "mine") << "only for a new user";
    EXPECT_EQ(read(CarpetaDatos() + "valcarpin.dat"), "(none)");
    // Without it he counts as new again: missing files are filled in, those present are not
    // overwritten.
    QFile::remove(CarpetaDatos() + "VARKO.IND");
    Creadatosiniciales();
    EXPECT_EQ(read(CarpetaDatos() + "VARKO.IND"), "Varko.ind");
    EXPECT_EQ(read(CarpetaDatos() + "valcarpin.dat"), "valcarpin.dat");
    EXPECT_EQ(read(CarpetaDatos() + "varko.pgp"), "mine") << "what he has changed stays";

    QFile::remove(CarpetaDatos() + "VARKO.IND");
    QFile::remove(CarpetaDatosComun() + "Varko.pat");
    // The user's copy has to go as well, since a file he already has is not looked for among the
    // common ones.
    QFile::remove(CarpetaDatos() + "Varko.pat");
    EXPECT_EQ(Creadatosiniciales(),
              QStringList("Data Error 06\n\n" + QDir::toNativeSeparators(CarpetaDatosComun() + "Varko.pat")));
    QFile::remove(CarpetaDatosComun() + "Varko.ind");
    QFile::remove(CarpetaDatos() + "VARKO.IND");
    // value(0) gives an empty string for an empty list, so a missing error fails the test instead
    // of ending the program.
    EXPECT_TRUE(Creadatosiniciales().value(0).startsWith("Data Error 04A"));
}

TEST_F(EnCarpetas, TemplateIsLookedForWhereTheUserHasIt) {
    QDir().mkpath(CarpetaDatos());
    write(CarpetaDatosComun() + "Varko.vdml", "");
    ajustes.PlantillaDibujo = "Mia.vdml";
    // The template named in the settings exists nowhere yet, so the common Varko.vdml takes its
    // place.
    EXPECT_EQ(RutaPlantilla(), CarpetaDatosComun() + "Varko.vdml");
    write(CarpetaDatos() + "MIA.vdml", "");
    // Found although the settings spell it Mia, and returned as it is spelled on the disk, which
    // matters where file names are case-sensitive.
    EXPECT_EQ(RutaPlantilla(), CarpetaDatos() + "MIA.vdml");
    ajustes = {};
}

TEST(Ajustes, LengthsStayInAnotherUnit) {
    ajustes.UnidadesReales = 1;
    EXPECT_NEAR(ajustes.GruesosParticion[0], 7, 1e-9);
    ajustes.GruesoParticion = 12;
    // Changing the unit converts the lengths already set: 12 cm become 120 mm.
    ajustes.UnidadesReales = 2;
    EXPECT_NEAR(ajustes.GruesoParticion, 120, 1e-9);
    ajustes = {};
}

TEST(ConExtension, IsThereWhateverWasTyped) {
    // A dot in a folder's name or at the start of the file's name begins no extension, and one in
    // capitals is replaced by the lower-case form.
    for (const auto &[typed, name] : {std::pair{"/obras/casa", "/obras/casa.mdb"},
                                      {"/obras/casa.txt", "/obras/casa.mdb"},
                                      {"/obras.v1/casa.MDB", "/obras.v1/casa.mdb"},
                                      {"/obras.v1/casa", "/obras.v1/casa.mdb"},
                                      {"/obras/.casa", "/obras/.casa.mdb"}})
        EXPECT_EQ(ConExtension(typed, ".mdb"), name);
}
