// DCOTA: the drawing's dimension styles. Everything is tried on copies; accepting it is one step.
#include "ordenes_anotacion.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "carpetas.h"
#include "comandos.h"
#include "comprobaciones.h"
#include "cotas/cota_continua.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "estilos/hoja_muestra.h"
#include "pide_datos.h"
#include "propiedades/colores.h"
#include "registro.h"
#include "render/renderer.h"
#include "textos_anotacion.h"
#include "traduccion.h"
#include "ui_estilos_cota.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"

using namespace engine;

namespace {

// The arrow blocks, in the order of the dialog's list.
constexpr std::array flechas{"VDDIM_NONE",        "VARKO_COTA_F15",  "VARKO_COTA_F30",   "VARKO_COTA_F90",
                             "VARKO_COTA_F15R",   "VARKO_COTA_F30R", "VARKO_COTA_F90R",  "VARKO_COTA_OBLIC",
                             "VARKO_COTA_OBLICG", "VARKO_COTA_CIRC", "VARKO_COTA_CIRCR", "VARKO_COTA_RECT",
                             "VARKO_COTA_RECTR",  "VARKO_COTA_EXT",  "VARKO_COTA_EXTR"};
constexpr int flechaUsual = 4;

int posicionFlecha(const QString &bloque) {
    if (bloque.isEmpty()) return 0;
    const auto cual = std::ranges::find_if(
        flechas, [&](const char *nombre) { return bloque.compare(QLatin1String(nombre), Qt::CaseInsensitive) == 0; });
    return cual == flechas.end() ? flechaUsual : static_cast<int>(cual - flechas.begin());
}

// The list shows the end of a dimension line with each arrow.
QIcon dibujaFlecha(const QString &bloque, const QPalette &colores) {
    Document hoja;
    std::vector<Entity> trazos{{.shape = Line{{-2.3, 0}, {}}}};
    if (const BlockId flecha = CargaBloque(hoja, CarpetaDatosComun() + bloque + ".vdi", bloque))
        trazos.push_back({.shape = Insert{flecha, {}}});
    Renderer pintor(hoja);
    Paint como;
    como.size = {64, 32};
    como.toDevice = viewTransform({.centre = {-0.9, 0}, .height = 1.5}, como.size);
    QIcon icono;
    for (const auto &[modo, papel] :
         {std::pair{QIcon::Normal, QPalette::Text}, {QIcon::Selected, QPalette::HighlightedText}}) {
        QPixmap imagen(como.size);
        imagen.fill(Qt::transparent);
        QPainter lienzo(&imagen);
        pintor.paint(lienzo, como, trazos, colores.color(papel).rgb() & 0xFFFFFF);
        lienzo.end();
        imagen.setDevicePixelRatio(2);
        icono.addPixmap(imagen, modo);
    }
    return icono;
}

class Dialogo {
public:
    explicit Dialogo(const TForm1 &d) : documento(d.documento()) {
        PreparaLongitudes(dialogo);
        marco = new QLabel(ui.MDPREVCOTAS);
        marco->setObjectName("InfoEstilo");
        marco->setStyleSheet("color: gray; font-size: 11px");
        marco->move(8, 6);
        for (const DimensionStyle &estilo : documento.dimensionStyles())
            if (!estilo.hidden) {
                estilos.push_back(estilo);
                ui.ComboExCota->addItem(estilo.name);
            }
        for (const TextStyle &estilo : documento.textStyles())
            ui.ComboEstiloTexto->addItem(estilo.name);
        for (QComboBox *lista : {ui.ComboExCota, ui.ComboEstiloTexto})
            lista->model()->sort(0);
        ui.CBFlechas->setIconSize({32, 16});
        for (int i = 0; i < static_cast<int>(flechas.size()); ++i)
            ui.CBFlechas->setItemIcon(i, dibujaFlecha(flechas[i], ui.CBFlechas->palette()));
        const DimensionStyle *enUso = documento.dimensionStyles().find(documento.current().dimensionStyle);
        if (enUso) ui.ComboExCota->setCurrentText(enUso->name);
        enDibujo = enUso ? enUso->name : ui.ComboExCota->currentText();
        const bool mismaUnidad = ajustes.UnidadesReales == ajustes.UnidadesDibujo;
        ui.Cintacorrida->setEnabled(mismaUnidad);
        ui.Cintacorrida->setChecked(mismaUnidad && CintaCorrida);
        conecta();
        muestra();
    }

