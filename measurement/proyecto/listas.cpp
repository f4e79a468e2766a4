/*
 * Describes the lists on the screen: which query fills each one, its columns, and the functions
 * that add, change and delete its rows. The constructor of Listas gives each description to a
 * Registros object and hangs the detail lists on their masters, whose current row then says what
 * the detail shows. A typed value goes to the list's `cambia`, which as a rule reads the whole row
 * again, puts the one field into it and saves it by the rules of its table inside EnTransaccion.
 * Questions to the user come before that, as nothing may wait inside. Listas::enPagina decides
 * which lists are read at once and which wait.
 */
#include "listas.h"

#include "arbol.h"
#include "calidades.h"
#include "cambios.h"
#include "consultas.h"
#include "partidas.h"
#include "recintos_tipo.h"
#include "traduccion.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto, general = Lado::General;
constexpr bool fija = false; // the user can't change it

// What the short titles mean
constexpr std::pair<const char *, const char *> ayudas[] = {
    {"Ref.", "Referencia: de qué es. Su calidad dice qué partidas lleva"},
    {"Calidad", "Las partidas de las que se compone, y cómo se mide cada una"},
    {"Hu.", "Se descuentan los huecos desde esta superficie. Sin Hu. ni %Hu. no se descuenta ninguno"},
    {"%Hu.", "Qué parte de cada hueco se descuenta. Vacío: entero"},
    {"Tx.", "Texto completo de la partida"},
    {"Inf.", "A qué altura del suelo empieza lo que se mide"},
    {"Aux.", "Multiplica a las demás medidas: en suelos y techos, la superficie del recinto"},
    {"H.", "Las referencias de esta letra son huecos, que se descuentan de su paramento"}};

// The help is looked up by the title as it stands in the source, before translation, so a title
// changed here must be changed in `ayudas` too. A title without an entry gets an empty help.
Columna columna(const char *field, const char *title, Formato shown = Formato::Texto, bool editable = true) {
    const auto help = std::ranges::find(ayudas, QByteArrayView(title), [](const auto &one) { return one.first; });
    return {field, Traduce(QString::fromUtf8(title)), shown, editable,
            help == std::end(ayudas) ? QString() : Traduce(QString::fromUtf8(help->second))};
}

std::vector<Columna> con(std::vector<Columna> columns, std::vector<Columna> more) {
    columns.insert(columns.end(), more.begin(), more.end());
    return columns;
}
// The measures that faces, qualities, key lines and measurement lines have
std::vector<Columna> medidas(bool editable = true) {
    return {columna("Lo", "Long.", Formato::Longitud, editable), columna("La", "Lat.", Formato::Longitud, editable),
            columna("Al", "Al.", Formato::Longitud, editable), columna("Ax", "Aux.", Formato::Numero, editable)};
}

template <class Fila>
Fila filaCon(const Valores &values) {
    // What PonCampo answers isn't looked at: a value for which the row has no field doesn't stop
    // the others.
    Fila row;
    for (auto value = values.begin(); value != values.end(); ++value)
        PonCampo(row, value.key(), value.value());
    return row;
}

// The key of a new row; 0: it could not be written.
qint64 creaFila(Base &base, const std::function<qint64()> &write) {
    // When the transaction fails the row is taken back, though `id` may already hold its number;
    // that is why 0 is given then.
    qint64 id = 0;
    return EnTransaccion(base, [&] { id = write(); }) ? id : 0;
}

// The rows of a list are those of one table. `parent` is the field that names what a new one hangs on, if anything;
// `save` writes one by its rules.
template <class Fila>
Lista editable(Lista list, const char *parent, auto save) {
    // The parent is put in after the typed values, so it wins over a value of the same name. With
    // `parent` null, as for buildings, `padre` isn't used.
    list.crea = [=](Base &base, qint64 padre, const Valores &values) {
        Fila row = filaCon<Fila>(values);
        if (parent) PonCampo(row, parent, padre);
        return creaFila(base, [&] { return save(base, row); });
    };
    // The row is read anew, so that saving it whole doesn't write old values back into its other
    // fields. If the row is gone or has no such field, the result is false and no transaction is
    // begun.
    list.cambia = [=, lado = list.lado](Base &base, qint64 id, const char *field, const QVariant &value) {
        std::optional<Fila> row = Lee<Fila>(base, lado, id);
        return row && PonCampo(*row, field, value) && EnTransaccion(base, [&] { save(base, *row); });
    };
    list.borra = [lado = list.lado](Base &base, qint64 id) {
        return EnTransaccion(base, [&] { Borra<Fila>(base, lado, id); });
    };
    return list;
}
template <class Fila>
Lista editable(const Lista &list, const char *parent = nullptr) { // there are no rules
    // Escribe takes the place of `save`. The two templates differ by their number of arguments, so
    // a list with rules of its own must pass all three.
    return editable<Fila>(list, parent,
                          [lado = list.lado](Base &base, const Fila &row) { return Escribe(base, lado, row); });
}

