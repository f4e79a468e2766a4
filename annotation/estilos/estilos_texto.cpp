// ESTILO: the drawing's text styles. Everything is tried on copies; accepting it is one step.
#include "ordenes_anotacion.h"

#include "avisos.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "estilos/hoja_muestra.h"
#include "pide_datos.h"
#include "propiedades/textos_barra.h"
#include "registro.h"
#include "textos_anotacion.h"
#include "traduccion.h"
#include "ui_estilos_texto.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// Edits copies of the drawing's text styles, with the name shown in ComboExTexto as the key to the
// copy in hand. The controls write into that copy through actual(), previsualiza() draws a sample
// from it, and ejecuta() carries the copies into the document once the dialog is accepted.
class Dialogo {
public:
    explicit Dialogo(Document &d) : documento(d) {
        PreparaLongitudes(dialogo);
        for (const TextStyle &estilo : documento.textStyles()) {
            estilos.push_back(estilo);
            ui.ComboExTexto->addItem(estilo.name);
        }
        // Sorting moves the names in the list only; estilos keeps the order of the document, so
        // positions in the two need not match and lookups go by name.
        ui.ComboExTexto->model()->sort(0);
        // Kept as a name because a style made in this dialog has no id until ejecuta() adds it.
        enDibujo = documento.textStyles()[documento.current().textStyle].name;
        ui.ComboExTexto->setCurrentText(enDibujo);
        conecta();
        muestra();
    }

    void ejecuta() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
        Undo paso(documento);
        // A copy, since the loop below may change this very style and its old height is compared
        // afterwards.
        const TextStyle antes = documento.textStyles()[documento.current().textStyle];
        bool cambiados = false;
        // A copy without id was made by anade() and is added; one with id is written back only if
        // it differs, so untouched styles do not count as changes.
        for (const TextStyle &estilo : estilos)
            if (!estilo.id) {
                documento.add(estilo);
            } else if (!(documento.textStyles()[estilo.id] == estilo)) {
                documento.change(estilo.id, [&](TextStyle &suyo) { suyo = estilo; });
                cambiados = true;
            }
        const TextStyle &ahora = *documento.textStyles().find(enDibujo);
        if (ahora.id != antes.id || ahora.height != antes.height) PonEstiloTextosNuevos(documento, ahora.id);
        // A style just added has no texts yet, so only changes to existing ones call for this.
        if (cambiados) AjustaZonasTextos(documento);
        paso.commit();
    }

private:
    // Needs each listed name to have its copy in estilos, which the constructor and anade() ensure
    // by adding to both. The reference lasts only until anade() grows the vector.
    TextStyle &actual() { return *std::ranges::find(estilos, ui.ComboExTexto->currentText(), &TextStyle::name); }

    void conecta() {
        const auto al = [this](auto *quien, auto senal, auto hace) { QObject::connect(quien, senal, &dialogo, hace); };
        // activated comes only from the user's choice, not from setCurrentText(), so selecting a
        // style that anade() made leaves enDibujo alone.
        al(ui.ComboExTexto, &QComboBox::activated, [this] {
            enDibujo = ui.ComboExTexto->currentText();
            muestra();
        });
        al(ui.ComboFuentes, &QComboBox::textActivated, [this](const QString &fuente) {
            actual().font = fuente;
            previsualiza();
        });
        // A negative height becomes 0. The sample is not redrawn, as its text carries a height of
        // its own, 1.
        al(ui.Edit1, &QLineEdit::textEdited, [this] { actual().height = std::max(0., ValorControl(ui.Edit1)); });
        // clicked is not emitted by setChecked(), so muestra() can fill the boxes one by one
        // without writing a half-made mask into the style.
        for (const auto &[casilla, peso] : aspectos())
            al(casilla, &QCheckBox::clicked, [this] {
                actual().look = suma(aspectos());
                previsualiza();
            });
        for (const auto &[casilla, peso] : efectos())
            al(casilla, &QCheckBox::clicked, [this] {
                actual().effects = suma(efectos());
                previsualiza();
            });
        al(ui.Edit2, &QLineEdit::textChanged, [this] { previsualiza(); });
        al(ui.Button1, &QPushButton::clicked, [this] { previsualiza(); });
        al(ui.BNuevo, &QPushButton::clicked, [this] { anade(); });
    }

    using Pesos = std::vector<std::pair<QCheckBox *, std::uint8_t>>;
    Pesos aspectos() const {
        return {{ui.CBNegrita, TextStyle::Bold},
                {ui.CBCursiva, TextStyle::Italic},
                {ui.CBSubrayado, TextStyle::Underline},
                {ui.CBTachado, TextStyle::StrikeOut}};
    }
    Pesos efectos() const { return {{ui.CBCabezaAbajo, TextStyle::UpsideDown}, {ui.CBReflejado, TextStyle::Mirrored}}; }
    static std::uint8_t suma(const Pesos &casillas) {
        std::uint8_t total = 0;
        for (const auto &[casilla, peso] : casillas)
            total |= casilla->isChecked() ? peso : 0;
        return total;
    }

    void muestra() {
        const TextStyle &estilo = actual();
        ui.ComboFuentes->anade({estilo.font}); // also one that is not installed
        ui.ComboFuentes->setCurrentIndex(ui.ComboFuentes->findText(estilo.font, Qt::MatchFixedString));
        PonValorControl(ui.Edit1, true, estilo.height);
        for (const auto &[casilla, peso] : aspectos())
            casilla->setChecked(estilo.look & peso);
        for (const auto &[casilla, peso] : efectos())
            casilla->setChecked(estilo.effects & peso);
        previsualiza();
    }

    void previsualiza() {
        auto [hoja, color] = HojaMuestra(documento);
        TextStyle muestra = actual();
        // The id belongs to the drawing's table; without it the sheet takes the copy as a new
        // style.
        muestra.id = {};
        muestra.name = "MUESTRA";
        const TextStyleId estilo = hoja.add(muestra);
        MuestraEntidades(*ui.MDPREVIS, hoja,
                         {{.color = color, .shape = Text{.string = ui.Edit2->text(), .height = 1, .style = estilo}}});
    }

    // The drawing goes on with its own until the user picks another one in the list.
    void anade() {
        const QString nombre = PideTexto(textos::NuevoEstilo, Traduce("Nombre")).value_or(QString()).trimmed();
        if (nombre.isEmpty()) return;
        // Ignores case: with "Notas" in the list, "NOTAS" is refused. Unique names are what lets
        // actual() find the right copy.
        if (ui.ComboExTexto->findText(nombre, Qt::MatchFixedString) >= 0)
            return Avisa(Traduce("Ya hay un estilo con ese nombre: ") + nombre);
        estilos.push_back({.name = nombre, .font = ui.ComboFuentes->currentText()});
        ui.ComboExTexto->addItem(nombre);
        ui.ComboExTexto->model()->sort(0);
        ui.ComboExTexto->setCurrentText(nombre);
        muestra();
    }

    Document &documento;
    std::vector<TextStyle> estilos;
    QString enDibujo; // the style of new texts
    QDialog dialogo{FIni};
    // Declared after dialogo because members are built in this order and this one needs it.
    Ui::FEstiloTexto ui = PreparaDialogo<Ui::FEstiloTexto>(dialogo);
};

} // namespace

void RegistraEstilosTexto(Registro &registro) {
    registro.orden(comando::EstiloTexto, [](TForm1 &dibujo) { Dialogo(dibujo.documento()).ejecuta(); });
}
