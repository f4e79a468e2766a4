// A small project: two equal houses with three equal rooms, one wall with a door in it.
#pragma once

#include "arbol.h"
#include "calidades.h"
#include "cambios.h"
#include "claves.h"

// The rows are made parents first, since each child stores the number its parent was given. Two
// buildings with three rooms each make every wall count six times.
struct Casa {
    explicit Casa(medicion::Base &base) {
        using namespace medicion;
        // Everything is saved in one transaction.
        EnTransaccion(base, [&] {
            constexpr Lado proyecto = Lado::Proyecto;
            capitulo = Escribe(base, proyecto, Capitulo{.Referencia = "01", .Texto = "Albañilería"});
            partida = Escribe(base, proyecto,
                              Partida{.IdCapitulo = capitulo,
                                      .Referencia = "E01",
                                      .Unidad = "m2",
                                      .TextoResumido = "Enfoscado",
                                      .Precio1 = 12});
            clave = GuardaClave(base, proyecto, {.Codigo = "ENF", .Texto = "Enfoscado"});
            // The reference differs in case from the item's E01 on purpose, as "mur" does below.
            // The door has 1.2 × 2.1 = 2.52, more than the 2 set here, so it is large enough to be
            // deducted.
            GuardaClaveDesc(base, proyecto, {.IdClave = clave, .Referencia = "e01", .HuecosTotal = 2});
            muro = GuardaCalidad(base, {.Codigo = "MUR", .Clave = "ENF"});
            puerta = GuardaCalidad(base, {.Codigo = "P1", .Texto = "Puerta", .Lo = 1.2, .Al = 2.1});
            // This marks the qualities under the letter P as openings, before the door is placed
            // in the wall.
            Ejecuta(base, proyecto, "UPDATE @CalidadesIndices SET Huecos=1 WHERE Letra='P'");
            edificio = GuardaEdificio(base, {.Unidades = 2, .TextoCorto = "Ed.1"});
            planta = GuardaPlanta(base, {.IdEdificio = edificio, .TextoCorto = "Pl.1"});
            recinto = GuardaRecinto(base, {.IdPlanta = planta, .Unidades = 3, .Al = 2.5, .TextoCorto = "Rec.1"});
            norte = GuardaParamento(base, {.IdRecinto = recinto, .Lo = 4.25, .TextoCorto = "Norte", .Calidad = "mur"});
            // The opening has no sizes of its own here; they stand in its quality P1.
            hueco = GuardaObjeto(base, {.IdParamento = norte, .Unidades = -1, .Calidad = "P1"});
        });
    }
    qint64 capitulo = 0, partida = 0, clave = 0, muro = 0, puerta = 0;
    qint64 edificio = 0, planta = 0, recinto = 0, norte = 0, hueco = 0;
};
