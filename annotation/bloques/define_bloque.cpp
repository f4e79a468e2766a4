// BLOQUE: what the user selects becomes a block, or another block stands in the place of one.
#include "ordenes_anotacion.h"

#include "acciones.h"
#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "bloques/definicion.h"
#include "bloques/dialogo_insercion.h"
#include "carpetas.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "files/files.h"
#include "mascaras.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "ui_define_bloque.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"

#include <QFileDialog>
#include <QGuiApplication>
#include <QPushButton>

using namespace engine;

namespace {

// The block's base point becomes the origin of the file.
bool guarda(const Document &documento, BlockId bloque, const QString &ruta) {
    // The folder may not exist yet. The block is exported to a document of its own, so the change
    // of units below doesn't reach the drawing.
    QDir().mkpath(QFileInfo(ruta).path());
    Document suyo = documento.exportBlock(bloque);
    if (documento.space() != documento.model()) // drawn in millimetres of paper
        suyo.changeSettings([](Settings &valores) { valores.realUnits = 0; });
    // The result tells define() whether it may remember the path; the user has been warned here
    // already.
    if (files::save(suyo, ruta)) return true;
    Avisa(textos::DibujoNoGrabado);
    return false;
}

bool grabar = true, porBloque = true; // as the user left them

// One dialog with two jobs, by the current tab: to define a block from the selected entities, or
// to put another block in the place of an existing one. A definition is made while the dialog is
// still open, so that a refusal lets the user correct it. A replacement is made by ejecuta() after
// the dialog has closed, as the user may have to select the inserts in the drawing.
class Dialogo {
public:
    explicit Dialogo(TForm1 &d) : dibujo(d), documento(d.documento()) {
        PreparaLongitudes(dialogo);
        ui.BPuntoBase->setIcon(Icono("AccPunto"));
        for (QToolButton *boton : {ui.BAHueco, ui.BEcerco})
            boton->setIcon(Icono("AccDistancia"));
        ui.CheckConservar->setChecked(true);
        ui.CheckGrabar->setChecked(grabar);
        ui.CheckColorBloque->setChecked(porBloque);
        for (const Block &bloque : documento.blocks())
            if (ofrece(bloque)) ui.ComboObjetos->addItem(bloque.name);
        ui.ComboObjetos->model()->sort(0);
        ui.ComboObjetos->setCurrentText(NombreBloqueLibre(documento));
        ui.ComboObjetos->lineEdit()->selectAll();
        // Without grips nothing is selected yet, and the user does it with BSeleccionar.
        if (!marcadas.empty()) elegidas = selecciona();
        // Connected after the lists are filled, so that filling them doesn't set off the handlers.
        // That is why the state of the buttons has to be worked out by hand next.
        conecta();
        pruAceptar();
        previsualizaSeleccion();
    }

    void ejecuta() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) {
            if (dibujo.sigue()) dibujo.MotorDibujo->setGrips(marcadas);
            return;
        }
        // A cancelled dialog returns before this, so the remembered ticks change only when it is
        // accepted.
        grabar = ui.CheckGrabar->isChecked();
        porBloque = ui.CheckColorBloque->isChecked();
        if (sustituyendo()) sustituye();
    }

