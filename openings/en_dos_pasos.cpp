#include "en_dos_pasos.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "en_su_lugar.h"
#include "espera.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "muros.h"
#include "render/renderer.h"
#include "sitios_en_muros.h"

#include <map>
#include <memory>
#include <ranges>
#include <set>
#include <span>

using namespace engine;

using Cambio = StepObserver::Touched;
using Cambios = std::vector<Cambio>;

static Id idDe(const Cambio &cambio) {
    return (cambio.before ? cambio.before : cambio.after)->id;
}
static bool hay(const Cambio &cambio, std::initializer_list<Kind> clases) {
    return std::ranges::count(clases, (cambio.before ? cambio.before : cambio.after)->kind()) > 0;
}
static bool siguenAMuros(const Cambio &cambio) {
    return hay(cambio, {Kind::Hatch, Kind::Text, Kind::MultilineText});
}

// What earlier steps, the last one first, and this one have changed of the rest of the drawing, and of hatches if
// wanted.
static Cambios juntos(const Document &documento, std::span<const Cambios> pasos, const Cambios &cambios,
                      bool conTramas = false) {
    std::map<Id, Cambio> todos;
    for (const Cambios &paso : pasos | std::views::reverse)
        for (const Cambio &cambio : paso)
            if ((!siguenAMuros(cambio) || (conTramas && hay(cambio, {Kind::Hatch}))) && !hay(cambio, {Kind::Dimension}))
                todos.try_emplace(idDe(cambio), Cambio{cambio.before, documento.find(idDe(cambio)), cambio.space});
    for (const Cambio &cambio : cambios)
        todos.try_emplace(idDe(cambio), cambio);
    Cambios lista;
    for (const auto &[id, cambio] : todos)
        if (cambio.before != cambio.after) lista.push_back(cambio);
    return lista;
}

// One hatch has taken over the place of another that looks like it.
static bool toma(const Cambio &otra, const Entity &ida) {
    if (!otra.before || !otra.after || !SeVenIguales(*otra.after, ida)) return false;
    const Point medio = EnMedio(ida.as<Hatch>()->loops);
    return std::ranges::any_of(otra.after->as<Hatch>()->loops, [&](const Loop &lazo) {
        return !lazo.cutOut && curves::inside(Polyline{lazo.vertices, true, lazo.smooth}, medio);
    });
}

// Hatches and areas are again as they were before those steps; so is one whose room another took over, when both became
// one. What the user has erased is not.
static void devuelve(Document &documento, std::span<const Cambios> pasos, const Cambios &cambios) {
    std::set<Id> vistas;
    for (const Cambio &cambio : cambios)
        vistas.insert(idDe(cambio));
    for (const Cambios &paso : pasos)
        for (const Cambio &ida : paso)
            if (!ida.after && siguenAMuros(ida) && !vistas.contains(idDe(ida)) &&
                !documento.layers()[ida.before->layer].locked &&
                std::ranges::any_of(paso, [&](const Cambio &otra) { return toma(otra, *ida.before); }))
                documento.restore(idDe(ida));
    for (const Cambios &paso : pasos | std::views::reverse)
        for (const Cambio &cambio : paso)
            if (siguenAMuros(cambio) && vistas.insert(idDe(cambio)).second && cambio.before)
                if (const EntityPtr es = documento.find(idDe(cambio)); es && !documento.layers()[es->layer].locked)
                    documento.put(*cambio.before);
}

// So are dimensions that had gone to the wrong wall then.
static void devuelveCotas(Document &documento, const Cambios &paso) {
    for (const auto &[antes, ahora, espacio] : paso)
        if (const EntityPtr es = antes && antes->as<Dimension>() ? documento.find(antes->id) : nullptr;
            es && es == ahora)
            documento.put(*antes);
        else if (antes && antes->as<Dimension>() && !ahora && !es)
            documento.restore(antes->id);
}

