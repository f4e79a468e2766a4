#include "datos_proyecto.h"

#include "ajustes.h"
#include "arbol.h"
#include "cambios.h"
#include "coma_decimal.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "ui_datos_proyecto.h"
#include "unidades.h"
#include "ventana_principal.h"

#include <QDate>

using namespace medicion;

namespace {

constexpr Lado proyecto = Lado::Proyecto;

constexpr std::pair<Medida DatosGenerales::*, Longitud Ajustes::*> alturas[] = {
    {&DatosGenerales::Ccd1, &Ajustes::AlturaGeneral},   {&DatosGenerales::Ccd2, &Ajustes::AlturaPuertas},
    {&DatosGenerales::Ccn1, &Ajustes::AlturaVentanas},  {&DatosGenerales::Ccn2, &Ajustes::AlturaAntepecho},
    {&DatosGenerales::Ppt2A, &Ajustes::AlturaArmarios}, {&DatosGenerales::Ppt2E, &Ajustes::AlturaInferiorArmarios}};

Longitud altura(const Medida &metros, const Longitud &sinElla) {
    return metros ? Longitud::deMetros(*metros) : sinElla;
}

struct Dialogo : QDialog {
    const SegunModelo medidas;
    Ui::FDProyecto ui;
    const std::array<std::pair<QLineEdit *, QString DatosGenerales::*>, 5> textos;
    const std::array<QLineEdit *, 6> numeros;

    explicit Dialogo(const DatosGenerales &datos)
        : QDialog(FIni), ui(prepara(*this)), textos{{{ui.Edautor, &DatosGenerales::Autor},
                                                     {ui.Edtipoautor, &DatosGenerales::TipoAutor},
                                                     {ui.Edproyecto, &DatosGenerales::Proyecto},
                                                     {ui.Edsituacion, &DatosGenerales::Situacion},
                                                     {ui.Edpropiedad, &DatosGenerales::Propiedad}}},
          numeros{ui.EdAplanta, ui.EdApuerta, ui.EdAventana, ui.EdAantepecho, ui.EdAarmario, ui.EdAinfarmario} {
        PreparaDialogo(*this);
        PreparaLongitudes(*this);
        for (const auto &[campo, texto] : textos)
            campo->setText(datos.*texto);
        for (std::size_t i = 0; i < numeros.size(); ++i) {
            new ComaDecimal(*numeros[i]);
            PonValorControl(numeros[i], true, altura(datos.*alturas[i].first, ajustes.*alturas[i].second));
        }
        for (QSpinBox *campo : {ui.Eddia, ui.Edmes}) {
            campo->setRange(0, 99);
            connect(campo, &QSpinBox::valueChanged, this, &Dialogo::corrigeFecha);
            connect(campo, &QSpinBox::editingFinished, campo, // not before: 05 begins with a 0
                    [campo] { campo->setValue(std::max(campo->value(), 1)); });
        }
        connect(ui.Edano, &QSpinBox::editingFinished, this, &Dialogo::corrigeFecha);
        QDate fecha = QDate::fromString(datos.Fecha.left(10), Qt::ISODate);
        if (!fecha.isValid()) fecha = QDate::currentDate();
        ui.Edano->setValue(fecha.year());
        ui.Edmes->setValue(fecha.month());
        ui.Eddia->setValue(fecha.day());
    }

    void guarda(DatosGenerales &datos) const {
        for (const auto &[campo, texto] : textos)
            datos.*texto = campo->text();
        for (std::size_t i = 0; i < numeros.size(); ++i)
            datos.*alturas[i].first = Longitud(ValorControl(numeros[i])).enMetros();
        datos.Fecha = QDate(ui.Edano->value(), ui.Edmes->value(), ui.Eddia->value()).toString(Qt::ISODate);
    }

private:
    static Ui::FDProyecto prepara(QDialog &dialogo) {
        Ui::FDProyecto form;
        form.setupUi(&dialogo);
        return form;
    }
    // The 31st of a shorter month is its last day. Fields that only refused it would keep the 3.
    void corrigeFecha() {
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
    for (const auto &[campo, ajuste] : alturas)
        datos.*campo = (ajustes.*ajuste).enMetros();
    EnTransaccion(base, [&] { Escribe(base, proyecto, datos); });
}

bool EditaDatosProyecto(Base &base) {
    DatosGenerales datos = Lee<DatosGenerales>(base, proyecto, 1).value_or(DatosGenerales{});
    Dialogo dialogo(datos);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
    dialogo.guarda(datos);
    if (!EnTransaccion(base, [&] { Escribe(base, proyecto, datos); })) return false;
    ajustes.AutorMedicion = datos.Autor;
    ajustes.TipoAutor = datos.TipoAutor;
    for (const auto &[campo, ajuste] : alturas)
        ajustes.*ajuste = altura(datos.*campo, ajustes.*ajuste);
    AlturaPlantaDefecto = ajustes.AlturaGeneral.enMetros();
    return true;
}
