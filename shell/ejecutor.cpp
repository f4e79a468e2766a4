// The loop that runs the commands.
#include "ejecutor.h"

#include "acciones.h"
#include "ajustes.h"
#include "alias.h"
#include "avisos.h"
#include "comandos.h"
#include "guardado.h"
#include "reloj.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QDialog>
#include <QEventLoop>
#include <QScopeGuard>

const Accion *Ejecutor::Pedido::herramienta() const {
    return numero ? BuscaAccion(numero) : BuscaAccion(nombre);
}

Ejecutor::Ejecutor(const Registro &r) : registro(r), ultimaCopia(Ahora()) {
    connect(&reloj, &QTimer::timeout, this, &Ejecutor::copiaSeguridad);
    reloj.start(1000);
}

const Rasgos &Ejecutor::rasgos() const {
    static const Rasgos ninguno;
    const auto orden = registro.ordenes.find(actual);
    return orden == registro.ordenes.end() ? ninguno : orden->second.rasgos;
}

bool Ejecutor::sigue() const {
    return corriendo && !debeTerminar && !(dibujo && dibujo->MotorDibujo->mustEnd());
}

void Ejecutor::boton(int numero) {
    if (numero == comando::Nada) {
        siguiente.reset();
        mandaTerminar();
        return;
    }
    if (numero == actual && !debeTerminar) return;
    if (const auto orden = registro.ordenes.find(numero); orden != registro.ordenes.end())
        recibe({numero, {}, orden->second});
}

void Ejecutor::accion(const QString &nombre) {
    if (const auto orden = registro.acciones.find(nombre); orden != registro.acciones.end())
        recibe({0, nombre, orden->second});
}

void Ejecutor::ejecuta(std::function<void()> orden) {
    recibe({0, {}, {[orden = std::move(orden)](TForm1 *) { orden(); }, {}, false}});
}

void Ejecutor::recibe(Pedido pedido) {
    if (const Accion *herramienta = pedido.herramienta();
        herramienta && !FIni->accion(herramienta->nombre)->isEnabled())
        return;
    if (corriendo && pedido.entrada.rasgos.modo != Rasgos::Turno) {
        const auto ahora = [this, pedido] { corriendo ? llamaProcedimiento(pedido) : recibe(pedido); };
        QMetaObject::invokeMethod(this, ahora, Qt::QueuedConnection);
        return;
    }
    siguiente = pedido;
    if (corriendo)
        mandaTerminar();
    else
        QMetaObject::invokeMethod(this, &Ejecutor::ejecutaComando, Qt::QueuedConnection);
}

void Ejecutor::mandaTerminar() {
    if (!corriendo) return;
    debeTerminar = true;
    for (qsizetype i = dialogos.size(); i-- > 0;)
        if (dialogos[i]) dialogos[i]->reject();
    aceptaTexto();
    if (dibujo) dibujo->MotorDibujo->interruptAll();
}

bool Ejecutor::aceptaTexto() {
    const engine::Asks pedido = dibujo ? dibujo->MotorDibujo->asks() : engine::Asks::Nothing;
    return (pedido == engine::Asks::Line || pedido == engine::Asks::Lines) && dibujo->MotorDibujo->type({});
}

void Ejecutor::cancela() {
    if (encima() && dibujo)
        dibujo->MotorDibujo->interrupt();
    else
        boton(comando::Nada);
}

void Ejecutor::terminaConLoDado() {
    if (!corriendo) return;
    siguiente.reset();
    debeTerminar = true;
    // If the command still asks for something, that question ends without an answer.
    QMetaObject::invokeMethod(
        this, [this] { sigue() ? void() : mandaTerminar(); }, Qt::QueuedConnection);
}

void Ejecutor::cambiaDibujo(const TForm1 *activa) {
    if (corriendo && deDibujo && dibujo && activa && activa != dibujo) boton(comando::Nada);
}

void Ejecutor::pasaA(TForm1 &otra) {
    if (corriendo) dibujo = &otra;
}

