#include "recuento.h"

#include "ajustes.h"
#include "bloques.h"
#include "cara.h"
#include "caras_muro.h"

#include <QFileInfo>
#include <set>

using namespace engine;

namespace {

struct Aspecto {
    LayerId capa;
    TextStyleId estilo;
};

const QString estilos = "Tipo_"; // begins the names of theirs

// Each class has its own, so that its labels can be switched off and changed together.
Aspecto aspectoDe(Document &documento, const TipoCarpinteria &tipo) {
    const QString estilo = estilos + tipo.rotulos;
    const LayerId capa = CreaCapaSiFalta(documento, QString("Tipos_") + tipo.rotulos);
    if (const TextStyleId hecho = documento.textStyles().id(estilo)) return {capa, hecho};
    return {capa, documento.add(TextStyle{.name = estilo, .height = 0.2 / MetrosPorUnidad(), .look = TextStyle::Bold})};
}

const QString rotulada = "ABERTURA"; // on a label: the opening to which it belongs
const QString copiada = "COPIADA";   // it came with a copy of its opening, which is not counted yet

struct Rotulo {
    double ancho = 0, alto = 0, giro = 0;
    Point esquina() const { // of the upright box around it, from its middle
        const double seno = std::abs(std::sin(giro)), coseno = std::abs(std::cos(giro));
        return {(ancho * coseno + alto * seno) / 2, (ancho * seno + alto * coseno) / 2};
    }
};
class Puestos { // labels that have their place, in rows of a metre
public:
    void pon(Point p) { porFilas.emplace(std::pair(fila(p.y), p.x), p.y); }
    bool tapa(Point aqui, Point esquina) const {
        for (double una = fila(aqui.y - 2 * esquina.y); una <= fila(aqui.y + 2 * esquina.y); ++una) {
            const auto hasta = porFilas.upper_bound({una, aqui.x + 2 * esquina.x});
            for (auto otro = porFilas.lower_bound({una, aqui.x - 2 * esquina.x}); otro != hasta; ++otro)
                if (std::abs(otro->second - aqui.y) < 2 * esquina.y) return true;
        }
        return false;
    }

private:
    static double fila(double y) { return std::floor(y * MetrosPorUnidad()); }
    std::multimap<std::pair<double, double>, double> porFilas;
};

bool tapa(const Document &documento, const Puestos &puestos, Point aqui, Point esquina) {
    if (puestos.tapa(aqui, esquina)) return true;
    static const Filter escrito{.kinds = {Kind::Text, Kind::MultilineText, Kind::Dimension}};
    return std::ranges::any_of(documento.in({aqui - esquina, aqui + esquina}, Reach::Crossing, escrito),
                               [&](Id id) { return !documento[id].properties().has(rotulada); });
}
bool cruzaMuro(const Document &documento, Point aqui, Point esquina) {
    return !documento.in({aqui - esquina, aqui + esquina}, Reach::Crossing, CarasTodas).empty();
}

// Another opening is nearer: there it would seem to be the label of that one.
bool esDeOtra(const Document &documento, const Entity &mocheta, Point aqui) {
    const auto lejos = [&](const Entity &una) {
        const EntityPtr otra = EntidadEnlazada(documento, una);
        return otra ? distance(aqui, midpoint(documento.box(una).centre(), documento.box(*otra).centre())) : 1e9;
    };
    const double suya = lejos(mocheta);
    return std::ranges::any_of(documento.in(Box(aqui, aqui).grown(suya), Reach::Crossing, MochetasTodas),
                               [&](Id id) { return lejos(documento[id]) < 0.99 * suya; });
}

// Beyond the wall, seen from the face that the opening was placed on, so that the text just clears it. Where another
// text or a dimension stands, such as the name of the room, it moves along the wall, or stays on this side; on a wall
// when it must.
std::optional<Point> junto(const Document &documento, const Entity &mocheta, const Rotulo &rotulo,
                           const Puestos &puestos) {
    const EntityPtr otra = EntidadEnlazada(documento, mocheta);
    const Line *a = mocheta.as<Line>(), *b = otra ? otra->as<Line>() : nullptr;
    if (!a || !b) return {};
    const Point desde = midpoint(a->start, b->start), hasta = midpoint(a->end, b->end);
    const double rumbo = angle(desde, hasta), torcido = rumbo - rotulo.giro;
    const double medio = (rotulo.ancho * std::abs(std::cos(torcido)) + rotulo.alto * std::abs(std::sin(torcido))) / 2;
    const Point fuera = polar({}, rumbo, medio + 0.1 / MetrosPorUnidad());
    std::optional<Point> enMuro;
    for (const Point lado : {hasta + fuera, desde - fuera}) {
        std::array<bool, 2> cerrado{}; // to either end: behind another wall is another room
        for (const int pasos : {0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5}) {
            if (cerrado[pasos < 0]) continue;
            const Point aqui = lado + polar({}, rumbo + pi / 2, pasos * rotulo.alto);
            if (pasos && esDeOtra(documento, mocheta, aqui)) continue;
            const bool cruza = cruzaMuro(documento, aqui, rotulo.esquina());
            if (pasos) cerrado[pasos < 0] = cruza;
            if (tapa(documento, puestos, aqui, rotulo.esquina())) continue;
            if (!cruza) return aqui;
            if (!enMuro) enMuro = aqui;
        }
    }
    for (const int filas : {1, 2, 3, 4}) // past the dimensions that run along both sides
        for (const Point lado : {hasta + fuera, desde - fuera}) {
            const Point aqui = lado + Unidad(lado - midpoint(desde, hasta)) * (filas * rotulo.alto);
            if (!tapa(documento, puestos, aqui, rotulo.esquina()) && !cruzaMuro(documento, aqui, rotulo.esquina()))
                return aqui;
        }
    return enMuro.value_or(hasta + fuera);
}

// A frame that fills a tightly curved wall is deeper than the wall is thick: the door is the same as in a straight one.
QString claveDe(const Document &documento, const Insert &abertura) {
    const QString clave = ClaveCarpinteria(documento, abertura);
    Carpinteria pieza = LeeCarpinteria(clave);
    auto *puerta = std::get_if<Puerta>(&pieza);
    const EntityPtr mocheta = puerta ? MochetaDe(documento, abertura) : nullptr;
    if (!mocheta || !mocheta->as<Line>()) return clave;
    for (const Id id : documento.at(mocheta->as<Line>()->start, cerca, {.tags = {etiqueta::MuroCurvo}}))
        if (const double grueso = GruesoMuro(documento, documento[id]) * MetrosPorUnidad(); grueso > 0)
            puerta->fondo = std::min(puerta->fondo, grueso);
    return NombreBloque(pieza);
}

std::multimap<Id, Id> rotulos(const Document &documento) { // by their openings
    std::multimap<Id, Id> todos;
    for (const Id id : documento.all({.kinds = {Kind::Text}, .tags = {rotulada}, .unseen = true}))
        todos.emplace(AberturaRotulada(documento[id]), id);
    return todos;
}

bool esAbertura(const Document &documento, const Entity &entidad) {
    return entidad.as<Insert>() && EsCarpinteria(ClaseDe(documento, entidad));
}

Fila filaDe(const Document &documento, const Entity &abertura, const Alturas &alturas) {
    const Insert &insercion = *abertura.as<Insert>();
    return SacaDatos(claveDe(documento, insercion), abertura.color, insercion.xScale * insercion.yScale < 0, alturas);
}

// How the plan marks the openings that are not among those.
Filas marcadas(const Document &documento, const std::multimap<Id, Id> &rotulos, const std::vector<Id> &salvo,
               const Alturas &alturas) {
    Filas filas;
    const std::unordered_set<Id> fuera(salvo.begin(), salvo.end());
    std::set<std::tuple<BlockId, Color, bool, QString>> vistas;
    for (const auto &[abertura, rotulo] : rotulos) {
        const EntityPtr suya = fuera.contains(abertura) ? nullptr : documento.find(abertura);
        if (!suya || !esAbertura(documento, *suya)) continue;
        const Insert &insercion = *suya->as<Insert>();
        const QString &modelo = documento[rotulo].as<Text>()->string;
        if (!vistas.emplace(insercion.block, suya->color, insercion.xScale * insercion.yScale < 0, modelo).second)
            continue;
        filas.push_back(filaDe(documento, *suya, alturas));
        filas.back().modelo = modelo;
    }
    return filas;
}

// The openings that are hidden and leave the schedule with that count, or are gone: their marks go, as others may stand
// in their place.
std::vector<Id> ocultasQueSalen(const Document &documento, const std::multimap<Id, Id> &rotulos,
                                const std::vector<Id> &aVista, std::map<QString, int> salen) {
    const auto modelo = [&](Id rotulo) { return documento[rotulo].as<Text>()->string; };
    const std::unordered_set<Id> vistas(aVista.begin(), aVista.end());
    for (const auto &[abertura, rotulo] : rotulos)
        if (vistas.contains(abertura)) --salen[modelo(rotulo)];
    std::vector<Id> ocultas;
    for (const auto &[abertura, rotulo] : rotulos)
        if (!vistas.contains(abertura) && (!documento.find(abertura) || salen[modelo(rotulo)]-- > 0))
            ocultas.push_back(abertura);
    return ocultas;
}

std::vector<Id> insercionesEntre(const Document &documento, std::span<const Id> entre) {
    std::vector<Id> todas = documento.all({.kinds = {Kind::Insert}});
    const std::unordered_set<Id> elegidas(entre.begin(), entre.end());
    if (!entre.empty()) std::erase_if(todas, [&](Id id) { return !elegidas.contains(id); });
    return todas;
}

} // namespace

