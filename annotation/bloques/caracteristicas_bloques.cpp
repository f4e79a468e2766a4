// Colour, line type and layer of what blocks hold, for several blocks at once.
#include "ordenes_anotacion.h"

#include "bloques.h"
#include "dialogo.h"
#include "registro.h"
#include "ui_caracteristicas_bloques.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// The numbers of Valor are also positions in the arrays of radio buttons in abreCaractBloques, so
// the order here and there must stay the same. Ninguno leaves the property alone.
struct Cambios {
    enum Valor { Ninguno, PorCapa, PorBloque, Fijo } color = Ninguno, linea = Ninguno;
    bool aCapaCero = false, todos = false;
};
Cambios ultimos; // as the user left them

// Fixed: a colour or line type that an entity has from its layer becomes its own.
template <class Codigo>
void cambia(Codigo &codigo, Cambios::Valor cambio, Codigo porCapa, Codigo porBloque, Codigo deLaCapa) {
    if (cambio == Cambios::PorCapa) codigo = porCapa;
    if (cambio == Cambios::PorBloque) codigo = porBloque;
    // An entity with a colour of its own, or one by block, keeps it: Fijo touches only what comes
    // from the layer.
    if (cambio == Cambios::Fijo && codigo == porCapa) codigo = deLaCapa;
}

void aplica(Document &documento, const QStringList &nombres, const Cambios &cambios) {
    Undo paso(documento);
    for (const QString &nombre : nombres)
        for (const Id id : documento.ids(documento.blocks().find(nombre)->space))
            documento.change(id, [&](Entity &entidad) {
                // The layer is looked up before the entity may move. With Fijo and aCapaCero
                // together, an entity that is red by its layer becomes red itself and only then
                // goes to the first layer; the other way round it would get the first layer's
                // colour.
                const Layer &capa = documento.layers()[entidad.layer];
                cambia(entidad.color, cambios.color, colorByLayer, colorByBlock, capa.color);
                cambia(entidad.linetype, cambios.linea, linetypeByLayer, linetypeByBlock, capa.linetype);
                if (cambios.aCapaCero) entidad.layer = documento.layers().at(0).id;
            });
    paso.commit();
}

void abreCaractBloques(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FCaractBloques>(dialogo);
    for (const Block &bloque : documento.blocks())
        if (EsBloqueUsuario(bloque.name)) ui.ListBox1->addItem(bloque.name);
    // In the order of Cambios::Valor.
    const std::array colores{ui.RBNomodcolor, ui.RBColorporcapa, ui.RBColorporbloque, ui.RBColorfijo},
        lineas{ui.RBNomodpluma, ui.RBPlumaporcapa, ui.RBPlumaporbloque, ui.RBPlumafija};
    const auto elegido = [](const auto &botones) {
        // The position of the checked button is the value: the third one gives 2, which is
        // PorBloque.
        const auto cual = std::ranges::find_if(botones, [](const QRadioButton *boton) { return boton->isChecked(); });
        return static_cast<Cambios::Valor>(cual - botones.begin());
    };
    colores[ultimos.color]->setChecked(true);
    lineas[ultimos.linea]->setChecked(true);
    ui.CBTraslada0->setChecked(ultimos.aCapaCero);
    const auto todos = [&](bool si) {
        si ? ui.ListBox1->selectAll() : ui.ListBox1->clearSelection();
        ui.ListBox1->setEnabled(!si);
    };
    QObject::connect(ui.CBTodos, &QCheckBox::toggled, &dialogo, todos);
    // Set after the connection, so that a remembered tick also selects the rows and locks the
    // list.
    ui.CBTodos->setChecked(ultimos.todos);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
    // Kept only once the dialog is accepted. The names of the blocks are not kept, as they belong
    // to this drawing.
    ultimos = {elegido(colores), elegido(lineas), ui.CBTraslada0->isChecked(), ui.CBTodos->isChecked()};
    QStringList nombres;
    for (const QListWidgetItem *fila : ui.ListBox1->selectedItems())
        nombres += fila->text();
    aplica(documento, nombres, ultimos);
}

} // namespace

void RegistraCaracteristicasBloques(Registro &registro) {
    registro.accion("CaractBloq", abreCaractBloques);
}
