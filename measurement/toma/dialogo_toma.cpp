#include "dialogo_toma.h"

#include "ajustes.h"
#include "anteriores.h"
#include "arbol.h"
#include "avisos.h"
#include "consultas.h"
#include "dialogos/campos.h"
#include "nota_lugar.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDialogButtonBox>
#include <QDockWidget>
#include <QRegularExpression>

#include <set>

using namespace medicion;
using engine::Document;

namespace {

QStringList tecleados; // names of rooms
QString ultimo;        // null: none yet

QString siguiente(const QString &nombre) {
    static const QRegularExpression numero("\\d{1,6}$");
    const auto cifras = numero.match(nombre);
    return cifras.hasMatch() ? nombre.left(cifras.capturedStart()) + QString::number(cifras.captured().toInt() + 1)
                             : nombre.left(8) + " 2";
}

// Where the building has a room called so, the next one gets the next number. A name in the plan needs one only where
// its own floor has it twice.
QString nombreLibre(Modulo &modulo, QString nombre, bool escrito) {
    QStringList usados;
    const Listas &listas = modulo.listas;
    for (Consulta recintos(modulo.base, Lado::Proyecto, escrito ? sql::NombresEnPlanta : sql::NombresEnEdificio,
                           escrito ? listas.T_Plantas.actual() : listas.T_Edificios.actual());
         recintos.sigue();)
        usados += recintos.da<QString>(0);
    while (!nombre.isEmpty() && usados.contains(nombre, Qt::CaseInsensitive))
        nombre = siguiente(nombre);
    return nombre;
}

// "Baño 2" is of the same kind as "Baño 1".
QString claseDeRecinto(const QString &nombre) {
    static const QRegularExpression resto("\\s+|\\d+$");
    return QString(nombre).remove(resto).toUpper();
}
// As many letters as are wanted, and more when another kind begins with the same.
QString letrasDe(const QString &nombre, qsizetype letras, const QStringList &otros) {
    const QString clase = claseDeRecinto(nombre);
    const auto deOtra = [&](const QString &otro) {
        const QString suya = claseDeRecinto(otro);
        return suya != clase && suya.startsWith(clase.left(letras));
    };
    while (letras < clase.size() && std::ranges::any_of(otros, deOtra))
        ++letras;
    return clase.left(letras);
}

} // namespace

void Recuerda(QDialog &dialogo, QAbstractButton *casilla, bool &valor) {
    casilla->setChecked(valor);
    QObject::connect(&dialogo, &QDialog::accepted, casilla, [=, &valor] { valor = casilla->isChecked(); });
}

void Recuerda(QDialog &dialogo, QLineEdit *campo, QString &valor) {
    campo->setText(valor.isNull() ? Traduce(campo->text()) : valor); // at first as the form has it
    QObject::connect(&dialogo, &QDialog::accepted, campo, [=, &valor] { valor = campo->text(); });
}

void PreparaRecinto(QDialog &dialogo, QAbstractButton *nuevo, QComboBox *nombre, bool &valorNuevo, QString &valorNombre,
                    Modulo &modulo, const QString &escrito, bool fijo) {
    QStringList nombres = tecleados + CaptaRecintos(modulo.base);
    const bool soloTipos = !nombre->count();
    for (int i = 0; i < nombre->count(); ++i) // those that the form has
        nombres += nombre->itemText(i);
    nombres.removeDuplicates();
    nombres.sort(Qt::CaseInsensitive);
    nombre->clear();
    nombre->addItems(nombres);
    nombre->lineEdit()->setMaxLength(10);
    if (ultimo.isNull()) ultimo = Traduce("Rec.1");
    const bool otro = soloTipos && !nombres.isEmpty() && !nombres.contains(ultimo);
    nombre->setEditText(fijo ? escrito
                             : nombreLibre(modulo,
                                           !escrito.isEmpty() ? escrito
                                           : otro             ? nombres.first()
                                                              : ultimo,
                                           !escrito.isEmpty()));
    const QString propuesto = escrito.isEmpty() ? QString() : nombre->currentText();
    ExigeNombre(dialogo, nuevo, nombre);
    nombre->setFocus();
    nombre->lineEdit()->selectAll();
    QObject::connect(&dialogo, &QDialog::accepted, nombre, [=, &valorNombre] {
        valorNombre = nombre->currentText();
        if (valorNombre.isEmpty() || valorNombre == propuesto) return;
        tecleados += valorNombre;
        ultimo = valorNombre;
    });

    Recuerda(dialogo, nuevo, valorNuevo);
    const auto permite = [=, hay = modulo.listas.T_Recintos.actual() != 0] {
        if (!hay) nuevo->setChecked(true); // there is no other
        nombre->setEnabled(nuevo->isChecked());
    };
    permite();
    QObject::connect(nuevo, &QAbstractButton::toggled, &dialogo, permite);
}

