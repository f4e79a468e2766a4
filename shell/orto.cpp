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
void anguloHV(TForm1 &dibujo) {
    const auto angulo = PideAnguloEnPantalla(*dibujo.MotorDibujo);
    if (!angulo) return;
    if (GiraLoColgado(*angulo)) return;
    cambia(dibujo, [&](Settings &valores) {
        valores.orthoAngle = *angulo;
        valores.ortho = true;
    });
}

} // namespace

void PonModoHV(TForm1 &dibujo, bool activo) {
    cambia(dibujo, [&](Settings &valores) { valores.ortho = activo; });
}

void PonAnguloOrto(TForm1 &dibujo, double radianes) {
    cambia(dibujo, [&](Settings &valores) { valores.orthoAngle = radianes; });
}

void OrtoDesdePuntero(TForm1 &dibujo) {
    if (const auto direccion = DireccionBajo(*dibujo.MotorDibujo, dibujo.MotorDibujo->pointer()))
        PonAnguloOrto(dibujo, *direccion);
    else
        PonModoHV(dibujo, !dibujo.documento().settings().ortho);
}

void RegistraOrto(Registro &registro) {
    registro.orden(comando::HV, anguloHV, {.modo = Rasgos::Transparente});
    // The next run begins with the mode that this one ends with.
    registro.antesDeSalir.push_back([] {
        if (const TForm1 *dibujo = FIni->dibujoActivo()) ajustes.ModoOrto = dibujo->documento().settings().ortho;
        return true;
    });
}
