#include "recinto_medido.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lados.h"
#include "lectura/huecos.h"
#include "numeros.h"
#include "recintos_tipo.h"
#include "textos_medicion.h"
#include "traduccion.h"

using namespace engine;

namespace medicion {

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
            medido.objetos.push_back(LeeBloque(documento, *documento[id].as<Insert>()));
    medido.contorno = std::move(contorno);
    return medido;
}

Tomado AnadeRecinto(Modulo &modulo, const RecintoMedido &medido, const OpcionesRecinto &opciones) {
    Base &base = modulo.base;
    Tomado tomado = RecintoDestino(modulo, opciones.nuevo,
                                   {.Superficie = medido.area,
                                    .TextoCorto = opciones.nombre,
                                    .CalidadV = opciones.calidadV,
                                    .CalidadS = opciones.calidadS,
                                    .CalidadT = opciones.calidadT});
    const auto anade = [&](QChar VST, const QString &calidad, Paramento paramento) {
        paramento.Calidad = calidad;
        AnadeParamento(base, tomado, paramento, TextoCalidad(VST, calidad, tomado.nombre));
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = tomado.recinto});
    if (opciones.perimetro && (opciones.agrupa || !medido.sinLados)) {
        const std::vector<Repeticion> lados = RepeticionesLista(LadosRecinto(medido.contorno, opciones.agrupa));
        for (int numero = 1; const Repeticion &lado : lados)
            anade('V', opciones.calidadV,
                  {.Unidades = double(lado.veces),
                   .Lo = lado.texto.toDouble(),
                   .Ax = {},
                   .TextoCorto = lados.size() == 1 && lado.veces == 1 ? QStringLiteral("Vert.")
                                                                      : Traduce("Par.%1").arg(numero++, 3)});
    }
    const qint64 vertical = tomado.paramento;
    if (medido.area > 0 && opciones.suelo)
        anade('S', opciones.calidadS, {.Al = {}, .Ax = medido.area, .TextoCorto = textos::Suelo, .VST = "S"});
    if (medido.area > 0 && opciones.techo)
        anade('T', opciones.calidadT, {.Al = {}, .Ax = medido.area, .TextoCorto = textos::Techo, .VST = "T"});
    if (vertical && opciones.carpinterias)
        AnadePiezas(base, medido.carpinterias, {.IdParamento = vertical}, opciones.cuenta ? 1 : -1);
    return tomado;
}

} // namespace medicion
