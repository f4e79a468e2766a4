#pragma once

// The toolkit's own file dialogs: wide enough for their columns, and all their words in Spanish.
void PreparaDialogosFichero();
