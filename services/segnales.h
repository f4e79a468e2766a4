// Marks: points of reference that attract the pointer while a command asks. They keep their size on the screen.
#pragma once

#include "document/document.h"

void ColocaSegnales(engine::Document &document, std::span<const engine::Point> points); // in one undo step
void AplicaEstiloSegnales(engine::Document &document); // all of them in the size of the settings
// Older drawings have blocks as marks: they become points.
void ActualizaSegnales(engine::Document &document);

// Hides the marks of a drawing; the destructor shows them again.
class SegnalesOcultas {
public:
    explicit SegnalesOcultas(engine::Document &document);
    ~SegnalesOcultas();
    SegnalesOcultas(const SegnalesOcultas &) = delete;
    SegnalesOcultas &operator=(const SegnalesOcultas &) = delete;

private:
    engine::Document &document;
    std::vector<engine::Id> marks; // that it has hidden
};
