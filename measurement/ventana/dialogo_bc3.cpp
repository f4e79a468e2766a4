/*
 * Imports a BC3 price base, or exports the project to one, from a dialog that stays open and
 * reports its steps. An import asks for everything first, then reads into a separate file on
 * another thread, and only a complete result is copied to the new file or takes the place of the
 * working base. An export builds its whole text on another thread before writing it. Both report
 * progress through avanza, which hands it to the dialog's own thread, and while they run ocupado
 * keeps the dialog from closing.
 */
#include "dialogo_bc3.h"

#include "asignaciones.h"
#include "avisos.h"
#include "cambios.h"
#include "carpetas.h"
#include "dialogo.h"
#include "escritura.h"
#include "ficheros.h"
#include "ficheros_proyecto.h"
#include "files/whole_file.h"
#include "lectura.h"
#include "pide_datos.h"
#include "tecleado.h"
#include "trabajo.h"
#include "traduccion.h"
#include "ui_destino_bc3.h"
#include "ui_lee_bc3.h"
#include "ui_modo_bc3.h"
#include "ventana_principal.h"

#include <QFileDialog>
#include <QScopeGuard>
#include <span>

using namespace medicion;

namespace {

// The values are the numbers that elige returns, so they must follow the order of the radio
// buttons in the form; Ninguno is its 0.
enum Destino { Ninguno, Nueva, Anade, Sustituye };

QString filtroBC3() {
    return Traduce("Archivos BC3") + " (*.bc3 *.BC3)";
}

QString acorta(const QString &ruta, int final) {
    return ruta.size() > 20 ? ruta.left(3) + "...\\ " + ruta.right(final) : ruta;
}

// The number of the radio button that the user chose, from 1; it is the first choice of the next time. 0: cancelled.
template <class Formulario>
int elige(QWidget *padre) {
    // Each form type instantiates its own function and so has its own static: the two questions
    // remember their answers separately.
    static int antes = 1;
    QDialog dialogo(padre);
    PreparaDialogo<Formulario>(dialogo);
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
    // Escape and the window's close button end up here too. While work runs the dialog must stay,
    // because the other thread still reports to it.
    void reject() override {
        if (!ocupado) return QDialog::reject();
        ui.Button3->setDisabled(true); // it has been heard
    }

private:
    void dice(const char *texto, const QString &cuales = {}) {
        ui.Memo1->appendPlainText((Traduce(texto) + ' ' + cuales).trimmed());
    }

    void ocupa(bool busy) {
        ocupado = busy;
        // No step has this number, so the first report of the next run names its step even if the
        // last run ended on the same one.
        paso = -1;
        ui.Button1->setDisabled(busy);
        ui.Button2->setDisabled(busy);
        ui.Button3->setEnabled(true);
        ui.ProgressBar1->setValue(0);
    }
    // Called beside the window. The first percentage of a step names it.
    void avanza(std::span<const char *const> pasos, int which, int porcentaje) {
        // Only the dialog's thread may touch its controls, so the report is queued there.
        // Everything is captured by value, since the caller goes on at once; the span may be
        // copied because it points to the static tables below.
        QMetaObject::invokeMethod(
            this,
            [=, this] {
                if (which != paso) dice(pasos[std::size_t(paso = which)]);
                ui.ProgressBar1->setValue(porcentaje);
            },
            Qt::QueuedConnection);
    }

    struct Importacion {
        Destino destino;
        QString origen{}, fin{}; // what is there already, if anything; the new file
        bc3::Tarifa tarifa{};
    };

    // Where it goes and, where there is a price base already, what may change in it. Nothing: he cancelled.
    std::optional<Importacion> pideDestino(const QString &archivo) {
        Importacion pedida{Destino(elige<Ui::FLeebc34>(this))};
        if (!pedida.destino) return {};
        if (pedida.destino == Nueva) {
            const QFileInfo info(archivo);
            // The usual warning about overwriting is left out because an existing file is not
            // simply lost: it becomes origen, and the question about the reading mode follows.
            const QString elegido = QFileDialog::getSaveFileName(
                this, Traduce("Base de Datos de destino"), info.dir().filePath(info.completeBaseName() + ".mdb"),
                FiltroDeBases(), nullptr, QFileDialog::DontConfirmOverwrite);
            if (elegido.trimmed().isEmpty()) return {};
            pedida.fin = ConExtension(elegido, ".mdb");
            if (base.trabajaCon(pedida.fin)) {
                Avisa(Traduce("No se pudo crear la nueva base") + "\n\n" + QDir::toNativeSeparators(pedida.fin));
                return {};
            }
            if (QFileInfo::exists(pedida.fin)) pedida.origen = pedida.fin;
        } else {
            // The working base is about to change or be replaced, so the user may save it first.
            // Cancelling that question, or failing to save, cancels the import.
            if (!GuardaAntes(base, Lado::General)) return {};
            if (pedida.destino == Anade) pedida.origen = base.fichero(Lado::General);
        }
        // With nothing there already, a new file or a full replacement, there is nothing to choose
        // and everything is read. Otherwise the second form's button number is the mode, and 0
        // again means cancelled.
        const int modo = pedida.origen.isEmpty() ? int(bc3::ModoLectura::Todo) : elige<Ui::FLeeBC33>(this);
        if (!modo) return {};
        pedida.tarifa.modo = bc3::ModoLectura(modo);
        return pedida;
    }

    // The file, and that of its keys if there is one. False: one can't be read, and the user knows.
    static bool leeArchivos(const QString &archivo, bc3::Tarifa &tarifa) {
        // The keys are optional: an empty name is skipped and leaves bc4 as it was. A file that is
        // found but can't be read stops the import.
        for (const auto &[nombre, bytes] : {std::pair{archivo, &tarifa.bc3}, {ficheroDeClaves(archivo), &tarifa.bc4}}) {
            if (nombre.isEmpty()) continue;
            const auto [leido, todo, error] = engine::files::readWhole(nombre);
            if (!leido) return Avisa(QDir::toNativeSeparators(nombre) + "\n\n" + error), false;
            *bytes = todo;
        }
        return true;
    }

    static QString ficheroDeClaves(const QString &archivo) { // beside the file, in small or capital letters
        const QFileInfo info(archivo);
        // Only the extension is compared without regard to case; the rest of the name must match
        // exactly. So obra.BC4 goes with obra.bc3, but Obra.bc4 does not.
        for (const QFileInfo &other : info.dir().entryInfoList(QDir::Files | QDir::Readable))
            if (other.completeBaseName() == info.completeBaseName() &&
                !other.suffix().compare("bc4", Qt::CaseInsensitive))
                return other.filePath();
        return {};
    }

    // Into a file beside the working price base, which then takes its place or becomes the new one.
    bc3::Leido lee(const Importacion &pedida) {
        if (pedida.destino != Nueva) base.comprueba(); // it goes into what the user sees
        // SQLite changes this number when another connection commits to the database, not when
        // this one does. Comparing it before and after the reading shows whether someone else
        // wrote meanwhile.
        const auto cambios = [this] { return LeeTexto(base.conexion(), "PRAGMA general.data_version"); };
        const QString antes = cambios();
        const QString leyendo = base.fichero(Lado::General) + ".leido"; // what is left there is swept away
        const bc3::Leido leido = Trabajo({}, ui.Button3).aparte([&](const std::function<bool(double)> &sigue) {
            if (pedida.destino == Nueva) FicheroReal(pedida.fin); // a protected one is told now
            bool mide = false;                                    // the keys' step counts on from the last one
            const auto progreso = [&](int which, int porcentaje) {
                // Once step 2 has been reported, step 3 takes the text at index 4, Paso 5. If no
                // step 2 came, it takes index 3, Paso 4, so the numbers shown have no gap.
                mide |= which == 2;
                avanza(lectura, which + (which == 3 && mide), porcentaje);
                // Four steps share the whole evenly: step 2 at 50 per cent gives (2 + 0.5) / 4 =
                // 0.625. The answer of sigue goes back to the importer.
                return sigue((which + porcentaje / 100.) / 4);
            };
            const bc3::Leido nuevo = bc3::ImportaEnFichero(pedida.origen, leyendo, pedida.tarifa, progreso);
            if (pedida.destino == Nueva && nuevo.registros && !nuevo.detenido) {
                // The guard removes the work file even when the copy throws.
                const auto borra = qScopeGuard([&] { QFile::remove(leyendo); });
                CopiaBase(leyendo, pedida.fin);
            }
            return nuevo;
        });
        // Here the working base is left alone: a new file was written above, and a reading that
        // was stopped or found no records must replace nothing.
        if (pedida.destino == Nueva || !leido.registros || leido.detenido) return leido;
        // When adding, the new file was built on the base as it was at the start, and putting it
        // in place would drop what another program wrote since. A full replacement discards the
        // old content anyway, so it isn't checked.
        if (pedida.destino == Anade && cambios() != antes) // by another program, since they were read
            throw ErrorBase(ErrorBase::Causa::EnUso, base.fichero(Lado::General));
        base.sustituye(Lado::General, leyendo);
        return leido;
    }

    void importa() {
        ui.Memo1->clear();
        ui.Label4->clear();
        const QString archivo =
            QFileDialog::getOpenFileName(this, Traduce("Abrir Archivo BC3"), UltimaCarpeta(), filtroBC3());
        if (archivo.isEmpty()) return;
        RecuerdaCarpeta(archivo);
        std::optional<Importacion> pedida = pideDestino(archivo);
        if (!pedida || !leeArchivos(archivo, pedida->tarifa)) return;

        const QString fin = pedida->fin.isEmpty() ? base.fichero(Lado::General) : pedida->fin;
        // The last four characters, as long as .mdb, are not shown.
        ui.Label4->setText(acorta(QDir::toNativeSeparators(fin).chopped(4), 16));
        dice("Paso 1 - Comprobando Archivo...");
        ocupa(true);
        ui.Button3->setText(Traduce("Cancelar"));
        bc3::Leido leido;
        // Intenta catches the errors of the other thread's work too, so the buttons come back
        // below whether it went well or not. Only when bien is true has leido been filled.
        const bool bien = Intenta("No se pudo crear la nueva base", [&] { leido = lee(*pedida); });
        ocupa(false);
        ui.Button3->setText(Traduce("Salir"));
        if (!bien) return;
        // Asked before the number of records, because a reading stopped early may have none
        // without the file being at fault.
        if (leido.detenido) return dice("Lectura detenida");
        if (!leido.registros) return dice("Archivo defectuoso");

        if (pedida->destino == Sustituye) EnTransaccion(base, [&] { CopiaAsignaciones(base, Lado::General); });
        ui.Label2->setText(leido.autor);
        ui.Label8->setText(leido.version);
        ui.Label6->setText(leido.programa);
        if (leido.yaMedidas) dice("Mediciones que ya estaban y no se han leído:", QString::number(leido.yaMedidas));
        if (!leido.noEstan.isEmpty())
            dice("Códigos sin datos en el archivo, que no se han leído:", leido.noEstan.join(", "));
        QStringList varios;
        // The number in brackets is how many chapters the file had the item in: code (3) for
        // three.
        for (const auto &[codigo, capitulos] : leido.enVarios.asKeyValueRange())
            varios << codigo + QStringLiteral(" (%1)").arg(capitulos.size());
        if (!varios.isEmpty())
            dice("Partidas que estaban en varios capítulos y quedan en uno, con toda su medición:", varios.join(", "));
        dice("Lectura terminada (Pulse [Salir])");
    }

    void exporta() {
        // Any third answer, such as cancelling, ends here with nothing written.
        const auto respuesta = PreguntaGuardar(Traduce("¿Se va a añadir a una medición existente?"));
        if (respuesta != QMessageBox::Yes && respuesta != QMessageBox::No) return;
        const QString ruta = PideFichero(this, "Guardar Proyecto", filtroBC3(), ".bc3");
        if (ruta.isEmpty()) return;
        ui.Label4->setText(acorta(QDir::toNativeSeparators(ruta), 20));
        bc3::Exportacion datos{.anade = respuesta == QMessageBox::Yes};
        // Cancelling this question keeps the name that the export data began with, and cancelling
        // the next one means 0 per cent; neither stops the export.
        datos.proyecto = PideTexto(Traduce("Proyecto"), Traduce("Indicar nombre del proyecto:"), datos.proyecto)
                             .value_or(datos.proyecto);
        const auto costes = PideNumero(Traduce("Costes indirectos"), Traduce("Indicar % de Costes Indirectos:"), "0",
                                       Traduce("Un número"), LeeNumeroDecimal);
        datos.costes = QString::number(costes.value_or(0));
        Intenta("No se pudo guardar el Proyecto", [&] {
            base.comprueba();
            ocupa(true);
            // Runs during unwinding as well, so the buttons are free again before Intenta shows
            // its message.
            const auto libre = qScopeGuard([this] { ocupa(false); });
            const QByteArray texto = Trabajo().aparte([&](const std::function<bool(double)> &progreso) {
                Base propia(base.fichero(Lado::Proyecto)); // each thread has its own connection
                return bc3::Exporta(propia, datos, [&](int which, int porcentaje) {
                    avanza(escritura, which, porcentaje);
                    // The divisor is the number of texts in escritura: step 6 at 100 per cent
                    // gives 7 / 7 = 1. Another step has to change both.
                    return progreso((which + porcentaje / 100.) / 7);
                });
            });
            // The result is a value, not an exception; throwing it lets Intenta tell the user and
            // skips the closing message.
            if (const auto escrito = engine::files::writeWhole(ruta, texto); !escrito)
                throw std::runtime_error(escrito.error.toStdString());
            dice("Escritura de archivo terminada (Pulse [Salir])");
        });
    }

    Ui::FLeeBC31 ui;
    Base &base;
    bool ocupado = false;
    int paso = -1; // the last one that was named

    // Indexed by the step that avanza receives. The last two entries are the same step under two
    // numbers.
    static constexpr const char *lectura[] = {"Paso 2 - Obteniendo Capítulos y Partidas...",
                                              "Paso 3 - Obteniendo Textos y Descompuestos...",
                                              "Paso 4 - Obteniendo Lineas de medición...",
                                              "Paso 4 - Leyendo claves BC4...", "Paso 5 - Leyendo claves BC4..."};
    static constexpr const char *escritura[] = {"Escribiendo Capítulos",
                                                "Escribiendo Partidas",
                                                "Escribiendo Descomposición de Subcapítulos en Capítulos",
                                                "Escribiendo Descomposición de Partidas en Capítulos y Subcapítulos",
                                                "Escribiendo Descompuestos de Partidas",
                                                "Escribiendo Textos de Partidas",
                                                "Escribiendo Líneas de Medición"};
};

} // namespace

void IntercambiaBC3(Base &base) {
    Dialogo dialogo(base);
    FIni->ejecutor.espera(dialogo);
}
