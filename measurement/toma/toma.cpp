// How every measuring command begins and ends.
#include "ordenes_toma.h"

#include "ajustes.h"
#include "arbol.h"
#include "avisos.h"
#include "banda.h"
#include "cambios.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "consultas.h"
#include "dialogo_toma.h"
#include "dibujos.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "modulo.h"
#include "nota_lugar.h"
#include "pasos.h"
#include "recinto_medido.h"
#include "registro.h"
#include "toma_hecha.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QRandomGenerator>
#include <QTabWidget>
#include <QToolBar>

#include <unordered_set>

using namespace medicion;

static void guardaLugares(const TForm1 &dibujo, Base &base) {
    GuardaCopia(dibujo, true); // after a crash the user goes on with that, or with the drawing's own file
    if (dibujo.sinNombre()) return;
    Haz(base, [&] {
        Ejecuta(base, Lado::Proyecto, sql::GuardaLugares, dibujo.fichero(), dibujo.enDisco.toMSecsSinceEpoch(),
                TextoDeLugares(dibujo.documento()));
    });
}

static void recuperaLugares(TForm1 &dibujo, Base &base, const QString &lugares, bool alDia = true) {
    const auto medido = [&](std::int32_t marca) {
        return Dato<qint64>(base, Lado::Proyecto, sql::RecintosDibujados, marca) != 0;
    };
    const engine::WithoutUndo callado(dibujo.documento());
    AnadeCambiados(dibujo.documento(), RecuperaLugares(dibujo.documento(), lugares, alDia, medido));
}

// The measurement keeps each answer at once, the drawing only when it is saved.
static void recuperaLugares(TForm1 &dibujo, Base &base) {
    Consulta lugares(base, Lado::Proyecto, sql::LugaresDe, dibujo.fichero(), dibujo.enDisco.toMSecsSinceEpoch());
    if (lugares.sigue()) recuperaLugares(dibujo, base, lugares.da<QString>(0), lugares.da<bool>(1));
}

static void quitaLosIdos(TForm1 &dibujo, Modulo &modulo);

Modulo *EmpiezaToma(TForm1 &dibujo) {
    if (!FIni->barra("BarraMenuMedicion")->isVisible()) {
        FIni->AnadeHistorial(Traduce("Para medir, abra antes «Mediciones»"));
        return nullptr;
    }
    if (EnPapel()) { // there a room would be the frame of a window
        FIni->AnadeHistorial(Traduce("Se mide en la pestaña «Modelo», o dentro de una ventana de la hoja"));
        return nullptr;
    }
    Modulo &modulo = ModuloDatosMedicion();
    if (!modulo.listas.T_Plantas.rowCount() && !Haz(modulo.base, [&] { NoHayPlanta(modulo.base); })) return nullptr;
    recuperaLugares(dibujo, modulo.base);
    if (auto *paginas = FIni->findChild<QTabWidget *>("PCMedicion")) paginas->setCurrentIndex(0);
    quitaLosIdos(dibujo, modulo);
    return &modulo;
}