private:
    std::vector<Id> selecciona() const {
        std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
        QuitaVentanas(documento, ids);
        return ids;
    }
    bool ofrece(const Block &bloque) const { return todos || EsBloqueUsuario(bloque.name); }
    bool sustituyendo() const { return ui.PageControl1->currentWidget() == ui.TabSustituir; }
    QString nombre() const { return ui.ComboObjetos->currentText(); }
    // Converts to false when no block has the name. The tabs, the checks in define() and the
    // preview of the current block rest on that.
    BlockId existente() const { return documento.blocks().id(nombre()); }

    void conecta() {
        // The dialog is the context of each connection, so the handlers, which hold `this`, go
        // when it is destroyed.
        const auto al = [this](auto *quien, auto senal, auto hace) { QObject::connect(quien, senal, &dialogo, hace); };
        al(ui.ComboObjetos, &QComboBox::currentTextChanged, [this] { pruAceptar(); });
        al(ui.PageControl1, &QTabWidget::currentChanged, [this] { previsualizaSeleccion(); });
        al(ui.BSeleccionar, &QPushButton::clicked, [this] {
            const EligeEnDibujo fuera(dialogo);
            elegidas = selecciona();
            previsualizaSeleccion();
        });
        al(ui.BPuntoBase, &QToolButton::clicked, [this] {
            const EligeEnDibujo fuera(dialogo);
            // If the user ends the prompt without a point, the former base stays and is shown
            // again.
            if (const auto punto = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto})) base = *punto;
            ui.EditBaseX->setText(FormateaLongitud(base.x));
            ui.EditBaseY->setText(FormateaLongitud(base.y));
        });
        for (const auto &[boton, campo] : {std::pair{ui.BAHueco, ui.EditAHueco}, {ui.BEcerco, ui.EditEcerco}})
            al(boton, &QToolButton::clicked, [this, campo = campo] {
                // `campo` is captured as a copy of the pointer, because the handler runs long
                // after the loop. The distance is measured from the base point chosen so far.
                const EligeEnDibujo fuera(dialogo);
                const auto largo = dibujo.MotorDibujo->askDistance({.prompt = textos::IndiquePunto, .from = base});
                if (largo) PonValorControl(campo, true, *largo);
            });
        al(ui.CheckColorBloque, &QCheckBox::clicked, [this] { previsualizaSeleccion(); });
        al(ui.BGuardabloque, &QPushButton::clicked, [this] { guardaExistente(); });
        al(ui.ComboSustituir, &QComboBox::currentTextChanged, [this] { previsualizaSeleccion(); });
        al(ui.BArchivo, &QPushButton::clicked, [this] { leeSustituto(); });
        // The dialog closes only when this gives true. For a definition the whole work is done in
        // here.
        AceptaSi(dialogo, [this] { return sustituyendo() ? confirmaSustituto() : define(); });
    }

    void guardaExistente() {
        const QString filtro = "(*.vdi *.vdml *.dwg *.dxf)";
        const QString elegida = QFileDialog::getSaveFileName(&dialogo, ui.BGuardabloque->text(),
                                                             carpeta(false) + nombre() + ".vdi", filtro);
        if (elegida.isEmpty()) return;
        const bool conocida = filtro.contains("*." + QFileInfo(elegida).suffix().toLower());
        const QString ruta = conocida ? elegida : elegida + ".vdi";
        // The file dialog has asked about overwriting the name that was chosen there, but not
        // about one that got its ending here. "silla.txt" becomes "silla.txt.vdi", so that one
        // needs a question of its own.
        if (conocida || ConfirmaSustituir(ruta)) guarda(documento, existente(), ruta);
    }

    // Read afresh from the controls each time. The preview and define() both use it, so what is
    // shown is what gets defined.
    Definicion definicion() const {
        Definicion nueva{.nombre = nombre(), .base = base, .porBloque = ui.CheckColorBloque->isChecked()};
        if (ui.CheckCarpinteria->isChecked())
            nueva.carpinteria = {ValorControl(ui.EditAHueco), ValorControl(ui.EditEcerco)};
        return nueva;
    }

    // The block of that name, if there is one: it can be redefined, replaced and written to a file.
    void pruAceptar() {
        const BlockId hay = existente();
        ui.PanelActual->setVisible(bool(hay));
        ui.BGuardabloque->setEnabled(bool(hay));
        ui.PageControl1->setTabVisible(ui.PageControl1->indexOf(ui.TabSustituir), bool(hay));
        ui.PageControl1->setTabText(ui.PageControl1->indexOf(ui.TabCrear),
                                    hay ? Traduce("Redefinir") : Traduce("Crear"));
        MuestraBloqueEnVistaPrevia(*ui.MDBloqueActual, documento, hay);
        // Clearing and filling the list would otherwise start a preview for changes of its text;
        // one at the end is enough.
        const QSignalBlocker callada(ui.ComboSustituir);
        ui.ComboSustituir->clear();
        for (const Block &bloque : documento.blocks())
            if (ofrece(bloque) && bloque.id != hay) ui.ComboSustituir->addItem(bloque.name);
        ui.ComboSustituir->model()->sort(0);
        // No replacement is proposed: the user has to choose one himself.
        ui.ComboSustituir->setCurrentIndex(-1);
        previsualizaSeleccion();
    }

    void previsualizaSeleccion() {
        ui.BSeleccionar->setText(Traduce("Seleccionar") + QString(" (%1)").arg(elegidas.size()));
        // The selection is made once for each dialog: with three entities the button says "(3)"
        // and can't be pressed again. An empty selection can be repeated.
        ui.BSeleccionar->setEnabled(elegidas.empty());
        bool vale = !elegidas.empty();
        if (sustituyendo()) {
            // A replacement read from a file is still in `leido` and not in the drawing, so its id
            // counts only there.
            const Document &origen = sustitutoDeFichero() ? leido : documento;
            const BlockId bloque = origen.blocks().id(ui.ComboSustituir->currentText());
            vale = bool(bloque);
            MuestraBloqueEnVistaPrevia(*ui.MDBloqueNuevo, origen, bloque);
        } else {
            MuestraEntidades(*ui.MDBloqueNuevo, documento, EntidadesBloque(documento, elegidas, definicion()));
        }
        ui.botones->button(QDialogButtonBox::Ok)->setEnabled(vale);
    }

    // Blocks go where the user keeps his own ones, not into the program's library.
    static QString carpeta(bool carpinteria) {
        if (carpinteria) return CarpetaDatos() + "Bloques/Carpinterias/";
        // The setting holds the path of a file, of which the folder is taken: "Mis/silla.vdi"
        // gives "Mis/". A folder within the common data is passed over for the user's own
        // "Bloques/".
        const QString ultima = QFileInfo(ajustes.DirectorioBloques).path() + '/';
        const bool esSuya = !ajustes.DirectorioBloques.isEmpty() && !ultima.startsWith(CarpetaDatosComun());
        return esSuya ? ultima : CarpetaDatos() + "Bloques/";
    }

    bool define() {
        const Definicion nueva = definicion();
        // A name that the drawing has already may be one of the program's, so it is only checked
        // as a file name, and only if a file is written. A new name must pass the check for
        // reserved ones too.
        const bool vale = existente() ? !ui.CheckGrabar->isChecked() || ValeDeFichero(nueva.nombre)
                                      : NombreBloqueValido(nueva.nombre);
        if (!vale) return Avisa(Traduce("Nombre de Bloque reservado o no válido")), false;
        const QString ruta = carpeta(nueva.carpinteria.has_value()) + nueva.nombre + ".vdi";
        // Asked before the drawing is touched, so that a "no" leaves everything as it was.
        if (ui.CheckGrabar->isChecked() && !ConfirmaSustituir(ruta)) return false;
        BlockId bloque;
        try {
            Undo paso(documento);
            bloque = documento.defineBlock(nueva.nombre, nueva.base, EntidadesBloque(documento, elegidas, nueva));
            PreparaMascaras(documento, bloque);
            // The originals go only after the block has been made from copies of them. No insert
            // takes their place.
            if (!ui.CheckConservar->isChecked())
                for (const Id id : elegidas)
                    documento.remove(id);
            // When defineBlock refuses, this isn't reached, and the step ends without being
            // committed. The dialog then stays open.
            paso.commit();
        } catch (const Refused &) {
            return Avisa(Traduce("Un bloque no puede contenerse a sí mismo.")), false;
        }
        // The order matters: first the file is written, and only if that works and it is no
        // joinery does its path become the remembered one. A file that can't be written doesn't
        // undo the definition, so the result is still true.
        if (ui.CheckGrabar->isChecked() && guarda(documento, bloque, ruta) && !nueva.carpinteria)
            ajustes.DirectorioBloques = ruta;
        return true;
    }

    void leeSustituto() {
        const QString ruta = PideFicheroBloque(dialogo);
        if (ruta.isEmpty()) return;
        leido.clear();
        // Read into a document apart, so that the drawing stays untouched if the user cancels.
        const BlockId bloque = CargaBloque(leido, ruta);
        if (!bloque) return Avisa(Traduce("No se puede leer el archivo") + ":\n\n" + QDir::toNativeSeparators(ruta));
        sustituto = {.bloque = leido.blocks()[bloque].name, .fichero = ruta};
        if (ui.ComboSustituir->findText(sustituto.bloque) < 0) ui.ComboSustituir->addItem(sustituto.bloque);
        ui.ComboSustituir->setCurrentText(sustituto.bloque);
        // Called directly, because setCurrentText sends no signal when the name was already the
        // current one, though its block now comes from the file.
        previsualizaSeleccion();
    }

    bool sustitutoDeFichero() const {
        // The file counts only as long as its block's name stands in the list. After another
        // choice the block is sought in the drawing.
        return !sustituto.fichero.isEmpty() && sustituto.bloque == ui.ComboSustituir->currentText();
    }
    bool confirmaSustituto() {
        return !sustitutoDeFichero() || ConfirmaCambioBloque(documento, leido, sustituto.bloque);
    }

    // In all layouts, or where the user says. The old block stays in the drawing.
    void sustituye() {
        const BlockId antes = existente();
        // Drops a file that was read but not chosen in the end, as TraeBloque reads whatever file
        // is named here.
        if (!sustitutoDeFichero()) sustituto = {.bloque = ui.ComboSustituir->currentText()};
        std::vector<Id> ids;
        if (ui.RBSeleccion->isChecked())
            ids = SeleccionaEntidades(*dibujo.MotorDibujo);
        else
            for (const Layout &presentacion : documento.layouts())
                for (const Id id : documento.ids(presentacion.space))
                    ids.push_back(id);
        Undo paso(documento);
        // Within the same step as the changes, so that one undo takes back both the new block and
        // the replaced inserts. If the file can't be read there is no block, and no insert is
        // changed.
        const BlockId ahora = TraeBloque(documento, sustituto);
        for (const Id id : ids)
            if (const auto *insercion = documento[id].as<Insert>(); insercion && insercion->block == antes && ahora)
                documento.change(id, [ahora](Entity &entidad) { entidad.as<Insert>()->block = ahora; });
        paso.commit();
    }

    TForm1 &dibujo;
    Document &documento;
    // A click with Ctrl on the tool offers the program's own blocks too.
    const bool todos = QGuiApplication::keyboardModifiers() & Qt::ControlModifier;
    // Initialised from `dibujo`, so it must be declared after it. In the same way `ui` is built on
    // `dialogo` and comes after that one.
    const std::vector<Id> marcadas = dibujo.MotorDibujo->grips(); // selected before, and still when he cancels
    std::vector<Id> elegidas;
    Point base{};
    Document leido; // the file of the replacement
    Insercion sustituto;
    QDialog dialogo{FIni};
    Ui::FDefBloque ui = PreparaDialogo<Ui::FDefBloque>(dialogo);
};

} // namespace

void RegistraDefinicionBloques(Registro &registro) {
    // Each call builds a new dialog; only `grabar` and `porBloque` outlive it.
    registro.orden(comando::Bloque, [](TForm1 &dibujo) { Dialogo(dibujo).ejecuta(); });
}
