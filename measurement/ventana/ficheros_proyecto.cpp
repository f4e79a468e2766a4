/*
 * Opens, saves and creates the two files of a measurement, the project and the price base, and
 * registers the commands for it. The work is done on the program's own files: opening copies the
 * chosen file beside the working one and swaps it in, and saving writes out to the chosen path.
 * Whatever replaces a file goes through GuardaAntes first, and errors are told by Intenta, whose
 * result decides whether the next steps run. The last folder used is shared by all the file
 * dialogs here.
 */
#include "ficheros_proyecto.h"

#include "arbol.h"
#include "asignaciones.h"
#include "avisos.h"
#include "barra_medicion.h"
#include "cambios.h"
#include "datos_proyecto.h"
#include "dialogo_bc3.h"
#include "dibujos.h"
#include "ficheros.h"
#include "modulo.h"
#include "pide_destino.h"
#include "recalculo.h"
#include "registro.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QFileDialog>
#include <QFileInfo>

using namespace medicion;

namespace {

// What is asked and told about either of the two files
struct Textos {
    const char *abrir, *guardar, *pregunta;
};
const Textos &textosDe(Lado lado) {
    // Indexed by the value of Lado, so the rows must keep the order of that enumeration.
    static constexpr Textos todos[] = {
        {"Abrir Proyecto", "Guardar Proyecto", "¿Guardar Proyecto en curso?"},
        {"Abrir Base de Datos", "Guardar Base de Datos", "¿Guardar Base de Datos en curso?"}};
    return todos[int(lado)];
}

bool guarda(Base &base, Lado lado) {
    const QString ruta = PideFichero(FIni, textosDe(lado).guardar, FiltroDeBases(), ".mdb");
    if (ruta.isEmpty()) return false;
    return Intenta("No se pudo guardar el Proyecto", [&] {
        // A file that the program is working with can't be the destination. The exception is how
        // Intenta gets to tell it.
        if (base.trabajaCon(ruta)) throw ErrorBase(ErrorBase::Causa::SinPermiso, ruta);
        base.guarda(lado, ruta);
    });
}

void abre(Base &base, Lado lado) {
    if (!GuardaAntes(base, lado)) return;
    QFileDialog dialogo(FIni, Traduce(textosDe(lado).abrir), UltimaCarpeta(), FiltroDeBases());
    dialogo.setFileMode(QFileDialog::ExistingFile);
    dialogo.setDefaultSuffix("mdb"); // the name may be typed without
    if (dialogo.exec() != QDialog::Accepted) return;
    const QString ruta = dialogo.selectedFiles().constFirst();
    RecuerdaCarpeta(ruta);
    const QString copia = base.fichero(lado) + ".abierto";
    if (!Intenta("No se pudo abrir el Proyecto", [&] {
            // The working file is replaced only after the whole copy has succeeded; if the copy
            // throws, the open project or base stays.
            CopiaBase(ruta, copia);
            base.sustituye(lado, copia);
        }))
        return;
    EnTransaccion(base, [&] { CopiaAsignaciones(base, Lado::General); });
    if (lado == Lado::Proyecto) Presupuesto_Completo(base); // by the rules of today
}

void nuevoProyecto(Base &base) {
    if (!GuardaAntes(base, Lado::Proyecto)) return;
    const QString vacio = base.fichero(Lado::Proyecto) + ".vacio";
    if (!Intenta("No se pudo crear un Nuevo Proyecto", [&] {
            CreaBase(vacio);
            base.sustituye(Lado::Proyecto, vacio);
        }))
        return;
    EnTransaccion(base, [&] { CopiaAsignaciones(base, Lado::Proyecto); });
    // The record is written before the dialog opens, since that reads it. Cancelling the dialog
    // still leaves a new project, with the data from the settings.
    IniciaDatosProyecto(base);
    if (EditaDatosProyecto(base)) EnTransaccion(base, [&] { NoHayPlanta(base); });
}

} // namespace

QString FiltroDeBases() {
    return Traduce("Archivos de Base de Datos") + " (*.mdb *.MDB)";
}

static QString elegida; // folder

QString UltimaCarpeta() {
    // Until a file has been chosen in this session, dialogs begin in the folder that
    // CarpetaDelPlano gives.
    return elegida.isEmpty() ? CarpetaDelPlano() : elegida;
}

void RecuerdaCarpeta(const QString &fichero) {
    elegida = QFileInfo(fichero).path();
}

QString PideFichero(QWidget *padre, const char *titulo, const QString &filtro, const QString &final) {
    const QString ruta = PideDestino(padre, Traduce(titulo), UltimaCarpeta(), filtro, final);
    if (!ruta.isEmpty()) RecuerdaCarpeta(ruta);
    return ruta;
}

// Runs the action and turns its two expected kinds of error into a message headed by fallo. Other
// exceptions pass through to the caller.
bool Intenta(const char *fallo, const std::function<void()> &accion) {
    try {
        accion();
        return true;
    } catch (const ErrorBase &error) {
        Avisa(Traduce(fallo) + "\n\n" + TextoDeError(error));
    } catch (const std::runtime_error &error) {
        Avisa(Traduce(fallo) + "\n\n" + error.what());
    }
    return false;
}

bool GuardaAntes(Base &base, Lado lado) {
    const QMessageBox::StandardButton respuesta = PreguntaGuardar(Traduce(textosDe(lado).pregunta));
    // Yes counts only if the saving succeeded, so a cancelled file dialog or a failed write also
    // keeps the caller from replacing the file.
    return respuesta == QMessageBox::No || (respuesta == QMessageBox::Yes && guarda(base, lado));
}

void RegistraFicherosProyecto(Registro &registro) {
    // Files are those of the project that is open: before that there is nothing to save or to replace.
    const auto entrada = [&registro](const char *nombre, auto haz) {
        registro.accion(nombre, [haz](TForm1 &) {
            // Asked first, because AbreMediciones would open the measurement and the command would
            // then act on it.
            if (!MedicionesAbiertas())
                FIni->AnadeHistorial(Traduce("Mediciones") + ": " + Traduce("Función desactivada"));
            else if (AbreMediciones())
                haz(ModuloDatosMedicion().base);
        });
    };
    entrada("NuevoProyecto", nuevoProyecto);
    entrada("AbreProyecto", [](Base &base) { abre(base, Lado::Proyecto); });
    entrada("GuardaProyecto", [](Base &base) { guarda(base, Lado::Proyecto); });
    entrada("AbreBase", [](Base &base) { abre(base, Lado::General); });
    entrada("GuardaBase", [](Base &base) { guarda(base, Lado::General); });
    entrada("ImporExporBC3", IntercambiaBC3);
    // Without the check of the entries above, this command opens the measurement itself if need
    // be.
    registro.accion("TBItem123", [](TForm1 &) {
        if (AbreMediciones()) EditaDatosProyecto(ModuloDatosMedicion().base);
    });
}
