// Selects elements by their kind, layer, colour, line type and weight, picked in a tree.
#include "ordenes_toma.h"

#include "acciones.h"
#include "atributos.h"
#include "bloques.h"
#include "caras_muro.h"
#include "comprobaciones.h"
#include "dialogo.h"
#include "propiedades/colores.h"
#include "propiedades/grosores.h"
#include "propiedades/tipos_linea.h"
#include "registro.h"
#include "seleccion.h"
#include "texto_entidad.h"
#include "traduccion.h"
#include "ui_asigna_referencias.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

struct Nodo {
    const char *nombre, *icono;
    Clase clase;
};
// Clase::Ninguna: the joinery, whose kinds are below it.
constexpr Nodo elementos[] = {{"Arcos", "AccArco3P", Clase::Arcos},
                              {"Bloques", "AccBloque", Clase::Bloques},
                              {"Carpinterías", "AccCarpinteria", Clase::Ninguna},
                              {"Círculos", "AccCirculoR", Clase::Circulos},
                              {"Cotas", "AccAcoAlineada", Clase::Cotas},
                              {"Curvas por puntos", "AccCurvaPuntos", Clase::CurvasPuntos},
                              {"Elipses", "AccElipseCE", Clase::Elipses},
                              {"Particiones curvas", "AccMuroCurvo", Clase::MurosCurvos},
                              {"Particiones rectas", "AccMuro", Clase::MurosRectos},
                              {"Pilares", "AccPilar", Clase::Pilares},
                              {"Polígonos", "AccPoligono", Clase::Poligonos},
                              {"Polilíneas", "AccPolilinea", Clase::Polilineas},
                              {"Puntos", "AccPunto", Clase::Puntos},
                              {"Rectángulos", "AccRectangulo", Clase::Rectangulos},
                              {"Rectas", "AccLinea", Clase::Rectas},
                              {"Señales", "AccSegnal", Clase::Segnales},
                              {"Textos", "AccTexto", Clase::Textos},
                              {"Tramas", "AccRayado", Clase::Tramas}};
constexpr Nodo carpinterias[] = {{"Armarios", "AccCarpinteria", Clase::Armarios},
                                 {"Carp.de usuario", "AccCarpinteria", Clase::CarpinteriasUsuario},
                                 {"Puertas", "AccCarpinteria", Clase::Puertas},
                                 {"Ventanas", "AccCarpinteria", Clase::Ventanas}};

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

QStringList variantes(const Document &documento, Clase clase) {
    QStringList nombres;
    if (clase == Clase::MurosRectos || clase == Clase::MurosCurvos)
        for (const double grueso :
             GruesosMuros(documento, clase == Clase::MurosRectos ? etiqueta::Muro : etiqueta::MuroCurvo))
            nombres += FormatoFijo(grueso, Decimales);
    else if (clase == Clase::Textos)
        for (const TextStyle &estilo : documento.textStyles())
            nombres += estilo.name;
    else if (clase == Clase::Cotas)
        for (const DimensionStyle &estilo : documento.dimensionStyles())
            nombres += estilo.name;
    else if (clase != Clase::Pilares)
        for (const Block &bloque : documento.blocks()) {
            Entity insercion{.shape = Insert{.block = bloque.id}};
            if (bloque.properties.has(u"AHUECO"))
                insercion.editProperties([](Properties &p) { p.add(etiqueta::CarpinteriaUsuario, QString()); });
            if (ClaseDe(documento, insercion) == clase && (clase != Clase::Bloques || EsBloqueUsuario(bloque.name)))
                nombres += Variante(documento, insercion);
        }
    nombres.removeDuplicates();
    return nombres;
}

void llenaClases(QTreeWidgetItem *padre, std::span<const Nodo> nodos, const Document &documento) {
    for (const Nodo &nodo : nodos) {
        QTreeWidgetItem *clase = grupo(padre, nodo.nombre, nodo.icono);
        clase->setData(0, Qt::UserRole, static_cast<int>(nodo.clase));
        if (nodo.clase == Clase::Ninguna)
            llenaClases(clase, carpinterias, documento);
        else
            for (const QString &variante : variantes(documento, nodo.clase))
                anade(clase, variante);
    }
}