QString NombrePara(const Recinto &aqui, const QString &escrito) {
    const bool otro = !claseDeRecinto(escrito).startsWith(claseDeRecinto(aqui.TextoCorto));
    return !aqui.IdRecinto || (!escrito.isEmpty() && otro) ? escrito : aqui.TextoCorto;
}

qint64 RecintoMedidoComo(Modulo &modulo, const QString &nombre) {
    Consulta recinto(modulo.base, Lado::Proyecto, sql::RecintoLlamado, modulo.listas.T_Plantas.actual(), nombre);
    return recinto.sigue() ? recinto.da<qint64>(0) : 0;
}

std::int32_t MarcaDeRecinto(Modulo &modulo, qint64 recinto) {
    const auto uno = Lee<Recinto>(modulo.base, Lado::Proyecto, recinto);
    return uno ? std::int32_t(uno->Marca.value_or(0)) : 0;
}

std::int32_t MarcaDeRecinto(Modulo &modulo, const Recinto &medido) {
    return medido.Marca ? std::int32_t(*medido.Marca) : MarcaDeRecinto(modulo, medido.IdRecinto);
}

Recinto RecintoCopiado(Modulo &modulo, QString nombre) {
    while (const auto uno = Lee<Recinto>(modulo.base, Lado::Proyecto, RecintoMedidoComo(modulo, nombre))) {
        if (!uno->Marca) return *uno;
        nombre = siguiente(nombre);
    }
    return {};
}

static Recinto marcado(Modulo &modulo, std::int32_t marca) {
    Consulta recinto(modulo.base, Lado::Proyecto, sql::RecintosDibujados, marca);
    if (!recinto.sigue() || !recinto.da<Enlace>(3)) return {};
    Recinto uno = Lee<Recinto>(modulo.base, Lado::Proyecto, recinto.da<qint64>(0)).value_or(Recinto());
    uno.Marca = marca; // it may have been measured in several places
    return uno;
}

Recinto RecintoEn(Modulo &modulo, const std::vector<Medido> &medidos) {
    Recinto aqui;
    for (const Medido &medido : medidos) {
        const Recinto uno = medido.mismo ? marcado(modulo, medido.marca) : Recinto();
        if (uno.IdRecinto && uno.IdPlanta == modulo.listas.T_Plantas.actual()) return uno;
        if (!aqui.IdRecinto) aqui = uno;
    }
    return aqui;
}

static bool compartenPlano(Modulo &modulo, const Document &documento, qint64 planta, qint64 otra) {
    return planta != otra && std::ranges::any_of(RecintosComunes(documento), [&](const Comunes &recintos) {
               const Enlace una = marcado(modulo, recintos.first).IdPlanta,
                            dos = marcado(modulo, recintos.second).IdPlanta;
               return (una == planta && dos == otra) || (una == otra && dos == planta);
           });
}

void AnotaPlantasComunes(Modulo &modulo, Document &documento, const std::vector<Medido> &medidos, std::int32_t marca) {
    const Enlace planta = marcado(modulo, marca).IdPlanta;
    for (const Medido &medido : medidos)
        if (const Enlace otra = medido.mismo ? marcado(modulo, medido.marca).IdPlanta : Enlace();
            planta && otra && planta != otra && !compartenPlano(modulo, documento, *planta, *otra))
            AnotaComunes(documento, {marca, medido.marca});
}

std::vector<Recinto> TambienMedidos(Modulo &modulo, const Document &documento, const std::vector<Medido> &medidos,
                                    const Recinto &sala, bool dentro) {
    const auto suyo = Lee<Recinto>(modulo.base, Lado::Proyecto, sala.IdRecinto);
    const qint64 planta = (suyo ? suyo->IdPlanta : modulo.listas.T_Plantas.actual()).value_or(0);
    std::set<Enlace> mismos{sala.Marca || !suyo ? sala.Marca : suyo->Marca};
    std::set<qint64> comunes; // floors: he has just said so of this place
    std::vector<Recinto> otros;
    for (const Medido &medido : medidos) { // those of the same place come first
        const Recinto uno = marcado(modulo, medido.marca);
        const qint64 suya = uno.IdPlanta.value_or(0);
        if (medido.mismo) {
            mismos.insert(uno.Marca);
            if (uno.IdRecinto && suya != planta) comunes.insert(suya);
        } else if (uno.IdRecinto && (medido.dentro || !dentro) && !comunes.contains(suya) &&
                   !compartenPlano(modulo, documento, planta, suya) && mismos.insert(uno.Marca).second) {
            otros.push_back(uno);
        }
    }
    return otros;
}

