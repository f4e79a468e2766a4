/*
 * Copies, moves and reorders rows of the four levels with one set of SQL texts, into which the
 * names of each level's table and fields are put. Copia goes down the levels by calling itself,
 * and uses Mueve to hang each copy on its new parent. CopiaRecintoTipo works otherwise: it reads a
 * type from the price base and builds a room by the saving functions of the tree.
 */
#include "copias.h"

#include "arbol.h"
#include "consultas.h"
#include "textos_medicion.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

// The entries of sql::Niveles must stand in the order of Nivel, as the level is the index. Only
// names are put in as text; values are passed apart.
QByteArray para(Nivel nivel, QByteArray text) {
    const auto &[tabla, clave, padre, datos] = sql::Niveles[int(nivel)];
    return text.replace("TABLA", tabla).replace("CLAVE", clave).replace("PADRE", padre).replace("DATOS", datos);
}

void ejecuta(Base &base, Nivel nivel, const char *text, const auto &...values) {
    Ejecuta(base, proyecto, para(nivel, text).constData(), values...);
}

// Read to the end before anything is returned, since the callers go on to write to the same
// tables.
std::vector<qint64> ids(Base &base, Nivel nivel, const char *text, qint64 of) {
    std::vector<qint64> found;
    for (Consulta query(base, proyecto, para(nivel, text).constData(), of); query.siguienteFila();)
        found.push_back(query.valor<qint64>(0));
    return found;
}

} // namespace

qint64 Copia(Base &base, Nivel nivel, qint64 id, qint64 padre) {
    ejecuta(base, nivel, sql::CopiaFila, id);
    // Must be asked before the next insert, or it would give the number of another row.
    const qint64 copy = UltimoId(base);
    if (padre) Mueve(base, nivel, copy, padre);
    ejecuta(base, nivel, sql::CopiaObjetos, id, copy);
    if (nivel == Nivel::Paramento) return copy;
    const Nivel below = Nivel(int(nivel) + 1);
    for (const qint64 child : ids(base, below, sql::Hijos, id))
        Copia(base, below, child, copy);
    return copy;
}

void Mueve(Base &base, Nivel nivel, qint64 id, qint64 padre) {
    ejecuta(base, nivel, sql::MueveFila, id, padre);
}

// With the list 5, 7, 9, 4, moving 5 to the place of 9 gives 7, 9, 5, 4; moving 4 to the place of
// 7 gives 5, 4, 7, 9. Then all get new positions from 1 on. If `lugar` isn't in the same list,
// nothing changes.
void Reordena(Base &base, Nivel nivel, qint64 id, qint64 lugar) {
    std::vector<qint64> order = ids(base, nivel, sql::Hermanos, id);
    const auto from = std::ranges::find(order, id), to = std::ranges::find(order, lugar);
    if (to == order.end()) return;
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    for (std::size_t i = 0; i < order.size(); ++i)
        ejecuta(base, nivel, sql::PonOrden, order[i], qint64(i) + 1);
}

qint64 CopiaObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre) {
    ejecuta(base, nivel, sql::CopiaObjeto, id, padre);
    return UltimoId(base);
}

void MueveObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre) {
    ejecuta(base, nivel, sql::MueveObjeto, id, padre);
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

    // A part without a quality gets no face. Zeros mark where the size goes: length and height for
    // the walls, Ax for floor and ceiling. The other measures stay unset.
    const auto face = [&](const QString &name, const QString &quality, Medida Lo, Medida Al, Medida Ax) {
        if (!quality.isNull())
            GuardaParamento(base,
                            {.IdRecinto = id, .Lo = Lo, .Al = Al, .Ax = Ax, .TextoCorto = name, .Calidad = quality});
    };
    face("Vert.", type->CalidadV, 0, 0, {});
    face(textos::Suelo, type->CalidadS, {}, {}, 0);
    face(textos::Techo, type->CalidadT, {}, {}, 0);
    for (Consulta object(base, Lado::General, sql::T_ObjetosRe, tipo); object.siguienteFila();)
        if (const QString quality = object.valor<QString>("Calidad"); !quality.isNull())
            GuardaObjeto(base, {.IdRecinto = id,
                                .Unidades = object.valor<double>("Unidades"),
                                .Texto = object.valor<QString>("Texto"),
                                .Calidad = quality});
    return id;
}

} // namespace medicion
