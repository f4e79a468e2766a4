#include "camara.h"

#include "caras_muro.h"
#include "geometria_plana.h"

using namespace engine;

namespace {

CarasMuro desdeEnfrente(const Document &documento, const CarasMuro &muro) {
    return *CarasDe(documento, EntidadEnlazada(documento, documento[muro.id])->id);
}

// From one wall to the next, at that corner of its face and at the one opposite.
std::optional<CarasMuro> siguienteMuro(const Document &documento, const CarasMuro &muro, Point esquina, Point enfrente,
                                       std::vector<Id> &vistas) {
    const auto hallados = [&](Point en) {
        std::vector<CarasMuro> muros;
        for (const Id id : documento.in(Box(en, en).grown(cerca), Reach::Crossing, CarasTodas)) {
            const auto otro = id == muro.id ? std::nullopt : CarasDe(documento, id);
            if (otro && AcabaEn(otro->cara, en)) muros.push_back(*otro);
        }
        return muros;
    };
    const auto vale = [&](const CarasMuro &otro) {
        return IgualReal(GruesoDe(otro), GruesoDe(muro)) && std::ranges::find(vistas, otro.id) == vistas.end();
    };
    std::optional<CarasMuro> siguiente;
    const std::vector<CarasMuro> aqui = hallados(esquina);
    if (const auto otro = std::ranges::find_if(aqui, vale); otro != aqui.end()) {
        siguiente = *otro;
    } else if (!aqui.empty()) { // a wall of another thickness stands there
        const std::vector<CarasMuro> alli = hallados(enfrente);
        if (const auto suyo = std::ranges::find_if(alli, vale); suyo != alli.end())
            siguiente = desdeEnfrente(documento, *suyo);
    }
    if (siguiente) vistas.insert(vistas.end(), {siguiente->id, desdeEnfrente(documento, *siguiente).id});
    return siguiente;
}

// A line of the cavity in one wall, and whether it runs against the chain.
struct Trozo {
    Cara cara;
    bool reves = false;
    Point &primero() { return reves ? cara.end : cara.start; }
    Point &ultimo() { return reves ? cara.start : cara.end; }
};

Cara paralela(const CarasMuro &muro, double d) {
    const Cara &cara = muro.cara;
    if (!cara.radio) {
        const Point aparte = Unidad(muro.opuesta.start - Pie(cara, muro.opuesta.start)) * d;
        return {cara.start + aparte, cara.end + aparte};
    }
    const double radio = cara.radio + (muro.opuesta.radio > cara.radio ? d : -d);
    const auto en = [&](Point p) { return cara.centro + Unidad(p - cara.centro) * radio; };
    return {en(cara.start), en(cara.end), cara.centro, radio};
}

bool vaAlReves(std::span<const CarasMuro> cadena, std::size_t i) {
    if (cadena.size() < 2) return false;
    const bool hayOtro = i + 1 < cadena.size();
    const Cara &cara = cadena[i].cara, &vecina = cadena[hayOtro ? i + 1 : i - 1].cara;
    const auto hasta = [&](Point p) { return std::min(distance(p, vecina.start), distance(p, vecina.end)); };
    return hayOtro ? hasta(cara.start) < hasta(cara.end) : hasta(cara.end) < hasta(cara.start);
}

// Joins the end of one with the beginning of the next. True: they are one now.
bool une(Trozo &uno, Trozo &otro) {
    if (EnLinea(uno.cara, otro.cara) && uno.reves == otro.reves && !MismoPunto(uno.primero(), otro.ultimo())) {
        uno.ultimo() = otro.ultimo();
        return true;
    }
    if (const auto corte = CorteCaras(uno.cara, otro.cara, uno.ultimo())) uno.ultimo() = otro.primero() = *corte;
    return false;
}

using Trozos = std::vector<Trozo>;

// Both lines end before the wall does. Where an opening leaves less of the last wall than that, they end in the corner.
Line cierra(std::vector<Trozos> &lineas, bool final, double hoja) {
    const auto ultimo = [&](int k) -> Trozo & { return final ? lineas[k].back() : lineas[k].front(); };
    const auto punta = [&](int k) -> Point & { return final ? ultimo(k).ultimo() : ultimo(k).primero(); };
    const Cara fondo = ultimo(1).cara;
    if (!fondo.radio && lineas[0].size() > 1 && Largo(ultimo(0).cara) <= hoja) {
        for (int k = 0; k < 2; ++k) {
            lineas[k].erase(final ? lineas[k].end() - 1 : lineas[k].begin());
            if (const auto corte = CorteCaras(ultimo(k).cara, fondo, punta(k))) punta(k) = *corte;
        }
    } else if (!fondo.radio) {
        for (int k = 0; k < 2; ++k)
            punta(k) = punta(k) + Unidad((final ? ultimo(k).primero() : ultimo(k).ultimo()) - punta(k)) * hoja;
    }
    return {punta(0), punta(1)};
}

} // namespace