// Others find these rows by their code: there can't be two.
auto unico(Lado lado, const char *campo, const char *busca) {
    // An empty text means no objection. Other fields and blank codes pass without a search. A row
    // may keep its own code: if "A1" belongs to row 8, typing it in row 5 is refused, but typing
    // it in row 8 isn't. The two pointers are kept in the function, so they must be literals or
    // live as long.
    return [=](Base &base, qint64 id, const char *field, const QVariant &value) {
        const QString code = value.toString().trimmed();
        if (QByteArrayView(field) != campo || code.isEmpty()) return QString();
        const qint64 other = Dato<qint64>(base, lado, busca, code);
        return other && other != id ? Traduce("Ya existe este código") : QString();
    };
}

Lista edificios() {
    Lista list{"T_Edificios", proyecto, sql::T_Edificios};
    list.columnas = {columna("TextoCorto", "Edificio"), columna("Unidades", "Ud.", Formato::Entero),
                     columna("Texto", "Descripcion"), columna("Presup", "", Formato::Presupuesto, fija)};
    // New buildings hang on nothing, so there is no parent field. The budget column is only shown;
    // it has no place among the typed values.
    return editable<Edificio>(list, nullptr, GuardaEdificio);
}

Lista plantas() {
    Lista list{"T_Plantas", proyecto, sql::T_Plantas};
    list.columnas = {columna("TextoCorto", "Planta"), columna("Unidades", "Ud.", Formato::Entero),
                     columna("Al", "Al.", Formato::Longitud), columna("Texto", "Descripcion"),
                     columna("Presup", "", Formato::Presupuesto, fija)};
    // "IdEdificio" is the field that gets the number of the building on which the new floor hangs.
    // Rooms and faces below do the same with "IdPlanta" and "IdRecinto".
    return editable<Planta>(list, "IdEdificio", GuardaPlanta);
}

Lista recintos() {
    Lista list{"T_Recintos", proyecto, sql::T_Recintos};
    list.columnas = {columna("TextoCorto", "Recinto"),
                     columna("Unidades", "Ud.", Formato::Entero),
                     columna("Superficie", "Superf.", Formato::Numero),
                     columna("Al", "Al.", Formato::Longitud),
                     columna("Texto", "Descripcion"),
                     columna("Presup", "", Formato::Presupuesto, fija)};
    return editable<Recinto>(list, "IdPlanta", GuardaRecinto);
}

Lista paramentos() {
    Lista list{"T_Paramentos", proyecto, sql::T_Paramentos};
    list.columnas = con(con({columna("TextoCorto", "Paramento"), columna("Calidad", "Ref.", Formato::Codigo),
                             columna("Unidades", "Ud.", Formato::Numero)},
                            medidas()),
                        {columna("Texto", "Descripcion"), columna("Presup", "", Formato::Presupuesto, fija)});
    return editable<Paramento>(list, "IdRecinto", GuardaParamento);
}

// One description for the objects of all four levels. They share the row type and the saving rule;
// the query and the field that names the parent tell them apart.
Lista objetos(const char *name, const char *query, const char *parent) {
    Lista list{name, proyecto, query};
    list.columnas = {columna("Unidades", "Ud.", Formato::Numero), columna("Calidad", "Ref.", Formato::Codigo),
                     columna("Texto", "Descripcion"), columna("Presup", "", Formato::Presupuesto, fija)};
    return editable<Objeto>(list, parent, GuardaObjeto);
}

Lista recintosTipo() {
    // The types use the same struct as the rooms of the project, but another side, another saving
    // rule and a quality for each of walls, floor and ceiling. CopiaRecintoTipo makes faces out of
    // these three.
    Lista list{"G_T_Recintos", general, sql::G_T_Recintos};
    list.columnas = {columna("TextoCorto", "Recinto"), columna("Texto", "Descripcion"),
                     columna("CalidadV", "Vertical", Formato::Codigo), columna("CalidadS", "Suelo", Formato::Codigo),
                     columna("CalidadT", "Techo", Formato::Codigo)};
    return editable<Recinto>(list, nullptr, GuardaRecintoTipo);
}

