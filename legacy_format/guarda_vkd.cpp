/*
 * Saves a drawing in the older format, after telling the user what that costs. A first conversion,
 * with the architecture kept, yields the list of losses. Then a backup is written, and without it
 * nothing goes on. Only after that is the user asked about the architecture and the file name; a
 * yes converts the document once more. Each conversion starts from a fresh copy of the drawing.
 */
#include "guarda_vkd.h"

#include "avisos.h"
#include "carpetas.h"
#include "escritura_vkd.h"
#include "files/whole_file.h"
#include "guardado.h"
#include "pide_destino.h"
#include "recientes.h"
#include "registro.h"
#include "textos_programa.h"
#include "textos_vkd.h"
#include "trabajo.h"
#include "traduccion.h"
#include "unidad_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileInfo>

using engine::Document;

QString CarpetaVKD;

namespace {

vkd::Convertido convierte(const Document &documento, bool conservaArquitectura) {
    Document copia(documento);
    // The first layout has to be open before the conversion, which writes the entities of the open
    // space only.
    copia.activate(copia.layouts().at(0).id); // that format has no sheets
    ConvierteUnidad(copia, 0);                // metres
    Trabajo trabajo(textos::ConvirtiendoAVKD);
    // The copy is moved into the conversion, so this task can run just once.
    return trabajo.aparte(
        [&](const engine::files::Progress &) { return vkd::Convierte(std::move(copia), conservaArquitectura); });
}

QString copiaSeguridad() {
    return CarpetaDatos() + "_gravkd.vdml";
}

void cuentaLoQueSePierde(const vkd::Convertido &convertido) {
    // Whole sentences: the box breaks them where it ends.
    QStringList lineas{QStringList{textos::GrabaVKD1, textos::GrabaVKD2, textos::GrabaVKD3}.join(' ') + ' ' +
                           textos::GrabaVKD4 + QDir::toNativeSeparators(copiaSeguridad()) + '.',
                       ""};
    if (!convertido.perdidos.empty()) {
        lineas += Traduce("En este dibujo son:");
        // A count of 0 means that there is nothing to count, and the text stands alone; three
        // points appear as their name with (3).
        for (const auto &[problema, nombre, cuantos] : convertido.perdidos)
            lineas += cuantos ? QString("%1 (%2)").arg(nombre).arg(cuantos) : nombre;
        lineas += "";
    }
    Avisa(lineas.join('\n') + '\n' + textos::OrigenNoVarko1 + ' ' + textos::OrigenNoVarko2);
}

bool dejaCopia(const Document &documento) {
    Document copia(documento);
    FIni->registro.antesDeGuardar(copia);
    const auto guarda = [&](const engine::files::Progress &progreso) {
        return engine::files::save(copia, copiaSeguridad(), progreso);
    };
    const engine::files::Saved guardada = Trabajo(Traduce("Guardando: ") + "_gravkd.vdml").aparte(guarda);
    if (!guardada && !guardada.error.isEmpty()) // else the user has stopped it
        Avisa(textos::DibujoNoGrabado + "\n\n" + QDir::toNativeSeparators(copiaSeguridad()) +
              "\nError: " + guardada.error);
    // False if the saving has failed or was stopped; in both cases the caller gives up before the
    // older file is touched.
    return guardada.done;
}

// A drawing that came from such a file goes back there. Empty: the user wants none.
QString eligeNombre(const TForm1 &dibujo) {
    const QFileInfo suyo(dibujo.fichero());
    if (dibujo.fichero().endsWith(".vkd", Qt::CaseInsensitive)) return dibujo.fichero();
    // The folder of the last such saving comes first. Until there is one, that of the drawing is
    // offered, if it has a name.
    const QString carpeta = CarpetaVKD.isEmpty() && !dibujo.sinNombre() ? suyo.absolutePath() : CarpetaVKD;
    return PideDestino(FIni, Traduce("Grabar"), QDir(carpeta).filePath(suyo.completeBaseName()),
                       textos::ArchivosDeDibujo + " VARKO (*.vkd *.VKD)", ".vkd");
}

} // namespace

void GuardaDibujoAntiguo(TForm1 &dibujo) {
    vkd::Convertido convertido = convierte(dibujo.documento(), true);
    cuentaLoQueSePierde(convertido);
    if (!dejaCopia(dibujo.documento())) return;
    const auto respuesta = PreguntaGuardar(textos::DesactivarDatosArquitectura);
    if (respuesta == QMessageBox::Cancel) return;
    const QString ruta = eligeNombre(dibujo);
    if (ruta.isEmpty() || !ConfirmaDestino(dibujo, ruta)) return;

    // For a no, the result of the first conversion is written as it is.
    if (respuesta == QMessageBox::Yes) convertido = convierte(dibujo.documento(), false);
    const engine::files::Written escrito =
        engine::files::writeWhole(ruta, vkd::EscribeArchivo(std::move(convertido.archivo)));
    if (!escrito) return Avisa(textos::DibujoNoGrabado + "\n\nError: " + escrito.error);
    // If the drawing's own file was overwritten, the time kept in enDisco has to follow, or it
    // would differ from that of the file.
    if (ruta == dibujo.fichero()) dibujo.enDisco = QFileInfo(ruta).lastModified();
    // Folder, recent files and history change only once the file is written.
    CarpetaVKD = QFileInfo(ruta).absolutePath();
    AnadeReciente(ruta);
    for (const QString linea : {textos::ConvirtiendoAVKD, textos::ConvirtiendoBloquesEnObjetos})
        FIni->AnadeHistorial(linea);
    FIni->AnadeHistorial(" ");
    FIni->AnadeHistorial(Traduce("Grabado: ") + QDir::toNativeSeparators(ruta));
}
