// The system's printers.
#include "impresoras.h"

#include "render/printing.h"
#include "traduccion.h"

#include <QFileInfo>
#include <QLibrary>
#include <QPrinter>
#include <QPrinterInfo>
#include <algorithm>

using namespace engine;

QString NombreImpresora(const QString &impresora) {
    return impresora.isEmpty() ? Traduce("Archivo PDF") : impresora;
}

std::vector<Papel> Papeles(const QString &impresora) {
    using enum QPageSize::PageSizeId;
    QList<QPageSize> medidas{QPageSize(A0), QPageSize(A1), QPageSize(A2), QPageSize(A3), QPageSize(A4), QPageSize(A5)};
    if (!impresora.isEmpty()) medidas = QPrinterInfo::printerInfo(impresora).supportedPageSizes();
    std::vector<Papel> papeles;
    for (const QPageSize &medida : medidas)
        if (medida.isValid()) papeles.push_back({medida.name(), medida.size(QPageSize::Millimeter)});
    // Printer drivers list some sixty papers. The A sizes come first: plans are printed on those.
    std::ranges::stable_partition(papeles, [](const Papel &papel) {
        return papel.nombre.size() == 2 && papel.nombre.startsWith('A') && papel.nombre[1].isDigit();
    });
    return papeles;
}

// Why the print server refused the last job: Qt asks it, and does not pass on what it says.
static QString negativa() {
    QLibrary cups("cups", 2);
    const auto error = reinterpret_cast<int (*)()>(cups.resolve("cupsLastError"));
    const auto texto = reinterpret_cast<const char *(*)()>(cups.resolve("cupsLastErrorString"));
    constexpr int primerError = 0x400;
    return error && texto && (error() < 0 || error() >= primerError) ? QString::fromUtf8(texto()) : QString();
}

QString ImprimeEnPapel(const Document &documento, LayoutId presentacion, const std::function<bool(double)> &progreso) {
    const PrintSettings &papel = documento.layouts()[presentacion].print;
    // Asked for a printer that is gone, Qt would take another one without a word.
    const QPrinterInfo info = QPrinterInfo::printerInfo(papel.printer);
    if (info.isNull()) return Traduce("Esta impresora ya no está en el sistema; elija otra:") + "\n\n" + papel.printer;
    QPrinter impresora(info, QPrinter::HighResolution);
    impresora.setDocName(QFileInfo(documento.fileName()).completeBaseName());
    bool seguir = true;
    const bool hecho = printing::print(documento, presentacion, impresora,
                                       [&](double parte) { return seguir = !progreso || progreso(parte); });
    if (!seguir) return {};
    const QString motivo = hecho ? negativa() : papel.paper;
    if (motivo.isEmpty()) return {};
    return Traduce("La impresora no acepta el trabajo o el papel:") + "\n\n" + papel.printer + ", " + motivo;
}
