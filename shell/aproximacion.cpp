// Object snaps.
#include "aproximacion.h"

#include "acciones.h"
#include "ajustes.h"
#include "comandos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>

namespace {

struct Fila {
    int numero;
    std::uint32_t modo;
};
constexpr std::uint32_t automatico =
    engine::SnapIntersection | engine::SnapPoint | engine::SnapNearest | engine::SnapMiddle | engine::SnapEnd;
constexpr Fila tabla[] = {{comando::AproximaNinguno, engine::SnapNone},
                          {comando::AproximaCercano, engine::SnapNearest},
                          {comando::AproximaFinal, engine::SnapEnd},
                          {comando::AproximaMedio, engine::SnapMiddle},
                          {comando::AproximaCentro, engine::SnapCentre},
                          {comando::AproximaPerpendicular, engine::SnapPerpendicular},
                          {comando::AproximaTangente, engine::SnapTangent},
                          {comando::AproximaCuadrante, engine::SnapQuadrant},
                          {comando::AproximaInsercion, engine::SnapInsertion},
                          {comando::AproximaPunto, engine::SnapPoint},
                          {comando::AproximaInterseccion, engine::SnapIntersection},
                          {comando::AproximaAuto, automatico}};

void ponModo(TForm1 &dibujo, std::uint32_t modo) {
    dibujo.documento().changeSettings([modo](engine::Settings &valores) { valores.snaps = modo; });
    dibujo.MotorDibujo->refreshInput();
}

// With no command the tool switches its snap, for this drawing and for new ones. While one asks, only that snap holds
// for the next point.
void comandoForzar(TForm1 &dibujo, const Fila &fila) {
    const std::uint32_t ahora = dibujo.documento().settings().snaps;
    if (!dibujo.MotorDibujo->asking()) {
        const bool entero = fila.modo == engine::SnapNone || fila.numero == comando::AproximaAuto;
        ponModo(dibujo, entero ? fila.modo : ahora ^ fila.modo);
        ajustes.Aproximacion = static_cast<int>(dibujo.documento().settings().snaps);
    } else if (fila.numero != comando::AproximaAuto) {
        if (!dibujo.aproximacionGuardada) dibujo.aproximacionGuardada = ahora;
        ponModo(dibujo, fila.modo);
    }
}

void botonesAproximacion(const TForm1 &dibujo) {
    const std::uint32_t modo = dibujo.documento().settings().snaps;
    for (const Fila &fila : tabla)
        if (QAction *accion = FIni->accion(BuscaAccion(fila.numero)->nombre); accion->isCheckable())
            accion->setChecked(fila.modo ? modo & fila.modo : modo == engine::SnapNone);
}

QString nombre(engine::Snap aproximacion) {
    for (const Fila &fila : tabla)
        if (fila.modo == aproximacion) return Traduce(QString::fromUtf8(BuscaAccion(fila.numero)->texto));
    return {};
}

} // namespace

void RegistraAproximaciones(Registro &registro) {
    for (const Fila &fila : tabla)
        registro.orden(fila.numero, [&fila](TForm1 &dibujo) { comandoForzar(dibujo, fila); },
                       {.modo = Rasgos::Directo});
    registro.dibujoActivado += botonesAproximacion;
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(&dibujo, &TForm1::ajustesCambiados, &dibujo, [&dibujo] { botonesAproximacion(dibujo); });
        dibujo.MotorDibujo->changeLook([](engine::DrawingView::Look &look) { look.snapName = nombre; });
    };
}
