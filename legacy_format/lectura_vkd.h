// Older drawings become drawings of this program.
#pragma once

#include "files/files.h"

namespace vkd {

engine::files::Loaded LeeDibujoAntiguo(const QString &ruta, const engine::files::Progress &progreso);
// Converts the bytes of such a file. What `plantilla` holds stays, all but its layers.
engine::files::Loaded Convierte(QByteArrayView datos, const engine::Document *plantilla = nullptr,
                                const engine::files::Progress &progreso = {});

} // namespace vkd
