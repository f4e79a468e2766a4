#include "calidades.h"

#include "ajustes.h"
#include "carpinteria.h"
#include "claves.h"
#include "consultas.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

qint64 clave(const Paramento &face) {
    return face.IdParamento;
}
qint64 clave(const Objeto &object) {
    return object.IdObjeto;
}

// What reaches the floor is as high as a door.
Longitud Ajustes::*alturaDe(const QString &joinery) {
    const Carpinteria piece = LeeCarpinteria(joinery);
    const auto *window = std::get_if<Ventana>(&piece);
    const TipoCarpinteria *kind = TipoDe(joinery);
    return kind && kind->altura && !(window && window->tipo == 3) ? kind->altura : &Ajustes::AlturaPuertas;
}

// What a new quality begins with: a private one is found by the place of its face, one of an opening has its size.
Calidad nuevaPara(Base &base, const Paramento &face) {
    Calidad quality{.Codigo = face.Calidad, .Texto = face.Texto};
    if (!quality.Codigo.isNull()) return quality;
    QStringList place;
    if (Consulta query(base, proyecto, sql::SitioDeParamento, face.IdRecinto); query.sigue())
        place = {query.da<QString>(0), query.da<QString>(1), query.da<QString>(2)};
    quality.Texto = (place += face.TextoCorto).join(u' ');
    return quality;
}
Calidad nuevaPara(Base &, const Objeto &object) {
    return {.Codigo = object.Calidad, .Texto = object.Texto, .Lo = object.Lo, .Al = object.Al};
}

// One for all objects of a block, where it has one.
CalidadDeBloque comun(Base &, const Paramento &) {
    return {};
}
CalidadDeBloque comun(Base &base, const Objeto &object) {
    return object.NombreBloque.isEmpty() ? CalidadDeBloque() : CalidadBloque(base, object.NombreBloque);
}

template <class Fila>
void pon(Base &base, Fila &row) {
    row.Calidad = row.Calidad.trimmed();
    if (row.Calidad.isEmpty()) row.Calidad = QString();
    const std::optional<Fila> before = Lee<Fila>(base, proyecto, clave(row));
    std::optional<Calidad> quality;
    if (!row.Calidad.isNull()) {
        quality = Lee<Calidad>(base, proyecto, CalidadDe(base, proyecto, row.Calidad));
        if (quality && row.Texto.trimmed().isEmpty()) row.Texto = quality->Texto;
        if (!quality && before && !before->Calidad.isNull() &&
            Dato<int>(base, proyecto, sql::UsosDeCalidad, before->IdCalidad) == 1) { // its only one gets another name
            quality = Lee<Calidad>(base, proyecto, *before->IdCalidad);
            quality->Codigo = row.Calidad;
            Escribe(base, proyecto, *quality);
        }
    } else if (!before || before->Calidad.isNull()) { // else the code was cleared
        quality = Lee<Calidad>(base, proyecto, row.IdCalidad.value_or(0));
        if (!quality) quality = Lee<Calidad>(base, proyecto, comun(base, row).IdCalidad.value_or(0));
    }
    if (!quality) {
        quality = nuevaPara(base, row);
        quality->IdCalidad = Escribe(base, proyecto, *quality);
    }
    row.IdCalidad = quality->IdCalidad;
    row.Calidad = quality->Codigo;
}

} // namespace

void PonCalidad(Base &base, Paramento &paramento) {
    pon(base, paramento);
}
void PonCalidad(Base &base, Objeto &objeto) {
    if (!objeto.Lo && !objeto.Al && objeto.NombreBloque.startsWith(u"VARKO_")) {
        objeto.Al = (ajustes.*alturaDe(objeto.NombreBloque)).enMetros();
        // A length of 0 would make all else cost nothing.
        if (const double width = Largo(LeeCarpinteria(objeto.NombreBloque)); width > 0) objeto.Lo = width;
    }
    pon(base, objeto);
}

qint64 CalidadDe(Base &base, Lado lado, const QString &codigo) {
    return Dato<qint64>(base, lado, sql::CalidadPorCodigo, codigo);
}

qint64 CalidadDe(Base &base, const QString &codigo, const QString &texto) {
    const qint64 id = CalidadDe(base, proyecto, codigo);
    return id ? id : GuardaCalidad(base, {.Codigo = codigo, .Texto = texto});
}

CalidadDeBloque CalidadBloque(Base &base, const QString &nombreBloque) {
    CalidadDeBloque found;
    bool first = true;
    for (Consulta query(base, proyecto, sql::CalidadesDeBloque, nombreBloque); query.sigue();) {
        const CalidadDeBloque next{query.da<Enlace>(0), query.da<QString>(1)};
        if (std::exchange(first, false) || !next.Calidad.isNull())
            found = next;
        else if (next.IdCalidad != found.IdCalidad)
            found = {};
    }
    return found;
}

qint64 GuardaCalidad(Base &base, Calidad calidad) {
    return GuardaCalidad(base, std::move(calidad), {});
}

qint64 GuardaCalidad(Base &base, Calidad calidad, const Reemplazo &reemplazo) {
    for (QString *code : {&calidad.Codigo, &calidad.Clave})
        *code = code->trimmed().isEmpty() ? QString() : code->trimmed();
    if (calidad.Codigo.isNull()) calidad.Codigo = calidad.Clave;

    if (const qint64 other = CalidadDe(base, proyecto, calidad.Codigo); other && other != calidad.IdCalidad) {
        for (const char *join : sql::UneCalidades)
            Ejecuta(base, proyecto, join, calidad.IdCalidad, other);
        if (calidad.IdCalidad) Borra<Calidad>(base, proyecto, calidad.IdCalidad);
        return other;
    }
    calidad.IdClave = {};
    if (!calidad.Clave.isNull()) {
        qint64 key = ClaveDe(base, proyecto, calidad.Clave);
        if (!key && TraeClave(base, calidad.Clave, reemplazo)) key = ClaveDe(base, proyecto, calidad.Clave);
        if (key) calidad.IdClave = key;
    }
    return Escribe(base, proyecto, calidad);
}

bool SePuedeBorrarCalidad(Base &base, qint64 id) {
    return !Dato<int>(base, Lado::Proyecto, sql::UsosDeCalidad, id);
}

} // namespace medicion
