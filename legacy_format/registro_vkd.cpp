/*
 * Makes "vkd" files known to the program: how they are read, what happens once one is open, and
 * the action that saves a drawing in the old form.
 */
#include "registro_vkd.h"

#include "avisos.h"
#include "guarda_vkd.h"
#include "lectura_vkd.h"
#include "registro.h"
#include "textos_programa.h"
#include "textos_vkd.h"
#include "unidad_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileInfo>

namespace {

// The line is copied into the call, which runs later from the event queue of FIni.
void anota(const QString &linea) { // from beside the window
    QMetaObject::invokeMethod(
        FIni, [linea] { FIni->AnadeHistorial(linea); }, Qt::QueuedConnection);
}

engine::files::Loaded lee(const QString &ruta, const engine::files::Progress &progreso) {
    bool empezado = false; // a file that is no such drawing never does
    engine::files::Loaded leido = vkd::LeeDibujoAntiguo(ruta, [&](double parte) {
        // Only the first progress report writes this line; exchange returns the former value.
        if (!std::exchange(empezado, true)) anota(textos::LeyendoDibujo);
        return progreso(parte);
    });
    if (empezado) {
        anota(textos::ConvirtiendoObjetosEnBloques);
        anota(" ");
    }
    if (leido) PonUnidad(*leido.document, 0, true); // always metres
    return leido;
}

} // namespace

void RegistraVKD(Registro &registro) {
    registro.formatos.push_back({.final = "vkd", .lee = lee});
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        const QFileInfo fichero(dibujo.fichero());
        // The event comes for drawings of other formats, too, so the ending decides.
        if (fichero.suffix().compare("vkd", Qt::CaseInsensitive) != 0) return;
        CarpetaVKD = fichero.absolutePath();
        Avisa(textos::AbreVersionAnterior1 + "\n" + textos::AbreVersionAnterior2 + " " + textos::AbreVersionAnterior3);
    };
    registro.accion("TBItem163", GuardaDibujoAntiguo);
}
