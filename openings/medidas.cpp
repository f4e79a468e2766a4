#include "medidas.h"

#include "ajustes.h"
#include "caras_muro.h"

using namespace engine;

namespace {

// How thick a curved wall is for a straight door: from the chord of one face to that of the other, in mid-gap.
double gruesoEnCuerda(const CarasMuro &muro, double ancho) {
    const auto flecha = [&](double radio) { return std::sqrt(std::max(0.0, radio * radio - ancho * ancho / 4)); };
    return std::abs(flecha(muro.opuesta.radio) - flecha(muro.cara.radio));
}

// Size of a frame: as typed, else as in the settings, but no more than the wall's thickness. Thickness 0: no wall is
// known, and `sinMuro` counts.
double cerco(double tecleado, double automatico, double muro, double sinMuro) {
    if (!muro) return tecleado ? tecleado : sinMuro;
    const double cabe = std::min(tecleado ? tecleado : automatico, muro);
    return cabe ? cabe : sinMuro;
}

Carpinteria midePuerta(const AjustesCarpinteria &elegida, const CarasMuro *muro) {
    const auto &p = elegida.puerta;
    const bool dosHojas = p.tipo == TipoPuerta::DosHojas;
    const double hoja1 = p.hoja1, hoja2 = dosHojas ? double(p.hoja2) : 0;
    double muroAqui = muro ? GruesoDe(*muro) : 0;
    if (muro && muro->cara.radio) {
        const double marco = cerco(p.cerco, ajustes.AnchoCercoPuerta, muroAqui, 0.03_m);
        muroAqui = gruesoEnCuerda(*muro, 2 * marco + hoja1 + hoja2);
    }
    if (p.tipo == TipoPuerta::Vano) return Vano{hoja1, muroAqui};
    return Puerta{dosHojas ? 2 : 1,
                  p.lado,
                  cerco(p.fondo, ajustes.EspesorCercoPuerta, muroAqui, 0.07_m),
                  cerco(p.cerco, ajustes.AnchoCercoPuerta, muroAqui, 0.03_m),
                  hoja1,
                  p.angulo1,
                  hoja2,
                  dosHojas ? p.angulo2 : 0};
}

Carpinteria mideVentana(const AjustesCarpinteria &elegida, const CarasMuro *muro) {
    const auto &v = elegida.ventana;
    const double muroAqui = muro ? GruesoDe(*muro) : double(0.25_m);
    double largo = v.largo;
    if (muro && v.modo.tipo == Modo::LongitudMaxima) // in a curved wall a centimetre of it stays on either side
        largo = TramoEnfrentado(*muro).largo() - (muro->cara.radio ? double(0.02_m) : 0);
    if (v.tipo == TipoVentana::Ventanal && v.hojas == 0) return Vano{largo, muroAqui, true};
    return Ventana{v.tipo,
                   v.lado,
                   largo,
                   v.hojas,
                   cerco(v.fondo, ajustes.EspesorCercoVentana, muroAqui, 0.05_m),
                   std::min<double>(0.02_m, muroAqui),
                   muroAqui,
                   muro ? muro->cara.radio : 0,
                   muro && muro->opuesta.radio > muro->cara.radio};
}

// As many leaves as fit into the free stretch of wall, with an upright after every second one.
Carpinteria mideArmario(const AjustesCarpinteria &elegida, const CarasMuro *muro) {
    const auto &a = elegida.armario;
    const double muroAqui = muro ? GruesoDe(*muro) : double(0.25_m);
    Armario armario{.tipo = a.tipo,
                    .pares = a.pares || a.tipo == TipoArmario::Correderas,
                    .hoja = a.hoja,
                    .fondo = std::min<double>(0.05_m, muroAqui),
                    .cerco = std::min<double>(0.045_m, muroAqui)};
    const int paso = armario.pares ? 2 : 1;
    double sitio = muro ? TramoEnfrentado(*muro).largo() : 0;
    if (sitio <= 2 * armario.cerco + paso * armario.hoja) sitio = 1.0_m;
    const auto con = [&](int hojas) {
        Armario otro = armario;
        otro.hojas = hojas;
        return otro;
    };
    armario = con(paso);
    while (armario.hojas < 1000 && Largo(con(armario.hojas + paso)) < sitio)
        armario = con(armario.hojas + paso);
    if (a.maximo)
        armario.hoja = (sitio - 0.002_m - Largo(con(armario.hojas)) + armario.hojas * armario.hoja) / armario.hojas;
    return armario;
}

} // namespace

Clase ClaseDe(AjustesCarpinteria::Pagina pagina) {
    switch (pagina) {
    case AjustesCarpinteria::Puertas:
        return Clase::Puertas;
    case AjustesCarpinteria::Ventanas:
        return Clase::Ventanas;
    case AjustesCarpinteria::Armarios:
        return Clase::Armarios;
    case AjustesCarpinteria::Usuario:
        break;
    }
    return Clase::CarpinteriasUsuario;
}

Modo ModoDe(const AjustesCarpinteria &elegida) {
    switch (elegida.pagina) {
    case AjustesCarpinteria::Puertas:
        return elegida.puerta.modo;
    case AjustesCarpinteria::Ventanas:
        return elegida.ventana.modo;
    case AjustesCarpinteria::Usuario:
        return elegida.usuario.modo;
    case AjustesCarpinteria::Armarios:
        break; // they fill the wall
    }
    return {};
}

Carpinteria Mide(const AjustesCarpinteria &elegida, const CarasMuro *muro) {
    switch (elegida.pagina) {
    case AjustesCarpinteria::Ventanas:
        return mideVentana(elegida, muro);
    case AjustesCarpinteria::Armarios:
        return mideArmario(elegida, muro);
    case AjustesCarpinteria::Usuario:
        return elegida.usuario.pieza;
    case AjustesCarpinteria::Puertas:
        break;
    }
    return midePuerta(elegida, muro);
}

CarasMuro MuroRecto(double grueso) {
    return {{}, Cara({0, 0}, {1e6, 0}), Cara({0, -grueso}, {1e6, -grueso})};
}

double GruesoEn(const Document &documento, const Insert &abertura) {
    const EntityPtr mocheta = MochetaDe(documento, abertura);
    const Line *linea = mocheta ? mocheta->as<Line>() : nullptr;
    return linea ? distance(linea->start, linea->end) : 0;
}

std::optional<Propia> CarpinteriaPropia(const Document &documento, const QString &bloque) {
    const Block *hallado = documento.blocks().find(bloque);
    if (!hallado) return {};
    const std::vector<EntityPtr> &figuras = documento.entities(hallado->space);
    if (figuras.empty()) return {};
    const Properties &propiedades = figuras.front()->properties();
    const Property *ancho = propiedades.find(u"AHUECO"), *fondo = propiedades.find(u"ECERCO");
    if (!ancho || ancho->real() <= 0) return {};
    return Propia{hallado->name, ancho->real(), fondo ? fondo->real() : 0};
}
