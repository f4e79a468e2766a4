// MPARTICIONES: the walls that the user selects stand in the measurement as partitions, with their doors and windows.
#include "ordenes_toma.h"

#include "ajustes.h"
#include "arbol.h"
#include "avisos.h"
#include "calidades.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "geometria_plana.h"
#include "lectura/huecos.h"
#include "nota_lugar.h"
#include "particiones_medidas.h"
#include "por_capa.h"
#include "recinto_medido.h"
#include "registro.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_particiones.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QScopeGuard>

#include <map>
#include <set>

using namespace engine;
using namespace medicion;

namespace {

struct Opciones { // as the user left them
    bool nuevo = true, agrupa = true, orientacion = false, referido = true;
    bool carpinterias = true, cuenta = true, marca = false;
    QString nombre{}, paralelo{}, perpendicular{};
} ultimas;

// What is measured again is offered as it was.
Opciones comoAntes(Opciones opciones, const Anteriores &antes, const Nota *escrita) {
    if (!antes.objetos.empty() || escrita) opciones.carpinterias = !antes.objetos.empty() || !escrita->sinHuecos();
    if (antes.paramentos.empty()) return opciones;
    std::set<std::array<QString, 3>> grupos;
    for (const Paramento &uno : antes.paramentos)
        grupos.insert({uno.TextoCorto, uno.Texto, uno.Calidad});
    opciones.orientacion = !antes.paramentos.front().TextoCorto.startsWith(Traduce("Esp.%1").remove("%1"));
    opciones.agrupa = !opciones.orientacion || grupos.size() == antes.paramentos.size();
    opciones.cuenta = antes.cuenta(opciones.cuenta);
    return opciones;
}

bool pide(std::ptrdiff_t huecos, bool hayRecinto, const QString &anterior) {
    QDialog dialogo(FIni);
    Ui::FParticiones ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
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
    if (!anterior.isEmpty()) ui.EdNuevoRecinto->setText(anterior);
    Recuerda(dialogo, ui.EdParaleloHv, ultimas.paralelo);
    Recuerda(dialogo, ui.EdPerpendicularHV, ultimas.perpendicular);
    ExigeNombre(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto);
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

// `contadas`: those that count elsewhere, and only come off their wall.
void anadeCarpinterias(Base &base, const Document &documento, const Referencias &referencias,
                       const std::vector<Id> &carpinterias, const std::vector<Id> &contadas, const Objeto &donde,
                       Tomado &tomado) {
    if (!ultimas.carpinterias) return;
    std::map<int, std::vector<Pieza>, std::greater<>> piezas; // by how they count
    for (const Id una : carpinterias)
        piezas[ultimas.cuenta && !std::ranges::count(contadas, una) ? 1 : -1].push_back(
            LeeAbertura(documento, documento[una], referencias));
    for (const auto &[signo, suyas] : piezas)
        if (const QString ajena = AnadePiezas(base, suyas, donde, signo); !ajena.isEmpty()) tomado.ajena = ajena;
}

void writePartitionRecords(Base &base, const Document &documento, const Referencias &referencias,
                           const std::vector<Particion> &particiones, const std::vector<Id> &contadas,
                           const Anteriores &antes, Tomado &tomado) {
    std::vector<Paramento> nuevos;
    for (const Particion &particion : particiones)
        nuevos.push_back({.IdRecinto = tomado.recinto,
                          .Lo = particion.largo,
                          .Ax = {},
                          .TextoCorto = textoCorto(particion),
                          .Texto = TextoParticion(particion.milimetros),
                          .VST = "V",
                          .Calidad = particion.referencia,
                          .Tomada = particion.referencia});
    for (std::size_t i = 0; i < nuevos.size(); ++i) {
        const Particion &particion = particiones[i];
        const Paramento paramento =
            antes.conserva(nuevos, i, particion.referencia != ReferenciaDeGrueso(particion.milimetros));
        if (!paramento.Calidad.isEmpty()) CalidadDe(base, paramento.Calidad, nuevos[i].Texto);
        const qint64 id = GuardaParamento(base, paramento);
        anadeCarpinterias(base, documento, referencias, particion.carpinterias, contadas, {.IdParamento = id}, tomado);
        if (!tomado.paramento) tomado.paramento = id;
    }
}

Hatch tramaDe(const PartesMuros &muros) {
    Hatch trama{.fill = Fill{.kind = Fill::Solid, .color = static_cast<Color>(ajustes.ColorZonaBorrado)}};
    for (const ParteMuro &parte : muros.partes)
        trama.loops.push_back(Lazo(parte.contorno));
    for (const Polyline &encuentro : muros.uniones)
        trama.loops.push_back(Lazo(encuentro));
    return trama;
}

Lugar lugarDe(const Document &documento, const PartesMuros &muros) {
    Lugar lugar{Lugar::Particiones};
    const auto anade = [&](Id id) { lugar.capas += documento.layers()[documento[id].layer].name; };
    for (const ParteMuro &parte : muros.partes) {
        lugar.bordes.push_back(parte.contorno);
        anade(parte.caras[0]);
        if (parte.hueco) std::ranges::for_each(HuecosDeRecinto(documento, parte.contorno).aberturas, anade);
    }
    for (const auto &[carpinteria, hueco] : muros.sueltas) {
        lugar.bordes.push_back(hueco);
        anade(carpinteria);
    }
    lugar.capas.removeDuplicates();
    return lugar;
}

// What these walls were measured as, also when others have joined them since, or count elsewhere, such as the one
// between two flats. On another floor only where nothing is new.
Recinto recintoDe(Modulo &modulo, const Document &documento, const PartesMuros &muros) {
    const std::vector<Medido> medidos = MedidoEn(documento, lugarDe(documento, muros));
    if (const Recinto aqui = RecintoEn(modulo, medidos); aqui.IdRecinto) return aqui;
    const auto nadaNuevo = [&] {
        return std::ranges::all_of(muros.partes, [&](const ParteMuro &parte) {
            const Lugar trozo = lugarDe(documento, {.partes = {parte}});
            return std::ranges::any_of(medidos,
                                       [&](const Medido &m) { return EntreLosMedidos(documento, m.marca, trozo); });
        });
    };
    std::vector<Recinto> dentro;
    for (const Medido &medido : medidos)
        if (const Recinto uno = medido.dentro ? RecintoEn(modulo, {{.marca = medido.marca, .mismo = true}}) : Recinto();
            uno.IdRecinto)
            dentro.push_back(uno);
    const qint64 planta = modulo.listas.T_Plantas.actual();
    if (std::ranges::count(dentro, planta, &Recinto::IdPlanta))
        std::erase_if(dentro, [&](const Recinto &uno) { return uno.IdPlanta != planta; });
    else if (dentro.size() == 1 && !nadaNuevo())
        return {};
    return dentro.size() == 1 ? dentro.front() : Recinto();
}

bool seTocan(const ParteMuro &una, const ParteMuro &otra) { // at a jamb, with all of their thickness
    return std::ranges::count_if(una.contorno.vertices, [&](const Vertex &v) {
               return std::ranges::any_of(otra.contorno.vertices,
                                          [&](const Vertex &w) { return MismoPunto(v.at, w.at); });
           }) >= 2;
}

// Joinery whose wall is not measured, such as that of a locked one: on the layer of the walls that are, it belongs to
// them. Of another one it may be new, or what has always been there. False: he cancels.
bool quitaAjenas(Modulo &modulo, const Document &documento, PartesMuros &muros, const Recinto &anterior) {
    std::set<LayerId> suyas;
    for (const ParteMuro &parte : muros.partes)
        suyas.insert(documento[parte.caras[0]].layer);
    const std::int32_t marca = MarcaDeRecinto(modulo, anterior);
    const auto ajena = [&](const auto &suelta) {
        return !suyas.contains(documento[suelta.first].layer) &&
               !(marca && EntreLosMedidos(documento, marca, lugarDe(documento, {.sueltas = {suelta}})));
    };
    QStringList capas;
    for (const auto &suelta : muros.sueltas)
        if (ajena(suelta)) capas += documento.layers()[documento[suelta.first].layer].name;
    capas.removeDuplicates();
    if (capas.isEmpty() || suyas.empty()) return true;
    const auto respuesta =
        PreguntaGuardar(Traduce("Estas capas tienen puertas o ventanas en muros que no se miden. ¿Contarlas también?") +
                        "\n\n" + capas.join("; "));
    if (respuesta == QMessageBox::No) std::erase_if(muros.sueltas, ajena);
    return respuesta == QMessageBox::No || respuesta == QMessageBox::Yes;
}

// A wall that was measured elsewhere too, such as the one between two flats, counts once unless the user wants it here
// as well, and so does a door that was selected without its wall, which has its gap all the same: it goes to
// `contadas`. Measured again, all do as before. False: he cancels.
bool quitaRepetidos(Modulo &modulo, const Document &documento, PartesMuros &muros, const Recinto &anterior,
                    std::vector<Id> &contadas) {
    const std::vector<Medido> medidos = MedidoEn(documento, lugarDe(documento, muros));
    std::vector<Recinto> otros = TambienMedidos(modulo, documento, medidos, anterior, false);
    std::erase_if(otros, [&](const Recinto &uno) { // he is asked about them apart
        return std::ranges::any_of(medidos, [&](const Medido &m) { return m.dentro && m.marca == uno.Marca; });
    });
    if (otros.empty()) return true;
    QStringList donde;
    const auto esta = [&](const Recinto &uno, const PartesMuros &pieza) {
        return EntreLosMedidos(documento, std::int32_t(uno.Marca.value_or(0)), lugarDe(documento, pieza));
    };
    const auto repetido = [&](const PartesMuros &pieza) {
        const auto otro = std::ranges::find_if(otros, [&](const Recinto &uno) { return esta(uno, pieza); });
        if (otro == otros.end() || esta(anterior, pieza)) return false;
        if (const QString nombre = NombreConSitio(modulo, *otro); !donde.contains(nombre)) donde += nombre;
        return true;
    };
    const Anteriores antes(modulo.base, anterior, QChar(Lugar::Particiones));
    const bool seDescontaban =
        ultimas.cuenta && std::ranges::any_of(antes.objetos, [](const Objeto &o) { return o.Unidades < 0; });
    const auto soloSuPuerta = [&](const ParteMuro &parte) { // was measured there
        const auto sinSuMuro = [&](const Recinto &uno) {
            return esta(uno, {.partes = {parte}}) && std::ranges::none_of(muros.partes, [&](const ParteMuro &otra) {
                       return !otra.hueco && seTocan(parte, otra) && esta(uno, {.partes = {otra}});
                   });
        };
        return parte.hueco && std::ranges::any_of(otros, sinSuMuro);
    };
    PartesMuros unicos = muros;
    std::erase_if(unicos.partes, [&](const ParteMuro &parte) {
        const bool suya = soloSuPuerta(parte), otraVez = suya && seDescontaban;
        if (!repetido({.partes = {parte}}) && !otraVez) return false;
        if (suya) {
            std::ranges::copy(HuecosDeRecinto(documento, parte.contorno).aberturas, std::back_inserter(contadas));
            return false;
        }
        if (parte.hueco) // the wall stays, and only its door is torn down
            for (const Id una : HuecosDeRecinto(documento, parte.contorno).aberturas)
                unicos.sueltas.emplace_back(una, parte.contorno);
        return true;
    });
    std::erase_if(unicos.sueltas, [&](const auto &suelta) { return repetido({.sueltas = {suelta}}); });
    if (donde.empty()) return true;
    const auto respuesta = anterior.IdRecinto
                               ? QMessageBox::Yes
                               : PreguntaGuardar(Traduce("Parte de estos muros ya está medida en otro sitio. "
                                                         "¿Contarla solo allí?") +
                                                 "\n\n" + donde.join("; "));
    if (respuesta == QMessageBox::Yes)
        muros = std::move(unicos);
    else
        contadas.clear();
    return respuesta == QMessageBox::No || respuesta == QMessageBox::Yes;
}

void medicionParticiones(TForm1 &dibujo, PartesMuros muros, Modulo &modulo) {
    Document &documento = dibujo.documento();
    Listas &listas = modulo.listas;
    dibujo.MotorDibujo->setTransient("MPARTICIONES", {{.shape = tramaDe(muros)}});
    Lugar lugar = lugarDe(documento, muros);
    const Recinto aqui = recintoDe(modulo, documento, muros);
    const Opciones otras = ultimas;
    ultimas = comoAntes(ultimas, {modulo.base, aqui, QChar(lugar.clase)},
                        NotaDe(documento, lugar.clase, std::int32_t(aqui.Marca.value_or(0))));
    const auto vuelve = qScopeGuard([&] {
        if (aqui.IdRecinto) ultimas = otras;
    });
    const bool vale = pide(std::ranges::count_if(muros.partes, &ParteMuro::hueco) + std::ssize(muros.sueltas),
                           listas.T_Recintos.actual(), aqui.TextoCorto);
    dibujo.MotorDibujo->setTransient("MPARTICIONES", {});
    if (!vale) return;
    const QString nombre = ultimas.nombre.left(10);
    const bool distintas =
        !aqui.IdRecinto && // the name is the usual one
        MedidoEnOtroSitio(documento, MarcaDeRecinto(modulo, RecintoMedidoComo(modulo, nombre)), lugar);
    const auto destino = (ultimas.nuevo && !distintas) || aqui.IdRecinto
                             ? PideDestino(modulo, documento, ultimas.nuevo, nombre, aqui)
                             : std::optional(Destino{ultimas.nuevo ? 0 : listas.T_Recintos.actual()});
    if (!destino) return;
    const Recinto &anterior = destino->anterior; // measured anew
    std::vector<Id> contadas;
    if ((ultimas.carpinterias && !quitaAjenas(modulo, documento, muros, anterior)) ||
        !quitaRepetidos(modulo, documento, muros, anterior, contadas))
        return;
    lugar = lugarDe(documento, muros);
    if (lugar.bordes.empty() ||
        !PreguntaPorCapa(modulo.base,
                         ReferenciasPorCapa(modulo.base, documento, muros, ultimas.carpinterias && ultimas.cuenta,
                                            {modulo.base, anterior, QChar(lugar.clase)})))
        return;
    const double referencia = ultimas.referido ? documento.settings().orthoAngle * 180 / pi : 0;
    const Referencias referencias(modulo.base, documento);
    const auto particiones =
        AgrupaParticiones(documento, muros, {ultimas.agrupa, ultimas.orientacion, referencia}, referencias);
    const auto anadeTodas = [&] {
        Tomado tomado{destino->recinto};
        const Anteriores antes(modulo.base, anterior, QChar(lugar.clase));
        const qint64 planta = listas.T_Plantas.actual();
        if (!tomado.recinto)
            tomado.recinto = GuardaRecinto(
                modulo.base,
                {.IdPlanta = planta ? planta : NoHayPlanta(modulo.base), .Superficie = {}, .TextoCorto = nombre});
        std::vector<Id> sueltas;
        for (const auto &[carpinteria, hueco] : muros.sueltas)
            sueltas.push_back(carpinteria);
        anadeCarpinterias(modulo.base, documento, referencias, sueltas, {}, {.IdRecinto = tomado.recinto}, tomado);
        writePartitionRecords(modulo.base, documento, referencias, particiones, contadas, antes, tomado);
        if (ultimas.carpinterias) tomado.olvidadas = referencias.olvidadas();
        return tomado;
    };
    lugar.sinHuecos = !ultimas.carpinterias;
    std::vector<Shape> marcas;
    Hatch trama = tramaDe(muros);
    trama.fill = Fill{.kind = Fill::Solid}; // in the current colour
    if (ultimas.marca && !trama.loops.empty()) marcas.push_back(trama);
    HazToma(dibujo, modulo, anadeTodas, lugar, marcas, anterior);
}

void medirParticiones(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma(dibujo);
    while (modulo && dibujo.sigue()) {
        const auto muros = SeleccionaPartesMuro(dibujo, true);
        if (!muros) return;
        if (!muros->partes.empty() || !muros->sueltas.empty()) medicionParticiones(dibujo, *muros, *modulo);
    }
}

} // namespace

void RegistraMideParticiones(Registro &registro) {
    registro.orden(comando::MideParticiones, medirParticiones);
}
