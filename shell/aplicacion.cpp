// The application.
#include "aplicacion.h"

#include "avisos.h"
#include "traduccion.h"

#include <clocale>

// Qt takes the user's own decimal comma over for the C library too, and then a workbook is written with it.
Aplicacion::Aplicacion(int &argc, char **argv) : QApplication(argc, argv) {
    std::setlocale(LC_NUMERIC, "C");
}

bool Aplicacion::notify(QObject *objeto, QEvent *evento) {
    try {
        return QApplication::notify(objeto, evento);
    } catch (const std::exception &error) {
        qWarning("throws: %s", error.what());
        Avisa(Traduce("No se ha podido hacer; el dibujo queda como estaba.") + "\n\n" +
              QString::fromUtf8(error.what()));
        return true;
    }
}
