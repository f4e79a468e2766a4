/*
 * Writes drawings to disk, under their own name, under one picked in a dialog, or as a backup
 * copy. Guardarya() and guardaComo() both end in guardaEn(), which has the target confirmed,
 * writes a prepared copy, and then brings the drawing's name, changed mark and time on disk up to
 * date. When guardaEn() returns false, these are as they were. A backup goes another way and
 * leaves that state alone.
 */
#include "guardado.h"

#include "avisos.h"
#include "bloques.h"
#include "carpetas.h"
#include "comandos.h"
#include "copias_seguridad.h"
#include "recientes.h"
#include "registro.h"
#include "textos_programa.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>

using engine::files::Loaded, engine::files::Saved;

namespace {

// A format named Plano with the ending abc reads "Plano (*.abc)". guardaComo() finds endings by
// the text "*.abc)", so the star, the dot and the closing bracket must stay as they are. Formats
// without a name are not offered.
QStringList filtrosGuardar() {
    QStringList filtros;
    for (const Registro::Formato &formato : FIni->registro.formatos)
        if (!formato.nombre.original.isEmpty()) filtros += formato.nombre + " (*." + formato.final + ')';
    return filtros;
}

// Why the drawing should not go over its own file without a question; empty: no reason.
QString reparo(const TForm1 &dibujo) {
    if (dibujo.incompleto)
        return Traduce(
            "No se pudo leer todo lo que hay en este archivo; al guardar encima se pierde el resto. ¿Guardar "
            "encima?");
    const QFileInfo fichero(dibujo.fichero());
    // A difference in either direction counts, also an older file put back in its place. Without a
    // valid enDisco, or when the file is gone, there is nothing to compare.
    if (dibujo.enDisco.isValid() && fichero.exists() && fichero.lastModified() != dibujo.enDisco)
        return Traduce("Otro programa ha cambiado este archivo desde que se abrió. ¿Guardar encima?");
    return {};
}

bool guardaEn(TForm1 &dibujo, const QString &ruta) {
    if (!ConfirmaDestino(dibujo, ruta)) return false;
    const Saved guardado = EscribeDibujo(CopiaParaGuardar(dibujo), ruta);
    if (!guardado) {
        if (!guardado.error.isEmpty()) // else the user has stopped it
            Avisa(textos::DibujoNoGrabado + "\n\nError: " + guardado.error);
        return false;
    }
    // The file has been written at this point. Redrawn elements go to the history, the others into
    // one notice with their numbers, and the drawing still counts as saved.
    if (!guardado.messages.empty()) {
        QStringList perdidos;
        for (const Loaded::Message &mensaje : guardado.messages)
            if (mensaje.problem == Loaded::Problem::Redrawn)
                FIni->AnadeHistorial(Traduce("Convertidos en elementos más sencillos") + ": " + mensaje.detail);
            else
                perdidos += QString("%1 (%2)").arg(mensaje.detail).arg(mensaje.count);
        if (!perdidos.isEmpty())
            Avisa(Traduce("Este tipo de archivo no admite algunos elementos, que no se han guardado:") + "\n\n" +
                  perdidos.join('\n'));
    }
    dibujo.ponFichero(ruta);
    dibujo.documento().setModified(false);
    dibujo.setWindowModified(dibujo.documento().modified());
    // Read after writing, so that reparo() does not take this save for another program's change
    // next time.
    dibujo.enDisco = QFileInfo(ruta).lastModified();
    dibujo.incompleto = false;
    AnadeReciente(ruta);
    return true;
}

bool guardaComo(TForm1 &dibujo) {
    const QFileInfo antes(dibujo.fichero());
    const bool conSitio = !dibujo.sinNombre() && !EsCopiaSeguridad(dibujo.fichero()) && antes.dir().exists();
    const QStringList filtros = filtrosGuardar();
    // The closing bracket belongs to the search: the suffix "ab" gives "*.ab)", which is not found
    // in "(*.abc)".
    const auto filtroDe = [&filtros](const QFileInfo &fichero) { // empty: no ending of a drawing
        return filtros.filter("*." + fichero.suffix() + ')', Qt::CaseInsensitive).value(0);
    };
    QFileDialog dialogo(FIni, Traduce("Guardar como"), conSitio ? antes.absolutePath() : CarpetaReciente(),
                        filtros.join(";;"));
    dialogo.setAcceptMode(QFileDialog::AcceptSave);
    const auto ponFinal = [&dialogo](const QString &filtro) {
        dialogo.setDefaultSuffix(filtro.section("*.", -1).chopped(1));
    };
    QObject::connect(&dialogo, &QFileDialog::filterSelected, &dialogo, ponFinal);
    const QString filtro = conSitio && !filtroDe(antes).isEmpty() ? filtroDe(antes) : filtros.front();
    dialogo.selectNameFilter(filtro);
    // filterSelected answers to the user's choice, so the first ending has to be set by hand.
    ponFinal(filtro);
    dialogo.selectFile(antes.completeBaseName());
    if (dialogo.exec() != QDialog::Accepted) return false;

    QString ruta = dialogo.selectedFiles().constFirst();
    // With the ending abc chosen, "plano.v2" becomes "plano.v2.abc". The dialog has asked about
    // the name as it was typed, so the longer one needs its own question.
    if (filtroDe(QFileInfo(ruta)).isEmpty()) { // also "plano.v2"
        ruta += '.' + dialogo.defaultSuffix();
        if (!ConfirmaSustituir(ruta)) return false;
    }
    return guardaEn(dibujo, ruta);
}

} // namespace

