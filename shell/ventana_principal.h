// The main window: menus and bars made from the tables of acciones.h, the drawing windows, and the command bar.
#pragma once

#include "ejecutor.h"

#include <QMainWindow>

class QLabel;
class QMdiArea;
class QToolBar;
class TBarraComando;

class TFIni : public QMainWindow {
    Q_OBJECT
public:
    explicit TFIni(const Registro &registro);
    ~TFIni() override;

    const Registro &registro;
    Ejecutor ejecutor;

    TForm1 *ventanaActiva() const; // null: no drawing is open
    QList<TForm1 *> ventanas() const;

    // ---- Tools and bars, by object name
    QAction *accion(const QString &nombre) const;
    QToolBar *barra(const QString &nombre) const;
    // Puts a control at the place `Control:NAME` that the bars' table keeps for it. The window owns it.
    void ponControl(const QString &nombre, QWidget *control);
    void permite(const QString &nombre, bool permitida); // a tool that a setting switches off

    // ---- Command bar
    void MuestraIndicacion(const QString &texto); // inputs show their own prompt
    void AnadeHistorial(const QString &texto);
    bool progreso(double parte); // 0 to 1, above hides the bar; false when the user wants to stop

signals:
    void ventanaActivada(TForm1 *ventana); // null: the last one closed

protected:
    void closeEvent(QCloseEvent *evento) override;

private:
    void creaAcciones();
    void creaMenus();
    void creaBarras();
    void actualizaAcciones();
    void rellena(QWidget *destino, const char *contenido);

    QMdiArea *area;
    TBarraComando *barraComando;
    QHash<QString, QAction *> porNombre;
    QSet<QString> prohibidas;
};

extern TFIni *FIni; // the one main window
