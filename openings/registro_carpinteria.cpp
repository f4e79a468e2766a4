#include "registro_carpinteria.h"

#include "acaban_en_movido.h"
#include "al_abrir.h"
#include "capa_oculta.h"
#include "caras_muro.h"
#include "comandos.h"
#include "en_dos_pasos.h"
#include "encimados.h"
#include "muros_ocultos.h"
#include "ordenes_carpinteria.h"
#include "pasos.h"
#include "quitados.h"
#include "registro.h"
#include "rellenos.h"
#include "schedule/memoria.h"
#include "siguen_muros.h"
#include "sitios_en_muros.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <map>
#include <set>

namespace {

// While the grip of an opening is moved, the wall shows its gap where the opening would be.
void deslizaPinzamientos(TForm1 &dibujo) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    constexpr auto capa = "ABERTURA";
    vista.follows = [&vista, otros = vista.follows](const engine::Entity &antes, const engine::Entity &despues) {
        const engine::Insert *abertura = despues.as<engine::Insert>();
        if (!abertura) return otros(antes, despues);
        const auto deslizada = Desliza(vista, antes, abertura->position);
        const engine::Document &documento = vista.document();
        const auto fondo = documento.layouts()[documento.activeLayout()].background;
        vista.setTransient(capa, deslizada ? deslizada->plan.quita : std::vector<engine::Entity>(),
                           QColor::fromRgb(fondo));
        std::vector<engine::Entity> todas;
        if (deslizada) {
            todas = deslizada->plan.nuevo;
            todas.insert(todas.begin(), deslizada->abertura);
        }
        return todas;
    };
    QObject::connect(&vista, &engine::DrawingView::promptChanged, &dibujo, [&vista] { vista.setTransient(capa, {}); });
}

struct Borrado {
    Quitados aberturas{};
    std::vector<engine::StepObserver::Touched> muros{}; // before the drawing was opened
};
std::map<const TForm1 *, Borrado> quitados;

// Hidden walls and windows that have followed since, as those do that a reform replaces, have changed with them.
void anadeLoQueSigue(const engine::Document &documento, std::vector<engine::StepObserver::Touched> &cambios) {
    std::set<engine::Id> estaban;
    for (const auto &[antes, ahora, espacio] : cambios)
        estaban.insert((antes ? antes : ahora)->id);
    for (const auto &cambio : engine::StepObserver::soFar(documento)) {
        const engine::Entity &una = *(cambio.before ? cambio.before : cambio.after);
        const engine::Layer *capa = documento.layers().find(una.layer); // it may be gone
        const bool deMuro = EsCaraMuro(una) || EsMocheta(una) || una.as<engine::Insert>();
        if (deMuro && capa && EstaOculta(*capa) && !estaban.contains(una.id)) cambios.push_back(cambio);
    }
}

} // namespace

void RegistraCarpinteria(Registro &registro) {
    registro.orden(comando::Carpinteria, AbreCarpinterias, {.marcasAtraen = false});
    registro.propiedadesCaptadas += [](TForm1 &dibujo, engine::Id id) { CaptaCarpinteria(dibujo.documento(), id); };
    registro.editor([](TForm1 &dibujo, engine::Id id) {
        if (!CaptaCarpinteria(dibujo.documento(), id)) return false;
        dibujo.boton(comando::Carpinteria);
        return true;
    });
    registro.dibujoCreado += deslizaPinzamientos;
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(&dibujo, &QObject::destroyed, [suyo = &dibujo] { quitados.erase(suyo); });
    };
    pasoHecho += [](TForm1 &dibujo, const auto &cambios) {
        const Ajuste ajuste = SiguenMuros(dibujo.documento(), cambios);
        if (ajuste.fijo) FIni->AnadeHistorial(Traduce("El hueco se queda: su muro está en una capa bloqueada"));
        if (ajuste.sinHueco)
            FIni->AnadeHistorial(Traduce("Carpinterías que no caben en su muro y quedan sin hueco: ") +
                                 QString::number(ajuste.sinHueco));
        if (ajuste.apartadas)
            FIni->AnadeHistorial(Traduce("Carpinterías que se han apartado para dejar sitio a un muro: ") +
                                 QString::number(ajuste.apartadas));
        if (const std::size_t abiertos = FinalesAbiertos(dibujo.documento(), cambios))
            FIni->AnadeHistorial(Traduce("Finales de muro que quedan abiertos: ") + QString::number(abiertos));
        if (const std::size_t encimados = MurosEncimados(dibujo.documento(), cambios))
            FIni->AnadeHistorial(Traduce("Muros que tapan una parte de otro: ") + QString::number(encimados));
    };
    pasoAsentado += [](TForm1 &dibujo, auto cambios) {
        Borrado &suyo = quitados[&dibujo];
        auto pasos = ConAnteriores(dibujo.documento(), cambios);
        const auto enPlano = EnLugarDeOcultos(dibujo.documento(), pasos);
        auto otros = SeQuedanEnSuLugar(dibujo.documento(), cambios);
        if (auto suyos = HuecosEnLugarDeOcultos(dibujo.documento(), cambios)) otros.push_back(std::move(*suyos));
        const auto todos = ConSuOtraMitad(dibujo.documento(), std::move(pasos), cambios, suyo.muros);
        const SitiosEnMuros sitios(dibujo.documento(), suyo.aberturas.con(dibujo.documento(), todos));
        SiguenRellenos(dibujo.documento(), sitios);
        SiguenMurosOcultos(dibujo.documento(), sitios);
        anadeLoQueSigue(dibujo.documento(), cambios);
        if (!enPlano.empty()) murosEnLugarDeOcultos(dibujo, {dibujo.documento(), enPlano});
        for (const auto &[plano, suyos] : otros)
            murosEnLugarDeOcultos(dibujo, {plano, suyos});
        murosAsentados(dibujo, cambios, sitios);
    };
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        Borrado &suyo = quitados[&dibujo] = {.muros = MurosQueFaltan(dibujo.documento())}; // another one, in its window
        suyo.aberturas.recuerda(dibujo.documento());
        QuitaBloquesTemporales(dibujo.documento());
        ActualizaBloquesCarpinteria(dibujo.documento());
    };
    RegistraMemoria(registro);
}