Lista objetosTipo() {
    // The query is the one that the objects of a project's room use; here it runs on the price
    // base.
    Lista list{"G_T_ObjetosRe", general, sql::T_ObjetosRe};
    list.columnas = {columna("Unidades", "Ud.", Formato::Numero), columna("Calidad", "Ref.", Formato::Codigo),
                     columna("Texto", "Descripcion")};
    return editable<Objeto>(list, "IdRecinto", GuardaObjetoTipo);
}

// The letters themselves stand; their texts and what they mean can be changed.
Lista letras(const char *name, Lado lado, const char *query, bool openings) {
    Lista list{name, lado, query};
    list.columnas = {columna("Contenido", "···", Formato::Casilla, fija),
                     columna("Letra", openings ? "Letra" : "Id.", Formato::Codigo, fija)};
    if (openings) list.columnas.push_back(columna("Huecos", "H.", Formato::Casilla));
    list.columnas.push_back(columna("Texto", "Texto"));
    // Without `crea` and `borra` no letter is added or removed. Any field but "Huecos" is written
    // as the text, which holds as long as "Texto" is the only other column that can be edited; a
    // new one needs its own branch here.
    list.cambia = [=](Base &base, qint64 id, const char *field, const QVariant &value) {
        return EnTransaccion(base, [&] {
            if (QByteArrayView(field) == "Huecos")
                Ejecuta(base, lado, sql::PonHuecosLetra, id, value.toBool());
            else
                Ejecuta(base, lado, openings ? sql::PonTextoLetraCalidad : sql::PonTextoLetraClave, id,
                        value.toString());
        });
    };
    return list;
}

// A quality may name a key that only the price base has. What that would overwrite is asked before.
Reemplazo respuestas(Base &base, const QString &clave, const Pregunta &ask) {
    // Nothing to ask when there is nobody to ask, when the key is blank or when the project
    // already has it. Past this point the key is new to the project, so the questions can only be
    // about its items. The empty Reemplazo means that nothing is overwritten.
    if (!ask || clave.trimmed().isEmpty() || ClaveDe(base, proyecto, clave)) return {};
    return PreguntaClave(base, clave, ask).value_or(Reemplazo());
}

// Named like another one it becomes that one, and there is no way back to what it was priced by.
bool seQuiereUnir(Base &base, const Calidad &before, const QString &codigo, const Pregunta &ask) {
    const auto other = Lee<Calidad>(base, proyecto, CalidadDe(base, proyecto, codigo.trimmed()));
    if (!ask || !other || other->IdCalidad == before.IdCalidad) return true;
    if (before.Codigo.isEmpty() || before.Clave.isEmpty() || before.Clave == other->Clave) return true;
    const QString text = Traduce("Lo que es %1 pasa a ser %2, y la calidad %3 se pierde. ¿Seguir?");
    return ask(text.arg(before.Codigo, other->Codigo, before.Clave), false, false) == Respuesta::Si;
}

Lista calidades(const Pregunta &ask) {
    Lista list{"P_T_Calidades", proyecto, sql::T_Calidades};
    list.columnas = con(con({columna("Calidad", "Ref.", Formato::Codigo), columna("Clave", "Calidad", Formato::Codigo),
                             columna("Inferior", "Inf.", Formato::Longitud)},
                            medidas()),
                        {columna("Texto", "Descripcion"), columna("Medicioncalidad", "Medición", Formato::Numero, fija),
                         columna("TotalCalidad", "Presupuesto", Formato::Presupuesto, fija)});
    // `ask` is held by reference, here and in `cambia`: a function that is set later is the one
    // that gets called, and what it refers to must live as long as the list. The parent isn't
    // used, as the letter follows from the code. A row with neither code nor key isn't written and
    // gives 0.
    list.crea = [&ask](Base &base, qint64, const Valores &values) -> qint64 {
        const Calidad row = filaCon<Calidad>(values);
        if (row.Codigo.trimmed().isEmpty() && row.Clave.trimmed().isEmpty()) return 0;
        const Reemplazo answers = respuestas(base, row.Clave, ask);
        return creaFila(base, [&] { return GuardaCalidad(base, row, answers); });
    };
    // The order counts. Joining is asked about while the row still has its old code and key; then
    // the field is put in, so that `respuestas` sees the new key; only then does the transaction
    // begin. A refusal leaves the row as it was and gives false.
    list.cambia = [&ask](Base &base, qint64 id, const char *field, const QVariant &value) {
        std::optional<Calidad> row = Lee<Calidad>(base, proyecto, id);
        if (row && QByteArrayView(field) == "Calidad" && !seQuiereUnir(base, *row, value.toString(), ask)) return false;
        if (!row || !PonCampo(*row, field, value)) return false;
        const Reemplazo answers = QByteArrayView(field) == "Clave" ? respuestas(base, row->Clave, ask) : Reemplazo();
        return EnTransaccion(base, [&] { GuardaCalidad(base, *row, answers); });
    };
    list.borra = [](Base &base, qint64 id) { return EnTransaccion(base, [&] { Borra<Calidad>(base, proyecto, id); }); };
    list.sePuedeBorrar = SePuedeBorrarCalidad;
    return list;
}

