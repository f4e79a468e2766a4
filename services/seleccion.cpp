#include "seleccion.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

SinOrto::SinOrto(Document &d) : document(d), before(d.settings().ortho) {
    change(false);
}
SinOrto::~SinOrto() {
    change(before);
}
void SinOrto::change(bool ortho) const {
    document.changeSettings([&](Settings &s) { s.ortho = ortho; });
}

bool ConTecla(const DrawingView &view, Qt::KeyboardModifier key) {
    return !view.typed() && view.modifiers() & key;
}

std::vector<Id> Acompanantes(const Document &document, Id id) {
    const EntityPtr entity = document.find(id), partner = entity ? EntidadEnlazada(document, *entity) : nullptr;
    return partner ? std::vector{partner->id} : std::vector<Id>{};
}

std::vector<Id> SeleccionaEntidades(DrawingView &view, const QString &prompt) {
    Document &document = view.document();
    const std::vector<Id> grips = view.grips(); // selected before the command
    if (!grips.empty()) view.setGrips({});
    SelectionPrompt how{.prompt = prompt, .start = grips, .known = !grips.empty(), .single = SeleccionaUna};
    if (SeleccionaUna && prompt == textos::SeleccioneEntidades) how.prompt = textos::SeleccioneEntidad;
    how.linked = [&](Id id) { return Acompanantes(document, id); };
    const auto answer = view.askSelection(how);
    if (answer && !view.grips().empty()) view.setGrips({}); // "Seleccionar todo" has set them meanwhile
    std::vector<Id> chosen = answer.value_or(std::vector<Id>{});
    LimpiaEnlaces(document, chosen);
    return AgrupaEnlazados(document, chosen);
}

std::vector<Id> SeleccionaSinSoltar(DrawingView &view) {
    const std::vector<Id> grips = view.grips();
    std::vector<Id> chosen = SeleccionaEntidades(view);
    view.setGrips(grips);
    return chosen;
}

void QuitaVentanas(const Document &document, std::vector<Id> &ids) {
    std::vector<Id> windows = document.all({.kinds = {Kind::Viewport}});
    for (std::size_t i = windows.size(); i-- > 0;)
        windows.push_back(document[windows[i]].as<Viewport>()->outline);
    std::erase_if(ids, [&](Id id) { return std::ranges::count(windows, id) > 0; });
}

std::optional<Point> PideBase(DrawingView &view, std::span<const Id> ids, const QString &prompt) {
    view.setHighlight(ids);
    const auto base = view.askPoint({.prompt = prompt});
    view.setHighlight({});
    return base;
}

std::optional<Picked> PideEntidad(DrawingView &view, const QString &prompt, const Filter &filter) {
    return view.askEntity({.prompt = prompt, .filter = filter});
}

Id PideEntidadNoMocheta(const DrawingView &view, Point at, Kind kind) {
    const Document &document = view.document();
    for (const Id id : document.at(at, Apertura(view), {.kinds = {kind}, .locked = false}))
        if (!EsMocheta(document[id])) return id;
    return {};
}

std::optional<LineaElegida> PideLinea(DrawingView &view, const QString &prompt, const std::vector<Id> &except) {
    const auto picked = PideEntidad(view, prompt, {.kinds = {Kind::Line}, .except = except});
    if (!picked) return {};
    Id id = picked->id;
    if (EsMocheta(view.document()[id])) id = PideEntidadNoMocheta(view, picked->at, Kind::Line);
    if (!id) return {};
    return LineaElegida{std::get<Line>(view.document()[id].shape), picked->at, id};
}

std::optional<std::pair<LineaElegida, LineaElegida>> PideParLineas(DrawingView &view) {
    const auto first = PideLinea(view, textos::IndiquePrimeraLinea);
    if (!first) return {};
    view.setHighlight(std::array{first->id});
    const auto second = PideLinea(view, textos::IndiqueSegundaLinea);
    view.setHighlight({});
    if (!second || !view.document().find(first->id)) return {}; // an undo took it back
    return std::pair{*first, *second};
}

std::optional<std::pair<Point, Point>> PideDosPuntos(DrawingView &view) {
    const std::optional<Point> first = view.askPoint({.prompt = textos::DelPunto});
    if (!first) return {};
    const std::optional<Point> second = view.askPoint({.prompt = textos::AlPunto, .from = first, .toMarker = true});
    if (!second) return {};
    return std::pair{*first, *second};
}

std::optional<std::pair<Point, Point>> PideEsquinas(DrawingView &view, Band band) {
    // A corner that jumps to an entity beside the window would take it in.
    const auto snaps = band == Band::Window ? std::optional<std::uint32_t>(0) : std::nullopt;
    const std::optional<Point> first = view.askPoint({.prompt = textos::IndiquePrimeraEsquina, .snaps = snaps});
    if (!first) return {};
    const std::optional<Point> second = view.askPoint(
        {.prompt = textos::IndiqueSegundaEsquina, .from = *first, .band = band, .snaps = snaps, .straight = false});
    if (!second) return {};
    return std::pair{*first, *second};
}

std::optional<DosLineas> PideDosLineas(DrawingView &view) {
    const Filter lines{.kinds = {Kind::Line}};
    const auto first = PideEntidad(view, textos::PrimerPuntoAngulo, lines);
    if (!first) return {};
    view.setHighlight(std::array{first->id});
    const auto second = PideEntidad(view, textos::SegundoPuntoAngulo, lines);
    view.setHighlight({});
    if (!second || !view.document().find(first->id)) return {}; // an undo took it back
    const Line a = *view.document()[first->id].as<Line>(), b = *view.document()[second->id].as<Line>();
    const std::optional<Point> vertex = curves::lineIntersection(a.start, a.end, b.start, b.end);
    const auto onArm = [&](const Line &line, Point picked) { // a line that runs through the vertex has two
        const bool passes = vertex && !MismoPunto(line.start, *vertex) && !MismoPunto(line.end, *vertex) &&
                            dot(line.start - *vertex, line.end - *vertex) < 0;
        if (!passes) return midpoint(line.start, line.end);
        return midpoint(*vertex, dot(line.end - *vertex, picked - *vertex) > 0 ? line.end : line.start);
    };
    return DosLineas{vertex, onArm(a, first->at), onArm(b, second->at)};
}

std::optional<double> PideAnguloEnPantalla(DrawingView &view) {
    const SinOrto free(view.document());
    return view.askAngle({.prompt = textos::Angulo + textos::DelPunto, .second = textos::Angulo + textos::AlPunto});
}

double Apertura(const DrawingView &view) {
    return ajustes.DimensionAproximacion * view.pixelSize();
}

bool PuntoEnTramoConApertura(const DrawingView &view, Point a, Point b, Point c) {
    return PuntoEnSegmento(a, b, c, Apertura(view));
}
