#include "texto_colgado.h"

#include "comandos.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "propiedades/textos_barra.h"
#include "propiedades/textos_nuevos.h"
#include "render/fonts.h"
#include "texto_entidad.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

Text textoEn(const DrawingView &vista, Point punto, const QString &cadena, Mano &mano) {
    const Document &documento = vista.document();
    const Placement lugar = textosNuevos.autorrotacion ? Arrimado(vista, punto, mano) : EnMano(punto, mano);
    Text texto = TextoNuevo(documento);
    texto.string = cadena;
    texto.position = lugar.at;
    texto.rotation = lugar.rotation;
    const std::vector<Id> debajo = vista.at(punto, {.kinds = {Kind::Text}});
    if (debajo.empty() || vista.typed()) return texto; // a typed point is meant
    return BajoOtro(documento, texto, *documento[debajo.front()].as<Text>(), textosNuevos.interlineado);
}

std::vector<Entity> conSuZona(const Document &documento, const Text &texto) {
    Polyline zona = curves::ring(fonts::corners(documento, texto));
    zona.fill = RellenoZonaBorrado();
    return {{.shape = zona}, {.shape = texto}};
}

} // namespace

Id ColocaTexto(TForm1 &dibujo, const std::function<QString()> &cadena, Mano &mano) {
    Document &documento = dibujo.documento();
    const DrawingView &vista = *dibujo.MotorDibujo;
    const auto muestra = [&](Point aqui) {
        const Text texto = textoEn(vista, aqui, cadena(), mano);
        return Dibujo{.nuevo = textosNuevos.borradoZona ? conSuZona(documento, texto)
                                                        : std::vector<Entity>{{.shape = texto}}};
    };
    const auto edita = [&] {
        if (FIni->ejecutor.comandoActual() == comando::Texto) return; // its dialog comes back by itself
        textosNuevos.pendiente = cadena();
        dibujo.boton(comando::Texto);
    };
    const auto punto = PideLugar(dibujo,
                                 {.indicacion = textos::IndicarPuntoInsercionTexto,
                                  .muestra = muestra,
                                  .edita = edita,
                                  .snaps = SnapNone,
                                  .conHV = true},
                                 mano);
    if (!punto) return {};
    Undo paso(documento);
    const Id id = AnadeTexto(documento, textoEn(vista, *punto, cadena(), mano), textosNuevos.borradoZona);
    paso.commit();
    return id;
}

Id AnadeTexto(Document &documento, Shape texto, bool conZona) {
    const Id id = documento.add(std::move(texto));
    const bool enHoja = documento.activeLayout() != documento.layouts().at(0).id;
    if (textosNuevos.cajetin && enHoja) documento.change(id, [](Entity &nuevo) { PonEnCajetin(nuevo, true); });
    if (conZona) ActualizaZonaBorradoTexto(documento, id, true);
    return id;
}
