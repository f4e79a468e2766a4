/*
 * Keeps the opening heights in a text file, one number to a line in metres, and lets the user edit
 * them in a dialog in the drawing's unit. A single list of members sets the order for both.
 */
#include "alturas.h"

#include "ajustes.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "ficheros_memoria.h"
#include "ui_alturas_carpinteria.h"
#include "unidades.h"
#include "ventana_principal.h"

namespace {
// The position here is the line in the file and the place in the dialog's list of edits:
// reordering it would give old files other meanings.
constexpr std::array campos{&Alturas::puertas,     &Alturas::ventanas, &Alturas::ventanales,
                            &Alturas::hojaVentana, &Alturas::armarios, &Alturas::puertaArmario};
}

Alturas LeeAlturas(const QString &ruta) {
    Alturas alturas;
    const QStringList lineas = LeeLineas(ruta).value_or(QStringList());
    // A line that is missing, unreadable or zero leaves the default, so "0" for doors keeps 2.03.
    // The sign is dropped.
    for (std::size_t i = 0; i < campos.size() && i < std::size_t(lineas.size()); ++i)
        if (const double altura = std::abs(LeeNumeroDecimal(lineas[i]).value_or(0))) alturas.*campos[i] = altura;
    return alturas;
}

bool GuardaAlturas(const QString &ruta, const Alturas &alturas) {
    QStringList lineas;
    for (const auto campo : campos)
        lineas += FormatoFijo(alturas.*campo, 3);
    return GuardaLineas(ruta, lineas);
}

bool PideAlturas(Alturas &alturas) {
    const SegunModelo medidas;
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::Fvalorescarpin>(dialogo);
    PreparaLongitudes(dialogo);
    const std::array edits{ui.Edaltupuertas,   ui.Edaltuventanas, ui.Edaltuventanales,
                           ui.Edcercoventanas, ui.Edaltuarmarios, ui.Edpuarmarios};
    // With centimetres as unit, 2.03 m shows as 2.03 / 0.01 = 203.
    for (std::size_t i = 0; i < campos.size(); ++i)
        PonValorControl(edits[i], true, alturas.*campos[i] / ajustes.metrosPorUnidad());
    ui.CBmaletero->setChecked(alturas.maletero);
    const bool aceptado = FIni->ejecutor.espera(dialogo) == QDialog::Accepted;
    for (std::size_t i = 0; i < campos.size(); ++i)
        alturas.*campos[i] = std::abs(ValorControl(edits[i])) * ajustes.metrosPorUnidad();
    alturas.maletero = ui.CBmaletero->isChecked();
    return aceptado;
}
