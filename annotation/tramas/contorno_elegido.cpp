#include "tramas/contorno_elegido.h"

#include "ajustes.h"
#include "avisos.h"
#include "capa_oculta.h"
#include "cara.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "document/paper.h"
#include "elementos_activos.h"
#include "espera.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/plano_ajeno.h"
#include "lectura/recinto.h"
#include "muros.h"
#include "ocultos.h"
#include "poligono.h"
#include "render/renderer.h"
#include "segnales.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <unordered_set>

using namespace engine;

namespace {

bool esMuro(const Entity &entidad, bool mochetas) {
    return EsCaraMuro(entidad) || (mochetas && EsMocheta(entidad));
}

// Smooth figures, which no line parts exactly.
std::optional<Polyline> lisaAlrededor(const Document &documento, Point punto) {
    const Box rayo(punto, punto + Point{1e4 / MetrosPorUnidad(), 0});
    std::optional<Polyline> menor;
    for (const Id id : documento.in(rayo, Reach::Crossing, {.kinds = {Kind::Polyline, Kind::Ellipse}})) {
        const Shape &forma = documento[id].shape;
        const auto *linea = std::get_if<Polyline>(&forma);
        if ((linea && !linea->smooth) || !curves::isClosed(forma) || !curves::inside(forma, punto)) continue;
        const Polyline figura = linea ? *linea : *ContornoDeFigura(forma);
        if (!menor || curves::area(figura) < curves::area(*menor)) menor = figura;
    }
    return menor;
}

// An axis, say, which runs from wall to wall and beyond: it parts no room.
bool atraviesa(const Entity &entidad, const Recinto &sala) {
    if ((entidad.kind() != Kind::Line && entidad.kind() != Kind::Arc) || esMuro(entidad, true)) return false;
    return std::ranges::none_of(std::array{curves::start(entidad.shape), curves::end(entidad.shape)}, [&](Point p) {
        return curves::inside(sala.borde, p) || curves::nearest(sala.borde, p)->distance < Rendija();
    });
}

Contorno contornoDe(const Recinto &recinto) {
    Contorno contorno{.lazos = {Lazo(recinto.borde)},
                      .ejes = recinto.ejes,
                      .conLineas = recinto.conLineas,
                      .porFuera = recinto.porFuera};
    for (const Polyline &isla : recinto.islas)
        contorno.lazos.emplace_back(Lazo(isla)).cutOut = true;
    return contorno;
}

// A hatch may fill other rooms, too, as when a wall has divided the one that it filled.
void soloAqui(std::vector<Loop> &trama, const Polyline &sala, Point punto) {
    std::erase_if(trama, [&](const Loop &lazo) {
        return !lazo.cutOut && !curves::inside(Polyline{lazo.vertices, true, lazo.smooth}, punto) &&
               std::ranges::none_of(lazo.vertices, [&](const Vertex &v) { return curves::inside(sala, v.at); });
    });
}

} // namespace

Loop Lazo(const Polyline &contorno) {
    if (contorno.smooth && !contorno.closed) { // closed as it is drawn: with a corner there
        Loop lazo;
        for (const Point &punto : curves::sample(contorno, 1e-5 * curves::length(contorno)))
            lazo.vertices.push_back({punto});
        return lazo;
    }
    return {.vertices = contorno.vertices, .smooth = contorno.smooth};
}

double Superficie(const Contorno &contorno) {
    if (contorno.trama) return SuperficieTrama(contorno.lazos);
    const std::vector<Polyline> bordes = Bordes(contorno);
    double superficie = 0;
    for (std::size_t i = 0; i < bordes.size(); ++i)
        superficie += curves::area(bordes[i]) * (contorno.lazos[i].cutOut ? -1 : 1);
    return superficie;
}

std::vector<Polyline> Bordes(const Contorno &contorno) {
    std::vector<Polyline> bordes;
    for (const Loop &lazo : contorno.lazos)
        bordes.push_back({.vertices = lazo.vertices, .closed = true, .smooth = lazo.smooth});
    return bordes;
}

std::optional<Contorno> ContornoElegido(const Document &documento, Id lado, Point junto) {
    const EntityPtr entidad = documento.find(lado);
    if (!entidad) return {};
    if (const auto *trama = entidad->as<Hatch>()) return Contorno{trama->loops, lado};
    if (const auto recinto = RecintoDe(documento, lado, junto)) return contornoDe(*recinto);
    const auto *polilinea = entidad->as<Polyline>();
    auto contorno = polilinea ? *polilinea : ContornoDeFigura(entidad->shape);
    if (!contorno) return {};
    Contorno cerrado{{Lazo(*contorno)}};
    return Superficie(cerrado) > 0 ? std::optional(cerrado) : std::nullopt;
}

