#include "banda.h"

#include "colores_medicion.h"
#include "rejilla.h"
#include "traduccion.h"

#include <QPainter>
#include <numeric>

using namespace medicion;

namespace {

bool general(const QWidget *lista) {
    return lista->property("general").toBool();
}

} // namespace

// What is closed takes no keyboard; the lists inside open again with their own band.
static void permiteTeclado(QWidget *lista, bool abierta) {
    QList<QWidget *> controles = lista->findChildren<QWidget *>();
    controles += lista;
    for (QWidget *control : controles) {
        const QVariant propia = control->property("foco");
        if (abierta && propia.isValid()) {
            control->setFocusPolicy(Qt::FocusPolicy(propia.toInt()));
            control->setProperty("foco", {});
        } else if (!abierta && control->focusPolicy() != Qt::NoFocus) {
            control->setProperty("foco", int(control->focusPolicy()));
            control->setFocusPolicy(Qt::NoFocus);
            if (control->hasFocus()) control->clearFocus();
        }
    }
}

class Asa : public QSplitterHandle {
public:
    using QSplitterHandle::QSplitterHandle;

    QWidget *lista = nullptr; // that it opens and closes
    bool despues = true;      // this one comes after the handle
    bool desnuda = true;

    QSize sizeHint() const override {
        const int grueso = desnuda ? 5 : fontMetrics().height() + 3;
        return {grueso, grueso};
    }

protected:
    Banda &banda() const { return *static_cast<Banda *>(splitter()); }
    bool vertical() const { return orientation() == Qt::Horizontal; }
    bool abierta() const { return banda().abierta(lista); }

    void mousePressEvent(QMouseEvent *raton) override {
        desde = raton->globalPosition().toPoint();
        movida = false;
        QSplitterHandle::mousePressEvent(raton);
    }
    void mouseMoveEvent(QMouseEvent *raton) override {
        if ((raton->globalPosition().toPoint() - desde).manhattanLength() > 4) movida = true;
        if (movida && (desnuda || (abierta() && !general(lista)))) QSplitterHandle::mouseMoveEvent(raton);
    }
    void mouseReleaseEvent(QMouseEvent *raton) override {
        QSplitterHandle::mouseReleaseEvent(raton);
        if (movida)
            banda().arrastrada();
        else if (!desnuda)
            banda().abre(lista, !abierta());
    }
    void enterEvent(QEnterEvent *) override { update(); }
    void leaveEvent(QEvent *) override { update(); }

    void paintEvent(QPaintEvent *) override {
        QPainter pintor(this);
        pintor.fillRect(rect(), palette().window());
        if (desnuda)
            pintaPuntos(pintor);
        else
            pintaTitulo(pintor);
    }

private:
    void pintaPuntos(QPainter &pintor) const {
        for (int i = -1; i <= 1; ++i) {
            const QPoint lugar = rect().center() + (vertical() ? QPoint(0, i * 5) : QPoint(i * 5, 0));
            pintor.fillRect(QRect(lugar, QSize(2, 2)), palette().mid());
        }
    }

    // Objects that are out of sight are announced in red.
    bool escondeObjetos() const {
        const auto *objetos = qobject_cast<Rejilla *>(lista);
        return !abierta() && vertical() && objetos && objetos->registros() && objetos->registros()->definicion().crea &&
               objetos->registros()->rowCount();
    }