std::vector<CarasMuro> CadenaDe(const Document &documento, const CarasMuro &elegido) {
    const bool fuera = elegido.cara.radio > elegido.opuesta.radio;
    const CarasMuro primero = fuera ? desdeEnfrente(documento, elegido) : elegido;
    std::vector<Id> vistas{primero.id, desdeEnfrente(documento, primero).id};
    std::vector<CarasMuro> cadena{primero};
    for (const bool adelante : {true, false}) {
        Point esquina = adelante ? primero.cara.end : primero.cara.start;
        Point enfrente = adelante ? primero.opuesta.end : primero.opuesta.start;
        const CarasMuro *ultimo = &primero;
        while (const auto otro = siguienteMuro(documento, *ultimo, esquina, enfrente, vistas)) {
            const bool alFinal = distance(otro->cara.end, esquina) < distance(otro->cara.start, esquina);
            esquina = alFinal ? otro->cara.start : otro->cara.end;
            enfrente = alFinal ? otro->opuesta.start : otro->opuesta.end;
            ultimo = &*cadena.insert(adelante ? cadena.end() : cadena.begin(), *otro);
        }
    }
    return cadena;
}

std::vector<Shape> Camara(std::span<const CarasMuro> cadena, double distancia, double espesor) {
    const double grueso = GruesoDe(cadena.front());
    if (espesor <= 0) distancia = grueso / 2;
    const auto seTocan = [&](Cara CarasMuro::*lado) { // behind a partition only the other faces do
        const auto extremo = [&](std::size_t i, bool final) {
            const Cara &cara = cadena[i].*lado;
            return vaAlReves(cadena, i) != final ? cara.end : cara.start;
        };
        return distance(extremo(0, false), extremo(cadena.size() - 1, true)) < cerca;
    };
    const bool anillo = cadena.size() > 1 && (seTocan(&CarasMuro::cara) || seTocan(&CarasMuro::opuesta));
    std::vector<Trozos> lineas(espesor > 0 ? 2 : 1);
    for (std::size_t k = 0; k < lineas.size(); ++k) {
        Trozos &linea = lineas[k];
        for (std::size_t i = 0; i < cadena.size(); ++i) {
            Trozo trozo{paralela(cadena[i], distancia + static_cast<double>(k) * espesor), vaAlReves(cadena, i)};
            if (cadena[i].cara.radio && trozo.cara.radio < cerca) return {}; // past the centre of the arc
            if (!trozo.cara.radio && std::exchange(trozo.reves, false)) std::swap(trozo.cara.start, trozo.cara.end);
            if (linea.empty() || !une(linea.back(), trozo)) linea.push_back(trozo);
        }
        if (anillo && linea.size() > 1 && une(linea.back(), linea.front())) {
            linea.front().primero() = linea.back().primero();
            linea.pop_back();
        }
    }
    std::vector<Shape> cierres, formas;
    if (!anillo && espesor > 0) {
        const double hoja = grueso - espesor - distancia; // as far from the wall's end as from its other face
        const Cara &unica = lineas[0].front().cara;
        if (lineas[0].size() == 1 && !unica.radio && Largo(unica) <= 2 * hoja) return {}; // no room between openings
        for (const bool final : {false, true})
            cierres.push_back(cierra(lineas, final, hoja));
    }
    for (const Trozos &linea : lineas)
        for (const Trozo &trozo : linea)
            formas.push_back(FormaDe(trozo.cara));
    formas.insert(formas.end(), cierres.begin(), cierres.end());
    return formas;
}
