// The print window: each change becomes a plan of the sheet, the plan goes into the drawing, and the preview shows it.
#include "impresion.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques/dialogo_insercion.h"
#include "carpetas.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "elige_impresora.h"
#include "files/whole_file.h"
#include "impresoras.h"
#include "pide_destino.h"
#include "rejilla_plumillas.h"
#include "render/printing.h"
#include "segnales.h"
#include "textos.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ui_impresion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileDialog>
#include <QKeyEvent>
#include <QPrinterInfo>

using namespace engine;

namespace {

// The settings that the window showed last, and the program's pens: saved on request only.
AjustesImpresion ultimo;
Plumillas plumillas;

// A table that is refused leaves the pens as they were, since LeePlumillas checks before it
// writes.
bool leePlumillas(const QString &ruta) {
    return LeePlumillas(plumillas, files::readWhole(RutaFichero(ruta)).bytes);
}

// Margins and sizes on paper are shown in millimetres, or in inches.
bool enPulgadas() {
    return ajustes.UnidadesDibujo > 2;
}
// Multiply what is typed to get millimetres, divide to show them: 254 mm appear as 10 in.
double milimetros() { // of the unit shown
    return enPulgadas() ? 25.4 : 1;
}

// The extents are moved so that the base point lies at the origin, as Planea expects them. Without
// a block the box is empty.
Box cajaBloque(const Document &documento, const Block *bloque) {
    return bloque ? Transform::move(bloque->base * -1)(documento.extents(bloque->space)) : Box();
}

// Two opposite corners are enough only while giro sets the view's edges square to the axes. For
// the model, planea sees to that by taking the camera's own rotation.
Box vistaEntera(const DrawingView &vista, const Transform &giro) {
    Box caja;
    for (const QPoint &pixel : {QPoint(0, 0), QPoint(vista.width(), vista.height())})
        caja.add(giro(vista.toDrawing(pixel)));
    return caja;
}

// The part before the bar is the description. The pattern is added in Qt's form and in both cases,
// because file names may be case-sensitive.
QString filtroPlumillas() {
    return Traduce("Datos de impresión VARKO|*.PIM").section('|', 0, 0) + " (*.pim *.PIM)";
}

} // namespace

// The window writes each plan straight into the drawing while it is open. One undo session spans
// all of it, and at the end the session is either kept whole or rolled back.
void Imprime(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const SegnalesOcultas sinSegnales(documento);
    const LayoutId presentacion = documento.activeLayout();
    const int bloques = documento.blocks().count();
    // A copy, not a reference: the window changes the layout, and this is what it gets compared
    // with.
    const Layout antes = documento.layouts()[presentacion];
    const auto cajetin = [&] { return documento.find(LeePuestos(documento, presentacion).cajetin); };
    const EntityPtr cajetinAntes = cajetin();
    Undo sesion(documento);
    TFimpresion ventana(dibujo);
    FIni->ejecutor.espera(ventana);
    // Must come before the layout is read again, because termina stores the settings and clears
    // the model of frame and title block.
    const bool usada = ventana.termina();
    const Layout hoja = documento.layouts()[presentacion];
    const bool igual = // printed once more
        hoja.print == antes.print && hoja.properties == antes.properties && cajetin() == cajetinAntes;
    const bool cambiada = usada && !igual;
    // There is something to see, and so to undo, on a sheet, or when the number of blocks has
    // changed while the window was open.
    const bool seVe = hoja.space != documento.model() || documento.blocks().count() != bloques;
    if (cambiada && seVe) return sesion.commit();

    // Nothing of it stands in the model: there the next undo is for what was drawn.
    sesion.rollBack();
    if (!cambiada) return;
    {
        // The rollback took the new settings away as well. They are put back from the copy in
        // hoja, without becoming an undo step.
        const WithoutUndo callado(documento);
        documento.change(presentacion, [&](Layout &suya) {
            suya.print = hoja.print;
            suya.properties = hoja.properties;
        });
    }
    documento.setModified(true);
}