std::optional<Contorno> SalaAlrededor(const Document &documento, Point punto) {
    const auto recinto = RecintoEn(documento, punto, Lindes::Muros);
    return recinto ? std::optional(contornoDe(*recinto)) : std::nullopt;
}

std::optional<Contorno> FiguraAlrededor(const Document &documento, Point punto) {
    const auto recinto = RecintoEn(documento, punto, Lindes::Todo);
    const auto figura = lisaAlrededor(documento, punto);
    if (figura && (!recinto || curves::area(*figura) < curves::area(recinto->borde)))
        return Contorno{.lazos = {Lazo(*figura)}, .conLineas = true};
    return recinto ? std::optional(contornoDe(*recinto)) : std::nullopt;
}

std::optional<Contorno> ContornoAlrededor(const Document &documento, Point punto) {
    const auto sala = SalaAlrededor(documento, punto);
    return sala ? sala : FiguraAlrededor(documento, punto);
}

Document ConLoOculto(const Document &documento) {
    Document entero(documento);
    const WithoutUndo callado(entero);
    for (const Layer &capa : documento.layers())
        if (capa.frozen) entero.change(capa.id, [](Layer &suya) { suya.frozen = false; });
    return entero;
}

Document EnVentana(const Document &documento, const Viewport &ventana) {
    Document modelo(documento);
    const WithoutUndo callado(modelo);
    for (const Layout &hoja : documento.layouts())
        if (hoja.space == documento.model()) modelo.activate(hoja.id);
    for (const LayerId capa : *ventana.frozen)
        if (documento.layers().find(capa)) modelo.change(capa, [](Layer &suya) { suya.frozen = true; });
    return modelo;
}

namespace {

// The rooms of the model, as the windows of a sheet show them.
class PorVentanas {
public:
    explicit PorVentanas(const Document &d) : documento(d) {}
    std::optional<Contorno> operator()(Point punto) {
        const Viewport *aqui = viewportAt(documento, documento.space(), punto);
        if (!aqui) return {};
        if (aqui != ventana) abre(*aqui);
        const SegunModelo enSuUnidad;
        const Transform enPapel = viewportTransform(*aqui);
        auto hallado = ContornoAlrededor(*modelo, enPapel.inverse()(punto));
        if (!hallado) return {};
        for (Loop &lazo : hallado->lazos)
            for (Vertex &vertice : lazo.vertices)
                vertice.at = enPapel(vertice.at);
        hallado->escala = aqui->scale;
        return hallado;
    }

private:
    void abre(const Viewport &otra) {
        ventana = &otra;
        modelo = std::make_unique<Document>(EnVentana(documento, otra));
    }
    const Document &documento;
    const Viewport *ventana = nullptr;
    std::unique_ptr<Document> modelo;
};

} // namespace

std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra, EnTrama cuenta) {
    const Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    PorVentanas porVentanas(documento);
    const auto contorno = [&](Point punto) -> std::optional<Contorno> {
        if (auto visto = porVentanas(punto)) return visto;
        std::optional<Contorno> trama;
        const auto sala = RecintoEn(documento, punto, Lindes::Muros);
        for (const Id id : vista.at(punto)) { // a wall may lie below furniture
            if (sala ? atraviesa(documento[id], *sala) : EsPuerta(documento, documento[id])) continue;
            auto hallado = ContornoElegido(documento, id, punto);
            if (!hallado) continue;
            if (hallado->trama && sala) soloAqui(hallado->lazos, sala->borde, punto);
            const auto esSuelo = [&](const Loop &lazo) { // also around a bar that is cut out of it
                return !lazo.cutOut && sala &&
                       curves::area(Polyline{lazo.vertices, true, lazo.smooth}) > 0.999 * curves::area(sala->borde);
            };
            const bool paredes =
                cuenta == EnTrama::Paredes || (cuenta == EnTrama::EllaSiParte &&
                                               (Espera(documento[id]) || std::ranges::any_of(hallado->lazos, esSuelo)));
            if (!hallado->trama || !paredes) return hallado;
            if (!trama) trama = std::move(hallado);
        }
        auto hallado = sala ? contornoDe(*sala) : ContornoAlrededor(documento, punto);
        return hallado ? hallado : trama;
    };
    const auto antes = [&](Point punto) {
        auto hallado = contorno(punto);
        return hallado ? muestra(std::move(*hallado)) : std::vector<Entity>();
    };
    const auto elegido = vista.askPoint(
        {.prompt = textos::IndiqueLineaPerimetro, .band = Band::None, .preview = antes, .snaps = 0, .straight = false});
    if (!elegido) return {};
    auto hallado = contorno(*elegido);
    if (!hallado) FIni->AnadeHistorial(textos::NadaSeCierra);
    if (hallado && hallado->ejes)
        FIni->AnadeHistorial(Traduce("Líneas que cruzan el recinto y no lo parten:") + ' ' +
                             QString::number(hallado->ejes));
    return hallado ? hallado : Contorno{};
}

