/*
 * Turns walls into straight bands along two perpendicular axes, the first taken from the first
 * wall marked in `van`. LeeTiras sets the axes, Lectura builds the bands, and Alarga then
 * lengthens their open ends across the walls they meet. The order inside `lee` counts: bands run
 * on behind their ends, are joined, take in short leftovers and have their joints checked, and
 * only then are single faces handed out. There is no result when a marked wall is off both axes or
 * not whole.
 */
#include "tiras.h"

#include "geometria_plana.h"

using namespace engine;

// A wall lies along an axis when it has almost no component on the other one, whichever way it
// runs. With axes (1,0) and (0,1), a wall towards (0,-1) gives 1 and a slanting one gives nothing.
std::optional<int> PlanoRecto::ejeDe(const Muro &muro) const {
    const Point rumbo = Direccion(muro);
    for (const int suyo : {0, 1})
        if (!muro.caras[0].radio && std::abs(dot(rumbo, eje[std::size_t(1 - suyo)])) < 1e-5) return suyo;
    return {};
}

// The place across is the mean of both ends, which evens out the slight tilt that `ejeDe` lets
// through. The span is sorted: a face from 80 to 20 reads 20 to 80.
Raya PlanoRecto::rayaDe(int suyo, const Cara &cara) const {
    const auto [a, b] = std::minmax({en(suyo, cara.start), en(suyo, cara.end)});
    return {suyo, (en(1 - suyo, cara.start) + en(1 - suyo, cara.end)) / 2, {a, b}};
}

