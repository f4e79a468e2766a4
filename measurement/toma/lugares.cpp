#include "lugares.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "elementos_activos.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "objetos_medidos.h"
#include "render/printing.h"
#include "textos_programa.h"
#include "tramas/contorno_elegido.h"

#include <QFileInfo>

using namespace engine;

namespace medicion {

namespace {

const QString nota = "MEDIDO"; // on the drawing, one for each place: "R 123 casa.dwg/77|0 0 4.5 0 4.5 3|…", in metres
const QString medido = "RECINTO";    // on what shows a place: the number of its room
const QString comun = "PLANTAS";     // on the drawing, one for every two floors: "123 456"
const QString cambiado = "CAMBIADO"; // on the drawing: the number of a room
constexpr double preciso = 0.01;

std::int32_t marcaDe(const QString &sennas) {
    return sennas.section(' ', 1, 1).toInt();
}

struct Nota {
    QString sennas{}; // the kind, the number, the file and what bounds it; empty: it is another property
    std::vector<Loop> lazos{};

    explicit Nota(const Property &propiedad) {
        if (propiedad.tag != nota) return;
        QStringList partes = propiedad.text().split('|');
        sennas = partes.takeFirst();
        for (const QString &una : partes) {
            const QStringList numeros = una.split(' ');
            Loop &lazo = lazos.emplace_back();
            for (int i = 0; i + 1 < numeros.size(); i += 2)
                lazo.vertices.push_back({{numeros[i].toDouble(), numeros[i + 1].toDouble()}});
        }
    }
    static bool es(const Property &propiedad, Lugar::Clase clase) {
        return propiedad.tag == nota && propiedad.text().startsWith(QChar(clase));
    }
    bool es(Lugar::Clase clase) const { return sennas.startsWith(QChar(clase)); }
    std::int32_t marca() const { return marcaDe(sennas); }
    QString nombre() const { return sennas.section(' ', 2).section('/', 0, 0); }
    QString linde() const { return sennas.section('/', 1); } // empty in older drawings
};

QString fichero(const Document &documento) { // empty: it has no name yet
    const QString nombre = QFileInfo(documento.fileName()).fileName();
    return nombre.startsWith(textos::SinNombre.original) ? QString() : nombre;
}

// What stands free in a room is no part of it.
std::vector<Loop> sinLoSuelto(std::vector<Loop> lazos, bool deRecinto) {
    if (!deRecinto || lazos.size() < 2) return lazos;
    const Polyline borde{lazos.front().vertices, true};
    for (auto lazo = lazos.begin() + 1; lazo != lazos.end(); ++lazo)
        lazo->cutOut = !lazo->vertices.empty() && curves::inside(borde, lazo->vertices.front().at);
    return lazos;
}

std::vector<Loop> enMetros(const Lugar &lugar) {
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Loop> lazos;
    for (const Polyline &borde : lugar.bordes) {
        Loop &lazo = lazos.emplace_back();
        for (const Point punto : curves::sample(borde, preciso / metros))
            lazo.vertices.push_back({punto * metros});
    }
    return sinLoSuelto(std::move(lazos), lugar.clase == Lugar::Recinto);
}

double area(const std::vector<Loop> &lazos) {
    return curves::area(curves::visible(lazos, preciso));
}

double areaComun(const std::vector<Loop> &unos, const std::vector<Loop> &otros) {
    const auto con = [&](bool suyos, bool ajenos) { // less what is cut out of either
        std::vector<Loop> lazos;
        std::ranges::copy_if(unos, std::back_inserter(lazos), [&](const Loop &l) { return suyos || l.cutOut; });
        std::ranges::copy_if(otros, std::back_inserter(lazos), [&](const Loop &l) { return ajenos || l.cutOut; });
        return area(lazos);
    };
    return con(true, false) + con(false, true) - con(true, true);
}

// What bounds a place, as one number: how long the faces of walls are along it and the jambs at it, or else the lines.
QString lindeDe(const Document &documento, const std::vector<Loop> &lazos) {
    const double metros = ajustes.metrosPorUnidad();
    QStringList muros, otras;
    for (const Loop &lazo : lazos) {
        const Polyline borde{lazo.vertices, true};
        const Box caja = curves::box(borde).grown(preciso);
        for (const Id id : documento.in({caja.min * (1 / metros), caja.max * (1 / metros)}, Reach::Crossing, {}, 0,
                                        documento.model())) {
            const Entity &una = documento[id];
            if (!curves::isCurve(una.shape) || una.properties().has(medido)) continue;
            const double largo = curves::length(una.shape);
            const auto toca = [&](double parte) {
                return curves::nearest(borde, curves::pointAt(una.shape, parte * largo) * metros)->distance < preciso;
            };
            if (EsMocheta(una) ? toca(0) || toca(1) : toca(0) && toca(0.5) && toca(1))
                (EsMocheta(una) || EsCaraMuro(una) ? muros : otras) +=
                    QString::number(std::lround(largo * metros * 100));
        }
    }
    QStringList &cuentan = muros.isEmpty() ? otras : muros;
    cuentan.sort();
    return QString::number(qChecksum(cuentan.join(' ').toLatin1()));
}

} // namespace

Polyline MarcoDe(const Document &documento, const Entity &objeto) {
    const auto esquinas = documento.box(objeto).grown(preciso / ajustes.metrosPorUnidad()).corners();
    return {.vertices{esquinas.begin(), esquinas.end()}, .closed = true};
}

std::vector<Medido> MedidoEn(const Document &documento, const Lugar &lugar) {
    const std::vector<Loop> aqui = enMetros(lugar);
    const double mia = area(aqui);
    std::multimap<double, Medido, std::greater<>> medidos;
    for (const Property &propiedad : documento.properties().items) {
        const Nota escrita(propiedad);
        if (!escrita.es(lugar.clase)) continue;
        const QString nombre = escrita.nombre();
        const std::vector<Loop> alli = sinLoSuelto(escrita.lazos, lugar.clase == Lugar::Recinto);
        const double suya = area(alli), comun = areaComun(aqui, alli), todo = mia + suya - comun;
        if (comun <= 0.1 * std::min(mia, suya)) continue;
        const bool mitad = comun > 0.8 * mia && comun > 0.4 * suya; // of a room that was divided
        const bool mismo = mitad || comun > 0.5 * todo;
        medidos.insert({comun / todo,
                        {.marca = escrita.marca(),
                         .mismo = mismo,
                         .dentro = !mismo && comun > 0.8 * suya,
                         .deOtro = !nombre.isEmpty() && nombre != fichero(documento)}});
    }
    std::vector<Medido> orden;
    for (const auto &[parte, medido] : medidos)
        orden.push_back(medido);
    return orden;
}

static QString escrito(const QString &sennas, const std::vector<Loop> &lazos) {
    QStringList partes{sennas};
    for (const Loop &lazo : lazos) {
        QStringList numeros;
        for (const Vertex &vertice : lazo.vertices)
            for (const double numero : {vertice.at.x, vertice.at.y})
                numeros += QString::number(numero, 'f', 3);
        partes += numeros.join(' ');
    }
    return partes.join('|');
}

// On a locked layer, so that no click finds it, and never printed.
static void dejaMarca(Document &documento, Shape figura, std::int32_t recinto) {
    const QString nombre = "Mediciones";
    LayerId capa = documento.layers().id(nombre);
    if (!capa) {
        Layer nueva{.name = nombre, .locked = true};
        nueva.properties.add(printing::screenOnly, 1); // other programs know it of layers only
        capa = documento.add(nueva);
    }
    const Id marca = documento.add(std::move(figura));
    documento.change(marca, [&](Entity &entidad) {
        entidad.layer = capa;
        entidad.editProperties([&](Properties &p) {
            p.add(printing::screenOnly, 1);
            p.add(medido, recinto, Property::Int32);
        });
    });
    documento.sendToBack(marca);
}

static std::vector<Id> marcasDe(const Document &documento, std::int32_t recinto) {
    std::vector<Id> marcas = documento.all({.tags = {medido}});
    std::erase_if(marcas, [&](Id id) { return documento[id].properties().find(medido)->integer() != recinto; });
    return marcas;
}

void AnotaLugar(Document &documento, std::int32_t marca, const Lugar &lugar, const std::vector<Shape> &marcas,
                const std::vector<std::int32_t> &fuera) {
    const auto queda = [&](const Property &p) {
        return p.tag != nota || !p.text().startsWith(QChar(lugar.clase)) ||
               !std::ranges::count(fuera, marcaDe(p.text().section('|', 0, 0)));
    };
    Properties notas;
    for (const Property &propiedad : documento.properties().items)
        if (queda(propiedad)) notas.add(propiedad);
    const std::vector<Loop> lazos = enMetros(lugar);
    const QString sennas = QChar(lugar.clase) +
                           (' ' + QString::number(marca) + ' ' + fichero(documento) + '/' + lindeDe(documento, lazos));
    notas.add(nota, escrito(sennas, lazos));
    documento.setProperties(notas);
    QuitaMarcas(documento, fuera);
    for (const Shape &figura : marcas)
        dejaMarca(documento, figura, marca);
}

void AnotaComunes(Document &documento, const Comunes &recintos) {
    Properties notas = documento.properties();
    notas.add(comun, QString("%1 %2").arg(recintos.first).arg(recintos.second));
    documento.setProperties(notas);
}

std::vector<Comunes> RecintosComunes(const Document &documento) {
    std::vector<Comunes> todos;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == comun)
            todos.emplace_back(propiedad.text().section(' ', 0, 0).toInt(), propiedad.text().section(' ', 1).toInt());
    return todos;
}

