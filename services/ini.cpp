#include "ini.h"

#include "files/whole_file.h"
#include "windows_1252.h"

#include <QFile>
#include <algorithm>

namespace {

bool same(QStringView a, QStringView b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

// The section of that name, in a list that may be const; null when there is none.
auto *busca(auto &sections, QStringView name) {
    const auto found = std::ranges::find_if(sections, [&](const auto &s) { return same(s.nombre, name); });
    return found == sections.end() ? nullptr : &*found;
}
bool esClave(const auto &line, QStringView key) {
    return !line.clave.isEmpty() && same(line.clave, key);
}

bool enComillas(QStringView text) {
    return text.size() >= 2 && (text.front() == u'"' || text.front() == u'\'') && text.back() == text.front();
}
QString sinComillas(const QString &text) {
    return enComillas(text) ? text.mid(1, text.size() - 2) : text;
}

} // namespace

FicheroIni::FicheroIni(const QString &path) : fichero(path), secciones(1) {
    const engine::files::Contents file = engine::files::readWhole(path);
    if (!file) return;
    QStringList lines = DeWindows1252(file.bytes).split(u'\n');
    if (lines.last().isEmpty()) lines.removeLast();
    for (QString &line : lines) {
        if (line.endsWith(u'\r')) line.chop(1);
        const QString text = line.trimmed();
        const qsizetype equals = text.indexOf(u'=');
        if (text.startsWith(u'[') && text.endsWith(u']'))
            secciones.push_back({text.mid(1, text.size() - 2).trimmed(), {}});
        else if (text.startsWith(u';') || equals <= 0)
            secciones.back().lineas.push_back({{}, line});
        else
            secciones.back().lineas.push_back({text.left(equals).trimmed(), text.mid(equals + 1).trimmed()});
    }
}

bool FicheroIni::graba() const {
    QString text;
    for (const Seccion &section : secciones) {
        if (!section.nombre.isEmpty()) text += '[' + section.nombre + "]\r\n";
        for (const Linea &line : section.lineas)
            text += (line.clave.isEmpty() ? QString() : line.clave + '=') + line.valor + "\r\n";
    }
    return engine::files::writeWhole(fichero, AWindows1252(text)).done;
}

const QString *FicheroIni::valor(QStringView section, QStringView key) const {
    if (const auto *in = busca(secciones, section))
        for (const Linea &line : in->lineas)
            if (esClave(line, key)) return &line.valor;
    return nullptr;
}

QString FicheroIni::leeTexto(QStringView section, QStringView key, const QString &otherwise) const {
    const QString *text = valor(section, key);
    return text ? sinComillas(*text) : otherwise;
}

int FicheroIni::leeEntero(QStringView section, QStringView key, int otherwise) const {
    const QString text = leeTexto(section, key);
    bool isNumber = false;
    const int number = text.startsWith(u"0x", Qt::CaseInsensitive) ? static_cast<int>(text.toUInt(&isNumber, 16))
                                                                   : text.toInt(&isNumber);
    return isNumber ? number : otherwise;
}

double FicheroIni::leeReal(QStringView section, QStringView key, double otherwise) const {
    bool isNumber = false;
    const double number = leeTexto(section, key).replace(u',', u'.').toDouble(&isNumber);
    return isNumber && qIsFinite(number) ? number : otherwise;
}

bool FicheroIni::leeLogico(QStringView section, QStringView key, bool otherwise) const {
    return leeEntero(section, key, otherwise) != 0;
}

std::vector<std::pair<QString, QString>> FicheroIni::pares(QStringView section) const {
    std::vector<std::pair<QString, QString>> pairs;
    if (const Seccion *in = busca(secciones, section))
        for (const Linea &line : in->lineas)
            if (!line.clave.isEmpty()) pairs.emplace_back(line.clave, sinComillas(line.valor));
    return pairs;
}

void FicheroIni::escribe(QStringView section, QStringView key, QStringView value) {
    // A text whose ends would be lost in reading stands in quotes.
    const bool bare = value == value.trimmed() && !enComillas(value);
    const QString written = bare ? value.toString() : u'"' + value.toString() + u'"';
    Seccion *in = busca(secciones, section);
    if (!in) in = &secciones.emplace_back(Seccion{section.toString(), {}});
    for (Linea &line : in->lineas)
        if (esClave(line, key)) {
            line.valor = written;
            return;
        }
    // Before the blank lines that part it from the next section.
    auto end = in->lineas.end();
    while (end != in->lineas.begin() && std::prev(end)->clave.isEmpty() && std::prev(end)->valor.trimmed().isEmpty())
        --end;
    in->lineas.insert(end, {key.toString(), written});
}

void FicheroIni::borra(QStringView section, QStringView key) {
    if (Seccion *in = busca(secciones, section))
        std::erase_if(in->lineas, [&](const Linea &line) { return esClave(line, key); });
}

void FicheroIni::borraSeccion(QStringView section) {
    std::erase_if(secciones, [&](const Seccion &s) { return !s.nombre.isEmpty() && same(s.nombre, section); });
}