static void muestra(Modulo &modulo, const Tomado &tomado) {
    Listas &listas = modulo.listas;
    const Recinto recinto = Lee<Recinto>(modulo.base, Lado::Proyecto, tomado.recinto).value_or(Recinto());
    if (const auto planta =
            Lee<Planta>(modulo.base, Lado::Proyecto, recinto.IdPlanta.value_or(0))) { // its place may be another
        listas.T_Edificios.ve(planta->IdEdificio.value_or(0));
        listas.T_Plantas.ve(planta->IdPlanta);
    }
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
    void anade(TomaHecha toma, const QString &lugar) {
        hechas.resize(std::size_t(vigentes)); // no redo any more
        hechas.push_back({std::move(toma), lugar});
        quedan.removeIf([&](const QString &otro) { return esElMismo(otro, lugar); });
        engine::Properties notas = dibujo.documento().properties();
        notas.set({cuenta, engine::Property::Int32, ++vigentes});
        dibujo.documento().setProperties(notas);
    }

private:
    static bool esElMismo(const QString &uno, const QString &otro) {
        return uno.section(' ', 0, 1) == otro.section(' ', 0, 1);
    }
    Tomas(TForm1 &suyo, Modulo &modulo) : QObject(&suyo), dibujo(suyo), base(modulo.base) {
        setObjectName(cuenta);
        vigentes = debidas(dibujo.documento());
        hechas.resize(std::size_t(vigentes));
        connect(&dibujo, &TForm1::deshecho, this, &Tomas::sigue);
        connect(&base, &Base::sustituida, this, [this](Lado lado) { // they were another project's
            if (lado == Lado::Proyecto) hechas.assign(hechas.size(), {}), quedan.clear();
        });
    }
    void sigue() {
        const int antes = vigentes, hasta = std::min(debidas(dibujo.documento()), int(hechas.size()));
        if (hasta != antes && Haz(base, [&] { llevaHasta(hasta); })) vigentes = hasta;
        if (!quedan.isEmpty()) recuperaLugares(dibujo, base, quedan.join('\n'));
        if (vigentes != antes) guardaLugares(dibujo, base);
    }
    void llevaHasta(int hasta) {
        for (int i = vigentes; i > hasta; --i) {
            Hecha &una = hechas[std::size_t(i) - 1];
            const QString queda = una.toma.quita(base);
            if (queda.isEmpty()) continue;
            FIni->AnadeHistorial(Traduce("Se ha cambiado en la medición y se queda en ella:") + ' ' + queda);
            if (std::ranges::none_of(quedan, [&](const QString &otro) { return esElMismo(otro, una.lugar); }))
                quedan += una.lugar; // not those of before, which the measurement no longer has
        }
        for (int i = vigentes; i < hasta; ++i) {
            hechas[std::size_t(i)].toma.devuelve(base);
            quedan.removeAll(hechas[std::size_t(i)].lugar); // the drawing has it again
        }
    }

    struct Hecha {
        TomaHecha toma{};
        QString lugar{}; // as the drawing notes it
    };
    TForm1 &dibujo;
    Base &base;
    std::vector<Hecha> hechas;
    int vigentes = 0;
    QStringList quedan{}; // the places of what an undo has left in the measurement
};

} // namespace

static std::int32_t numeroNuevo() {
    return QRandomGenerator::global()->bounded(1, std::numeric_limits<std::int32_t>::max());
}

// The number by which drawings name the place; no other has it, of any project. The room's first one is the room's own.
static std::int32_t marcaDe(Base &base, qint64 recinto, const QString &linde, const QString &medido) {
    auto sala = Lee<Recinto>(base, Lado::Proyecto, recinto);
    if (!sala) return 0;
    if (!sala->Marca) sala->Marca = numeroNuevo();
    sala->Toma = numeroNuevo();
    const auto aparte = MarcaAparte(medido);
    if (!aparte) sala->Linde = linde;
    Escribe(base, Lado::Proyecto, *sala);
    return aparte.value_or(std::int32_t(*sala->Marca));
}

static QString nombres(Modulo &modulo, const std::vector<Recinto> &recintos) {
    QStringList todos;
    for (const Recinto &uno : recintos)
        todos += NombreConSitio(modulo, uno);
    return todos.join("; ");
}

static std::vector<Recinto> leeRecintos(Consulta &&consulta) {
    std::vector<Recinto> todos;
    while (consulta.sigue())
        todos.push_back({.IdRecinto = consulta.da<qint64>(0),
                         .IdPlanta = consulta.da<qint64>(1),
                         .TextoCorto = consulta.da<QString>(2),
                         .Marca = consulta.da<Enlace>(3)});
    return todos;
}

static std::vector<Recinto> dibujados(const std::vector<std::int32_t> &marcas) {
    std::vector<Recinto> todos;
    for (const std::int32_t marca : marcas)
        std::ranges::copy(
            leeRecintos(Consulta(ModuloDatosMedicion().base, Lado::Proyecto, sql::RecintosDibujados, marca)),
            std::back_inserter(todos));
    return todos;
}

