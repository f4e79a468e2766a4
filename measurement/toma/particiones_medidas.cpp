#include "particiones_medidas.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lectura/huecos.h"
#include "numeros.h"
#include "unidades.h"

#include <map>

using namespace engine;

namespace medicion {

namespace {

// What lies between two jambs belongs to the wall that it interrupts.
EntityPtr muroDe(const Document &documento, const ParteMuro &parte) {
    const EntityPtr propia = documento.find(parte.caras[0]);
    const Filter muros{.tags = {etiqueta::Muro, etiqueta::MuroCurvo}};
    if (parte.hueco)
        for (const Id cara : parte.caras)
            for (const Id id : documento.at(curves::start(documento[cara].shape), 1e-6, muros))
                return documento.find(id);
    return propia;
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

    explicit Trozo(Polyline c) : contorno(std::move(c)), caja(curves::box(contorno).grown(1e-6)) {}
    bool toca(const Trozo &otro) const {
        return caja.min.x <= otro.caja.max.x && caja.min.y <= otro.caja.max.y && otro.caja.min.x <= caja.max.x &&
               otro.caja.min.y <= caja.max.y && !curves::intersections(contorno, otro.contorno).empty();
    }
};

} // namespace

std::vector<Particion> AgrupaParticiones(const Document &documento, PartesMuros muros, const Agrupacion &como,
                                         const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    using Grupo = std::tuple<int, QString, QString>; // thickness, reference, direction
    std::map<Grupo, std::vector<Trozo>> grupos;
    for (ParteMuro &parte : muros.partes) {
        const auto milimetros = int(std::lround(parte.grueso * metros * 1000));
        if (milimetros <= 0) continue;
        const bool dirigidas = !como.agrupa || como.orientacion;
        Trozo trozo(std::move(parte.contorno));
        if (parte.hueco) trozo.carpinterias = HuecosDeRecinto(documento, trozo.contorno).aberturas;
        const EntityPtr muro = muroDe(documento, parte);
        grupos[{-milimetros, referencias(*muro), dirigidas ? orientacion(parte, *muro, como.referencia) : QString()}]
            .push_back(std::move(trozo));
    }
    std::vector<Trozo> uniones;
    for (Polyline &area : muros.uniones)
        uniones.emplace_back(std::move(area));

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
                    const auto suyos = std::stable_partition(otros->begin(), otros->end(),
                                                             [&](const Trozo &otro) { return !juntos[i].toca(otro); });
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
