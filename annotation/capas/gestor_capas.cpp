// The layer manager: which layers are seen and can be edited, now and in each layer group.
#include "ordenes_anotacion.h"

#include "avisos.h"
#include "capa_oculta.h"
#include "dialogo.h"
#include "grupos_capas.h"
#include "pide_datos.h"
#include "propiedades/capas.h"
#include "registro.h"
#include "traduccion.h"
#include "ui_gestor_capas.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// Works on copies of the layers. Renaming and deleting a group are done at once, the rest when the user accepts it.
class Gestor {
public:
    explicit Gestor(Document &d) : documento(d), inicial(d.current().layer), actual(inicial) {
        cancelar = ui.botones->button(QDialogButtonBox::Cancel);
        for (const Layer &capa : documento.layers()) {
            capas.push_back(capa);
            if (!esCero(capa)) ui.ListaCapas->anade(capa.name, estado(EstaOculta(capa), capa.locked));
        }
        ui.ListaGrupos->addItems(GruposCapas(documento));
        conecta();
        activaBotones();
    }

    void ejecuta() {
        if (FIni->ejecutor.espera(dialogo) == QDialog::Accepted) {
            Undo paso(documento);
            guardaGrupos();
            aplica();
            paso.commit();
        } else if (const Layer &primera = documento.layers()[inicial];
                   documento.current().layer != inicial && !EstaOculta(primera) && !primera.locked) {
            PonCapaActual(documento, inicial); // "Aplicar" had changed it
        }
    }

private:
    static int estado(bool congelada, bool bloqueada) {
        return (congelada ? estadoCapa::Congelada : 0) | (bloqueada ? estadoCapa::Bloqueada : 0);
    }
    bool esCero(const Layer &capa) const { return capa.id == documento.layers().at(0).id; }

    // visita(layer, row)
    template <class Visita>
    void cadaFila(Visita visita) {
        for (int fila = 0; fila < ui.ListaCapas->count(); ++fila)
            visita(*std::ranges::find(capas, ui.ListaCapas->item(fila)->text(), &Layer::name), fila);
    }

    void conecta() {
        const auto al = [this](auto *quien, auto senal, auto hace) { QObject::connect(quien, senal, &dialogo, hace); };
        al(ui.ListaGrupos, &QListWidget::itemSelectionChanged, [this] { cargaValoresGrupo(); });
        al(ui.Renombrar1, &QAction::triggered, [this] { renombra(); });
        al(ui.Eliminar1, &QAction::triggered, [this] { elimina(); });
        al(ui.BNueva, &QPushButton::clicked, [this] { crea(); });
        al(ui.botones->button(QDialogButtonBox::Apply), &QPushButton::clicked, [this] {
            aplica();
            cancelar->setEnabled(false);
        });
        al(ui.ListaCapas, &QListWidget::itemChanged, [this] { cancelar->setEnabled(true); });
        al(ui.EdiGrupo, &QLineEdit::textEdited, [this](const QString &texto) {
            const int cursor = ui.EdiGrupo->cursorPosition();
            ui.EdiGrupo->setText(texto.toUpper());
            ui.EdiGrupo->setCursorPosition(cursor);
        });
        // Enter makes the group that is being typed.
        al(ui.EdiGrupo, &QLineEdit::textChanged, [this](const QString &texto) {
            (texto.isEmpty() ? ui.botones->button(QDialogButtonBox::Ok) : ui.BNueva)->setDefault(true);
        });
    }

    void activaBotones() {
        const bool elegido = !ui.ListaGrupos->selectedItems().isEmpty();
        for (QPushButton *boton : {ui.BRenombrar, ui.BEliminar})
            boton->setEnabled(elegido);
        for (QAction *accion : {ui.Renombrar1, ui.Eliminar1})
            accion->setEnabled(elegido);
    }

    // Writes the rows into the group that they show.
    void actualizaValoresGrupo() {
        if (grupo.isEmpty()) return;
        cadaFila([this](Layer &capa, int fila) {
            const int suyo = ui.ListaCapas->estado(fila);
            PonEstado(capa, grupo, {(suyo & estadoCapa::Congelada) != 0, (suyo & estadoCapa::Bloqueada) != 0});
        });
    }

