// Undo and redo, also while a command runs.
#pragma once

struct Registro;

void registraDeshacer(Registro &registro);
