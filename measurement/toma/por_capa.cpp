#include "por_capa.h"

#include "avisos.h"
#include "calidades.h"
#include "cambios.h"
#include "carpinteria.h"
#include "clases_elemento.h"
#include "lectura/huecos.h"
#include "nota_lugar.h"
#include "particiones_medidas.h"
#include "recinto_medido.h"
#include "traduccion.h"

#include <set>

using namespace engine;

namespace medicion {

namespace {

// The layers of what is called so in a room: its note has none.
QStringList capasEn(const Document &documento, const Polyline &contorno, const QString &texto) {
    const Huecos huecos = HuecosDeRecinto(documento, contorno);
    QStringList capas;
    for (const auto *suyos : {&huecos.aberturas, &huecos.objetos})
        for (const Id id : *suyos) {
            const auto *bloque = documento[id].as<Insert>();
            if (!bloque) continue;
            const QString nombre = documento.blocks()[bloque->block].name;
            if (nombre == texto || DescripcionCarpinteria(ClaveCarpinteria(documento, *bloque)) == texto)
                capas += documento.layers()[documento[id].layer].name;
        }
    return capas;
}

// The layers where what has a quality was measured, as far as this drawing knows.
std::map<qint64, QStringList> capasDe(Base &base, const Document &documento, bool paraRecinto) {
    std::map<qint64, std::int32_t> salas, recintos;                // numbers of rooms, and rooms of faces
    std::map<std::pair<QString, std::int32_t>, QStringList> notas; // of what that tool measured there
    std::map<qint64, QStringList> capas;
    std::set<qint64> deRecintos;
    for (const Nota &escrita : NotasDe(documento))
        notas[{escrita.sennas.left(1), escrita.marca()}] = escrita.capas();
    const auto anade = [&](const auto &fila, std::int32_t sala) {
        if (!fila.Medido.startsWith(QChar(Lugar::Recinto)))
            capas[fila.IdCalidad.value_or(0)] += notas[{fila.Medido.left(1), MarcaAparte(fila.Medido).value_or(sala)}];
    };
    for (const Recinto &sala : LeeTodo<Recinto>(base, Lado::Proyecto))
        salas[sala.IdRecinto] = std::int32_t(sala.Marca.value_or(0));
    for (const Paramento &cara : LeeTodo<Paramento>(base, Lado::Proyecto))
        anade(cara, recintos[cara.IdParamento] = salas[cara.IdRecinto.value_or(0)]);
    for (const Objeto &objeto : LeeTodo<Objeto>(base, Lado::Proyecto)) {
        const std::int32_t sala =
            objeto.IdParamento ? recintos[*objeto.IdParamento] : salas[objeto.IdRecinto.value_or(0)];
        anade(objeto, sala);
        if (!objeto.Medido.startsWith(QChar(Lugar::Recinto)) || objeto.Unidades < 0) continue; // those cost nothing
        if (paraRecinto) // all rooms share it, whatever the layers of their floors
            deRecintos.insert(objeto.IdCalidad.value_or(0));
        else if (const auto contorno = ContornoMedido(documento, MarcaAparte(objeto.Medido).value_or(sala)))
            capas[objeto.IdCalidad.value_or(0)] += capasEn(documento, *contorno, objeto.Texto);
    }
    for (const qint64 calidad : deRecintos)
        capas.erase(calidad);
    return capas;
}

class PorCapa {
public:
    PorCapa(Base &suya, const Document &dibujo, const Anteriores &anteriores, bool deRecinto = false)
        : base(suya), documento(dibujo), antes(anteriores), referencias(suya, dibujo), paraRecinto(deRecinto) {}
    void muro(const ParteMuro &parte) {
        const Entity &cara = documento[parte.caras[0]];
        const int milimetros = MilimetrosGrueso(parte.grueso);
        const QString grueso = TextoGrueso(parte.grueso), comun = referencias(cara, grueso);
        const auto deAntes = [&](const Paramento &uno) { // whatever the user calls it now
            return uno.Texto == TextoParticion(milimetros) || uno.Tomada == comun;
        };
        if (referencias.esGeneral(cara, comun))
            anade(cara, grueso, comun, CalidadDe(base, Lado::Proyecto, comun), comun,
                  std::ranges::any_of(antes.paramentos, deAntes));
    }
    void bloque(const Entity &uno) {
        if (!uno.as<Insert>()) return;
        const Pieza pieza = LeeAbertura(documento, uno, referencias);
        const QString &comun = pieza.referencia;
        if (!comun.isEmpty() && !referencias.esGeneral(uno, comun)) return;
        const bool hueco = EsCarpinteria(ClaseDe(documento, uno));
        const QString texto = hueco ? DescripcionCarpinteria(pieza.nombre) : pieza.nombre;
        const auto conOtra = [&](const Objeto &una) { // which the user has typed there
            return TextoMedido(una) == texto && una.Capa == pieza.capa && TieneOtraReferencia(una);
        };
        if (std::ranges::any_of(antes.objetos, conOtra)) return;
        const auto yaContada = [&](const Objeto &una) { // else it takes what others like it have got since
            return una.NombreBloque == pieza.nombre && una.Unidades > 0 && !una.Calidad.isEmpty();
        };
        const auto suya =
            Lee<Calidad>(base, Lado::Proyecto,
                         comun.isEmpty() ? CalidadBloque(base, pieza.nombre, pieza.capa).IdCalidad.value_or(0)
                                         : CalidadDe(base, Lado::Proyecto, comun));
        QString referencia = suya ? suya->Codigo : comun;
        if (referencia.isEmpty()) // the same for all would be given to all of them at once
            referencia = hueco ? texto.left(1) : texto;
        anade(uno, Variante(documento, uno), comun.isEmpty() ? pieza.nombre : comun, suya ? suya->IdCalidad : 0,
              referencia, std::ranges::any_of(antes.objetos, yaContada));
    }
    std::vector<Asignacion> aparte() const {
        std::map<qint64, QStringList> medidas = capasDe(base, documento, paraRecinto);
        std::vector<Asignacion> todas;
        for (const Iguales &unos : clases) {
            QStringList suyas = unos.calidad ? medidas[unos.calidad] : QStringList();
            const auto sigue = [&](const Asignacion &fila) { return suyas.contains(fila.Capa); };
            if (unos.deAntes && (paraRecinto || std::ranges::none_of(unos.filas, sigue))) continue;
            if (suyas.isEmpty() && !paraRecinto) suyas += unos.filas.front().Capa; // all are measured at once
            if (!suyas.isEmpty()) std::ranges::copy_if(unos.filas, std::back_inserter(todas), std::not_fn(sigue));
        }
        return todas;
    }

private:
    struct Iguales {
        QString comun{}; // what those that cost the same share
        qint64 calidad = 0;
        bool deAntes = false;            // measured here before
        std::vector<Asignacion> filas{}; // one for each layer and size
    };
    void anade(const Entity &una, const QString &variante, const QString &comun, qint64 calidad,
               const QString &referencia, bool deAntes) {
        Asignacion fila =
            AsignacionesPara(documento, {.clases{{ClaseDe(documento, una), variante}}, .capas{una.layer}}).front();
        fila.Calidad = referencia + ' ' + fila.Capa;
        auto unos = std::ranges::find(clases, comun, &Iguales::comun);
        if (unos == clases.end()) unos = clases.insert(unos, {comun, calidad, deAntes});
        const auto igual = [&](const Asignacion &otra) {
            return otra.Elemento == fila.Elemento && otra.Capa == fila.Capa && otra.Nombre1 == fila.Nombre1;
        };
        if (std::ranges::none_of(unos->filas, igual)) unos->filas.push_back(fila);
    }

