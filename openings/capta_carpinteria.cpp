// The next opening is like one that is there: its sizes go into the dialog.
#include "elige_carpinteria.h"

#include "ajustes.h"
#include "segun.h"

using namespace engine;

namespace {

// The depth for the dialog: 0, automatic, when the frame is as deep as the program makes it in that wall.
template <class Pieza>
double fondo(const Pieza &pieza, AjustesCarpinteria::Pagina pagina, const CarasMuro &muro) {
    // `Mide` gives the piece that this page makes in the wall with its other settings at their
    // defaults. `std::get` throws if that piece is of another kind than `Pieza`, so
    // `elegida.pagina` must be set before this is called.
    const Carpinteria automatica = Mide({.pagina = pagina}, &muro);
    return std::abs(std::get<Pieza>(automatica).fondo - pieza.fondo) < 0.001_m ? 0 : pieza.fondo;
}

} // namespace

// Fills in the page for the kind of the opening and leaves the settings of the other kinds alone.
// False comes only for an own block that the document doesn't know, and then `elegida` is
// unchanged.
bool Capta(AjustesCarpinteria &elegida, const Document &documento, const Insert &abertura) {
    const Carpinteria pieza = CarpinteriaDe(documento, abertura);
    const double grueso = GruesoEn(documento, abertura);
    // Serves only to compare depths. Where no thickness is found, 1.0 m takes its place.
    const CarasMuro muro = MuroRecto(grueso > 0 ? grueso : double(1.0_m));
    const auto capta = Segun{[&](const Puerta &puerta) {
                                 elegida.pagina = AjustesCarpinteria::Puertas;
                                 auto &p = elegida.puerta;
                                 // The number of leaves is cast to the type, so the values of
                                 // `TipoPuerta` have to agree with it.
                                 p.tipo = TipoPuerta(puerta.hojas);
                                 p.lado = puerta.lado;
                                 p.hoja1 = puerta.hoja1;
                                 p.angulo1 = puerta.angulo1;
                                 // A door with one leaf leaves the second leaf of the dialog as it
                                 // was.
                                 if (puerta.hojas == 2) p.hoja2 = puerta.hoja2, p.angulo2 = puerta.angulo2;
                                 p.fondo = fondo(puerta, elegida.pagina, muro);
                                 const auto corriente = [](double c) { return std::abs(c - 0.03_m) < 0.0001_m; };
                                 // Automatic needs both the door and the setting at 0.03 m, give
                                 // or take 0.1 mm. With the setting at 0.05, a door of 0.03 is
                                 // stored as 0.03, since 0 would no longer stand for its width.
                                 const bool automatico = corriente(puerta.cerco) && corriente(ajustes.AnchoCercoPuerta);
                                 p.cerco = automatico ? 0 : puerta.cerco;
                                 return true;
                             },
                             [&](const Ventana &ventana) {
                                 elegida.pagina = AjustesCarpinteria::Ventanas;
                                 auto &v = elegida.ventana;
                                 v.tipo = ventana.tipo;
                                 v.lado = ventana.lado;
                                 v.largo = ventana.largo;
                                 v.hojas = ventana.hojas;
                                 v.fondo = fondo(ventana, elegida.pagina, muro);
                                 return true;
                             },
                             [&](const Armario &armario) {
                                 elegida.pagina = AjustesCarpinteria::Armarios;
                                 auto &a = elegida.armario;
                                 a.tipo = armario.tipo;
                                 a.pares = a.pares || (armario.tipo == TipoArmario::Abatibles && armario.pares);
                                 a.hoja = armario.hoja;
                                 return true;
                             },
                             [&](const Vano &) {
                                 elegida.pagina = AjustesCarpinteria::Puertas;
                                 // In the dialog a bare gap is a type of door; the sizes entered
                                 // there stay.
                                 elegida.puerta.tipo = TipoPuerta::Vano;
                                 return true;
                             },
                             [&](const Propia &suya) {
                                 const auto propia = CarpinteriaPropia(documento, suya.nombre);
                                 if (!propia) return false;
                                 elegida.pagina = AjustesCarpinteria::Usuario;
                                 // Kept aside before the whole piece is overwritten, and put back
                                 // afterwards.
                                 const LadoMuro lado = elegida.usuario.pieza.lado;
                                 elegida.usuario.pieza = *propia;
                                 elegida.usuario.pieza.lado = lado; // its insert doesn't tell
                                 return true;
                             }};
    return std::visit(capta, pieza);
}
