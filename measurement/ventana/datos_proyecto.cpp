/*
 * Fills a dialog from the project's one record of general data and writes back what was accepted.
 * Two tables, one of texts and one of heights, tie form fields to members of the record; filling
 * and saving walk the same tables. Heights are also tied to the program's settings, which supply
 * what a record lacks and, once the record has been written, take the new values. A new project
 * runs the other way: its record is made from the settings without showing the dialog.
 */
#include "datos_proyecto.h"

#include "ajustes.h"
#include "arbol.h"
#include "cambios.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "ui_datos_proyecto.h"
#include "unidades.h"
#include "ventana_principal.h"

#include <QDate>
#include <QKeyEvent>

using namespace medicion;

namespace {

constexpr Lado proyecto = Lado::Proyecto;

using Formulario = Ui::FDProyecto;

// Pairs of pointers to members: the constructor copies from right to left and guarda from left to
// right, so another text needs only another row here.
constexpr std::pair<QLineEdit * Formulario::*, QString DatosGenerales::*> textos[] = {
    {&Formulario::Edautor, &DatosGenerales::Autor},
    {&Formulario::Edtipoautor, &DatosGenerales::TipoAutor},
    {&Formulario::Edproyecto, &DatosGenerales::Proyecto},
    {&Formulario::Edsituacion, &DatosGenerales::Situacion},
    {&Formulario::Edpropiedad, &DatosGenerales::Propiedad}};

struct Altura {
    QLineEdit *Formulario::*campo;
    Medida DatosGenerales::*dato;
    Longitud Ajustes::*ajuste;
};
// Each row joins a field, the member that keeps it in the record and the setting with its default.
// Four loops depend on these rows, so a wrong pairing would spread to the form, the record and the
// settings.
constexpr Altura alturas[] = {{&Formulario::EdAplanta, &DatosGenerales::Ccd1, &Ajustes::AlturaGeneral},
                              {&Formulario::EdApuerta, &DatosGenerales::Ccd2, &Ajustes::AlturaPuertas},
                              {&Formulario::EdAventana, &DatosGenerales::Ccn1, &Ajustes::AlturaVentanas},
                              {&Formulario::EdAantepecho, &DatosGenerales::Ccn2, &Ajustes::AlturaAntepecho},
                              {&Formulario::EdAarmario, &DatosGenerales::Ppt2A, &Ajustes::AlturaArmarios},
                              {&Formulario::EdAinfarmario, &DatosGenerales::Ppt2E, &Ajustes::AlturaInferiorArmarios}};

Longitud altura(const Medida &metros, const Longitud &sinElla) {
    return metros ? Longitud::deMetros(*metros) : sinElla;
}

struct Dialogo : QDialog {
    const SegunModelo medidas;
    Formulario ui;

    explicit Dialogo(const DatosGenerales &datos) : QDialog(FIni) {
        ui.setupUi(this);
        PreparaDialogo(*this);
        PreparaLongitudes(*this);
        for (const auto &[campo, texto] : textos)
            (ui.*campo)->setText(datos.*texto);
        for (const auto &[campo, dato, ajuste] : alturas) {
            (ui.*campo)->installEventFilter(this);
            PonValorControl(ui.*campo, true, altura(datos.*dato, ajustes.*ajuste));
        }
        // The range is wider than a date allows so that a number can be typed digit by digit;
        // corrigeFecha then lowers what is too high, and leaving the field raises 0 to 1.
        for (QSpinBox *campo : {ui.Eddia, ui.Edmes}) {
            campo->setRange(0, 99);
            connect(campo, &QSpinBox::valueChanged, this, &Dialogo::corrigeFecha);
            connect(campo, &QSpinBox::editingFinished, campo, // not before: 05 begins with a 0
                    [campo] { campo->setValue(std::max(campo->value(), 1)); });
        }
        connect(ui.Edano, &QSpinBox::editingFinished, this, &Dialogo::corrigeFecha);
        // Ten characters are the length of an ISO date, so 2024-03-05T00:00 is read as 2024-03-05.
        // What is still no date becomes today.
        QDate fecha = QDate::fromString(datos.Fecha.left(10), Qt::ISODate);
        if (!fecha.isValid()) fecha = QDate::currentDate();
        // Year, month, day, in this order: setting the day calls corrigeFecha, which would cut a
        // 29th of February to 28 if the year in the field were not yet the leap one.
        ui.Edano->setValue(fecha.year());
        ui.Edmes->setValue(fecha.month());
        ui.Eddia->setValue(fecha.day());
    }

