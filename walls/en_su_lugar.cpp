#include "en_su_lugar.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "piezas.h"

#include <map>

using namespace engine;

using Cambios = std::vector<StepObserver::Touched>;

bool EnSuLugar(const Muro &muro, const Line &una, const Line &otra) {
    const Point medio = midpoint(una.start, una.end), rumbo = Direccion(muro), lado{-rumbo.y, rumbo.x};
    if (muro.caras[0].radio || SeCruzan(Unidad(una.end - una.start), rumbo)) return false;
    const auto franja = [&](Point a, Point b) { return std::minmax({dot(a - medio, lado), dot(b - medio, lado)}); };
    const auto [desde, hasta] = franja(medio, Pie(otra, medio));
    const auto [aqui, alli] = franja(Pie(muro.caras[0], medio), Pie(muro.caras[1], medio));
    const double comun = std::min(hasta, alli) - std::max(desde, aqui);
    return comun > std::min(hasta - desde, alli - aqui) / 2 &&
           curves::nearest(FormaDe(muro.caras[0]), medio)->distance < hasta - desde + alli - aqui;
}

Line CaraEntera(const Document &documento, Id cara) {
    Line entera = *documento[cara].as<Line>();
    const Point rumbo = Unidad(entera.end - entera.start);
    for (const Id pieza : PiezasDelMuro(documento, cara))
        for (const Point fin : ExtremosCara(documento[pieza])) {
            if (dot(fin - entera.start, rumbo) < 0) entera.start = fin;
            if (dot(fin - entera.end, rumbo) > 0) entera.end = fin;
        }
    return entera;
}

bool JuntoASuLugar(const Muro &muro, const Line &una, const Line &otra, double metros) {
    const double aparte = metros / MetrosPorUnidad(), grueso = distance(una.start, Pie(otra, una.start));
    if (muro.caras[0].radio || Largo(muro.caras[0]) < cerca || // of which a door has taken all
        !VanJuntos(Unidad(una.end - una.start), Direccion(muro)))
        return false;
    const auto acaba = [&](Point fin) {
        return std::ranges::any_of(std::array{0, 1}, [&](int extremo) {
            const Point va = midpoint(ExtremoDe(muro.caras[0], extremo), ExtremoDe(muro.caras[1], extremo)) -
                             midpoint(fin, Pie(otra, fin));
            const double lado = std::abs(cross(Direccion(muro), va)), largo = std::abs(dot(Direccion(muro), va));
            return lado < aparte + (GruesoDe(muro) + grueso) / 2 && largo < GruesoDe(muro) + grueso;
        });
    };
    return acaba(una.start) && acaba(una.end);
}

std::set<Id> Sustitutos(const Document &documento, std::vector<Id> nuevas,
                        const std::vector<std::array<Line, 2>> &idos) {
    std::set<Id> sustitutos;
    std::vector<std::optional<Cara>> por(idos.size());
    std::ranges::sort(nuevas); // as they were drawn
    const auto sustituye = [&](Id id, double metros) {
        const auto muro = MuroDe(documento, id);
        const Cara cara = *CaraDe(documento[id].shape);
        const Point medio = curves::middle(documento[id].shape);
        const auto lejos = [&](std::size_t i) { return curves::nearest(idos[i][0], medio)->distance; };
        std::optional<std::size_t> cual;
        for (std::size_t i = 0; muro && i < idos.size(); ++i)
            if ((!por[i] || EnLinea(*por[i], cara)) && JuntoASuLugar(*muro, idos[i][0], idos[i][1], metros) &&
                (!cual || lejos(i) < lejos(*cual)))
                cual = i;
        if (!cual) return;
        sustitutos.insert(id);
        for (std::size_t i = 0; i < idos.size(); ++i) // it had several parts
            if (MismoPunto(idos[i][0].start, idos[*cual][0].start) && MismoPunto(idos[i][0].end, idos[*cual][0].end))
                por[i] = cara;
    };
    for (const double metros : {0.5, 2.0}) // further away only where none is nearer
        for (const Id id : nuevas)
            if (!idos.empty() && !sustitutos.contains(id)) sustituye(id, metros);
    return sustitutos;
}

