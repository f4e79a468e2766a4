// What several hatches may fill goes to one of them.
#include "figuras.h"
#include "geometry/curves.h"
#include "tramas/plan_trama.h"
#include "tramas/recinto_seguido.h"

using namespace engine;

// Gives each plan the shared lists that later steps read. The delMismo pointer is also the mark of
// a kind: juntaIguales and QuitaSobrantes compare the pointers themselves, and Suelos reads
// through them, so this has to run before those.
void ReuneIguales(const std::vector<PlanTrama *> &planes) {
    std::vector<PlanTrama *> distintos;
    const auto esperan = std::make_shared<Piezas>();
    for (PlanTrama *plan : planes) {
        plan->esperan = esperan;
        // Each plan is compared with the first of each kind only, and joins the list of the one it
        // matches.
        const auto igual = std::ranges::find_if(
            distintos, [&](const PlanTrama *otro) { return SeVenIguales(*plan->trama, *otro->trama); });
        if (igual == distintos.end()) {
            plan->delMismo = std::make_shared<Piezas>();
            distintos.push_back(plan);
        } else {
            plan->delMismo = (*igual)->delMismo;
        }
        for (const Pieza &una : plan->eran) {
            plan->delMismo->pon(una);
            if (plan->esperaba) esperan->pon(una);
        }
    }
}

// Settles that loop `cual` of the plan goes on in the new room, with all the loops of that, holes
// too. Taking it out of perdidas and abiertas is what makes later steps see the floor as housed;
// `cual` must be a valid index of van.
static void toma(PlanTrama &plan, std::size_t cual, const Contorno &nueva) {
    plan.van[cual] = true;
    plan.perdidas.erase(cual);
    plan.abiertas.erase(cual);
    for (const Loop &lazo : nueva.lazos) {
        plan.toma(Pieza(lazo));
        plan.pon(Pieza(lazo));
    }
}

namespace {

struct Parte { // what a floor had of a new room
    // Indices: `sala` into the rooms that were passed in, `suelo` into Suelos::eran, not into the
    // loops of a plan.
    std::size_t sala, suelo;
    double area;
};

class Suelos { // that filled rooms, each by all its hatches
public:
    // A floor that several hatches fill is entered once, so that they compete for a room as one
    // and get it together.
    explicit Suelos(const std::vector<PlanTrama *> &p) : planes(p) {
        for (const PlanTrama *plan : planes)
            for (const std::size_t i : plan->salas)
                if (!eran.tiene(plan->eran[i])) eran.pon(plan->eran[i]);
    }
    const Piezas &todos() const { return eran; }
    std::vector<std::optional<std::size_t>> reparte(const std::vector<Contorno> &salas) const;

private:
    std::vector<Parte> en(const std::vector<Contorno> &salas) const; // the greatest first
    bool tieneSala(std::size_t suelo) const;
    bool deUnaTrama(std::size_t uno, std::size_t otro) const;

