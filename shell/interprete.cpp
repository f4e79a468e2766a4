// The command-line interpreter.
#include "interprete.h"

#include "acciones.h"
#include "ajustes.h"
#include "alias.h"
#include "comandos.h"
#include "repeticion.h"
#include "textos.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

OpcionesComando opciones;

namespace {

enum class Tomada { No, Si, Repite }; // Repite: the command asks again with the new option

void historia(const QString &linea) {
    FIni->AnadeHistorial(linea);
}

// A number that a command takes as its distance, radius or count; what it says when it is out of range.
Tomada tomaNumero(bool valida, const Texto &error, const Texto *nombre, const QString &valor) {
    if (!valida)
        historia(error);
    else if (nombre)
        historia(*nombre + valor);
    return valida ? Tomada::Repite : Tomada::Si;
}

template <class Valor>
Tomada ponOpcion(Valor &opcion, const Valor &valor) {
    const bool otra = opcion != valor;
    opcion = valor;
    return otra ? Tomada::Repite : Tomada::Si;
}

Tomada opcionDeComando(int actual, const QString &texto) {
    const QString palabra = texto.toUpper();
    const double n = LeeNumero(texto), longitud = n / ajustes.FactorUnidades();
    const auto distancia = [&](double &destino, const Texto *nombre) {
        if (n > 0) destino = longitud;
        return tomaNumero(n > 0, textos::DistanciaErronea, nombre, FormateaNumero(n));
    };
    switch (actual) {
    case comando::MuroParalelo:
    case comando::Paralela:
        return distancia(opciones.DistanciaParalela, &textos::NuevaDistancia);
    case comando::SegnalesADistancia:
        return distancia(opciones.Distancia1, &textos::NuevaDistancia);
    case comando::SegnalesDistanciaMaxima:
        return distancia(opciones.DistanciaMaxima, &textos::DistanciaMaxima);
    case comando::SegnalTriangulada:
        if (n > 0) (opciones.PideSegundoRadio ? opciones.Distancia2 : opciones.Distancia1) = longitud;
        return tomaNumero(n > 0, textos::RadioErroneo, nullptr, {});
    case comando::Divide:
    case comando::SegnalesPartesIguales:
        if (n >= 2) opciones.NumeroDivisiones = static_cast<int>(std::min(n, 1e6));
        return tomaNumero(n >= 2, textos::NumeroDivisionesErroneo, &textos::Divisiones,
                          QString::number(opciones.NumeroDivisiones));
    case comando::CurvaEsquina:
        if (n >= 0) opciones.RadioEsquina = longitud;
        tomaNumero(n >= 0, textos::RadioErroneo, &textos::NuevoRadio, FormateaNumero(n));
        return Tomada::Si;
    case comando::Polilinea:
        if (palabra == "A" || palabra == "R") return opciones.PolilineaEnArco = palabra == "A", Tomada::Repite;
        if (palabra == "C") return opciones.CerrarPolilinea = true, Tomada::Repite;
        return Tomada::No;
    case comando::CurvaPuntos:
        return palabra == "C" && FIni->ventanaActiva()->MotorDibujo->type("CLOSE") ? Tomada::Si : Tomada::No;
    case comando::Arco:
    case comando::MuroCurvo:
        if (palabra == "P" || palabra == "R") return ponOpcion<QString>(opciones.Arco, palabra == "P" ? "3P" : "USER");
        return Tomada::No;
    case comando::Circulo:
        if (palabra == "R" || palabra == "2P" || palabra == "3P" || palabra == "3T")
            return ponOpcion(opciones.Circulo, palabra);
        return Tomada::No;
    default:
        return Tomada::No;
    }
}

QString exacto(double numero) {
    return QString::number(numero, 'g', 15);
}

// Points, distances and angles as the view reads them: x,y  @x,y  d<a  @d<a  and lone numbers.
QString entradaParaVista(const QString &texto, int actual) {
    const QString relativo = texto.startsWith('@') ? "@" : "", numeros = texto.mid(relativo.size());
    if (const QStringList xy = numeros.split(';'); xy.size() == 2)
        return relativo + exacto(LeeNumero(xy[0])) + ',' + exacto(LeeNumero(xy[1]));
    if (const QStringList polar = numeros.split('<'); polar.size() == 2)
        return relativo + exacto(LeeNumero(polar[0])) + '<' + exacto(LeeNumero(polar[1]) * ajustes.ModoGrados);
    const bool sinUnidad = actual == comando::Escala || actual == comando::Gira;
    return exacto(LeeNumero(numeros) / (sinUnidad ? 1 : ajustes.FactorUnidades()));
}

bool esNumerica(const QString &texto) {
    return texto[0].isDigit() || QString("+,-.@").contains(texto[0]);
}

} // namespace

void InterpretaEntrada(const QString &tecleado) {
    Ejecutor &ejecutor = FIni->ejecutor;
    TForm1 *ventana = FIni->ventanaActiva();
    const int actual = ejecutor.comandoActual();
    const QString texto = ejecutor.enMarcha() ? tecleado.trimmed() : BuscaAlias(tecleado.trimmed()).trimmed();
    if (texto.isEmpty()) {
        if (ventana) ventana->MotorDibujo->type({}); // as Enter in the drawing
        return;
    }
    const int numero = ComandoConClave(texto);
    if (!ventana) {
        ejecutor.boton(numero);
        return;
    }
    engine::DrawingView &vista = *ventana->MotorDibujo;

    if (vista.selecting() && actual != comando::Circulo && actual != comando::CurvaEsquina) {
        const QString palabra = texto.toUpper();
        if (palabra == "P")
            vista.type("PREV");
        else if (palabra == "T" || palabra == "A")
            vista.type("ALL");
        return;
    }
    if (const auto propia = FIni->registro.opciones.find(actual);
        propia != FIni->registro.opciones.end() && propia->second(*ventana, texto))
        return;
    if (const Tomada tomada = opcionDeComando(actual, texto); tomada != Tomada::No) {
        if (tomada == Tomada::Repite) vista.interrupt();
        return;
    }
    if (const Accion *herramienta = buscaAccion(numero)) {
        if (FIni->accion(herramienta->nombre)->isEnabled()) return ejecutor.boton(numero);
        return historia(texto + ": " + Traduce("Función desactivada"));
    }
    if ((texto[0] == '*' || texto[0] == '/') && RepiteDesplazamiento(*ventana, texto)) return;
    if (!vista.asking() || !vista.type(esNumerica(texto) ? entradaParaVista(texto, actual) : texto))
        historia(texto + ": " + textos::ComandoErroneo);
}
