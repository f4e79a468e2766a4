// The application.
#include "aplicacion.h"

#include "avisos.h"
#include "traduccion.h"

bool Aplicacion::notify(QObject *objeto, QEvent *evento) {
    try {
        return QApplication::notify(objeto, evento);
    } catch (const std::exception &error) {
        Avisa(Traduce("No se ha podido hacer; el dibujo queda como estaba.") + "\n\n" +
              QString::fromUtf8(error.what()));
        return true;
    }
}
