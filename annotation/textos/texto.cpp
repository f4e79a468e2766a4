// The command TEXTO, and what a double click on a text does.
#include "ordenes_anotacion.h"

#include "comandos.h"
#include "pide_datos.h"
#include "propiedades/textos_barra.h"
#include "propiedades/textos_nuevos.h"
#include "registro.h"
#include "texto_entidad.h"
#include "textos/coloca_textos.h"
#include "textos/dialogo_textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// One set for all drawings, kept between two runs of the command.
AjustesTexto ultimos; // as the user left them
// Set by the editor function just before it starts the command, and emptied by abreColocaTexto as
// soon as it is read.
Id editado;           // the text that was double-clicked

// Only what the text bar also holds is replaced; the wording, the number, the mode and the lines
// stay as they are.
void leeBarraTextos(const Document &documento, AjustesTexto &valores) {
    valores.formato = TextoNuevo(documento);
    valores.interlineado = textosNuevos.interlineado;
    valores.zona = textosNuevos.borradoZona;
    valores.cajetin = textosNuevos.cajetin;
    valores.autorrotacion = textosNuevos.autorrotacion;
}

void guardaEnBarraTextos(Document &documento, const AjustesTexto &valores) {
    const Text &formato = valores.formato;
    PonTextosNuevos(documento, {.altura = formato.height,
                                .anchura = formato.widthFactor,
                                .interlineado = valores.interlineado,
                                .horizontal = formato.horizontal,
                                .vertical = formato.vertical});
    // Holds to the end of the function, so that the change of the current style is no step to
    // undo.
    const WithoutUndo callado(documento);
    documento.changeCurrent([&](Current &actual) { actual.textStyle = formato.style; });
    textosNuevos.borradoZona = valores.zona;
    textosNuevos.cajetin = valores.cajetin;
    textosNuevos.autorrotacion = valores.autorrotacion;
}

// After Coloca the settings are stored, but the caller still has to place the texts, unless
// acabado says otherwise.
enum class Respuesta { Cancela, Modifica, Coloca };

// The dialog works on a copy, so cancelling leaves valores alone, except for what a round of
// hanging texts has already stored.
Respuesta pide(TForm1 &dibujo, AjustesTexto &valores, bool editando = false) {
    AjustesTexto nuevos = valores;
    const auto guarda = [&] {
        guardaEnBarraTextos(dibujo.documento(), nuevos);
        valores = nuevos;
    };
    TFColocaTexto dialogo(dibujo, nuevos, editando);
    // The settings are stored before the placing, so that the bar agrees with the texts while they
    // are placed. Afterwards the bar is read back and valores gets the number that ColocaTextos
    // has moved on, which a later cancel therefore keeps.
    dialogo.cuelga = [&] {
        guarda();
        const EligeEnDibujo fuera(dialogo);
        ColocaTextos(dibujo, nuevos);
        leeBarraTextos(dibujo.documento(), nuevos); // the user may have changed it meanwhile
        valores = nuevos;
    };
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return Respuesta::Cancela;
    // An edit doesn't reach the text bar: the format of the edited text is not taken over for new
    // ones.
    if (dialogo.modifica()) return valores = nuevos, Respuesta::Modifica;
    guarda();
    return Respuesta::Coloca;
}

// The whole Text is replaced, position and rotation included; they survive because edita filled
// the format from this same text. The string is set after that assignment, which would overwrite
// it.
void modifica(Document &documento, Id id, const AjustesTexto &valores) {
    Undo paso(documento);
    documento.change(id, [&](Entity &entidad) {
        *entidad.as<Text>() = valores.formato;
        entidad.as<Text>()->string = valores.texto;
        PonEnCajetin(entidad, valores.cajetin);
    });
    // Done after the change, so that it works on the new text, and within the same undo step.
    ActualizaZonaBorradoTexto(documento, id, valores.zona);
    paso.commit();
}

// Typed anew in its place, in the format that the dialog gives it.
void modificaParrafo(TForm1 &dibujo, Id id, const AjustesTexto &valores) {
    // The new format and the typing that follows make one step.
    Undo paso(dibujo.documento());
    dibujo.documento().change(id, [&](Entity &entidad) {
        auto &parrafo = *entidad.as<MultilineText>();
        const QString antes = parrafo.text.string;
        parrafo.text = valores.formato;
        parrafo.text.string = antes;
        // 0 means that no button was down: a paragraph with a spacing of 1.2 shows none and keeps
        // its 1.2.
        if (valores.interlineado > 0) parrafo.lineSpacing = static_cast<float>(valores.interlineado);
    });
    tools::editText(*dibujo.MotorDibujo, id);
    paso.commit();
}

