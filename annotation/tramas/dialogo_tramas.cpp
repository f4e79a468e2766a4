/*
 * Shows the settings of a hatch, lets the user change them and hands them back. The constructor
 * fills the controls from AjustesTrama, muestraCampos arranges the rows for the chosen kind, and
 * valores reads the controls again. The last image and the last pattern are held apart from the
 * controls while another kind is shown, and nombre picks the one that counts. MuestraPatron draws
 * the samples among which eligePatron lets the user choose.
 */
#include "tramas/dialogo_tramas.h"

#include "acciones.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "dibujos.h"
#include "propiedades/elige_muestra.h"
#include "render/renderer.h"
#include "textos_anotacion.h"
#include "traduccion.h"
#include "ui_dialogo_tramas.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileDialog>

using namespace engine;

// Estimates how many strokes cross a unit of length and picks the height of the strip so that
// about four fit. Unbroken rows 0.25 apart give 4 strokes and a strip 1 high; rows 0.125 apart
// give 8 and a strip 0.5 high.
QPixmap MuestraPatron(const Document &documento, const HatchPattern &patron, const QWidget &donde) {
    const double escala = donde.devicePixelRatioF();
    const QSize talla = tallaMuestra * escala;
    QPixmap imagen(talla);
    imagen.setDevicePixelRatio(escala);
    imagen.fill(Qt::transparent);
    double trazos = 0, puntos = 0; // length of its strokes, and how many points, in a square of 1 x 1
    for (const HatchPattern::Row &fila : patron.rows) {
        // Such a row would divide by zero below; it adds nothing to the estimate.
        if (fila.step.y == 0) continue;
        double largo = 0, pintado = 0;
        // Positive numbers are strokes, negative ones gaps, zeros points. Dashes of 0.5 and -0.25
        // make largo 0.75 and pintado 0.5, so two thirds of the row is drawn; with rows 0.25 apart
        // it adds about 2.67.
        for (const double trazo : fila.dashes) {
            largo += std::abs(trazo);
            pintado += std::max(trazo, 0.0);
        }
        // A row without dashes is one unbroken line and counts in full.
        trazos += (largo > 0 ? pintado / largo : 1) / std::abs(fila.step.y);
        if (largo > 0) puntos += double(std::ranges::count(fila.dashes, 0)) / (largo * std::abs(fila.step.y));
    }
    // Points are counted by area and strokes by length; the root brings them together. 16 points
    // in the unit square weigh as much as 4 lines.
    trazos += std::sqrt(puntos);
    // With nothing counted the height is 1, which avoids a division by zero. The width follows the
    // proportions of the image.
    const double alto = trazos > 0 ? 4 / trazos : 1, ancho = alto * talla.width() / talla.height();
    Hatch trama;
    trama.loops = {{.vertices = {{{0, 0}}, {{ancho, 0}}, {{ancho, alto}}, {{0, alto}}}}};
    trama.fill = Fill{.kind = Fill::Pattern, .name = patron.name, .outline = false};
    const double pixeles = talla.height() / alto;
    QPainter pintor(&imagen);
    // The pixmap has a device pixel ratio, by which the painter would scale once more. This undoes
    // it, so that the renderer can reckon in real pixels.
    pintor.scale(1 / escala, 1 / escala);
    // y grows upward in the drawing and downward in the image: the negative scale turns it, and
    // the move by the height puts y = alto on the top edge and y = 0 on the bottom one. The mask
    // on the text colour drops its alpha.
    Renderer(documento).paint(
        pintor,
        {.toDevice = Transform::move({0, double(talla.height())}) * Transform::scale({}, pixeles, -pixeles),
         .size = talla,
         .pixelsPerMm = 4 * escala},
        std::array{Entity{.shape = trama}}, donde.palette().color(QPalette::Text).rgb() & 0xFFFFFF);
    return imagen;
}

