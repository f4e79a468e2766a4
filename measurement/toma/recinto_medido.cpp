#include "recinto_medido.h"

#include "ajustes.h"
#include "arbol.h"
#include "calidades.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "consultas.h"
#include "geometry/curves.h"
#include "lados.h"
#include "lectura/huecos.h"
#include "lectura/recinto.h"
#include "medidas.h"
#include "nota_lugar.h"
#include "numeros.h"
#include "recintos_tipo.h"
#include "texto_entidad.h"
#include "textos_medicion.h"

#include <QRegularExpression>

using namespace engine;

namespace medicion {

namespace {

const Filter textos{.kinds = {Kind::Text, Kind::MultilineText}};

QString sinSuperficie(const Entity &texto) {
    static const QRegularExpression superficie("[\\d.,]+\\s*\\p{L}+[²2]");
    return QString(::TextoDe(texto)->string).remove(superficie).section('\n', 0, 0).simplified();
}

// What is too long keeps its number, or the letter of its flat: "Dormito. 1", "Dormito. B".
QString corto(const QString &escrito) {
    static const QRegularExpression numero("(\\s+\\p{L})?\\s*\\d*$");
    constexpr qsizetype cabe = 10;
    const QString final = numero.match(escrito).captured();
    return escrito.size() <= cabe ? escrito : escrito.left(cabe - 1 - final.size()) + '.' + final;
}

// In which room a text is written: one that begins in a wall, where its middle stands.
Point dondeNombra(const Document &documento, const Entity &texto) {
    const Point principio = ::TextoDe(texto)->position, medio = documento.box(texto).centre();
    const auto enRecinto = [&](Point p) { return RecintoEn(documento, p, Lindes::Muros).has_value(); };
    return !enRecinto(principio) && enRecinto(medio) ? medio : principio;
}

// A bar has its own name within that of its room.
double sitioDe(const Document &documento, const Text &texto) {
    const auto figura = FiguraAlrededor(documento, texto.position);
    return figura ? curves::area(Bordes(*figura).front()) : 0;
}

// The largest text that is no area: "Salón".
void leeNombre(RecintoMedido &medido, const Document &documento, const Polyline &contorno) {
    static const QRegularExpression letras("\\p{L}{2}");
    const Text *mayor = nullptr;
    for (const Id id : documento.in(curves::box(contorno), Reach::Crossing, textos)) {
        const Text &texto = *::TextoDe(documento[id]);
        const QString escrito = sinSuperficie(documento[id]);
        if ((mayor && texto.height < mayor->height) || !escrito.contains(letras)) continue;
        if (!curves::inside(contorno, texto.position) &&
            !curves::inside(contorno, dondeNombra(documento, documento[id])))
            continue;
        if (mayor && texto.height == mayor->height && sitioDe(documento, texto) < 1.01 * sitioDe(documento, *mayor))
            continue;
        mayor = &texto;
        medido.nombre = corto(escrito);
    }
    const auto igual = [&](Id id) { return corto(sinSuperficie(documento[id])) == medido.nombre; };
    medido.unico = !medido.nombre.isEmpty() && std::ranges::count_if(documento.all(textos), igual) == 1;
}

} // namespace

std::vector<Id> SinMarcas(const Document &documento, std::span<const Id> ids) {
    std::vector<Id> unicas;
    std::multimap<std::pair<double, double>, Id> lugares;
    for (const Id id : ids) {
        const Entity &entidad = documento[id];
        if (entidad.properties().has(Nota::deMarca)) continue;
        const Point esquina = documento.box(entidad).min;
        const auto [primera, ultima] = lugares.equal_range({esquina.x, esquina.y});
        if (std::any_of(primera, ultima,
                        [&](const auto &otra) { return documento[otra.second].shape == entidad.shape; }))
            continue;
        lugares.emplace(std::pair(esquina.x, esquina.y), id);
        unicas.push_back(id);
    }
    return unicas;
}

QString NombreEscrito(const Document &documento, const Polyline &contorno) {
    RecintoMedido medido;
    leeNombre(medido, documento, contorno);
    return medido.nombre;
}

std::vector<Point> DondeSeEscribe(const Document &documento, const QString &nombre) {
    std::vector<Point> puntos;
    for (const Id id : documento.all(textos))
        if (corto(sinSuperficie(documento[id])) == nombre) puntos.push_back(dondeNombra(documento, documento[id]));
    return puntos;
}

static Pieza sinReferencia(const Document &documento, const Entity &abertura) {
    const QString &capa = documento.layers()[abertura.layer].name;
    if (const auto *bloque = abertura.as<Insert>()) {
        const auto propia = CarpinteriaPropia(documento, documento.blocks()[bloque->block].name);
        return {.nombre = NombrePuertaNormalizado(ClaveCarpinteria(documento, *bloque)),
                .ancho = propia ? propia->ancho * std::abs(bloque->xScale) * ajustes.metrosPorUnidad() : 0,
                .capa = capa};
    }
    return {.nombre = "VARKO_HU_" +
                      QString::number(std::lround(GruesoMuro(documento, abertura) * ajustes.metrosPorUnidad() * 10000)),
            .capa = capa};
}

Pieza LeeAbertura(const Document &documento, const Entity &abertura, const Referencias &referencias) {
    Pieza pieza = sinReferencia(documento, abertura);
    if (abertura.as<Insert>()) pieza.referencia = referencias(abertura);
    return pieza;
}

RecintoMedido LeeRecinto(const Document &documento, const Contorno &contorno) {
    const double metros = ajustes.metrosPorUnidad();
    RecintoMedido medido{.area = Redondeados(Superficie(contorno) * metros * metros)};
    double perimetro = 0;
    std::vector<Id> objetos;
    for (const Polyline &borde : Bordes(contorno)) {
        const Huecos huecos = HuecosDeRecinto(documento, borde);
        const Polyline suyo = std::get<Polyline>(curves::transformed(borde, Transform::scale({}, metros, metros)));
        for (const Id id : huecos.aberturas) {
            medido.aberturas.push_back(id);
            medido.carpinterias.push_back(sinReferencia(documento, documento[id]));
            medido.carpinterias.back().lado = LadoDe(suyo, documento.box(documento[id]).centre() * metros);
            if (std::ranges::count(huecos.pasantes, id)) medido.carpinterias.back().caras = 2;
        }
        if (medido.bordes.empty()) {
            leeNombre(medido, documento, borde);
            objetos = huecos.objetos;
        } else {
            std::erase_if(objetos, [&](Id id) { return std::ranges::count(huecos.objetos, id) > 0; });
        }
        medido.bordes.push_back(suyo);
        perimetro += curves::length(medido.bordes.back());
    }
    medido.perimetro = Redondeados(perimetro);
    medido.muebles = SinMarcas(documento, objetos);
    for (const Id id : medido.muebles)
        medido.objetos.push_back({.nombre = documento.blocks()[documento[id].as<Insert>()->block].name,
                                  .capa = documento.layers()[documento[id].layer].name});
    return medido;
}

void PonReferencias(RecintoMedido &medido, const Document &documento, const Referencias &referencias) {
    for (std::size_t i = 0; i < medido.aberturas.size(); ++i)
        if (const Entity &abertura = documento[medido.aberturas[i]]; abertura.as<Insert>())
            medido.carpinterias[i].referencia = referencias(abertura);
    for (std::size_t i = 0; i < medido.muebles.size(); ++i)
        medido.objetos[i].referencia = referencias(documento[medido.muebles[i]]);
}

QString AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo) {
    QString ajena;
    struct Grupo {
        int piezas = 0, caras = 0;
        QString capa{};
    };
    std::map<Pieza, Grupo> grupos;
    for (Pieza pieza : piezas) {
        if (pieza.referencia.isEmpty()) pieza.comun = CalidadBloque(base, pieza.nombre, pieza.capa, signo < 0);
        Grupo &suyo = grupos[pieza];
        suyo.capa = !suyo.piezas || suyo.capa == pieza.capa ? pieza.capa : QString();
        ++suyo.piezas;
        suyo.caras += pieza.caras;
    }
    for (const auto &[pieza, grupo] : grupos) {
        Objeto objeto = donde;
        objeto.Unidades = signo < 0 ? -grupo.caras : grupo.piezas;
        objeto.NombreBloque = pieza.nombre;
        objeto.Capa = grupo.capa;
        const bool abertura = donde.IdParamento || TipoDe(pieza.nombre) || pieza.ancho > 0;
        objeto.Texto = abertura ? DescripcionCarpinteria(pieza.nombre) : pieza.nombre;
        objeto.Calidad = pieza.referencia;
        if (pieza.ancho > 0) {
            objeto.Lo = pieza.ancho;
            objeto.Al = ajustes.AlturaPuertas.enMetros();
        }
        if (pieza.referencia.isEmpty()) {
            objeto.Calidad = pieza.comun.Calidad;
            objeto.IdCalidad = pieza.comun.IdCalidad;
        } else {
            PonCalidad(base, objeto); // a new one has the size of this opening
            const double ancho = pieza.ancho > 0 ? pieza.ancho : Largo(LeeCarpinteria(pieza.nombre));
            const auto calidad = Lee<Calidad>(base, Lado::Proyecto, objeto.IdCalidad.value_or(0));
            if (ancho > 0 && calidad && calidad->LoPropia && std::abs(calidad->Lo.value_or(ancho) - ancho) > 0.005)
                ajena = calidad->Codigo;
            objeto.NombreBloque = QString();
        }
        objeto.Tomada = objeto.Calidad.isNull() ? QString("") : objeto.Calidad;
        const qint64 contada = GuardaObjeto(base, objeto);
        if (signo < 0 || grupo.caras == grupo.piezas ||
            !Dato<qint64>(base, Lado::Proyecto, sql::HuecoDeObjeto, contada))
            continue;
        objeto.Unidades = grupo.piezas - grupo.caras; // it comes off the other side of its wall, too
        GuardaObjeto(base, objeto);
    }
    return ajena;
}

