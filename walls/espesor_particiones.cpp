// Choosing the thickness of the walls to be drawn, also while one is drawn.
#include "espesor_particiones.h"

#include "ajustes.h"
#include "registro.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>

namespace {

class ComboParticiones : public QComboBox {
public:
    ComboParticiones() {
        setEditable(true);
        setInsertPolicy(NoInsert);
        setToolTip(Traduce("Espesor de particiones"));
        for (const QString &nombre : ajustes.NombresParticion)
            addItem(nombre);
        setCurrentIndex(3);
        connect(this, &QComboBox::activated, this, [this] { aplica(), alDibujo(); });
        connect(lineEdit(), &QLineEdit::editingFinished, this, [this] { aplica(); });
    }

protected:
    // Whoever is done with the thickness goes on drawing.
    void keyPressEvent(QKeyEvent *evento) override {
        if (evento->key() == Qt::Key_Escape) setEditText(itemText(currentIndex()));
        QComboBox::keyPressEvent(evento);
        if (evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter || evento->key() == Qt::Key_Escape)
            alDibujo();
    }
    bool focusNextPrevChild(bool) override {
        alDibujo();
        return true;
    }

private:
    // A named thickness by its place, any other text as a length. What is none changes nothing.
    void aplica() {
        const int cual = findText(currentText());
        if (cual >= 0 && cual < static_cast<int>(ajustes.GruesosParticion.size())) {
            ajustes.GruesoParticion = ajustes.GruesosParticion[cual];
            setCurrentIndex(cual);
        } else if (const double tecleado = FormatoFijo(LeeLongitud(currentText()), 3).toDouble(); tecleado > 0) {
            ajustes.GruesoParticion = tecleado;
            const QString texto = FormateaLongitud(tecleado);
            if (findText(texto) < 0) addItem(texto);
            setCurrentIndex(findText(texto));
        } else {
            setEditText(itemText(currentIndex()));
        }
        if (const TForm1 *ventana = FIni->ventanaActiva()) ventana->MotorDibujo->refreshInput();
    }
    static void alDibujo() {
        if (const TForm1 *ventana = FIni->ventanaActiva()) ventana->MotorDibujo->setFocus();
    }
};

} // namespace

void registraEspesorParticiones(Registro &registro) {
    registro.dibujoAbierto += [](TForm1 &) {
        if (!FIni->findChild<QComboBox *>("ComboParticiones"))
            FIni->ponControl("ComboParticiones", new ComboParticiones);
    };
}