TFimpresion::TFimpresion(TForm1 &d)
    : QDialog(FIni), ui(std::make_unique<Ui::Fimpresion>()), dibujo(d), documento(d.documento()),
      presentacion(documento.activeLayout()), pintor(documento) {
    ui->setupUi(this);
    PreparaDialogo(*this);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    setWindowTitle(FIni->windowTitle()); // it tells the drawing
    for (const auto &[boton, nombre] : {std::pair<QAbstractButton *, const char *>{ui->BEligeVentana, "AccZoomVentana"},
                                        {ui->BRecuperar, "AccAbre"},
                                        {ui->BGrabar, "AccGrabar"},
                                        {ui->BotonAyuda, "AccAyuda"},
                                        {ui->Button6, "AccImprimir"}})
        boton->setIcon(FIni->accion(nombre)->icon());
    for (QLabel *unidad : {ui->LUnidad1, ui->LUnidad2, ui->LUnidad3})
        unidad->setText(enPulgadas() ? "in" : "mm");

    // The pens are read the first time the window opens. Later windows go on with the table in
    // memory, with changes that were never written to a file.
    if (static bool leidas = false; !std::exchange(leidas, true)) {
        if (!leePlumillas(ajustes.DatosImpresion))
            FIni->AnadeHistorial(Traduce("No se pueden leer las plumillas:") + ' ' +
                                 QDir::toNativeSeparators(ajustes.DatosImpresion));
        ultimo.papel.printer = QPrinterInfo::defaultPrinterName();
    }
    ui->EtiArchivo->setText(QFileInfo(ajustes.DatosImpresion).fileName());
    rejilla = new RejillaPlumillas(*ui->DrawGrid1, *ui->ColorBox1, *ui->ComboGruesos, plumillas, documento);

    elegido = LeeAjustes(documento, presentacion, ultimo);
    puestos = LeePuestos(documento, presentacion);
    // A drawing from elsewhere names the printers of others.
    if (QString &impresora = elegido.papel.printer;
        !impresora.isEmpty() && !QPrinterInfo::availablePrinterNames().contains(impresora)) {
        // The message has to be put together before the name is cleared, as impresora refers to
        // the setting itself.
        FIni->AnadeHistorial(Traduce("Se imprimirá en PDF, porque no está la impresora: ") + impresora);
        impresora.clear();
    }
    // The signals are connected before the first fill. That does no harm: while muestra fills the
    // fields, mostrando makes cambia return at once.
    conecta();
    conectaCampos();
    // The window is not visible yet, so this draws no preview; the panel's resize event does it
    // later.
    actualiza();
}

TFimpresion::~TFimpresion() = default;

// For the caller to ask once the window is closed. False: the user changed nothing and did not
// print, and the caller drops the session.
bool TFimpresion::termina() {
    ultimo = elegido;
    if (!cambiado) return false;
    // When it was on, this fires toggled, and actualiza writes the full set of pens into the
    // layout.
    ui->BotonFiltrar->setChecked(false); // the pens that are stored are always all of them
    GuardaAjustes(documento, presentacion, elegido, puestos);
    // In the model, frame and title block stand only as long as the window needs them for the
    // preview and the print.
    if (elegido.modelo)
        for (const Id id : {puestos.marco, puestos.cajetin})
            documento.remove(id);
    return true;
}

// The way for changes to the settings: edit, note whether anything differs, plan anew. The plan is
// made even when nothing differs, so that the fields get their proper text back. The scale that a
// plan writes into elegido comes after the comparison and does not count as a change by the user.
template <class Cambio>
void TFimpresion::cambia(Cambio edita) {
    if (mostrando) return;
    const AjustesImpresion antes = elegido;
    edita(elegido);
    if (!(elegido == antes)) cambiado = true;
    actualiza();
}

// The frame and the title block that stand there already do not count.
Box TFimpresion::extension(double unidadesPorMm) {
    // Ids that are empty are passed over, as when no frame has been drawn.
    const auto oculta = [this](bool ocultos) {
        for (const Id id : {puestos.marco, puestos.cajetin})
            if (id) documento.hide(id, ocultos);
    };
    // If they were measured too, the frame would be part of what it has to enclose. They must be
    // shown again before returning, or preview and print would lack them.
    oculta(true);
    const Box caja = documento.extents(documento.layouts()[presentacion].space, unidadesPorMm, elegido.papel.rotation);
    oculta(false);
    return caja;
}

