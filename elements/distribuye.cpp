// The command DISTRIBUIR: copies of a block, or marks, along a line or in rows and columns.
#include "ordenes_elementos.h"

#include "ajustes.h"
#include "avisos.h"
#include "bloques.h"
#include "bloques/dialogo_insercion.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogos/campos.h"
#include "registro.h"
#include "reparto.h"
#include "segnales.h"
#include "traduccion.h"
#include "ui_distribuye.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_bloque.h"

#include <QFileInfo>

using namespace engine;

namespace {

// As the user left it.
struct Pedido {
    bool segnales = false, columnas = false;
    QString bloque;
    double angulo = 0; // degrees
    std::array<Reparto, 2> repartos;
} pedido;

class Distribucion {
public:
    explicit Distribucion(TForm1 &d) : dibujo(d), dialogo(FIni) {
        if (ajustes.FactorUnidades() != 1) // lengths are in the drawing's own unit here
            for (int i = 0; i < 2; ++i)
                for (QLineEdit *largo : campos(i).largos) {
                    largo->setProperty("longitud", false);
                    largo->setProperty("unidad", AbreviaturaUnidad(ajustes.UnidadesReales));
                }
        PreparaLongitudes(dialogo, true);
        for (const Block &bloque : dibujo.documento().blocks())
            if (EsBloqueUsuario(bloque.name) && !bloque.name.startsWith('*')) ui.ComboObjetos->addItem(bloque.name);
        ui.ComboObjetos->model()->sort(0);
        muestra();
        QObject::connect(ui.ComboObjetos, &QComboBox::currentTextChanged, &dialogo, [this] { ensena(); });
        QObject::connect(ui.BArchivo, &QToolButton::clicked, &dialogo, [this] { cargaArchivo(); });
        QObject::connect(ui.Angulo, &QLineEdit::editingFinished, &dialogo, [this] {
            if (LeeControl(ui.Angulo)) PonValorControl(ui.Angulo, false, angulo());
        });
        for (QLineEdit *largo : {ui.Distancia1, ui.Longitud1, ui.Distancia2, ui.Longitud2})
            QObject::connect(largo, &QLineEdit::editingFinished, &dialogo, [largo] {
                if (!largo->text().trimmed().isEmpty()) ReformateaNumero(largo, true);
            });
        AceptaSi(dialogo, [this] { return valen(); });
        ensena();
    }

    bool pide() {
        if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;
        pedido = {.segnales = ui.RBrefer->isChecked(),
                  .columnas = ui.Sentido2->isChecked(),
                  .bloque = ui.ComboObjetos->currentText(),
                  .angulo = angulo(),
                  .repartos = {lee(0), lee(1)}};
        return true;
    }

private:
    struct Campos {
        QSpinBox *elementos;
        std::array<QLineEdit *, 4> largos; // distance, length, margins
    };
    Campos campos(int i) const {
        return i ? Campos{ui.Nelemen2, {ui.Distancia2, ui.Longitud2, ui.Inicial2, ui.Final2}}
                 : Campos{ui.Nelemen1, {ui.Distancia1, ui.Longitud1, ui.Inicial1, ui.Final1}};
    }

    Reparto lee(int i) const {
        const auto [elementos, largos] = campos(i);
        const auto largo = [&](int k) { return ValorControl(largos[k]); };
        return {elementos->value(), std::abs(largo(0)), std::abs(largo(1)), largo(2), largo(3)};
    }

    double angulo() const { // a full turn stays one
        const double grados = ValorControl(ui.Angulo);
        return std::abs(grados) > 360 ? std::fmod(grados, 360) : grados;
    }

    void muestra() {
        (pedido.segnales ? ui.RBrefer : ui.RBbloque)->setChecked(true);
        (pedido.columnas ? ui.Sentido2 : ui.Sentido1)->setChecked(true);
        if (const int i = ui.ComboObjetos->findText(pedido.bloque); i >= 0) ui.ComboObjetos->setCurrentIndex(i);
        PonValorControl(ui.Angulo, false, pedido.angulo);
        for (int i = 0; i < 2; ++i) {
            const auto [elementos, largos] = campos(i);
            const Reparto &r = pedido.repartos[i];
            elementos->setValue(r.elementos);
            const std::array valores{r.distancia, r.longitud, r.inicial, r.final};
            for (int k = 0; k < 4; ++k)
                PonValorControl(largos[k], largos[k]->property("longitud").toBool(), valores[k]);
        }
    }

