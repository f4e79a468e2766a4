#include "comprobaciones.h"

#include "carpetas.h"
#include "files/files.h"

#include <QFileInfo>

UsoDibujo CompruebaColores(const engine::Document &documento) {
    UsoDibujo uso;
    for (const engine::Layout &presentacion : documento.layouts())
        for (const engine::EntityPtr &entidad : documento.entities(presentacion.space)) {
            const bool propio = entidad->color != engine::colorByLayer && entidad->color != engine::colorByBlock;
            if (propio) uso.colores.insert(entidad->color);
            if (entidad->weight >= 0) uso.gruesos.insert(entidad->weight);
        }
    return uso;
}

void CompruebaFlechas(engine::Document &documento) {
    std::vector<std::pair<engine::DimensionStyleId, QString>> faltan;
    for (const engine::DimensionStyle &estilo : documento.dimensionStyles()) {
        const bool usual = estilo.arrowBlock.compare("VDDIM_DEFAULT", Qt::CaseInsensitive) == 0;
        const QString nombre = usual ? QString("VARKO_COTA_F15R") : estilo.arrowBlock;
        if (usual || (!nombre.isEmpty() && !documento.blocks().find(nombre))) faltan.emplace_back(estilo.id, nombre);
    }
    for (const auto &[estilo, nombre] : faltan) {
        // The name comes from the drawing: it must not lead out of the folder.
        const QString ruta = RutaFichero(CarpetaDatosComun() + nombre + ".vdi");
        if (QFileInfo(nombre).fileName() != nombre || nombre.contains('\\')) continue;
        if (!documento.blocks().find(nombre)) {
            const engine::files::Loaded flecha = engine::files::load(ruta);
            if (!flecha) continue;
            documento.importAsBlock(*flecha.document, nombre);
        }
        documento.change(estilo, [&nombre](engine::DimensionStyle &e) { e.arrowBlock = nombre; });
    }
}
