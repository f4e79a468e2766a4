// How every measuring command begins and ends.
#include "ordenes_toma.h"

#include "arbol.h"
#include "banda.h"
#include "cambios.h"
#include "modulo.h"
#include "recinto_medido.h"
#include "registro.h"
#include "toma_hecha.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QTabWidget>
#include <QToolBar>

using namespace medicion;

Modulo *EmpiezaToma() {
    if (!FIni->barra("BarraMenuMedicion")->isVisible()) return nullptr;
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
                hechas[std::size_t(i) - 1].quita(base);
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

void HazToma(TForm1 &dibujo, Modulo &modulo, const std::function<Tomado()> &accion,
             const std::function<void()> &marca) {
    Tomado tomado;
    TomaHecha toma;
    const bool hecho = Haz(modulo.base, [&] {
        toma = TomaHecha(modulo.base);
        tomado = accion();
        toma.termina(modulo.base);
    });
    if (!hecho) return;
    muestra(modulo, tomado);
    engine::Document &documento = dibujo.documento();
    const bool guardado = !documento.modified();
    engine::Undo paso(documento, "Medición");
    if (marca) marca();
    Tomas::de(dibujo, modulo).anade(std::move(toma));
    paso.commit();
    if (guardado && !marca) documento.setModified(false); // nothing in it has changed
}

void RegistraToma(Registro &registro) {
    registro.antesDeGuardar += [](engine::Document &documento) {
        engine::Properties notas = documento.properties();
        if (notas.remove(cuenta)) documento.setProperties(notas);
    };
}