    // Refers to the caller's list, which has to outlive this object.
    const std::vector<PlanTrama *> &planes;
    Piezas eran{};
};

std::vector<Parte> Suelos::en(const std::vector<Contorno> &salas) const {
    std::vector<Parte> partes;
    for (std::size_t sala = 0; sala < salas.size(); ++sala)
        for (const std::size_t i : eran.en(Pieza(salas[sala].lazos.front()).caja))
            partes.push_back({sala, i, AreaComun(salas[sala], eran[i].lazo)});
    // Stable, so that equal areas stay in the order of the rooms and the outcome does not vary.
    // Parts were found by their boxes, so some may share no area at all.
    std::ranges::stable_sort(partes, std::greater(), &Parte::area);
    return partes;
}

// One hatch for which the floor is neither open nor lost is enough for it to count as housed.
bool Suelos::tieneSala(std::size_t suelo) const {
    return std::ranges::any_of(planes, [&](const PlanTrama *plan) {
        const auto cual = plan->eran.busca(eran[suelo]);
        return cual && plan->salas.contains(*cual) && !plan->abiertas.contains(*cual) &&
               !plan->perdidas.contains(*cual);
    });
}

// Also of several hatches, that look alike.
bool Suelos::deUnaTrama(std::size_t uno, std::size_t otro) const {
    // Two floors belong together when each kind of hatch filled both of them or neither.
    return std::ranges::all_of(planes, [&](const PlanTrama *plan) {
        const auto llenaba = [&](std::size_t cual) { return plan->delMismo->tiene(eran[cual]); };
        return llenaba(uno) == llenaba(otro);
    });
}

// Which has which room: each without one takes that with most of it, then what is left goes to the one that filled most
// of that. None: another floor without a room lies there, too, and it is for the user to say which one stays.
std::vector<std::optional<std::size_t>> Suelos::reparte(const std::vector<Contorno> &salas) const {
    const std::vector<Parte> partes = en(salas);
    std::vector<std::optional<std::size_t>> deQuien(salas.size());
    std::vector<bool> tiene, disputada(salas.size());
    for (std::size_t i = 0; i < eran.size(); ++i)
        tiene.push_back(tieneSala(i));
    // Greatest part first, one room for each floor. If A has 30 of room R and 10 of S, and B has
    // 20 of R and 5 of S, then R goes to A; A is housed by then, so S goes to B although A had
    // more of it.
    for (const Parte &parte : partes)
        if (!deQuien[parte.sala] && !tiene[parte.suelo]) {
            deQuien[parte.sala] = parte.suelo;
            tiene[parte.suelo] = true;
        }
    // A floor still without a room here met only rooms that were taken, so deQuien has a value for
    // each of its parts. It disputes a room only when more than half of the floor lies there.
    for (const Parte &parte : partes)
        if (!tiene[parte.suelo] && parte.area > 0.5 * curves::area(eran[parte.suelo].borde))
            disputada[parte.sala] = disputada[parte.sala] || !deUnaTrama(parte.suelo, *deQuien[parte.sala]);
    // Rooms left over touch only floors that are housed already, so one floor may get several of
    // them.
    for (const Parte &parte : partes)
        if (!deQuien[parte.sala]) deQuien[parte.sala] = parte.suelo;
    // Cleared last: done before the loop above, the disputed rooms would be handed out again
    // there.
    for (std::size_t i = 0; i < salas.size(); ++i)
        if (disputada[i]) deQuien[i].reset();
    return deQuien;
}

// Where floors wait that lie in as many rooms without one: each has one of them, so that most stays where it was.
class Repuestas {
public:
    explicit Repuestas(const std::vector<PlanTrama *> &p) : planes(p) {
        Piezas vistas;
        // What is already given to some plan is marked as seen first, so that it is not offered
        // again as a free room. The same marking keeps a room that several plans list from being
        // entered twice.
        for (const PlanTrama *plan : planes)
            for (const Pieza &nueva : plan->nuevas)
                vistas.pon(nueva);
        for (const PlanTrama *plan : planes) {
            for (const std::size_t i : plan->abiertas)
                if (!suelos.tiene(plan->eran[i])) suelos.pon(plan->eran[i]);
            for (const Contorno &sala : plan->libres)
                if (const Pieza pieza(sala.lazos.front()); !vistas.tiene(pieza))
                    vistas.pon(pieza), salas.push_back(sala);
        }
        // One row for each floor and one column for each room, in the order of `suelos` and
        // `salas`; comun() relies on that.
        for (const Pieza &suelo : suelos) {
            std::vector<double> &suyas = comunes.emplace_back();
            for (const Contorno &sala : salas)
                suyas.push_back(AreaComun(sala, suelo.lazo));
        }
    }
    void reparte() {
        std::vector<bool> vistos(suelos.size());
        for (std::size_t i = 0; i < suelos.size(); ++i)
            if (!vistos[i]) reparte(juntos(i, vistos));
    }

private:
    struct Grupo {
        std::vector<std::size_t> suelos, salas;
    };
    double comun(std::size_t suelo, std::size_t sala) const { return comunes[suelo][sala]; }
    // Gathers all that hangs together through shared area: from a floor to its rooms, from those
    // to the other floors in them, and so on. The list of floors grows while it is walked, hence
    // the index instead of an iterator. If F lies in rooms 1 and 2, and G in 2 only, both floors
    // and both rooms are one group.
    Grupo juntos(std::size_t primero, std::vector<bool> &vistos) const {
        Grupo grupo{{primero}, {}};
        vistos[primero] = true;
        for (std::size_t i = 0; i < grupo.suelos.size(); ++i)
            for (std::size_t sala = 0; sala < salas.size(); ++sala) {
                if (std::ranges::count(grupo.salas, sala) || comun(grupo.suelos[i], sala) < Roce()) continue;
                grupo.salas.push_back(sala);
                for (std::size_t otro = 0; otro < suelos.size(); ++otro)
                    if (!vistos[otro] && comun(otro, sala) > Roce()) grupo.suelos.push_back(otro), vistos[otro] = true;
            }
        return grupo;
    }
    void reparte(Grupo grupo) {
        constexpr std::size_t muchas = 6; // each way to do it is tried
        const std::size_t n = grupo.suelos.size();
        // Only as many rooms as floors can be dealt out one to one; other groups go on waiting.
        // The limit keeps the ways to try at 720 at most.
        if (n > muchas || grupo.salas.size() != n) return;
        std::vector<std::size_t> mejor;
        double mas = 0;
        // The permutations have to start from the sorted order, as the loop ends when they come
        // round to it again.
        std::ranges::sort(grupo.salas);
        do {
            double suma = 0;
            bool todos = true;
            for (std::size_t i = 0; i < n; ++i) {
                // The sum decides, not the best single fit. If A shares 8 and 6 with rooms 1 and
                // 2, and B shares 7 and 1, then A in 1 and B in 2 make 9, but A in 2 and B in 1
                // make 13, so the latter wins.
                const double suya = comun(grupo.suelos[i], grupo.salas[i]);
                todos &= suya > Roce();
                suma += suya;
            }
            if (todos && suma > mas) mas = suma, mejor = grupo.salas;
        } while (std::ranges::next_permutation(grupo.salas).found);
        // If no way gave each floor a part of its room, `mejor` is empty and nothing is given.
        for (std::size_t i = 0; i < mejor.size(); ++i)
            for (PlanTrama *plan : planes)
                if (const auto cual = plan->eran.busca(suelos[grupo.suelos[i]]); cual && plan->abiertas.contains(*cual))
                    toma(*plan, *cual, salas[mejor[i]]);
    }

