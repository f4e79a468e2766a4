/*
 * Moves the marked strips across themselves and makes those that cross them follow. The marked
 * ones get their new place first; only then are the ends of the crossing ones set, from what they
 * met before and where that lies now. Next the moved ones are cut back where they would stick out,
 * and lengthened again where they can be. There is no result when a move sweeps over a parallel
 * strip, uses up a crossing one or comes to an opening.
 */
#include "tiras.h"

using namespace engine;

// The ones that it meets at that end: those that end it, and those beside them.
static std::vector<std::size_t> enFin(const Tiras &todas, const Tira &tira, int fin) {
    std::vector<std::size_t> suyas;
    const double aqui = tira.largo().fin(fin);
    const auto es = [&](std::size_t cual) {
        const Alcance &ancho = todas[cual].ancho();
        return todas[cual].eje != tira.eje && todas[cual].toca(tira) && !std::ranges::count(suyas, cual) &&
               (Igual(ancho.desde, aqui) || Igual(ancho.hasta, aqui) ||
                std::ranges::any_of(suyas, [&](std::size_t i) { return todas[i].ancho().pisa(ancho); }));
    };
    // Starts over after each find, since a new one may bring in others that overlap it. For an end
    // at 5, a strip at 4.8 to 5 is found by its edge, then one at 4.7 to 4.9 through the first. A
    // closed end meets none.
    for (std::size_t i = 0; !tira.cerrado[std::size_t(fin)] && i < todas.size();)
        if (es(i))
            suyas.push_back(i), i = 0;
        else
            ++i;
    return suyas;
}

// It ends behind the farthest of them, unless it need not get longer for that.
static void sigue(const Tiras &habia, const Tiras &ahora, const std::vector<std::size_t> &suyas, int fin, double paso,
                  Tira &tira) {
    const auto va = [&](std::size_t cual) { return habia[cual].va; };
    double &aqui = tira.largo().fin(fin);
    if (std::ranges::none_of(suyas, va)) return;
    if (tira.sigueOtra[std::size_t(fin)]) {
        aqui = tira.propio.fin(fin);
        return;
    }
    if (std::ranges::all_of(suyas, va)) {
        aqui += paso;
        return;
    }
    const int fuera = fin ? 1 : -1;
    double lejos = -std::numeric_limits<double>::infinity();
    for (const std::size_t cual : suyas)
        lejos = std::max(lejos, fuera * ahora[cual].ancho().fin(fin));
    const auto llega = [&](std::size_t cual) { return ahora[cual].llegaA(tira); };
    // For an end at 5 where one strip stays at 4.8 to 5 and another goes from there to 5.1 to 5.3,
    // the second is out of reach and the end becomes 5.3. Had it gone to 4.9 to 5.1, the end would
    // stay at 5.
    if (lejos < fuera * aqui || !std::ranges::all_of(suyas, llega)) aqui = fuera * lejos;
}

// What had ended at its side, not far from its end, is beyond that now.
static void alcanza(const Tira &era, const Tira &otraEra, const Tira &otra, Tira &tira) {
    const int fin = otra.ancho().desde > tira.largo().desde;
    // Measured in the old state. A wall 0.3 thick that ended at 5, met at 4.7 to 4.9, lacked 0.1;
    // when that strip goes to 5.2 to 5.4, the end follows to 5.4. From farther back than its own
    // thickness it does not follow a moved one.
    const double faltaba = std::abs(era.largo().fin(fin) - otraEra.ancho().fin(fin));
    if (!tira.cerrado[std::size_t(fin)] && !tira.sigueOtra[std::size_t(fin)] &&
        (!otra.va || faltaba < era.ancho().largo() + cerca))
        tira.largo().fin(fin) = otra.ancho().fin(fin);
}