QString TextoDeLugares(const Document &documento) {
    QStringList notas;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == nota) notas += propiedad.text();
    return notas.join('\n');
}

std::vector<std::int32_t> RecuperaLugares(Document &documento, const QString &texto,
                                          const std::function<bool(std::int32_t)> &sigue) {
    const auto cual = [](const QString &escrita) { return escrita.section(' ', 0, 1); }; // its kind and its number
    std::vector<std::int32_t> deOtroPlano;
    std::vector<Property> todas(documento.properties().items.begin(), documento.properties().items.end());
    std::map<QString, std::size_t> hay;
    for (std::size_t i = 0; i < todas.size(); ++i)
        if (todas[i].tag == nota) hay.emplace(cual(todas[i].text()), i);
    for (const QString &escrita : texto.split('\n', Qt::SkipEmptyParts)) {
        const auto sitio = hay.find(cual(escrita));
        Property *propia = sitio == hay.end() ? nullptr : &todas[sitio->second];
        const Property restaurada{nota, Property::Text, escrita};
        const Nota suya(restaurada);
        if ((propia && Nota(*propia).linde() == suya.linde()) || !sigue(suya.marca())) continue; // it may have moved
        const bool cabe = suya.linde().isEmpty() || lindeDe(documento, suya.lazos) == suya.linde();
        if (!cabe) deOtroPlano.push_back(suya.marca());
        if (propia)
            propia->value = cabe ? escrita : escrito(suya.sennas, Nota(*propia).lazos);
        else
            todas.push_back(restaurada);
    }
    Properties notas;
    for (Property &una : todas)
        notas.add(std::move(una));
    if (notas != documento.properties()) documento.setProperties(notas);
    return deOtroPlano;
}

