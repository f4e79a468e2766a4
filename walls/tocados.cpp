#include "tocados.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "hueco_muro.h"
#include "longitud.h"
#include "muros.h"
#include "sitio_pilar.h"

using namespace engine;

namespace {

struct Tocado {
    Muro muro{};
    bool queda = true; // or one end goes along with the wall at which it ends
};

// What a window takes of the walls.
class Tocados {
public:
    Tocados(const Document &d, std::function<bool(Point)> que) : documento(d), dentro(std::move(que)) {}

    // Whether it can be told which stay.
    bool lee(std::span<const Id> ids) {
        for (const Id id : ids) {
            const bool leida = !EsCaraMuro(documento[id]) || enteras.contains(id) || tocadas.contains(id);
            const auto muro = leida ? std::nullopt : MuroDe(documento, id);
            if (!muro) continue;
            const auto &[una, otra] = muro->caras;
            if (una.radio) return false;
            const auto cuantas = std::ranges::count_if(std::array{una.start, una.end, otra.start, otra.end}, dentro);
            if (!cuantas) continue;
            (cuantas == 4 ? enteras : tocadas).insert(muro->ids.begin(), muro->ids.end());
            if (cuantas == 4)
                enteros.push_back(*muro);
            else
                tocados.push_back({*muro});
        }
        separa();
        acaban();
        for (Tocado &tocado : tocados) {
            const Muro &uno = tocado.muro;
            const double giro = enteros.empty() ? 0.5 : std::abs(cross(Direccion(uno), Direccion(enteros[0])));
            if (giro > 0.0001 && giro < 0.9999) return false;
            const bool detras = std::ranges::any_of(enteros, [&](const Muro &otro) { return enLinea(uno, otro); });
            for (const int extremo : {0, 1}) {
                const std::array punta = FinalDe(uno, extremo);
                if (std::ranges::none_of(punta, dentro)) continue;
                const auto esSuParte = [&](const Tocado &otro) {
                    return otro.muro.ids != uno.ids && enLinea(uno, otro.muro);
                };
                if (cortaOtro(punta, uno.ids[0])) { // it has its own place there, and stays with that one
                    puntas.insert(puntas.end(), punta.begin(), punta.end());
                } else if (!std::ranges::all_of(punta, dentro)) // one of its faces alone
                    continue;
                else if (detras)
                    return false;
                else if (acabaEnEntero(punta, uno.ids[0])) // it goes along there, also with one in line behind it
                    tocado.queda = false;
                else if (std::ranges::none_of(tocados, esSuParte))
                    return false;
            }
            if (!tocado.queda && giro > 0.5 && std::abs(dot(Direccion(uno), Direccion(enteros[0]))) > 0.0001)
                return false; // it does not lie quite across: where it goes along, the other one gets longer or shorter
        }
        return true;
    }

