// The command bar at the foot: what is asked, the line to type in, the history, the pointer's coordinates and progress.
#pragma once

#include "geometry/point.h"

#include <QWidget>

class QComboBox;
class QLabel;
class QLineEdit;
class QProgressBar;

class TBarraComando : public QWidget {
    Q_OBJECT
public:
    explicit TBarraComando(QWidget *parent = nullptr);

    QLabel *const Edit2;    // the prompt
    QLineEdit *const Edit1; // the command line
    QComboBox *const Memo1; // the history, newest line last
    QLabel *const Coordenadas;
    QProgressBar *const Barra1;

    void AnadeHistorial(const QString &linea);
    int lineasDichas() const { return dichas; } // in all
    // Lines of the history by their numbers, and back to where they were.
    QStringList quitaHistorial(int desde, int hasta);
    void devuelveHistorial(int desde, const QStringList &lineas);
    void ponProgreso(double parte); // 0 to 1; outside of it the bar goes

signals:
    void tecleado(const QString &texto); // Enter in the command line, or a command picked in the history

private:
    int filaDe(int linea) const;
    int dichas = 0;
};
