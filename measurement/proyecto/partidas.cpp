/*
 * Saves budget items with rounded prices and fits second prices to a wanted amount. The three
 * Ajusta functions differ only in the query that picks the items. ajusta reads those into memory,
 * has the second prices set there, and writes each one back.
 */
#include "partidas.h"

#include "ajuste_precios.h"
#include "consultas.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

void ajusta(Base &base, const char *scope, qint64 id, Medida objetivo) {
    std::vector<PartidaAjuste> items;
    for (Consulta query(base, proyecto, scope, id); query.siguienteFila();)
        items.push_back(
            {query.valor<qint64>(0), query.valor<double>(1), query.valor<double>(2), query.valor<double>(3)});
    if (objetivo)
        AjustaPresup(items, *objetivo);
    else
        for (PartidaAjuste &item : items)
            item.Precio2 = item.Precio1;
    for (const PartidaAjuste &item : items) // one that is the first price again goes on following it
        Ejecuta(base, proyecto, sql::PonPrecio2, item.IdPartida,
                item.Precio2 == item.Precio1 ? Medida() : item.Precio2);
}

} // namespace

qint64 GuardaPartida(Base &base, Lado lado, Partida partida) {
    const Partida before = Lee<Partida>(base, lado, partida.IdPartida).value_or(Partida());
    // Only a price that differs from the stored one is rounded, so saving an item for another
    // reason leaves its longer decimals alone. A new item is compared with a default Partida.
    for (const auto price : {&Partida::Precio1, &Partida::Precio2}) // those of price bases may have more decimals
        if (partida.*price && partida.*price != before.*price) partida.*price = Redondeados(*(partida.*price));
    return Escribe(base, lado, partida);
}

bool SePuedeBorrarCapitulo(Base &base, Lado lado, qint64 id) {
    return !Dato<bool>(base, lado, sql::TieneCapitulo, id);
}

void AjustaPartida(Base &base, qint64 partida, Medida objetivo) {
    ajusta(base, sql::AjusteDePartida, partida, objetivo);
}
void AjustaCapitulo(Base &base, qint64 capitulo, Medida objetivo) {
    ajusta(base, sql::AjusteDeCapitulo, capitulo, objetivo);
}
void AjustaProyecto(Base &base, Medida objetivo) {
    ajusta(base, sql::AjusteDeProyecto, 0, objetivo);
}

} // namespace medicion
