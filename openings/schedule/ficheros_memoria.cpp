#include "ficheros_memoria.h"

#include "files/whole_file.h"
#include "windows_1252.h"

#include <QFile>

std::optional<QStringList> LeeLineas(const QString &ruta) {
    const engine::files::Contents fichero = engine::files::readWhole(ruta);
    if (!fichero) return {};
    QString texto = DeWindows1252(fichero.bytes);
    texto.remove('\r');
    if (texto.endsWith('\n')) texto.chop(1);
    return texto.isEmpty() ? QStringList() : texto.split('\n');
}

bool GuardaLineas(const QString &ruta, const QStringList &lineas) {
    QByteArray texto;
    for (QString linea : lineas) {
        linea.replace('\n', ' ');
        texto += AWindows1252(linea) + "\r\n";
    }
    return bool(engine::files::writeWhole(ruta, texto));
}

std::optional<Filas> LeeFilas(const QString &ruta) {
    const std::optional<QStringList> lineas = LeeLineas(ruta);
    bool numero = false;
    const int anunciadas = lineas && !lineas->isEmpty() ? lineas->first().trimmed().toInt(&numero) : 0;
    if (!numero || anunciadas < 0) return {};
    constexpr qsizetype campos = ColumnasFila.size();
    Filas filas;
    for (qsizetype i = 1; i < lineas->size() && std::ssize(filas) < anunciadas; i += campos) {
        Fila &fila = filas.emplace_back();
        for (qsizetype j = 0; j < campos; ++j)
            fila.*ColumnasFila[j] = lineas->value(i + j);
        fila.clave = ClaveEnMetros(fila);
    }
    return filas;
}

bool GuardaFilas(const QString &ruta, const Filas &filas) {
    QStringList lineas{QString::number(filas.size())};
    for (const Fila &fila : filas)
        for (const auto campo : ColumnasFila)
            lineas += fila.*campo;
    return GuardaLineas(ruta, lineas);
}

Preferencias LeePreferencias(const QString &ruta) {
    const QStringList lineas = LeeLineas(ruta).value_or(QStringList());
    Preferencias preferencias;
    for (qsizetype i = 0; i < lineas.size(); i += 3)
        preferencias.push_back({lineas[i], lineas.value(i + 1), lineas.value(i + 2)});
    return preferencias;
}

bool GuardaPreferencias(const QString &ruta, const Preferencias &preferencias) {
    QStringList lineas;
    for (const Preferencia &p : preferencias)
        lineas << p.clave << p.color << p.bloque;
    return GuardaLineas(ruta, lineas);
}

QString BuscaPrefer(const Preferencias &preferencias, const Fila &fila) {
    const std::vector<QString> claves = ClavesAntiguas(fila.clave);
    const auto suya = std::find_if(preferencias.rbegin(), preferencias.rend(), [&](const Preferencia &p) {
        return p.color == fila.color && std::ranges::find(claves, p.clave) != claves.end();
    });
    return suya == preferencias.rend() || suya->bloque.trimmed().isEmpty() ? "Auto" : suya->bloque;
}

void Recuerda(Preferencias &preferencias, const Filas &filas, bool aplicadas) {
    for (const Fila &fila : filas) {
        if (Automatico(fila)) continue;
        const QString antes = BuscaPrefer(preferencias, fila);
        if (aplicadas ? antes == "Auto" : antes != fila.bloque)
            preferencias.push_back({fila.clave, fila.color, fila.bloque});
    }
}
