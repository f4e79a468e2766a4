#include "dialogo.h"

#include "dialogos/campos.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QAbstractSpinBox>
#include <QCheckBox>
#include <QComboBox>
#include <QCoreApplication>
#include <QDialogButtonBox>
#include <QFontInfo>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QScreen>
#include <QShortcut>
#include <QTabBar>
#include <QTimer>
#include <QToolButton>

namespace {

// Selects the text of the first field, so that typing replaces it. Tabs above the field don't count as the first.
void seleccionaPrimerCampo(const QDialog &dialogo) {
    if (auto *pestanas = qobject_cast<QTabBar *>(dialogo.focusWidget())) {
        QKeyEvent tabulador(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
        QCoreApplication::sendEvent(pestanas, &tabulador);
    }
    if (auto *numero = qobject_cast<QAbstractSpinBox *>(dialogo.focusWidget()))
        numero->selectAll();
    else if (auto *campo = qobject_cast<QLineEdit *>(dialogo.focusWidget()))
        campo->selectAll();
    else if (auto *lista = qobject_cast<QComboBox *>(dialogo.focusWidget()); lista && lista->lineEdit())
        lista->lineEdit()->selectAll();
}

// Moves a tall dialog down whose title would be above the screen. The title's height is taken from the main window: the
// desktop tells it late.
void bajaAPantalla(QDialog &dialogo) {
    const int titulo = FIni ? FIni->geometry().top() - FIni->frameGeometry().top() : 0;
    QRect sitio = dialogo.geometry();
    const int arriba = dialogo.screen()->availableGeometry().top() + titulo;
    if (sitio.top() >= arriba) return;
    sitio.moveTop(arriba);
    dialogo.setGeometry(sitio);
}

// The forms are drawn for letters of 12 pixels and a large screen; many desktops have larger letters, or less room.
void creceConLaLetra(QDialog &dialogo) {
    const double veces = std::max(QFontInfo(dialogo.font()).pixelSize() / 12.0, 1.0);
    for (QWidget *control : dialogo.findChildren<QWidget *>()) {
        if (control->maximumWidth() < QWIDGETSIZE_MAX)
            control->setMaximumWidth(qRound(control->maximumWidth() * veces));
        control->setMinimumWidth(qRound(control->minimumWidth() * veces));
    }
    for (auto *rejilla : dialogo.findChildren<QGridLayout *>())
        for (int columna = 0; columna < rejilla->columnCount(); ++columna)
            rejilla->setColumnMinimumWidth(columna, qRound(rejilla->columnMinimumWidth(columna) * veces));
    if (!dialogo.testAttribute(Qt::WA_Resized)) return;                       // it takes what it needs
    const QSize pantalla = dialogo.screen()->availableSize() - QSize(20, 40); // with its frame
    dialogo.resize(QSize(qRound(dialogo.width() * veces), dialogo.height()).boundedTo(pantalla));
}

// Of several radio buttons Tab goes to the chosen one.
void tabuladorAlElegido(const QDialog &dialogo) {
    for (const QRadioButton *elegido : dialogo.findChildren<QRadioButton *>()) {
        if (!elegido->isChecked()) continue;
        for (auto *otro : elegido->parentWidget()->findChildren<QRadioButton *>(Qt::FindDirectChildrenOnly))
            if (otro != elegido && otro->group() == elegido->group()) otro->setFocusPolicy(Qt::ClickFocus);
    }
}

class AlAbrir : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *dialogo, QEvent *evento) override {
        if (evento->type() == QEvent::Show && !evento->spontaneous()) {
            recienAbierto = true;
            tabuladorAlElegido(*static_cast<QDialog *>(dialogo));
            dialogo->event(evento); // it goes to its place
            bajaAPantalla(*static_cast<QDialog *>(dialogo));
            return true;
        }
        if (evento->type() == QEvent::Hide) // it comes back where it was
            static_cast<QDialog *>(dialogo)->setAttribute(Qt::WA_Moved);
        if (evento->type() == QEvent::WindowActivate && std::exchange(recienAbierto, false)) // the focus follows
            QTimer::singleShot(0, dialogo, [dialogo] { seleccionaPrimerCampo(*static_cast<QDialog *>(dialogo)); });
        return false;
    }

private:
    bool recienAbierto = false;
};

// Enter presses the button that has the focus, and else accepts the dialog; desktops differ in both.
class Intro : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *control, QEvent *evento) override {
        if (evento->type() != QEvent::KeyPress) return false;
        const int tecla = static_cast<QKeyEvent *>(evento)->key();
        if (tecla != Qt::Key_Return && tecla != Qt::Key_Enter) return false;
        if (auto *boton = qobject_cast<QPushButton *>(control))
            boton->click();
        else
            QCoreApplication::sendEvent(static_cast<QWidget *>(control)->window(), evento);
        return true;
    }
};

} // namespace

void PreparaDialogo(QDialog &dialogo) {
    TraduceFormulario(&dialogo);
    creceConLaLetra(dialogo);
    auto *intro = new Intro(&dialogo);
    for (QAbstractButton *boton : dialogo.findChildren<QAbstractButton *>())
        if (!qobject_cast<QToolButton *>(boton)) boton->installEventFilter(intro);
    for (QComboBox *lista : dialogo.findChildren<QComboBox *>())
        if (lista->isEditable()) lista->setCompleter(nullptr); // "Archivo" is no beginning of "Archivo 2"
    dialogo.installEventFilter(new AlAbrir(&dialogo));
    constexpr std::pair<QDialogButtonBox::StandardButton, const char *> nombres[] = {
        {QDialogButtonBox::Ok, "BAceptar"},
        {QDialogButtonBox::Cancel, "BCancelar"},
        {QDialogButtonBox::Apply, "BAplicar"},
        {QDialogButtonBox::Close, "BCerrar"}};
    for (const QDialogButtonBox *caja : dialogo.findChildren<QDialogButtonBox *>())
        for (const auto &[cual, nombre] : nombres)
            if (QPushButton *boton = caja->button(cual)) boton->setObjectName(nombre);
    PreparaEnteros(dialogo);
    for (const QDialogButtonBox *caja : dialogo.findChildren<QDialogButtonBox *>())
        if (QObject::disconnect(caja, &QDialogButtonBox::accepted, &dialogo, nullptr))
            QObject::connect(caja, &QDialogButtonBox::accepted, &dialogo, [&dialogo] {
                if (AceptaNumeros(dialogo)) dialogo.accept();
            });
    auto *ayuda = new QShortcut(QKeySequence("F1"), &dialogo);
    QObject::connect(ayuda, &QShortcut::activated, FIni, &TFIni::Comandoayuda);
}
