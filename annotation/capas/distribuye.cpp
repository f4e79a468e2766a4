// Each selected element goes to a layer that is named for what it is.
#include "ordenes_anotacion.h"

#include "bloques.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "pilares.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

#include <QMap>

using namespace engine;

namespace {

const char *capaDeInsercion(const Entity &entidad, const QString &bloque) {
    if (bloque == u"VARKO_ZONAB") return nullptr;
    if (bloque.startsWith(PrefijoPilar)) return "Pilares";
    if (const TipoCarpinteria *tipo = TipoDe(bloque)) return tipo->capa;
    return entidad.properties().has(etiqueta::CarpinteriaUsuario) ? TiposCarpinteria().back().capa : "Bloques";
}

// None: it stays where it is.
const char *capaDe(const Document &documento, const Entity &entidad) {
    static const QMap<Kind, const char *> capas{
        {Kind::Line, "Rectas"},     {Kind::Arc, "Arcos"},           {Kind::Circle, "Círculos"},
        {Kind::Ellipse, "Elipses"}, {Kind::Polyline, "Polilíneas"}, {Kind::Rectangle, "Rectángulos"},
        {Kind::Point, "Puntos"},    {Kind::Hatch, "Tramas"},        {Kind::Text, "Textos"},
        {Kind::Dimension, "Cotas"}, {Kind::Image, "Imágenes"}};
    const auto lleva = [&](const QString &marca) { return entidad.properties().has(marca); };
    if (const auto *insercion = entidad.as<Insert>())
        return capaDeInsercion(entidad, documento.blocks()[insercion->block].name.toUpper());
    if (lleva(etiqueta::Muro) || lleva(etiqueta::Mocheta)) return "Particiones_rectas";
    if (lleva(etiqueta::MuroCurvo)) return "Particiones_curvas";
    if (lleva(etiqueta::Segnal)) return nullptr;
    if (const auto *linea = entidad.as<Polyline>()) { // the sides of an exploded polygon have its mark too
        if (lleva(etiqueta::Poligono)) return "Polígonos";
        if (linea->smooth) return "Curvas_por_puntos";
    }
    if (const auto *rectangulo = entidad.as<Rectangle>())
        if (const Fill &relleno = *rectangulo->fill; relleno.kind != Fill::None || relleno.mask) return "Tramas";
    return capas.value(entidad.kind());
}

void distribuye(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    Undo paso(documento);
    for (const Id id : ids)
        if (const char *nombre = capaDe(documento, documento[id])) {
            const LayerId capa = CreaCapaSiFalta(documento, Traduce(QString::fromUtf8(nombre)));
            for (const Id una : AgrupaEnlazados(documento, std::array{id})) // a text with its erase zone
                documento.change(una, [capa](Entity &entidad) { entidad.layer = capa; });
        }
    paso.commit();
}

} // namespace

void RegistraDistribucionEnCapas(Registro &registro) {
    registro.accion("TBItem152", distribuye);
}
