// The menu "Utilidades", and what belongs with it: selecting everything, draw order, texts to the clipboard, fixed text
// heights, and drawings laid flat.
#include "menu_utilidades.h"

#include "a_dos_dimensiones.h"
#include "alturas_fijas.h"
#include "orden_dibujo.h"
#include "pide_datos.h"
#include "registro.h"
#include "seleccion.h"
#include "texto_entidad.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>
#include <QClipboard>
#include <QGuiApplication>
#include <algorithm>
#include <unordered_set>

using namespace engine;

namespace {

// From the top of the drawing to the bottom; those at one height as they were selected.
QString textosDeArribaAbajo(const Document &documento, const std::vector<Id> &ids) {
    std::vector<const Text *> textos;
    // Elements for which TextoDe finds no text are passed over, so the selection may hold
    // anything.
    for (const Id id : ids)
        if (const Text *texto = TextoDe(documento[id])) textos.push_back(texto);
    // The y axis points up, so the greatest y comes first: heights 5, 20, 5 give the text at 20,
    // then the two at 5 in the order of selection.
    std::ranges::stable_sort(textos, std::ranges::greater(), [](const Text *texto) { return texto->position.y; });
    QString todos;
    for (const Text *texto : textos)
        todos += texto->string + "\r\n";
    return todos;
}

void copiaTextos(TForm1 &dibujo) {
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    // With nothing selected the clipboard keeps what it had.
    if (!ids.empty()) QGuiApplication::clipboard()->setText(textosDeArribaAbajo(dibujo.documento(), ids));
}

void asignaAlturaFija(TForm1 &dibujo) {
    const auto altura = PideNumero(textos::IndicarAlturaFija, {}, "0,000", Traduce("Un número"), LeeNumeroDecimal);
    // The height is asked for before the elements, so cancelling the box ends it without any
    // selection.
    if (!altura) return;
    AsignaAlturaFija(dibujo.documento(), SeleccionaEntidades(*dibujo.MotorDibujo), *altura);
}

void seleccionaTodo(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    // Elements on locked layers are left out, here as in invierteSeleccion.
    vista.setGrips(dibujo.documento().all(SelectionPrompt::unlocked()));
    if (vista.selecting()) vista.type("ALL"); // the command that asks gets them
}

// Selects what was not selected. Does nothing while nothing is.
void invierteSeleccion(TForm1 &dibujo) {
    const std::vector<Id> &antes = dibujo.MotorDibujo->grips();
    if (antes.empty()) return;
    // Of the elements 1 to 4 with 1 and 2 selected, 3 and 4 remain. If all were selected the
    // result is empty, and a second call then finds nothing to invert.
    const std::unordered_set<Id> fuera(antes.begin(), antes.end());
    std::vector<Id> todas = dibujo.documento().all(SelectionPrompt::unlocked());
    std::erase_if(todas, [&](Id id) { return fuera.contains(id); });
    dibujo.MotorDibujo->setGrips(todas);
}

using Polar = DrawingView::Look::Polar;

// The first button is down in both Near and Only, the second in Only alone. It also runs when a
// drawing is activated, as each view has its own setting and the buttons are shared.
void muestraPolar(const TForm1 &dibujo) {
    const Polar polar = dibujo.MotorDibujo->look().polar;
    FIni->accion("TBArrastrepolar")->setChecked(polar != Polar::Off);
    FIni->accion("TBBloqueoarrastrepolar")->setChecked(polar == Polar::Only);
}

// Switches to `puesta`, or to `quitada` if it was already on. For Near, Only counts as on too:
// that button leads from Off to Near, and from Near or Only to Off. The other leads from Off or
// Near to Only, and from Only back to Near.
void cambiaPolar(TForm1 &dibujo, Polar puesta, Polar quitada) {
    dibujo.MotorDibujo->changeLook([=](DrawingView::Look &look) {
        const bool estaba = puesta == Polar::Near ? look.polar != Polar::Off : look.polar == puesta;
        look.polar = estaba ? quitada : puesta;
    });
    dibujo.MotorDibujo->refreshInput();
    muestraPolar(dibujo);
}

void pideAnguloPolar(TForm1 &dibujo) {
    // The step is kept in radians and shown in degrees: pi / 12 appears as 15 with three decimals.
    // A new value is turned back below, and cancelling leaves the step alone.
    const QString antes = FormatoFijo(dibujo.MotorDibujo->look().polarStep * 180 / pi, 3);
    const auto grados =
        PideNumero(Traduce("Ángulo de Arrastre"), textos::IndiqueNuevoAngulo, antes, Traduce("Un número mayor que 0"),
                   [](const QString &texto) { return MayorQue(0, LeeAngulo(texto)); });
    if (grados)
        dibujo.MotorDibujo->changeLook([grados](DrawingView::Look &look) { look.polarStep = *grados * pi / 180; });
}

} // namespace

// Ties the names of the menu items to the functions above. muestraPolar looks up two of these
// names again to set their marks, so they have to be changed in both places.
void RegistraMenuUtilidades(Registro &registro) {
    registro.accion("SeleccionaTodo", seleccionaTodo, {.modo = Rasgos::Directo});
    registro.accion("Selinversa", invierteSeleccion);
    registro.accion("copialportapapeles", copiaTextos);
    registro.accion("TBItem89", [](TForm1 &dibujo) { OrdenaSeleccion(*dibujo.MotorDibujo, Orden::AlFrente); });
    registro.accion("TBItem90", [](TForm1 &dibujo) { OrdenaSeleccion(*dibujo.MotorDibujo, Orden::AlFondo); });
    registro.accion("TBAngarrastre", pideAnguloPolar, {.modo = Rasgos::Directo});
    registro.accion("TBArrastrepolar", [](TForm1 &dibujo) { cambiaPolar(dibujo, Polar::Near, Polar::Off); },
                    {.modo = Rasgos::Directo});
    // Releasing the lock leaves polar tracking on, in Near, instead of switching it off.
    registro.accion("TBBloqueoarrastrepolar", [](TForm1 &dibujo) { cambiaPolar(dibujo, Polar::Only, Polar::Near); },
                    {.modo = Rasgos::Directo});
    registro.dibujoActivado += muestraPolar;
    registro.accion("Convertira2D", [](TForm1 &dibujo) { ConvierteA2D(dibujo.documento()); });
    registro.accion("AsignarAlturaFija", asignaAlturaFija);
    registro.accion("ActivaAlturaFija", [](TForm1 &dibujo) { ActivaAlturasFijas(dibujo.documento()); },
                    {.modo = Rasgos::Directo});
    registro.accion("DesactivaAlturaFija", [](TForm1 &dibujo) { DesactivaAlturasFijas(dibujo.documento()); },
                    {.modo = Rasgos::Directo});
}
