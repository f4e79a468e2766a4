#include "recinto_medido.h"

#include "ajustes.h"
#include "arbol.h"
#include "calidades.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "geometry/curves.h"
#include "lados.h"
#include "lectura/huecos.h"
#include "medidas.h"
#include "numeros.h"
#include "recintos_tipo.h"

using namespace engine;

namespace medicion {

Pieza LeeAbertura(const Document &documento, const Entity &abertura, const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    if (const auto *bloque = abertura.as<Insert>()) {
        const auto propia = CarpinteriaPropia(documento, documento.blocks()[bloque->block].name);
        return {NombrePuertaNormalizado(ClaveCarpinteria(documento, *bloque)), referencias(abertura),
                propia ? propia->ancho * std::abs(bloque->xScale) * metros : 0};
    }
    return {"VARKO_HU_" + QString::number(std::lround(GruesoMuro(documento, abertura) * metros * 10000))};
}

RecintoMedido LeeRecinto(const Document &documento, Polyline contorno, const Referencias &referencias) {
    contorno.closed = true;
    const Huecos huecos = HuecosDeRecinto(documento, contorno);
    for (Vertex &vertice : contorno.vertices)
        vertice.at = vertice.at * ajustes.metrosPorUnidad();
    RecintoMedido medido{.area = Redondeados(curves::area(contorno)),
                         .perimetro = Redondeados(curves::length(contorno))};
    for (const Id id : huecos.aberturas)
        medido.carpinterias.push_back(LeeAbertura(documento, documento[id], referencias));
    for (const Id id : huecos.objetos)
        if (!documento[id].properties().has(etiqueta::Recinto))
            medido.objetos.push_back({documento.blocks()[documento[id].as<Insert>()->block].name});
    medido.contorno = std::move(contorno);
    return medido;
}

void AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo) {
    std::map<Pieza, int> grupos;
    for (const Pieza &pieza : piezas)
        ++grupos[pieza];
    for (const auto &[pieza, veces] : grupos) {
        Objeto objeto = donde;
        objeto.Unidades = signo * veces;
        objeto.NombreBloque = pieza.nombre;
        objeto.Texto = donde.IdParamento ? DescripcionCarpinteria(pieza.nombre) : pieza.nombre;
        objeto.Calidad = pieza.referencia;
        if (pieza.ancho > 0) {
            objeto.Lo = pieza.ancho;
            objeto.Al = ajustes.AlturaPuertas.enMetros();
        }
        if (pieza.referencia.isEmpty()) {
            const CalidadDeBloque calidad = CalidadBloque(base, pieza.nombre);
            objeto.Calidad = calidad.Calidad;
            objeto.IdCalidad = calidad.IdCalidad;
        } else {
            PonCalidad(base, objeto); // a new one has the size of this opening
            objeto.NombreBloque = QString();
        }
        GuardaObjeto(base, objeto);
    }
}

Tomado AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto) {
    if (opciones.nuevo || !recinto)
        recinto = GuardaRecinto(base, {.IdPlanta = planta ? planta : NoHayPlanta(base),
                                       .Superficie = medido.area,
                                       .TextoCorto = opciones.nombre,
                                       .CalidadV = opciones.calidadV,
                                       .CalidadS = opciones.calidadS,
                                       .CalidadT = opciones.calidadT});
    const QString nombre = Lee<Recinto>(base, Lado::Proyecto, recinto).value_or(Recinto()).TextoCorto;
    Tomado tomado{recinto};
    const auto anade = [&](QChar VST, const QString &calidad, Paramento paramento) {
        if (!calidad.isEmpty()) CalidadDe(base, calidad, TextoCalidad(VST, calidad, nombre));
        paramento.IdRecinto = recinto;
        paramento.Calidad = calidad;
        const qint64 id = GuardaParamento(base, paramento);
        if (!tomado.paramento) tomado.paramento = id;
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = recinto});
    if (opciones.perimetro && (opciones.agrupa || !medido.sinLados)) {
        const std::vector<Repeticion> lados = RepeticionesLista(LadosRecinto(medido.contorno, opciones.agrupa));
        for (int numero = 1; const Repeticion &lado : lados)
            anade('V', opciones.calidadV,
                  {.Unidades = double(lado.veces),
                   .Lo = lado.texto.toDouble(),
                   .Ax = {},
                   .TextoCorto = lados.size() == 1 && lado.veces == 1 ? QStringLiteral("Vert.")
                                                                      : QStringLiteral("Par.%1").arg(numero++, 3)});
    }
    const qint64 vertical = tomado.paramento;
    if (medido.area > 0 && opciones.suelo)
        anade('S', opciones.calidadS, {.Al = {}, .Ax = medido.area, .TextoCorto = "Suelo", .VST = "S"});
    if (medido.area > 0 && opciones.techo)
        anade('T', opciones.calidadT, {.Al = {}, .Ax = medido.area, .TextoCorto = "Techo", .VST = "T"});
    if (vertical && opciones.carpinterias)
        AnadePiezas(base, medido.carpinterias, {.IdParamento = vertical}, opciones.cuenta ? 1 : -1);
    return tomado;
}

} // namespace medicion
