/*
 * Decides whether an entity fits the user's choice of kinds, layers, colours, linetypes and
 * weights, and names the variant that sets it apart within its kind. Cumple runs the plain
 * property lists first and then the chosen kinds, calling Variante only where a choice names one.
 * Thickness texts go through the same rounding to whole millimetres, so that a variant can be
 * compared as a string.
 */
#include "atributos.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "clases_elemento.h"
#include "texto_entidad.h"
#include "traduccion.h"
#include "unidades.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

template <class Valor>
bool listContains(const std::vector<Valor> &lista, const Valor &valor) {
    // Without the test for an empty list, a filter left open would reject each entity.
    return lista.empty() || std::ranges::find(lista, valor) != lista.end();
}

bool esDeClase(const Document &documento, const Entity &entidad, Clase clase) {
    if (entidad.properties().has(etiqueta::ZonaBorrado) && !TextoDe(entidad)) return false; // goes with its text
    const Clase propia = ClaseDe(documento, entidad);
    // Answered before the comparison, since as a choice Ninguna stands for the whole group and not
    // for one kind.
    if (clase == Clase::Ninguna) return EsCarpinteria(propia);
    if (propia == clase) return true;
    // A filled polyline is a hatch, and stays a polyline.
    const auto *polilinea = entidad.as<Polyline>();
    // So a smooth filled polyline answers to both Tramas and CurvasPuntos.
    return polilinea && propia == Clase::Tramas &&
           clase == (polilinea->smooth ? Clase::CurvasPuntos : Clase::Polilineas);
}

} // namespace

int MilimetrosGrueso(double dibujado) {
    return int(std::lround(dibujado * ajustes.metrosPorUnidad() * 1000 + 0.05)); // 72.5 is 73 in a slanted wall too
}

QString TextoGrueso(double dibujado) {
    return FormatoFijo(MilimetrosGrueso(dibujado) / 1000.0, 3);
}

// The first test that fits decides. The result is empty when the block or style is not found, or
// when nothing tells such elements apart.
QString Variante(const Document &documento, const Entity &entidad) {
    if (const auto *insercion = entidad.as<Insert>()) {
        const Block *bloque = documento.blocks().find(insercion->block);
        if (!bloque) return {};
        const Clase clase = ClaseDe(documento, entidad);
        // User joinery goes by the name of its block, as plain blocks do.
        const bool conTamanos = EsCarpinteria(clase) && clase != Clase::CarpinteriasUsuario;
        return conTamanos ? ClaveDescrita(ClaveCarpinteria(documento, *insercion)) : bloque->name;
    }
    if (const Text *texto = TextoDe(entidad)) {
        const TextStyle *estilo = documento.textStyles().find(texto->style);
        return estilo ? estilo->name : QString();
    }
    if (const auto *cota = entidad.as<Dimension>()) {
        const DimensionStyle *estilo = documento.dimensionStyles().find(cota->style);
        return estilo ? estilo->name : QString();
    }
    if (EsCaraMuro(entidad)) return TextoGrueso(GruesoMuro(documento, entidad));
    // A jamb spans its wall, so its length is the thickness: 0.0725 m gives 73 mm.
    if (const auto *mocheta = entidad.as<Line>(); mocheta && EsMocheta(entidad))
        return TextoGrueso(std::hypot(mocheta->end.x - mocheta->start.x, mocheta->end.y - mocheta->start.y));
    return {};
}

bool Cumple(const Document &documento, const Entity &entidad, const Atributos &atributos) {
    if (!listContains(atributos.capas, entidad.layer) || !listContains(atributos.colores, entidad.color) ||
        !listContains(atributos.tiposLinea, entidad.linetype) || !listContains(atributos.grosores, entidad.weight))
        return false;
    // The lists must all agree, but within a list one match is enough.
    return atributos.clases.empty() || std::ranges::any_of(atributos.clases, [&](const ClaseElegida &elegida) {
               return esDeClase(documento, entidad, elegida.clase) &&
                      (elegida.variante.isEmpty() || elegida.variante == Variante(documento, entidad));
           });
}
