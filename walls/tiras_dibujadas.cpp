/*
 * Turns strips, as they were and as they are after a move, back into walls. For both states it
 * works out which stretches of a strip's faces and ends no other strip hides. Strips that were
 * moved or show otherwise have their visible stretches paired into pieces; their old walls take
 * the pieces that lie where they stood, and pieces left over become new walls. Steps at the ends
 * are settled last. All of it goes into a copy of the walls in which old ones keep their index:
 * they are altered or marked as gone, and new ones are appended.
 */
#include "tiras.h"

using namespace engine;

namespace {

struct Dibujo { // of one strip: what shows of both its faces, and of its ends
    std::array<Alcances, 2> caras{};
    // Stretches of the end lines that need a step wall. Empty for a closed end, and for one that
    // shows over its whole width and stands free.
    std::array<Alcances, 2> finales{};
};

class Trazado {
public:
    explicit Trazado(const PlanoRecto &r) : plano(r) {}

    // All reasons to give up are checked before the first wall is altered by `reparte`.
    std::optional<Muros> escribe(const Tiras &habia, const Tiras &ahora) const {
        Muros despues = plano.muros;
        std::vector<Dibujo> eran, son;
        for (std::size_t i = 0; i < habia.size(); ++i)
            eran.push_back(dibujo(habia, i)), son.push_back(dibujo(ahora, i));
        std::vector<bool> cambian(habia.size());
        std::vector<Alcances> distintas(habia.size()); // where it is drawn otherwise
        for (std::size_t i = 0; i < habia.size(); ++i) {
            cambian[i] = habia[i].va || !mismo(eran[i], son[i]);
            // Compared both ways: what the strip's own walls draw but it should not show, and what
            // it should show but they do not draw. If a face shows from 0 to 10 and they draw 0 to
            // 6, then 6 to 10 is noted here, though a neighbour's wall may well draw it.
            const auto dibujadas = carasDibujadas(habia[i]);
            for (const std::size_t lado : {0, 1})
                for (const auto &[unas, otras] : {std::pair(dibujadas[lado], eran[i].caras[lado]),
                                                  std::pair(eran[i].caras[lado], dibujadas[lado])}) {
                    Alcances solas = unas;
                    for (const Alcance &otra : otras)
                        QuitaDe(solas, otra);
                    distintas[i].insert(distintas[i].end(), solas.begin(), solas.end());
                }
        }
        const auto difiere = [&](std::size_t cual, std::size_t junto) { // farther off others meet it that are not here
            return std::ranges::any_of(distintas[cual], [&](const Alcance &alli) {
                return cual == junto || alli.toca(habia[junto].caja[std::size_t(habia[cual].eje)]);
            });
        };
        // A changing strip pulls in each one it touches whose own walls deviate beside it.
        // Rewriting only one of the two could leave the shared face drawn twice or not at all.
        for (std::size_t i = 0; i < habia.size(); ++i) // a face that two share may be the other one's
            for (std::size_t j = 0; j < habia.size(); ++j)
                if (cambian[i] && difiere(j, i) && (i == j || habia[i].toca(habia[j]))) {
                    if (!dibujadaEntera(habia, eran, j)) return {};
                    cambian[j] = true;
                }
        // With one face wholly hidden, a closed strip would have only pieces that are mere lines
        // beside its opening.
        const auto desaparece = [&](std::size_t i) { // what is left of it before an opening
            return (habia[i].cerrado[0] || habia[i].cerrado[1]) && (son[i].caras[0].empty() || son[i].caras[1].empty());
        };
        // Tested at the old and at the new place, since walls are rewritten at both.
        for (std::size_t i = 0; i < habia.size(); ++i)
            if (cambian[i] && (desaparece(i) || tocaAjeno(habia[i]) || tocaAjeno(ahora[i]))) return {};
        for (std::size_t i = 0; i < habia.size(); ++i)
            if (cambian[i]) reparte(ahora[i], son[i], despues);
        ponEscalones(habia, ahora, eran, son, despues);
        return despues;
    }

private:
    Dibujo dibujo(const Tiras &todas, std::size_t cual) const {
        const Tira &tira = todas[cual];
        Dibujo suyo;
        for (const int lado : {0, 1}) {
            suyo.caras[std::size_t(lado)] =
                visible(todas, cual, {tira.eje, tira.ancho().fin(lado), tira.largo()}, lado, true);
            // A closed end gets no step, so its list stays empty.
            if (tira.cerrado[std::size_t(lado)]) continue;
            Alcances &fin = suyo.finales[std::size_t(lado)];
            fin = visible(todas, cual, {1 - tira.eje, tira.largo().fin(lado), tira.ancho()}, lado, false);
            // An end that shows over all of its width, with nothing at its corners, is no step:
            // 0.3 out of 0.3 is left open, while 0.1 that shows beside a thinner wall stays in the
            // list.
            if (fin.size() == 1 && Igual(fin[0].largo(), tira.ancho().largo()) && esLibre(todas, cual, lado))
                fin.clear();
        }
        return suyo;
    }
    static bool esLibre(const Tiras &todas, std::size_t cual, int fin) { // beside no other one's corner
        Tira punta = todas[cual];
        // Shrunk to the line at its end, the strip meets just what reaches that line, be it at a
        // corner.
        punta.largo() = {punta.largo().fin(fin), punta.largo().fin(fin)};
        for (std::size_t i = 0; i < todas.size(); ++i)
            if (i != cual && todas[i].caja[0].toca(punta.caja[0]) && todas[i].caja[1].toca(punta.caja[1])) return false;
        return true;
    }
    // The one that is thicker, or was drawn first, has the face that two share; ends come last.
    Alcances visible(const Tiras &todas, std::size_t cual, const Raya &raya, int lado, bool cara) const {
        // Starts as the whole line and loses the range of each strip that hides it or has the
        // better claim to it.
        Alcances queda{raya.alcance};
        const auto antesQue = [&](std::size_t otra) {
            const double suyo = todas[otra].ancho().largo(), mio = todas[cual].ancho().largo();
            return Igual(suyo, mio) ? otra < cual : suyo > mio;
        };
        for (std::size_t i = 0; i < todas.size(); ++i) {
            const Alcance &alLado = todas[i].caja[std::size_t(1 - raya.eje)],
                          &suyo = todas[i].caja[std::size_t(raya.eje)];
            if (i == cual) continue;
            // Looks just past the line on its outer side: above it for side 1, below it for side
            // 0. With a face at 0.2 on side 1, a strip from 0.2 to 3 hides it, one from 0 to 0.2
            // does not.
            const bool detras = lado ? alLado.desde < raya.lugar + cerca && alLado.hasta > raya.lugar + cerca
                                     : alLado.hasta > raya.lugar - cerca && alLado.desde < raya.lugar - cerca;
            const bool esCara = todas[i].eje == raya.eje;
            // A crossing strip whose closed end is flush with the line takes its stretch whatever
            // the thickness of either.
            const bool enMocheta =
                !esCara && todas[i].cerrado[std::size_t(lado)] && Igual(alLado.fin(lado), raya.lugar);
            // Between two faces, or two ends, `antesQue` decides. Between a face and an end the
            // face wins, so a face does not yield to an open end that is flush with it.
            if (detras || enMocheta || (Igual(alLado.fin(lado), raya.lugar) && (esCara == cara ? antesQue(i) : esCara)))
                QuitaDe(queda, suyo);
        }
        return queda;
    }
    // Pieces of both faces. Where another wall ends at one of them the other one is cut opposite.
    static std::vector<std::array<Alcance, 2>> piezas(const Dibujo &suyo) {
        // Both faces are walked together from the low end. Each round uses up at least one
        // stretch, so the loop ends. With 0 to 10 on one face and 0 to 4 and 4.2 to 10 on the
        // other, the first piece is 0 to 4 on both, the second 4 to 10 opposite 4.2 to 10.
        std::vector<std::array<Alcance, 2>> todas;
        if (suyo.caras[0].empty() && suyo.caras[1].empty()) return todas;
        std::array<std::size_t, 2> van{};
        const auto hay = [&](std::size_t lado) { return van[lado] < suyo.caras[lado].size(); };
        std::array<std::optional<double>, 2> desde; // where the rest of a face begins that was cut opposite a mouth
        const auto principio = [&](std::size_t lado) {
            return desde[lado] ? *desde[lado] : suyo.caras[lado][van[lado]].desde;
        };
        while (hay(0) || hay(1)) {
            std::array<Alcance, 2> pieza;
            const auto sola = [&](std::size_t lado) { // opposite lies nothing
                // The opposite side shrinks to a point: where that face goes on next, else where
                // it last ended, else, if it shows nothing at all, at the end of this stretch.
                const double p = hay(1 - lado)                  ? principio(1 - lado)
                                 : suyo.caras[1 - lado].empty() ? suyo.caras[lado][van[lado]].hasta
                                                                : suyo.caras[1 - lado].back().hasta;
                // Has to come before the next line, since `principio` reads both the counter and
                // the cut that are changed there.
                pieza[lado] = {principio(lado), suyo.caras[lado][van[lado]].hasta}, pieza[1 - lado] = {p, p};
                ++van[lado], desde[lado].reset();
            };
            if (!hay(0) || !hay(1)) {
                sola(hay(0) ? 0 : 1);
            } else {
                const std::array fines{suyo.caras[0][van[0]].hasta, suyo.caras[1][van[1]].hasta};
                // Stretches that overlap by no more than the tolerance are not paired; the one
                // that ends first goes alone.
                if (fines[0] < principio(1) + cerca || fines[1] < principio(0) + cerca) {
                    sola(fines[0] < principio(1) + cerca ? 0 : 1);
                } else {
                    const std::size_t corta = fines[0] <= fines[1] ? 0 : 1, larga = 1 - corta;
                    pieza[corta] = {principio(corta), fines[corta]};
                    const bool sigue = van[corta] + 1 < suyo.caras[corta].size();
                    const double otra = sigue ? suyo.caras[corta][van[corta] + 1].desde : 0;
                    ++van[corta], desde[corta].reset();
                    // A gap counts as a mouth only when the longer stretch reaches past it.
                    // Otherwise that one keeps its own end: 0 to 10 opposite a last stretch of 0
                    // to 8 gives one piece, with ends at 10 and 8.
                    if (sigue && fines[larga] > otra + cerca) { // a mouth, and the other face runs on beside it
                        pieza[larga] = {principio(larga), fines[corta]};
                        desde[larga] = fines[corta];
                    } else {
                        pieza[larga] = {principio(larga), fines[larga]};
                        ++van[larga], desde[larga].reset();
                    }
                }
            }
            todas.push_back(pieza);
        }
        return todas;
    }
    // Ends are not compared: a strip where only they differ does not count as changed for that,
    // and `ponEscalones` deals with them.
    static bool mismo(const Dibujo &a, const Dibujo &b) {
        return Iguales(a.caras[0], b.caras[0]) && Iguales(a.caras[1], b.caras[1]);
    }
    // What the strip's own walls draw, joined: index 0 is its low face, 1 the other. Faces that
    // are mere points are skipped.
    std::array<Alcances, 2> carasDibujadas(const Tira &tira) const {
        std::array<Alcances, 2> suyas;
        for (const std::size_t i : tira.muros)
            for (const Cara &cara : plano.muros[i].caras)
                if (Largo(cara) > cerca) {
                    const Raya raya = plano.rayaDe(tira.eje, cara);
                    suyas[!Igual(raya.lugar, tira.ancho().desde)].push_back(raya.alcance);
                }
        return {Juntos(suyas[0]), Juntos(suyas[1])};
    }

