// PARALELA: parallel copies at the distance that the user types. After the first one a click on empty space makes the
// next, at that distance from the last.
#include "comandos.h"
#include "geometry/curves.h"
#include "interprete.h"
#include "opciones_trazado.h"
#include "ordenes.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

// Holds the copies made during one run of the command. The distance lives outside the class, so it
// outlasts the run and can also be changed as an option of the command.
class Paralelas {
public:
    explicit Paralelas(TForm1 &v) : vista(*v.MotorDibujo), documento(v.documento()) {}

    // An empty answer leaves the distance as it was, and dibujaParalela asks again while it is not
    // above 0.
    void pideDistancia() {
        if (const auto distancia = vista.askDistance({.prompt = textos::NuevaDistancia}))
            distanciaParalela = *distancia;
    }
    void pideEntidad() {
        // The preview makes the same choice as the click below: the entity under the cursor if
        // there is one, else the next copy of the last parallel. Both must change together.
        const auto punto = vista.askPoint(conPrevia(textos::IndiqueEntidad, [this](Point aqui) -> Shown {
            if (const Id id = entidadEn(aqui)) return std::vector{documento[id]};
            return paralela(ultima(), aqui);
        }));
        if (!punto) return;
        // An entity under the click wins over going on from the last copy. With a distance of 0.5,
        // a line and a click above it give a copy at 0.5; a click on empty space above that gives
        // one at 1.0 from the line.
        if (const Id id = entidadEn(*punto))
            pideLado(id);
        else if (const Id copia = ultima())
            anade(copia, *punto);
        else
            FIni->AnadeHistorial(Traduce("Aquí no hay ninguna línea"));
    }

private:
    void pideLado(Id id) {
        vista.setHighlight(std::array{id});
        const auto lado =
            vista.askPoint(conPrevia(textos::LadoParalela, [this, id](Point aqui) { return paralela(id, aqui); }));
        // The highlight goes before the answer is looked at, so it is also cleared when no side
        // was given.
        vista.setHighlight({});
        if (lado) anade(id, *lado);
    }
    static PointPrompt conPrevia(const QString &indicacion, std::function<Shown(Point)> previa) {
        return {.prompt = indicacion, .preview = std::move(previa), .snaps = SnapNone, .straight = false};
    }
    Id entidadEn(Point punto) const {
        const std::vector<Id> halladas = vista.at(punto, {.kinds = tools::curveKinds});
        return halladas.empty() ? Id{} : halladas.front();
    }
    // The last copy that is still there: an undo may have taken some back.
    Id ultima() {
        // Ids of copies that an undo removed are dropped here, so callers must take the last copy
        // from this method and not from the vector.
        std::erase_if(copias, [this](Id id) { return !documento.find(id); });
        return copias.empty() ? Id{} : copias.back();
    }
    std::optional<Shape> paralela(Id id, Point lado) const {
        // The id may be empty, since ultima() gives an empty one before the first copy; hence the
        // lookup that is tested.
        const EntityPtr origen = documento.find(id);
        return origen ? curves::offset(origen->shape, distanciaParalela, lado) : std::nullopt;
    }
    // Drawn with the current properties: the parallel of a wall's face is a plain line.
    void anade(Id id, Point lado) {
        if (const auto copia = paralela(id, lado))
            copias.push_back(documento.add(*copia));
        else
            vista.refuse(Traduce("Ahí no cabe una paralela a esa distancia"));
    }

    DrawingView &vista;
    Document &documento;
    std::vector<Id> copias;
};

void dibujaParalela(TForm1 &dibujo) {
    FIni->AnadeHistorial(textos::Distancia + FormatoFijo(distanciaParalela, 3));
    Paralelas paralelas(dibujo);
    // The distance is checked anew in each round, so entities are asked for only while it is above
    // 0.
    while (dibujo.sigue())
        distanciaParalela > 0 ? paralelas.pideEntidad() : paralelas.pideDistancia();
}

} // namespace

void RegistraParalela(Registro &registro) {
    registro.orden(comando::Paralela, dibujaParalela);
    registro.opcion(comando::Paralela, OpcionDistancia(distanciaParalela), textos::EscribaDistancia);
}
