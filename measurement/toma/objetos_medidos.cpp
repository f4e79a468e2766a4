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
            medido.objetos.push_back({nombre});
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

Tomado AnadeObjetosMedidos(Base &base, const ObjetosMedidos &medido, const OpcionesObjetos &opciones, qint64 planta,
                           qint64 recinto) {
    if (opciones.nuevo || !recinto)
        recinto = GuardaRecinto(
            base, {.IdPlanta = planta ? planta : NoHayPlanta(base), .Superficie = {}, .TextoCorto = opciones.nombre});
    const QString nombre = Lee<Recinto>(base, Lado::Proyecto, recinto).value_or(Recinto()).TextoCorto;
    Tomado tomado{recinto};
    const auto anade = [&](const QString &calidad, const QString &texto, Paramento paramento) {
        if (!calidad.isEmpty()) CalidadDe(base, calidad, texto);
        paramento.IdRecinto = recinto;
        paramento.Calidad = calidad;
        const qint64 id = GuardaParamento(base, paramento);
        if (!tomado.paramento) tomado.paramento = id;
    };
    const auto vertical = [&](double largo) {
        if (largo > 0)
            anade(opciones.calidadV, TextoCalidad('V', opciones.calidadV, nombre),
                  {.Lo = largo, .Ax = {}, .TextoCorto = "Vert."});
    };
    const auto superficie = [&](double area, const QString &corto, const QString &VST) {
        if (area > 0)
            anade(opciones.calidadS,
                  opciones.calidadS == "IS-TIPO" ? TextoCalidad('S', opciones.calidadS, nombre) : corto + ' ' + nombre,
                  {.Al = {}, .Ax = area, .TextoCorto = corto, .VST = VST});
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = recinto});
    if (opciones.perimetro && opciones.agrupaPerimetro) vertical(medido.perimetro);
    if (opciones.perimetro && !opciones.agrupaPerimetro)
        for (const FiguraMedida &figura : medido.figuras)
            vertical(figura.largo);
    if (opciones.superficie && opciones.agrupaSuperficie) superficie(medido.area, "Superf", "S");
    if (opciones.superficie && !opciones.agrupaSuperficie)
        for (const FiguraMedida &figura : medido.figuras)
            superficie(figura.area, "Superf.", {});
    return tomado;
}

} // namespace medicion