    std::vector<Id> quietas() const {
        std::vector<Id> todas;
        for (const Tocado &tocado : tocados)
            for (const std::size_t lado : {0, 1}) {
                const Id id = tocado.muro.ids[lado];
                if (!tocado.queda) continue;
                todas.push_back(id);
                for (const Point p : {tocado.muro.caras[lado].start, tocado.muro.caras[lado].end}) {
                    if (!dentro(p) || std::ranges::any_of(puntas, [&](Point q) { return MismoPunto(p, q); })) continue;
                    // No corner is seen where a face goes on, also on a locked layer.
                    const std::vector<Id> aqui = documento.at(p, cerca, CarasTodas);
                    if (aqui.size() < 2 || !std::ranges::all_of(aqui, [&](Id otra) { return sigue(id, otra); }))
                        return {};
                }
            }
        return todas;
    }

private:
    // With both faces.
    static bool enLinea(const Muro &uno, const Muro &otro) {
        const auto juntas = [](const Cara &a, const Cara &b) { // the shorter one may be a mere point
            return Largo(a) < Largo(b) ? EnLinea(b, a) : EnLinea(a, b);
        };
        return std::ranges::all_of(
            uno.caras, [&](const Cara &una) { return juntas(una, otro.caras[0]) || juntas(una, otro.caras[1]); });
    }
    bool sigue(Id cara, Id otra) const {
        return VanJuntos(RumboEn(*CaraDe(documento[cara].shape), {}), RumboEn(*CaraDe(documento[otra].shape), {}));
    }
    std::vector<Id> atraviesan(Point p, Id cara, bool vanEnteras) const {
        std::vector<Id> todas = documento.at(p, cerca, CarasLibres);
        std::erase_if(todas, [&](Id id) { return enteras.contains(id) != vanEnteras || sigue(id, cara); });
        return todas;
    }
    bool acabaEnEntero(const std::array<Point, 2> &punta, Id cara) const {
        const auto enPilar = [&](Point p) { // which parts those walls, and goes with them
            const Id pilar = PilarEn(documento, p);
            return pilar && dentro(documento[pilar].as<Insert>()->position);
        };
        return std::ranges::all_of(punta, [&](Point p) { return !atraviesan(p, cara, true).empty() || enPilar(p); });
    }
    // Whether it ends there at a wall that goes on to both sides, and does not go along.
    bool cortaOtro(const std::array<Point, 2> &punta, Id cara) const {
        const std::vector<Id> unas = atraviesan(punta[0], cara, false), otras = atraviesan(punta[1], cara, false);
        return std::ranges::any_of(unas, [&](Id una) {
            return std::ranges::any_of(otras, [&](Id otra) {
                return una != otra && EnLinea(*CaraDe(documento[una].shape), *CaraDe(documento[otra].shape));
            });
        });
    }
    static bool juntos(const Muro &uno, int extremo, const Muro &otro) {
        const auto larga = [](const Muro &muro) { return muro.caras[Largo(muro.caras[0]) < Largo(muro.caras[1])]; };
        const Cara aqui = larga(uno), alli = larga(otro); // both ends of a mere point are in one place
        const Point fin = ExtremoDe(aqui, extremo);
        if (dot(fin - ExtremoDe(aqui, 1 - extremo), midpoint(alli.start, alli.end) - fin) < 0) return false;
        return enLinea(uno, otro) && std::ranges::any_of(uno.caras, [&](const Cara &cara) {
                   return std::ranges::any_of(otro.caras, [&](const Cara &suya) {
                       const Point p = ExtremoDe(cara, extremo);
                       return MismoPunto(p, suya.start) || MismoPunto(p, suya.end);
                   });
               });
    }
    // Whether a wall goes on at that end until it leaves the window. `vistas`: pieces that are mere points lead back.
    bool sale(const Muro &uno, int extremo, std::set<Id> vistas = {}) const {
        vistas.insert(uno.ids.begin(), uno.ids.end());
        const auto sigue = [&](Id id) {
            const bool entera = enteras.contains(id);
            const auto otro =
                (entera || tocadas.contains(id)) && !vistas.contains(id) ? MuroDe(documento, id) : std::nullopt;
            return otro && juntos(uno, extremo, *otro) && (!entera || sale(*otro, !juntos(*otro, 1, uno), vistas));
        };
        return std::ranges::any_of(uno.caras, [&](const Cara &cara) {
            return std::ranges::any_of(documento.at(ExtremoDe(cara, extremo), 2 * cerca, CarasLibres), sigue);
        });
    }
    // Pieces in the middle of a wall that is only touched go with the others.
    void separa() {
        const auto medio = [&](const Muro &uno) { return sale(uno, 0) && sale(uno, 1); };
        Muros medios;
        std::ranges::copy_if(enteros, std::back_inserter(medios), medio);
        for (const Muro &uno : medios) {
            std::erase(enteros, uno);
            for (const Id id : uno.ids)
                tocadas.insert(enteras.extract(id));
            tocados.push_back({uno});
        }
    }
    void acaban() {
        for (const Muro &muro : enteros)
            for (const int extremo : {0, 1}) {
                const std::array aqui = FinalDe(muro, extremo);
                const auto siguen = [&](int lado) {
                    return std::ranges::any_of(documento.at(aqui[lado], cerca, CarasLibres), [&](Id id) {
                        return id != muro.ids[lado] && enteras.contains(id) && sigue(id, muro.ids[lado]);
                    });
                };
                if (!siguen(0) && !siguen(1)) puntas.insert(puntas.end(), aqui.begin(), aqui.end());
            }
    }

    const Document &documento;
    const std::function<bool(Point)> dentro;
    std::set<Id> enteras{}, tocadas{};
    Muros enteros{};
    std::vector<Tocado> tocados{};
    std::vector<Point> puntas{}; // where those that go whole end, and what is in line with them behind a wall
};

} // namespace

std::vector<Id> SoloTocados(const Document &documento, const std::function<bool(Point)> &dentro,
                            std::span<const Id> ids) {
    Tocados tocados(documento, dentro);
    return tocados.lee(ids) ? tocados.quietas() : std::vector<Id>{};
}

