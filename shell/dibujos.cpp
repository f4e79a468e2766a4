#include "dibujos.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "capas_ventanas.h"
#include "carpetas.h"
#include "comandos.h"
#include "copias_seguridad.h"
#include "dialogos/aplica_ajustes.h"
#include "files/files.h"
#include "informe_lectura.h"
#include "recientes.h"
#include "registro.h"
#include "textos_programa.h"
#include "trabajo.h"
#include "traduccion.h"
#include "unidad_dibujo.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>

using engine::files::Loaded, engine::files::Progress, engine::files::Saved;

namespace {

// "Sin_Nombre00.dwg", with the first number that no open drawing has.
QString nombreLibre() {
    const QString principio = textos::SinNombre.original.toString();
    for (int n = 0;; ++n) {
        const QString nombre = principio + QString("%1.dwg").arg(n, 2, 10, QChar('0'));
        const auto dibujos = FIni->dibujos();
        if (std::none_of(dibujos.begin(), dibujos.end(), [&](const TForm1 *v) { return v->fichero() == nombre; }))
            return nombre;
    }
}

// Other programs hide layers in single windows of a sheet, Varko on whole sheets.
Loaded leeDeOtros(const QString &ruta, const Progress &progreso) {
    Loaded leido = engine::files::load(ruta, progreso);
    if (leido) RecogeDeVentanas(*leido.document);
    return leido;
}
Saved escribeParaOtros(const engine::Document &documento, const QString &ruta, const Progress &progreso) {
    engine::Document copia(documento);
    RepartePorVentanas(copia);
    return engine::files::save(copia, ruta, progreso);
}

Loaded lee(const QString &ruta) {
    const Registro::Formato *formato = FIni->registro.formato(ruta);
    Trabajo trabajo(textos::Leyendo + QFileInfo(ruta).fileName());
    return trabajo.aparte([&](const Progress &progreso) {
        return formato ? formato->lee(ruta, progreso) : engine::files::load(ruta, progreso);
    });
}

// The open drawing takes over what was read; until here nothing has changed.
void recibe(TForm1 &dibujo, Loaded &&leido, const QString &nombre) {
    const int antes = ajustes.UnidadesReales;
    dibujo.documento().replace(std::move(*leido.document));
    dibujo.ponFichero(nombre);
    FIni->registro.dibujoActivado(dibujo); // what its window shows is another one now
    if (ajustes.UnidadesReales != antes && ajustes.UnidadesReales < PiesYPulgadas)
        FIni->AnadeHistorial(Traduce("Unidades originales del dibujo") + ": " +
                             FIni->accion(QString("Uni%1").arg(ajustes.UnidadesReales))->text().remove(u'&'));
    const engine::WithoutUndo callado(dibujo.documento());
    FIni->registro.dibujoAbierto(dibujo);
}

QString filtroAbrir() {
    QStringList finales;
    for (const Registro::Formato &formato : FIni->registro.formatos)
        finales += "*." + formato.final;
    for (const QString &final : QStringList(finales)) // what comes from elsewhere may shout
        finales += final.toUpper();
    return textos::ArchivosDeDibujo + " (" + finales.join(' ') + ")";
}

// A file that is open already is brought to the front, and read again only when the user wants what is on disk.
TForm1 *abre(const QString &ruta) {
    TForm1 *abierta = FIni->dibujoDe(ruta);
    if (abierta) {
        FIni->activa(*abierta);
        const QString pregunta = textos::VolverAVersionGuardada + QFileInfo(ruta).fileName() + u'?';
        if (!PreguntaSustituir(pregunta)) return abierta;
    }
    TForm1 *dibujo = AbreFichero(ruta, abierta);
    if (dibujo) AnadeReciente(dibujo->fichero());
    return dibujo;
}

// Begins with the newest one.
void abreCopiaSeguridad() {
    const QFileInfo copia = UltimaCopiaSeguridad();
    if (copia.isFile())
        AbreDibujo(copia.filePath());
    else
        FIni->AnadeHistorial(Traduce("No hay copias de seguridad"));
}

} // namespace

QString CarpetaDelPlano() {
    const TForm1 *dibujo = FIni->dibujoActivo();
    return dibujo && !dibujo->sinNombre() ? QFileInfo(dibujo->fichero()).absolutePath() : CarpetaReciente();
}

void PonUnidadPlantilla(engine::Document &plantilla) {
    if (plantilla.settings().realUnits != 0) return;
    const bool propia = RutaPlantilla() != RutaFichero(CarpetaDatosComun() + fichero::Plantilla);
    PonUnidad(plantilla, propia ? UnidadElegida() : 0, true);
    if (!propia) PonUnidadCotas(plantilla, 0);
}

