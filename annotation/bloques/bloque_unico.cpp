// BLOQUEUNICO: inserts get a block of their own each, which can be changed without the others. MODIFBLOQUE is no more.
#include "ordenes_anotacion.h"

#include "avisos.h"
#include "comandos.h"
#include "elementos_activos.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void convierteBloqueUnico(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    const auto antes = documento.version();
    Undo paso(documento);
    for (const Id id : ids) {
        const auto *insercion = documento[id].as<Insert>();
        // The names of openings and pillars say their sizes.
        if (!insercion || ClaseDe(documento, documento[id]) != Clase::Bloques) continue;
        const BlockId comun = insercion->block;
        const QString nombre = documento.blocks()[comun].name;
        int n = 1;
        while (documento.blocks().find(nombre + QString("#%1").arg(n)))
            ++n;
        const BlockId suyo = documento.copyBlock(comun, nombre + QString("#%1").arg(n));
        documento.change(id, [suyo](Entity &entidad) { entidad.as<Insert>()->block = suyo; });
    }
    paso.commit();
    if (!ids.empty() && documento.version() == antes)
        FIni->AnadeHistorial(Traduce("Entre lo seleccionado no hay bloques"));
}

} // namespace

void RegistraBloqueUnico(Registro &registro) {
    registro.orden(comando::BloqueUnico, convierteBloqueUnico);
    registro.orden(comando::ModificaBloque, [](TForm1 &) { Avisa(Traduce("Función desactivada")); });
}
