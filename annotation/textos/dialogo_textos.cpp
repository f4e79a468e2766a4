/*
 * Shows the text settings in a dialog and reads them back. muestra fills the controls from
 * valores, aplicaReglas disables and clears the boxes that don't go together after each click, and
 * lee checks the controls before it writes to valores, so a refused value leaves the settings as
 * they were. For new texts that hang on the pointer, accept keeps the dialog going: it calls
 * cuelga, which the owner must have set, and fills the controls again. The window for several
 * lines is a child that opens and closes with Checkmulti.
 */
#include "textos/dialogo_textos.h"

#include "acciones.h"
#include "ajustes.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "textos/compone.h"
#include "textos/texto_multilinea.h"
#include "traduccion.h"
#include "ui_dialogo_textos.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista.h"

using namespace engine;

namespace {

// A box that can't be ticked is not ticked either.
void permite(QCheckBox *casilla, bool posible) {
    // setChecked sends toggled but not clicked, and the rules hang on clicked, so clearing a box
    // here doesn't start them again. Checkmulti's toggled still closes its window.
    casilla->setEnabled(posible);
    if (!posible) casilla->setChecked(false);
}

// One button of the group is down, or none: a click on that one lifts it, another one takes its place.
QButtonGroup *unoComoMucho(QObject *dueno, std::initializer_list<std::pair<QAbstractButton *, int>> botones) {
    auto *grupo = new QButtonGroup(dueno);
    // An exclusive Qt group doesn't let the button that is down be lifted by a click, so the
    // exclusion is done by hand.
    grupo->setExclusive(false);
    for (const auto &[boton, id] : botones)
        grupo->addButton(boton, id);
    // buttonClicked comes from clicks, not from setChecked. The pressed button has already changed
    // its own state, so only the others are touched, and a second click leaves none down.
    QObject::connect(grupo, &QButtonGroup::buttonClicked, grupo, [grupo](const QAbstractButton *pulsado) {
        for (QAbstractButton *otro : grupo->buttons())
            if (otro != pulsado) otro->setChecked(false);
    });
    return grupo;
}

int elegido(const QButtonGroup &grupo, int ninguno) {
    for (QAbstractButton *boton : grupo.buttons())
        if (boton->isChecked()) return grupo.id(boton);
    return ninguno;
}

} // namespace