TForm1 *NuevoDibujo(const QString &elegido) {
    const QString nombre = elegido.isEmpty() ? nombreLibre() : elegido, plantilla = RutaPlantilla();
    Loaded leido = lee(plantilla);
    const bool falta = !leido;
    if (falta) leido.document = std::make_unique<engine::Document>();
    FijaImagenes(*leido.document, plantilla);
    PonUnidadPlantilla(*leido.document);
    const double antes = FactoresUnidad[UnidadDe(*leido.document)];
    ConvierteUnidad(*leido.document, UnidadElegida());
    TForm1 &dibujo = FIni->anade();
    recibe(dibujo, std::move(leido), nombre);
    InformaDeImagenes(dibujo.documento(), plantilla);
    dibujo.MotorDibujo->zoom(ajustes.metrosPorUnidad() / antes, engine::Point{});
    if (static bool avisado = false; falta && !std::exchange(avisado, true))
        Avisa(Traduce("No se puede leer la plantilla de dibujo; los dibujos nuevos empiezan vacíos:") + "\n\n" +
              QDir::toNativeSeparators(plantilla));
    dibujo.documento().setModified(false);
    return &dibujo;
}

TForm1 *AbreFichero(const QString &ruta, TForm1 *en) {
    const QString enDisco = RutaFichero(ruta);
    const QDateTime escrito = QFileInfo(enDisco).lastModified();
    Loaded leido = lee(enDisco);
    const engine::Property *original = leido ? leido.document->properties().find(marcaDeFichero) : nullptr;
    InformaDeLectura(enDisco, leido, original ? original->text() : enDisco); // which may be a copy of another one
    if (!leido) return nullptr;
    const bool incompleto = std::ranges::any_of(leido.messages, [](const Loaded::Message &mensaje) {
        using enum Loaded::Problem;
        return mensaje.problem == Damaged || mensaje.problem == Skipped || mensaje.problem == Stopped;
    });
    TForm1 &dibujo = en ? *en : FIni->anade();
    dibujo.incompleto = incompleto;
    dibujo.enDisco = escrito;
    const Registro::Formato *formato = FIni->registro.formato(enDisco);
    const bool propio = formato && formato->propio;
    recibe(dibujo, std::move(leido), QFileInfo(enDisco).absoluteFilePath());
    if (!propio) // nothing on the screen would tell why the pointer jumps
        dibujo.documento().changeSettings([](engine::Settings &valores) { valores.gridSnap = false; });
    dibujo.documento().setModified(false);
    // The program's own files bring the view in which they were left.
    if (!propio) {
        for (const engine::Layout &hoja : dibujo.documento().layouts())
            dibujo.documento().setView(hoja.space, {}); // its tab will show the whole sheet
        dibujo.MotorDibujo->zoomExtents();
    }
    InformaDeTamano(dibujo.documento(), propio ? 0.1 : 1); // others often state a unit in which nobody has drawn
    return &dibujo;
}

void AbreDibujo(const QString &desde) {
    const QString ruta =
        QFileDialog::getOpenFileName(FIni, Traduce("Abrir"), desde.isEmpty() ? CarpetaReciente() : desde, filtroAbrir(),
                                     nullptr, QFileDialog::HideNameFilterDetails);
    if (!ruta.isEmpty()) abre(ruta);
}

void AbreReciente(const QString &ruta) {
    if (TForm1 *abierta = FIni->dibujoDe(ruta))
        FIni->activa(*abierta);
    else if (QFileInfo::exists(ruta))
        abre(ruta);
    else
        FIni->AnadeHistorial(textos::NoEncontrado + ruta);
}

void RegistraDibujos(Registro &registro) {
    using engine::files::load, engine::files::save;
    const std::pair<const char *, Texto> propios[] = {{"vdml", textos::DibujoVarko},
                                                      {"vdcl", textos::DibujoVarkoComprimido},
                                                      {"vdf", textos::DibujoVarkoVDF},
                                                      {"vdi", Texto(u"")}};
    const std::pair<const char *, Texto> deOtros[] = {{"dwg", textos::DibujoDWG}, {"dxf", textos::DibujoDXF}};
    for (const auto &[final, nombre] : propios)
        registro.formatos.push_back({.final = final, .lee = load, .escribe = save, .nombre = nombre, .propio = true});
    for (const auto &[final, nombre] : deOtros)
        registro.formatos.push_back({.final = final, .lee = leeDeOtros, .escribe = escribeParaOtros, .nombre = nombre});
    registro.sinDibujo(comando::Nuevo, [] { NuevoDibujo(); });
    registro.sinDibujo(comando::Abre, [] { AbreDibujo(); });
    registro.sinDibujo("AbreCopiaSeg", abreCopiaSeguridad);
}
