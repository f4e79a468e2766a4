/*
 * Turns what a finished read reports into text and sorts it by weight: grave messages are
 * collected for one box, the others go to the history of the main window. Converted and loosened
 * elements are first gathered, so that each of these two kinds makes one line however many
 * messages it has. If a document was read, its pictures are then looked up and its elements
 * counted, and too many of them add one more line to the box, which is shown last. The check of
 * the drawing's size stands apart and needs just the document and a lower limit.
 */
#include "informe_lectura.h"

#include "ajustes.h"
#include "avisos.h"
#include "document/entity_count.h"
#include "render/pictures.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileInfo>

using engine::files::Loaded;

// The sentence for the problem comes first, then the detail, then the count when it is above 1:
// detail "X" with count 3 ends in ": X (3)".
static QString palabras(const Loaded::Message &mensaje) {
    using enum Loaded::Problem;
    const auto texto = [&] {
        switch (mensaje.problem) {
        case NotFound:
            return "No se encuentra el archivo";
        case Unreadable:
            return "No se puede leer el archivo";
        case UnknownFormat:
            return "El archivo no es un dibujo que Varko conozca";
        case TooOld:
            return "El dibujo es de una versión demasiado antigua";
        case TooNew:
            return "El dibujo es de una versión más nueva que este programa";
        case Damaged:
            return "El archivo está dañado; se ha recuperado lo que se podía leer";
        case Skipped:
            return "No se han leído algunos elementos";
        case Redrawn:
            return "Convertidos en elementos más sencillos";
        case Loosened:
            return "Sueltos de lo que seguían en el otro programa";
        case Stopped:
            return "Se ha interrumpido la lectura";
        }
        return "";
    }();
    QString linea = Traduce(QString::fromUtf8(texto));
    if (!mensaje.detail.isEmpty() && !QFileInfo(mensaje.detail).isAbsolute()) linea += ": " + mensaje.detail;
    return mensaje.count > 1 ? linea + QString(" (%1)").arg(mensaje.count) : linea;
}

void InformaDeLectura(const QString &ruta, const Loaded &leido, const QString &original) {
    QStringList graves;
    Loaded::Message juntos[] = {{Loaded::Problem::Redrawn, {}}, {Loaded::Problem::Loosened, {}}}; // a line for each
    for (const Loaded::Message &mensaje : leido.messages) {
        if (mensaje.problem == Loaded::Problem::Stopped) continue;
        // Details are strung together, each with its own count, as the joint message has room for
        // one count only: "A" three times and "B" once become "A (3), B".
        if (const auto suyo = std::ranges::find(juntos, mensaje.problem, &Loaded::Message::problem);
            suyo != std::end(juntos)) {
            suyo->detail += (suyo->detail.isEmpty() ? "" : ", ") + mensaje.detail;
            if (mensaje.count > 1) suyo->detail += QString(" (%1)").arg(mensaje.count);
            continue;
        }
        // If nothing could be read, whatever message is left goes into the box; after a successful
        // read only damage does.
        const bool grave = !leido || mensaje.problem == Loaded::Problem::Damaged;
        grave ? void(graves += palabras(mensaje)) : FIni->AnadeHistorial(palabras(mensaje));
    }
    for (const Loaded::Message &mensaje : juntos)
        if (!mensaje.detail.isEmpty()) FIni->AnadeHistorial(palabras(mensaje));
    if (leido) InformaDeImagenes(*leido.document, original);
    if (leido && entityCount(*leido.document, leido.document->model()) > engine::mostInBlocks)
        graves += Traduce("Los bloques contienen otros tantas veces que no se puede mostrar todo el dibujo");
    if (!graves.isEmpty()) Avisa(QDir::toNativeSeparators(ruta) + "\n\n" + graves.join('\n'));
}

void InformaDeTamano(const engine::Document &documento, double minimo) {
    const engine::Box caja = documento.extents(documento.model());
    const double metros = std::max(caja.width(), caja.height()) * ajustes.metrosPorUnidad();
    // With minimo 0.5, a drawing of 30 m passes in silence, while 0.3 m is told with three
    // decimals and 4500 m with none. An empty drawing, or one without extent, has no size to
    // judge.
    if (caja.empty() || metros == 0 || (metros > minimo && metros < 2000)) return;
    FIni->AnadeHistorial(Traduce("¿Otras unidades? El dibujo mide") + ' ' + FormatoFijo(metros, metros > 1 ? 0 : 3) +
                         " m (" + Traduce("Archivo") + ", " + Traduce("Unidades originales del dibujo") + ')');
}

void InformaDeImagenes(const engine::Document &documento, const QString &ruta) {
    for (const engine::Image &imagen : documento.images())
        if (engine::findPicture(imagen.name, QFileInfo(ruta).absolutePath()).isEmpty())
            FIni->AnadeHistorial(Traduce("No se encuentra la imagen:") + ' ' + imagen.name);
}
