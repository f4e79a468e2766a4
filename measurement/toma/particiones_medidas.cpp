#include "particiones_medidas.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lectura/huecos.h"
#include "numeros.h"
#include "traduccion.h"
#include "unidades.h"

#include <map>

using namespace engine;

namespace medicion {

namespace {

// What lies between two jambs belongs to the wall that it interrupts: the one with both faces at a jamb, not a
// partition that ends beside it.
EntityPtr muroDe(const Document &documento, const ParteMuro &parte) {
    EntityPtr muro = documento.find(parte.caras[0]);
    if (parte.hueco)
        for (const Id mocheta : parte.caras) {
            const Shape &forma = documento[mocheta].shape;
            const std::vector<Id> enfrente = documento.at(curves::end(forma), cerca, CarasTodas);
            for (const Id id : documento.at(curves::start(forma), cerca, CarasTodas)) {
                muro = documento.find(id);
                if (const EntityPtr otra = EntidadEnlazada(documento, *muro);
                    otra && std::ranges::count(enfrente, otra->id))
                    return muro;
            }
        }
    return muro;
}

QString orientacion(const ParteMuro &parte, const Entity &muro, double referencia) {
    if (muro.as<Arc>()) return QStringLiteral("Curva");
    const double grados = std::round(NormalizaAngulo(parte.orientacion - referencia) * 1000) / 1000;
    return QString::number(grados < 180 ? grados : 0, 'f', 3);
}

struct Trozo { // a piece of wall, or the area where some meet
    Polyline contorno;
    Box caja;
    std::vector<Id> carpinterias{};
    int milimetros = 0; // where a wall ends at another: of that one, which runs through

