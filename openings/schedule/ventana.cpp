// The window "Memoria de Carpintería".
#include "memoria.h"

#include "ajustes.h"
#include "avisos.h"
#include "carpetas.h"
#include "dialogo.h"
#include "dibujos.h"
#include "files/whole_file.h"
#include "lamina.h"
#include "pide_destino.h"
#include "recuento.h"
#include "tabla_memoria.h"
#include "textos_carpinteria.h"
#include "traduccion.h"
#include "ui_memoria_carpinteria.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QClipboard>
#include <QFileDialog>
#include <QKeyEvent>
#include <QMenu>

namespace {

// Enter goes to the next cell, and from the last one to the next row. The clipboard is the cell's, Supr takes the row.
class Avance : public QObject {
public:
    Avance(QTableView &t, QAbstractButton &b) : QObject(&t), tabla(t), borraFila(b) {
        t.installEventFilter(this);
        connect(t.itemDelegate(), &QAbstractItemDelegate::closeEditor, this,
                [this](QWidget *, QAbstractItemDelegate::EndEditHint como) {
                    if (como == QAbstractItemDelegate::SubmitModelCache) pasaASiguiente();
                });
    }

private:
    bool eventFilter(QObject *, QEvent *evento) override {
        if (evento->type() != QEvent::KeyPress) return false;
        const auto &tecla = *static_cast<QKeyEvent *>(evento);
        const bool intro = tecla.key() == Qt::Key_Return || tecla.key() == Qt::Key_Enter;
        if (!tabla.hasFocus()) return intro; // it comes from a cell that is being edited, and closes that first
        if (intro)
            pasaASiguiente();
        else if (tecla.key() == Qt::Key_Delete)
            borraFila.click();
        else if (tecla.matches(QKeySequence::Paste))
            escribe(QGuiApplication::clipboard()->text().section('\n', 0, 0).section('\t', 0, 0).trimmed());
        else if (tecla.matches(QKeySequence::Cut))
            corta();
        else
            return false;
        return true;
    }
    void escribe(const QString &texto) {
        const QModelIndex celda = tabla.currentIndex();
        if (celda.flags() & Qt::ItemIsEditable) tabla.model()->setData(celda, texto);
    }
    void corta() {
        QGuiApplication::clipboard()->setText(tabla.currentIndex().data().toString());
        escribe({});
    }
    void pasaASiguiente() {
        const QModelIndex celda = tabla.currentIndex();
        const bool ultima = celda.column() + 1 >= TablaMemoria::Columnas;
        const QModelIndex siguiente =
            ultima ? celda.sibling(celda.row() + 1, 0) : celda.sibling(celda.row(), celda.column() + 1);
        if (siguiente.isValid()) tabla.setCurrentIndex(siguiente);
    }
    QTableView &tabla;
    QAbstractButton &borraFila;
};

void prepara(QTableView &vista, QAbstractButton &borra) {
    vista.verticalHeader()->hide();
    vista.verticalHeader()->setDefaultSectionSize(24);
    vista.setIconSize({28, 14});
    vista.setEditTriggers(QAbstractItemView::EditKeyPressed | QAbstractItemView::AnyKeyPressed);
    QHeaderView &cabecera = *vista.horizontalHeader();
    cabecera.setHighlightSections(false);
    cabecera.setSectionResizeMode(TablaMemoria::Descripcion, QHeaderView::Stretch);
    const int longitud = vista.fontMetrics().horizontalAdvance(LongitudMostrada("10,007")) + 12; // feet take more
    for (const auto &[columna, ancho] : {std::pair{TablaMemoria::Tipo, 108},
                                         {TablaMemoria::Modelo, 62},
                                         {TablaMemoria::Color, 48},
                                         {TablaMemoria::Largo, std::max(58, longitud)},
                                         {TablaMemoria::Alto, std::max(58, longitud)},
                                         {TablaMemoria::Unidades, 44},
                                         {TablaMemoria::Bloque, 110},
                                         {TablaMemoria::Mano, 48}})
        cabecera.resizeSection(columna, std::max(ancho, cabecera.sectionSizeHint(columna)));
    new Avance(vista, borra);
}

// A drawing as elevation: it is copied to where the schedule keeps them. Gives its name there; empty: nothing chosen.
QString eligeAlzado() {
    const QString &ultimo = ajustes.DirectorioBloques;
    const QString ruta =
        QFileDialog::getOpenFileName(FIni, Traduce("Bloque"), QFileInfo::exists(ultimo) ? ultimo : CarpetaDatosComun(),
                                     Traduce("Dibujos") + " (*.dwg *.DWG *.vdi *.VDI *.vdf *.VDF)");
    if (ruta.isEmpty()) return {};
    ajustes.DirectorioBloques = ruta;
    const QFileInfo elegido(ruta), guardado(CarpetaMemoria() + elegido.fileName());
    if (elegido.canonicalFilePath() == guardado.canonicalFilePath()) return elegido.fileName();
    QDir().mkpath(CarpetaMemoria());
    const auto origen = engine::files::readWhole(ruta), anterior = engine::files::readWhole(guardado.filePath());
    if (origen && anterior && anterior.bytes != origen.bytes &&
        !PreguntaSeguir(Traduce("La memoria ya tiene otro dibujo con ese nombre. Se va a reemplazar:") + '\n' +
                        elegido.fileName()))
        return {};
    if (origen && engine::files::writeWhole(guardado.filePath(), origen.bytes)) return elegido.fileName();
    Avisa(textos::ArchivoNoCopiado);
    return {};
}

QString pideFichero(const QString &titulo, const QString &filtro) {
    return QFileDialog::getOpenFileName(FIni, Traduce(titulo), CarpetaDelPlano(), filtro);
}

const QString filtroPreferencias = " (*.pre *.PRE)";

class VentanaMemoria {
public:
    explicit VentanaMemoria(const engine::Palette &paleta)
        : memoria(MemoriaEnCurso()), dialogo(FIni), tabla(memoria.filas, paleta, &dialogo) {
        ui.setupUi(&dialogo);
        menu.addActions(ui.Preferencias->actions());
        menu.setToolTipsVisible(true);
        ui.Preferencias->setMenu(&menu);
        PreparaDialogo(dialogo);
        ui.StringGrid1->setModel(&tabla);
        prepara(*ui.StringGrid1, *ui.Bborrafila);
        ui.CBmaletero->setChecked(memoria.maletero);
        ui.CBprefer->setChecked(memoria.aplicaPreferencias);
        conecta();
        activaBotones();
    }

