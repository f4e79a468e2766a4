#include "carpinteria.h"

#include "ajustes.h"
#include "segun.h"
#include "textos.h"
#include "traduccion.h"
#include "unidades.h"

#include <QRegularExpression>
#include <QStringList>
#include <cmath>

namespace {

const QString gapName = "VARKO_PU_HUECO", holePrefix = "VARKO_HU_"; // then the width in tenths of a millimetre

// What follows the kind: two digits, then the fields. Empty when a field that is needed is missing or no number: then
// the name says nothing.
std::vector<double> fields(const QString &name, qsizetype needed) {
    const QStringList parts = name.mid(9).split('_');
    if (parts.size() <= needed || parts[0].size() != 2) return {};
    std::vector<double> numbers;
    for (const QChar code : parts[0])
        numbers.push_back(code.digitValue());
    for (const QString &part : parts.mid(1)) {
        bool read = false;
        const double number = part.toDouble(&read);
        numbers.push_back(read && number >= 0 && number < 1e9 ? number : -1);
    }
    return std::ranges::any_of(numbers.begin(), numbers.begin() + needed + 2, [](double n) { return n < 0; })
               ? std::vector<double>{}
               : numbers;
}

bool leavesOf(double count, int &leaves) { // nobody has a thousand; a damaged name may
    leaves = static_cast<int>(std::min(count, 1000.0));
    return count < 1000;
}

std::optional<Carpinteria> read(const QString &name) {
    const QStringView kind = QStringView(name).left(9);
    if (name.isEmpty() || name == gapName) return Vano{};
    if (kind == holePrefix) return Vano{name.mid(9).toDouble() / 10000};
    if (kind == u"VARKO_PU_") {
        const std::vector<double> f = fields(name, 4);
        if (f.empty()) return {};
        Puerta door{int(f[0]), LadoMuro(f[1]), f[2] / 1000, f[3] / 1000, f[4] / 1000, int(f[5])};
        if (f.size() >= 8 && f[6] > 0) {
            door.hoja2 = f[6] / 1000;
            door.angulo2 = int(std::max(f[7], 0.0));
        }
        return door;
    }
    if (kind == u"VARKO_VE_" || kind == u"VARKO_VC_") {
        const std::vector<double> f = fields(name, 5);
        Ventana window;
        if (f.empty() || !leavesOf(f[3], window.hojas)) return {};
        window = {TipoVentana(f[0]), LadoMuro(f[1]), f[2] / 1000, window.hojas, f[4] / 1000, f[5] / 1000, f[6] / 1000};
        if (kind == u"VARKO_VC_" && f.size() >= 8) {
            window.radio = std::max(f[7], 0.0) / 1000;
            window.concava = name.endsWith('C');
        }
        return window;
    }
    if (kind == u"VARKO_AR_") {
        const std::vector<double> f = fields(name, 4);
        Armario wardrobe;
        if (f.empty() || !leavesOf(f[3], wardrobe.hojas)) return {};
        return Armario{TipoArmario(f[0]), f[1] == 1, f[2] / 1000, wardrobe.hojas, f[4] / 1000, f[5] / 1000};
    }
    return {};
}

// Equal sizes must get one name: halves go up, even if the last digits of the calculation lie a little below.
QString thousandths(double length) {
    return QString::number(std::llround(length * 1000 + 1e-4));
}

double scaleOf(const engine::Insert &opening) {
    return opening.xScale ? std::abs(opening.xScale) : 1;
}

QString metres(double length) {
    return FormatoFijo(length, 3);
}

// `t` writes a length.
template <class Write>
QString write(const Carpinteria &joinery, const Write &t) {
    const auto join = [](const QString &prefix, auto kind, auto side, const QStringList &rest) {
        return prefix + QString::number(int(kind)) + QString::number(int(side)) + '_' + rest.join('_');
    };
    return std::visit(
        Segun{[](const Vano &) { return gapName; },
              [&](const Puerta &p) {
                  QStringList rest{t(p.fondo), t(p.cerco), t(p.hoja1), QString::number(p.angulo1)};
                  if (p.hojas == 2) rest += {t(p.hoja2), QString::number(p.angulo2)};
                  return join("VARKO_PU_", p.hojas, p.lado, rest);
              },
              [&](const Ventana &v) {
                  QStringList rest{t(v.largo), QString::number(v.hojas), t(v.fondo), t(v.cerco), t(v.grueso)};
                  if (v.radio) rest += {t(v.radio), v.concava ? "C" : "X"};
                  return join(v.radio ? "VARKO_VC_" : "VARKO_VE_", v.tipo, v.lado, rest);
              },
              [&](const Armario &a) {
                  return join("VARKO_AR_", a.tipo, a.pares,
                              {t(a.hoja), QString::number(a.hojas), t(a.fondo), t(a.cerco)});
              },
              [](const Propia &own) { return own.nombre; }},
        joinery);
}

} // namespace

