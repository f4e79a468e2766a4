// Texts and blocks in the menu "Utilidades": zones that hide what lies below them, and holes in hatches.
#include "ordenes_anotacion.h"

#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "orden_dibujo.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// The outlines of what hides in a block, where that insert shows them.
void anadeHuecos(const Document &documento, const Insert &insercion, std::vector<Loop> &huecos) {
    const Block &bloque = documento.blocks()[insercion.block];
    for (const EntityPtr &figura : documento.entities(bloque.space)) {
        if (!figura->properties().has(etiqueta::ZonaBorrado)) continue;
        const auto *polilinea = figura->as<Polyline>();
        const auto contorno = polilinea ? std::optional(*polilinea) : ContornoDeFigura(figura->shape);
        if (!contorno) continue;
        const Shape puesto = curves::transformed(*contorno, insertTransform(insercion, bloque.base));
        huecos.push_back({std::get<Polyline>(puesto).vertices, true, contorno->smooth});
    }
}

// A text's zone is selected along with it.
void abreHuecos(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    std::vector<Loop> huecos;
    for (const Id id : SeleccionaEntidades(*dibujo.MotorDibujo))
        if (const auto *insercion = documento[id].as<Insert>()) anadeHuecos(documento, *insercion, huecos);
    Undo paso(documento);
    AbreHuecosTramas(documento, huecos);
    paso.commit();
}

// The selected texts get a zone, or all of them, on the sheets too. Texts of a fixed height have none.
void creaZonasTextos(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    std::vector<Id> ids = dibujo.MotorDibujo->grips();
    if (ids.empty())
        for (const Layout &hoja : documento.layouts())
            std::ranges::copy(documento.all({.kinds = {Kind::Text}}, hoja.space), std::back_inserter(ids));
    FIni->AnadeHistorial(Traduce("Creando zonas de ocultación de textos. Espere..."));
    Undo paso(documento);
    for (const Id id : ids) {
        const EntityPtr entidad = documento.find(id);
        const Text *texto = entidad ? entidad->as<Text>() : nullptr;
        if (!texto) continue;
        if (texto->string.isEmpty())
            documento.remove(id);
        else if (!texto->fixedHeight)
            ActualizaZonaBorradoTexto(documento, id, true);
    }
    paso.commit();
    FIni->AnadeHistorial(" ");
}

// The texts that are seen come to the front, with their zones: walls that were drawn since lie above them.
void regeneraTextosBloques(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const DrawingView &vista = *dibujo.MotorDibujo;
    const Point una = vista.toDrawing(vista.rect().topLeft()), otra = vista.toDrawing(vista.rect().bottomRight());
    FIni->AnadeHistorial(Traduce("Regenerando Textos y Bloques. Espere..."));
    Undo paso(documento);
    for (const Id id : vista.in(una, otra, Reach::Crossing, {.kinds = {Kind::Text}}))
        TraeAlFrenteConEnlace(documento, id);
    paso.commit();
    FIni->AnadeHistorial(" ");
}

} // namespace

void RegistraUtilidadesAnotacion(Registro &registro) {
    registro.accion("TBItem113", abreHuecos);
    registro.accion("TBItem118", creaZonasTextos);
    registro.accion("TBItem119", regeneraTextosBloques);
}
