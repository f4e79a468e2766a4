#include "textos/coloca_textos.h"

#include "ajustes.h"
#include "alturas_fijas.h"
#include "caras_muro.h"
#include "colocacion.h"
#include "deshacer.h"
#include "figuras.h"
#include "propiedades/textos_barra.h"
#include "propiedades/textos_nuevos.h"
#include "render/fonts.h"
#include "seleccion.h"
#include "textos/compone.h"
#include "textos_anotacion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "vista.h"
#include "zonas_texto.h"

using namespace engine;

void TomaDeBarra(const Document &documento, AjustesTexto &valores) {
    valores.formato = TextoNuevo(documento);
    valores.interlineado = textosNuevos.interlineado;
    valores.zona = textosNuevos.borradoZona;
    valores.cajetin = textosNuevos.cajetin;
}

void DejaEnBarra(Document &documento, const AjustesTexto &valores) {
    const Text &formato = valores.formato;
    PonTextosNuevos(documento, {.altura = formato.height,
                                .anchura = formato.widthFactor,
                                .interlineado = valores.interlineado,
                                .horizontal = formato.horizontal,
                                .vertical = formato.vertical});
    const WithoutUndo callado(documento);
    documento.changeCurrent([&](Current &actual) { actual.textStyle = formato.style; });
    textosNuevos.borradoZona = valores.zona;
    textosNuevos.cajetin = valores.cajetin;
}

namespace {

bool enPapel(const Document &documento) {
    return documento.activeLayout() != documento.layouts().at(0).id;
}

// With all that belongs to it.
Id anade(Document &documento, Shape forma, const AjustesTexto &valores) {
    const Id id = documento.add(std::move(forma));
    if (valores.cajetin && enPapel(documento))
        documento.change(
            id, [](Entity &texto) { texto.editProperties([](Properties &p) { p.add(etiqueta::EnCajetin, 1); }); });
    if (valores.alturaFija)
        AsignaAlturaFija(documento, {&id, 1}, *valores.alturaFija);
    else if (valores.zona)
        ActualizaZonaBorradoTexto(documento, id, true);
    return id;
}

// As it will lie there: what it hides, and the text.
std::vector<Entity> vistaPrevia(const Document &documento, const Text &texto, bool zona) {
    std::vector<Entity> todo;
    if (zona) {
        Polyline fondo{.closed = true, .fill = RellenoZonaBorrado()};
        for (const Point &esquina : fonts::corners(documento, texto))
            fondo.vertices.push_back({esquina});
        todo.push_back({.shape = fondo});
    }
    todo.push_back({.shape = texto});
    return todo;
}

// A text that hangs on the pointer, along what lies there or below another text.
class Colgante {
public:
    Colgante(TForm1 &d, AjustesTexto &v) : dibujo(d), vista(*d.MotorDibujo), documento(d.documento()), valores(v) {}

    Text en(Point punto, const QString &cadena) {
        TomaDeBarra(documento, valores); // the user changes it meanwhile
        const Placement lugar =
            valores.autorrotacion ? Arrimado(vista, punto, mano) : EnMano(punto, mano);
        Text texto = valores.formato;
        texto.string = cadena;
        texto.position = lugar.at;
        texto.rotation = lugar.rotation;
        const std::vector<Id> debajo = vista.at(punto, {.kinds = {Kind::Text}});
        if (debajo.empty() || vista.typed()) return texto; // a typed point is meant
        const Text otro = *documento[debajo.front()].as<Text>();
        return BajoOtro(documento, texto, otro, valores.interlineado);
    }

    // None: the user ends it.
    Id coloca(const std::function<QString()> &cadena, const std::function<void()> &edita) {
        const auto muestra = [&](Point punto, Mano &) {
            return Dibujo{.nuevo = vistaPrevia(documento, en(punto, cadena()), valores.zona)};
        };
        const auto punto = PideLugar(dibujo,
                                     {.indicacion = textos::IndicarPuntoInsercionTexto,
                                      .muestra = muestra,
                                      .edita = edita,
                                      .snaps = SnapNone,
                                      .conHV = true},
                                     mano);
        if (!punto) return {};
        Undo paso(documento, "Texto");
        const Id id = anade(documento, en(*punto, cadena()), valores);
        paso.commit();
        return id;
    }

private:
    TForm1 &dibujo;
    DrawingView &vista;
    Document &documento;
    AjustesTexto &valores;
    Mano &mano = EmpiezaColocacion();
};

// Again and again; a number goes on from the last one that an undo has left.
void colgados(TForm1 &dibujo, AjustesTexto &valores, const std::function<void()> &edita) {
    const std::optional<int> primero = valores.numero;
    std::vector<std::pair<Id, int>> puestos;
    const auto cadena = [&] {
        if (primero) valores.numero = primero;
        for (const auto &[id, numero] : puestos)
            if (dibujo.documento().find(id)) valores.numero = numero + valores.incremento;
        return Numerado(valores);
    };
    Colgante colgante(dibujo, valores);
    while (const Id id = colgante.coloca(cadena, edita))
        if (primero) puestos.emplace_back(id, *valores.numero);
    cadena();
}

// Typed where they will stand. A click elsewhere ends one and begins the next.
void directos(TForm1 &dibujo, const AjustesTexto &valores, bool variasLineas) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    std::optional<Point> siguiente;
    while (true) {
        const auto punto = siguiente ? std::exchange(siguiente, {}) : vista.askPoint({.prompt = textos::IndiquePunto});
        if (!punto) return;
        const Point pulsado = vista.rawPoint();
        Text texto = valores.formato;
        texto.position = *punto;
        texto.rotation = documento.settings().orthoAngle;
        if (valores.alturaFija)
            texto.height = documento.space() != documento.model()
                               ? *valores.alturaFija
                               : *valores.alturaFija * EscalaVista(dibujo) / 1000 / ajustes.metrosPorUnidad();
        if (variasLineas && texto.vertical == VAlign::Baseline) texto.vertical = VAlign::Top;
        MultilineText parrafo{.text = texto, .lineSpacing = static_cast<float>(std::max(1.0, valores.interlineado))};
        const auto escrito = variasLineas ? vista.askText(parrafo) : vista.askText(texto);
        if (dibujo.sigue() && !(vista.rawPoint() == pulsado)) siguiente = vista.rawPoint();
        if (!escrito || escrito->trimmed().isEmpty()) continue;
        texto.string = *escrito;
        texto.height = valores.formato.height;
        parrafo.text = texto;
        Undo paso(documento, "Texto");
        variasLineas ? anade(documento, parrafo, valores) : anade(documento, texto, valores);
        paso.commit();
    }
}

