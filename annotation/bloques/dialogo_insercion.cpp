/*
 * Lets the user choose a block and the way it is inserted, and then brings it into the drawing.
 * The two steps are apart: the dialog reads a file into a document of its own and, when accepted,
 * notes the choice in an Insercion; TraeBloque later reads the file again, this time into the
 * drawing. A cancelled dialog therefore changes neither the drawing nor the caller's values.
 * TraeBloque commits nothing itself, so its callers open the Undo step around it.
 */
#include "bloques/dialogo_insercion.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "carpetas.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "informe_lectura.h"
#include "mascaras.h"
#include "traduccion.h"
#include "ui_inserta_bloque.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"

#include <QFileDialog>
#include <QPushButton>

using namespace engine;

namespace {

class Dialogo {
public:
    Dialogo(TForm1 &d, Insercion &v) : documento(d.documento()), valores(v) {
        PreparaLongitudes(dialogo, true);
        ui.CheckCBloque->hide();
        ui.CheckBunico->hide();
        for (const Block &bloque : documento.blocks())
            if (EsBloqueUsuario(bloque.name)) ui.ComboObjetos->addItem(bloque.name);
        ui.ComboObjetos->model()->sort(0);
        // The drawing's own block comes first. Only if it is missing, as after an undo, is the
        // file it last came from read again.
        if (const int fila = ui.ComboObjetos->findText(valores.bloque); fila >= 0)
            ui.ComboObjetos->setCurrentIndex(fila);
        else if (QFileInfo::exists(valores.origen))
            carga(valores.origen, valores.referencia);
        if (QLineEdit *nombres = ui.ComboObjetos->lineEdit()) nombres->selectAll();
        muestra();
        // Connected after the values are shown, so that filling the fields sets off no handler;
        // the preview is then drawn by hand.
        conecta();
        muestraBloque();
    }

    bool ejecuta() { return FIni->ejecutor.espera(dialogo) == QDialog::Accepted; }
    void soloBloque() {
        ui.PanelTapa->hide();
        dialogo.adjustSize();
    }
    void ofreceUnico() { ui.CheckBunico->setVisible(FIni->registro.ordenes.contains(comando::BloqueUnico)); }
    bool unico() const { return ui.CheckBunico->isChecked(); }

private:
    void conecta() {
        const auto al = [this](auto *quien, auto senal, auto hace) { QObject::connect(quien, senal, &dialogo, hace); };
        al(ui.ComboObjetos, &QComboBox::currentTextChanged, [this] { muestraBloque(); });
        al(ui.BArchivo, &QPushButton::clicked, [this] { pideFichero(false); });
        al(ui.BRefExt, &QPushButton::clicked, [this] { pideFichero(true); });
        AceptaSi(dialogo, [this] {
            // Checked in this order: first the name must belong to the file or to a block of the
            // drawing, then the user is asked about inserts that would change. The values are read
            // only if both went well.
            const bool vale =
                Acepta(*ui.ComboObjetos, deFichero() || bloque(), Traduce("El nombre de un bloque del dibujo")) &&
                (!deFichero() || ConfirmaCambioBloque(documento, cargado, nombre));
            if (vale) lee();
            return vale;
        });
        // As long as both scales are the same, the second follows the first.
        al(ui.Escx, &QLineEdit::textEdited, [this, antes = ui.Escx->text()](const QString &texto) mutable {
            // With "1" in both, typing "2" and then "25" changes both fields. If the second says
            // "3", it stays. textEdited comes only from typing, not from setText, so this can't
            // set itself off.
            if (ui.Escy->text() == antes) ui.Escy->setText(texto);
            antes = texto;
        });
        for (QLineEdit *numero : {ui.Escx, ui.Escy, ui.Angulo})
            al(numero, &QLineEdit::editingFinished, [numero] {
                // Only what the user typed is formatted anew; a field that he merely passes
                // through keeps its text.
                if (numero->isModified()) ReformateaNumero(numero);
            });
    }

    // What was read counts only while its name stands in the list; with another name the drawing's
    // blocks are meant.
    bool deFichero() const { return !fichero.isEmpty() && ui.ComboObjetos->currentText() == nombre; }
    BlockId bloque() const { return documento.blocks().id(ui.ComboObjetos->currentText()); }

