// Line weights, in millimetres on paper whatever the drawing's unit.
#pragma once

#include <QString>
#include <optional>
#include <set>
#include <vector>

class QWidget;

QString TextoGrosor(float grosor);                    // "Capa", "Bloque", "0.250"
std::optional<float> LeeGrosor(const QString &texto); // nothing when it is none
// The usual pens and the given weights, thin ones first, after by layer and by block.
std::vector<float> ListaGrosores(const std::set<float> &usados);
std::optional<float> SeleccionaGrosor(QWidget *encima, float inicial);
