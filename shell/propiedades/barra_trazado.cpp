// Scale, wall thickness, and the ortho mode with its angle.
#include "barra_trazado.h"

#include "ajustes.h"
#include "comandos.h"
#include "controles_barras.h"
#include "dialogos/campos.h"
#include "orto.h"
#include "seleccion.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLineEdit>

using namespace engine;

namespace {

// Of the view, or on paper of the viewports that are selected there.
bool aplicaEscala(const QString &texto) {
    TForm1 *dibujo = FIni->dibujoActivo();
    std::optional<Razon> razon = LeeRazon(texto);
    // Text that isn't a ratio is tried again as a denominator: if "50" can't be read alone, it is
    // read as "1/50".
    if (!razon) razon = LeeRazon("1/" + texto);
    // Without a drawing there is nothing to scale and the entry counts as accepted; with one, this
    // returns false for unreadable text.
    if (!dibujo || !razon) return !dibujo;
    const double escala = razon->real / razon->papel;
    // Both scales are real size over paper size, so going from 100 to 50 zooms by 100 / 50 = 2.
    // Where the view gives no positive scale, the selected viewports take the new one instead.
    if (const double vista = EscalaVista(*dibujo); vista > 0) {
        dibujo->MotorDibujo->zoom(vista / escala);
        dibujo->aplicaAjustes(); // marks keep their size on the screen
    } else {
        PonEscalaVentanas(dibujo->documento(), dibujo->MotorDibujo->grips(), escala);
    }
    return true;
}

// Reads one of the named thicknesses, or a length, which is as exact as it is shown.
bool ponGrueso(QComboBox &lista, const QString &texto) {
    // The first rows stand in the order of GruesosParticion, as muestraGrueso puts them there, so
    // the row serves as index. Later rows hold typed lengths and are read as text.
    const int cual = lista.findText(texto);
    if (cual >= 0 && cual < static_cast<int>(ajustes.GruesosParticion.size())) {
        ajustes.GruesoParticion = double(ajustes.GruesosParticion[cual]); // here, on paper or in the model
    } else {
        // Formatting and reading again drops the digits that aren't shown: with three decimals
        // 0.12345 is stored as 0.123. A length that rounds to 0 is refused along with unreadable
        // text.
        const double tecleado = LeeLongitud(FormateaLongitud(LeeLongitud(texto).value_or(0))).value_or(0);
        if (tecleado <= 0) return false;
        ajustes.GruesoParticion = tecleado;
    }
    if (const TForm1 *dibujo = FIni->dibujoActivo()) dibujo->MotorDibujo->refreshInput();
    return true;
}

// The thickness in force is always in the list.
void muestraGrueso(QComboBox &lista) {
    const QString consejo = Traduce("Espesor de particiones") + " " + UnidadDibujo();
    // The tooltip holds the unit, so a different tooltip means that the unit or the language has
    // changed.
    if (lista.toolTip() != consejo) lista.clear(); // what was typed there would mean another length
    lista.setToolTip(consejo);
    // Rows that exist are renamed in place, which keeps the typed lengths that follow them.
    for (std::size_t i = 0; i < ajustes.NombresParticion.size(); ++i)
        if (static_cast<int>(i) < lista.count())
            lista.setItemText(static_cast<int>(i), Traduce(ajustes.NombresParticion[i]));
        else
            lista.addItem(Traduce(ajustes.NombresParticion[i]));
    const auto actual = std::ranges::find_if(
        ajustes.GruesosParticion, [](double grueso) { return std::abs(grueso - ajustes.GruesoParticion) < 0.0001; });
    // When no thickness matches, this is the size of GruesosParticion. As long as there are no
    // more names than thicknesses, the test below then fails and the length itself is shown.
    const auto cual = static_cast<std::size_t>(actual - ajustes.GruesosParticion.begin());
    const QString texto = cual < ajustes.NombresParticion.size() ? Traduce(ajustes.NombresParticion[cual])
                                                                 : FormateaLongitud(ajustes.GruesoParticion);
    if (lista.findText(texto) < 0) lista.addItem(texto);
    PonUnidad(*lista.lineEdit(), UnidadDibujo());
    MuestraTexto(lista, texto);
}

// In degrees: "45.000°".
QString textoAngulo(double radianes) {
    return FormatoFijo(radianes * 180 / pi, 3) + u'°';
}

// Takes degrees and passes radians on. It returns false only when a drawing is open and the text
// is no angle.
bool ponAngulo(const QString &texto) {
    TForm1 *dibujo = FIni->dibujoActivo();
    const Leido leidos = LeeAngulo(texto);
    if (!dibujo || !leidos) return !dibujo;
    const double actual = dibujo->documento().settings().orthoAngle;
    // An angle of 33.33333 degrees is shown as 33.333; confirming that text keeps the exact angle
    // instead of the rounded one.
    if (texto == textoAngulo(actual)) return PonAnguloOrto(*dibujo, actual), true; // what is shown is rounded
    double grados = *leidos;
    if (std::abs(grados) > 360) { // a whole turn stays one
        // fmod keeps the sign: 450 becomes 90 and -450 becomes -90. With no remainder the turn is
        // kept, so 720 becomes 360 and not 0.
        const double resto = std::fmod(grados, 360);
        grados = resto != 0 ? resto : std::copysign(360, grados);
    }
    PonAnguloOrto(*dibujo, grados * pi / 180);
    return true;
}

} // namespace