    void cargaValoresGrupo() {
        activaBotones();
        const QList<QListWidgetItem *> elegidos = ui.ListaGrupos->selectedItems();
        if (elegidos.isEmpty() || elegidos.front()->text() == grupo) return;
        cancelar->setEnabled(true);
        actualizaValoresGrupo();
        grupo = elegidos.front()->text();
        actual = documento.layers().at(0).id;
        for (const Layer &capa : capas)
            if (const auto suyo = LeeEstado(capa, grupo); suyo && suyo->actual) actual = capa.id;
        cadaFila([this](const Layer &capa, int fila) {
            if (const auto suyo = LeeEstado(capa, grupo))
                ui.ListaCapas->ponEstado(fila, estado(suyo->congelada, suyo->bloqueada));
        });
    }

    bool hayGrupo(const QString &nombre) const {
        return !ui.ListaGrupos->findItems(nombre, Qt::MatchExactly).isEmpty();
    }

    // The new group has the layers as the drawing shows them, not as the rows do.
    void crea() {
        const QString nombre = ui.EdiGrupo->text().trimmed();
        if (nombre.isEmpty() || hayGrupo(nombre)) return;
        ui.ListaGrupos->addItem(nombre);
        cancelar->setEnabled(true);
        for (Layer &capa : capas) {
            const Layer &ahora = documento.layers()[capa.id];
            PonEstado(capa, nombre, {EstaOculta(ahora), ahora.locked, capa.id == documento.current().layer});
        }
        ui.EdiGrupo->clear();
    }

    void renombra() {
        QListWidgetItem *fila = ui.ListaGrupos->selectedItems().front();
        const QString antes = fila->text();
        const QString nombre = PideTexto(Traduce("Nuevo nombre de grupo"), {}, antes).value_or(antes).trimmed();
        if (nombre.isEmpty() || nombre == antes) return;
        if (hayGrupo(nombre) || nombre == GrupoModelo)
            return Avisa(Traduce("Ya hay un grupo con ese nombre: ") + nombre);
        RenombraGrupo(documento, antes, nombre);
        for (Layer &capa : capas)
            if (const auto suyo = LeeEstado(capa, antes)) {
                QuitaEstado(capa, antes);
                PonEstado(capa, nombre, *suyo);
            }
        if (grupo == antes) grupo = nombre;
        fila->setText(nombre);
    }

    void elimina() {
        const QString nombre = ui.ListaGrupos->selectedItems().front()->text();
        if (!PreguntaSeguir(Traduce("Se va a eliminar el grupo: ") + '\n' + nombre)) return;
        BorraGrupo(documento, nombre);
        cancelar->setEnabled(false);
        for (Layer &capa : capas)
            QuitaEstado(capa, nombre);
        const QSignalBlocker callada(ui.ListaGrupos); // the rows stay as they are: no neighbour is chosen
        delete ui.ListaGrupos->takeItem(ui.ListaGrupos->currentRow());
        ui.ListaGrupos->setCurrentItem(nullptr);
        grupo.clear();
        activaBotones();
    }

    // Gives the layers the states of their rows. A hidden or locked layer can't be current: "0" is then.
    void aplica() {
        Undo paso(documento);
        cadaFila([this](const Layer &capa, int fila) {
            const int suyo = ui.ListaCapas->estado(fila);
            PonEstadoCapa(documento, capa.id, suyo & estadoCapa::Congelada, suyo & estadoCapa::Bloqueada);
        });
        const Layer &elegida = documento.layers()[actual];
        PonCapaActual(documento, EstaOculta(elegida) || elegida.locked ? documento.layers().at(0).id : actual);
        paso.commit();
    }

    void guardaGrupos() {
        actualizaValoresGrupo();
        for (const Layer &capa : capas)
            documento.change(capa.id, [&](Layer &l) { l.properties = capa.properties; });
    }

    Document &documento;
    const LayerId inicial;
    LayerId actual; // becomes the current one
    std::vector<Layer> capas;
    QString grupo; // whose states the rows show; empty: the drawing's
    QDialog dialogo{FIni};
    Ui::FGCapas ui = PreparaDialogo<Ui::FGCapas>(dialogo);
    QPushButton *cancelar = nullptr; // while there is something to cancel
};

} // namespace

void RegistraGestorCapas(Registro &registro) {
    registro.accion("TBItem121", [](TForm1 &dibujo) { Gestor(dibujo.documento()).ejecuta(); });
}
