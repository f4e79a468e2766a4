// The dialog "Pilares". A click on one of the nine points of the picture makes it the point of insertion.
#include "pilar.h"

#include "ajustes.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "traduccion.h"
#include "ui_elige_pilar.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"

#include <QPushButton>

using namespace engine;

namespace {

// Works on copies until the dialog is accepted: a click changes only punto, and the other choices
// stay in the controls, so a cancelled dialog leaves the caller's settings as they were.
class Pilares {
public:
    // The controls are filled before any signal is connected, so muestra() causes no drawing while
    // the values are half set.
    Pilares(TForm1 &d, AjustesPilar &a) : dibujo(d), elegido(a), punto(a.punto), dialogo(FIni) {
        PreparaLongitudes(dialogo, true);
        ui.botones->button(QDialogButtonBox::Ok)->setProperty("nombres", QStringList{"pilaceptar"});
        ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"pilcancelar"});
        muestra();
        for (QLineEdit *campo : {ui.pillongi, ui.pilancho, ui.EdRecubrimiento}) // these have no sign
            QObject::connect(campo, &QLineEdit::editingFinished, &dialogo, [campo] {
                // A typed -0.3 becomes 0.3 once the field is left. Until then medidas() drops the
                // sign, so the picture already agrees.
                if (const double valor = ValorControl(campo); valor < 0) PonValorControl(campo, true, -valor);
            });
        for (QLineEdit *campo : {ui.pillongi, ui.pilancho})
            QObject::connect(campo, &QLineEdit::textChanged, &dialogo, [this] { dibujaPilar(); });
        QObject::connect(ui.pilrbcir, &QRadioButton::toggled, &dialogo, [this] { dibujaPilar(); });
        // With ChModificar ticked no size is demanded. Otherwise the length is tested first and
        // the width only if the length passes; for a round pillar medidas() gives the length as
        // the width, so what is in the width field does not matter.
        AceptaSi(dialogo, [this] {
            const QString medida = Traduce("Una distancia mayor que 0");
            const Pilar pilar = medidas();
            return ui.ChModificar->isChecked() ||
                   (Acepta(*ui.pillongi, pilar.largo > 0, medida) && Acepta(*ui.pilancho, pilar.ancho > 0, medida));
        });
        // Only a press chooses a point, but the filter answers true to the other events too.
        ui.MDPilar->mouseFilter = [this](QMouseEvent &evento, Point aqui) {
            if (evento.type() == QEvent::MouseButtonPress) elige(aqui);
            return true;
        };
        // The marks keep their size on the screen.
        QObject::connect(ui.MDPilar, &DrawingView::cameraChanged, &dialogo, [this] { muevePuntoAplicacion(); });
        // Needed once by hand, since the signals were connected after the fields had been filled.
        dibujaPilar();
    }

    // Returns before elegido is touched unless the dialog was accepted.
    bool pide() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
        const Pilar pilar = medidas();
        // The whole structure is replaced, so a member added to AjustesPilar must be listed here
        // too, or accepting would put it back to its default. The two distances keep their sign,
        // which ADistancia() reads as a side.
        elegido = {.largo = pilar.largo,
                   .ancho = pilar.ancho,
                   .redondo = pilar.redondo,
                   .punto = punto,
                   .recubre = ui.ChRecubrimiento->isChecked(),
                   .autorrota = ui.Autorrota->isChecked(),
                   .aDistancia = ui.Pilrbfij->isChecked(),
                   .modifica = ui.ChModificar->isChecked(),
                   .recubrimiento = std::abs(ValorControl(ui.EdRecubrimiento)),
                   .distancia1 = ValorControl(ui.pildisp1),
                   .distancia2 = ValorControl(ui.pildisp2)};
        return true;
    }

private:
    void muestra() {
        (elegido.redondo ? ui.pilrbcir : ui.pilrbrec)->setChecked(true);
        PonValorControl(ui.pillongi, true, elegido.largo);
        PonValorControl(ui.pilancho, true, elegido.ancho);
        PonValorControl(ui.EdRecubrimiento, true, elegido.recubrimiento);
        PonValorControl(ui.pildisp1, true, elegido.distancia1);
        PonValorControl(ui.pildisp2, true, elegido.distancia2);
        ui.ChRecubrimiento->setChecked(elegido.recubre);
        ui.Autorrota->setChecked(elegido.autorrota);
        ui.Pilrbfij->setChecked(elegido.aDistancia);
        ui.ChModificar->setChecked(elegido.modifica);
    }

    // A round pillar takes its length for both measures: 0.4 and 0.3 in the fields give 0.4 by
    // 0.4.
    Pilar medidas() const {
        const bool redondo = ui.pilrbcir->isChecked();
        const double largo = std::abs(ValorControl(ui.pillongi));
        return {largo, redondo ? largo : std::abs(ValorControl(ui.pilancho)), redondo};
    }

    void dibujaPilar() {
        const Pilar pilar = medidas();
        std::vector<Entity> figuras;
        // While a size is 0 or still untyped the picture is left without figures.
        if (pilar.largo > 0 && pilar.ancho > 0) {
            figuras = EjesPilar(dibujo.documento(), pilar.largo, pilar.ancho);
            Shape contorno = ContornoPilar(pilar);
            // fillOf() gives a pointer that is used at once, so ContornoPilar() has to return a
            // shape that can hold a fill.
            if (ajustes.RellenarPilar == 1)
                *fillOf(contorno) = Fill{.kind = Fill::Solid, .color = static_cast<Color>(ajustes.ColorRellenoPilar)};
            // Goes to the front of the list, so that a solid outline comes before the axes and not
            // after them.
            figuras.insert(figuras.begin(), Entity{.color = 7, .shape = std::move(contorno)});
        }
        MuestraEntidades(*ui.MDPilar, dibujo.documento(), std::move(figuras));
        // The nine points depend on the sizes, so the marks are worked out again with each
        // drawing.
        muevePuntoAplicacion();
    }

    void muevePuntoAplicacion() {
        // Five pixels turned into drawing units, which is why a change of camera has to call this
        // again.
        const double radio = 5 * ui.MDPilar->pixelSize();
        std::vector<Entity> marcas;
        for (int i = 1; i <= 9; ++i) {
            const Color color = static_cast<Color>(i == punto ? ajustes.ColorMarcadores : ajustes.ColorPinzamiento);
            Circle circulo{PuntoDePilar(medidas(), i), radio};
            if (i == punto) circulo.fill = Fill{.kind = Fill::Solid, .color = color};
            marcas.push_back({.color = color, .shape = circulo});
        }
        ui.MDPilar->setTransient("PUNTOS", medidas().largo > 0 ? std::move(marcas) : std::vector<Entity>{});
    }

    // A click out of reach of the nine points keeps the old one. Where several are within reach,
    // the highest number wins, because the loop goes on after a hit.
    void elige(Point aqui) {
        const DrawingView &vista = *ui.MDPilar;
        for (int i = 1; i <= 9; ++i)
            if (distance(PuntoDePilar(medidas(), i), aqui) <= vista.look().snapReach * vista.pixelSize()) punto = i;
        muevePuntoAplicacion();
    }

    TForm1 &dibujo;
    // The caller's own object, which must outlive the dialog.
    AjustesPilar &elegido;
    int punto;
    // Must stay above ui: members are initialised in the order of their declaration, and ui is
    // built from this dialog.
    QDialog dialogo;
    Ui::FPilares ui = PreparaDialogo<Ui::FPilares>(dialogo);
};

} // namespace

bool EligePilar(TForm1 &dibujo, AjustesPilar &elegido) {
    return Pilares(dibujo, elegido).pide();
}