// A corner comes so near to what ends beside it that only one of its two faces still lies before that.
static void alAlcance(const Document &documento, const std::function<bool(Point)> &dentro, std::span<const Id> ids,
                      Point paso, std::vector<FinalSuelto> &finales) {
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->caras[0].radio || Largo(muro->caras[0]) < cerca) continue;
        for (const int extremo : {0, 1}) {
            const std::array va = FinalDe(*muro, extremo), queda = FinalDe(*muro, 1 - extremo);
            if (!std::ranges::all_of(va, dentro) || std::ranges::any_of(queda, dentro)) continue;
            const Point rumbo = Unidad(queda[0] - va[0]);
            const auto llega = [&](int cara) { return dot(queda[cara] - va[cara] - paso, rumbo) < cerca; };
            if (llega(0) || !llega(1)) continue;
            for (const Id otra : documento.at(queda[0], cerca, CarasLibres)) {
                const auto suyo = ExtremoEnPunto(queda[0], documento[otra]);
                if (suyo && !VanJuntos(RumboEn(*CaraDe(documento[otra].shape), queda[0]), rumbo))
                    finales.push_back({otra, *suyo, FinalSuelto::SuFinal});
            }
        }
    }
}

std::vector<FinalSuelto> FinalesSueltos(const Document &documento, const std::function<bool(Point)> &dentro,
                                        std::span<const Id> ids, Point paso) {
    const Point rumbo = Unidad(paso);
    std::vector<Cara> alLargo; // faces that go the way of the step
    Muros deTraves;
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->caras[0].radio) continue;
        const Cara cara = *CaraDe(documento[id].shape);
        const bool suLargo = VanJuntos(Direccion(*muro), rumbo);
        if (suLargo && Largo(cara) > cerca) alLargo.push_back(cara);
        if (suLargo || muro->ids[0] != id || GruesoDe(*muro) < cerca) continue;
        deTraves.push_back(*muro);
    }
    // One that goes on both ways is not stretched: an end that is pulled alone slides along it.
    const auto siguenAhi = [&](const std::array<Point, 2> &punta) {
        double desde = std::numeric_limits<double>::infinity(), hasta = -desde;
        bool fueraAntes = false, fueraDespues = false;
        for (const Cara &cara : alLargo) {
            if (!EstaEn(cara, punta[0]) || !EstaEn(cara, punta[1])) continue;
            for (const Point p : {cara.start, cara.end}) {
                const bool abierta = MismoPunto(p, punta[0]) || MismoPunto(p, punta[1]); // for the wall that ends there
                for (const Point q : abierta ? punta : std::array{p, p}) {
                    const double donde = dot(q, rumbo) + (dentro(q) ? length(paso) : 0);
                    desde = std::min(desde, donde), hasta = std::max(hasta, donde);
                }
                if (!dentro(p)) (dot(p - punta[0], rumbo) < 0 ? fueraAntes : fueraDespues) = true;
            }
        }
        return !(fueraAntes && fueraDespues) && std::ranges::all_of(punta, [&](Point p) {
            return dot(p, rumbo) > desde - cerca && dot(p, rumbo) < hasta + cerca;
        });
    };
    const auto comun = [](const std::array<Point, 2> &unas, const std::array<Point, 2> &otras) {
        return std::ranges::any_of(unas, [&](Point p) { return MismoPunto(p, otras[0]) || MismoPunto(p, otras[1]); });
    };
    // The front of one of two houses goes whole, that of the other one stays: they part at the wall between them. When
    // that gets longer, the other one ends at it, else this one.
    const auto separa = [&](const Muro &muro, int extremo) -> std::optional<FinalSuelto> {
        const std::array punta = FinalDe(muro, extremo);
        const auto medianera = std::ranges::find_if(alLargo, [&](const Cara &cara) {
            return dentro(cara.start) != dentro(cara.end) && comun(punta, {cara.start, cara.end});
        });
        if (medianera == alLargo.end()) return {};
        for (const Muro &otro : deTraves)
            for (const int suyo : {0, 1})
                if (otro.ids != muro.ids && comun(punta, FinalDe(otro, suyo)) &&
                    (otro.cerrado[1 - suyo] ||
                     Largo(otro.caras[0]) > GruesoDe(otro)) && // no stump between two opposite
                    std::ranges::all_of(FinalDe(otro, 0), dentro) &&
                    std::ranges::all_of(FinalDe(otro, 1), dentro) &&
                    (EnLinea(muro.caras[0], otro.caras[0]) || EnLinea(muro.caras[0], otro.caras[1])))
                    return (dot(medianera->end - medianera->start, rumbo) > 0) == dentro(medianera->end)
                               ? FinalSuelto{muro.ids[0], extremo, FinalSuelto::SuMuro}
                               : FinalSuelto{otro.ids[0], suyo, FinalSuelto::LoQueEncuentra};
        return {};
    };
    // So they do at one that runs on before both, and whose end the window has taken, too.
    const auto vaEnfrente = [&](const Muro &muro) {
        return std::ranges::any_of(deTraves, [&](const Muro &otro) {
            return std::ranges::all_of(FinalDe(otro, 0), dentro) && std::ranges::all_of(FinalDe(otro, 1), dentro) &&
                   std::ranges::any_of(muro.caras, [&](const Cara &cara) {
                       return EnLinea(cara, otro.caras[0]) || EnLinea(cara, otro.caras[1]);
                   });
        });
    };
    std::vector<FinalSuelto> finales;
    for (const Muro &muro : deTraves)
        for (const int extremo : {0, 1}) {
            if (!std::ranges::all_of(FinalDe(muro, extremo), dentro) ||
                std::ranges::any_of(FinalDe(muro, 1 - extremo), dentro))
                continue;
            if (const auto final = separa(muro, extremo))
                finales.push_back(*final);
            else if (siguenAhi(FinalDe(muro, extremo)))
                finales.push_back(
                    {muro.ids[0], extremo, vaEnfrente(muro) ? FinalSuelto::SuMuro : FinalSuelto::SuFinal});
        }
    alAlcance(documento, dentro, ids, paso, finales);
    return finales;
}

