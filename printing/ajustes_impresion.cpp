// Extended items of a layout. The model's frame and title block are only there while the print window is: it keeps the
// name of their block.
#include "ajustes_impresion.h"

#include "presentaciones/presentaciones.h"
#include "unidad_dibujo.h"

using namespace engine;

namespace {

// Keys by which drawings hold these values: under a changed key, settings already saved would no
// longer be found.
const QString extension = "VARKO_EXTENSION", ajustar = "VARKO_AJUSTAR", posicion = "VARKO_POSICION",
              proporcional = "VARKO_CAJETINPROP", posicionCajetin = "VARKO_POSCAJETIN", anchoCajetin = "VARKO_CAJETIN1",
              altoCajetin = "VARKO_CAJETIN2";
// In the same order as `lados`; reading and writing pair both by index.
const QString margenes[] = {"VARKO_MARGEN1", "VARKO_MARGEN2", "VARKO_MARGEN3", "VARKO_MARGEN4"};
// The window that the user picked: the one in the print settings is that of the whole sheet when a frame is shown.
const QString ventana[] = {etiqueta::VentanaImpresa + '1', etiqueta::VentanaImpresa + '2',
                           etiqueta::VentanaImpresa + '3', etiqueta::VentanaImpresa + '4'};
constexpr double PrintSettings::*lados[] = {&PrintSettings::left, &PrintSettings::top, &PrintSettings::right,
                                            &PrintSettings::bottom};

} // namespace

// Begins with the layout's own print settings and lays its extended items over them. Numbers are
// brought into range here, since a drawing may hold anything.
AjustesImpresion LeeAjustes(const Document &documento, LayoutId id, const AjustesImpresion &antes) {
    const Layout &presentacion = documento.layouts()[id];
    const Properties &items = presentacion.properties;
    const auto entero = [&](const QString &nombre, int siFalta) {
        const Property *item = items.find(nombre);
        return item ? item->integer() : siFalta;
    };
    AjustesImpresion a{.papel = presentacion.print};
    a.modelo = documento.layouts().position(id) == 0;
    a.papel.pens.clear(); // the program's, not the drawing's
    // Turned back about the origin by the print's rotation. This has to come before the window
    // items are read below, which are stored unturned and replace these corners.
    for (Point *esquina : {&a.papel.windowFrom, &a.papel.windowTo})
        *esquina = Transform::rotate({}, -a.papel.rotation)(*esquina);
    a.papel.copies = std::clamp(a.papel.copies, 1, 999);
    // 1 to 9 count the places row by row from the upper left, so 5, for a missing item, is the
    // middle. Planea divides this number into row and column and relies on the range.
    a.posicion = std::clamp(entero(posicion, 5), 1, 9);
    for (int i = 0; i < 4; ++i) {
        // Each margin falls back by itself on what the window showed last, not on the margin in
        // the layout's print settings.
        const Property *item = items.find(margenes[i]);
        a.papel.*lados[i] = item ? item->real() : antes.papel.*lados[i];
    }
    const int area = entero(extension, AjustesImpresion::Pantalla);
    // 0 and 1 are taken as they stand; any other number becomes Ventana, so that nothing outside
    // the enumeration gets in.
    a.area = area == 0 || area == 1 ? AjustesImpresion::Area(area) : AjustesImpresion::Ventana;
    // GuardaAjustes writes the four together, so the last one stands for all. Without it the
    // corners from the print settings remain.
    if (a.area == AjustesImpresion::Ventana && items.has(ventana[3])) {
        const auto real = [&](int cual) {
            const Property *item = items.find(ventana[cual]);
            return item ? item->real() : 0;
        };
        a.papel.windowFrom = {real(0), real(1)};
        a.papel.windowTo = {real(2), real(3)};
    }
    // Only its presence counts; the value stored with it is 0.
    a.ajustar = items.has(ajustar);
    const Property *texto = items.find(etiqueta::EscalaImpresa);
    a.escala = texto ? texto->text() : antes.escala;
    // The scale is written at every save, so its item tells that the layout has been saved before.
    // An empty printer is then kept as it is.
    if (!texto && a.papel.printer.isEmpty()) a.papel.printer = antes.papel.printer;

    const Property *cajetin = items.find(etiqueta::Cajetin);
    // The model never keeps a frame item, so there the title block's item stands for the frame
    // too.
    a.marco = items.has(etiqueta::Margen) || (a.modelo && cajetin);
    a.cajetin.visible = cajetin;
    if (cajetin && a.modelo) a.cajetin.bloque = cajetin->text();
    // On a sheet the item is a handle, which may lead to nothing or to something other than an
    // insert. The name is then not set, though `visible` stays true.
    if (cajetin && !a.modelo)
        if (const EntityPtr puesto = documento.find(cajetin->handle()); puesto && puesto->as<Insert>())
            if (const Block *bloque = documento.blocks().find(puesto->as<Insert>()->block))
                a.cajetin.bloque = bloque->name;
    a.cajetin.proporcional = entero(proporcional, 1) == 1;
    a.cajetin.posicion = std::clamp(entero(posicionCajetin, 9), 1, 9);
    // A missing size comes from `antes`; one of zero or less, from either source, gives way to the
    // default of Cajetin.
    const auto medida = [&](const QString &nombre, int Cajetin::*cual) {
        const int mm = entero(nombre, antes.cajetin.*cual);
        a.cajetin.*cual = mm > 0 ? mm : Cajetin{}.*cual;
    };
    medida(anchoCajetin, &Cajetin::ancho);
    medida(altoCajetin, &Cajetin::alto);
    return a;
}

