#include "orto.h"

#include "ajustes.h"
#include "colocacion.h"
#include "comandos.h"
#include "orientacion.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void cambia(TForm1 &dibujo, const std::function<void(Settings &)> &edicion) {
    dibujo.documento().changeSettings(edicion);
    dibujo.MotorDibujo->refreshInput();
}

// The direction of two picked points becomes horizontal, or that of the text or block on the pointer.
void pideAngulo(TForm1 &dibujo) {
    const auto angulo = PideAnguloEnPantalla(*dibujo.MotorDibujo);
    if (!angulo) return;
    if (GiraLoColgado(*angulo)) return;
    PonAnguloOrto(dibujo, *angulo);
    PonModoHV(dibujo, true);
}

} // namespace

void PonModoHV(TForm1 &dibujo, bool activo) {
    cambia(dibujo, [&](Settings &valores) { valores.ortho = activo; });
}

void PonAnguloOrto(TForm1 &dibujo, double radianes) {
    cambia(dibujo, [&](Settings &valores) { valores.orthoAngle = radianes; });
}

void OrtoDesdePuntero(TForm1 &dibujo) {
    const Point aqui = [&] { // where it is, and not where the mode would take the next point
        const SinOrto libre(dibujo.documento());
        return dibujo.MotorDibujo->pointer();
    }();
    if (const auto direccion = DireccionBajo(*dibujo.MotorDibujo, aqui))
        PonAnguloOrto(dibujo, *direccion);
    else
        PonModoHV(dibujo, !dibujo.documento().settings().ortho);
}

void RegistraOrto(Registro &registro) {
    registro.orden(comando::HV, pideAngulo, {.modo = Rasgos::Transparente});
    // The next run begins with the mode that this one ends with.
    registro.antesDeSalir.push_back([] {
        if (const TForm1 *dibujo = FIni->dibujoActivo()) ajustes.ModoOrto = dibujo->documento().settings().ortho;
        return true;
    });
}
