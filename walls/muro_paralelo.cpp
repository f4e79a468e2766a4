// MPARALELO: a wall along a line or arc, at the distance that the user types, which may be none. After it a click on
// empty space makes the next one, from the second face of the last.
#include "ajustes.h"
#include "comandos.h"
#include "geometry/curves.h"
#include "herramientas_muros.h"
#include "interprete.h"
#include "muros.h"
#include "opciones_trazado.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "vista_previa.h"

using namespace engine;

namespace {

class MurosParalelos {
public:
    explicit MurosParalelos(TForm1 &d) : vista(*d.MotorDibujo), documento(d.documento()), previa(vista) {}

    void pide() {
        const QString indicacion = ultima() ? textos::IndiqueLineaBaseOLado : textos::IndiqueLineaBase;
        const auto punto = vista.askPoint(conPrevia(indicacion, [this](Point aqui) {
            if (const Id id = lineaEn(aqui)) return std::vector<Entity>{documento[id]};
            const auto cara = primeraCara(ultima(), aqui);
            return cara ? previa.muestra(trazo(*cara, aqui)) : std::vector<Entity>{};
        }));
        if (!punto) return;
        const Id senalada = lineaEn(*punto), base = senalada ? senalada : ultima();
        if (!base) return FIni->AnadeHistorial(Traduce("Aquí no hay ninguna línea"));
        std::optional<Point> lado = punto;
        if (senalada) {
            vista.setHighlight(std::array{base});
            lado = vista.askPoint(conPrevia(textos::LadoParalela, [&](Point aqui) { return muestra(base, aqui); }));
            vista.setHighlight({});
        }
        if (!lado) return;
        const std::optional<Cara> cara = primeraCara(base, *lado);
        if (!cara) return vista.refuse(Traduce("Ahí no cabe una paralela a esa distancia"));
        std::optional<Point> grueso = lado; // of a row each wall is one click
        if (senalada)
            grueso = vista.askPoint(
                conPrevia(Traduce("Lado del grueso:"), [&](Point aqui) { return previa.muestra(trazo(*cara, aqui)); }));
        previa.limpia();
        if (grueso) muros.push_back(EjecutaAccionEnMuro(documento, trazo(*cara, *grueso)));
    }

private:
    static PointPrompt conPrevia(const QString &indicacion, std::function<std::vector<Entity>(Point)> previa) {
        return {.prompt = indicacion, .preview = std::move(previa), .snaps = SnapNone, .straight = false};
    }
    Id lineaEn(Point punto) const {
        const std::vector<Id> halladas = vista.at(punto, {.kinds = {Kind::Line, Kind::Arc}});
        return halladas.empty() ? Id{} : halladas.front();
    }
    // The second face of the last wall that no undo took back.
    Id ultima() {
        std::erase_if(muros, [this](Id id) { return !documento.find(id); });
        const auto muro = muros.empty() ? std::nullopt : MuroDe(documento, muros.back());
        return muro ? muro->ids[1] : Id{};
    }
    std::optional<Cara> primeraCara(Id base, Point lado) const {
        const EntityPtr linea = documento.find(base);
        if (!linea) return {};
        const auto forma =
            distanciaParalela > 0 ? curves::offset(linea->shape, distanciaParalela, lado) : std::optional(linea->shape);
        return forma ? CaraDe(*forma) : std::nullopt;
    }
    std::vector<Entity> muestra(Id base, Point lado) const {
        const auto cara = primeraCara(base, lado);
        return cara ? std::vector<Entity>{{.shape = FormaDe(*cara)}} : std::vector<Entity>{};
    }
    static Trazo trazo(const Cara &cara, Point hacia) {
        const bool izquierda = cara.radio ? distance(cara.centro, hacia) < cara.radio
                                          : cross(cara.end - cara.start, hacia - cara.start) > 0;
        return {cara, ajustes.GruesoParticion, izquierda ? Lado::Izquierda : Lado::Derecha};
    }

    DrawingView &vista;
    Document &documento;
    VistaPrevia previa;
    std::vector<Id> muros;
};

void dibujaMuroParalelo(TForm1 &dibujo) {
    FIni->AnadeHistorial(QString(textos::MuroParalelo) + " (" + FormatoFijo(distanciaParalela, 3) + ')');
    MurosParalelos paralelos(dibujo);
    while (dibujo.sigue())
        paralelos.pide();
}

// Nothing between the line and the wall is a distance too.
bool tomaDistancia(TForm1 &dibujo, const QString &texto) {
    static const Registro::Opcion tomaMayor = OpcionDistancia(distanciaParalela);
    if (texto.trimmed() != "0") return tomaMayor(dibujo, texto);
    distanciaParalela = 0;
    FIni->AnadeHistorial(textos::NuevaDistancia + FormatoFijo(0, Decimales));
    dibujo.MotorDibujo->askAgain();
    return true;
}

} // namespace

void RegistraMuroParalelo(Registro &registro) {
    registro.orden(comando::MuroParalelo, dibujaMuroParalelo);
    registro.opcion(comando::MuroParalelo, tomaDistancia, textos::EscribaDistancia);
}
