#include "lugares.h"

#include "ajustes.h"
#include "geometry/curves.h"

using namespace engine;

namespace medicion {

namespace {

const QString nota = "MEDIDO"; // on the drawing, one for each place: "R 123|0 0 4.5 0 4.5 3|…", in metres
constexpr double preciso = 0.01;

QString sennas(const Lugar &lugar, std::int32_t marca) {
    return QChar(lugar.clase) + (' ' + QString::number(marca));
}

std::vector<Loop> enMetros(const Lugar &lugar) {
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Loop> lazos;
    for (const Polyline &borde : lugar.bordes) {
        Loop &lazo = lazos.emplace_back();
        for (const Point punto : curves::sample(borde, preciso / metros))
            lazo.vertices.push_back({punto * metros});
    }
    return lazos;
}

std::vector<Loop> lee(const QStringList &escritos) {
    std::vector<Loop> lazos;
    for (const QString &uno : escritos) {
        const QStringList numeros = uno.split(' ');
        Loop &lazo = lazos.emplace_back();
        for (int i = 0; i + 1 < numeros.size(); i += 2)
            lazo.vertices.push_back({{numeros[i].toDouble(), numeros[i + 1].toDouble()}});
    }
    return lazos;
}

double area(const std::vector<Loop> &lazos) {
    return curves::area(curves::visible(lazos, preciso));
}

} // namespace

std::vector<Medido> MedidoEn(const Document &documento, const Lugar &lugar) {
    const std::vector<Loop> aqui = enMetros(lugar);
    const double mia = area(aqui);
    std::multimap<double, Medido, std::greater<>> medidos;
    for (const Property &propiedad : documento.properties().items) {
        if (propiedad.tag != nota || !propiedad.text().startsWith(QChar(lugar.clase))) continue;
        QStringList partes = propiedad.text().split('|');
        const std::int32_t marca = partes.takeFirst().section(' ', 1).toInt();
        std::vector<Loop> juntos = lee(partes);
        const double suya = area(juntos);
        juntos.insert(juntos.end(), aqui.begin(), aqui.end());
        const double todo = area(juntos), comun = mia + suya - todo;
        if (comun > 0.1 * std::min(mia, suya)) medidos.insert({comun / todo, {marca, comun > 0.5 * todo}});
    }
    std::vector<Medido> orden;
    for (const auto &[parte, medido] : medidos)
        orden.push_back(medido);
    return orden;
}

void AnotaLugar(Document &documento, std::int32_t marca, const Lugar &lugar, bool otro) {
    Properties notas;
    for (const Property &propiedad : documento.properties().items)
        if (otro || propiedad.tag != nota || !propiedad.text().startsWith(sennas(lugar, marca) + '|'))
            notas.add(propiedad);
    QStringList partes{sennas(lugar, marca)};
    for (const Loop &lazo : enMetros(lugar)) {
        QStringList numeros;
        for (const Vertex &vertice : lazo.vertices)
            for (const double numero : {vertice.at.x, vertice.at.y})
                numeros += QString::number(numero, 'f', 3);
        partes += numeros.join(' ');
    }
    notas.add(nota, partes.join('|'));
    documento.setProperties(notas);
}

} // namespace medicion
