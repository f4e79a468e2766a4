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

using namespace engine;

namespace {

// Radio buttons lie in their group in the order of their values, from 1. The chosen one becomes a value of any kind.
struct Elegido {
    const QButtonGroup *grupo;
    template <class Valor>
    operator Valor() const {
        return static_cast<Valor>(grupo->buttons().indexOf(grupo->checkedButton()) + 1);
    }
};
void elige(const QButtonGroup *grupo, auto valor) {
    if (QAbstractButton *boton = grupo->buttons().value(int(valor) - 1)) boton->setChecked(true);
}

double largo(const QWidget *campo) {
    return std::abs(ValorControl(campo));
}
void muestraLargo(QWidget *campo, double valor) {
    PonValorControl(campo, true, valor);
}

Modo modo(const QButtonGroup *grupo, const QWidget *distancia) {
    return {Elegido{grupo}, largo(distancia)};
}
void muestraModo(const QButtonGroup *grupo, QWidget *distancia, const Modo &valor) {
    elige(grupo, valor.tipo);
    muestraLargo(distancia, valor.distancia);
}

class Carpinterias {
public:
    Carpinterias(TForm1 &d, AjustesCarpinteria &a) : dibujo(d), elegida(a), dialogo(FIni) {
        PreparaLongitudes(dialogo);
        ui.botones->button(QDialogButtonBox::Ok)->setProperty("nombres", QStringList{"BotonAceptar"});
        ui.botones->button(QDialogButtonBox::Cancel)->setProperty("nombres", QStringList{"Botoncancelar"});
        for (QComboBox *hojas : {ui.Fpudh1, ui.Fpudh2})
            llena(*hojas, ajustes.TamanosHojaPuerta);
        llena(*ui.AnchoPArma, ajustes.TamanosHojaArmario);
        for (const Block &bloque : dibujo.documento().blocks())
            if (CarpinteriaPropia(dibujo.documento(), bloque.name)) ui.CBObjetos->addItem(bloque.name);
        muestra();
        cuidaHojas();
        QObject::connect(ui.PageControl1, &QTabWidget::currentChanged, &dialogo, [this] { permiteModificar(); });
        QObject::connect(ui.BotonArchivo, &QPushButton::clicked, &dialogo, [this] { cargaArchivo(); });
        AceptaSi(dialogo, [this] { return valen(); });
        permiteModificar();
    }

    bool pide() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
        lee();
        return true;
    }

private:
    static void llena(QComboBox &lista, const std::array<Longitud, 5> &tamanos) {
        lista.clear();
        for (const Longitud &tamano : tamanos)
            lista.addItem(FormateaLongitud(tamano));
    }

    AjustesCarpinteria::Pagina pagina() const {
        return static_cast<AjustesCarpinteria::Pagina>(ui.PageControl1->currentIndex());
    }

    void permiteModificar() { // but not the user's own joinery
        ui.ChMod->setChecked(false);
        ui.ChMod->setEnabled(pagina() != AjustesCarpinteria::Usuario);
    }