    void ejecuta() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;
        if (ui.Cintacorrida->isEnabled()) CintaCorrida = ui.Cintacorrida->isChecked();
        Undo paso(documento);
        for (const DimensionStyle &estilo : estilos)
            if (!estilo.id)
                documento.add(estilo);
            else
                documento.change(estilo.id, [&](DimensionStyle &suyo) { suyo = estilo; });
        CompruebaFlechas(documento);
        documento.changeCurrent(
            [&](Current &nuevas) { nuevas.dimensionStyle = documento.dimensionStyles().id(enDibujo); });
        paso.commit();
    }

private:
    DimensionStyle &actual() {
        return *std::ranges::find(estilos, ui.ComboExCota->currentText(), &DimensionStyle::name);
    }

    using Numeros = std::vector<std::pair<QLineEdit *, double DimensionStyle::*>>;
    Numeros longitudes() const {
        return {{ui.EditExt1, &DimensionStyle::extensionBeyond},
                {ui.EditExt2, &DimensionStyle::extensionOffset},
                {ui.EditTam, &DimensionStyle::arrowSize},
                {ui.EditAltTexto, &DimensionStyle::textHeight},
                {ui.EditSeparacion, &DimensionStyle::textGap}};
    }
    Numeros factores() const {
        return {{ui.EditFEscala, &DimensionStyle::scaleFactor}, {ui.EdEspMin, &DimensionStyle::minimumThickness}};
    }
    std::vector<std::pair<QPushButton *, Color DimensionStyle::*>> colores() const {
        return {{ui.Panel1, &DimensionStyle::extensionColor},
                {ui.Panel3, &DimensionStyle::textColor},
                {ui.Panel4, &DimensionStyle::lineColor}};
    }
    std::vector<QComboBox *> precisionesLineales() const { return {ui.CBDimLPrecD, ui.CBDimLPrecP}; }
    std::vector<QComboBox *> precisionesAngulares() const {
        return {ui.CBDimAPrecD, ui.CBDimAprecGMS, ui.CBDimAPrecG, ui.CBDimAPrecR};
    }