    void pintaTitulo(QPainter &pintor) const {
        const bool vuelta = abierta() && vertical() && general(lista); // leads back to the project
        const QColor color = escondeObjetos() ? Rojo : ColorDeLado(DeGeneral(lista) && !vuelta);
        const QColor tinta = escondeObjetos() ? QColor(Qt::white) : TintaDeLado();
        const QString titulo = Traduce(vuelta ? "Proyecto" : lista->property("titulo").toString());

        QRect tira = rect();
        if (vertical()) {
            pintor.translate(width(), 0);
            pintor.rotate(90);
            tira = {0, 0, height(), width()};
        }
        QFont letra = font();
        letra.setPointSizeF(letra.pointSizeF() - 1);
        pintor.setFont(letra);
        const int texto = QFontMetrics(letra).horizontalAdvance(titulo);
        const bool conFlecha = texto + 22 <= tira.width();
        const int margen = conFlecha ? 16 : 5;
        const int ancho = std::min(texto + margen + 6, tira.width());
        const int x = vertical() ? (tira.width() - ancho) / 2 : 0;
        pintor.setRenderHint(QPainter::Antialiasing);
        pintor.setPen(Qt::NoPen);
        pintor.setBrush(underMouse() ? color.lighter(108) : color);
        pintor.drawRoundedRect(QRectF(x, 1, ancho, tira.height() - 2), 3, 3);
        pintor.setPen(QPen(tinta, 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        if (conFlecha) {
            const double punta = (despues == abierta()) != vertical() ? 1.75 : -1.75;
            const QPointF centro(x + 9, tira.center().y() + 0.5);
            pintor.drawPolyline(
                QPolygonF{centro + QPointF(-3.5, -punta), centro + QPointF(0, punta), centro + QPointF(3.5, -punta)});
        }
        pintor.drawText(QRect(x + margen, 0, ancho, tira.height()), Qt::AlignVCenter | Qt::AlignLeft, titulo);
    }

    QPoint desde;
    bool movida = false;
};

Banda::Banda(QWidget *padre) : QSplitter(padre) {
    setChildrenCollapsible(true);
}

QSplitterHandle *Banda::createHandle() {
    return new Asa(orientation(), this);
}

Asa *Banda::asa(int lugar) const {
    return static_cast<Asa *>(handle(lugar));
}

QList<QWidget *> Banda::conTitulo() const {
    QList<QWidget *> listas;
    for (int i = 0; i < count(); ++i)
        if (!widget(i)->property("titulo").toString().isEmpty()) listas += widget(i);
    return listas;
}

void Banda::prepara() {
    if (preparada) return;
    preparada = true;
    for (QWidget *lista : conTitulo())
        abiertas[lista] = !lista->property("cerrada").toBool();
    const QStringList nombres = property("asas").toStringList();
    for (int i = 1; i < count(); ++i) {
        Asa &esta = *asa(i);
        esta.setObjectName(nombres.value(i - 1));
        if (abiertas.contains(widget(i)))
            esta.lista = widget(i);
        else if (i == 1 && abiertas.contains(widget(0)))
            esta.lista = widget(0), esta.despues = false;
        if (auto *rejilla = qobject_cast<Rejilla *>(esta.lista))
            connect(rejilla, &Rejilla::leida, &esta, qOverload<>(&QWidget::update)); // red while it has rows
    }
}

bool Banda::abierta(const QWidget *lista) const {
    return abiertas.value(lista, true);
}

void Banda::abre(QWidget *lista, bool abierta) {
    prepara();
    if (!abiertas.contains(lista) || abiertas[lista] == abierta) return;
    abiertas[lista] = abierta;
    emit cambiada(lista, abierta);
    if (const QList<QWidget *> dos = conTitulo(); dos.size() == 2) {
        QWidget *otra = dos[dos[0] == lista];
        if (abierta ? !fijadas : !abiertas[otra]) {
            abiertas[otra] = !abierta;
            emit cambiada(otra, !abierta);
        }
    }
    reparte();
}

int Banda::alto(const QWidget *lista) const {
    const int fila = fontMetrics().height() + 4, filas = lista->property("filas").toInt();
    if (!filas || orientation() == Qt::Horizontal) return -1;
    const bool conBarra = !qobject_cast<const QAbstractItemView *>(lista) && !qobject_cast<const QSplitter *>(lista);
    return (filas + 1) * fila + 1 + (conBarra ? fila + 10 : 0);
}

// Of two lists beside each other, when neither has a size of its own
int Banda::anchoDePrimera(int todo) const {
    const auto *izquierda = qobject_cast<Rejilla *>(widget(0)), *derecha = qobject_cast<Rejilla *>(widget(1));
    if (!izquierda || !derecha || conTitulo().isEmpty()) return todo * 36 / 100;
    // A list that was opened leaves the other one its columns.
    const int una = izquierda->anchoPropio(), otra = derecha->anchoPropio();
    return std::min(std::max(una, todo * 55 / 100), std::max(todo - otra, todo * una / (una + otra)));
}

void Banda::reparte() {
    prepara();
    const bool columnas = orientation() == Qt::Horizontal;
    const QList<QWidget *> dos = conTitulo();
    int resto = columnas ? width() : height();
    for (int i = 1; i < count(); ++i) {
        Asa &esta = *asa(i);
        // Of a pair, the open one has nothing to press.
        esta.desnuda = !esta.lista || (dos.size() == 2 && abierta(esta.lista) && !(abierta(dos[0]) && abierta(dos[1])));
        esta.updateGeometry();
        esta.update();
        resto -= esta.sizeHint().height();
    }

    QWidget *sola = nullptr; // the price base takes the whole width
    for (QWidget *lista : dos)
        if (columnas && general(lista) && abierta(lista)) sola = lista;
    QList<int> partes;
    int fijas = 0, libres = 0;
    for (int i = 0; i < count(); ++i) {
        QWidget *lista = widget(i);
        int parte = tallas.value(lista, alto(lista));
        if (!abierta(lista) || (sola && sola != lista)) parte = 0;
        permiteTeclado(lista, parte != 0);
        partes += parte;
        parte < 0 ? void(++libres) : void(fijas += parte);
    }
    const int minimo = fontMetrics().height() * 3 + 12; // a header and two rows
    if (fijas > resto - minimo * libres && fijas > 0) { // too little room: all give
        const double escala = std::max(0.0, double(resto - minimo * libres) / fijas);
        fijas = 0;
        for (int &parte : partes)
            if (parte > 0) fijas += parte = int(parte * escala);
    }
    for (int &parte : partes)
        if (parte < 0) parte = std::max(0, (resto - fijas) / libres);
    if (columnas && libres == 2 && count() == 2) {
        const int primera = anchoDePrimera(resto);
        partes = {primera, resto - primera};
    }
    if (const int sobra = resto - std::accumulate(partes.begin(), partes.end(), 0); sobra > 0 && !libres)
        if (const auto ultima = std::find_if(partes.rbegin(), partes.rend(), [](int parte) { return parte > 0; });
            ultima != partes.rend())
            *ultima += sobra;
    setSizes(partes);
}

// By whole rows
void Banda::arrastrada() {
    const QList<int> ahora = sizes();
    const int fila = fontMetrics().height() + 4;
    for (int i = 0; i < count(); ++i) {
        const int inicial = alto(widget(i));
        if (orientation() == Qt::Horizontal) {
            if (i == 0) tallas[widget(0)] = ahora[0];
        } else if (inicial > 0 && abierta(widget(i))) {
            const int resto = inicial % fila;
            tallas[widget(i)] = std::max(3 * fila, int(std::lround(double(ahora[i] - resto) / fila)) * fila + resto);
        }
    }
    reparte();
}

void Banda::resizeEvent(QResizeEvent *evento) {
    QSplitter::resizeEvent(evento);
    reparte();
}
void Banda::showEvent(QShowEvent *evento) {
    QSplitter::showEvent(evento);
    reparte();
}
