// INSERT: blocks hang on the pointer as they will lie, as often as the user likes.
#include "ordenes_anotacion.h"

#include "ajustes.h"
#include "bloques.h"
#include "bloques/dialogo_insercion.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "colocacion.h"
#include "comandos.h"
#include "document/editing.h"
#include "registro.h"
#include "segnales.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

Insercion ultima; // as the user left it
Id editada;       // the insert that was double-clicked

// With the fields that its block has, as they begin. Those of title blocks stand on the sheet.
Insert conCampos(const Document &documento, Insert insercion) {
    const Block &bloque = documento.blocks()[insercion.block];
    const Transform lugar = insertTransform(insercion, bloque.base);
    std::vector<Attribute> campos;
    for (const EntityPtr &dentro : documento.entities(bloque.space))
        if (const auto *campo = dentro->as<AttributeDefinition>();
            campo && !dentro->properties().has(etiqueta::EnCajetin)) {
            campos.push_back(*campo->attribute);
            campos.back().text = *transformed(Entity{.shape = campo->attribute->text}, lugar).as<Text>();
        }
    insercion.attributes = std::move(campos);
    return insercion;
}

// The insert is shown with its scale or rotation while the user picks that. False: he ends it.
bool pideValor(DrawingView &vista, Insert &insercion, double Insert::*cual, const QString &indicacion) {
    const bool esGiro = cual == &Insert::rotation;
    const Point base = insercion.position;
    const auto con = [&](double valor) {
        Insert otra = insercion;
        otra.*cual = esGiro || valor != 0 ? valor : 1; // with the scale 0 nothing is left
        return conCampos(vista.document(), otra);
    };
    const auto muestra = [&](Point aqui) { return con(esGiro ? angle(base, aqui) : distance(base, aqui)); };
    const PointPrompt pregunta{.prompt = indicacion, .from = base, .preview = muestra};
    const auto valor = esGiro ? vista.askAngle(pregunta) : vista.askNumber(pregunta);
    if (valor) insercion = con(*valor);
    return valor.has_value();
}

// Values that the dialog leaves open are picked. None: the user ends it.
std::optional<Insert> pideInsercion(TForm1 &dibujo, BlockId bloque, const Insercion &valores, Mano &mano) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto [escalaX, escalaY] = valores.escalas.value_or(std::pair(1.0, 1.0));
    const auto en = [&, x = escalaX, y = escalaY](Point punto) {
        const Placement lugar = valores.autorrotacion ? Arrimado(vista, punto, mano) : EnMano(punto, mano);
        return Insert{bloque, lugar.at, x * lugar.xScale, y * lugar.yScale, lugar.rotation};
    };
    std::optional<Point> punto;
    if (valores.punto)
        punto = Point{(*valores.punto)[0], (*valores.punto)[1], (*valores.punto)[2]};
    else
        punto = PideLugar(
            dibujo,
            {.indicacion = textos::IndiquePunto,
             .muestra = [&](Point aqui) { return Dibujo{.nuevo = Shown(conCampos(dibujo.documento(), en(aqui)))}; },
             .giro = valores.rotacion.value_or(0),
             .conHV = true},
            mano);
    if (!punto) return {};
    Insert nueva = en(*punto);
    if (!valores.escalas && !(pideValor(vista, nueva, &Insert::xScale, Traduce("Escala X: ")) &&
                              pideValor(vista, nueva, &Insert::yScale, Traduce("Escala Y: "))))
        return {};
    if (!valores.rotacion && !pideValor(vista, nueva, &Insert::rotation, Traduce("Rotación: "))) return {};
    return conCampos(dibujo.documento(), nueva);
}

// The dialog offers the same block next, with its scales. False: it is no block of the user's.
bool captaInsercion(const Document &documento, Id id) {
    const auto *insercion = documento[id].as<Insert>();
    if (!insercion || EsCarpinteria(ClaseDe(documento, documento[id]))) return false;
    const QString &nombre = documento.blocks()[insercion->block].name;
    if (!EsBloqueUsuario(nombre)) return false;
    ultima.bloque = nombre;
    if (ultima.escalas) ultima.escalas = {insercion->xScale, insercion->yScale}; // else they are picked
    return true;
}

void abreColocaBloque(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const Id clicada = std::exchange(editada, {});
    switch (PideInsercion(dibujo, ultima, bool(clicada))) {
    case RespuestaInsercion::Cancela:
        return;
    case RespuestaInsercion::ConvierteEnUnico:
        dibujo.MotorDibujo->setGrips({clicada});
        return dibujo.boton(comando::BloqueUnico);
    case RespuestaInsercion::Inserta:
        break;
    }
    // A block from a file comes into the drawing with its first insert.
    std::optional<Undo> primera(std::in_place, documento);
    const BlockId bloque = TraeBloque(documento, ultima);
    ultima.fichero.clear();
    if (!bloque) return;
    distanciaAlMuro = ultima.distancia;
    incrementoGiro = ultima.rotacion.value_or(0);
    Mano &mano = EmpiezaColocacion();
    mano.giro = ultima.rotacion.value_or(0);
    const bool todoDado = ultima.punto && ultima.escalas && ultima.rotacion;
    while (const auto nueva = pideInsercion(dibujo, bloque, ultima, mano)) {
        Undo paso(documento);
        const Id id = documento.add(*nueva);
        if (ultima.descompone) {
            editing::explode(documento, id);
            ActualizaSegnales(documento);
        }
        paso.commit();
        if (primera) primera->commit();
        primera.reset();
        if (todoDado || !dibujo.sigue()) return;
    }
    // Without any insert the block goes again, but not the layer and colours that were chosen meanwhile.
    const Current elegidos = documento.current();
    primera.reset();
    documento.setCurrent(elegidos);
}

} // namespace

void RegistraInsercionBloques(Registro &registro) {
    registro.orden(comando::Inserta, abreColocaBloque, {.deshace = false});
    registro.sinDibujo("RecuperaCarpetaBloques", [] { ajustes.DirectorioBloques.clear(); }, {.modo = Rasgos::Directo});
    registro.propiedadesCaptadas += [](TForm1 &dibujo, Id id) { captaInsercion(dibujo.documento(), id); };
    registro.dibujaOtro([](TForm1 &dibujo, Id id) {
        const Document &documento = dibujo.documento();
        if (!captaInsercion(documento, id)) return false;
        if (!documento.layers()[documento[id].layer].locked) editada = id;
        dibujo.boton(comando::Inserta);
        return true;
    });
}
