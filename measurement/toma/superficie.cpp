// SUPERFICIE: the areas of rooms and figures as texts in the drawing, and the sum of such texts.
#include "ordenes_toma.h"

#include "ajustes.h"
#include "avisos.h"
#include "caras_muro.h"
#include "comandos.h"
#include "dialogo.h"
#include "geometry/curves.h"
#include "propiedades/colores.h"
#include "propiedades/textos_nuevos.h"
#include "registro.h"
#include "seleccion.h"
#include "texto_colgado.h"
#include "texto_superficie.h"
#include "textos_medicion.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_superficies.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

struct AjustesSuperficie {
    enum Modo { Recinto, Puntos, Sumar } modo = Recinto;
    bool conserva = true, util = false, autorrotacion = false;
    Color comprobacion = 0;
} ultimos; // as the user left them

bool pide(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::Fsuperfici>(dialogo);

    const std::array modos{ui.Recinto, ui.Puntos, ui.RBSumar};
    modos[ultimos.modo]->setChecked(true);
    ui.CBConservar->setChecked(ultimos.conserva);
    ui.CBUtil->setChecked(ultimos.util);
    ui.CheckAutorot->setChecked(ultimos.autorrotacion);
    ui.CBZBorrado->setChecked(textosNuevos.borradoZona);
    for (QCheckBox *casilla : {ui.CBConservar, ui.CBUtil}) {
        casilla->setEnabled(ui.RBSumar->isChecked());
        QObject::connect(ui.RBSumar, &QRadioButton::toggled, casilla, &QWidget::setEnabled);
    }
    auto color = static_cast<Color>(ajustes.ColorZonaBorrado);
    const Palette &paleta = documento.settings().palette;
    const auto muestraColor = [&] {
        ui.Panel1->setIcon(MuestraColor(ColorEnPantalla(color, paleta)));
        ui.Panel1->setText(NombreColor(color));
    };
    muestraColor();
    QObject::connect(ui.Panel1, &QPushButton::clicked, &dialogo, [&] {
        color = SeleccionaColor(&dialogo, color, paleta, Heredados::No).value_or(color);
        muestraColor();
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;

    const auto modo = std::ranges::find_if(modos, &QRadioButton::isChecked) - modos.begin();
    ultimos = {static_cast<AjustesSuperficie::Modo>(modo), ui.CBConservar->isChecked(), ui.CBUtil->isChecked(),
               ui.CheckAutorot->isChecked(), color};
    textosNuevos.borradoZona = ui.CBZBorrado->isChecked();
    textosNuevos.autorrotacion = ultimos.autorrotacion;
    return true;
}

void colocaSuperficie(TForm1 &dibujo, const QString &superficie) {
    FIni->AnadeHistorial(textos::Superficie + superficie.section(' ', 0, 0));
    ColocaTexto(dibujo, [&] { return superficie; });
}

void calculaSuperficieContorno(TForm1 &dibujo, Contorno contorno) {
    const Loop &borde = contorno.lazos.front();
    const double area = curves::area(Polyline{.vertices = borde.vertices, .closed = true, .smooth = borde.smooth});
    dibujo.MotorDibujo->setTransient("Superficie", Rayado(std::move(contorno), ultimos.comprobacion));
    colocaSuperficie(dibujo, TextoSuperficie(area));
    dibujo.MotorDibujo->setTransient("Superficie", {});
}

// Adds up the texts that the user selects, the first one's unit holds for all. False: he selects nothing.
bool suma(TForm1 &dibujo, double peso, SuperficieLeida &total) {
    Document &documento = dibujo.documento();
    const std::vector<Id> elegidos = SeleccionaEntidades(*dibujo.MotorDibujo);
    if (elegidos.empty()) return false;
    Undo paso(documento);
    for (const Id id : elegidos) {
        const EntityPtr entidad = documento.find(id);
        if (!entidad || entidad->properties().has(etiqueta::Recinto)) continue;
        const Text *texto = entidad->as<Text>();
        const auto leida = texto ? LeeSuperficie(texto->string, total.unidad) : std::nullopt;
        if (!leida) continue;
        total.unidad = leida->unidad;
        total.numero += peso * leida->numero;
        if (ultimos.conserva) continue;
        if (const EntityPtr zona = EntidadEnlazada(documento, *entidad)) documento.remove(zona->id);
        documento.remove(id);
    }
    paso.commit();
    return true;
}

bool sumarSup(TForm1 &dibujo) {
    SuperficieLeida total{};
    bool sigue = suma(dibujo, 1, total);
    if (sigue && ultimos.util) {
        Avisa(textos::IndicarSuperficiesAlCincuenta);
        sigue = suma(dibujo, 0.5, total);
    }
    if (total.numero == 0 && sigue) FIni->AnadeHistorial(Traduce("En la selección no hay textos de superficies"));
    if (total.numero != 0 && dibujo.sigue())
        colocaSuperficie(dibujo, FormatoFijo(total.numero, 2) + ' ' + total.unidad);
    return sigue;
}

void abreSuperficies(TForm1 &dibujo) {
    if (!pide(dibujo)) return;
    while (dibujo.sigue()) {
        if (ultimos.modo == AjustesSuperficie::Sumar) {
            if (!sumarSup(dibujo)) return;
            continue;
        }
        auto contorno =
            ultimos.modo == AjustesSuperficie::Puntos ? PidePuntos(dibujo) : PideRecinto(dibujo, Borde, true);
        if (!contorno) return;
        if (!contorno->lazos.empty()) calculaSuperficieContorno(dibujo, std::move(*contorno));
    }
}

} // namespace

void RegistraSuperficie(Registro &registro) {
    registro.orden(comando::Superficie, abreSuperficies);
}