    Base &base;
    const Document &documento;
    const Anteriores &antes;
    const Referencias referencias;
    const bool paraRecinto; // which shows one state
    std::vector<Iguales> clases{};
};

} // namespace

std::vector<Asignacion> ReferenciasPorCapa(Base &base, const Document &documento, const PartesMuros &muros,
                                           bool conCarpinterias, const Anteriores &antes) {
    PorCapa suyas(base, documento, antes);
    std::vector<Id> aberturas;
    for (const auto &[carpinteria, hueco] : muros.sueltas)
        aberturas.push_back(carpinteria);
    for (const ParteMuro &parte : muros.partes)
        if (parte.hueco)
            std::ranges::copy(HuecosDeRecinto(documento, parte.contorno).aberturas, std::back_inserter(aberturas));
        else
            suyas.muro(parte);
    if (conCarpinterias)
        for (const Id id : aberturas)
            suyas.bloque(documento[id]);
    return suyas.aparte();
}

std::vector<Asignacion> ReferenciasPorCapa(Base &base, const Document &documento, std::span<const Id> bloques,
                                           const Anteriores &antes, bool paraRecinto) {
    PorCapa suyas(base, documento, antes, paraRecinto);
    for (const Id id : bloques)
        suyas.bloque(documento[id]);
    return suyas.aparte();
}

bool PreguntaPorCapa(Base &base, const std::vector<Asignacion> &aparte) {
    if (aparte.empty()) return true;
    QStringList nombres;
    for (const Asignacion &una : aparte)
        nombres += una.Calidad;
    nombres.removeDuplicates();
    const auto respuesta = PreguntaGuardar(
        Traduce("En otras capas los hay iguales a estos. ¿Darles una referencia propia, con su precio?") + "\n\n" +
        nombres.join("; "));
    if (respuesta == QMessageBox::No) return true;
    return respuesta == QMessageBox::Yes && Haz(base, [&] {
               for (const Asignacion &una : aparte)
                   Escribe(base, Lado::Proyecto, una);
               CopiaAsignaciones(base, Lado::General);
           });
}

} // namespace medicion
