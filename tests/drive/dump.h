// Drawings in words: one line for each entity or record.
#pragma once

#include "document/document.h"

#include <QStringList>

QStringList dumpSpace(const engine::Document &document, engine::SpaceId space);
QStringList dumpTable(const engine::Document &document, const QString &table); // layers, styles, blocks, layouts
QStringList dumpPrint(const engine::Document &document);                       // the active layout's sheet
QString kindName(engine::Kind kind);                                           // "line", "arc" … as the lines begin
