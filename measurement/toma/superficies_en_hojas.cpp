#include "superficies_en_hojas.h"

#include "document/paper.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "longitud.h"
#include "lugares.h"
#include "recinto_medido.h"
#include "render/renderer.h"
#include "texto_entidad.h"
#include "texto_superficie.h"
#include "tramas/contorno_elegido.h"

#include <functional>
#include <map>
#include <memory>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

const QString ventana = "VENTANA"; // where on the paper it was measured
const QString sala = "SALA";       // the name of the room for which it waits

struct Fila { // one area on the sheet
    Id id;
    Point enPapel, donde; // in the model
    QString nombre{};     // of its room
    bool esperaba = false, cambia = false;
    std::optional<Contorno> antes{}, ahora{};
};

QString nombreDe(const Document &modelo, const std::optional<Contorno> &recinto) {
    return recinto ? medicion::NombreEscrito(modelo, Bordes(*recinto).front()) : QString();
}

// Its room is where it was measured, unless the name has gone from there by which it went before. What the window does
// not show, such as the plan of before the reform, has names of its own.
void sigueAlNombre(Fila &fila, const Document &modelo, const Entity &texto,
                   const std::function<bool(Point)> &enVentana) {
    if (fila.nombre.isEmpty()) return;
    std::vector<Point> rotulos = medicion::DondeSeEscribe(modelo, fila.nombre);
    std::erase_if(rotulos, [&](Point p) { return !enVentana(p); });
    if (std::ranges::any_of(rotulos, [&](Point p) { return Contiene(fila.ahora, p); })) return;
    if (rotulos.empty() && !fila.esperaba && (DiceArea(texto, fila.ahora) || nombreDe(modelo, fila.ahora).isEmpty()))
        return; // it has another one, or none
    fila.cambia = true;
    fila.ahora = rotulos.size() == 1 ? ContornoAlrededor(modelo, rotulos.front()) : std::nullopt;
    if (fila.ahora) fila.donde = EnMedio(fila.ahora->lazos);
}

// The model as the windows of a sheet show it. Its areas mostly share one.
class EnVentanas {
public:
    EnVentanas(const Document &documento, const Layout &hoja) : enHoja(ComoEnHoja(documento, hoja)) {}
    const Document &operator()(const Viewport &vista) {
        auto &modelo = modelos[&vista];
        if (!modelo) modelo.reset(new Document(EnVentana(enHoja, vista))); // not copied once more
        return *modelo;
    }

private:
    Document enHoja;
    std::map<const Viewport *, std::unique_ptr<const Document>> modelos{};
};

std::vector<Fila> leeFilas(const Document &documento, const Layout &hoja, const std::vector<Cambio> &cambios,
                           const Box &zona) {
    const bool conTextos = std::ranges::any_of(cambios, [&](const Cambio &cambio) {
        const Entity &una = cambio.after ? *cambio.after : *cambio.before;
        return (cambio.space == documento.model() && TextoDe(una)) ||
               (cambio.space == hoja.space &&
                una.properties().has(ventana)); // of two for one room the other may be gone
    });
    std::vector<Fila> filas;
    std::optional<EnVentanas> ahora, antes;
    for (const Id id : documento.all({.kinds = {Kind::Text}, .tags = {ventana}, .unseen = true}, hoja.space)) {
        const Entity &texto = documento[id];
        const Point enPapel = std::get<Point>(texto.properties().find(ventana)->value);
        const Property *espera = texto.properties().find(sala);
        const Viewport *vista = viewportAt(documento, hoja.space, enPapel);
        if (!vista) continue;
        Fila fila{id, enPapel, viewportTransform(*vista).inverse()(enPapel)};
        if (espera ? zona.empty() && !conTextos : !zona.contains(fila.donde)) continue;
        if (!ahora) ahora.emplace(documento, hoja);
        const Document &modelo = (*ahora)(*vista);
        const auto dice = LoQueDice(texto, modelo, {fila.donde});
        if (dice) fila.ahora = dice->contorno;
        if (espera) {
            fila.esperaba = fila.cambia = true;
            fila.nombre = espera->text().trimmed();
            if (!dice) fila.ahora = (fila.nombre.isEmpty() ? SalaAlrededor : ContornoAlrededor)(modelo, fila.donde);
        } else if (dice && !conTextos) {
            fila.antes = fila.ahora;
            fila.nombre = nombreDe(modelo, fila.ahora);
        } else {
            if (!antes) antes.emplace(beforeStep(documento, cambios), hoja);
            const Document &estaba = (*antes)(*vista);
            const auto decia = LoQueDice(texto, estaba, {fila.donde});
            if (!decia) continue;
            fila.antes = decia->contorno;
            fila.nombre = nombreDe(estaba, fila.antes);
            fila.cambia = !dice;
            if (!dice) fila.ahora = decia->que(modelo, fila.donde);
        }
        const auto enVentana = [&](Point p) {
            return viewportAt(documento, hoja.space, viewportTransform(*vista)(p)) == vista;
        };
        sigueAlNombre(fila, modelo, texto, enVentana);
        fila.enPapel = viewportTransform(*vista)(fila.donde);
        if (!enVentana(fila.donde)) fila.ahora.reset();
        filas.push_back(std::move(fila));
    }
    return filas;
}

