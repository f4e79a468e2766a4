/*
 * Turns a piece of joinery into plain shapes according to its kind, and those into a named block.
 * The name is the key: shapes are drawn only where the document has no block of that name, so
 * pieces that share a name share the block.
 */
#include "figuras_carpinteria.h"

#include "ajustes.h"
#include "bloques.h"
#include "segun.h"

using namespace engine;

namespace {

// Brackets that show the ends of the cut wall.
std::vector<Entity> generaHueco(const Vano &vano) {
    // A wall without thickness is drawn 0.1 thick. For a gap of 1 in a wall of 0.3, the brackets
    // reach from -0.3 to 0 and from 1 to 1.3.
    const double grueso = vano.grueso > 0 ? vano.grueso : 0.1, largo = std::max(grueso, 0.1);
    const auto extremo = [&](double x, double fuera) {
        return Entity{.shape = Polyline{{{{fuera, 0}}, {{x, 0}}, {{x, -grueso}}, {{fuera, -grueso}}}}};
    };
    return {extremo(0, -largo), extremo(vano.ancho, vano.ancho + largo)};
}

} // namespace

std::vector<Entity> Figuras(const Carpinteria &pieza, double metrosPorUnidad) {
    return std::visit(Segun{[](const Vano &vano) { return generaHueco(vano); },
                            [&](const Puerta &puerta) { return GeneraPuerta(puerta, metrosPorUnidad); },
                            [&](const Ventana &ventana) { return GeneraVentana(ventana, metrosPorUnidad); },
                            [&](const Armario &armario) { return GeneraArmario(armario, metrosPorUnidad); },
                            [](const Propia &) { return std::vector<Entity>(); }},
                      pieza);
}

BlockId DefineCarpinteria(Document &documento, const Carpinteria &pieza) {
    const QString nombre = NombreBloque(pieza);
    if (const BlockId hecho = documento.blocks().id(nombre)) return hecho;
    std::vector<Entity> figuras = Figuras(pieza, MetrosPorUnidad());
    NormalizaEntidadesBloque(documento, figuras, true);
    return documento.defineBlock(nombre, {}, std::move(figuras));
}
