// The command URL: links from entities to a web address or a file.
#include "ordenes.h"

#include "dialogo.h"
#include "dibujos.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ui_hiperenlace.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileDialog>

namespace {

void escribeEnlace(TForm1 &dibujo, const QString &enlace) {
    const std::vector<engine::Id> elegidas = SeleccionaEntidades(*dibujo.MotorDibujo);
    engine::Undo paso(dibujo.documento());
    for (const engine::Id id : elegidas)
        dibujo.documento().change(id, [&](engine::Entity &entidad) { entidad.setHyperlink(enlace); });
    paso.commit();
}

} // namespace

void MuestraURL(TForm1 &dibujo) {
    constexpr int eliminar = 2;
    static QString ultimo;
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FURL>(dialogo);
    ui.Edit1->setText(ultimo);
    QObject::connect(ui.BArchivo, &QPushButton::clicked, &dialogo, [&] {
        const QString ruta = QFileDialog::getOpenFileName(&dialogo, Traduce("Hiperenlace"), CarpetaDelPlano());
        if (!ruta.isEmpty())
            ui.Edit1->setText(ui.ChDescamino->isChecked() ? QFileInfo(ruta).fileName()
                                                          : QDir::toNativeSeparators(ruta));
    });
    QObject::connect(ui.Eliminna, &QPushButton::clicked, &dialogo, [&] { dialogo.done(eliminar); });
    const int respuesta = FIni->ejecutor.espera(dialogo);
    const QString enlace = ui.Edit1->text();
    if (respuesta == eliminar) return escribeEnlace(dibujo, {});
    if (respuesta != QDialog::Accepted || enlace.trimmed().isEmpty()) return;
    ultimo = enlace;
    escribeEnlace(dibujo, enlace);
}
