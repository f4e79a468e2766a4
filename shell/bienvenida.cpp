// The window that greets the user.
#include "bienvenida.h"

#include "dialogo.h"
#include "traduccion.h"
#include "ui_bienvenida.h"
#include "ventana_principal.h"

#include <QPainter>
#include <QPainterPath>

namespace {

// A plan on drawing paper: two rooms, a door and a window, with the name beside them.
class Portada : public QWidget {
public:
    using QWidget::QWidget;

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter pintor(this);
        pintor.setRenderHint(QPainter::Antialiasing);
        pintor.fillRect(rect(), QColor(0x1F, 0x2A, 0x36));
        pintor.setPen(QPen(QColor(0x2B, 0x39, 0x49), 1));
        for (int x = 0; x < width(); x += 16)
            pintor.drawLine(x, 0, x, height());
        for (int y = 0; y < height(); y += 16)
            pintor.drawLine(0, y, width(), y);

        const QColor muro(0xF4, 0xF6, 0xF8), acento(0xE8, 0x59, 0x0C);
        pintor.translate(width() - 216, height() / 2 - 72);
        QPainterPath planta;
        planta.addRect(0, 0, 184, 144);
        QPainterPath huecos;
        huecos.addRect(8, 8, 88, 128);
        huecos.addRect(104, 8, 72, 56);
        huecos.addRect(104, 72, 72, 64);
        huecos.addRect(96, 88, 8, 32); // door
        huecos.addRect(32, 0, 40, 8);  // window
        pintor.fillPath(planta.subtracted(huecos), muro);
        pintor.setPen(QPen(acento, 2));
        pintor.drawLine(104, 88, 136, 88);
        pintor.drawArc(QRectF(72, 56, 64, 64), 0, -90 * 16);
        pintor.setPen(QPen(muro, 1.5));
        for (const double y : {0.75, 4.0, 7.25})
            pintor.drawLine(QPointF(32, y), QPointF(72, y));
        pintor.resetTransform();

        QFont letra = font();
        letra.setPixelSize(46);
        letra.setWeight(QFont::DemiBold);
        pintor.setFont(letra);
        pintor.setPen(muro);
        pintor.drawText(QRect(32, 0, 260, height() - 20), Qt::AlignVCenter, "Varko");
        letra.setPixelSize(13);
        letra.setWeight(QFont::Normal);
        pintor.setFont(letra);
        pintor.setPen(QColor(0xA9, 0xB6, 0xC4));
        pintor.drawText(QRect(34, height() / 2 + 16, 260, 24), Qt::AlignVCenter, Traduce("Versión:") + " 6.01.09");
    }
};

struct Bienvenida : QDialog {
    Bienvenida() : QDialog(FIni->isVisible() ? FIni : nullptr) {
        ui.setupUi(this);
        PreparaDialogo(*this);
        auto *portada = new Portada(ui.Image1);
        portada->resize(ui.Image1->minimumSize());
        layout()->setSizeConstraint(QLayout::SetFixedSize);
    }
    Ui::FBienvenida ui;
};

} // namespace

std::optional<Comienzo> PreguntaComienzo(bool hayDibujoEnCurso, bool medicion) {
    Bienvenida dialogo;
    dialogo.ui.RadioButton1->setEnabled(hayDibujoEnCurso);
    (hayDibujoEnCurso ? dialogo.ui.RadioButton1 : dialogo.ui.RadioButton2)->setChecked(true);
    dialogo.ui.CBMedicion->setChecked(medicion);
    if (dialogo.exec() != QDialog::Accepted) return {};
    Comienzo comienzo{.medicion = dialogo.ui.CBMedicion->isChecked()};
    if (dialogo.ui.RadioButton1->isChecked()) comienzo.dibujo = Comienzo::EnCurso;
    if (dialogo.ui.RadioButton3->isChecked()) comienzo.dibujo = Comienzo::DeArchivo;
    return comienzo;
}

void MuestraAcerca() {
    Bienvenida dialogo;
    dialogo.ui.RadioButton1->hide();
    dialogo.ui.RadioButton2->hide();
    dialogo.ui.RadioButton3->hide();
    dialogo.ui.CBMedicion->hide();
    dialogo.ui.botones->setStandardButtons(QDialogButtonBox::Close);
    dialogo.exec();
}