Plano TFimpresion::planea() {
    // Looked up by name for each plan. Null when the name is empty or unknown, and then cajaBloque
    // gives an empty box.
    const Block *bloque = documento.blocks().find(elegido.cajetin.bloque);
    const auto con = [&](const Box &area) {
        return Planea(elegido, area, cajaBloque(documento, bloque), ajustes.metrosPorUnidad());
    };
    // The model is printed as its view is turned.
    elegido.papel.rotation = elegido.modelo ? dibujo.MotorDibujo->camera().rotation : 0;
    // The areas handed to Planea are all in the drawing as turned by this; extension gets there by
    // passing the rotation to extents.
    const Transform giro = Transform::rotate({}, elegido.papel.rotation);
    Plano plano;
    if (elegido.area == AjustesImpresion::Pantalla) {
        plano = con(vistaEntera(*dibujo.MotorDibujo, giro));
    } else if (elegido.area == AjustesImpresion::Ventana) {
        plano = con({giro(elegido.papel.windowFrom), giro(elegido.papel.windowTo)});
    } else {
        // Texts and marks that keep their size on paper reach farther at a smaller scale. A plan that is fitted makes
        // room for them, step by step. It would vanish beside one that is wider than the paper: that one is cut off.
        const auto unidadesPorMm = [&] { return plano.papel.drawingUnits / plano.papel.paperMm; };
        // Kept from the first pass, in case the steps below never settle.
        Plano primero;
        bool cabe = false;
        // There is no scale to measure at before a first plan exists, so this one starts from 0.
        plano = con(extension(0));
        // Each pass measures at the scale of the plan before. It is settled when the units per mm
        // grow by less than 0.1 %: from 50 to 52 it goes on, from 52 to 52.04 it stops. With a
        // fixed scale one pass is enough.
        for (int paso = 0; paso < 20 && !cabe; ++paso) {
            const double antes = unidadesPorMm();
            plano = con(extension(antes));
            cabe = !elegido.ajustar || unidadesPorMm() < 1.001 * antes;
            if (paso == 0) primero = plano;
        }
        if (!cabe) plano = primero;
    }
    // Planea gets only the block's extents, so the id is added here. AplicaPlano draws no title
    // block without it.
    if (plano.cajetin) plano.cajetin->block = bloque->id;
    return plano;
}

// The order matters: the plan goes into the drawing first, because the preview is drawn from the
// drawing and not from the settings.
void TFimpresion::actualiza() {
    Plano plano = planea();
    // The pens go into the plan and not into elegido, so the filter never becomes part of the
    // user's settings.
    plano.papel.pens =
        PlumasImpresion(plumillas, documento.settings().palette,
                        ui->BotonFiltrar->isChecked() ? std::optional(rejilla->elegidos()) : std::nullopt);
    // The scale in force goes back to the settings: for a fitted plan it is the one that was
    // worked out, and the field shows it.
    elegido.escala = plano.escala;
    AplicaPlano(documento, presentacion, plano, puestos);
    muestra();
    if (isVisible()) pinta();
}

void TFimpresion::pinta() {
    // In device pixels: a panel 200 wide at a ratio of 1.5 needs 300. Setting the ratio on the
    // image afterwards brings it back to 200 on the screen.
    const QSize talla = ui->Panel1->size() * devicePixelRatio();
    QImage imagen =
        printing::preview(documento, presentacion, talla, &pintor, palette().color(QPalette::Window).darker(118));
    imagen.setDevicePixelRatio(devicePixelRatio());
    ui->Panel1->setPixmap(QPixmap::fromImage(imagen));
}

