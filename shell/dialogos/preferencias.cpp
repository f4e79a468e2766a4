// The preferences dialog. It works on a copy of the settings; "Aplicar" and "Aceptar" put them in force.
#include "preferencias.h"

#include "aplica_ajustes.h"
#include "avisos.h"
#include "botones_barras.h"
#include "campos.h"
#include "carpetas.h"
#include "comandos.h"
#include "dialogo.h"
#include "ini.h"
#include "limites_ajustes.h"
#include "propiedades/colores.h"
#include "registro.h"
#include "traduccion.h"
#include "ui_preferencias.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QApplication>
#include <QColorDialog>
#include <QFileDialog>
#include <QMenu>
#include <QToolBar>
#include <QWidgetAction>
#include <map>

namespace {

constexpr double centesimales = 0.9, radianes = 57.29577951308232; // degrees in one of them

class FPreferencias : public QDialog {
public:
    explicit FPreferencias(TForm1 &dibujo);

private:
    struct Entero {
        QLineEdit *campo;
        int Ajustes::*valor;
    };
    struct Medida {
        QLineEdit *campo;
        Longitud *valor; // of `nuevos`
        bool conCero;
    };
    void creaCampos();
    void creaColores();
    void creaMenus();
    void muestra();
    void muestraColores();
    bool lee(); // false: a value can't be
    bool aplica();

    TForm1 &dibujo;
    Ajustes nuevos = ajustes;
    QColor fondo;              // of what is shown
    bool fondoElegido = false; // by the user, for that and for drawings to come
    Ui::FPreferencias ui;
    const SegunModelo medidas;
    std::vector<Entero> enteros;
    std::vector<Medida> longitudes;
    std::map<QString, std::vector<BotonBarra>> botones; // by bar
    std::vector<std::function<void()>> muestrasColor;
};

FPreferencias::FPreferencias(TForm1 &v) : QDialog(FIni), dibujo(v) {
    ui.setupUi(this);
    PreparaDialogo(*this);
    ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"BCancelap"});
    const engine::Document &documento = dibujo.documento();
    fondo = QColor::fromRgb(documento.layouts()[documento.activeLayout()].background | 0xFF000000);
    creaCampos();
    creaColores();
    creaMenus();
    PreparaLongitudes(*this);
    ui.LColRelleno->setMinimumWidth(ui.LExt->sizeHint().width()); // both colours below each other
    muestra();
    // Settings that were applied can't be cancelled any more. The next change can.
    QPushButton *cancelar = ui.botones->button(QDialogButtonBox::Cancel);
    connect(ui.botones->button(QDialogButtonBox::Apply), &QPushButton::clicked, this,
            [this, cancelar] { cancelar->setEnabled(!aplica()); });
    connect(qApp, &QApplication::focusChanged, this, [this, cancelar](QWidget *, const QWidget *control) {
        if (ui.PPreferencias->isAncestorOf(control)) cancelar->setEnabled(true);
    });
    connect(ui.botones, &QDialogButtonBox::accepted, this, [this] {
        if (aplica()) accept();
    });
}

