// Undo and redo. Some commands take back their own last step; for others the drawing's journal does it.
#include "deshacer.h"

#include "comandos.h"
#include "registro.h"
#include "repeticion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

namespace {

enum class Modo { Dibujo, Orden, Vista, Nada };

Modo modo(int actual) {
    switch (actual) {
    case comando::Linea:
    case comando::Polilinea:
    case comando::MuroCurvo:
    case comando::Carpinteria:
    case comando::SeleccionaPoligono:
    case comando::ZonaBorrado:
        return Modo::Orden;
    case comando::CurvaPuntos:
        return Modo::Vista;
    case comando::Poligono:
    case comando::Inserta:
    case comando::Pilar:
    case comando::Distancia:
    case comando::Longitud:
        return Modo::Nada;
    default:
        return Modo::Dibujo;
    }
}

void deshace(TForm1 &ventana, bool rehacer) {
    switch (modo(FIni->ejecutor.comandoActual())) {
    case Modo::Vista:
        if (!rehacer) ventana.MotorDibujo->type("UNDO");
        break;
    case Modo::Orden:
        ventana.pideDeshacer(rehacer);
        break;
    case Modo::Dibujo:
        OlvidaDesplazamiento();
        rehacer ? ventana.documento().redo() : ventana.documento().undo();
        break;
    case Modo::Nada:
        break;
    }
}

} // namespace

PreguntaTrasDeshacer::PreguntaTrasDeshacer(const TForm1 &ventana) {
    QObject::connect(&ventana, &TForm1::deshecho, &oyente, [&ventana] { ventana.MotorDibujo->interrupt(); });
}

void registraDeshacer(Registro &registro) {
    registro.orden(
        comando::Deshace, [](TForm1 &ventana) { deshace(ventana, false); }, Registro::Directo);
    registro.orden(
        comando::Rehace, [](TForm1 &ventana) { deshace(ventana, true); }, Registro::Directo);
}
