// LPARTICION: makes walls out of plain lines and arcs: of all pairs in the selection, or of two that the user picks.
#include "ajustes.h"
#include "caras_muro.h"
#include "comandos.h"
#include "dialogos/activa_elementos.h"
#include "herramientas_muros.h"
#include "parejas.h"
#include "registro.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// Both faces look like the first line; the lines themselves go. The drawing looks as before, so the user is told.
void convierte(TForm1 &dibujo, std::span<const Pareja> parejas, std::span<const Id> lineas) {
    Document &documento = dibujo.documento();
    FIni->AnadeHistorial(textos::MurosNuevos + QString::number(parejas.size()));
    if (parejas.empty()) return;
    Undo paso(documento, "Líneas a partición");
    std::vector<Id> sobran;
    for (const Pareja &pareja : parejas) {
        std::array<Id, 2> caras;
        for (int i = 0; i < 2; ++i) {
            Entity cara = documento[lineas[pareja.lineas[0]]];
            cara.id = {};
            cara.shape = FormaDe(pareja.caras[i]);
            caras[i] = documento.add(cara);
            sobran.push_back(lineas[pareja.lineas[i]]);
        }
        EnlazaCarasMuro(documento, caras[0], caras[1]);
    }
    for (const Id id : sobran)
        documento.remove(id);
    paso.commit();
    AplicaElementosActivos(dibujo);
}

bool libre(const Document &documento, Id id) {
    const EntityPtr entidad = documento.find(id);
    return entidad && (entidad->as<Line>() || entidad->as<Arc>()) && !EntidadEnlazada(documento, *entidad);
}

void convierteSeleccionEnMuros(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    std::vector<Id> lineas;
    std::vector<Cara> caras;
    for (const Id id : SeleccionaEntidades(*dibujo.MotorDibujo))
        if (libre(documento, id) && !EsCaraMuro(documento[id])) {
            lineas.push_back(id);
            caras.push_back(*CaraDe(documento[id].shape));
        }
    convierte(dibujo, EmparejaCaras(caras, ajustes.GruesoParticion), lineas);
}

// Whatever their direction and distance.
std::optional<Pareja> pareja(const Document &documento, Id primera, Id segunda) {
    if (primera == segunda || !libre(documento, segunda)) return {};
    Pareja dos{{*CaraDe(documento[primera].shape), *CaraDe(documento[segunda].shape)}, {0, 1}};
    auto &[a, b] = dos.caras;
    if (!a.radio != !b.radio) return {};
    if (!a.radio && dot(a.end - a.start, b.end - b.start) < 0) std::swap(b.start, b.end);
    return dos;
}

void diPorQueNo(const Entity &elegida) {
    const bool entera = elegida.as<Polyline>() || elegida.as<Rectangle>();
    FIni->AnadeHistorial(entera ? textos::AntesDescomponga : textos::NoSonPareja);
}

void pideDos(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    Filter filtro = SelectionPrompt::unlocked();
    filtro.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle};
    const auto primera = PideEntidad(vista, textos::IndiquePrimeraLineaOArco, filtro);
    if (!primera) return;
    if (!libre(documento, primera->id)) return diPorQueNo(documento[primera->id]);
    const bool arco = documento[primera->id].as<Arc>();
    const auto segunda = PideSegundaEntidad(dibujo, primera->id,
                                            {.prompt = arco ? textos::IndiqueSegundoArco : textos::IndiqueSegundaLinea,
                                             .filter = filtro,
                                             .preview = [&](const Picked &aqui) {
                                                 std::vector<Entity> muro;
                                                 if (const auto dos = pareja(documento, primera->id, aqui.id))
                                                     for (const Cara &cara : dos->caras)
                                                         muro.push_back({.shape = FormaDe(cara)});
                                                 return muro;
                                             }});
    const auto dos = segunda ? pareja(documento, primera->id, segunda->id) : std::nullopt;
    if (dos)
        convierte(dibujo, std::array{*dos}, std::array{primera->id, segunda->id});
    else if (segunda && segunda->id != primera->id) // a click on the first one lets go of it
        diPorQueNo(documento[segunda->id]);
}

void lineasAParticion(TForm1 &dibujo) {
    if (!dibujo.MotorDibujo->grips().empty()) return convierteSeleccionEnMuros(dibujo);
    while (dibujo.sigue())
        pideDos(dibujo);
}

} // namespace

void RegistraLineasAParticion(Registro &registro) {
    registro.orden(comando::LineasAParticion, lineasAParticion);
}
