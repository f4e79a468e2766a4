// A double click on a figure, a wall or a dimension starts the tool that draws its kind, with its colour, line type and
// weight. Other subsystems edit what they draw.
#include "caras_muro.h"
#include "comandos.h"
#include "ordenes.h"
#include "propiedades/iguala_propiedades.h"
#include "registro.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

int herramienta(const Dimension &cota) {
    switch (cota.kind) {
    case Dimension::Linear:
        return comando::AcotaLineal;
    case Dimension::Aligned:
        return comando::AcotaAlineada;
    case Dimension::Diameter:
        return comando::AcotaDiametro;
    case Dimension::Radius:
        return comando::AcotaRadio;
    case Dimension::Angular:
        return comando::AcotaAngulo;
    default:
        return comando::Nada;
    }
}

int herramienta(const Entity &entidad) {
    const Properties &propiedades = entidad.properties();
    if (propiedades.has(etiqueta::Muro)) return comando::Muro;
    if (propiedades.has(etiqueta::MuroCurvo)) return comando::MuroCurvo;
    switch (entidad.kind()) {
    case Kind::Line:
        return comando::Linea;
    case Kind::Polyline:
        if (propiedades.has(etiqueta::Poligono)) return comando::Poligono;
        return entidad.as<Polyline>()->smooth ? comando::CurvaPuntos : comando::Polilinea;
    case Kind::Circle:
        return comando::Circulo;
    case Kind::Arc:
        return comando::Arco;
    case Kind::Ellipse:
        return comando::Elipse;
    case Kind::Point:
        return propiedades.has(etiqueta::Segnal) ? comando::Segnal : comando::Punto;
    case Kind::Rectangle:
        return comando::Rectangulo;
    case Kind::Dimension:
        return herramienta(*entidad.as<Dimension>());
    default:
        return comando::Nada;
    }
}

bool editaEntidad(TForm1 &dibujo, Id id) {
    Document &documento = dibujo.documento();
    const Entity entidad = documento[id];
    const Rare<Fill> *relleno = fillOf(entidad.shape);
    const bool rellena = relleno && *relleno && (*relleno)->kind != Fill::None; // the tool for hatches edits it
    const int numero = rellena ? comando::Nada : herramienta(entidad);
    if (!numero) return false;
    dibujo.MotorDibujo->setGrips({});
    const LayerId capa = documento.current().layer;
    CaptaPropiedades(documento, id);
    documento.changeCurrent([capa](Current &actual) { actual.layer = capa; });
    if (numero == comando::Poligono) CaptaPoligono(entidad);
    dibujo.boton(numero);
    return true;
}

} // namespace

void RegistraEdicion(Registro &registro) {
    registro.dibujaOtro(editaEntidad);
}
