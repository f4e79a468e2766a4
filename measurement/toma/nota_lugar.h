// What the drawing notes of each place that was measured.
#pragma once

#include "lugares.h"

#include <QUrl>

#include <map>

namespace medicion {

struct Nota {
    static constexpr double preciso = 0.01; // metres
    // On the drawing, one for each place: "R 123 casa.dwg/77.12.Mesa,Silla|0 0 4.5 0 4.5 3|…", in metres. Of partitions
    // "…/77.12/MUROS|…" has their layers, too, and "…/77.12./*|…" is a room that no walls close, such as a porch.
    // "/=" comes last where no openings were wanted.
    inline static const QString etiqueta = "MEDIDO";
    inline static const QString noHuecos = "=";
    inline static const QString deMarca = "RECINTO"; // on what shows a place: the number of its room

    QString sennas{}; // the kind, the number, the file and what bounds it; empty: it is another property
    std::vector<engine::Loop> lazos{};

    explicit Nota(const engine::Property &propiedad);
    static bool es(const engine::Property &propiedad, Lugar::Clase clase) {
        return propiedad.tag == etiqueta && propiedad.text().startsWith(QChar(clase));
    }
    static std::int32_t marcaDe(const QString &sennas) { return sennas.section(' ', 1, 1).toInt(); }
    bool es(Lugar::Clase clase) const { return sennas.startsWith(QChar(clase)); }
    std::int32_t marca() const { return marcaDe(sennas); }
    QString nombre() const { return sennas.section(' ', 2).section('/', 0, 0); }
    QString linde() const { return sennas.section('/', 1, 1).section('.', 0, 0); } // empty in older drawings
    QString huella() const { return sennas.section('/', 1, 1).section('.', 1); }   // likewise
    QStringList objetos() const { // the blocks that stood in the room, each as often as it was there; likewise
        QStringList todos = huella().section('.', 1).split(',', Qt::SkipEmptyParts);
        for (QString &uno : todos)
            uno = QUrl::fromPercentEncoding(uno.toLatin1());
        return todos;
    }
    bool sinHuecos() const { return sennas.endsWith('/' + noHuecos); }
    bool abierto() const { return es(Lugar::Recinto) && !capas().isEmpty(); }
    bool esRecintoEn(engine::Point p) const;           // in metres
    bool tieneObjeto(const engine::Loop &marco) const; // measured by itself; likewise
    QStringList capas() const {
        QStringList todas = sennas.section('/', 2).split('/', Qt::SkipEmptyParts);
        todas.removeAll(noHuecos);
        for (QString &capa : todas)
            capa = QUrl::fromPercentEncoding(capa.toLatin1());
        return todas;
    }
};
// In the order of the drawing's properties. Read once, as each step asks for them; good until those change.
const std::vector<Nota> &NotasDe(const engine::Document &documento);
// Of what was measured there; hidden, it counts as well. Not what `cuenta` by now with another room.
bool QuedaAlgo(const engine::Document &documento, const Nota &escrita, const std::function<bool(const Nota &)> &cuenta);
QString TextoDeNota(const QString &sennas, const std::vector<engine::Loop> &lazos);
// Those that `cambia` says it has changed are written again.
void CambiaNotas(engine::Document &documento, const std::function<bool(Nota &)> &cambia);

std::vector<engine::Loop> EnMetros(const Lugar &lugar);
engine::Loop MarcoEnMetros(const engine::Document &documento, const engine::Entity &objeto);
// What stands free in a room is no part of it.
std::vector<engine::Loop> SinLoSuelto(std::vector<engine::Loop> lazos, bool deRecinto);
double AreaDe(const std::vector<engine::Loop> &lazos);
bool Iguales(const engine::Loop &uno, const engine::Loop &otro);                        // to a hair
bool Cierra(const engine::Document &documento, const std::vector<engine::Loop> &lazos); // whether that is a whole room
QString EnCentimetros(double metros);
// What is measured there: "12.Mesa,Silla" of a room, a number of its walls with their openings, and what stands in it;
// "12" of partitions. Where along its wall a door stands makes no difference. Empty: of objects, which are told one by
// one.
QString HuellaDe(const engine::Document &documento, Lugar::Clase clase, const std::vector<engine::Loop> &lazos);
struct Sigue {
    bool muros = false, todo = false; // with their openings; with what stands in the room
};
Sigue ComoSeMidio(const engine::Document &documento, const Nota &escrita);
const Nota *NotaDe(const engine::Document &documento, Lugar::Clase clase, std::int32_t marca); // null: none
std::multimap<std::int32_t, engine::Id> Marcas(const engine::Document &documento); // what shows the places, by rooms

} // namespace medicion
