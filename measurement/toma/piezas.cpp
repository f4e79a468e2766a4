#include "piezas.h"

#include "ajustes.h"
#include "arbol.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "medidas.h"

#include <map>

using namespace engine;

namespace medicion {

namespace {

// What reaches the floor is as high as a door.
Longitud alturaDe(const QString &abertura) {
    const TipoCarpinteria *tipo = TipoDe(abertura);
    const bool hastaElSuelo = !tipo || !tipo->altura || EsVentanal(LeeCarpinteria(abertura));
    return hastaElSuelo ? ajustes.AlturaPuertas : ajustes.*tipo->altura;
}

} // namespace

Pieza LeeBloque(const Document &documento, const Insert &bloque) {
    const QString nombre = documento.blocks()[bloque.block].name;
    return {.nombre = nombre, .texto = nombre};
}

Pieza LeeAbertura(const Document &documento, const Entity &abertura, const Referencias &referencias) {
    const double metros = ajustes.metrosPorUnidad();
    const auto *bloque = abertura.as<Insert>();
    const QString nombre = bloque ? NombrePuertaNormalizado(ClaveCarpinteria(documento, *bloque))
                                  : ClaveVano(GruesoMuro(documento, abertura) * metros);
    Pieza pieza{.nombre = nombre, .texto = DescripcionCarpinteria(nombre), .ancho = Largo(LeeCarpinteria(nombre))};
    if (bloque) {
        pieza.referencia = referencias(abertura);
        // The name of the user's own joinery doesn't say how wide it is.
        if (const auto propia = CarpinteriaPropia(documento, documento.blocks()[bloque->block].name))
            pieza.ancho = propia->ancho * std::abs(bloque->xScale) * metros;
    }
    if (pieza.ancho > 0) pieza.alto = alturaDe(nombre).enMetros();
    return pieza;
}

void AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo) {
    std::map<Pieza, int> grupos;
    for (const Pieza &pieza : piezas)
        ++grupos[pieza];
    for (const auto &[pieza, veces] : grupos) {
        Objeto objeto = donde;
        objeto.Unidades = signo * veces;
        objeto.Texto = pieza.texto;
        objeto.Calidad = pieza.referencia;
        if (pieza.referencia.isEmpty()) objeto.NombreBloque = pieza.nombre; // it is made of what others of its name are
        if (pieza.ancho > 0) {
            objeto.Lo = pieza.ancho;
            objeto.Al = pieza.alto;
        }
        GuardaObjeto(base, objeto);
    }
}

} // namespace medicion
