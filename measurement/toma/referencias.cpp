#include "referencias.h"

#include "clases_elemento.h"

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
    : documento(d), filas(LeeTodo<Asignacion>(base, Lado::Proyecto)) {}

QString Referencias::operator()(const Entity &entidad) const {
    const Clase clase = ClaseDe(documento, entidad);
    if (!EsAsignable(clase)) return {};
    const Nombres nombres = nombresDe(clase);
    const Layer &capa = documento.layers()[entidad.layer];
    const auto segun = [](auto propio, auto porCapa, auto deCapa) { return propio == porCapa ? deCapa : propio; };
    return LookupAssignedReference(filas, ordenAtributos,
                                   {.Nombre1 = nombres.uno,
                                    .Nombre2 = nombres.dos,
                                    .Elemento = Variante(documento, entidad),
                                    .Capa = capa.name,
                                    .trazo = {entidad.color, entidad.linetype, entidad.weight},
                                    .deCapa = {segun(entidad.color, colorByLayer, capa.color),
                                               segun(entidad.linetype, linetypeByLayer, capa.linetype),
                                               segun(entidad.weight, weightByLayer, capa.weight)}});
}

} // namespace medicion
