// A page of a PDF that several painters made side by side, each as a file of its own.
#pragma once

#include <QByteArray>
#include <QSizeF>
#include <span>

class QIODevice;

namespace engine::printing {

// Writes one file whose page shows all of them, the first below the others. `paper` in mm: Qt's own pages measure whole
// points, up to 0.2 mm too much or too little. False: they are no files as Qt writes them.
bool writePage(QIODevice &to, std::span<const QByteArray> files, QSizeF paper);

} // namespace engine::printing
