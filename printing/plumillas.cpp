// Tables of pens.
#include "plumillas.h"

#include "bloques.h"
#include "tabla_enteros.h"

#include <QtEndian>

using namespace engine;

// dibujo must lie between 0 and 255, or at() throws. A stored 0 or 300 for colour 3 gives 3.
int Plumillas::color(int dibujo) const {
    const int color = colores.at(dibujo);
    return color >= 1 && color <= 255 ? color : dibujo;
}

int Plumillas::grosor(int dibujo) const {
    const int grosor = grosores.at(dibujo);
    return grosor >= 1 && grosor <= maximo ? grosor : 10;
}

bool LeePlumillas(Plumillas &plumillas, const QByteArray &bytes) {
    // Just the 512 numbers of four bytes are checked; what follows them is ignored. The smaller
    // length is needed because first() must not be asked for more than there is.
    if (!EsTablaEnteros(bytes.first(std::min<qsizetype>(bytes.size(), 2048)))) return false;
    // A number is read when all its four bytes are there. A file of 1030 bytes gives 257: the 256
    // colours and the first width.
    for (qsizetype i = 0; i < 512 && 4 * (i + 1) <= bytes.size(); ++i)
        (i < 256 ? plumillas.colores : plumillas.grosores)[i % 256] =
            qFromLittleEndian<std::int32_t>(bytes.data() + 4 * i);
    return true;
}

QByteArray BytesPlumillas(const Plumillas &plumillas) {
    // Both halves of 1024 bytes are filled below, so nothing stays uninitialised.
    QByteArray bytes(2048, Qt::Uninitialized);
    qToLittleEndian<std::int32_t>(plumillas.colores.data(), 256, bytes.data());
    qToLittleEndian<std::int32_t>(plumillas.grosores.data(), 256, bytes.data() + 1024);
    return bytes;
}

std::set<int> SalvaColores(const Document &documento) {
    std::array<bool, 256> usado{};
    const auto usa = [&](int color) {
        // Values outside 1 to 255 have no pen of their own and would also fall outside the array.
        if (color > 0 && color < 256) usado[color] = true;
    };
    for (int basico = 1; basico <= 7; ++basico)
        usa(basico);
    for (const Layer &capa : documento.layers())
        usa(capa.color);
    for (const SpaceId espacio : Espacios(documento))
        for (const EntityPtr &entidad : documento.entities(espacio)) {
            // Null for a shape that can't have a fill; the fill itself may be empty too, hence
            // both tests.
            const Rare<Fill> *relleno = fillOf(entidad->shape);
            if (relleno && *relleno && (*relleno)->mask) continue; // hides what lies below, and never prints
            usa(entidad->color);
            if (relleno && *relleno) {
                usa((*relleno)->color);
                usa((*relleno)->second);
            }
        }
    for (const DimensionStyle &estilo : documento.dimensionStyles())
        for (const Color color : {estilo.lineColor, estilo.extensionColor, estilo.textColor})
            usa(color);
    std::set<int> colores;
    for (int color = 1; color < 256; ++color)
        if (usado[color]) colores.insert(color);
    return colores;
}

Pens PlumasImpresion(const Plumillas &plumillas, const Palette &paleta, const std::optional<std::set<int>> &mostrados) {
    Pens plumas;
    for (int i = 1; i < 256; ++i) {
        const int color = plumillas.color(i);
        plumas.width[i] = float(plumillas.grosor(i) / 100.);
        // The test is on the printer's colour: a drawing colour 3 that is mapped to 7 also comes
        // out black. The filter below goes by the drawing's colour.
        plumas.color[i] = color == 7 ? 0 : paleta[color];
        if (mostrados && !mostrados->contains(i)) plumas.color[i] = 0xFFFFFF;
    }
    return plumas;
}
