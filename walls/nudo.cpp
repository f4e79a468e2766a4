#include "nudo.h"

#include "contorno.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

namespace {

class Nudo {
public:
    Nudo(const Muros &todos, Extremo fin, bool aEjes, bool enUno)
        : muros(todos), quitado(fin), ejes(aEjes), juntos(enUno) {
        const auto &[a, b] = muros[fin.muro].caras;
        centro = midpoint(en(a, fin.cual), en(b, fin.cual));
        for (const Muro &muro : muros)
            if (!muro.borrado) alcance = std::max(alcance, 3 * GruesoDe(muro));
        reune();
    }

    std::optional<Muros> sinUno() {
        if (finales.size() < 3 || finales.size() > 5 || hayPartido()) return {};
        if (!halla(vacio(), 0)) { // what was parted from an old wall looks young
            const auto joven = finales.end() - (finales.back().muro == quitado.muro ? 2 : 1);
            std::rotate(finales.begin(), joven, joven + 1);
            intentos = 60;
            if (!halla(vacio(), 0)) return {};
        }
        Muros sin = vacio();
        for (std::size_t i = 0; i < finales.size(); ++i)
            if (finales[i].muro != quitado.muro) sin = dibuja(sin, finales[i], puntos[i]);
        if (std::any_of(sin.begin() + std::ptrdiff_t(muros.size()), sin.end(), entero) && libres(sin) > libres(muros))
            return {};                             // it cuts a stump off another wall
        if (mismasCaras(sin, actual())) return {}; // a piece between two others, which grew back
        sin[quitado.muro] = muros[quitado.muro];
        if (Cruces(sin, quitado.muro) > Cruces(muros, quitado.muro))
            return {}; // they had ended at it, and now run into one another
        return sin;
    }

private:
    static Point en(const Cara &cara, int extremo) { return extremo ? cara.end : cara.start; }
    static bool entero(const Muro &muro) { return Largo(muro.caras[0]) > cerca && Largo(muro.caras[1]) > cerca; }
    Cara trazo(const Muro &muro) const { // the line that the user gave
        const auto &[a, b] = muro.caras;
        if (!ejes) return a;
        if (a.radio) return {a.start, a.end, a.centro, (a.radio + b.radio) / 2};
        return Line{midpoint(a.start, Pie(b, a.start)), midpoint(a.end, Pie(b, a.end))};
    }
    bool alli(Point p) const { return distance(p, centro) < alcance; }

    void reune() {
        for (std::size_t m = 0; m < muros.size(); ++m) {
            const Muro &muro = muros[m];
            if (muro.borrado && m != quitado.muro) continue;
            const auto &[a, b] = muro.caras;
            if (!entero(muro)) {
                if (alli(a.start) && alli(a.end) && alli(b.start) && alli(b.end)) pasos.push_back(m);
                continue;
            }
            for (int cual = 0; cual < 2; ++cual)
                if (!muro.cerrado[cual] && alli(en(a, cual)) && alli(en(b, cual))) finales.push_back({m, cual});
        }
        std::ranges::sort(finales,
                          [&](const Extremo &a, const Extremo &b) { return MasViejo(muros[a.muro], muros[b.muro]); });
    }

    bool hayPartido() const {
        for (const Extremo &uno : finales)
            for (const Extremo &otro : finales) {
                const auto &a = muros[uno.muro].caras, &b = muros[otro.muro].caras;
                if (uno.muro < otro.muro && uno.muro != quitado.muro && otro.muro != quitado.muro &&
                    (EnLinea(a[0], b[0]) || EnLinea(a[0], b[1])) && (EnLinea(a[1], b[1]) || EnLinea(a[1], b[0])))
                    return true;
            }
        return false;
    }

    int libres(Muros todos) const { // ends of walls that meet none
        const Contorno contorno(todos, quitado.muro);
        int cuantos = 0;
        for (std::size_t m = 0; m < todos.size(); ++m)
            for (const int cual : {0, 1})
                cuantos += contorno.cuenta(m) && contorno.libre({m, 0, cual});
        return cuantos;
    }

    Muros actual() const {
        Muros todos = muros;
        todos[quitado.muro].borrado = false;
        return todos;
    }

