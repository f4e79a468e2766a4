// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "avisos.h"
#include "estiron.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_estira.h"
#include "ventana_principal.h"
#include "view/tools.h"
#include "vista_previa.h"

using namespace engine;

void EstiraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto esquinas = PideEsquinas(vista);
    if (!esquinas) return;
    Document &documento = dibujo.documento();
    const Transform derecha = Transform::rotate({}, vista.camera().rotation);
    const Box pedida(derecha(esquinas->first), derecha(esquinas->second));
    const Box ventana = SinPartirMuros(documento, pedida, derecha);
    const Point una = derecha.inverse()(ventana.min), otra = derecha.inverse()(ventana.max);
    const std::vector<Id> ids = vista.in(una, otra, Reach::Crossing, SelectionPrompt::unlocked());
    const QString porque = PorqueQueda(documento, pedida, derecha);
    const auto nada = [&](const QString &aviso) { FIni->AnadeHistorial(porque.isEmpty() ? aviso : porque); };
    if (ids.empty()) return nada(Traduce("En esa ventana no hay nada"));
    Estiron estiron{ventana.grown(0.000001_m), derecha, una, ids,
                    FinalesQuietos(documento, pedida, ventana, ids, derecha)};
    if (!estiron.mueveAlgo(documento, porque.isEmpty())) return nada(Traduce("En esa ventana no hay ningún extremo"));
    const auto base = PideBase(vista, ids);
    if (!base) return;

    estiron.base = *base;
    const auto para = [&](Point por) {
        Estiron suyo = estiron;
        suyo.ventana = SinTorcer(documento, pedida, estiron.ventana, derecha, por);
        return suyo;
    };
    VistaPrevia previa(vista);
    std::optional<std::size_t> sinSitio;
    tools::Stretching comoMuros{.apply = [&](Point por) { sinSitio = para(por).haz(documento, por); }};
    if (ids.size() <= 10'000) // half a town would hold up the pointer
        comoMuros.preview = [&](Point por) { return previa.muestra(para(por).prueba(documento, por)); };
    if (!tools::stretch(vista, ids, una, otra, *base, textos::AlPunto, comoMuros)) return;
    previa.limpia();
    if (!sinSitio) return Avisa(Traduce("Ahí taparía otro muro o un hueco: no se ha estirado"));
    if (*sinSitio)
        Avisa(Traduce("Carpinterías que no caben en su muro y quedan sin hueco: ") + QString::number(*sinSitio));
}