static const QString nota = "MEMORIA"; // on the drawing: "P01i 3 V01 2|casa.dwg"

static QString fichero(const Document &documento) {
    return QFileInfo(documento.fileName()).fileName();
}

QString NotaDeRecuento(const Document &documento) {
    const Property *escrita = documento.properties().find(nota);
    return escrita ? escrita->text() : QString();
}

void PonNotaDeRecuento(Document &documento, const QString &escrita) {
    const WithoutUndo callado(documento); // the schedule has them also when their labels are taken back
    Properties notas = documento.properties();
    notas.set({nota, Property::Text, escrita});
    if (notas != documento.properties()) documento.setProperties(notas);
}

static Contadas anotadas(const Document &documento) {
    Contadas contadas;
    const QStringList partes = NotaDeRecuento(documento).section('|', 0, 0).split(' ');
    for (int i = 0; i + 1 < partes.size(); i += 2)
        contadas[partes[i]] = partes[i + 1].toInt();
    return contadas;
}

static void anota(Document &documento, const Contadas &contadas) {
    QStringList partes;
    for (const auto &[modelo, veces] : contadas)
        if (veces > 0) partes << modelo << QString::number(veces);
    PonNotaDeRecuento(documento, partes.join(' ') + '|' + fichero(documento));
}