// So is the hatch of one wall, which went with it.
static void devuelveIdas(Document &documento, const Cambios &paso, const std::vector<MuroIdo> &idos) {
    for (const auto &[antes, ahora, espacio] : paso) {
        if (!antes || ahora || !antes->as<Hatch>() || documento.layers()[antes->layer].locked) continue;
        const Box trama = documento.box(*antes);
        if (std::ranges::any_of(idos, [&](const MuroIdo &ido) {
                Box muro(ido.entera.start, ido.entera.end);
                muro.add(Box(ido.otra.start, ido.otra.end));
                return muro.grown(Rendija()).contains(trama);
            }))
            documento.restore(antes->id);
    }
}

// The user has changed hatches or texts himself, has brought them with copied walls, or has moved walls: what he draws
// now is another one to those. `antes`: earlier steps, from which walls may have brought back what went with them.
static bool separa(const Cambios &paso, std::span<const Cambios> antes) {
    const auto hayMuros = [](const Cambio &cambio) { return hay(cambio, {Kind::Line, Kind::Arc}); };
    const auto vuelve = [&](const Cambio &cambio) {
        return std::ranges::any_of(antes, [&](const Cambios &otro) {
            return std::ranges::any_of(otro, [&](const Cambio &c) { return !c.after && idDe(c) == idDe(cambio); });
        });
    };
    const auto traida = [&](const Cambio &cambio) { return !cambio.before && siguenAMuros(cambio) && !vuelve(cambio); };
    return std::ranges::any_of(paso, VaAparte) || std::ranges::any_of(paso, traida) ||
           (std::ranges::any_of(paso, siguenAMuros) && std::ranges::none_of(paso, hayMuros));
}

// The first step before that one since which the user has left alone what follows walls.
static std::size_t desdeQueSigue(std::span<const Cambios> pasos, std::size_t hace) {
    std::size_t antes = hace + 1;
    while (antes < pasos.size() && !separa(pasos[antes], pasos.subspan(antes + 1)))
        ++antes;
    return antes;
}

// Whether those steps have left something without its walls. Else they are done with, and what follows later ones does
// so from there.
static bool dejanEsperando(std::span<const Cambios> pasos) {
    std::set<Id> vistas;
    return std::ranges::any_of(pasos, [&](const Cambios &paso) {
        return std::ranges::any_of(paso, [&](const Cambio &cambio) {
            return siguenAMuros(cambio) && vistas.insert(idDe(cambio)).second && cambio.after && Espera(*cambio.after);
        });
    });
}

namespace {

// Which steps have drawn walls for those that others have taken away. Each new one stands for one only.
class Parejas {
public:
    // `traen`: steps that have put back walls which were torn down.
    Parejas(const Document &documento, const std::vector<Cambios> &todos, std::set<std::size_t> traen = {})
        : pasos(todos), devuelven(std::move(traen)) {
        std::vector<DeMuros> momentos;
        const auto deHueco = [](const Cambio &cambio) { // beyond a door, a wall goes on
            return EsMocheta(cambio.before ? *cambio.before : *cambio.after);
        };
        for (std::size_t hace = 0; hace < pasos.size(); ++hace) {
            if (!CambiaMuros(pasos[hace]) && !std::ranges::any_of(pasos[hace], deHueco)) continue;
            std::unique_ptr<const Document> tras(momentos.empty() ? new Document(documento)
                                                                  : new Document(momentos.back().antes()));
            momentos.push_back({hace, pasos[hace], std::move(tras)});
        }
        for (DeMuros &momento : momentos) {
            momento.quitados = MurosQuitados(*momento.tras, momento.cambios);
            momento.dibujados = MurosDibujados(*momento.tras, momento.cambios);
        }
        for (std::size_t i = momentos.size(); i-- > 0;) {
            llegan(momentos[i]);
            seVan(momentos[i]);
            for (const MuroIdo &ido : momentos[i].quitados)
                for (std::size_t antes = momentos[i].hace + 1; antes < pasos.size(); ++antes)
                    if (std::ranges::any_of(pasos[antes],
                                            [&](const Cambio &c) { return !c.before && idDe(c) == ido.cara; }))
                        son[{momentos[i].hace, antes}];
        }
    }
    // The newer step first, 0 is this one, and the walls that were replaced. None: what one has drawn, the other has
    // taken away.
    std::map<std::array<std::size_t, 2>, std::vector<MuroIdo>> son{};
    std::set<std::size_t> cambiadas{};    // steps whose walls stood for long gone ones until this one took others away
    std::vector<MuroIdo> faltan() const { // in whose place there is none yet
        std::vector<MuroIdo> muros;
        for (const Ido &ido : idos)
            muros.push_back(ido.muro);
        return muros;
    }

private:
    struct Ido {
        std::size_t hace;
        MuroIdo muro;
        bool devuelto = false; // so is the one that comes in its place, as on another layer
    };
    struct DeMuros { // a step
        std::size_t hace;
        const Cambios &cambios;
        std::unique_ptr<const Document> tras; // the drawing after it
        std::vector<MuroIdo> quitados{};
        Muros dibujados{};