void Ejecutor::ejecutaComando() {
    if (corriendo) return;
    corriendo = true;
    while (siguiente) {
        const Pedido pedido = *std::exchange(siguiente, std::nullopt);
        debeTerminar = false;
        dibujo = FIni->dibujoActivo();
        deDibujo = pedido.entrada.conDibujo;
        if (dibujo) dibujo->MotorDibujo->resume();
        anuncia(pedido);
        if (dibujo) dibujo->MotorDibujo->beginAnswers();
        llamaProcedimiento(pedido);
        // An undo has opened a question that lies behind the command: it runs up to there again.
        while (!debeTerminar && dibujo && dibujo->MotorDibujo->runsAgain())
            llamaProcedimiento(pedido);
        actual = 0;
        emit termina(pedido.numero);
    }
    corriendo = debeTerminar = false;
    if (dibujo) dibujo->MotorDibujo->resume();
    dibujo = nullptr;
}

void Ejecutor::anuncia(const Pedido &pedido) {
    const Accion *herramienta = pedido.herramienta();
    tema.clear();
    if (herramienta) tema = QString::fromUtf8(*herramienta->tema ? herramienta->tema : herramienta->texto);
    copiaSeguridad();
    if (pedido.numero && pedido.entrada.rasgos.modo != Rasgos::Directo) actual = pedido.numero;
    if (actual && deDibujo) { // what opens and closes drawings is not for repeating
        anterior = actual;
        if (const QStringView clave = TablaComandos()[actual].clave; !clave.isEmpty())
            FIni->AnadeHistorial(TraduceComando(clave.toString()));
    }
    if (pedido.entrada.rasgos.modo == Rasgos::Turno) emit empieza();
}

// The interval counts in units of 692 millionths of a day, a little less than a minute.
void Ejecutor::copiaSeguridad() {
    constexpr double unidad = 86400 * 692e-6;
    const auto segundos = std::abs(ultimaCopia.secsTo(Ahora())); // the clock may have been put back
    if (segundos < ajustes.IntervaloCopiaSeguridad * unidad) return;
    ultimaCopia = Ahora();
    for (TForm1 *cambiado : FIni->dibujos())
        if (cambiado->sinCopia) cambiado->sinCopia = !GuardaCopia(*cambiado); // as on a full disk: it is tried again
}

// Runs a command's procedure. An error ends the command alone: guards in the procedure have put back what it changed.
void Ejecutor::llamaProcedimiento(const Pedido &pedido) {
    if (!dibujo && pedido.entrada.conDibujo) return;
    ++niveles;
    const auto menos = qScopeGuard([this] { --niveles; });
    try {
        pedido.entrada.orden(dibujo);
    } catch (const std::exception &error) {
        FIni->AnadeHistorial(QString::fromUtf8(error.what()));
        Avisa(Traduce("La función no ha podido terminar; el dibujo queda como antes de empezarla: ") + tema);
    }
}

int Ejecutor::espera(QDialog &dialogo, bool modal) {
    if (debeTerminar) return QDialog::Rejected;
    // On the way back to a question behind the dialog what was accepted there holds.
    if (dibujo && dibujo->MotorDibujo->comesBack()) {
        dialogo.setResult(QDialog::Rejected);
        dialogo.accept();
        if (dialogo.result() == QDialog::Accepted) return QDialog::Accepted;
    }
    dialogo.setWindowModality(modal ? Qt::ApplicationModal : Qt::NonModal);
    dialogos.append(&dialogo);
    const auto fuera = qScopeGuard([this] { dialogos.removeLast(); });
    QEventLoop bucleDialogo;
    connect(&dialogo, &QDialog::finished, &bucleDialogo, &QEventLoop::quit);
    dialogo.setResult(QDialog::Rejected);
    dialogo.show();
    bucleDialogo.exec();
    return dialogo.result();
}

EligeEnDibujo::EligeEnDibujo(QDialog &d) : dialogo(d) {
    ++FIni->ejecutor.niveles;
    dialogo.hide();
    if (FIni->ejecutor.dibujo) FIni->ejecutor.dibujo->MotorDibujo->beginAnswers();
}

EligeEnDibujo::~EligeEnDibujo() {
    --FIni->ejecutor.niveles;
    if (FIni->ejecutor.dibujo) FIni->ejecutor.dibujo->MotorDibujo->beginAnswers();
    if (FIni->ejecutor.sigue()) dialogo.show();
}

EntradaPorPasos::EntradaPorPasos() {
    ++FIni->ejecutor.niveles;
}

EntradaPorPasos::~EntradaPorPasos() {
    --FIni->ejecutor.niveles;
}