void FPreferencias::creaCampos() {
    enteros = {{ui.EdTamEjes, &Ajustes::DimensionEjes},
               {ui.EdTamAprox, &Ajustes::DimensionAproximacion},
               {ui.EdTamGrip, &Ajustes::DimensionPinzamiento},
               {ui.EdTamOsnap, &Ajustes::DimensionMarcadores},
               {ui.EdTamSegnal, &Ajustes::DimensionSenales},
               {ui.EdResArco, &Ajustes::ResolucionArcos},
               {ui.EdTamImagen, &Ajustes::TamanoJPG},
               {ui.Edcalidadjpg, &Ajustes::CalidadJPG},
               {ui.EdIntervSeguridad, &Ajustes::IntervaloCopiaSeguridad},
               {ui.EdNdiasborrar, &Ajustes::DiasBorradoCopiaSeguridad}};
    longitudes = {{ui.EdEpuerta, &nuevos.EspesorCercoPuerta, true},
                  {ui.EdApuerta, &nuevos.AnchoCercoPuerta, true},
                  {ui.EdEventana, &nuevos.EspesorCercoVentana, true},
                  {ui.EdExtejes, &nuevos.ExtensionEjesPilar, true}};
    const auto fila = [this](const char *nombre, auto &valores) {
        for (std::size_t i = 0; i < valores.size(); ++i) {
            auto *campo = findChild<QLineEdit *>(nombre + QString::number(i + 1));
            campo->setProperty("opcional", true); // empty: the old one stays
            longitudes.push_back({campo, &valores[i], false});
        }
    };
    fila("EditP", nuevos.GruesosParticion);
    fila("EHoja", nuevos.TamanosHojaPuerta);
    fila("Harma", nuevos.TamanosHojaArmario);

    for (const char *unidad : {"Metros", "Centímetros", "Milímetros", "Pies", "Pulgadas", "Pies y Pulgadas"})
        ui.CBunidibujo->addItem(Traduce(QString::fromUtf8(unidad)));
    connect(ui.Doblecara, &QRadioButton::toggled, ui.Cambiocara, &QWidget::setEnabled);
    connect(ui.ChEjes, &QCheckBox::toggled, ui.PanelEjes, &QWidget::setEnabled);
    connect(ui.ChRelleno, &QCheckBox::toggled, ui.PanelRelleno, &QWidget::setEnabled);
    connect(ui.CBcolortranspa, &QCheckBox::toggled, ui.PanelTransparencia, &QWidget::setEnabled);
    connect(ui.BPuntoBase, &QToolButton::clicked, this, [this] {
        const QString ruta =
            QFileDialog::getOpenFileName(this, Traduce("Plantilla para dibujos nuevos"), RutaPlantilla(),
                                         Traduce("Archivos de dibujo") + " (*.vdml *.vdcl *.vdf *.dwg *.dxf)");
        if (!ruta.isEmpty()) ui.EdPlantilla->setText(QDir::toNativeSeparators(ruta));
    });
}

void FPreferencias::creaColores() {
    const engine::Palette &paleta = dibujo.documento().settings().palette;
    const auto indice = [&](QPushButton *panel, int Ajustes::*valor, Heredados heredados) {
        muestrasColor.push_back([=, this, &paleta] {
            const auto color = static_cast<engine::Color>(nuevos.*valor);
            panel->setIcon(MuestraColor(ColorEnPantalla(color, paleta)));
            panel->setText(NombreColor(color));
        });
        connect(panel, &QPushButton::clicked, this, [=, this, &paleta] {
            const auto color = SeleccionaColor(this, static_cast<engine::Color>(nuevos.*valor), paleta, heredados);
            if (color) nuevos.*valor = *color;
            muestraColores();
        });
    };
    indice(ui.PanelGrip, &Ajustes::ColorPinzamiento, Heredados::No);
    indice(ui.PanelOsnap, &Ajustes::ColorMarcadores, Heredados::No);
    indice(ui.PanelSegnales, &Ajustes::ColorSenales, Heredados::No);
    indice(ui.PanelBorrBloque, &Ajustes::ColorZonaBorrado, Heredados::No);
    indice(ui.PanelTransparencia, &Ajustes::ColorTransparencia, Heredados::No);
    indice(ui.PanelColorEjes, &Ajustes::ColorEjesPilar, Heredados::CapaYBloque);
    indice(ui.PanelColorRelleno, &Ajustes::ColorRellenoPilar, Heredados::CapaYBloque);

    muestrasColor.push_back([this] {
        ui.PanelFondo->setIcon(MuestraColor(fondo));
        ui.PanelFondo->setText(fondo.name().toUpper());
    });
    connect(ui.PanelFondo, &QPushButton::clicked, this, [this] {
        const QColor color = QColorDialog::getColor(fondo, this);
        if (!color.isValid()) return;
        fondo = color;
        fondoElegido = true;
        muestraColores();
    });
}

