/*
 * Adds new texts to the drawing once their settings are chosen: ColocaTextos picks one routine by
 * the mode, and that routine asks the view for points or an arc and adds what results. The
 * wording, and the breaking of paragraphs into lines, come from textos/compone. Single texts,
 * typed paragraphs and the lines in a rectangle go through anade, which settles the zone and the
 * fixed height. The settings are shared by reference with the caller, and only the hanging mode
 * writes to them, to move the number on.
 */
#include "textos/coloca_textos.h"

#include "ajustes.h"
#include "alturas_fijas.h"
#include "deshacer.h"
#include "seleccion.h"
#include "texto_colgado.h"
#include "textos/compone.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "vista.h"

using namespace engine;

namespace {

// A text of a fixed height has no zone.
void anade(Document &documento, Shape texto, const std::optional<double> &alturaFija, bool conZona) {
    // The text has to be in the document first, since the fixed height is assigned through its Id.
    const Id id = AnadeTexto(documento, std::move(texto), conZona && !alturaFija);
    if (alturaFija) AsignaAlturaFija(documento, {&id, 1}, *alturaFija);
}

// Again and again; a number goes on from the last one that an undo has left.
void cuelgaTextos(TForm1 &dibujo, AjustesTexto &valores) {
    const std::optional<int> primero = valores.numero;
    std::vector<std::pair<Id, int>> puestos;
    // Works the number out afresh at each call, so an undo between two texts needs no bookkeeping.
    // With a start of 5 and an increment of 2, texts 5, 7 and 9 are placed; if 9 is undone, find
    // no longer gives it, 7 is the last one left and the next number is 9 again. With all of them
    // undone it is 5.
    const auto cadena = [&] {
        if (primero) valores.numero = primero;
        for (const auto &[id, numero] : puestos)
            if (dibujo.documento().find(id)) valores.numero = numero + valores.incremento;
        return Numerado(valores);
    };
    Mano &mano = EmpiezaColocacion();
    // A null Id ends the loop. The number stored with each Id is the one that the last call of
    // cadena left in valores, so nothing else may change it in between.
    while (const Id id = ColocaTexto(dibujo, cadena, mano))
        if (primero) puestos.emplace_back(id, *valores.numero);
    cadena(); // the dialog goes on with the next number
}

// A text of a fixed height is typed as high as it will be seen.
double alturaALaVista(const TForm1 &dibujo, const AjustesTexto &valores) {
    const Document &documento = dibujo.documento();
    if (!valores.alturaFija) return valores.formato.height;
    if (documento.space() != documento.model()) return *valores.alturaFija;
    // From millimetres on paper to drawing units: 2.5 at a scale of 200 with 1 metre per unit
    // gives 2.5 * 200 / 1000 / 1 = 0.5. proponAlturaFija in the dialog does the reverse.
    return *valores.alturaFija * EscalaVista(dibujo) / 1000 / ajustes.metrosPorUnidad();
}

// Typed where they will stand. A click elsewhere ends one and begins the next.
void escribeDirectos(TForm1 &dibujo, const AjustesTexto &valores, bool variasLineas) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    std::optional<Point> siguiente;
    while (true) {
        // A point left by the previous round is used once, and exchange empties it; without one
        // the user is asked. Only an answer without a point ends the loop.
        const auto punto = siguiente ? std::exchange(siguiente, {}) : vista.askPoint({.prompt = textos::IndiquePunto});
        if (!punto) return;
        // Kept to compare after the typing: if the raw point is then another one, that point
        // becomes the place of the next text.
        const Point pulsado = vista.rawPoint();
        Text texto = valores.formato;
        texto.position = *punto;
        texto.rotation = documento.settings().orthoAngle;
        texto.height = alturaALaVista(dibujo, valores);
        // Several lines on a baseline are hung from their top instead, so that the paragraph goes
        // down from the point.
        if (variasLineas && texto.vertical == VAlign::Baseline) texto.vertical = VAlign::Top;
        // The dialog gives a spacing of 0 when none of its buttons is down; a paragraph gets at
        // least 1.
        MultilineText parrafo{.text = texto, .lineSpacing = static_cast<float>(std::max(1.0, valores.interlineado))};
        const auto escrito = variasLineas ? vista.askText(parrafo) : vista.askText(texto);
        if (dibujo.sigue() && !(vista.rawPoint() == pulsado)) siguiente = vista.rawPoint();
        // Blank or abandoned typing adds nothing, but the loop goes on, with the point of the last
        // click if there is one.
        if (!escrito || escrito->trimmed().isEmpty()) continue;
        texto.string = *escrito;
        // The height for the typing gives way to the one of the format, and anade assigns the
        // fixed one. The paragraph is given the text again because its copy was made before the
        // typing.
        texto.height = valores.formato.height;
        parrafo.text = texto;
        Undo paso(documento);
        anade(documento, variasLineas ? Shape(parrafo) : Shape(texto), valores.alturaFija, valores.zona);
        paso.commit();
    }
}

