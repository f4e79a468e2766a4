// Icons of the tools: one file each, drawn for every size and recoloured for the theme that is in force.
#include "acciones.h"

#include <QFile>
#include <QGuiApplication>
#include <QIconEngine>
#include <QPainter>
#include <QPalette>
#include <QSvgRenderer>

namespace {

class MotorIcono : public QIconEngine {
public:
    explicit MotorIcono(QByteArray texto) : dibujo(std::move(texto)) {}

    void paint(QPainter *pintor, const QRect &donde, QIcon::Mode modo, QIcon::State) override {
        const QPalette paleta = QGuiApplication::palette();
        const bool apagado = modo == QIcon::Disabled, marcado = modo == QIcon::Selected;
        const QColor trazo = paleta.color(apagado ? QPalette::Disabled : QPalette::Active,
                                          marcado ? QPalette::HighlightedText : QPalette::ButtonText);
        QByteArray coloreado = dibujo;
        coloreado.replace("#000000", trazo.name().toLatin1());
        if (apagado || marcado) // the accent too
            coloreado.replace("#E8590C", trazo.name().toLatin1());
        QSvgRenderer(coloreado).render(pintor, donde);
    }
    QPixmap pixmap(const QSize &talla, QIcon::Mode modo, QIcon::State estado) override {
        QPixmap imagen(talla);
        imagen.fill(Qt::transparent);
        QPainter pintor(&imagen);
        paint(&pintor, QRect(QPoint(), talla), modo, estado);
        return imagen;
    }
    QIconEngine *clone() const override { return new MotorIcono(*this); }

private:
    QByteArray dibujo;
};

} // namespace

// In a library the resources have to be asked for by name, outside of any namespace.
static void cargaIconos() {
    Q_INIT_RESOURCE(icons);
}

QIcon Icono(const QString &nombre) {
    [[maybe_unused]] static const bool cargados = (cargaIconos(), true);
    QFile fichero(":/icons/" + nombre + ".svg");
    return fichero.open(QIODevice::ReadOnly) ? QIcon(new MotorIcono(fichero.readAll())) : QIcon();
}