    const std::vector<PlanTrama *> &planes;
    Piezas suelos{};
    std::vector<Contorno> salas{};
    std::vector<std::vector<double>> comunes{}; // how much of each room each floor covers
};

} // namespace

// One that waits does so until also the rest of its own room is closed.
void ReparteSalas(const std::vector<PlanTrama *> &planes) {
    // Collects what is filled, then the rooms that nobody fills, deals these out among the earlier
    // floors, and leaves the floors that still wait to Repuestas.
    const Suelos suelos(planes);
    Piezas llenas;
    std::vector<Contorno> sueltas;
    for (const PlanTrama *plan : planes) {
        for (const Pieza &nueva : plan->nuevas)
            llenas.pon(nueva);
        // Loops past the end of van count as not going with walls.
        for (std::size_t i = 0; i < plan->estan.size(); ++i) // as the user has laid it
            if (!plan->estan[i].cutOut && !plan->salas.contains(i) && (i >= plan->van.size() || !plan->van[i]))
                llenas.pon(Pieza(plan->estan[i]));
    }
    const auto enHueco = [&](const Contorno &vista) { // of the room around it
        return std::ranges::any_of(llenas, [&](const Pieza &una) {
            return una.lazo.cutOut && AreaComun(vista, una.lazo) > 0.9 * AreaDe(vista);
        });
    };
    const auto suelta = [&](const Contorno &sala, bool cerrada) {
        const Pieza pieza(sala.lazos.front());
        // A room that passes is added to `llenas` at once, so another plan that lists it too does
        // not make it loose a second time.
        if (llenas.tiene(pieza) || llenas.cubren(pieza, 0.5)) return;
        if (!cerrada && (!suelos.todos().cubren(pieza, 0.3) || enHueco(sala))) return;
        llenas.pon(pieza);
        sueltas.push_back(sala);
    };
    for (const PlanTrama *plan : planes) {
        for (const Contorno &sala : plan->cerradas)
            suelta(sala, true);
        for (const Contorno &sala : plan->vistas)
            suelta(sala, false);
    }
    const auto deQuien = suelos.reparte(sueltas);
    for (std::size_t i = 0; i < sueltas.size(); ++i) {
        // A disputed room is given to nobody here.
        if (!deQuien[i]) continue;
        const Pieza &era = suelos.todos()[*deQuien[i]];
        // A plan in which this floor is open takes the room only if what is filled covers the old
        // floor, or if more than half of that lies in the room: of a floor of 40, a room with 15
        // is not enough by itself.
        for (PlanTrama *plan : planes)
            if (const auto cual = plan->eran.busca(era);
                cual && (!plan->abiertas.contains(*cual) || llenas.cubren(era, 0.25) ||
                         AreaComun(sueltas[i], era.lazo) > 0.5 * curves::area(era.borde)))
                toma(*plan, *cual, sueltas[i]);
    }
    // Has to come last: floors housed above have left abiertas by now and so do not compete for
    // the free rooms.
    Repuestas(planes).reparte();
}