// False: the user wants new texts in place of the one that he has clicked.
bool edita(TForm1 &dibujo, const Entity &entidad) {
    // Starts from the last settings and puts the clicked text's own values over them; ultimos
    // itself changes only if new texts are wanted.
    AjustesTexto valores = ultimos;
    valores.formato = *TextoDe(entidad);
    valores.zona = entidad.properties().has(etiqueta::ZonaBorrado);
    valores.cajetin = entidad.properties().has(etiqueta::EnCajetin);
    const auto *parrafo = entidad.as<MultilineText>();
    valores.modo = parrafo ? ModoTexto::MultilineaDirecta : ModoTexto::Colgado;
    if (parrafo) valores.interlineado = parrafo->lineSpacing;
    if (!parrafo) valores.texto = valores.formato.string;
    // A paragraph is opened without "Modificar". For it, leaving the mode on direct lines means
    // editing it, and any other mode means new texts.
    const Respuesta respuesta = pide(dibujo, valores, !parrafo);
    if (respuesta == Respuesta::Cancela) return true;
    if (respuesta == Respuesta::Modifica) return modifica(dibujo.documento(), entidad.id, valores), true;
    if (parrafo && valores.modo == ModoTexto::MultilineaDirecta)
        return modificaParrafo(dibujo, entidad.id, valores), true;
    ultimos = valores;
    return false;
}

// Whether nothing is left to place. Texts that hang on the pointer were placed from the dialog; on an arc or in a
// rectangle an empty text makes nothing.
bool acabado(const AjustesTexto &valores) {
    if (valores.modo == ModoTexto::EnArco) return valores.texto.trimmed().isEmpty();
    // Blank lines after the first don't matter, just as in Lineas, where an empty first line gives
    // no texts.
    if (valores.modo == ModoTexto::Memo) return valores.memo.value(0).trimmed().isEmpty();
    return valores.modo == ModoTexto::Colgado;
}

// Only the string can be changed; a cancelled or blank answer leaves the text on the arc as it is.
void editaArco(Document &documento, Id id) {
    const auto nuevo = PideTexto(Traduce("Texto"), {}, documento[id].as<ArcText>()->string);
    if (nuevo && !nuevo->trimmed().isEmpty())
        documento.change(id, [&](Entity &entidad) { entidad.as<ArcText>()->string = *nuevo; });
}

void abreColocaTexto(TForm1 &dibujo) {
    // exchange empties editado, so the double click counts once and the next run of the command
    // opens the dialog for new texts.
    if (const EntityPtr entidad = dibujo.documento().find(std::exchange(editado, {}))) {
        if (entidad->kind() == Kind::ArcText) return editaArco(dibujo.documento(), entidad->id);
        if (edita(dibujo, *entidad) || acabado(ultimos)) return;
        // The dialog has already been answered in edita, so these are placed at once; the loop
        // below then opens it again for more.
        ColocaTextos(dibujo, ultimos);
    }
    // A text left waiting in the bar is taken over once and becomes the wording in the dialog.
    if (!textosNuevos.pendiente.isEmpty()) ultimos.texto = std::exchange(textosNuevos.pendiente, {});
    // Dialog and placing take turns until the user cancels or nothing is left to place. The bar is
    // read each time, since it may have changed during the placing.
    while (dibujo.sigue()) {
        leeBarraTextos(dibujo.documento(), ultimos);
        if (pide(dibujo, ultimos) == Respuesta::Cancela || acabado(ultimos)) return;
        ColocaTextos(dibujo, ultimos);
    }
}

} // namespace

void RegistraTextos(Registro &registro) {
    registro.orden(comando::Texto, abreColocaTexto);
    registro.editor([](TForm1 &dibujo, Id id) {
        const Entity &entidad = dibujo.documento()[id];
        if (!TextoDe(entidad) && entidad.kind() != Kind::ArcText) return false;
        // Has to come before the command is started, which reads it. False above means that the
        // entity is neither a text nor a text on an arc.
        editado = id;
        dibujo.boton(comando::Texto);
        return true;
    });
}
