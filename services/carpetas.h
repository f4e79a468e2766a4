// Where the program's files lie, and what a new user gets. All folders end in "/".
#pragma once

#include <QString>
#include <QStringList>

struct Carpetas {
    QString Programa;   // of the executable
    QString Datos;      // the user's own: settings, aliases, palette, last drawing, backup copies
    QString DatosComun; // what the program ships
};
const Carpetas &CarpetasEnUso();
void FijaCarpetas(const Carpetas &folders); // instead of the system's

inline QString CarpetaPrograma() {
    return CarpetasEnUso().Programa;
}
inline QString CarpetaDatos() {
    return CarpetasEnUso().Datos;
}
inline QString CarpetaDatosComun() {
    return CarpetasEnUso().DatosComun;
}
QString CarpetaSegFiles(); // backup copies

namespace fichero { // in the user's folder
inline constexpr char Ajustes[] = "VARKO.IND", Alias[] = "varko.pgp", Claves[] = "varko.pgl",
                      Idioma[] = "Formularios.txt", UltimoDibujo[] = "Ult_vrk.vdml", Plantilla[] = "Varko.vdml";
}

// The file as it is spelt on disk, found without regard to case; the same path when there is none.
QString RutaFichero(const QString &path);
bool MismoFichero(const QString &one, const QString &other); // also by a link, or where neither is there
// With this ending in place of the one that was typed, if any.
QString ConExtension(const QString &path, const QString &ending);
// The drawing that "NUEVO" starts with: the user's template where it can be found, else the one that the program ships.
QString RutaPlantilla();
QString BuscaPlantilla(const QString &name); // empty: it is not there

// For a new user: makes his folders, and copies the default files into them. Gives the messages to show, each in a box
// of its own.
QStringList Creadatosiniciales();
QStringList Creadatosmediciones(); // the empty databases, when the user has no project yet
