// Applies a plan of the sheet to the drawing.
#include "marco.h"

#include "caras_muro.h"
#include "presentaciones/presentaciones.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// What is there keeps its handle and look. True: it is new.
bool pon(Document &documento, SpaceId espacio, Id &id, const Shape &forma) {
    const EntityPtr hay = documento.find(id);
    if (!hay) id = documento.add(forma, espacio);
    if (hay && !(hay->shape == forma)) documento.change(id, [&](Entity &entidad) { entidad.shape = forma; });
    return !hay;
}

void quita(Document &documento, Id &id) {
    documento.remove(std::exchange(id, {}));
}

void llevaCampos(Document &documento, SpaceId espacio, const Transform &por) {
    for (const Id id : documento.all({.tags = {etiqueta::EnCajetin}}, espacio)) {
        documento.change(id, [&](Entity &texto) { texto = transformed(texto, por); });
        if (documento[id].properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
    }
}

Text enHoja(const Document &documento, const Insert &cajetin, const Campo &campo) {
    const Transform sitio = placement(cajetin, documento.blocks()[cajetin.block].base);
    return std::get<Text>(transformed(Entity{.shape = campo.texto}, sitio).shape);
}

// The texts of a title block by their fields. Older drawings don't tell which it is: the one where it stands.
std::map<QString, Id> textosDe(const Document &documento, SpaceId espacio, const Insert &cajetin) {
    std::map<QString, Id> textos;
    const std::vector<Campo> campos = CamposDe(documento, cajetin.block);
    for (const Id id : documento.all({.kinds = {Kind::Text}, .tags = {etiqueta::EnCajetin}}, espacio)) {
        const Entity &texto = documento[id];
        if (const Property *nombre = texto.properties().find(etiqueta::DeCampo)) {
            textos.emplace(nombre->text(), id);
            continue;
        }
        for (const Campo &campo : campos)
            if (const Text sitio = enHoja(documento, cajetin, campo);
                distance(texto.as<Text>()->position, sitio.position) < sitio.height)
                textos.emplace(campo.nombre, id);
    }
    return textos;
}

// In their block they wait as attributes, which no insert shows.
void escondeCampos(Document &documento, BlockId bloque) {
    int cuantos = 0;
    for (const Id id : documento.ids(documento.blocks()[bloque].space)) {
        if (!documento[id].properties().has(etiqueta::EnCajetin)) continue;
        ++cuantos;
        const Text *texto = documento[id].as<Text>();
        if (!texto) continue;
        const Attribute atributo{.tag = QString("CAMPO%1").arg(cuantos), .prompt = texto->string, .text = *texto};
        documento.change(id, [&](Entity &entidad) { entidad.shape = AttributeDefinition{atributo}; });
    }
}

// The texts that the user fills stand in the layout, beside the title block, each in the field of its name. `antes`:
// the block where they stand now, none when it is the same. What the new one has no field for goes, when it is
// remembered.
void ponCampos(Document &documento, SpaceId espacio, const Insert *antes, const Insert &cajetin,
               const Escritos &escritos) {
    std::map<QString, Id> textos = textosDe(documento, espacio, antes ? *antes : cajetin);
    for (const Campo &campo : CamposDe(documento, cajetin.block)) {
        const auto hay = textos.extract(campo.nombre);
        Text texto = enHoja(documento, cajetin, campo);
        if (!hay.empty()) {
            const Text &suyo = *documento[hay.mapped()].as<Text>();
            if (antes)
                texto.string = suyo.string;
            else
                texto = suyo;
        }
        if (const auto escrito = escritos.find(campo.nombre); escrito != escritos.end())
            texto.string = escrito->second.isEmpty() ? campo.texto.string : escrito->second;
        const Id id = hay.empty() ? documento.add(texto, espacio) : hay.mapped();
        documento.change(id, [&](Entity &entidad) {
            entidad.shape = texto;
            entidad.editProperties([&](Properties &p) {
                p.set({etiqueta::EnCajetin, Property::Int16, 1});
                p.set({etiqueta::DeCampo, Property::Text, campo.nombre});
            });
        });
    }
    for (const auto &[nombre, id] : textos)
        if (escritos.contains(nombre) || documento[id].as<Text>()->string == nombre) documento.remove(id);
}

// Those that nobody has filled.
void quitaCampos(Document &documento, SpaceId espacio, const Insert &cajetin) {
    const std::map<QString, Id> textos = textosDe(documento, espacio, cajetin);
    for (const Campo &campo : CamposDe(documento, cajetin.block))
        if (const auto texto = textos.find(campo.nombre); texto != textos.end())
            if (documento[texto->second].as<Text>()->string == campo.texto.string) documento.remove(texto->second);
}

// The model's title block goes with the print window, and what is written in it too.
void ponCamposModelo(Document &documento, const Insert &cajetin, const Escritos &escritos, std::vector<Id> &puestos) {
    for (const Id id : std::exchange(puestos, {}))
        documento.remove(id);
    for (const Campo &campo : CamposDe(documento, cajetin.block))
        if (const auto escrito = escritos.find(campo.nombre); escrito != escritos.end() && !escrito->second.isEmpty()) {
            Text texto = enHoja(documento, cajetin, campo);
            texto.string = escrito->second;
            puestos.push_back(documento.add(texto, documento.model()));
        }
}

bool ponCajetin(Document &documento, SpaceId espacio, Puestos &puestos, Insert nuevo, const Escritos &escritos) {
    const EntityPtr hay = documento.find(puestos.cajetin);
    const Insert *antes = hay ? hay->as<Insert>() : nullptr;
    const bool mismo = antes && antes->block == nuevo.block;
    escondeCampos(documento, nuevo.block);
    if (mismo) {
        const Point base = documento.blocks()[nuevo.block].base;
        const Transform por = placement(nuevo, base) * placement(*antes, base).inverse();
        nuevo.attributes = antes->attributes;
        if (!(nuevo == *antes)) {
            nuevo.attributes = transformed(*hay, por).as<Insert>()->attributes;
            if (espacio != documento.model()) llevaCampos(documento, espacio, por);
        }
    }
    if (espacio == documento.model())
        ponCamposModelo(documento, nuevo, escritos, puestos.campos);
    else
        ponCampos(documento, espacio, mismo ? nullptr : antes ? antes : &nuevo, nuevo, escritos);
    return pon(documento, espacio, puestos.cajetin, nuevo);
}

void quitaCajetin(Document &documento, SpaceId espacio, Puestos &puestos) {
    const EntityPtr hay = documento.find(puestos.cajetin);
    const Insert *cajetin = hay ? hay->as<Insert>() : nullptr;
    if (cajetin && espacio != documento.model()) quitaCampos(documento, espacio, *cajetin);
    for (const Id id : std::exchange(puestos.campos, {}))
        documento.remove(id);
    quita(documento, puestos.cajetin);
}

} // namespace

