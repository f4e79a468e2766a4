// The command-line interpreter.
#include "interprete.h"

#include "acciones.h"
#include "ajustes.h"
#include "alias.h"
#include "comandos.h"
#include "repeticion.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

namespace {

void historia(const QString &linea) {
    FIni->AnadeHistorial(linea);
}

// Points, distances and angles: x;y  @x;y  d<a  @d<a  and lone numbers. Only lone lengths are in the display unit.
bool respondeNumeros(engine::DrawingView &vista, const QString &texto) {
    constexpr double grado = engine::pi / 180;
    // The sign is cut off before the forms are told apart. Points and polar input pass it on to
    // the view; a lone number or angle is the same with or without it.
    const bool relativo = texto.startsWith('@');
    const QString numeros = texto.mid(relativo ? 1 : 0);
    // A text with a semicolon is a point or nothing: if it can't be read, the result is false and
    // no other form is tried.
    if (numeros.contains(';')) {
        const std::optional<engine::Point> punto = LeePunto(numeros);
        return punto && vista.give(*punto, relativo);
    }
    // 10<90 is the point at distance 10 from the origin, in the direction of 90 times ModoGrados
    // degrees, turned into radians. With @ it counts as relative.
    if (const QStringList polar = numeros.split('<'); polar.size() == 2) {
        const Leido largo = LeeCoordenada(polar[0]), angulo = LeeAngulo(polar[1]);
        return largo && angulo && vista.give(engine::polar({}, *angulo * ajustes.ModoGrados * grado, *largo), relativo);
    }
    // What a lone number means depends on what the view asks for: 45 is given as 0.785 radians to
    // a question for an angle, as plain 45 to one for a number, and is otherwise read as a length.
    if (vista.asks() == engine::Asks::Angle) {
        const Leido grados = LeeAngulo(numeros);
        return grados && vista.give(*grados * grado);
    }
    const Leido numero = vista.asks() == engine::Asks::Number ? LeeNumeroDecimal(numeros) : LeeLongitud(numeros);
    return numero && vista.give(*numero);
}

// No option of a command looks like one, also where any number is its next distance.
bool esPunto(const QString &texto) {
    return texto.startsWith('@') || texto.contains(';') || texto.contains('<');
}

bool esNumerica(const QString &texto) {
    // Looks at the first character alone, so the text must not be empty; InterpretaEntrada has
    // returned by then if it is. What follows that character is left to the readers of numbers.
    return texto[0].isDigit() || QString("+,-.@").contains(texto[0]);
}

} // namespace

// The returned option keeps a reference to the distance, which must outlive it. It answers true
// for a wrong text too, so that InterpretaEntrada looks for no other meaning. Zero and negative
// lengths are reported and leave the old distance as it was.
Registro::Opcion OpcionDistancia(Longitud &distancia, const Texto &nombre) {
    return [&distancia, nombre](TForm1 &dibujo, const QString &texto) {
        const Leido nueva = LeeLongitud(texto);
        const bool vale = nueva > 0.0;
        historia(vale ? nombre + FormateaLongitud(*nueva) : QString(textos::DistanciaErronea));
        if (vale) {
            distancia = *nueva;
            dibujo.MotorDibujo->askAgain();
        }
        return true;
    };
}

Registro::Opcion OpcionPalabra(QString &opcion, const QStringList &palabras) {
    return [&opcion, palabras](TForm1 &dibujo, const QString &texto) {
        const QString palabra = texto.toUpper();
        // False hands the text back to InterpretaEntrada, which tries its other meanings.
        if (!palabras.contains(palabra)) return false;
        // The word that is already set counts as taken, but the input under way is not interrupted
        // for it.
        if (std::exchange(opcion, palabra) == palabra) return true;
        dibujo.MotorDibujo->beginAnswers(); // another way to do it asks other things
        dibujo.MotorDibujo->interrupt();
        return true;
    };
}

// The meanings are tried in a fixed order, and the first that fits ends the search: a line of text
// that was asked for, Enter, an answer to a selection, an option of the running command, a tool, a
// repeated displacement, and at last whatever the view or the readers of numbers accept. Moving a
// step changes which meaning wins.
void InterpretaEntrada(const QString &tecleado) {
    Ejecutor &ejecutor = FIni->ejecutor;
    TForm1 *dibujo = FIni->dibujoActivo();
    // Without a drawing nothing is asked, which is why the branch below can use the pointer
    // unchecked.
    const engine::Asks pedido = dibujo ? dibujo->MotorDibujo->asks() : engine::Asks::Nothing;
    if (pedido == engine::Asks::Line || pedido == engine::Asks::Lines) { // any text is one
        dibujo->MotorDibujo->type(tecleado);
        return;
    }
    const int actual = ejecutor.comandoActual();
    // Aliases count only while no command runs; during one, the same letters may be an answer to
    // it.
    const QString texto = ejecutor.enMarcha() ? tecleado.trimmed() : BuscaAlias(tecleado.trimmed()).trimmed();
    if (texto.isEmpty()) {
        if (dibujo) dibujo->MotorDibujo->type({}); // as Enter in the drawing
        return;
    }
    const int numero = ComandoConClave(ejecutor.enMarcha() ? TraduceComandoInverso(texto) : texto);
    if (!dibujo) {
        ejecutor.boton(numero);
        return;
    }
    engine::DrawingView &vista = *dibujo->MotorDibujo;

    if (vista.selecting()) { // anything else that is typed there means nothing, commands too
        const QString palabra = texto.toUpper();
        if (palabra == "P" || palabra == "T" || palabra == "A") vista.type(palabra == "P" ? "PREV" : "ALL");
        return;
    }
    // Points go past the command's own option, since one made by OpcionDistancia would swallow
    // them as a wrong distance.
    if (const auto propia = FIni->registro.opciones.find(actual);
        propia != FIni->registro.opciones.end() && !esPunto(texto) && propia->second(*dibujo, texto))
        return;
    if (const Accion *herramienta = BuscaAccion(numero)) {
        if (FIni->accion(herramienta->nombre)->isEnabled()) return ejecutor.boton(numero);
        return historia(TraduceComando(texto) + ": " + Traduce("Función desactivada"));
    }
    if ((texto[0] == '*' || texto[0] == '/') && RepiteDesplazamiento(*dibujo, texto)) return;
    // The view gets the text first, so that an option of the engine's tool wins over a number that
    // is spelled alike. The error appears when both refuse it.
    if (!vista.type(texto) && !(esNumerica(texto) && respondeNumeros(vista, texto)))
        historia(texto + ": " + textos::ComandoErroneo);
}
