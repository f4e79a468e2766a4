// The dialog of the hatches: what fills them, and how their boundary is found.
#pragma once

#include "document/document.h"
#include "longitud.h"

#include <QDialog>
#include <memory>

class TForm1;
namespace Ui {
class FTramas;
}

struct AjustesTrama {
    engine::Fill relleno{.kind = engine::Fill::Solid, .outline = false};
    enum Modo { Recinto, Puntos, Particiones } modo = Recinto;
    bool excluir = false; // cut out of the hatches that are there, in place of a new one
};

// What a scale of 1 is in the drawing: of a block its own size, of all else a metre.
inline double UnidadEscala(engine::Fill::Kind clase) {
    return clase == engine::Fill::BlockTile ? 1 : double(1.0_m);
}

// A strip of the pattern, so large that its strokes can be told apart.
QPixmap MuestraPatron(const engine::Document &documento, const engine::HatchPattern &patron, const QWidget &donde);

class TFTramas : public QDialog {
    Q_OBJECT
public:
    TFTramas(TForm1 &dibujo, const AjustesTrama &valores, bool editando = false);
    ~TFTramas() override;

    AjustesTrama valores() const;
    bool modifica() const; // the fill that is edited, not new ones

private:
    engine::Fill::Kind clase() const;
    AjustesTrama::Modo modo() const;
    QString nombre() const; // of the image, block or pattern
    void muestraCampos();
    void eligePatron();

    TForm1 &dibujo;
    const std::unique_ptr<Ui::FTramas> ui;
    QString archivo, patron = "ANGLE"; // the last of each kind
    bool mascara = false;              // of the fill that is edited
    double unidad = 1;                 // of the scale that is shown
};
