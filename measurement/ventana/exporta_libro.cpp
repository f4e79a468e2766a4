/*
 * Asks whether to include references and where to save, builds the workbook on another thread and
 * writes it in one go, then opens it with the system's program for such files. Cancelling either
 * question ends it before anything is written.
 */
#include "exporta_libro.h"

#include "avisos.h"
#include "ficheros_proyecto.h"
#include "files/whole_file.h"
#include "libro.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDesktopServices>
#include <QUrl>

using namespace medicion;

void ExportaLibro(Base &base) {
    const QMessageBox::StandardButton referencias =
        PreguntaGuardar(Traduce("¿Incluir referencias de la Base de Datos General?"));
    if (referencias != QMessageBox::Yes && referencias != QMessageBox::No) return;
    const QString ruta =
        PideFichero(FIni, "Exportar a Excel", Traduce("Libros de Excel") + " (*.xlsx *.XLSX)", ".xlsx");
    if (ruta.isEmpty()) return;
    const bool guardado = Intenta("No se pudo guardar el libro", [&] {
        base.comprueba(); // the thread below reads the file, where another program may have put its project
        const QByteArray libro = Trabajo(Traduce("Exportar a Excel")).aparte([&](const std::function<bool(double)> &) {
            Base propia(base.fichero(Lado::Proyecto)); // each thread has its own connection
            return Libro(propia, referencias == QMessageBox::Yes);
        });
        // The failed write comes as a value; thrown, it reaches the user through Intenta and
        // leaves guardado false.
        if (const auto escrito = engine::files::writeWhole(ruta, libro); !escrito)
            throw std::runtime_error(escrito.error.toStdString());
    });
    // Tried only after a successful save. Failing to open gets its own message, so that the user
    // knows the file is there.
    if (guardado && !QDesktopServices::openUrl(QUrl::fromLocalFile(ruta)))
        Avisa(Traduce("El libro se ha guardado, pero no se puede abrir:") + "\n\n" + QDir::toNativeSeparators(ruta));
}
