// MOBJETOS: what the user selects stands in the measurement: blocks as objects, figures by their length and area.
#include "ordenes_toma.h"

#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "nota_lugar.h"
#include "objetos_medidos.h"
#include "por_capa.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ui_mide_objetos.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;
using namespace medicion;

namespace {

OpcionesObjetos ultimas; // as the user left them
bool marca = true;

bool pide(const ObjetosMedidos &medido, const Recinto &aqui, OpcionesObjetos &opciones, Modulo &modulo) {
    QDialog dialogo(FIni);
    Ui::FMObjetos ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    PreparaRecinto(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto, opciones.nuevo, opciones.nombre, modulo,
                   aqui.TextoCorto, aqui.IdRecinto);
    PreparaReferencias(
        dialogo, {{"IV-", ui.ComboVertical, &opciones.calidadV}, {"IS-", ui.ComboSuelo, &opciones.calidadS}},
        ui.BitBtn3, ui.BitBtn4, ui.EdNuevoRecinto, [] { return 3; }, modulo);
    for (const auto &[casilla, valor] : {std::pair{ui.CbVertical, &opciones.perimetro},
                                         {ui.CbAgrupar, &opciones.agrupaPerimetro},
                                         {ui.CbSuelo, &opciones.superficie},
                                         {ui.cxCheckBox1, &opciones.agrupaSuperficie},
                                         {ui.CbObjetos, &opciones.objetos},
                                         {ui.CbMarcar, &marca}})
        Recuerda(dialogo, casilla, *valor);
    return EsperaToma(dialogo);
}

Lugar lugarDe(const Document &documento, const ObjetosMedidos &medido) {
    Lugar lugar{Lugar::Objetos};
    for (const Id id : medido.marcas) {
        lugar.bordes.push_back(MarcoDe(documento, documento[id]));
        lugar.capas += documento.layers()[documento[id].layer].name;
    }
    lugar.capas.removeDuplicates();
    return lugar;
}

// Without what counts with its room, unless it was measured here before. False: he cancels.
bool quitaContados(Modulo &modulo, const Document &documento, std::vector<Id> &elegidos, const Recinto &anterior) {
    const Nota *escrita = NotaDe(documento, Lugar::Objetos, MarcaDeRecinto(modulo, anterior));
    std::vector<Id> nuevos = elegidos;
    std::erase_if(nuevos,
                  [&](Id id) { return escrita && escrita->tieneObjeto(MarcoEnMetros(documento, documento[id])); });
    const auto aparte = ContadosAparte(modulo, documento, nuevos, Lugar::Objetos, anterior.IdRecinto, true);
    if (aparte) std::erase_if(elegidos, [&](Id id) { return std::ranges::count(*aparte, id) > 0; });
    return aparte.has_value();
}

void mideIndividual(TForm1 &dibujo, std::vector<Id> elegidos, Modulo &modulo) {
    Document &documento = dibujo.documento();
    ObjetosMedidos medido = LeeObjetos(documento, elegidos, {modulo.base, documento});
    if (medido.marcas.empty()) return FIni->AnadeHistorial(Traduce("En la selección no hay objetos que medir"));
    dibujo.MotorDibujo->setHighlight(elegidos);
    Lugar lugar = lugarDe(documento, medido);
    const Recinto aqui = RecintoEn(modulo, MedidoEn(documento, lugar));
    const Anteriores antes(modulo.base, aqui, QChar(lugar.clase));
    OpcionesObjetos opciones = ultimas;
    if (aqui.IdRecinto) { // it is offered as it was
        opciones.calidadV = antes.referencia({});
        opciones.calidadS = antes.referencia("S");
    }
    const bool vale = pide(medido, aqui, opciones, modulo);
    dibujo.MotorDibujo->setHighlight({});
    if (!vale) return;
    ultimas.nuevo = opciones.nuevo;
    if (!aqui.IdRecinto) ultimas = opciones;
    const Listas &listas = modulo.listas;
    const auto destino = aqui.IdRecinto ? PideDestino(modulo, documento, opciones.nuevo, opciones.nombre, aqui)
                                        : std::optional(Destino{opciones.nuevo ? 0 : listas.T_Recintos.actual()});
    if (!destino) return;
    if (opciones.objetos) {
        if (!quitaContados(modulo, documento, elegidos, destino->anterior)) return;
        if (!PreguntaPorCapa(modulo.base, ReferenciasPorCapa(modulo.base, documento, elegidos,
                                                             {modulo.base, destino->anterior, QChar(lugar.clase)})))
            return;
        medido = LeeObjetos(documento, elegidos, {modulo.base, documento});
        if (medido.marcas.empty()) return;
        lugar = lugarDe(documento, medido);
    }
    const auto anade = [&] {
        return AnadeObjetosMedidos(modulo.base, medido, opciones, listas.T_Plantas.actual(), destino->recinto,
                                   {modulo.base, destino->anterior, QChar(lugar.clase)});
    };
    std::vector<Shape> marcas;
    if (marca)
        for (const Id id : medido.marcas)
            marcas.push_back(documento[id].shape);
    HazToma(dibujo, modulo, anade, lugar, marcas, destino->anterior);
}

void medirObjetos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma(dibujo);
    while (modulo && dibujo.sigue()) {
        const std::vector<Id> elegidos = SeleccionaEntidades(*dibujo.MotorDibujo);
        if (elegidos.empty()) return;
        mideIndividual(dibujo, elegidos, *modulo);
    }
}

} // namespace

void RegistraMideObjetos(Registro &registro) {
    registro.orden(comando::MideObjetos, medirObjetos);
}
