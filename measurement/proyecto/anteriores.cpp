#include "anteriores.h"

#include <unordered_set>

namespace medicion {

Anteriores::Anteriores(Base &base, qint64 recinto, const QString &herramienta) {
    if (!recinto) return;
    for (const Paramento &uno : LeeTodo<Paramento>(base, Lado::Proyecto))
        if (uno.IdRecinto == recinto) paramentos.push_back(uno);
    const bool antiguo = std::ranges::all_of(paramentos, [](const Paramento &p) { return p.Medido.isEmpty(); });
    if (!antiguo) std::erase_if(paramentos, [&](const Paramento &p) { return p.Medido != herramienta; });
    std::unordered_set<qint64> caras;
    for (const Paramento &uno : paramentos)
        caras.insert(uno.IdParamento);
    for (const Objeto &uno : LeeTodo<Objeto>(base, Lado::Proyecto)) {
        const bool enCara = caras.contains(uno.IdParamento.value_or(0)), suyo = uno.Medido == herramienta;
        if (antiguo ? enCara || (uno.IdRecinto == recinto && !uno.NombreBloque.isEmpty())
                    : suyo && (enCara || uno.IdRecinto == recinto))
            objetos.push_back(uno);
        else if (enCara)
            escritos.push_back(uno);
    }
}

QString Anteriores::referencia(const QString &VST) const {
    const auto una = std::ranges::find(paramentos, VST, &Paramento::VST);
    return una == paramentos.end() ? QString() : una->Calidad;
}

bool Anteriores::cuenta(bool otro) const {
    const auto hueco = std::ranges::find_if(objetos, [](const Objeto &o) { return o.IdParamento.has_value(); });
    return hueco == objetos.end() ? otro : hueco->Unidades > 0;
}

void Anteriores::conserva(Paramento &nuevo, bool elegida) const {
    const Paramento *suyo = MasParecido(paramentos, nuevo);
    if (!suyo) return;
    if (!elegida) {
        nuevo.Calidad = suyo->Calidad;
        nuevo.IdCalidad = suyo->IdCalidad;
        nuevo.Texto = suyo->Texto;
    }
    if (suyo->AlPropia) nuevo.Al = suyo->Al;
}

const Paramento *MasParecido(const std::vector<Paramento> &entre, const Paramento &paramento) {
    const Paramento *mejor = nullptr;
    const auto lejos = [&](const Paramento &p) { return std::abs(p.Lo.value_or(0) - paramento.Lo.value_or(0)); };
    for (const Paramento &uno : entre) {
        if (uno.VST != paramento.VST) continue;
        if (uno.Lo.has_value() != paramento.Lo.has_value()) continue;
        // Partitions are told apart by their thickness or direction.
        if (uno.VST == u"V" && uno.TextoCorto != paramento.TextoCorto && uno.Texto != paramento.Texto) continue;
        if (!mejor || lejos(uno) < lejos(*mejor)) mejor = &uno;
    }
    return mejor;
}

} // namespace medicion