    void muestraBloque() {
        // Offered only for a block from a file, since TraeBloque heeds porBloque only when it
        // reads one.
        ui.CheckCBloque->setVisible(deFichero());
        deFichero() ? MuestraBloqueEnVistaPrevia(*ui.MDBloqueactual, cargado, cargado.blocks().id(nombre))
                    : MuestraBloqueEnVistaPrevia(*ui.MDBloqueactual, documento, bloque());
    }

    void pideFichero(bool deReferencia) {
        const QString ruta = PideFicheroBloque(dialogo);
        if (ruta.isEmpty()) return;
        if (!carga(ruta, deReferencia))
            return Avisa(Traduce("No se puede leer el archivo") + ":\n\n" + QDir::toNativeSeparators(ruta));
        muestraBloque();
    }
    // Into a drawing of its own: the user may still cancel.
    bool carga(const QString &ruta, bool deReferencia) {
        cargado.clear();
        const BlockId leido = CargaBloque(cargado, ruta);
        if (!leido) return false;
        for (const Block &uno : cargado.blocks())
            PreparaMascaras(cargado, uno.id);
        // Must be set before the loop below, because esDeOtroFichero compares with it.
        fichero = ruta;
        referencia = deReferencia;
        const QString suNombre = nombre = cargado.blocks()[leido].name;
        // If "planta" already refers to a file in another folder, "planta_1" is tried, then
        // "planta_2", with the number put after the first name each time. Blocks that aren't
        // references keep their name, and the user is asked on accepting if that changes others.
        for (int n = 1; deReferencia && esDeOtroFichero(nombre); ++n)
            nombre = suNombre + QString("_%1").arg(n);
        // The copy that was read gets the new name as well, because the preview and
        // ConfirmaCambioBloque look for the block by it.
        cargado.change(leido, [this](Block &b) { b.name = nombre; });
        if (ui.ComboObjetos->findText(nombre) < 0) ui.ComboObjetos->addItem(nombre);
        ui.ComboObjetos->setCurrentText(nombre);
        return true;
    }

    // Files of several folders may all be called "planta". The name of a reference whose file is gone is free.
    bool esDeOtroFichero(const QString &nombreReferencia) const {
        const Block *referido = documento.blocks().find(nombreReferencia);
        const QString ruta = referido ? QFileInfo(referido->file).canonicalFilePath() : QString();
        // Canonical paths make two ways to the same file equal. That of a file that doesn't exist
        // is empty, which frees the name.
        return !ruta.isEmpty() && ruta != QFileInfo(fichero).canonicalFilePath();
    }

    void muestra() {
        // An unticked box stands for a value that is missing, to be picked in the drawing. Its
        // fields still show a default: zeros for the point, 1 for the scales.
        ui.CBInsercion->setChecked(valores.punto.has_value());
        ui.CBEscalas->setChecked(valores.escalas.has_value());
        ui.CBRotacion->setChecked(valores.rotacion.has_value());
        ui.CBAutorotacion->setChecked(valores.autorrotacion);
        ui.CheckDescomponer->setChecked(valores.descompone);
        const std::array<Longitud, 3> punto = valores.punto.value_or(std::array<Longitud, 3>());
        PonValorControl(ui.Puntox, true, punto[0]);
        PonValorControl(ui.Puntoy, true, punto[1]);
        PonValorControl(ui.Puntoz, true, punto[2]);
        const auto [escalaX, escalaY] = valores.escalas.value_or(std::pair(1.0, 1.0));
        PonValorControl(ui.Escx, false, escalaX);
        PonValorControl(ui.Escy, false, escalaY);
        // Degrees in the dialog, radians in the values: pi / 2 is shown as 90, and lee() turns it
        // back.
        PonValorControl(ui.Angulo, false, valores.rotacion.value_or(0) * 180 / pi);
        PonValorControl(ui.ARDist, true, valores.distancia);
    }

