#include "recuento.h"

#include "ajustes.h"
#include "bloques.h"
#include "caras_muro.h"

#include <map>

using namespace engine;

namespace {

struct Aspecto {
    LayerId capa;
    TextStyleId estilo;
};

// Each class of openings has its own layer and style: its labels can be hidden or changed together.
Aspecto aspectoDe(Document &documento, const TipoCarpinteria &tipo) {
    const QString estilo = QString("Tipo_") + tipo.rotulos;
    const LayerId capa = CreaCapaSiFalta(documento, QString("Tipos_") + tipo.rotulos);
    if (const TextStyleId hecho = documento.textStyles().id(estilo)) return {capa, hecho};
    return {capa, documento.add(TextStyle{.name = estilo, .height = 0.2 / MetrosPorUnidad(), .look = TextStyle::Bold})};
}

// Walls and texts that differ by less than ten degrees run side by side.
int decena(double angulo) {
    return static_cast<int>(normalAngle(angulo) * 18 / pi + 1e-6) % 18;
}

// The place of a label: beyond the wall, seen from the face that the opening was placed on.
Point junto(const Document &documento, const Entity &mocheta, Point texto, double ancho, double alto, double giro) {
    const EntityPtr otra = EntidadEnlazada(documento, mocheta);
    const Line *a = mocheta.as<Line>(), *b = otra ? otra->as<Line>() : nullptr;
    if (!a || !b) return texto;
    const Point desde = midpoint(a->start, b->start), hasta = midpoint(a->end, b->end);
    const double medio = (decena(angle(a->start, b->start)) == decena(giro) ? alto : ancho) / 2;
    return polar(hasta, angle(desde, hasta), medio + 0.1 / MetrosPorUnidad());
}

} // namespace

void SumaElementos(Document &documento, std::span<const Id> entre, double giro, Filas &filas, const Alturas &alturas,
                   const Preferencias &preferencias) {
    std::map<Clase, Aspecto> aspectos;
    {
        const WithoutUndo callado(documento);
        for (const TipoCarpinteria &tipo : TiposCarpinteria())
            aspectos[tipo.clase] = aspectoDe(documento, tipo);
    }
    std::vector<Id> aberturas = documento.all({.kinds = {Kind::Insert}, .blocks = PrefijosCarpinteria()});
    if (!entre.empty()) {
        const std::unordered_set<Id> elegidas(entre.begin(), entre.end());
        std::erase_if(aberturas, [&](Id id) { return !elegidas.contains(id); });
    }

    // Inserts of one block that look alike have one row: its name is read, and its label measured, once.
    struct Igual {
        std::size_t fila;
        Entity rotulo;
        double ancho, alto;
    };
    std::map<std::tuple<BlockId, Color, double>, Igual> clases;
    for (const Id id : aberturas) {
        const EntityPtr entidad = documento.find(id);
        const Insert &insercion = *entidad->as<Insert>();
        const bool espejo = insercion.xScale * insercion.yScale < 0;
        const auto [lugar, nueva] =
            clases.try_emplace({insercion.block, entidad->color, std::copysign(insercion.xScale, espejo ? -1 : 1)});
        Igual &clase = lugar->second;
        if (nueva) {
            Fila fila = SacaDatos(ClaveCarpinteria(documento, insercion), entidad->color, espejo, alturas);
            fila.bloque = BuscaPrefer(preferencias, fila);
            const Aspecto aspecto = aspectos[TipoDe(fila).clase];
            clase.fila = IncorporaDatos(filas, fila);
            Text texto{.string = filas[clase.fila].modelo, .style = aspecto.estilo};
            texto.horizontal = HAlign::Centre;
            texto.vertical = VAlign::Middle;
            clase.rotulo = {.layer = aspecto.capa, .shape = texto};
            const Box caja = documento.box(clase.rotulo);
            clase.ancho = caja.width();
            clase.alto = caja.height();
            clase.rotulo.as<Text>()->rotation = giro;
        } else {
            QString &unidades = filas[clase.fila].unidades;
            unidades = QString::number(unidades.toInt() + 1);
        }
        Entity nuevo = clase.rotulo;
        Point &donde = nuevo.as<Text>()->position;
        donde = insercion.position;
        if (const EntityPtr mocheta = MochetaDe(documento, insercion))
            donde = junto(documento, *mocheta, donde, clase.ancho, clase.alto, giro);
        Undo paso(documento);
        documento.add(std::move(nuevo));
        paso.commit();
    }
    OrdenaValores(filas);
}