    Muros vacio() const {
        Muros otros = muros;
        for (const std::size_t m : pasos)
            otros[m].borrado = true;
        for (const Extremo &fin : finales)
            otros[fin.muro].borrado = true;
        return otros;
    }
    // It comes square to its point, and finds those before it.
    static Muros dibuja(Muros otros, const Extremo &fin, Point punto) {
        otros[fin.muro].borrado = false;
        for (Cara &cara : otros[fin.muro].caras)
            (fin.cual ? cara.end : cara.start) = Pie(cara, punto);
        return Une(std::move(otros), fin, punto);
    }
    // Where the user may have ended it: on the line of another one, or a face of an older one.
    std::vector<Point> posibles(std::size_t cual) const {
        std::vector<Point> todos;
        const Cara mia = trazo(muros[finales[cual].muro]);
        const auto anade = [&](const Cara &cara) {
            const auto corte = Corte(mia, cara, centro);
            if (corte && alli(*corte) && std::ranges::none_of(todos, [&](Point p) { return MismoPunto(p, *corte); }))
                todos.push_back(*corte);
        };
        for (const Extremo &otro : finales)
            if (otro.muro != finales[cual].muro) anade(trazo(muros[otro.muro]));
        if (juntos) {
            std::erase_if(todos, [&](Point p) {
                return std::ranges::any_of(finales, [&](const Extremo &e) { return !EstaEn(trazo(muros[e.muro]), p); });
            });
            return todos;
        }
        for (std::size_t i = 0; i < cual; ++i)
            for (const Cara &cara : muros[finales[i].muro].caras)
                anade(cara);
        return todos;
    }
    // The points that give what is there.
    bool halla(const Muros &hasta, std::size_t cual) {
        if (cual == finales.size()) return --intentos, mismasCaras(hasta, actual());
        for (const Point p : posibles(cual)) {
            puntos.resize(cual);
            puntos.push_back(p);
            if (halla(dibuja(hasta, finales[cual], p), cual + 1)) return true;
            if (intentos <= 0) break;
        }
        return false;
    }

    static bool mismasCaras(const Muros &unos, const Muros &otros) {
        const auto caras = [](const Muros &todos) {
            std::vector<Cara> halladas;
            for (const Muro &muro : todos)
                for (const Cara &cara : muro.caras)
                    if (!muro.borrado && Largo(cara) > cerca) halladas.push_back(cara);
            return halladas;
        };
        const std::vector<Cara> a = caras(unos), b = caras(otros);
        return a.size() == b.size() && std::ranges::all_of(a, [&](const Cara &una) {
                   return std::ranges::any_of(b, [&](const Cara &otra) {
                       return MismoPunto(una.centro, otra.centro) &&
                              ((MismoPunto(una.start, otra.start) && MismoPunto(una.end, otra.end)) ||
                               (!una.radio && MismoPunto(una.start, otra.end) && MismoPunto(una.end, otra.start)));
                   });
               });
    }

    const Muros &muros;
    const Extremo quitado;
    const bool ejes, juntos; // drawn on axes; all to one point
    Point centro;
    double alcance = 0; // of what belongs to the joint
    std::vector<Extremo> finales;
    std::vector<std::size_t> pasos;
    std::vector<Point> puntos; // where the walls ended
    int intentos = 120;
};

} // namespace

std::optional<Muros> NudoSin(const Muros &muros, Extremo quitado) {
    for (const bool juntos : {true, false}) // the likely way first: others may give the same by chance
        for (const bool ejes : {false, true})
            if (auto sin = Nudo(muros, quitado, ejes, juntos).sinUno()) return sin;
    return {};
}

int Cruces(const Muros &muros, std::size_t aparte) {
    std::vector<Cara> caras;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const Cara &cara : muros[m].caras)
            if (m != aparte && !muros[m].borrado && Largo(cara) > cerca) caras.push_back(cara);
    int cuantos = 0;
    for (std::size_t i = 0; i < caras.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            cuantos += std::ranges::count_if(curves::intersections(FormaDe(caras[i]), FormaDe(caras[j])), [&](Point p) {
                return std::ranges::any_of(std::array{caras[i], caras[j]}, [&](const Cara &cara) {
                    return !MismoPunto(p, cara.start) && !MismoPunto(p, cara.end);
                });
            });
    return cuantos;
}
