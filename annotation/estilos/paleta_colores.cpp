// PALETA: the colours that the drawing's colour numbers stand for.
#include "ordenes_anotacion.h"

#include "ajustes.h"
#include "avisos.h"
#include "carpetas.h"
#include "comandos.h"
#include "dialogo.h"
#include "estilos/paleta.h"
#include "files/whole_file.h"
#include "pide_destino.h"
#include "propiedades/colores.h"
#include "registro.h"
#include "traduccion.h"
#include "ui_paleta_colores.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileDialog>

using namespace engine;

namespace {

// Both are included. The grid ends at 249, so only a loaded file can alter 250 in the working
// copy.
constexpr int primero = 10, ultimo = 250; // colours that the user can change

// A colour by its three parts.
struct Mezcla {
    QGroupBox *grupo;
    QLabel *muestra;
    // Red, green and blue in this order, as color() and muestraColor() shift them.
    std::array<QSlider *, 3> barras;
    std::array<QLineEdit *, 3> numeros;

    std::uint32_t color() const {
        // Expects sliders between 0 and 255, because a larger value would spill into the part
        // above. 255, 128 and 0 give 0xFF8000.
        return static_cast<std::uint32_t>(barras[0]->value() << 16 | barras[1]->value() << 8 | barras[2]->value());
    }
    void muestraColor(std::uint32_t color) const {
        for (int parte = 0; parte < 3; ++parte)
            barras[parte]->setValue(color >> (16 - 8 * parte) & 0xFF);
        // Needed even after moving the sliders, since setValue() emits nothing when the value
        // stays the same.
        actualiza();
    }
    void actualiza() const {
        QPalette suya = muestra->palette();
        suya.setColor(QPalette::Window, QColor::fromRgb(color()));
        muestra->setPalette(suya);
        muestra->setAutoFillBackground(true);
        // A number that the user is still typing is left alone; otherwise an update would replace
        // the text under the cursor.
        for (int parte = 0; parte < 3; ++parte)
            if (!numeros[parte]->hasFocus() || !numeros[parte]->isModified())
                numeros[parte]->setText(QString::number(barras[parte]->value()));
    }
};

// Works on paleta, a copy of the drawing's palette. A selection in the grid sets primera and
// ultima and loads their colours into the two mixes; applying runs a gradient between them in the
// copy, and ejecuta() takes it to the document.
class Dialogo {
public:
    explicit Dialogo(const TForm1 &d) : documento(d.documento()), paleta(documento.settings().palette) {
        ui.botones->button(QDialogButtonBox::Ok)->setProperty("nombres", QStringList{"BotonAceptar"});
        ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"BotonCancelar"});
        // Filled before conecta(), whose lambdas keep references to these elements.
        mezclas = {
            Mezcla{ui.GroupBox1, ui.Panel1, {ui.TrackBar1, ui.TrackBar2, ui.TrackBar3}, {ui.Edit1, ui.Edit2, ui.Edit3}},
            Mezcla{
                ui.GroupBox2, ui.Panel2, {ui.TrackBar4, ui.TrackBar5, ui.TrackBar6}, {ui.Edit4, ui.Edit5, ui.Edit6}}};
        const auto indice = [](int fila, int columna) { return IndiceCelda({columna, fila}); };
        PreparaTablaColores(*ui.DrawGrid1, 10, 24, indice, paleta);
        // One rectangle at a time, as muestraSeleccion() reads only the first range.
        ui.DrawGrid1->setSelectionMode(QTableWidget::ContiguousSelection);
        conecta();
        ui.DrawGrid1->setCurrentCell(0, 0);
        muestraSeleccion();
    }

    void ejecuta() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
        const Palette antes = documento.settings().palette;
        // Loading a file can overwrite all 256 entries of the copy, but only 10 to 250 reach the
        // drawing.
        documento.changeSettings([this](Settings &valores) {
            std::copy(paleta.begin() + primero, paleta.begin() + ultimo + 1, valores.palette.begin() + primero);
        });
        if (documento.settings().palette == antes) return;
        documento.setModified(true); // no undo step tells that there is something to save
    }

