// The command bar.
#include "barra_comando.h"

#include "textos_programa.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QProgressBar>

namespace {
constexpr int lineasHistorial = 400;
}

TBarraComando::TBarraComando(QWidget *parent)
    : QWidget(parent), Edit2(new QLabel(textos::Comando)), Edit1(new QLineEdit), Memo1(new QComboBox),
      Coordenadas(new QLabel), Barra1(new QProgressBar) {
    setObjectName("BarraComando");
    auto *fila = new QHBoxLayout(this);
    fila->setContentsMargins(4, 1, 4, 1);
    auto *entrada = new QHBoxLayout; // prompts of any length leave the history in its place
    entrada->addWidget(Edit2);
    entrada->addWidget(Barra1, 1);
    entrada->addWidget(Edit1, 1);
    fila->addLayout(entrada, 2);
    fila->addWidget(Memo1, 1);
    fila->addWidget(Coordenadas);

    Edit2->setObjectName("Edit2");
    QFont negrita = font();
    negrita.setBold(true);
    Edit2->setFont(negrita);
    Edit1->setObjectName("Edit1");
    Memo1->setObjectName("Memo1");
    Memo1->setMaxVisibleItems(30);
    Memo1->setStyleSheet("QComboBox{combobox-popup:0}"); // the last line is the one that is looked for: all of it
    Memo1->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    Memo1->setMinimumContentsLength(20);
    Memo1->setFocusPolicy(Qt::ClickFocus);
    Coordenadas->setObjectName("Coordenadas");
    Coordenadas->setMinimumWidth(fontMetrics().horizontalAdvance("-00000.000 ; -00000.000"));
    Coordenadas->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    Barra1->setObjectName("Barra1");
    Barra1->setMaximum(1000);
    Barra1->setTextVisible(false);
    Barra1->hide();

    connect(Edit1, &QLineEdit::returnPressed, this, [this] {
        const QString texto = Edit1->text();
        Edit1->clear();
        emit tecleado(texto);
    });
    // Commands stand in the history in capitals; other lines are messages.
    connect(Memo1, &QComboBox::activated, this, [this](int linea) {
        const QString texto = Memo1->itemText(linea);
        if (!texto.isEmpty() && texto == texto.toUpper()) emit tecleado(texto);
    });
}

void TBarraComando::AnadeHistorial(const QString &linea) {
    Memo1->addItem(linea);
    while (Memo1->count() > lineasHistorial)
        Memo1->removeItem(0);
    Memo1->setCurrentIndex(Memo1->count() - 1);
    QAbstractItemView &lista = *Memo1->view(); // as wide as its longest message, and its scroll bar
    const int ancho = std::min(fontMetrics().horizontalAdvance(linea) + 40, screen()->size().width());
    lista.setMinimumWidth(std::max(lista.minimumWidth(), ancho));
}

void TBarraComando::ponProgreso(double parte) {
    const bool visible = parte >= 0 && parte < 1;
    Barra1->setValue(static_cast<int>(parte * 1000));
    Barra1->setVisible(visible);
    Edit1->setVisible(!visible);
}
