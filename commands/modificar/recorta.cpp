// RECORTA: cuts off lines and curves where others cross them. Without a selection everything in sight cuts.
#include "caras_muro.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

// What a trim leaves of a wall is no wall any more.
class QuitaMarcasMuro : Observer {
public:
    explicit QuitaMarcasMuro(Document &d) : documento(d) { documento.observe(this); }
    ~QuitaMarcasMuro() override { documento.forget(this); }

private:
    bool adding(Entity &entidad, SpaceId) override {
        entidad.editProperties([](Properties &propiedades) {
            for (const QString &marca : {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta})
                if (propiedades.remove(marca)) break;
        });
        return true;
    }
    Document &documento;
};

} // namespace

void RecortaEntidades(TForm1 &ventana) {
    DrawingView &vista = *ventana.MotorDibujo;
    const QuitaMarcasMuro sinMuro(ventana.documento());
    const std::vector<Id> bordes = SeleccionaEntidades(vista);
    if (ventana.sigue()) tools::trim(vista, bordes, textos::IndiqueEntidad);
}
