/*
 * Prepares the controls that the measuring dialogs have in common and runs the dialog over the
 * measurement lists. Each Prepara or Recuerda call fills controls from values of the caller and
 * writes them back only when the dialog is accepted. Those values are held by reference or
 * pointer, so they must outlive the dialog. The calls come before EsperaToma, which waits for the
 * answer.
 */
#include "dialogo_toma.h"

#include "arbol.h"
#include "dialogos/campos.h"
#include "toma.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDockWidget>
#include <QRegularExpression>

using namespace medicion;

namespace {

// Kept while the program runs and shared by all dialogs prepared here.
QStringList tecleados; // names of rooms
QString ultimo;        // null: none yet

// Where there is a room called so, the next one gets the next number.
QString nombreLibre(Base &base, QString nombre) {
    // At most six digits, so that the number fits an int. "Rec.9" becomes "Rec.10"; a name without
    // digits is cut to eight characters, so "Dormitorio" becomes "Dormitor 2", within the ten that
    // the field admits. The loop goes on until the name is free, and an empty one stays empty.
    static const QRegularExpression numero("\\d{1,6}$");
    const QStringList usados = CaptaRecintos(base, Lado::Proyecto);
    while (!nombre.isEmpty() && usados.contains(nombre, Qt::CaseInsensitive)) {
        const auto cifras = numero.match(nombre);
        nombre = cifras.hasMatch()
                     ? nombre.left(cifras.capturedStart()) + QString::number(cifras.captured().toInt() + 1)
                     : nombre.left(8) + " 2";
    }
    return nombre;
}

} // namespace

void Recuerda(QDialog &dialogo, QAbstractButton *casilla, bool &valor) {
    casilla->setChecked(valor);
    // When the dialog is cancelled, the value stays as it was.
    QObject::connect(&dialogo, &QDialog::accepted, casilla, [=, &valor] { valor = casilla->isChecked(); });
}

void Recuerda(QDialog &dialogo, QLineEdit *campo, QString &valor) {
    campo->setText(valor.isNull() ? Traduce(campo->text()) : valor); // at first as the form has it
    QObject::connect(&dialogo, &QDialog::accepted, campo, [=, &valor] { valor = campo->text(); });
}

void PreparaRecinto(QDialog &dialogo, QAbstractButton *nuevo, QComboBox *nombre, bool &valorNuevo, QString &valorNombre,
                    Modulo &modulo) {
    QStringList nombres = tecleados + CaptaRecintos(modulo.base, Lado::General);
    // Counted before the list is cleared, as the test for primerTipo needs to know whether the
    // form brought names of its own.
    const int delFormulario = nombre->count();
    for (int i = 0; i < delFormulario; ++i)
        nombres += nombre->itemText(i);
    nombres.removeDuplicates();
    nombres.sort(Qt::CaseInsensitive);
    nombre->clear();
    nombre->addItems(nombres);
    nombre->lineEdit()->setMaxLength(10);
    if (ultimo.isNull()) ultimo = Traduce("Rec.1");
    // With no names in the form and the last one unknown here, the first of the sorted names is
    // proposed.
    const bool primerTipo = !delFormulario && !nombres.isEmpty() && !nombres.contains(ultimo);
    // After addItems, which would otherwise leave its first item in the field.
    nombre->setEditText(nombreLibre(modulo.base, primerTipo ? nombres.first() : ultimo));
    ExigeNombre(dialogo, nuevo, nombre);
    nombre->setFocus();
    nombre->lineEdit()->selectAll();
    QObject::connect(&dialogo, &QDialog::accepted, nombre, [=, &valorNombre] {
        valorNombre = nombre->currentText();
        if (valorNombre.isEmpty()) return;
        tecleados += valorNombre;
        ultimo = valorNombre;
    });

    // Sets the button before permite looks at it.
    Recuerda(dialogo, nuevo, valorNuevo);
    // Whether there is a current room is read once, now. Without one, unchecking the button checks
    // it again at once; that fires toggled a second time and ends there.
    const auto permite = [=, hay = modulo.listas.T_Recintos.actual() != 0] {
        if (!hay) nuevo->setChecked(true); // there is no other
        nombre->setEnabled(nuevo->isChecked());
    };
    permite();
    QObject::connect(nuevo, &QAbstractButton::toggled, &dialogo, permite);
}

// The widget has to be a combo box or a line edit. Blanks alone are no name, and with the button
// off any text passes.
void ExigeNombre(QDialog &dialogo, const QAbstractButton *nuevo, QWidget *nombre) {
    AceptaSi(dialogo, [=] {
        const auto *lista = qobject_cast<const QComboBox *>(nombre);
        const QString texto = lista ? lista->currentText() : qobject_cast<const QLineEdit *>(nombre)->text();
        const bool vale = !nuevo->isChecked() || !texto.trimmed().isEmpty();
        return Acepta(*nombre, vale, Traduce("El nombre del recinto"));
    });
}

void PreparaReferencias(QDialog &dialogo, const std::vector<ComboReferencia> &combos, QAbstractButton *tipo,
                        QAbstractButton *propias, const QComboBox *nombre, const std::function<int()> &letras,
                        Modulo &modulo) {
    for (const ComboReferencia &uno : combos) {
        uno.combo->llena(modulo.listas.P_Referencias);
        uno.combo->setEditText(*uno.valor);
        QObject::connect(&dialogo, &QDialog::accepted, uno.combo, [uno] { *uno.valor = uno.combo->codigo(); });
    }
    // Takes a copy of the list, because the buttons are clicked after this function has returned.
    const auto pon = [combos](const QString &final) {
        for (const ComboReferencia &uno : combos)
            uno.combo->setEditText(uno.prefijo + final);
    };
    QObject::connect(tipo, &QAbstractButton::clicked, &dialogo, [pon] { pon("TIPO"); });
    QObject::connect(propias, &QAbstractButton::clicked, &dialogo, [=] {
        // Names under three characters change nothing. With three letters, "Salon" turns the
        // prefix "IV-" into "IV-SAL". The number of letters is asked at each click.
        if (const QString como = nombre->currentText(); como.size() >= 3) pon(como.left(letras()).toUpper());
    });
}

bool EsperaToma(QDialog &dialogo) {
    MuestraRecintos(); // the user may have looked at another page since the command began
    if (const auto *listas = FIni->findChild<QDockWidget *>("BarraMedicion"); listas && listas->isVisible()) {
        // Sized first, since the centre is reckoned from the final size.
        dialogo.adjustSize();
        dialogo.move(listas->mapToGlobal(listas->rect().center() - dialogo.rect().center()));
    }
    return FIni->ejecutor.espera(dialogo) == QDialog::Accepted;
}
