// Object snaps.
#include "aproximacion.h"

#include "acciones.h"
#include "ajustes.h"
#include "comandos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>
#include <numeric>

namespace {

constexpr std::uint32_t automatico =
    engine::SnapIntersection | engine::SnapPoint | engine::SnapNearest | engine::SnapMiddle | engine::SnapEnd;
constexpr Aproximacion tabla[] = {{comando::AproximaFinal, engine::SnapEnd, "CBFinal"},
                                  {comando::AproximaMedio, engine::SnapMiddle, "CbMedio"},
                                  {comando::AproximaCentro, engine::SnapCentre, "CbCentro"},
                                  {comando::AproximaInsercion, engine::SnapInsertion, "CbInsercion"},
                                  {comando::AproximaPerpendicular, engine::SnapPerpendicular, "CbPerpendicular"},
                                  {comando::AproximaCercano, engine::SnapNearest, "CBCerca"},
                                  {comando::AproximaPunto, engine::SnapPoint, "CBPunto"},
                                  {comando::AproximaCuadrante, engine::SnapQuadrant, "CbCuadrante"},
                                  {comando::AproximaTangente, engine::SnapTangent, "Cbtangente"},
                                  {comando::AproximaInterseccion, engine::SnapIntersection, "CBInterseccion"}};
static_assert(std::accumulate(std::begin(tabla), std::end(tabla), 0u, [](std::uint32_t todas, const Aproximacion &una) {
                  return todas | una.modo;
              }) == engine::allSnaps);

void ponModo(TForm1 &dibujo, std::uint32_t modo) {
    dibujo.documento().changeSettings([modo](engine::Settings &valores) { valores.snaps = modo; });
    dibujo.MotorDibujo->refreshInput();
}

void ponFija(TForm1 &dibujo, std::uint32_t modo) { // for this drawing and for new ones
    ponModo(dibujo, modo);
    ajustes.Aproximacion = static_cast<int>(modo);
}

// While a command asks, the snap holds for the next point alone. False when none does.
bool fuerza(TForm1 &dibujo, std::uint32_t modo) {
    if (!dibujo.MotorDibujo->asking()) return false;
    if (!dibujo.aproximacionGuardada) dibujo.aproximacionGuardada = dibujo.documento().settings().snaps;
    ponModo(dibujo, modo);
    return true;
}

void botonesAproximacion(const TForm1 &dibujo) {
    const std::uint32_t modo = dibujo.documento().settings().snaps;
    for (const Aproximacion &una : tabla)
        FIni->accion(BuscaAccion(una.numero)->nombre)->setChecked(modo & una.modo);
    FIni->accion("AccNinguno")->setChecked(modo == engine::SnapNone);
}

QString nombre(engine::Snap aproximacion) {
    for (const Aproximacion &una : tabla)
        if (una.modo == aproximacion) return Traduce(QString::fromUtf8(BuscaAccion(una.numero)->texto));
    return {};
}

} // namespace

std::span<const Aproximacion> TablaAproximaciones() {
    return tabla;
}

void RegistraAproximaciones(Registro &registro) {
    const auto orden = [&](int numero, std::function<void(TForm1 &)> hace) {
        registro.orden(numero, std::move(hace), {.modo = Rasgos::Directo});
    };
    for (const Aproximacion &una : tabla)
        orden(una.numero, [&una](TForm1 &dibujo) {
            if (!fuerza(dibujo, una.modo)) ponFija(dibujo, dibujo.documento().settings().snaps ^ una.modo);
        });
    orden(comando::AproximaNinguno, [](TForm1 &dibujo) {
        if (!fuerza(dibujo, engine::SnapNone)) ponFija(dibujo, engine::SnapNone);
    });
    orden(comando::AproximaAuto, [](TForm1 &dibujo) {
        if (!dibujo.MotorDibujo->asking()) ponFija(dibujo, automatico);
    });
    registro.dibujoActivado += botonesAproximacion;
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(&dibujo, &TForm1::ajustesCambiados, &dibujo, [&dibujo] { botonesAproximacion(dibujo); });
        dibujo.MotorDibujo->changeLook([](engine::DrawingView::Look &look) { look.snapName = nombre; });
    };
}
