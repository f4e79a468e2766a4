/*
 * Fills the tree of attributes and reads the user's picks from it. LlenaAtributos adds five groups
 * in a fixed order, and AtributosElegidos finds them by that position, so a change of order must
 * be made in both. The value of a choice lies in Qt::UserRole of column 0; the text is only for
 * show. Kinds can nest: a node with Clase::Ninguna holds further kinds, where other nodes hold
 * variants.
 */
#include "arbol_atributos.h"

#include "acciones.h"
#include "bloques.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "clases_elemento.h"
#include "comprobaciones.h"
#include "medidas.h"
#include "propiedades/colores.h"
#include "propiedades/grosores.h"
#include "propiedades/tipos_linea.h"
#include "traduccion.h"

#include <QTreeWidget>

using namespace engine;

namespace {

// Padre is the tree itself for a top group or an item for a nested one. The new node belongs to
// that parent, which deletes it.
template <class Padre>
QTreeWidgetItem *grupo(Padre *padre, const char *nombre, const char *icono) {
    auto *nodo = new QTreeWidgetItem(padre, {Traduce(nombre)});
    nodo->setIcon(0, Icono(icono));
    return nodo;
}

void anade(QTreeWidgetItem *padre, const QString &texto, const QVariant &valor = {}, const QIcon &icono = {}) {
    auto *hijo = new QTreeWidgetItem(padre, {texto});
    hijo->setIcon(0, icono.isNull() ? padre->icon(0) : icono);
    hijo->setData(0, Qt::UserRole, valor);
}

// What is shown, and what is stored.
using Variantes = std::vector<std::pair<QString, QString>>;
// Walls vary by thickness, texts and dimensions by style, and the remaining kinds by the blocks of
// the drawing. Pilares gives an empty list, so that kind can only be picked as a whole.
Variantes variantes(const Document &documento, Clase clase) {
    Variantes todas;
    const auto nombra = [&](const QString &nombre, const QString &clave) {
        // Each kind of wardrobe stands by itself, also where the words are the same.
        if (clase == Clase::Armarios || std::ranges::find(todas, clave, &Variantes::value_type::second) == todas.end())
            todas.emplace_back(nombre, clave);
    };
    if (clase == Clase::MurosRectos || clase == Clase::MurosCurvos)
        for (const Id cara :
             documento.all({.tags = {clase == Clase::MurosRectos ? etiqueta::Muro : etiqueta::MuroCurvo}})) {
            // The formatted thickness is both name and key, so faces whose thickness reads the
            // same give one entry. A face without a positive thickness gives none.
            const double grueso = GruesoMuro(documento, documento[cara]);
            if (grueso > 0) nombra(TextoGrueso(grueso), TextoGrueso(grueso));
        }
    else if (clase == Clase::Textos)
        for (const TextStyle &estilo : documento.textStyles())
            nombra(estilo.name, estilo.name);
    else if (clase == Clase::Cotas)
        for (const DimensionStyle &estilo : documento.dimensionStyles())
            nombra(estilo.name, estilo.name);
    else if (clase != Clase::Pilares)
        for (const Block &bloque : documento.blocks()) {
            // This insertion is never added to the drawing. It exists so that ClaseDe and
            // Variante, which work on entities, can classify a block even if it is not inserted
            // anywhere.
            Entity insercion{.shape = Insert{.block = bloque.id}};
            // The mark has to be set before ClaseDe and Variante look at the insertion.
            if (CarpinteriaPropia(documento, bloque.name))
                insercion.editProperties([](Properties &p) { p.add(etiqueta::CarpinteriaUsuario, QString()); });
            if (ClaseDe(documento, insercion) == clase && (clase != Clase::Bloques || EsBloqueUsuario(bloque.name)))
                nombra(TamanosCarpinteria(Variante(documento, insercion)), Variante(documento, insercion));
        }
    return todas;
}

void llenaClases(QTreeWidgetItem *padre, std::span<const ClaseElemento> clases, const Document &documento,
                 bool asignables) {
    for (const ClaseElemento &una : clases) {
        // Groups with Clase::Ninguna pass the filter because they only hold other kinds; their
        // children are filtered in the nested call.
        if (asignables && una.clase != Clase::Ninguna && !EsAsignable(una.clase)) continue;
        QTreeWidgetItem *clase = grupo(padre, una.nombre, una.icono);
        clase->setData(0, Qt::UserRole, static_cast<int>(una.clase));
        if (una.clase == Clase::Ninguna)
            llenaClases(clase, ClasesCarpinteria(), documento, asignables);
        else
            for (const auto &[nombre, clave] : variantes(documento, una.clase))
                anade(clase, nombre, clave);
        clase->setExpanded(asignables);
    }
}

// What is picked below a node goes before the node itself.
void anadeClases(const QTreeWidgetItem &nodo, std::vector<ClaseElegida> &clases) {
    const auto clase = static_cast<Clase>(nodo.data(0, Qt::UserRole).toInt());
    // The size before the loop shows whether anything below was picked. A kind selected along with
    // two of its variants gives just those two; selected alone, it gives one entry without a
    // variant, which means the whole kind.
    const std::size_t antes = clases.size();
    for (int i = 0; i < nodo.childCount(); ++i)
        if (clase == Clase::Ninguna)
            anadeClases(*nodo.child(i), clases);
        else if (nodo.child(i)->isSelected())
            clases.push_back({clase, nodo.child(i)->data(0, Qt::UserRole).toString()});
    if (nodo.isSelected() && clases.size() == antes) clases.push_back({clase});
}

// Layers, colours, line types and weights all pass through double, which holds any 32-bit whole
// number exactly, so layer ids come back unchanged.
template <class Valor>
void anadeElegidos(const QTreeWidgetItem &nodo, std::vector<Valor> &valores) {
    for (int i = 0; i < nodo.childCount(); ++i)
        if (nodo.child(i)->isSelected()) valores.push_back(Valor(nodo.child(i)->data(0, Qt::UserRole).value<double>()));
}

} // namespace