// What is measured stays as it was until the user measures again.
static void avisaDe(const std::vector<Recinto> &recintos, const QString &aviso) {
    Modulo &modulo = ModuloDatosMedicion();
    std::vector<std::pair<QString, QStringList>> sitios; // houses of a row have the same rooms
    for (const Recinto &recinto : recintos) {
        const QString sitio = OtroSitio(modulo, recinto);
        auto suyo = std::ranges::find(sitios, sitio, &std::pair<QString, QStringList>::first);
        if (suyo == sitios.end()) suyo = sitios.insert(suyo, {sitio, {}});
        if (!suyo->second.contains(recinto.TextoCorto)) suyo->second += recinto.TextoCorto;
    }
    QStringList todos;
    for (const auto &[sitio, nombres] : sitios)
        todos += nombres.join(", ") + (sitio.isEmpty() ? sitio : " (" + sitio + ')');
    if (!todos.isEmpty()) FIni->AnadeHistorial(aviso + ' ' + todos.join("; "));
}

static QString textoNadaPorMedir() {
    return Traduce("No queda nada por medir otra vez");
}

static void avisaDeCambios(const std::vector<Recinto> &recintos) {
    avisaDe(recintos, Traduce("Ya no están como se midieron; mídalos otra vez:"));
}

// They are as the one was that they were copied from, before that was measured again.
static std::vector<Recinto> copiasDeAntes() {
    return leeRecintos(Consulta(ModuloDatosMedicion().base, Lado::Proyecto, sql::CopiasDeAntes));
}

static std::vector<Recinto> porMedirOtraVez(const engine::Document &documento) {
    std::vector<Recinto> todos = dibujados(Cambiados(documento));
    if (const std::vector<Recinto> copias = copiasDeAntes(); !copias.empty()) {
        std::unordered_set<qint64> medidos;
        for (const Nota &escrita : NotasDe(documento))
            medidos.insert(escrita.marca());
        std::ranges::copy_if(copias, std::back_inserter(todos),
                             [&](const Recinto &copia) { return medidos.contains(*copia.Marca); });
    }
    return todos;
}

// Where that name stands in the plan of this place. No walls lead to another one, such as that of the house before its
// reform, which has the same names.
static std::vector<engine::Point> rotulosDelPlano(const engine::Document &documento, const QString &nombre,
                                                  const engine::Polyline &lugar) {
    std::vector<engine::Point> rotulos = DondeSeEscribe(documento, nombre);
    if (std::ranges::all_of(rotulos, [&](engine::Point p) { return engine::curves::inside(lugar, p); })) return rotulos;
    const double cerca = 1 / ajustes.metrosPorUnidad();
    std::vector<engine::Box> plano{engine::curves::box(lugar).grown(cerca)};
    std::unordered_set<engine::Id> muros;
    for (std::size_t i = 0; i < plano.size(); ++i)
        for (const engine::Id id : documento.in(plano[i], engine::Reach::Crossing, CarasTodas, 0, documento.model()))
            if (muros.insert(id).second) plano.push_back(documento.box(documento[id]).grown(cerca));
    if (muros.empty()) return rotulos; // it is all lines
    std::erase_if(rotulos, [&](engine::Point p) {
        const auto sala = ContornoAlrededor(documento, p);
        const engine::Box suya = sala ? engine::curves::box(Bordes(*sala).front()) : engine::Box{p, p};
        return std::ranges::none_of(plano, [&](const engine::Box &muro) { return muro.meets(suya); });
    });
    return rotulos;
}

