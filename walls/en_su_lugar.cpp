#include "en_su_lugar.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "piezas.h"
#include "sitio_pilar.h"

#include <unordered_set>

using namespace engine;

using Cambio = StepObserver::Touched;
using Cambios = std::vector<Cambio>;

bool VaAparte(const StepObserver::Touched &cambio) {
    if (!cambio.before || !cambio.after || !EsCaraMuro(*cambio.after)) return false;
    const auto antes = CaraDe(cambio.before->shape), ahora = CaraDe(cambio.after->shape);
    return antes && ahora && Largo(*ahora) > cerca && !EnLinea(*ahora, *antes);
}

static void alarga(Line &linea, Point hasta) {
    const Point rumbo = Unidad(linea.end - linea.start);
    if (dot(hasta - linea.start, rumbo) < 0) linea.start = hasta;
    if (dot(hasta - linea.end, rumbo) > 0) linea.end = hasta;
}

// Where a face that ends there goes on: also behind a pillar that took a piece of it.
static std::vector<Point> trasPilares(const Document &documento, Point fin) {
    std::vector<Point> siguen{fin};
    for (const auto &[desde, hasta] : TomadoEn(documento, {fin, fin}))
        if (MismoPunto(desde, fin) || MismoPunto(hasta, fin)) siguen.push_back(MismoPunto(desde, fin) ? hasta : desde);
    return siguen;
}

// Also past walls that end at the other side of it, or at this one: one of its faces goes on there.
static Line deFinAFin(const Document &documento, const Entity &cara) {
    const Cara suya = *CaraDe(cara.shape);
    const EntityPtr pareja = EntidadEnlazada(documento, cara);
    std::vector<Id> piezas{cara.id};
    const auto sigue = [&](Id id) {
        const EntityPtr una = documento.find(id), otra = EntidadEnlazada(documento, *una);
        const auto enLaOtra = [&](const EntityPtr &lado) {
            return EnLinea(*CaraDe(lado->shape), *CaraDe(pareja->shape));
        };
        if (pareja && otra && !enLaOtra(una) && !enLaOtra(otra)) return; // just flush with it, beyond a corner
        for (const EntityPtr &lado : {una, otra})
            if (lado && Largo(*CaraDe(lado->shape)) > cerca && EnLinea(*CaraDe(lado->shape), suya) &&
                !std::ranges::count(piezas, lado->id)) // one between a corner and a door right beside it has no length
                piezas.push_back(lado->id);
    };
    Line entera = suya;
    for (std::size_t i = 0; i < piezas.size(); ++i) {
        const EntityPtr una = documento.find(piezas[i]);
        for (const Point fin : ExtremosCara(*una))
            alarga(entera, fin);
        for (const Id pieza : PiezasDelMuro(documento, una->id))
            sigue(pieza);
        for (const EntityPtr &lado : {una, EntidadEnlazada(documento, *una)}) {
            if (!lado) continue; // it went in a later step
            for (const Point fin : ExtremosCara(*lado))
                for (const Point aqui : trasPilares(documento, fin))
                    for (const Id id : documento.at(aqui, cerca, CarasTodas))
                        if (EnLinea(*CaraDe(documento[id].shape), *CaraDe(lado->shape))) sigue(id);
        }
    }
    return entera;
}

MuroIdo IdoDe(const Document &antes, const Entity &cara, const Entity &otra) {
    return {cara.id, *cara.as<Line>(), *otra.as<Line>(), deFinAFin(antes, cara)};
}

// Of a whole house that comes or goes, those of the walls at which others stay: it may share them.
static void dejaLosCompartidos(const Document &documento, std::vector<EntityPtr> &caras) {
    std::unordered_set<Id> suyas, compartidas;
    for (const EntityPtr &cara : caras)
        suyas.insert(cara->id);
    for (const EntityPtr &cara : caras)
        for (const Point fin : ExtremosCara(*cara))
            if (std::ranges::any_of(documento.at(fin, cerca, CarasTodas), [&](Id id) { return !suyas.contains(id); })) {
                compartidas.insert({cara->id, ParejaDe(*cara)});
            }
    std::erase_if(caras, [&](const EntityPtr &cara) { return !compartidas.contains(cara->id); });
}

