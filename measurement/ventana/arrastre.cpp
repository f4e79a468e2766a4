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

int lugarEn(std::initializer_list<const char *> nombres, QByteArrayView nombre) {
    int lugar = 0;
    for (const char *uno : nombres) {
        if (nombre == uno) return lugar;
        ++lugar;
    }
    return -1;
}
int nivelDe(QByteArrayView lista) {
    return lugarEn({"T_Edificios", "T_Plantas", "T_Recintos", "T_Paramentos"}, lista);
}
int nivelDeObjetos(QByteArrayView lista) {
    return lugarEn({"T_ObjetosEd", "T_ObjetosPl", "T_ObjetosRe", "T_ObjetosPa"}, lista);
}

QString a(bool copia, const QString &nombre) {
    return (copia ? Traduce("Copiar a") : Traduce("Mover a")) + ' ' + nombre;
}
QString aqui(bool copia) {
    return copia ? Traduce("Copiar aquí") : Traduce("Mover aquí");
}

std::optional<Llegada> enArbol(Base &base, Listas &listas, Registros &destino, int fila, const QByteArray &origen,
                               qint64 id, bool ctrl) {
    const int nivel = nivelDe(destino.definicion().nombre), suyo = nivelDe(origen);
    if (origen == "G_T_Recintos") { // a type of rooms becomes a room
        const qint64 planta = nivel == 2 ? listas.T_Plantas.actual() : nivel == 1 && fila >= 0 ? destino.id(fila) : 0;
        if (!ctrl || !planta) return {};
        return Llegada{Traduce("Recinto nuevo"), [&base, &listas, id, planta] {
                           qint64 nuevo = 0;
                           if (!EnTransaccion(base, [&] { nuevo = CopiaRecintoTipo(base, id, planta); })) return false;
                           listas.T_Plantas.irA(planta);
                           listas.T_Recintos.irA(nuevo);
                           return true;
                       }};
    }
    const qint64 sobre = fila < 0 ? 0 : destino.id(fila);
    if (!sobre) return {};
    const QString nombre = destino.valor(fila, "TextoCorto").toString();
    if (nivelDeObjetos(origen) >= 0)
        return Llegada{a(ctrl, nombre), [=, &base] {
                           return EnTransaccion(base, [&] {
                               ctrl ? void(CopiaObjeto(base, id, Nivel(nivel), sobre))
                                    : MueveObjeto(base, id, Nivel(nivel), sobre);
                           });
                       }};
    // What was dragged is the current row afterwards.
    const auto lleva = [&base, id](Registros &lista, const std::function<qint64()> &accion) {
        qint64 llevada = id;
        if (!EnTransaccion(base, [&] { llevada = accion(); })) return false;
        lista.irA(llevada);
        return true;
    };
    if (suyo == nivel + 1) {
        Registros &suya = suyo == 1 ? listas.T_Plantas : suyo == 2 ? listas.T_Recintos : listas.T_Paramentos;
        return Llegada{a(ctrl, nombre), [=, &base, &suya] {
                           return lleva(suya, [&] {
                               if (ctrl) return Copia(base, Nivel(suyo), id, sobre);
                               Mueve(base, Nivel(suyo), id, sobre);
                               return id;
                           });
                       }};
    }
    if (suyo != nivel || (!ctrl && id == sobre)) return {};
    return Llegada{aqui(ctrl), [=, &base, &destino, padre = destino.padre()] {
                       return lleva(destino, [&] {
                           const qint64 cual = ctrl ? Copia(base, Nivel(nivel), id, padre) : id;
                           Reordena(base, Nivel(nivel), cual, sobre);
                           return cual;
                       });
                   }};
}

std::optional<Llegada> enObjetos(Base &base, Registros &destino, const QByteArray &origen, qint64 id, bool ctrl) {
    const int nivel = nivelDeObjetos(destino.definicion().nombre);
    const qint64 padre = destino.padre();
    if (nivelDeObjetos(origen) < 0 || !padre || (origen == destino.definicion().nombre && !ctrl)) return {};
    return Llegada{aqui(ctrl), [=, &base] {
                       return EnTransaccion(base, [&] {
                           ctrl ? void(CopiaObjeto(base, id, Nivel(nivel), padre))
                                : MueveObjeto(base, id, Nivel(nivel), padre);
                       });
                   }};
}

