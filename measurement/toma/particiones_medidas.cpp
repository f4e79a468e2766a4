#include "particiones_medidas.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lectura/huecos.h"
#include "numeros.h"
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

    explicit Trozo(Polyline c) : contorno(std::move(c)), caja(curves::box(contorno).grown(cerca)) {}
    bool toca(const Trozo &otro) const {
        return caja.min.x <= otro.caja.max.x && caja.min.y <= otro.caja.max.y && otro.caja.min.x <= caja.max.x &&
               otro.caja.min.y <= caja.max.y && !curves::intersections(contorno, otro.contorno).empty();
    }
};

// A junction that has both corners beside each other gets the new one between them.
void anadeEsquina(Polyline &encuentro, Point una, Point otra, Point nueva) {
    std::vector<Vertex> &esquinas = encuentro.vertices;
    const auto lugar = [&](Point p) {
        return std::ranges::find_if(esquinas, [&](const Vertex &v) { return distance(v.at, p) < cerca; });
    };
    const auto a = lugar(una), b = lugar(otra);
    if (a == esquinas.end() || b == esquinas.end()) return;
    esquinas.insert(std::abs(a - b) == 1 ? std::max(a, b) : esquinas.end(), Vertex{nueva});
}

// Where another wall ends at one that runs on, only one face of that is open, and its next piece begins slanted. Cuts
// it square: what lies across is where both meet.
void cortaEnEscuadra(const Document &documento, PartesMuros &muros) {
    for (ParteMuro &parte : muros.partes) {
        if (parte.curva || parte.hueco) continue;
        // Start and end of one face, end and start of the other
        std::vector<Vertex> &esquinas = parte.contorno.vertices;
        const Point rumbo = polar({}, angle(esquinas[0].at, esquinas[1].at), 1);
        const auto sigueDeLargo = [&](Point p) { // at a corner another wall ends, too
            std::vector<Id> otras = documento.at(p, cerca, CarasTodas);
            std::erase_if(otras, [&](Id id) { return std::ranges::count(parte.caras, id); });
            return !otras.empty() && std::ranges::all_of(otras, [&](Id id) {
                const auto *cara = documento[id].as<Line>();
                return cara && std::abs(cross(rumbo, cara->end - cara->start)) < cerca;
            });
        };
        for (const auto &[larga, corta] : {std::pair{0, 3}, {3, 0}, {1, 2}, {2, 1}}) {
            const Point antes = esquinas[larga].at, enfrente = esquinas[corta].at;
            const double sobra = dot(enfrente - antes, rumbo) * (larga % 3 ? -1 : 1);
            if (sobra < cerca || !sigueDeLargo(antes)) continue;
            const Point escuadra = antes + rumbo * dot(enfrente - antes, rumbo);
            esquinas[larga].at = escuadra;
            for (Polyline &encuentro : muros.uniones)
                anadeEsquina(encuentro, antes, enfrente, escuadra);
        }
    }
}

// The group takes what touches it from the others, until nothing more does.
void reune(std::vector<Trozo> &grupo, std::initializer_list<std::vector<Trozo> *> otros) {
    for (std::size_t i = 0; i < grupo.size(); ++i)
        for (std::vector<Trozo> *trozos : otros) {
            const auto tocan = std::stable_partition(trozos->begin(), trozos->end(),
                                                     [&](const Trozo &otro) { return !grupo[i].toca(otro); });
            grupo.insert(grupo.end(), tocan, trozos->end());
            trozos->erase(tocan, trozos->end());
        }
}

} // namespace

std::vector<Particion> AgrupaParticiones(const Document &documento, PartesMuros muros, const Agrupacion &como,
                                         const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    cortaEnEscuadra(documento, muros);
    struct Grupo {
        int milimetros;
        QString referencia, orientacion;
        bool operator<(const Grupo &otro) const { // the thickest, and the last reference, first
            return std::tie(otro.milimetros, otro.referencia, orientacion) <
                   std::tie(milimetros, referencia, otro.orientacion);
        }
    };
    std::map<Grupo, std::vector<Trozo>> grupos;
    for (ParteMuro &parte : muros.partes) {
        const EntityPtr muro = muroDe(documento, parte);
        const int milimetros = MilimetrosGrueso(parte.grueso);
        if (milimetros <= 0) continue;
        const bool dirigidas = !como.agrupa || como.orientacion;
        Trozo trozo(std::move(parte.contorno));
        if (parte.hueco) trozo.carpinterias = HuecosDeRecinto(documento, trozo.contorno).aberturas;
        std::erase_if(trozo.carpinterias, [&](Id id) { // that of a wall right behind touches the outline, too
            const Insert *bloque = documento[id].as<Insert>();
            const EntityPtr mocheta = bloque ? MochetaDe(documento, *bloque) : documento.find(id);
            return mocheta && !std::ranges::count(parte.caras, mocheta->id);
        });
        grupos[{milimetros, referencias(*muro), dirigidas ? orientacion(parte, *muro, como.referencia) : QString()}]
            .push_back(std::move(trozo));
    }
    std::vector<Trozo> uniones;
    for (Polyline &area : muros.uniones)
        uniones.emplace_back(std::move(area));

    std::vector<Particion> todas;
    for (auto &[grupo, resto] : grupos)
        while (!resto.empty()) {
            const auto fin = como.agrupa ? resto.end() : resto.begin() + 1;
            std::vector<Trozo> juntos(resto.begin(), fin);
            resto.erase(resto.begin(), fin);
            reune(juntos, {&resto, &uniones});

            Particion particion{grupo.milimetros, grupo.referencia, grupo.orientacion};
            double area = 0;
            for (const Trozo &trozo : juntos) {
                area += curves::area(trozo.contorno);
                for (const Id id : trozo.carpinterias)
                    if (!std::ranges::count(particion.carpinterias, id)) particion.carpinterias.push_back(id);
            }
            particion.largo = Redondeados(area * metros * metros * 1000 / grupo.milimetros);
            todas.push_back(std::move(particion));
        }
    return todas;
}

} // namespace medicion