// The faces that are only in one of the two drawings, before a step or after it, and are no part of others in the
// other. Where there are more than that, whole plans come and go as they are.
static std::vector<EntityPtr> solas(const Document &documento, const Cambios &cambios, EntityPtr Cambio::*aqui,
                                    EntityPtr Cambio::*alli, std::size_t muchas) {
    std::vector<EntityPtr> caras, otras;
    for (const Cambio &cambio : cambios) {
        if (cambio.space != documento.model()) continue;
        if (cambio.*alli && EsCaraMuro(*(cambio.*alli)))
            otras.push_back(cambio.*alli);
        else if (!(cambio.*alli) && EsCaraMuro(*(cambio.*aqui)))
            caras.push_back(cambio.*aqui);
    }
    if (caras.size() > muchas) dejaLosCompartidos(documento, caras);
    if (caras.size() > muchas) return {};
    std::erase_if(caras, [&](const EntityPtr &una) {
        const Point medio = curves::middle(una->shape);
        return std::ranges::any_of(
            otras, [&](const EntityPtr &otra) { return curves::nearest(otra->shape, medio)->distance < cerca; });
    });
    return caras;
}

std::vector<MuroIdo> MurosQuitados(const Document &documento, const Cambios &cambios) {
    std::vector<MuroIdo> muros;
    constexpr std::size_t derribo = 120; // of a floor, in one go
    const std::vector<EntityPtr> caras = solas(documento, cambios, &Cambio::before, &Cambio::after, derribo);
    if (caras.empty() || std::ranges::any_of(cambios, VaAparte)) return muros;
    const Document previo = beforeStep(documento, cambios);
    for (const EntityPtr &cara : caras)
        if (const EntityPtr otra = EntidadEnlazada(previo, *cara);
            cara->as<Line>() && otra && otra->as<Line>() && std::ranges::count(caras, otra->id, &Entity::id))
            muros.push_back(IdoDe(previo, *cara, *otra)); // and did not only become thicker, or a part of another one
    return muros;
}

Muros MurosDibujados(const Document &documento, const Cambios &cambios) {
    Muros muros;
    const std::vector<EntityPtr> caras = solas(documento, cambios, &Cambio::after, &Cambio::before, 40);
    for (const EntityPtr &cara : caras)
        if (const auto muro = documento.find(cara->id) ? MuroDe(documento, cara->id) : std::nullopt;
            muro && std::ranges::all_of(muro->ids, [&](Id id) { return std::ranges::count(caras, id, &Entity::id); }))
            muros.push_back(*muro); // and did not only become thicker
    return muros;
}

bool EnSuLugar(const Muro &nuevo, const MuroIdo &ido) {
    const auto &[cara, una, otra, entera] = ido;
    const Point medio = midpoint(una.start, una.end), rumbo = Direccion(nuevo), lado{-rumbo.y, rumbo.x};
    if (nuevo.caras[0].radio || SeCruzan(Unidad(una.end - una.start), rumbo)) return false;
    const auto franja = [&](Point a, Point b) { return std::minmax({dot(a - medio, lado), dot(b - medio, lado)}); };
    const auto [desde, hasta] = franja(medio, Pie(otra, medio));
    const auto [aqui, alli] = franja(Pie(nuevo.caras[0], medio), Pie(nuevo.caras[1], medio));
    const double comun = std::min(hasta, alli) - std::max(desde, aqui);
    return comun > std::min(hasta - desde, alli - aqui) / 2 &&
           curves::nearest(FormaDe(nuevo.caras[0]), medio)->distance < hasta - desde + alli - aqui;
}