    explicit Trozo(Polyline c) : contorno(std::move(c)), caja(curves::box(contorno).grown(cerca)) {}
    bool toca(const Trozo &otro) const {
        return caja.min.x <= otro.caja.max.x && caja.min.y <= otro.caja.max.y && otro.caja.min.x <= caja.max.x &&
               otro.caja.min.y <= caja.max.y && !curves::intersections(contorno, otro.contorno).empty();
    }
};

} // namespace

// Two pieces of a wall that runs on through a junction meet in the middle of it, so that each has its half, whether or
// not the other one is measured too. `antes`: they had met before it came, and each keeps what it was: the face behind
// tells where. False when they are no such pieces.
static bool juntaEnMedio(const Polyline &encuentro, Polyline &una, Polyline &otra, double grados, bool antes) {
    const Point rumbo{std::cos(grados * pi / 180), std::sin(grados * pi / 180)};
    const auto puntas = [&](Polyline &pieza) {
        std::vector<Point *> suyas;
        for (Vertex &v : pieza.vertices)
            if (std::ranges::any_of(encuentro.vertices, [&](const Vertex &w) { return distance(v.at, w.at) < cerca; }))
                suyas.push_back(&v.at);
        std::ranges::sort(suyas, {}, [&](const Point *p) { return cross(rumbo, *p); });
        return suyas;
    };
    const auto unas = puntas(una), otras = puntas(otra);
    if (unas.size() != 2 || otras.size() != 2) return false;
    double ancho = 0, medio = 0; // of the face where the gap is widest, or narrowest
    for (const int cara : {0, 1}) {
        const double a = dot(*unas[cara], rumbo), b = dot(*otras[cara], rumbo);
        if (std::abs(cross(rumbo, *unas[cara] - *otras[cara])) > cerca) return false;
        const double hueco = std::abs(b - a);
        if (cara == 0 || (antes ? hueco < ancho : hueco > ancho)) ancho = hueco, medio = (a + b) / 2;
    }
    for (const auto &puntos : {unas, otras})
        for (Point *punto : puntos)
            *punto = *punto + rumbo * (medio - dot(*punto, rumbo));
    return true;
}

// What of the area where they meet lies beside the wall that runs through: a slanted one has it there before its
// window.
static Polyline alLado(const Polyline &encuentro, const Polyline &muro, double grados) {
    const Point rumbo{std::cos(grados * pi / 180), std::sin(grados * pi / 180)};
    const auto lado = [&](const Vertex &v) { return cross(rumbo, v.at); };
    const auto [una, otra] = std::ranges::minmax(muro.vertices, {}, lado);
    const std::vector<Vertex> &todos = encuentro.vertices;
    const auto fuera = [&](std::size_t i) {
        const double aqui = lado(todos[i % todos.size()]);
        return aqui < lado(una) - cerca || aqui > lado(otra) + cerca;
    };
    Polyline resto{{}, true};
    for (std::size_t i = 0; i < todos.size(); ++i)
        if (fuera(i) || fuera(i + 1) || fuera(i + todos.size() - 1)) resto.vertices.push_back(todos[i]);
    return resto;
}

// Where a wall ends at another one, that one runs through. Where both do, the thicker one has the area where they meet.
static std::vector<Trozo> encuentros(const Document &documento, PartesMuros &muros) {
    PartesMuros todas = ConVecinos(documento, muros);
    std::vector<std::pair<Trozo, std::pair<int, int>>> trozos; // with their thickness and direction, thickest first
    for (const ParteMuro &parte : todas.partes)
        trozos.push_back(
            {Trozo(parte.contorno),
             {-MilimetrosGrueso(parte.grueso), parte.curva ? -1 : int(std::lround(parte.orientacion * 10)) % 1800}});
    std::vector<Trozo> uniones;
    for (Polyline &area : todas.uniones) {
        Trozo encuentro(std::move(area));
        std::map<std::pair<int, int>, std::vector<std::size_t>> lados;
        bool medidas = true; // all that meet here are
        for (std::size_t i = 0; i < trozos.size(); ++i)
            if (encuentro.toca(trozos[i].first)) {
                lados[trozos[i].second].push_back(i);
                medidas &= i < muros.partes.size();
            }
        const auto seJuntaronAntes = [&](const std::vector<std::size_t> &suyas) { // than any other wall came here
            const auto ids = [&](std::size_t i) { return std::ranges::minmax(todas.partes[i].caras); };
            const Id ultima = std::max(ids(suyas[0]).max, ids(suyas[1]).max);
            return std::ranges::all_of(lados, [&](const auto &lado) {
                return &lado.second == &suyas ||
                       std::ranges::all_of(lado.second, [&](std::size_t i) { return ids(i).min > ultima; });
            });
        };
        enum Cual { Quedan, EnSuCapa, Todos };
        const auto pasan = [&](Cual cuales) {
            return std::ranges::find_if(lados, [&](const auto &lado) {
                const auto &[como, suyas] = lado;
                if (como.second < 0 || suyas.size() != 2) return false;
                ParteMuro &una = todas.partes[suyas[0]], &otra = todas.partes[suyas[1]];
                const LayerId capa = documento[una.caras[0]].layer;
                const bool enUna = documento[otra.caras[0]].layer == capa;
                if (cuales != Todos && !enUna) return false;
                if (cuales == Quedan && !documento.layers()[capa].locked) return false;
                // Two that end at it from either side, a little apart, do not run through.
                return juntaEnMedio(encuentro.contorno, una.contorno, otra.contorno, una.orientacion,
                                    !enUna && seJuntaronAntes(suyas));
            });
        };
        auto pasa = pasan(Quedan); // and what is torn down ends at them, as does a half of a wall
        for (const Cual cuales : {EnSuCapa, Todos})
            if (pasa == lados.end()) pasa = pasan(cuales);
        if (pasa != lados.end()) {
            const ParteMuro &una = todas.partes[pasa->second[0]];
            Polyline resto = alLado(encuentro.contorno, una.contorno, una.orientacion);
            if (medidas && resto.vertices.size() > 2) uniones.emplace_back(std::move(resto));
            continue;
        }
        if (!medidas) { // so that it counts once when the others are measured by themselves
            const auto &[como, suyas] = *lados.begin();
            const auto primera = [&](std::size_t i) { return todas.partes[i].caras[0]; };
            if (*std::ranges::min_element(suyas, {}, primera) >= muros.partes.size()) continue;
            encuentro.milimetros = -como.first;
            uniones.push_back(std::move(encuentro));
            continue;
        }
        const auto varias = [](const auto &lado) { return lado.second.size() > 1; };
        if (std::ranges::count_if(lados, varias) == 1)
            encuentro.milimetros = -std::ranges::find_if(lados, varias)->first.first;
        uniones.push_back(std::move(encuentro));
    }
    for (std::size_t i = 0; i < muros.partes.size(); ++i)
        muros.partes[i].contorno = todas.partes[i].contorno;
    return uniones;
}

QString TextoParticion(int milimetros) {
    return Traduce("Partición de %1 mm.").arg(milimetros);
}

std::vector<Particion> AgrupaParticiones(const Document &documento, PartesMuros muros, const Agrupacion &como,
                                         const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Trozo> uniones = encuentros(documento, muros);
    using Grupo = std::tuple<int, QString, QString>; // thickness, reference, direction
    std::map<Grupo, std::vector<Trozo>> grupos;
    for (ParteMuro &parte : muros.partes) {
        const int milimetros = MilimetrosGrueso(parte.grueso);
        if (milimetros <= 0) continue;
        const bool dirigidas = !como.agrupa || como.orientacion;
        Trozo trozo(std::move(parte.contorno));
        if (parte.hueco) trozo.carpinterias = HuecosDeRecinto(documento, trozo.contorno).aberturas;
        const EntityPtr muro = muroDe(documento, parte);
        grupos[{-milimetros, referencias(*muro, TextoGrueso(parte.grueso)),
                dirigidas ? orientacion(parte, *muro, como.referencia) : QString()}]
            .push_back(std::move(trozo));
    }
    std::vector<Particion> todas;
    for (auto &[grupo, resto] : grupos)
        while (!resto.empty()) {
            const auto &[grueso, referencia, direccion] = grupo;
            const auto fin = como.agrupa ? resto.end() : resto.begin() + 1;
            std::vector<Trozo> juntos(resto.begin(), fin);
            resto.erase(resto.begin(), fin);
            // The group takes what touches it, until nothing more does.
            for (std::size_t i = 0; i < juntos.size(); ++i)
                for (std::vector<Trozo> *otros : {&resto, &uniones}) {
                    const auto suyos = std::stable_partition(otros->begin(), otros->end(), [&](const Trozo &otro) {
                        return (otro.milimetros && otro.milimetros != -grueso) || !juntos[i].toca(otro);
                    });
                    juntos.insert(juntos.end(), suyos, otros->end());
                    otros->erase(suyos, otros->end());
                }

            Particion particion{.milimetros = -grueso, .referencia = referencia, .orientacion = direccion};
            double area = 0;
            for (const Trozo &trozo : juntos) {
                area += curves::area(trozo.contorno);
                for (const Id id : trozo.carpinterias)
                    if (!std::ranges::count(particion.carpinterias, id)) particion.carpinterias.push_back(id);
            }
            particion.largo = Redondeados(area * metros * metros * 1000 / -grueso);
            todas.push_back(std::move(particion));
        }
    return todas;
}

} // namespace medicion