void Suelta(Document &documento, const FinalSuelto &final) {
    LimpiaUniones(documento, final.cara, final.extremo);
    if (final.queda == FinalSuelto::SuFinal) return;
    const Muro antes = *MuroDe(documento, final.cara);
    Muro muro = antes;
    const auto fin = [&](int k) -> Point & { return ExtremoDe(muro.caras[k], final.extremo); };
    const Point dentro = RumboEn(muro.caras[0], fin(0)) * (final.extremo ? -1 : 1);
    const int corta = dot(fin(1) - fin(0), dentro) > 0; // the other one went on past the wall between them
    fin(1 - corta) = Pie(muro.caras[1 - corta], fin(corta));
    AplicaMuros(documento, {antes}, {muro});
}

std::set<Id> QuedanDetras(const Document &documento, std::span<const Id> ids, Point paso) {
    const std::set<Id> elegidas(ids.begin(), ids.end());
    const Point rumbo = Unidad(paso);
    const auto caja = [&](Id id) { return documento.box(documento[id]); };
    const auto cara = [&](Id id) { return *CaraDe(documento[id].shape); };
    const auto esCara = [&](Id id) { return EsCaraMuro(documento[id]) && documento[id].as<Line>(); };
    Box donde;
    std::vector<std::pair<double, Id>> alLargo; // by how far aside they lie
    bool deTraves = false;                      // else the wall itself is moved
    for (const Id id : ids) {
        if (!esCara(id)) continue;
        donde.add(caja(id));
        if (std::abs(dot(RumboEn(cara(id), {}), rumbo)) < 0.9999)
            deTraves = true;
        else
            alLargo.emplace_back(cross(rumbo, caja(id).centre()), id);
    }
    if (!deTraves || std::ranges::all_of(documento.in(donde.grown(0.5_m), Reach::Crossing, CarasLibres),
                                         [&](Id id) { return elegidas.contains(id); }))
        return {}; // a whole plan
    std::ranges::sort(alLargo);
    std::set<Id> quedan;
    for (auto desde = alLargo.begin(), hasta = desde; desde != alLargo.end(); desde = hasta) { // line by line
        const Cara linea = cara(desde->second);
        Box tramo = caja(desde->second);
        for (++hasta; hasta != alLargo.end() && EnLinea(linea, cara(hasta->second)); ++hasta)
            tramo.add(caja(hasta->second));
        const Box alli(tramo.min + paso, tramo.max + paso);
        Box entero = tramo, zona = tramo;
        zona.add(alli);
        for (const Id mocheta : documento.in(zona.grown(cerca), Reach::Crossing, MochetasLibres))
            if (const auto hueco = EntreMochetas(documento, mocheta)) zona.add(CajaDe(*hueco)); // it goes on behind
        bool antes = false, despues = false;
        for (const Id otra : documento.in(zona.grown(0.5_m), Reach::Crossing, CarasLibres)) {
            if (elegidas.contains(otra) || !esCara(otra) || !EnLinea(linea, cara(otra))) continue;
            (dot(caja(otra).centre() - tramo.centre(), paso) < 0 ? antes : despues) = true;
            entero.add(caja(otra));
        }
        if (antes && despues && entero.grown(cerca).contains(alli))
            for (auto una = desde; una != hasta; ++una)
                quedan.insert(una->second);
    }
    return quedan;
}
