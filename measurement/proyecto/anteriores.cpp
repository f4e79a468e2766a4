/*
 * Carries what the user typed from one measuring of a room to the next. The constructor gathers
 * the rows that one tool left in one place of the room. For a new face, conserva asks Antecesor
 * which old one it replaces and copies the typed values over. Antecesor ranks faces among others
 * of their kind and length, so it needs the complete list of new faces, not one at a time.
 */
#include "anteriores.h"

#include "numeros.h"

#include <QRegularExpression>

#include <unordered_set>

namespace medicion {

// The letter stands alone when the room isn't stored, when no number is given, or when it is the
// stored one. With 7 stored, 123 gives "R123" and 7 gives "R".
QString MedidoComo(Base &base, const Recinto &sala, QChar herramienta) {
    const auto suya = Lee<Recinto>(base, Lado::Proyecto, sala.IdRecinto);
    return !suya || !sala.Marca || sala.Marca == suya->Marca ? QString(herramienta)
                                                             : herramienta + QString::number(*sala.Marca);
}

std::optional<std::int32_t> MarcaAparte(const QString &medido) {
    if (medido.size() <= 1) return {};
    return medido.mid(1).toInt();
}

Anteriores::Anteriores(Base &base, const Recinto &sala, QChar herramienta) {
    const qint64 recinto = sala.IdRecinto;
    if (!recinto) return;
    const QString medido = MedidoComo(base, sala, herramienta);
    std::unordered_set<qint64> todas, caras;
    for (const Paramento &uno : LeeTodo<Paramento>(base, Lado::Proyecto))
        if (uno.IdRecinto == recinto && todas.insert(uno.IdParamento).second) paramentos.push_back(uno);
    for (const Objeto &uno : LeeTodo<Objeto>(base, Lado::Proyecto))
        if (uno.IdRecinto == recinto || todas.contains(uno.IdParamento.value_or(0))) objetos.push_back(uno);
    // A further place counts as named even without rows. For the first place one row with its mark
    // is enough; with none, suyas stays null, which equals an empty Medido, so the unmarked rows
    // are taken.
    const bool dicho = medido.size() > 1 || std::ranges::count(paramentos, medido, &Paramento::Medido) ||
                       std::ranges::count(objetos, medido, &Objeto::Medido);
    const QString suyas = dicho ? medido : QString();
    std::erase_if(paramentos, [&](const Paramento &p) { return p.Medido != suyas; });
    for (const Paramento &uno : paramentos)
        caras.insert(uno.IdParamento);
    // Besides the mark, an object needs a kept face or a room of its own, and among unmarked rows
    // the latter also takes a block name. What is on a kept face but isn't kept is copied to
    // escritos before it is erased.
    std::erase_if(objetos, [&](const Objeto &o) {
        const bool enCara = caras.contains(o.IdParamento.value_or(0));
        const bool suyo = o.Medido == suyas && (enCara || (o.IdRecinto && (dicho || !o.NombreBloque.isEmpty())));
        if (!suyo && enCara) escritos.push_back(o);
        return !suyo;
    });
}

QString Anteriores::referencia(const QString &VST) const {
    const auto una = std::ranges::find(paramentos, VST, &Paramento::VST);
    return una == paramentos.end() ? QString() : una->Calidad;
}

bool Anteriores::cuenta(bool otro) const {
    // UdTomadas goes before Unidades, so that typed units don't turn the answer; above 0 means
    // counted.
    const auto esHueco = [](const Objeto &o) { return o.IdParamento.has_value(); };
    return std::ranges::none_of(objetos, esHueco) ? otro : std::ranges::any_of(objetos, [&](const Objeto &o) {
        return esHueco(o) && o.UdTomadas.value_or(o.Unidades) > 0;
    });
}

const QString &TextoMedido(const Objeto &objeto) {
    return objeto.TextoTomado.isNull() ? objeto.Texto : objeto.TextoTomado;
}

double UnidadesMedidas(const Objeto &objeto) {
    return std::abs(objeto.UdTomadas.value_or(objeto.Unidades));
}

bool EsDeLados(const Paramento &paramento) {
    return paramento.VST.isEmpty() && paramento.TextoCorto.startsWith(u"Par.");
}

Paramento Anteriores::conserva(const std::vector<Paramento> &nuevos, std::size_t cual, bool elegida) const {
    Paramento nuevo = nuevos[cual];
    // Set before Lo may change below, so that the next measuring can tell the drawn length from
    // the typed one.
    nuevo.LoTomada = nuevo.Lo;
    const Paramento *suyo = Antecesor(paramentos, nuevos, cual);
    if (!suyo) { // drawn with another thickness it is still as high
        // These are the old faces whose measured reference no new face has. Their height passes on
        // only if all of them are partitions with the same typed one; 2.50 beside 2.70 leaves the
        // new face as it is.
        std::vector<Paramento> idos = paramentos;
        std::erase_if(idos, [&](const Paramento &uno) {
            return uno.Tomada.isNull() || std::ranges::count(nuevos, uno.Tomada, &Paramento::Tomada);
        });
        const auto igualDeAlto = [&](const Paramento &uno) {
            return uno.VST == nuevo.VST && uno.AlPropia && uno.Al == idos.front().Al;
        };
        if (nuevo.VST == u"V" && !idos.empty() && std::ranges::all_of(idos, igualDeAlto)) nuevo.Al = idos.front().Al;
        return nuevo;
    }
    // Without Tomada nothing shows whether the reference was typed, so elegida decides. With it,
    // only a reference that differs from it is kept.
    if (suyo->Tomada.isNull() ? !elegida : TieneOtraReferencia(*suyo)) {
        nuevo.Calidad = suyo->Calidad;
        nuevo.IdCalidad = suyo->IdCalidad;
        nuevo.Texto = suyo->Texto;
    }
    if (nuevo.VST == u"V") nuevo.Texto = suyo->Texto; // the same, or typed
    if (suyo->AlPropia) nuevo.Al = suyo->Al;
    // To a length that was typed comes what has been drawn since, or goes what has been erased.
    if (nuevo.Lo && suyo->Lo && suyo->LoTomada && suyo->Lo != suyo->LoTomada) {
        // Drawn as 4.00, typed as 4.50 and now drawn as 5.00 gives 4.50 + (5.00 - 4.00) = 5.50. If
        // two new faces follow the same old one, both keep their drawn length, or the typed one
        // would count twice. Comparing pointers works because both come from the member
        // paramentos.
        std::size_t siguen = 0;
        for (std::size_t i = 0; i < nuevos.size(); ++i)
            siguen += Antecesor(paramentos, nuevos, i) == suyo;
        if (siguen == 1) nuevo.Lo = std::max(0.0, *suyo->Lo + (*nuevo.Lo - *suyo->LoTomada));
    }
    if (EsDeLados(nuevo) || EsDeLados(*suyo)) return nuevo; // there are as many as the room has
    nuevo.Unidades = suyo->Unidades;
    if (nuevo.VST != u"V") nuevo.TextoCorto = suyo->TextoCorto;
    return nuevo;
}

const Paramento *Antecesor(const std::vector<Paramento> &viejos, const std::vector<Paramento> &nuevos,
                           std::size_t cual) {
    const Paramento &nuevo = nuevos[cual];
    using Suyos = std::vector<const Paramento *>;
    // The drawn length goes before the typed one, so that typing doesn't break the match. Rounding
    // lets lengths that differ only by floating-point noise be equal.
    const auto medida = [](const Paramento *p) {
        return Redondeados(p->LoTomada.value_or(p->Lo.value_or(p->Ax.value_or(0))));
    };
    // How surely that one is of its kind; 0: it is of another.
    const auto comoEl = [&](const Paramento &uno) {
        if (uno.VST != nuevo.VST || uno.Lo.has_value() != nuevo.Lo.has_value()) return 0;
        if (nuevo.VST != u"V") return 1;
        // Partitions are told apart by their thickness, and by their direction where that was asked for.
        const bool mismoNombre = uno.TextoCorto == nuevo.TextoCorto;
        if (uno.Texto == nuevo.Texto) return mismoNombre ? 3 : 1;
        static const QRegularExpression cifras("\\d+"); // else the user has written there
        // Texts that differ only in digits, such as "10 cm" and "12 cm", mean another thickness
        // and give 0.
        const bool otroGrueso = QString(uno.Texto).remove(cifras) == QString(nuevo.Texto).remove(cifras);
        return mismoNombre && !otroGrueso ? 2 : 0;
    };
    int parecidos = 1;
    for (const Paramento &uno : viejos)
        parecidos = std::max(parecidos, comoEl(uno));
    const auto deOtraReferencia =
        [&](const Paramento &uno) { // which another new one has, such as walls of another colour
            const QString &suya = uno.Tomada.isNull() ? uno.Calidad : uno.Tomada;
            return suya != nuevo.Calidad && std::ranges::any_of(nuevos, [&](const Paramento &otro) {
                       return otro.Calidad == suya && comoEl(otro) >= parecidos;
                   });
        };
    const auto deSuClase = [&](const std::vector<Paramento> &entre) { // in the order of their size
        Suyos suyos;
        for (const Paramento &uno : entre)
            if (comoEl(uno) >= parecidos && !deOtraReferencia(uno)) suyos.push_back(&uno);
        // The binary search in cuales needs this order. Being stable, the sort leaves faces of
        // equal size in the order of their list, which their rank depends on.
        std::ranges::stable_sort(suyos, {}, medida);
        return suyos;
    };
    const auto cuales = [&](const Suyos &entre, double de) { return std::ranges::equal_range(entre, de, {}, medida); };
    const Suyos todos = deSuClase(viejos), otros = deSuClase(nuevos);
    if (todos.empty()) return nullptr;
    // Surplus faces share the last one: the third new face of 3.00 gets the second of two old
    // ones. The list must not be empty.
    const auto enLugar = [](const auto &de, std::size_t lugar) { return de[std::min(lugar, std::size(de) - 1)]; };
    const auto lugar = [&](const auto &de) { return std::size_t(std::ranges::find(de, &nuevo) - de.begin()); };
    const double suya = medida(&nuevo);
    if (const auto iguales = cuales(todos, suya); !iguales.empty()) return enLugar(iguales, lugar(cuales(otros, suya)));
    const auto sin = [&](Suyos unos, const Suyos &estos) {
        std::erase_if(unos, [&](const Paramento *p) { return !cuales(estos, medida(p)).empty(); });
        return unos;
    };
    // Here nuevo has no equal among the old ones, so it is in venidos, and an idos of the same
    // size can't be empty. From 2.00, 3.00, 5.00 to 2.00, 3.20, 5.10, the 3.20 follows 3.00 and
    // the 5.10 follows 5.00.
    const Suyos idos = sin(todos, otros), venidos = sin(otros, todos);
    if (idos.size() == venidos.size()) return enLugar(idos, lugar(venidos));
    // With unequal numbers the nearest length wins, and several new faces may get the same old
    // one.
    return *std::ranges::min_element(idos.empty() ? todos : idos, {},
                                     [&](const Paramento *p) { return std::abs(medida(p) - suya); });
}

} // namespace medicion
