// The dialog that chooses a printer and one of its papers.
#pragma once

#include "document/tables.h"

class QWidget;

// `porPapel`: the list of papers has the focus. False: the user has cancelled.
bool EligeImpresora(QWidget *encima, engine::PrintSettings &papel, bool porPapel);