namespace {

struct Ida { // of a point
    Point desde, hasta;
};

std::vector<Point> puntasDe(const Shape &linea) {
    return {curves::start(linea), curves::end(linea)};
}
std::vector<Point> esquinasDe(const Shape &figura) { // none: it encloses nothing
    const auto *polilinea = std::get_if<Polyline>(&figura);
    const auto contorno = polilinea ? std::optional(*polilinea) : ContornoDeFigura(figura);
    std::vector<Point> esquinas;
    if (contorno && contorno->closed)
        for (const Vertex &vertice : contorno->vertices)
            esquinas.push_back(vertice.at);
    return esquinas;
}

// Two corners tell it, and the others whether it mirrors. What was stretched stays where it was measured.
std::optional<Transform> movimiento(const std::vector<Ida> &idas) {
    if (idas.empty()) return {};
    const Ida &una = idas.front();
    const Ida &otra = *std::ranges::max_element(idas, {}, [&](const Ida &i) { return distance(una.desde, i.desde); });
    const double largo = distance(una.desde, otra.desde), grande = distance(una.hasta, otra.hasta) / largo;
    if (largo < preciso || grande < preciso) return {};
    for (const double lado : {1, -1}) {
        const Transform va = Transform::move(una.hasta) * Transform::rotate({}, angle(una.hasta, otra.hasta)) *
                             Transform::scale({}, grande, lado * grande) *
                             Transform::rotate({}, -angle(una.desde, otra.desde)) * Transform::move(una.desde * -1);
        if (std::ranges::all_of(idas, [&](const Ida &i) { return distance(va(i.desde), i.hasta) < preciso; }))
            return va;
    }
    return {};
}

} // namespace

