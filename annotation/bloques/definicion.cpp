/*
 * Turns selected entities into the contents of a block and judges or invents names for it. The
 * entities are copies, so a preview can ask for them as often as it likes without changing the
 * drawing. The name checks build on each other: a valid block name must first be a valid file
 * name.
 */
#include "bloques/definicion.h"

#include "bloques.h"
#include "caras_muro.h"
#include "figuras.h"
#include "traduccion.h"

using namespace engine;

std::vector<Entity> EntidadesBloque(const Document &documento, std::span<const Id> ids, const Definicion &definicion) {
    std::vector<Entity> entidades;
    for (const Id id : ids)
        if (const EntityPtr entidad = documento.find(id)) entidades.push_back(*entidad);
    for (Entity &entidad : entidades)
        if (EsRellenoZonaBorrado(entidad) && !entidad.properties().has(etiqueta::ZonaBorrado))
            entidad.editProperties([](Properties &p) { p.add(etiqueta::ZonaBorrado, QString(" ")); });
    NormalizaEntidadesBloque(documento, entidades, definicion.porBloque);
    // The two sizes are put on the first entity alone, on behalf of the whole block.
    if (definicion.carpinteria && !entidades.empty())
        entidades.front().editProperties([&](Properties &p) {
            p.set({"AHUECO", Property::Real, definicion.carpinteria->first});
            p.set({"ECERCO", Property::Real, definicion.carpinteria->second});
        });
    return entidades;
}

bool ValeDeFichero(const QString &nombre) {
    return !nombre.trimmed().isEmpty() && std::ranges::none_of(nombre, [](QChar letra) {
        return letra.unicode() < 32 || QStringView(u"\\/:*?\"<>|").contains(letra);
    });
}

bool NombreBloqueValido(const QString &nombre) {
    // In capitals or not: "Varko1" is refused too.
    return ValeDeFichero(nombre) && !nombre.startsWith("VARKO", Qt::CaseInsensitive);
}

QString NombreBloqueLibre(const Document &documento) {
    // Gaps are filled: with "Nuevo1" and "Nuevo3" taken, it gives "Nuevo2".
    for (int n = 1;; ++n)
        if (const QString nombre = Traduce("Nuevo") + QString::number(n); !documento.blocks().find(nombre))
            return nombre;
}