// Its name stands elsewhere now, where it is still to be measured: the nearest one is no room of the same name next
// door.
static bool estaEnOtroSitio(const engine::Document &documento, const Recinto &recinto, const Lugar &lugar) {
    const engine::Polyline &borde = lugar.bordes.front();
    const auto rotulos = rotulosDelPlano(documento, recinto.TextoCorto, borde);
    const double metros = ajustes.metrosPorUnidad();
    const auto esDeOtro = [&](engine::Point rotulo) {
        return std::ranges::any_of(NotasDe(documento), [&](const Nota &escrita) {
            const auto seLlama = [&](const Recinto &otro) { // or "Baño 2", where it is on the same floor
                return otro.TextoCorto.startsWith(recinto.TextoCorto.left(8));
            };
            return escrita.marca() != recinto.Marca && escrita.esRecintoEn(rotulo * metros) &&
                   std::ranges::any_of(dibujados({escrita.marca()}), seLlama);
        });
    };
    const auto cercano = std::ranges::min_element(
        rotulos, {}, [&](engine::Point p) { return engine::curves::nearest(borde, p)->distance; });
    return std::ranges::none_of(rotulos, [&](engine::Point p) { return engine::curves::inside(borde, p); }) &&
           cercano != rotulos.end() && !esDeOtro(*cercano);
}

// Rooms that came with a copy of another flat, and have become a part of this one here: it has grown by them, and their
// name stands in no place that is still to be measured.
static std::vector<Recinto> copiasUnidas(Modulo &modulo, const engine::Document &documento, const Lugar &lugar,
                                         const Recinto &sala) {
    const auto antes = Lee<Recinto>(modulo.base, Lado::Proyecto, sala.IdRecinto);
    if (lugar.clase != Lugar::Recinto || !antes) return {};
    const double metros = ajustes.metrosPorUnidad();
    const engine::Polyline &aqui = lugar.bordes.front();
    const double crece = engine::curves::area(aqui) * metros * metros - antes->Superficie.value_or(0);
    const auto porMedir = [&](engine::Point rotulo) {
        return !engine::curves::inside(aqui, rotulo) && std::ranges::none_of(NotasDe(documento), [&](const Nota &otra) {
            return otra.esRecintoEn(rotulo * metros);
        });
    };
    std::vector<Recinto> copias =
        leeRecintos(Consulta(modulo.base, Lado::Proyecto, sql::CopiasEnPlanta, antes->IdPlanta));
    std::erase_if(copias, [&](const Recinto &copia) {
        const double suya = Lee<Recinto>(modulo.base, Lado::Proyecto, copia.IdRecinto)->Superficie.value_or(0);
        return copia.IdRecinto == sala.IdRecinto || suya <= 0 || crece < 0.98 * suya ||
               DondeSeEscribe(documento, copia.TextoCorto).empty() ||
               std::ranges::any_of(rotulosDelPlano(documento, copia.TextoCorto, aqui), porMedir);
    });
    return copias;
}

// Rooms that came with a copy of another flat, and have another size where they stand: only that plan has changed.
static std::vector<Recinto> copiasCambiadas(Modulo &modulo, const engine::Document &documento, const Lugar &lugar,
                                            qint64 recinto) {
    const auto sala = Lee<Recinto>(modulo.base, Lado::Proyecto, recinto);
    if (lugar.clase != Lugar::Recinto || !sala) return {};
    const double metros = ajustes.metrosPorUnidad();
    const auto medido = [&](engine::Point rotulo) {
        return std::ranges::any_of(NotasDe(documento), [&](const Nota &n) { return n.esRecintoEn(rotulo * metros); });
    };
    std::vector<Recinto> copias =
        leeRecintos(Consulta(modulo.base, Lado::Proyecto, sql::CopiasEnPlanta, sala->IdPlanta));
    std::erase_if(copias, [&](const Recinto &copia) {
        std::vector<engine::Point> rotulos = rotulosDelPlano(documento, copia.TextoCorto, lugar.bordes.front());
        std::erase_if(rotulos, medido);
        const auto alli = rotulos.size() == 1 ? ContornoAlrededor(documento, rotulos.front()) : std::nullopt;
        const double suya = Lee<Recinto>(modulo.base, Lado::Proyecto, copia.IdRecinto)->Superficie.value_or(0);
        return !alli || std::abs(Superficie(*alli) * metros * metros - suya) < 0.02;
    });
    return copias;
}

