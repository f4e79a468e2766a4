// Each selected element goes to a layer that is named for what it is.
#include "ordenes_anotacion.h"

#include "bloques.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "pilares.h"
#include "registro.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

const char *capaDeInsercion(const Entity &entidad, const QString &bloque) {
    if (bloque == u"VARKO_ZONAB") return nullptr;
    if (bloque.startsWith(PrefijoPilar)) return "Pilares";
    if (const TipoCarpinteria *tipo = TipoDe(bloque)) return tipo->capa;
    return entidad.properties().has(etiqueta::CarpinteriaUsuario) ? TiposCarpinteria().back().capa : "Bloques";
}

// None: it stays where it is.
const char *capaDe(const Document &documento, const Entity &entidad) {
    const auto lleva = [&](const QString &marca) { return entidad.properties().has(marca); };
    switch (entidad.kind()) {
    case Kind::Insert:
        return capaDeInsercion(entidad, documento.blocks()[entidad.as<Insert>()->block].name.toUpper());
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
    Undo paso(documento);
    for (const Id id : ids)
        if (const char *nombre = capaDe(documento, documento[id])) {
            const LayerId capa = CreaCapaSiFalta(documento, Traduce(QString::fromUtf8(nombre)));
            std::vector<Id> juntas = Acompanantes(documento, id); // the erase zone of a text
            juntas.push_back(id);
            for (const Id una : juntas)
                documento.change(una, [capa](Entity &entidad) { entidad.layer = capa; });
        }
    paso.commit();
}

} // namespace

void RegistraDistribucionEnCapas(Registro &registro) {
    registro.accion("TBItem152", distribuye);
}
