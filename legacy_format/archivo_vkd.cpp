/*
 * Reads an older drawing file into an Archivo and writes one back. Reading and writing share the
 * field templates, which ask F::escribe where the two differ, so the order of the fields is laid
 * down once. Lengths in the file count words of four bytes. Damage travels as a Danado exception
 * and is caught at several levels, from a single block up to the whole file; what was read before
 * it is kept and `danado` is set.
 */
#include "archivo_vkd.h"

namespace vkd {
namespace {

constexpr int reservado = 60, anchoFuente = 32;

// Tries the variant's types in turn; the first whose `clase` fits is put in place and filled, and
// the || ends the search. Without a match the element stays as it was.
template <class... E>
void leeElemento(Lector &lector, int clase, std::variant<E...> &elemento) {
    ((E::clase == clase && (campos(lector, elemento.template emplace<E>()), true)) || ...);
}

// A list of points without a meaning: their number comes first.
void saltaListaPuntos(Lector &lector, int cabecera) {
    float puntos = 0;
    lector.numeros(puntos);
    // The header's size includes the number just read, so a header of 16 has 12 bytes left.
    lector.siguientes(cabecera - sizeof(puntos));
    lector.siguientes(8 * lector.cuenta(puntos, 8));
}

void leeElementos(Lector &lector, qsizetype fin, std::vector<Elemento> &elementos) {
    elementos.reserve(static_cast<std::size_t>(lector.quedan() / 44)); // a line; most are longer
    while (lector.posicion() < fin) {
        float codigo = 0;
        lector.numeros(codigo);
        // Older files use the same kinds from 101 and from 201 on. Anything else is no record.
        const double valor = std::trunc(std::abs(codigo));
        // Written as a negation so that NaN is dropped too. After a value that is no record the
        // search goes on with the next float.
        if (!(valor < 219)) continue;
        // 205 and -105 both become 5.
        const int clase = static_cast<int>(valor) % 100;
        // These two are passed over whole, or their coordinates would be taken for codes. The
        // check below then drops them.
        if (clase == 17) saltaListaPuntos(lector, 16);
        if (clase == 18) saltaListaPuntos(lector, 20);
        if (clase < 1 || clase > 16) continue;
        Elemento elemento;
        leeElemento(lector, clase, elemento);
        elementos.push_back(std::move(elemento));
    }
}

// Within blocks the records are shorter: they have no layer, and their points stand one by one.
template <class F>
void puntosSeguidos(F &f, Puntos &p, float cuantos) {
    if constexpr (!F::escribe) {
        // When writing, the lists already have their size, and `y` must be as long as `x`.
        p.x.resize(f.cuenta(cuantos, 2 * sizeof(float)));
        p.y.resize(p.x.size());
    }
    for (std::size_t i = 0; i < p.x.size(); ++i)
        f.numeros(p.x[i], p.y[i]);
}
void enBloque(auto &f, Recta &r) {
    campos(f, r.forma);
    pluma(f, r.trazo);
    f.hueco(8);
}
void enBloque(auto &f, Circulo &c) {
    f.numeros(c.x, c.y, c.radio);
    pluma(f, c.trazo);
    f.numeros(c.base);
}
void enBloque(auto &f, Arco &a) {
    campos(f, a.forma);
    pluma(f, a.trazo);
    f.numeros(a.alturas.base, a.alturas.techo);
}
void enBloque(auto &f, Curva &c) {
    f.numeros(c.cuantos);
    pluma(f, c.trazo);
    f.numeros(c.techo);
    puntosSeguidos(f, c.puntos, c.cuantos);
}
void enBloque(auto &f, Rayado &r) {
    f.numeros(r.cuantos, r.angulo, r.paso);
    f.hueco(8);
    pluma(f, r.trazo);
    f.hueco(4);
    puntosSeguidos(f, r.borde, r.cuantos);
}
template <class F>
void enBloque(F &f, Texto &t) {
    f.numeros(t.cuantas, t.x, t.y, t.rotacion, t.ancho, t.alto);
    f.hueco(4);
    f.numeros(t.fuente);
    // The colour is written but not taken back when reading.
    if constexpr (F::escribe)
        f.numeros(static_cast<float>(t.trazo.color));
    else
        f.hueco(4);
    letras(f, t);
}

// A count, and then as many records of at least that size.
template <class E, class F>
void lista(F &f, int bytes, std::vector<Elemento> &todos) {
    // Writing picks the elements of one type out of the mixed list, so figures come back grouped
    // by type, in their old order within each group. Reading fills a record that is already in the
    // list: one that breaks off stays there, partly filled.
    float cuantos = 0;
    if constexpr (F::escribe) {
        const auto suyo = [](const Elemento &elemento) { return std::holds_alternative<E>(elemento); };
        cuantos = static_cast<float>(std::ranges::count_if(todos, suyo));
        f.numeros(cuantos);
        for (Elemento &elemento : todos)
            if (suyo(elemento)) enBloque(f, std::get<E>(elemento));
    } else {
        f.numeros(cuantos);
        for (qsizetype quedan = f.cuenta(cuantos, bytes); quedan > 0; --quedan)
            enBloque(f, std::get<E>(todos.emplace_back(E{})));
    }
}

template <class F>
void cuerpo(F &f, Bloque &bloque) {
    // Only counts when writing; reading overwrites it. The second list of points is written empty
    // and skipped when read.
    float puntos = static_cast<float>(bloque.borrado.x.size()), otros = 0;
    f.numeros(puntos);
    puntosSeguidos(f, bloque.borrado, puntos);
    f.numeros(otros);
    if constexpr (!F::escribe) f.siguientes(8 * f.cuenta(otros, 8));
    lista<Recta>(f, 28, bloque.elementos);
    lista<Circulo>(f, 20, bloque.elementos);
    lista<Arco>(f, 32, bloque.elementos);
    // For records with points the size covers just the fixed part before them.
    lista<Curva>(f, 12, bloque.elementos);
    lista<Rayado>(f, 28, bloque.elementos);
    lista<Texto>(f, 136, bloque.elementos);
}

void leeBloques(QByteArrayView seccion, Archivo &archivo) {
    Lector lector(seccion);
    try {
        while (lector.quedan()) {
            std::int32_t palabras = 0, sobrantes = 0;
            lector.numeros(palabras);
            // Added before its body is read, so a damaged block keeps its name and the figures
            // read so far.
            Bloque &bloque = archivo.bloques.emplace_back();
            lector.letras(bloque.nombre, Objeto::anchoNombre);
            lector.hueco(16); // its extent
            // The body gets a reader of its own, limited to its bytes, while the outer one already
            // stands behind it.
            Lector suyo(lector.siguientes(4 * lector.cuenta(palabras, 4)));
            try { // a bad one does not shift the next
                cuerpo(suyo, bloque);
            } catch (const Danado &) {
                archivo.danado = true;
            }
            lector.numeros(sobrantes);
            // Words that follow the body and are skipped. From 999999999 on the number is not
            // taken as a length, and the next block follows at once.
            if (sobrantes < 999999999) lector.siguientes(4 * lector.cuenta(sobrantes, 4));
        }
    } catch (const Danado &) {
        archivo.danado = true;
    }
}

QByteArray seccionDeBloques(const Archivo &archivo) {
    Escritor todo;
    // A copy, because the templates shared with reading take references they could change.
    for (Bloque bloque : archivo.bloques) {
        // The length stands before the body, so the body is written apart first.
        Escritor suyo;
        cuerpo(suyo, bloque);
        todo.numeros(static_cast<std::int32_t>(suyo.bytes.size() / 4));
        todo.letras(bloque.nombre, Objeto::anchoNombre);
        for (const float n : bloque.extension)
            todo.numeros(n);
        todo.bytes += suyo.bytes;
        // No surplus words: the count that leeBloques looks for behind each body.
        todo.numeros(std::int32_t{0});
    }
    return todo.bytes;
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
        // Only the lower 16 bits count: 65538 would mean 2 fonts, and a negative result none.
        for (int i = 0; i < static_cast<std::int16_t>(fuentes); ++i)
            lector.letras(archivo.fuentes.emplace_back(), anchoFuente);
    }
    std::int32_t palabras = 0;
    lector.numeros(palabras);
    // Widened before use, as four times a large 32-bit count would overflow.
    const qsizetype bytes = 4 * static_cast<qsizetype>(palabras);
    // Remembers where the records begin. If one is damaged, reading resumes behind their declared
    // length, wherever the reader had got to.
    Lector detras = lector;
    try {
        leeElementos(lector, lector.posicion() + bytes, archivo.elementos);
    } catch (const Danado &) { // the blocks may be whole
        archivo.danado = true;
        detras.siguientes(bytes);
        lector = detras;
    }
    lector.numeros(palabras);
    leeBloques(lector.siguientes(4 * lector.cuenta(palabras, 4)), archivo);
}

} // namespace