// A key without a code begins with the letter that is shown, or else as the last one that was current.
Lista claves(const char *name, Lado lado, const char *query, const QString &actual) {
    Lista list{name, lado, query, {columna("Clave", "Calidad", Formato::Codigo), columna("Texto", "Descripción")}};
    if (lado == proyecto)
        list.columnas = con(list.columnas, {columna("ClaveMedicion", "Medición", Formato::Numero, fija),
                                            columna("ClavePresup", "Presupuesto", Formato::Presupuesto, fija)});
    // This rule serves for changes; `crea` is replaced below. A key whose code is cleared gets the
    // default letter, so number 12 becomes "A12".
    list = editable<Clave>(list, nullptr, [=](Base &base, const Clave &row) { return GuardaClave(base, lado, row); });
    // Here the parent is the row of a letter and isn't stored in the key: it only gives the first
    // letter of a code that is missing. With no letter, or with "#", which marks the keys made for
    // a single item, the last current code is used: "M17" gives M, and "A" stands in when there is
    // none. `actual` is a reference, so its value at the moment of adding counts.
    list.crea = [=, &actual](Base &base, qint64 letra, const Valores &values) {
        QString letter = Dato<QString>(base, lado, sql::LetraDeClave, letra);
        if (letter.isEmpty() || letter == u'#') letter = actual.isEmpty() ? "A" : actual;
        return creaFila(base, [&] { return GuardaClave(base, lado, filaCon<Clave>(values), letter[0]); });
    };
    list.sePuedeBorrar = [=](Base &base, qint64 id) { return SePuedeBorrarClave(base, lado, id); };
    // GuardaClave writes what it gets without looking for the same code elsewhere, so the check is
    // made here.
    list.impide = unico(lado, "Clave", sql::ClavePorCodigo);
    return list;
}

Lista clavesDesc(const char *name, Lado lado) {
    Lista list{name, lado, sql::T_ClavesDesc};
    list.columnas = con({columna("Referencia", "Partida", Formato::Codigo), columna("Unidad", "Um."),
                         columna("TextoResumido", "Descripción"), columna("Texto", "Tx.", Formato::Memo),
                         columna("HuecosTotal", "Hu.", Formato::Numero), columna("HuecosPtje", "%Hu.", Formato::Entero),
                         columna("Inferior", "Inf.", Formato::Longitud), columna("Ud", "Ud.", Formato::Numero)},
                        medidas());
    list = editable<ClaveDesc>(list, "IdClave",
                               [=](Base &base, const ClaveDesc &row) { return GuardaClaveDesc(base, lado, row); });
    // A line is nothing without its item, so none is written until a reference is there. The
    // function of `editable` is copied into the new one before it is replaced.
    list.crea = [line = list.crea](Base &base, qint64 clave, const Valores &values) {
        return values["Referencia"].isNull() ? 0 : line(base, clave, values);
    };
    // Unit and texts are those of the item.
    list.cambia = [lado, line = list.cambia](Base &base, qint64 id, const char *field, const QVariant &value) {
        // An empty line serves to find out whose field it is: if PonCampo accepts it, as with "Ud"
        // or "Lo", the line is changed; if not, as with "Unidad", the item is. A change to the
        // item shows in every other line that names it.
        if (ClaveDesc row; PonCampo(row, field, value)) return line(base, id, field, value);
        std::optional<Partida> item = Lee<Partida>(base, lado, Dato<qint64>(base, lado, sql::PartidaDeLinea, id));
        return item && PonCampo(*item, field, value) && EnTransaccion(base, [&] { GuardaPartida(base, lado, *item); });
    };
    return list;
}

