// Cut, copy and paste of entities. What is copied remembers its middle, so that it can be pasted where it lay.
#include "avisos.h"
#include "bloques.h"
#include "comandos.h"
#include "document/clipboard.h"
#include "document/editing.h"
#include "figuras.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidad_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

std::vector<engine::Id> copiaPortapapeles(TForm1 &dibujo) {
    engine::Document &documento = dibujo.documento();
    const std::vector<engine::Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    engine::Box caja;
    for (const engine::Id id : ids)
        caja.add(documento.box(documento[id], dibujo.MotorDibujo->unitsPerMm()));
    if (!ids.empty())
        QGuiApplication::clipboard()->setMimeData(engine::clipboard::pack(documento, ids, caja.centre()).release());
    return ids;
}

void cortaPortapapeles(TForm1 &dibujo) {
    const std::vector<engine::Id> ids = copiaPortapapeles(dibujo);
    engine::Undo paso(dibujo.documento());
    for (const engine::Id id : ids)
        dibujo.documento().remove(id);
    paso.commit();
}

void pegaPortapapeles(TForm1 &dibujo, bool enSuSitio) {
    if (!dibujo.elementosActivos.todos()) {
        Avisa(textos::ElementosDesactivados);
        return;
    }
    const QMimeData *datos = QGuiApplication::clipboard()->mimeData();
    auto pegado = datos ? engine::clipboard::unpack(*datos) : std::nullopt;
    if (!pegado) {
        FIni->AnadeHistorial(Traduce("En el portapapeles no hay entidades"));
        return;
    }
    engine::Document &documento = dibujo.documento(), &origen = *pegado->document;
    std::vector<engine::Id> todas = origen.ids(origen.model());
    if (documento.space() == documento.model())
        QuitaVentanas(origen, todas); // only sheets have them
    else
        ConvierteVentanas(origen, UnidadDe(pegado->modelUnits), UnidadDe(documento));
    const int unidad = UnidadDe(origen);
    PreparaLlegada(origen, documento);
    const engine::Point base = pegado->base * (FactoresUnidad[unidad] / FactoresUnidad[UnidadDe(origen)]);
    engine::Undo paso(documento);
    // Until the user has said where, the entities hang on the pointer, about their base point.
    const std::vector<engine::Id> ids = documento.insertFrom(origen, todas, engine::Transform::move(base * -1));
    engine::Placement donde{.at = base};
    if (!enSuSitio) {
        engine::PlacementPrompt colgadas{.prompt = textos::IndiquePunto};
        for (const engine::Id id : ids) {
            colgadas.entities.push_back(documento[id]);
            colgadas.entities.back().id = {}; // with it, the preview would be hidden like the entity
            documento.hide(id);
        }
        const auto elegido = dibujo.MotorDibujo->askPlacement(colgadas);
        for (const engine::Id id : ids)
            documento.hide(id, false);
        if (!elegido) return;
        donde = *elegido;
    }
    engine::editing::transform(documento, ids, donde.transform());
    paso.commit();
}

} // namespace

void RegistraPortapapeles(Registro &registro) {
    registro.orden(comando::CopiaPP, [](TForm1 &dibujo) { copiaPortapapeles(dibujo); });
    registro.orden(comando::CortaPP, cortaPortapapeles);
    registro.orden(comando::PegaPP, [](TForm1 &dibujo) { pegaPortapapeles(dibujo, false); });
    registro.accion("Pegaensitio", [](TForm1 &dibujo) { pegaPortapapeles(dibujo, true); });
}
