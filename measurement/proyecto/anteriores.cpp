#include "anteriores.h"

#include <unordered_set>

namespace medicion {

QString MedidoComo(Base &base, const Recinto &sala, QChar herramienta) {
    const auto suya = Lee<Recinto>(base, Lado::Proyecto, sala.IdRecinto);
    return !suya || !sala.Marca || sala.Marca == suya->Marca ? QString(herramienta)
                                                             : herramienta + QString::number(*sala.Marca);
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
    const bool dicho = medido.size() > 1 || std::ranges::count(paramentos, medido, &Paramento::Medido) ||
                       std::ranges::count(objetos, medido, &Objeto::Medido);
    const QString suyas = dicho ? medido : QString();
    std::erase_if(paramentos, [&](const Paramento &p) { return p.Medido != suyas; });
    for (const Paramento &uno : paramentos)
        caras.insert(uno.IdParamento);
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