void llena(QTreeWidget *arbol, const Document &documento) {
    QTreeWidgetItem *clases = grupo(arbol, "Elementos", "AccSelAtrib");
    llenaClases(clases, elementos, documento);
    clases->setExpanded(true);

    QTreeWidgetItem *capas = grupo(arbol, "Capas", "AccCapa");
    for (const Layer &capa : documento.layers())
        if (!capa.frozen && !capa.off) anade(capas, capa.name, capa.id.value);
    capas->sortChildren(0, Qt::AscendingOrder);

    const UsoDibujo uso = CompruebaUso(documento);
    TColorBox lista;
    lista.llena(documento.settings().palette, 0, uso.colores);
    QTreeWidgetItem *colores = grupo(arbol, "Colores", "AccPaleta");
    for (int i = 0; i < lista.count(); ++i)
        if (lista.itemData(i).isValid()) anade(colores, lista.itemText(i), lista.itemData(i), lista.itemIcon(i));

    QTreeWidgetItem *tipos = grupo(arbol, "Tipos de línea", "AccTipoLinea");
    for (const TipoLinea &tipo : TiposLinea(documento))
        anade(tipos, tipo.texto, tipo.codigo);
    QTreeWidgetItem *grosores = grupo(arbol, "Grueso de línea", "AccGruesoLinea");
    for (const float grosor : ListaGrosores(uso.gruesos))
        anade(grosores, TextoGrosor(grosor), grosor);
}

// What is picked below a node goes before the node itself.
void tomaClases(const QTreeWidgetItem &nodo, bool elegido, std::vector<ClaseElegida> &clases) {
    const auto clase = static_cast<Clase>(nodo.data(0, Qt::UserRole).toInt());
    const std::size_t antes = clases.size();
    for (int i = 0; i < nodo.childCount(); ++i)
        if (clase == Clase::Ninguna)
            tomaClases(*nodo.child(i), nodo.child(i)->isSelected(), clases);
        else if (nodo.child(i)->isSelected())
            clases.push_back({clase, nodo.child(i)->text(0)});
    if (!elegido || clases.size() != antes) return;
    if (clase != Clase::Ninguna) clases.push_back({clase});
    for (int i = 0; clase == Clase::Ninguna && i < nodo.childCount(); ++i)
        tomaClases(*nodo.child(i), true, clases);
}

template <class Valor>
void toma(const QTreeWidgetItem &nodo, std::vector<Valor> &valores) {
    for (int i = 0; i < nodo.childCount(); ++i)
        if (nodo.child(i)->isSelected()) valores.push_back(Valor(nodo.child(i)->data(0, Qt::UserRole).value<double>()));
}

Atributos lee(const QTreeWidget &arbol) {
    Atributos atributos;
    const QTreeWidgetItem &clases = *arbol.topLevelItem(0);
    for (int i = 0; i < clases.childCount(); ++i)
        tomaClases(*clases.child(i), clases.child(i)->isSelected(), atributos.clases);
    std::vector<std::uint32_t> capas;
    toma(*arbol.topLevelItem(1), capas);
    for (const std::uint32_t capa : capas)
        atributos.capas.push_back({capa});
    toma(*arbol.topLevelItem(2), atributos.colores);
    toma(*arbol.topLevelItem(3), atributos.tiposLinea);
    toma(*arbol.topLevelItem(4), atributos.grosores);
    return atributos;
}

void seleccionaPorAtributos(TForm1 &dibujo) {
    const Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    Ui::FSelAtributos ui;
    ui.setupUi(&dialogo);
    dialogo.setWindowTitle("Selección por Atributos/Elementos");
    ui.PanelAsignaciones->hide();
    PreparaDialogo(dialogo);
    llena(ui.TreeView1, documento);
    dialogo.resize(370, 500);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    const Atributos atributos = lee(*ui.TreeView1);
    Selection elegidos;
    for (const Id id : SeleccionaEntidades(*dibujo.MotorDibujo)) {
        const Entity &entidad = documento[id];
        if (!Cumple(documento, entidad, atributos)) continue;
        if (const EntityPtr zona = TextoDe(entidad) ? EntidadEnlazada(documento, entidad) : nullptr)
            elegidos.add(zona->id);
        elegidos.add(id);
    }
    dibujo.MotorDibujo->setGrips(elegidos.ids());
    FIni->AnadeHistorial(QString::number(elegidos.count()) + textos::ElementosSeleccionados);
}

} // namespace

void RegistraSeleccionaAtributos(Registro &registro) {
    registro.accion("SelecAtributos", seleccionaPorAtributos);
}
