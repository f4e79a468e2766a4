// Start and end of the program.
#include "arranque.h"

#include "acciones.h"
#include "ajustes.h"
#include "alias.h"
#include "aproximacion.h"
#include "avisos.h"
#include "ayuda.h"
#include "bienvenida.h"
#include "carpetas.h"
#include "cierre_dibujos.h"
#include "comandos.h"
#include "copias_seguridad.h"
#include "deshacer.h"
#include "dialogos/activa_elementos.h"
#include "dialogos/aplica_ajustes.h"
#include "dialogos/ayudas_dibujo.h"
#include "dialogos/botones_barras.h"
#include "dialogos/dialogos_fichero.h"
#include "dialogos/preferencias.h"
#include "dialogos/unidades_dibujo.h"
#include "dibujos.h"
#include "guardado.h"
#include "informacion/cuadro_informacion.h"
#include "ini.h"
#include "interprete.h"
#include "menu_utilidades.h"
#include "menu_vista.h"
#include "orto.h"
#include "preparacion_dibujo.h"
#include "presentaciones/pestanas.h"
#include "propiedades/barra_propiedades.h"
#include "propiedades/ordenes_propiedades.h"
#include "raton_teclado.h"
#include "recientes.h"
#include "render/fonts.h"
#include "repeticion.h"
#include "traduccion.h"
#include "ultimo_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "ventanas.h"
#include "vista.h"

#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QLibraryInfo>
#include <QMenu>
#include <QPalette>
#include <QScreen>
#include <QSocketNotifier>
#include <QTimer>
#include <QToolBar>
#include <QTranslator>
#include <csignal>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

namespace {

QString rutaAjustes() {
    return RutaFichero(CarpetaDatos() + fichero::Ajustes);
}

// The settings come from the user's file; one that holds none is told, kept aside, and replaced at the end.
QStringList leeTodo() {
    QStringList avisos = Creadatosiniciales();
    avisos += Creadatosmediciones(); // into the folder that the first one made
    CargaIdioma(CarpetaDatos() + fichero::Idioma);
    const FicheroIni ini(rutaAjustes());
    if (QFileInfo(rutaAjustes()).size() > 0 && ini.pares(u"Valores").empty() && ini.pares(u"Menus").empty()) {
        const QString aparte = rutaAjustes() + ".~bak";
        QFile::remove(aparte);
        QFile::copy(rutaAjustes(), aparte);
        avisos += Traduce("El archivo de ajustes está dañado; el programa empieza con los valores iniciales. "
                          "El archivo dañado queda como:") +
                  "\n\n" + QDir::toNativeSeparators(aparte);
    }
    ajustes = LeeAjustes(ini);
    LeeRecientes(ini);
    LeeAlias();
    for (const QString &carpeta : {CarpetaPrograma(), CarpetaDatosComun(), CarpetaDatos()})
        engine::fonts::addShxFolder(carpeta);
    return avisos;
}

bool guardaTodo() {
    FicheroIni ini(rutaAjustes());
    Ajustes propios = ajustes;
    propios.UnidadesReales = UnidadElegida();
    EscribeAjustes(ini, propios);
    FIni->escribeBarras(ini);
    EscribeBotonesBarras(ini);
    EscribeRecientes(ini);
    return ini.graba();
}

#ifdef Q_OS_UNIX
int aviso[2]; // from the signal's handler to the program's own loop

void avisaFin(int signo) {
    const char cual = static_cast<char>(signo);
    [[maybe_unused]] const auto escrito = ::write(aviso[1], &cual, 1);
}

// The computer is switched off, or the desktop ends, with the program open: nobody is there to be asked.
void guardaAlApagar(TFIni &principal) {
    if (::pipe(aviso) != 0) return;
    auto *oye = new QSocketNotifier(aviso[0], QSocketNotifier::Read, &principal);
    QObject::connect(oye, &QSocketNotifier::activated, oye, [oye] {
        oye->setEnabled(false);
        if (const TForm1 *enCurso = FIni->dibujoActivo()) GuardaUltimoDibujo(*enCurso);
        for (TForm1 *dibujo : FIni->dibujos())
            GuardaCopia(*dibujo); // after that one, so that the next start tells of them
        guardaTodo();
        std::signal(SIGTERM, SIG_DFL);
        std::raise(SIGTERM);
    });
    for (const int signo : {SIGTERM, SIGHUP})
        if (std::signal(signo, &avisaFin) == SIG_IGN)
            std::signal(signo, SIG_IGN); // it was started to outlive its shell
}
#else
void guardaAlApagar(TFIni &) {} // the system closes the windows there, which ask
#endif

void informaDeCopia() {
    if (const QString copia = CopiaMasNueva(); !copia.isEmpty())
        FIni->AnadeHistorial(Traduce("Hay una copia de seguridad más nueva:") + ' ' + Traduce("Archivo") + ", " +
                             Traduce("Abrir copia de seguridad") + " (" + copia + ')');
}

// False: the user wants no drawing, and the program ends.
bool primerDibujo(const QString &pedido) {
    FIni->setGeometry(FIni->screen()->availableGeometry()); // not every desktop maximises
    if (QFileInfo(pedido).isFile()) {
        FIni->barra("BarraMenuMedicion")->hide(); // he wants to see the drawing
        FIni->showMaximized();
        if (TForm1 *dibujo = AbreFichero(pedido))
            AnadeReciente(dibujo->fichero());
        else
            NuevoDibujo();
        return true;
    }
    const auto comienzo = PreguntaComienzo(HayUltimoDibujo(), !FIni->barra("BarraMenuMedicion")->isHidden());
    if (!comienzo) return false;
    FIni->barra("BarraMenuMedicion")->setVisible(comienzo->medicion); // brings the window
    FIni->showMaximized();
    if (comienzo->dibujo == Comienzo::EnCurso)
        AbreUltimoDibujo();
    else if (comienzo->dibujo == Comienzo::DeArchivo)
        AbreDibujo();
    if (FIni->dibujos().isEmpty()) NuevoDibujo("Sin_Nombre.dwg");
    return true;
}

// Makes hints in empty fields grey. Some dark themes have no colour for them: they would be black on black.
void ponColorAyudas() {
    QColor tenue = QApplication::palette().color(QPalette::Text);
    tenue.setAlpha(128);
    QPalette solo;
    solo.setColor(QPalette::PlaceholderText, tenue);
    QApplication::setPalette(solo);
}

// The toolkit's own words are English: Aceptar, Cancelar, Sí. Into other languages they go by Spanish, as all others.
class PalabrasQt : public QTranslator {
public:
    QString translate(const char *contexto, const char *original, const char *aclaracion, int numero) const override {
        if (!qstrcmp(original, "Ctrl")) return {}; // so it stands on the keys
        const QString palabra = QTranslator::translate(contexto, original, aclaracion, numero);
        if (!Traducido() || palabra.isEmpty()) return palabra;
        const QString suya = Traduce(palabra);
        return suya == palabra ? QString() : suya;
    }
};

} // namespace