template <class Rows> // of a schedule, to change or to read
static auto *filaDe(Rows &filas, const QString &modelo) {
    const auto fila = std::ranges::find(filas, modelo, &Fila::modelo);
    return fila == filas.end() ? nullptr : &*fila;
}

// What the schedule still has of them: the user may have taken out a row or some units. None when most are missing, as
// they were counted in another schedule.
static Contadas enMemoria(Contadas contadas, const Filas &filas) {
    const auto unidades = [&](const QString &modelo) {
        const Fila *fila = filaDe(filas, modelo);
        return fila ? fila->unidades.toInt() : 0;
    };
    const auto enteras =
        std::ranges::count_if(contadas, [&](const auto &modelo) { return unidades(modelo.first) >= modelo.second; });
    if (2 * std::size_t(enteras) < contadas.size()) return {};
    for (auto &[modelo, veces] : contadas)
        veces = std::min(veces, unidades(modelo));
    std::erase_if(contadas, [](const auto &modelo) { return modelo.second <= 0; });
    return contadas;
}

Contadas YaContadas(const Document &documento, std::span<const Id> entre, const Filas &filas) {
    Contadas contadas = anotadas(documento);
    if (!entre.empty() || contadas.empty()) { // with these goes what is there no more: only the others stay
        const std::vector<Id> elegidas = AberturasEntre(documento, entre);
        const std::unordered_set<Id> aqui(elegidas.begin(), elegidas.end());
        Contadas otras, estas;
        for (const auto &[abertura, rotulo] : rotulos(documento))
            if (!documento[rotulo].properties().has(copiada))
                ++(aqui.contains(abertura) ? estas : otras)[documento[rotulo].as<Text>()->string];
        for (const auto &[modelo, veces] : otras)
            contadas[modelo] -= veces;
        for (const auto &[modelo, veces] : estas)
            contadas[modelo] = std::max(contadas[modelo], veces);
        std::erase_if(contadas, [](const auto &modelo) { return modelo.second <= 0; });
    }
    return enMemoria(contadas, filas);
}

