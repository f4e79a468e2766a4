// What is measured in a place as a number: so it is known when all is as it was measured, or is so again.
#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "lados.h"
#include "lectura/huecos.h"
#include "nota_lugar.h"
#include "tramas/contorno_elegido.h"

using namespace engine;

namespace medicion {

namespace {

// Sorted, so the order in which the parts were found does not count. The result has digits only,
// which lets a point separate it from the objects.
QString numeroDe(QStringList partes) {
    partes.sort();
    return QString::number(qChecksum(partes.join('|').toUtf8()));
}

QString trazo(const Document &documento, const Entity &una) { // references may depend on it
    const QString &capa = documento.layers()[una.layer].name;
    return QString("%1 %2 %3 %4").arg(capa).arg(una.color).arg(una.linetype).arg(double(una.weight));
}

// On which line or circle a face lies: what parts a wall makes no other one of it.
QString lineaDe(const Shape &cara) {
    const double metros = ajustes.metrosPorUnidad();
    // An arc is told by its radius alone.
    if (const auto *arco = std::get_if<Arc>(&cara)) return EnCentimetros(arco->radius * metros);
    const auto &[inicio, fin] = std::get<Line>(cara);
    // Needs a line with some length; carasYMochetas has dropped the mere points.
    Point rumbo = (fin - inicio) * (1 / distance(inicio, fin));
    // Turned to point right, or up if vertical, so that a face gives the same text whichever way
    // it was drawn.
    if (rumbo.x < -1e-6 || (rumbo.x < 1e-6 && rumbo.y < 0)) rumbo = rumbo * -1;
    // Angle in hundredths of a radian, then signed distance from the origin. With metres as units,
    // a horizontal face at y = 2 gives "0 200".
    return EnCentimetros(std::atan2(rumbo.y, rumbo.x)) + ' ' + EnCentimetros(cross(rumbo, inicio) * metros);
}

// Along the place, whatever parts them there now: a door may have gone on along its wall.
std::vector<Id> carasYMochetas(const Document &documento, const std::vector<Loop> &lazos, bool ocultas) {
    const double metros = ajustes.metrosPorUnidad();
    Filter suyas = CarasTodas;
    suyas.tags.push_back(etiqueta::Mocheta);
    suyas.unseen = ocultas;
    // Kept across all loops, so a face found from two of them is listed once.
    std::map<Id, std::array<bool, 3>> encima; // its ends and its middle
    for (const Loop &lazo : lazos) {
        const Polyline borde{lazo.vertices, true};
        const Box caja = curves::box(borde).grown(Nota::preciso);
        // The loops are in metres but the search is in drawing units.
        const Box aqui(caja.min * (1 / metros), caja.max * (1 / metros));
        for (const Id id : documento.in(aqui, Reach::Crossing, suyas, 0, documento.model())) {
            const Shape &una = documento[id].shape;
            // Start, middle and end, at 0, 0.5 and 1 of the length.
            for (const std::size_t i : {0, 1, 2})
                if (const Point p = curves::pointAt(una, double(i) / 2 * curves::length(una)) * metros;
                    caja.contains(p) && curves::nearest(borde, p)->distance < Nota::preciso)
                    encima[id][i] = true;
        }
    }
    std::vector<Id> todas;
    for (const auto &[id, puntos] : encima) {
        const Entity &una = documento[id];
        const bool larga = curves::length(una.shape) * metros > Nota::preciso; // of a step one face is a mere point
        // A face has to follow the border, so all three points must lie on it; one that only
        // crosses it is left out. A jamb runs across the wall and touches the border with one end.
        if (larga && (EsMocheta(una) ? puntos[0] || puntos[2] : puntos[0] && puntos[1] && puntos[2]))
            todas.push_back(id);
    }
    return todas;
}

// What stands between two jambs, or the first one of them.
const Entity &entre(const Document &documento, const Entity &una, const Entity &otra) {
    // The block may be tied to either jamb, so both are tried. Where no block is found, the
    // opening is represented by the first jamb.
    for (const Entity *mocheta : {&una, &otra})
        for (const Id id : documento.in(documento.box(*mocheta).grown(0.001_m), Reach::Crossing,
                                        {.kinds = {Kind::Insert}, .unseen = true}, 0, documento.model()))
            if (const EntityPtr suya = MochetaDe(documento, *documento[id].as<Insert>());
                suya && suya->id == mocheta->id)
                return documento[id];
    return una;
}

} // namespace

QString EnCentimetros(double metros) {
    // The shift moves the rounding limit from .5 to .363, away from the usual half centimetres:
    // 78.499 and 78.501 both give 79.
    return QString::number(std::lround(metros * 100 + 0.137)); // 78.5 cm is that wherever it stands
}

// Looks for the outline around a point amid the loops and compares areas in square metres. No
// outline, or another area, means no.
bool Cierra(const Document &documento, const std::vector<Loop> &lazos) {
    const auto recinto = ContornoAlrededor(documento, EnMedio(lazos) * (1 / ajustes.metrosPorUnidad()));
    return recinto && std::abs(AreaDe(EnMetros({Lugar::Recinto, Bordes(*recinto)})) - AreaDe(lazos)) <= Nota::preciso;
}

// For partitions the result is one number. For rooms it is a number, a point and the sorted block
// names of the objects, so that ComoSeMidio can compare walls and objects apart. Objects measured
// by themselves have none.
QString HuellaDe(const Document &documento, Lugar::Clase clase, const std::vector<Loop> &lazos) {
    if (clase == Lugar::Objetos) return {};
    const bool deRecinto = clase == Lugar::Recinto;
    const double metros = ajustes.metrosPorUnidad();
    const auto grueso = [&](const Entity &una) { return EnCentimetros(GruesoMuro(documento, una) * metros); };
    QStringList partes, objetos;
    const auto anadeHueco = [&](const Entity &una, const QString &sitio) {
        const Insert *bloque = una.as<Insert>();
        // The thickness comes from the jamb that belongs to the block, or from the entity itself
        // when it is a jamb without one.
        const EntityPtr mocheta = bloque ? MochetaDe(documento, *bloque) : documento.find(una.id);
        partes += trazo(documento, una) + ' ' + (mocheta ? grueso(*mocheta) : QString()) + ' ' +
                  (bloque ? ClaveDescrita(ClaveCarpinteria(documento, *bloque)) : QString()) + ' ' + sitio;
    };
    // A room has a single empty key, which adds up all its faces. A partition is keyed by stroke,
    // thickness and line, so two pieces of 1.20 and 2.00 m on one line count as 320, like the
    // undivided wall.
    std::map<QString, double> muros; // how long each is
    for (const Id id : carasYMochetas(documento, lazos, !deRecinto)) {
        const Entity &una = documento[id];
        if (EsCaraMuro(una))
            muros[deRecinto ? QString() : trazo(documento, una) + ' ' + grueso(una) + '/' + lineaDe(una.shape)] +=
                curves::length(una.shape) * metros;
        else if (const EntityPtr otra = EntidadEnlazada(documento, una); !deRecinto && otra && id < otra->id)
            anadeHueco(entre(documento, una, *otra), {});
    }
    // The line served to group the pieces and is dropped here, after the slash, so a shifted wall
    // gives the same text.
    for (const auto &[muro, largo] : muros) // partitions may move
        partes += muro.section('/', 0, 0) + ' ' + EnCentimetros(largo);
    if (!deRecinto) return numeroDe(partes);
    // Changes the number when the outline no longer closes with the same area.
    if (Cierra(documento, lazos)) partes += "R";
    for (const Loop &lazo : lazos) {
        const Polyline borde{lazo.vertices, true};
        const Huecos huecos = HuecosDeRecinto(
            documento, std::get<Polyline>(curves::transformed(borde, Transform::scale({}, 1 / metros, 1 / metros))));
        // The side of the room is part of the text, so an opening that moves to another side
        // counts as a change.
        for (const Id id : huecos.aberturas)
            anadeHueco(documento[id], LadoDe(borde, documento.box(documento[id]).centre() * metros) +
                                          (std::ranges::count(huecos.pasantes, id) ? " 2" : ""));
        for (const Id id : huecos.objetos)
            if (const Entity &objeto = documento[id]; !objeto.properties().has(Nota::deMarca))
                objetos += QUrl::toPercentEncoding(documento.blocks()[objeto.as<Insert>()->block].name);
    }
    objetos.sort();
    return numeroDe(partes) + '.' + objetos.join(',');
}

// Null when there is no such note. The pointer leads into the list of NotasDe and serves only
// while that list stays as it is.
const Nota *NotaDe(const Document &documento, Lugar::Clase clase, std::int32_t marca) {
    const std::vector<Nota> &notas = NotasDe(documento);
    const auto suya = std::ranges::find_if(notas, [&](const Nota &n) { return n.es(clase) && n.marca() == marca; });
    return suya == notas.end() ? nullptr : &*suya;
}

Sigue ComoSeMidio(const Document &documento, const Nota &escrita) {
    const QString antes = escrita.huella(); // older drawings have none
    if (antes.isEmpty()) return {};
    const bool deRecinto = escrita.es(Lugar::Recinto);
    const QString ahora =
        HuellaDe(documento, deRecinto ? Lugar::Recinto : Lugar::Particiones, SinLoSuelto(escrita.lazos, deRecinto));
    return {.muros = ahora.section('.', 0, 0) == antes.section('.', 0, 0), .todo = ahora == antes};
}

// Puts a dash in place of the number, which no computed one can equal, so the walls count as
// changed from then on. The objects after the point are kept: "4711.silla" becomes "-.silla".
void OlvidaHuella(Document &documento, const std::vector<std::int32_t> &marcas) {
    if (marcas.empty()) return;
    CambiaNotas(documento, [&](Nota &escrita) {
        // Notes without a number stay as they are, for there is nothing to forget.
        if (escrita.huella().isEmpty() || !std::ranges::count(marcas, escrita.marca())) return false;
        escrita.sennas.replace(escrita.linde() + '.' + escrita.huella(),
                               escrita.linde() + ".-." + escrita.huella().section('.', 1));
        return true;
    });
}

} // namespace medicion
