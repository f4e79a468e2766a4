// What the subsystems hang into the program. Each has one function that programa.cpp calls with the registry before any
// window exists: `void RegistraCruce(Registro &registro) { registro.orden(comando::Cruce, limpiaCruce); … }`.
// A tool whose procedure nobody registered is disabled.
#pragma once

#include "files/files.h"
#include "textos.h"

#include <functional>
#include <map>

class TForm1;

// A moment of the program. Whoever is registered is told, in the order of registering.
template <class... Datos>
class Momento {
public:
    void operator+=(std::function<void(Datos...)> oyente) { oyentes.push_back(std::move(oyente)); }
    void operator()(Datos... datos) const {
        for (const auto &oyente : oyentes)
            oyente(datos...);
    }

private:
    std::vector<std::function<void(Datos...)>> oyentes;
};

// What a command is like, for those who ask while it runs.
struct Rasgos {
    enum Modo {
        Turno,        // ends the command that runs
        Transparente, // on top of the running one, which then goes on: the zooms
        Directo       // the same, and alone it is no command either: undo, snaps, help
    } modo = Turno;
    bool marcasAtraen = true; // the points that it asks for go to the drawing's marks
    bool flechas = true;      // the arrow keys move the view
    bool deshace = true;      // an undo meanwhile takes something back
    bool retrocede = true;    // it takes back the last answer; else it ends the command
};

struct Registro {
    // ---- Commands. The procedure reads like the user's dialogue: ask, compute, change, and again while
    // dibujo.sigue(). An input that answers with nothing was cancelled, or the command is over. Returning ends the
    // command.
    using Orden = std::function<void(TForm1 &dibujo)>;
    void orden(int numero, Orden orden, Rasgos rasgos = {}) {
        ordenes[numero] = {enDibujo(std::move(orden)), rasgos, true};
    }
    // Menu items and buttons that are no command of the table, by object name.
    void accion(const QString &nombre, Orden orden, Rasgos rasgos = {}) {
        acciones[nombre] = {enDibujo(std::move(orden)), rasgos, true};
    }
    // The few that need no open drawing.
    void sinDibujo(int numero, std::function<void()> orden, Rasgos rasgos = {}) {
        ordenes[numero] = {[orden](TForm1 *) { orden(); }, rasgos, false};
    }
    void sinDibujo(const QString &nombre, std::function<void()> orden, Rasgos rasgos = {}) {
        acciones[nombre] = {[orden](TForm1 *) { orden(); }, rasgos, false};
    }

    // Text typed while that command runs, before anything else looks at it. True: taken. The command line shows `forma`
    // while it is empty.
    using Opcion = std::function<bool(TForm1 &dibujo, const QString &texto)>;
    void opcion(int numero, Opcion opcion, const Texto &forma) {
        opciones[numero] = std::move(opcion);
        formas.emplace(numero, forma);
    }

    // ---- Double click on an entity while no command runs. The first that returns true has served it, by itself or by
    // starting a command with dibujo.boton(numero).
    using DobleClic = std::function<bool(TForm1 &dibujo, engine::Id entidad)>;
    void editor(DobleClic abre) { editores.push_back({std::move(abre), true}); }      // changes it
    void dibujaOtro(DobleClic abre) { editores.push_back({std::move(abre), false}); } // draws others like it

    // ---- Formats of drawings. Both functions run beside the window and touch nothing else.
    struct Formato {
        QString final; // of the file's name, in small letters
        std::function<engine::files::Loaded(const QString &ruta, const engine::files::Progress &progreso)> lee;
        std::function<engine::files::Saved(const engine::Document &, const QString &ruta,
                                           const engine::files::Progress &)>
            escribe{};       // none: it is saved under another name
        Texto nombre{u""};   // in the list of "Guardar como"; none: it is not offered there
        bool propio = false; // keeps the view and the background in which it was left
    };
    std::vector<Formato> formatos;
    const Formato *formato(const QString &ruta) const { // null: none that is known
        const auto suyo = std::ranges::find_if(
            formatos, [&](const Formato &uno) { return ruta.endsWith('.' + uno.final, Qt::CaseInsensitive); });
        return suyo == formatos.end() ? nullptr : &*suyo;
    }

    // ---- Moments
    Momento<TForm1 &> dibujoCreado;                    // an empty drawing window stands: hook in what serves it
    Momento<TForm1 &> dibujoAbierto;                   // loaded or new, before the user sees it; leaves no undo step
    Momento<TForm1 &> dibujoActivado;                  // another window is in front
    Momento<TForm1 &> elementosActivados;              // kinds of elements were switched on or off
    Momento<engine::Document &> antesDeGuardar;        // the copy that goes into the file: the drawing stays as it is
    Momento<TForm1 &> presentacionCambiada;            // another layout is shown
    Momento<TForm1 &, engine::Id> propiedadesCaptadas; // what is drawn next is to be like that entity
    Momento<> valoresCambiados; // of the selection, or of what is drawn next: the bars show them soon
    // The user closes a drawing, or the program; false keeps it open.
    std::function<bool(TForm1 &)> antesDeCerrar;
    std::vector<std::function<bool()>> antesDeSalir;

    struct Entrada {
        std::function<void(TForm1 *)> orden;
        Rasgos rasgos{};
        bool conDibujo = true;
    };
    std::map<int, Entrada> ordenes;
    std::map<QString, Entrada> acciones;
    std::map<int, Opcion> opciones;
    std::map<int, Texto> formas;
    struct Editor {
        DobleClic abre;
        bool cambia; // leaves locked layers alone
    };
    std::vector<Editor> editores;

private:
    static std::function<void(TForm1 *)> enDibujo(Orden orden) {
        return [orden = std::move(orden)](TForm1 *dibujo) { orden(*dibujo); };
    }
};
