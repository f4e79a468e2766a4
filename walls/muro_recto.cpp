// The dialogue of the wall tool. While it asks, the wall is shown as it will be, joints included.
#include "muro_recto.h"

#include "ajustes.h"
#include "atraccion.h"
#include "caras_muro.h"
#include "deshacer.h"
#include "geometria_caras.h"
#include "geometria_plana.h"
#include "muros.h"
#include "punto_senalado.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "vista_previa.h"

#include <QKeyEvent>

using namespace engine;

namespace {

Lado ladoDeCara = Lado::Izquierda; // as the user left it

Lado opuesto(Lado lado) {
    return lado == Lado::Derecha ? Lado::Izquierda : Lado::Derecha;
}

Lado ladoHacia(Point desde, Point hasta, Point punto) {
    return LadoDeRecta(desde, hasta, punto) < 0 ? Lado::Derecha : Lado::Izquierda;
}

// Drawn on axes, a wall that starts or ends at the end of another one does so on the axis of that. What was typed holds
// as it stands.
Point enEje(const DrawingView &vista, Point punto) {
    const bool ajusta = ajustes.ParticionesAEjes && !vista.typed();
    const auto muro = ajusta ? MuroEnPunto(vista.document(), punto) : std::nullopt;
    if (!muro) return punto;
    const auto &[a, b] = muro->caras;
    if (MismoPunto(a.start, punto)) return midpoint(a.start, b.start);
    if (MismoPunto(a.end, punto)) return midpoint(a.end, b.end);
    return punto;
}

class DibujoMuro {
public:
    explicit DibujoMuro(TForm1 &v);
    ~DibujoMuro();
    void dialogo();

private:
    std::optional<Point> pideInicio();
    std::optional<Point> pideFinal(Point desde);
    bool pideLado(Point desde, Point hasta);
    void dibuja(Point desde, Point hasta);

    std::optional<Point> finalCadena();
    void recuerdaMurosEnfrentados(Point punto);
    Trazo trazo(Point desde, Point hasta) const;
    std::optional<Point> senalado(Point hasta) const;
    bool hayMuro(Point punto, Id aparte = {}) const;

    TForm1 &dibujo;
    DrawingView &vista;
    Document &documento;
    Atraccion atraccion;
    VistaPrevia previa;
    const std::function<bool(QKeyEvent &)> teclas;
    const std::function<bool(QMouseEvent &, Point)> raton;
    const PreguntaTrasDeshacer trasDeshacer;