std::span<const TipoCarpinteria> TiposCarpinteria() {
    static const TipoCarpinteria kinds[] = {
        {"VARKO_PU_", "Puerta", Clase::Puertas, "P", "Puerta", "Puertas", &Ajustes::AlturaPuertas, true, true},
        {"VARKO_VE_", "Ventana", Clase::Ventanas, "V", "Ventana", "Ventanas", &Ajustes::AlturaVentanas, false, true},
        {"VARKO_VC_", "Ventana curva", Clase::Ventanas, "V", "Ventana", "Ventanas_arco", &Ajustes::AlturaVentanas,
         false, false},
        {"VARKO_AR_", "Armario", Clase::Armarios, "A", "Armario", "Armarios", &Ajustes::AlturaArmarios, true, true},
        {"VARKO_CU_", "Carpinteria", Clase::CarpinteriasUsuario, "CU", "C_Usuario", "Carpinteria_usuario", nullptr,
         false, false}};
    return kinds;
}

const TipoCarpinteria *TipoDe(const QString &block) {
    for (const TipoCarpinteria &kind : TiposCarpinteria())
        if (block.startsWith(kind.prefijo)) return &kind;
    return nullptr;
}

bool EsCarpinteria(Clase kind) {
    return std::ranges::any_of(TiposCarpinteria(), [&](const TipoCarpinteria &k) { return k.clase == kind; });
}

std::vector<QString> PrefijosCarpinteria() {
    std::vector<QString> all;
    for (const TipoCarpinteria &kind : TiposCarpinteria())
        all.push_back(kind.prefijo);
    return all;
}

Carpinteria LeeCarpinteria(const QString &name) {
    return read(name).value_or(Propia{name});
}

QString NombreBloque(const Carpinteria &joinery) {
    return write(joinery, thousandths);
}

QString NombreEscalado(const QString &name, double factor) {
    const std::optional<Carpinteria> joinery = read(name);
    if (factor == 1 || !joinery || std::holds_alternative<Vano>(*joinery)) return name;
    return write(*joinery, [factor](double length) {
        static const QRegularExpression zeros("\\.?0+$");
        return QString::number(length * factor * 1000, 'f', 3).remove(zeros);
    });
}

Carpinteria CarpinteriaDe(const engine::Document &document, const engine::Insert &opening) {
    return LeeCarpinteria(NombreEscalado(document.blocks()[opening.block].name, scaleOf(opening)));
}

QString ClaveCarpinteria(const engine::Document &document, const engine::Insert &opening) {
    return NombreEscalado(document.blocks()[opening.block].name, scaleOf(opening) * MetrosPorUnidad());
}

QString ClaveVano(double width) {
    return holePrefix + QString::number(std::lround(width * 10000));
}

std::vector<QString> ClavesAntiguas(const QString &key) {
    std::vector<QString> keys;
    const bool gap = std::holds_alternative<Vano>(LeeCarpinteria(key));
    for (const double metres : FactoresUnidad) {
        const QString name = NombreEscalado(key, 1 / metres);
        for (const QString &one : {name, gap ? name : NombreBloque(LeeCarpinteria(name))}) // blocks' names are rounded
            if (std::ranges::find(keys, one) == keys.end()) keys.push_back(one);
    }
    return keys;
}

double Largo(const Carpinteria &joinery) {
    return std::visit(Segun{[](const Vano &gap) { return gap.ancho; },
                            [](const Puerta &p) { return 2 * p.cerco + p.hoja1 + p.hoja2; },
                            [](const Ventana &v) { return v.largo; },
                            [](const Armario &a) { return a.hojas * a.hoja + ((a.hojas + 1) / 2 + 1) * a.cerco; },
                            [](const Propia &own) { return own.ancho; }},
                      joinery);
}