// What went on inside another one does not stand out of it where it comes.
static void recoge(Tira &tira, const Tiras &todas) {
    for (const int fin : {0, 1}) {
        const double hasta = tira.largo().fin(fin), suyo = tira.propio.fin(fin);
        const Alcance dentro{std::min(suyo, hasta), std::max(suyo, hasta)};
        // Whatever part of the width no crossing strip covers would stick out, so the end falls
        // back to where it is drawn.
        Alcances fuera{tira.ancho()};
        for (const Tira &otra : todas)
            if (otra.eje != tira.eje && otra.ancho().cubre(dentro)) QuitaDe(fuera, otra.largo());
        if (!fuera.empty()) tira.largo().fin(fin) = suyo;
    }
}

// Whether it comes to a gap of that one.
static bool enHueco(const Tira &tira, const Tira &otra, const Tiras &todas) {
    if (otra.eje == tira.eje || !otra.ancho().toca(tira.largo())) return false;
    return std::ranges::any_of(std::array{0, 1}, [&](int fin) {
        // The gap begins without limit and shrinks to the nearest closed end that faces it:
        // between closed ends at 3 and 4 it is 3 to 4.
        Alcance hueco{otra.largo().fin(fin), otra.largo().fin(fin)};
        hueco.fin(fin) = std::numeric_limits<double>::infinity() * (fin ? 1 : -1);
        for (const Tira &enfrente : todas)
            if (const double jamba = enfrente.largo().fin(1 - fin);
                enfrente.eje == otra.eje && enfrente.cerrado[std::size_t(1 - fin)] &&
                enfrente.ancho().pisa(otra.ancho()) && hueco.tiene(jamba))
                hueco.fin(fin) = jamba;
        return otra.cerrado[std::size_t(fin)] && hueco.pisa(tira.ancho());
    });
}

// Openings make way for it, also its own; and what ends just before another one is joined with that.
static bool pideSitio(const Tira &tira, const Tiras &todas) {
    return std::ranges::any_of(todas, [&](const Tira &otra) {
        const auto casiLlega = [&](int fin) {
            const double falta = (otra.ancho().fin(1 - fin) - tira.largo().fin(fin)) * (fin ? 1 : -1);
            return otra.eje != tira.eje && !tira.cerrado[std::size_t(fin)] && otra.largo().pisa(tira.ancho()) &&
                   falta > cerca && falta < tira.ancho().largo();
        };
        return casiLlega(0) || casiLlega(1) || enHueco(tira, otra, todas) || enHueco(otra, tira, todas);
    });
}

std::optional<Tiras> MueveTiras(const Tiras &habia, double paso) {
    Tiras ahora = habia;
    for (std::size_t i = 0; i < habia.size(); ++i) {
        if (!habia[i].va) continue;
        // Those that are moved must run along axis 0, so that this is their width.
        Alcance &ancho = ahora[i].caja[1];
        ancho = {ancho.desde + paso, ancho.hasta + paso};
        // The whole way counts, not just the new place, so none is jumped over.
        const Alcance barrido = Con(habia[i].ancho(), ancho);
        for (const Tira &otra : habia) // it comes to another place
            if (!otra.va && otra.eje == 0 && otra.propio.pisa(habia[i].propio) && otra.ancho().toca(barrido)) return {};
    }
    for (std::size_t i = 0; i < habia.size(); ++i) {
        if (habia[i].eje == 0) continue;
        for (const int fin : {0, 1})
            sigue(habia, ahora, enFin(habia, habia[i], fin), fin, paso, ahora[i]);
        for (std::size_t k = 0; k < habia.size(); ++k)
            if (habia[k].eje == 0 && habia[k].toca(habia[i]) && !ahora[k].toca(ahora[i]))
                alcanza(habia[i], habia[k], ahora[k], ahora[i]);
        // Also catches ends that have passed each other, where the length is negative.
        if (ahora[i].largo().largo() < cerca) return {};
    }
    for (Tira &tira : ahora)
        if (tira.va) recoge(tira, ahora);
    Alarga(ahora);
    // Comes last because it measures the final ends.
    if (std::ranges::any_of(ahora, [&](const Tira &tira) { return tira.va && pideSitio(tira, ahora); })) return {};
    return ahora;
}