namespace {

struct Llevado { // something that may have been measured by itself
    EntityPtr antes, ahora;
    Loop desde, hasta; // its frame; the second one is empty when it is gone
};

std::vector<Llevado> llevados(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::vector<Llevado> todos;
    const auto deObjetos = [](const Property &p) { return Nota::es(p, Lugar::Objetos); };
    if (std::ranges::none_of(documento.properties().items, deObjetos)) return todos;
    const auto marco = [&](const EntityPtr &una) {
        return una ? enMetros({Lugar::Objetos, {MarcoDe(documento, *una)}}).front() : Loop();
    };
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && espacio == documento.model() && !EsCaraMuro(*antes) && !EsMocheta(*antes) &&
            !antes->properties().has(medido))
            todos.push_back({antes, ahora, marco(antes), marco(ahora)});
    return todos;
}

bool iguales(const Loop &uno, const Loop &otro) {
    return std::ranges::equal(uno.vertices, otro.vertices,
                              [](const Vertex &v, const Vertex &w) { return distance(v.at, w.at) < preciso; });
}

bool midenIgual(const Entity &una, const Entity &otra) {
    if (const auto *bloque = una.as<Insert>()) return otra.as<Insert>() && otra.as<Insert>()->block == bloque->block;
    const FiguraMedida antes = MideFigura(una.shape), ahora = MideFigura(otra.shape);
    return std::abs(antes.largo - ahora.largo) < preciso / 2 && std::abs(antes.area - ahora.area) < preciso / 2;
}

// The frames of what went elsewhere, and what shows it.
void siguenObjetos(Document &documento, const std::vector<Llevado> &objetos, Nota &escrita) {
    bool alguno = false;
    for (Loop &lazo : escrita.lazos) {
        const auto suyo = std::ranges::find_if(
            objetos, [&](const Llevado &objeto) { return objeto.ahora && iguales(objeto.desde, lazo); });
        if (suyo == objetos.end()) continue;
        lazo = suyo->hasta;
        alguno = true;
    }
    if (!alguno) return;
    for (const Id id : marcasDe(documento, escrita.marca())) {
        const auto suyo = std::ranges::find_if(
            objetos, [&](const Llevado &objeto) { return objeto.ahora && objeto.antes->shape == documento[id].shape; });
        if (suyo != objetos.end()) documento.change(id, [&](Entity &marca) { marca.shape = suyo->ahora->shape; });
    }
}

