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

// Where another wall ends at one that runs on, only one face of that is open, and its next piece begins slanted. Cuts
// it square: what lies across is where both meet.
void cortaEnEscuadra(const Document &documento, PartesMuros &muros) {
    for (ParteMuro &parte : muros.partes) {
        if (parte.curva || parte.hueco) continue;
        std::vector<Vertex> &suyos = parte.contorno.vertices; // start and end of one face, end and start of the other
        const Point rumbo = polar({}, angle(suyos[0].at, suyos[1].at), 1);
        for (const auto &[punta, enfrente] : {std::pair{0, 3}, {3, 0}, {1, 2}, {2, 1}}) {
            const Point antes = suyos[punta].at, otra = suyos[enfrente].at;
            const double sobra = dot(otra - antes, rumbo) * (punta % 3 ? -1 : 1);
            const auto sigue = [&](Id id) {
                const auto *cara = documento[id].as<Line>();
                return cara && !std::ranges::count(parte.caras, id) &&
                       std::abs(cross(rumbo, cara->end - cara->start)) < cerca;
            };
            if (sobra < cerca || std::ranges::none_of(documento.at(antes, cerca, CarasTodas), sigue)) continue;
            suyos[punta].at = antes + rumbo * dot(otra - antes, rumbo);
            for (Polyline &encuentro : muros.uniones) {
                std::vector<Vertex> &v = encuentro.vertices;
                const auto lugar = [&](Point p) {
                    return std::ranges::find_if(v, [&](const Vertex &w) { return distance(w.at, p) < cerca; });
                };
                if (const auto a = lugar(antes), b = lugar(otra); a != v.end() && b != v.end())
                    v.insert(std::abs(a - b) == 1 ? std::max(a, b) : v.end(), suyos[punta]);
            }
        }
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
        const int milimetros = MilimetrosGrueso(parte.grueso);
        if (milimetros <= 0) continue;
        const bool dirigidas = !como.agrupa || como.orientacion;
        Trozo trozo(std::move(parte.contorno));
        if (parte.hueco) trozo.carpinterias = HuecosDeRecinto(documento, trozo.contorno).aberturas;
        const EntityPtr muro = muroDe(documento, parte);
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
            // The group takes what touches it, until nothing more does.
            for (std::size_t i = 0; i < juntos.size(); ++i)
                for (std::vector<Trozo> *otros : {&resto, &uniones}) {
                    const auto suyos = std::stable_partition(otros->begin(), otros->end(),
                                                             [&](const Trozo &otro) { return !juntos[i].toca(otro); });
                    juntos.insert(juntos.end(), suyos, otros->end());
                    otros->erase(suyos, otros->end());
                }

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