// A gap is taken with the walls on both sides of it: the window round a house takes a jamb of the next one's door, too,
// and what is new in an old wall has its jambs on another layer than that. Where its door is taken, one wall will do.
static bool faltaSuMuro(const Document &documento, const std::vector<EntityPtr> &ocultas, const Entity &mocheta,
                        const std::unordered_set<Id> &elegidas, bool conPuerta) {
    const EntityPtr enfrente = EntidadEnlazada(documento, mocheta);
    if (!enfrente) return false;
    const auto acaban = [&](Point p, Point hueco) { // not what fills the gap
        std::vector<Id> caras;
        const auto mira = [&](const Entity &cara) {
            const auto fin = ExtremoEnPunto(p, cara);
            if (fin && dot(RumboEn(*CaraDe(cara.shape), p), hueco) * (*fin ? -1 : 1) < cerca) caras.push_back(cara.id);
        };
        for (const Id id : documento.at(p, cerca, CarasTodas))
            mira(documento[id]);
        for (const EntityPtr &oculta : ocultas)
            mira(*oculta);
        return caras;
    };
    bool falta = false, hay = false, queda = false;
    for (const auto &[una, otra] : {std::pair(&mocheta, enfrente.get()), {enfrente.get(), &mocheta}}) {
        const Point hueco = curves::start(otra->shape) - curves::start(una->shape);
        const std::vector<Id> alFinal = acaban(curves::end(una->shape), hueco);
        std::vector<Id> suyas;
        std::ranges::copy_if(acaban(curves::start(una->shape), hueco), std::back_inserter(suyas), [&](Id id) {
            const EntityPtr cara = EntidadEnlazada(documento, documento[id]);
            return cara && std::ranges::count(alFinal, cara->id);
        });
        // Also one of which the opening has left nothing, at the end of another.
        const bool aqui = std::ranges::any_of(suyas, [&](Id id) { return elegidas.contains(id); });
        hay |= aqui;
        if (aqui) continue;
        falta |= !suyas.empty();
        queda |= std::ranges::any_of(suyas, [&](Id id) {
            const Layer &capa = documento.layers()[documento[id].layer];
            return capa.locked || EstaOculta(capa);
        });
    }
    return falta && (queda || !(hay && conPuerta));
}

// What stands in the selected walls is found there. The others' may be hidden or locked.
static std::vector<std::pair<Id, Polyline>> sinSuMuro(const Document &documento, std::span<const Id> carpinterias,
                                                      const std::vector<Id> &muros) {
    std::vector<std::pair<Id, Polyline>> sueltas;
    if (carpinterias.empty()) return sueltas;
    Document todo(documento);
    const WithoutUndo callado(todo);
    for (const Layer &capa : documento.layers())
        todo.change(capa.id, [](Layer &suya) { suya.frozen = suya.off = suya.locked = false; });
    for (const Id id : carpinterias) {
        const auto [una, otra] = MochetasDe(todo, *todo[id].as<Insert>());
        if (!otra || std::ranges::count(muros, una->id)) continue;
        const auto hueco = PartesDe(todo, std::array{una->id, otra->id}).partes;
        if (!hueco.empty()) sueltas.emplace_back(id, hueco.front().contorno); // in a wrong unit it may be too small
    }
    return sueltas;
}

// A window that ends in the party wall meets the front of the next house only there, where one of its faces goes on.
static bool soloEnEncuentro(const Document &documento, Id id, std::span<const Point> ventana) {
    const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
    const Line *cara = documento[id].as<Line>(), *enfrente = otra ? otra->as<Line>() : nullptr;
    if (!cara || !enfrente || !EsCaraMuro(documento[id]) || curves::length(*cara) < cerca) return false;
    const auto frente = [&](Point p) { return curves::nearest(*cara, p)->point; };
    const Line suya{frente(enfrente->start), frente(enfrente->end)};
    const Polyline borde = curves::ring(ventana);
    return curves::length(suya) > cerca && !curves::inside(borde, suya.start) && !curves::inside(borde, suya.end) &&
           curves::intersections(borde, suya).empty();
}

