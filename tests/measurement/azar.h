// Chance changes to a small project, as a user makes them.
#pragma once

#include "casa.h"
#include "consultas.h"
#include "copias.h"
#include "partidas.h"

#include <random>

namespace azar {

using namespace medicion;

// The seed is fixed and the generator is defined by the standard, so a run gives the same changes
// each time and a failure can be repeated. Taking the remainder keeps this true with any library,
// unlike the standard distributions.
struct Azar {
    std::mt19937 random{7};
    // Gives 0 to n - 1; n must be above zero, since it divides.
    int operator()(int n) { return int(random() % unsigned(n)); }
    template <class T>
    T de(const std::vector<T> &from) {
        // The list must not be empty, for the same reason.
        return from[std::size_t(operator()(int(from.size())))];
    }
    // From 0 to 4.99 in steps of a hundredth, so zero sizes come up too.
    double medida() { return (*this)(500) / 100.0; }
    // One in six is null, which means no code.
    QString codigo() { return de(std::vector<QString>{"MUR", "MUR2", "P1", "P2", "SUE", QString()}); }
};

// Changes one thing somewhere. Gives its name.
inline QString cambia(Base &base, Azar &azar) {
    // The argument only carries the type. The result is a copy of a row, so a change counts only
    // once it is saved, and it is empty when the table is.
    const auto fila = [&]<class T>(T) -> std::optional<T> {
        const std::vector<T> rows = LeeTodo<T>(base, Lado::Proyecto);
        return rows.empty() ? std::optional<T>() : azar.de(rows);
    };
    constexpr Lado proyecto = Lado::Proyecto;
    // Sixteen equal chances: faces have two of them, and the default is reached only by 15.
    switch (azar(16)) {
    case 0:
        if (auto row = fila(Planta())) row->Al = azar.medida(), row->Unidades = azar(4), GuardaPlanta(base, *row);
        return "floor";
    case 1:
        if (auto row = fila(Recinto()))
            row->Al = azar.medida(), row->Superficie = azar.medida(), GuardaRecinto(base, *row);
        return "room";
    case 2:
    case 3:
        if (auto row = fila(Paramento()))
            row->Lo = azar.medida(), row->Calidad = azar.codigo(), GuardaParamento(base, *row);
        return "face";
    case 4:
        // Units run from -2 to 2, so openings, objects and zero all occur.
        if (auto row = fila(Objeto()))
            row->Unidades = azar(5) - 2, row->Calidad = azar.codigo(), GuardaObjeto(base, *row);
        return "object";
    case 5:
        if (auto row = fila(Calidad())) row->Lo = azar.medida(), row->Al = azar.medida(), GuardaCalidad(base, *row);
        return "quality";
    case 6:
        if (auto row = fila(Calidad()))
            row->Codigo = azar.codigo(), row->Clave = azar(2) ? "ENF" : "OTRA", GuardaCalidad(base, *row);
        return "quality's codes";
    case 7:
        // The commas fix the order of the draws, which the same sequence depends on. The
        // percentage goes up to 159, past the whole, and the units may be missing.
        if (auto row = fila(ClaveDesc()))
            row->Lo = azar.medida(), row->OperadorAl = azar(2) ? "K" : "*", row->Ud = azar.de<Medida>({1, 2, 1.25, {}}),
            row->OperadorUd = azar.de<QString>({"*", "*", "+", "K"}), row->HuecosTotal = azar.medida() / 4,
            row->HuecosPtje = azar(160), row->Inferior = azar.medida() / 4, GuardaClaveDesc(base, proyecto, *row);
        return "key line";
    case 8:
        // Needs at least one key in the project, as de() can't choose from none.
        GuardaClaveDesc(
            base, proyecto,
            {.IdClave = azar.de(LeeTodo<Clave>(base, proyecto)).IdClave, .Referencia = azar(2) ? "E01" : "E02"});
        return "new key line";
    case 9:
        if (auto row = fila(ClaveDesc()); row && azar(2)) Borra<ClaveDesc>(base, proyecto, row->IdClaveDesc);
        return "key line deleted";
    case 10:
        if (auto row = fila(Partida())) row->Precio1 = azar.medida(), GuardaPartida(base, proyecto, *row);
        return "price";
    case 11:
        // Without a row, or when the draw is 0, an item is made instead, and only if its reference
        // is still free.
        if (auto row = fila(Partida()); row && azar(2))
            Borra<Partida>(base, proyecto, row->IdPartida);
        else if (const QString code = azar(2) ? "E01" : "E02"; // the user can't type one that is there
                 !Dato<qint64>(base, proyecto, sql::PartidaPorReferencia, code))
            GuardaPartida(base, proyecto, {.IdCapitulo = 1, .Referencia = code, .Precio1 = 5});
        return "item made or deleted";
    case 12:
        // Turns 1 into 0 and 0 into 1, so the openings of that letter change sides each time.
        Ejecuta(base, proyecto, "UPDATE @CalidadesIndices SET Huecos=1-Huecos WHERE Letra=?1", azar(2) ? "P" : "M");
        return "letter";
    case 13:
        // Copies stop at nine rooms; otherwise a long run would keep growing the project.
        if (auto row = fila(Recinto()); row && LeeTodo<Recinto>(base, proyecto).size() < 9)
            Copia(base, Nivel::Recinto, row->IdRecinto);
        return "copy";
    case 14:
        if (auto row = fila(Objeto()))
            MueveObjeto(base, row->IdObjeto, Nivel::Paramento, azar.de(LeeTodo<Paramento>(base, proyecto)).IdParamento);
        return "object moved";
    default:
        // Half the time an object goes, and otherwise an opening is added, so their number stays
        // about level. Adding needs at least one face.
        if (auto row = fila(Objeto()); row && azar(2))
            Borra<Objeto>(base, proyecto, row->IdObjeto);
        else
            GuardaObjeto(base, {.IdParamento = azar.de(LeeTodo<Paramento>(base, proyecto)).IdParamento,
                                .Unidades = -1,
                                .Calidad = "P1"});
        return "object made or deleted";
    }
}

} // namespace azar
