// The records of an older drawing: plain values, each with one description for reading and writing.
#pragma once

#include "bytes_vkd.h"

#include <variant>
#include <vector>

namespace vkd {

struct Trazo {
    std::uint8_t linea = 0, color = 0;
    float capa = 1; // position in the file's layer table, from 1
};
void pluma(auto &f, Trazo &t) {
    f.numeros(t.linea, t.color);
    f.hueco(2);
}
void campos(auto &f, Trazo &t) {
    pluma(f, t);
    f.numeros(t.capa);
}

// How high a figure lies and how high its top is, at each of its two ends.
struct Alturas {
    float base = 0, techo = 0, baseFinal = 0, techoFinal = 0;
};
void campos(auto &f, Alturas &a) {
    f.numeros(a.base, a.techo, a.baseFinal, a.techoFinal);
}

struct Tramo {
    float x = 0, y = 0, dx = 0, dy = 0;
};
void campos(auto &f, Tramo &t) {
    f.numeros(t.x, t.y, t.dx, t.dy);
}

struct Giro {
    float cx = 0, cy = 0, x = 0, y = 0; // centre and start
    float angulo = 0;                   // from the start, either way
};
void campos(auto &f, Giro &g) {
    f.numeros(g.cx, g.cy, g.x, g.y, g.angulo);
}

// Lines and arcs.
template <int numero, class Forma>
struct Figura {
    static constexpr int clase = numero;
    Forma forma;
    Trazo trazo{};
    Alturas alturas;
};
using Recta = Figura<1, Tramo>;
using Arco = Figura<3, Giro>;
template <class F, int numero, class Forma>
void campos(F &f, Figura<numero, Forma> &figura) {
    campos(f, figura.forma);
    campos(f, figura.trazo);
    campos(f, figura.alturas);
}

struct Circulo {
    static constexpr int clase = 2;
    float x = 0, y = 0, radio = 0;
    Trazo trazo{};
    float base = 0, techo = 0;
};
void campos(auto &f, Circulo &c) {
    f.numeros(c.x, c.y, c.radio);
    campos(f, c.trazo);
    f.numeros(c.base, c.techo);
}

// Walls are their two faces.
template <int numero, class Cara>
struct DosCaras {
    static constexpr int clase = numero;
    Cara cara, otra;
    Trazo trazo{};
    Alturas alturas;
};
using Muro = DosCaras<7, Tramo>;
using MuroCurvo = DosCaras<13, Giro>;
template <class F, int numero, class Cara>
void campos(F &f, DosCaras<numero, Cara> &muro) {
    campos(f, muro.cara);
    campos(f, muro.otra);
    campos(f, muro.trazo);
    campos(f, muro.alturas);
}

struct Texto {
    static constexpr int clase = 11;
    static constexpr int letras = 100;
    float cuantas = 0, x = 0, y = 0, rotacion = 0;
    std::uint32_t ancho = 0; // a real with one of the old fonts, else three bytes of style
    float alto = 0, fuente = 1, largo = 0;
    Trazo trazo{};
    QByteArray texto;
    bool enBloque = false; // there all fonts count as old ones, and the letters are today's
};
template <class F>
void letras(F &f, Texto &t) {
    if constexpr (F::escribe) t.texto = t.texto.leftJustified(Texto::letras, '\0', true);
    f.letras(t.texto, Texto::letras);
}
void campos(auto &f, Texto &t) {
    f.numeros(t.cuantas, t.x, t.y, t.rotacion, t.ancho, t.alto);
    f.hueco(4);
    f.numeros(t.fuente);
    f.hueco(1);
    f.numeros(t.trazo.color);
    f.hueco(2);
    f.numeros(t.largo, t.trazo.capa);
    letras(f, t);
}

struct Segnal {
    static constexpr int clase = 15;
    float x = 0, y = 0;
};
void campos(auto &f, Segnal &s) {
    f.numeros(s.x, s.y);
}

// All x, then all y.
struct Puntos {
    std::vector<float> x, y;
};
template <class F>
void campos(F &f, Puntos &p, float cuantos) {
    if constexpr (!F::escribe) {
        p.x.resize(f.cuenta(cuantos, 2 * sizeof(float)));
        p.y.resize(p.x.size());
    }
    for (std::vector<float> *lista : {&p.x, &p.y})
        for (float &n : *lista)
            f.numeros(n);
}

struct Curva {
    static constexpr int clase = 9;
    float cuantos = 0;
    Trazo trazo{};
    float base = 0, techo = 0;
    Puntos puntos;
};
void campos(auto &f, Curva &c) {
    f.numeros(c.cuantos);
    campos(f, c.trazo);
    f.numeros(c.base, c.techo);
    campos(f, c.puntos, c.cuantos);
}

struct Rayado {
    static constexpr int clase = 10;
    static constexpr float macizo = -1; // in place of the distance between its lines
    float cuantos = 0, angulo = 0, paso = macizo;
    Trazo trazo{};
    Puntos borde;
};
void campos(auto &f, Rayado &r) {
    f.numeros(r.cuantos, r.angulo, r.paso);
    f.hueco(8);
    campos(f, r.trazo);
    f.hueco(4);
    campos(f, r.borde, r.cuantos);
}

// The insert of a block.
struct Objeto {
    static constexpr int clase = 12;
    static constexpr int anchoNombre = 8;
    QByteArray nombre; // with the blanks that fill it up
    float x = 0, y = 0, rotacion = 0, escalaX = 1, escalaY = 1;
    Trazo trazo{};
    float z = 0;
};
void campos(auto &f, Objeto &o) {
    f.letras(o.nombre, Objeto::anchoNombre);
    f.numeros(o.x, o.y, o.rotacion, o.escalaX, o.escalaY);
    campos(f, o.trazo);
    f.numeros(o.z);
}

struct Pilar {
    static constexpr int clase = 8;
    float largo = 0, ancho = 0; // no width: a round one
    float x = 0, y = 0, rotacion = 0;
    Trazo trazo{};
    float base = 0, techo = 3;
};
void campos(auto &f, Pilar &p) {
    f.numeros(p.largo, p.ancho, p.x, p.y, p.rotacion);
    campos(f, p.trazo);
    f.numeros(p.base, p.techo);
}

struct Puerta {
    static constexpr int clase = 4;
    static constexpr float hueco = 4; // the kind that is nothing but the gap
    float rotacion = 0, x = 0, y = 0;
    float otraX = 0, otraY = 0; // where the jamb at the other end begins
    float espejo = 1, hoja2 = 1, hoja1 = 0, grueso = 0;
    float tipo = 2; // 1 two equal leaves, 2 one, 3 two of different width
    Trazo trazo{};  // its layer stands further on
    float lado = 0, fondo = 0, colorMocheta = 0;
    float base = 0, alto = 2.1f, techo = 2.65f;
};
void campos(auto &f, Puerta &p) {
    f.numeros(p.rotacion, p.x, p.y, p.otraX, p.otraY, p.espejo, p.hoja2, p.hoja1, p.grueso, p.tipo);
    pluma(f, p.trazo);
    f.numeros(p.lado, p.fondo, p.colorMocheta, p.trazo.capa, p.base, p.alto, p.techo);
}

struct Ventana {
    static constexpr int clase = 5;
    float rotacion = 0, x = 0, y = 0;
    float otraX = 0, otraY = 0; // where the jamb at the other end begins
    float espejo = 1, largo = 0, grueso = 0;
    float tipo = 2; // 0 drip, 1 down to the floor, 2 sill
    float hojas = 0;
    Trazo trazo{}; // its layer stands further on
    float lado = 0, fondo = 0, colorMocheta = 0;
    float base = 0, antepecho = 1, alto = 2.1f, techo = 2.65f;
};
void campos(auto &f, Ventana &v) {
    f.numeros(v.rotacion, v.x, v.y, v.otraX, v.otraY, v.espejo, v.largo, v.grueso, v.tipo, v.hojas);
    pluma(f, v.trazo);
    f.numeros(v.lado, v.fondo, v.colorMocheta, v.trazo.capa, v.base, v.antepecho, v.alto, v.techo);
}

struct Armario {
    static constexpr int clase = 6;
    float rotacion = 0; // half a turn from that of the insert
    float otraX = 0, otraY = 0, x = 0, y = 0;
    float espejo = 1, hoja = 0, grueso = 0, hojas = 1;
    float tipo = 0; // 0 hinged, else sliding
    Trazo trazo{};  // its layer stands further on
    float colorMocheta = 0;
    float base = 0, zocalo = 0.15f, alto = 2.1f, techo = 2.65f;
};
void campos(auto &f, Armario &a) {
    f.numeros(a.rotacion, a.otraX, a.otraY, a.x, a.y, a.espejo, a.hoja, a.grueso, a.hojas, a.tipo);
    pluma(f, a.trazo);
    f.hueco(8);
    f.numeros(a.colorMocheta, a.trazo.capa, a.base, a.zocalo, a.alto, a.techo);
}

// A closed outline at a place. It is given by its steps from corner to corner.
struct Poligono {
    static constexpr int clase = 16;
    float cuantos = 0, rotacion = 0, x = 0, y = 0;
    Trazo trazo{};
    float z = 0;
    Puntos pasos;
};
void campos(auto &f, Poligono &p) {
    f.numeros(p.cuantos, p.rotacion, p.x, p.y);
    campos(f, p.trazo);
    f.numeros(p.z);
    f.hueco(4);
    campos(f, p.pasos, p.cuantos);
}

// A chain of dimensions: each runs from one point to the next.
struct Cota {
    static constexpr int clase = 14;
    float cuantos = 0, alto = 0;
    std::uint8_t tipo = 0, colorTexto = 0; // 0 on one line, 1 between two points, else of an angle
    Trazo trazo{};
    Puntos puntos;
    enum Dato { Valor, TextoX, TextoY, Angulo, Datos };
    std::vector<float> datos; // each of all dimensions, then the next
    float dato(Dato cual, std::size_t cota) const { return datos[cual * (puntos.x.size() - 1) + cota]; }
};
template <class F>
void campos(F &f, Cota &c) {
    f.numeros(c.cuantos, c.alto, c.tipo);
    f.hueco(3);
    f.numeros(c.trazo.linea, c.trazo.color, c.colorTexto);
    f.hueco(1);
    f.numeros(c.trazo.capa);
    campos(f, c.puntos, c.cuantos);
    if constexpr (!F::escribe) c.datos.resize(Cota::Datos * (std::max<std::size_t>(c.puntos.x.size(), 1) - 1));
    for (float &n : c.datos)
        f.numeros(n);
}

using Elemento = std::variant<Recta, Circulo, Arco, Muro, MuroCurvo, Curva, Rayado, Texto, Segnal, Objeto, Pilar,
                              Puerta, Ventana, Armario, Cota, Poligono>;

struct Capa {
    enum Estado : std::int16_t { Apagada = -1, Congelada = 0, Normal = 1 };
    static constexpr int anchoNombre = 20;
    QByteArray nombre;
    std::int16_t estado = Normal;
    std::uint16_t color = 0, linea = 0;
};
void campos(auto &f, Capa &c) {
    f.letras(c.nombre, Capa::anchoNombre);
    f.numeros(c.estado);
    f.hueco(2);
    f.numeros(c.color);
    f.hueco(2);
    f.numeros(c.linea);
    f.hueco(334);
}

} // namespace vkd