        Document antes() const { return beforeStep(*tras, cambios); }
    };
    static bool esEl(const MuroIdo &ido, const Muro &muro) { // or a piece of it
        return std::ranges::count(muro.ids, ido.cara) ||
               std::ranges::all_of(std::array{ido.una, ido.otra}, [&](const Line &cara) {
                   return std::ranges::any_of(muro.caras, [&](const Cara &suya) {
                       return curves::nearest(FormaDe(suya), curves::middle(cara))->distance < cerca;
                   });
               });
    }
    void llegan(const DeMuros &paso) {
        const std::size_t hace = paso.hace;
        if (paso.dibujados.empty()) return;
        const std::vector<Ido> relevados = relevan(paso, desdeQueSigue(pasos, hace), true);
        if (relevados.empty())
            libres.push_back({hace, paso.dibujados, relevan(paso, pasos.size(), false)});
        else if (std::ranges::all_of(relevados, &Ido::devuelto))
            devuelven.insert(hace), libres.push_back({hace, paso.dibujados, {}});
    }
    // Those that went since then.
    std::vector<Ido> relevan(const DeMuros &paso, std::size_t desde, bool lejos) {
        std::vector<MuroIdo> suyos;
        for (const Ido &ido : idos)
            if (ido.hace < desde) suyos.push_back(ido.muro);
        std::vector<Muros> relevos = Relevos(*paso.tras, paso.dibujados, suyos, lejos);
        if (lejos) prefiereLasQueEsperan(paso, suyos, relevos);
        std::vector<Ido> relevados;
        for (std::size_t i = 0; i < suyos.size(); ++i) {
            if (relevos[i].empty()) continue;
            const auto ido = std::ranges::find(idos, suyos[i].cara, [](const Ido &uno) { return uno.muro.cara; });
            son[{paso.hace, ido->hace}].push_back(suyos[i]);
            relevados.push_back(*ido);
            idos.erase(ido);
        }
        return relevados;
    }
    // One that comes back once all that told about it has gone stands for the one in its room whose dimensions wait.
    void prefiereLasQueEsperan(const DeMuros &paso, std::vector<MuroIdo> &suyos, std::vector<Muros> &relevos) {
        std::vector<MuroIdo> esperados, vueltos;
        for (std::size_t i = 0; i < suyos.size(); ++i) {
            const bool esperan = esperanCotas(*paso.tras, suyos[i]);
            if (esperan && !relevos[i].empty()) return;
            if (esperan || !relevos[i].empty()) (esperan ? esperados : vueltos).push_back(suyos[i]);
        }
        if (esperados.empty() || vueltos.empty()) return;
        std::vector<Muros> otros = Relevos(*paso.tras, paso.dibujados, esperados);
        if (std::ranges::all_of(otros, &Muros::empty)) return;
        std::erase_if(idos, [&](const Ido &ido) { return std::ranges::count(vueltos, ido.muro.cara, &MuroIdo::cara); });
        suyos = std::move(esperados), relevos = std::move(otros);
    }
    static bool esperanCotas(const Document &documento, const MuroIdo &ido) {
        const Box caja = Box(ido.una.start, ido.una.end).grown(cerca);
        return std::ranges::any_of(documento.concerning(caja, QueEsperan({Kind::Dimension})), [&](Id id) {
            const Dimension &cota = *documento[id].as<Dimension>();
            return std::ranges::any_of(std::array{cota.first, cota.second},
                                       [&](Point fin) { return curves::nearest(ido.una, fin)->distance < cerca; });
        });
    }
    void seVan(const DeMuros &paso) {
        const std::size_t hace = paso.hace;
        std::vector<MuroIdo> quitados = paso.quitados;
        std::set<Id> devueltos;
        for (Libre &libre : libres)
            std::erase_if(libre.muros, [&](const Muro &muro) { // it goes itself, or a piece of it beyond a door
                bool seVa = paso.tras->at(curves::middle(FormaDe(muro.caras[0])), cerca, CarasTodas).empty();
                for (const MuroIdo &ido : quitados)
                    if (esEl(ido, muro)) {
                        seVa = true;
                        if (devuelven.contains(libre.hace)) devueltos.insert(ido.cara);
                    }
                return seVa; // also with a whole house
            });
        for (std::size_t i = libres.size(); i-- > 0 && !quitados.empty();) {
            const auto &[antes, nuevos, dudosos] = libres[i];
            const auto entre = std::span(pasos).subspan(hace + 1, antes - hace - 1);
            const bool recien = std::ranges::all_of(entre, poneHuecos); // only then anywhere in the room
            if (!dudosos.empty() && !recien) continue;
            const std::vector<Muros> relevos = Relevos(*paso.tras, nuevos, quitados, recien);
            std::vector<MuroIdo> suyos, otros;
            for (std::size_t k = 0; k < quitados.size(); ++k)
                (relevos[k].empty() ? otros : suyos).push_back(quitados[k]);
            if (suyos.empty()) continue;
            for (const Ido &ido : dudosos) {
                son.erase({antes, ido.hace});
                idos.push_back(ido);
                if (hace == 0) cambiadas.insert(antes);
            }
            son[{hace, antes}] = std::move(suyos);
            quitados = std::move(otros);
            libres.erase(libres.begin() + i);
        }
        for (const MuroIdo &ido : quitados)
            idos.push_back({hace, ido, devueltos.contains(ido.cara)});
    }
    static bool poneHuecos(const Cambios &paso) { // or only shows or locks layers
        return paso.empty() ||
               std::ranges::any_of(paso, [](const Cambio &cambio) { return hay(cambio, {Kind::Insert}); });
    }

