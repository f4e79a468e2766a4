// BUSCATEXTO: shows the texts that hold all the words wanted, one after the other. When texts are selected, only those
// are searched.
#include "avisos.h"
#include "consulta/busqueda_texto.h"
#include "ordenes.h"
#include "pide_datos.h"
#include "texto_entidad.h"
#include "textos.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QLineEdit>
#include <QScopeGuard>

using namespace engine;

namespace {

// Offered as the default in the next search, whichever drawing that one runs in.
QString UltimoTextoBuscado;

void muestra(DrawingView &vista, const Entity &texto) {
    const Box caja = vista.document().box(texto, vista.unitsPerMm());
    // The longer side is taken as half the view, so the text keeps room around it: one of 4 by 0.2
    // is shown in a square of 8 by 8.
    const double lado = std::max(caja.width(), caja.height());
    vista.zoomTo(Box(caja.centre() - Point{lado, lado}, caja.centre() + Point{lado, lado}));
    vista.setHighlight(std::array{texto.id});
}

// The first letter typed answers, without Enter. Meanwhile the drawing can be panned and zoomed.
bool quiereOtro(DrawingView &vista) {
    QLineEdit &linea = FIni->lineaComando();
    // Cleared before connecting, so that what was left on the line does not count as an answer.
    linea.clear();
    bool quiere = false;
    const auto conexion = QObject::connect(&linea, &QLineEdit::textChanged, &vista, [&](const QString &texto) {
        // The clear() below changes the text again and comes back here with an empty one, which
        // must not overwrite the answer.
        if (texto.isEmpty()) return;
        quiere = QString("SY").contains(texto[0].toUpper());
        linea.clear();
        vista.interrupt();
    });
    vista.askPan(Traduce("¿Buscar otro texto?"));
    // The lambda holds a reference to a local variable, so it must not outlive this call.
    QObject::disconnect(conexion);
    return quiere;
}

} // namespace

void BuscaTexto(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto pedido = PideTexto(Traduce("Indicar el texto a buscar"), {}, UltimoTextoBuscado);
    // Leaving the question without an answer keeps the previous text as the default.
    if (!pedido) return;
    UltimoTextoBuscado = *pedido;
    const BusquedaTexto busqueda(*pedido);
    if (busqueda.demasiadasPalabras()) return Avisa(Traduce("El númerode palabras a buscar ha de ser inferior a 100"));

    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    const std::vector<Id> elegidas = vista.grips();
    bool encontrado = false;
    // The ids are gathered before the loop, but each question lets the user act in between, so
    // every entity is looked up again in its turn.
    for (const Id id : elegidas.empty() ? documento.all() : elegidas) {
        const EntityPtr entidad = documento.find(id);
        const Text *texto = entidad ? TextoDe(*entidad) : nullptr;
        if (!texto || !busqueda.coincideTextoSinAcentos(texto->string)) continue;
        encontrado = true;
        muestra(vista, *entidad);
        // Anything but a yes ends the whole command, without the message below.
        if (!quiereOtro(vista) || !dibujo.sigue()) return;
    }
    if (!encontrado && !pedido->isEmpty()) FIni->AnadeHistorial(textos::NoEncontrado + *pedido);
}
