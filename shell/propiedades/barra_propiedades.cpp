// The general properties, and when the three bars show them anew.
#include "barra_propiedades.h"

#include "ajustes.h"
#include "barra_textos.h"
#include "barra_trazado.h"
#include "capas.h"
#include "colores.h"
#include "comprobaciones.h"
#include "controles_barras.h"
#include "dialogos/campos.h"
#include "grosores.h"
#include "lista_capas.h"
#include "textos_programa.h"
#include "tipos_linea.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAbstractItemView>
#include <QLayout>
#include <QLineEdit>
#include <QPointer>
#include <QTimer>
#include <QToolBar>

using namespace engine;

namespace {

SeleccionComun valoresActuales(const Document &documento) {
    const Current &actual = documento.current();
    SeleccionComun comun;
    comun.capa.anade(actual.layer);
    comun.color.anade(actual.color);
    comun.tipoLinea.anade(actual.linetype);
    comun.grosor.anade(actual.weight);
    return comun;
}

class Barra : public QObject {
public:
    explicit Barra(QObject *parent);
    void pide() { pronto.start(); }
    void pideTodo() { // the lists of what is used, too
        usadosViejos = true;
        pide();
    }

private:
    void creaControles();
    void avisaSiSigue(LayerId marcada);
    void vigila(TForm1 *nueva);
    void muestraPropiedadesSeleccion();
    void rellena(const Document &documento);
    void muestra(const Document &documento, const SeleccionComun &comun);

    TLayerComboBox *Combocapas = new TLayerComboBox;
    TColorBox *ColorBox1 = new TColorBox;
    QComboBox *ComboTiposlin = new QComboBox, *ComboGruesos, *ComboEstiloC = new QComboBox;
    BarraTrazado trazado;
    BarraTextos textosBarra;

    QTimer pronto;
    QPointer<TForm1> dibujo;
    bool usadosViejos = true; // colours and weights in use have to be looked for
};
Barra *barra = nullptr;

void ponTipoLinea(LinetypeCode tipo) {
    CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { PonTipoLinea(d, ids, tipo); },
                           [&](Document &d) { d.changeCurrent([&](Current &c) { c.linetype = tipo; }); });
}

Barra::Barra(QObject *parent) : QObject(parent) {
    pronto.setSingleShot(true);
    connect(&pronto, &QTimer::timeout, this, &Barra::muestraPropiedadesSeleccion);
    connect(FIni, &TFIni::dibujoActivado, this, &Barra::vigila);
    connect(&FIni->ejecutor, &Ejecutor::termina, this, &Barra::pideTodo);
    creaControles();
}

void Barra::creaControles() {
    const auto pon = [](const char *nombre, QComboBox *lista, const char *consejo, int letras, int anchoLista = 0) {
        lista->setToolTip(Traduce(QString::fromUtf8(consejo)));
        lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        lista->setMinimumContentsLength(letras);
        lista->view()->setMinimumWidth(anchoLista);
        FIni->ponControl(nombre, lista);
    };

    pon("Combocapas", Combocapas, "Capa", 11, 240);
    connect(Combocapas, &QComboBox::textActivated, this, [this](const QString &nombre) {
        const auto capa = [&](const Document &documento) { return documento.layers().id(nombre); };
        CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { PonCapa(d, ids, capa(d)); },
                               [&](Document &d) {
                                   Undo paso(d);
                                   PonCapaActual(d, capa(d));
                                   // A mark at the one that was current until now.
                                   if (!d.find(d.activeViewport())) AplicaEstadosCapas(d, *Combocapas);
                                   paso.commit();
                               });
    });
    connect(Combocapas, &TLayerComboBox::abierta, this, [this] {
        if (dibujo) MuestraEstadosCapas(dibujo->documento(), *Combocapas);
    });
    connect(Combocapas, &TLayerComboBox::cerrada, this, [this] {
        pide();
        if (!dibujo) return;
        const Document &d = dibujo->documento();
        AplicaEstadosCapas(dibujo->documento(), *Combocapas);
        const Layer &actual = d.layers()[d.current().layer];
        if (!d.find(d.activeViewport()) && Combocapas->estado(Combocapas->findText(actual.name)))
            QTimer::singleShot(0, this, [this, id = actual.id] { avisaSiSigue(id); }); // another one may be chosen yet
    });

    pon("ColorBox1", ColorBox1, "Color", 7);
    connect(ColorBox1, &TColorBox::elegido, this, [](Color color) {
        CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { PonColor(d, ids, color); },
                               [&](Document &d) { d.changeCurrent([&](Current &c) { c.color = color; }); });
    });

    pon("ComboTiposlin", ComboTiposlin, "Tipos de línea", 7, 340);
    connect(ComboTiposlin, &QComboBox::activated, this, [this](int fila) {
        const bool otro = fila == ComboTiposlin->count() - 1;
        otro ? EligeTipoLinea(*dibujo) : ponTipoLinea(ComboTiposlin->itemData(fila).toInt());
        pide(); // shows what holds after a cancelled choice
    });

    ComboGruesos = CreaListaLibre({}, [](const QString &texto) {
        const std::optional<float> grosor = LeeGrosor(texto);
        if (!grosor) return false;
        CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { PonGrosor(d, ids, *grosor); },
                               [&](Document &d) { d.changeCurrent([&](Current &c) { c.weight = *grosor; }); });
        return true;
    });
    pon("ComboGruesos", ComboGruesos, "Grosor de línea", 7);
    ComboGruesos->setToolTip(ComboGruesos->toolTip() + " mm");
    PonUnidad(*ComboGruesos->lineEdit(), "mm");

    pon("ComboEstiloC", ComboEstiloC, "Estilos de acotación", 14);
    connect(ComboEstiloC, &QComboBox::textActivated, this, [](const QString &nombre) {
        const auto estilo = [&](const Document &documento) { return documento.dimensionStyles().id(nombre); };
        CambiaSeleccionOActual(
            [&](Document &d, std::span<const Id> ids) { PonEstiloCota(d, ids, estilo(d)); },
            [&](Document &d) { d.changeCurrent([&](Current &c) { c.dimensionStyle = estilo(d); }); });
    });
}

