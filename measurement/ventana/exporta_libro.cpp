#include "exporta_libro.h"

#include "avisos.h"
#include "cambios.h"
#include "ficheros.h"
#include "ficheros_proyecto.h"
#include "files/whole_file.h"
#include "libro.h"
#include "pide_destino.h"
#include "textos_medicion.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDesktopServices>
#include <QUrl>

using namespace medicion;

namespace {

QString pideDestino() {
    const QString ruta = PideDestino(FIni, Traduce("Exportar a Excel"), UltimaCarpeta(),
                                     Traduce("Libros de Excel") + " (*.xlsx *.XLSX)", ".xlsx");
    if (!ruta.isEmpty()) RecuerdaCarpeta(ruta);
    return ruta;
}

// What went wrong; empty when the file is there
QString escribe(Base &base, bool referencias, const QString &ruta) try {
    const QByteArray libro = Trabajo(Traduce("Exportar a Excel")).aparte([&](const std::function<bool(double)> &) {
        Base propia(base.fichero(Lado::Proyecto)); // each thread has its own connection
        return Libro(propia, referencias);
    });
    const auto escrito = engine::files::writeWhole(ruta, libro);
    return escrito ? QString() : escrito.error + '\n';
} catch (const ErrorBase &error) {
    return TextoDeError(error) + '\n';
} catch (const std::runtime_error &error) {
    return QString::fromStdString(error.what()) + '\n';
}

} // namespace

void ExportaLibro(Base &base) {
    const QMessageBox::StandardButton referencias = PreguntaGuardar(textos::IncluirReferenciasBaseGeneral);
    if (referencias != QMessageBox::Yes && referencias != QMessageBox::No) return;
    const QString ruta = pideDestino();
    if (ruta.isEmpty()) return;
    if (const QString fallo = escribe(base, referencias == QMessageBox::Yes, ruta); !fallo.isEmpty())
        Avisa(Traduce("No se pudo guardar el libro") + "\n\n" + fallo.trimmed());
    else if (!QDesktopServices::openUrl(QUrl::fromLocalFile(ruta)))
        Avisa(Traduce("El libro se ha guardado, pero no se puede abrir:") + "\n\n" + QDir::toNativeSeparators(ruta));
}