std::vector<Recinto> QuePasanDePlanta(Modulo &modulo, const Document &documento, const std::vector<Medido> &medidos) {
    const qint64 planta = modulo.listas.T_Plantas.actual();
    std::vector<Recinto> otros;
    for (const Medido &medido : medidos) {
        const Recinto uno = medido.mismo ? marcado(modulo, medido.marca) : Recinto();
        const auto tieneOtra = [&](const Nota &escrita) {
            return escrita.es(Lugar::Recinto) && marcado(modulo, escrita.marca()).IdPlanta == planta;
        };
        if (uno.IdRecinto && uno.IdPlanta != planta &&
            !compartenPlano(modulo, documento, planta, uno.IdPlanta.value_or(0)) &&
            std::ranges::any_of(NotasDe(documento), tieneOtra))
            otros.push_back(uno);
    }
    return otros;
}

QString OtroSitio(Modulo &modulo, const Recinto &recinto) {
    Consulta sitio(modulo.base, Lado::Proyecto, sql::SitioDeParamento, recinto.IdRecinto);
    if (recinto.IdPlanta == modulo.listas.T_Plantas.actual() || !sitio.sigue()) return {};
    const auto nombre = [&](int corto, int largo) { // who has no short one has typed the other
        const QString suyo = sitio.da<QString>(corto);
        return suyo.isEmpty() ? sitio.da<QString>(largo) : suyo;
    };
    return nombre(0, 3) + ", " + nombre(1, 4);
}

QString NombreConSitio(Modulo &modulo, const Recinto &recinto) {
    const QString sitio = OtroSitio(modulo, recinto);
    return sitio.isEmpty() ? recinto.TextoCorto : sitio + ", " + recinto.TextoCorto;
}

static QString pregunta(Modulo &modulo, qint64 recinto) {
    const auto uno = Lee<Recinto>(modulo.base, Lado::Proyecto, recinto).value_or(Recinto());
    const QString nombre = NombreConSitio(modulo, uno);
    return (nombre == uno.TextoCorto
                ? Traduce("Este recinto ya tiene medidas. ¿Poner las nuevas en su lugar?")
                : Traduce("Este recinto ya tiene medidas en otra planta. ¿Poner las nuevas en su lugar? Con «No» van a "
                          "la planta elegida.")) +
           "\n\n" + nombre;
}

std::optional<Destino> PideDestino(Modulo &modulo, const Document &documento, bool nuevo, const QString &nombre,
                                   const Recinto &aqui) {
    const Listas &listas = modulo.listas;
    const qint64 planta = listas.T_Plantas.actual(), otro = nuevo ? 0 : listas.T_Recintos.actual();
    const auto enLugarDe = [&](qint64 medido) -> std::optional<Destino> {
        if (!medido) return Destino{otro};
        const Recinto anterior = medido == aqui.IdRecinto ? aqui : Recinto{.IdRecinto = medido};
        const auto respuesta = PreguntaGuardar(pregunta(modulo, medido));
        if (respuesta == QMessageBox::Yes) return Destino{medido, anterior};
        return respuesta == QMessageBox::No ? std::optional(Destino{otro}) : std::nullopt;
    };
    const qint64 copia = nuevo && aqui.IdRecinto ? RecintoCopiado(modulo, nombre).IdRecinto : 0;
    if (compartenPlano(modulo, documento, aqui.IdPlanta.value_or(0), planta)) return enLugarDe(copia);
    const qint64 llamado = nuevo ? RecintoMedidoComo(modulo, nombre) : listas.T_Paramentos.rowCount() ? otro : 0;
    const auto destino = enLugarDe(aqui.IdRecinto ? aqui.IdRecinto : llamado);
    // To the floor that is chosen, which may have come as a copy of that one.
    return destino && !destino->anterior.IdRecinto && copia && aqui.IdPlanta != planta ? enLugarDe(copia) : destino;
}