// How far a new wall, which is so long as a whole, stands beside that one, from end to end. None: it is another one.
static std::optional<double> aparte(const Document &documento, const Muro &nuevo, const Line &entera,
                                    const MuroIdo &ido, bool lejos) {
    const Point rumbo = Direccion(nuevo);
    if (nuevo.caras[0].radio || Largo(nuevo.caras[0]) < cerca || // of which a door has taken all
        SeCruzan(Unidad(ido.una.end - ido.una.start), rumbo))
        return {};
    const double grueso = distance(ido.una.start, Pie(ido.otra, ido.una.start)), gruesos = GruesoDe(nuevo) + grueso;
    const auto eje = [](const Line &una, const Line &otra, double parte) {
        const Point p = una.start + (una.end - una.start) * parte;
        return midpoint(p, Pie(otra, p));
    };
    const bool alReves = dot(ido.entera.end - ido.entera.start, entera.end - entera.start) < 0;
    const auto va = [&](double parte) { // from one axis to the other
        return std::array{eje(ido.entera, ido.otra, parte), eje(entera, nuevo.caras[1], alReves ? 1 - parte : parte)};
    };
    const auto junto = [&](int extremo) {
        const auto [era, es] = va(extremo);
        return std::abs(cross(rumbo, es - era)) < 0.5_m + gruesos / 2 && std::abs(dot(rumbo, es - era)) < gruesos;
    };
    const auto quedaResto = [&](Point era) { // of the old wall, past the piece that went
        return std::ranges::any_of(documento.in(Box(era, era).grown(grueso), Reach::Crossing, CarasTodas),
                                   [&](Id id) { return EnLinea(*CaraDe(documento[id].shape), ido.una); });
    };
    const auto enElMismo = [&](int extremo) { // wall, which goes on past the old place, and may have a door at either
        const auto [era, es] = va(extremo);
        const Point fin = ExtremoDe(entera, extremo != alReves), detras = era + Unidad(era - es) * gruesos;
        return std::ranges::any_of(std::array{fin, Pie(nuevo.caras[1], fin), era}, [&, era = era, es = es](Point aqui) {
            return std::ranges::any_of(documento.at(aqui, cerca, CarasTodas), [&](Id id) {
                const Cara cara = *CaraDe(documento[id].shape);
                if (!SeCruzan(RumboEn(cara, era), rumbo) || distance(Pie(cara, era), era) > gruesos) return false;
                const Line muro = deFinAFin(documento, documento[id]);
                return (quedaResto(era) || curves::nearest(muro, Pie(cara, detras))->distance < cerca) &&
                       curves::nearest(muro, es)->distance < gruesos;
            });
        });
    };
    const auto libre = [&](double parte) { // nothing stands between them
        const auto [era, es] = va(parte);
        const std::vector<Id> caras = documento.in(Box(era, es), Reach::Crossing, CarasTodas);
        return std::ranges::none_of(caras, [&, era = era, es = es](Id id) {
            return std::ranges::any_of(curves::intersections(Line{era, es}, documento[id].shape),
                                       [&](Point corte) { return distance(corte, es) > GruesoDe(nuevo); });
        });
    };
    const bool enSuSala = lejos && enElMismo(0) && enElMismo(1) && libre(0.25) && libre(0.5) && libre(0.75);
    if (!enSuSala && !(junto(0) && junto(1))) return {};
    const auto [era, es] = va(0.5);
    return distance(era, es);
}

