// What stands inside a thicker wall.
#include "tapados.h"

#include "caras_muro.h"
#include "contorno.h"
#include "geometry/curves.h"

using namespace engine;

namespace {

const QString memoria = "TAPADO"; // the layer of a wall, then the ends of its two faces

// As much of a wall as lies beside another one; none when that is hardly anything.
std::optional<Muro> recorta(Muro muro, const Muro &sitio) {
    const auto &[a, b] = sitio.caras;
    const Point rumbo = Direccion(sitio);
    const auto avance = [&](Point p) { return dot(p - a.start, rumbo); };
    const double desde = std::min(0., avance(b.start)), hasta = std::max(avance(a.end), avance(b.end));
    for (Cara &cara : muro.caras) {
        const Cara entera = cara;
        const double uno = avance(entera.start), otro = avance(entera.end);
        for (Point *fin : {&cara.start, &cara.end})
            if (const double aqui = avance(*fin), dentro = std::clamp(aqui, desde, hasta);
                std::abs(aqui - dentro) > cerca)
                *fin = entera.start + (entera.end - entera.start) * ((dentro - uno) / (otro - uno));
        if (Largo(cara) < cerca || !ContieneMuro(sitio, midpoint(cara.start, cara.end))) return {};
    }
    return muro;
}

// What ended at the thick wall reaches the thin one again.
void alcanza(Document &documento, const Muro &fino, const Muro &sitio) {
    const auto &[a, b] = sitio.caras;
    Muros muros = MurosJunto(documento, std::array<Point, 4>{a.start, a.end, b.start, b.end});
    const Contorno contorno(muros, muros.size());
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const int cual : {0, 1}) {
            const Esquina fin{m, 0, cual};
            const Point una = contorno.en(fin), otra = contorno.en(fin.otraCara()), donde = midpoint(una, otra);
            if ((!ContieneMuro(sitio, una) && !ContieneMuro(sitio, otra)) || ContieneMuro(fino, donde) ||
                !contorno.libre(fin))
                continue;
            const auto lejos = [&](const Cara &cara) { return distance(donde, Pie(cara, donde)); };
            const Cara &cara = fino.caras[lejos(fino.caras[1]) < lejos(fino.caras[0])];
            const std::array cortes{Corte(contorno.cara(fin), cara, donde),
                                    Corte(contorno.cara(fin.otraCara()), cara, donde)};
            if (!cortes[0] || !cortes[1] || (!ContieneMuro(fino, *cortes[0]) && !ContieneMuro(fino, *cortes[1])))
                continue;
            for (const int k : {0, 1})
                documento.change(muros[m].ids[k], [&](Entity &e) {
                    Cara entera = muros[m].caras[k];
                    (cual ? entera.end : entera.start) = *cortes[k];
                    e.shape = FormaDe(entera);
                });
            RehaceUniones(documento, muros[m].ids[0], cual);
        }
}

} // namespace

std::vector<Id> MurosTapados(const Document &documento, const Muro &nuevo) {
    static const Filter caras{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}, .locked = false};
    if (nuevo.borrado) return {};
    const double grueso = GruesoDe(nuevo);
    const int tramos = std::clamp(int(Largo(nuevo.caras[0]) / std::max(4 * grueso, cerca)), 1, 100);
    const auto tapa = [&](const Cara &cara) {
        return Largo(cara) > cerca && ContieneMuro(nuevo, cara.start) && ContieneMuro(nuevo, cara.end) &&
               ContieneMuro(nuevo, midpoint(cara.start, cara.end));
    };
    std::vector<Id> hallados;
    for (int i = 0; i < tramos; ++i) { // a slanted wall passes by much that lies in its box
        Box caja;
        for (const Cara &cara : nuevo.caras)
            for (const int borde : {i, i + 1})
                caja.add(curves::pointAt(FormaDe(cara), Largo(cara) * borde / tramos));
        for (const Id id : documento.in(caja, Reach::Crossing, caras)) {
            if (!tapa(*CaraDe(documento[id].shape)) || std::ranges::find(hallados, id) != hallados.end()) continue;
            const auto muro = MuroDe(documento, id);
            if (muro && muro->ids[0] == id && tapa(muro->caras[1]) && GruesoDe(*muro) < grueso - cerca &&
                !muro->cerrado[0] && !muro->cerrado[1])
                hallados.push_back(id);
        }
    }
    return hallados;
}

std::vector<Property> RecuerdoDe(const Document &documento, std::span<const Id> tapados) {
    Properties recuerdo;
    for (const Id id : tapados) {
        recuerdo.add(memoria, documento.layers()[documento[id].layer].name);
        const Muro muro = *MuroDe(documento, id);
        for (const Cara &cara : muro.caras)
            recuerdo.add(memoria, cara.start), recuerdo.add(memoria, cara.end);
    }
    return recuerdo.items;
}

void DevuelveTapados(Document &documento, const Entity &cara, const Muro &sitio) {
    LayerId capa{};
    std::vector<Point> puntos;
    for (const Property &dato : cara.properties().items) {
        if (dato.tag != memoria) continue;
        if (const Point *punto = std::get_if<Point>(&dato.value)) {
            puntos.push_back(*punto);
        } else {
            capa = documento.layers().id(dato.text());
            puntos.clear();
        }
        if (puntos.size() != 4) continue;
        const auto muro = recorta({.caras = {Line{puntos[0], puntos[1]}, Line{puntos[2], puntos[3]}}}, sitio);
        if (!muro) continue;
        Entity nueva = cara;
        nueva.editProperties([](Properties &p) { p.items.clear(); });
        if (capa) nueva.layer = capa;
        std::array<Id, 2> ids;
        for (int k = 0; k < 2; ++k) {
            nueva.id = {};
            nueva.shape = FormaDe(muro->caras[k]);
            ids[k] = documento.add(nueva);
        }
        EnlazaCarasMuro(documento, ids[0], ids[1]);
        for (const int extremo : {0, 1})
            RehaceUniones(documento, ids[0], extremo);
        alcanza(documento, *muro, sitio);
    }
}
