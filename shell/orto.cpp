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

const QString anguloHV = QStringLiteral("ANGULOHV");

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

// What was given in a view stays with it and is saved.
void guardaAngulo(Document &documento, double radianes) {
    const WithoutUndo callado(documento);
    const auto pon = [&](Properties &propiedades) { propiedades.set({anguloHV, Property::Real, radianes}); };
    if (const Id ventana = documento.activeViewport())
        documento.change(ventana, [&](Entity &entidad) { entidad.editProperties(pon); });
    else
        documento.change(documento.activeLayout(), [&](Layout &presentacion) { pon(presentacion.properties); });
}

void sigueVista(TForm1 &dibujo) {
    const auto vista = [&dibujo] {
        return std::pair(dibujo.documento().activeLayout(), dibujo.documento().activeViewport());
    };
    QObject::connect(&dibujo, &TForm1::tablasCambiadas, &dibujo, [&dibujo, vista, antes = vista()]() mutable {
        if (std::exchange(antes, vista()) == vista()) return;
        cambia(dibujo, [&](Settings &valores) { valores.orthoAngle = AnguloOrtoDeVista(dibujo); });
    });
}

} // namespace

void PonModoHV(TForm1 &dibujo, bool activo) {
    cambia(dibujo, [&](Settings &valores) { valores.ortho = activo; });
}

double AnguloOrtoDeVista(const TForm1 &dibujo) {
    const Document &documento = dibujo.documento();
    const Id ventana = documento.activeViewport();
    const Property *dado =
        (ventana ? documento[ventana].properties() : documento.layouts()[documento.activeLayout()].properties)
            .find(anguloHV);
    return dado ? dado->real() : std::remainder(-dibujo.MotorDibujo->camera().rotation, 2 * pi);
}

void PonAnguloOrto(TForm1 &dibujo, double radianes) {
    guardaAngulo(dibujo.documento(), radianes);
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
    registro.dibujoCreado += sigueVista;
    registro.orden(comando::HV, pideAngulo, {.modo = Rasgos::Transparente});
    // The next run begins with the mode that this one ends with.
    registro.antesDeSalir.push_back([] {
        if (const TForm1 *dibujo = FIni->dibujoActivo()) ajustes.ModoOrto = dibujo->documento().settings().ortho;
        return true;
    });
}
