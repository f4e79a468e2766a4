// The text bar.
#include "barra_textos.h"

#include "acciones.h"
#include "ajustes.h"
#include "controles_barras.h"
#include "textos_barra.h"
#include "textos_nuevos.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QToolButton>

using namespace engine;

namespace {

// Builds the controls for text properties: a style list, two number fields and three groups of
// toggle buttons. A choice in a field or group fills one member of a ValoresTexto and goes through
// aplica to the selected texts or to the values for new ones; the style list takes the same fork
// by itself. In the other direction, muestra sets the controls from the drawing and from what the
// selected texts share. The constructor makes the widgets and groups that muestra relies on.
struct Boton {
    const char *nombre, *consejo;
    int valor;
};
constexpr Boton horizontales[] = {{"SBIzquierda", "Alineación izquierda", int(HAlign::Left)},
                                  {"SBCentro", "Alineación centro", int(HAlign::Centre)},
                                  {"SBDerecha", "Alineación derecha", int(HAlign::Right)}};
constexpr Boton verticales[] = {{"SBLineaBase", "Alineación a línea base", int(VAlign::Baseline)},
                                {"SBInferior", "Alineación inferior", int(VAlign::Bottom)},
                                {"SBVCEntro", "Alineación centro", int(VAlign::Middle)},
                                {"SBSuperior", "Alineación superior", int(VAlign::Top)}};
// In tenths of the line height.
constexpr Boton interlineados[] = {{"SBSimple", "Interlineado simple", 10},
                                   {"SBUnoCinco", "Interlineado 1,5", 15},
                                   {"SBDoble", "Interlineado doble", 20}};

// The value of each entry becomes the id of its button, so idClicked hands over the alignment or
// spacing itself and marca can find the button by value. The group belongs to the row's parent
// widget, so the layout must already sit on its panel.
QButtonGroup *grupo(QHBoxLayout &fila, std::span<const Boton> botones) {
    auto *todos = new QButtonGroup(fila.parentWidget());
    for (const Boton &boton : botones) {
        auto *nuevo = new QToolButton;
        nuevo->setObjectName(boton.nombre);
        nuevo->setIcon(Icono(boton.nombre));
        nuevo->setIconSize({20, 20});
        nuevo->setToolTip(Traduce(QString::fromUtf8(boton.consejo)));
        nuevo->setCheckable(true);
        nuevo->setAutoRaise(true);
        nuevo->setFocusPolicy(Qt::NoFocus);
        todos->addButton(nuevo, boton.valor);
        fila.addWidget(nuevo);
    }
    fila.addSpacing(8);
    return todos;
}

// Presses the button of that value; none when the selected texts differ.
void marca(QButtonGroup &grupo, std::optional<int> valor) {
    // An exclusive group keeps one button pressed once there is one, so it couldn't be brought
    // back to none without this.
    grupo.setExclusive(false);
    // setChecked doesn't emit idClicked, so showing a value applies nothing. An empty valor equals
    // no id and releases all buttons.
    for (QAbstractButton *boton : grupo.buttons())
        boton->setChecked(valor == grupo.id(boton));
    grupo.setExclusive(true);
}

// Changes the selected texts, or else those to come.
void aplica(const ValoresTexto &valores) {
    CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { AplicaBarraATextos(d, ids, valores); },
                           [&](Document &d) { PonTextosNuevos(d, valores); });
}

// A field for a number above 0. Anything else is replaced by the value in force.
QLineEdit *campo(const char *nombre, const char *consejo, std::function<Leido(const QString &)> lee,
                 std::function<void(double)> cambiado) {
    auto *nuevo = new QLineEdit;
    nuevo->setToolTip(Traduce(QString::fromUtf8(consejo)));
    nuevo->setAlignment(Qt::AlignRight);
    nuevo->setFixedWidth(nuevo->fontMetrics().horizontalAdvance("0000.000") + 16);
    FIni->ponControl(nombre, nuevo);
    SeleccionaAlEntrar(*nuevo);
    QObject::connect(nuevo, &QLineEdit::editingFinished, nuevo, [nuevo, lee, cambiado] {
        // editingFinished also comes when the field merely loses focus. Without this test the
        // shown, possibly rounded number would be read back and applied.
        if (!nuevo->isModified()) return;
        // Reset before cambiado runs, because muestraNumero skips a focused field that is still
        // modified and the accepted value would not be shown.
        nuevo->setModified(false);
        // Unreadable text counts as 0 and is refused below. The sign is dropped: a value read as
        // -2.5 is applied as 2.5.
        const double valor = std::abs(lee(nuevo->text()).value_or(0));
        if (valor > 0) return cambiado(valor);
        RechazaValor(nuevo->text());
        FIni->registro.valoresCambiados();
    });
    return nuevo;
}

} // namespace