// valores is kept by reference and written by lee, so the caller's object has to outlive the
// dialog.
TFColocaTexto::TFColocaTexto(TForm1 &d, AjustesTexto &a, bool edita)
    : QDialog(FIni), dibujo(d), valores(a), editando(edita), ui(std::make_unique<Ui::FColocaTexto>()) {
    ui->setupUi(this);
    PreparaDialogo(*this);
    PreparaLongitudes(*this);
    // Icons go by object name; renaming a tool button in the form changes the icon that is looked
    // up.
    for (QToolButton *boton : findChildren<QToolButton *>())
        boton->setIcon(Icono(boton == ui->SpeedButton1 ? "AccEstilo" : boton->objectName()));
    // The ids are the enum values: muestra finds the button by them and lee casts the checked id
    // back.
    for (const auto &[boton, codigo] :
         {std::pair{ui->SBIzquierda, HAlign::Left}, {ui->SBCentro, HAlign::Centre}, {ui->SBDerecha, HAlign::Right}})
        ui->horizontal->setId(boton, int(codigo));
    for (const auto &[boton, codigo] : {std::pair{ui->SBLineaBase, VAlign::Baseline},
                                        {ui->SBInferior, VAlign::Bottom},
                                        {ui->SBVCEntro, VAlign::Middle},
                                        {ui->SBSuperior, VAlign::Top}})
        ui->vertical->setId(boton, int(codigo));
    // The ids are whole numbers, so the spacing is held times ten: 15 stands for 1.5.
    interlineados = unoComoMucho(this, {{ui->SBSimple, 10}, {ui->SBUnoCinco, 15}, {ui->SBDoble, 20}});
    // Two modes have no button here: hanging texts are the case with none down, and coordinates
    // have a box of their own.
    modos = unoComoMucho(this, {{ui->Textdirect, int(ModoTexto::Directo)},
                                {ui->CheckMultDir, int(ModoTexto::MultilineaDirecta)},
                                {ui->Checkmulti, int(ModoTexto::Memo)},
                                {ui->CheckArco, int(ModoTexto::EnArco)}});
    memo = new TFmemo(*this);
    memo->pon(valores.memo, valores.ajustaLineas);
    // Comes before the connections below, so the first filling sets none of them off. The window
    // for several lines must exist by now, since those connections use it.
    muestra();

    connect(modos, &QButtonGroup::buttonClicked, this, &TFColocaTexto::aplicaReglas);
    // findChildren also goes into the child window for several lines; the test of window() leaves
    // its boxes out.
    for (QCheckBox *casilla : findChildren<QCheckBox *>())
        if (casilla->window() == this) connect(casilla, &QCheckBox::clicked, this, &TFColocaTexto::aplicaReglas);
    // The general connection above has run by then. The two boxes cleared here send no clicked, so
    // the rules are applied once more by hand.
    connect(ui->CheckCajetin, &QCheckBox::clicked, this, [this] {
        ui->CheckNumeroinc->setChecked(false);
        ui->CheckCoor->setChecked(false);
        aplicaReglas();
    });
    // activated comes only from the user's choice, so refilling the list doesn't overwrite the
    // height. A style with a height of its own passes it on, except on a sheet.
    connect(ui->ComboExTexto, &QComboBox::activated, this, [this] {
        const TextStyle *estilo = dibujo.documento().textStyles().find(ui->ComboExTexto->currentText());
        if (estilo && estilo->height > 0 && !enHoja()) PonValorControl(ui->Editaltura, true, estilo->height);
    });
    // Connected after the rules, and Qt calls slots in the order of connection: the box is looked
    // at as the rules have left it.
    connect(ui->ChAlturaFija, &QCheckBox::clicked, this, &TFColocaTexto::proponAlturaFija);
    // toggled and not clicked, so that the window also closes when the rules or the code clear the
    // box.
    connect(ui->Checkmulti, &QCheckBox::toggled, this, [this](bool abierto) {
        const TextStyle *estilo = dibujo.documento().textStyles().find(ui->ComboExTexto->currentText());
        abierto ? memo->muestra(estilo ? estilo->font : QString()) : void(memo->close());
    });
    // Dismissing the window gives the mode up. The box sends no clicked when it is cleared by
    // code, so the rules are called here.
    connect(memo, &QDialog::rejected, this, [this] {
        ui->Checkmulti->setChecked(false);
        aplicaReglas();
    });
    // Only what the user has typed is reformatted; isModified is false for text that the program
    // has set.
    for (QLineEdit *numero : {ui->EditAncho, ui->AlturaFija})
        connect(numero, &QLineEdit::editingFinished, numero, [numero] {
            if (numero->isModified() && !numero->text().trimmed().isEmpty()) ReformateaNumero(numero, true);
        });

    const auto estilos = FIni->registro.ordenes.find(comando::EstiloTexto);
    // Without the style command the button is disabled, which keeps the slot below from using the
    // end iterator.
    ui->SpeedButton1->setEnabled(estilos != FIni->registro.ordenes.end());
    connect(ui->SpeedButton1, &QToolButton::clicked, this, [this, estilos] {
        estilos->second.orden(&dibujo);
        const Document &documento = dibujo.documento();
        // The command may have added, renamed or chosen styles, so the list is built anew with the
        // current one selected.
        actualizaEstilos(documento.textStyles()[documento.current().textStyle].name);
    });
}

TFColocaTexto::~TFColocaTexto() = default;

void TFColocaTexto::actualizaEstilos(const QString &cual) {
    ui->ComboExTexto->clear();
    for (const TextStyle &estilo : dibujo.documento().textStyles())
        ui->ComboExTexto->addItem(estilo.name);
    ui->ComboExTexto->model()->sort(0);
    // Looked up after the sorting, which moves the entries. A name that is not in the list gives
    // -1 and nothing is selected.
    ui->ComboExTexto->setCurrentIndex(ui->ComboExTexto->findText(cual));
}