// A budget that is typed changes the second prices. Everything else is a field of the row.
using Ajusta = void (*)(Base &, qint64, Medida);
// Wraps the `cambia` that is there at the time of the call, so it must come after `editable`,
// which would otherwise overwrite it. `Ajusta` is a plain function pointer: a lambda fits only if
// it captures nothing.
void conPresupuesto(Lista &list, Ajusta ajusta) {
    list.cambia = [ajusta, row = list.cambia](Base &base, qint64 id, const char *field, const QVariant &value) {
        if (QByteArrayView(field) != "Ppto2") return row(base, id, field, value);
        Medida wanted;
        tablas::pon(value, wanted);
        return EnTransaccion(base, [&] { ajusta(base, id, wanted); });
    };
}

Lista capitulos() {
    // Both budgets are sums shown by the query, yet the second can be typed: it goes to
    // AjustaCapitulo and isn't stored as a field of the chapter.
    Lista list{"P_T_Capitulos", proyecto, sql::P_T_Capitulos};
    list.columnas = {columna("Referencia", "Capítulo", Formato::Codigo),
                     columna("Texto", "Descripción"),
                     columna("Ppto1", "Presupuesto 1", Formato::Presupuesto, fija),
                     columna("Ptje1", "%", Formato::Porcentaje, fija),
                     columna("Ppto2", "Presupuesto 2", Formato::Presupuesto),
                     columna("Ptje2", "%", Formato::Porcentaje, fija)};
    list = editable<Capitulo>(list);
    list.sePuedeBorrar = [](Base &base, qint64 id) { return SePuedeBorrarCapitulo(base, proyecto, id); };
    list.impide = unico(proyecto, "Referencia", sql::CapituloPorReferencia);
    conPresupuesto(list, AjustaCapitulo);
    return list;
}

Lista capitulosGenerales() {
    Lista list{"G_T_Capitulos", general, sql::G_T_Capitulos};
    list.columnas = {columna("CapituloProyecto", "CP", Formato::Casilla),
                     columna("Referencia", "SubCap.", Formato::Codigo), columna("Texto", "Descripción")};
    // Chapters of the price base hang on one another by "IdPadre", so a new one goes under the
    // chapter that is open; at the top that is 0. The code must still be unique in the whole price
    // base, not just among its neighbours.
    list = editable<Capitulo>(list, "IdPadre");
    list.sePuedeBorrar = [](Base &base, qint64 id) { return SePuedeBorrarCapitulo(base, general, id); };
    list.impide = unico(general, "Referencia", sql::CapituloPorReferencia);
    return list;
}

Lista partidas(const char *name, Lado lado, const char *query) {
    // The same list for both sides. The project has two prices, so its first one is titled "Precio
    // 1" and the measurement, the budgets and the second price are added; the price base shows a
    // single "Precio".
    Lista list{name, lado, query};
    list.columnas = {columna("Referencia", "Partida", Formato::Codigo), columna("Unidad", "Um."),
                     columna("TextoResumido", "Descripción"), columna("Texto", "Tx.", Formato::Memo),
                     columna("Precio1", lado == general ? "Precio" : "Precio 1", Formato::Precio)};
    if (lado == proyecto)
        list.columnas = con(list.columnas, {columna("TotalMedicion", "Medición", Formato::Numero, fija),
                                            columna("Ppto1", "Presupuesto 1", Formato::Presupuesto, fija),
                                            columna("Precio2", "Precio 2", Formato::Precio),
                                            columna("Ppto2", "Presupuesto 2", Formato::Presupuesto)});
    list = editable<Partida>(list, "IdCapitulo",
                             [=](Base &base, const Partida &row) { return GuardaPartida(base, lado, row); });
    // Only the project has the column "Ppto2", so only there must typing it be caught.
    if (lado == proyecto) conPresupuesto(list, AjustaPartida);
    list.impide = unico(lado, "Referencia", sql::PartidaPorReferencia);
    return list;
}

