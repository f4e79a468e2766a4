#include "medidas.h"

#include "ajustes.h"
#include "geometria_caras.h"

using namespace engine;

namespace {

// Lengths that the user gives are metres, those of the wall and the settings drawing units.
struct EnUnidades {
    double metros = ajustes.metrosPorUnidad();
    double operator()(double largo) const { return largo / metros; }
};

double grueso(const CarasMuro &muro) {
    if (muro.cara.radio) return std::abs(muro.cara.radio - muro.opuesta.radio);
    return distance(muro.cara.start, Pie(muro.opuesta, muro.cara.start));
}

// Of a straight thing in a curved wall: between both chords, in the middle of the gap.
double gruesoEnCuerda(const CarasMuro &muro, double ancho) {
    const auto flecha = [&](double radio) { return std::sqrt(std::max(0.0, radio * radio - ancho * ancho / 4)); };
    return std::abs(flecha(muro.opuesta.radio) - flecha(muro.cara.radio));
}

// Of a frame: as typed, or by itself as in the settings; no thicker than the wall, when that is known.
double cerco(double tecleado, double automatico, double muro, double sinMuro) {
    const double querido = tecleado ? tecleado : muro ? automatico : 0;
    const double cabe = muro ? std::min(querido, muro) : querido;
    return cabe ? cabe : sinMuro;
}

Carpinteria mide(const AjustesCarpinteria &elegida, const CarasMuro *muro, EnUnidades en) {
    const auto &p = elegida.puerta;
    const double hoja1 = en(p.hoja1), hoja2 = p.tipo == 2 ? en(p.hoja2) : 0;
    double muroAqui = muro ? grueso(*muro) : 0;
    if (muro && muro->cara.radio) {
        const double marco = p.cerco ? en(p.cerco) : ajustes.AnchoCercoPuerta ? ajustes.AnchoCercoPuerta : en(0.03);
        muroAqui = gruesoEnCuerda(*muro, 2 * marco + hoja1 + hoja2);
    }
    if (p.tipo == 3) return Vano{hoja1, muroAqui};
    return Puerta{p.tipo,
                  p.lado,
                  cerco(en(p.fondo), ajustes.EspesorCercoPuerta, muroAqui, en(0.07)),
                  cerco(en(p.cerco), ajustes.AnchoCercoPuerta, muroAqui, en(0.03)),
                  hoja1,
                  p.angulo1,
                  hoja2,
                  p.tipo == 2 ? p.angulo2 : 0};
}

Carpinteria mideVentana(const AjustesCarpinteria &elegida, const CarasMuro *muro, EnUnidades en) {
    const auto &v = elegida.ventana;
    const double muroAqui = muro ? grueso(*muro) : en(0.25);
    double largo = en(v.largo);
    if (muro && v.modo.tipo == Modo::LongitudMaxima) // in a curved wall a little of it stays on both sides
        largo = TramoEnfrentado(*muro).largo() - (muro->cara.radio ? en(0.02) : 0);
    if (v.tipo == 3 && v.hojas == 0) return Vano{largo, muroAqui};
    return Ventana{v.tipo,
                   v.lado,
                   largo,
                   v.hojas,
                   cerco(en(v.fondo), ajustes.EspesorCercoVentana, muroAqui, en(0.05)),
                   std::min(en(0.02), muroAqui),
                   muroAqui,
                   muro ? muro->cara.radio : 0,
                   muro && muro->opuesta.radio > muro->cara.radio};
}

// As many leaves as fit, hinged at uprights between every two.
Carpinteria mideArmario(const AjustesCarpinteria &elegida, const CarasMuro *muro, EnUnidades en) {
    const auto &a = elegida.armario;
    const double muroAqui = muro ? grueso(*muro) : en(0.25);
    Armario armario{a.tipo, a.pares || a.tipo == 1,       en(a.hoja),
                    0,      std::min(en(0.05), muroAqui), std::min(en(0.045), muroAqui)};
    const int paso = armario.pares ? 2 : 1;
    double sitio = muro ? TramoEnfrentado(*muro).largo() : 0;
    if (sitio <= 2 * armario.cerco + paso * armario.hoja) sitio = en(1);
    const auto con = [&](int hojas) {
        Armario otro = armario;
        otro.hojas = hojas;
        return otro;
    };
    armario = con(paso);
    while (armario.hojas < 1000 && Largo(con(armario.hojas + paso)) < sitio)
        armario = con(armario.hojas + paso);
    if (a.maximo)
        armario.hoja = (sitio - en(0.002) - Largo(con(armario.hojas)) + armario.hojas * armario.hoja) / armario.hojas;
    return armario;
}

} // namespace

Modo ModoDe(const AjustesCarpinteria &elegida) {
    Modo modo = elegida.pagina == AjustesCarpinteria::Puertas    ? elegida.puerta.modo
                : elegida.pagina == AjustesCarpinteria::Ventanas ? elegida.ventana.modo
                : elegida.pagina == AjustesCarpinteria::Usuario  ? elegida.usuario.modo
                                                                 : Modo{};
    modo.distancia = EnUnidades()(modo.distancia);
    return modo;
}

Carpinteria Mide(const AjustesCarpinteria &elegida, const CarasMuro *muro) {
    switch (elegida.pagina) {
    case AjustesCarpinteria::Ventanas:
        return mideVentana(elegida, muro, {});
    case AjustesCarpinteria::Armarios:
        return mideArmario(elegida, muro, {});
    case AjustesCarpinteria::Usuario:
        return elegida.usuario.pieza;
    default:
        return mide(elegida, muro, {});
    }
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
