/*
 * Keeps faces and objects linked to the quality that their code names. PonCalidad completes a row
 * in memory and writes only the quality, so its caller has to write the row afterwards.
 * GuardaCalidad saves a quality itself, or merges it into the one that already has its code.
 */
#include "calidades.h"

#include "consultas.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

// What a new quality begins with: a private one is found by the place of its face, one of an opening has its size.
Calidad nuevaPara(Base &base, const Paramento &face) {
    Calidad quality{.Codigo = face.Calidad, .Texto = face.Texto};
    if (!quality.Codigo.isNull()) return quality;
    QStringList place;
    if (Consulta query(base, proyecto, sql::SitioDeParamento, face.IdRecinto); query.siguienteFila())
        place = {query.valor<QString>(0), query.valor<QString>(1), query.valor<QString>(2)};
    // Without a stored place the text is just the short name of the face.
    quality.Texto = (place += face.TextoCorto).join(u' ');
    return quality;
}
Calidad nuevaPara(Base &, const Objeto &object) {
    return {.Codigo = object.Calidad, .Texto = object.Texto, .Lo = object.Lo, .Al = object.Al};
}

} // namespace

template <class Fila>
void PonCalidad(Base &base, Fila &row) {
    row.Calidad = row.Calidad.trimmed();
    // Null is what the tests below take for "no code", so blanks must end as null.
    if (row.Calidad.isEmpty()) row.Calidad = QString();
    const std::optional<Fila> before = Lee<Fila>(base, proyecto, tablas::id(row));
    std::optional<Calidad> quality;
    if (!row.Calidad.isNull()) {
        quality = Lee<Calidad>(base, proyecto, CalidadDe(base, proyecto, row.Calidad));
        if (quality && row.Texto.trimmed().isEmpty()) row.Texto = quality->Texto;
        // A code that doesn't exist yet renames the old quality if this row alone uses it. With
        // two users the other one keeps the old code, and a new quality is made below.
        if (!quality && before && !before->Calidad.isNull() &&
            Dato<int>(base, proyecto, sql::UsosDeCalidad, before->IdCalidad) == 1) { // its only one gets another name
            quality = Lee<Calidad>(base, proyecto, *before->IdCalidad);
            quality->Codigo = row.Calidad;
            Escribe(base, proyecto, *quality);
        }
    } else if (!before || before->Calidad.isNull()) { // else the code was cleared
        quality = Lee<Calidad>(base, proyecto, row.IdCalidad.value_or(0));
        if constexpr (std::is_same_v<Fila, Objeto>)
            if (!quality)
                quality =
                    Lee<Calidad>(base, proyecto, Dato<qint64>(base, proyecto, sql::CalidadDeBloque, row.NombreBloque));
    }
    if (!quality) {
        quality = nuevaPara(base, row);
        quality->IdCalidad = Escribe(base, proyecto, *quality);
    }
    row.IdCalidad = quality->IdCalidad;
    // Taken back from the quality, because one found through the block may bring a code that the
    // row lacked.
    row.Calidad = quality->Codigo;
}

// The body of the template is visible only here, so another kind of row needs its own line to
// link.
template void PonCalidad(Base &, Paramento &);
template void PonCalidad(Base &, Objeto &);

qint64 CalidadDe(Base &base, Lado lado, const QString &codigo) {
    return Dato<qint64>(base, lado, sql::CalidadPorCodigo, codigo);
}

qint64 GuardaCalidad(Base &base, Calidad calidad, const Reemplazo &reemplazo) {
    for (QString *code : {&calidad.Codigo, &calidad.Clave})
        *code = code->trimmed().isEmpty() ? QString() : code->trimmed();
    if (calidad.Codigo.isNull()) calidad.Codigo = calidad.Clave;

    // On a merge the other fields of calidad are dropped, and the quality that had the code stays
    // as it was stored. The links are moved before the old one is deleted. A new quality has key
    // 0, so there is nothing to delete.
    if (const qint64 other = CalidadDe(base, proyecto, calidad.Codigo); other && other != calidad.IdCalidad) {
        for (const char *join : sql::UneCalidades)
            Ejecuta(base, proyecto, join, calidad.IdCalidad, other);
        if (calidad.IdCalidad) Borra<Calidad>(base, proyecto, calidad.IdCalidad);
        return other;
    }
    // Goes before the lookup of IdClave, which can find a key from the price base only once it has
    // been brought in.
    TraeClave(base, calidad.Clave, reemplazo);
    calidad.IdClave = Dato<Enlace>(base, proyecto, sql::ClavePorCodigo, calidad.Clave);
    return Escribe(base, proyecto, calidad);
}

bool SePuedeBorrarCalidad(Base &base, qint64 id) {
    return !Dato<int>(base, Lado::Proyecto, sql::UsosDeCalidad, id);
}

} // namespace medicion