    struct Tramo {
        Id muro;
        Point hasta;
        bool encuentra;  // it ends at another wall
        bool aproximado; // its end was given by eye
    };
    Point puntero;               // before snaps and right angles
    std::optional<Point> recoge; // what the pointer shows beside the wall's end
    struct {
        bool primero = false, ultimo = false, desde = false;
    } aproximado;                // points given by eye: the chain's first, the last, that from which the wall runs
    std::optional<Point> inicio; // of the chain
    std::vector<Tramo> cadena;
    std::optional<std::pair<Line, Line>> enfrentados; // faces of two walls that meet where the new one starts
};

DibujoMuro::DibujoMuro(TForm1 &v)
    : dibujo(v), vista(*v.MotorDibujo), documento(v.documento()), atraccion(vista), previa(vista),
      teclas(vista.keyFilter), raton(vista.mouseFilter), trasDeshacer(v) {
    vista.mouseFilter = [this](QMouseEvent &evento, Point aqui) {
        puntero = vista.toDrawing(evento.position());
        return raton && raton(evento, aqui);
    };
    vista.keyFilter = [this](QKeyEvent &evento) {
        if (evento.key() != Qt::Key_F5 || !atraccion.desde || ajustes.ParticionesAEjes) return teclas && teclas(evento);
        ladoDeCara = opuesto(trazo(*atraccion.desde, vista.pointer()).lado);
        enfrentados.reset();
        vista.refreshInput();
        return true;
    };
}

DibujoMuro::~DibujoMuro() {
    vista.keyFilter = teclas;
    vista.mouseFilter = raton;
}

void DibujoMuro::dialogo() {
    while (dibujo.sigue()) {
        const std::optional<Point> desde = pideInicio();
        if (!desde) continue;
        const std::optional<Point> hasta = pideFinal(*desde);
        if (!hasta || MismoPunto(*desde, *hasta)) continue;
        if (ajustes.ModoParticiones || pideLado(*desde, *hasta)) dibuja(*desde, *hasta);
    }
}

// The end of the last wall, as long as there is one: undone walls don't count.
std::optional<Point> DibujoMuro::finalCadena() {
    std::optional<Point> punto = inicio;
    aproximado.desde = aproximado.primero;
    for (const Tramo &tramo : cadena)
        if (documento.find(tramo.muro)) {
            punto = tramo.encuentra ? std::nullopt : std::optional(tramo.hasta);
            aproximado.desde = tramo.aproximado;
        }
    return punto;
}

std::optional<Point> DibujoMuro::pideInicio() {
    atraccion.desde.reset();
    if (const auto sigue = finalCadena()) return sigue;
    const std::optional<Point> punto = vista.askPoint({.prompt = textos::DelPunto});
    if (!punto) return {};
    aproximado.primero = aproximado.desde = DadoAOjo(vista, puntero);
    cadena.clear();
    return inicio = enEje(vista, *punto);
}

std::optional<Point> DibujoMuro::pideFinal(Point desde) {
    recuerdaMurosEnfrentados(desde);
    atraccion.desde = desde;
    const std::optional<Point> punto =
        vista.askPoint({.prompt = textos::AlPunto,
                        .from = desde,
                        .band = ajustes.ModoParticiones && !ajustes.ParticionesAEjes ? Band::None : Band::Line,
                        .preview = [&](Point aqui) {
                            recoge = senalado(aqui);
                            return ajustes.ModoParticiones ? previa.muestra(trazo(desde, aqui)) : std::vector<Entity>{};
                        }});
    previa.limpia();
    if (!punto) return {};
    recoge = vista.typed() ? std::nullopt : senalado(*punto);
    aproximado.ultimo = DadoAOjo(vista, puntero);
    return enEje(vista, *punto);
}

// A corner of a wall, or its middle, when right angles lead just past it.
std::optional<Point> DibujoMuro::senalado(Point hasta) const {
    const auto punto = PuntoSenalado(vista, puntero, hasta);
    return punto && hayMuro(*punto) ? punto : std::nullopt;
}

bool DibujoMuro::hayMuro(Point punto, Id aparte) const {
    return !documento
                .at(punto, cerca,
                    {.kinds = {Kind::Line, Kind::Arc},
                     .tags = {etiqueta::Muro, etiqueta::MuroCurvo},
                     .except = {aparte}})
                .empty();
}

// With a single line drawn, the side of each wall is asked for.
bool DibujoMuro::pideLado(Point desde, Point hasta) {
    enfrentados.reset();
    const auto hacia = [&](Point punto) {
        ladoDeCara = ladoHacia(desde, hasta, punto);
        return trazo(desde, hasta);
    };
    const std::optional<Point> punto = vista.askPoint(
        {.prompt = textos::LadoParalela, .preview = [&](Point aqui) { return previa.muestra(hacia(aqui)); }});
    previa.limpia();
    if (punto) hacia(*punto);
    return punto.has_value();
}

void DibujoMuro::dibuja(Point desde, Point hasta) {
    const Trazo pedido = trazo(desde, hasta);
    if (pedido.lado != Lado::Eje) ladoDeCara = pedido.lado;
    std::erase_if(cadena, [&](const Tramo &tramo) { return !documento.find(tramo.muro); });
    const bool habia = recoge || hayMuro(hasta);
    const Id muro = EjecutaAccionEnMuro(documento, pedido);
    const EntityPtr cara = documento.find(muro);
    cadena.push_back({muro, hasta, habia || (cara && hayMuro(SegundoExtremoCara(*cara), muro)), aproximado.ultimo});
}

void DibujoMuro::recuerdaMurosEnfrentados(Point punto) {
    enfrentados.reset();
    if (!ajustes.CambioAutomaticoCara) return;
    static const Filter caras{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}};
    EntityPtr primera;
    for (const Id id : documento.at(punto, 0.0001, caras)) {
        const EntityPtr cara = documento.find(id);
        if (!primera)
            primera = cara;
        else if (EntidadEnlazada(documento, *cara) != primera) {
            enfrentados = {std::get<Line>(primera->shape), std::get<Line>(cara->shape)};
            return;
        }
    }
}

// From a corner of two walls the new one changes to the side on which it goes on from them.
Trazo DibujoMuro::trazo(Point desde, Point hasta) const {
    Trazo pedido{{desde, hasta},
                 ajustes.GruesoParticion,
                 ajustes.ParticionesAEjes ? Lado::Eje : ladoDeCara,
                 recoge,
                 aproximado.desde};
    if (pedido.lado == Lado::Eje || !enfrentados) return pedido;
    const auto suelto = [&](Lado lado) {
        const Line otraCara = MuroSobre(pedido.linea, pedido.grueso, lado).caras[1];
        return CompruebaCambioCara(enfrentados->first, enfrentados->second, otraCara);
    };
    if (suelto(pedido.lado) && !suelto(opuesto(pedido.lado))) pedido.lado = opuesto(pedido.lado);
    return pedido;
}

} // namespace

void DibujaMuro(TForm1 &dibujo) {
    DibujoMuro(dibujo).dialogo();
}