private:
    void conecta() {
        const auto al = [this](auto *quien, auto senal, auto hace) { QObject::connect(quien, senal, &dialogo, hace); };
        al(ui.DrawGrid1, &QTableWidget::itemSelectionChanged, [this] { muestraSeleccion(); });
        for (const Mezcla &mezcla : mezclas)
            for (int parte = 0; parte < 3; ++parte) {
                al(mezcla.barras[parte], &QSlider::valueChanged, [&mezcla] { mezcla.actualiza(); });
                const auto ajustaComponente = [&mezcla, parte] {
                    const Leido valor = LeeNumeroDecimal(mezcla.numeros[parte]->text());
                    if (!valor) return; // the dialog is not accepted with it
                    // Clearing the mark lets actualiza() rewrite the field even while it has the
                    // focus, so a typed 300 turns into 255.
                    mezcla.numeros[parte]->setModified(false);
                    mezcla.barras[parte]->setValue(int(std::lrint(std::clamp(*valor, 0., 255.)))); // halves to even
                    // Called directly because a slider already at 255 sends no signal when 300 is
                    // typed.
                    mezcla.actualiza();
                };
                al(mezcla.numeros[parte], &QLineEdit::editingFinished, ajustaComponente);
                // Enter also applies the mix to the selected cells, so that the typed number is in
                // the copy before the dialog closes.
                al(mezcla.numeros[parte], &QLineEdit::returnPressed,
                   [this, ajustaComponente] { // which accepts the dialog too
                       ajustaComponente();
                       ui.BotonAplicar->click();
                   });
            }
        al(ui.BotonAplicar, &QPushButton::clicked, [this] {
            // With one cell selected the second mix is hidden, so the first gives both ends of the
            // gradient.
            Degrada(paleta, primera, ultima, mezclas[0].color(), (primera == ultima ? mezclas[0] : mezclas[1]).color());
            pintaTabla();
        });
        al(ui.BotonRestaurar, &QPushButton::clicked, [this] {
            // Goes back to the document's palette, which drops applied gradients and loaded files
            // not yet accepted.
            paleta = documento.settings().palette;
            pintaTabla();
            muestraSeleccion();
        });
        al(ui.BRecuperar, &QPushButton::clicked, [this] { abre(); });
        al(ui.BGrabar, &QPushButton::clicked, [this] { graba(); });
    }

    // The last cell is the one under the pointer, the first one the opposite corner.
    void muestraSeleccion() {
        const QList<QTableWidgetSelectionRange> partes = ui.DrawGrid1->selectedRanges();
        // Without a selection the previous corners and mixes stay.
        if (partes.isEmpty()) return;
        const QTableWidgetSelectionRange &parte = partes.front();
        ultima = {ui.DrawGrid1->currentColumn(), ui.DrawGrid1->currentRow()};
        // With columns 3 to 7 selected and the current cell in 3, primera gets 7; with it in 7, 3.
        // Rows work alike, and in a single cell both corners coincide.
        primera = {ultima.columna == parte.leftColumn() ? parte.rightColumn() : parte.leftColumn(),
                   ultima.fila == parte.topRow() ? parte.bottomRow() : parte.topRow()};
        ui.Ultimo->setCurrentWidget(primera == ultima ? static_cast<QWidget *>(ui.Pista) : ui.GroupBox2);
        for (const auto &[mezcla, celda] : {std::pair{&mezclas[0], primera}, {&mezclas[1], ultima}}) {
            const int indice = IndiceCelda(celda);
            mezcla->grupo->setTitle(Traduce("Color") + QString(" %1").arg(indice));
            mezcla->muestraColor(paleta[indice]);
        }
    }

    void pintaTabla() {
        // Each cell must already have its item, as only its colour is replaced.
        for (int fila = 0; fila < 10; ++fila)
            for (int columna = 0; columna < 24; ++columna)
                ui.DrawGrid1->item(fila, columna)
                    ->setData(Qt::UserRole + 1, QColor::fromRgb(paleta[IndiceCelda({columna, fila})]));
    }

    static QString filtro() { return Traduce("Datos de paleta VARKO") + " (*.pal *.Pal *.PAL)"; }
    void anotaFichero(const QString &ruta) {
        ajustes.Paleta = ruta;
        ui.GroupBox3->setTitle(QFileInfo(ruta).fileName());
    }

    void abre() {
        const QString ruta = QFileDialog::getOpenFileName(&dialogo, ui.BRecuperar->text(), ajustes.Paleta, filtro());
        if (ruta.isEmpty()) return;
        // A refused file leaves paleta as it was, because LeeFicheroPaleta() checks before it
        // writes.
        if (!LeeFicheroPaleta(files::readWhole(ruta).bytes, paleta))
            return Avisa(Traduce("No se puede leer el archivo") + ":\n\n" + QDir::toNativeSeparators(ruta));
        anotaFichero(ruta);
        pintaTabla();
        muestraSeleccion();
    }

    void graba() {
        const QString ruta = PideDestino(&dialogo, ui.BGrabar->text(), ajustes.Paleta, filtro(), ".pal");
        if (ruta.isEmpty()) return;
        // Saves the working copy, accepted or not. The chosen file goes first and the readable
        // list second; a failure in either ends the function, so the path is noted only when both
        // were written.
        for (const auto &[donde, datos] :
             {std::pair{ruta, FicheroDePaleta(paleta)}, {CarpetaDatos() + "paleta.txt", ListaDePaleta(paleta)}})
            if (const files::Written escrito = files::writeWhole(donde, datos); !escrito)
                return Avisa(QDir::toNativeSeparators(donde) + "\n\n" + escrito.error);
        anotaFichero(ruta);
    }

    Document &documento;
    Palette paleta; // as it will be
    CeldaPaleta primera, ultima;
    std::array<Mezcla, 2> mezclas;
    QDialog dialogo{FIni};
    Ui::FPaleta ui = PreparaDialogo<Ui::FPaleta>(dialogo);
};

} // namespace

void RegistraPaleta(Registro &registro) {
    registro.orden(comando::Paleta, [](TForm1 &dibujo) { Dialogo(dibujo).ejecuta(); });
}