void TFimpresion::muestra() {
    const PrintSettings &papel = elegido.papel;
    const Cajetin &cajetin = elegido.cajetin;
    // Setting a control fires the same signals as the user's hand. Without this mark each of them
    // would start another plan from within this one.
    mostrando = true;
    ui->Nomimpresora->setText(NombreImpresora(papel.printer));
    ui->BPapel->setText(ui->BPapel->fontMetrics().elidedText(papel.paper, Qt::ElideRight, 110)); // others' are long
    (papel.landscape ? ui->orihorizontal : ui->OriVertical)->setChecked(true);
    ui->panel1212->setVisible(elegido.modelo);
    // In the order of the enum Area, whose value is the index.
    const std::array areas{ui->Extension, ui->Pantalla, ui->Ventana};
    areas[elegido.area]->setChecked(true);
    ui->GroupBox2->setVisible(!elegido.comoEsta());
    // A text that can't be read stays in its field until it is mended or given up.
    if (!ui->Comboescala->lineEdit()->isModified()) ui->Comboescala->setCurrentText(elegido.escala);
    ui->Ajuspapel->setChecked(elegido.ajustar);
    ui->Comboescala->setEnabled(!elegido.ajustar);
    // Positions count from 1 and rows of the list from 0: the centre, 5, is row 4.
    ui->ComboPosicion->setCurrentIndex(elegido.posicion - 1);
    // A field with the modified mark holds a text that is still being typed or could not be read,
    // and it is left alone.
    for (const auto &[campo, mm] : {std::pair{ui->MarIzquierdo, papel.left},
                                    {ui->MarSuperior, papel.top},
                                    {ui->MarDerecho, papel.right},
                                    {ui->MarInferior, papel.bottom}})
        if (!campo->isModified()) PonValorControl(campo, false, mm / milimetros());
    ui->CBMargenVisible->setChecked(elegido.marco);
    ui->Paginas->setTabVisible(ui->Paginas->indexOf(ui->TabCajetin), elegido.marco);
    ui->CBCajetinvisible->setChecked(cajetin.visible);
    ui->EtiBloque->setText(cajetin.bloque);
    // The sizes are whole millimetres, but the division is by a double: 180 mm show as about 7.09
    // in.
    for (const auto &[campo, mm] : {std::pair{ui->EAnchocajetin, cajetin.ancho}, {ui->EAltocajetin, cajetin.alto}})
        if (!campo->isModified()) PonValorControl(campo, false, mm / milimetros());
    ui->CBCajetinProporcional->setChecked(cajetin.proporcional);
    ui->CBPosicionCajetin->setCurrentIndex(cajetin.posicion - 1);
    ui->CBBlancoYnegro->setChecked(papel.blackAndWhite);
    ui->Edit12->setValue(papel.copies);
    mostrando = false;
}