// What has been torn down can't be measured again, and would count for ever. Asked once all else has been.
static void quitaLosIdos(TForm1 &dibujo, Modulo &modulo) {
    engine::Document &documento = dibujo.documento();
    std::vector<std::int32_t> cambiados = Cambiados(documento);
    std::map<QChar, std::pair<std::vector<Recinto>, std::vector<std::int32_t>>> idos; // by the tool that measured them
    std::vector<Recinto> todos;
    for (const Nota &escrita : NotasDe(documento)) {
        if (!std::ranges::count(cambiados, escrita.marca())) continue;
        const Recinto uno = RecintoEn(modulo, {{.marca = escrita.marca(), .mismo = true}});
        if (!uno.IdRecinto) continue;
        const auto alli = ContornoMedido(documento, escrita.marca());
        const bool mudado = alli && estaEnOtroSitio(documento, uno, {Lugar::Recinto, {*alli}});
        const auto deOtro = [&](const Nota &otra) { // on the same floor, and up to date
            if (mudado || std::ranges::count(cambiados, otra.marca())) return false;
            const Recinto suyo = RecintoEn(modulo, {{.marca = otra.marca(), .mismo = true}});
            return suyo.IdRecinto && suyo.IdRecinto != uno.IdRecinto && suyo.IdPlanta == uno.IdPlanta;
        };
        if (QuedaAlgo(documento, escrita, deOtro)) return;
        auto &[recintos, marcas] = idos[escrita.sennas.front()];
        for (const Recinto &suyo : dibujados({escrita.marca()})) { // with its copies
            recintos.push_back(suyo.IdRecinto == uno.IdRecinto ? uno : suyo);
            todos.push_back(suyo);
        }
        marcas.push_back(escrita.marca());
    }
    if (todos.empty()) return;
    const auto respuesta = PreguntaGuardar(Traduce("Ya no hay nada donde se midió. ¿Quitarlo de la medición?") +
                                           "\n\n" + nombres(modulo, todos));
    if (respuesta != QMessageBox::Yes && respuesta != QMessageBox::No) return;
    engine::Undo paso(documento, "Medición");
    for (const auto &[herramienta, suyos] : idos) {
        const auto &[recintos, marcas] = suyos;
        std::erase_if(cambiados, [&](std::int32_t uno) { return std::ranges::count(marcas, uno); });
        if (respuesta == QMessageBox::No) continue;
        TomaHecha toma;
        if (!Haz(modulo.base, [&] {
                toma = TomaHecha(modulo.base, herramienta, {}, recintos);
                toma.termina(modulo.base, {});
            }))
            return;
        QuitaLugares(documento, Lugar::Clase(herramienta.toLatin1()), marcas);
        Tomas::de(dibujo, modulo).anade(std::move(toma), {});
    }
    PonCambiados(documento, cambiados);
    paso.commit();
    guardaLugares(dibujo, modulo.base);
}

// A gap without joinery needs no reference to be deducted.
static bool leFaltaReferencia(const Objeto &uno) {
    return uno.Calidad.isEmpty() &&
           (uno.Unidades > 0 || !std::holds_alternative<Vano>(LeeCarpinteria(uno.NombreBloque)));
}

// A door of another size than those that were there, whose reference had been typed beside them. Own joinery and gaps
// are told by their width, which no furniture has.
static bool vieneSinReferencia(const Objeto &nuevo, const Anteriores &antes) {
    const TipoCarpinteria *tipo = TipoDe(nuevo.NombreBloque);
    if (!leFaltaReferencia(nuevo) || (!tipo && !nuevo.Lo)) return false;
    const auto clase = [](const Objeto &uno) { return LeeCarpinteria(uno.NombreBloque).index(); };
    return !std::ranges::count(antes.objetos, nuevo.Texto, &Objeto::Texto) &&
           std::ranges::any_of(antes.objetos, [&](const Objeto &uno) {
               return !uno.Calidad.isEmpty() && TipoDe(uno.NombreBloque) == tipo &&
                      (tipo || (uno.Lo && clase(uno) == clase(nuevo)));
           });
}

