#include "filas.h"

#include "ajustes.h"
#include "alturas.h"
#include "carpinteria.h"
#include "textos_carpinteria.h"
#include "traduccion.h"
#include "unidades.h"

#include <QRegularExpression>

namespace {

const std::array<QString, 4> letras{"P", "V", "A", "CU"};

bool vacio(const QString &texto) {
    return texto.trimmed().isEmpty() || texto == "--";
}

// Windows of one size count together, however thick their walls are.
QString sinMuro(const QString &clave) {
    return clave.startsWith("VARKO_VE_") ? clave.section('_', 0, -2) : clave;
}

bool iguales(const Fila &a, const Fila &b) {
    const auto mismo = [](const QString &x, const QString &y) { return x == y || (vacio(x) && vacio(y)); };
    return a.descripcion == b.descripcion && a.tipo == b.tipo && a.color == b.color && mismo(a.largo, b.largo) &&
           mismo(a.alto, b.alto) && sinMuro(a.clave) == sinMuro(b.clave);
}

// P02d: 2 and the hand. Whatever was not made by that rule has none.
struct Codigo {
    int numero = std::numeric_limits<int>::max();
    QString mano;
    friend bool operator<(const Codigo &a, const Codigo &b) {
        return std::tie(a.numero, a.mano) < std::tie(b.numero, b.mano);
    }
};
Codigo codigoDe(const Fila &fila) {
    static const QRegularExpression forma("^(P|V|A|CU)(0[1-9]|[1-9]\\d{1,8})([di]?)$");
    const auto partes = forma.match(fila.modelo);
    if (!partes.hasMatch() || partes.captured(1) != letras[int(GrupoDe(fila))]) return {};
    return {partes.captured(2).toInt(), partes.captured(3)};
}

// Goes on from the count of rows; a number stays taken also when other rows have gone.
QString codigoLibre(const Filas &filas, const Fila &nueva) {
    const Grupo grupo = GrupoDe(nueva);
    int numero = 1;
    for (const Fila &fila : filas)
        numero += GrupoDe(fila) == grupo;
    const auto codigo = [&] { return letras[int(grupo)] + QString("%1").arg(numero, 2, 10, QChar('0')); };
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
    return std::abs(LeeNumeroDecimal(longitud));
}

QString LongitudMostrada(const QString &longitud) {
    const double metros = MetrosDe(longitud);
    return metros ? FormateaLongitud(metros / ajustes.metrosPorUnidad()) : longitud;
}

QString LongitudGuardada(const QString &tecleada) {
    const double metros = std::abs(LeeLongitud(tecleada)) * ajustes.metrosPorUnidad();
    return metros ? FormatoFijo(metros, 3) : tecleada;
}

Grupo GrupoDe(const Fila &fila) {
    static const std::pair<QString, Grupo> prefijos[] = {{"VARKO_PU_", Grupo::Puertas},
                                                         {"VARKO_VE_", Grupo::Ventanas},
                                                         {"VARKO_VC_", Grupo::Ventanas},
                                                         {"VARKO_AR_", Grupo::Armarios}};
    for (const auto &[prefijo, grupo] : prefijos)
        if (fila.clave.startsWith(prefijo)) return grupo;
    return Grupo::Propias;
}

bool Automatico(const Fila &fila) {
    return fila.bloque.trimmed().isEmpty() || fila.bloque == "Auto";
}

Fila FilaDe(const QString &bloque, engine::Color color, bool espejo, const Alturas &alturas) {
    Fila fila{.color = QString::number(color), .unidades = "1", .bloque = "Auto", .mano = " ", .clave = bloque};
    const Carpinteria pieza = LeeCarpinteria(bloque);
    double largo = Largo(pieza), alto = 0;
    const auto pon = [&](const char *tipo, double altura) {
        fila.tipo = Traduce(tipo);
        alto = altura;
    };
    switch (GrupoDe(fila)) {
    case Grupo::Puertas:
        pon("Puerta", alturas.puertas);
        if (const auto *puerta = std::get_if<Puerta>(&pieza)) {
            largo = puerta->hoja1 + puerta->hoja2;
            if (puerta->hoja1 != puerta->hoja2) fila.mano = espejo ? "D" : "I";
        }
        break;
    case Grupo::Ventanas: {
        const auto *ventana = std::get_if<Ventana>(&pieza);
        const bool alSuelo = ventana && ventana->tipo == 3, curva = bloque.startsWith("VARKO_VC_");
        pon(alSuelo ? (curva ? "Ventanal curvo" : "Ventanal") : (curva ? "Ventana curva" : "Ventana"),
            alSuelo ? alturas.ventanales : alturas.ventanas);
        break;
    }
    case Grupo::Armarios:
        pon("Armario", alturas.armarios);
        if (const auto *armario = std::get_if<Armario>(&pieza); armario && armario->tipo == 2 && armario->hojas % 2)
            fila.mano = espejo ? "I" : "D";
        break;
    case Grupo::Propias:
        pon("Carpintería", 0);
    }
    const auto metros = [](double m) { return m ? FormatoFijo(m, 3) : QString("--"); };
    fila.largo = metros(largo * ajustes.metrosPorUnidad());
    fila.alto = GrupoDe(fila) == Grupo::Propias ? " " : metros(alto);
    fila.descripcion = DescripcionCarpinteria(bloque);
    if (fila.mano == "D") fila.descripcion += textos::ManoDerecha;
    if (fila.mano == "I") fila.descripcion += textos::ManoIzquierda;
    return fila;
}

std::size_t Suma(Filas &filas, Fila abertura) {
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

void Ordena(Filas &filas) {
    std::erase_if(filas, [](const Fila &fila) { return fila.tipo.trimmed().isEmpty(); });
    std::ranges::stable_sort(filas, [](const Fila &a, const Fila &b) {
        const Grupo grupo = GrupoDe(a);
        if (grupo != GrupoDe(b)) return grupo < GrupoDe(b);
        return grupo != Grupo::Propias && codigoDe(a) < codigoDe(b);
    });
}
