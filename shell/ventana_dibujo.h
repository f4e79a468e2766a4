// The window of one drawing: the engine's view, the tabs of its layouts, and what the commands keep between two steps.
#pragma once

#include "elementos_activos.h"
#include "view/drawing_view.h"

#include <QDateTime>
#include <QTimer>

class QTabBar;

class TForm1 : public QWidget {
    Q_OBJECT
public:
    explicit TForm1(QWidget *parent = nullptr);
    ~TForm1() override;

    engine::DrawingView *const MotorDibujo;
    QTabBar *const TabPresentaciones; // "Modelo", then the layouts in the drawing's order
    engine::Document &documento() const { return MotorDibujo->document(); }

    // ---- For the running command
    bool sigue() const;     // it goes on
    void boton(int numero); // starts another when it has ended

    void actualizaEnPapel() const; // the program's lengths are those of what is open here

    // ---- The drawing's file
    QString fichero() const { return documento().fileName(); }
    void ponFichero(const QString &nombre); // the caption follows
    bool sinNombre() const;                 // never saved under a name of its own
    bool incompleto = false;                // not everything in its file could be read
    bool sinCopia = false;                  // changed since its last backup copy
    QDateTime enDisco;                      // when the file was written that this drawing was read from or saved to

    ElementosActivos elementosActivos;
    std::optional<std::uint32_t> aproximacionGuardada; // the standing snaps, while one is forced for the next point
    void aplicaAjustes();                              // look and drawing aids as the settings say

signals:
    // What happened in the drawing, once for each event, for the lists and controls that show it.
    void cambiada();         // anything: once for a burst of changes
    void tablasCambiadas();  // layers, styles, blocks, layouts, current values
    void ajustesCambiados(); // snaps, ortho, grid …
    void deshecho();         // undo or redo
    void seleccionCambiada();

protected:
    void closeEvent(QCloseEvent *evento) override;

private:
    struct Vigia; // the document's observer
    std::unique_ptr<Vigia> vigia;
    QTimer pronto;
};
