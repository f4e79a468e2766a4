// Makes the manual out of `ayuda/manual.md`: one page with an index. Each heading of a tool is a topic of the help; the
// tools that belong to it follow with icon, menu, keyword, alias and shortcut, taken from the program's own tables.
#include "acciones.h"
#include "comandos.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>
#include <QPixmap>
#include <QRegularExpression>
#include <QSaveFile>
#include <set>

namespace {

QString carpeta;

[[noreturn]] void falla(const QString &que) {
    qCritical().noquote() << "manual:" << que;
    std::exit(1);
}

void escribe(const QString &nombre, const QByteArray &texto) {
    QSaveFile fichero(carpeta + nombre);
    if (!fichero.open(QIODevice::WriteOnly) || fichero.write(texto) != texto.size() || !fichero.flush() ||
        !fichero.commit())
        falla(nombre + ": " + fichero.errorString());
}

QString tema(const Accion &accion) {
    return QString::fromUtf8(*accion.tema ? accion.tema : accion.texto);
}

// Where the tool is found: "Dibujo > Tangentes".
QString menuDe(const QString &nombre) {
    for (const Menu &menu : TablaMenus()) {
        if (!menu.nombre || !QString::fromUtf8(menu.contenido).split(' ').contains(nombre)) continue;
        const QString texto = QString::fromUtf8(menu.texto).remove('&');
        const QString arriba = menuDe('>' + QString::fromUtf8(menu.nombre));
        return arriba.isEmpty() ? texto : arriba + " &gt; " + texto;
    }
    return {};
}

// As it stands on the keys.
QString teclaDe(const Accion &accion) {
    QString atajo = QString::fromUtf8(accion.atajo);
    for (const auto &[inglesa, suya] :
         {std::pair{"Shift", "Mayús"}, {"Del", "Supr"}, {"PgUp", "Re Pág"}, {"PgDown", "Av Pág"}})
        atajo.replace(inglesa, suya);
    return atajo;
}

QString herramienta(const Accion &accion) {
    const QString nombre = QString::fromUtf8(accion.nombre);
    QString icono;
    if (const QIcon dibujo = Icono(nombre); !dibujo.isNull()) {
        dibujo.pixmap(48).save(carpeta + nombre + ".png");
        icono = "<img src=\"" + nombre + ".png\" width=\"24\" height=\"24\">";
    }
    QStringList teclas;
    if (accion.numero) {
        const Comando &orden = TablaComandos()[static_cast<std::size_t>(accion.numero)];
        for (const QStringView palabra : {QStringView(orden.clave), QStringView(orden.alias)})
            if (!palabra.isEmpty()) teclas << "<code>" + palabra.toString() + "</code>";
    }
    if (*accion.atajo) teclas << teclaDe(accion);
    return "<tr><td width=\"32\">" + icono + "</td><td><b>" + QString::fromUtf8(accion.texto).toHtmlEscaped() +
           "</b>&nbsp;&nbsp; " + teclas.join(", ") + "&nbsp;&nbsp; <font color=\"#666666\">" + menuDe(nombre) +
           "</font></td></tr>\n";
}

QString formato(QString texto) {
    texto = texto.toHtmlEscaped();
    texto.replace(QRegularExpression("\\*\\*(.+?)\\*\\*"), "<b>\\1</b>");
    return texto.replace(QRegularExpression("`(.+?)`"), "<code>\\1</code>");
}

QString fila(const QString &linea) {
    QString celdas;
    for (const QString &celda : linea.mid(1, linea.lastIndexOf('|') - 1).split('|'))
        celdas += "<td>" + formato(celda.trimmed()) + "&nbsp;&nbsp;&nbsp;</td>";
    return "<tr>" + celdas + "</tr>\n";
}

} // namespace

