// An INI file that keeps what it does not know: order, spelling, comments and foreign keys.
// Windows-1252 text; sections and keys are found without regard to case.
#pragma once

#include <QString>
#include <type_traits>
#include <utility>
#include <vector>

class FicheroIni {
public:
    FicheroIni() = default;
    explicit FicheroIni(const QString &path); // a missing file is empty
    bool graba() const;                       // beside the old one, then renamed; false when that failed
    QString ruta() const { return fichero; }

    QString leeTexto(QStringView section, QStringView key, const QString &otherwise = {}) const;
    int leeEntero(QStringView section, QStringView key, int otherwise) const;     // "0x…" is hexadecimal
    double leeReal(QStringView section, QStringView key, double otherwise) const; // with comma or point
    bool leeLogico(QStringView section, QStringView key, bool otherwise) const;   // any number but 0 is true
    std::vector<std::pair<QString, QString>> pares(QStringView section) const;    // keys and texts in their order

    // The spelling of a key that is there stays.
    void escribe(QStringView section, QStringView key, QStringView value);
    template <class Number>
    requires std::is_arithmetic_v<Number>
    void escribe(QStringView section, QStringView key, Number value) {
        if constexpr (std::is_floating_point_v<Number>)
            escribe(section, key, QStringView(QString::number(value, 'g', 15)));
        else
            escribe(section, key, QStringView(QString::number(static_cast<int>(value))));
    }
    void borra(QStringView section, QStringView key);
    void borraSeccion(QStringView section);

private:
    struct Linea {
        QString clave; // empty: a comment, a blank line, or anything else, kept in `valor`
        QString valor;
    };
    struct Seccion {
        QString nombre; // of the lines before the first section: empty
        std::vector<Linea> lineas;
    };
    const QString *valor(QStringView section, QStringView key) const;

    QString fichero;
    std::vector<Seccion> secciones;
};
