// The set-up of a drawing after a load.
#include "preparacion_dibujo.h"

#include "alturas_fijas.h"
#include "bloques.h"
#include "capa_oculta.h"
#include "carpetas.h"
#include "comprobaciones.h"
#include "dialogos/aplica_ajustes.h"
#include "document/dimension_parts.h"
#include "grupos_capas.h"
#include "informe_lectura.h"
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

#include <QFileInfo>

using namespace engine;

namespace {

void ponAyudas(Document &documento) {
    documento.changeSettings([](Settings &valores) {
        valores.snaps = static_cast<std::uint32_t>(ajustes.Aproximacion);
        valores.ortho = ajustes.ModoOrto;
        valores.orthoAngle = 0;
    });
}

// Older drawings hold the shade of locked layers in the entities themselves, with their own colour beside it.
void recuperaColores(Document &documento, SpaceId espacio) {
    const QString propio = "T";
    for (const Id id : documento.all({.tags = {propio}}, espacio))
        documento.change(id, [&propio](Entity &entidad) {
            entidad.color = static_cast<Color>(entidad.properties().find(propio)->integer());
            entidad.editProperties([&propio](Properties &propiedades) { propiedades.removeAll(propio); });
        });
}

// Two drawings may refer to each other. The copy of this one in the other is left out: it would grow with each reading.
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

// Reads the files of external references anew. When one is missing, the drawing keeps showing what it had read of it.
void leeReferenciasExternas(Document &documento) {
    const QString carpeta = QFileInfo(documento.fileName()).path();
    for (const Block &bloque : ReferenciasExternas(documento)) {
        const QString ruta = BuscaReferencia(bloque.file, carpeta);
        if (!ruta.isEmpty()) {
            files::Loaded leida;
            const BlockId leido = CargaBloque(documento, ruta, bloque.name, &leida);
            if (!leido) continue;
            documento.change(leido, [&](Block &suyo) { suyo.file = bloque.file; });
            InformaDeLectura(ruta, leida, ruta);
        } else if (documento.used(bloque.id)) {
            FIni->AnadeHistorial(textos::NoEncontrado + bloque.file);
        }
    }
    quitaSusPropiasCopias(documento);
}

// Our own formats keep the background; what comes from elsewhere gets the user's.
void ponFondo(Document &documento) {
    const Registro::Formato *formato = FIni->registro.formato(documento.fileName());
    if (formato && !formato->propio)
        documento.change(documento.activeLayout(), [](Layout &modelo) {
            modelo.background = RojoAzul(static_cast<std::uint32_t>(ajustes.ColorFondo));
        });
}

// A drawing may come with a hidden or locked current layer. Layer "0" becomes current then.
void muestraCapaActual(Document &documento) {
    const auto cerrada = [](const Layer &capa) { return EstaOculta(capa) || capa.locked; };
    const LayerId actual = documento.current().layer, cero = documento.layers().at(0).id;
    if (cerrada(documento.layers()[actual]))
        PonCapaActual(documento, cerrada(documento.layers()[cero]) ? actual : cero);
}

// The program's own hatch patterns are in every drawing, wherever it comes from.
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
    dibujo.aplicaAjustes();
    ponAyudas(documento);
    CompruebaFlechas(documento);
    documento.activate(documento.layouts().at(0).id);
    AplicaGrupo(documento, GrupoModelo);
    BorraGrupo(documento, GrupoModelo);
    ponFondo(documento);
    ponPatrones(documento);
    muestraCapaActual(documento);
    leeReferenciasExternas(documento);
    QuitaPresentacionesVacias(documento);
    if (dibujo.sinNombre()) CambiaEstilosCota(documento, UnidadDe(documento));
    RecuperaAlturasFijas(documento);
    ActualizaSegnales(documento);
    AplicaEstiloSegnales(documento);
    for (const Layout &hoja : documento.layouts()) {
        recuperaColores(documento, hoja.space);
        escribeTotales(documento, hoja.space);
    }
    for (const Block &bloque : documento.blocks()) {
        escribeTotales(documento, bloque.space);
        PreparaMascaras(documento, bloque.id);
    }
    ActualizaZonasTextos(documento);
    documento.changeCurrent(
        [](Current &actual) { actual.textHeight = LeeLongitud(ajustes.AlturaTexto).value_or(actual.textHeight); });
}

} // namespace

void RegistraPreparacionDibujo(Registro &registro) {
    registro.dibujoAbierto += inicializaVentanaDibujo;
    registro.antesDeGuardar += GuardaAlturasFijas;
}
