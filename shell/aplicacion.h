// The application: an error in what a click or a key does is told, and the program goes on.
#pragma once

#include <QApplication>

class Aplicacion : public QApplication {
public:
    Aplicacion(int &argc, char **argv);
    bool notify(QObject *objeto, QEvent *evento) override;
};
