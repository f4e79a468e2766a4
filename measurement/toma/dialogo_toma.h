// What the dialogs of the measuring commands share. Their controls show values that take what the user leaves there
// when he accepts.
#pragma once

#include "combo_calidad.h"
#include "modulo.h"

#include <QAbstractButton>
#include <QDialog>
#include <QLineEdit>

void Recuerda(QDialog &dialogo, QAbstractButton *casilla, bool &valor);
void Recuerda(QDialog &dialogo, QLineEdit *campo, QString &valor);

// The room that gets what is measured: a new one by that name, or the current one. Names that are taken count up.
void PreparaRecinto(QDialog &dialogo, QAbstractButton *nuevo, QComboBox *nombre, bool &valorNuevo, QString &valorNombre,
                    medicion::Modulo &modulo);
void ExigeNombre(QDialog &dialogo, const QAbstractButton *nuevo, QWidget *nombre); // a new one has one

// The qualities of its walls, floor and ceiling. Two buttons set them all: the common ones, or those that are called
// like the room, with as many letters of its name.
struct ComboReferencia {
    QString prefijo; // "IV-"
    ComboCalidad *combo;
    QString *valor;
};
void PreparaReferencias(QDialog &dialogo, const std::vector<ComboReferencia> &combos, QAbstractButton *tipo,
                        QAbstractButton *propias, const QComboBox *nombre, const std::function<int()> &letras,
                        medicion::Modulo &modulo);

// Over the lists of the measurement: what is measured stays in view in the drawing. True: he accepts.
bool EsperaToma(QDialog &dialogo);
