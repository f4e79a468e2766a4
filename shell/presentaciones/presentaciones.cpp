// Layouts made, copied and deleted.
#include "presentaciones.h"

#include "caras_muro.h"
#include "files/exchange/notes.h"
#include "grupos_capas.h"

#include <QRegularExpression>

#include <algorithm>

using namespace engine;

namespace {

constexpr std::uint32_t blanco = 0xFFFFFF;

// Another sheet has its own scale, which the user is still to write.
void vaciaEscala(Document &documento, Id id) {
    const Property *campo = documento[id].properties().find(etiqueta::DeCampo);
    const Text *texto = documento[id].as<Text>();
    if (!campo || !texto || !campo->text().startsWith(u"Escala", Qt::CaseInsensitive)) return;
    static const QRegularExpression vez(" \\(\\d+\\)$"); // of several fields that are called so
    Text vacio = *texto;
    vacio.string = campo->text().remove(vez);
    documento.change(id, [&](Entity &entidad) { entidad.shape = vacio; });
}

} // namespace

LayoutId NuevaPresentacion(Document &documento, const QString &nombre, bool conTodo) {
    Undo paso(documento, "Presentación");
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
        const auto marco = [&](Id id) { // with what is written in its title block
            return documento[id].properties().has(etiqueta::EnCajetin) ||
                   std::ranges::any_of(copia.properties.items, [id](const Property &propiedad) {
                       const QString &etiqueta = propiedad.tag;
                       return (etiqueta == etiqueta::Margen || etiqueta == etiqueta::Cajetin) &&
                              propiedad.handle() == id;
                   });
        };
        for (const Id id : conTodo ? std::vector<Id>() : documento.ids(copia.space))
            if (marco(id))
                vaciaEscala(documento, id);
            else
                documento.remove(id);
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
        if (presentacion && documento.entities(presentacion->space).empty())
            files::setAside(documento, presentacion->id);
    }
}
