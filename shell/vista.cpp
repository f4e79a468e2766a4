// View commands. They work at any time, on top of a running command too.
#include "vista.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "comandos.h"
#include "pide_datos.h"
#include "registro.h"
#include "render/printing.h"
#include "seleccion.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using engine::Point;

namespace {

void zoomVentana(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const auto primera = vista.askPoint({.prompt = textos::IndiquePrimeraEsquina, .snaps = engine::SnapNone});
    if (!primera) return;
    if (const auto segunda = vista.askCorner(*primera, textos::IndiqueSegundaEsquina))
        vista.zoomWindow(*primera, *segunda);
}

// The selection stays: a zoom takes nothing over.
void zoomSeleccion(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<engine::Id> marcadas = vista.grips();
    const std::vector<engine::Id> ids = marcadas.empty() ? SeleccionaEntidades(vista) : marcadas;
    vista.zoomTo(engine::tools::boxOf(vista, ids));
}

void factorDeZoom(TForm1 &) {
    const auto velocidad =
        PideNumero(textos::EscalaDeZoom, textos::IndicarEscalaZoom, QString::number(ajustes.VelocidadZoom),
                   Traduce("Un factor mayor que 1"), // with 1 the wheel would do nothing
                   [](const QString &texto) { return MayorQue(1, LeeNumeroDecimal(texto)); });
    if (!velocidad) return;
    ajustes.VelocidadZoom = *velocidad;
    for (TForm1 *dibujo : FIni->dibujos())
        dibujo->aplicaAjustes();
}

// So that a scale on the screen is the one that a ruler finds there.
void ajustaPantalla(TForm1 &) {
    const auto factor =
        PideNumero(textos::AjustarPantalla, textos::FactorEscalaDimensiones, "1,000", Traduce("Un número mayor que 0"),
                   [](const QString &texto) { return MayorQue(0, LeeNumeroDecimal(texto)); });
    if (!factor) return;
    ajustes.FactorEscala *= *factor;
    FIni->registro.valoresCambiados();
}

} // namespace

void RegistraVista(Registro &registro) {
    const auto pon = [&registro](int numero, auto hace, Rasgos::Modo modo = Rasgos::Transparente) {
        registro.orden(numero, hace, {.modo = modo});
    };
    const auto escala = [&](int numero, double factor) {
        pon(numero, [factor](TForm1 &dibujo) { dibujo.MotorDibujo->zoom(factor); });
    };
    const auto extension = [](TForm1 &dibujo) { // of an empty sheet that is the sheet
        const engine::Document &documento = dibujo.documento();
        const bool vacia = !documento.activeViewport() && documento.extents(documento.space()).empty();
        vacia ? ZoomTodo(dibujo) : dibujo.MotorDibujo->zoomExtents();
    };
    escala(comando::ZoomAmpliar, 2);
    escala(comando::ZoomReducir, 0.5);
    pon(comando::Encuadre, [](TForm1 &dibujo) { dibujo.MotorDibujo->askPan(); });
    pon(comando::ZoomVentana, zoomVentana);
    pon(comando::ZoomTodo, ZoomTodo, Rasgos::Directo);
    pon(comando::ZoomExtension, extension, Rasgos::Directo);
    pon(comando::ZoomPrevio, [](TForm1 &dibujo) { dibujo.MotorDibujo->zoomPrevious(); });
    pon(comando::ZoomSeleccion, zoomSeleccion);
    registro.accion("TBEscalazoom", factorDeZoom, {.modo = Rasgos::Directo});
    registro.accion("TBItem122", ajustaPantalla, {.modo = Rasgos::Directo});
}

void ZoomTodo(TForm1 &dibujo) {
    const engine::Document &documento = dibujo.documento();
    if (documento.space() == documento.model()) return dibujo.MotorDibujo->zoomExtents();
    const auto hoja = engine::printing::sheetOf(documento, documento.activeLayout());
    const engine::Transform alDibujo = hoja.toPaper.inverse();
    const double borde = 0.03 * hoja.paper.height();
    engine::Box todo = documento.extents(documento.space());
    todo.add(alDibujo({-borde, -borde}));
    todo.add(alDibujo({hoja.paper.width() + borde, hoja.paper.height() + borde}));
    dibujo.MotorDibujo->zoomTo(todo);
}

double EscalaVista(const TForm1 &dibujo) {
    const engine::Document &documento = dibujo.documento();
    const engine::DrawingView &vista = *dibujo.MotorDibujo;
    if (const engine::EntityPtr marco = documento.find(documento.activeViewport()))
        return EscalaVentana(documento, marco->as<engine::Viewport>()->scale);
    if (documento.space() != documento.model() || vista.height() <= 0) return 0;
    const double metrosPantalla = vista.height() * 0.0254 / vista.logicalDpiY();
    return vista.camera().height * ajustes.metrosPorUnidad() / (metrosPantalla * ajustes.FactorEscala);
}

QString TextoEscala(double denominador) {
    return denominador > 0 ? "1/" + QString::number(denominador, 'f', 2) : QString();
}