    void lee() {
        const auto escala = [](const QLineEdit *campo) {
            const double valor = ValorControl(campo);
            // A scale of 0 would leave nothing of the block, so it is read as 1.
            return valor != 0 ? valor : 1;
        };
        // The source is kept when the same block is accepted again from the drawing, so that it
        // can still be found in its file later. Another block of the drawing clears it.
        if (valores.bloque != ui.ComboObjetos->currentText() || deFichero())
            valores.origen = deFichero() ? fichero : QString();
        valores.bloque = ui.ComboObjetos->currentText();
        valores.fichero = deFichero() ? fichero : QString();
        valores.referencia = referencia;
        valores.porBloque = ui.CheckCBloque->isChecked();
        valores.punto.reset();
        if (ui.CBInsercion->isChecked())
            valores.punto = {ValorControl(ui.Puntox), ValorControl(ui.Puntoy), ValorControl(ui.Puntoz)};
        valores.escalas.reset();
        if (ui.CBEscalas->isChecked()) valores.escalas = {escala(ui.Escx), escala(ui.Escy)};
        valores.rotacion.reset();
        if (ui.CBRotacion->isChecked()) valores.rotacion = ValorControl(ui.Angulo) * pi / 180;
        // Turning along walls needs a given rotation to add to, so it is dropped when the rotation
        // is to be picked.
        valores.autorrotacion = ui.CBRotacion->isChecked() && ui.CBAutorotacion->isChecked();
        valores.distancia = ValorControl(ui.ARDist);
        valores.descompone = ui.CheckDescomponer->isChecked();
    }

    const Document &documento;
    // The caller's own values, written only by lee() once the dialog is accepted.
    Insercion &valores;
    Document cargado; // what was read, until the user accepts it
    QString fichero, nombre;
    bool referencia = false;
    QDialog dialogo{FIni};
    Ui::FColocaBloque ui = PreparaDialogo<Ui::FColocaBloque>(dialogo);
};

} // namespace

bool ConfirmaCambioBloque(const Document &documento, const Document &cargado, const QString &nombre) {
    const BlockId hay = documento.blocks().id(nombre);
    // Asked only if it matters: the name exists, inserts use it and the contents differ. Otherwise
    // the answer is yes at once.
    return !hay || !documento.used(hay) || SonIguales(cargado, cargado.blocks().id(nombre), documento, hay) ||
           PreguntaSeguir(Traduce("Cambiarán los bloques ya colocados que se llaman así: ") + nombre);
}

QString PideFicheroBloque(QDialog &dialogo) {
    const QString &ultimo = ajustes.DirectorioBloques;
    const QString ruta = QFileDialog::getOpenFileName(
        &dialogo, dialogo.windowTitle(), QFileInfo::exists(ultimo) ? ultimo : CarpetaDatosComun() + "Objet2d",
        Traduce("Archivos de dibujo") + " (*.vdi *.vdml *.vdcl *.vdf *.dwg *.dxf)");
    // Remembered as soon as it is chosen, whether or not the file can then be read.
    if (!ruta.isEmpty()) ajustes.DirectorioBloques = ruta;
    return ruta;
}

RespuestaInsercion PideInsercion(TForm1 &dibujo, Insercion &valores, bool editando) {
    Dialogo dialogo(dibujo, valores);
    if (editando) dialogo.ofreceUnico();
    if (!dialogo.ejecuta()) return RespuestaInsercion::Cancela;
    return dialogo.unico() ? RespuestaInsercion::ConvierteEnUnico : RespuestaInsercion::Inserta;
}

BlockId TraeBloque(Document &documento, const Insercion &valores) {
    if (valores.fichero.isEmpty()) return documento.blocks().id(valores.bloque);
    files::Loaded leido;
    // The name goes along, as the dialog may have given a reference another one than its file
    // suggests.
    const BlockId bloque = CargaBloque(documento, valores.fichero, valores.bloque, &leido);
    if (!bloque) return {};
    InformaDeLectura(valores.fichero, leido, valores.fichero);
    for (const Block &uno : documento.blocks())
        PreparaMascaras(documento, uno.id);
    // This path marks the block as a reference; esDeOtroFichero compares it when another file
    // brings the same name.
    if (valores.referencia) documento.change(bloque, [&](Block &b) { b.file = valores.fichero; });
    if (valores.porBloque)
        for (const Id id : documento.ids(documento.blocks()[bloque].space)) {
            // NormalizaEntidadesBloque works on a list, so each entity is copied into a list of
            // one, changed there and put back.
            std::vector<Entity> una{documento[id]};
            NormalizaEntidadesBloque(documento, una, true);
            documento.put(una.front());
        }
    return bloque;
}

BlockId EligeBloque(TForm1 &dibujo, const QString &actual) {
    // Values of its own, so that choosing a title block doesn't alter what the insert dialog
    // remembers.
    Insercion valores{.bloque = actual};
    Dialogo dialogo(dibujo, valores);
    dialogo.soloBloque();
    if (!dialogo.ejecuta()) return {};
    Undo paso(dibujo.documento());
    const BlockId bloque = TraeBloque(dibujo.documento(), valores);
    paso.commit();
    return bloque;
}
