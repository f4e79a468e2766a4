// Mouse and keys in the drawing.
#include "raton_teclado.h"

#include "acciones.h"
#include "caras_muro.h"
#include "comandos.h"
#include "interprete.h"
#include "orto.h"
#include "seleccion.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QApplication>
#include <QDockWidget>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QTimer>

using engine::Point;

namespace {

Ejecutor &ejecutor() {
    return FIni->ejecutor;
}

const TForm1 *recienActivado = nullptr; // by the event that is just being handled

// Gives the drawing the keyboard. A text that was being typed in a bar or a table is applied there.
void enfocaDibujo() {
    const TForm1 *dibujo = FIni->dibujoActivo(); // also while the pointer is over another one
    if (!dibujo || FIni->lineaComando().hasFocus() || FIni->teclado.devuelveTeclas()) return;
    if (qobject_cast<QDockWidget *>(QApplication::activeWindow())) FIni->activateWindow(); // one that floats
    dibujo->MotorDibujo->setFocus();
}

// Enter and the right button: the text that waits in the command line is run. Without one the view ends what it asks;
// after a point or a distance the command has ended too, after a selection it goes on.
bool acepta(const TForm1 &dibujo) {
    QLineEdit &linea = FIni->lineaComando();
    const QString texto = linea.text().trimmed();
    linea.clear();
    if (!texto.isEmpty())
        InterpretaEntrada(texto);
    else if (!ejecutor().enMarcha())
        dibujo.MotorDibujo->interrupt(); // a grip is let go
    else if (!ejecutor().encima() && !dibujo.MotorDibujo->selecting())
        ejecutor().terminaConLoDado();
    return !texto.isEmpty();
}

// The right button belongs to the program: dialogs with a modifier, else Enter.
bool botonDerecho(TForm1 &dibujo, Qt::KeyboardModifiers teclas) {
    const int orden = ejecutor().comandoActual();
    const bool sinDialogos = orden == comando::Borra || orden == comando::CurvaPuntos;
    const bool conPinzamiento = !ejecutor().enMarcha() && dibujo.MotorDibujo->asks() != engine::Asks::Nothing;
    if (sinDialogos && teclas & (Qt::ShiftModifier | Qt::AltModifier | Qt::ControlModifier)) return true;
    if (teclas & Qt::ShiftModifier)
        ejecutor().accion("SelecAtributos");
    else if (teclas & Qt::AltModifier)
        ejecutor().accion("TBItem72");
    else if (teclas & Qt::ControlModifier)
        ejecutor().accion("Aproximaciones");
    else if (ejecutor().enMarcha() || conPinzamiento || !FIni->lineaComando().text().isEmpty())
        return acepta(dibujo);
    else
        ejecutor().boton(ejecutor().comandoAnterior());
    return true;
}

bool tecla(TForm1 &dibujo, QKeyEvent &evento) {
    QLineEdit &linea = FIni->lineaComando();
    const auto cambia = [&](auto edicion) {
        dibujo.documento().changeSettings(edicion);
        dibujo.MotorDibujo->refreshInput();
    };
    const auto desplaza = [&](double x, double y) {
        const double quinto = dibujo.MotorDibujo->camera().height / 5;
        if (ejecutor().rasgos().flechas) dibujo.MotorDibujo->pan({x * quinto, y * quinto});
        return true;
    };
    switch (evento.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return acepta(dibujo);
    case Qt::Key_Escape: // nothing that was begun, typed or selected is left
        linea.clear();
        ejecutor().enMarcha() ? ejecutor().cancela() : dibujo.MotorDibujo->interrupt();
        dibujo.MotorDibujo->setGrips({});
        return true;
    case Qt::Key_Backspace:
        linea.backspace();
        return true;
    case Qt::Key_Left:
        return desplaza(1, 0);
    case Qt::Key_Right:
        return desplaza(-1, 0);
    case Qt::Key_Up:
        return desplaza(0, 1);
    case Qt::Key_Down:
        return desplaza(0, -1);
    case Qt::Key_Home:
        PonAnguloOrto(dibujo, 0);
        return true;
    case Qt::Key_F7:
        cambia([](engine::Settings &valores) { valores.gridShown = !valores.gridShown; });
        return true;
    case Qt::Key_F8:
        OrtoDesdePuntero(dibujo);
        return true;
    case Qt::Key_F9:
        cambia([](engine::Settings &valores) { valores.gridSnap = !valores.gridSnap; });
        FIni->AnadeHistorial(dibujo.documento().settings().gridSnap
                                 ? Traduce("El cursor salta por la rejilla")
                                 : Traduce("El cursor va libre")); // nothing else tells
        return true;
    default:
        if (evento.text().isEmpty() || !evento.text().at(0).isPrint()) return false;
        linea.setText(linea.text() + evento.text());
        return true;
    }
}

// The hint in the empty command line: what may be typed now.
QString comoSeResponde(const engine::DrawingView &vista) {
    if (!vista.asking()) return {};
    if (vista.asks() == engine::Asks::Lines) return textos::FormaDeTerminarLineas;
    if (vista.selecting()) return textos::FormaDeTerminar + "   " + Traduce("P: lo anterior   T: todo");
    const auto &formas = FIni->registro.formas;
    const auto propia = formas.find(ejecutor().comandoActual());
    const bool punto = vista.asks() == engine::Asks::Point || vista.asks() == engine::Asks::Distance;
    const QString general = punto ? textos::FormasDePunto : textos::FormaDeTerminar;
    return propia == formas.end() || ejecutor().encima() ? general : QString(propia->second) + "   " + general;
}

void atiende(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    vista.mouseFilter = [&dibujo](QMouseEvent &evento, Point) {
        enfocaDibujo();
        // A click into another drawing brings it to the front, and begins nothing there.
        if (evento.type() == QEvent::MouseButtonPress && recienActivado == &dibujo) return true;
        // A half-typed text is dropped: the next answer would otherwise begin with it.
        if (evento.type() != QEvent::MouseButtonRelease && evento.button() == Qt::LeftButton && ejecutor().enMarcha())
            FIni->lineaComando().clear();
        if (evento.type() == QEvent::MouseButtonDblClick && evento.button() == Qt::MiddleButton) {
            dibujo.MotorDibujo->zoomExtents();
            return true;
        }
        const bool pulsa = evento.type() == QEvent::MouseButtonPress || evento.type() == QEvent::MouseButtonDblClick;
        return pulsa && evento.button() == Qt::RightButton && botonDerecho(dibujo, evento.modifiers());
    };
    vista.keyFilter = [&dibujo](QKeyEvent &evento) { return tecla(dibujo, evento); };
    vista.busy = [] { return ejecutor().empezara(); };
    // While a command asks and a snap is on, the marks of the drawing attract.
    vista.project = [&dibujo](Point punto) {
        if (!ejecutor().enMarcha() || dibujo.documento().settings().snaps == engine::SnapNone ||
            !ejecutor().rasgos().marcasAtraen)
            return punto;
        static const engine::Filter marcas{.kinds = {engine::Kind::Point}, .tags = {etiqueta::Segnal}};
        const std::vector<engine::Id> halladas = dibujo.MotorDibujo->at(punto, marcas);
        return halladas.empty() ? punto : dibujo.documento()[halladas.front()].as<engine::PointMark>()->position;
    };
    vista.linked = [&dibujo](engine::Id id) { return Acompanantes(dibujo.documento(), id); };

    QObject::connect(&vista, &engine::DrawingView::pointerMoved, &dibujo,
                     [](Point punto) { FIni->muestraCoordenadas(punto); });
    QObject::connect(&vista, &engine::DrawingView::promptChanged, &dibujo, [&dibujo, &vista](const QString &texto) {
        if (vista.asking() && &dibujo == FIni->dibujoActivo()) enfocaDibujo(); // a tool that starts
        const bool escribe = vista.asks() == engine::Asks::Line || vista.asks() == engine::Asks::Lines;
        FIni->MuestraIndicacion(escribe ? QString(textos::EscribaTexto) : texto);
        FIni->lineaComando().setPlaceholderText(comoSeResponde(vista));
    });
    QObject::connect(&vista, &engine::DrawingView::missed, &dibujo, [](bool bloqueada) {
        FIni->AnadeHistorial(bloqueada ? Traduce("Está en una capa bloqueada")
                                       : Traduce("Aquí no hay nada de lo que se pide"));
    });
    QObject::connect(&vista, &engine::DrawingView::refused, &dibujo, [](const QString &porQue) {
        FIni->AnadeHistorial(porQue.isEmpty() ? Traduce("Con esos puntos no sale ninguna figura") : porQue);
    });
    QObject::connect(&vista, &engine::DrawingView::doubleClicked, &dibujo, [&dibujo](Point, engine::Id id) {
        if (ejecutor().enMarcha() || !id || dibujo.documento().activeViewport()) return;
        dibujo.MotorDibujo->setGrips({}); // the first click has selected it
        const engine::Document &documento = dibujo.documento();
        const bool bloqueada = documento.layers()[documento[id].layer].locked;
        for (const Registro::Editor &editor : FIni->registro.editores)
            if (!(editor.cambia && bloqueada) && editor.abre(dibujo, id)) return;
        if (bloqueada) emit dibujo.MotorDibujo->missed(true);
    });
}

} // namespace

void RegistraRatonYTeclado(Registro &registro) {
    registro.dibujoCreado += atiende;
    registro.dibujoActivado += [](TForm1 &dibujo) {
        static const TForm1 *anterior = nullptr;
        if (std::exchange(anterior, &dibujo) != &dibujo) FIni->lineaComando().clear(); // it was begun for the other one
        recienActivado = &dibujo;
        QTimer::singleShot(0, [] { recienActivado = nullptr; });
    };
}