QString ContadasComo(const Document &documento) {
    const QString nombre = NotaDeRecuento(documento).section('|', 1);
    return nombre == fichero(documento) ? QString() : nombre;
}

std::vector<Id> AberturasEntre(const Document &documento, std::span<const Id> entre) {
    std::vector<Id> aberturas = insercionesEntre(documento, entre);
    std::erase_if(aberturas, [&](Id id) { return !esAbertura(documento, documento[id]); });
    return aberturas;
}

int AberturasEnBloques(const Document &documento, std::span<const Id> entre) {
    std::map<BlockId, int> contadas;
    const std::function<int(BlockId)> dentro = [&](BlockId bloque) {
        if (const auto hecha = contadas.find(bloque); hecha != contadas.end()) return hecha->second;
        int cuantas = 0;
        for (const EntityPtr &entidad : documento.entities(documento.blocks()[bloque].space))
            if (const Insert *insercion = entidad->as<Insert>())
                cuantas += esAbertura(documento, *entidad) ? 1 : dentro(insercion->block);
        return contadas[bloque] = cuantas;
    };
    int cuantas = 0;
    for (const Id id : insercionesEntre(documento, entre))
        if (!esAbertura(documento, documento[id])) cuantas += dentro(documento[id].as<Insert>()->block);
    return cuantas;
}

Id AberturaRotulada(const Entity &rotulo) {
    const Property *suya = rotulo.properties().find(rotulada);
    return suya ? suya->handle() : Id{};
}

// A mark that came with a part of the plan, but not with its opening, would mark the one that stands there. Copied by
// itself it is a legend's.
static void quitaRotulosSueltos(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    if (std::ranges::none_of(cambios, [](const auto &uno) { return !uno.before && uno.after->kind() != Kind::Text; }))
        return;
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Text *texto = antes ? nullptr : ahora->as<Text>();
        if (!texto || AberturaRotulada(*ahora) || !documento.textStyles()[texto->style].name.startsWith(estilos) ||
            !documento.find(ahora->id))
            continue;
        const Box aqui = documento.box(*ahora).grown(0.5 / MetrosPorUnidad());
        const auto junto = documento.in(aqui, Reach::Crossing, {.kinds = {Kind::Insert}});
        if (std::ranges::any_of(junto, [&](Id id) { return esAbertura(documento, documento[id]); }))
            documento.remove(ahora->id);
    }
}

