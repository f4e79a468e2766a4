#include "por_capa.h"

#include "calidades.h"
#include "carpinteria.h"
#include "lectura/huecos.h"
#include "nota_lugar.h"
#include "particiones_medidas.h"
#include "recinto_medido.h"

using namespace engine;

namespace medicion {

namespace {

// The layers where what has a quality was measured, as far as this drawing knows.
std::map<qint64, QStringList> capasDe(Base &base, const Document &documento) {
    std::map<qint64, std::int32_t> salas, recintos; // numbers of rooms, and rooms of faces
    std::map<std::int32_t, QStringList> notas;
    std::map<qint64, QStringList> capas;
    for (const Nota &escrita : NotasDe(documento))
        if (escrita.es(Lugar::Particiones)) notas[escrita.marca()] = escrita.capas();
    for (const Recinto &sala : LeeTodo<Recinto>(base, Lado::Proyecto))
        salas[sala.IdRecinto] = std::int32_t(sala.Marca.value_or(0));
    const auto anade = [&](const auto &fila, std::int32_t sala) {
        if (fila.Medido.startsWith(QChar(Lugar::Particiones)))
            capas[fila.IdCalidad.value_or(0)] += notas[MarcaAparte(fila.Medido).value_or(sala)];
    };
    for (const Paramento &cara : LeeTodo<Paramento>(base, Lado::Proyecto))
        anade(cara, recintos[cara.IdParamento] = salas[cara.IdRecinto.value_or(0)]);
    for (const Objeto &objeto : LeeTodo<Objeto>(base, Lado::Proyecto))
        anade(objeto, objeto.IdParamento ? recintos[*objeto.IdParamento] : salas[objeto.IdRecinto.value_or(0)]);
    return capas;
}

} // namespace

std::vector<Asignacion> ReferenciasPorCapa(Base &base, const Document &documento, const PartesMuros &muros,
                                           bool conCarpinterias, const Anteriores &antes) {
    std::vector<Asignacion> aparte;
    const Referencias referencias(base, documento);
    const std::map<qint64, QStringList> capas = capasDe(base, documento);
    const auto separa = [&](const Entity &una, const QString &variante, qint64 calidad, const QString &referencia) {
        const QString capa = documento.layers()[una.layer].name;
        const auto medida = capas.find(calidad);
        if (medida == capas.end() || medida->second.isEmpty() || medida->second.contains(capa)) return;
        Asignacion fila =
            AsignacionesPara(documento, {.clases{{ClaseDe(documento, una), variante}}, .capas{una.layer}}).front();
        fila.Calidad = referencia + ' ' + capa;
        const auto igual = [&](const Asignacion &otra) {
            return otra.Elemento == fila.Elemento && otra.Capa == fila.Capa && otra.Nombre1 == fila.Nombre1;
        };
        if (std::ranges::none_of(aparte, igual)) aparte.push_back(fila);
    };
    std::vector<Id> aberturas;
    for (const auto &[carpinteria, hueco] : muros.sueltas)
        aberturas.push_back(carpinteria);
    for (const ParteMuro &parte : muros.partes) {
        if (parte.hueco) {
            std::ranges::copy(HuecosDeRecinto(documento, parte.contorno).aberturas, std::back_inserter(aberturas));
            continue;
        }
        const Entity &muro = documento[parte.caras[0]];
        const int milimetros = MilimetrosGrueso(parte.grueso);
        const QString comun = ReferenciaDeGrueso(milimetros), grueso = TextoGrueso(parte.grueso);
        if (!std::ranges::count(antes.paramentos, TextoParticion(milimetros), &Paramento::Texto) &&
            referencias(muro, grueso) == comun)
            separa(muro, grueso, CalidadDe(base, Lado::Proyecto, comun), comun);
    }
    for (const Id id : aberturas) {
        const Entity &abertura = documento[id];
        if (!conCarpinterias || !abertura.as<Insert>()) continue;
        const Pieza pieza = LeeAbertura(documento, abertura, referencias);
        if (!pieza.referencia.isEmpty() || std::ranges::count(antes.objetos, pieza.nombre, &Objeto::NombreBloque))
            continue;
        const auto suya = Lee<Calidad>(base, Lado::Proyecto, CalidadBloque(base, pieza.nombre).IdCalidad.value_or(0));
        if (suya) // also without a name, which would be given to all of them at once
            separa(abertura, Variante(documento, abertura), suya->IdCalidad,
                   suya->Codigo.isNull() ? DescripcionCarpinteria(pieza.nombre).left(1) : suya->Codigo);
    }
    return aparte;
}

} // namespace medicion