    BlockId bloque() const { return dibujo.documento().blocks().id(ui.ComboObjetos->currentText()); }
    void ensena() {
        if (bloque()) Acepta(*ui.ComboObjetos, true, {}); // no longer marked
        MuestraBloqueEnVistaPrevia(*ui.MDBloquedistri, dibujo.documento(), bloque());
    }

    void cargaArchivo() {
        const QString ruta = PideFicheroBloque(dialogo);
        if (ruta.isEmpty()) return;
        Document caja;
        if (const BlockId leido = CargaBloque(caja, ruta);
            leido && !ConfirmaCambioBloque(dibujo.documento(), caja, caja.blocks()[leido].name))
            return;
        Undo paso(dibujo.documento());
        const BlockId cargado = TraeBloque(dibujo.documento(), {.fichero = ruta});
        if (!cargado) {
            ui.ComboObjetos->setCurrentText(QFileInfo(ruta).fileName());
            Acepta(*ui.ComboObjetos, false, Traduce("No se puede leer el archivo"));
            return;
        }
        paso.commit();
        const QString nombre = dibujo.documento().blocks()[cargado].name;
        if (ui.ComboObjetos->findText(nombre) < 0) ui.ComboObjetos->addItem(nombre);
        ui.ComboObjetos->setCurrentText(nombre);
        ensena();
    }

    bool valen() const {
        if (!Acepta(*ui.ComboObjetos, ui.RBrefer->isChecked() || bloque(), Traduce("Un bloque del dibujo")))
            return false;
        for (int i = 0; i <= ui.Sentido2->isChecked(); ++i) {
            const Reparto r = lee(i);
            const QString faltan =
                Traduce("Datos insuficientes, el nº de elementos y la distancia entre ellos no pueden "
                        "ser simultaneamente igual a cero");
            const QString rebasa = i ? Traduce("Con los datos actuales se rebasa la longitud de columna indicada")
                                     : Traduce("Con los datos actuales se rebasa la longitud de fila indicada");
            if (!Acepta(*campos(i).elementos, !FaltanDatos(r), faltan) ||
                !Acepta(*campos(i).largos[1], !Rebasa(r), rebasa))
                return false;
        }
        return true;
    }

    TForm1 &dibujo;
    QDialog dialogo;
    Ui::Fdistribuir ui = PreparaDialogo<Ui::Fdistribuir>(dialogo);
};

void abreDistribuir(TForm1 &dibujo) {
    if (!Distribucion(dibujo).pide()) return;
    Document &documento = dibujo.documento();
    const BlockId bloque = documento.blocks().id(pedido.bloque);
    const auto pieza = [&](Point donde) -> Shape {
        if (pedido.segnales) return PointMark{donde};
        return Insert{.block = bloque, .position = donde, .rotation = pedido.angulo * pi / 180};
    };
    std::vector<Point> puntos;
    const auto sitios = [&](Point ultimo) {
        std::vector<Point> todos = puntos;
        todos.push_back(ultimo);
        return Reparte(pedido.repartos[0], todos.size() > 2 ? std::optional(pedido.repartos[1]) : std::nullopt, todos);
    };
    const auto muestra = [&](Point aqui) {
        std::vector<Entity> piezas;
        for (const Point sitio : sitios(aqui))
            if (piezas.size() < 500) piezas.push_back({.shape = pieza(sitio)}); // enough to see where they go
        return piezas;
    };
    const std::array<QString, 3> preguntas{Traduce("Indique el punto de arranque"),
                                           Traduce("Indique el punto final o la dirección"),
                                           Traduce("Indique el segundo punto final o la dirección")};
    for (int i = 0; i < 2 + pedido.columnas; ++i) {
        PointPrompt pregunta{.prompt = preguntas[i]};
        if (i) pregunta.from = puntos[0], pregunta.preview = muestra;
        const auto punto = dibujo.MotorDibujo->askPoint(pregunta);
        if (!punto) return;
        puntos.push_back(*punto);
    }
    const Point ultimo = puntos.back();
    puntos.pop_back();
    const std::vector<Point> donde = sitios(ultimo);
    if (donde.empty())
        return Avisa(
            Traduce("No se ha colocado ningún elemento: no caben entre los puntos indicados, o son más de 20000."));
    Undo paso(documento);
    if (pedido.segnales)
        ColocaSegnales(documento, donde);
    else if (documento.blocks().find(bloque))
        for (const Point sitio : donde)
            documento.add(pieza(sitio));
    paso.commit();
}

} // namespace

void RegistraReparto(Registro &registro) {
    registro.orden(comando::Distribuye, abreDistribuir);
}
