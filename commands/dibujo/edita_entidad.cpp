// A double click on a figure, a wall or a dimension starts the tool that draws its kind, with its colour, line type and
// weight. Other subsystems edit what they draw.
#include "caras_muro.h"
#include "comandos.h"
#include "ordenes.h"
#include "propiedades/iguala_propiedades.h"
#include "registro.h"
#include "ventana_dibujo.h"

#include <QMap>

using namespace engine;

namespace {

// Finds the drawing command that fits an entity and presses its button, after the entity's
// properties have been taken over. Marks on walls are tested before the shape, so a marked wall
// starts its wall tool whatever figure it is made of. A kind missing from the maps gives 0, on
// which editaEntidad returns false before it has changed anything.
int herramienta(const Entity &entidad) {
    static const QMap<Kind, int> figuras{{Kind::Line, comando::Linea},          {Kind::Polyline, comando::Polilinea},
                                         {Kind::Circle, comando::Circulo},      {Kind::Arc, comando::Arco},
                                         {Kind::Ellipse, comando::Elipse},      {Kind::Point, comando::Punto},
                                         {Kind::Rectangle, comando::Rectangulo}};
    static const QMap<Dimension::Kind, int> cotas{{Dimension::Linear, comando::AcotaLineal},
                                                  {Dimension::Aligned, comando::AcotaAlineada},
                                                  {Dimension::Diameter, comando::AcotaDiametro},
                                                  {Dimension::Radius, comando::AcotaRadio},
                                                  {Dimension::Angular, comando::AcotaAngulo}};
    const auto lleva = [&](const QString &marca) { return entidad.properties().has(marca); };
    if (lleva(etiqueta::Muro)) return comando::Muro;
    if (lleva(etiqueta::MuroCurvo)) return comando::MuroCurvo;
    if (const auto *cota = entidad.as<Dimension>()) return cotas.value(cota->kind);
    if (lleva(etiqueta::Segnal)) return comando::Segnal;
    // Only a polyline counts as a polygon here: a single Line with that mark goes on to the last
    // lookup and starts the line tool.
    if (const auto *linea = entidad.as<Polyline>()) { // the sides of an exploded polygon have its mark too
        if (lleva(etiqueta::Poligono)) return comando::Poligono;
        if (linea->smooth) return comando::CurvaPuntos;
    }
    return figuras.value(entidad.kind());
}

bool editaEntidad(TForm1 &dibujo, Id id) {
    Document &documento = dibujo.documento();
    // A copy, still at hand for CaptaPoligono after the document's current properties have
    // changed.
    const Entity entidad = documento[id];
    const Rare<Fill> *relleno = fillOf(entidad.shape);
    // The pointer is tested first, then whether it holds a fill, and only then its kind.
    const bool rellena = relleno && *relleno && (*relleno)->kind != Fill::None; // the tool for hatches edits it
    const int numero = rellena ? comando::Nada : herramienta(entidad);
    if (!numero) return false;
    dibujo.MotorDibujo->setGrips({});
    // Kept from before CaptaPropiedades and put back after it, so that the tool draws on the layer
    // that was current.
    const LayerId capa = documento.current().layer;
    CaptaPropiedades(documento, id);
    documento.changeCurrent([capa](Current &actual) { actual.layer = capa; });
    if (numero == comando::Poligono) CaptaPoligono(entidad);
    // Comes last, when the properties, the layer and the polygon's data are already in place for
    // the tool.
    dibujo.boton(numero);
    return true;
}

} // namespace

void RegistraEdicion(Registro &registro) {
    registro.dibujaOtro(editaEntidad);
}