void HazToma(TForm1 &dibujo, Modulo &modulo, const std::function<Tomado()> &accion, const Lugar &lugar,
             const std::vector<engine::Shape> &marcas, const Recinto &vacia) {
    engine::Document &documento = dibujo.documento();
    const std::vector<Medido> medidos = MedidoEn(documento, lugar);
    std::vector<Recinto> sobran = TambienMedidos(modulo, documento, medidos, vacia, true);
    std::erase_if(sobran, [&](const Recinto &uno) { return estaEnOtroSitio(documento, uno, lugar); });
    if (lugar.clase == Lugar::Recinto && !vacia.IdRecinto)
        std::ranges::copy(QuePasanDePlanta(modulo, documento, medidos), std::back_inserter(sobran));
    std::ranges::copy(copiasUnidas(modulo, documento, lugar, vacia), std::back_inserter(sobran));
    const auto ajenos = std::ranges::partition(sobran, [&](const Recinto &uno) { // another place of the room itself
        return uno.IdRecinto == vacia.IdRecinto;
    });
    if (!ajenos.empty()) { // a wall between them is gone, more walls are measured, or it passes to the next flat
        const auto respuesta =
            PreguntaGuardar(Traduce("Aquí dentro sigue medido otro recinto. ¿Quitarlo de la medición?") + "\n\n" +
                            nombres(modulo, {ajenos.begin(), ajenos.end()}));
        if (respuesta == QMessageBox::No)
            sobran.erase(ajenos.begin(), ajenos.end());
        else if (respuesta != QMessageBox::Yes)
            return;
    }
    const Anteriores antes(modulo.base, vacia, QChar(lugar.clase));
    const bool faltaba = !porMedirOtraVez(documento).empty();
    Tomado tomado;
    TomaHecha toma;
    QStringList varios;
    std::int32_t marca = 0;
    const bool hecho = Haz(modulo.base, [&] {
        toma = TomaHecha(modulo.base, QChar(lugar.clase), vacia, sobran);
        tomado = accion();
        QString medido = MedidoComo(modulo.base, vacia, QChar(lugar.clase));
        if (!vacia.IdRecinto && Dato<int>(modulo.base, Lado::Proyecto, sql::LugaresDeRecinto, tomado.recinto))
            medido += QString::number(numeroNuevo());
        marca = marcaDe(modulo.base, tomado.recinto, LindeDe(documento, lugar), medido);
        toma.termina(modulo.base, medido);
        const auto suyos = Anteriores(modulo.base, {.IdRecinto = tomado.recinto, .Marca = marca}, QChar(lugar.clase));
        tomado.olvidadas.removeIf([&](const QString &cual) { // typed beside it, and not in the assignments
            return std::ranges::none_of(suyos.objetos,
                                        [&](const Objeto &uno) { return uno.Texto == cual && leFaltaReferencia(uno); });
        });
        for (const Objeto &uno : suyos.objetos)
            if (vieneSinReferencia(uno, antes) && !tomado.olvidadas.contains(uno.Texto)) tomado.olvidadas += uno.Texto;
        varios = DeVariosCercos(modulo.base, documento, suyos.objetos, antes.objetos);
    });
    if (!hecho) return;
    muestra(modulo, tomado);
    if (!tomado.ajena.isEmpty())
        FIni->AnadeHistorial(Traduce("Esta referencia tiene otra medida que un hueco que la lleva:") + ' ' +
                             tomado.ajena);
    if (!tomado.olvidadas.isEmpty())
        FIni->AnadeHistorial(Traduce("Sin referencia, que otras de su clase llevan; asígnela y mida otra vez:") + ' ' +
                             tomado.olvidadas.join(", "));
    if (!varios.isEmpty())
        FIni->AnadeHistorial(Traduce("Puertas con distinto cerco llevan la misma referencia:") + ' ' +
                             varios.join("; "));
    const auto otros = TambienMedidos(modulo, documento, medidos, {.IdRecinto = tomado.recinto, .Marca = marca}, false);
    if (!otros.empty())
        FIni->AnadeHistorial(Traduce("Parte de este lugar sigue medida también en:") + ' ' + nombres(modulo, otros));
    std::vector<std::int32_t> fuera;
    if (vacia.IdRecinto) fuera.push_back(marca);
    for (const Recinto &uno : sobran)
        fuera.push_back(std::int32_t(uno.Marca.value_or(0)));
    for (const Medido &medido : medidos) // it came with a copy of the plan
        if (!vacia.IdRecinto && medido.mismo && medido.deOtro) fuera.push_back(medido.marca);
    engine::Undo paso(documento, "Medición");
    const QString nota = AnotaLugar(documento, marca, lugar, marcas, fuera);
    AnotaPlantasComunes(modulo, documento, medidos, marca);
    std::vector<std::int32_t> cambiados = Cambiados(documento);
    const auto queda = [&](std::int32_t uno) { // on this floor, the rest of a room that was parted
        const auto nuevo = Lee<Recinto>(modulo.base, Lado::Proyecto, tomado.recinto);
        const auto alli = ContornoMedido(documento, uno);
        return nuevo && alli && RecintoEn(modulo, {{.marca = uno, .mismo = true}}).IdPlanta == nuevo->IdPlanta &&
               engine::curves::area(*alli) > 1.25 * engine::curves::area(lugar.bordes.front());
    };
    std::erase_if(cambiados, [&](std::int32_t uno) { // where a floor is added, the others stay as they are on purpose
        return uno == marca || std::ranges::count(fuera, uno) ||
               (!vacia.IdRecinto &&
                std::ranges::any_of(medidos, [&](const Medido &m) { return m.mismo && m.marca == uno; }) &&
                !queda(uno));
    });
    PonCambiados(documento, cambiados);
    Tomas::de(dibujo, modulo).anade(std::move(toma), nota);
    paso.commit();
    guardaLugares(dibujo, modulo.base);
    std::vector<Recinto> copias = copiasDeAntes();
    const std::int32_t sala = MarcaDeRecinto(modulo, tomado.recinto);
    std::erase_if(copias, [&](const Recinto &copia) { return copia.Marca != sala; });
    for (const Medido &medido : medidos) // the same on other floors
        if (medido.mismo && std::ranges::count(cambiados, medido.marca))
            std::ranges::copy(dibujados({medido.marca}), std::back_inserter(copias));
    std::ranges::copy(copiasCambiadas(modulo, documento, lugar, tomado.recinto), std::back_inserter(copias));
    avisaDeCambios(copias);
    quitaLosIdos(dibujo, modulo);
    const bool sinAvisos = copias.empty() && otros.empty() && tomado.ajena.isEmpty() && tomado.olvidadas.isEmpty();
    if (faltaba && sinAvisos && porMedirOtraVez(documento).empty()) // what was said of others holds no more
        FIni->AnadeHistorial(textoNadaPorMedir());
}