int main(int argc, char **argv) {
    const QGuiApplication programa(argc, argv);
    if (argc != 3) falla("SOURCE TARGET");
    QFile fuente(QString::fromLocal8Bit(argv[1]));
    if (!fuente.open(QIODevice::ReadOnly)) falla(fuente.errorString());
    carpeta = QString::fromLocal8Bit(argv[2]) + '/';
    QDir().mkpath(carpeta);

    const QRegularExpression imagen("^!\\[(.*)\\]\\((.+)\\)$");
    QString indice, cuerpo;
    std::set<QString> explicados;
    const QString portada = "Indice"; // F1 without a tool shows the page from its beginning
    bool tabla = false;
    for (const QString &linea : QString::fromUtf8(fuente.readAll()).split('\n')) {
        const bool esFila = linea.startsWith('|');
        if (esFila != tabla) cuerpo += esFila ? "<table cellpadding=\"3\">\n" : "</table>\n";
        tabla = esFila;
        if (linea.startsWith("## ")) { // title, or title = topics where the help spells them otherwise
            const QStringList partes = linea.mid(3).split(" = "), temas = partes.last().split("; ");
            const QString &titulo = partes.first();
            QString lugares;
            for (const QString &nombre : temas) {
                if (!explicados.insert(nombre).second) falla("twice: " + nombre);
                if (nombre != portada) lugares += "<a name=\"" + LugarAyuda(nombre) + "\"></a>";
            }
            indice += (indice.endsWith("</a>") ? " &middot;\n" : "") +
                      QString("<a href=\"#%1\">%2</a>").arg(LugarAyuda(temas.first()), titulo.toHtmlEscaped());
            cuerpo += "<h3>" + lugares + titulo.toHtmlEscaped() + "</h3>\n";
            QString filas;
            for (const Accion &accion : TablaAcciones())
                if (temas.contains(tema(accion)) && !(accion.modo & Accion::Oculta)) filas += herramienta(accion);
            if (!filas.isEmpty()) cuerpo += "<table>\n" + filas + "</table>\n";
        } else if (linea.startsWith("# ")) {
            const QString titulo = formato(linea.mid(2));
            indice += "</p><p><b><a href=\"#" + titulo + "\">" + titulo + "</a></b><br>\n";
            cuerpo += "<h2><a name=\"" + titulo + "\"></a>" + titulo + "</h2>\n";
        } else if (esFila) {
            if (!linea.startsWith("|-")) cuerpo += fila(linea);
        } else if (const auto dibujo = imagen.match(linea); dibujo.hasMatch()) { // lies beside the text
            const QString nombre = dibujo.captured(2), origen = QFileInfo(fuente).dir().filePath(nombre);
            QFile::remove(carpeta + nombre);
            if (!QFile::copy(origen, carpeta + nombre)) falla(origen);
            cuerpo += "<p><img src=\"" + nombre + "\" width=\"760\" alt=\"" + dibujo.captured(1).toHtmlEscaped() +
                      "\"></p>\n";
        } else if (!linea.isEmpty()) {
            cuerpo += "<p>" + formato(linea) + "</p>\n";
        }
    }
    QStringList faltan;
    for (const Accion &accion : TablaAcciones())
        if (!(accion.modo & Accion::Oculta) && !explicados.contains(tema(accion))) faltan << tema(accion);
    if (!faltan.isEmpty()) falla("tools without a word in the manual: " + faltan.join(", "));

    escribe("varko.html", ("<!DOCTYPE html>\n<html lang=\"es\"><head><meta charset=\"utf-8\"><title>Varko</title>\n"
                           "<style>body { font-family: sans-serif; max-width: 50em; margin: 2em auto; padding: 0 1em; "
                           "line-height: 1.5 } h2 { margin-top: 2em } h3 { margin-top: 1.5em } a { color: #1864AB }"
                           "</style></head>\n<body><h1>Varko</h1>\n<a name=\"_Indice\"></a><a name=\"" +
                           LugarAyuda(portada) + "\"></a><p>" + indice + "</p>\n" + cuerpo + "</body></html>\n")
                              .toUtf8());
}
