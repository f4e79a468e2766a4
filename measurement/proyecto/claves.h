// Keys ("Calidad" on the screen): how what has a quality is measured, each line by an item. And how keys and items come
// from the price base into the project. All of it inside EnTransaccion, but for the questions.
#pragma once

#include "tablas.h"

#include <QSet>

namespace medicion {

// Without a code it gets the letter and its number: "M17".
qint64 GuardaClave(Base &base, Lado lado, Clave clave, QChar letra = u'A');
// One of the project for a single item of it. Gives its code: "# 17".
QString NuevaClavePara(Base &base, const Partida &partida);
// An item that the project lacks comes from the price base.
qint64 GuardaClaveDesc(Base &base, Lado lado, const ClaveDesc &linea);
qint64 ClaveDe(Base &base, Lado lado, const QString &codigo); // 0: none
bool SePuedeBorrarClave(Base &base, Lado lado, qint64 id);    // not while a quality names it

// ---- From the price base --------------------------------------------------------------------------------------------

// What may be overwritten in the project. What isn't there yet comes in any case.
struct Reemplazo {
    bool clave = false;
    QSet<QString> partidas; // codes in capitals
};

// The questions, asked before EnTransaccion. The text is complete; the last two tell whether "Sí a todo" and "No a
// todo" are offered.
enum class Respuesta { Si, No, SiATodo, NoATodo };
using Pregunta = std::function<Respuesta(const QString &texto, bool siATodo, bool noATodo)>;

// Nothing: the key is in the project and stays as it is.
std::optional<Reemplazo> PreguntaClave(Base &base, const QString &clave, const Pregunta &pregunta);
Reemplazo PreguntaPartida(Base &base, const QString &referencia, const Pregunta &pregunta);

bool TraeClave(Base &base, const QString &clave, const Reemplazo &reemplazo); // false: the price base has none
// Gives the item in the project, under the chapter that the price base marks for projects; 0: there is none anywhere.
qint64 TraePartida(Base &base, const QString &referencia, const Reemplazo &reemplazo = {});

} // namespace medicion
