// The tables of the main window: every tool and menu item, the menus and the bars. Who adds a tool adds a line here,
// an icon `icons/NAME.svg` and its procedure in the registry.
#pragma once

#include <QIcon>
#include <QString>
#include <span>

struct Accion {
    const char *nombre;     // object name; the icon's file name too
    int numero;             // in the command table; 0: a menu item of its own
    const char *texto;      // caption; Spanish, translated when it is shown
    const char *atajo = ""; // shortcut
    const char *tema = "";  // name in the help, when it is not the caption
    const char *exige = ""; // tools of which one must be allowed, when it is not the own one
    enum : int { Sin = 0, Oculta = 1, Marca = 2, SinDibujo = 4 };
    int modo = Sin; // Marca: can be checked; SinDibujo: works without a drawing
};
std::span<const Accion> TablaAcciones();
const Accion *BuscaAccion(int numero); // null: the command has no tool
const Accion *BuscaAccion(const QString &nombre);

// A name of the user's in a menu, which has "&" too, but no key.
inline QString EnMenu(QString nombre) {
    return nombre.replace('&', "&&");
}

// Menus and bars hold names, parted by blanks: `|` a separator, `>Name` the submenu or drop-down button of that name,
// `Control:Name` a place for a control that is put there with TFIni::ponControl.
struct Menu {
    const char *nombre, *texto, *contenido;
};
std::span<const Menu> TablaMenus(); // those of the menu bar first, in their order

struct Barra {
    const char *nombre, *texto;
    Qt::ToolBarArea lugar;
    bool salto;   // begins a row or column of its own
    bool visible; // on a first start
    const char *contenido;
    const char *seccion; // of the settings file, where the visibility of its buttons is kept by their place; or none
    const char *menu;    // menu item that shows and hides it
};
std::span<const Barra> TablaBarras();

// The tool's icon in the colours of the interface, sharp at any size; empty when there is none.
QIcon Icono(const QString &nombre);