// Works on a copy of the items and puts it back in a single change at the end. The layout's own
// print settings are not touched.
void GuardaAjustes(Document &documento, LayoutId id, const AjustesImpresion &a, const Puestos &puestos) {
    Properties items = documento.layouts()[id].properties;
    const auto entero = [&](const QString &nombre, int valor) { items.set({nombre, Property::Int16, valor}); };
    const auto marca = [&](const QString &nombre, bool esta, Property item) {
        if (esta)
            items.set(std::move(item));
        else
            items.removeAll(nombre);
    };
    for (int i = 0; i < 4; ++i)
        items.set({margenes[i], Property::Real, a.papel.*lados[i]});
    entero(extension, a.area);
    // For other areas, corners saved earlier stay among the items; LeeAjustes passes over them
    // unless the area is Ventana.
    if (a.area == AjustesImpresion::Ventana) {
        const double esquinas[] = {a.papel.windowFrom.x, a.papel.windowFrom.y, a.papel.windowTo.x, a.papel.windowTo.y};
        for (int i = 0; i < 4; ++i)
            items.set({ventana[i], Property::Real, esquinas[i]});
    }
    entero(posicion, a.posicion);
    items.set({etiqueta::EscalaImpresa, Property::Text, a.escala});
    marca(ajustar, a.ajustar, {ajustar, Property::Int16, 0});
    entero(anchoCajetin, a.cajetin.ancho);
    entero(altoCajetin, a.cajetin.alto);
    entero(proporcional, a.cajetin.proporcional);
    entero(posicionCajetin, a.cajetin.posicion);
    marca(etiqueta::Margen, !a.modelo && puestos.marco, {etiqueta::Margen, Property::Handle, puestos.marco});
    // The same key holds a name in the model and a handle on a sheet; LeeAjustes tells them apart
    // by the layout alone, so both sides must agree.
    if (a.modelo)
        marca(etiqueta::Cajetin, bool(puestos.cajetin), {etiqueta::Cajetin, Property::Text, a.cajetin.bloque});
    else
        marca(etiqueta::Cajetin, bool(puestos.cajetin), {etiqueta::Cajetin, Property::Handle, puestos.cajetin});
    documento.change(id, [&](Layout &presentacion) { presentacion.properties = items; });
}
