#include "objetos_medidos.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "numeros.h"
#include "recintos_tipo.h"
#include "traduccion.h"

using namespace engine;

namespace medicion {

namespace {

FiguraMedida mide(const Shape &figura) {
    if (const auto *trama = std::get_if<Hatch>(&figura)) return {.area = SuperficieTrama(trama->loops)};
    return {curves::length(figura), curves::isClosed(figura) ? curves::area(figura) : 0};
}

} // namespace

ObjetosMedidos LeeObjetos(const Document &documento, std::span<const Id> elegidos) {
    ObjetosMedidos medido;
    std::vector<Id> figuras;
    const double metros = ajustes.metrosPorUnidad();
    for (const Id id : elegidos) {
        const Entity &entidad = documento[id];
        if (entidad.properties().has(etiqueta::Recinto)) continue;
        if (const auto *bloque = entidad.as<Insert>()) {
            const QString nombre = documento.blocks()[bloque->block].name;
            if (nombre.startsWith(u"VARKO_")) continue;
            medido.objetos.push_back(LeeBloque(documento, *bloque));
            medido.marcas.push_back(id);
        } else if (!entidad.as<PointMark>() && !entidad.as<Dimension>() && !EsCaraMuro(entidad) &&
                   !EsMocheta(entidad)) {
            FiguraMedida figura = mide(entidad.shape);
            figura.largo *= metros;
            figura.area *= metros * metros;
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

Tomado AnadeObjetosMedidos(Modulo &modulo, const ObjetosMedidos &medido, const OpcionesObjetos &opciones) {
    Base &base = modulo.base;
    Tomado tomado = RecintoDestino(modulo, opciones.nuevo, {.Superficie = {}, .TextoCorto = opciones.nombre});
    const auto vertical = [&](double largo) {
        if (largo > 0)
            AnadeParamento(base, tomado, {.Lo = largo, .Ax = {}, .TextoCorto = "Vert.", .Calidad = opciones.calidadV},
                           TextoCalidad('V', opciones.calidadV, tomado.nombre));
    };
    const auto superficie = [&](double area, const QString &corto, const QString &VST) {
        const QString &calidad = opciones.calidadS;
        if (area > 0)
            AnadeParamento(base, tomado, {.Al = {}, .Ax = area, .TextoCorto = corto, .VST = VST, .Calidad = calidad},
                           calidad == "IS-TIPO" ? TextoCalidad('S', calidad, {}) : corto + ' ' + tomado.nombre);
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = tomado.recinto});
    if (opciones.perimetro && opciones.agrupaPerimetro) vertical(medido.perimetro);
    if (opciones.perimetro && !opciones.agrupaPerimetro)
        for (const FiguraMedida &figura : medido.figuras)
            vertical(figura.largo);
    if (opciones.superficie && opciones.agrupaSuperficie) superficie(medido.area, Traduce("Superf"), "S");
    if (opciones.superficie && !opciones.agrupaSuperficie)
        for (const FiguraMedida &figura : medido.figuras)
            superficie(figura.area, Traduce("Superf."), {});
    return tomado;
}

} // namespace medicion
