#include "copias.h"

#include "arbol.h"
#include "consultas.h"
#include "textos_medicion.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

std::vector<qint64> ids(Base &base, const char *sql, qint64 of) {
    std::vector<qint64> found;
    for (Consulta query(base, proyecto, sql, of); query.siguienteFila();)
        found.push_back(query.valor<qint64>(0));
    return found;
}

// The four ids of an object, of which one is given
std::array<Enlace, 4> lugar(Nivel nivel, qint64 padre) {
    std::array<Enlace, 4> levels;
    levels[std::size_t(nivel)] = padre;
    return levels;
}

} // namespace

qint64 Copia(Base &base, Nivel nivel, qint64 id, qint64 padre) {
    const sql::DeNivel &level = sql::Niveles[int(nivel)];
    Ejecuta(base, proyecto, level.copia, id, padre ? Enlace(padre) : Enlace());
    const qint64 copy = UltimoId(base);
    Ejecuta(base, proyecto, level.copiaObjetos, id, copy);
    if (nivel != Nivel::Paramento)
        for (const qint64 child : ids(base, level.hijos, id))
            Copia(base, Nivel(int(nivel) + 1), child, copy);
    return copy;
}

void Mueve(Base &base, Nivel nivel, qint64 id, qint64 padre) {
    Ejecuta(base, proyecto, sql::Niveles[int(nivel)].mueve, id, padre);
}

void Reordena(Base &base, Nivel nivel, qint64 id, qint64 lugar) {
    const sql::DeNivel &level = sql::Niveles[int(nivel)];
    std::vector<qint64> order = ids(base, level.hermanos, id);
    const auto from = std::ranges::find(order, id), to = std::ranges::find(order, lugar);
    if (to == order.end()) return;
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    for (std::size_t i = 0; i < order.size(); ++i)
        Ejecuta(base, proyecto, level.orden, order[i], qint64(i) + 1);
}

qint64 CopiaObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre) {
    const auto level = lugar(nivel, padre);
    Ejecuta(base, proyecto, sql::CopiaObjeto, id, level[0], level[1], level[2], level[3]);
    return UltimoId(base);
}

void MueveObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre) {
    const auto level = lugar(nivel, padre);
    Ejecuta(base, proyecto, sql::MueveObjeto, id, level[0], level[1], level[2], level[3]);
}

qint64 CopiaRecintoTipo(Base &base, qint64 tipo, qint64 planta) {
    const std::optional<Recinto> type = Lee<Recinto>(base, Lado::General, tipo);
    if (!type) return 0;
    Recinto room = *type;
    room.IdRecinto = 0;
    room.IdPlanta = planta;
    room.Unidades = 1;
    room.Superficie = room.Al = 0;
    const qint64 id = GuardaRecinto(base, room);

    const auto face = [&](const QString &name, const QString &quality, Medida Lo, Medida Al, Medida Ax) {
        if (!quality.isNull())
            GuardaParamento(base,
                            {.IdRecinto = id, .Lo = Lo, .Al = Al, .Ax = Ax, .TextoCorto = name, .Calidad = quality});
    };
    face("Vert.", type->CalidadV, 0, 0, {});
    face(textos::Suelo, type->CalidadS, {}, {}, 0);
    face(textos::Techo, type->CalidadT, {}, {}, 0);
    std::vector<Objeto> objects;
    for (Consulta query(base, Lado::General, sql::ObjetosDeRecinto, tipo); query.siguienteFila();)
        objects.push_back({.IdRecinto = id,
                           .Unidades = query.valor<double>(1),
                           .Texto = query.valor<QString>(3),
                           .Calidad = query.valor<QString>(2)});
    for (const Objeto &object : objects)
        if (!object.Calidad.isNull()) GuardaObjeto(base, object);
    return id;
}

} // namespace medicion
