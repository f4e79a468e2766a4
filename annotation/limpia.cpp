// LIMPIA: takes out of the drawing what nothing uses.
#include "ordenes_anotacion.h"

#include "caras_muro.h"
#include "comandos.h"
#include "dialogo.h"
#include "geometry/curves.h"
#include "registro.h"
#include "traduccion.h"
#include "ui_limpia.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

struct Tablas {
    bool capas = true, estilosTexto = false, estilosCota = false, tiposLinea = false, bloques = true, imagenes = true;
    // Line types are left out: the box for everything is ticked without them, and purga() takes
    // them whenever this is true.
    bool todo() const { return capas && estilosTexto && estilosCota && bloques && imagenes; }
};

// Again until nothing goes: a block that went may have been the last to use a layer.
void purga(Document &documento, const Tablas &tablas) {
    const bool todo = tablas.todo();
    // Starts at 1 only to enter the loop; a pass that removes nothing ends it. A block that held
    // the last use of another block, for instance, may free it for the next pass.
    for (int quitados = 1; quitados > 0;) {
        // Assigns instead of adding, so the count starts afresh on each pass.
        quitados = tablas.estilosCota ? documento.purge<DimensionStyle>() : 0;
        if (tablas.bloques) quitados += documento.purge<Block>();
        if (tablas.estilosTexto) quitados += documento.purge<TextStyle>();
        if (tablas.capas) quitados += documento.purge<Layer>();
        if (tablas.tiposLinea || todo) quitados += documento.purge<Linetype>();
        if (tablas.imagenes) quitados += documento.purge<Image>();
    }
}

void quitaTextosVacios(Document &documento, SpaceId espacio) {
    for (const Id id : documento.all({.kinds = {Kind::Text}}, espacio))
        if (documento[id].as<Text>()->string.isEmpty()) {
            // Must come before remove(), while id still names the text.
            ActualizaZonaBorradoTexto(documento, id, false);
            documento.remove(id);
        }
}

// Wall faces that have lost the other one become plain lines, and curves without length go.
void repara(Document &documento, SpaceId espacio) {
    LimpiaEnlaces(documento, documento.all({.kinds = {Kind::Line, Kind::Arc}}, espacio));
    // Tested as not greater than zero, so that a length that is not a number goes too.
    for (const Id id : documento.all({.kinds = tools::curveKinds}, espacio))
        if (!(curves::length(documento[id].shape) > 0)) documento.remove(id);
}

Tablas ultimas; // as the user left them

bool pideTablas() {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FLimpia>(dialogo);
    const std::pair<QCheckBox *, bool Tablas::*> casillas[] = {{ui.CBCapas, &Tablas::capas},
                                                               {ui.CBEstilosTexto, &Tablas::estilosTexto},
                                                               {ui.CBEstilosCota, &Tablas::estilosCota},
                                                               {ui.CBBloques, &Tablas::bloques},
                                                               {ui.CBImagenes, &Tablas::imagenes},
                                                               {ui.CBtiposlinea, &Tablas::tiposLinea}};
    // Clicks change this copy; ultimas takes it only on acceptance.
    Tablas tablas = ultimas;
    const auto muestra = [&] {
        for (const auto &[casilla, tabla] : casillas)
            casilla->setChecked(tablas.*tabla);
        // Recomputed after each click, so unticking one of the five tables that count also unticks
        // this box.
        ui.CBTodo->setChecked(tablas.todo());
    };
    muestra();
    for (const auto &[casilla, tabla] : casillas)
        QObject::connect(casilla, &QCheckBox::clicked, &dialogo, [&, tabla = tabla](bool puesta) {
            tablas.*tabla = puesta;
            muestra();
        });
    QObject::connect(ui.CBTodo, &QCheckBox::clicked, &dialogo, [&](bool puesta) {
        // In the order of the fields of Tablas, with the choice of line types kept. Unticking
        // alters no table, and muestra() ticks the box again while all are chosen.
        if (puesta) tablas = {true, true, true, tablas.tiposLinea, true, true};
        muestra();
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
    ultimas = tablas;
    return true;
}

void abreLimpia(TForm1 &dibujo) {
    if (!pideTablas()) return;
    Document &documento = dibujo.documento();
    const auto antes = documento.version();
    Undo paso(documento);
    for (const Layout &presentacion : documento.layouts()) {
        // Empty texts go whatever tables were chosen; repairs need all of them.
        quitaTextosVacios(documento, presentacion.space);
        if (ultimas.todo()) repara(documento, presentacion.space);
    }
    // After the entities, since one that went may have been the last to use a layer or style.
    purga(documento, ultimas);
    paso.commit();
    // The version tells whether the step did anything, as no count is kept.
    if (documento.version() == antes) FIni->AnadeHistorial(Traduce("No había nada que limpiar"));
}

} // namespace

void RegistraLimpia(Registro &registro) {
    registro.orden(comando::Limpia, abreLimpia);
}
