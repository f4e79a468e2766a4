// The modes of the wall tools, and the check of walls.
#include "herramientas_muros.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "comandos.h"
#include "registro.h"
#include "textos_programa.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>

namespace {

void muestraModos() { // at the menu items
    FIni->accion("TBModoparticiones")->setChecked(ajustes.ModoParticiones);
    FIni->accion("TBParticionesaejes")->setChecked(ajustes.ParticionesAEjes);
    FIni->accion("TBCaraesquina")->setChecked(ajustes.CambioAutomaticoCara);
}

// On the axis a wall has both faces.
void cambia(bool Ajustes::*modo) {
    ajustes.*modo = !(ajustes.*modo);
    if (modo == &Ajustes::ParticionesAEjes && ajustes.ParticionesAEjes) ajustes.ModoParticiones = true;
    if (modo == &Ajustes::ModoParticiones && !ajustes.ModoParticiones) ajustes.ParticionesAEjes = false;
    muestraModos();
    if (FIni->ejecutor.comandoActual() == comando::Muro) FIni->ejecutor.boton(comando::Nada);
}

// Whichever face is pointed at, both are shown.
void compruebaParticiones(TForm1 &dibujo) {
    const engine::Document &documento = dibujo.documento();
    engine::EntityPrompt pide{.prompt = textos::IndiqueLinea};
    pide.filter.locked = false;
    while (const auto elegida = dibujo.MotorDibujo->askEntity(pide)) {
        const engine::Entity &cara = documento[elegida->id];
        const engine::EntityPtr pareja = EsCaraMuro(cara) ? EntidadEnlazada(documento, cara) : nullptr;
        dibujo.MotorDibujo->setHighlight(pareja ? std::vector{cara.id, pareja->id} : std::vector<engine::Id>());
    }
    dibujo.MotorDibujo->setHighlight({});
}

} // namespace

void RegistraModosParticiones(Registro &registro) {
    for (const auto &[nombre, modo] : {std::pair{"TBModoparticiones", &Ajustes::ModoParticiones},
                                       {"TBParticionesaejes", &Ajustes::ParticionesAEjes},
                                       {"TBCaraesquina", &Ajustes::CambioAutomaticoCara}})
        registro.accion(nombre, [modo](TForm1 &) { cambia(modo); }, {.modo = Rasgos::Directo});
    registro.accion("Compruebamuro", compruebaParticiones);
    registro.dibujoActivado += [](TForm1 &) { muestraModos(); };
    registro.valoresCambiados += muestraModos;
}
