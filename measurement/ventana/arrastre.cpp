#include "arrastre.h"

#include "calidades.h"
#include "cambios.h"
#include "copias.h"
#include "listas.h"
#include "traduccion.h"

namespace medicion {

namespace {

using Llegada = Rejilla::Llegada;
constexpr Lado proyecto = Lado::Proyecto, general = Lado::General;

// The place of that list among these, which stand in the order of the enumeration
template <class Valor>
std::optional<Valor> lugarEn(std::initializer_list<const char *> listas, QByteArrayView lista) {
    int lugar = 0;
    for (const char *una : listas) {
        if (lista == una) return Valor(lugar);
        ++lugar;
    }
    return {};
}
std::optional<Nivel> nivelDe(QByteArrayView lista) {
    return lugarEn<Nivel>({"T_Edificios", "T_Plantas", "T_Recintos", "T_Paramentos"}, lista);
}
std::optional<Nivel> nivelDeObjetos(QByteArrayView lista) {
    return lugarEn<Nivel>({"T_ObjetosEd", "T_ObjetosPl", "T_ObjetosRe", "T_ObjetosPa"}, lista);
}
std::optional<Lado> ladoDePartidas(QByteArrayView lista) {
    return lugarEn<Lado>({"P_T_Partidas", "G_T_Partidas"}, lista);
}

QString a(bool copia, const QString &nombre) {
    return (copia ? Traduce("Copiar a") : Traduce("Mover a")) + ' ' + nombre;
}
QString aqui(bool copia) {
    return copia ? Traduce("Copiar aquí") : Traduce("Mover aquí");
}

Llegada llegaObjeto(Base &base, const QString &texto, qint64 id, Nivel nivel, qint64 padre, bool copia) {
    return {texto, [=, &base] {
                return EnTransaccion(base, [&] {
                    if (copia)
                        CopiaObjeto(base, id, nivel, padre);
                    else
                        MueveObjeto(base, id, nivel, padre);
                });
            }};
}

// A type of rooms becomes a room.
Llegada llegaRecintoTipo(Base &base, Listas &listas, qint64 tipo, qint64 planta) {
    return {Traduce("Recinto nuevo"), [=, &base, &listas] {
                qint64 nuevo = 0;
                if (!EnTransaccion(base, [&] { nuevo = CopiaRecintoTipo(base, tipo, planta); })) return false;
                listas.T_Plantas.irA(planta);
                listas.T_Recintos.irA(nuevo);
                return true;
            }};
}

// A row of the tree over one of the level above it goes below that; over one of its own level it takes its place.
std::optional<Llegada> llegaRama(Base &base, Listas &listas, Nivel suyo, qint64 id, Nivel nivel, qint64 sobre,
                                 const QString &nombre, bool copia) {
    Registros *const niveles[] = {&listas.T_Edificios, &listas.T_Plantas, &listas.T_Recintos, &listas.T_Paramentos};
    Registros &suya = *niveles[int(suyo)];
    const bool debajo = int(suyo) == int(nivel) + 1;
    if (!debajo && (suyo != nivel || (!copia && id == sobre))) return {};
    const qint64 padre = debajo ? sobre : suya.padre();
    return Llegada{debajo ? a(copia, nombre) : aqui(copia), [=, &base, &suya] {
                       qint64 llevada = id;
                       const bool hecho = EnTransaccion(base, [&] {
                           if (copia)
                               llevada = Copia(base, suyo, id, padre);
                           else if (debajo)
                               Mueve(base, suyo, id, padre);
                           if (!debajo) Reordena(base, suyo, llevada, sobre);
                       });
                       if (hecho) suya.irA(llevada); // what was dragged is the current row then
                       return hecho;
                   }};
}

std::optional<Llegada> enArbol(Base &base, Listas &listas, Registros &destino, int fila, const QByteArray &origen,
                               qint64 id, bool ctrl) {
    const Nivel nivel = *nivelDe(destino.definicion().nombre);
    const qint64 sobre = fila < 0 ? 0 : destino.id(fila);
    if (origen == "G_T_Recintos") {
        qint64 planta = 0;
        if (nivel == Nivel::Planta) planta = sobre;
        if (nivel == Nivel::Recinto) planta = listas.T_Plantas.actual();
        if (!ctrl || !planta) return {};
        return llegaRecintoTipo(base, listas, id, planta);
    }
    if (!sobre) return {};
    const QString nombre = destino.valor(fila, "TextoCorto").toString();
    if (nivelDeObjetos(origen)) return llegaObjeto(base, a(ctrl, nombre), id, nivel, sobre, ctrl);
    if (const auto suyo = nivelDe(origen)) return llegaRama(base, listas, *suyo, id, nivel, sobre, nombre, ctrl);
    return {};
}

std::optional<Llegada> enObjetos(Base &base, Registros &destino, const QByteArray &origen, qint64 id, bool ctrl) {
    const qint64 padre = destino.padre();
    if (!nivelDeObjetos(origen) || !padre || (origen == destino.definicion().nombre && !ctrl)) return {};
    return llegaObjeto(base, aqui(ctrl), id, *nivelDeObjetos(destino.definicion().nombre), padre, ctrl);
}

// An item is dropped on what belongs to that side. One of the price base comes into the project before, and the user is
// asked what it may overwrite there.
Llegada llegaPartida(Base &base, Listas &listas, const QString &texto, Lado lado, qint64 id, Lado hacia,
                     const std::function<void(const Partida &)> &accion) {
    return {texto, [=, &base, &listas] {
                const auto partida = Lee<Partida>(base, lado, id);
                if (!partida) return false;
                Reemplazo respuestas;
                if (lado != hacia && listas.pregunta)
                    respuestas = PreguntaPartida(base, partida->Referencia, listas.pregunta);
                return EnTransaccion(base, [&] {
                    if (lado != hacia) TraePartida(base, partida->Referencia, respuestas);
                    accion(*partida);
                });
            }};
}

// A quality gets the key that is dropped on it, or that of another quality.
std::optional<Llegada> enCalidades(Base &base, Listas &listas, int fila, const QByteArray &origen, qint64 id) {
    Registros &calidades = listas.P_T_Calidades;
    const qint64 calidad = fila < 0 ? 0 : calidades.id(fila);
    if (!calidad) return {};
    const QString texto = Traduce("Calidad para") + ' ' + calidades.valor(fila, "Calidad").toString();
    if (const auto lado = ladoDePartidas(origen)) // it gets a key of its own, which measures that item alone
        return llegaPartida(base, listas, texto, *lado, id, proyecto, [=, &base](const Partida &partida) {
            Calidad cambiada = *Lee<Calidad>(base, proyecto, calidad);
            cambiada.Clave = NuevaClavePara(base, partida);
            GuardaCalidad(base, cambiada);
        });

    QString codigo;
    if (origen == "P_T_Calidades" && id != calidad)
        codigo = Lee<Calidad>(base, proyecto, id).value_or(Calidad()).Clave;
    else if (const auto lado = lugarEn<Lado>({"P_T_Claves", "G_T_Claves"}, origen))
        codigo = Lee<Clave>(base, *lado, id).value_or(Clave()).Codigo;
    if (codigo.isEmpty()) return {};
    return Llegada{texto, [=, &base, &listas] {
                       if (origen == "G_T_Claves" && listas.pregunta && ClaveDe(base, proyecto, codigo))
                           if (const auto respuestas = PreguntaClave(base, codigo, listas.pregunta))
                               if (!EnTransaccion(base, [&] { TraeClave(base, codigo, *respuestas); })) return false;
                       listas.P_T_Calidades.irA(calidad);
                       return listas.P_T_Calidades.ponValor(listas.P_T_Calidades.filaActual(), "Clave", codigo);
                   }};
}

std::optional<Llegada> enLineasClave(Base &base, Listas &listas, Registros &destino, const QByteArray &origen,
                                     qint64 id) {
    const auto lado = ladoDePartidas(origen);
    const Lado suyo = destino.definicion().lado;
    const qint64 clave = destino.padre();
    if (!lado || !clave || (suyo == general && lado == proyecto)) return {};
    return llegaPartida(base, listas, Traduce("Añadir partida"), *lado, id, suyo, [=, &base](const Partida &partida) {
        GuardaClaveDesc(base, suyo, {.IdClave = clave, .Referencia = partida.Referencia});
    });
}

} // namespace

std::optional<Llegada> PlaneaArrastre(Base &base, Listas &listas, Registros &destino, int fila,
                                      const QByteArray &origen, qint64 id, bool ctrl) {
    const QByteArrayView lista = destino.definicion().nombre;
    if (nivelDe(lista)) return enArbol(base, listas, destino, fila, origen, id, ctrl);
    if (nivelDeObjetos(lista)) return enObjetos(base, destino, origen, id, ctrl);
    if (!ctrl) return {};
    if (lista == "P_T_Calidades") return enCalidades(base, listas, fila, origen, id);
    if (lista == "P_T_ClavesDesc" || lista == "G_T_ClavesDesc") return enLineasClave(base, listas, destino, origen, id);
    return {};
}

} // namespace medicion
