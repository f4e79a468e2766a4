// MRECINTO: rooms are pointed at in the drawing, and stand in the measurement with their faces, openings and objects.
#include "ordenes_toma.h"

#include "acciones.h"
#include "ajustes.h"
#include "arbol.h"
#include "avisos.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "geometry/curves.h"
#include "nota_lugar.h"
#include "por_capa.h"
#include "recinto_medido.h"
#include "registro.h"
#include "textos_medicion.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_recinto.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QSet>
#include <QToolBar>
#include <QToolButton>

using namespace engine;
using namespace medicion;

namespace {

OpcionesRecinto ultimas; // as the user left them
bool marca = true;

bool esDeCara(const Objeto &objeto) {
    return objeto.IdParamento.has_value();
}

void quita(RecintoMedido &medido, const auto &sobra) { // of its furniture
    for (std::size_t i = medido.objetos.size(); i--;)
        if (sobra(i)) {
            medido.objetos.erase(medido.objetos.begin() + std::ptrdiff_t(i));
            medido.muebles.erase(medido.muebles.begin() + std::ptrdiff_t(i));
        }
}

// What is measured again is offered as it was.
OpcionesRecinto comoAntes(OpcionesRecinto opciones, const Anteriores &antes, const Nota *escrita) {
    const auto caras = [&](const QString &VST) { return std::ranges::count(antes.paramentos, VST, &Paramento::VST); };
    opciones.perimetro = caras({}); // which come first
    opciones.agrupa = caras({}) < 2 && !EsDeLados(antes.paramentos.front());
    opciones.cuenta = antes.cuenta(false);
    opciones.suelo = caras("S");
    opciones.techo = caras("T");
    for (const auto &[VST, calidad] :
         {std::pair{QString(), &opciones.calidadV}, {"S", &opciones.calidadS}, {"T", &opciones.calidadT}})
        if (caras(VST)) *calidad = antes.referencia(VST);
    const bool huecos = std::ranges::any_of(antes.objetos, esDeCara);
    if (huecos || escrita) opciones.carpinterias = huecos || !escrita->sinHuecos();
    return opciones;
}

// What stood there and has no row was not wanted, or the user has deleted it. True: of others there are fewer than
// stood there, as they count elsewhere.
bool soloLosDeAntes(RecintoMedido &medido, OpcionesRecinto &opciones, const Anteriores &antes, const Nota *escrita) {
    std::vector<Objeto> filas = antes.objetos;
    std::erase_if(filas, esDeCara);
    const QStringList estaban = escrita ? escrita->objetos() : QStringList();
    opciones.objetos = !filas.empty() || (opciones.objetos && estaban.isEmpty());
    const auto renombrada = [&](const Objeto &f) {
        return !estaban.contains(f.NombreBloque) && !estaban.contains(TextoMedido(f));
    };
    if (filas.empty() || std::ranges::any_of(filas, renombrada)) return false; // it may be any of them
    bool menos = false;
    for (const QString &nombre : QSet(estaban.begin(), estaban.end())) {
        double contados = 0;
        for (const Objeto &fila : filas)
            if (fila.NombreBloque == nombre || TextoMedido(fila) == nombre) contados += UnidadesMedidas(fila);
        menos |= contados > 0 && contados < double(estaban.count(nombre));
        if (contados == 0) quita(medido, [&](std::size_t i) { return medido.objetos[i].nombre == nombre; });
    }
    return menos;
}

bool pide(const RecintoMedido &medido, const Recinto &aqui, qint64 llamado, OpcionesRecinto &opciones, Modulo &modulo) {
    QDialog dialogo(FIni);
    Ui::FRecinto ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosParamento->setText(QString::number(medido.carpinterias.size()));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    const QString nombre = NombrePara(aqui, medido.nombre);
    PreparaRecinto(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto, opciones.nuevo, opciones.nombre, modulo, nombre,
                   llamado || (aqui.IdRecinto && nombre == aqui.TextoCorto));
    PreparaReferencias(
        dialogo,
        {{"IV-", ui.ComboVertical, &opciones.calidadV},
         {"IS-", ui.ComboSuelo, &opciones.calidadS},
         {"IT-", ui.ComboTecho, &opciones.calidadT}},
        ui.BitBtn3, ui.BitBtn4, ui.EdNuevoRecinto, [&] { return ui.Edit1->value(); }, modulo);
    for (const auto &[casilla, valor] : {std::pair{ui.CbVertical, &opciones.perimetro},
                                         {ui.CbAgrupar, &opciones.agrupa},
                                         {ui.CbSuelo, &opciones.suelo},
                                         {ui.CbTecho, &opciones.techo},
                                         {ui.CbCarpinterias, &opciones.carpinterias},
                                         {ui.CbDescontar, &opciones.cuenta},
                                         {ui.CbObjetos, &opciones.objetos},
                                         {ui.CbMarcar, &marca}})
        Recuerda(dialogo, casilla, *valor);

    const auto permite = [&] {
        ui.CbAgrupar->setEnabled(ui.CbVertical->isChecked());
        ui.CbCarpinterias->setEnabled(ui.CbVertical->isChecked());
        ui.CbDescontar->setEnabled(ui.CbVertical->isChecked() && ui.CbCarpinterias->isChecked());
    };
    permite();
    for (QCheckBox *casilla : {ui.CbVertical, ui.CbCarpinterias})
        QObject::connect(casilla, &QCheckBox::toggled, &dialogo, permite);
    QObject::connect(ui.CbDescontar, &QCheckBox::clicked, &dialogo, [](bool si) {
        if (si) Avisa(textos::AtencionDuplicidadCarpinterias);
    });
    return EsperaToma(dialogo);
}

// Its name is written where it was measured, beside this place. `suyo`: and in a part of it, not in a neighbour to
// which a wall has passed the name.
bool sigueAlLado(const Document &documento, std::int32_t suya, const QString &nombre, const Polyline &aqui,
                 bool suyo = false) {
    const auto alli = ContornoMedido(documento, suya);
    return alli && std::ranges::any_of(DondeSeEscribe(documento, nombre), [&](Point p) {
               return curves::inside(*alli, p) && !curves::inside(aqui, p) &&
                      (!suyo || EsDeLoMedido(documento, suya, p));
           });
}

// Its walls have changed, and its name is no longer written there, or only where the two places overlap.
bool seHaIdo(const Document &documento, std::int32_t suya, const QString &nombre, const Polyline &aqui) {
    return ContornoMedido(documento, suya) && std::ranges::count(Cambiados(documento), suya) &&
           !sigueAlLado(documento, suya, nombre, aqui);
}

// The room of that name on the floor, which other houses in the plan may have too.
qint64 llamadoAqui(Modulo &modulo, const Document &documento, const RecintoMedido &medido, const Polyline &lugar) {
    const qint64 recinto = RecintoMedidoComo(modulo, medido.nombre);
    const bool suyo = medido.unico || seHaIdo(documento, MarcaDeRecinto(modulo, recinto), medido.nombre, lugar);
    return suyo ? recinto : 0;
}

// Two rooms that have each other's name now have changed places, and of two that have become one the plan still names
// one. Each keeps what the user has typed for it.
Recinto comoSeLlama(Modulo &modulo, Document &documento, const std::vector<Medido> &medidos, const QString &nombre,
                    const Polyline &lugar) {
    Recinto aqui = RecintoEn(modulo, medidos);
    if (nombre == aqui.TextoCorto) return aqui; // also where another one is called so
    if (aqui.Marca && aqui.IdPlanta == modulo.listas.T_Plantas.actual() &&
        sigueAlLado(documento, std::int32_t(*aqui.Marca), aqui.TextoCorto, lugar, nombre.isEmpty()))
        aqui = {}; // a wall has parted this one from it
    const auto otro = Lee<Recinto>(modulo.base, Lado::Proyecto, RecintoMedidoComo(modulo, nombre));
    if (!otro || !otro->Marca || !aqui.Marca || otro->IdRecinto == aqui.IdRecinto || otro->IdPlanta != aqui.IdPlanta)
        return aqui;
    const auto alli = ContornoMedido(documento, std::int32_t(*otro->Marca));
    const bool unidos =
        std::ranges::any_of(medidos, [&](const Medido &m) { return m.marca == *otro->Marca && (m.mismo || m.dentro); });
    if (!alli || (!unidos && NombreEscrito(documento, *alli) != aqui.TextoCorto &&
                  !seHaIdo(documento, std::int32_t(*otro->Marca), nombre, lugar)))
        return aqui;
    const WithoutUndo callado(documento);
    CambiaLugares(documento, std::int32_t(*aqui.Marca), std::int32_t(*otro->Marca));
    if (!unidos) AnadeCambiados(documento, {std::int32_t(*aqui.Marca), std::int32_t(*otro->Marca)});
    return *otro;
}

// Where a wall has passed another name, two are written in the room: it keeps its own.
QString suNombre(const Document &documento, const Recinto &aqui, const Lugar &lugar, const QString &escrito) {
    const auto dentro = [&](Point p) { return curves::inside(lugar.bordes.front(), p); };
    return aqui.IdRecinto && std::ranges::any_of(DondeSeEscribe(documento, aqui.TextoCorto), dentro) ? aqui.TextoCorto
                                                                                                     : escrito;
}

void registraRecinto(TForm1 &dibujo, const Contorno &contorno, Modulo &modulo) {
    const std::size_t porMedir = Cambiados(dibujo.documento()).size();
    RecintoMedido medido = LeeRecinto(dibujo.documento(), contorno);
    dibujo.MotorDibujo->setTransient("MRECINTO", Rayado(contorno, static_cast<Color>(ajustes.ColorZonaBorrado)));
    Lugar lugar{Lugar::Recinto, Bordes(contorno)};
    const std::vector<Medido> medidos = MedidoEn(dibujo.documento(), lugar);
    medido.nombre = suNombre(dibujo.documento(), RecintoEn(modulo, medidos), lugar, medido.nombre);
    const Recinto aqui = comoSeLlama(modulo, dibujo.documento(), medidos, medido.nombre, lugar.bordes.front());
    qint64 llamado = llamadoAqui(modulo, dibujo.documento(), medido, lugar.bordes.front());
    if (const Recinto copia = aqui.IdRecinto || llamado ? Recinto() : RecintoCopiado(modulo, medido.nombre);
        copia.IdRecinto) {
        llamado = copia.IdRecinto;
        medido.nombre = copia.TextoCorto;
    }
    const Recinto suyo = aqui.IdRecinto ? aqui : Recinto{.IdRecinto = llamado};
    const Anteriores antes(modulo.base, suyo, QChar(lugar.clase));
    const bool otraVez = !antes.paramentos.empty();
    ultimas.cuenta = false; // each time anew: openings would count twice
    OpcionesRecinto opciones = ultimas;
    bool soloAlli = false;
    if (otraVez) {
        const Nota *escrita = NotaDe(dibujo.documento(), lugar.clase, MarcaDeRecinto(modulo, suyo));
        opciones = comoAntes(ultimas, antes, escrita);
        soloAlli = soloLosDeAntes(medido, opciones, antes, escrita);
    }
    const bool vale = pide(medido, aqui, llamado, opciones, modulo);
    dibujo.MotorDibujo->setTransient("MRECINTO", {});
    if (!vale) return;
    ultimas.nuevo = opciones.nuevo;
    if (!otraVez) {
        if (!opciones.perimetro && !ultimas.perimetro) // set for an earlier one, such as a porch
            FIni->AnadeHistorial(Traduce("«Perímetro» sigue sin marcar; se mide sin paredes:") + ' ' + opciones.nombre);
        ultimas = opciones;
    }
    const qint64 actual = modulo.listas.T_Recintos.actual();
    const bool ademas = !opciones.nuevo && !aqui.IdRecinto && // what it has comes from elsewhere in the plan
                        MedidoEnOtroSitio(dibujo.documento(), MarcaDeRecinto(modulo, actual), lugar);
    const auto destino = ademas ? std::optional(Destino{actual})
                                : PideDestino(modulo, dibujo.documento(), opciones.nuevo, opciones.nombre, aqui);
    if (!destino) return;
    if (opciones.objetos) {
        const auto aparte = ContadosAparte(modulo, dibujo.documento(), medido.muebles, lugar.clase,
                                           destino->anterior.IdRecinto, soloAlli);
        if (!aparte) return;
        quita(medido, [&](std::size_t i) { return std::ranges::count(*aparte, medido.muebles[i]) > 0; });
    }
    std::vector<Id> contados;
    if (opciones.objetos) contados = medido.muebles;
    if (opciones.carpinterias && opciones.cuenta) std::ranges::copy(medido.aberturas, std::back_inserter(contados));
    const Anteriores suyas(modulo.base, destino->anterior, QChar(lugar.clase));
    if (!PreguntaPorCapa(modulo.base, ReferenciasPorCapa(modulo.base, dibujo.documento(), contados, suyas, true)))
        return;
    const Referencias referencias(modulo.base, dibujo.documento()); // with those that he has just given
    PonReferencias(medido, dibujo.documento(), referencias);
    const auto anade = [&] {
        if (auto sala = Lee<Recinto>(modulo.base, Lado::Proyecto, destino->anterior.IdRecinto)) {
            if (MedidoComo(modulo.base, destino->anterior, QChar(lugar.clase)).size() == 1) // in its first place
                sala->Superficie = medido.area;
            if (opciones.nuevo) sala->TextoCorto = opciones.nombre;
            GuardaRecinto(modulo.base, *sala);
        }
        Tomado tomado = AnadeRecinto(modulo.base, medido, opciones, modulo.listas.T_Plantas.actual(), destino->recinto,
                                     {modulo.base, destino->anterior, QChar(lugar.clase)});
        if (opciones.carpinterias) tomado.olvidadas = referencias.olvidadas();
        return tomado;
    };
    lugar.sinHuecos = !opciones.carpinterias;
    std::vector<Shape> marcas;
    if (marca && !contorno.trama) marcas.assign(lugar.bordes.begin(), lugar.bordes.end());
    HazToma(dibujo, modulo, anade, lugar, marcas, destino->anterior);
    if (Cambiados(dibujo.documento()).size() > porMedir)
        AvisaDePorMedir(dibujo); // of that with which it changed places
}

QToolButton *puntoAPunto() {
    return FIni->findChild<QToolButton *>("BotonPuntoapunto");
}

void medirRecintos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma(dibujo);
    while (modulo && dibujo.sigue()) {
        const auto contorno =
            puntoAPunto()->isChecked() ? PidePuntos(dibujo) : PideRecinto(dibujo, Borde, EnTrama::Paredes);
        if (!contorno) return;
        if (!contorno->lazos.empty()) registraRecinto(dibujo, *contorno, *modulo);
    }
}

void ponBoton() {
    auto *boton = new QToolButton;
    boton->setIcon(Icono("AccPolilinea"));
    boton->setToolTip(Traduce("Punto a punto"));
    boton->setCheckable(true);
    boton->setFocusPolicy(Qt::NoFocus);
    QObject::connect(boton, &QToolButton::toggled, FIni, [] { // also while it asks for a room
        if (FIni->ejecutor.comandoActual() != comando::MideRecintos) return;
        FIni->ejecutor.boton(comando::Nada);
        FIni->ejecutor.boton(comando::MideRecintos);
    });
    FIni->ponControl("BotonPuntoapunto", boton);
}

} // namespace

void RegistraMideRecinto(Registro &registro) {
    registro.orden(comando::MideRecintos, medirRecintos);
    registro.dibujoCreado += [](TForm1 &) {
        if (!puntoAPunto()) ponBoton();
    };
}