Lista lineas() {
    // `fija` is false and is passed as `editable`, so all columns are closed. There are no
    // functions for adding, changing or deleting either: these lines are the outcome of other
    // changes and are renewed at the end of EnTransaccion.
    return {
        "T_PartidasMedi", proyecto, sql::T_PartidasMedi,
        con(con({columna("Texto", "Comentario", Formato::Texto, fija), columna("Ud", "Uds.", Formato::Numero, fija)},
                medidas(fija)),
            {columna("Parcial", "Parcial", Formato::Numero, fija)})};
}

Lista datosGenerales() {
    Lista list{"T_Datos_Generales", proyecto, sql::T_Datos_Generales};
    list.columnas = {columna("Ppto1", "Presupuesto 1", Formato::Presupuesto, fija),
                     columna("Ppto2", "Presupuesto 2", Formato::Presupuesto)};
    // `editable` sets all three functions; the two for adding and deleting are emptied again, as
    // the user may only change the row that is there. A typed second budget goes to
    // AjustaProyecto, which works on the whole project and needs no number.
    list = editable<DatosGenerales>(list);
    list.crea = {};
    list.borra = {};
    conPresupuesto(list, [](Base &base, qint64, Medida wanted) { AjustaProyecto(base, wanted); });
    return list;
}

Lista asignaciones() {
    Lista list{"T_Asignaciones", proyecto, sql::T_Asignaciones};
    list.columnas = {
        columna("Calidad", "Referencia", Formato::Codigo),      columna("Elemento", "Elemento", Formato::Texto, fija),
        columna("Color", "Color", Formato::Eleccion),           columna("Capa", "Capa", Formato::Eleccion),
        columna("TipoLin", "Tipo de línea", Formato::Eleccion), columna("Grueso", "Grueso", Formato::Eleccion)};
    list = editable<Asignacion>(list);
    list.crea = {}; // they come from the tree of elements
    return list;
}

Lista referencias(const char *name, Lado lado) {
    // Read only. The same query runs on either side, depending on `lado`.
    return {
        name,
        lado,
        sql::T_Referencias,
        {columna("Calidad", "Calidad", Formato::Codigo, fija), columna("Texto", "Descripción", Formato::Texto, fija)}};
}

} // namespace

