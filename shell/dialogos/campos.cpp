// Fields for lengths, and their errors.
#include "campos.h"

#include "ajustes.h"
#include "propiedades/controles_barras.h"
#include "traduccion.h"
#include "unidades.h"

#include <QComboBox>
#include <QCoreApplication>
#include <QDialog>
#include <QDialogButtonBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QSpinBox>
#include <QTabWidget>
#include <QToolTip>
#include <algorithm>

namespace {

// A length, or a number with a unit of its own.
bool conUnidad(const QLineEdit *campo) {
    return campo->property("longitud").toBool() || campo->property("unidad").isValid();
}

bool vale(const QAbstractSpinBox &campo) {
    QString texto = campo.text();
    int sitio = 0;
    return (!texto.isEmpty() && texto == campo.specialValueText()) ||
           campo.validate(texto, sitio) == QValidator::Acceptable;
}

// Lets a whole-number field take any text until the dialog is accepted. Qt's own check would drop the comma of 2,5 and
// leave 25.
class Entero : public QObject {
public:
    explicit Entero(QAbstractSpinBox &c) : QObject(&c), campo(c) {
        campo.installEventFilter(this);
        campo.findChild<QLineEdit *>()->setValidator(nullptr);
    }

protected:
    bool eventFilter(QObject *, QEvent *evento) override {
        if (vale(campo)) return false;
        if (evento->type() == QEvent::FocusOut) return true;
        if (evento->type() != QEvent::KeyPress) return false;
        const int tecla = static_cast<QKeyEvent *>(evento)->key();
        if (tecla != Qt::Key_Return && tecla != Qt::Key_Enter) return false;
        QCoreApplication::sendEvent(campo.window(), evento);
        return true;
    }

private:
    QAbstractSpinBox &campo;
};

// Copies the properties that say what number a combo holds to the edit in it.
void preparaCombos(const QDialog &dialogo) {
    for (const auto *combo : dialogo.findChildren<QComboBox *>()) {
        QLineEdit *campo = combo->lineEdit();
        if (!campo) continue;
        for (const char *propiedad : {"longitud", "unidad", "decimales"})
            if (const QVariant valor = combo->property(propiedad); valor.isValid())
                campo->setProperty(propiedad, valor), campo->setAlignment(Qt::AlignRight);
    }
}

} // namespace

void PonUnidad(QLineEdit &campo, const QString &unidad) {
    auto *letrero = campo.findChild<QLabel *>("unidad");
    if (!letrero) {
        letrero = new QLabel;
        letrero->setObjectName("unidad");
        letrero->setAttribute(Qt::WA_TransparentForMouseEvents);
        QPalette paleta = campo.palette();
        QColor tenue = paleta.color(QPalette::Text);
        tenue.setAlphaF(0.6F);
        paleta.setColor(QPalette::WindowText, tenue);
        letrero->setPalette(paleta);
        auto *fila = new QHBoxLayout(&campo);
        fila->setContentsMargins(0, 0, 6, 0);
        fila->addWidget(letrero, 0, Qt::AlignRight);
        // A name has none.
        const auto soloJuntoANumeros = [letrero](const QString &texto) {
            letrero->setVisible(std::ranges::none_of(texto, [](QChar letra) { return letra.isLetter(); }));
        };
        QObject::connect(&campo, &QLineEdit::textChanged, letrero, soloJuntoANumeros);
        soloJuntoANumeros(campo.text());
    }
    letrero->setText(unidad);
    campo.setTextMargins(0, 0, letrero->sizeHint().width() + 4, 0);
}

void PreparaLongitudes(QDialog &dialogo, bool conSigno) {
    preparaCombos(dialogo);
    for (auto *campo : dialogo.findChildren<QLineEdit *>())
        if (conUnidad(campo)) {
            SeleccionaConDosClics(*campo);
            QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo, conSigno] {
                if (campo->isModified() && !campo->text().trimmed().isEmpty()) ReformateaNumero(campo, !conSigno);
            });
        }
    MuestraUnidades(dialogo);
}