// Where a wall that stopped at this face leads now. Nothing: it doesn't stop there, or others do, too.
static std::optional<Muro> alargado(const Document &documento, const Muro &muro, int extremo, const Line &vieja,
                                    const Muro &nuevo) {
    Muro largo = muro;
    const Point desde = midpoint(ExtremoDe(muro.caras[0], 1 - extremo), ExtremoDe(muro.caras[1], 1 - extremo));
    const auto lejos = [&](const Cara &cara) { return distance(Pie(cara, desde), desde); };
    const Cara &suya = nuevo.caras[lejos(nuevo.caras[0]) > lejos(nuevo.caras[1])];
    const double margen = GruesoDe(muro); // at a corner it goes past the end of the new one
    bool enVieja = false;
    for (const int k : {0, 1}) {
        Point &fin = ExtremoDe(largo.caras[k], extremo);
        const auto hasta = CorteCaras(muro.caras[k], suya, fin);
        if (!hasta || documento.at(fin, cerca, CarasLibres).size() > 1 || dot(*hasta - fin, fin - desde) < cerca ||
            curves::nearest(FormaDe(suya), *hasta)->distance > margen)
            return {};
        enVieja |= curves::nearest(vieja, fin)->distance < Rendija(); // a square end is a little beside it
        fin = *hasta;
    }
    return enVieja ? std::optional(largo) : std::nullopt;
}

static void llegan(Document &documento, const Line &vieja, const Muro &nuevo) {
    for (const Id id : documento.in(Box(vieja.start, vieja.end).grown(Rendija()), Reach::Crossing, CarasLibres))
        for (const int extremo : {0, 1}) {
            const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
            if (!muro || muro->cerrado[extremo]) continue;
            if (const auto largo = alargado(documento, *muro, extremo, vieja, nuevo)) {
                AplicaMuros(documento, {*muro}, {*largo});
                RehaceUniones(documento, id, extremo);
            }
        }
}

bool CambiaMuros(const Cambios &cambios) {
    return std::ranges::any_of(cambios, [](const StepObserver::Touched &cambio) {
        return EsCaraMuro(cambio.before ? *cambio.before : *cambio.after);
    });
}

std::optional<Cambios> PasoAtras(const Document &documento, std::size_t hace) {
    auto paso = StepObserver::finished(documento, hace);
    if (paso && paso->size() > 5000) paso.reset();
    return paso;
}

void LlegaAlNuevo(Document &documento, const Cambios &cambios) {
    Muros nuevos;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (!antes && espacio == documento.space() && ahora->as<Line>() && EsCaraMuro(*ahora) &&
            documento.find(ahora->id))
            if (const auto muro = MuroDe(documento, ahora->id); muro && muro->ids[0] == ahora->id)
                nuevos.push_back(*muro);
    if (nuevos.empty() || nuevos.size() > 20) return; // whole plans come as they are
    for (std::size_t hace = 0, deMuros = 0; deMuros < pasosDeMuros; ++hace) {
        const auto paso = PasoAtras(documento, hace);
        if (!paso) return;
        deMuros += CambiaMuros(*paso);
        std::map<Id, const Line *> idas;
        for (const auto &[antes, ahora, espacio] : *paso)
            if (antes && !ahora && espacio == documento.space() && EsCaraMuro(*antes) && antes->as<Line>())
                idas[antes->id] = antes->as<Line>();
        if (idas.size() > 40) return;
        for (const auto &[antes, ahora, espacio] : *paso) {
            const Property *enlace =
                antes && idas.contains(antes->id) ? antes->properties().find(etiqueta::Muro) : nullptr;
            const auto otra = enlace ? idas.find(enlace->handle()) : idas.end();
            if (otra == idas.end()) continue;
            const Line &una = *idas.at(antes->id);
            for (const Muro &nuevo : nuevos)
                if (EnSuLugar(nuevo, una, *otra->second)) llegan(documento, una, nuevo);
        }
    }
}