// Holes among the loops that stay do not count as having more. It can hold both ways round, when
// each has something that the other lacks.
static bool tieneMasQue(const PlanTrama &una, const PlanTrama &otra) {
    return std::ranges::count(una.quedan, false, &Loop::cutOut) ||
           std::ranges::any_of(una.nuevas, [&](const Pieza &pieza) { return !otra.nuevas.tiene(pieza); });
}

// `una` gives up each new piece that `otra` has too, which may leave it with none.
static void deja(PlanTrama &una, const PlanTrama &otra) {
    Piezas suyas;
    for (const Pieza &pieza : una.nuevas)
        if (!otra.nuevas.tiene(pieza)) suyas.pon(pieza);
    una.nuevas = std::move(suyas);
    una.tomaOtra = false;
}

// Its room was parted, and the new one has the other's whole room in it.
static bool seLaQuita(const PlanTrama &una, const PlanTrama &otra) {
    return una.tomaOtra && !otra.tomaOtra &&
           std::ranges::any_of(una.nuevas, [&](const Pieza &pieza) { return !otra.nuevas.tiene(pieza); });
}

// A wall has been moved across its room, and it goes on in what is left of that.
static bool tieneResto(const PlanTrama &una, const PlanTrama &otra) {
    const auto en = [&](const Pieza &era, bool comun) {
        return std::ranges::any_of(una.nuevas, [&](const Pieza &nueva) {
            return otra.nuevas.tiene(nueva) == comun && AreaComun({{nueva.lazo}}, era.lazo) > Roce();
        });
    };
    // An old piece passes if no shared new piece lies on it, or if one that is not shared does
    // too: an old room of 20 with 12 under the shared piece and 8 under its own has a rest.
    return std::ranges::all_of(una.dejadas(), [&](const Pieza &era) { return !en(era, true) || en(era, false); });
}