Tomado AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto, const Anteriores &antes) {
    if (!recinto)
        recinto = GuardaRecinto(base, {.IdPlanta = planta ? planta : NoHayPlanta(base),
                                       .Superficie = medido.area,
                                       .TextoCorto = opciones.nombre,
                                       .CalidadV = opciones.calidadV,
                                       .CalidadS = opciones.calidadS,
                                       .CalidadT = opciones.calidadT});
    const QString nombre = Lee<Recinto>(base, Lado::Proyecto, recinto).value_or(Recinto()).TextoCorto;
    Tomado tomado{recinto};
    const auto anade = [&](QChar VST, const QString &calidad, std::vector<Paramento> todos, std::size_t cual = 0) {
        for (Paramento &uno : todos) {
            uno.IdRecinto = recinto;
            uno.Calidad = calidad;
        }
        const Paramento paramento = antes.conserva(todos, cual, calidad != antes.referencia(todos[cual].VST));
        if (!paramento.Calidad.isEmpty()) CalidadDe(base, paramento.Calidad, TextoCalidad(VST, calidad, nombre));
        const qint64 id = GuardaParamento(base, paramento);
        if (!tomado.paramento) tomado.paramento = id;
        return id;
    };

    if (opciones.objetos) AnadePiezas(base, medido.objetos, {.IdRecinto = recinto});
    std::map<QString, qint64> caras; // by how long the side is
    if (opciones.perimetro) {
        std::vector<Paramento> lados;
        QStringList largos;
        for (const Polyline &borde : medido.bordes)
            largos += LadosRecinto(borde);
        if (opciones.agrupa) largos = {QString::number(medido.perimetro, 'f', 2)};
        const std::vector<Repeticion> grupos = RepeticionesLista(largos);
        const bool uno = grupos.size() == 1 && grupos[0].veces == 1;
        for (const Repeticion &grupo : grupos)
            lados.push_back(
                {.Unidades = double(grupo.veces),
                 .Lo = grupo.texto.toDouble(),
                 .Ax = {},
                 .TextoCorto = uno ? QStringLiteral("Vert.") : QStringLiteral("Par.%1").arg(lados.size() + 1, 3)});
        for (std::size_t i = 0; i < grupos.size(); ++i)
            caras[grupos[i].texto] = anade('V', opciones.calidadV, lados, i);
    }
    const qint64 vertical = tomado.paramento;
    if (medido.area > 0 && opciones.suelo)
        anade('S', opciones.calidadS, {{.Al = {}, .Ax = medido.area, .TextoCorto = textos::Suelo, .VST = "S"}});
    if (medido.area > 0 && opciones.techo)
        anade('T', opciones.calidadT, {{.Al = {}, .Ax = medido.area, .TextoCorto = textos::Techo, .VST = "T"}});
    if (!vertical || !opciones.carpinterias) return tomado;
    std::map<qint64, std::vector<Pieza>> suyas; // each comes off its own wall
    for (const Pieza &pieza : medido.carpinterias) {
        const auto cara = caras.find(pieza.lado);
        suyas[cara == caras.end() ? vertical : cara->second].push_back(pieza);
    }
    for (const auto &[cara, piezas] : suyas)
        if (const QString ajena = AnadePiezas(base, piezas, {.IdParamento = cara}, opciones.cuenta ? 1 : -1);
            !ajena.isEmpty())
            tomado.ajena = ajena;
    return tomado;
}

} // namespace medicion