void TFimpresion::conecta() {
    // pon is captured by value in the slot, since it is called long after conecta has returned.
    const auto marca = [this](QAbstractButton *boton, auto pon) {
        connect(boton, &QAbstractButton::toggled, this,
                [this, pon](bool esta) { cambia([&](AjustesImpresion &a) { pon(a, esta); }); });
    };
    const auto area = [this](QAbstractButton *boton, AjustesImpresion::Area cual) {
        connect(boton, &QAbstractButton::toggled, this, [this, cual](bool esta) {
            // Switching areas fires toggled twice, for the button that goes off and for the one
            // that goes on. Only the second makes a plan.
            if (esta) cambia([&](AjustesImpresion &a) { a.area = cual; });
        });
    };
    const auto lista = [this](QComboBox *combo, auto pon) {
        connect(combo, &QComboBox::currentIndexChanged, this,
                [this, pon](int cual) { cambia([&](AjustesImpresion &a) { pon(a, cual + 1); }); });
    };
    // One connection serves both orientations: switched off means upright.
    marca(ui->orihorizontal, [](AjustesImpresion &a, bool esta) { a.papel.landscape = esta; });
    area(ui->Extension, AjustesImpresion::Extension);
    area(ui->Pantalla, AjustesImpresion::Pantalla);
    area(ui->Ventana, AjustesImpresion::Ventana);
    marca(ui->Ajuspapel, [](AjustesImpresion &a, bool esta) { a.ajustar = esta; });
    lista(ui->ComboPosicion, [](AjustesImpresion &a, int sitio) { a.posicion = sitio; });
    marca(ui->CBMargenVisible, [](AjustesImpresion &a, bool esta) { a.marco = esta; });
    marca(ui->CBCajetinvisible, [](AjustesImpresion &a, bool esta) { a.cajetin.visible = esta; });
    marca(ui->CBCajetinProporcional, [](AjustesImpresion &a, bool esta) { a.cajetin.proporcional = esta; });
    lista(ui->CBPosicionCajetin, [](AjustesImpresion &a, int sitio) { a.cajetin.posicion = sitio; });
    marca(ui->CBBlancoYnegro, [](AjustesImpresion &a, bool esta) { a.papel.blackAndWhite = esta; });
    // A 0 becomes 1 and -3 becomes 3. The corrected value calls this slot again from within
    // setValue; that inner call stores it, and the outer one then finds it equal and returns.
    connect(ui->Edit12, &QSpinBox::valueChanged, this, [this](int escritas) {
        const int copias = std::max(1, std::abs(escritas));
        ui->Edit12->setValue(copias);
        if (mostrando || copias == elegido.papel.copies) return;
        elegido.papel.copies = copias; // nothing to be seen
        // Written to the layout directly, because no plan follows that would carry it there.
        documento.change(presentacion, [copias](Layout &hoja) { hoja.print.copies = copias; });
        cambiado = true;
    });

    connect(rejilla, &RejillaPlumillas::cambiada, this, &TFimpresion::cambiaPlumillas);
    // Goes round cambia: the filter alters what is seen, not the settings, so cambiado stays as it
    // is.
    connect(ui->BotonFiltrar, &QAbstractButton::toggled, this, &TFimpresion::actualiza);
    connect(rejilla, &RejillaPlumillas::seleccionada, this, [this] {
        if (ui->BotonFiltrar->isChecked()) actualiza();
    });
    connect(ui->BRecuperar, &QAbstractButton::clicked, this, &TFimpresion::recupera);
    connect(ui->BGrabar, &QAbstractButton::clicked, this, &TFimpresion::graba);
    connect(ui->BEligeVentana, &QAbstractButton::clicked, this, &TFimpresion::eligeVentana);
    connect(ui->BuscaBloque, &QAbstractButton::clicked, this, &TFimpresion::eligeBloque);
    // clicked comes from the user only, and after toggled, so visible is already set here. If he
    // then picks no block, it is taken back.
    connect(ui->CBCajetinvisible, &QAbstractButton::clicked, this, [this](bool esta) {
        const auto hay = [this] { return documento.blocks().find(elegido.cajetin.bloque) != nullptr; };
        if (!esta || hay()) return;
        eligeBloque(); // without one there is nothing to show
        if (!hay()) cambia([](AjustesImpresion &a) { a.cajetin.visible = false; });
    });
    connect(ui->Nomimpresora, &QAbstractButton::clicked, this, [this] { eligeImpresora(false); });
    connect(ui->BPapel, &QAbstractButton::clicked, this, [this] { eligeImpresora(true); });
    connect(ui->BotonAyuda, &QAbstractButton::clicked, this, [] { FIni->Comandoayuda(); });
    connect(ui->Button6, &QAbstractButton::clicked, this, &TFimpresion::imprime);
    ui->Panel1->installEventFilter(this);
}

