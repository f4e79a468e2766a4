// Choosing the thickness of the walls to be drawn, also while one is drawn.
#include "espesor_particiones.h"

#include "ajustes.h"
#include "registro.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QComboBox>
#include <QLineEdit>

namespace {

// A named thickness by its place, any other text as a length. What is none changes nothing.
void aplica(QComboBox &lista) {
    const int cual = lista.findText(lista.currentText());
    if (cual >= 0 && cual < static_cast<int>(ajustes.GruesosParticion.size())) {
        ajustes.GruesoParticion = ajustes.GruesosParticion[cual];
        lista.setCurrentIndex(cual);
    } else if (const double tecleado = FormatoFijo(LeeLongitud(lista.currentText()), 3).toDouble(); tecleado > 0) {
        ajustes.GruesoParticion = tecleado;
        const QString texto = FormateaLongitud(tecleado);
        if (lista.findText(texto) < 0) lista.addItem(texto);
        lista.setCurrentIndex(lista.findText(texto));
    } else {
        lista.setEditText(lista.itemText(lista.currentIndex()));
    }
    if (const TForm1 *ventana = FIni->ventanaActiva()) ventana->MotorDibujo->refreshInput();
}

void crea() {
    auto *lista = new QComboBox;
    lista->setEditable(true);
    lista->setInsertPolicy(QComboBox::NoInsert);
    lista->setToolTip(Traduce("Espesor de particiones"));
    for (const QString &nombre : ajustes.NombresParticion)
        lista->addItem(nombre);
    lista->setCurrentIndex(3);
    QObject::connect(lista, &QComboBox::activated, lista, [lista] {
        aplica(*lista);
        if (TForm1 *ventana = FIni->ventanaActiva()) ventana->MotorDibujo->setFocus();
    });
    QObject::connect(lista->lineEdit(), &QLineEdit::editingFinished, lista, [lista] { aplica(*lista); });
    FIni->ponControl("ComboParticiones", lista);
}

} // namespace

void registraEspesorParticiones(Registro &registro) {
    registro.dibujoAbierto += [](TForm1 &) {
        if (!FIni->findChild<QComboBox *>("ComboParticiones")) crea();
    };
}