BarraTrazado::BarraTrazado() {
    ComboEscala = CreaListaLibre("Escala", aplicaEscala);
    for (const int escala : {1, 2, 5, 10, 25, 50, 100, 200, 250, 500, 1000, 10000})
        ComboEscala->addItem(QString("1/%1").arg(escala));
    ComboEscala->setMinimumContentsLength(7);
    FIni->ponControl("ComboEscala", ComboEscala);

    // The list is shown anew after a refused entry too, so it returns to the thickness in force.
    ComboParticiones = CreaListaLibre("Espesor de particiones", [this](const QString &texto) {
        const bool vale = ponGrueso(*ComboParticiones, texto);
        muestraGrueso(*ComboParticiones);
        return vale;
    });
    ComboParticiones->setMinimumContentsLength(9);
    FIni->ponControl("ComboParticiones", ComboParticiones);

    auto *panel = new QWidget;
    panel->setToolTip("H/V");
    auto *fila = new QHBoxLayout(panel);
    fila->setContentsMargins(4, 0, 0, 0);
    CheckHV = new QCheckBox("H/V");
    CheckHV->setObjectName("CheckHV");
    CheckHV->setFocusPolicy(Qt::NoFocus);
    CheckHV->setToolTip(Traduce("Sólo en horizontal y vertical, según el ángulo") + "  F8");
    // clicked comes only from the user, unlike toggled, so setChecked in muestra doesn't set the
    // mode a second time.
    QObject::connect(CheckHV, &QCheckBox::clicked, CheckHV, [](bool activo) {
        if (TForm1 *dibujo = FIni->dibujoActivo()) PonModoHV(*dibujo, activo);
    });
    const QString enPantalla = Traduce("En pantalla...");
    // The entry enPantalla is a command and not an angle: it starts comando::HV and counts as
    // accepted. The text is captured by value because the function outlives this constructor.
    ComboHV = CreaListaLibre("Ángulo H/V", [enPantalla](const QString &texto) {
        const bool vale = texto == enPantalla || ponAngulo(texto);
        if (texto == enPantalla) FIni->ejecutor.boton(comando::HV);
        FIni->registro.valoresCambiados();
        return vale;
    });
    ComboHV->setObjectName("ComboHV");
    ComboHV->addItem(enPantalla);
    for (const int grados : {0, 90, 15, 30, 45, 60, 75})
        ComboHV->addItem(textoAngulo(grados * pi / 180));
    ComboHV->setMinimumContentsLength(7);
    auto *CheckSel1 = new QCheckBox("Sel 1");
    CheckSel1->setObjectName("CheckSel1");
    CheckSel1->setFocusPolicy(Qt::NoFocus);
    CheckSel1->setToolTip(Traduce("Cada función toma una sola entidad, sin confirmar la selección"));
    // toggled also follows changes made by code, so SeleccionaUna goes along with the box however
    // it is changed.
    QObject::connect(CheckSel1, &QCheckBox::toggled, CheckSel1, [](bool activo) { SeleccionaUna = activo; });
    fila->addWidget(CheckHV);
    fila->addWidget(ComboHV);
    FIni->ponControl("PanelHV", panel);
    FIni->ponControl("CheckSel1", CheckSel1);
}

void BarraTrazado::muestra(const TForm1 &dibujo, const SeleccionComun &comun) {
    const Settings &valores = dibujo.documento().settings();
    // Has to be set before actualizaEscala is called, which does nothing while it is true.
    escalaDeVentanas = comun.escala.hay;
    if (escalaDeVentanas)
        MuestraTexto(*ComboEscala, comun.escala.valor.value_or(QString()));
    else
        actualizaEscala(dibujo);
    muestraGrueso(*ComboParticiones);
    MuestraTexto(*ComboHV, textoAngulo(valores.orthoAngle));
    CheckHV->setChecked(valores.ortho);
}

// Can be called by itself to refresh only the scale, without going through muestra.
void BarraTrazado::actualizaEscala(const TForm1 &dibujo) {
    if (!escalaDeVentanas) MuestraTexto(*ComboEscala, TextoEscala(EscalaVista(dibujo)));
}