// The hatch that also fills others leaves it to the one that has only this.
static void reparte(PlanTrama &primera, PlanTrama &segunda) {
    PlanTrama *una = &primera, *otra = &segunda;
    const bool masQueOtra = tieneMasQue(*una, *otra), masQueUna = tieneMasQue(*otra, *una);
    const bool ambas = masQueOtra && masQueUna, quita = ambas && (seLaQuita(*una, *otra) || seLaQuita(*otra, *una));
    const bool encuentro = ambas && !una->deRecinto && !otra->deRecinto; // of walls of both
    const bool salas = una->deRecinto && otra->deRecinto &&              // which have become one
                       !(masQueOtra ? tieneResto(*una, *otra) : tieneResto(*otra, *una));
    // Neither can be preferred when both or none have more, or when two rooms have become one and
    // the one with more has no rest of its own; both are then left to the user. Walls that meet
    // and a parted room have rules of their own below.
    if ((masQueOtra == masQueUna || salas) && !encuentro && !quita) {
        una->dudosa = otra->dudosa = true;
        return;
    }
    // After this `una` is the one that gives way. Example: if the second also fills another room
    // and the first does not, masQueUna holds and they are swapped. Where walls meet, the one with
    // more pieces in dejadas keeps the place, and on a tie the first gives way.
    if (quita ? seLaQuita(*otra, *una) : encuentro ? una->dejadas().size() > otra->dejadas().size() : masQueUna)
        std::swap(una, otra);
    deja(*una, *otra);
    otra->tomaOtra = false;
}

// Hatches that lay on the same piece before may lie together again, so callers do not treat them
// as rivals.
static bool llenabanLoMismo(const PlanTrama &una, const PlanTrama &otra) {
    const Piezas suyas = una.dejadas(), otras = otra.dejadas();
    return std::ranges::any_of(suyas, [&](const Pieza &pieza) { return otras.tiene(pieza); });
}

// Rooms with floors that look alike have become one: one of them fills it all, of each kind when they had several.
static void juntaIguales(const std::vector<PlanTrama *> &planes) {
    const auto iguales = [](const PlanTrama *una, const PlanTrama *otra) { return una->delMismo == otra->delMismo; };
    const auto como = [&](const PlanTrama *una) {
        return std::ranges::count_if(planes, [&](const PlanTrama *otra) { return iguales(una, otra); });
    };
    // Each kind must come as often as that of the first plan: two rooms with two hatches each make
    // 2 and 2, but 2 and 1 leaves all as it is. Hatches of a kind that lay on each other rule it
    // out too.
    const auto vale = [&](const PlanTrama *una) {
        return una->deRecinto && !una->dudosa && como(una) == como(planes.front()) &&
               std::ranges::none_of(planes, [&](const PlanTrama *otra) {
                   return una != otra && iguales(una, otra) && llenabanLoMismo(*una, *otra);
               });
    };
    if (planes.size() < 2 || como(planes.front()) < 2 || !std::ranges::all_of(planes, vale)) return;
    std::vector<PlanTrama *> quedan;
    for (PlanTrama *una : planes) {
        const auto suya = std::ranges::find_if(quedan, [&](PlanTrama *otra) { return iguales(una, otra); });
        if (suya == quedan.end()) {
            quedan.push_back(una);
            continue;
        }
        // The swap puts the one that keeps the room into `quedan`, where the next of its kind is
        // compared with it; `una` is a copy of the pointer, so `planes` stays as it was.
        if (tieneMasQue(**suya, *una)) std::swap(una, *suya); // it leaves the room to the one that has only this
        deja(*una, **suya);
        (*suya)->tomaOtra = false;
    }
}

// First lets hatches that look alike settle a shared room among themselves, then sets the
// remaining rivals against each other in pairs.
void ReparteComunes(const std::vector<PlanTrama *> &planes) {
    PorSitio donde;
    std::vector<std::size_t> deQuien;
    for (std::size_t i = 0; i < planes.size(); ++i)
        for (const Pieza &nueva : planes[i]->nuevas) {
            // The two lists run in step: the number that `donde` gives for a box is the place in
            // deQuien of its plan. They are not updated when pieces are given up, so each hit is
            // checked against nuevas again.
            donde.pon(nueva.caja);
            deQuien.push_back(i);
        }
    for (const PlanTrama *plan : planes)
        for (const Pieza &nueva : Piezas(plan->nuevas)) {
            std::vector<PlanTrama *> suyos;
            std::set<std::size_t> vistos;
            for (const std::size_t i : donde.en(nueva.caja))
                if (vistos.insert(deQuien[i]).second && planes[deQuien[i]]->nuevas.tiene(nueva))
                    suyos.push_back(planes[deQuien[i]]);
            juntaIguales(suyos);
        }
    // The pairs are collected before any is dealt with, since reparte changes the lists walked
    // here. As a set with the smaller index first, it holds two plans once, however many pieces
    // they share.
    std::set<std::pair<std::size_t, std::size_t>> juntas;
    for (std::size_t una = 0; una < planes.size(); ++una)
        for (const Pieza &nueva : planes[una]->nuevas)
            for (const std::size_t i : donde.en(nueva.caja))
                if (const std::size_t otra = deQuien[i]; una < otra && !juntas.contains({una, otra}) &&
                                                         planes[otra]->nuevas.tiene(nueva) &&
                                                         !llenabanLoMismo(*planes[una], *planes[otra]))
                    juntas.emplace(una, otra);
    for (const auto &[una, otra] : juntas)
        reparte(*planes[una], *planes[otra]);
}

