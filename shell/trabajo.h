// Long work: the command bar shows how far it is, Escape stops it, and nothing else reaches the program meanwhile.
//     Trabajo trabajo(textos::LeyendoDibujo);
//     auto leido = trabajo.aparte([&](const engine::files::Progress &progreso) { return load(path, progreso); });
#pragma once

#include <QEventLoop>
#include <QObject>
#include <atomic>
#include <functional>
#include <thread>

class QAbstractButton;

class Trabajo : public QObject {
public:
    // The text is shown as the prompt. A dialog's own button may stop the work, too.
    explicit Trabajo(const QString &texto = {}, QAbstractButton *para = nullptr);
    ~Trabajo() override;

    // For work in steps on this thread; 0 to 1. False: the user wants to stop.
    bool operator()(double parte);
    // For work that touches nothing that the user sees: runs beside the window, and what it gives comes back here.
    template <class Funcion>
    auto aparte(Funcion funcion) {
        const std::function<bool(double)> progreso = [this](double parte) {
            hecho = parte;
            return !parado;
        };
        decltype(funcion(progreso)) resultado{};
        std::exception_ptr error;
        QEventLoop bucle;
        std::thread hilo([&] {
            try {
                resultado = funcion(progreso);
            } catch (...) {
                error = std::current_exception();
            }
            QMetaObject::invokeMethod(&bucle, &QEventLoop::quit, Qt::QueuedConnection);
        });
        bucle.exec();
        hilo.join();
        if (error) std::rethrow_exception(error);
        return resultado;
    }

    static bool enCurso();

protected:
    bool eventFilter(QObject *, QEvent *evento) override;
    void timerEvent(QTimerEvent *) override;

private:
    QAbstractButton *const boton;
    const QString antes; // the prompt of a command that waits
    std::atomic<double> hecho = 0;
    std::atomic<bool> parado = false;
};
