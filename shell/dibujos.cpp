// Opening, saving and closing drawings.
#include "dibujos.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "capas_ventanas.h"
#include "carpetas.h"
#include "comandos.h"
#include "copias_seguridad.h"
#include "cuenta_lectura.h"
#include "dialogos/aplica_ajustes.h"
#include "files/files.h"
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
#include <QStandardPaths>
#include <QTabBar>

using engine::files::Loaded, engine::files::Saved;

namespace {

const QString marcaFichero = "FICHERO", marcaSinGuardar = "SINGUARDAR", marcaIncompleto = "INCOMPLETO";
QString carpetaActual; // where the file dialogs begin

// The program's own folder, with the last drawing and the backup copies, is no place to look for others.
bool esDelUsuario(const QString &ruta) {
    return !QFileInfo(ruta).absoluteFilePath().startsWith(CarpetaDatos());
}

// The user goes on where he was.
const QString &carpeta() {
    if (!carpetaActual.isEmpty()) return carpetaActual;
    const auto ultimo = std::ranges::find_if(Recientes(), esDelUsuario);
    carpetaActual = ultimo != Recientes().end() ? QFileInfo(*ultimo).absolutePath()
                                                : QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    if (!QFileInfo(carpetaActual).isDir()) carpetaActual = QDir::homePath();
    return carpetaActual;
}

TForm1 *ventanaCon(const QString &ruta, const TForm1 *salvo = nullptr) {
    for (TForm1 *dibujo : FIni->dibujos())
        if (dibujo != salvo && !dibujo->sinNombre() && MismoFichero(dibujo->fichero(), ruta)) return dibujo;
    return nullptr;
}

QString rutaUltimo() {
    return RutaFichero(CarpetaDatos() + fichero::UltimoDibujo);
}

QDateTime cambiadoEnDisco(const QString &ruta) {
    return QFileInfo(ruta).lastModified();
}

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

bool esDeOtros(const Registro::Formato *formato) {
    return formato && !formato->propio && formato->escribe;
}

Loaded lee(const QString &ruta) {
    const Registro::Formato *formato = FIni->registro.formato(ruta);
    Trabajo trabajo(textos::Leyendo + QFileInfo(ruta).fileName());
    Loaded leido = trabajo.aparte([&](const engine::files::Progress &progreso) {
        return formato ? formato->lee(ruta, progreso) : engine::files::load(ruta, progreso);
    });
    if (leido && esDeOtros(formato)) RecogeDeVentanas(*leido.document);
    return leido;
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

QStringList filtrosGuardar() {
    QStringList filtros;
    for (const Registro::Formato &formato : FIni->registro.formatos)
        if (!formato.nombre.original.isEmpty()) filtros += formato.nombre + " (*." + formato.final + ')';
    return filtros;
}

// A file that is open already is brought to the front, and read again only when the user wants what is on disk.
TForm1 *abre(const QString &ruta) {
    TForm1 *abierta = ventanaCon(ruta);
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

// ---- Saving

// A copy goes into the file, with what the subsystems do to it; `anade` has the last word.
template <class Anade>
Saved escribe(const TForm1 &dibujo, const QString &ruta, Anade anade) {
    engine::Document copia(dibujo.documento());
    FIni->registro.antesDeGuardar(copia);
    anade(copia);
    Trabajo trabajo(Traduce("Guardando: ") + QFileInfo(ruta).fileName());
    const Registro::Formato *formato = FIni->registro.formato(ruta);
    if (esDeOtros(formato)) RepartePorVentanas(copia);
    return trabajo.aparte([&](const engine::files::Progress &progreso) {
        return formato && formato->escribe ? formato->escribe(copia, ruta, progreso)
                                           : engine::files::save(copia, ruta, progreso);
    });
}

// Why the drawing should not go over its own file without a question; empty: no reason.
QString reparo(const TForm1 &dibujo) {
    if (dibujo.incompleto)
        return Traduce(
            "No se pudo leer todo lo que hay en este archivo; al guardar encima se pierde el resto. ¿Guardar "
            "encima?");
    if (dibujo.enDisco.isValid() && QFileInfo::exists(dibujo.fichero()) &&
        cambiadoEnDisco(dibujo.fichero()) != dibujo.enDisco)
        return Traduce("Otro programa ha cambiado este archivo desde que se abrió. ¿Guardar encima?");
    return {};
}

bool guardaEn(TForm1 &dibujo, const QString &ruta) {
    if (!DejaReemplazar(dibujo, ruta)) return false;
    const Saved guardado = escribe(dibujo, ruta, [](engine::Document &) {});
    if (!guardado) {
        if (!guardado.error.isEmpty()) // else the user has stopped it
            Avisa(textos::DibujoNoGrabado + "\n\nError: " + guardado.error);
        return false;
    }
    if (!guardado.messages.empty()) {
        QStringList perdidos;
        for (const Loaded::Message &mensaje : guardado.messages)
            perdidos += QString("%1 (%2)").arg(mensaje.detail).arg(mensaje.count);
        Avisa(Traduce("Este tipo de archivo no admite algunos elementos, que no se han guardado:") + "\n\n" +
              perdidos.join('\n'));
    }
    dibujo.ponFichero(ruta);
    dibujo.documento().setModified(false);
    dibujo.setWindowModified(false);
    dibujo.enDisco = cambiadoEnDisco(ruta);
    dibujo.incompleto = false;
    carpetaActual = QFileInfo(ruta).absolutePath();
    AnadeReciente(ruta);
    return true;
}

} // namespace

QString CarpetaDelPlano() {
    const TForm1 *dibujo = FIni->dibujoActivo();
    return dibujo && !dibujo->sinNombre() ? QFileInfo(dibujo->fichero()).absolutePath() : carpeta();
}

QString JuntoAlPlano(const QString &final) {
    const TForm1 *dibujo = FIni->dibujoActivo();
    return QDir(CarpetaDelPlano()).filePath((dibujo ? QFileInfo(dibujo->fichero()).completeBaseName() : "") + final);
}

bool DejaReemplazar(const TForm1 &dibujo, const QString &ruta) {
    const QString nombre = "\n\n" + QDir::toNativeSeparators(ruta);
    if (ventanaCon(ruta, &dibujo)) {
        Avisa(Traduce("Ese archivo está abierto en otra ventana; elija otro nombre:") + nombre);
        return false;
    }
    if (!MismoFichero(ruta, dibujo.fichero())) return true;
    const QString motivo = reparo(dibujo);
    return motivo.isEmpty() || PreguntaSustituir(motivo + nombre);
}

TForm1 *NuevoDibujo(const QString &elegido) {
    const QString nombre = elegido.isEmpty() ? nombreLibre() : elegido, plantilla = RutaPlantilla();
    Loaded leido = lee(plantilla);
    const bool falta = !leido;
    if (falta) leido.document = std::make_unique<engine::Document>();
    FijaImagenes(*leido.document, plantilla);
    if (leido.document->settings().realUnits == 0) { // the shipped ones are in metres
        const bool propia = plantilla != RutaFichero(CarpetaDatosComun() + fichero::Plantilla);
        PonUnidad(*leido.document, propia ? UnidadElegida() : 0, true);
    }
    const double antes = FactoresUnidad[UnidadDe(*leido.document)];
    ConvierteUnidad(*leido.document, UnidadElegida());
    TForm1 &dibujo = FIni->anade();
    recibe(dibujo, std::move(leido), nombre);
    CuentaImagenes(dibujo.documento(), plantilla);
    dibujo.MotorDibujo->zoom(ajustes.metrosPorUnidad() / antes, engine::Point{});
    if (static bool avisado = false; falta && !std::exchange(avisado, true))
        Avisa(Traduce("No se puede leer la plantilla de dibujo; los dibujos nuevos empiezan vacíos:") + "\n\n" +
              QDir::toNativeSeparators(plantilla));
    dibujo.documento().setModified(false);
    return &dibujo;
}

TForm1 *AbreFichero(const QString &ruta, TForm1 *en) {
    const QString enDisco = RutaFichero(ruta);
    const QDateTime escrito = cambiadoEnDisco(enDisco);
    Loaded leido = lee(enDisco);
    const engine::Property *original = leido ? leido.document->properties().find(marcaFichero) : nullptr;
    CuentaLectura(enDisco, leido, original ? original->text() : enDisco); // which may be a copy of another one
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
    CuentaTamano(dibujo.documento(), propio ? 0.1 : 1); // others often state a unit in which nobody has drawn
    if (esDelUsuario(enDisco)) carpetaActual = QFileInfo(enDisco).absolutePath();
    return &dibujo;
}

void AbreDibujo(const QString &desde) {
    const QString ruta = QFileDialog::getOpenFileName(FIni, Traduce("Abrir"), desde.isEmpty() ? carpeta() : desde,
                                                      filtroAbrir(), nullptr, QFileDialog::HideNameFilterDetails);
    if (!ruta.isEmpty()) abre(ruta);
}

bool HayDibujoEnCurso() {
    return QFileInfo::exists(rutaUltimo());
}

TForm1 *AbreUltimoDibujo() {
    TForm1 *dibujo = AbreFichero(rutaUltimo());
    if (!dibujo) return nullptr;
    engine::Document &documento = dibujo->documento();
    engine::Properties propiedades = documento.properties();
    const engine::Property *fichero = propiedades.find(marcaFichero);
    const QString nombre = fichero ? fichero->text() : nombreLibre();
    // After a crash the drawing itself may be newer.
    if (cambiadoEnDisco(nombre) > dibujo->enDisco)
        if (TForm1 *reciente = AbreFichero(nombre, dibujo)) return reciente;
    // It is the drawing that it was, under its own name, and with what was not saved there.
    dibujo->ponFichero(nombre);
    dibujo->enDisco = dibujo->sinNombre() ? QDateTime() : cambiadoEnDisco(nombre);
    const bool sinGuardar = propiedades.has(marcaSinGuardar);
    dibujo->incompleto |= propiedades.has(marcaIncompleto);
    for (const QString &marca : {marcaFichero, marcaSinGuardar, marcaIncompleto})
        propiedades.removeAll(marca);
    const engine::WithoutUndo callado(documento);
    documento.setProperties(propiedades);
    documento.setModified(sinGuardar);
    return dibujo;
}

bool GuardaUltimoDibujo(const TForm1 &dibujo) {
    return escribe(dibujo, rutaUltimo(), [&dibujo](engine::Document &copia) {
               engine::Properties propiedades = copia.properties();
               propiedades.add(marcaFichero, dibujo.fichero());
               if (dibujo.documento().modified()) propiedades.add(marcaSinGuardar, 1);
               if (dibujo.incompleto) propiedades.add(marcaIncompleto, 1);
               copia.setProperties(propiedades);
           })
        .done;
}

QString CopiaMasNueva() {
    const QFileInfo copia = UltimaCopiaSeguridad();
    return copia.isFile() && copia.lastModified() > cambiadoEnDisco(rutaUltimo()) ? copia.fileName() : QString();
}

bool GuardaCopia(const TForm1 &dibujo) {
    return GuardaCopiaSeguridad(
        dibujo.documento(), [](const QString &linea) { FIni->AnadeHistorial(linea); },
        [&](engine::Document &copia) {
            FIni->registro.antesDeGuardar(copia);
            FijaImagenes(copia, dibujo.fichero()); // they don't lie beside the copy
        });
}

bool Guardarya(TForm1 &dibujo) {
    const QString ruta = dibujo.fichero();
    const Registro::Formato *formato = FIni->registro.formato(ruta);
    // A backup copy goes with the others of its age: a drawing that was opened from there needs another place.
    if (dibujo.sinNombre() || EsCopiaSeguridad(ruta) || (formato && !formato->escribe)) return GuardaDibujoComo(dibujo);
    if (const QDir carpeta = QFileInfo(ruta).dir(); !carpeta.exists()) { // renamed meanwhile, or a stick that is gone
        FIni->AnadeHistorial(textos::NoEncontrado + QDir::toNativeSeparators(carpeta.path()));
        return GuardaDibujoComo(dibujo);
    }
    return guardaEn(dibujo, ruta);
}

bool GuardaDibujoComo(TForm1 &dibujo) {
    const QFileInfo antes(dibujo.fichero());
    const bool conSitio = !dibujo.sinNombre() && !EsCopiaSeguridad(dibujo.fichero()) && antes.dir().exists();
    QFileDialog dialogo(FIni, Traduce("Guardar como"), conSitio ? antes.absolutePath() : carpeta(),
                        filtrosGuardar().join(";;"));
    dialogo.setAcceptMode(QFileDialog::AcceptSave);
    const auto ponFinal = [&dialogo](const QString &filtro) {
        dialogo.setDefaultSuffix(filtro.section("*.", -1).chopped(1));
    };
    QObject::connect(&dialogo, &QFileDialog::filterSelected, &dialogo, ponFinal);
    const QStringList filtros = filtrosGuardar().filter("*." + antes.suffix() + ')', Qt::CaseInsensitive);
    const QString filtro = conSitio && !filtros.isEmpty() ? filtros.front() : filtrosGuardar().front();
    dialogo.selectNameFilter(filtro);
    ponFinal(filtro);
    dialogo.selectFile(antes.completeBaseName());
    if (dialogo.exec() != QDialog::Accepted) return false;

    QString ruta = dialogo.selectedFiles().constFirst();
    // "plano.v2" is a name without an ending.
    if (filtrosGuardar().filter("*." + QFileInfo(ruta).suffix() + ')', Qt::CaseInsensitive).isEmpty()) {
        ruta += '.' + dialogo.defaultSuffix();
        if (!DejaSustituir(ruta)) return false;
    }
    return guardaEn(dibujo, ruta);
}

void AbreReciente(const QString &ruta) {
    if (TForm1 *abierta = ventanaCon(ruta))
        FIni->activa(*abierta);
    else if (QFileInfo::exists(ruta))
        abre(ruta);
    else
        FIni->AnadeHistorial(textos::NoEncontrado + ruta);
}

// ---- Closing

// Asks whether to save what is not saved.
static bool dejaCerrar(TForm1 &dibujo) {
    if (!dibujo.documento().modified()) return true;
    FIni->activa(dibujo); // the user sees what he is asked about
    const auto respuesta = PreguntaGuardar(textos::GuardarCambiosEn + dibujo.fichero() + u'?');
    return respuesta == QMessageBox::Yes ? Guardarya(dibujo) : respuesta == QMessageBox::No;
}

static bool cierraDibujo(TForm1 &dibujo) {
    if (FIni->ejecutor.trabajaEnDibujo()) {
        Avisa(textos::SalgaDeLaFuncion);
        return false;
    }
    if (!dejaCerrar(dibujo)) return false;
    if (FIni->dibujos().size() == 1) NuevoDibujo(); // one drawing is always open
    return true;
}

// Ends the program, unless the user keeps a drawing open.
static void quitaPrograma(const Registro &registro) {
    const TForm1 *enCurso = FIni->dibujoActivo(); // the next run can go on with it
    for (const auto &pregunta : registro.antesDeSalir)
        if (!pregunta()) return;
    for (TForm1 *dibujo : FIni->dibujos())
        if (!dejaCerrar(*dibujo)) return;
    if (enCurso && !GuardaUltimoDibujo(*enCurso))
        Avisa(Traduce("No se ha podido guardar el dibujo en curso para la próxima vez."));
    FIni->acaba();
}

void RegistraDibujos(Registro &registro) {
    const struct {
        const char *final;
        Texto nombre;
        bool propio;
    } formatos[] = {{"vdml", textos::DibujoVarko, true},   {"vdcl", textos::DibujoVarkoComprimido, true},
                    {"vdf", textos::DibujoVarkoVDF, true}, {"vdi", Texto(u""), true},
                    {"dwg", textos::DibujoDWG, false},     {"dxf", textos::DibujoDXF, false}};
    for (const auto &[final, nombre, propio] : formatos)
        registro.formatos.push_back({final, engine::files::load, engine::files::save, nombre, propio});
    registro.sinDibujo(comando::Nuevo, [] { NuevoDibujo(); });
    registro.sinDibujo(comando::Abre, [] { AbreDibujo(); });
    registro.sinDibujo("AbreCopiaSeg", abreCopiaSeguridad);
    registro.orden(comando::Guarda, [](TForm1 &dibujo) { GuardaDibujoComo(dibujo); });
    registro.accion("AccGuardaya", [](TForm1 &dibujo) { Guardarya(dibujo); }, {.modo = Rasgos::Directo});
    registro.antesDeCerrar.push_back(cierraDibujo);
    registro.sinDibujo(comando::Quita, [&registro] { quitaPrograma(registro); });
    registro.sinDibujo(comando::Cierra, [] {
        if (TForm1 *dibujo = FIni->dibujoActivo()) FIni->cierra(*dibujo);
    });
    for (const char *nombre : {"CerrarT", "TBItem19"})
        registro.sinDibujo(nombre, [] { FIni->cierraTodas(); });
}
