// "Modificar selección": selected openings get what the user has changed in the dialog, as far as their gaps allow. All
// else, and the wall's thickness, stays as each opening has it.
#include "ordenes_carpinteria.h"

#include "caras_muro.h"
#include "elige_carpinteria.h"
#include "figuras_carpinteria.h"
#include "seleccion.h"
#include "situacion.h"
#include "textos_carpinteria.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// Its own values, but for those that were changed.
AjustesCarpinteria conCambios(AjustesCarpinteria suya, const AjustesCarpinteria &elegida,
                              const AjustesCarpinteria &mostrada) {
    const auto toma = [&](auto seccion, auto... campos) {
        const auto uno = [&](auto campo) {
            if (elegida.*seccion.*campo != mostrada.*seccion.*campo) suya.*seccion.*campo = elegida.*seccion.*campo;
        };
        (uno(campos), ...);
    };
    using A = AjustesCarpinteria;
    using P = decltype(A::puerta);
    using V = decltype(A::ventana);
    using R = decltype(A::armario);
    toma(&A::puerta, &P::tipo, &P::hoja1, &P::hoja2, &P::angulo1, &P::angulo2, &P::fondo);
    toma(&A::ventana, &V::tipo, &V::largo, &V::hojas, &V::fondo);
    toma(&A::armario, &R::tipo);
    return suya;
}

bool mismoAncho(const Carpinteria &una, const Carpinteria &otra) { // as their names would say
    return std::llround(Largo(una) * 1000) == std::llround(Largo(otra) * 1000);
}

std::optional<Carpinteria> cambiada(const AjustesCarpinteria &elegida, const Carpinteria &antes, double grueso) {
    if (const auto *armario = std::get_if<Armario>(&antes)) { // its leaves fill the gap; only their kind changes
        if (armario->hojas % 2 || elegida.armario.tipo == armario->tipo) return {};
        Armario nuevo = *armario;
        nuevo.tipo = elegida.armario.tipo;
        nuevo.pares = true;
        return nuevo;
    }
    const CarasMuro muro = MuroRecto(grueso);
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
    return nueva;
}

} // namespace

void ModificaCarpinterias(TForm1 &dibujo, const AjustesCarpinteria &elegida, const AjustesCarpinteria &mostrada) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    Undo paso(documento, "Carpintería");
    int otroAncho = 0;
    for (const Id id : ids) {
        const Insert *abertura = documento[id].as<Insert>();
        if (!abertura) continue;
        const Carpinteria antes = LeeCarpinteria(documento.blocks()[abertura->block].name);
        const double grueso = GruesoEn(documento, *abertura);
        AjustesCarpinteria suya;
        if (!Capta(suya, documento, *abertura) || suya.pagina != elegida.pagina) continue;
        if (const auto nueva = cambiada(conCambios(suya, elegida, mostrada), antes, grueso)) {
            if (!mismoAncho(*nueva, antes)) {
                ++otroAncho;
                continue;
            }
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
    if (otroAncho) FIni->AnadeHistorial(textos::ElAnchoNoCambia + QString::number(otroAncho));
    dibujo.MotorDibujo->setGrips({});
}