// A field counts when the user leaves it with another text.
void TFimpresion::conectaCampos() {
    // lee puts the field's text into the settings and returns whether it could be read.
    const auto campo = [this](QLineEdit *edit, auto lee) {
        edit->installEventFilter(this);
        connect(edit, &QLineEdit::editingFinished, this, [this, edit, lee] {
            // Enter and the loss of focus can both end the editing. After the first the mark is
            // gone, and the second does nothing.
            if (!edit->isModified()) return;
            // The mark is set inside the edit, before cambia calls muestra: a text that was read
            // is replaced by its tidy form, one that was not stays.
            cambia([&](AjustesImpresion &a) { edit->setModified(!lee(a)); });
        });
    };
    const auto numero = [&](QLineEdit *edit, auto pon) {
        edit->setProperty("unidad", enPulgadas() ? "in" : "mm");
        campo(edit, [edit, pon](AjustesImpresion &a) {
            const Leido leido = LeeControl(edit);
            // The sign is dropped and the value turned into millimetres: -1.5 in inches gives
            // 38.1.
            if (leido) pon(a, std::abs(*leido) * milimetros());
            return leido.has_value();
        });
    };
    const auto margen = [&](QLineEdit *edit, double PrintSettings::*cual) {
        numero(edit, [cual](AjustesImpresion &a, double mm) { a.papel.*cual = mm; });
    };
    const auto medida = [&](QLineEdit *edit, int Cajetin::*cual) {
        if (enPulgadas()) edit->setProperty("decimales", 2);
        numero(edit, [cual](AjustesImpresion &a, double mm) {
            // Less than 1 mm is ignored, and as the text counts as read, the old size returns to
            // the field. The upper limit keeps the conversion within int, which cuts off decimals:
            // 2.5 in are 63.5 mm and are kept as 63.
            if (mm >= 1) a.cajetin.*cual = int(std::min(mm, 1e5));
        });
    };
    margen(ui->MarIzquierdo, &PrintSettings::left);
    margen(ui->MarSuperior, &PrintSettings::top);
    margen(ui->MarDerecho, &PrintSettings::right);
    margen(ui->MarInferior, &PrintSettings::bottom);
    medida(ui->EAnchocajetin, &Cajetin::ancho);
    medida(ui->EAltocajetin, &Cajetin::alto);

    const auto ponEscala = [](AjustesImpresion &a, const QString &texto) {
        // The scale in force is passed along, so that "50" after "1/100.00" becomes "1/50.00".
        const auto escala = LeeEscala(texto, a.escala, ajustes.metrosPorUnidad());
        if (escala) a.escala = escala->texto();
        return escala.has_value();
    };
    campo(ui->Comboescala->lineEdit(), [this, ponEscala](AjustesImpresion &a) {
        ponEscala(a, ui->Comboescala->currentText());
        return true; // what is no scale gives way to the one before
    });
    // Picking a row leaves the line unmodified, so the handler of the field would pass it over.
    connect(ui->Comboescala, &QComboBox::activated, this, [this, ponEscala](int cual) {
        cambia([&](AjustesImpresion &a) { ponEscala(a, ui->Comboescala->itemText(cual)); });
    });
    for (QComboBox *lista : {ui->Comboescala, ui->ComboGruesos})
        lista->installEventFilter(this); // its line is told the keys past the filters
}

bool TFimpresion::eventFilter(QObject *objeto, QEvent *evento) {
    if (objeto == ui->Panel1) {
        // The preview is made for the panel's exact size and has to be drawn again with each new
        // one. False lets the event go on to the panel.
        if (evento->type() == QEvent::Resize) pinta();
        return false;
    }
    const auto *lista = qobject_cast<QComboBox *>(objeto);
    // For an editable list the key is caught at the list, and the text to look after is in its
    // line.
    QLineEdit *campo = lista ? lista->lineEdit() : qobject_cast<QLineEdit *>(objeto);
    if (!campo || evento->type() != QEvent::KeyPress) return QDialog::eventFilter(objeto, evento);
    const int tecla = static_cast<QKeyEvent *>(evento)->key();
    // Enter only ends the field. Moving the focus away makes the line report its end of editing,
    // and the key is swallowed so that it does not press a button of the dialog.
    const bool acaba = tecla == Qt::Key_Return || tecla == Qt::Key_Enter;
    // Escape gives up a changed text. In an unchanged field it goes on to the dialog, which
    // closes.
    const bool vuelve = tecla == Qt::Key_Escape && campo->isModified();
    // Has to come before the focus moves: the handler of editingFinished would otherwise take the
    // text that is being given up. Afterwards muestra restores the field.
    if (vuelve) campo->setModified(false);
    if (acaba || vuelve) ui->DrawGrid1->setFocus();
    if (vuelve) muestra();
    return acaba || vuelve;
}

void TFimpresion::eligeVentana() {
    std::optional<Point> primera, segunda;
    {
        // Lives only as long as the two questions, and has ended before the plan is made.
        const EligeEnDibujo elige(*this);
        DrawingView &vista = *dibujo.MotorDibujo;
        primera = vista.askPoint({.prompt = textos::IndiquePrimeraEsquina, .straight = false});
        if (primera) segunda = vista.askCorner(*primera, textos::IndiqueSegundaEsquina, Band::Rectangle);
    }
    // Asking for points lets other events in. When the drawing does not go on, nothing of it may
    // be touched.
    if (!dibujo.sigue()) return;
    cambia([&](AjustesImpresion &a) {
        a.area = AjustesImpresion::Ventana;
        // Without a second corner the area still becomes the window, with the corners it had
        // before.
        if (!segunda) return;
        a.papel.windowFrom = *primera;
        a.papel.windowTo = *segunda;
    });
}

