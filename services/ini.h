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
    bool Graba() const;                       // beside the old one, then renamed; false when that failed
    QString Ruta() const { return ruta; }

    QString LeeTexto(QStringView section, QStringView key, const QString &otherwise = {}) const;
    int LeeEntero(QStringView section, QStringView key, int otherwise) const;     // "0x…" is hexadecimal
    double LeeReal(QStringView section, QStringView key, double otherwise) const; // with comma or point
    bool LeeLogico(QStringView section, QStringView key, bool otherwise) const;   // any number but 0 is true
    std::vector<std::pair<QString, QString>> Pares(QStringView section) const;    // keys and texts in their order

    // The spelling of a key that is there stays.
    void Pon(QStringView section, QStringView key, QStringView value);
    template <class Number>
    requires std::is_arithmetic_v<Number>
    void Pon(QStringView section, QStringView key, Number value) {
        if constexpr (std::is_floating_point_v<Number>)
            Pon(section, key, QStringView(QString::number(value, 'g', 15)));
        else
            Pon(section, key, QStringView(QString::number(static_cast<int>(value))));
    }
    void Borra(QStringView section, QStringView key);
    void BorraSeccion(QStringView section);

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

    QString ruta;
    std::vector<Seccion> secciones;
};
