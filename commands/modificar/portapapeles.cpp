// Cut, copy and paste of entities. The clipboard keeps the middle of the copied ones too, so that they can be pasted in
// their place.
#include "avisos.h"
#include "bloques.h"
#include "comandos.h"
#include "document/clipboard.h"
#include "document/editing.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "unidad_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

using namespace engine;

namespace {

std::vector<Id> copiaPortapapeles(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaSinSoltar(*dibujo.MotorDibujo);
    const Point centro = tools::boxOf(*dibujo.MotorDibujo, ids).centre();
    if (!ids.empty()) QGuiApplication::clipboard()->setMimeData(clipboard::pack(documento, ids, centro).release());
    return ids;
}

void cortaPortapapeles(TForm1 &dibujo) {
    const std::vector<Id> ids = copiaPortapapeles(dibujo);
    Undo paso(dibujo.documento());
    for (const Id id : ids)
        dibujo.documento().remove(id);
    paso.commit();
}

// The entities hang on the pointer, about their base point, until the user has said where they go.
std::optional<Point> pideSitio(TForm1 &dibujo, const std::vector<Id> &ids) {
    Document &documento = dibujo.documento();
    Carried colgadas{.by = Transform::move};
    for (const Id id : ids) {
        colgadas.entities.push_back(documento[id]);
        colgadas.entities.back().id = {}; // with it, the preview would be hidden like the entity
        documento.hide(id);
    }
    const auto sitio = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto, .carried = std::move(colgadas)});
    for (const Id id : ids)
        documento.hide(id, false);
    return sitio;
}

void pegaPortapapeles(TForm1 &dibujo, bool enSuSitio) {
    if (!dibujo.elementosActivos.todos())
        return Avisa(Traduce("No se puede usar esta función con elementos desactivados"));
    const QMimeData *datos = QGuiApplication::clipboard()->mimeData();
    auto pegado = datos ? clipboard::unpack(*datos) : std::nullopt;
    if (!pegado) return FIni->AnadeHistorial(Traduce("En el portapapeles no hay entidades"));
    Document &documento = dibujo.documento(), &origen = *pegado->document;
    std::vector<Id> todas = origen.ids(origen.model());
    if (documento.space() == documento.model())
        QuitaVentanas(origen, todas); // only sheets have them
    else
        ConvierteVentanas(origen, UnidadDe(pegado->modelUnits), UnidadDe(documento));
    const int unidad = UnidadDe(origen);
    PreparaLlegada(origen, documento);
    const Point base = pegado->base * (FactoresUnidad[unidad] / FactoresUnidad[UnidadDe(origen)]);
    Undo paso(documento);
    const std::vector<Id> ids = documento.insertFrom(origen, todas, Transform::move(base * -1));
    const auto sitio = enSuSitio ? base : pideSitio(dibujo, ids);
    if (!sitio) return;
    editing::transform(documento, ids, Transform::move(*sitio));
    paso.commit();
}

} // namespace

void RegistraPortapapeles(Registro &registro) {
    registro.orden(comando::CopiaPP, [](TForm1 &dibujo) { copiaPortapapeles(dibujo); });
    registro.orden(comando::CortaPP, cortaPortapapeles);
    registro.orden(comando::PegaPP, [](TForm1 &dibujo) { pegaPortapapeles(dibujo, false); });
    registro.accion("Pegaensitio", [](TForm1 &dibujo) { pegaPortapapeles(dibujo, true); });
}
