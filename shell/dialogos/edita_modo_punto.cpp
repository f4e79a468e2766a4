// The dialog of the point style: one of twenty signs, and its size.
#include "ayudas_dibujo.h"

#include "campos.h"
#include "dialogo.h"
#include "render/renderer.h"
#include "traduccion.h"
#include "ui_edita_modo_punto.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QPainter>

using namespace engine;

namespace {

QIcon signo(int modo, const QWidget &donde) {
    Document documento;
    documento.changeSettings([modo](Settings &valores) {
        valores.pointMode = modo;
        valores.pointSize = 0.6;
    });
    const double escala = donde.devicePixelRatioF();
    QPixmap imagen(QSize(32, 32) * escala);
    imagen.fill(Qt::transparent);
    QPainter pintor(&imagen);
    const Transform enImagen = Transform::move({imagen.width() / 2.0, imagen.height() / 2.0}) *
                               Transform::scale({}, imagen.width(), -imagen.height());
    Renderer(documento).paint(pintor, {.toDevice = enImagen, .size = imagen.size()},
                              std::array{Entity{.shape = PointMark{}}},
                              donde.palette().color(QPalette::Text).rgb() & 0xFFFFFF);
    pintor.end();
    imagen.setDevicePixelRatio(escala);
    return imagen;
}

} // namespace

void EditaModoPunto(TForm1 &dibujo) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FDefPunto>(dialogo);
    PreparaLongitudes(dialogo);
    for (const int contorno : {0, 32, 64, 96}) // none, circle, square, both
        for (int modo = contorno; modo < contorno + 5; ++modo)
            ui.CBTipoPunto->addItem(signo(modo, dialogo), QString::number(modo));
    const Settings &antes = dibujo.documento().settings();
    ui.CBTipoPunto->setCurrentIndex(ui.CBTipoPunto->findText(QString::number(antes.pointMode)));
    const double pixels = -antes.pointSize * dibujo.MotorDibujo->pixelSize(); // until the user gives it a length
    PonValorControl(ui.EditTAM, true, antes.pointSize < 0 ? pixels : antes.pointSize);
    const QString mostrado = ui.EditTAM->text();
    AceptaSi(dialogo,
             [&] { return Acepta(*ui.EditTAM, ValorControl(ui.EditTAM) > 0, Traduce("Un tamaño mayor que 0")); });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
    dibujo.documento().changeSettings([&](Settings &valores) {
        if (ui.CBTipoPunto->currentIndex() >= 0) valores.pointMode = ui.CBTipoPunto->currentText().toInt();
        if (ui.EditTAM->text() != mostrado) valores.pointSize = ValorControl(ui.EditTAM);
    });
}