    // Two equal leaves stay equal while the first is edited. A field of the second one that is left empty gets the
    // value of the first.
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
        Undo paso(documento);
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
        const auto mide = [&](QWidget *campo) { return Acepta(*campo, largo(campo) > 0, ancho); };
        const auto abre = [](QWidget *campo) { return Acepta(*campo, largo(campo) <= 180, EnteroEntre(0, 180)); };
        switch (pagina()) {
        case AjustesCarpinteria::Puertas:
            return mide(ui.Fpudh1) && abre(ui.Fpuah1) &&
                   (!ui.Fprb2->isChecked() || (mide(ui.Fpudh2) && abre(ui.fpuah2)));
        case AjustesCarpinteria::Ventanas:
            return !ui.Fvlf->isEnabled() || mide(ui.Fvlf);
        case AjustesCarpinteria::Armarios:
            return !ui.AnchoPArma->isEnabled() || mide(ui.AnchoPArma);
        case AjustesCarpinteria::Usuario:
            break;
        }
        return Acepta(*ui.CBObjetos, ui.CBObjetos->currentIndex() >= 0,
                      Traduce("Un bloque definido como carpintería, con el ancho de su hueco"));
    }

    void muestra() {
        const auto &[pagina, modifica, puerta, ventana, armario, usuario] = elegida;
        elige(ui.TipoPuerta, puerta.tipo);
        elige(ui.LadoPuerta, puerta.lado);
        muestraModo(ui.ModoPuerta, ui.Fpudis, puerta.modo);
        muestraLargo(ui.Fpudh1, puerta.hoja1);
        muestraLargo(ui.Fpudh2, puerta.hoja2);
        ui.Fpuah1->setCurrentText(QString::number(puerta.angulo1));
        ui.fpuah2->setCurrentText(QString::number(puerta.angulo2));
        muestraLargo(ui.Fpudc1, puerta.fondo);
        muestraLargo(ui.Fpudc2, puerta.cerco);
        elige(ui.TipoVentana, ventana.tipo);
        elige(ui.LadoVentana, ventana.lado);
        muestraModo(ui.ModoVentana, ui.Fvdf, ventana.modo);
        muestraLargo(ui.Fvlf, ventana.largo);
        ui.Fvnh->setValue(ventana.hojas);
        muestraLargo(ui.Fvdc, ventana.fondo);
        elige(ui.TipoArmario, armario.tipo);
        ui.Arppar->setChecked(armario.pares);
        ui.Lmax->setChecked(armario.maximo);
        muestraLargo(ui.AnchoPArma, armario.hoja);
        ui.CBObjetos->setCurrentText(usuario.pieza.nombre);
        elige(ui.LadoUsuario, usuario.pieza.lado);
        muestraModo(ui.ModoUsuario, ui.FuDis, usuario.modo);

        for (int i = 0; i < ui.PageControl1->count(); ++i)
            ui.PageControl1->setTabEnabled(i, dibujo.elementosActivos[ClaseDe(AjustesCarpinteria::Pagina(i))]);
        ui.PageControl1->setCurrentIndex(pagina);
    }

    void lee() {
        elegida.pagina = pagina();
        elegida.modifica = ui.ChMod->isChecked();
        const auto angulo = [](const QWidget *campo) { return std::clamp(qRound(ValorControl(campo)), 0, 180); };
        elegida.puerta = {Elegido{ui.TipoPuerta}, Elegido{ui.LadoPuerta}, modo(ui.ModoPuerta, ui.Fpudis),
                          largo(ui.Fpudh1),       largo(ui.Fpudh2),       angulo(ui.Fpuah1),
                          angulo(ui.fpuah2),      largo(ui.Fpudc1),       largo(ui.Fpudc2)};
        elegida.ventana = {Elegido{ui.TipoVentana}, Elegido{ui.LadoVentana}, modo(ui.ModoVentana, ui.Fvdf),
                           largo(ui.Fvlf),          ui.Fvnh->value(),        largo(ui.Fvdc)};
        elegida.armario = {Elegido{ui.TipoArmario}, ui.Arppar->isChecked(), ui.Lmax->isChecked(), largo(ui.AnchoPArma)};
        elegida.usuario.pieza = CarpinteriaPropia(dibujo.documento(), ui.CBObjetos->currentText()).value_or(Propia{});
        elegida.usuario.pieza.lado = Elegido{ui.LadoUsuario};
        elegida.usuario.modo = modo(ui.ModoUsuario, ui.FuDis);
    }

    TForm1 &dibujo;
    AjustesCarpinteria &elegida;
    QDialog dialogo;
    Ui::FCarpinterias ui = PreparaDialogo<Ui::FCarpinterias>(dialogo);
    QString primera; // the main leaf, before the last change
    static inline QString ultimaCarpeta;
};

} // namespace

bool EligeCarpinteria(TForm1 &dibujo, AjustesCarpinteria &elegida) {
    return Carpinterias(dibujo, elegida).pide();
}