    struct Libre {
        std::size_t hace;
        Muros muros;
        std::vector<Ido> dudosos; // in whose place they may be, though the user has long been at other things
    };
    const std::vector<Cambios> &pasos; // the last one first
    std::set<std::size_t> devuelven;
    std::vector<Ido> idos{};
    std::vector<Libre> libres{}; // that may have come for one that goes later
};

const QString faltaMuro = "MUROIDO";

void anotaFaltas(Document &documento, const std::vector<MuroIdo> &idos) {
    std::vector<ParIdo> muros;
    for (auto ido = idos.begin(); ido != idos.end(); ++ido)
        if (!std::ranges::count(idos.begin(), ido, ido->una, &MuroIdo::otra)) // its other face
            muros.push_back({{ido->una, ido->otra}, {ido->entera, ido->otra}});
    AnotaIdos(documento, faltaMuro, muros);
}

} // namespace

void AnotaIdos(Document &documento, const QString &etiqueta, const std::vector<ParIdo> &idos) {
    std::vector<std::pair<SpaceId, Transform>> vistas{{documento.model(), {}}}; // and through the windows of sheets
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model())
            for (const Id id : documento.all({.kinds = {Kind::Viewport}, .unseen = true}, hoja.space))
                vistas.emplace_back(hoja.space, viewportTransform(*documento[id].as<Viewport>()));
    const auto acotada = [&](const Line &linea) {
        const Box caja = Box(linea.start, linea.end).grown(cerca);
        const auto acaba = [&](Point p) { return curves::nearest(linea, p)->distance < cerca; };
        return std::ranges::any_of(vistas, [&](const auto &vista) {
            const auto &[espacio, alPapel] = vista;
            const Transform alModelo = alPapel.inverse();
            const Filter cotas{.kinds = {Kind::Dimension}, .unseen = true};
            return std::ranges::any_of(documento.concerning(alPapel(caja), cotas, espacio), [&](Id id) {
                const Dimension &cota = *documento[id].as<Dimension>();
                return acaba(alModelo(cota.first)) || acaba(alModelo(cota.second));
            });
        });
    };
    Properties notas = documento.properties();
    notas.removeAll(etiqueta);
    for (const ParIdo &ido : idos) {
        if (std::ranges::none_of(ido.estaban, acotada)) continue;
        QStringList numeros;
        for (const Line &linea : ido.lineas)
            for (const Point p : {linea.start, linea.end})
                for (const double cual : {p.x, p.y})
                    numeros.push_back(QString::number(cual * MetrosPorUnidad(), 'g', 12));
        notas.add(etiqueta, numeros.join(' '));
    }
    if (notas != documento.properties()) documento.setProperties(notas);
}

