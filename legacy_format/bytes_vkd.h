// The bytes of an older drawing: little-endian numbers and letters of a fixed width. Reader and writer take the same
// calls, so that one description of a record serves both.
#pragma once

#include <QByteArray>
#include <QtEndian>
#include <cmath>
#include <stdexcept>

namespace vkd {

struct Danado : std::runtime_error { // the data ends too early, or says what cannot be
    using std::runtime_error::runtime_error;
};

class Lector {
public:
    static constexpr bool escribe = false;

    explicit Lector(QByteArrayView de) : datos(de) {}
    qsizetype posicion() const { return en; }
    qsizetype quedan() const { return datos.size() - en; }
    QByteArrayView siguientes(qsizetype bytes) {
        if (bytes < 0 || bytes > quedan()) throw Danado("data ends early");
        en += bytes;
        return datos.sliced(en - bytes, bytes);
    }
    template <class... N>
    void numeros(N &...n) {
        ((n = qFromLittleEndian<N>(siguientes(sizeof(N)).data())), ...);
    }
    void letras(QByteArray &texto, int ancho) { texto = siguientes(ancho).toByteArray(); }
    void hueco(int bytes) { siguientes(bytes); }
    // How many items follow. Below 0 counts as none; more than the data holds is refused before anything is reserved.
    qsizetype cuenta(double n, int bytesCadaUno) const {
        if (std::isnan(n) || n * bytesCadaUno > static_cast<double>(quedan())) throw Danado("impossible count");
        return n > 0 ? static_cast<qsizetype>(n) : 0;
    }

private:
    QByteArrayView datos;
    qsizetype en = 0;
};

class Escritor {
public:
    static constexpr bool escribe = true;

    void numeros(const auto &...n) { (uno(n), ...); }
    void letras(const QByteArray &texto, int ancho) { bytes += texto.leftJustified(ancho, ' ', true); }
    void hueco(int cuantos) { bytes.append(cuantos, '\0'); }

    QByteArray bytes;

private:
    template <class N>
    void uno(N n) {
        const N ordenado = qToLittleEndian(n);
        bytes.append(reinterpret_cast<const char *>(&ordenado), sizeof(N));
    }
};

} // namespace vkd