QStringList SigueRotulos(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    quitaRotulosSueltos(documento, cambios);
    std::unordered_set<Id> tocadas, copias;
    std::vector<EntityPtr> aberturas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (const Id suya = antes ? Id() : AberturaRotulada(*ahora); suya && !documento.find(suya))
            documento.remove(ahora->id); // its copied opening was there already
        if (antes && esAbertura(documento, *antes)) aberturas.push_back(antes);
        if (antes && ahora) tocadas.insert(antes->id);
        if (!antes && documento.find(ahora->id) && esAbertura(documento, *ahora)) copias.insert(ahora->id);
    }
    QStringList modelos;
    if (aberturas.empty() && copias.empty()) return modelos;
    const auto dice = [&](const Entity &abertura) {
        const Insert &insercion = *abertura.as<Insert>();
        return SacaDatos(ClaveCarpinteria(documento, insercion), abertura.color,
                         insercion.xScale * insercion.yScale < 0, {})
            .descripcion;
    };
    const auto lugar = [&](const Entity &abertura) {
        const Insert &insercion = *abertura.as<Insert>();
        return placement(insercion, documento.blocks()[insercion.block].base);
    };
    const std::multimap<Id, Id> todos = rotulos(documento);
    for (const EntityPtr &antes : aberturas) {
        const EntityPtr ahora = documento.find(antes->id);
        for (auto [rotulo, ultimo] = todos.equal_range(antes->id); rotulo != ultimo; ++rotulo)
            if (!ahora || dice(*antes) != dice(*ahora)) {
                modelos += documento[rotulo->second].as<Text>()->string;
                documento.remove(rotulo->second);
            } else if (antes->shape != ahora->shape && !tocadas.contains(rotulo->second)) { // else it was moved with it
                const Point aqui = documento[rotulo->second].as<Text>()->position;
                const Point by = lugar(*ahora)(lugar(*antes).inverse()(aqui)) - aqui;
                documento.change(rotulo->second,
                                 [&](Entity &texto) { texto = transformed(texto, Transform::move(by)); });
            }
    }
    std::multimap<Id, Id> traidos; // marks that copies have brought
    for (const Id copia : copias)
        traidos.insert(todos.lower_bound(copia), todos.upper_bound(copia));
    if (!traidos.empty() && !anotadas(documento).empty()) {
        const auto modelo = [&](Id rotulo) { return documento[rotulo].as<Text>()->string; };
        std::map<QString, QString> contadas; // what the marks stand for
        for (const auto &[abertura, rotulo] : todos)
            if (!copias.contains(abertura) && documento.find(abertura) && documento.find(rotulo))
                contadas.try_emplace(modelo(rotulo), dice(documento[abertura]));
        for (const auto &[abertura, rotulo] : traidos) {
            modelos += modelo(rotulo);
            const auto contada = contadas.find(modelos.back());
            if (contada != contadas.end() && contada->second != dice(documento[abertura]))
                documento.remove(rotulo); // mirrored, a door opens to the other side
            else
                documento.change(rotulo, [](Entity &texto) {
                    texto.editProperties([](Properties &p) { p.set({copiada, Property::Text, ""}); });
                });
        }
    }
    modelos.removeDuplicates();
    return modelos;
}

// Takes the earlier count out of its rows. Gives the models whose sizes the user has typed.
static std::set<QString> retira(const Recuento &anterior, Filas &filas, const Alturas &alturas) {
    std::set<QString> tecleados;
    for (const auto &[modelo, veces] : anterior.contadas) {
        Fila *fila = filaDe(filas, modelo);
        if (!fila) continue;
        fila->unidades = QString::number(fila->unidades.toInt() - veces);
        const auto como = [&](const Alturas &segun) { return SacaDatos(fila->clave, {}, false, segun); };
        const Fila contada = como(anterior.alturas);
        if (!MismaLongitud(fila->largo, contada.largo) || !MismaLongitud(fila->alto, contada.alto))
            tecleados.insert(modelo);
        else if (fila->unidades == "0") // else another drawing has some, too
            fila->alto = como(alturas).alto;
    }
    return tecleados;
}

// The row where the opening was counted, or else its like.
static const Fila *anteriorDe(const Fila &abertura, const QString &marca, const Filas &filas, const Contadas &antes) {
    const Fila *suya = nullptr;
    for (const auto &[modelo, veces] : antes)
        if (const Fila *fila = filaDe(filas, modelo); fila && MismaPieza(*fila, abertura) && (!suya || modelo == marca))
            suya = fila;
    return suya;
}

