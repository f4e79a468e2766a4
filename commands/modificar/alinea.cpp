// ALINEAR: moves and turns what is selected so that two of its points lie on two others, or in their direction when the
// size is to stay.
#include "avisos.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

struct Alineacion {
    Point origen, destino, segundoOrigen, segundoDestino;

    double razon() const { return distance(destino, segundoDestino) / distance(origen, segundoOrigen); }
    Transform transformacion(double escala) const {
        const double giro = angle(destino, segundoDestino) - angle(origen, segundoOrigen);
        return Transform::move(destino) * Transform::rotate({}, giro) * Transform::scale({}, escala, escala) *
               Transform::move(origen * -1);
    }
};

} // namespace

void AlineaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return;
    const auto origen = PideBase(vista, ids);
    if (!origen) return;
    Carried colgadas{.by = [&](Point aqui) { return Transform::move(aqui - *origen); }};
    for (const Id id : ids)
        if (const EntityPtr entidad = dibujo.documento().find(id)) colgadas.entities.push_back(*entidad);
    const auto destino = vista.askPoint({.prompt = textos::AlPunto, .from = origen, .carried = colgadas});
    if (!destino) return;
    const auto referencia = vista.askPoint({.prompt = Traduce("Indique segundo punto de referencia")});
    if (!referencia) return;
    if (*referencia == *origen) return vista.refuse(textos::DistanciaErronea); // both together give a direction
    colgadas.by = [&](Point aqui) { return Alineacion{*origen, *destino, *referencia, aqui}.transformacion(1); };
    const auto hacia = vista.askPoint({.prompt = textos::AlPunto, .from = referencia, .carried = colgadas});
    if (!hacia) return;
    if (*hacia == *destino) return vista.refuse(textos::DistanciaErronea);

    const Alineacion alineacion{*origen, *destino, *referencia, *hacia};
    double escala = 1;
    if (std::abs(alineacion.razon() - 1) > 1e-9) {
        const auto respuesta = PreguntaGuardar(Traduce("¿Modificar la escala de la selección?"));
        if (respuesta == QMessageBox::Cancel) return;
        if (respuesta == QMessageBox::Yes) escala = alineacion.razon();
    }
    editing::transform(dibujo.documento(), ids, alineacion.transformacion(escala));
}
