// Each selected element goes to a layer that is named for what it is.
#include "ordenes_anotacion.h"

#include "bloques.h"
#include "caras_muro.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

const char *capaDeInsercion(const Entity &entidad, const QString &bloque) {
    constexpr std::pair<const char *, const char *> clases[] = {
        {"VARKO_PU_", "Puertas"},   {"VARKO_VE_", "Ventanas"},            {"VARKO_VC_", "Ventanas_arco"},
        {"VARKO_AR_", "Armarios"},  {"VARKO_CU_", "Carpinteria_usuario"}, {"VARKO_PI_", "Pilares"}};
    if (bloque.compare("VARKO_ZONAB", Qt::CaseInsensitive) == 0) return nullptr;
    for (const auto &[prefijo, capa] : clases)
        if (bloque.startsWith(QLatin1String(prefijo), Qt::CaseInsensitive)) return capa;
    return entidad.properties().has(etiqueta::CarpinteriaUsuario) ? "Carpinteria_usuario" : "Bloques";
}

// None: it stays where it is.
const char *capaDe(const Document &documento, const Entity &entidad) {
    const auto lleva = [&](const QString &marca) { return entidad.properties().has(marca); };
    switch (entidad.kind()) {
    case Kind::Insert:
        return capaDeInsercion(entidad, documento.blocks()[entidad.as<Insert>()->block].name);
    case Kind::Line:
        return lleva(etiqueta::Muro) || lleva(etiqueta::Mocheta) ? "Particiones_rectas" : "Rectas";
    case Kind::Arc:
        return lleva(etiqueta::MuroCurvo) ? "Particiones_curvas" : "Arcos";
    case Kind::Circle:
        return "Círculos";
    case Kind::Ellipse:
        return "Elipses";
    case Kind::Polyline:
        if (lleva(etiqueta::Poligono)) return "Polígonos";
        return entidad.as<Polyline>()->smooth ? "Curvas_por_puntos" : "Polilíneas";
    case Kind::Rectangle: {
        const Fill &relleno = *entidad.as<Rectangle>()->fill;
        return relleno.kind != Fill::None || relleno.mask ? "Tramas" : "Rectángulos";
    }
    case Kind::Point:
        return lleva(etiqueta::Segnal) ? nullptr : "Puntos";
    case Kind::Hatch:
        return "Tramas";
    case Kind::Text:
        return "Textos";
    case Kind::Dimension:
        return "Cotas";
    case Kind::Image:
        return "Imágenes";
    default:
        return nullptr;
    }
}

void distribuye(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    Undo paso(documento, "Distribuir elementos en capas");
    for (const Id id : ids)
        if (const char *nombre = capaDe(documento, documento[id])) {
            const LayerId capa = CreaCapaSiFalta(documento, Traduce(QString::fromUtf8(nombre)));
            documento.change(id, [capa](Entity &entidad) { entidad.layer = capa; });
        }
    paso.commit();
}

} // namespace

void RegistraDistribucionEnCapas(Registro &registro) {
    registro.accion("TBItem152", distribuye);
}
