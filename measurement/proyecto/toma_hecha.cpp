/*
 * Takes back and brings again the rooms, faces and objects of one go. The constructor and termina
 * note the last key of each table, and the keys between the two belong to it. quita copies those
 * rows and their dependents into the members and then deletes them; devuelve writes from these
 * copies, so it has something to restore only after quita.
 */
#include "toma_hecha.h"

#include "calidades.h"
#include "consultas.h"

#include <unordered_set>

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;
// The order is that of hecho, and quita uses the fixed indexes 0, 1 and 2 for them.
constexpr const char *hechas[] = {Recinto::Tabla, Paramento::Tabla, Objeto::Tabla};

qint64 ultima(Base &base, const char *tabla) {
    return Dato<qint64>(base, proyecto, sql::UltimaClave, tabla);
}

using Ids = std::unordered_set<qint64>;
bool esta(const Ids &ids, const Enlace &id) {
    return id && ids.contains(*id);
}

template <class T, class Condicion>
std::vector<T> filas(Base &base, Condicion vale) {
    std::vector<T> todas = LeeTodo<T>(base, proyecto);
    std::erase_if(todas, [&](const T &fila) { return !vale(fila); });
    return todas;
}

template <class T>
void borra(Base &base, const std::vector<T> &filas) {
    for (const T &fila : filas)
        Borra<T>(base, proyecto, tablas::id(fila));
}

template <class T>
bool hay(Base &base, const Enlace &id) {
    return id && Lee<T>(base, proyecto, *id);
}

} // namespace

TomaHecha::TomaHecha(Base &base) {
    // Both ends start equal, so nothing belongs to the range until termina. With a last key of 40
    // before and 45 after, tiene accepts 41 to 45.
    for (std::size_t i = 0; i < hecho.size(); ++i)
        hecho[i].tras = hecho[i].hasta = ultima(base, hechas[i]);
}

void TomaHecha::termina(Base &base) {
    for (std::size_t i = 0; i < hecho.size(); ++i)
        hecho[i].hasta = ultima(base, hechas[i]);
}

void TomaHecha::quita(Base &base) {
    Ids salas, caras, usadas;
    // Each filter also notes the ids it accepts, and the next one looks them up. So rooms come
    // before faces and faces before objects; otherwise what was added later to a room would be
    // missed.
    recintos = filas<Recinto>(
        base, [&](const Recinto &r) { return hecho[0].tiene(r.IdRecinto) && salas.insert(r.IdRecinto).second; });
    paramentos = filas<Paramento>(base, [&](const Paramento &p) {
        return (hecho[1].tiene(p.IdParamento) || esta(salas, p.IdRecinto)) && caras.insert(p.IdParamento).second;
    });
    objetos = filas<Objeto>(base, [&](const Objeto &o) {
        return hecho[2].tiene(o.IdObjeto) || esta(salas, o.IdRecinto) || esta(caras, o.IdParamento);
    });
    for (const Paramento &paramento : paramentos)
        usadas.insert(paramento.IdCalidad.value_or(0));
    for (const Objeto &objeto : objetos)
        usadas.insert(objeto.IdCalidad.value_or(0));
    // Qualities are copied while they still exist. They are not deleted here.
    calidades = filas<Calidad>(base, [&](const Calidad &c) { return usadas.contains(c.IdCalidad); });
    borra(base, objetos);
    borra(base, paramentos);
    borra(base, recintos);
}

// Parents come before children, because each hay looks for a row that may just have been put back.
// A room whose storey is gone is skipped, and its faces then find no room and are skipped too.
void TomaHecha::devuelve(Base &base) {
    Nuevas<Calidad> calidad(base, proyecto);
    for (const Calidad &una : calidades) // private ones went with what had them
        if (!hay<Calidad>(base, una.IdCalidad) && !CalidadDe(base, proyecto, una.Codigo)) calidad(una);
    Nuevas<Recinto> recinto(base, proyecto);
    for (const Recinto &uno : recintos)
        if (hay<Planta>(base, uno.IdPlanta)) recinto(uno);
    Nuevas<Paramento> paramento(base, proyecto);
    for (const Paramento &uno : paramentos)
        if (hay<Recinto>(base, uno.IdRecinto)) paramento(uno);
    Nuevas<Objeto> objeto(base, proyecto);
    for (const Objeto &uno : objetos)
        if (hay<Recinto>(base, uno.IdRecinto) || hay<Paramento>(base, uno.IdParamento)) objeto(uno);
}

} // namespace medicion
