/*
 * Turns an element's quantity and measures into measurement lines and a budget, by the factors of
 * each key. CalculaCalidad writes the line of the element first, then descuentaHuecos adds the
 * negative lines of its openings behind it and gives their sum, which is taken off before the
 * price is applied. An empty measure counts as 1 in a product, while a 0 makes it 0.
 */
#include "lineas.h"

#include <algorithm>

namespace medicion {

namespace {

// For an element of 3 and a factor of 2, "*" gives 6, "+" gives 5 and "K" gives 2. Without the
// element's measure "*" stays empty, but "+" takes it as 0. An unknown operator gives 0, which
// brings the whole line to 0.
Medida aplica(const Factor &factor, Medida element) {
    if (!factor.valor) return {};
    const double value = Redondeados(*factor.valor);
    if (element) element = Redondeados(*element);
    switch (factor.operador) {
    case u'*':
        return element ? Medida(*element * value) : Medida();
    case u'+':
        return element.value_or(0) + value;
    case u'K':
    case u'k':
        return value;
    default:
        return 0;
    }
}

// The factor plays a part in the line.
bool cuenta(const Factor &factor) {
    // "+" with 0 still passes on the element's own measure.
    return factor.valor.value_or(0) != 0 || factor.operador == u'+';
}

// Writes a line for each opening that is deducted, and gives what they take off together.
double descuentaHuecos(const LineaClave &key, const LineaMedicion &face, std::span<const Hueco> openings,
                       std::vector<LineaMedicion> &lines) {
    const double lower = key.Inferior, upper = lower + face.Al.value_or(0);
    // A percentage of 0 means that openings are deducted in full.
    const double share = (key.HuecosPtje != 0 ? key.HuecosPtje : 100) / 100;
    double sum = 0;
    for (const Hueco &opening : openings) {
        LineaMedicion line = face;
        line.IdObjeto = opening.IdObjeto;
        line.Ax = {};
        // Two openings at 50 percent with a factor of 1 give -1.
        if (cuenta(key.Ud)) line.Ud = -std::abs(opening.Unidades) * key.Ud.valor.value_or(0) * share;

        double measure = 1;
        for (const auto &[factor, field, size] : {std::tuple{&LineaClave::Lo, &LineaMedicion::Lo, &Medidas::Lo},
                                                  {&LineaClave::La, &LineaMedicion::La, &Medidas::La},
                                                  {&LineaClave::Ax, &LineaMedicion::Ax, &Medidas::Ax}}) {
            const Medida own = opening.medidas.*size;
            // The opening's own size replaces the wall's. Where it has none, the width of the wall
            // stays in the line.
            if (cuenta(key.*factor) && own.value_or(0) != 0)
                line.*field = own;
            else if (cuenta(key.*factor) && field == &LineaMedicion::Lo && line.Lo)
                measure = 0; // nobody knows how long it is; the wall is longer
            measure *= (line.*field).value_or(1);
        }

        const double height = opening.medidas.Al.value_or(0);
        // The height that opening and band share: an opening from 0 to 2.10 in a band from 1 to 3
        // gives 1.10.
        double common = std::min(opening.Inferior + height, upper) - std::max(opening.Inferior, lower);
        if (common < 0) continue; // it lies beside the band
        if (key.Al.valor.value_or(0) == 0)
            common = 1;
        else if (height != 0)
            line.Al = common;
        if (line.Al) measure *= common;

        // The limit is compared with one opening, before units and percentage. With a limit of 2,
        // one of 1.89 stays in the wall and one of 2.52 is deducted.
        if (SameFloat(measure, 0) || measure < key.HuecosTotal) continue;
        sum -= Redondeados(line.Ud.value_or(0) * measure);
        lines.push_back(line);
    }
    return sum;
}

} // namespace

Medidas CompletaMedidas(const Medidas &primeras, Medidas otras) {
    // A first measure of 0 is set as well, and wins; only empty ones are filled from the others.
    for (const auto size : {&Medidas::Lo, &Medidas::La, &Medidas::Al, &Medidas::Ax})
        if (primeras.*size) otras.*size = primeras.*size;
    return otras;
}

Medicion CalculaCalidad(double cantidad, const Medidas &elemento, std::span<const LineaClave> clave,
                        std::span<const Hueco> huecos) {
    Medicion result;
    if (cantidad == 0) return result; // switched off, whatever the key adds
    // A copy, so that the unit factor set below does not reach the caller's key.
    for (LineaClave key : clave) {
        if (!key.IdPartida) continue;
        if (!key.Ud.valor) key.Ud.valor = 1; // emptied: as it was
        const LineaMedicion line{key.IdPartida,
                                 0,
                                 aplica(key.Ud, cantidad),
                                 aplica(key.Lo, elemento.Lo),
                                 aplica(key.La, elemento.La),
                                 aplica(key.Al, elemento.Al),
                                 aplica(key.Ax, elemento.Ax)};
        double product = 1;
        for (const Medida &factor : {line.Ud, line.Lo, line.La, line.Al, line.Ax})
            product *= factor.value_or(1);
        product = Redondeados(product);
        result.lineas.push_back(line);
        // The line is handed over as a separate copy: a reference into the list would break when
        // the openings make it grow. A wall of 5 by 2.50 with a door of 0.90 by 2.10 gives 12.50 -
        // 1.89 = 10.61, at a price of 20 that is 212.20.
        if (key.HuecosTotal > 0 || key.HuecosPtje > 0) product -= descuentaHuecos(key, line, huecos, result.lineas);
        result.Presup += Redondeados(key.Precio1 * product);
    }
    return result;
}

} // namespace medicion
