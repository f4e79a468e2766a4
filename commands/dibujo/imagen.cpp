// IMAGEN: an image file in the drawing, from its lower left corner as wide as the user says.
#include "avisos.h"
#include "dibujos.h"
#include "ordenes.h"
#include "render/pictures.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileDialog>
#include <QImageReader>

using namespace engine;

namespace {

// False: the user gave no width.
bool colocaImagen(TForm1 &dibujo, const QString &ruta, QSize pixeles, Point punto) {
    Document &documento = dibujo.documento();
    // The step is committed only after the reference is in. The return without a width leaves it
    // uncommitted, together with an Image record that the next lines may have added.
    Undo paso(documento);
    // A path that the document already knows keeps its Image record, so two insertions of one file
    // share it.
    ImageId imagen = documento.images().id(ruta);
    if (!imagen) imagen = documento.add(Image{.name = ruta, .width = pixeles.width(), .height = pixeles.height()});
    // The width is the plain distance from the corner, whatever the direction: a cursor 3 to the
    // left also gives a width of 3.
    const auto hasta = [&](Point aqui) { return ImageReference{imagen, punto, distance(punto, aqui)}; };
    const auto ancho = dibujo.MotorDibujo->askDistance(
        {.prompt = Traduce("Nueva dimensión"), .from = punto, .preview = hasta, .straight = false});
    if (!ancho || !(*ancho > 0)) return false;
    documento.add(ImageReference{imagen, punto, *ancho});
    paso.commit();
    return true;
}

} // namespace

void InsertaImagen(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const QString ruta =
        QFileDialog::getOpenFileName(FIni, Traduce("Imagen"), CarpetaDelPlano(),
                                     Traduce("Todos") + " (*.jpg *.jpeg *.png *.bmp *.ico *.tif *.tiff)");
    if (ruta.isEmpty()) return;
    // Reading comes before any question about the place, so an unreadable file ends the command at
    // once.
    const auto leida = picture(ruta, {});
    if (!leida) {
        const QSize talla = QImageReader(ruta).size(); // an image that is too large has a size too
        return Avisa(Traduce("No se puede leer la imagen: ") + QDir::toNativeSeparators(ruta) +
                     (talla.isValid() ? QString(" (%1 × %2)").arg(talla.width()).arg(talla.height()) : QString()));
    }
    // A place without a width asks for another place. The first image that is placed, or an empty
    // answer for the point, ends the loop.
    while (const auto punto = vista.askPoint({.prompt = textos::IndiquePunto}))
        if (colocaImagen(dibujo, ruta, leida->size(), *punto)) return;
}
