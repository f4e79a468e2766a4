#include "dialogo_bc3.h"

#include "asignaciones.h"
#include "avisos.h"
#include "cambios.h"
#include "dialogo.h"
#include "escritura.h"
#include "ficheros.h"
#include "ficheros_proyecto.h"
#include "lectura.h"
#include "pide_datos.h"
#include "traduccion.h"
#include "ui_destino_bc3.h"
#include "ui_lee_bc3.h"
#include "ui_modo_bc3.h"
#include "ventana_principal.h"

#include <QFileDialog>
#include <QSaveFile>

using namespace medicion;

namespace {

enum Destino { Nueva = 1, Anade, Sustituye };

QString filtroBC3() {
    return "BC3 (*.bc3 *.BC3)";
}

QString acorta(const QString &ruta, int final) {
    return ruta.size() > 20 ? ruta.left(3) + "...\\ " + ruta.right(final) : ruta;
}

// The number of the radio button that the user chose, from 1; it is the first choice of the next time. 0: cancelled.
template <class Formulario>
int elige(QWidget *padre) {
    static int antes = 1;
    QDialog dialogo(padre);
    Formulario ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    const auto botones = dialogo.findChildren<QRadioButton *>();
    botones[antes - 1]->setChecked(true);
    if (dialogo.exec() != QDialog::Accepted) return 0;
    antes = 1 + int(std::ranges::find_if(botones, &QRadioButton::isChecked) - botones.begin());
    return antes;
}

struct Dialogo : QDialog {
    explicit Dialogo(Base &with) : QDialog(FIni), base(with) {
        ui.setupUi(this);
        PreparaDialogo(*this);
        connect(ui.Button1, &QPushButton::clicked, this, &Dialogo::importa);
        connect(ui.Button2, &QPushButton::clicked, this, &Dialogo::exporta);
        connect(ui.Button3, &QPushButton::clicked, this, &Dialogo::reject);
    }
    void reject() override { // while it reads, this only stops the reading
        if (leyendo)
            detener = true;
        else
            QDialog::reject();
    }

private:
    void dice(const char *texto) { ui.Memo1->appendPlainText(Traduce(texto)); }

    void ocupa(bool reading) {
        leyendo = reading;
        detener = false;
        ui.Button1->setDisabled(reading);
        ui.Button2->setDisabled(reading);
        ui.Button3->setText(Traduce(reading ? "Cancelar" : "Salir"));
        ui.ProgressBar1->setValue(0);
    }

    void importa() {
        ui.Memo1->clear();
        ui.Label4->clear();
        const QString ruta =
            QFileDialog::getOpenFileName(this, Traduce("Abrir Archivo BC3"), QDir::homePath(), filtroBC3());
        if (ruta.isEmpty()) return;
        const int destino = elige<Ui::FLeebc34>(this);
        if (!destino) return;

        const QString trabajo = base.fichero(Lado::General);
        QString origen, fin = trabajo + ".leido";
        if (destino == Nueva) {
            const QFileInfo info(ruta);
            fin = QFileDialog::getSaveFileName(this, Traduce("Base de Datos de destino"),
                                               info.dir().filePath(info.completeBaseName() + ".mdb"), FiltroDeBases(),
                                               nullptr, QFileDialog::DontConfirmOverwrite);
            if (fin.trimmed().isEmpty()) return;
            fin = NombreDeBase(fin);
            for (const Lado lado : {Lado::Proyecto, Lado::General})
                if (QFileInfo(fin) == QFileInfo(base.fichero(lado)))
                    return Avisa(Traduce("No se pudo crear la nueva base") + "\n\n" + QDir::toNativeSeparators(fin));
            if (QFileInfo::exists(fin)) origen = fin;
        } else {
            if (!GuardaAntes(base, Lado::General)) return;
            if (destino == Anade) origen = trabajo;
        }
        const int modo = origen.isEmpty() ? 1 : elige<Ui::FLeeBC33>(this);
        if (!modo) return;

        QFile archivo(ruta);
        if (!archivo.open(QIODevice::ReadOnly))
            return Avisa(QDir::toNativeSeparators(ruta) + "\n\n" + archivo.errorString());
        ui.Label4->setText(acorta(QDir::toNativeSeparators(destino == Nueva ? fin : trabajo).chopped(4), 16));
        dice("Paso 1 - Comprobando Archivo...");
        ocupa(true);
        bc3::Leido leido;
        const bool bien = Intenta("No se pudo crear la nueva base", [&] {
            leido = bc3::ImportaEnFichero(origen, fin, archivo.readAll(), bc3::ModoLectura(modo),
                                          [this](int paso, int porcentaje) { return avanza(paso, porcentaje); });
            if (destino == Nueva || !leido.registros) return;
            if (destino == Sustituye && leido.detenido) // half a price base is worse than the old one
                QFile::remove(fin);
            else
                base.sustituye(Lado::General, fin);
        });
        ocupa(false);
        if (!bien) return;
        if (!leido.registros) return dice("Archivo defectuoso");
        if (destino == Sustituye && !leido.detenido) Haz(base, [&] { CopiaAsignaciones(base, Lado::General); });
        ui.Label2->setText(leido.autor);
        ui.Label8->setText(leido.version);
        ui.Label6->setText(leido.programa);
        if (leido.yaMedidas)
            ui.Memo1->appendPlainText(Traduce("Mediciones que ya estaban y no se han leído:") + ' ' +
                                      QString::number(leido.yaMedidas));
        dice(leido.detenido ? "Lectura detenida" : "Lectura terminada (Pulse [Salir])");
    }

