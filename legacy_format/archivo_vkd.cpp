#include "archivo_vkd.h"

namespace vkd {
namespace {

constexpr int reservado = 60, anchoFuente = 32;

// Records whose payload is kept: its bytes, and how many more for each of the points that its first number counts.
struct Largo {
    int fijo = 0, porPunto = 0;
};
Largo largoDe(int clase) {
    switch (clase) {
    case 17:
        return {16, 8};
    case 18:
        return {20, 8};
    }
    return {};
}

Ajeno leeAjeno(Lector &lector, int clase) {
    const Largo largo = largoDe(clase);
    Lector cabecera = lector;
    float puntos = 0;
    if (largo.porPunto) cabecera.numeros(puntos);
    const qsizetype bytes = largo.fijo + largo.porPunto * lector.cuenta(puntos, largo.porPunto);
    return {clase, lector.toma(bytes).toByteArray()};
}

template <class F>
void campos(F &, Ajeno &) {} // never asked for: no record has the kind 0

template <class... E>
bool leeConocido(Lector &lector, int clase, std::variant<E...> &elemento) {
    return ((E::clase == clase && (campos(lector, elemento.template emplace<E>()), true)) || ...);
}
void leeElementos(Lector &lector, std::vector<Elemento> &elementos) {
    std::int32_t palabras = 0;
    lector.numeros(palabras);
    const qsizetype fin = lector.posicion() + 4 * static_cast<qsizetype>(palabras);
    while (lector.posicion() < fin) {
        float codigo = 0;
        lector.numeros(codigo);
        // Older files use the same kinds from 101 and from 201 on. Anything else is no record.
        const double valor = std::trunc(std::abs(codigo));
        if (!(valor < 219)) continue;
        const int clase = static_cast<int>(valor) % 100;
        if (clase < 1 || clase > 18) continue;
        Elemento elemento;
        if (!leeConocido(lector, clase, elemento)) elemento = leeAjeno(lector, clase);
        elementos.push_back(std::move(elemento));
    }
}

void lee(Lector &lector, Archivo &archivo) {
    lector.hueco(reservado);
    std::int16_t capas = 0;
    lector.numeros(archivo.capaActual, capas);
    for (int i = 0; i < capas; ++i) {
        Capa capa;
        campos(lector, capa);
        archivo.capas.push_back(std::move(capa));
    }
    if (archivo.version == '4') {
        std::int32_t fuentes = 0;
        lector.numeros(fuentes);
        for (int i = 0; i < static_cast<std::int16_t>(fuentes); ++i)
            lector.letras(archivo.fuentes.emplace_back(), anchoFuente);
    }
    leeElementos(lector, archivo.elementos);
    std::int32_t palabras = 0;
    lector.numeros(palabras);
    archivo.bloques = lector.toma(4 * lector.cuenta(palabras, 4)).toByteArray();
}

// A count, and then as many items of at least that size.
template <class Uno>
void lista(Lector &lector, int bytes, Uno uno) {
    float cuantos = 0;
    lector.numeros(cuantos);
    for (qsizetype quedan = lector.cuenta(cuantos, bytes); quedan > 0; --quedan)
        uno();
}

// Within blocks the points stand one by one.
void leePuntos(Lector &lector, Puntos &puntos, float cuantos) {
    for (qsizetype quedan = lector.cuenta(cuantos, 8); quedan > 0; --quedan)
        lector.numeros(puntos.x.emplace_back(), puntos.y.emplace_back());
}

void leeCuerpo(Lector lector, Bloque &bloque) {
    std::vector<Elemento> &todos = bloque.elementos;
    float puntos = 0;
    lector.numeros(puntos);
    leePuntos(lector, bloque.borrado, puntos);
    lista(lector, 8, [&] { lector.hueco(8); });
    lista(lector, 28, [&] {
        Recta recta;
        campos(lector, recta.tramo);
        lector.hueco(12);
        todos.push_back(recta);
    });
    lista(lector, 20, [&] {
        Circulo circulo;
        lector.numeros(circulo.x, circulo.y, circulo.radio);
        lector.hueco(8);
        todos.push_back(circulo);
    });
    lista(lector, 32, [&] {
        Arco arco;
        campos(lector, arco.giro);
        lector.hueco(12);
        todos.push_back(arco);
    });
    lista(lector, 12, [&] {
        Curva curva;
        lector.numeros(curva.cuantos);
        lector.hueco(8);
        leePuntos(lector, curva.puntos, curva.cuantos);
        todos.push_back(std::move(curva));
    });
    lista(lector, 28, [&] {
        Rayado rayado;
        lector.numeros(rayado.cuantos, rayado.angulo, rayado.paso);
        lector.hueco(16);
        leePuntos(lector, rayado.borde, rayado.cuantos);
        todos.push_back(std::move(rayado));
    });
    lista(lector, 136, [&] {
        Texto texto;
        lector.numeros(texto.cuantas, texto.x, texto.y, texto.rotacion, texto.ancho, texto.alto);
        lector.hueco(4);
        lector.numeros(texto.fuente);
        lector.hueco(4);
        lector.letras(texto.texto, Texto::letras);
        todos.push_back(std::move(texto));
    });
}

} // namespace

std::vector<Bloque> LeeBloques(Archivo &archivo) {
    std::vector<Bloque> bloques;
    Lector lector(archivo.bloques);
    try {
        while (lector.posicion() < archivo.bloques.size()) {
            std::int32_t palabras = 0, sobrantes = 0;
            lector.numeros(palabras);
            Bloque &bloque = bloques.emplace_back();
            lector.letras(bloque.nombre, Objeto::anchoNombre);
            lector.hueco(16); // its extent
            const Lector cuerpo(lector.toma(4 * lector.cuenta(palabras, 4)));
            try { // a bad one does not shift the next
                leeCuerpo(cuerpo, bloque);
            } catch (const Danado &) {
                archivo.danado = true;
            }
            lector.numeros(sobrantes);
            if (sobrantes < 999999999) lector.toma(4 * lector.cuenta(sobrantes, 4));
        }
    } catch (const Danado &) {
        archivo.danado = true;
    }
    return bloques;
}

std::optional<Archivo> LeeArchivo(QByteArrayView datos) {
    if (!datos.startsWith("VRK4") && !datos.startsWith("VRK3")) return {};
    Archivo archivo;
    archivo.version = datos[3];
    Lector lector(datos.sliced(4));
    try {
        lee(lector, archivo);
    } catch (const Danado &) {
        archivo.danado = true;
    }
    return archivo;
}

QByteArray EscribeArchivo(const Archivo &archivo) {
    Escritor registros;
    for (Elemento elemento : archivo.elementos)
        std::visit(
            [&]<class E>(E &e) {
                if constexpr (std::is_same_v<E, Ajeno>) {
                    registros.numeros(static_cast<float>(e.de));
                    registros.bytes += e.datos;
                } else {
                    registros.numeros(static_cast<float>(E::clase));
                    campos(registros, e);
                }
            },
            elemento);

    Escritor todo;
    todo.letras(QByteArray("VRK") + archivo.version, 4 + reservado);
    todo.numeros(archivo.capaActual, static_cast<std::int16_t>(archivo.capas.size()));
    for (Capa capa : archivo.capas)
        campos(todo, capa);
    if (archivo.version == '4') {
        todo.numeros(static_cast<std::int32_t>(archivo.fuentes.size()));
        for (const QByteArray &fuente : archivo.fuentes)
            todo.letras(fuente, anchoFuente);
    }
    for (const QByteArray &parte : {registros.bytes, archivo.bloques}) {
        todo.numeros(static_cast<std::int32_t>(parte.size() / 4));
        todo.bytes += parte;
    }
    todo.numeros(std::int32_t{0});
    return todo.bytes;
}

} // namespace vkd
