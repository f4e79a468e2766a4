// Layouts made, copied and deleted.
#include "presentaciones.h"

#include "caras_muro.h"
#include "files/exchange/notes.h"
#include "grupos_capas.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr std::uint32_t blanco = 0xFFFFFF;

} // namespace

LayoutId NuevaPresentacion(Document &documento, const QString &nombre, bool conTodo) {
    Undo paso(documento);
    const LayoutId abierta = documento.activeLayout();
    LayoutId nueva;
    if (abierta == documento.layouts().at(0).id) {
        Layout hoja{.name = nombre, .background = blanco};
        hoja.print.windowTo = {hoja.print.paperSize.width(),
                               hoja.print.paperSize.height()}; // printed as its tab shows it
        nueva = documento.add(hoja);
    } else {
        nueva = documento.copyLayout(abierta, nombre);
        const Layout &copia = documento.layouts()[nueva];
        const auto marco = [&](Id id) {
            return std::ranges::any_of(copia.properties.items, [id](const Property &propiedad) {
                const QString &etiqueta = propiedad.tag;
                return (etiqueta == etiqueta::Margen || etiqueta == etiqueta::Cajetin) && propiedad.handle() == id;
            });
        };
        for (const Id id : conTodo ? std::vector<Id>() : documento.ids(copia.space))
            if (!marco(id)) documento.remove(id);
    }
    CreaGrupo(documento, nombre.toUpper());
    paso.commit();
    return nueva;
}

void BorraPresentacion(Document &documento, LayoutId presentacion) {
    documento.activate(documento.layouts().at(0).id);
    documento.remove(presentacion); // its layer group stays
}

void QuitaPresentacionesVacias(Document &documento) {
    for (const QString nombre : {"Layout1", "Layout2"}) {
        const Layout *presentacion = documento.layouts().find(nombre);
        if (presentacion && documento.entities(presentacion->space).empty()) documento.remove(presentacion->id);
    }
}