// Runs at the start and after every round of hanging texts, when the number and the format may
// have changed.
void TFColocaTexto::muestra() {
    const Text &formato = valores.formato;
    const TextStyle *estilo = dibujo.documento().textStyles().find(formato.style);
    actualizaEstilos(estilo ? estilo->name : QString());
    ui->Etexto->setText(valores.texto);
    ui->Etexto->selectAll();
    ui->Etexto->setFocus();
    PonValorControl(ui->Editaltura, true, formato.height);
    PonValorControl(ui->EditAncho, false, formato.widthFactor);
    // Relies on the ids set in the constructor; an alignment without a button there would give a
    // null pointer.
    ui->horizontal->button(int(formato.horizontal))->setChecked(true);
    ui->vertical->button(int(formato.vertical))->setChecked(true);
    // Rounding makes the match hold for floating values: 1.5 gives 15. A spacing such as 1.2 gives
    // 12 and leaves all the buttons up.
    for (QAbstractButton *boton : interlineados->buttons())
        boton->setChecked(interlineados->id(boton) == std::lround(valores.interlineado * 10));
    // Checkmulti is left clear even after that mode: the first filling comes before its toggled is
    // connected, so a tick from here would stand without its window.
    for (QAbstractButton *boton : modos->buttons())
        boton->setChecked(modos->id(boton) == int(valores.modo) && valores.modo != ModoTexto::Memo);
    ui->CheckCoor->setChecked(valores.modo == ModoTexto::Coordenadas);
    ui->CheckZZ->setChecked(valores.coordenadaZ);
    ui->CheckNumeroinc->setChecked(valores.numero.has_value());
    if (valores.numero) ui->Edinumero->setValue(*valores.numero);
    ui->Editincremento->setValue(valores.incremento);
    ui->ChAlturaFija->setChecked(valores.alturaFija.has_value());
    if (valores.alturaFija) PonValorControl(ui->AlturaFija, false, *valores.alturaFija);
    ui->SBAutorotacion->setChecked(valores.autorrotacion);
    ui->CbZBorrado->setChecked(valores.zona);
    ui->CheckCajetin->setChecked(valores.cajetin);
    ui->CheckModificar->setVisible(editando);
    ui->CheckModificar->setChecked(editando);
    aplicaReglas();
}

// Which boxes can be ticked together.
void TFColocaTexto::aplicaReglas() {
    const Document &documento = dibujo.documento();
    // The order matters, since each step reads what the earlier ones have cleared. While
    // "Modificar" is ticked, coordinates are barred; once it is cleared and CheckCoor is ticked,
    // "Modificar" is barred in turn. The modes need both to be clear, and the number depends on
    // the modes.
    permite(ui->CheckModificar, editando && !ui->CheckCoor->isChecked());
    permite(ui->CheckCoor, !modifica());
    const bool coordenadas = ui->CheckCoor->isChecked(), conModos = !modifica() && !coordenadas;
    for (QCheckBox *casilla : {ui->Textdirect, ui->CheckMultDir, ui->Checkmulti, ui->CheckArco})
        permite(casilla, conModos);
    permite(ui->CheckNumeroinc, conModos && !ui->Checkmulti->isChecked());
    ui->CheckZZ->setEnabled(coordenadas);
    for (QWidget *numero :
         std::initializer_list<QWidget *>{ui->Labelnumero, ui->Edinumero, ui->LabelIncremento, ui->Editincremento})
        numero->setEnabled(ui->CheckNumeroinc->isChecked());
    // A fixed height can be chosen only for direct text. Ticked there, it survives a change to
    // several lines or to coordinates, but once cleared in those modes it can't be ticked again.
    permite(ui->ChAlturaFija, ui->Textdirect->isChecked() ||
                                  ((ui->Checkmulti->isChecked() || coordenadas) && ui->ChAlturaFija->isChecked()));
    const bool fija = ui->ChAlturaFija->isChecked();
    ui->AlturaFija->setEnabled(fija);
    permite(ui->CbZBorrado, !fija && !ui->CheckMultDir->isChecked() && !ui->CheckArco->isChecked());
    // Barred in the first layout of the list.
    permite(ui->CheckCajetin, documento.activeLayout() != documento.layouts().at(0).id);
}

bool TFColocaTexto::enHoja() const {
    return dibujo.documento().space() != dibujo.documento().model();
}

