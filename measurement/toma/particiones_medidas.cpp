#include "particiones_medidas.h"

#include "ajustes.h"
#include "geometry/curves.h"
#include "lectura/huecos.h"
#include "numeros.h"
#include "unidades.h"

#include <map>

using namespace engine;

namespace medicion {

namespace {

QString orientacion(const ParteMuro &parte, double referencia) {
    if (parte.curva) return QStringLiteral("Curva");
    const double grados = std::round(NormalizaAngulo(parte.orientacion - referencia) * 1000) / 1000;
    return QString::number(grados < 180 ? grados : 0, 'f', 3);
}

// Moves what touches the group into it, until nothing more does. Gives the area that came.
template <class T, class Contorno>
double crece(std::vector<Polyline> &grupo, std::vector<T> &resto, Contorno contorno, auto &&tomada) {
    double area = 0;
    for (std::size_t i = 0; i < resto.size();) {
        const Polyline &uno = contorno(resto[i]);
        const bool toca =
            std::ranges::any_of(grupo, [&](const Polyline &otro) { return !curves::intersections(uno, otro).empty(); });
        if (!toca) {
            ++i;
            continue;
        }
        area += curves::area(uno);
        grupo.push_back(uno);
        tomada(resto[i]);
        resto.erase(resto.begin() + std::ptrdiff_t(i));
        i = 0;
    }
    return area;
}

} // namespace

std::vector<Particion> AgrupaParticiones(const Document &documento, PartesMuros muros, const Agrupacion &como,
                                         const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    using Grupo = std::tuple<int, QString, QString>; // thickness, reference, direction
    std::map<Grupo, std::vector<ParteMuro>> clases;
    for (ParteMuro &parte : muros.partes) {
        const auto milimetros = int(std::lround(parte.grueso * metros * 1000));
        const bool dirigidas = !como.agrupa || como.orientacion;
        if (milimetros > 0)
            clases[{-milimetros, referencias(documento[parte.caras[0]]),
                    dirigidas ? orientacion(parte, como.referencia) : QString()}]
                .push_back(std::move(parte));
    }
    std::vector<Particion> todas;
    for (auto &[clase, resto] : clases)
        while (!resto.empty()) {
            Particion particion{
                .milimetros = -std::get<0>(clase), .referencia = std::get<1>(clase), .orientacion = std::get<2>(clase)};
            std::vector<Polyline> grupo;
            double area = 0;
            const auto toma = [&](const ParteMuro &parte) {
                if (!parte.hueco) return;
                for (const Id id : HuecosDeRecinto(documento, parte.contorno).aberturas)
                    if (!std::ranges::count(particion.carpinterias, id)) particion.carpinterias.push_back(id);
            };
            const std::size_t primeras = como.agrupa ? resto.size() : 1;
            for (std::size_t i = 0; i < primeras; ++i) {
                area += curves::area(resto[i].contorno);
                grupo.push_back(resto[i].contorno);
                toma(resto[i]);
            }
            resto.erase(resto.begin(), resto.begin() + std::ptrdiff_t(primeras));
            for (double mas = 1; mas > 0; area += mas) {
                mas = crece(
                    grupo, resto, [](const ParteMuro &p) -> const Polyline & { return p.contorno; }, toma);
                mas += crece(
                    grupo, muros.uniones, [](const Polyline &p) -> const Polyline & { return p; },
                    [](const Polyline &) {});
            }
            particion.largo = Redondeados(area * metros * metros * 1000 / particion.milimetros);
            todas.push_back(std::move(particion));
        }
    return todas;
}

} // namespace medicion
