// The set-up of a drawing after a load.
#include "preparacion_dibujo.h"

#include "alturas_fijas.h"
#include "bloques.h"
#include "capa_oculta.h"
#include "carpetas.h"
#include "dialogos/aplica_ajustes.h"
#include "document/dimension_parts.h"
#include "grupos_capas.h"
#include "mascaras.h"
#include "presentaciones/presentaciones.h"
#include "propiedades/capas.h"
#include "registro.h"
#include "segnales.h"
#include "textos_programa.h"
#include "unidad_dibujo.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "zonas_texto.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <map>

using namespace engine;

namespace {

// How new the files were that a drawing's blocks are taken from, by their names, and what came of them, which an undo
// takes back; no time: not found.
struct Lectura {
    QDateTime escrita;
    std::vector<Id> contenido;
    bool operator==(const Lectura &) const = default;
};
std::map<std::pair<const TForm1 *, QString>, Lectura> leidas;

// Drawings that show each other: what another one shows of this one would grow with each reading.
void quitaSusPropiasCopias(Document &documento) {
    const QString suya = QFileInfo(documento.fileName()).canonicalFilePath();
    std::vector<Block> copias = ReferenciasExternas(documento);
    std::erase_if(copias, [&](const Block &bloque) {
        return suya.isEmpty() || QFileInfo(bloque.file).canonicalFilePath() != suya;
    });
    for (const Block &copia : copias) {
        for (const Block &otro : documento.blocks())
            for (const Id id : documento.ids(otro.space))
                if (const auto *puesta = documento[id].as<Insert>(); puesta && puesta->block == copia.id)
                    documento.remove(id);
        if (!documento.used(copia.id)) documento.remove(copia.id);
    }
}

// What a block takes from another file is read anew. Until that is found again, the drawing shows what it holds of it.
void leeReferenciasExternas(TForm1 &dibujo, bool soloCambiadas) {
    Document &documento = dibujo.documento();
    const QString carpeta = QFileInfo(documento.fileName()).path();
    const auto lectura = [&](const Block &bloque, const SitioReferencia &sitio) {
        return Lectura{sitio.path.isEmpty() ? QDateTime() : QFileInfo(sitio.path).lastModified(),
                       documento.ids(bloque.space)};
    };
    for (const Block &bloque : ReferenciasExternas(documento)) {
        const SitioReferencia sitio(bloque, carpeta, !soloCambiadas);
        const auto antes = leidas.find({&dibujo, bloque.name});
        if (soloCambiadas && antes != leidas.end() && antes->second == lectura(bloque, sitio)) continue;
        if (sitio.path.isEmpty()) {
            if (documento.used(bloque.id)) FIni->AnadeHistorial(textos::NoEncontrado + bloque.file);
        } else if (const BlockId leido = CargaBloque(documento, sitio.path, bloque.name))
            documento.change(leido, [&](Block &suyo) { suyo.file = sitio.name; });
    }
    quitaSusPropiasCopias(documento);
    for (const Block &bloque : ReferenciasExternas(documento))
        leidas[{&dibujo, bloque.name}] = lectura(bloque, {bloque, carpeta, false});
}

// Our own formats keep the background; what comes from elsewhere gets the user's.
void ponFondo(Document &documento) {
    const Registro::Formato *formato = FIni->registro.formato(documento.fileName());
    if (formato && !formato->propio)
        documento.change(documento.activeLayout(), [](Layout &modelo) {
            modelo.background = RojoAzul(static_cast<std::uint32_t>(ajustes.ColorFondo));
        });
}

void ponValoresIniciales(Document &documento) {
    documento.changeSettings([](Settings &valores) { valores.pointMode = ajustes.EstiloPunto; });
    if (const TextStyleId estilo = documento.textStyles().id(u"STANDARD"))
        documento.change(estilo, [](TextStyle &e) { e.font = ajustes.FuenteTextoStandard; });
    CambiaEstilosCota(documento, UnidadDe(documento));
}

// Other programs let their users draw on a layer that nobody sees.
void muestraCapaActual(Document &documento) {
    const auto cerrada = [](const Layer &capa) { return EstaOculta(capa) || capa.locked; };
    const LayerId actual = documento.current().layer, cero = documento.layers().at(0).id;
    if (cerrada(documento.layers()[actual]))
        PonCapaActual(documento, cerrada(documento.layers()[cero]) ? actual : cero);
}

// Those of the program are there in every drawing, wherever it comes from.
void ponPatrones(Document &documento) {
    static const std::vector<HatchPattern> propios = files::readPatterns(RutaFichero(CarpetaDatos() + "Varko.pat"));
    for (const HatchPattern &patron : propios)
        if (!documento.patterns().find(patron.name)) documento.add(patron);
}

// In some drawings a running total has no text: it counts from a point that the dimension remembers.
void escribeTotales(Document &documento, SpaceId espacio) {
    const QString cinta = "CINTA";
    for (const Id id : documento.all({.kinds = {Kind::Dimension}, .tags = {cinta}}, espacio))
        documento.change(id, [&](Entity &entidad) {
            Dimension &cota = *entidad.as<Dimension>(), total = cota;
            if (const Point *inicio = std::get_if<Point>(&entidad.properties().find(cinta)->value))
                total.first = *inicio;
            if (cota.own->text.isEmpty())
                cota.own.edit([&](DimensionDetails &propio) { propio.text = measuredText(documento, total); });
            entidad.editProperties([&](Properties &propiedades) { propiedades.removeAll(cinta); });
        });
}

void inicializaVentanaDibujo(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    documento.activate(documento.layouts().at(0).id);
    AplicaGrupo(documento, GrupoModelo);
    BorraGrupo(documento, GrupoModelo);
    ponFondo(documento);
    ponPatrones(documento);
    muestraCapaActual(documento);
    leeReferenciasExternas(dibujo, false);
    QuitaPresentacionesVacias(documento);
    if (dibujo.sinNombre()) ponValoresIniciales(documento);
    RecuperaAlturasFijas(documento);
    ActualizaSegnales(documento);
    AplicaEstiloSegnales(documento);
    for (const Layout &hoja : documento.layouts())
        escribeTotales(documento, hoja.space);
    for (const Block &bloque : documento.blocks()) {
        escribeTotales(documento, bloque.space);
        PreparaMascaras(documento, bloque.id);
    }
    ActualizaZonasTextos(documento);
    documento.changeCurrent(
        [](Current &actual) { actual.textHeight = LeeLongitud(ajustes.AlturaTexto).value_or(actual.textHeight); });
}

} // namespace

