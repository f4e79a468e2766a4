// Selects elements by their kind, layer, colour, line type and weight, picked in a tree.
#include "ordenes_toma.h"

#include "arbol_atributos.h"
#include "caras_muro.h"
#include "dialogo.h"
#include "registro.h"
#include "seleccion.h"
#include "texto_entidad.h"
#include "textos_medicion.h"
#include "ui_asigna_referencias.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void abreSelAtributos(TForm1 &dibujo) {
    const Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    Ui::FSelAtributos ui;
    ui.setupUi(&dialogo);
    dialogo.setWindowTitle("Selección por Atributos/Elementos");
    ui.PanelAsignaciones->hide();
    dialogo.resize(370, 500);
    PreparaDialogo(dialogo);
    LlenaAtributos(*ui.TreeView1, documento, false);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    const Atributos atributos = AtributosElegidos(*ui.TreeView1);
    std::vector<Id> elegidos;
    std::unordered_set<Id> puestos;
    const auto anade = [&](Id id) {
        if (puestos.insert(id).second) elegidos.push_back(id);
    };
    for (const Id id : SeleccionaEntidades(*dibujo.MotorDibujo)) {
        const Entity &entidad = documento[id];
        if (!Cumple(documento, entidad, atributos)) continue;
        if (const EntityPtr zona = TextoDe(entidad) ? EntidadEnlazada(documento, entidad) : nullptr) anade(zona->id);
        anade(id);
    }
    dibujo.MotorDibujo->setGrips(elegidos);
    FIni->AnadeHistorial(QString::number(elegidos.size()) + textos::ElementosSeleccionados);
}

} // namespace

void RegistraSeleccionaAtributos(Registro &registro) {
    registro.accion("SelecAtributos", abreSelAtributos);
}
