// What was taken off a drawing at one go: it can be taken back, and brought again as it was.
#pragma once

#include "anteriores.h"

namespace medicion {

// Made before the first row is written, and finished after the last one.
class TomaHecha {
public:
    TomaHecha() = default; // of nothing
    // `vacia`: a room that is measured anew with that tool, in the place that its "Marca" names. What this had measured
    // there goes when all is written, so that the new rows find their references, and comes back when this is taken
    // back. `sobran`: other rooms that go.
    TomaHecha(Base &base, QChar herramienta, const Recinto &vacia, const std::vector<Recinto> &sobran);
    void termina(Base &base, const QString &medido); // what the rows say of it

    // With all that hangs on it. What the user has changed since then stays: empty, or the name of such a room. Inside
    // Haz, both.
    QString quita(Base &base);
    void devuelve(Base &base); // but for what has lost its place

private:
    struct Tramo { // of keys
        qint64 tras = 0, hasta = 0;
        bool tiene(qint64 id) const { return id > tras && id <= hasta; }
    };
    struct Filas {
        std::vector<Recinto> recintos{};
        std::vector<Paramento> paramentos{};
        std::vector<Objeto> objetos{};
        bool operator==(const Filas &) const = default;
    };
    Filas suyas(Base &base) const; // as they are now, with what hangs on them
    std::array<Tramo, 3> hecho{};  // rooms, faces, objects
    qint64 calidades = 0;          // the last one that was there before
    struct Fuera {                 // of the measurement, with the private qualities that go with it
        Filas filas{};
        std::vector<Calidad> calidades{};
    };
    static Fuera conCalidades(Base &base, const Filas &filas);
    static Fuera saca(Base &base, const Filas &filas);
    static void pone(Base &base, const Fuera &fuera);
    struct Sala { // the room that is measured anew
        QString nombre{};
        Medida area{};
        QString linde{};
        Enlace marca{}, toma{};
    };
    Sala lee(Base &base) const;
    void cambia(Base &base, const Sala &de, const Sala &a) const; // but for what the user has changed since then
    void cambiaEscritos(Base &base);                              // from the old faces to the new ones
    void conservaReferencias(Base &base);                         // of openings, as the user calls them in this room
    void conservaFilas(Base &base, const std::map<Enlace, Enlace> &caras) const;
    void separaOtrasReferencias(Base &base, const Objeto &objeto, Enlace cara) const;
    void conservaEscritas(Base &base, std::vector<Objeto> nuevas, std::vector<Objeto> todas,
                          const std::map<Enlace, Enlace> &caras) const;
    Anteriores viejas{};
    Filas sobrantes{};
    Filas tomadas{};
    Fuera quitadas{}, anteriores{};
    bool sigue = true; // it never went
    qint64 deNuevo = 0;
    Sala antes{}, despues{};
};

} // namespace medicion