// Another one tells of the same room now, but did not before.
bool hayOtraSala(const Fila &fila, const std::vector<Fila> &filas) {
    return std::ranges::any_of(filas, [&](const Fila &otra) {
        if (&otra == &fila || !otra.ahora || !Contiene(fila.ahora, otra.donde)) return false;
        if (fila.antes && otra.antes) return !Contiene(fila.antes, EnMedio(otra.antes->lazos));
        return fila.nombre.isEmpty() || fila.nombre != otra.nombre;
    });
}

} // namespace

Properties PuntoEnVentana(const Contorno &contorno) {
    Properties punto;
    if (contorno.escala) punto.add(ventana, EnMedio(contorno.lazos), Property::Position);
    return punto;
}

bool DiceArea(const Entity &texto, const std::optional<Contorno> &recinto) {
    const QString &escrito = TextoDe(texto)->string;
    return recinto && ConSuperficie(escrito, Superficie(*recinto)) == escrito;
}
std::optional<Dicho> LoQueDice(const Entity &texto, const Document &documento, std::initializer_list<Point> donde) {
    for (Alrededor *const que : {SalaAlrededor, FiguraAlrededor}) {
        if (que == FiguraAlrededor && Espera(texto) && ParteEnEspera(texto) != esperaFigura) break;
        for (const Point p : donde)
            if (auto contorno = que(documento, p); DiceArea(texto, contorno)) return Dicho{que, std::move(*contorno)};
    }
    return {};
}
bool Contiene(const std::optional<Contorno> &recinto, Point p) {
    return recinto && curves::inside(Bordes(*recinto).front(), p);
}

void SiguenEnHojas(Document &documento, const std::vector<Cambio> &cambios, const Box &zona, SuperficiesAlDia &hecho) {
    const SegunModelo enSuUnidad;
    for (const Layout &hoja : documento.layouts()) {
        if (hoja.space == documento.model()) continue;
        const std::vector<Fila> filas = leeFilas(documento, hoja, cambios, zona);
        for (const Fila &fila : filas) {
            if (!fila.cambia) continue;
            const bool fija = documento.layers()[documento[fila.id].layer].locked;
            const bool vale = fila.ahora && !fija && !hayOtraSala(fila, filas);
            if (vale && !DiceArea(documento[fila.id], fila.ahora))
                ++hecho.nuevas;
            else if (!vale && !fila.esperaba)
                ++hecho.dudosas;
            if (fija) continue;
            documento.change(fila.id, [&](Entity &entidad) {
                QString &texto = entidad.as<Text>()->string;
                if (vale) texto = ConSuperficie(texto, Superficie(*fila.ahora));
                entidad.editProperties([&](Properties &p) {
                    p.removeAll(sala);
                    if (!vale) return p.add(sala, fila.nombre.isEmpty() ? " " : fila.nombre);
                    p.removeAll(ventana);
                    p.add(ventana, fila.enPapel, Property::Position);
                });
            });
        }
    }
}
