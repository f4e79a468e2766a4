// The window of one drawing: the engine's view, the tabs of its layouts, and what the commands keep between two steps.
#pragma once

#include "view/drawing_view.h"

class QTabBar;

class TForm1 : public QWidget {
    Q_OBJECT
public:
    explicit TForm1(QWidget *parent = nullptr);
    ~TForm1() override;

    engine::DrawingView *const MotorDibujo;
    QTabBar *const TabPresentaciones; // "Modelo", then the layouts in the drawing's order
    engine::Document &documento() const { return MotorDibujo->document(); }

    bool sigue() const;     // the running command goes on
    void boton(int numero); // starts a command when the running one has ended

signals:
    // What happened in the drawing, once for each event, for the lists and controls that show it.
    void tablasCambiadas();  // layers, styles, blocks, layouts, current values
    void ajustesCambiados(); // snaps, ortho, grid …
    void deshecho();         // undo or redo
    void seleccionCambiada();

protected:
    void closeEvent(QCloseEvent *evento) override;

private:
    struct Vigia; // the document's observer
    std::unique_ptr<Vigia> vigia;
};
