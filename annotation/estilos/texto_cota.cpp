// A double click on a dimension: its text, and height and colour of its own.
#include "ordenes_anotacion.h"

#include "dialogo.h"
#include "dialogos/campos.h"
#include "document/dimension_parts.h"
#include "propiedades/colores.h"
#include "registro.h"
#include "ui_texto_cota.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// False: cancelled.
bool abrePropTextoCota(Document &documento, Id id) {
    // Requires id to be a dimension, which the editor registered below tests first. This is a copy
    // of its own details, kept as the starting values while the dialog is open.
    const DimensionDetails suyo = *documento[id].as<Dimension>()->own;
    const DimensionStyle &estilo = documento.dimensionStyles()[documento[id].as<Dimension>()->style];
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FProptcotas>(dialogo);
    PreparaLongitudes(dialogo);
    ui.botones->button(QDialogButtonBox::Ok)->setProperty("nombres", QStringList{"Bacepta"});
    ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"Bcancela"});
    ui.Eddimension->setText(suyo.text);
    ui.Eddimension->setPlaceholderText(measuredText(documento, *documento[id].as<Dimension>()));
    // A placeholder shows only in an empty field, so the height in force can be read without
    // becoming the dimension's own.
    ui.EdAltura->setPlaceholderText(FormateaLongitud(suyo.textHeight.value_or(estilo.textHeight)));
    if (suyo.textHeight) PonValorControl(ui.EdAltura, true, *suyo.textHeight);
    // Empty means that the dimension follows the colour of its style, and accepting without a
    // choice keeps it so.
    std::optional<Color> color = suyo.textColor;
    const Palette &paleta = documento.settings().palette;
    const auto muestra = [&] {
        const Color ahora = color.value_or(estilo.textColor);
        ui.PColortx->setIcon(MuestraColor(ColorEnPantalla(ahora, paleta)));
        ui.PColortx->setText(NombreColor(ahora));
    };
    muestra();
    QObject::connect(ui.PColortx, &QPushButton::clicked, &dialogo, [&] {
        // Cancelling the picker leaves color as it was.
        if (const auto elegido = SeleccionaColor(&dialogo, color.value_or(estilo.textColor), paleta, Heredados::No))
            color = *elegido;
        muestra();
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
    // The step opens only after acceptance, so cancelling leaves nothing to undo.
    Undo paso(documento);
    documento.change(id, [&](Entity &cota) {
        cota.as<Dimension>()->own.edit([&](DimensionDetails &nuevo) {
            nuevo.text = ui.Eddimension->text();
            nuevo.textColor = color;
            // Empty: as it was; 0: that of the style.
            if (const Leido altura = LeeControl(ui.EdAltura)) nuevo.textHeight = *altura > 0 ? altura : std::nullopt;
        });
    });
    paso.commit();
    return true;
}

} // namespace

void RegistraTextoCota(Registro &registro) {
    // False for another kind of entity as well as on cancelling. The kind is tested first, so the
    // dialog never opens for anything but a dimension.
    registro.editor([](TForm1 &dibujo, Id id) {
        return dibujo.documento()[id].kind() == Kind::Dimension && abrePropTextoCota(dibujo.documento(), id);
    });
}
