#include "barra_distancias.h"

#include "unidades.h"
#include "ventana_principal.h"

#include <QLabel>

BarraDistancias::BarraDistancias(const QString &titulo, engine::DrawingView &vista, std::array<Valor, 2> v)
    : QToolBar(titulo), valores(std::move(v)), campos{new QLineEdit, new QLineEdit} {
    setObjectName("BarraDistancias");
    campos[0]->setObjectName("EditDist1");
    campos[1]->setObjectName("Editdist2");
    for (std::size_t i = 0; i < campos.size(); ++i) {
        QLineEdit *campo = campos[i];
        addWidget(new QLabel("  " + valores[i].etiqueta + ' '));
        addWidget(campo);
        campo->setFixedWidth(70);
        campo->setAlignment(Qt::AlignRight);
        campo->setEnabled(bool(valores[i].lee));
        connect(campo, &QLineEdit::textEdited, &vista, [this, i, &vista] {
            valores[i].lee(*campos[i]);
            vista.refreshInput();
        });
        connect(campo, &QLineEdit::editingFinished, this, &BarraDistancias::muestra);
        connect(campo, &QLineEdit::returnPressed, &vista, [&vista] { vista.setFocus(); });
    }
    muestra();
    FIni->addToolBar(this);
}

void BarraDistancias::muestra() {
    for (std::size_t i = 0; i < campos.size(); ++i)
        valores[i].muestra(*campos[i]);
}

BarraDistancias::Valor ValorLargo(const QString &etiqueta, Longitud &largo) {
    const auto muestra = [&largo](QLineEdit &campo) {
        campo.setProperty("longitud", true);
        PonValorControl(&campo, true, largo);
    };
    const auto lee = [&largo](QLineEdit &campo) {
        if (const Leido leido = LeeControl(&campo)) largo = *leido;
    };
    return {etiqueta, muestra, lee};
}