// On the left the bars, on the right the buttons of the chosen one.
void FPreferencias::creaMenus() {
    const QStringList barras = BarrasConBotones();
    for (const QString &barra : barras) {
        ui.LBMenus->addItem(FIni->barra(barra)->windowTitle());
        botones[barra] = CargaBotones(barra);
    }
    connect(ui.LBMenus, &QListWidget::currentRowChanged, this, [this, barras](int cual) {
        const QSignalBlocker callada(ui.CLBMenus);
        ui.CLBMenus->clear();
        for (BotonBarra &boton : botones[barras[cual]]) {
            const auto *control = qobject_cast<QWidgetAction *>(boton.accion);
            const QString texto = control ? control->defaultWidget()->toolTip() : boton.accion->text();
            if (boton.accion->isSeparator() || texto.isEmpty()) continue;
            auto *fila = new QListWidgetItem(boton.accion->icon(), QString(texto).remove('&'), ui.CLBMenus);
            fila->setCheckState(boton.visible ? Qt::Checked : Qt::Unchecked);
            fila->setData(Qt::UserRole, static_cast<int>(&boton - botones[barras[cual]].data()));
        }
    });
    connect(ui.CLBMenus, &QListWidget::itemChanged, this, [this, barras](const QListWidgetItem *fila) {
        const int lugar = fila->data(Qt::UserRole).toInt();
        botones[barras[ui.LBMenus->currentRow()]][lugar].visible = fila->checkState() == Qt::Checked;
    });
    ui.LBMenus->setCurrentRow(0);
    // A right click in the dialog opens the menu of bars.
    ui.PPreferencias->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(ui.PPreferencias, &QWidget::customContextMenuRequested, this,
            [] { FIni->findChild<QMenu *>("MenuBarras")->popup(QCursor::pos()); });
}

void FPreferencias::muestraColores() {
    for (const auto &muestraUno : muestrasColor)
        muestraUno();
}

void FPreferencias::muestra() {
    for (const Entero &entero : enteros)
        entero.campo->setText(QString::number(nuevos.*entero.valor));
    for (const Medida &longitud : longitudes)
        PonValorControl(longitud.campo, true, *longitud.valor);
    for (std::size_t i = 0; i < nuevos.NombresParticion.size(); ++i)
        findChild<QLineEdit *>(QString("EditN%1").arg(i + 1))->setText(Traduce(nuevos.NombresParticion[i]));
    muestraColores();
    ui.EdPlantilla->setText(nuevos.PlantillaDibujo);
    ui.CBunidibujo->setCurrentIndex(nuevos.UnidadesDibujo);
    ui.Grad->setChecked(true);
    if (nuevos.ModoGrados == 1) ui.Gsexa->setChecked(true);
    if (std::abs(nuevos.ModoGrados - centesimales) < 0.00001) ui.Gcente->setChecked(true);
    ui.Vpreviaselec->setChecked(nuevos.VistaPreviaSeleccion);
    ui.VAproxFun->setChecked(!nuevos.VistaAproximacionFunciones);
    ui.CBcolortranspa->setChecked(nuevos.ActivarTransparencias == 0);
    ui.PanelTransparencia->setEnabled(nuevos.ActivarTransparencias == 0);
    (nuevos.ModoParticiones ? ui.Doblecara : ui.Carasimple)->setChecked(true);
    if (nuevos.ParticionesAEjes) ui.Aejes->setChecked(true);
    ui.Cambiocara->setChecked(nuevos.CambioAutomaticoCara);
    ui.Cambiocara->setEnabled(ui.Doblecara->isChecked());
    ui.ChEjes->setChecked(nuevos.PonerEjesPilar == 1);
    ui.PanelEjes->setEnabled(nuevos.PonerEjesPilar == 1);
    ui.ChRelleno->setChecked(nuevos.RellenarPilar == 1);
    ui.PanelRelleno->setEnabled(nuevos.RellenarPilar == 1);
}

