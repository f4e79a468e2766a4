// An area tells of the plan as it was shown when it was measured, without the walls that were hidden then: those that are
// torn down, while the new ones are drawn. So it does when they are shown again, alone or with the new ones.
#pragma once

#include "document/document.h"

#include <QStringList>

QStringList CapasDeMurosOcultos(const engine::Document &documento); // as that drawing is shown now
void AnotaOcultos(engine::Properties &texto, const QStringList &capas);
// What was hidden when it was measured. Empty: that is hidden still, and perhaps more.
QStringList OcultosAlMedir(const engine::Document &documento, const engine::Entity &texto);
engine::Document SinMurosDe(const engine::Document &documento, const QStringList &capas); // with all others