bool ConfirmaDestino(const TForm1 &dibujo, const QString &ruta) {
    const QString nombre = "\n\n" + QDir::toNativeSeparators(ruta);
    if (const TForm1 *abierto = FIni->dibujoDe(ruta); abierto && abierto != &dibujo) {
        Avisa(Traduce("Ese archivo está abierto en otra ventana; elija otro nombre:") + nombre);
        return false;
    }
    if (!MismoFichero(ruta, dibujo.fichero())) return true;
    const QString motivo = reparo(dibujo);
    return motivo.isEmpty() || PreguntaSustituir(motivo + nombre);
}

engine::Document CopiaParaGuardar(const TForm1 &dibujo) {
    engine::Document copia = dibujo.documento().withoutBegunStep();
    FIni->registro.antesDeGuardar(copia);
    return copia;
}

Saved EscribeDibujo(const engine::Document &copia, const QString &ruta) {
    Trabajo trabajo(Traduce("Guardando: ") + QFileInfo(ruta).fileName());
    return trabajo.aparte([&](const engine::files::Progress &progreso) {
        // The format is used without a check: the path must have the ending of a registered format
        // that can write, as Guardarya() makes sure before it comes here.
        return FIni->registro.formato(ruta)->escribe(copia, ruta, progreso);
    });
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
    if (dibujo.sinNombre() || EsCopiaSeguridad(ruta) || !formato || !formato->escribe) return guardaComo(dibujo);
    if (const QDir carpeta = QFileInfo(ruta).dir(); !carpeta.exists()) { // renamed meanwhile, or a stick that is gone
        FIni->AnadeHistorial(textos::NoEncontrado + QDir::toNativeSeparators(carpeta.path()));
        return guardaComo(dibujo);
    }
    return guardaEn(dibujo, ruta);
}

void RegistraGuardado(Registro &registro) {
    registro.orden(comando::Guarda, guardaComo);
    // When aceptaTexto() has taken a text, the action asks for itself again rather than saving at
    // once; the save comes with the call that finds nothing being typed.
    const auto guarda = [](TForm1 &dibujo) {
        if (FIni->ejecutor.aceptaTexto())
            FIni->ejecutor.accion("AccGuardaya"); // once it is in the drawing
        else
            Guardarya(dibujo);
    };
    registro.accion("AccGuardaya", guarda, {.modo = Rasgos::Directo});
}
