// How every measuring command begins and ends.
#include "ordenes_toma.h"

#include "arbol.h"
#include "banda.h"
#include "cambios.h"
#include "geometry/curves.h"
#include "modulo.h"
#include "recinto_medido.h"
#include "registro.h"
#include "render/printing.h"
#include "toma_hecha.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QTabWidget>
#include <QToolBar>

#include <map>

using namespace medicion;

Modulo *EmpiezaToma() {
    if (!FIni->barra("BarraMenuMedicion")->isVisible()) {
        FIni->AnadeHistorial(Traduce("Para medir, abra antes «Mediciones»"));
        return nullptr;
    }
    Modulo &modulo = ModuloDatosMedicion();
    if (!modulo.listas.T_Plantas.rowCount() && !Haz(modulo.base, [&] { NoHayPlanta(modulo.base); })) return nullptr;
    if (auto *paginas = FIni->findChild<QTabWidget *>("PCMedicion")) paginas->setCurrentIndex(0);
    return &modulo;
}

static void muestra(Modulo &modulo, const Tomado &tomado) {
    Listas &listas = modulo.listas;
    listas.T_Recintos.ve(tomado.recinto);
    listas.T_Paramentos.ve(tomado.paramento);
    for (const auto &[panel, objetos] : {std::pair{"Panel3", &listas.T_ObjetosRe}, {"Panel4", &listas.T_ObjetosPa}})
        if (auto *banda = FIni->findChild<Banda *>(panel); banda && objetos->rowCount()) banda->abre(banda->widget(1));
}

namespace {

// The drawing notes how many there are, so its undo tells how many are due.
const QString cuenta = "TOMAS";
const QString medido = "RECINTO"; // on what shows a measured room: which one

int debidas(const engine::Document &documento) {
    const engine::Property *nota = documento.properties().find(cuenta);
    return nota ? nota->integer() : 0;
}

class Tomas : public QObject {
public:
    static Tomas &de(TForm1 &dibujo, Modulo &modulo) {
        if (auto *hay = dibujo.findChild<QObject *>(cuenta, Qt::FindDirectChildrenOnly))
            return static_cast<Tomas &>(*hay);
        return *new Tomas(dibujo, modulo);
    }
    void anade(TomaHecha toma) {
        hechas.resize(std::size_t(vigentes)); // no redo any more
        hechas.push_back(std::move(toma));
        engine::Properties notas = dibujo.documento().properties();
        notas.set({cuenta, engine::Property::Int32, ++vigentes});
        dibujo.documento().setProperties(notas);
    }

private:
    Tomas(TForm1 &suyo, Modulo &modulo) : QObject(&suyo), dibujo(suyo), base(modulo.base) {
        setObjectName(cuenta);
        vigentes = debidas(dibujo.documento());
        hechas.resize(std::size_t(vigentes));
        connect(&dibujo, &TForm1::deshecho, this, &Tomas::sigue);
        connect(&base, &Base::sustituida, this, [this](Lado lado) { // they were another project's
            if (lado == Lado::Proyecto) hechas.assign(hechas.size(), {});
        });
    }
    void sigue() {
        const int hasta = std::min(debidas(dibujo.documento()), int(hechas.size()));
        if (hasta == vigentes) return;
        const bool hecho = Haz(base, [&] {
            for (int i = vigentes; i > hasta; --i)
                if (const QString queda = hechas[std::size_t(i) - 1].quita(base); !queda.isEmpty())
                    FIni->AnadeHistorial(Traduce("Se ha cambiado en la medición y se queda en ella:") + ' ' + queda);
            for (int i = vigentes; i < hasta; ++i)
                hechas[std::size_t(i)].devuelve(base);
        });
        if (hecho) vigentes = hasta;
    }

    TForm1 &dibujo;
    Base &base;
    std::vector<TomaHecha> hechas;
    int vigentes = 0;
};

} // namespace

// On a locked layer, so that no click finds it, and never printed.
static void dejaMarca(engine::Document &documento, engine::Shape figura, qint64 recinto) {
    const QString nombre = "Mediciones";
    engine::LayerId capa = documento.layers().id(nombre);
    if (!capa) capa = documento.add(engine::Layer{.name = nombre, .locked = true});
    const engine::Id marca = documento.add(std::move(figura));
    documento.change(marca, [&](engine::Entity &entidad) {
        entidad.layer = capa;
        entidad.editProperties([&](engine::Properties &p) {
            p.add(engine::printing::screenOnly, 1);
            p.add(medido, std::int32_t(recinto), engine::Property::Int32);
        });
    });
    documento.sendToBack(marca);
}

// What the room was before would look like walls that are gone.
static bool quitaMarcas(engine::Document &documento, qint64 recinto) {
    std::vector<engine::Id> suyas = documento.all({.tags = {medido}});
    std::erase_if(suyas, [&](engine::Id id) { return documento[id].properties().find(medido)->integer() != recinto; });
    for (const engine::Id id : suyas)
        documento.remove(id);
    return !suyas.empty();
}

std::vector<qint64> RecintosMarcados(const engine::Document &documento, engine::Point punto) {
    std::map<qint64, bool> marcados;
    for (const engine::Id id : documento.all({.kinds = {engine::Kind::Polyline}, .tags = {medido}})) {
        const bool aqui = engine::curves::inside(documento[id].shape, punto);
        marcados.try_emplace(documento[id].properties().find(medido)->integer(), true).first->second &= aqui;
    }
    std::vector<qint64> recintos;
    for (const auto &[recinto, solo] : marcados)
        if (solo) recintos.push_back(recinto);
    return recintos;
}

void HazToma(TForm1 &dibujo, Modulo &modulo, const std::function<Tomado()> &accion,
             const std::vector<engine::Shape> &marcas, qint64 vacia) {
    Tomado tomado;
    TomaHecha toma;
    const bool hecho = Haz(modulo.base, [&] {
        toma = TomaHecha(modulo.base, vacia);
        tomado = accion();
        toma.termina(modulo.base);
    });
    if (!hecho) return;
    muestra(modulo, tomado);
    if (!tomado.ajena.isEmpty())
        FIni->AnadeHistorial(Traduce("Esta referencia tiene otra medida que un hueco que la lleva:") + ' ' +
                             tomado.ajena);
    engine::Document &documento = dibujo.documento();
    const bool guardado = !documento.modified();
    engine::Undo paso(documento, "Medición");
    const bool quitadas = vacia && quitaMarcas(documento, vacia);
    for (const engine::Shape &figura : marcas)
        dejaMarca(documento, figura, tomado.recinto);
    Tomas::de(dibujo, modulo).anade(std::move(toma));
    paso.commit();
    if (guardado && marcas.empty() && !quitadas) documento.setModified(false); // nothing in it has changed
}

void RegistraToma(Registro &registro) {
    registro.antesDeGuardar += [](engine::Document &documento) {
        engine::Properties notas = documento.properties();
        if (notas.remove(cuenta)) documento.setProperties(notas);
    };
}