// A mark at the layer that stays current is not applied.
void Barra::avisaSiSigue(LayerId marcada) {
    if (dibujo && dibujo->documento().current().layer == marcada) FIni->AnadeHistorial(textos::CapaActualSinMarcas);
}

void Barra::vigila(TForm1 *nueva) {
    if (dibujo) {
        dibujo->disconnect(this);
        dibujo->MotorDibujo->disconnect(this);
    }
    dibujo = nueva;
    pideTodo();
    if (!dibujo) return;
    for (const auto cambio :
         {&TForm1::tablasCambiadas, &TForm1::ajustesCambiados, &TForm1::deshecho, &TForm1::seleccionCambiada})
        connect(dibujo, cambio, this, &Barra::pide);
    connect(dibujo->MotorDibujo, &DrawingView::cameraChanged, this, [this] { trazado.actualizaEscala(*dibujo); });
}

void Barra::muestraPropiedadesSeleccion() {
    for (QComboBox *lista : {static_cast<QComboBox *>(Combocapas), static_cast<QComboBox *>(ColorBox1), ComboTiposlin,
                             ComboGruesos, ComboEstiloC})
        lista->setEnabled(dibujo);
    if (!dibujo || Combocapas->view()->isVisible()) return;
    const Document &documento = dibujo->documento();
    const std::vector<Id> &marcadas = dibujo->MotorDibujo->grips();
    const SeleccionComun comun = marcadas.empty() ? valoresActuales(documento) : LeeSeleccionComun(documento, marcadas);
    rellena(documento);
    muestra(documento, comun);
    trazado.muestra(*dibujo, comun);
    textosBarra.muestra(documento, comun);
}

void Barra::rellena(const Document &documento) {
    InicializaCapas(documento, *Combocapas);
    ComboTiposlin->clear();
    for (const TipoLinea &tipo : TiposLinea(documento))
        ComboTiposlin->addItem(tipo.texto, tipo.codigo);
    ComboTiposlin->addItem(textos::NombresColor.back());
    ComboEstiloC->clear();
    for (const DimensionStyle &estilo : documento.dimensionStyles())
        if (!estilo.hidden) ComboEstiloC->addItem(estilo.name);
    ComboEstiloC->model()->sort(0);
    if (!std::exchange(usadosViejos, false)) return;
    const UsoDibujo usados = CompruebaColores(documento);
    ColorBox1->llena(documento.settings().palette, documento.layouts()[documento.activeLayout()].background,
                     usados.colores);
    ComboGruesos->clear();
    for (const float grosor : ListaGrosores(usados.gruesos))
        ComboGruesos->addItem(TextoGrosor(grosor));
}

// A control without a value: the selected entities differ.
void Barra::muestra(const Document &documento, const SeleccionComun &comun) {
    const Layer *capa = comun.capa.valor ? documento.layers().find(*comun.capa.valor) : nullptr;
    Combocapas->setCurrentIndex(capa ? Combocapas->findText(capa->name) : -1);
    ColorBox1->actualizaColores(capa ? capa->color : colorByLayer);
    ColorBox1->muestra(comun.color.valor);
    const auto &tipo = comun.tipoLinea.valor;
    ComboTiposlin->setCurrentIndex(tipo ? ComboTiposlin->findData(*tipo) : -1);
    MuestraTexto(*ComboGruesos, comun.grosor.valor ? TextoGrosor(*comun.grosor.valor) : QString());
    const DimensionStyleId estilo =
        comun.estiloCota.hay ? comun.estiloCota.valor.value_or(DimensionStyleId()) : documento.current().dimensionStyle;
    ComboEstiloC->setCurrentIndex(estilo ? ComboEstiloC->findText(documento.dimensionStyles()[estilo].name) : -1);
}

} // namespace

void CreaBarraPropiedades() {
    barra = new Barra(FIni);
    for (const char *nombre : {"BarraPropiedades", "BarraTextos", "BarraCotas"})
        FIni->barra(nombre)->layout()->setSpacing(4);
}

void EligeTipoLinea(TForm1 &dibujo) {
    const auto tipo = SeleccionaTipoLinea(FIni, dibujo.documento(), dibujo.documento().current().linetype);
    if (tipo) ponTipoLinea(*tipo);
}

void RegistraBarraPropiedades(Registro &registro) {
    registro.dibujoCreado += [](TForm1 &) { ajustes.GruesoParticion = ajustes.GruesosParticion[3]; };
    registro.valoresCambiados += [] { barra->pide(); };
    registro.presentacionCambiada += [](TForm1 &) { barra->pideTodo(); }; // on white paper white is black
}