std::vector<std::int32_t> objetosCambiados(const Document &documento,
                                           const std::vector<StepObserver::Touched> &cambios) {
    std::vector<std::int32_t> marcas;
    std::vector<Llevado> objetos = llevados(documento, cambios);
    std::erase_if(objetos,
                  [](const Llevado &objeto) { return objeto.ahora && midenIgual(*objeto.antes, *objeto.ahora); });
    if (objetos.empty()) return marcas;
    for (const Property &propiedad : documento.properties().items)
        if (Nota::es(propiedad, Lugar::Objetos)) {
            const Nota escrita(propiedad);
            if (std::ranges::any_of(objetos, [&](const Llevado &objeto) {
                    const Loop &aqui = objeto.ahora ? objeto.hasta : objeto.desde;
                    return std::ranges::any_of(escrita.lazos, [&](const Loop &lazo) { return iguales(lazo, aqui); });
                }))
                marcas.push_back(escrita.marca());
        }
    return marcas;
}

} // namespace

Seguidos SigueLugares(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    Seguidos seguidos;
    if (!documento.properties().has(nota)) return seguidos;
    const double metros = ajustes.metrosPorUnidad();
    std::vector<Ida> puntas, deFiguras;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && ahora && antes->shape != ahora->shape && antes->kind() == ahora->kind() &&
            !antes->properties().has(medido)) {
            const bool linea = antes->as<Line>() || antes->as<Arc>();
            const std::vector<Point> desde = linea ? puntasDe(antes->shape) : esquinasDe(antes->shape),
                                     hasta = linea ? puntasDe(ahora->shape) : esquinasDe(ahora->shape);
            for (std::size_t i = 0; i < std::min(desde.size(), hasta.size()); ++i)
                (linea ? puntas : deFiguras).push_back({desde[i] * metros, hasta[i] * metros});
        }
    const std::vector<Llevado> objetos = llevados(documento, cambios);
    if (puntas.empty() && deFiguras.empty() && objetos.empty()) return seguidos;
    // With where the corners go; false: some stay.
    const auto seVa = [&](const std::vector<Loop> &lazos, std::vector<Ida> &esquinas) {
        for (const Loop &lazo : lazos)
            for (const Vertex &vertice : lazo.vertices) {
                const auto aqui = [&](const Ida &ida) { return distance(ida.desde, vertice.at) < preciso; };
                if (const auto ida = std::ranges::find_if(puntas, aqui); ida != puntas.end())
                    esquinas.push_back(*ida);
                else if (static const Filter lineas{.kinds = {Kind::Line, Kind::Arc}};
                         !documento.at(vertice.at * (1 / metros), preciso / metros, lineas).empty())
                    return false;
                else if (const auto otra = std::ranges::find_if(deFiguras, aqui); otra != deFiguras.end())
                    esquinas.push_back(*otra);
            }
        return true;
    };
    const Transform aMetros = Transform::scale({}, metros, metros);
    Properties notas;
    for (Property propiedad : documento.properties().items) {
        Nota escrita(propiedad);
        std::vector<Loop> &lazos = escrita.lazos;
        std::vector<Ida> esquinas;
        if (escrita.es(Lugar::Objetos)) {
            siguenObjetos(documento, objetos, escrita);
            propiedad.value = escrito(escrita.sennas, lazos);
        } else if (const auto va = !lazos.empty() && seVa(lazos, esquinas) ? movimiento(esquinas) : std::nullopt) {
            const double medida = area(lazos);
            for (Loop &lazo : lazos)
                for (Vertex &vertice : lazo.vertices)
                    vertice.at = (*va)(vertice.at);
            const bool igual = std::abs(area(lazos) - medida) < preciso;
            (igual ? seguidos.enteros : seguidos.escalados).push_back(escrita.marca());
            propiedad.value = escrito(escrita.sennas, lazos);
            for (const Id id : marcasDe(documento, escrita.marca()))
                documento.change(id,
                                 [&](Entity &marca) { marca = transformed(marca, aMetros.inverse() * *va * aMetros); });
        }
        notas.add(std::move(propiedad));
    }
    if (notas != documento.properties()) documento.setProperties(notas);
    return seguidos;
}

