/*
 * Finds rooms by walking the faces of walls: each face is cut where others cross it, and an
 * outline is asked for at the middle of each stretch. RecintosDe takes an outline once however
 * many faces lead to it, and RecintosNuevos feeds it the faces that the earlier plan lacks.
 * QuitaAjenos then drops rooms that do not go on from a given earlier one, by the area they share
 * and by the ids of faces found in both plans. The plans are only read.
 */
#include "tramas/recinto_seguido.h"

#include "capa_oculta.h"
#include "cara.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "muros.h"

using namespace engine;

std::vector<Point> MediosDe(const Document &documento, Id cara) {
    const Shape &forma = documento[cara].shape;
    // The ends count as cuts: crossings at 3 and 7 on a face of length 10 give 0, 3, 7, 10, and so
    // the middles 1.5, 5 and 8.5.
    std::vector<double> cortes{0, curves::length(forma)};
    for (const Id otra : documento.in(documento.box(documento[cara]), Reach::Crossing, CarasTodas))
        if (otra != cara)
            for (const Point corte : curves::intersections(forma, documento[otra].shape))
                cortes.push_back(curves::nearest(forma, corte)->along);
    std::ranges::sort(cortes);
    std::vector<Point> medios;
    for (std::size_t i = 1; i < cortes.size(); ++i)
        if (cortes[i] - cortes[i - 1] > Roce())
            medios.push_back(curves::pointAt(forma, (cortes[i - 1] + cortes[i]) / 2));
    return medios;
}

std::vector<Id> CarasAlrededor(const Document &documento, const Pieza &recinto) {
    std::vector<Id> caras = documento.in(recinto.caja.grown(Roce()), Reach::Crossing, CarasTodas);
    std::erase_if(caras, [&](Id cara) {
        // A long face may pass several rooms and have its own middle at another one, so a miss
        // here still needs the costlier test of each stretch.
        return !recinto.pasaPor(curves::middle(documento[cara].shape)) && // told at once for most of them
               std::ranges::none_of(MediosDe(documento, cara), [&](Point p) { return recinto.pasaPor(p); });
    });
    return caras;
}

std::optional<Contorno> RecintoJunto(const Document &documento, Id cara, Point aqui) {
    const Point rumbo = RumboEn(*CaraDe(documento[cara].shape), aqui);
    auto hallado = ContornoElegido(documento, cara, aqui);
    if (!hallado || hallado->porFuera) return hallado;
    const Pieza borde(hallado->lazos.front());
    const Point aparte = Point{-rumbo.y, rumbo.x} * (2 * Roce());
    // Looks just off the face on both sides, but only the side within the outline counts; an
    // outline from outside has been returned before this.
    for (const Point p : {aqui + aparte, aqui - aparte})
        if (borde.tiene(p) && MuroEnPunto(documento, p)) return {};
    return hallado;
}

std::vector<Contorno> RecintosDe(const Document &documento, const std::vector<Id> &caras, bool porFuera) {
    std::vector<Contorno> son;
    std::vector<Pieza> vistos; // also what is not wanted: all the faces of an open room lead to the same outline
    for (const Id cara : caras) {
        const EntityPtr una = documento.find(cara);
        if (!una || !EsCaraMuro(*una) || !EntidadEnlazada(documento, *una)) continue;
        if (EstaOculta(documento.layers()[una->layer])) continue; // in this plan it has gone
        for (const Point aqui : MediosDe(documento, cara)) {
            if (std::ranges::any_of(vistos, [&](const Pieza &uno) { return uno.pasaPor(aqui); })) continue;
            auto hallado = RecintoJunto(documento, cara, aqui);
            if (!hallado) continue;
            vistos.emplace_back(hallado->lazos.front());
            if (hallado->porFuera == porFuera) son.push_back(std::move(*hallado)); // else open now
        }
    }
    return son;
}

std::vector<Contorno> RecintosNuevos(const Document &documento, const Box &alli, const Document &antes) {
    std::vector<Id> caras = documento.in(alli, Reach::Crossing, CarasTodas);
    std::erase_if(caras, [&](Id cara) { return !!antes.find(cara); });
    return RecintosDe(documento, caras);
}

double AreaDe(const Contorno &recinto) {
    return curves::area(Pieza(recinto.lazos.front()).borde);
}

double AreaComun(const Contorno &recinto, const Loop &otro) {
    // Both areas less what the two cover together: 12 and 10 that cover 16 share 6.
    return AreaDe(recinto) + curves::area(Pieza(otro).borde) -
           curves::area(curves::visible(std::array{recinto.lazos.front(), otro}, Roce()));
}

void QuitaAjenos(std::vector<Contorno> &recintos, const Pieza &era, const Document &antes, const Document &ahora) {
    const double entera = curves::area(era.borde);
    if (recintos.size() > 1)
        std::erase_if(recintos, [&](const Contorno &uno) {
            const double suya = AreaComun(uno, era.lazo);
            // With 50 before, a room of 40 that shares 15 goes (under 20 and under 47.5), while
            // one of 200 that shares 48 stays. A single room is not put to this test.
            return suya < 0.5 * AreaDe(uno) && suya < 0.95 * entera;
        });
    std::erase_if(recintos, [&](const Contorno &uno) {
        if (AreaComun(uno, era.lazo) > 0.5 * std::min(AreaDe(uno), entera)) return false;
        const auto estaba = ContornoAlrededor(antes, EnMedio(uno.lazos));
        if (!estaba || AreaComun(uno, estaba->lazos.front()) <= 0.5 * AreaDe(*estaba)) return false;
        const std::vector<Id> caras = CarasAlrededor(ahora, Pieza(uno.lazos.front()));
        const auto deEl = [&](const Pieza &recinto) {
            const std::vector<Id> suyas = CarasAlrededor(antes, recinto);
            return std::ranges::count_if(caras, [&](Id cara) { return std::ranges::count(suyas, cara) > 0; });
        };
        // Faces are counted by id, and on a tie the room is taken for the neighbour's and dropped.
        return deEl(era) <= deEl(Pieza(estaba->lazos.front())); // else it has moved there with its walls
    });
}
