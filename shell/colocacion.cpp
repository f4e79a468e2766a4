#include "colocacion.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "orientacion.h"
#include "orto.h"
#include "pide_datos.h"
#include "seleccion.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QKeyEvent>

using namespace engine;

Longitud distanciaAlMuro;
double incrementoGiro = 0;

namespace {

// Asks for the place of the thing that hangs on the pointer. Meanwhile the keys turn it.
class Colgando {
public:
    Colgando(TForm1 &d, const Colgado &c, Mano &m)
        : dibujo(d), vista(*d.MotorDibujo), colgado(c), mano(m), antes(vista.keyFilter) {
        ahora = this;
        if (colgado.teclas)
            vista.keyFilter = [this](QKeyEvent &evento) { return tecla(evento) || (antes && antes(evento)); };
    }
    ~Colgando() {
        ahora = nullptr;
        vista.keyFilter = antes;
        vista.setTransient(capa, {});
    }
    Colgando(const Colgando &) = delete;
    Colgando &operator=(const Colgando &) = delete;

    std::optional<Point> pide() {
        return vista.askPoint({.prompt = colgado.indicacion,
                               .band = Band::None,
                               .preview = [this](Point aqui) { return muestra(aqui); },
                               .snaps = colgado.snaps,
                               .turns = colgado.teclas});
    }

    void ponGiro(double angulo) {
        mano.giro = normalAngle(colgado.giro + angulo);
        vista.refreshInput();
    }
    bool conHV() const { return colgado.conHV; }
    static inline Colgando *ahora = nullptr;

    enum class Clic { Coloca, Gira, Edita }; // Gira: the click only turned the thing
    Clic clic() {
        const bool mayusculas = ConTecla(vista, Qt::ShiftModifier), control = ConTecla(vista, Qt::ControlModifier);
        if (!colgado.teclas || (!mayusculas && !control)) return Clic::Coloca;
        if (mayusculas && control) {
            if (colgado.edita) return colgado.edita(), Clic::Edita;
            mano.espejo = !mano.espejo;
        } else if (ConTecla(vista, Qt::AltModifier) && mayusculas) {
            if (const auto grados =
                    PideNumero(Traduce("Incremento de rotación"), {}, "0,000", Traduce("Un ángulo"), LeeAngulo))
                gira(*grados * pi / 180);
        } else {
            gira(mayusculas ? pi / 2 : pi / 4);
        }
        return Clic::Gira;
    }

private:
    static constexpr auto capa = "COLOCACION"; // what goes is painted over in the background's colour

    std::vector<Entity> muestra(Point aqui) {
        const Document &documento = dibujo.documento();
        Dibujo plan = colgado.muestra(aqui);
        vista.setTransient(capa, std::move(plan.quita),
                           QColor::fromRgb(documento.layouts()[documento.activeLayout()].background));
        return std::move(plan.nuevo);
    }

    void gira(double angulo) { mano.giro = normalAngle(mano.giro + angulo); }

    bool tecla(const QKeyEvent &evento) {
        if (evento.key() == Qt::Key_Home) {
            mano.giro = colgado.giro;
            PonAnguloOrto(dibujo, 0);
            return true;
        }
        if (evento.key() != Qt::Key_F8) return false;
        if (const auto direccion = DireccionBajo(vista, vista.pointer())) ponGiro(*direccion);
        return true;
    }

    TForm1 &dibujo;
    DrawingView &vista;
    const Colgado &colgado;
    Mano &mano;
    const std::function<bool(QKeyEvent &)> antes;
};

} // namespace

std::optional<Point> PideLugar(TForm1 &dibujo, const Colgado &colgado, Mano &mano) {
    Colgando colgando(dibujo, colgado, mano);
    while (const auto punto = colgando.pide())
        switch (colgando.clic()) {
        case Colgando::Clic::Coloca:
            return punto;
        case Colgando::Clic::Edita:
            return {};
        case Colgando::Clic::Gira:
            break;
        }
    return {};
}

bool GiraLoColgado(double angulo) {
    const bool gira = Colgando::ahora && Colgando::ahora->conHV();
    if (gira) Colgando::ahora->ponGiro(angulo);
    return gira;
}

Placement EnMano(Point punto, const Mano &mano) {
    return {.at = punto, .xScale = mano.espejo ? -1.0 : 1.0, .rotation = mano.giro};
}

Placement Arrimado(const DrawingView &vista, Point punto, Mano &mano) {
    const auto debajo = OrientacionEn(vista, punto);
    if (debajo && debajo->rumbo != mano.rumbo) {
        mano.rumbo = debajo->rumbo;
        mano.giro = normalAngle(debajo->rumbo + incrementoGiro);
    }
    if (debajo && debajo->cara) {
        const Line &cara = *debajo->cara;
        if (vista.document().settings().snaps == SnapNone) punto = PiePerpendicular(cara.start, cara.end, punto);
        punto = polar(punto, *mano.rumbo + pi / 2, distanciaAlMuro);
    }
    return EnMano(punto, mano);
}

Mano &EmpiezaColocacion() {
    static Mano mano;
    mano.espejo = false;
    mano.rumbo.reset();
    return mano;
}