    void muestra() {
        FIni->ejecutor.espera(dialogo);
        memoria.guarda();
    }

private:
    void conecta() {
        const auto boton = [this](QPushButton *pulsado, void (VentanaMemoria::*orden)()) {
            QObject::connect(pulsado, &QPushButton::clicked, &dialogo, [this, orden] { (this->*orden)(); });
        };
        boton(ui.Bsumaelem, &VentanaMemoria::sumaElementos);
        boton(ui.Babrememocarpin, &VentanaMemoria::abreMemoria);
        boton(ui.Bguardamemocarpin, &VentanaMemoria::guardaMemoria);
        boton(ui.Bborrafila, &VentanaMemoria::borraFila);
        boton(ui.Blimpiatodo, &VentanaMemoria::borraTodo);
        boton(ui.Bdibuja, &VentanaMemoria::creaDibujo);
        const auto opcion = [this](QAction *elegida, void (VentanaMemoria::*orden)()) {
            QObject::connect(elegida, &QAction::triggered, &dialogo, [this, orden] { (this->*orden)(); });
        };
        opcion(ui.CBprefer, &VentanaMemoria::aplicaPreferencias);
        opcion(ui.Baprefer, &VentanaMemoria::abrePreferencias);
        opcion(ui.Bgprefer, &VentanaMemoria::guardaPreferencias);
        opcion(ui.Blimprefer, &VentanaMemoria::limpiaBloques);
        opcion(ui.Beliprefer, &VentanaMemoria::eliminaPreferencias);

        QObject::connect(ui.CBmaletero, &QCheckBox::toggled, &dialogo, [this](bool con) { memoria.maletero = con; });
        QObject::connect(&tabla, &TablaMemoria::modelReset, &dialogo, [this] { activaBotones(); });
        QObject::connect(ui.StringGrid1->selectionModel(), &QItemSelectionModel::currentChanged, &dialogo,
                         [this] { activaBotones(); });
        QObject::connect(&tabla, &TablaMemoria::dataChanged, &dialogo, [this](const QModelIndex &celda) {
            if (celda.column() == TablaMemoria::Bloque)
                Recuerda(memoria.preferencias, memoria.filas, memoria.aplicaPreferencias);
        });
        QObject::connect(ui.StringGrid1, &QTableView::doubleClicked, &dialogo, [this](const QModelIndex &celda) {
            if (celda.column() != TablaMemoria::Bloque) return ui.StringGrid1->edit(celda);
            if (const QString nombre = eligeAlzado(); !nombre.isEmpty()) tabla.setData(celda, nombre, Qt::EditRole);
        });
    }

    void activaBotones() {
        const bool llena = !memoria.filas.empty();
        ui.Bborrafila->setEnabled(llena && ui.StringGrid1->currentIndex().isValid());
        for (QPushButton *boton : {ui.Blimpiatodo, ui.Bguardamemocarpin, ui.Bdibuja})
            boton->setEnabled(llena);
    }

