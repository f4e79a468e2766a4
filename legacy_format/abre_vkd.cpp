// An older drawing file, opened into what the user's template holds.
#include "carpetas.h"
#include "dibujos.h"
#include "files/whole_file.h"
#include "lectura_vkd.h"
#include "unidad_dibujo.h"

#include <QFileInfo>

using namespace engine;
using files::Loaded;

Loaded vkd::LeeDibujoAntiguo(const QString &ruta, const files::Progress &progreso) {
    if (!QFileInfo::exists(ruta)) return {nullptr, {{Loaded::Problem::NotFound, ruta}}};
    const auto [leido, datos, error] = files::readWhole(ruta);
    if (!leido) return {nullptr, {{Loaded::Problem::Unreadable, error}}};
    const Loaded plantilla = files::load(RutaPlantilla());
    if (plantilla) {
        PonUnidadPlantilla(*plantilla.document);
        ConvierteUnidad(*plantilla.document, 0); // metres, as all drawings of that format
    }
    return Convierte(datos, plantilla.document.get(), progreso);
}