namespace {

// A line or a figure that was there may have bound a room, too.
bool linda(const Entity &entidad) {
    return curves::isCurve(entidad.shape) && !entidad.properties().has(medido);
}

// As far from its outline, and from what stands in it, as a few tries find it.
Point enMedio(const std::vector<Loop> &lazos) {
    const Box caja = curves::box(Polyline{lazos.front().vertices, true});
    Point medio = caja.centre();
    double lejos = 0;
    for (int i = 1; i < 8; ++i)
        for (int j = 1; j < 8; ++j) {
            const Point p = caja.min + Point{caja.width() * i / 8, caja.height() * j / 8};
            double suya = caja.width() + caja.height();
            for (const Loop &lazo : lazos) {
                const Polyline borde{lazo.vertices, true};
                suya =
                    curves::inside(borde, p) != lazo.cutOut ? std::min(suya, curves::nearest(borde, p)->distance) : 0;
            }
            if (suya > lejos) lejos = suya, medio = p;
        }
    return medio;
}

} // namespace

bool PuedeSerPilar(const Document &documento, const Entity &entidad) {
    const Clase clase = ClaseDe(documento, entidad);
    const auto enMuros = [&] {
        return !documento.in(documento.box(entidad), Reach::Crossing, CarasTodas, 0, documento.model()).empty();
    };
    return clase == Clase::Pilares || (clase == Clase::Bloques && enMuros());
}

std::vector<Box> PlanosCambiados(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::vector<Box> planos;
    const auto enModelo = [&](const auto &cambio) { return cambio.space == documento.model(); };
    if (std::ranges::all_of(cambios, enModelo)) return planos;
    for (const Block &bloque : documento.blocks()) {
        if (!std::ranges::count(cambios, bloque.space, &StepObserver::Touched::space)) continue;
        for (const Id id : documento.all({.kinds = {Kind::Insert}}, documento.model()))
            if (documento[id].as<Insert>()->block == bloque.id) planos.push_back(documento.box(documento[id]));
    }
    return planos;
}

std::vector<std::int32_t> LugaresCambiados(const Document &documento, const std::vector<StepObserver::Touched> &cambios,
                                           const Seguidos &seguidos) {
    if (!documento.properties().has(nota)) return {};
    std::vector<std::int32_t> marcas = objetosCambiados(documento, cambios);
    marcas.insert(marcas.end(), seguidos.escalados.begin(), seguidos.escalados.end());
    const double metros = ajustes.metrosPorUnidad();
    std::vector<std::pair<Point, bool>> puntos; // of what has changed; those of openings count in any case
    std::vector<Box> pilares = PlanosCambiados(documento, cambios);
    for (const auto &[antes, ahora, espacio] : cambios)
        for (const EntityPtr &una : {antes, ahora}) {
            if (!una || espacio != documento.model()) continue;
            if (PuedeSerPilar(documento, *una)) pilares.push_back(documento.box(*una));
            if (EsCaraMuro(*una) || EsMocheta(*una) || (una == antes && linda(*una)))
                for (const double parte : {0.0, 0.5, 1.0})
                    puntos.emplace_back(curves::pointAt(una->shape, parte * curves::length(una->shape)) * metros,
                                        EsMocheta(*una));
        }
    if (puntos.empty() && pilares.empty()) return marcas;
    for (Box &pilar : pilares)
        pilar = Box(pilar.min * metros, pilar.max * metros);
    for (const Property &propiedad : documento.properties().items) {
        const Nota escrita(propiedad);
        const bool deRecinto = escrita.es(Lugar::Recinto);
        const std::vector<Loop> lazos = sinLoSuelto(escrita.lazos, deRecinto);
        if (lazos.empty() || escrita.es(Lugar::Objetos) || std::ranges::count(marcas, escrita.marca()) ||
            std::ranges::count(seguidos.enteros, escrita.marca()))
            continue;
        bool toca = false, hueco = false;
        for (const Loop &lazo : lazos) {
            const Polyline borde{lazo.vertices, true};
            const Box caja = curves::box(borde).grown(preciso);
            toca |= deRecinto && std::ranges::any_of(pilares, [&](const Box &pilar) { return caja.meets(pilar); });
            for (const auto &[punto, mocheta] : puntos)
                if (caja.contains(punto) && curves::nearest(borde, punto)->distance < preciso)
                    toca = true, hueco |= mocheta;
        }
        if (toca && !hueco && deRecinto) {
            const auto recinto = ContornoAlrededor(documento, enMedio(lazos) * (1 / metros));
            toca = !recinto || std::abs(area(enMetros({Lugar::Recinto, Bordes(*recinto)})) - area(lazos)) > preciso;
        }
        if (toca) marcas.push_back(escrita.marca());
    }
    return marcas;
}