    void guarda(DatosGenerales &datos) const {
        for (const auto &[campo, texto] : textos)
            datos.*texto = (ui.*campo)->text();
        for (const auto &[campo, dato, ajuste] : alturas)
            datos.*dato = Longitud(ValorControl(ui.*campo)).enMetros();
        datos.Fecha = QDate(ui.Edano->value(), ui.Edmes->value(), ui.Eddia->value()).toString(Qt::ISODate);
    }

protected:
    // In a size only digits can be typed, and one comma, for which a point stands too. Feet and inches are typed as
    // they are written.
    bool eventFilter(QObject *objeto, QEvent *evento) override {
        // False lets the key through to the field. Keys with no printable text, such as the arrows
        // or Backspace, pass below as well.
        if (evento->type() != QEvent::KeyPress || ajustes.UnidadMostrada() == PiesYPulgadas) return false;
        const QString signo = static_cast<QKeyEvent *>(evento)->text();
        if (signo.isEmpty() || !signo[0].isPrint() || signo[0].isDigit()) return false;
        auto &campo = *static_cast<QLineEdit *>(objeto);
        QString resto = campo.text();
        // The selection is about to be replaced, so a comma inside it does not count as one
        // already there.
        if (campo.hasSelectedText()) resto.remove(campo.selectionStart(), campo.selectedText().size());
        // The comma is inserted here and the key itself swallowed, so typing 2.5 gives 2,5.
        if ((signo == "." || signo == ",") && !resto.contains(',') && !resto.contains('.')) campo.insert(",");
        return true;
    }

private:
    // The 31st of a shorter month is its last day. Fields that only refused it would keep the 3.
    void corrigeFecha() {
        // The month goes first, because the day's limit comes from it: 31 with month 4 becomes 30.
        // A month of 0, half typed, counts as January for that limit and stays 0 in the field.
        // Each setValue that changes something comes back here and ends once both are in range.
        ui.Edmes->setValue(std::min(ui.Edmes->value(), 12));
        const QDate mes(ui.Edano->value(), std::max(ui.Edmes->value(), 1), 1);
        ui.Eddia->setValue(std::min(ui.Eddia->value(), mes.daysInMonth()));
    }
};

} // namespace

void IniciaDatosProyecto(Base &base) {
    DatosGenerales datos{.Id = 1,
                         .Autor = ajustes.AutorMedicion,
                         .TipoAutor = ajustes.TipoAutor,
                         .Fecha = QDate::currentDate().toString(Qt::ISODate)};
    for (const auto &[campo, dato, ajuste] : alturas)
        datos.*dato = (ajustes.*ajuste).enMetros();
    EnTransaccion(base, [&] { Escribe(base, proyecto, datos); });
}

bool EditaDatosProyecto(Base &base) {
    DatosGenerales datos = Lee<DatosGenerales>(base, proyecto, 1).value_or(DatosGenerales{});
    Dialogo dialogo(datos);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
    dialogo.guarda(datos);
    // The settings below change only when the record could be written, so a failed transaction
    // leaves them as they were.
    if (!EnTransaccion(base, [&] { Escribe(base, proyecto, datos); })) return false;
    ajustes.AutorMedicion = datos.Autor;
    ajustes.TipoAutor = datos.TipoAutor;
    for (const auto &[campo, dato, ajuste] : alturas)
        ajustes.*ajuste = altura(datos.*dato, ajustes.*ajuste);
    AlturaPlantaDefecto = ajustes.AlturaGeneral.enMetros();
    return true;
}
