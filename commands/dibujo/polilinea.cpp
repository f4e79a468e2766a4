// PLINEA: straight segments, and arcs that go on smoothly from the segment before. The whole polyline is one step.
#include "comandos.h"
#include "geometria_plana.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

bool enArco = false;     // the next segments are arcs
bool pideCerrar = false; // C was typed, and the command has not seen it yet

bool leeOpcion(TForm1 &dibujo, const QString &texto) {
    const QString palabra = texto.toUpper();
    if (palabra == "A" || palabra == "R")
        enArco = palabra == "A";
    else if (palabra == "C")
        pideCerrar = true;
    else
        return false;
    dibujo.MotorDibujo->interrupt();
    return true;
}

// The direction in which the polyline arrives at its last vertex.
double direccionFinal(const Polyline &polilinea) {
    const std::size_t n = polilinea.vertices.size();
    if (n < 2) return 0;
    const Vertex &antes = polilinea.vertices[n - 2];
    return angle(antes.at, polilinea.vertices[n - 1].at) + 2 * std::atan(antes.bulge);
}

Polyline conVertice(Polyline polilinea, Point punto) {
    if (enArco && polilinea.vertices.size() > 1) {
        Vertex &ultimo = polilinea.vertices.back();
        ultimo.bulge = std::tan((angle(ultimo.at, punto) - direccionFinal(polilinea)) / 2);
    }
    polilinea.vertices.push_back({punto});
    return polilinea;
}

// The polyline as far as it is drawn. It stands in the drawing from its second vertex on, so that its points attract.
class EnCurso {
public:
    explicit EnCurso(Document &d) : documento(d) {}

    Polyline linea;

    void muestra() {
        if (linea.vertices.size() < 2)
            documento.remove(std::exchange(id, {}));
        else if (id)
            documento.change(id, [&](Entity &entidad) { entidad.shape = linea; });
        else
            id = documento.add(linea);
    }
    void quitaUltimo() {
        linea.vertices.pop_back();
        linea.vertices.back().bulge = 0;
    }
    // The drawing's last entity, when it is a polyline.
    void continuaUltima() {
        const EntityPtr ultima = documento.find(documento.last(documento.space()));
        const auto *anterior = ultima ? ultima->as<Polyline>() : nullptr;
        if (!anterior || anterior->closed || anterior->smooth) return;
        linea = *anterior;
        id = ultima->id;
    }

private:
    Document &documento;
    Id id;
};

void dibujaPolilinea(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    enArco = pideCerrar = false;
    Undo paso(dibujo.documento());
    paso.keepInCopies(); // an outline may take an hour
    EnCurso dibujada(dibujo.documento());
    std::vector<Vertex> &vertices = dibujada.linea.vertices;

    while (dibujo.sigue() && !dibujada.linea.closed) {
        std::optional<Point> punto;
        if (vertices.empty()) {
            punto = vista.askPoint({.prompt = textos::DelPunto, .words = {"UNDO"}});
        } else {
            std::optional<SinOrto> libre; // an arc that ends straight ahead would be a line
            if (enArco) libre.emplace(dibujo.documento());
            const auto siguiente = [&](Point aqui) { return conVertice(dibujada.linea, aqui); };
            punto = vista.askPoint({.prompt = textos::AlPunto + (enArco ? textos::RectaCerrar : textos::ArcoCerrar),
                                    .from = vertices.back().at,
                                    .band = Band::None,
                                    .preview = siguiente,
                                    .words = {"UNDO"}});
        }
        const bool quita = vista.word() == u"UNDO", cierra = std::exchange(pideCerrar, false);
        if (punto) {
            if (!vertices.empty() && vertices.back().at == *punto) continue;
            dibujada.linea = conVertice(dibujada.linea, *punto);
            dibujada.linea.closed = vertices.size() > 2 && MismoPunto(*punto, vertices.front().at);
        } else {
            const bool conControl = vista.modifiers() & Qt::ControlModifier;
            if (vertices.empty() && (quita || cierra) && !conControl)
                dibujada.continuaUltima();
            else if (quita && vertices.size() > 1)
                dibujada.quitaUltimo();
            if (cierra) dibujada.linea.closed = vertices.size() > 2;
        }
        dibujada.muestra();
    }
    paso.commit();
}

} // namespace

void RegistraPolilinea(Registro &registro) {
    registro.orden(comando::Polilinea, dibujaPolilinea);
    registro.opcion(comando::Polilinea, leeOpcion, textos::FormasPolilinea);
}
