// Which buttons each bar shows. Kept in the settings file by bar and by the place of the button in it.
#pragma once

#include <QStringList>
#include <vector>

class FicheroIni;
class QAction;
class QToolBar;

QStringList BarrasConBotones(); // object names, in the order in which they are offered

struct BotonBarra {
    QAction *accion;
    bool visible;
};
std::vector<BotonBarra> CargaBotones(const QString &barra); // in their order, separators too
void AplicaBotones(const QString &barra, const std::vector<BotonBarra> &botones);

void LeeBotonesBarras(const FicheroIni &ini);
void EscribeBotonesBarras(FicheroIni &ini);
