#include "recinto_medido.h"

#include "arbol.h"
#include "calidades.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "geometry/curves.h"
#include "lados.h"
#include "lectura/huecos.h"
#include "numeros.h"
#include "recintos_tipo.h"

using namespace engine;

namespace medicion {

QString NombreAbertura(const Document &documento, const Entity &abertura) {
    if (const auto *bloque = abertura.as<Insert>()) return NombrePuertaNormalizado(documento.blocks()[bloque->block].name);
    return "VARKO_HU_" + QString::number(std::lround(GruesoMuro(documento, abertura) * 10000));
}

RecintoMedido LeeRecinto(const Document &documento, Polyline contorno) {
    contorno.closed = true;
    RecintoMedido medido{.area = Redondeados(curves::area(contorno)),
                         .perimetro = Redondeados(curves::length(contorno))};
    const Huecos huecos = HuecosDeRecinto(documento, contorno);
    for (const Id id : huecos.aberturas)
        medido.carpinterias += NombreAbertura(documento, documento[id]);
    for (const Id id : huecos.objetos)
        medido.objetos += documento.blocks()[documento[id].as<Insert>()->block].name;
    medido.contorno = std::move(contorno);
    return medido;
}

void AnadeBloques(Base &base, const QStringList &nombres, const Objeto &donde, int signo,
                  const std::function<QString(const QString &)> &texto) {
    for (const Repeticion &grupo : Repeticiones(nombres)) {
        const CalidadDeBloque calidad = CalidadBloque(base, grupo.texto);
        Objeto objeto = donde;
        objeto.Unidades = signo * grupo.veces;
        objeto.Texto = texto(grupo.texto);
        objeto.NombreBloque = grupo.texto;
        objeto.Calidad = calidad.Calidad;
        objeto.IdCalidad = calidad.IdCalidad;
        GuardaObjeto(base, objeto);
    }
}

qint64 AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto) {
    if (opciones.nuevo || !recinto)
        recinto = GuardaRecinto(base, {.IdPlanta = planta ? planta : NoHayPlanta(base),
                                       .Superficie = medido.area,
                                       .TextoCorto = opciones.nombre,
                                       .CalidadV = opciones.calidadV,
                                       .CalidadS = opciones.calidadS,
                                       .CalidadT = opciones.calidadT});
    const QString nombre = Lee<Recinto>(base, Lado::Proyecto, recinto).value_or(Recinto()).TextoCorto;
    const auto anade = [&](QChar VST, const QString &calidad, Paramento paramento) {
        if (!calidad.isEmpty()) CalidadDe(base, calidad, TextoCalidad(VST, calidad, nombre));
        paramento.IdRecinto = recinto;
        paramento.Calidad = calidad;
        return GuardaParamento(base, paramento);
    };

    if (opciones.objetos)
        AnadeBloques(base, medido.objetos, {.IdRecinto = recinto}, 1, [](const QString &bloque) { return bloque; });
    qint64 primero = 0;
    if (opciones.perimetro) {
        const std::vector<Repeticion> lados = Repeticiones(LadosRecinto(medido.contorno, opciones.agrupa));
        for (int numero = 1; const Repeticion &lado : lados) {
            const qint64 id = anade('V', opciones.calidadV,
                                    {.Unidades = double(lado.veces),
                                     .Lo = lado.texto.toDouble(),
                                     .Ax = {},
                                     .TextoCorto = lados.size() == 1 && lado.veces == 1
                                                       ? QStringLiteral("Vert.")
                                                       : QStringLiteral("Par.%1").arg(numero, 3)});
            if (numero++ == 1) primero = id;
        }
    }
    if (medido.area > 0 && opciones.suelo)
        anade('S', opciones.calidadS, {.Al = {}, .Ax = medido.area, .TextoCorto = "Suelo", .VST = "S"});
    if (medido.area > 0 && opciones.techo)
        anade('T', opciones.calidadT, {.Al = {}, .Ax = medido.area, .TextoCorto = "Techo", .VST = "T"});
    if (primero && opciones.carpinterias)
        AnadeBloques(base, medido.carpinterias, {.IdParamento = primero}, opciones.cuenta ? 1 : -1,
                     DescripcionCarpinteria);
    return recinto;
}

} // namespace medicion
