#include "elige_carpinteria.h"

#include "ajustes.h"
#include "bloques.h"
#include "carpetas.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "traduccion.h"
#include "ui_elige_carpinteria.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDir>
#include <QFileDialog>
#include <QPushButton>
#include <QRadioButton>

using namespace engine;

namespace {

// Radio buttons lie in their group in the order of their values, from 1.
int elegido(const QButtonGroup *grupo) {
    return static_cast<int>(grupo->buttons().indexOf(grupo->checkedButton())) + 1;
}
void elige(const QButtonGroup *grupo, int valor) {
    if (QAbstractButton *boton = grupo->buttons().value(valor - 1)) boton->setChecked(true);
}

double largo(const QWidget *campo) {
    return std::abs(ValorControl(campo));
}
void ponLargo(QWidget *campo, double valor) {
    PonValorControl(campo, true, valor);
}

// Where the selected openings differ.
bool vacio(const QWidget *campo) {
    const auto *linea = qobject_cast<const QLineEdit *>(campo);
    if (!linea) linea = campo->findChild<QLineEdit *>(); // of a combo or spin box
    return linea && linea->text().isEmpty();
}

Modo modo(const QButtonGroup *grupo, const QWidget *distancia) {
    return {static_cast<Modo::Tipo>(elegido(grupo)), largo(distancia)};
}
void ponModo(const QButtonGroup *grupo, QWidget *distancia, const Modo &valor) {
    elige(grupo, valor.tipo);
    ponLargo(distancia, valor.distancia);
}

class Carpinterias {
public:
    Carpinterias(TForm1 &d, AjustesCarpinteria &a) : dibujo(d), elegida(a), dialogo(FIni) {
        ui.setupUi(&dialogo);
        PreparaDialogo(dialogo);
        PreparaLongitudes(dialogo);
        ui.botones->button(QDialogButtonBox::Ok)->setProperty("nombres", QStringList{"BotonAceptar"});
        ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"Botoncancelar"});
        for (QComboBox *hojas : {ui.Fpudh1, ui.Fpudh2})
            llena(*hojas, ajustes.TamanosHojaPuerta);
        llena(*ui.AnchoPArma, ajustes.TamanosHojaArmario);
        for (const Block &bloque : dibujo.documento().blocks())
            if (CarpinteriaPropia(dibujo.documento(), bloque.name)) ui.CBObjetos->addItem(bloque.name);
        muestra(elegida);
        cuidaHojas();
        QObject::connect(ui.PageControl1, &QTabWidget::currentChanged, &dialogo, [this] { mira(); });
        QObject::connect(ui.BotonArchivo, &QPushButton::clicked, &dialogo, [this] { cargaArchivo(); });
        QObject::connect(ui.botones, &QDialogButtonBox::accepted, &dialogo, [this] {
            if (AceptaNumeros(dialogo) && valen()) dialogo.accept();
        });
        QObject::connect(ui.ChMod, &QCheckBox::toggled, &dialogo, [this](bool modifica) {
            if (modifica) muestraSeleccion();
        });
        mira();
        inicial = lee();
        for (int i = 0; i < ui.PageControl1->count(); ++i)
            alAbrir.push_back(estado(i));
    }

    bool pide(AjustesCarpinteria &mostrada) {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
        elegida = lee();
        mostrada = inicial;
        return true;
    }