void AvisaDePorMedir(TForm1 &dibujo) {
    avisaDeCambios(porMedirOtraVez(dibujo.documento()));
}

static bool cuentanMuebles() { // in this project
    return Dato<int>(ModuloDatosMedicion().base, Lado::Proyecto, sql::ObjetosDeRecintos) > 0;
}

// Rooms in which only the furniture has changed.
static void quitaLosDeMuebles(engine::Document &documento) {
    std::vector<std::int32_t> cambiados = Cambiados(documento);
    std::erase_if(cambiados, [&](std::int32_t uno) {
        const Nota *escrita = NotaDe(documento, Lugar::Recinto, uno);
        return escrita && ComoSeMidio(documento, *escrita).muros;
    });
    const engine::WithoutUndo callado(documento);
    PonCambiados(documento, cambiados);
}

static void avisaDePendientes(TForm1 *dibujo) {
    if (!dibujo || !FIni->barra("BarraMenuMedicion")->isVisible()) return;
    Base &base = ModuloDatosMedicion().base;
    static const auto otroProyecto = QObject::connect(
        &base, &Base::sustituida, FIni,
        [](Lado lado) {
            if (lado == Lado::Proyecto) avisaDePendientes(FIni->dibujoActivo());
        },
        Qt::QueuedConnection);
    recuperaLugares(*dibujo, base);
    if (!cuentanMuebles()) quitaLosDeMuebles(dibujo->documento());
    avisaDeCambios(porMedirOtraVez(dibujo->documento()));
    const auto otro = [&](std::int32_t marca, const QString &linde) {
        return Dato<int>(base, Lado::Proyecto, sql::MedidoEnOtroPlano, marca, linde) > 0;
    };
    avisaDe(dibujados(MedidosEnOtroPlano(dibujo->documento(), otro)),
            Traduce("Este proyecto tiene las medidas de otro plano en:"));
}

