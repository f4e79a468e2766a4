// The command POLIGONO: a regular polygon or a rectangle of given sides, placed as often as the user likes.
#include "ordenes.h"

#include "caras_muro.h"
#include "colocacion.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "textos.h"
#include "traduccion.h"
#include "ui_poligono.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

struct PoligonoRegular {
    int lados = 3;
    bool porRadio = false; // `medida` is that of the circle through the corners, else a side
    Longitud medida = 1.0_m;
    Longitud segunda{}; // other side of a rectangle; 0: a square
};
PoligonoRegular ultimo; // as the user left it
bool autorrotacion = false;

// About the origin, from the top; a rectangle from its upper left corner.
Polyline contornoDe(const PoligonoRegular &p) {
    // Only a figure given by its side takes this branch. Sides 4 and 2 give corners from (-2, 1)
    // to (2, -1); four corners on a circle go on below and make a square that stands on one
    // corner.
    if (p.lados == 4 && !p.porRadio) {
        const double ancho = p.medida / 2, alto = (p.segunda > 0 ? p.segunda : p.medida) / 2;
        return curves::ring(std::array<Point, 4>{{{-ancho, alto}, {ancho, alto}, {ancho, -alto}, {-ancho, -alto}}});
    }
    // Half a side is the radius times the sine of pi / lados. A hexagon with side 1 has the radius
    // 0.5 / sin(30°) = 1.
    const double radio = p.porRadio ? double(p.medida) : p.medida / 2 / std::sin(pi / p.lados);
    std::vector<Point> esquinas;
    // The corners are spread evenly from a quarter turn on: a triangle has them at 90°, 210° and
    // 330°.
    for (int i = 0; i < p.lados; ++i)
        esquinas.push_back(polar({}, pi / 2 + 2 * pi * i / p.lados, radio));
    return curves::ring(esquinas);
}

// Fills the dialog from `ultimo` and writes back only when it is accepted, so a cancelled dialog
// changes neither `ultimo` nor `autorrotacion`.
bool pidePoligono() {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::Fpoligono>(dialogo);
    PreparaLongitudes(dialogo);
    // The second side counts only with four sides measured by their length. Otherwise it is set to
    // 0, so that no old value is stored with another polygon.
    const auto activaSegundoLado = [&] { // of a rectangle
        const bool rectangulo = ui.NladosEdit->value() == 4 && ui.lado->isChecked();
        if (!rectangulo) PonValorControl(ui.Dim2Edit, true, 0);
        ui.Dim2Edit->setEnabled(rectangulo);
        ui.LMedida2->setEnabled(rectangulo);
    };
    ui.NladosEdit->setValue(ultimo.lados);
    (ultimo.porRadio ? ui.radio : ui.lado)->setChecked(true);
    PonValorControl(ui.Dim1Edit, true, ultimo.medida);
    PonValorControl(ui.Dim2Edit, true, ultimo.segunda);
    ui.Autorot->setChecked(autorrotacion);
    // Called once by hand, because the signals are connected only after the fields have been
    // filled.
    activaSegundoLado();
    QObject::connect(ui.NladosEdit, &QSpinBox::valueChanged, &dialogo, activaSegundoLado);
    QObject::connect(ui.lado, &QRadioButton::toggled, &dialogo, activaSegundoLado);
    // Only 0 is turned down here. A negative measure passes and loses its sign below: -2 is stored
    // as 2.
    AceptaSi(dialogo, [&] {
        return Acepta(*ui.Dim1Edit, ValorControl(ui.Dim1Edit) != 0, Traduce("Una distancia mayor que 0"));
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
    ultimo = {ui.NladosEdit->value(), ui.radio->isChecked(), std::abs(ValorControl(ui.Dim1Edit)),
              std::abs(ValorControl(ui.Dim2Edit))};
    autorrotacion = ui.Autorot->isChecked();
    return true;
}

} // namespace

// Takes the measures of a drawn polygon over into `ultimo`, so the next dialog starts from them.
// It reads what MuestraPoligono writes, and the entity must carry the property etiqueta::Poligono.
void CaptaPoligono(const Entity &poligono) {
    const Properties &propiedades = poligono.properties();
    // A property that is not there counts as 0.
    const auto medida = [&](const char *nombre) {
        const Property *guardada = propiedades.find(QString(nombre));
        return guardada ? guardada->real() : 0;
    };
    const auto lados = static_cast<int>(propiedades.find(etiqueta::Poligono)->integer());
    // Fewer than three sides make no polygon, and `ultimo` then stays whole.
    if (std::abs(lados) < 3) return;
    ultimo.lados = std::abs(lados);
    // The sign tells how the polygon was measured: -6 is a hexagon by its radius, 6 one by its
    // side.
    ultimo.porRadio = lados < 0;
    // Without a usable first measure the earlier one is kept, whereas a missing second one becomes
    // 0, which means a square.
    if (medida("POLADO1") > 0) ultimo.medida = medida("POLADO1");
    ultimo.segunda = std::max(0.0, medida("POLADO2"));
}

void MuestraPoligono(TForm1 &dibujo) {
    if (!pidePoligono()) return;
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    // The outline is computed once about the origin; each place only transforms it.
    const Polyline contorno = contornoDe(ultimo);
    Mano &mano = EmpiezaColocacion();
    // Serves the preview and the final polygon alike, so both get the same placement. Layer and
    // colour matter to the preview only, as just the shape is passed on when adding.
    const auto situado = [&](Point punto) {
        const Placement donde = autorrotacion ? Arrimado(vista, punto, mano) : EnMano(punto, mano);
        return Entity{.layer = documento.current().layer,
                      .color = documento.current().color,
                      .shape = curves::transformed(contorno, donde.transform())};
    };
    const Colgado colgado{.indicacion = textos::IndiquePunto,
                          .muestra = [&](Point aqui) { return Dibujo{.nuevo = {situado(aqui)}}; }};
    while (const auto punto = PideLugar(dibujo, colgado, mano)) {
        // Adding the outline and writing its properties make one step, so an undo does not leave a
        // polygon without its measures.
        Undo paso(documento);
        const Id nuevo = documento.add(situado(*punto).shape);
        documento.change(nuevo, [](Entity &entidad) {
            entidad.editProperties([](Properties &p) {
                p.add(etiqueta::Poligono, ultimo.porRadio ? -ultimo.lados : ultimo.lados);
                p.add("POLADO1", ultimo.medida);
                p.add("POLADO2", ultimo.segunda);
            });
        });
        paso.commit();
    }
}