// The item in the project, from the price base when it comes from there. What it would overwrite is asked first.
Reemplazo preguntaPartida(Base &base, const Listas &listas, const Partida &partida, Lado lado) {
    return lado == general && listas.pregunta ? PreguntaPartida(base, partida.Referencia, listas.pregunta)
                                              : Reemplazo();
}

// A quality gets the key of what is dropped on it; an item makes a key of its own.
std::optional<Llegada> enCalidades(Base &base, Listas &listas, int fila, const QByteArray &origen, qint64 id) {
    Registros &calidades = listas.P_T_Calidades;
    if (fila < 0 || !calidades.id(fila)) return {};
    const QString texto = Traduce("Calidad para") + ' ' + calidades.valor(fila, "Calidad").toString();
    const qint64 calidad = calidades.id(fila);
    if (const int lado = lugarEn({"P_T_Partidas", "G_T_Partidas"}, origen); lado >= 0)
        return Llegada{texto, [=, &base, &listas] {
                           const auto partida = Lee<Partida>(base, Lado(lado), id);
                           if (!partida) return false;
                           const Reemplazo respuestas = preguntaPartida(base, listas, *partida, Lado(lado));
                           return EnTransaccion(base, [&] {
                               if (Lado(lado) == general) TraePartida(base, partida->Referencia, respuestas);
                               Clave clave{.Codigo = "#", .Texto = partida->TextoResumido};
                               clave.IdClave = GuardaClave(base, proyecto, clave);
                               clave.Codigo = "# " + QString::number(clave.IdClave);
                               GuardaClave(base, proyecto, clave);
                               GuardaClaveDesc(base, proyecto,
                                               {.IdClave = clave.IdClave, .Referencia = partida->Referencia});
                               Calidad nueva = *Lee<Calidad>(base, proyecto, calidad);
                               nueva.Clave = clave.Codigo;
                               GuardaCalidad(base, nueva);
                           });
                       }};
    QString codigo;
    if (origen == "P_T_Calidades") {
        if (const auto otra = Lee<Calidad>(base, proyecto, id); otra && id != calidad) codigo = otra->Clave;
    } else if (const int lado = lugarEn({"P_T_Claves", "G_T_Claves"}, origen); lado >= 0) {
        if (const auto clave = Lee<Clave>(base, Lado(lado), id)) codigo = clave->Codigo;
    }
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
    const int lado = lugarEn({"P_T_Partidas", "G_T_Partidas"}, origen);
    const Lado suyo = destino.definicion().lado;
    const qint64 clave = destino.padre();
    if (lado < 0 || !clave || (suyo == general && Lado(lado) == proyecto)) return {};
    return Llegada{Traduce("Añadir partida"), [=, &base, &listas] {
                       const auto partida = Lee<Partida>(base, Lado(lado), id);
                       if (!partida) return false;
                       const bool trae = suyo == proyecto && Lado(lado) == general;
                       const Reemplazo respuestas =
                           trae ? preguntaPartida(base, listas, *partida, general) : Reemplazo();
                       return EnTransaccion(base, [&] {
                           if (trae) TraePartida(base, partida->Referencia, respuestas);
                           GuardaClaveDesc(base, suyo, {.IdClave = clave, .Referencia = partida->Referencia});
                       });
                   }};
}

} // namespace

std::optional<Llegada> PlaneaArrastre(Base &base, Listas &listas, Registros &destino, int fila,
                                      const QByteArray &origen, qint64 id, bool ctrl) {
    const QByteArrayView lista = destino.definicion().nombre;
    if (nivelDe(lista) >= 0) return enArbol(base, listas, destino, fila, origen, id, ctrl);
    if (nivelDeObjetos(lista) >= 0) return enObjetos(base, destino, origen, id, ctrl);
    if (!ctrl) return {};
    if (lista == "P_T_Calidades") return enCalidades(base, listas, fila, origen, id);
    if (lista == "P_T_ClavesDesc" || lista == "G_T_ClavesDesc") return enLineasClave(base, listas, destino, origen, id);
    return {};
}

} // namespace medicion
