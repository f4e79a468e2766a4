// Every list of the measurement that a user sees, linked to each other and with what the user may do in them.
#pragma once

#include "claves.h"
#include "registros.h"

namespace medicion {

// P_ and T_ are the project's, G_ those of the price base. Grids that show the same list share its current row.
struct Listas {
    explicit Listas(Base &base);
    // From then on only the lists of that page of the window are read after each change.
    void enPagina(int pagina);

    // Page "Medición"
    Registros T_Edificios, T_Plantas, T_Recintos, T_Paramentos;
    Registros T_ObjetosEd, T_ObjetosPl, T_ObjetosRe, T_ObjetosPa;
    Registros G_T_Recintos, G_T_ObjetosRe; // types of rooms

    // Page "Calidades". The letters ("…I") decide what the lists below them show.
    Registros P_T_CalidadesI, P_T_Calidades, P_T_ClavesI, P_T_Claves, P_T_ClavesDesc;
    Registros G_T_ClavesI, G_T_Claves, G_T_ClavesDesc;
    Registros UbicacionCal, UbicacionClave; // where the current quality or key is used

    // Page "Presupuesto"
    Registros P_T_Capitulos, P_T_Partidas, T_PartidasMedi, T_Datos_Generales;
    Registros G_T_Capitulos, G_T_Partidas; // the first shows the chapters of cuelgaDe(chapter), 0: the top ones

    Registros T_Asignaciones; // references for things of the drawing

    // Codes and texts to choose from
    Registros P_Referencias, G_Referencias;

    // Asked when a quality gets a key that comes from the price base. Without it nothing is overwritten.
    Pregunta pregunta;
    QString ClaveActual; // of the quality or key that was current last
};

} // namespace medicion
