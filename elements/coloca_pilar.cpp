// The command PILAR: pillars, alone or with a covering, for which the walls make room. With "Modificar" those that are
// selected get it.
#include "ordenes_elementos.h"

#include "colocacion.h"
#include "comandos.h"
#include "pilar.h"
#include "recubrimiento.h"
#include "registro.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

AjustesPilar elegido; // as the user left it

std::optional<LineaElegida> caraRecta(const DrawingView &vista, Point punto) {
    const auto muro = CarasEn(vista, punto);
    if (!muro || muro->cara.radio) return {};
    return LineaElegida{muro->cara, punto, muro->id};
}

// Placement at fixed distances from two faces: the first was clicked already, the second is asked for.
std::optional<Point> aDistancia(TForm1 &dibujo, const AjustesPilar &pieza, Point punto) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto primera = caraRecta(vista, punto);
    while (primera && dibujo.sigue()) {
        const auto donde = vista.askPoint({.prompt = textos::IndiqueSegundaLinea, .band = Band::None});
        if (!donde) return {};
        if (const auto segunda = caraRecta(vista, *donde)) {
            // At just the covering's thickness, its line would lie on the wall's face.
            const auto aparte = [&](double d) { return d == pieza.recubrimiento ? d + 0.0001_m : d; };
            return ADistancia(*primera, aparte(pieza.distancia1), *segunda, aparte(pieza.distancia2));
        }
    }
    return {};
}

std::optional<Pilar> pilarDe(const Document &documento, Id id) {
    const EntityPtr entidad = documento.find(id);
    const Insert *insercion = entidad ? entidad->as<Insert>() : nullptr;
    return insercion ? LeePilar(documento, insercion->block) : std::nullopt;
}

void coloca(TForm1 &dibujo, const AjustesPilar &pieza) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const Point asa = PuntoDePilar(pieza.pilar(), pieza.punto);
    Mano &mano = EmpiezaColocacion();
    const auto centrado = [&](Placement donde) { // the same on both sides, so never mirrored
        donde.at = donde.transform()(asa * -1);
        donde.xScale = 1;
        return donde;
    };
    const auto situado = [&](Point punto) {
        return centrado(pieza.autorrota ? Arrimado(vista, punto, mano) : EnMano(punto, mano));
    };
    const Colgado colgado{.indicacion = textos::IndiquePunto, .muestra = [&](Point aqui) {
                              return MuestraPilar(documento, pieza, situado(aqui).transform());
                          }};
    while (const auto punto = PideLugar(dibujo, colgado, mano)) {
        Placement donde = situado(*punto);
        if (pieza.aDistancia) {
            const auto fijo = aDistancia(dibujo, pieza, *punto);
            if (!fijo) continue;
            donde = centrado(EnMano(*fijo, mano));
        }
        Undo paso(documento);
        const Id nuevo = documento.add(
            Insert{.block = DefinePilar(documento, pieza.pilar()), .position = donde.at, .rotation = donde.rotation});
        if (pieza.recubre) RodeaPilar(documento, nuevo, *pilarDe(documento, nuevo), pieza.grueso());
        documento.bringToFront(nuevo);
        paso.commit();
    }
}

void pilaresAntiguos(Document &documento, std::span<const Id> ids, AjustesPilar pieza) {
    if (!pieza.recubre) return;
    Undo paso(documento);
    for (const Id id : ids)
        if (const auto pilar = pilarDe(documento, id)) {
            pieza.copiaMedidas(*pilar);
            RodeaPilar(documento, id, *pilar, pieza.grueso());
            documento.bringToFront(id);
        }
    paso.commit();
}

void abrePilares(TForm1 &dibujo) {
    while (EligePilar(dibujo, elegido)) {
        if (!elegido.modifica) return coloca(dibujo, elegido);
        const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
        if (!ids.empty()) return pilaresAntiguos(dibujo.documento(), ids, elegido);
        if (!dibujo.sigue()) return;
    }
}

} // namespace

void RegistraPilares(Registro &registro) {
    registro.orden(comando::Pilar, abrePilares, {.deshace = false});
    registro.dibujaOtro([](TForm1 &dibujo, Id id) {
        const auto pilar = pilarDe(dibujo.documento(), id);
        if (!pilar) return false;
        elegido.copiaMedidas(*pilar);
        dibujo.boton(comando::Pilar);
        return true;
    });
}