// After a step: what is no longer as it was measured, or is so again.
static void revisaMedido(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                         const Seguidos &suyos) {
    if (!documento.properties().has(Nota::etiqueta)) return; // nothing is measured in it
    const bool seMide = FIni->barra("BarraMenuMedicion")->isVisible();
    const auto esDeTrazo = [](const Asignacion &una) {
        return !una.Capa.isEmpty() || una.Color || una.TipoLin || una.Grueso;
    };
    const bool segunTrazo =
        !seMide || std::ranges::any_of(LeeTodo<Asignacion>(ModuloDatosMedicion().base, Lado::Proyecto), esDeTrazo);
    auto [cambiados, comoSeMidieron, distintos, corridos, iguales] =
        LugaresCambiados(documento, cambios, suyos, segunTrazo);
    SiguenContornos(documento, iguales);
    for (const std::int32_t uno : SiguenCorridos(documento, cambios, corridos)) {
        std::erase(cambiados, uno);
        comoSeMidieron.push_back(uno);
    }
    QuitaMarcas(documento, cambiados);
    OlvidaHuella(documento, distintos);
    const Revisados otros = LugaresConOtrosObjetos(documento, cambios, suyos);
    if (!otros.cambiados.empty() && (!seMide || cuentanMuebles())) // else that is seen when the measurement opens
        std::ranges::copy(otros.cambiados, std::back_inserter(cambiados));
    std::ranges::copy(otros.comoSeMidieron, std::back_inserter(comoSeMidieron));
    std::vector<std::int32_t> todos = Cambiados(documento);
    const bool vuelven =
        std::erase_if(todos, [&](std::int32_t uno) { return std::ranges::count(comoSeMidieron, uno) > 0; }) > 0;
    PonCambiados(documento, todos);
    AnadeCambiados(documento, cambiados);
    if (!seMide || (cambiados.empty() && !vuelven)) return;
    const std::vector<Recinto> porMedir = porMedirOtraVez(documento);
    avisaDeCambios(porMedir);
    if (vuelven && porMedir.empty()) FIni->AnadeHistorial(textoNadaPorMedir());
}

void RegistraToma(Registro &registro) {
    static Seguidos seguidos; // in the step that is ending
    pasoHecho += [](TForm1 &dibujo, const auto &cambios) { seguidos = SigueLugares(dibujo.documento(), cambios); };
    pasoAsentado += [](TForm1 &dibujo, const auto &cambios) {
        revisaMedido(dibujo.documento(), cambios, std::exchange(seguidos, {}));
    };
    registro.dibujoActivado += [](TForm1 &dibujo) { avisaDePendientes(&dibujo); };
    registro.dibujoAbierto += [](TForm1 &dibujo) { // also where another one was open, whose undo has gone
        delete dibujo.findChild<QObject *>(cuenta, Qt::FindDirectChildrenOnly);
    };
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(
            FIni->barra("BarraMenuMedicion")->toggleViewAction(), &QAction::toggled, &dibujo,
            [&dibujo] {
                if (FIni->dibujoActivo() == &dibujo) avisaDePendientes(&dibujo);
            },
            Qt::QueuedConnection);
    };
    registro.antesDeGuardar += [](engine::Document &documento) {
        engine::Properties notas = documento.properties();
        if (notas.remove(cuenta)) documento.setProperties(notas);
    };
}