BarraTextos::BarraTextos() {
    ComboExTexto = new QComboBox;
    ComboExTexto->setToolTip(Traduce("Estilo"));
    ComboExTexto->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    ComboExTexto->setMinimumContentsLength(14);
    FIni->ponControl("ComboExTexto", ComboExTexto);
    // textActivated comes only from a choice by the user, so muestra can move the list without
    // applying a style. The id is looked up by name in the document being changed, so none is kept
    // from when the list was filled.
    QObject::connect(ComboExTexto, &QComboBox::textActivated, ComboExTexto, [](const QString &nombre) {
        const auto estilo = [&](const Document &documento) { return documento.textStyles().id(nombre); };
        CambiaSeleccionOActual([&](Document &d, std::span<const Id> ids) { PonEstiloTexto(d, ids, estilo(d)); },
                               [&](Document &d) { PonEstiloTextosNuevos(d, estilo(d)); });
    });

    // The height is a length, which muestra multiplies by FactorUnidades; the width is a plain
    // ratio, shown with factor 1.
    Editaltura = campo("Editaltura", "Altura de texto", LeeLongitud, [](double altura) { aplica({.altura = altura}); });
    EditAncho =
        campo("EditAncho", "Factor de anchura", LeeNumeroDecimal, [](double anchura) { aplica({.anchura = anchura}); });

    auto *panel = new QWidget;
    auto *fila = new QHBoxLayout(panel);
    fila->setContentsMargins(8, 0, 0, 0);
    fila->setSpacing(0);
    horizontal = grupo(*fila, horizontales);
    vertical = grupo(*fila, verticales);
    interlineado = grupo(*fila, interlineados);
    QObject::connect(horizontal, &QButtonGroup::idClicked, panel,
                     [](int codigo) { aplica({.horizontal = static_cast<HAlign>(codigo)}); });
    QObject::connect(vertical, &QButtonGroup::idClicked, panel,
                     [](int codigo) { aplica({.vertical = static_cast<VAlign>(codigo)}); });
    // Button ids are whole numbers, so a spacing of one and a half lines arrives as 15 and becomes
    // 15 / 10.0 = 1.5.
    QObject::connect(interlineado, &QButtonGroup::idClicked, panel,
                     [](int decimas) { aplica({.interlineado = decimas / 10.0}); });
    FIni->ponControl("Alineacion", panel);
}

void BarraTextos::muestra(const Document &documento, const SeleccionComun &comun) {
    const QSignalBlocker callada(ComboExTexto);
    QStringList estilos;
    for (const TextStyle &estilo : documento.textStyles())
        estilos += estilo.name;
    estilos.sort(Qt::CaseInsensitive);
    ComboExTexto->clear();
    ComboExTexto->addItems(estilos);

    // With texts selected what they share, else what new ones get.
    const Current &actual = documento.current();
    // Whether texts are selected is told by estiloTexto.hay for all the properties. The result is
    // the shared value, nothing when the selected texts differ, or the value for new texts when
    // none is selected.
    const auto valor = [&]<class T>(const Comun<T> &suyo, T nuevo) {
        return comun.estiloTexto.hay ? suyo.valor : std::optional(nuevo);
    };
    const auto estilo = valor(comun.estiloTexto, actual.textStyle);
    ComboExTexto->setCurrentText(estilo ? documento.textStyles()[*estilo].name : QString());
    // Filling the list makes its first row current, and setCurrentText ignores a text that isn't
    // in it, so without this the first style would seem to be shared.
    if (!estilo) ComboExTexto->setCurrentIndex(-1);
    const auto muestraNumero = [](QLineEdit &donde, double factor, std::optional<double> numero) {
        // A refresh must not overwrite a number that is still being typed.
        if (donde.hasFocus() && donde.isModified()) return;
        numero ? PonValorControl(&donde, false, *numero * factor) : donde.clear();
    };
    muestraNumero(*Editaltura, ajustes.FactorUnidades(), valor(comun.altura, actual.textHeight));
    muestraNumero(*EditAncho, 1, valor(comun.anchura, textosNuevos.anchura));
    const auto codigo = [](auto alineacion) {
        return alineacion ? std::optional(static_cast<int>(*alineacion)) : std::nullopt;
    };
    marca(*horizontal, codigo(valor(comun.horizontal, actual.horizontal)));
    marca(*vertical, codigo(valor(comun.vertical, actual.vertical)));
    // With texts selected no spacing is shown. For new ones 1.5 * 10 gives 15, the id of a button;
    // 1.25 gives 12, which presses none.
    marca(*interlineado,
          comun.estiloTexto.hay ? std::nullopt : std::optional(static_cast<int>(textosNuevos.interlineado * 10)));
}