    // Each control writes its own value, and only when the user changes it.
    void conecta() {
        const auto al = [this](auto *quien, auto senal, auto hace) {
            QObject::connect(quien, senal, &dialogo, [this, hace](auto valor) {
                hace(actual(), valor);
                muestraDependientes();
                previsCota();
            });
        };
        QObject::connect(ui.ComboExCota, &QComboBox::activated, &dialogo, [this] {
            enDibujo = ui.ComboExCota->currentText();
            muestra();
        });
        QObject::connect(ui.BNuevo, &QPushButton::clicked, &dialogo, [this] { anade(); });
        for (const auto &[campo, valor] : longitudes())
            al(campo, &QLineEdit::textEdited, [campo = campo, valor = valor](DimensionStyle &e, const QString &) {
                const double leido = ValorControl(campo);
                if (leido > 0 || valor != &DimensionStyle::textHeight) e.*valor = leido; // else no text would be seen
            });
        QObject::connect(ui.EditAltTexto, &QLineEdit::editingFinished, &dialogo, [this] {
            if (LeeControl(ui.EditAltTexto)) PonValorControl(ui.EditAltTexto, true, actual().textHeight);
        });
        for (const auto &[campo, valor] : factores()) {
            al(campo, &QLineEdit::textEdited,
               [campo = campo, valor = valor](DimensionStyle &e, const QString &) { e.*valor = ValorControl(campo); });
            QObject::connect(campo, &QLineEdit::editingFinished, &dialogo, [this, campo = campo, valor = valor] {
                if (actual().scaleFactor == 0) actual().scaleFactor = 1;
                if (LeeControl(campo)) PonValorControl(campo, false, actual().*valor);
            });
        }
        for (const auto &[boton, color] : colores())
            QObject::connect(boton, &QPushButton::clicked, &dialogo, [this, color = color] {
                const auto elegido =
                    SeleccionaColor(&dialogo, actual().*color, documento.settings().palette, Heredados::CapaYBloque);
                if (elegido) actual().*color = *elegido;
                muestraDependientes();
                previsCota();
            });
        al(ui.CheCkLBase, &QCheckBox::clicked, [](DimensionStyle &e, bool si) { e.dimensionLine = si; });
        al(ui.CBExtension, &QCheckBox::clicked, [](DimensionStyle &e, bool si) { e.extensionLines = si; });
        al(ui.CBFlechas, &QComboBox::activated, [](DimensionStyle &e, int cual) { e.arrowBlock = flechas[cual]; });
        al(ui.ComboEstiloTexto, &QComboBox::textActivated,
           [this](DimensionStyle &e, const QString &nombre) { e.textStyle = documento.textStyles().id(nombre); });
        al(ui.ComboOrientacion, &QComboBox::activated,
           [](DimensionStyle &e, int cual) { e.textHorizontal = cual == 1; });
        al(ui.ComboPosicion, &QComboBox::activated, [](DimensionStyle &e, int cual) { e.textAbove = cual == 1; });
        al(ui.CBUniLineal, &QComboBox::activated, [](DimensionStyle &e, int cual) {
            e.linearUnit = static_cast<std::uint8_t>(cual + DimensionStyle::Decimal);
        });
        al(ui.CBUniAngular, &QComboBox::activated,
           [](DimensionStyle &e, int cual) { e.angularUnit = static_cast<std::uint8_t>(cual); });
        for (QComboBox *lista : precisionesLineales())
            al(lista, &QComboBox::activated,
               [](DimensionStyle &e, int cual) { e.linearPrecision = static_cast<std::int16_t>(cual); });
        for (QComboBox *lista : precisionesAngulares())
            al(lista, &QComboBox::activated,
               [](DimensionStyle &e, int cual) { e.angularPrecision = static_cast<std::int16_t>(cual); });
    }

    void muestra() {
        const DimensionStyle &estilo = actual();
        for (const auto &[campo, valor] : longitudes())
            PonValorControl(campo, true, estilo.*valor);
        for (const auto &[campo, valor] : factores())
            PonValorControl(campo, false, estilo.*valor);
        ui.CheCkLBase->setChecked(estilo.dimensionLine);
        ui.CBExtension->setChecked(estilo.extensionLines);
        ui.CBFlechas->setCurrentIndex(posicionFlecha(estilo.arrowBlock));
        const TextStyle *letra = documento.textStyles().find(estilo.textStyle);
        ui.ComboEstiloTexto->setCurrentIndex(letra ? ui.ComboEstiloTexto->findText(letra->name) : 0);
        ui.ComboOrientacion->setCurrentIndex(estilo.textHorizontal);
        ui.ComboPosicion->setCurrentIndex(estilo.textAbove);
        ui.CBUniLineal->setCurrentIndex(std::clamp(estilo.linearUnit - DimensionStyle::Decimal, 0, 2));
        ui.CBUniAngular->setCurrentIndex(estilo.angularUnit);
        muestraDependientes();
        previsCota();
    }

    void muestraDependientes() {
        const DimensionStyle &estilo = actual();
        for (const auto &[boton, color] : colores()) {
            boton->setIcon(MuestraColor(ColorEnPantalla(estilo.*color, documento.settings().palette)));
            boton->setText(NombreColor(estilo.*color));
        }
        ui.PrecisionLineal->setCurrentIndex(estilo.linearUnit == DimensionStyle::Architectural);
        for (QComboBox *lista : precisionesLineales())
            lista->setCurrentIndex(estilo.linearPrecision);
        for (QComboBox *lista : precisionesAngulares())
            lista->setCurrentIndex(estilo.angularPrecision);
    }

