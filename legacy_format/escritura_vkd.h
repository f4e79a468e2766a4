// Drawings of this program as older ones.
#pragma once

#include "archivo_vkd.h"
#include "files/files.h"

namespace vkd {

struct Convertido {
    Archivo archivo;
    std::vector<engine::files::Loaded::Message> perdidos; // what the format has no place for
};
// Of the layout that is open. With its architecture, walls and openings stay what they are; else they become lines and
// blocks.
Convertido Convierte(engine::Document documento, bool conservaArquitectura);

} // namespace vkd
