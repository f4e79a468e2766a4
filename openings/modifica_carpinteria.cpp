// "Modificar selección": selected openings become like the chosen one, as far as their gaps allow. What the dialog
// greys out, and the wall's thickness, stay as each opening has them.
#include "ordenes_carpinteria.h"

#include "caras_muro.h"
#include "elige_carpinteria.h"
#include "figuras_carpinteria.h"
#include "seleccion.h"
#include "situacion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

bool mismoAncho(const Carpinteria &una, const Carpinteria &otra) { // as their names would say
    return std::llround(Largo(una) * 1000) == std::llround(Largo(otra) * 1000);
}

std::optional<Carpinteria> cambiada(const AjustesCarpinteria &elegida, const Carpinteria &antes, double grueso) {
    if (const auto *armario = std::get_if<Armario>(&antes)) { // its leaves fill the gap; only their kind changes
        if (elegida.pagina != AjustesCarpinteria::Armarios || armario->hojas % 2) return {};
        Armario nuevo = *armario;
        nuevo.tipo = elegida.armario.tipo;
        nuevo.pares = true;
        return nuevo;
    }
    const CarasMuro muro{{}, Cara({0, 0}, {1e6, 0}), Cara({0, -grueso}, {1e6, -grueso})};
    Carpinteria nueva = Mide(elegida, grueso > 0 ? &muro : nullptr);
    if (nueva.index() != antes.index()) return {};
    if (auto *puerta = std::get_if<Puerta>(&nueva)) {
        puerta->lado = std::get<Puerta>(antes).lado;
        puerta->cerco = std::get<Puerta>(antes).cerco;
    } else if (auto *ventana = std::get_if<Ventana>(&nueva)) {
        const auto &vieja = std::get<Ventana>(antes);
        ventana->lado = vieja.lado;
        ventana->cerco = vieja.cerco;
        ventana->grueso = vieja.grueso;
        ventana->radio = vieja.radio;
        ventana->concava = vieja.concava;
    } else {
        return {};
    }
    return mismoAncho(nueva, antes) ? std::optional(nueva) : std::nullopt;
}

double gruesoEn(const Document &documento, const Insert &abertura, const Carpinteria &antes) {
    if (const auto *ventana = std::get_if<Ventana>(&antes)) return ventana->grueso;
    const EntityPtr mocheta = MochetaDe(documento, abertura);
    const Line *linea = mocheta ? mocheta->as<Line>() : nullptr;
    return linea ? distance(linea->start, linea->end) : 0;
}

} // namespace

void ModificaCarpinterias(TForm1 &dibujo, AjustesCarpinteria elegida) {
    elegida.ventana.modo = {}; // each keeps its length
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    Undo paso(documento, "Carpintería");
    for (const Id id : ids) {
        const Insert *abertura = documento[id].as<Insert>();
        if (!abertura) continue;
        const Carpinteria antes = LeeCarpinteria(documento.blocks()[abertura->block].name);
        const double grueso = gruesoEn(documento, *abertura, antes);
        if (const auto nueva = cambiada(elegida, antes, grueso)) {
            const BlockId bloque = DefineCarpinteria(documento, *nueva);
            const double hondo = Hundido(*nueva, grueso) - Hundido(antes, grueso);
            documento.change(id, [&](Entity &entidad) {
                Insert &puesta = *entidad.as<Insert>();
                puesta.block = bloque;
                // a frame of another depth keeps its side of the wall
                puesta.position = placement(puesta, {})({0, -hondo});
            });
        }
    }
    paso.commit();
    dibujo.MotorDibujo->setGrips({});
}
