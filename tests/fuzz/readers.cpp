// One reader for each program: whatever it is given, it comes back with a message or a drawing.
#include "escritura_vkd.h"
#include "files/files.h"
#include "lectura_vkd.h"

#include <QFile>
#include <QGuiApplication>
#include <QTemporaryDir>

// Readers measure texts, and fonts need an application.
extern "C" int LLVMFuzzerInitialize(int *argc, char ***argv) {
    static const QGuiApplication application(*argc, *argv);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *bytes, std::size_t size) {
    using namespace engine::files;
    const QByteArrayView data(bytes, qsizetype(size));
#if defined(READ_native)
    native::read(data);
#elif defined(READ_dxf)
    dxf::read(data);
#elif defined(READ_dwg)
    dwg::read(data);
#elif defined(READ_vkd) // and whatever came in goes out again
    if (const Loaded read = vkd::Convierte(data)) {
        const bool architecture = size % 2;
        vkd::Convierte(vkd::EscribeArchivo(vkd::Convierte(*read.document, architecture).archivo));
    }
#else
    static const QTemporaryDir folder;
    QFile file(folder.filePath("a"));
    if (file.open(QIODevice::WriteOnly)) file.write(data.data(), data.size());
    file.close();
    readPatterns(file.fileName());
    readLinetypes(file.fileName());
#endif
    return 0;
}