bool FPreferencias::lee() {
    for (const Entero &entero : enteros) {
        const auto &limites = *std::ranges::find(LimitesAjustes, entero.valor, &LimitesAjuste::valor);
        const std::optional<int> tecleado = LeeEntero(entero.campo->text());
        const bool valido = tecleado >= limites.minimo && tecleado <= limites.maximo &&
                            tecleado == LeeNumeroDecimal(entero.campo->text());
        if (!Acepta(*entero.campo, valido, EnteroEntre(limites.minimo, limites.maximo))) return false;
        nuevos.*entero.valor = *tecleado;
    }
    // A thickness or leaf that is none leaves the old one, with its name.
    for (const Medida &longitud : longitudes)
        if (const double valor = ValorControl(longitud.campo); valor > 0 || longitud.conCero)
            *longitud.valor = Longitud::deMetros(std::abs(valor) * MetrosPorUnidad());
    for (std::size_t i = 0; i < nuevos.NombresParticion.size(); ++i) {
        const QString numero = QString::number(i + 1);
        const QString nombre = findChild<QLineEdit *>("EditN" + numero)->text().trimmed();
        const QString grueso = findChild<QLineEdit *>("EditP" + numero)->text();
        if (LeeLongitud(grueso) > 0.0 && nombre != Traduce(nuevos.NombresParticion[i]))
            nuevos.NombresParticion[i] = nombre.isEmpty() ? grueso : nombre;
    }
    const QFileInfo plantilla(ui.EdPlantilla->text());
    const bool propia = plantilla.path() + '/' == CarpetaDatos(); // by its name alone, wherever the folder goes
    nuevos.PlantillaDibujo = propia ? plantilla.fileName() : ui.EdPlantilla->text();
    const bool hay = ui.EdPlantilla->text().isEmpty() || !BuscaPlantilla(nuevos.PlantillaDibujo).isEmpty();
    if (!Acepta(*ui.EdPlantilla, hay, Traduce("Un archivo que exista"))) return false;
    nuevos.UnidadesDibujo = ui.CBunidibujo->currentIndex();
    if (ui.Gsexa->isChecked()) nuevos.ModoGrados = 1;
    if (ui.Gcente->isChecked()) nuevos.ModoGrados = centesimales;
    if (ui.Grad->isChecked()) nuevos.ModoGrados = radianes;
    nuevos.VistaPreviaSeleccion = ui.Vpreviaselec->isChecked();
    nuevos.VistaAproximacionFunciones = !ui.VAproxFun->isChecked();
    nuevos.ActivarTransparencias = ui.CBcolortranspa->isChecked() ? 0 : 1;
    nuevos.ParticionesAEjes = ui.Aejes->isChecked();
    nuevos.ModoParticiones = !ui.Carasimple->isChecked();
    nuevos.CambioAutomaticoCara = ui.Cambiocara->isChecked();
    nuevos.PonerEjesPilar = ui.ChEjes->isChecked();
    nuevos.RellenarPilar = ui.ChRelleno->isChecked();
    return true;
}

bool FPreferencias::aplica() {
    const auto actual = std::ranges::find(nuevos.GruesosParticion, nuevos.GruesoParticion);
    if (!AceptaNumeros(*this) || !lee()) return false;
    if (actual != nuevos.GruesosParticion.end()) nuevos.GruesoParticion = *actual; // the chosen one stays chosen
    if (fondoElegido) {
        const std::uint32_t color = fondo.rgb() & 0xFFFFFF;
        nuevos.ColorFondo = static_cast<int>(RojoAzul(color));
        engine::Document &documento = dibujo.documento();
        documento.change(documento.activeLayout(), [color](engine::Layout &mostrada) { mostrada.background = color; });
    }
    AplicaAjustes(dibujo, nuevos);
    nuevos.AlturaTexto = ajustes.AlturaTexto;
    MuestraUnidades(*this);
    muestra();
    for (const auto &[barra, suyos] : botones)
        AplicaBotones(barra, suyos);
    FicheroIni ini(RutaFichero(CarpetaDatos() + fichero::Ajustes));
    EscribeBotonesBarras(ini);
    if (!ini.graba()) Avisa(Traduce("No se han podido guardar los botones de las barras en:") + "\n\n" + ini.ruta());
    return true;
}

} // namespace

void RegistraPreferencias(Registro &registro) {
    registro.orden(comando::Preferencias, [](TForm1 &dibujo) {
        FPreferencias dialogo(dibujo);
        FIni->ejecutor.espera(dialogo);
    });
}