void enArco(TForm1 &dibujo, const AjustesTexto &valores) {
    Document &documento = dibujo.documento();
    const auto elegido = PideEntidad(*dibujo.MotorDibujo, textos::IndicarArco, {.kinds = {Kind::Arc}});
    if (!elegido) return;
    const Arc &arco = *documento[elegido->id].as<Arc>();
    documento.add(ArcText{valores.texto, arco.centre, arco.radius, arco.start, arco.end, valores.formato.height,
                          valores.formato.style});
}

void ponParrafo(TForm1 &dibujo, const AjustesTexto &valores) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const auto primera = vista.askPoint({.prompt = textos::IndiquePrimeraEsquina});
    if (!primera) return;
    const auto lineas = [&](Point segunda) {
        const Box caja(*primera, segunda);
        return Lineas(documento, valores.memo, valores.ajustaLineas, {caja.min.x, caja.max.y}, caja.width(), valores);
    };
    const auto muestra = [&](Point segunda) {
        std::vector<Entity> todas;
        for (const Text &linea : lineas(segunda))
            todas.push_back({.shape = linea});
        return todas;
    };
    const auto segunda = vista.askPoint({.prompt = textos::IndiqueSegundaEsquina,
                                         .from = primera,
                                         .band = Band::Rectangle,
                                         .preview = muestra,
                                         .straight = false});
    if (!segunda) return;
    Undo paso(documento, "Texto");
    for (const Text &linea : lineas(*segunda))
        anade(documento, linea, valores);
    paso.commit();
}

void coordenadas(TForm1 &dibujo, AjustesTexto &valores, const std::function<void()> &edita) {
    Document &documento = dibujo.documento();
    if (!valores.texto.trimmed().isEmpty()) {
        const auto tecleadas = LeeCoordenadas(valores.texto, valores.coordenadaZ);
        if (!tecleadas) return;
        Undo paso(documento, "Texto");
        Text texto = valores.formato;
        texto.string = tecleadas->texto;
        texto.position = tecleadas->punto;
        AjustesTexto sinZona = valores;
        sinZona.zona = false;
        anade(documento, texto, sinZona);
        paso.commit();
        return;
    }
    const DimensionStyle *cotas = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const int decimales = cotas ? cotas->linearPrecision : 2;
    while (const auto punto = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto})) {
        const QString cadena = TextoCoordenadas(*punto, decimales, valores.coordenadaZ);
        if (!Colgante(dibujo, valores).coloca([&] { return cadena; }, edita)) return;
    }
}

} // namespace

void ColocaTextos(TForm1 &dibujo, AjustesTexto &valores, const std::function<void()> &edita) {
    std::optional<SoloRespuestas> sinDeshacer;
    if (valores.modo != ModoTexto::Directo && valores.modo != ModoTexto::MultilineaDirecta && !valores.numero)
        sinDeshacer.emplace();
    switch (valores.modo) {
    case ModoTexto::Colgado:
        return colgados(dibujo, valores, edita);
    case ModoTexto::Directo:
        return directos(dibujo, valores, false);
    case ModoTexto::MultilineaDirecta:
        return directos(dibujo, valores, true);
    case ModoTexto::EnArco:
        return enArco(dibujo, valores);
    case ModoTexto::Memo:
        return ponParrafo(dibujo, valores);
    case ModoTexto::Coordenadas:
        return coordenadas(dibujo, valores, edita);
    }
}

Id ColocaTexto(TForm1 &dibujo, AjustesTexto &valores) {
    return Colgante(dibujo, valores).coloca([&] { return valores.texto; }, [] {});
}