private:
    static void llena(QComboBox &lista, const std::array<Longitud, 5> &tamanos) {
        lista.clear();
        for (const Longitud &tamano : tamanos)
            lista.addItem(FormateaLongitud(tamano));
    }

    void mira() { // after another page was chosen
        ui.ChMod->setChecked(false);
        ui.ChMod->setEnabled(ui.PageControl1->currentWidget() != ui.Usuario);
    }

    // Equal leaves stay equal while the first is edited; what is left empty is like the first.
    void cuidaHojas() {
        QObject::connect(ui.Fpudh1, &QComboBox::currentTextChanged, &dialogo, [this](const QString &texto) {
            if (ui.Fpudh2->currentText() == primera) ui.Fpudh2->setCurrentText(texto);
            primera = texto;
        });
        const auto comoLaPrimera = [this](QComboBox *segunda, const QComboBox *una) {
            QObject::connect(segunda->lineEdit(), &QLineEdit::editingFinished, &dialogo, [segunda, una] {
                if (segunda->currentText().trimmed().isEmpty()) segunda->setCurrentText(una->currentText());
            });
        };
        comoLaPrimera(ui.Fpudh2, ui.Fpudh1);
        comoLaPrimera(ui.fpuah2, ui.Fpuah1);
        primera = ui.Fpudh1->currentText();
    }

    void cargaArchivo() {
        const QString carpeta = CarpetaDatos() + "Bloques/Carpinterias/";
        const QString ruta = QFileDialog::getOpenFileName(
            &dialogo, Traduce("Carpintería"), ultimaCarpeta.isEmpty() ? carpeta : ultimaCarpeta,
            Traduce("Bloques y dibujos") + " (*.vdi *.vdml *.vdcl *.vdf *.dwg *.dxf)");
        if (ruta.isEmpty()) return;
        ultimaCarpeta = QFileInfo(ruta).path();
        Document &documento = dibujo.documento();
        Undo paso(documento, "Bloque");
        const BlockId bloque = CargaBloque(documento, ruta);
        const QString nombre = bloque ? documento.blocks()[bloque].name : QString();
        if (!Acepta(*ui.CBObjetos, bloque && CarpinteriaPropia(documento, nombre),
                    Traduce("Un bloque definido como carpintería, con el ancho de su hueco")))
            return;
        paso.commit();
        if (ui.CBObjetos->findText(nombre) < 0) ui.CBObjetos->addItem(nombre);
        ui.CBObjetos->setCurrentText(nombre);
    }

    bool valen() const {
        const QString ancho = Traduce("Un ancho mayor que 0");
        const auto mide = [&](QWidget *campo) {
            return Acepta(*campo, largo(campo) > 0 || (ui.ChMod->isChecked() && vacio(campo)), ancho);
        };
        const QWidget *pagina = ui.PageControl1->currentWidget();
        if (pagina == ui.Puertas) return mide(ui.Fpudh1) && (!ui.Fprb2->isChecked() || mide(ui.Fpudh2));
        if (pagina == ui.Ventanas) return !ui.Fvlf->isEnabled() || mide(ui.Fvlf);
        if (pagina == ui.Armarios) return !ui.AnchoPArma->isEnabled() || mide(ui.AnchoPArma);
        return Acepta(*ui.CBObjetos, ui.CBObjetos->currentIndex() >= 0,
                      Traduce("Un bloque definido como carpintería, con el ancho de su hueco"));
    }

    QStringList estado(int pagina) const {
        QStringList valores;
        for (const QLineEdit *linea : ui.PageControl1->widget(pagina)->findChildren<QLineEdit *>())
            valores += linea->text();
        for (const QRadioButton *boton : ui.PageControl1->widget(pagina)->findChildren<QRadioButton *>())
            valores += boton->isChecked() ? "1" : "";
        return valores;
    }
    void pon(int pagina, const QStringList &valores) {
        qsizetype i = 0;
        for (QLineEdit *linea : ui.PageControl1->widget(pagina)->findChildren<QLineEdit *>()) {
            linea->setProperty("opcional", valores[i].isEmpty());
            linea->setText(valores[i++]);
        }
        for (QRadioButton *boton : ui.PageControl1->widget(pagina)->findChildren<QRadioButton *>()) {
            boton->group()->setExclusive(false);
            boton->setChecked(!valores[i++].isEmpty());
            boton->group()->setExclusive(true);
        }
    }

    // What several selected ones have in common, of those that this page is for. What the user typed before stays.
    void muestraSeleccion() {
        const std::vector<Id> &marcadas = dibujo.MotorDibujo->grips();
        const int pagina = ui.PageControl1->currentIndex();
        const QStringList tecleado = estado(pagina);
        std::optional<QStringList> comun;
        for (const Id id : marcadas) {
            const Insert *abertura = dibujo.documento()[id].as<Insert>();
            AjustesCarpinteria suya = elegida;
            if (!abertura || !Capta(suya, dibujo.documento(), *abertura) || suya.pagina != pagina) continue;
            muestra(suya);
            const QStringList sus = estado(pagina);
            if (!comun) comun = sus;
            for (qsizetype i = 0; i < sus.size(); ++i)
                if (sus[i] != (*comun)[i]) (*comun)[i].clear();
        }
        if (!comun) return;
        pon(pagina, *comun);
        inicial = lee();
        for (qsizetype i = 0; i < tecleado.size(); ++i)
            if (tecleado[i] != alAbrir[pagina][i]) (*comun)[i] = tecleado[i];
        pon(pagina, *comun);
    }

    void muestra(const AjustesCarpinteria &mostrada) {
        const auto &[pagina, modifica, puerta, ventana, armario, usuario] = mostrada;
        elige(ui.TipoPuerta, puerta.tipo);
        elige(ui.LadoPuerta, puerta.lado);
        ponModo(ui.ModoPuerta, ui.Fpudis, puerta.modo);
        ponLargo(ui.Fpudh1, puerta.hoja1);
        ponLargo(ui.Fpudh2, puerta.hoja2);
        ui.Fpuah1->setCurrentText(QString::number(puerta.angulo1));
        ui.fpuah2->setCurrentText(QString::number(puerta.angulo2));
        ponLargo(ui.Fpudc1, puerta.fondo);
        ponLargo(ui.Fpudc2, puerta.cerco);
        elige(ui.TipoVentana, ventana.tipo);
        elige(ui.LadoVentana, ventana.lado);
        ponModo(ui.ModoVentana, ui.Fvdf, ventana.modo);
        ponLargo(ui.Fvlf, ventana.largo);
        ui.Fvnh->setValue(ventana.hojas);
        ponLargo(ui.Fvdc, ventana.fondo);
        elige(ui.TipoArmario, armario.tipo);
        ui.Arppar->setChecked(armario.pares);
        ui.Lmax->setChecked(armario.maximo);
        ponLargo(ui.AnchoPArma, armario.hoja);
        ui.CBObjetos->setCurrentText(usuario.pieza.nombre);
        elige(ui.LadoUsuario, usuario.pieza.lado);
        ponModo(ui.ModoUsuario, ui.FuDis, usuario.modo);

        const std::array activas{Clase::Puertas, Clase::Ventanas, Clase::Armarios, Clase::CarpinteriasUsuario};
        for (int i = 0; i < 4; ++i)
            ui.PageControl1->setTabEnabled(i, dibujo.elementosActivos[activas[i]]);
        ui.PageControl1->setCurrentIndex(pagina);
    }

    AjustesCarpinteria lee() const {
        AjustesCarpinteria leida = elegida; // what is blank, and an unknown kind, is as before
        leida.pagina = static_cast<AjustesCarpinteria::Pagina>(ui.PageControl1->currentIndex());
        leida.modifica = ui.ChMod->isChecked();
        const auto toma = [&](auto &valor, const QWidget *campo, auto leido) {
            if (!leida.modifica || !vacio(campo)) valor = leido;
        };
        const auto medida = [&](Longitud &valor, const QWidget *campo) { toma(valor, campo, largo(campo)); };
        const auto angulo = [&](int &valor, const QWidget *campo) {
            toma(valor, campo, std::clamp(qRound(ValorControl(campo)), 0, 180));
        };
        const auto tipo = [](int &valor, const QButtonGroup *grupo) {
            if (const int cual = elegido(grupo)) valor = cual;
        };
        auto &[pagina, modifica, puerta, ventana, armario, usuario] = leida;
        tipo(puerta.tipo, ui.TipoPuerta);
        tipo(puerta.lado, ui.LadoPuerta);
        puerta.modo = modo(ui.ModoPuerta, ui.Fpudis);
        medida(puerta.hoja1, ui.Fpudh1);
        medida(puerta.hoja2, ui.Fpudh2);
        angulo(puerta.angulo1, ui.Fpuah1);
        angulo(puerta.angulo2, ui.fpuah2);
        medida(puerta.fondo, ui.Fpudc1);
        medida(puerta.cerco, ui.Fpudc2);
        tipo(ventana.tipo, ui.TipoVentana);
        tipo(ventana.lado, ui.LadoVentana);
        ventana.modo = modo(ui.ModoVentana, ui.Fvdf);
        medida(ventana.largo, ui.Fvlf);
        toma(ventana.hojas, ui.Fvnh, ui.Fvnh->value());
        medida(ventana.fondo, ui.Fvdc);
        tipo(armario.tipo, ui.TipoArmario);
        armario.pares = ui.Arppar->isChecked();
        armario.maximo = ui.Lmax->isChecked();
        medida(armario.hoja, ui.AnchoPArma);
        usuario.pieza = CarpinteriaPropia(dibujo.documento(), ui.CBObjetos->currentText()).value_or(Propia{});
        usuario.pieza.lado = elegido(ui.LadoUsuario);
        usuario.modo = modo(ui.ModoUsuario, ui.FuDis);
        return leida;
    }

    TForm1 &dibujo;
    AjustesCarpinteria &elegida;
    QDialog dialogo;
    Ui::FCarpinterias ui;
    AjustesCarpinteria inicial;       // as the fields told it when the user began
    std::vector<QStringList> alAbrir; // the same, by page
    QString primera;                  // the main leaf, before the last change
    static inline QString ultimaCarpeta;
};

} // namespace

bool EligeCarpinteria(TForm1 &dibujo, AjustesCarpinteria &elegida, AjustesCarpinteria &mostrada) {
    return Carpinterias(dibujo, elegida).pide(mostrada);
}