void AnotaReferencias(Document &copia, const QString &ruta) {
    const QDir carpeta = QFileInfo(ruta).absoluteDir();
    for (const Block &bloque : ReferenciasExternas(copia))
        copia.change(bloque.id, [&](Block &b) {
            b.properties.set({CaminoReferencia, Property::Text,
                              carpeta.relativeFilePath(QFileInfo(bloque.file).absoluteFilePath())});
        });
}

void SigueReferencias(TForm1 &dibujo, const QString &ruta) {
    if (dibujo.sinNombre()) return;
    Document &documento = dibujo.documento();
    const QDir antes = QFileInfo(dibujo.fichero()).absoluteDir(), ahora = QFileInfo(ruta).absoluteDir();
    const WithoutUndo callado(documento);
    for (const Block &bloque : ReferenciasExternas(documento)) {
        if (QFileInfo::exists(bloque.file)) continue;
        const QString aqui = QDir::cleanPath(ahora.filePath(antes.relativeFilePath(bloque.file)));
        if (QFileInfo(aqui).isFile()) documento.change(bloque.id, [&](Block &b) { b.file = aqui; });
    }
}

void RecargaReferencias(TForm1 &dibujo) {
    Undo paso(dibujo.documento(), "Regenera");
    leeReferenciasExternas(dibujo, true);
    paso.commit();
}

void RegistraPreparacionDibujo(Registro &registro) {
    registro.dibujoAbierto += inicializaVentanaDibujo;
    registro.antesDeGuardar += GuardaAlturasFijas;
}