    // ---- The schedule

    void sumaElementos() {
        if (!PreguntaSeguir(textos::AnadirCarpinteriasAMemoria)) return;
        const bool maletero = memoria.alturas.maletero, aceptado = PideAlturas(memoria.alturas);
        if (memoria.alturas.maletero != maletero) ui.CBmaletero->setChecked(!maletero); // else it stays as chosen here
        if (!aceptado) return;
        TForm1 &dibujo = *FIni->dibujoActivo();
        engine::Document &documento = dibujo.documento();
        if (documento.all({.kinds = {engine::Kind::Insert}, .blocks = PrefijosCarpinteria()}).empty())
            FIni->AnadeHistorial(documento.space() == documento.model()
                                     ? Traduce("En este dibujo no hay carpinterías")
                                     : Traduce("Las carpinterías se cuentan en la pestaña «Modelo»"));
        tabla.cambia([&](Filas &filas) {
            SumaElementos(documento, dibujo.MotorDibujo->grips(), documento.settings().orthoAngle, filas,
                          memoria.alturas, memoria.aplicaPreferencias ? memoria.preferencias : Preferencias());
        });
    }

    void abreMemoria() {
        const QString ruta = pideFichero("Abrir Memoria", textos::ArchivosMemoriaCarpinteria + " (*.mem *.MEM)");
        if (ruta.isEmpty()) return;
        std::optional<Filas> leidas = LeeFilas(ruta);
        if (!leidas) return Avisa(Traduce("El archivo no es una memoria de carpintería."));
        if (!GuardaMemoriaAntes()) return;
        OrdenaValores(*leidas);
        tabla.cambia([&](Filas &filas) { filas = std::move(*leidas); });
    }

    void guardaMemoria() { GuardaMemoriaComo(memoria.filas); }

    void borraFila() {
        const int cual = ui.StringGrid1->currentIndex().row();
        const Fila &fila = memoria.filas[cual];
        if (PreguntaSeguir(textos::ConformeEliminarFila + '\n' + fila.tipo + ' ' + fila.modelo + " - " +
                           fila.descripcion))
            tabla.cambia([&](Filas &filas) { filas.erase(filas.begin() + cual); });
    }

    void borraTodo() {
        if (Pregunta(textos::EliminarTodosLosDatos)) tabla.cambia([](Filas &filas) { filas.clear(); });
    }

    void creaDibujo() {
        TForm1 *hoja = NuevoDibujo();
        if (!hoja) return;
        Alturas alturas = memoria.alturas;
        alturas.maletero = memoria.maletero;
        DibujaLamina(hoja->documento(), memoria.filas, alturas, CarpetaMemoria());
        hoja->MotorDibujo->zoomExtents();
    }

    // ---- Drawings that are preferred as elevations

    void aplicaPreferencias() {
        memoria.aplicaPreferencias = ui.CBprefer->isChecked();
        if (!memoria.aplicaPreferencias) return;
        tabla.cambia([&](Filas &filas) {
            for (Fila &fila : filas)
                if (Automatico(fila)) fila.bloque = BuscaPrefer(memoria.preferencias, fila);
        });
    }

    void abrePreferencias() {
        const QString ruta =
            pideFichero("Abrir Preferen.", textos::ArchivosPreferenciasCarpinteria + filtroPreferencias);
        if (ruta.isEmpty()) return;
        Preferencias leidas = LeePreferencias(ruta);
        const bool suyas = std::ranges::all_of(leidas, [](const Preferencia &p) {
            bool numero = false;
            p.color.toInt(&numero);
            return numero || p.color.trimmed().isEmpty();
        });
        if (!suyas) return Avisa(Traduce("El archivo no es de preferencias de carpintería."));
        memoria.preferencias = std::move(leidas);
    }

    void guardaPreferencias() {
        const QString ruta = PideDestino(FIni, Traduce("Guardar Preferen."), {},
                                         textos::ArchivosPreferenciasCarpinteria + filtroPreferencias, ".PRE");
        if (!ruta.isEmpty() && !GuardaPreferencias(ruta, memoria.preferencias)) Avisa(textos::ArchivoNoCopiado);
    }

    void limpiaBloques() {
        tabla.cambia([](Filas &filas) {
            for (Fila &fila : filas)
                fila.bloque = "Auto";
        });
    }

    void eliminaPreferencias() {
        if (PreguntaSeguir(textos::EliminarAsignacionBloques)) memoria.preferencias.clear();
    }

    Memoria &memoria;
    QDialog dialogo;
    Ui::Fmemocarpin ui;
    QMenu menu;
    TablaMemoria tabla;
};

} // namespace

void AbreMemoria(TForm1 &dibujo) {
    VentanaMemoria(dibujo.documento().settings().palette).muestra();
}
