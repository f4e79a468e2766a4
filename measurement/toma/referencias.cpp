#include "referencias.h"

#include "carpinteria.h"
#include "clases_elemento.h"
#include "propiedades/capas.h"
#include "traduccion.h"
#include "unidades.h"

#include <map>
#include <set>

using namespace engine;

namespace medicion {

namespace {

// Always in Spanish, whatever the interface speaks.
struct Nombres {
    QString uno, dos;
    int imagen;
};
Nombres nombresDe(Clase clase) {
    static const QString carpinterias = "Carpinterias";
    if (clase == Clase::Ninguna) return {carpinterias, carpinterias, 38};
    const auto clases = EsCarpinteria(clase) ? ClasesCarpinteria() : ClasesElemento();
    const ClaseElemento &una = *std::ranges::find(clases, clase, &ClaseElemento::clase);
    return {EsCarpinteria(clase) ? carpinterias : QString(una.nombre), una.nombre, una.imagen};
}

// Calls for each value, or once with none.
template <class Valor>
void cada(const std::vector<Valor> &valores, auto &&haz) {
    if (valores.empty()) haz(static_cast<const Valor *>(nullptr));
    for (const Valor &valor : valores)
        haz(&valor);
}

} // namespace

std::vector<Asignacion> AsignacionesPara(const Document &documento, const Atributos &elegidos) {
    std::vector<Asignacion> filas;
    const bool alguno = !elegidos.capas.empty() || !elegidos.colores.empty() || !elegidos.tiposLinea.empty() ||
                        !elegidos.grosores.empty();
    const auto addAssignmentRows = [&](Asignacion fila) {
        cada(elegidos.capas, [&](const LayerId *capa) {
            fila.Capa = capa ? documento.layers()[*capa].name : QString();
            cada(elegidos.colores, [&](const Color *color) {
                fila.Color = color ? Enlace(*color) : Enlace();
                cada(elegidos.tiposLinea, [&](const LinetypeCode *tipo) {
                    fila.TipoLin = tipo ? Enlace(*tipo) : Enlace();
                    cada(elegidos.grosores, [&](const float *grosor) {
                        fila.Grueso = grosor ? Medida(std::round(double(*grosor) * 1000) / 1000) : Medida();
                        filas.push_back(fila);
                    });
                });
            });
        });
    };
    if (elegidos.clases.empty() && alguno)
        addAssignmentRows({.Nombre1 = "Todos", .Nombre2 = "Todos", .Elemento = "Todos", .Imagen = TodosLosElementos});
    for (const ClaseElegida &una : elegidos.clases) {
        const Nombres nombres = nombresDe(una.clase);
        addAssignmentRows({.Nombre1 = nombres.uno,
                           .Nombre2 = nombres.dos,
                           .Elemento = una.variante.isEmpty() ? nombres.dos : una.variante,
                           .Imagen = nombres.imagen});
    }
    return filas;
}

Referencias::Referencias(Base &base, const Document &d)
    : documento(d), filas(LeeTodo<Asignacion>(base, Lado::Proyecto)) {
    for (Asignacion &fila : filas)
        fila.Capa = NombreDeHoy(documento, fila.Capa);
}

QString Referencias::operator()(const Entity &entidad, const QString &variante) const {
    const Clase clase = ClaseDe(documento, entidad);
    if (!EsAsignable(clase) && clase != Clase::Bloques) return {};
    const Nombres nombres = nombresDe(clase);
    const Layer &capa = documento.layers()[entidad.layer];
    const auto segun = [](auto propio, auto porCapa, auto deCapa) { return propio == porCapa ? deCapa : propio; };
    if (EsCarpinteria(clase)) { // older projects have it in words, Spanish or those of their session
        const auto enEspanol = [&] {
            const EnEspanol palabras;
            return TamanosCarpinteria(variante);
        };
        for (const QString &palabras : {enEspanol(), TamanosCarpinteria(variante)})
            for (Asignacion &fila : filas)
                if (fila.Nombre2 == nombres.dos && fila.Elemento == palabras) fila.Elemento = variante;
    }
    const QString referencia =
        LookupAssignedReference(filas, ordenAtributos,
                                {.Nombre1 = nombres.uno,
                                 .Nombre2 = nombres.dos,
                                 .Elemento = variante,
                                 .Capa = capa.name,
                                 .trazo = {entidad.color, entidad.linetype, entidad.weight},
                                 .deCapa = {segun(entidad.color, colorByLayer, capa.color),
                                            segun(entidad.linetype, linetypeByLayer, capa.linetype),
                                            segun(entidad.weight, weightByLayer, capa.weight)}});
    const auto deOtroTamano = [&](const Asignacion &fila) {
        return fila.Nombre2 == nombres.dos && fila.Elemento != nombres.dos && !fila.Calidad.isEmpty() &&
               (fila.Capa.isEmpty() || fila.Capa == capa.name);
    };
    if (referencia.isEmpty() && EsCarpinteria(clase) && std::ranges::any_of(filas, deOtroTamano))
        if (const QString cual = DescripcionCarpinteria(variante); !sinFila.contains(cual)) sinFila += cual;
    return referencia;
}

bool Referencias::esGeneral(const Entity &entidad, const QString &referencia) const {
    const QString &capa = documento.layers()[entidad.layer].name;
    return std::ranges::none_of(filas, [&](const Asignacion &fila) {
        return fila.Calidad == referencia && (fila.Capa == capa || fila.Color || fila.TipoLin || fila.Grueso);
    });
}

QStringList DeVariosCercos(Base &base, const Document &documento, const std::vector<Objeto> &ahora,
                           const std::vector<Objeto> &antes) {
    std::map<QString, double> mas;
    for (const auto &[objetos, signo] : {std::pair{&ahora, 1}, std::pair{&antes, -1}})
        for (const Objeto &uno : *objetos)
            if (uno.Unidades > 0 && !uno.Calidad.isEmpty() && uno.Calidad == uno.Tomada)
                mas[uno.Calidad] += signo * uno.Unidades;
    std::erase_if(mas, [](const auto &una) { return una.second <= 0; });
    if (mas.empty()) return {};
    const Referencias referencias(base, documento);
    std::map<QString, std::pair<std::set<QString>, std::set<QString>>> puertas; // their sizes and frames
    for (const Id id : documento.all({.kinds = {Kind::Insert}}, documento.model())) {
        const Carpinteria pieza = LeeCarpinteria(ClaveCarpinteria(documento, *documento[id].as<Insert>()));
        const auto *puerta = std::get_if<Puerta>(&pieza);
        const QString suya = puerta && puerta->fondo ? referencias(documento[id]) : QString();
        if (!mas.contains(suya)) continue;
        puertas[suya].first.insert(Variante(documento, documento[id]));
        puertas[suya].second.insert(FormatoFijo(puerta->fondo, 3));
    }
    QStringList varios;
    for (const auto &[referencia, suyas] : puertas)
        if (const auto &[tamanos, cercos] = suyas; tamanos.size() == 1 && cercos.size() > 1) // else it is for all
            varios += referencia + " (" + QStringList(cercos.begin(), cercos.end()).join(", ") + ')';
    return varios;
}

} // namespace medicion