void TFimpresion::eligeBloque() {
    const BlockId elegida = EligeBloque(dibujo, elegido.cajetin.bloque);
    if (!elegida) return;
    cambia([&](AjustesImpresion &a) {
        // The name is stored, not the id; planea finds the block by it.
        a.cajetin.bloque = documento.blocks()[elegida].name;
        a.cajetin.visible = true;
    });
}

// The pens are no part of AjustesImpresion, so cambia would find nothing different. The mark is
// set by hand.
void TFimpresion::cambiaPlumillas() {
    cambiado = true;
    actualiza();
}

void TFimpresion::eligeImpresora(bool papel) {
    // The dialog works on a copy. The whole of it is taken over on acceptance, in a single change
    // with one plan.
    PrintSettings nuevo = elegido.papel;
    if (EligeImpresora(this, nuevo, papel)) cambia([&](AjustesImpresion &a) { a.papel = nuevo; });
}

void TFimpresion::recupera() {
    const QString ruta =
        QFileDialog::getOpenFileName(this, Traduce("Abrir"), ajustes.DatosImpresion, filtroPlumillas());
    if (ruta.isEmpty()) return;
    // On failure the pens, the path in the settings and the name shown all stay.
    if (!leePlumillas(ruta))
        return Avisa(Traduce("No se puede leer el archivo") + "\n\n" + QDir::toNativeSeparators(ruta));
    ajustes.DatosImpresion = ruta;
    ui->EtiArchivo->setText(QFileInfo(ruta).fileName());
    // The grid has to take up the new table before the plan, which may ask it for the chosen
    // colours.
    rejilla->inicializaColores();
    cambiaPlumillas();
}

void TFimpresion::graba() {
    const QString ruta = PideDestino(this, Traduce("Guardar"), ajustes.DatosImpresion, filtroPlumillas(), ".pim");
    if (ruta.isEmpty()) return;
    if (const auto escrito = files::writeWhole(ruta, BytesPlumillas(plumillas)); !escrito)
        return Avisa(escrito.error + "\n\n" + QDir::toNativeSeparators(ruta));
    ui->EtiArchivo->setText(QFileInfo(ruta).fileName());
}

void TFimpresion::imprime() {
    if (!AceptaNumeros(*this)) return;
    QString fichero;
    if (elegido.papel.printer.isEmpty()) {
        const QFileInfo plano(documento.fileName());
        // A sheet adds its name, as in "casa - Planta.pdf"; the model gives just "casa.pdf".
        const QString hoja = elegido.modelo ? QString() : " - " + documento.layouts()[presentacion].name;
        fichero = PideDestino(this, Traduce("Imprimir"), plano.path() + '/' + plano.completeBaseName() + hoja + ".pdf",
                              "PDF (*.pdf)", ".pdf", /*sustituyeFinal=*/false);
        if (fichero.isEmpty()) return;
    }
    // Printing counts as use even when no setting was touched, so termina stores what was printed
    // with.
    cambiado = true;
    // The print is made from the drawing, so the latest settings must be in it first.
    actualiza();

    const QString texto = ui->Button6->text();
    bool parado = false;
    QString error;
    {
        // The block ends the job before any message is shown.
        Trabajo trabajo(Traduce("Imprimiendo..."));
        const auto progreso = [&](double parte) {
            ui->Button6->setText(QString("%1 %").arg(int(parte * 100)));
            // Notes whether the user has stopped and returns the opposite: true means go on.
            return !(parado = !trabajo(parte));
        };
        if (fichero.isEmpty())
            error = ImprimeEnPapel(documento, presentacion, progreso);
        else
            printing::writePdf(documento, presentacion, fichero, &error, progreso);
    }
    ui->Button6->setText(texto);
    // Asked first, because a stopped print on paper returns no error and would be reported as
    // delivered.
    if (parado)
        Avisa(Traduce("Se ha interrumpido la impresión."));
    else if (!error.isEmpty())
        Avisa(fichero.isEmpty() ? error : error + "\n\n" + QDir::toNativeSeparators(fichero));
    else if (!fichero.isEmpty())
        FIni->AnadeHistorial(Traduce("Impreso: ") + QDir::toNativeSeparators(fichero));
    else
        FIni->AnadeHistorial(Traduce("Entregado a la impresora: ") + elegido.papel.printer);
}