std::vector<Campo> CamposDe(const Document &documento, BlockId bloque) {
    std::vector<Campo> campos;
    std::map<QString, int> veces;
    for (const EntityPtr &campo : documento.entities(documento.blocks()[bloque].space)) {
        if (!campo->properties().has(etiqueta::EnCajetin)) continue;
        const auto *atributo = campo->as<AttributeDefinition>();
        const Text *texto = atributo ? &atributo->attribute->text : campo->as<Text>();
        if (!texto) continue;
        const int vez = ++veces[texto->string];
        campos.push_back({vez == 1 ? texto->string : QString("%1 (%2)").arg(texto->string).arg(vez), *texto});
    }
    return campos;
}

void LeeEscritos(const Document &documento, LayoutId id, Escritos &escritos) {
    const EntityPtr puesto = documento.find(LeePuestos(documento, id).cajetin);
    const Insert *cajetin = puesto ? puesto->as<Insert>() : nullptr;
    if (!cajetin) return;
    const std::map<QString, Id> textos = textosDe(documento, documento.layouts()[id].space, *cajetin);
    for (const Campo &campo : CamposDe(documento, cajetin->block))
        if (const auto texto = textos.find(campo.nombre); texto != textos.end()) {
            const QString &escrito = documento[texto->second].as<Text>()->string;
            if (escrito == campo.texto.string)
                escritos.erase(campo.nombre);
            else
                escritos[campo.nombre] = escrito;
        }
}

Puestos LeePuestos(const Document &documento, LayoutId id) {
    const Layout &presentacion = documento.layouts()[id];
    const auto puesto = [&](const QString &etiqueta) {
        const Property *item = presentacion.properties.find(etiqueta);
        const EntityPtr entidad = item ? documento.find(item->handle()) : nullptr;
        return entidad && documento.spaceOf(entidad->id) == presentacion.space ? entidad->id : Id{};
    };
    if (documento.layouts().position(id) == 0) return {};
    return {puesto(etiqueta::Margen), puesto(etiqueta::Cajetin)};
}

void AplicaPlano(Document &documento, LayoutId id, const Plano &plano, Puestos &puestos) {
    const Layout &presentacion = documento.layouts()[id];
    const SpaceId espacio = presentacion.space;
    const Transform alDibujo = Transform::rotate({}, -plano.papel.rotation);
    bool nuevo = false;
    if (plano.marco.empty())
        quita(documento, puestos.marco);
    else
        nuevo = pon(documento, espacio, puestos.marco,
                    Rectangle{alDibujo(plano.marco.min), plano.marco.width(), plano.marco.height(),
                              plano.papel.rotation ? -plano.papel.rotation : 0});
    if (plano.cajetin && plano.cajetin->block) {
        Insert cajetin = *plano.cajetin;
        cajetin.position = alDibujo(cajetin.position);
        cajetin.rotation -= plano.papel.rotation;
        nuevo |= ponCajetin(documento, espacio, puestos, cajetin, plano.escritos);
    } else {
        quitaCajetin(documento, espacio, puestos);
    }
    if (nuevo && puestos.marco) documento.bringToFront(puestos.marco);

    PrintSettings papel = plano.papel;
    if (!plano.comoEsta) { // the rest of a sheet is its frame
        papel.frame = puestos.campos;
        for (const Id parte : {puestos.marco, puestos.cajetin})
            if (parte) papel.frame.push_back(parte);
        if (espacio != documento.model())
            std::ranges::copy(documento.all({.tags = {etiqueta::EnCajetin}}, espacio), std::back_inserter(papel.frame));
    }
    if (!(presentacion.print == papel)) documento.change(id, [&](Layout &l) { l.print = papel; });
}

void QuitaMarco(Document &documento, Puestos &puestos) {
    quita(documento, puestos.marco);
    quita(documento, puestos.cajetin);
    for (const Id id : std::exchange(puestos.campos, {}))
        documento.remove(id);
}
