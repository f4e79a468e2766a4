#include "filas.h"

#include "ajustes.h"
#include "alturas.h"
#include "carpinteria.h"
#include "segun.h"
#include "textos_carpinteria.h"
#include "traduccion.h"
#include "unidades.h"

#include <QRegularExpression>

namespace {

bool vacio(const QString &texto) {
    return texto.trimmed().isEmpty() || texto == "--";
}

// Equal windows count together, however thick their walls are; those in curved walls fit nowhere else. Sizes are
// rounded to the millimetre: plans in feet have other last digits.
QString sinMuro(const QString &clave) {
    Carpinteria pieza = LeeCarpinteria(clave);
    const auto sinGrueso = Segun{[](Ventana &ventana) { ventana.grueso = ventana.radio ? ventana.grueso : 0; },
                                 [](const UnoDe<Vano, Puerta, Armario, Propia> auto &) {}};
    std::visit(sinGrueso, pieza);
    return NombreBloque(pieza);
}

bool iguales(const Fila &a, const Fila &b) {
    const auto mismo = [](const QString &x, const QString &y) { return x == y || (vacio(x) && vacio(y)); };
    return a.descripcion == b.descripcion && a.tipo == b.tipo && a.color == b.color && mismo(a.largo, b.largo) &&
           mismo(a.alto, b.alto) && sinMuro(a.clave) == sinMuro(b.clave);
}

// The column "Long.": of a door the leaves alone, without its frame.
double largoDe(const Carpinteria &pieza) {
    const auto *puerta = std::get_if<Puerta>(&pieza);
    return puerta ? puerta->hoja1 + puerta->hoja2 : Largo(pieza);
}

// The parts of a model code: P02d is number 2, right hand. A code of another form comes last.
struct Codigo {
    int numero = std::numeric_limits<int>::max();
    QString mano;
    friend bool operator<(const Codigo &a, const Codigo &b) {
        return std::tie(a.numero, a.mano) < std::tie(b.numero, b.mano);
    }
};
Codigo codigoDe(const Fila &fila) {
    static const QRegularExpression forma("^([A-Z]+)(0[1-9]|[1-9]\\d{1,8})([di]?)$");
    const auto partes = forma.match(fila.modelo);
    if (!partes.hasMatch() || partes.captured(1) != TipoDe(fila).codigo) return {};
    return {partes.captured(2).toInt(), partes.captured(3)};
}

// The next code after the count of rows. Rows may have been deleted: a number that is still in use is passed over.
QString codigoLibre(const Filas &filas, const Fila &nueva) {
    const TipoCarpinteria &tipo = TipoDe(nueva);
    int numero = 1;
    for (const Fila &fila : filas)
        numero += TipoDe(fila).clase == tipo.clase;
    const auto codigo = [&] { return tipo.codigo + QString("%1").arg(numero, 2, 10, QChar('0')); };
    const auto usado = [&](const QString &c) {
        return std::ranges::any_of(
            filas, [&](const Fila &fila) { return fila.modelo.startsWith(c) && codigoDe(fila).numero == numero; });
    };
    while (usado(codigo()))
        ++numero;
    return codigo() + nueva.mano.trimmed().toLower();
}

} // namespace

double MetrosDe(const QString &longitud) {
    return std::abs(LeeNumeroDecimal(longitud).value_or(0));
}

QString LongitudMostrada(const QString &longitud) {
    const SegunModelo medidas;
    const double metros = MetrosDe(longitud);
    return metros ? FormateaLongitud(metros / ajustes.metrosPorUnidad()) : longitud;
}

QString LongitudGuardada(const QString &tecleada) {
    const SegunModelo medidas;
    const double metros = std::abs(LeeLongitud(tecleada).value_or(0)) * ajustes.metrosPorUnidad();
    const QString texto = FormatoFijo(metros, 3);
    if (std::abs(texto.toDouble() - metros) > 1e-9) return QString::number(metros, 'g', 12); // an inch has more digits
    return metros ? texto : tecleada;
}

const TipoCarpinteria &TipoDe(const Fila &fila) {
    const TipoCarpinteria *tipo = TipoDe(fila.clave);
    return tipo ? *tipo : TiposCarpinteria().back();
}

bool Automatico(const Fila &fila) {
    return fila.bloque.trimmed().isEmpty() || fila.bloque == "Auto";
}

QString ClaveEnMetros(const Fila &fila) {
    const double largo = MetrosDe(fila.largo);
    const auto lejos = [&](double metros) {
        return std::abs(std::log(largoDe(LeeCarpinteria(NombreEscalado(fila.clave, metros))) / largo));
    };
    auto unidad = std::ranges::find_if(FactoresUnidad, [&](double metros) { return lejos(metros) < 0.01; });
    if (unidad == FactoresUnidad.end()) // the user has typed another length: metres, centimetres or millimetres
        unidad = std::ranges::min_element(FactoresUnidad.begin(), FactoresUnidad.begin() + 3, {}, lejos);
    return NombreEscalado(fila.clave, *unidad);
}

Fila SacaDatos(const QString &clave, engine::Color color, bool espejo, const Alturas &alturas) {
    Fila fila{.color = QString::number(color), .unidades = "1", .bloque = "Auto", .mano = " ", .clave = clave};
    const Carpinteria pieza = LeeCarpinteria(clave);
    const TipoCarpinteria &tipo = TipoDe(fila);
    const char *nombre = tipo.nombre;
    double alto = 0;
    switch (tipo.clase) {
    case Clase::Puertas:
        alto = alturas.puertas;
        if (TieneMano(pieza)) fila.mano = espejo ? "D" : "I";
        break;
    case Clase::Ventanas:
        alto = EsVentanal(pieza) ? alturas.ventanales : alturas.ventanas;
        if (EsVentanal(pieza)) nombre = tipo.prefijo == "VARKO_VC_" ? "Ventanal curvo" : "Ventanal";
        break;
    case Clase::Armarios:
        alto = alturas.armarios;
        if (TieneMano(pieza)) fila.mano = espejo ? "I" : "D";
        break;
    default:
        nombre = "Carpintería";
    }
    fila.tipo = Traduce(nombre);
    const auto metros = [](double m) { return m ? FormatoFijo(m, 3) : QString("--"); };
    fila.largo = metros(largoDe(pieza));
    fila.alto = tipo.clase == Clase::CarpinteriasUsuario ? " " : metros(alto);
    fila.descripcion = DescripcionCarpinteria(clave);
    if (fila.mano == "D") fila.descripcion += textos::ManoDerecha;
    if (fila.mano == "I") fila.descripcion += textos::ManoIzquierda;
    return fila;
}

std::size_t IncorporaDatos(Filas &filas, Fila abertura) {
    const auto fila = std::ranges::find_if(filas, [&](const Fila &f) { return iguales(f, abertura); });
    const std::size_t lugar = fila - filas.begin();
    if (fila != filas.end()) {
        fila->unidades = QString::number(fila->unidades.toInt() + abertura.unidades.toInt());
        return lugar;
    }
    abertura.modelo = codigoLibre(filas, abertura);
    filas.push_back(std::move(abertura));
    return lugar;
}

void OrdenaValores(Filas &filas) {
    std::erase_if(filas, [](const Fila &fila) { return fila.tipo.trimmed().isEmpty(); });
    std::ranges::stable_sort(filas, [](const Fila &a, const Fila &b) {
        const Clase clase = TipoDe(a).clase, otra = TipoDe(b).clase;
        if (clase != otra) return clase < otra;
        return clase != Clase::CarpinteriasUsuario && codigoDe(a) < codigoDe(b);
    });
}
