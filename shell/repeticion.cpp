// Repeating the last displacement.
#include "repeticion.h"

#include "comandos.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QPointer>

namespace {
struct {
    QPointer<TForm1> dibujo;
    Desplazamiento paso;
} ultimo;
} // namespace

void RecuerdaDesplazamiento(TForm1 &dibujo, Desplazamiento desplazamiento) {
    ultimo = {&dibujo, std::move(desplazamiento)};
}

void OlvidaDesplazamiento() {
    ultimo = {};
}

std::vector<engine::Transform> Repeticiones(const Desplazamiento &paso, QChar modo, int veces) {
    const bool entre = modo == '/';
    double angulo = paso.angulo;
    if (entre && paso.giro && veces < 0) { // the other way round
        angulo -= 2 * engine::pi;
        veces = -veces;
    }
    std::vector<engine::Transform> todas;
    for (int i = 1; i <= veces; ++i) {
        const double parte = entre ? double(i) / veces : i;
        todas.push_back(paso.giro ? engine::Transform::rotate(paso.base, angulo * parte)
                                  : engine::Transform::move((paso.destino - paso.base) * parte));
    }
    return todas;
}

void RegistraRepeticion(Registro &registro) {
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(&FIni->ejecutor, &Ejecutor::empieza, &dibujo, OlvidaDesplazamiento);
        QObject::connect(dibujo.MotorDibujo, &engine::DrawingView::gripMoved, &dibujo, OlvidaDesplazamiento);
    };
}

bool RepiteDesplazamiento(TForm1 &dibujo, const QString &texto) {
    if (ultimo.dibujo != &dibujo) return false;
    constexpr int maximo = 10000; // a typing error must not fill the drawing
    const std::optional<int> veces = LeeEntero(texto.mid(1));
    if (!veces || std::abs(*veces) > maximo) return false;
    const std::vector<engine::Transform> copias = Repeticiones(ultimo.paso, texto[0], *veces);
    if (copias.empty()) return true;
    engine::Document &documento = dibujo.documento();
    const std::vector<engine::Id> anteriores = std::exchange(ultimo.paso.copias, {});
    const auto sigue = [&](engine::Id id) { return documento.find(id) != nullptr; };
    // The copies give way to the new ones: their step too, unless something else was changed since.
    documento.undo();
    if (std::ranges::any_of(anteriores, sigue)) documento.redo();
    engine::Undo grupo(documento);
    for (const engine::Id id : anteriores)
        if (sigue(id)) documento.remove(id);
    for (const engine::Transform &copia : copias)
        for (const engine::Id id : documento.copy(ultimo.paso.ids, copia))
            ultimo.paso.copias.push_back(id);
    grupo.commit();
    FIni->ejecutor.boton(comando::Nada);
    return true;
}