namespace {

struct Lectura : PlanoRecto {
    bool lee(const std::vector<bool> &van) {
        for (std::size_t i = 0; i < muros.size(); ++i) {
            const Muro &muro = muros[i];
            const auto suyo = ejeDe(muro);
            if (!suyo || (!Entero(muro) && (muro.cerrado[0] || muro.cerrado[1]))) {
                if (van[i]) return false;
                ajenos.push_back(i);
                continue;
            }
            // Walls that are not whole leave their lines too, since `entra` must see everything
            // drawn. Those set aside above leave none.
            for (const Cara &cara : muro.caras)
                if (Largo(cara) > cerca) rayas.push_back(rayaDe(*suyo, cara));
            if (!Entero(muro)) {
                if (van[i]) return false;
                continue;
            }
            const std::array suyas{rayaDe(*suyo, muro.caras[0]), rayaDe(*suyo, muro.caras[1])};
            const auto [a, b] = std::minmax({suyas[0].lugar, suyas[1].lugar});
            Tira tira{.eje = *suyo, .muros = {i}, .capa = muro.capa, .va = van[i]};
            tira.largo() = Con(suyas[0].alcance, suyas[1].alcance);
            tira.caja[std::size_t(1 - *suyo)] = {a, b};
            // Keeps the drawn extent. `largo` may grow past it later, while joints and leftovers
            // are still measured by this one.
            tira.propio = tira.largo();
            // The closed flags follow the first face, the band follows the axis. Where the two run
            // opposite ways the flags swap, so that index 0 is the lower end.
            const bool alReves = en(*suyo, muro.caras[0].end) < en(*suyo, muro.caras[0].start);
            tira.cerrado = {muro.cerrado[alReves], muro.cerrado[!alReves]};
            tiras.push_back(tira);
        }
        // Each band is extended against this copy, so the outcome does not depend on their order.
        const Tiras sueltas = tiras;
        for (Tira &tira : tiras)
            for (const int fin : {0, 1})
                entra(tira, fin, sueltas);
        junta();
        llevaRestos();
        miraJuntas();
        for (std::size_t i = 0; i < muros.size(); ++i) // what is left beside others of a face of theirs
            if (!Entero(muros[i]) && !std::ranges::count(ajenos, i)) {
                const Cara &cara = muros[i].caras[Largo(muros[i].caras[0]) < cerca];
                const Raya suya = rayaDe(*ejeDe(muros[i]), cara);
                const auto tira = std::ranges::find_if(tiras, [&](const Tira &una) {
                    return una.eje == suya.eje && una.largo().cubre(suya.alcance) &&
                           (Igual(suya.lugar, una.ancho().desde) || Igual(suya.lugar, una.ancho().hasta));
                });
                if (tira != tiras.end())
                    tira->muros.push_back(i);
                else
                    escalones.push_back(i);
            }
        return true;
    }
    // Behind its end the wall goes on in the one that it meets, as far as nothing is drawn there.
    void entra(Tira &tira, int fin, const Tiras &todas) const {
        // For an end at 100 and a crossing band from 100 to 130, the stretch looked at is 100 to
        // 130, and the end moves to 130 if no line lies in it across the band's width. With
        // several crossing bands the farthest free one wins.
        const double aqui = tira.propio.fin(fin), fuera = fin ? 1 : -1;
        if (tira.cerrado[std::size_t(fin)]) return;
        for (const Tira &otra : todas) {
            const double lejos = otra.ancho().fin(fin);
            Alcance hasta{std::min(aqui, lejos), std::max(aqui, lejos)};
            if (otra.eje == tira.eje || !otra.largo().toca(tira.ancho()) ||
                fuera * (lejos - tira.largo().fin(fin)) < cerca || fuera * (aqui - otra.ancho().fin(1 - fin)) < -cerca)
                continue;
            if (std::ranges::none_of(rayas, [&](const Raya &raya) {
                    return raya.eje == tira.eje ? tira.ancho().tiene(raya.lugar) && raya.alcance.pisa(hasta)
                                                : hasta.tiene(raya.lugar) && raya.alcance.pisa(tira.ancho());
                }))
                tira.largo().fin(fin) = lejos;
        }
    }
    void junta() { // the pieces between which others end
        for (std::size_t i = 0; i < tiras.size(); ++i)
            for (std::size_t j = i + 1; j < tiras.size();) {
                Tira &una = tiras[i], &otra = tiras[j];
                const bool delante = una.largo().desde < otra.largo().desde;
                const Tira &primera = delante ? una : otra, &ultima = delante ? otra : una;
                const bool abierto = !primera.cerrado[1] && !ultima.cerrado[0];
                if (una.eje != otra.eje || una.va != otra.va || una.capa != otra.capa || !abierto ||
                    !una.ancho().es(otra.ancho()) || !una.largo().toca(otra.largo())) {
                    ++j;
                    continue;
                }
                una.cerrado = {primera.cerrado[0], ultima.cerrado[1]};
                una.propio = Con(una.propio, otra.propio);
                una.largo() = Con(una.largo(), otra.largo());
                una.muros.insert(una.muros.end(), otra.muros.begin(), otra.muros.end());
                tiras.erase(tiras.begin() + std::ptrdiff_t(j));
                // Starts over, because the longer band may now touch one that was passed over
                // before.
                j = i + 1;
            }
    }
    void miraJuntas() { // a new wall that lengthens an old one does so wherever others go that end there
        // Measured at the drawn end, as `largo` may already reach into the crossing wall.
        const auto ultimaEn = [&](const Tira &tira, int fin) { // of the faces that end there
            Id ultima;
            for (const std::size_t i : tira.muros)
                for (const int k : {0, 1})
                    if (Igual(rayaDe(tira.eje, muros[i].caras[k]).alcance.fin(fin), tira.propio.fin(fin)))
                        ultima = std::max({ultima, muros[i].ids[0], muros[i].ids[1]});
            return ultima;
        };
        for (Tira &tira : tiras)
            for (const int fin : {0, 1})
                for (const Tira &otra : tiras) {
                    const double aqui = tira.propio.fin(fin);
                    if (tira.va || otra.va || otra.eje != tira.eje || otra.capa == tira.capa ||
                        !Igual(otra.propio.fin(1 - fin), aqui) || !otra.ancho().es(tira.ancho()))
                        continue;
                    const Id ultima = std::max(ultimaEn(tira, fin), ultimaEn(otra, 1 - fin));
                    // With 9 the highest id among the faces that meet here, a crossing wall whose
                    // first face is 7 prevents the continuation, and one with 12 does not.
                    tira.sigueOtra[std::size_t(fin)] = std::ranges::none_of(tiras, [&](const Tira &una) {
                        return una.eje != tira.eje && una.ancho().toca({aqui, aqui}) &&
                               una.largo().toca(tira.ancho()) &&
                               std::ranges::any_of(una.muros, [&](std::size_t i) { return muros[i].ids[0] < ultima; });
                    });
                }
    }
    // So little is left behind a wall that ends there, or between two, that nobody sees a piece of its own.
    void llevaRestos() {
        // At a width of 15, a leftover 12 long beside a marked band of the same layer and width
        // goes along with it; one 40 long stays.
        const auto esResto = [&](const Tira &tira) {
            return !tira.va && tira.propio.largo() < tira.ancho().largo() + cerca &&
                   std::ranges::any_of(tiras, [&](const Tira &otra) {
                       return otra.va && otra.capa == tira.capa && otra.eje == tira.eje &&
                              otra.largo().toca(tira.largo()) && otra.ancho().es(tira.ancho());
                   });
        };
        // Searches afresh each time, since a leftover just marked can draw in the next one. It
        // ends because marked bands no longer match.
        for (auto resto = tiras.begin(); (resto = std::ranges::find_if(tiras, esResto)) != tiras.end();)
            resto->va = true;
        // Differing marks kept these pieces apart in the first joining.
        junta();
    }
};

} // namespace

// Unlike `entra`, this ignores drawn lines, but the crossing band must span the full width. An
// open end at 100 moves to 120 across a band from 90 to 120. Lengths change in place, so later
// bands are compared with those already lengthened.
void Alarga(Tiras &tiras) {
    for (Tira &tira : tiras)
        for (const int fin : {0, 1})
            for (const Tira &otra : tiras) {
                double &aqui = tira.largo().fin(fin);
                const double fuera = fin ? 1 : -1, lejos = otra.ancho().fin(fin);
                if (otra.eje != tira.eje && !tira.cerrado[std::size_t(fin)] && otra.largo().cubre(tira.ancho()) &&
                    fuera * (aqui - otra.ancho().fin(1 - fin)) > -cerca && fuera * (lejos - aqui) > 0)
                    aqui = lejos;
            }
}

// `van` runs parallel to `muros` and must mark at least one wall, as the first marked one is read
// for the direction without a check.
std::optional<PlanoRecto> LeeTiras(const Muros &muros, const std::vector<bool> &van) {
    Lectura lectura;
    lectura.muros = muros;
    const Point rumbo = Direccion(muros[std::size_t(std::ranges::find(van, true) - van.begin())]);
    lectura.eje = {rumbo, {-rumbo.y, rumbo.x}};
    if (!lectura.lee(van)) return {};
    Alarga(lectura.tiras);
    // Only the PlanoRecto part is handed back; Lectura adds no data of its own, so nothing is
    // lost.
    return lectura;
}
