// The window of the measurement: the tree of the project, its qualities and its budget, each on a page.
#pragma once

#include "modulo.h"

#include <QPointer>
#include <QWidget>
#include <memory>

class QLabel;
class QToolButton;
class Rejilla;

namespace Ui {
class FMedicion;
}

class TFMedicion : public QWidget {
    Q_OBJECT
public:
    TFMedicion(medicion::Modulo &modulo, QWidget *padre);
    ~TFMedicion() override;

    void CambiaPagina();
    void calcula_Presupuesto();

protected:
    void resizeEvent(QResizeEvent *evento) override;

private:
    void prepara(Rejilla *rejilla, medicion::Registros &lista, const char *rotulo,
                 const QList<const char *> &ocultas = {}, const medicion::Registros *codigos = nullptr);
    void preparaArbol();
    void preparaCalidades();
    void preparaPresupuesto();
    void preparaCapitulosGenerales();
    void preparaPie();
    void ajustaPie();
    void preparaAspecto();
    void enfoca(Rejilla *rejilla, const QString &rotulo);
    void muestraClaveDeCalidad();

    const std::unique_ptr<Ui::FMedicion> ui;
    medicion::Base &base;
    medicion::Listas &listas;
    QPointer<Rejilla> enUso;                // what the buttons for rows work on
    std::pair<qint64, qint64> calidadVista; // and its key
};
