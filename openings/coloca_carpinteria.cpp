// The command CARPINTERIA: doors, windows, wardrobes and the user's own joinery go into walls. While one hangs on the
// pointer it is shown as it will be, the gap in the wall included; a click off a wall turns it over.
#include "ordenes_carpinteria.h"

#include "ajustes.h"
#include "comandos.h"
#include "elige_carpinteria.h"
#include "plan_hueco.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void colocarCarpinteria(TForm1 &dibujo, const AjustesCarpinteria &pieza) {
    const DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const auto hay = [&] { // an undo may have taken the user's block away
        return pieza.pagina != AjustesCarpinteria::Usuario || CarpinteriaPropia(documento, pieza.usuario.pieza.nombre);
    };
    Mano mano;
    const Colgado colgado{
        .indicacion = textos::IndiquePunto,
        .muestra =
            [&](Point aqui) { return MuestraHueco(documento, PlaneaHueco(vista, pieza, aqui, mano), aqui, mano); },
        .teclas = false,
        .snaps = SnapNone};
    while (const auto punto = PideLugar(dibujo, colgado, mano)) {
        if (!hay()) return;
        const PlanHueco plan = PlaneaHueco(vista, pieza, *punto, mano);
        if (plan.hueco)
            CreaCarpinteria(documento, plan);
        else if (plan.muro)
            FIni->AnadeHistorial(Traduce("En ese sitio del muro no cabe"));
        mano.espejo = plan.hueco ? plan.hueco->bloque.xScale < 0 : !mano.espejo;
    }
}

// The user's last choice. The leaf widths are kept in the settings, for the next run of the program.
AjustesCarpinteria &elegida() {
    static AjustesCarpinteria ultima = [] {
        AjustesCarpinteria primera;
        primera.puerta.hoja1 = ajustes.HojaPuerta1;
        primera.puerta.hoja2 = ajustes.HojaPuerta2;
        primera.armario.hoja = ajustes.HojaArmario;
        return primera;
    }();
    return ultima;
}
void recuerdaHojas() {
    ajustes.HojaPuerta1 = elegida().puerta.hoja1;
    ajustes.HojaPuerta2 = elegida().puerta.hoja2;
    ajustes.HojaArmario = elegida().armario.hoja;
}

} // namespace

void AbreCarpinterias(TForm1 &dibujo) {
    if (const std::vector<Id> &marcadas = dibujo.MotorDibujo->grips(); marcadas.size() == 1)
        CaptaCarpinteria(dibujo.documento(), marcadas.front());
    while (EligeCarpinteria(dibujo, elegida())) {
        recuerdaHojas();
        if (!elegida().modifica) return colocarCarpinteria(dibujo, elegida());
        ModificaCarpinterias(dibujo, elegida());
    }
    dibujo.MotorDibujo->setGrips({}); // a double click had selected the opening: that is no choice for the next command
}

void DejaDeColocarApagadas(TForm1 &dibujo) {
    if (FIni->ejecutor.comandoActual() == comando::Carpinteria && !dibujo.elementosActivos[ClaseDe(elegida().pagina)])
        FIni->ejecutor.boton(comando::Nada);
}

bool CaptaCarpinteria(const Document &documento, Id id) {
    const EntityPtr entidad = documento.find(id);
    const Insert *abertura = entidad ? entidad->as<Insert>() : nullptr;
    return abertura && Capta(elegida(), documento, *abertura);
}