std::vector<std::int32_t> LugaresConOtrosObjetos(const Document &documento,
                                                 const std::vector<StepObserver::Touched> &cambios,
                                                 const Seguidos &seguidos) {
    std::vector<std::int32_t> marcas;
    if (!documento.properties().has(nota)) return marcas;
    struct Bloque {
        BlockId cual{};
        std::optional<Point> donde{}; // none: it was not there, or is there no more
    };
    const auto bloque = [&](const EntityPtr &una) {
        if (!una || !una->as<Insert>() || una->properties().has(medido)) return Bloque();
        if (ClaseDe(documento, *una) != Clase::Bloques) return Bloque();
        return Bloque{una->as<Insert>()->block, documento.box(*una).centre() * ajustes.metrosPorUnidad()};
    };
    std::vector<std::array<Bloque, 2>> bloques;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (const std::array suyos{bloque(antes), bloque(ahora)};
            espacio == documento.model() && (suyos[0].donde || suyos[1].donde))
            bloques.push_back(suyos);
    if (bloques.empty()) return marcas;
    for (const Property &propiedad : documento.properties().items) {
        if (!Nota::es(propiedad, Lugar::Recinto)) continue;
        const Nota escrita(propiedad);
        if (std::ranges::count(seguidos.enteros, escrita.marca())) continue;
        const auto cuenta = [&](const Bloque &uno) { // what the room has of it
            const auto dentro = [&](const Loop &l) { return curves::inside(Polyline{l.vertices, true}, *uno.donde); };
            return uno.donde && std::ranges::count_if(escrita.lazos, dentro) == 1 ? uno.cual : BlockId();
        };
        if (std::ranges::any_of(bloques, [&](const auto &suyos) { return cuenta(suyos[0]) != cuenta(suyos[1]); }))
            marcas.push_back(escrita.marca());
    }
    return marcas;
}

std::vector<std::int32_t> Cambiados(const Document &documento) {
    std::vector<std::int32_t> todos;
    for (const Property &propiedad : documento.properties().items)
        if (propiedad.tag == cambiado) todos.push_back(propiedad.integer());
    return todos;
}

bool MedidoEnOtroSitio(const Document &documento, std::int32_t marca, const Lugar &lugar) {
    return !std::ranges::count(Cambiados(documento), marca) &&
           !std::ranges::count(MedidoEn(documento, lugar), marca, &Medido::marca) &&
           std::ranges::any_of(documento.properties().items, [&](const Property &propiedad) {
               return Nota::es(propiedad, lugar.clase) && Nota(propiedad).marca() == marca;
           });
}

void PonCambiados(Document &documento, const std::vector<std::int32_t> &todos) {
    if (todos == Cambiados(documento)) return;
    Properties notas = documento.properties();
    notas.removeAll(cambiado);
    for (const std::int32_t uno : todos)
        notas.add(cambiado, uno, Property::Int32);
    documento.setProperties(notas);
}

void QuitaMarcas(Document &documento, const std::vector<std::int32_t> &recintos) {
    for (const std::int32_t uno : recintos)
        for (const Id id : marcasDe(documento, uno))
            documento.remove(id);
}

} // namespace medicion