Cambios IdosAnotados(Document &documento, const QString &etiqueta, void (*enlaza)(Document &, Id, Id)) {
    Cambios faltan;
    const Properties notas = documento.properties();
    const WithoutUndo callado(documento);
    for (const Property &nota : notas.items) {
        const QStringList numeros = nota.tag == etiqueta ? nota.text().split(' ') : QStringList();
        if (numeros.size() != 8) continue;
        const auto punto = [&](int i) {
            return Point{numeros[2 * i].toDouble(), numeros[2 * i + 1].toDouble()} * (1 / MetrosPorUnidad());
        };
        const std::array lineas{documento.add(Line{punto(0), punto(1)}, documento.model()),
                                documento.add(Line{punto(2), punto(3)}, documento.model())};
        enlaza(documento, lineas[0], lineas[1]);
        for (const Id id : lineas)
            faltan.push_back({documento.find(id), nullptr, documento.model()});
        for (const Id id : lineas)
            documento.remove(id);
    }
    return faltan;
}

Cambios MurosQueFaltan(Document &documento) {
    return IdosAnotados(documento, faltaMuro, EnlazaCarasMuro);
}

// What a step that changes no walls has changed of the jambs in those.
static Cambios mochetasDe(const std::vector<MuroIdo> &idos, const Cambios &paso) {
    Cambios suyas;
    if (!CambiaMuros(paso))
        std::ranges::copy_if(paso, std::back_inserter(suyas), [&](const Cambio &cambio) {
            const Entity &una = cambio.before ? *cambio.before : *cambio.after;
            return EsMocheta(una) && std::ranges::any_of(idos, [&](const MuroIdo &ido) {
                       return std::ranges::any_of(ExtremosCara(una), [&](Point fin) {
                           return curves::nearest(ido.entera, fin)->distance < cerca;
                       });
                   });
        });
    return suyas;
}

static std::vector<Cambios> conTodosLosDeAntes(const Document &documento, const Cambios &cambios) {
    std::vector<Cambios> pasos{cambios};
    for (std::size_t deMuros = 0; deMuros < pasosDeMuros;) {
        auto paso = PasoAtras(documento, pasos.size() - 1);
        if (!paso) break;
        deMuros += CambiaMuros(*paso);
        pasos.push_back(std::move(*paso));
    }
    return pasos;
}

std::vector<Cambios> ConAnteriores(const Document &documento, const Cambios &cambios) {
    if (MurosQuitados(documento, cambios).empty() && MurosDibujados(documento, cambios).empty()) return {cambios};
    return conTodosLosDeAntes(documento, cambios);
}