// `pregunta` and ClaveActual are passed by reference and kept so inside the lists, so both must
// stay where they are as long as the lists live. Both lists of keys share ClaveActual: a key
// looked at in the price base also gives the letter for a new one in the project.
Listas::Listas(Base &base)
    : T_Edificios(base, edificios()), T_Plantas(base, plantas()), T_Recintos(base, recintos()),
      T_Paramentos(base, paramentos()), T_ObjetosEd(base, objetos("T_ObjetosEd", sql::T_ObjetosEd, "IdEdificio")),
      T_ObjetosPl(base, objetos("T_ObjetosPl", sql::T_ObjetosPl, "IdPlanta")),
      T_ObjetosRe(base, objetos("T_ObjetosRe", sql::T_ObjetosRe, "IdRecinto")),
      T_ObjetosPa(base, objetos("T_ObjetosPa", sql::T_ObjetosPa, "IdParamento")), G_T_Recintos(base, recintosTipo()),
      G_T_ObjetosRe(base, objetosTipo()),
      P_T_CalidadesI(base, letras("P_T_CalidadesI", proyecto, sql::T_CalidadesI, true)),
      P_T_Calidades(base, calidades(pregunta)),
      P_T_ClavesI(base, letras("P_T_ClavesI", proyecto, sql::T_ClavesI, false)),
      P_T_Claves(base, claves("P_T_Claves", proyecto, sql::P_T_Claves, ClaveActual)),
      P_T_ClavesDesc(base, clavesDesc("P_T_ClavesDesc", proyecto)),
      G_T_ClavesI(base, letras("G_T_ClavesI", general, sql::T_ClavesI, false)),
      G_T_Claves(base, claves("G_T_Claves", general, sql::G_T_Claves, ClaveActual)),
      G_T_ClavesDesc(base, clavesDesc("G_T_ClavesDesc", general)),
      UbicacionCal(
          base,
          {"UbicacionCal", proyecto, sql::UbicacionCal, {columna("Ubicacion", "Ubicación", Formato::Texto, fija)}}),
      UbicacionClave(base, {"UbicacionClave",
                            proyecto,
                            sql::UbicacionClave,
                            {columna("Calidad", "Ref.", Formato::Codigo, fija),
                             columna("Ubicacion", "Ubicación", Formato::Texto, fija)}}),
      P_T_Capitulos(base, capitulos()), P_T_Partidas(base, partidas("P_T_Partidas", proyecto, sql::P_T_Partidas)),
      T_PartidasMedi(base, lineas()), T_Datos_Generales(base, datosGenerales()),
      G_T_Capitulos(base, capitulosGenerales()),
      G_T_Partidas(base, partidas("G_T_Partidas", general, sql::G_T_Partidas)), T_Asignaciones(base, asignaciones()),
      P_Referencias(base, referencias("P_Referencias", proyecto)),
      G_Referencias(base, referencias("G_Referencias", general)) {
    // The first of each pair shows the rows that hang on the current row of the second, and that
    // row is what `crea` gets as parent. Only the first entry names std::pair; the others take
    // their type from it. The second argument is true for G_T_Partidas alone.
    for (const auto &[detail, master] : {std::pair{&T_Plantas, &T_Edificios},
                                         {&T_Recintos, &T_Plantas},
                                         {&T_Paramentos, &T_Recintos},
                                         {&T_ObjetosEd, &T_Edificios},
                                         {&T_ObjetosPl, &T_Plantas},
                                         {&T_ObjetosRe, &T_Recintos},
                                         {&T_ObjetosPa, &T_Paramentos},
                                         {&G_T_ObjetosRe, &G_T_Recintos},
                                         {&P_T_Calidades, &P_T_CalidadesI},
                                         {&P_T_Claves, &P_T_ClavesI},
                                         {&P_T_ClavesDesc, &P_T_Claves},
                                         {&G_T_Claves, &G_T_ClavesI},
                                         {&G_T_ClavesDesc, &G_T_Claves},
                                         {&UbicacionCal, &P_T_Calidades},
                                         {&UbicacionClave, &P_T_Claves},
                                         {&P_T_Partidas, &P_T_Capitulos},
                                         {&T_PartidasMedi, &P_T_Partidas},
                                         {&G_T_Partidas, &G_T_Capitulos}})
        detail->cuelgaDe(*master, detail == &G_T_Partidas);
    // This list has no master among the others, as its rows hang on rows of the same table: it
    // begins at the top, with parent 0.
    G_T_Capitulos.cuelgaDe(0);
    // All three lists have a column "Clave", so the current key can come from a quality as well.
    // An empty one is passed over and the last real key is kept.
    for (Registros *lista : {&P_T_Calidades, &P_T_Claves, &G_T_Claves})
        QObject::connect(lista, &Registros::cambiaActual, lista, [this, lista] {
            if (const QString clave = lista->valor("Clave").toString(); !clave.isEmpty()) ClaveActual = clave;
        });
    QObject::connect(&base, &Base::sustituida, &G_T_Capitulos, [this](Lado lado) {
        if (lado == general) G_T_Capitulos.cuelgaDe(0); // the chapter that was open is none of the new ones
    });
}

// `pagina` is 0, 1 or 2 and is used as an index without a check. Lists that stand on no page, such
// as T_Asignaciones, are left as they are.
void Listas::enPagina(int pagina) {
    // Parents before what hangs on them
    const std::vector<Registros *> pages[] = {
        {&T_Edificios, &T_Plantas, &T_Recintos, &T_Paramentos, &T_ObjetosEd, &T_ObjetosPl, &T_ObjetosRe, &T_ObjetosPa,
         &G_T_Recintos, &G_T_ObjetosRe},
        {&P_T_CalidadesI, &P_T_Calidades, &P_T_ClavesI, &P_T_Claves, &P_T_ClavesDesc, &G_T_ClavesI, &G_T_Claves,
         &G_T_ClavesDesc, &UbicacionCal, &UbicacionClave, &P_T_Capitulos, &P_T_Partidas, &T_Datos_Generales,
         &G_T_Capitulos, &G_T_Partidas},
        {&P_T_Capitulos, &P_T_Partidas, &T_PartidasMedi, &T_Datos_Generales, &G_T_Capitulos, &G_T_Partidas}};
    // All are put off first and those of the page released afterwards. Some lists, such as
    // P_T_Capitulos, stand on two pages; done page by page in one pass, a later page would put
    // them off again.
    for (const auto &lists : pages)
        for (Registros *list : lists)
            list->aplazaLectura(true);
    // Released in the order given, so a master is up to date before the lists that depend on its
    // current row.
    for (Registros *list : pages[pagina])
        list->aplazaLectura(false);
}

} // namespace medicion