void SumaElementos(Document &documento, std::span<const Id> entre, double giro, Filas &filas, const Alturas &alturas,
                   const Preferencias &preferencias, const Recuento &enLugarDe) {
    Contadas contadas = enMemoria(anotadas(documento), filas);
    for (const auto &[modelo, veces] : enLugarDe.contadas)
        contadas[modelo] -= veces;
    const std::set<QString> tecleados = retira(enLugarDe, filas, alturas);
    std::map<Clase, Aspecto> aspectos;
    {
        const WithoutUndo callado(documento);
        for (const TipoCarpinteria &tipo : TiposCarpinteria())
            aspectos[tipo.clase] = aspectoDe(documento, tipo);
    }
    const std::vector<Id> aberturas = AberturasEntre(documento, entre);
    const std::multimap<Id, Id> anteriores = rotulos(documento);
    std::vector<Id> sinMarca = aberturas;
    if (entre.empty())
        std::ranges::copy(ocultasQueSalen(documento, anteriores, aberturas, enLugarDe.contadas),
                          std::back_inserter(sinMarca));
    const Filas ajenas = marcadas(documento, anteriores, sinMarca, alturas);

    // Inserts of one block that look alike have one row: its name is read, and its label measured, once.
    struct Igual {
        std::size_t fila;
        Entity texto;
        Rotulo rotulo;
    };
    std::map<std::tuple<BlockId, Color, double, QString>, Igual> clases;
    Puestos puestos;
    std::vector<Entity> nuevos; // drawn when all have their place: a search after each change takes longer
    nuevos.reserve(aberturas.size());
    for (const Id id : aberturas) {
        const EntityPtr entidad = documento.find(id);
        const Insert &insercion = *entidad->as<Insert>();
        const bool espejo = insercion.xScale * insercion.yScale < 0;
        const auto anterior = anteriores.find(id);
        const QString marca = anterior == anteriores.end() ? "" : documento[anterior->second].as<Text>()->string;
        const auto [lugar, nueva] = clases.try_emplace(
            {insercion.block, entidad->color, std::copysign(insercion.xScale, espejo ? -1 : 1), marca});
        Igual &clase = lugar->second;
        if (nueva) {
            Fila fila = filaDe(documento, *entidad, alturas);
            const Fila *suya = anteriorDe(fila, marca, filas, enLugarDe.contadas);
            if (suya && tecleados.contains(suya->modelo))
                std::tie(fila.largo, fila.alto) = std::tie(suya->largo, suya->alto);
            fila.bloque = BuscaPrefer(preferencias, fila);
            const Aspecto aspecto = aspectos[TipoDe(fila).clase];
            clase.fila = IncorporaDatos(filas, fila, ajenas);
            Text texto{.string = filas[clase.fila].modelo, .style = aspecto.estilo};
            texto.horizontal = HAlign::Centre;
            texto.vertical = VAlign::Middle;
            clase.texto = {.layer = aspecto.capa, .shape = texto};
            const Box caja = documento.box(clase.texto);
            clase.rotulo = {caja.width(), caja.height(), giro};
            clase.texto.as<Text>()->rotation = giro;
        } else {
            QString &unidades = filas[clase.fila].unidades;
            unidades = QString::number(unidades.toInt() + 1);
        }
        ++contadas[filas[clase.fila].modelo];
        Entity nuevo = clase.texto;
        Point &donde = nuevo.as<Text>()->position;
        donde = insercion.position;
        if (const auto aqui = documento.at(donde, 0.001 / MetrosPorUnidad(), MochetasTodas); !aqui.empty()) {
            const EntityPtr suya = MochetaDe(documento, insercion); // a corner has those of two
            donde = junto(documento, suya ? *suya : documento[aqui.front()], clase.rotulo, puestos).value_or(donde);
        }
        puestos.pon(donde);
        nuevo.editProperties([id](Properties &p) { p.set({rotulada, Property::Handle, id}); });
        nuevos.push_back(std::move(nuevo));
    }
    Undo paso(documento, "Memoria de Carpintería");
    for (const Id abertura : sinMarca)
        for (auto [anterior, ultimo] = anteriores.equal_range(abertura); anterior != ultimo; ++anterior)
            documento.remove(anterior->second);
    for (Entity &nuevo : nuevos)
        documento.add(std::move(nuevo));
    paso.commit();
    anota(documento, contadas);
    std::erase_if(filas, [&](const Fila &f) { return enLugarDe.contadas.contains(f.modelo) && f.unidades == "0"; });
    OrdenaValores(filas);
}