// unidad starts as the unit of the kind that is loaded, so that the call of muestraCampos at the
// end leaves the scale as it was given.
TFTramas::TFTramas(TForm1 &d, const AjustesTrama &valores, bool editando)
    : QDialog(FIni), dibujo(d), ui(std::make_unique<Ui::FTramas>()), mascara(valores.relleno.mask),
      unidad(UnidadEscala(valores.relleno.kind)) {
    ui->setupUi(this);
    PreparaDialogo(*this);
    AceptaSi(*this, [this] {
        const bool elegido = !nombre().isEmpty();
        return Acepta(*ui->FicheroImagen, elegido || clase() != Fill::Picture, Traduce("Un archivo de imagen")) &&
               Acepta(*ui->ComboObjetos, elegido || clase() != Fill::BlockTile,
                      Traduce("El nombre de un bloque del dibujo"));
    });
    ui->BotonPatron->setIcon(Icono("AccAbre"));
    const Fill &relleno = valores.relleno;
    for (const Block &bloque : dibujo.documento().blocks())
        ui->ComboObjetos->addItem(bloque.name);
    // A block that is not in the list gives -1, which leaves none selected.
    ui->ComboObjetos->setCurrentIndex(relleno.kind == Fill::BlockTile ? ui->ComboObjetos->findText(relleno.name) : 0);
    if (relleno.kind == Fill::Picture) archivo = relleno.name;
    if (relleno.kind == Fill::Pattern) patron = relleno.name;
    // Row 0 of the list is the kind of value 1, and clase() adds the 1 back. The rows must
    // therefore stay in the order of Fill::Kind.
    ui->ComboTipoTrama->setCurrentIndex(relleno.kind - 1);
    const double grados = relleno.angle * 180 / pi;
    PonTextoControl(ui->MaskEscala, QString::number(relleno.scale, 'g', 6), relleno.scale);
    // The text is rounded to two decimals and the full number goes with it: 25.714286 is shown as
    // 25.71.
    PonTextoControl(ui->MaskAngulo, QString::number(std::round(grados * 100) / 100), grados);
    for (QLineEdit *campo : {ui->MaskEscala, ui->MaskAngulo})
        connect(campo, &QLineEdit::editingFinished, campo, [campo] { ReformateaNumero(campo); });
    ui->CheckContorno->setChecked(relleno.outline);
    for (const auto &[boton, modo] : {std::pair{ui->Recinto, AjustesTrama::Recinto},
                                      {ui->Puntos, AjustesTrama::Puntos},
                                      {ui->Particiones, AjustesTrama::Particiones}})
        boton->setChecked(valores.modo == modo);
    ui->CheckExcluir->setChecked(valores.excluir);
    ui->CheckModificar->setVisible(editando);
    // Connected before the box is set below, so that ticking it for an edit also clears
    // CheckExcluir, whatever the given settings said.
    connect(ui->CheckModificar, &QCheckBox::toggled, this, [this](bool si) {
        if (si) ui->CheckExcluir->setChecked(false);
    });
    ui->CheckModificar->setChecked(editando);
    connect(ui->CheckExcluir, &QCheckBox::toggled, this, [this](bool si) {
        if (si && ui->Particiones->isChecked()) ui->Recinto->setChecked(true);
    });
    // Connected after the index was set, so that muestraCampos first runs at the end, with the
    // fields filled.
    connect(ui->ComboTipoTrama, &QComboBox::currentIndexChanged, this, &TFTramas::muestraCampos);
    connect(ui->BotonPatron, &QToolButton::clicked, this, &TFTramas::eligePatron);
    ui->campos->setRowVisible(ui->ComboObjetos, false); // which has the others, or a pattern in its place
    // Reserves the height that the rows need while the others are visible; without it the space
    // would shrink and grow as muestraCampos hides and shows them.
    ui->arriba->addStrut(ui->campos->sizeHint().height());
    muestraCampos();
}

TFTramas::~TFTramas() = default;

bool TFTramas::modifica() const {
    return ui->CheckModificar->isChecked();
}

