// The main window: menus and bars made from the tables of acciones.h, the drawing windows, and the command bar.
#pragma once

#include "ejecutor.h"
#include "teclado.h"

#include <QHash>
#include <QMainWindow>
#include <QSet>

class FicheroIni;
class QLineEdit;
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
    Teclado teclado;

    // ---- Drawing windows
    TForm1 *dibujoActivo() const; // null: no drawing is open
    QList<TForm1 *> dibujos() const;
    TForm1 *dibujoDe(const QString &ruta) const; // the one that is open from this file, or null
    TForm1 &anade();                             // a new one, active; the running command goes on there
    void activa(TForm1 &dibujo);
    void cierra(TForm1 &dibujo); // asks what is to be saved
    void cierraTodas();
    void acaba(); // the program, without a question
    bool saliendo() const { return fin; }

    // ---- Tools and bars, by object name
    QAction *accion(const QString &nombre) const;
    QToolBar *barra(const QString &nombre) const;
    // Puts a control at the place `Control:NAME` that the bars' table keeps for it. The window owns it.
    void ponControl(const QString &nombre, QWidget *control);
    void permite(const QString &nombre, bool permitida); // a tool that the kinds of active elements switch off
    void leeBarras(const FicheroIni &ini);               // where the user left them
    void escribeBarras(FicheroIni &ini) const;
    void leeIniciales(); // as on a first start

    // ---- Command bar
    QLineEdit &lineaComando() const;
    void MuestraIndicacion(const QString &texto); // empty: no input waits. Inputs show their own prompt
    QString indicacion() const;
    void AnadeHistorial(const QString &texto);
    void muestraCoordenadas(engine::Point punto);
    void muestraProgreso(double parte); // 0 to 1, which hides the bar

    void Comandoayuda(); // on what runs

signals:
    void dibujoActivado(TForm1 *dibujo); // null: the last one closed
    void tecleado(const QString &texto); // in the command line

protected:
    void closeEvent(QCloseEvent *evento) override;
    void changeEvent(QEvent *evento) override;
    bool focusNextPrevChild(bool siguiente) override; // Tab in a bar leads back to the drawing

private:
    void creaAcciones();
    void creaMenus();
    void creaBarras();
    void actDesactBotones();
    void actualizaMenus();
    void rellena(QWidget *destino, const char *contenido);
    void rellenaVentanas(QMenu &menu);

    QMdiArea *area;
    TBarraComando *barraComando;
    QHash<QString, QAction *> porNombre;
    QSet<QString> prohibidas;
    QByteArray diseno; // of the bars
    bool fin = false;
};

extern TFIni *FIni; // the one main window
