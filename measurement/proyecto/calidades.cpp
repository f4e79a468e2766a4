#include "calidades.h"

#include "ajustes.h"
#include "carpinteria.h"
#include "claves.h"
#include "consultas.h"

#include <QRegularExpression>

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

qint64 clave(const Paramento &face) {
    return face.IdParamento;
}
qint64 clave(const Objeto &object) {
    return object.IdObjeto;
}

struct Tamanno {
    Medida Objeto::*suyo;
    Medida Calidad::*comun;
    bool Calidad::*propio;
};
constexpr Tamanno tamannos[] = {{&Objeto::Lo, &Calidad::Lo, &Calidad::LoPropia},
                                {&Objeto::Al, &Calidad::Al, &Calidad::AlPropia}};

// Those that the drawn openings of a quality have.
std::vector<double> distintos(Base &base, qint64 quality, const Tamanno &size) {
    std::vector<double> all;
    for (Consulta row(base, proyecto, sql::MedidasDeObjetos, quality); row.sigue();) {
        const Objeto one{.Lo = row.da<Medida>(0), .Al = row.da<Medida>(1)};
        const Medida own = one.*size.suyo;
        if (own && std::ranges::none_of(all, [&](double other) { return SameFloat(other, *own); })) all.push_back(*own);
    }
    return all;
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
Calidad nuevaPara(Base &base, const Objeto &object) {
    Calidad quality{.Codigo = object.Calidad,
                    .Texto = object.Texto,
                    .Lo = object.Lo,
                    .Al = object.Al,
                    .LoPropia = !object.Lo,
                    .AlPropia = !object.Al};
    // By another name it is still as large, and still deducted.
    const bool deducted =
        !object.IdObjeto && object.Unidades < 0 && !object.NombreBloque.isEmpty(); // one of another layer
    if (const auto old = Lee<Calidad>(base, proyecto,
                                      deducted ? CalidadBloque(base, object.NombreBloque).IdCalidad.value_or(0)
                                               : Dato<qint64>(base, proyecto, sql::HuecoDeObjeto, object.IdObjeto))) {
        for (const auto &[_, size, typed] : tamannos)
            if ((*old).*size && ((*old).*typed || !(quality.*size)))
                quality.*size = (*old).*size, quality.*typed = true;
        quality.La = old->La;
        quality.Inferior = old->Inferior;
        quality.Hueco = true;
    }
    return quality;
}

// One for all objects of a block, where it has one.
CalidadDeBloque comun(Base &, const Paramento &) {
    return {};
}
CalidadDeBloque comun(Base &base, const Objeto &object) {
    return object.NombreBloque.isEmpty() ? CalidadDeBloque()
                                         : CalidadBloque(base, object.NombreBloque, object.Capa, object.Unidades < 0);
}

void mide(Paramento &) {}
void mide(Objeto &object) {
    if (object.Lo || object.Al || !object.NombreBloque.startsWith(u"VARKO_")) return;
    object.Al = (ajustes.*alturaDe(object.NombreBloque)).enMetros();
    // A length of 0 would make all else cost nothing.
    double width = Largo(LeeCarpinteria(object.NombreBloque));
    if (object.IdObjeto || width > 20) width = AnchoDeClave(object.NombreBloque); // what is made today has its size
    if (width > 0) object.Lo = width;
}

template <class Fila>
void pon(Base &base, Fila &row) {
    mide(row);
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
    pon(base, objeto);
}

qint64 CalidadDe(Base &base, Lado lado, const QString &codigo) {
    return Dato<qint64>(base, lado, sql::CalidadPorCodigo, codigo);
}

qint64 CalidadDe(Base &base, const QString &codigo, const QString &texto) {
    const qint64 id = CalidadDe(base, proyecto, codigo);
    return id ? id : GuardaCalidad(base, {.Codigo = codigo, .Texto = texto});
}

static CalidadDeBloque enCapa(Base &base, const QString &nombreBloque, const QString &capa) {
    CalidadDeBloque found;
    bool first = true;
    for (const QString &name : ClavesAntiguas(nombreBloque)) {
        for (Consulta query(base, proyecto, sql::CalidadesDeBloque, NombrePuertaNormalizado(name), capa);
             query.sigue();) {
            const CalidadDeBloque next{query.da<Enlace>(0), query.da<QString>(1)};
            if (std::exchange(first, false) || !next.Calidad.isNull())
                found = next;
            else if (next.IdCalidad != found.IdCalidad)
                found = {};
        }
        if (!first) break;
    }
    return found;
}

CalidadDeBloque CalidadBloque(Base &base, const QString &nombreBloque, const QString &capa, bool deducted) {
    const CalidadDeBloque own = enCapa(base, nombreBloque, capa);
    if (capa.isEmpty() || !own.Calidad.isNull() || (deducted && own.IdCalidad)) return own;
    const CalidadDeBloque any = enCapa(base, nombreBloque, {});
    if (any.Calidad.isNull()) return own.IdCalidad ? own : any;
    return deducted ? CalidadDeBloque() : any;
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
        IgualaMedidas(base, other);
        return other;
    }
    if (const auto before = Lee<Calidad>(base, proyecto, calidad.IdCalidad)) // emptied, each has its own again
        for (const Tamanno &size : tamannos)
            if (calidad.*size.comun != (*before).*size.comun)
                calidad.*size.propio = calidad.*size.comun || distintos(base, calidad.IdCalidad, size).size() < 2;
    calidad.IdClave = {};
    if (!calidad.Clave.isNull()) {
        qint64 key = ClaveDe(base, proyecto, calidad.Clave);
        if (!key && TraeClave(base, calidad.Clave, reemplazo)) key = ClaveDe(base, proyecto, calidad.Clave);
        if (key) calidad.IdClave = key;
    }
    return Escribe(base, proyecto, calidad);
}

static QString sinNumeros(QString text) {
    static const QRegularExpression number("\\d+");
    return text.remove(number);
}

void IgualaMedidas(Base &base, qint64 id) {
    std::optional<Calidad> quality = Lee<Calidad>(base, proyecto, id);
    bool changed = false;
    for (const Tamanno &size : tamannos) {
        if (!quality || (*quality).*size.propio) continue;
        const std::vector<double> sizes = distintos(base, id, size);
        const Medida all = sizes.size() == 1 ? Medida(sizes[0]) : Medida();
        if (sizes.empty() || (*quality).*size.comun == all) continue;
        if (!all) {
            static const QRegularExpression one(": \\d.*"); // "Ventana: 1.500 m. …"
            Ejecuta(base, proyecto, sql::ReparteMedidas, id);
            if (Dato<bool>(base, proyecto, sql::TextoDeObjeto, id, quality->Texto)) quality->Texto.remove(one);
        } else if (const auto text = Dato<QString>(base, proyecto, sql::TextoDeHueco, id);
                   sinNumeros(text) == sinNumeros(quality->Texto)) {
            quality->Texto = text; // of an opening that has gone
        }
        (*quality).*size.comun = all;
        changed = true;
    }
    if (changed) Escribe(base, proyecto, *quality);
}

bool SePuedeBorrarCalidad(Base &base, qint64 id) {
    return !Dato<int>(base, Lado::Proyecto, sql::UsosDeCalidad, id);
}

} // namespace medicion
