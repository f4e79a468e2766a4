// What the layer controls do to a drawing: the current layer, the states behind the marks, and names.
#pragma once

#include "document/document.h"

class TLayerComboBox;

void InicializaCapas(const engine::Document &documento, TLayerComboBox &lista); // by name
// While a viewport is worked in, the list shows and changes the layers that are frozen in it alone.
void MuestraEstadosCapas(const engine::Document &documento, TLayerComboBox &lista);
void AplicaEstadosCapas(engine::Document &documento, const TLayerComboBox &lista);

void PonEstadoCapa(engine::Document &documento, engine::LayerId capa, bool oculta, bool bloqueada);
// Makes a layer current: it is thawed and unlocked, and the marks move to it, so that they always show. One undo step.
void PonCapaActual(engine::Document &documento, engine::LayerId capa);
// Says why it can't be, in words for the user; empty: done. Layer "0" keeps its name.
QString CambiaNombreCapa(engine::Document &documento, engine::LayerId capa, const QString &nombre);