bool TieneMano(const Carpinteria &joinery) {
    return std::visit(Segun{[](const Puerta &p) { return p.hoja1 != p.hoja2; },
                            [](const Armario &a) { return a.tipo == TipoArmario::Abatibles && a.hojas % 2; },
                            [](const UnoDe<Vano, Ventana, Propia> auto &) { return false; }},
                      joinery);
}

bool EsVentanal(const Carpinteria &joinery) {
    return std::visit(Segun{[](const Ventana &v) { return v.tipo == TipoVentana::Ventanal; },
                            [](const UnoDe<Vano, Puerta, Armario, Propia> auto &) { return false; }},
                      joinery);
}

QString ClaveDescrita(const QString &name) {
    return std::visit(
        Segun{
            [](const Puerta &p) {
                return NombreBloque(Puerta{.hojas = p.hojas, .hoja1 = p.hoja1, .hoja2 = p.hojas == 2 ? p.hoja2 : 0});
            },
            [](const Ventana &v) { return NombreBloque(Ventana{.tipo = v.tipo, .largo = v.largo, .hojas = v.hojas}); },
            [](const Armario &a) { return NombreBloque(Armario{.tipo = a.tipo, .hoja = a.hoja, .hojas = a.hojas}); },
            [&](const UnoDe<Vano, Propia> auto &) { return name; }},
        LeeCarpinteria(name));
}

QString TamanosCarpinteria(const QString &name) {
    const TipoCarpinteria *kind = TipoDe(name);
    const bool sized = kind && kind->clase != Clase::CarpinteriasUsuario;
    return sized ? DescripcionCarpinteria(name).section(": ", -1) : name;
}

QString DescripcionCarpinteria(const QString &name) {
    const Carpinteria joinery = LeeCarpinteria(name);
    if (const auto *gap = std::get_if<Vano>(&joinery))
        return Traduce("Hueco") + (gap->ancho || name.startsWith(holePrefix) ? ": " + metres(gap->ancho) + " m." : "");

    const QString sizes =
        std::visit(Segun{[&](const Puerta &p) {
                             if (p.hojas == 1) return "1 " + textos::HojaDe + ' ' + metres(p.hoja1) + " m.";
                             if (p.hojas != 2) return name;
                             if (p.hoja1 == p.hoja2)
                                 return "2 " + textos::HojasIgualesDe + ' ' + metres(p.hoja1) + " m.";
                             return "2 " + textos::HojasDe + ' ' + metres(p.hoja1) + " - " + metres(p.hoja2) + " m.";
                         },
                         [](const Ventana &v) {
                             using enum TipoVentana;
                             return (v.tipo == Ventanal ? textos::Ventanal + ' ' + textos::De + ' ' : QString()) +
                                    metres(v.largo) + " m. " +
                                    (v.tipo == Alfeizar      ? textos::SinVierteaguas + ' '
                                     : v.tipo == Vierteaguas ? textos::ConVierteaguas + ' '
                                                             : QString()) +
                                    "/ " + QString::number(v.hojas) + ' ' + textos::Hojas;
                         },
                         [](const Armario &a) {
                             const bool sliding = a.tipo == TipoArmario::Correderas;
                             return QString::number(a.hojas) + ' ' +
                                    (sliding ? textos::HojasCorrederas : textos::HojasAbatibles) + ' ' + textos::De +
                                    ' ' + metres(a.hoja) + " m.";
                         },
                         [&](const UnoDe<Vano, Propia> auto &) { return name; }},
                   joinery);
    const TipoCarpinteria *kind = TipoDe(name);
    return Traduce(kind ? kind->nombre : TiposCarpinteria().back().nombre) + ": " + sizes;
}

QString NombrePuertaNormalizado(const QString &name) {
    const Carpinteria joinery = LeeCarpinteria(name);
    const auto *door = std::get_if<Puerta>(&joinery);
    if (!door) return name;
    const QString key = QString("VARKO_PU_%1%2_70_30_%3_90").arg(door->hojas).arg(1).arg(thousandths(door->hoja1));
    return door->hoja2 ? key + '_' + thousandths(door->hoja2) + "_90" : key;
}