    bool tocaAjeno(const Tira &tira) const { // a slanted or a curved wall, or what is left of one beside an opening
        return std::ranges::any_of(plano.ajenos, [&](std::size_t i) {
            const Box caja = CajaDe(plano.muros[i]).grown(cerca);
            // Starts inside out, so that the first corner sets both bounds. All four corners are
            // needed because the axes of the plan may be turned against those of the box.
            std::array<Alcance, 2> suya{Alcance{1e99, -1e99}, Alcance{1e99, -1e99}};
            for (const Point p : {caja.min, caja.max, Point{caja.min.x, caja.max.y}, Point{caja.max.x, caja.min.y}})
                for (const int k : {0, 1})
                    suya[std::size_t(k)] = Con(suya[std::size_t(k)], {plano.en(k, p), plano.en(k, p)});
            return tira.caja[0].toca(suya[0]) && tira.caja[1].toca(suya[1]);
        });
    }
    // What should be drawn is there, whosever it is.
    bool dibujadaEntera(const Tiras &habia, const std::vector<Dibujo> &eran, std::size_t cual) const {
        // Two tests for each side: all that should show is drawn by some face at that place, and
        // the strip's own walls draw nothing there that no strip shows.
        const Tira &tira = habia[cual];
        for (const int lado : {0, 1}) {
            Alcances faltan = eran[cual].caras[std::size_t(lado)];
            for (const Raya &raya : plano.rayas)
                if (raya.eje == tira.eje && Igual(raya.lugar, tira.ancho().fin(lado))) QuitaDe(faltan, raya.alcance);
            Alcances sobran = carasDibujadas(tira)[std::size_t(lado)];
            for (std::size_t i = 0; i < habia.size(); ++i)
                for (const int suyo : {0, 1})
                    if (habia[i].eje == tira.eje && Igual(habia[i].ancho().fin(suyo), tira.ancho().fin(lado)))
                        for (const Alcance &alcance : eran[i].caras[std::size_t(suyo)])
                            QuitaDe(sobran, alcance);
            if (!faltan.empty() || !sobran.empty()) return false;
        }
        return true;
    }
    bool vaAlReves(const Tira &tira, const Muro &muro) const {
        return dot(Direccion(muro), plano.eje[std::size_t(tira.eje)]) < 0;
    }
    // Reversed and negated, the ranges are in rising order again, as `piezas` needs them: 0 to 4
    // and 4.2 to 10 become -10 to -4.2 and -4 to 0.
    static void espeja(Dibujo &suyo) {
        for (Alcances &cara : suyo.caras) {
            std::ranges::reverse(cara);
            for (Alcance &alcance : cara)
                alcance = {-alcance.hasta, -alcance.desde};
        }
    }
    // The walls that it had keep the pieces that stand where they stood.
    void reparte(const Tira &tira, Dibujo suyo, Muros &despues) const {
        // The strip must have at least one wall. After sorting, the first is the model for
        // direction, sides and layer: one that is `Entero` if there is any, and of those the one
        // with the lowest first id.
        std::vector<std::size_t> suyos = tira.muros;
        std::ranges::sort(suyos, {},
                          [&](std::size_t i) { return std::pair(!Entero(plano.muros[i]), plano.muros[i].ids[0]); });
        const Muro modelo = plano.muros[suyos[0]];
        const bool alReves = vaAlReves(tira, modelo);
        // Mirrored, so that `piezas` walks the way the model runs and cuts at the edge of a mouth
        // that it comes to first: for a mouth from 4 to 4.2 that is 4 going up and 4.2 going down.
        if (alReves) espeja(suyo);
        std::vector<std::array<Alcance, 2>> nuevas = piezas(suyo);
        for (auto &pieza : nuevas)
            for (Alcance &alcance : pieza)
                if (alReves) alcance = {-alcance.hasta, -alcance.desde};
        for (const std::size_t i : suyos) {
            // Where the wall stood, read from its second face when the first is a mere point.
            const Alcance sitio =
                plano.rayaDe(tira.eje, plano.muros[i].caras[Largo(plano.muros[i].caras[0]) < cerca]).alcance;
            const auto comun = [&](const std::array<Alcance, 2> &pieza) { // a mere line never becomes a wall
                if (!Entero(plano.muros[i]) && std::min(pieza[0].largo(), pieza[1].largo()) > cerca) return -1.0;
                // The longer face of the piece is measured, as the other may be a point. A
                // negative result is the distance between piece and wall.
                const Alcance &larga = pieza[pieza[0].largo() < pieza[1].largo()];
                return std::min(larga.hasta, sitio.hasta) - std::max(larga.desde, sitio.desde);
            };
            // A wall that stood at 0 to 10 shares 4 with a piece at 0 to 4 and 6 with one at 4 to
            // 10, so it takes the second. The first is left for the strip's next wall or becomes a
            // new one. A wall that no piece even touches is marked as gone.
            const auto mejor = std::ranges::max_element(nuevas, {}, comun);
            if (mejor == nuevas.end() || comun(*mejor) < -cerca) {
                despues[i].borrado = true;
                continue;
            }
            despues[i].caras = carasDe(tira, *mejor, Entero(plano.muros[i]) ? plano.muros[i] : modelo);
            // Taken out, so that no second wall gets the same piece.
            nuevas.erase(mejor);
        }
        for (const auto &pieza : nuevas)
            despues.push_back({.caras = carasDe(tira, pieza, modelo), .modelo = modelo.ids[0], .capa = modelo.capa});
    }
    // Keeps the order of the faces and the direction of `como`. If its first face is the high one
    // and it runs against the axis, the new first face is the high one too and goes from `hasta`
    // to `desde`.
    std::array<Cara, 2> carasDe(const Tira &tira, const std::array<Alcance, 2> &pieza, const Muro &como) const {
        const Cara &primera = como.caras[0], &segunda = como.caras[1];
        const int lado = plano.en(1 - tira.eje, primera.start) > plano.en(1 - tira.eje, segunda.start);
        const bool alReves = vaAlReves(tira, como);
        std::array<Cara, 2> caras;
        for (const int k : {0, 1}) {
            const int suyo = k ? 1 - lado : lado;
            const Alcance &alcance = pieza[std::size_t(suyo)];
            caras[std::size_t(k)] = Line{plano.punto(tira.eje, alcance.fin(alReves), tira.ancho().fin(suyo)),
                                         plano.punto(tira.eje, alcance.fin(!alReves), tira.ancho().fin(suyo))};
        }
        return caras;
    }
    // A step as it should be drawn: a line across the end of a strip, with a single point as its
    // other face.
    struct Paso {
        Raya raya;
        Point enfrente;
        Id modelo;
    };
    std::vector<Paso> pasosDe(const Tiras &todas, const std::vector<Dibujo> &suyos) const {
        std::vector<Paso> pasos;
        for (std::size_t i = 0; i < todas.size(); ++i)
            for (const int fin : {0, 1})
                for (const Alcance &alcance : suyos[i].finales[std::size_t(fin)]) {
                    const Tira &tira = todas[i];
                    const double lugar = tira.largo().fin(fin);
                    // The point goes to the corner away from the step: if the width is 0 to 0.3
                    // and 0.2 to 0.3 shows, it lies at 0.
                    const bool alta = Igual(alcance.hasta, tira.ancho().hasta);
                    pasos.push_back({{1 - tira.eje, lugar, alcance},
                                     plano.punto(tira.eje, lugar, tira.ancho().fin(!alta)),
                                     plano.muros[tira.muros[0]].ids[0]});
                }
        return pasos;
    }
    void ponEscalones(const Tiras &habia, const Tiras &ahora, const std::vector<Dibujo> &eran,
                      const std::vector<Dibujo> &son, Muros &despues) const {
        std::vector<Paso> viejos = pasosDe(habia, eran), nuevos = pasosDe(ahora, son);
        const auto saca = [](std::vector<Paso> &pasos, const Raya &raya) {
            return std::erase_if(pasos, [&](const Paso &uno) {
                       return uno.raya.eje == raya.eje && Igual(uno.raya.lugar, raya.lugar) &&
                              uno.raya.alcance.es(raya.alcance);
                   }) > 0;
        };
        // A step wall stays if its line is still needed, goes if it was needed only before, and is
        // left alone if it matched no end before.
        for (const std::size_t i : plano.escalones) {
            const Cara &cara = plano.muros[i].caras[Largo(plano.muros[i].caras[0]) < cerca];
            const Raya raya = plano.rayaDe(*plano.ejeDe(plano.muros[i]), cara);
            const bool era = saca(viejos, raya);
            // The new list is searched even when `era` is false, because the call also takes the
            // step out of it; else it would be drawn a second time.
            if (!saca(nuevos, raya) && era) despues[i].borrado = true;
        }
        // Old steps still listed here had no step wall, so none is added for them now.
        for (const Paso &uno : viejos) // drawn otherwise, or with a face
            saca(nuevos, uno.raya);
        for (const auto &[raya, enfrente, modelo] : nuevos)
            despues.push_back({.caras = {Line{plano.punto(raya.eje, raya.alcance.desde, raya.lugar),
                                              plano.punto(raya.eje, raya.alcance.hasta, raya.lugar)},
                                         Line{enfrente, enfrente}},
                               .modelo = modelo});
    }

    // Only a reference: the plan has to outlive this object.
    const PlanoRecto &plano;
};

} // namespace

// `ahora` must hold the same strips as the plan, in the same order, since old and new are paired
// by index.
std::optional<Muros> DibujaTiras(const PlanoRecto &plano, const Tiras &ahora) {
    return Trazado(plano).escribe(plano.tiras, ahora);
}
