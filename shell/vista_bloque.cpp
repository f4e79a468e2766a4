#include "vista_bloque.h"

#include <QTimer>

using namespace engine;

namespace {

void muestra(DrawingView &vista, const Document &documento, std::shared_ptr<Document> hoja) {
    const WithoutUndo sinPasos(*hoja);
    hoja->change(hoja->activeLayout(),
                 [&](Layout &modelo) { modelo.background = documento.layouts()[documento.activeLayout()].background; });
    vista.setPreviewOnly(true);
    vista.changeLook([](DrawingView::Look &look) { look.axes = false; });
    vista.setDocument(std::move(hoja));
    // A dialog that is not shown yet has no size.
    QTimer::singleShot(0, &vista, [&vista] {
        vista.zoomExtents();
        vista.zoom(1 / 1.1);
    });
}

} // namespace

void MuestraBloqueEnVistaPrevia(DrawingView &vista, const Document &documento, BlockId bloque) {
    muestra(vista, documento, std::make_shared<Document>(bloque ? documento.exportBlock(bloque) : Document()));
}

void MuestraEntidades(DrawingView &vista, const Document &documento, std::vector<Entity> entidades) {
    Document copia(documento); // what they refer to is there
    const WithoutUndo sinPasos(copia);
    MuestraBloqueEnVistaPrevia(vista, copia, copia.defineBlock("*VISTA", {}, std::move(entidades)));
}