std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo, bool mochetas) {
    Document &documento = dibujo.documento();
    DrawingView &vista = *dibujo.MotorDibujo;
    Filter muros = SelectionPrompt::unlocked();
    muros.tags = {etiqueta::Muro, etiqueta::MuroCurvo};
    if (mochetas) {
        muros.tags.insert(muros.tags.end(), {etiqueta::Mocheta, etiqueta::MochetaCurva, etiqueta::CarpinteriaUsuario});
        muros.blocks = PrefijosCarpinteria();
    }
    std::vector<Id> elegidos = vista.grips(); // selected before
    vista.setGrips({});
    const auto esCarpinteria = [&](Id id) { return EsCarpinteria(ClaseDe(documento, documento[id])); };
    std::erase_if(elegidos,
                  [&](Id id) { return !esMuro(documento[id], mochetas) && !(mochetas && esCarpinteria(id)); });
    elegidos = vista
                   .askSelection({.prompt = textos::SeleccioneEntidades,
                                  .filter = muros,
                                  .start = elegidos,
                                  .known = !elegidos.empty(),
                                  .linked = [&](Id id) { return Acompanantes(documento, id); },
                                  .spared =
                                      [&](Id id, std::span<const Point> ventana) {
                                          return soloEnEncuentro(documento, id, ventana);
                                      }})
                   .value_or(std::vector<Id>());
    if (elegidos.empty()) return {};
    const std::unordered_set<Id> elegidas(elegidos.begin(), elegidos.end());
    for (std::size_t i = 0, hasta = elegidos.size(); i < hasta; ++i) { // a wall picked piece by piece has its gaps, too
        if (!mochetas || !EsCaraMuro(documento[elegidos[i]])) continue;
        for (const Point fin : ExtremosCara(documento[elegidos[i]]))
            for (const Id id : documento.at(fin, cerca, {.tags = {etiqueta::Mocheta}, .locked = false}))
                for (const Id otra : Acompanantes(documento, id))
                    elegidos.insert(elegidos.end(), {id, otra});
    }
    if (std::ranges::any_of(elegidos, [&](Id id) { return !EsMocheta(documento[id]); })) {
        const std::vector<EntityPtr> ocultas = CarasOcultas(documento);
        std::unordered_set<Id> conPuerta;
        for (const Id id : elegidos)
            if (esCarpinteria(id))
                for (const EntityPtr &mocheta : MochetasDe(documento, *documento[id].as<Insert>()))
                    if (mocheta) conPuerta.insert(mocheta->id);
        std::erase_if(elegidos, [&](Id id) {
            return EsMocheta(documento[id]) &&
                   faltaSuMuro(documento, ocultas, documento[id], elegidas, conPuerta.contains(id));
        });
    }

    const auto carpinterias = std::ranges::stable_partition(elegidos, std::not_fn(esCarpinteria));
    const std::vector<Id> enMuros(elegidos.begin(), carpinterias.begin());

    PartesMuros partes = PartesDe(documento, enMuros);
    partes.sueltas = sinSuMuro(documento, carpinterias, enMuros);
    std::vector<Id> sinGrueso = partes.sinPareja;
    for (const ParteMuro &parte : partes.partes)
        if (parte.grueso < cerca) sinGrueso.insert(sinGrueso.end(), parte.caras.begin(), parte.caras.end());
    if (sinGrueso.empty()) return partes;
    std::vector<Point> puntas;
    for (const Id id : sinGrueso)
        puntas.insert(puntas.end(), {curves::start(documento[id].shape), curves::end(documento[id].shape)});
    ColocaSegnales(documento, puntas);
    Avisa(partes.sinPareja.empty() ? textos::Grueso0 : textos::LineaConProblemas);
    return partes.sinPareja.empty() ? partes : PartesMuros();
}

std::vector<Entity> Borde(Contorno contorno) {
    std::vector<Entity> lineas;
    for (Polyline &borde : Bordes(contorno))
        lineas.push_back({.weight = 1, .shape = std::move(borde)});
    return lineas;
}

std::vector<Entity> Rayado(Contorno contorno, Color color) {
    return {{.shape = Hatch{std::move(contorno.lazos), Fill{.kind = Fill::Slash, .color = color}}}};
}

std::optional<Contorno> PidePuntos(TForm1 &dibujo) {
    const auto poligono = PidePoligonoSegnales(dibujo);
    if (!poligono) return {};
    Contorno contorno{{Lazo(*poligono)}};
    const Document &documento = dibujo.documento();
    const auto ventana = [&](const Vertex &v) { return viewportAt(documento, documento.space(), v.at); };
    if (const Viewport *una = ventana(poligono->vertices.front());
        una && std::ranges::all_of(poligono->vertices, [&](const Vertex &v) { return ventana(v) == una; }))
        contorno.escala = una->scale;
    return contorno;
}
