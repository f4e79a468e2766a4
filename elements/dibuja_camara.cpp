// The command CAMARA: the cavity or the axis of a wall, and of all walls that continue it.
#include "ordenes_elementos.h"

#include "ajustes.h"
#include "camara.h"
#include "caras_muro.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "registro.h"
#include "textos.h"
#include "traduccion.h"
#include "ui_dibuja_camara.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

bool eje = false; // as the user left it

bool pide() {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FCamaraeje>(dialogo);
    PreparaLongitudes(dialogo);
    (eje ? ui.RBEjemuro : ui.RBCamara)->setChecked(true);
    PonValorControl(ui.Eddistancia, true, ajustes.DistanciaCamara);
    PonValorControl(ui.Edespesor, true, ajustes.EspesorCamara);
    const bool aceptado = FIni->ejecutor.espera(dialogo) == QDialog::Accepted;
    eje = ui.RBEjemuro->isChecked();
    ajustes.DistanciaCamara = std::abs(ValorControl(ui.Eddistancia));
    ajustes.EspesorCamara = std::abs(ValorControl(ui.Edespesor));
    return aceptado;
}

void abreCamaraEje(TForm1 &dibujo) {
    if (!pide()) return;
    const Document &documento = dibujo.documento();
    const auto camara = [&](const Picked &elegida) {
        const auto muro = CarasDe(documento, elegida.id);
        const double espesor = eje ? 0 : double(ajustes.EspesorCamara);
        return muro ? Camara(CadenaDe(documento, *muro), ajustes.DistanciaCamara, espesor) : std::vector<Shape>();
    };
    while (dibujo.sigue()) {
        const auto elegida =
            dibujo.MotorDibujo->askEntity({.prompt = textos::IndiqueEntidad, .filter = CarasTodas, .preview = camara});
        if (!elegida) continue;
        const std::vector<Shape> lineas = camara(*elegida);
        if (lineas.empty()) dibujo.MotorDibujo->refuse(Traduce("En ese muro no cabe una cámara así"));
        Undo paso(dibujo.documento());
        for (const Shape &linea : lineas)
            dibujo.documento().add(linea);
        paso.commit();
    }
}

} // namespace

void RegistraCamaras(Registro &registro) {
    registro.orden(comando::Camara, abreCamaraEje);
}