void QuitaSobrantes(const std::vector<PlanTrama *> &planes) {
    for (PlanTrama *plan : planes) {
        // Only for a plan that filled rooms and has got no new piece.
        if (plan->salas.empty() || !plan->nuevas.empty()) continue;
        Piezas llenas;
        for (const PlanTrama *otro : planes)
            if (otro != plan && !otro->dudosa && !otro->tomaOtra && plan->delMismo == otro->delMismo)
                for (const Pieza &nueva : otro->nuevas)
                    llenas.pon(nueva);
        plan->sobra = true;
        // One loop is enough to keep the hatch: a filled one that was no room, or a room that the
        // others do not cover. Holes are passed over.
        for (std::size_t i = 0; i < plan->eran.size(); ++i)
            plan->sobra &= plan->eran[i].lazo.cutOut || (plan->salas.contains(i) && llenas.cubren(plan->eran[i], 0.2));
    }
}

// Gathers the holes that lay in earlier floors, of hatches that are there and of those that are
// gone, and adds them to the plans whose new rooms contain them.
void LlevaHuecos(const std::vector<PlanTrama *> &planes, const std::vector<Loop> &idas) {
    const auto tiene = [](const Pieza &sala, const Pieza &hueco) {
        return !sala.lazo.cutOut &&
               std::ranges::all_of(hueco.lazo.vertices, [&](const Vertex &v) { return sala.tiene(v.at); });
    };
    Piezas eran, huecos; // only those in floors: one in a wall goes with that
    for (const PlanTrama *plan : planes)
        for (const std::size_t i : plan->salas)
            eran.pon(plan->eran[i]);
    for (const Loop &ida : idas)
        eran.pon(Pieza(ida));
    const auto pon = [&](const Pieza &pieza) {
        const auto enSuelo = [&](std::size_t i) { return tiene(eran[i], pieza); };
        // The box only narrows the search; the hole must have all its corners within one earlier
        // floor.
        if (pieza.lazo.cutOut && !huecos.tiene(pieza) && std::ranges::any_of(eran.en(pieza.caja), enSuelo))
            huecos.pon(pieza);
    };
    for (const PlanTrama *plan : planes)
        for (std::size_t i = 0; i < plan->eran.size(); ++i)
            if (!plan->van[i]) pon(plan->eran[i]);
    for (const Loop &ida : idas)
        pon(Pieza(ida));
    // The hole comes by value, so that it can be compared as a filled piece while the one in
    // `huecos` stays a hole.
    const auto loLlenaba = [](const PlanTrama &plan, Pieza hueco) { // a room that another floor has left to this one
        hueco.lazo.cutOut = false;
        return plan.eran.cubren(hueco);
    };
    for (PlanTrama *plan : planes) {
        if (!plan->deRecinto || plan->igual) continue;
        const Piezas suyos(plan->quedan);
        for (const Pieza &sala : plan->nuevas)
            for (const std::size_t i : huecos.en(sala.caja))
                if (tiene(sala, huecos[i]) && !suyos.tiene(huecos[i]) && !plan->nuevas.tiene(huecos[i]) &&
                    !loLlenaba(*plan, huecos[i]))
                    plan->quedan.push_back(huecos[i].lazo);
    }
}
