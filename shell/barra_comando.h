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
    void ponProgreso(double parte); // 0 to 1; outside of it the bar goes

signals:
    void tecleado(const QString &texto); // Enter in the command line, or a command picked in the history
};
