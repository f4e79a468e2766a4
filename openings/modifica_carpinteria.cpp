// "Modificar selección": selected openings get the chosen block if they are as wide as it. The values that the dialog
// greys out, and the wall's thickness, stay as each opening has them.
#include "ordenes_carpinteria.h"

#include "figuras_carpinteria.h"
#include "segun.h"
#include "seleccion.h"
#include "situacion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// As the names of their blocks tell, which round each size; a drawing in feet, from which one came, did so by more.
bool mismoAncho(const Carpinteria &una, const Carpinteria &otra) {
    const auto ancho = [](const Carpinteria &pieza) { return Largo(LeeCarpinteria(NombreBloque(pieza))); };
    return std::abs(ancho(una) - ancho(otra)) < 0.0005_m;
}

std::optional<Carpinteria> cambiada(const AjustesCarpinteria &elegida, const Carpinteria &antes, double grueso) {
    const CarasMuro muro = MuroRecto(grueso);
    Carpinteria nueva = Mide(elegida, grueso > 0 ? &muro : nullptr);
    if (nueva.index() != antes.index()) return {};
    const auto conserva = Segun{[&](Puerta &puerta) {
                                    const auto &vieja = std::get<Puerta>(antes);
                                    puerta.lado = vieja.lado;
                                    puerta.cerco = vieja.cerco;
                                    return true;
                                },
                                [&](Ventana &ventana) {
                                    const auto &vieja = std::get<Ventana>(antes);
                                    ventana.lado = vieja.lado;
                                    ventana.cerco = vieja.cerco;
                                    ventana.grueso = vieja.grueso;
                                    return !vieja.radio;
                                },
                                [&](Armario &armario) { // the leaves fill the gap: only their kind can change
                                    const TipoArmario tipo = armario.tipo;
                                    armario = std::get<Armario>(antes);
                                    armario.tipo = tipo;
                                    armario.pares = true;
                                    return armario.hojas % 2 == 0;
                                },
                                [](const UnoDe<Vano, Propia> auto &) { return false; }};
    return std::visit(conserva, nueva) && mismoAncho(nueva, antes) ? std::optional(nueva) : std::nullopt;
}

} // namespace

void ModificaCarpinterias(TForm1 &dibujo, AjustesCarpinteria elegida) {
    elegida.ventana.modo = {}; // each keeps its length
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    Undo paso(documento);
    for (const Id id : ids) {
        const Insert *abertura = documento[id].as<Insert>();
        if (!abertura) continue;
        const Carpinteria antes = CarpinteriaDe(documento, *abertura);
        const double grueso = GruesoEn(documento, *abertura);
        if (const auto nueva = cambiada(elegida, antes, grueso)) {
            const BlockId bloque = DefineCarpinteria(documento, *nueva);
            const double hondo = Hundido(*nueva, grueso) - Hundido(antes, grueso);
            documento.change(id, [&](Entity &entidad) {
                Insert &puesta = *entidad.as<Insert>();
                puesta.block = bloque;
                puesta.xScale = std::copysign(1, puesta.xScale);
                puesta.yScale = std::copysign(1, puesta.yScale);
                // a frame of another depth stays flush with its side of the wall
                puesta.position = insertTransform(puesta, {})({0, -hondo});
            });
        }
    }
    paso.commit();
    dibujo.MotorDibujo->setGrips({});
}
