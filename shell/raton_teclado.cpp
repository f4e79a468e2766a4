// Mouse and keys in the drawing.
#include "raton_teclado.h"

#include "acciones.h"
#include "caras_muro.h"
#include "interprete.h"
#include "orto.h"
#include "seleccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>

using engine::Point;

namespace {

Ejecutor &ejecutor() {
    return FIni->ejecutor;
}

// Enter and the right button: the text that waits in the command line is run. Without one the view ends what it asks;
// after a point or a distance the command has ended too, after a selection it goes on.
bool acepta(const TForm1 &ventana) {
    QLineEdit &linea = FIni->lineaComando();
    const QString texto = linea.text().trimmed();
    linea.clear();
    if (!texto.isEmpty())
        InterpretaEntrada(texto);
    else if (!ejecutor().encima() && !ventana.MotorDibujo->selecting())
        ejecutor().acaba();
    return !texto.isEmpty();
}

// The right button belongs to the program: dialogs with a modifier, else Enter.
bool botonDerecho(TForm1 &ventana, Qt::KeyboardModifiers teclas) {
    if (teclas & Qt::ShiftModifier)
        ejecutor().accion("SelecAtributos");
    else if (teclas & Qt::AltModifier)
        ejecutor().accion("TBItem72");
    else if (teclas & Qt::ControlModifier)
        ejecutor().accion("Aproximaciones");
    else if (ejecutor().enMarcha() || !FIni->lineaComando().text().isEmpty())
        return acepta(ventana);
    else
        ejecutor().boton(ejecutor().comandoAnterior());
    return true;
}

bool tecla(TForm1 &ventana, QKeyEvent &evento) {
    const auto &teclas = FIni->registro.teclas;
    if (const auto propia = teclas.find(ejecutor().comandoActual()); propia != teclas.end())
        if (propia->second(ventana, evento)) return true;
    QLineEdit &linea = FIni->lineaComando();
    const auto cambia = [&](auto edicion) {
        ventana.documento().changeSettings(edicion);
        ventana.MotorDibujo->refreshInput();
    };
    const double quinto = ventana.MotorDibujo->camera().height / 5;
    switch (evento.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return acepta(ventana);
    case Qt::Key_Escape:
        linea.clear();
        if (!ejecutor().enMarcha()) return false; // the view drops its grips
        ejecutor().cancela();
        return true;
    case Qt::Key_Backspace:
        linea.backspace();
        return true;
    case Qt::Key_Left:
        ventana.MotorDibujo->pan({quinto, 0});
        return true;
    case Qt::Key_Right:
        ventana.MotorDibujo->pan({-quinto, 0});
        return true;
    case Qt::Key_Up:
        ventana.MotorDibujo->pan({0, quinto});
        return true;
    case Qt::Key_Down:
        ventana.MotorDibujo->pan({0, -quinto});
        return true;
    case Qt::Key_Home:
        PonAnguloOrto(ventana, 0);
        return true;
    case Qt::Key_F7:
        cambia([](engine::Settings &valores) { valores.gridShown = !valores.gridShown; });
        return true;
    case Qt::Key_F8:
        OrtoDesdePuntero(ventana);
        return true;
    case Qt::Key_F9:
        cambia([](engine::Settings &valores) { valores.gridSnap = !valores.gridSnap; });
        return true;
    default:
        if (evento.text().isEmpty() || !evento.text().at(0).isPrint()) return false;
        linea.setText(linea.text() + evento.text());
        return true;
    }
}

void atiende(TForm1 &ventana) {
    engine::DrawingView &vista = *ventana.MotorDibujo;
    vista.mouseFilter = [&ventana](QMouseEvent &evento, Point) {
        if (evento.type() == QEvent::MouseButtonDblClick && evento.button() == Qt::MiddleButton) {
            ventana.MotorDibujo->zoomExtents();
            return true;
        }
        return evento.type() == QEvent::MouseButtonPress && evento.button() == Qt::RightButton &&
               botonDerecho(ventana, evento.modifiers());
    };
    vista.keyFilter = [&ventana](QKeyEvent &evento) { return tecla(ventana, evento); };
    // While a command asks and a snap is on, the marks of the drawing attract.
    vista.project = [&ventana](Point punto) {
        if (!ejecutor().enMarcha() || ventana.documento().settings().snaps == engine::SnapNone ||
            !ejecutor().rasgos().marcasAtraen)
            return punto;
        static const engine::Filter marcas{.kinds = {engine::Kind::Point}, .tags = {etiqueta::Segnal}};
        const std::vector<engine::Id> halladas = ventana.MotorDibujo->at(punto, marcas);
        return halladas.empty() ? punto : ventana.documento()[halladas.front()].as<engine::PointMark>()->position;
    };
    vista.linked = [&ventana](engine::Id id) { return Acompanantes(ventana.documento(), id); };

    QObject::connect(&vista, &engine::DrawingView::pointerMoved, &ventana, [&ventana](Point punto) {
        FIni->muestraCoordenadas(punto);
        if (ejecutor().enMarcha()) FIni->registro.punteroMovido(ventana, punto);
    });
    QObject::connect(&vista, &engine::DrawingView::promptChanged, FIni, &TFIni::MuestraIndicacion);
    QObject::connect(&vista, &engine::DrawingView::doubleClicked, &ventana, [&ventana](Point, engine::Id id) {
        if (ejecutor().enMarcha() || !id || ventana.documento().activeViewport()) return;
        for (const Registro::Editor &editor : FIni->registro.editores)
            if (editor(ventana, id)) break;
    });
}

} // namespace

void registraRatonYTeclado(Registro &registro) {
    registro.ventanaCreada += atiende;
}