void colocaEnArco(TForm1 &dibujo, const AjustesTexto &valores) {
    Document &documento = dibujo.documento();
    const auto elegido = PideEntidad(*dibujo.MotorDibujo, Traduce("Indicar el arco"), {.kinds = {Kind::Arc}});
    if (!elegido) return;
    // The new text is built from the arc's values before add changes the document, so the
    // reference is not used after that.
    const Arc &arco = *documento[elegido->id].as<Arc>();
    documento.add(ArcText{valores.texto, arco.centre, arco.radius, arco.start, arco.end, valores.formato.height,
                          valores.formato.style});
}

void colocaParrafo(TForm1 &dibujo, const AjustesTexto &valores) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const auto primera = vista.askPoint({.prompt = textos::IndiquePrimeraEsquina});
    if (!primera) return;
    // The preview and the final placing share this function, so the lines that are added are those
    // shown for the same corner.
    const auto lineas = [&](Point segunda) {
        const Box caja(*primera, segunda);
        return Lineas(documento, valores.memo, valores.ajustaLineas, {caja.min.x, caja.max.y}, caja.width(), valores);
    };
    const auto segunda = vista.askPoint({.prompt = textos::IndiqueSegundaEsquina,
                                         .from = primera,
                                         .band = Band::Rectangle,
                                         .preview = lineas,
                                         .straight = false});
    if (!segunda) return;
    // One step for all the lines: a single undo takes the whole paragraph away.
    Undo paso(documento);
    for (const Text &linea : lineas(*segunda))
        anade(documento, linea, valores.alturaFija, valores.zona);
    paso.commit();
}

// The user has typed a point as the text: it stands there.
void escribeCoordenadas(Document &documento, const AjustesTexto &valores) {
    // Text that can't be read as a point places nothing.
    const auto tecleadas = LeeCoordenadas(valores.texto, valores.coordenadaZ);
    if (!tecleadas) return;
    Text texto = valores.formato;
    texto.string = tecleadas->texto;
    texto.position = tecleadas->punto;
    Undo paso(documento);
    anade(documento, texto, valores.alturaFija, false);
    paso.commit();
}

void cuelgaCoordenadas(TForm1 &dibujo, bool conZ) {
    const Document &documento = dibujo.documento();
    // Coordinates have the decimals of the current dimension style, or 2 if it is not found.
    const DimensionStyle *cotas = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const int decimales = cotas ? cotas->linearPrecision : 2;
    // Ends when no point is given, and also when the text for a point is not placed.
    while (const auto punto = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto})) {
        const QString cadena = TextoCoordenadas(*punto, decimales, conZ);
        if (!ColocaTexto(dibujo, [&] { return cadena; })) return;
    }
}

} // namespace

void ColocaTextos(TForm1 &dibujo, AjustesTexto &valores) {
    // The optional makes the guard depend on a condition and still keeps it until the function
    // returns, over whichever routine runs. Numbered texts go without it, and cuelgaTextos reckons
    // with texts that are undone between two placings.
    std::optional<SoloRespuestas> sinDeshacer;
    if (valores.modo != ModoTexto::Directo && valores.modo != ModoTexto::MultilineaDirecta && !valores.numero)
        sinDeshacer.emplace();
    switch (valores.modo) {
    case ModoTexto::Colgado:
        return cuelgaTextos(dibujo, valores);
    case ModoTexto::Directo:
        return escribeDirectos(dibujo, valores, false);
    case ModoTexto::MultilineaDirecta:
        return escribeDirectos(dibujo, valores, true);
    case ModoTexto::EnArco:
        return colocaEnArco(dibujo, valores);
    case ModoTexto::Memo:
        return colocaParrafo(dibujo, valores);
    case ModoTexto::Coordenadas:
        return valores.texto.trimmed().isEmpty() ? cuelgaCoordenadas(dibujo, valores.coordenadaZ)
                                                 : escribeCoordenadas(dibujo.documento(), valores);
    }
}