// As high as the text is at the scale that is shown, which has two decimals.
void TFColocaTexto::proponAlturaFija() {
    // Rounded before it is cut to a whole number: 199.998 becomes 200 and not 199. A scale below 1
    // ends as 0, and then nothing is proposed.
    const int escala = enHoja() ? 1 : static_cast<int>(std::round(EscalaVista(dibujo) * 100) / 100);
    // A height that is already in the field is never overwritten.
    if (!ui->ChAlturaFija->isChecked() || !ui->AlturaFija->text().trimmed().isEmpty() || escala < 1) return;
    const double altura = ValorControl(ui->Editaltura);
    // From drawing units to millimetres on paper: 0.5 with 1 metre per unit at a scale of 200
    // gives 0.5 * 1 * 1000 / 200 = 2.5.
    const double mm = enHoja() ? altura : altura * ajustes.metrosPorUnidad() * 1000 / escala;
    ui->AlturaFija->setText(QString::number(mm, 'g', 15));
}

bool TFColocaTexto::modifica() const {
    return ui->CheckModificar->isChecked();
}

// All the checks come before the first assignment to valores; a new check belongs among them, or a
// refusal would leave the settings half changed.
bool TFColocaTexto::lee() {
    const double altura = ValorControl(ui->Editaltura), anchura = ValorControl(ui->EditAncho);
    const Leido fija = LeeControl(ui->AlturaFija);
    const QString positivo = Traduce("Un tamaño mayor que 0");
    if (!Acepta(*ui->Editaltura, altura > 0, positivo) || !Acepta(*ui->EditAncho, anchura > 0, positivo)) return false;
    if (modifica() && !Acepta(*ui->Etexto, !ui->Etexto->text().trimmed().isEmpty(), Traduce("Escriba un texto")))
        return false;
    const bool enMemo = ui->Checkmulti->isChecked(), enArco = ui->CheckArco->isChecked();
    // For several lines the first one decides, as it does in Lineas. Blank text is refused there
    // and on an arc, while the other new texts may be blank.
    const bool escrito = !(enMemo ? memo->lineas().value(0) : ui->Etexto->text()).trimmed().isEmpty();
    if (!Acepta(*ui->Etexto, escrito || !(enMemo || enArco), Traduce("Escriba un texto"))) return false;
    // A ticked box without a readable height counts as no fixed height and is not refused.
    const bool conFija = ui->ChAlturaFija->isChecked() && fija;
    if (!Acepta(*ui->AlturaFija, !conFija || *fija > 0, positivo)) return false;
    // Blank text with coordinates is allowed: the points are then clicked in the drawing.
    const bool coordenadas = ui->CheckCoor->isChecked() && !ui->Etexto->text().trimmed().isEmpty();
    if (!Acepta(*ui->Etexto, !coordenadas || LeeCoordenadas(ui->Etexto->text(), true), "x;y")) return false;
    valores.texto = ui->Etexto->text();
    valores.formato.style = dibujo.documento().textStyles().id(ui->ComboExTexto->currentText());
    valores.formato.height = altura;
    valores.formato.widthFactor = static_cast<float>(anchura);
    valores.formato.horizontal = static_cast<HAlign>(ui->horizontal->checkedId());
    valores.formato.vertical = static_cast<VAlign>(ui->vertical->checkedId());
    // 0 stands for no button down; those who use the spacing have to reckon with it.
    valores.interlineado = elegido(*interlineados, 0) / 10.0;
    // CheckCoor is asked first because its mode is not in the group.
    valores.modo = ui->CheckCoor->isChecked() ? ModoTexto::Coordenadas
                                              : static_cast<ModoTexto>(elegido(*modos, int(ModoTexto::Colgado)));
    valores.autorrotacion = ui->SBAutorotacion->isChecked();
    valores.zona = ui->CbZBorrado->isChecked();
    valores.cajetin = ui->CheckCajetin->isChecked();
    valores.coordenadaZ = ui->CheckZZ->isChecked();
    valores.numero = ui->CheckNumeroinc->isChecked() ? std::optional(ui->Edinumero->value()) : std::nullopt;
    valores.incremento = ui->Editincremento->value();
    valores.alturaFija = conFija ? fija : std::nullopt;
    valores.memo = memo->lineas();
    valores.ajustaLineas = memo->ajustaLineas();
    return true;
}

void TFColocaTexto::accept() {
    if (!lee()) return;
    // Closes for an edit, for the other modes, which are placed after the dialog, and when there
    // is nothing to hang. Otherwise the dialog stays in use and shows the next number after the
    // placing.
    if (modifica() || valores.modo != ModoTexto::Colgado || Numerado(valores).isEmpty()) return QDialog::accept();
    cuelga();
    muestra();
}