int Arranca(const Registro &registro, const QString &ruta) {
    ponColorAyudas();
    QApplication::setWindowIcon(Icono("Varko"));
    const QStringList avisos = leeTodo();
    PalabrasQt botones;
    if (botones.load("qtbase_es", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QApplication::installTranslator(&botones);
    PreparaDialogosFichero();

    TFIni principal(registro);
    QObject::connect(&principal, &TFIni::tecleado, &InterpretaEntrada);
    PreparaRecientes(*principal.findChild<QMenu *>("Recientes"));
    CreaBarraPropiedades();
    CreaCuadroInformacion();
    principal.leeBarras(FicheroIni(rutaAjustes()));
    LeeBotonesBarras(FicheroIni(rutaAjustes()));
    for (const QString &aviso : avisos)
        Avisa(aviso);
    if (!primerDibujo(ruta)) return 0;
    informaDeCopia();
    guardaAlApagar(principal);
    QTimer::singleShot(3000, &principal, &BorraCopiasAntiguas);
    const int salida = QApplication::exec();
    if (!guardaTodo())
        Avisa(Traduce("No se han podido guardar los ajustes del programa en:") + "\n\n" +
              QDir::toNativeSeparators(rutaAjustes()));
    return salida;
}

void RegistraShell(Registro &registro) {
    RegistraDibujos(registro);
    RegistraGuardado(registro);
    RegistraCierreDibujos(registro);
    RegistraVista(registro);
    RegistraRatonYTeclado(registro);
    RegistraRepeticion(registro);
    RegistraAproximaciones(registro);
    RegistraDeshacer(registro);
    RegistraMenuUtilidades(registro);
    RegistraMenuVista(registro);
    RegistraPreparacionDibujo(registro);
    RegistraPresentaciones(registro);
    RegistraBarraPropiedades(registro);
    RegistraOrto(registro);
    RegistraOrdenesPropiedades(registro);
    RegistraElementosActivos(registro);
    RegistraAyudasDibujo(registro);
    RegistraPreferencias(registro);
    RegistraUnidadesDibujo(registro);
    RegistraVentanas(registro);
    RegistraAyuda(registro);
    registro.sinDibujo("AccIniciales", [] { FIni->leeIniciales(); }, {.modo = Rasgos::Directo});
}