std::vector<Muros> Relevos(const Document &documento, Muros nuevos, const std::vector<MuroIdo> &idos, bool lejos) {
    std::vector<Muros> relevos(idos.size());
    if (idos.empty()) return relevos;
    const auto mismoMuro = [](const MuroIdo &uno, const MuroIdo &otro) {
        const Point medio = midpoint(uno.una.start, uno.una.end);
        return curves::nearest(otro.entera, medio)->distance < distance(medio, Pie(uno.otra, medio)) + cerca &&
               VanJuntos(Unidad(uno.una.end - uno.una.start), Unidad(otro.una.end - otro.una.start));
    };
    std::erase_if(nuevos, [&](const Muro &nuevo) {
        const auto enSuLugar = [&](const MuroIdo &ido) { return EnSuLugar(nuevo, ido); };
        const auto suyo = std::ranges::find_if(idos, enSuLugar);
        for (std::size_t i = 0; suyo != idos.end() && i < idos.size(); ++i) // a slanted one leaves that of other pieces
            if (enSuLugar(idos[i]) || mismoMuro(idos[i], *suyo)) relevos[i].push_back(nuevo);
        return suyo != idos.end();
    });
    // Behind walls that ended at both of its sides it went on, too, as the new one does.
    const auto sigueEn = [&](const Line &entera, const MuroIdo &uno, const MuroIdo &otro) {
        if (!EnLinea(uno.una, otro.una) && !EnLinea(uno.una, otro.otra)) return false;
        const Point alli = Pie(entera, midpoint(uno.una.start, uno.una.end));
        return curves::nearest(entera, alli)->distance < cerca;
    };
    const auto junto = [&](const Muro &nuevo, const Line &entera, MuroIdo ido) {
        const auto suyo = aparte(documento, nuevo, entera, ido, lejos);
        if (suyo) return suyo;
        const MuroIdo todo = std::exchange(ido, {ido.cara, ido.una, ido.otra, ido.una}); // the rest of it may stay
        for (const MuroIdo &otro : idos)
            if (mismoMuro(otro, todo) || sigueEn(entera, otro, todo))
                for (const Point fin : {otro.una.start, otro.una.end})
                    alarga(ido.entera, Pie(ido.una, fin));
        return aparte(documento, nuevo, entera, ido, lejos);
    };
    std::ranges::stable_sort(nuevos, {}, [](const Muro &nuevo) { return nuevo.ids[0]; }); // as they were drawn
    for (const double hasta : {0.5_m, 1000.0_m}) // farther away only where none is nearer
        std::erase_if(nuevos, [&](const Muro &nuevo) {
            const EntityPtr suya = documento.find(nuevo.ids[0]);
            const Line entera = suya ? deFinAFin(documento, *suya) : Line(nuevo.caras[0]);
            std::optional<std::size_t> cual;
            double menor = hasta;
            for (std::size_t i = 0; i < idos.size(); ++i) {
                const bool esDeOtro = !relevos[i].empty() && !EnLinea(relevos[i].front().caras[0], nuevo.caras[0]) &&
                                      !EnLinea(relevos[i].front().caras[1], nuevo.caras[0]);
                if (const auto suyo = esDeOtro ? std::nullopt : junto(nuevo, entera, idos[i]); suyo && *suyo < menor)
                    cual = i, menor = *suyo;
            }
            for (std::size_t i = 0; cual && i < idos.size(); ++i)
                if (mismoMuro(idos[i], idos[*cual]) || sigueEn(entera, idos[i], idos[*cual]))
                    relevos[i].push_back(nuevo);
            return cual.has_value();
        });
    return relevos;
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

static std::vector<MuroIdo> quitadosAntes(const Document &documento) {
    std::vector<MuroIdo> idos;
    for (std::size_t hace = 0, deMuros = 0; deMuros < pasosDeMuros; ++hace) {
        const auto paso = PasoAtras(documento, hace);
        if (!paso) break;
        deMuros += CambiaMuros(*paso);
        std::ranges::copy(MurosQuitados(documento, *paso), std::back_inserter(idos));
    }
    return idos;
}

void LlegaAlNuevo(Document &documento, const Cambios &cambios) {
    const Muros nuevos = MurosDibujados(documento, cambios);
    if (nuevos.empty()) return;
    for (const MuroIdo &ido : quitadosAntes(documento))
        for (const Muro &nuevo : nuevos)
            if (EnSuLugar(nuevo, ido)) llegan(documento, ido.una, nuevo);
}

bool DoblabaElIdo(const Document &documento, const Muro &nuevo, Point esquina) {
    const std::vector<MuroIdo> idos = quitadosAntes(documento);
    const auto acababa = [&](const MuroIdo &ido) {
        return SeCruzan(Unidad(ido.una.end - ido.una.start), Direccion(nuevo)) &&
               (MismoPunto(ido.una.start, esquina) || MismoPunto(ido.una.end, esquina));
    };
    return std::ranges::any_of(idos, [&](const MuroIdo &ido) { return EnSuLugar(nuevo, ido); }) &&
           std::ranges::any_of(idos, acababa);
}