void MuestraUnidades(QDialog &dialogo) {
    for (auto *campo : dialogo.findChildren<QLineEdit *>()) {
        const QVariant propia = campo->property("unidad");
        const bool enCombo = qobject_cast<QComboBox *>(campo->parent());
        if (ajustes.UnidadMostrada() == PiesYPulgadas && campo->property("longitud").toBool() && !enCombo)
            campo->setMinimumWidth(
                std::max(campo->minimumWidth(), campo->fontMetrics().horizontalAdvance("00' 00-000/256\"") + 12));
        if (conUnidad(campo)) PonUnidad(*campo, propia.isValid() ? propia.toString() : UnidadDibujo());
    }
}

bool Acepta(QWidget &campo, bool valido, const QString &aceptado) {
    const QVariant consejo = campo.property("consejo"); // its own one, while it is marked
    if (valido && !consejo.isValid()) return true;
    QPalette paleta;
    if (!valido) {
        if (!consejo.isValid()) campo.setProperty("consejo", campo.toolTip());
        for (QWidget *fuera = campo.parentWidget(); fuera; fuera = fuera->parentWidget())
            if (auto *paginas = qobject_cast<QTabWidget *>(fuera))
                for (int i = 0; i < paginas->count(); ++i)
                    if (paginas->widget(i)->isAncestorOf(&campo)) paginas->setCurrentIndex(i);
        paleta.setColor(QPalette::Base, QColor(0xFF, 0xE3, 0xE3));
        paleta.setColor(QPalette::Text, QColor(0xC9, 0x2A, 0x2A));
        campo.setFocus();
        QToolTip::showText(campo.mapToGlobal(QPoint(0, campo.height())), aceptado, &campo);
    }
    campo.setPalette(paleta);
    campo.setToolTip(valido ? consejo.toString() : aceptado);
    if (valido) campo.setProperty("consejo", {});
    return valido;
}

QString EnteroEntre(int minimo, int maximo) {
    return Traduce("Un número entero entre estos dos:") + QString(" %1 - %2").arg(minimo).arg(maximo);
}

void PreparaEnteros(QDialog &dialogo) {
    for (QSpinBox *campo : dialogo.findChildren<QSpinBox *>())
        new Entero(*campo);
}

// The kind of number that a field wants, in words for the user.
static QString pedido(const QLineEdit &campo) {
    if (campo.property("longitud").toBool()) return Traduce("Una longitud");
    if (campo.property("unidad") == "°") return Traduce("Un ángulo");
    if (campo.property("decimales") == 0) return Traduce("Un número entero");
    return Traduce("Un número");
}

bool AceptaNumeros(const QDialog &dialogo) {
    for (QSpinBox *campo : dialogo.findChildren<QSpinBox *>())
        if (campo->isEnabledTo(&dialogo) &&
            !Acepta(*campo, vale(*campo), EnteroEntre(campo->minimum(), campo->maximum())))
            return false;
    for (QLineEdit *campo : dialogo.findChildren<QLineEdit *>()) {
        if (!conUnidad(campo) && !campo->property("decimales").isValid()) continue;
        if (!campo->isEnabledTo(&dialogo) || campo->isHidden() || campo->window() != &dialogo) continue;
        auto *combo = qobject_cast<QComboBox *>(campo->parent());
        QWidget &control = combo ? static_cast<QWidget &>(*combo) : *campo;
        const bool vacio = campo->property("opcional").toBool() && campo->text().trimmed().isEmpty();
        if (!Acepta(control, vacio || LeeControl(&control), pedido(*campo))) return false;
    }
    return true;
}

void AceptaSi(QDialog &dialogo, std::function<bool()> vale) {
    auto *caja = dialogo.findChild<QDialogButtonBox *>();
    QObject::disconnect(caja, &QDialogButtonBox::accepted, &dialogo, nullptr);
    QObject::connect(caja, &QDialogButtonBox::accepted, &dialogo, [&dialogo, vale = std::move(vale)] {
        if (AceptaNumeros(dialogo) && vale()) dialogo.accept();
    });
}
