// ACOCONTINUA: a chain of linear dimensions on one line, each from the end of the one before. It begins at a point, or
// goes on from a dimension that the user picks.
#include "cotas/cota_continua.h"

#include "cotas/cota_lineal.h"
#include "deshacer.h"
#include "document/dimension_parts.h"
#include "document/paper.h"
#include "ordenes.h"
#include "propiedades/iguala_propiedades.h"
#include "textos.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// A dimension of the chain, and the point from which the next one goes on.
struct Eslabon {
    Id cota;
    Point hasta;
};

// The clicked dimension with the nearer of its ends. Its properties PUNTO1 and PUNTO2 may name other points for them.
std::optional<Eslabon> desdeCota(const DrawingView &vista) {
    const Point punto = vista.rawPoint();
    const std::vector<Id> halladas = vista.at(punto, {.kinds = {Kind::Dimension}});
    if (vista.typed() || halladas.empty()) return {};
    // The extension lines of dimensions farther out may run through here too.
    const auto hastaSuLinea = [&](Id id) {
        return distance(punto, onItsLine(*vista.document()[id].as<Dimension>(), punto));
    };
    const Entity &entidad = vista.document()[*std::ranges::min_element(halladas, {}, hastaSuLinea)];
    const auto &cota = *entidad.as<Dimension>();
    if (cota.kind != Dimension::Linear && cota.kind != Dimension::Aligned) return {};
    const auto lejos = [&](Point medido) { return distance(punto, onItsLine(cota, medido)); };
    const bool primero = lejos(cota.first) < lejos(cota.second);
    const Property *propio = entidad.properties().find(primero ? u"PUNTO1" : u"PUNTO2");
    if (const Point *otro = propio ? std::get_if<Point>(&propio->value) : nullptr) return Eslabon{entidad.id, *otro};
    return Eslabon{entidad.id, primero ? cota.first : cota.second};
}

// The chain's next dimension. With running totals it shows the sum so far.
Dimension siguiente(const Document &documento, const Dimension &antes, Point desde, Point hasta) {
    Dimension cota{.kind = Dimension::Linear,
                   .first = desde,
                   .second = hasta,
                   .line = antes.line,
                   .rotation = antes.kind == Dimension::Linear ? antes.rotation : angle(antes.first, antes.second)};
    setStyle(documento, cota, documento.current().dimensionStyle);
    if (CintaCorrida) {
        const auto mide = [&](const Dimension &una) { return measurement(una) * styleOf(documento, una).scaleFactor; };
        const double suma = LeeNumero(antes.own->text).value_or(mide(antes)) + mide(cota);
        cota.own.edit([&](DimensionDetails &propio) {
            propio.text = FormatoFijo(suma, styleOf(documento, cota).linearPrecision);
        });
    }
    return cota;
}

} // namespace

void AcotaContinua(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const PreguntaTrasDeshacer trasDeshacer(dibujo);
    std::vector<Eslabon> cadena; // a chain that begins at a point has no dimension in its first link
    const auto existe = [&](const Eslabon &eslabon) { return !eslabon.cota || documento.find(eslabon.cota); };
    while (dibujo.sigue()) {
        auto ultimo = std::ranges::find_if(cadena.rbegin(), cadena.rend(), existe); // a redo brings others back
        if (ultimo == cadena.rend()) {
            const auto punto = vista.askPoint({.prompt = textos::DelPunto + Traduce("(o cota para continuar)")});
            if (!punto) continue;
            cadena.push_back(desdeCota(vista).value_or(Eslabon{{}, *punto}));
            CaptaPropiedades(documento, cadena.back().cota); // the next ones look like a clicked dimension
            ultimo = cadena.rbegin();
        }
        const Point desde = ultimo->hasta;
        const EntityPtr anterior = documento.find(ultimo->cota);
        const auto cotaHasta = [&](Point aqui) {
            return siguiente(documento, *anterior->as<Dimension>(), desde, aqui);
        };
        PointPrompt como{.prompt = textos::AlPunto, .from = desde, .toMarker = true};
        if (anterior) como.preview = cotaHasta;
        const auto hasta = vista.askPoint(como);
        if (!hasta || *hasta == desde) continue;
        const Id cota = anterior ? documento.add(cotaHasta(*hasta)) : ColocaCotaLineal(dibujo, desde, *hasta);
        if (cota) cadena.push_back({cota, *hasta});
    }
}
