// The menu of the drawing's real unit.
#include "unidades_dibujo.h"

#include "aplica_ajustes.h"
#include "informe_lectura.h"
#include "registro.h"
#include "unidad_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>

namespace {

constexpr int cuantas = 5; // feet and inches are no unit of a drawing

void muestraUnidad() {
    for (int unidad = 0; unidad < cuantas; ++unidad)
        FIni->accion(QString("Uni%1").arg(unidad))->setChecked(unidad == ajustes.UnidadesReales);
}

} // namespace

void RegistraUnidadesDibujo(Registro &registro) {
    for (int unidad = 0; unidad < cuantas; ++unidad)
        registro.accion(QString("Uni%1").arg(unidad),
                        [unidad](TForm1 &dibujo) {
                            Ajustes nuevos = ajustes;
                            nuevos.UnidadesReales = unidad;
                            const bool otra = unidad != ajustes.UnidadesReales;
                            AplicaAjustes(dibujo, nuevos);
                            muestraUnidad();
                            const engine::Document &documento = dibujo.documento();
                            if (!otra || documento.entities(documento.model()).empty()) return;
                            dibujo.documento().setModified(true); // all that it holds is as large as he says
                            dibujo.setWindowModified(true);
                            InformaDeTamano(documento, 1);
                        },
                        {.modo = Rasgos::Directo});
    registro.dibujoActivado += [](TForm1 &dibujo) {
        AdoptaUnidad(dibujo);
        muestraUnidad();
    };
    // A saved drawing names its unit, also one that came without: the user has worked in it.
    registro.antesDeGuardar += [](engine::Document &copia) { PonUnidad(copia, UnidadDe(copia), true); };
}