// An earlier step without the walls in whose place later ones, but not this, have drawn others: what told about them
// has gone to those, and may end now where they had been.
static Cambios sinRelevados(Cambios paso, std::size_t hace, const Parejas &parejas) {
    for (const auto &[cuales, idos] : parejas.son)
        if (cuales[0] != 0 && cuales[1] == hace)
            std::erase_if(paso, [&](const Cambio &cambio) {
                return !cambio.after && std::ranges::count(idos, idDe(cambio), &MuroIdo::cara);
            });
    return paso;
}

Cambios ConSuOtraMitad(Document &documento, std::vector<Cambios> pasos, Cambios &cambios, const Cambios &faltaban) {
    if (MurosQuitados(documento, cambios).empty() == MurosDibujados(documento, cambios).empty())
        return cambios; // both are in one step already
    const bool deArchivo = !faltaban.empty() && !StepObserver::finished(documento, pasos.size() - 1);
    if (deArchivo) pasos.push_back(faltaban);
    // Of what went before the drawing was opened, nobody knows what areas and floors were like then.
    const std::size_t seguidos = std::min(desdeQueSigue(pasos, 0) - 1, pasos.size() - 1 - deArchivo);
    const Parejas todas(documento, pasos);
    const auto &parejas = todas.son;
    anotaFaltas(documento, todas.faltan());
    std::vector<Cambios> suyos;
    std::size_t juntas = 0, hasta = 0;
    for (const auto &[cuales, idos] : parejas)
        if (const auto [hace, antes] = cuales; hace == 0 && !idos.empty()) {
            for (; ++hasta < antes;) // its doors, if they went later
                suyos.push_back(mochetasDe(idos, pasos[hasta]));
            suyos.push_back(sinRelevados(pasos[antes], antes, todas));
            if (antes <= seguidos) juntas = antes;
        }
    if (suyos.empty()) return cambios;
    for (const auto &[cuales, idos] : parejas) { // in order: each may take in others before it
        const auto [hace, antes] = cuales;
        if (!juntas || hace > juntas || antes <= juntas || antes > seguidos) continue;
        const bool recien = antes <= juntas + 2; // the same wall once more
        if (recien || dejanEsperando(std::span(pasos).subspan(juntas + 1, antes - juntas))) juntas = antes;
    }
    const auto unidos = std::span<const Cambios>(pasos).subspan(1, juntas);
    Cambios todos = juntos(documento, unidos, cambios);
    devuelve(documento, unidos, cambios);
    for (const std::size_t antes : todas.cambiadas)
        devuelveCotas(documento, pasos[antes]);
    for (const auto &[cuales, idos] : parejas)
        if (const auto [hace, antes] = cuales; hace == 0 && antes <= juntas)
            devuelveIdas(documento, pasos[antes], idos);
    const Cambios conSuyos = juntos(documento, suyos, cambios, true);
    cambios = std::move(todos);
    return conSuyos;
}

std::vector<LayerId> CapasDeOtroPlano(const Document &documento) {
    std::vector<LayerId> capas;
    for (const Layout &hoja : documento.layouts())
        for (const Layer &capa : documento.layers())
            if (hoja.space != documento.model() && EstaOculta(capa) && OcultaEn(documento, hoja.id, capa.id))
                capas.push_back(capa.id);
    return capas;
}

bool EsSoloDeEstePlano(const Document &documento, LayerId capa, SpaceId espacio) {
    const std::vector<LayerId> ajenas = CapasDeOtroPlano(documento);
    const auto tieneMuros = [&](LayerId ajena) { // and not other floors or dimensions
        Filter suyos = CarasTodas;
        suyos.unseen = true;
        suyos.layers = {ajena};
        return !documento.all(suyos, documento.model()).empty();
    };
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model() && (espacio == documento.model() || espacio == hoja.space) &&
            !OcultaEn(documento, hoja.id, capa) && std::ranges::any_of(ajenas, [&](LayerId ajena) {
                return !OcultaEn(documento, hoja.id, ajena) && tieneMuros(ajena);
            }))
            return false;
    return true;
}