AjustesTrama::Modo TFTramas::modo() const {
    if (ui->Puntos->isChecked()) return AjustesTrama::Puntos;
    // Recinto is also the answer when no button is ticked.
    return ui->Particiones->isChecked() ? AjustesTrama::Particiones : AjustesTrama::Recinto;
}

Fill::Kind TFTramas::clase() const {
    return static_cast<Fill::Kind>(ui->ComboTipoTrama->currentIndex() + 1);
}

QString TFTramas::nombre() const {
    if (clase() == Fill::Picture) return archivo;
    if (clase() == Fill::BlockTile) return ui->ComboObjetos->currentText();
    return clase() == Fill::Pattern ? patron : QString();
}

AjustesTrama TFTramas::valores() const {
    const double escala = ValorControl(ui->MaskEscala);
    // The angle goes back to radians, 90 becoming about 1.5708, and a scale of zero or less
    // becomes 1. The mask passes through unseen and returns only with the fill that is edited.
    return {.relleno = {.kind = clase(),
                        .name = nombre(),
                        .angle = ValorControl(ui->MaskAngulo) * pi / 180,
                        .scale = escala > 0 ? escala : 1,
                        .outline = ui->CheckContorno->isChecked(),
                        .mask = mascara && modifica()},
            .modo = modo(),
            .excluir = ui->CheckExcluir->isChecked()};
}

void TFTramas::muestraCampos() {
    const Fill::Kind cual = clase();
    const bool imagen = cual == Fill::Picture, objeto = cual == Fill::BlockTile, conocido = cual == Fill::Pattern;
    const bool lineas = cual == Fill::Lines || cual == Fill::Crossed;
    const double antes = std::exchange(unidad, UnidadEscala(cual));
    const double escala = ValorControl(ui->MaskEscala) * unidad / antes;
    if (unidad != antes) PonTextoControl(ui->MaskEscala, QString::number(escala, 'g', 6), escala);
    // A fill may name a pattern that the drawing does not hold; this one takes its place.
    if (conocido && !dibujo.documento().patterns().find(patron)) patron = "ANGLE";
    ui->EtiPatron->setText(imagen ? Traduce("Archivo") : QString(textos::Patron));
    ui->FicheroImagen->setText(imagen ? QFileInfo(archivo).fileName() : patron);
    ui->FicheroImagen->setToolTip(imagen ? QDir::toNativeSeparators(archivo) : QString());
    ui->EtiEscala->setText(lineas ? QString(textos::Espaciado) : Traduce("Escala"));
    // One row serves both image and pattern, with its label and text changed above. A solid fill
    // shows none of these four rows.
    ui->campos->setRowVisible(ui->PanelPatronTrama, imagen || conocido);
    ui->campos->setRowVisible(ui->ComboObjetos, objeto);
    ui->campos->setRowVisible(ui->MaskEscala, imagen || objeto || conocido || lineas);
    ui->campos->setRowVisible(ui->MaskAngulo, objeto || conocido || lineas);
}

void TFTramas::eligePatron() {
    if (clase() == Fill::Picture) {
        const QString elegido =
            QFileDialog::getOpenFileName(this, Traduce("Imagen"), archivo.isEmpty() ? CarpetaDelPlano() : archivo,
                                         Traduce("Todos") + " (*.jpg *.jpeg *.png *.bmp *.ico *.tif *.tiff)");
        if (!elegido.isEmpty()) archivo = elegido;
    } else {
        std::vector<Muestra> muestras;
        // Stays -1 if no name matches. The index is read before push_back, so it is the place that
        // the sample is about to take.
        int actual = -1;
        for (const HatchPattern &uno : dibujo.documento().patterns()) {
            if (uno.name.compare(patron, Qt::CaseInsensitive) == 0) actual = static_cast<int>(muestras.size());
            muestras.push_back({MuestraPatron(dibujo.documento(), uno, *this), uno.name});
        }
        if (const auto fila = EligeMuestra(this, textos::Patron, muestras, actual))
            patron = muestras[static_cast<std::size_t>(*fila)].nombre;
    }
    muestraCampos();
}
