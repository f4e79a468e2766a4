// MOBJETOS: what the user selects stands in the measurement: blocks as objects, figures by their length and area.
#include "ordenes_toma.h"

#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "objetos_medidos.h"
#include "registro.h"
#include "seleccion.h"
#include "ui_mide_objetos.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;
using namespace medicion;

namespace {

OpcionesObjetos ultimas; // as the user left them
bool marca = true;

bool pide(const ObjetosMedidos &medido, Modulo &modulo) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FMObjetos>(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    PreparaRecinto(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto, ultimas.nuevo, ultimas.nombre, modulo);
    PreparaReferencias(
        dialogo, {{"IV-", ui.ComboVertical, &ultimas.calidadV}, {"IS-", ui.ComboSuelo, &ultimas.calidadS}}, ui.BitBtn3,
        ui.BitBtn4, ui.EdNuevoRecinto, [] { return 3; }, modulo);
    for (const auto &[casilla, valor] : {std::pair{ui.CbVertical, &ultimas.perimetro},
                                         {ui.CbAgrupar, &ultimas.agrupaPerimetro},
                                         {ui.CbSuelo, &ultimas.superficie},
                                         {ui.cxCheckBox1, &ultimas.agrupaSuperficie},
                                         {ui.CbObjetos, &ultimas.objetos},
                                         {ui.CbMarcar, &marca}})
        Recuerda(dialogo, casilla, *valor);
    return EsperaToma(dialogo);
}

void mideIndividual(TForm1 &dibujo, std::span<const Id> elegidos, Modulo &modulo) {
    Document &documento = dibujo.documento();
    const ObjetosMedidos medido = LeeObjetos(documento, elegidos);
    dibujo.MotorDibujo->setHighlight(elegidos);
    const bool vale = pide(medido, modulo);
    dibujo.MotorDibujo->setHighlight({});
    if (!vale) return;
    if (!EscribeToma(modulo, [&] { return AnadeObjetosMedidos(modulo, medido, ultimas); }) || !marca) return;
    std::vector<Shape> figuras;
    for (const Id id : medido.marcas)
        figuras.push_back(documento[id].shape);
    DibujaMarcas(documento, std::move(figuras));
}

void medirObjetos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma();
    while (modulo && dibujo.sigue()) {
        const std::vector<Id> elegidos = SeleccionaEntidades(*dibujo.MotorDibujo);
        if (!elegidos.empty()) mideIndividual(dibujo, elegidos, *modulo);
    }
}

} // namespace

void RegistraMideObjetos(Registro &registro) {
    registro.orden(comando::MideObjetos, medirObjetos);
}
