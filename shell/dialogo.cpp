// What every dialog of the program has in common.
#include "dialogo.h"

#include "traduccion.h"
#include "ventana_principal.h"

#include <QAbstractSpinBox>
#include <QDialogButtonBox>
#include <QLineEdit>
#include <QPushButton>
#include <QScreen>
#include <QShortcut>
#include <QTimer>

namespace {

// What is typed first replaces the number that stands there.
void seleccionaPrimerCampo(const QDialog &dialogo) {
    if (auto *numero = qobject_cast<QAbstractSpinBox *>(dialogo.focusWidget()))
        numero->selectAll();
    else if (auto *campo = qobject_cast<QLineEdit *>(dialogo.focusWidget()))
        campo->selectAll();
}

void cabeEnPantalla(QWidget &dialogo) {
    dialogo.resize(dialogo.size().boundedTo(dialogo.screen()->availableSize() - QSize(0, 50))); // with its title bar
}

class AlAbrir : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *dialogo, QEvent *evento) override {
        if (evento->type() == QEvent::Show && !evento->spontaneous()) {
            recienAbierto = true;
            cabeEnPantalla(*static_cast<QDialog *>(dialogo));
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

} // namespace

void PreparaDialogo(QDialog &dialogo) {
    TraduceFormulario(&dialogo);
    dialogo.installEventFilter(new AlAbrir(&dialogo));
    constexpr std::pair<QDialogButtonBox::StandardButton, const char *> nombres[] = {
        {QDialogButtonBox::Ok, "BAceptar"},
        {QDialogButtonBox::Cancel, "BCancelar"},
        {QDialogButtonBox::Apply, "BAplicar"},
        {QDialogButtonBox::Close, "BCerrar"}};
    for (const QDialogButtonBox *caja : dialogo.findChildren<QDialogButtonBox *>())
        for (const auto &[cual, nombre] : nombres)
            if (QPushButton *boton = caja->button(cual)) boton->setObjectName(nombre);
    auto *ayuda = new QShortcut(QKeySequence("F1"), &dialogo);
    QObject::connect(ayuda, &QShortcut::activated, FIni, &TFIni::Comandoayuda);
}