// To this plan the walls of others have gone, or never came. Gives those that were in it before.
static std::vector<Id> quitaMurosDe(const std::vector<LayerId> &capas, Cambios &paso) {
    std::vector<Id> idos;
    const auto ajena = [&](const EntityPtr &una) {
        return una && (EsCaraMuro(*una) || EsMocheta(*una)) && std::ranges::count(capas, una->layer);
    };
    for (auto &[antes, ahora, espacio] : paso) {
        if (ajena(antes)) antes = nullptr;
        if (!ajena(ahora)) continue;
        if (antes) idos.push_back(antes->id);
        ahora = nullptr;
    }
    std::erase_if(paso, [](const Cambio &cambio) { return !cambio.before && !cambio.after; });
    return idos;
}

Cambios EnLugarDeOcultos(const Document &documento, std::vector<Cambios> pasos) {
    const std::vector<LayerId> ajenas = CapasDeOtroPlano(documento);
    const Cambios &cambios = pasos.front();
    if (ajenas.empty() || MurosDibujados(documento, cambios).empty()) return {};
    std::vector<Id> ocultos;
    for (Cambios &paso : pasos | std::views::drop(1))
        std::ranges::copy(quitaMurosDe(ajenas, paso), std::back_inserter(ocultos));
    if (ocultos.empty()) return {};
    const Parejas todas(documento, pasos);
    const auto oculto = [&](const MuroIdo &ido) { return std::ranges::count(ocultos, ido.cara) > 0; };
    std::vector<Cambios> suyos;
    for (const auto &[cuales, idos] : todas.son)
        if (cuales[0] == 0 && std::ranges::any_of(idos, oculto)) suyos.push_back(pasos[cuales[1]]);
    return suyos.empty() ? Cambios{} : juntos(documento, suyos, cambios);
}

std::vector<EnOtraHoja> SeQuedanEnSuLugar(const Document &documento, const Cambios &cambios) {
    std::vector<EnOtraHoja> hojas;
    std::vector<Cambios> pasos;
    for (const Layout &hoja : documento.layouts()) {
        if (hoja.space == documento.model()) continue;
        const auto oculta = [&](const EntityPtr &una) { return OcultaEn(documento, hoja.id, una->layer); };
        const auto llega = [&](const Cambios &paso) {
            return std::ranges::any_of(paso, [&](const Cambio &cambio) {
                return cambio.before && EsCaraMuro(*cambio.before) && oculta(cambio.before) &&
                       (!cambio.after || !oculta(cambio.after));
            });
        };
        const auto seVa = [&](const Cambio &cambio) {
            return cambio.before && !cambio.after && EsCaraMuro(*cambio.before) && !oculta(cambio.before);
        };
        const bool ahora = llega(cambios);
        if (!ahora && std::ranges::none_of(cambios, seVa)) continue;
        if (pasos.empty()) pasos = conTodosLosDeAntes(documento, cambios);
        if (!ahora && std::ranges::none_of(pasos, llega)) continue;
        std::vector<LayerId> ajenas;
        for (const Layer &capa : documento.layers())
            if (OcultaEn(documento, hoja.id, capa.id)) ajenas.push_back(capa.id);
        std::vector<Cambios> suyos = pasos, pareja;
        std::set<std::size_t> traen;
        for (std::size_t hace = 0; hace < suyos.size(); ++hace) {
            if (llega(suyos[hace])) traen.insert(hace);
            quitaMurosDe(ajenas, suyos[hace]);
        }
        const Document plano = ComoEnHoja(documento, hoja);
        const Parejas todas(plano, suyos, std::move(traen));
        for (const auto &[cuales, idos] : todas.son)
            if (cuales[0] == 0 && !idos.empty()) pareja.push_back(suyos[cuales[1]]);
        if (!pareja.empty()) hojas.push_back({plano, juntos(plano, pareja, suyos.front())});
    }
    return hojas;
}