    // A length and an angle, in the style as it stands.
    void previsCota() {
        auto [hoja, color] = HojaMuestra(documento);
        DimensionStyle muestra = actual();
        TextStyle letra = documento.textStyles()[muestra.textStyle ? muestra.textStyle : documento.current().textStyle];
        letra.id = {};
        muestra.id = {};
        letra.name = muestra.name = "MUESTRA";
        muestra.textStyle = hoja.add(letra);
        const DimensionStyleId estilo = hoja.add(muestra);
        CompruebaFlechas(hoja);
        const double metro = 1 / ajustes.metrosPorUnidad(); // as are the sizes of the style
        const Point origen, lejos{3 * metro, 2 * metro}, debajo{3 * metro, 0};
        DimensionDetails desdeOrigen;
        desdeOrigen.vertex = origen;
        MuestraEntidades(*ui.MDPREVCOTAS, hoja,
                         {{.color = 5, .shape = Line{origen, lejos}},
                          {.color = 5, .shape = Line{origen, debajo}},
                          {.color = color,
                           .shape = Dimension{.kind = Dimension::Aligned,
                                              .style = estilo,
                                              .first = origen,
                                              .second = lejos,
                                              .line = {2 * metro, 2 * metro}}},
                          {.color = color,
                           .shape = Dimension{.kind = Dimension::Angular,
                                              .style = estilo,
                                              .first = debajo,
                                              .second = lejos,
                                              .line = {3.5 * metro, 2.33 * metro},
                                              .own = desdeOrigen}}});
        informa(muestra);
    }

    // The frame over the sample lists the style's own values: fields may hold text that is no number yet.
    void informa(const DimensionStyle &estilo) {
        QString texto = ui.ComboExCota->currentText();
        const auto linea = [&](const QLabel *etiqueta, const QString &valor) {
            texto += '\n' + etiqueta->text() + ": " + valor;
        };
        linea(ui.LFEscala, FormateaNumero(estilo.scaleFactor));
        linea(ui.LAltTexto, FormateaLongitud(estilo.textHeight));
        linea(ui.LSeparacion, FormateaLongitud(estilo.textGap));
        linea(ui.LTam, FormateaLongitud(estilo.arrowSize));
        marco->setText(texto);
        marco->adjustSize();
    }

    // Like the one that is shown. The drawing goes on with its own until the user picks another one in the list.
    void anade() {
        const QString nombre = PideTexto(textos::NuevoEstilo, Traduce("Nombre")).value_or(QString()).trimmed();
        if (nombre.isEmpty()) return;
        if (documento.dimensionStyles().find(nombre) || ui.ComboExCota->findText(nombre, Qt::MatchFixedString) >= 0)
            return Avisa(Traduce("Ya hay un estilo con ese nombre: ") + nombre);
        DimensionStyle nuevo = actual();
        nuevo.id = {};
        nuevo.name = nombre;
        estilos.push_back(nuevo);
        ui.ComboExCota->addItem(nombre);
        ui.ComboExCota->model()->sort(0);
        ui.ComboExCota->setCurrentText(nombre);
        muestra();
    }

    Document &documento;
    std::vector<DimensionStyle> estilos;
    QString enDibujo; // the style of new dimensions
    QDialog dialogo{FIni};
    Ui::FEstiloCotas ui = PreparaDialogo<Ui::FEstiloCotas>(dialogo);
    QLabel *marco = nullptr;
};

} // namespace

void RegistraEstilosCota(Registro &registro) {
    registro.orden(comando::EstiloCotas, [](TForm1 &dibujo) { Dialogo(dibujo).ejecuta(); });
    registro.valoresCambiados += [] { // running totals are for one unit
        if (ajustes.UnidadesReales != ajustes.UnidadesDibujo) CintaCorrida = false;
    };
}