    bool avanza(int paso, int porcentaje) {
        static constexpr const char *pasos[] = {"Paso 2 - Obteniendo Capítulos y Partidas...",
                                                "Paso 3 - Obteniendo Textos y Descompuestos...",
                                                "Paso 4 - Obteniendo Lineas de medición..."};
        if (porcentaje == 0) dice(pasos[paso]);
        ui.ProgressBar1->setValue(porcentaje);
        QCoreApplication::processEvents();
        return !detener;
    }

    void exporta() {
        const auto respuesta = PreguntaGuardar(Traduce("¿Se va a añadir a una medición existente?"));
        if (respuesta != QMessageBox::Yes && respuesta != QMessageBox::No) return;
        QString ruta = QFileDialog::getSaveFileName(this, Traduce("Guardar Proyecto"), QDir::homePath(), filtroBC3(),
                                                    nullptr, QFileDialog::DontConfirmOverwrite);
        if (ruta.trimmed().isEmpty()) return;
        const QFileInfo info(ruta);
        ruta = info.dir().filePath(info.completeBaseName() + ".bc3");
        if (QFileInfo::exists(ruta) &&
            !::Pregunta(Traduce("El archivo ya existe. ¿Reemplazarlo?") + "\n\n" + QDir::toNativeSeparators(ruta)))
            return;
        ui.Label4->setText(acorta(QDir::toNativeSeparators(ruta), 20));
        bc3::Exportacion datos{.anade = respuesta == QMessageBox::Yes};
        datos.proyecto = PideTexto(Traduce("Proyecto"), Traduce("Indicar nombre del proyecto:"), " ").value_or(" ");
        datos.costes =
            PideTexto(Traduce("Costes indirectos"), Traduce("Indicar % de Costes Indirectos:"), "0").value_or("0");
        Intenta("No se pudo guardar el Proyecto", [&] {
            const QByteArray texto = bc3::Exporta(base, datos);
            QSaveFile archivo(ruta);
            if (!archivo.open(QIODevice::WriteOnly) || archivo.write(texto) != texto.size() || !archivo.commit())
                return Avisa(Traduce("No se pudo guardar el Proyecto") + "\n\n" + archivo.errorString());
            dice("Escritura de archivo terminada (Pulse [Salir])");
        });
    }

    Ui::FLeeBC31 ui;
    Base &base;
    bool leyendo = false, detener = false;
};

} // namespace

void IntercambiaBC3(Base &base) {
    Dialogo dialogo(base);
    FIni->ejecutor.espera(dialogo);
}
