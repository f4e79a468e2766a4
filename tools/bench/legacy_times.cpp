// Time for drawings of older versions of the program.
#include "escritura_vkd.h"
#include "files/whole_file.h"
#include "lectura_vkd.h"

using namespace engine;

files::Loaded openOlder(const QString &file) {
    return vkd::LeeDibujoAntiguo(file, {});
}

void saveOlder(const Document &plan, const QString &file) {
    files::writeWhole(file, vkd::EscribeArchivo(vkd::Convierte(plan, true).archivo));
}