void LlenaAtributos(QTreeWidget &arbol, const Document &documento, bool asignables) {
    QTreeWidgetItem *clases = grupo(&arbol, "Elementos", "AccSelAtrib");
    clases->setExpanded(true);
    llenaClases(clases, ClasesElemento(), documento, asignables);

    QTreeWidgetItem *capas = grupo(&arbol, "Capas", "AccCapa");
    // Frozen layers and those switched off are not offered.
    for (const Layer &capa : documento.layers())
        if (!capa.frozen && !capa.off) anade(capas, capa.name, capa.id.value);
    capas->sortChildren(0, Qt::AscendingOrder);

    const UsoDibujo uso = CompruebaColores(documento);
    // The colour box is never shown. It is filled only to take its texts, icons and values for the
    // tree, and its entries without a valid value are left out.
    TColorBox lista;
    lista.llena(documento.settings().palette, 0, uso.colores);
    QTreeWidgetItem *colores = grupo(&arbol, "Colores", "AccPaleta");
    for (int i = 0; i < lista.count(); ++i)
        if (lista.itemData(i).isValid()) anade(colores, lista.itemText(i), lista.itemData(i), lista.itemIcon(i));

    QTreeWidgetItem *tipos = grupo(&arbol, "Tipos de línea", "AccTipoLinea");
    for (const TipoLinea &tipo : TiposLinea(documento))
        anade(tipos, tipo.texto, tipo.codigo);
    QTreeWidgetItem *grosores = grupo(&arbol, "Grueso de línea", "AccGruesoLinea");
    for (const float grosor : ListaGrosores(uso.gruesos))
        anade(grosores, TextoGrosor(grosor), grosor);
}

// Needs a tree that LlenaAtributos has filled: the groups are taken by number and used without a
// check for null.
Atributos AtributosElegidos(const QTreeWidget &arbol) {
    Atributos atributos;
    const QTreeWidgetItem &clases = *arbol.topLevelItem(0);
    for (int i = 0; i < clases.childCount(); ++i)
        anadeClases(*clases.child(i), atributos.clases);
    // Picks are read as plain numbers first, since a layer id cannot be made directly from the
    // double that anadeElegidos converts.
    std::vector<std::uint32_t> capas;
    anadeElegidos(*arbol.topLevelItem(1), capas);
    for (const std::uint32_t capa : capas)
        atributos.capas.push_back({capa});
    anadeElegidos(*arbol.topLevelItem(2), atributos.colores);
    anadeElegidos(*arbol.topLevelItem(3), atributos.tiposLinea);
    anadeElegidos(*arbol.topLevelItem(4), atributos.grosores);
    return atributos;
}
