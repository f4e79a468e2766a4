// MPARTICIONES: the walls that the user selects stand in the measurement as partitions, with their doors and windows.
#include "ordenes_toma.h"

#include "ajustes.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "particiones_medidas.h"
#include "piezas.h"
#include "registro.h"
#include "toma.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_particiones.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;
using namespace medicion;

namespace {

struct Opciones { // as the user left them
    bool nuevo = true, agrupa = true, orientacion = false, referido = true;
    bool carpinterias = true, cuenta = true, marca = false;
    QString nombre{}, paralelo{}, perpendicular{};
} ultimas;

bool pide(std::ptrdiff_t huecos, bool hayRecinto) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FParticiones>(dialogo);
    ui.EtiCarpinterias->setText(QString::number(huecos));
    const std::pair<QAbstractButton *, bool *> casillas[]{{ui.CbNuevoRecinto, &ultimas.nuevo},
                                                          {ui.CbAgrupar, &ultimas.agrupa},
                                                          {ui.RbOrientacion, &ultimas.orientacion},
                                                          {ui.CbRefHv, &ultimas.referido},
                                                          {ui.CbCarpinterias, &ultimas.carpinterias},
                                                          {ui.CbDescontar, &ultimas.cuenta},
                                                          {ui.CbMarcar, &ultimas.marca}};
    for (const auto &[casilla, valor] : casillas)
        Recuerda(dialogo, casilla, *valor);
    Recuerda(dialogo, ui.EdNuevoRecinto, ultimas.nombre);
    ExigeNombre(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto);
    Recuerda(dialogo, ui.EdParaleloHv, ultimas.paralelo);
    Recuerda(dialogo, ui.EdPerpendicularHV, ultimas.perpendicular);
    const auto permite = [&] {
        if (!hayRecinto) ui.CbNuevoRecinto->setChecked(true);
        ui.EdNuevoRecinto->setEnabled(ui.CbNuevoRecinto->isChecked());
        ui.RbEspesores->setEnabled(ui.CbAgrupar->isChecked());
        ui.RbOrientacion->setEnabled(ui.CbAgrupar->isChecked());
        ui.CbRefHv->setEnabled(!ui.CbAgrupar->isChecked() || ui.RbOrientacion->isChecked());
        ui.CbDescontar->setEnabled(ui.CbCarpinterias->isChecked());
        for (QWidget *uno : std::initializer_list<QWidget *>{ui.EtiParalelo, ui.EtiPerpendicular, ui.EdParaleloHv,
                                                             ui.EdPerpendicularHV})
            uno->setEnabled(ui.CbRefHv->isEnabled() && ui.CbRefHv->isChecked());
    };
    permite();
    for (const auto &[casilla, valor] : casillas)
        QObject::connect(casilla, &QAbstractButton::toggled, &dialogo, permite);
    return EsperaToma(dialogo);
}

QString textoCorto(const Particion &particion) {
    if (particion.orientacion.isEmpty()) return Traduce("Esp.%1").arg(particion.milimetros);
    if (particion.orientacion == "Curva") return Traduce("Part.curva");
    if (ultimas.referido && particion.orientacion == "0.000") return ultimas.paralelo;
    if (ultimas.referido && particion.orientacion == "90.000") return ultimas.perpendicular;
    return particion.orientacion + u'°';
}

void writePartitionRecords(Base &base, const Document &documento, const Referencias &referencias,
                           const Particion &particion, Tomado &tomado) {
    const QString texto = Traduce("Partición de %1 mm.").arg(particion.milimetros);
    const qint64 id = AnadeParamento(base, tomado,
                                     {.Lo = particion.largo,
                                      .Ax = {},
                                      .TextoCorto = textoCorto(particion),
                                      .Texto = texto,
                                      .VST = "V",
                                      .Calidad = particion.referencia},
                                     texto);
    if (!ultimas.carpinterias) return;
    std::vector<Pieza> piezas;
    for (const Id abertura : particion.carpinterias)
        piezas.push_back(LeeAbertura(documento, documento[abertura], referencias));
    AnadePiezas(base, piezas, {.IdParamento = id}, ultimas.cuenta ? 1 : -1);
}

void medicionParticiones(TForm1 &dibujo, const PartesMuros &muros, Modulo &modulo) {
    Document &documento = dibujo.documento();
    Hatch trama{.fill = Fill{.kind = Fill::Solid, .color = static_cast<Color>(ajustes.ColorZonaBorrado)}};
    for (const ParteMuro &parte : muros.partes)
        trama.loops.push_back(Lazo(parte.contorno));
    for (const Polyline &encuentro : muros.uniones)
        trama.loops.push_back(Lazo(encuentro));
    dibujo.MotorDibujo->setTransient("MPARTICIONES", {{.shape = trama}});
    const bool vale = pide(std::ranges::count_if(muros.partes, &ParteMuro::hueco), modulo.listas.T_Recintos.actual());
    dibujo.MotorDibujo->setTransient("MPARTICIONES", {});
    if (!vale) return;
    const double referencia = ultimas.referido ? documento.settings().orthoAngle * 180 / pi : 0;
    const Referencias referencias(modulo.base, documento);
    const auto particiones =
        AgrupaParticiones(documento, muros, {ultimas.agrupa, ultimas.orientacion, referencia}, referencias);
    const auto anade = [&] {
        Tomado tomado =
            RecintoDestino(modulo, ultimas.nuevo, {.Superficie = {}, .TextoCorto = ultimas.nombre.left(10)});
        for (const Particion &particion : particiones)
            writePartitionRecords(modulo.base, documento, referencias, particion, tomado);
        return tomado;
    };
    if (!EscribeToma(modulo, anade) || !ultimas.marca) return;
    trama.fill = Fill{.kind = Fill::Solid}; // in the current colour
    DibujaMarcas(documento, {trama});
}

void medirParticiones(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma();
    while (modulo && dibujo.sigue()) {
        const auto muros = SeleccionaPartesMuro(dibujo);
        if (muros && !muros->partes.empty()) medicionParticiones(dibujo, *muros, *modulo);
    }
}

} // namespace

void RegistraMideParticiones(Registro &registro) {
    registro.orden(comando::MideParticiones, medirParticiones);
}