std::optional<std::vector<engine::Id>> ContadosAparte(Modulo &modulo, const Document &documento,
                                                      std::span<const engine::Id> bloques, Lugar::Clase clase,
                                                      qint64 anterior, bool soloAlli) {
    const auto suya = Lee<Recinto>(modulo.base, Lado::Proyecto, anterior);
    if (suya && !soloAlli) return std::vector<engine::Id>();
    const qint64 planta = (suya ? suya->IdPlanta : modulo.listas.T_Plantas.actual()).value_or(0);
    std::vector<engine::Id> contados;
    QStringList donde;
    for (const engine::Id id : bloques) {
        const auto *bloque = documento[id].as<engine::Insert>();
        if (!bloque) continue;
        const engine::Loop marco = MarcoEnMetros(documento, documento[id]);
        const auto cuentaEn = [&](const Nota &escrita) {
            const Recinto sala = RecintoEn(modulo, {{.marca = escrita.marca(), .mismo = true}});
            if (!sala.IdRecinto || sala.IdPlanta != planta) return false;
            const Anteriores suyas(modulo.base, sala, escrita.sennas.front());
            if (std::ranges::none_of(suyas.objetos, [&, nombre = documento.blocks()[bloque->block].name](auto &fila) {
                    return !fila.IdParamento && (TextoMedido(fila) == nombre || fila.NombreBloque == nombre);
                }))
                return false;
            if (!donde.contains(sala.TextoCorto)) donde += sala.TextoCorto;
            return true;
        };
        const engine::Point medio = documento.box(documento[id]).centre() * ajustes.metrosPorUnidad();
        if (std::ranges::any_of(NotasDe(documento), [&](const Nota &escrita) {
                return !escrita.es(clase) && (escrita.tieneObjeto(marco) || escrita.esRecintoEn(medio)) &&
                       cuentaEn(escrita);
            }))
            contados.push_back(id);
    }
    if (contados.empty() || suya) return contados;
    const auto respuesta =
        PreguntaGuardar(Traduce("Algunos de estos objetos ya están medidos en otro sitio. ¿Contarlos solo allí?") +
                        "\n\n" + donde.join("; "));
    if (respuesta == QMessageBox::Yes) return contados;
    return respuesta == QMessageBox::No ? std::optional(std::vector<engine::Id>()) : std::nullopt;
}

void PreparaReferencias(QDialog &dialogo, const std::vector<ComboReferencia> &combos, QAbstractButton *tipo,
                        QAbstractButton *propias, const QComboBox *nombre, const std::function<int()> &letras,
                        Modulo &modulo) {
    for (const ComboReferencia &uno : combos) {
        uno.combo->llena(modulo.listas.P_Referencias);
        uno.combo->setEditText(*uno.valor);
        QObject::connect(&dialogo, &QDialog::accepted, uno.combo, [uno] { *uno.valor = uno.combo->codigo(); });
    }
    const auto pon = [combos](const QString &final) {
        for (const ComboReferencia &uno : combos)
            uno.combo->setEditText(uno.prefijo + final);
    };
    QObject::connect(tipo, &QAbstractButton::clicked, &dialogo, [pon] { pon("TIPO"); });
    QObject::connect(propias, &QAbstractButton::clicked, &dialogo, [=, &modulo] {
        QStringList otros = CaptaRecintos(modulo.base);
        for (int i = 0; i < nombre->count(); ++i)
            otros += nombre->itemText(i);
        if (const QString como = nombre->currentText(); como.size() >= 3) pon(letrasDe(como, letras(), otros));
    });
}

void ExigeNombre(QDialog &dialogo, const QAbstractButton *nuevo, QWidget *nombre) {
    auto *caja = dialogo.findChild<QDialogButtonBox *>();
    QObject::disconnect(caja, &QDialogButtonBox::accepted, &dialogo, nullptr);
    QObject::connect(caja, &QDialogButtonBox::accepted, &dialogo, [=, &dialogo] {
        const auto *lista = qobject_cast<const QComboBox *>(nombre);
        const QString texto = lista ? lista->currentText() : qobject_cast<const QLineEdit *>(nombre)->text();
        const bool vale = !nuevo->isChecked() || !texto.trimmed().isEmpty();
        if (AceptaNumeros(dialogo) && Acepta(*nombre, vale, Traduce("El nombre del recinto"))) dialogo.accept();
    });
}

bool EsperaToma(QDialog &dialogo) {
    if (const auto *listas = FIni->findChild<QDockWidget *>("BarraMedicion"); listas && listas->isVisible()) {
        dialogo.adjustSize();
        dialogo.move(listas->mapToGlobal(listas->rect().center() - dialogo.rect().center()));
    }
    return FIni->ejecutor.espera(dialogo) == QDialog::Accepted;
}
