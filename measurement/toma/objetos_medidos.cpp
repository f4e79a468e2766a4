#include "objetos_medidos.h"

#include "ajustes.h"
#include "arbol.h"
#include "calidades.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "numeros.h"
#include "recintos_tipo.h"

using namespace engine;

namespace medicion {

FiguraMedida MideFigura(const Shape &figura) {
    const double metros = ajustes.metrosPorUnidad();
    if (const auto *trama = std::get_if<Hatch>(&figura))
        return {.area = SuperficieTrama(trama->loops) * metros * metros};
    return {curves::length(figura) * metros, curves::isClosed(figura) ? curves::area(figura) * metros * metros : 0};
}

ObjetosMedidos LeeObjetos(const Document &documento, std::span<const Id> elegidos, const Referencias &referencias) {
    ObjetosMedidos medido;
    std::vector<Id> figuras;
    for (const Id id : SinMarcas(documento, elegidos)) {
        const Entity &entidad = documento[id];
        if (const auto *bloque = entidad.as<Insert>()) {
            const QString nombre = documento.blocks()[bloque->block].name;
            if (nombre.startsWith(u"VARKO_")) continue;
            medido.objetos.push_back({nombre, referencias(entidad)});
            medido.marcas.push_back(id);
        } else if (!entidad.as<PointMark>() && !entidad.as<Dimension>() && !EsCaraMuro(entidad) &&
                   !EsMocheta(entidad)) {
            const FiguraMedida figura = MideFigura(entidad.shape);
            medido.perimetro += figura.largo;
            medido.area += figura.area;
            medido.figuras.push_back({Redondeados(figura.largo), Redondeados(figura.area)});
            figuras.push_back(id);
        }
    }
    medido.perimetro = Redondeados(medido.perimetro);
    medido.area = Redondeados(medido.area);
    medido.marcas.insert(medido.marcas.end(), figuras.begin(), figuras.end());
    return medido;
}

Tomado AnadeObjetosMedidos(Base &base, const ObjetosMedidos &medido, const OpcionesObjetos &opciones, qint64 planta,
                           qint64 recinto, const Anteriores &antes) {
    if (!recinto)
        recinto = GuardaRecinto(
            base, {.IdPlanta = planta ? planta : NoHayPlanta(base), .Superficie = {}, .TextoCorto = opciones.nombre});
    const QString nombre = Lee<Recinto>(base, Lado::Proyecto, recinto).value_or(Recinto()).TextoCorto;
    Tomado tomado{recinto};
    const auto anade = [&](const QString &calidad, const QString &texto, std::vector<Paramento> todos) {
        std::erase_if(todos, [](const Paramento &uno) { return uno.Lo.value_or(uno.Ax.value_or(0)) <= 0; });
        for (Paramento &uno : todos)
            uno.IdRecinto = recinto, uno.Calidad = calidad;
        if (!todos.empty() && !calidad.isEmpty()) CalidadDe(base, calidad, texto);
        for (std::size_t i = 0; i < todos.size(); ++i) {
            const qint64 id =
                GuardaParamento(base, antes.conserva(todos, i, calidad != antes.referencia(todos[i].VST)));
            if (!tomado.paramento) tomado.paramento = id;
        }
    };
    const auto vertical = [](double largo) { return Paramento{.Lo = largo, .Ax = {}, .TextoCorto = "Vert."}; };
    const auto deCadaUna = [&](auto &&paramento) {
        std::vector<Paramento> todos;
        std::ranges::transform(medido.figuras, std::back_inserter(todos), paramento);
        return todos;
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = recinto});
    if (opciones.perimetro)
        anade(opciones.calidadV, TextoCalidad('V', opciones.calidadV, nombre),
              opciones.agrupaPerimetro ? std::vector{vertical(medido.perimetro)}
                                       : deCadaUna([&](const FiguraMedida &una) { return vertical(una.largo); }));
    if (opciones.superficie) {
        const QString corto = opciones.agrupaSuperficie ? "Superf" : "Superf.";
        const auto plano = [&](double area) {
            return Paramento{
                .Al = {}, .Ax = area, .TextoCorto = corto, .VST = opciones.agrupaSuperficie ? "S" : QString()};
        };
        anade(opciones.calidadS,
              opciones.calidadS == "IS-TIPO" ? TextoCalidad('S', opciones.calidadS, nombre) : corto + ' ' + nombre,
              opciones.agrupaSuperficie ? std::vector{plano(medido.area)}
                                        : deCadaUna([&](const FiguraMedida &una) { return plano(una.area); }));
    }
    return tomado;
}

} // namespace medicion