std::optional<Archivo> LeeArchivo(QByteArrayView datos) {
    // Only a foreign signature gives no value. A damaged file still gives an Archivo, so the
    // caller has to look at `danado`.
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
                registros.numeros(static_cast<float>(E::clase));
                campos(registros, e);
            },
            elemento);

    Escritor todo;
    // The signature and the reserved bytes as one field of 64. Version 4 is written whatever
    // `version` says, hence the font count below is written even when there are no fonts.
    todo.letras("VRK4", 4 + reservado);
    todo.numeros(archivo.capaActual, static_cast<std::int16_t>(archivo.capas.size()));
    for (Capa capa : archivo.capas)
        campos(todo, capa);
    todo.numeros(static_cast<std::int32_t>(archivo.fuentes.size()));
    for (const QByteArray &fuente : archivo.fuentes)
        todo.letras(fuente, anchoFuente);
    for (const QByteArray &parte : {registros.bytes, seccionDeBloques(archivo)}) {
        // Both parts must be whole words: a remainder would be lost in the division, and the next
        // length would be read from the wrong place.
        todo.numeros(static_cast<std::int32_t>(parte.size() / 4));
        todo.bytes += parte;
    }
    // A closing word that `lee` does not read.
    todo.numeros(std::int32_t{0});
    return todo.bytes;
}

} // namespace vkd
