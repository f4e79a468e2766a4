#include "toma_hecha.h"

#include "arbol.h"
#include "calidades.h"
#include "consultas.h"

#include <unordered_set>

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;
constexpr const char *hechas[] = {Recinto::Tabla, Paramento::Tabla, Objeto::Tabla};

qint64 ultima(Base &base, const char *tabla) {
    return Dato<qint64>(base, proyecto, sql::UltimaClave, tabla);
}

using Ids = std::unordered_set<qint64>;
bool esta(const Ids &ids, const Enlace &id) {
    return id && ids.contains(*id);
}

template <class T, class Condicion>
std::vector<T> leeFilas(Base &base, Condicion vale) {
    std::vector<T> todas = LeeTodo<T>(base, proyecto);
    std::erase_if(todas, [&](const T &fila) { return !vale(fila); });
    return todas;
}

template <class T>
void borra(Base &base, const std::vector<T> &filas) {
    for (const T &fila : filas)
        Borra<T>(base, proyecto, tablas::id(fila));
}

template <class T>
bool hay(Base &base, const Enlace &id) {
    return id && Lee<T>(base, proyecto, *id);
}

// Its row of the qualities says something of the user's own: a name, or without one what he has typed beside it.
bool escrita(Base &base, const Objeto &objeto) {
    if (!objeto.Calidad.isEmpty()) return true;
    const auto suya = Lee<Calidad>(base, proyecto, objeto.IdCalidad.value_or(0));
    return suya && (suya->Inferior || suya->La || !suya->Clave.isNull() || (suya->Lo && suya->LoPropia) ||
                    (suya->Al && suya->AlPropia));
}

// So many of them get the reference of that one.
void daReferencia(Base &base, qint64 id, const Objeto &de, double veces) {
    Objeto objeto = *Lee<Objeto>(base, proyecto, id), suya = objeto;
    const double quedan = std::abs(objeto.Unidades) - veces;
    if (quedan > 0) {
        objeto.Unidades = std::copysign(quedan, objeto.Unidades);
        objeto.UdTomadas = objeto.Unidades;
        Escribe(base, proyecto, objeto);
        suya.IdObjeto = 0;
        suya.Unidades = std::copysign(veces, objeto.Unidades);
        suya.UdTomadas = suya.Unidades;
    }
    suya.Calidad = de.Calidad;
    suya.IdCalidad = de.IdCalidad;
    if (!suya.NombreBloque.isEmpty()) suya.Tomada = de.Tomada; // else that of the assignments
    if (suya == objeto) return;
    Escribe(base, proyecto, suya);
    IgualaMedidas(base, suya.IdCalidad.value_or(0));
}

} // namespace

TomaHecha::TomaHecha(Base &base, QChar herramienta, const Recinto &vacia, const std::vector<Recinto> &sobran)
    : viejas(base, vacia, herramienta), deNuevo(vacia.IdRecinto) {
    Ids salas, caras;
    std::vector<Anteriores> partes; // of rooms that have other places, too
    for (const Recinto &sala : sobran)
        if (sala.IdRecinto == deNuevo || Dato<int>(base, proyecto, sql::LugaresDeRecinto, sala.IdRecinto) > 1)
            partes.emplace_back(base, sala, herramienta);
        else if (salas.insert(sala.IdRecinto).second)
            sobrantes.recintos.push_back(Lee<Recinto>(base, proyecto, sala.IdRecinto).value_or(sala)); // all of it
    sobrantes.paramentos = leeFilas<Paramento>(
        base, [&](const Paramento &p) { return esta(salas, p.IdRecinto) && caras.insert(p.IdParamento).second; });
    sobrantes.objetos =
        leeFilas<Objeto>(base, [&](const Objeto &o) { return esta(salas, o.IdRecinto) || esta(caras, o.IdParamento); });
    for (const Anteriores &parte : partes) {
        std::ranges::copy(parte.paramentos, std::back_inserter(sobrantes.paramentos));
        for (const auto *objetos : {&parte.objetos, &parte.escritos})
            std::ranges::copy(*objetos, std::back_inserter(sobrantes.objetos));
    }
    antes = lee(base);
    for (std::size_t i = 0; i < hecho.size(); ++i)
        hecho[i].tras = hecho[i].hasta = ultima(base, hechas[i]);
    calidades = ultima(base, Calidad::Tabla);
}

void TomaHecha::termina(Base &base, const QString &medido) {
    for (std::size_t i = 0; i < hecho.size(); ++i)
        hecho[i].hasta = ultima(base, hechas[i]);
    Ejecuta(base, proyecto, sql::PonMedidoParamentos, medido, hecho[1].tras);
    Ejecuta(base, proyecto, sql::PonMedidoObjetos, medido, hecho[2].tras);
    if (deNuevo || sobrantes != Filas()) {
        Filas todas = sobrantes;
        todas.paramentos.insert(todas.paramentos.end(), viejas.paramentos.begin(), viejas.paramentos.end());
        for (const auto *objetos : {&viejas.objetos, &viejas.escritos})
            todas.objetos.insert(todas.objetos.end(), objetos->begin(), objetos->end());
        anteriores = conCalidades(base, todas);
        cambiaEscritos(base);
        conservaReferencias(base);
        for (const auto *objetos : {&viejas.objetos, &sobrantes.objetos})
            borra(base, *objetos);
        for (const auto *caras : {&viejas.paramentos, &sobrantes.paramentos})
            borra(base, *caras);
        borra(base, sobrantes.recintos);
        for (const Objeto &objeto : todas.objetos)
            IgualaMedidas(base, objeto.IdCalidad.value_or(0));
        viejas = {};
        sobrantes = {};
        hecho[2].hasta = ultima(base, Objeto::Tabla); // some were parted by their references
    }
    tomadas = suyas(base);
    despues = lee(base);
}

void TomaHecha::cambiaEscritos(Base &base) {
    const std::vector<Paramento> nuevos =
        leeFilas<Paramento>(base, [&](const Paramento &p) { return hecho[1].tiene(p.IdParamento); });
    if (nuevos.empty()) return;
    for (Objeto objeto : viejas.escritos) {
        const auto enSuLugar = std::ranges::find_if(nuevos, [&](const Paramento &nuevo) {
            const Paramento *vieja = Antecesor(viejas.paramentos, nuevos, std::size_t(&nuevo - nuevos.data()));
            return vieja && vieja->IdParamento == *objeto.IdParamento;
        });
        objeto.IdParamento = (enSuLugar == nuevos.end() ? nuevos.front() : *enSuLugar).IdParamento;
        Escribe(base, proyecto, objeto);
    }
}

void TomaHecha::conservaReferencias(Base &base) {
    const auto tomados = [&](const auto &fila) { return hecho[1].tiene(tablas::id(fila)); };
    const std::vector<Paramento> nuevos = leeFilas<Paramento>(base, tomados);
    const std::vector<Objeto> nuevas =
        leeFilas<Objeto>(base, [&](const Objeto &o) { return hecho[2].tiene(o.IdObjeto); });
    // One that got its reference by its layer or the like has no block's name.
    const auto cuantos = [](const std::vector<Objeto> &entre, const Objeto &como) {
        double suyos = 0;
        for (const Objeto &uno : entre)
            if (uno.NombreBloque == como.NombreBloque &&
                (!como.NombreBloque.isEmpty() ||
                 (TextoMedido(uno) == TextoMedido(como) && uno.IdCalidad == como.IdCalidad)))
                suyos += UnidadesMedidas(uno);
        return suyos;
    };
    std::vector<Objeto> todas = viejas.objetos; // and those of a room that has become a part of this one
    std::ranges::copy(sobrantes.objetos, std::back_inserter(todas));
    std::map<Enlace, Enlace> caras; // of the new ones, those whose place they take
    for (std::size_t i = 0; i < nuevos.size(); ++i)
        if (const Paramento *vieja = Antecesor(viejas.paramentos, nuevos, i))
            caras[nuevos[i].IdParamento] = vieja->IdParamento;
    conservaEscritas(base, nuevas, todas, caras);
    for (Objeto objeto : nuevas) {
        if (objeto.NombreBloque.isEmpty()) continue;
        const Enlace suya = caras[objeto.IdParamento];
        Objeto como; // one on the same face, or else on any
        int mejor = 0;
        const bool habia = std::ranges::count(todas, objeto.NombreBloque, &Objeto::NombreBloque);
        const bool habiaEnSuCapa = std::ranges::any_of(todas, [&](const Objeto &una) {
            return una.NombreBloque == objeto.NombreBloque && una.Capa == objeto.Capa;
        });
        for (const Objeto &una : todas) {
            const bool misma = una.NombreBloque == objeto.NombreBloque;
            // A copied one only says what it is, and one whose wall has another thickness now is another block: the old
            // one has fewer.
            if (!misma && (TextoMedido(una) != objeto.Texto || (habia && una.NombreBloque.isEmpty()) ||
                           cuantos(nuevas, una) >= cuantos(todas, una)))
                continue;
            if (habiaEnSuCapa && !una.Capa.isEmpty() && una.Capa != objeto.Capa) continue; // it may be torn down
            const int vale = 1 + 2 * misma + (suya && una.IdParamento == suya);
            if (vale < mejor || (vale == mejor && vale % 2)) continue;
            Objeto suyo = una;
            if (!escrita(base, una)) { // it takes what others like it have got since
                const CalidadDeBloque comun = CalidadBloque(base, una.NombreBloque, objeto.Capa, objeto.Unidades < 0);
                if (comun.Calidad.isEmpty()) continue;
                suyo.IdCalidad = comun.IdCalidad;
                suyo.Calidad = suyo.Tomada = comun.Calidad;
            }
            mejor = vale;
            como = suyo;
        }
        if (mejor) {
            daReferencia(base, objeto.IdObjeto, como, std::abs(objeto.Unidades));
            objeto.IdCalidad = como.IdCalidad;
        }
        separaOtrasReferencias(base, objeto, suya);
    }
    conservaFilas(base, caras);
}

// As many as the user has typed, and how he describes them; what was drawn or erased since then comes or goes.
void TomaHecha::conservaFilas(Base &base, const std::map<Enlace, Enlace> &caras) const {
    std::vector<Objeto> cambiadas = viejas.objetos;
    std::erase_if(cambiadas, [](const Objeto &o) {
        return !o.UdTomadas || (o.Unidades == o.UdTomadas && o.Texto == o.TextoTomado);
    });
    if (cambiadas.empty()) return;
    const auto sinSucesora = [&](const Enlace &cara) { // as that of a wall that has another thickness now
        return std::ranges::none_of(caras, [&](const auto &una) { return una.second == cara; });
    };
    for (Objeto &objeto : leeFilas<Objeto>(base, [&](const Objeto &o) { return o.IdObjeto > hecho[2].tras; })) {
        const auto suya = caras.find(objeto.IdParamento);
        const qint64 cara = suya == caras.end() ? 0 : suya->second.value_or(0);
        const auto vieja = std::ranges::find_if(cambiadas, [&](const Objeto &una) {
            return (una.IdParamento.value_or(0) == cara || (!cara && sinSucesora(una.IdParamento))) &&
                   una.TextoTomado == objeto.Texto && una.Calidad == objeto.Calidad &&
                   std::signbit(*una.UdTomadas) == std::signbit(objeto.Unidades);
        });
        if (vieja == cambiadas.end()) continue;
        const double veces = std::abs(vieja->Unidades) + std::abs(objeto.Unidades) - UnidadesMedidas(*vieja);
        if (vieja->Unidades != vieja->UdTomadas && veces >= 0) objeto.Unidades = std::copysign(veces, vieja->Unidades);
        objeto.Texto = vieja->Texto;
        Escribe(base, proyecto, objeto);
        cambiadas.erase(vieja);
    }
}

// Equal ones that had others on that face, or in the room that has become a part of this one, keep them.
void TomaHecha::separaOtrasReferencias(Base &base, const Objeto &objeto, Enlace cara) const {
    std::vector<Objeto> iguales = viejas.objetos;
    std::erase_if(iguales, [&](const Objeto &una) { return !cara || una.IdParamento != cara; });
    std::ranges::copy_if(sobrantes.objetos, std::back_inserter(iguales),
                         [](const Objeto &una) { return una.IdParamento.has_value(); });
    std::erase_if(iguales, [&](const Objeto &una) { return una.NombreBloque != objeto.NombreBloque; });
    double suyas = 0, quedan = std::abs(objeto.Unidades);
    for (const Objeto &una : iguales)
        if (una.IdCalidad == objeto.IdCalidad) suyas += UnidadesMedidas(una);
    for (const Objeto &una : iguales) {
        const double veces = UnidadesMedidas(una);
        if (una.IdCalidad == objeto.IdCalidad || !escrita(base, una) || quedan - veces < std::max(suyas, 1.0)) continue;
        daReferencia(base, objeto.IdObjeto, una, veces);
        quedan -= veces;
    }
}

// What the assignments have given a reference, and the user another one since, keeps that. What is new has theirs.
void TomaHecha::conservaEscritas(Base &base, std::vector<Objeto> nuevas, std::vector<Objeto> todas,
                                 const std::map<Enlace, Enlace> &caras) const {
    if (std::ranges::none_of(todas, TieneOtraReferencia<Objeto>)) return;
    std::ranges::stable_partition(todas, TieneOtraReferencia<Objeto>);
    for (Objeto &una : todas)
        una.Unidades = una.UdTomadas.value_or(una.Unidades);
    std::erase_if(nuevas, [](const Objeto &una) { return !una.NombreBloque.isEmpty(); });
    constexpr int igual = 8;
    const auto parecido = [&](const Objeto &nueva, const Objeto &vieja) {
        const bool tomada = nueva.Tomada.compare(vieja.Tomada, Qt::CaseInsensitive) == 0;
        if (nueva.Texto != TextoMedido(vieja) || (!tomada && nueva.Capa != vieja.Capa)) return 0;
        const auto cara = caras.find(nueva.IdParamento);
        const bool alli = vieja.IdParamento == (cara == caras.end() ? Enlace() : cara->second);
        return 1 + 4 * tomada + 2 * alli + (std::signbit(nueva.Unidades) == std::signbit(vieja.Unidades));
    };
    for (int cuanto = igual; cuanto > 0; --cuanto) // each takes the place of one
        for (Objeto &nueva : nuevas)
            for (Objeto &vieja : todas) {
                const double veces = std::min(std::abs(nueva.Unidades), std::abs(vieja.Unidades));
                if (veces <= 0 || parecido(nueva, vieja) != cuanto) continue;
                if (TieneOtraReferencia(vieja)) daReferencia(base, nueva.IdObjeto, vieja, veces);
                nueva.Unidades -= std::copysign(veces, nueva.Unidades);
                vieja.Unidades -= std::copysign(veces, vieja.Unidades);
            }
    for (const Objeto &nueva : nuevas) // made for it, and not wanted
        if (const qint64 suya = nueva.IdCalidad.value_or(0); suya > calidades && SePuedeBorrarCalidad(base, suya))
            Borra<Calidad>(base, proyecto, suya);
}

TomaHecha::Filas TomaHecha::suyas(Base &base) const {
    Ids salas, caras;
    Filas suyas;
    suyas.recintos = leeFilas<Recinto>(
        base, [&](const Recinto &r) { return hecho[0].tiene(r.IdRecinto) && salas.insert(r.IdRecinto).second; });
    suyas.paramentos = leeFilas<Paramento>(base, [&](const Paramento &p) {
        return (hecho[1].tiene(p.IdParamento) || esta(salas, p.IdRecinto)) && caras.insert(p.IdParamento).second;
    });
    suyas.objetos = leeFilas<Objeto>(base, [&](const Objeto &o) {
        return hecho[2].tiene(o.IdObjeto) || esta(salas, o.IdRecinto) || esta(caras, o.IdParamento);
    });
    return suyas;
}

QString TomaHecha::quita(Base &base) {
    const Filas ahora = suyas(base);
    if (ahora != tomadas) {
        const Enlace sala = ahora.paramentos.empty() ? Enlace() : ahora.paramentos.front().IdRecinto;
        const auto una = ahora.recintos.empty() ? Lee<Recinto>(base, proyecto, sala.value_or(0))
                                                : std::optional(ahora.recintos.front());
        sigue = true;
        return una ? una->TextoCorto + ' ' : QString();
    }
    sigue = false;
    quitadas = saca(base, ahora);
    pone(base, anteriores);
    cambia(base, despues, antes);
    return {};
}

void TomaHecha::devuelve(Base &base) {
    if (sigue) return;
    saca(base, anteriores.filas);
    pone(base, quitadas);
    cambia(base, antes, despues);
}

TomaHecha::Sala TomaHecha::lee(Base &base) const {
    const auto una = Lee<Recinto>(base, proyecto, deNuevo);
    return una ? Sala{una->TextoCorto, una->Superficie, una->Linde, una->Marca, una->Toma} : Sala();
}

void TomaHecha::cambia(Base &base, const Sala &de, const Sala &a) const {
    auto una = Lee<Recinto>(base, proyecto, deNuevo);
    if (!una) return;
    if (una->TextoCorto == de.nombre) una->TextoCorto = a.nombre;
    if (una->Superficie == de.area) una->Superficie = a.area;
    una->Linde = a.linde;
    una->Marca = a.marca;
    una->Toma = a.toma;
    GuardaRecinto(base, *una);
}

TomaHecha::Fuera TomaHecha::conCalidades(Base &base, const Filas &filas) {
    Ids usadas;
    for (const Paramento &paramento : filas.paramentos)
        usadas.insert(paramento.IdCalidad.value_or(0));
    for (const Objeto &objeto : filas.objetos)
        usadas.insert(objeto.IdCalidad.value_or(0));
    return {filas, leeFilas<Calidad>(base, [&](const Calidad &c) { return usadas.contains(c.IdCalidad); })};
}

TomaHecha::Fuera TomaHecha::saca(Base &base, const Filas &filas) {
    const Fuera fuera = conCalidades(base, filas);
    borra(base, filas.objetos);
    borra(base, filas.paramentos);
    borra(base, filas.recintos);
    return fuera;
}

void TomaHecha::pone(Base &base, const Fuera &fuera) {
    Nuevas<Calidad> calidad(base, proyecto);
    for (const Calidad &una : fuera.calidades) // private ones went with what had them
        if (!hay<Calidad>(base, una.IdCalidad) && !CalidadDe(base, proyecto, una.Codigo)) calidad(una);
    Nuevas<Recinto> recinto(base, proyecto);
    for (const Recinto &uno : fuera.filas.recintos)
        if (hay<Planta>(base, uno.IdPlanta)) recinto(uno);
    Nuevas<Paramento> paramento(base, proyecto);
    for (const Paramento &uno : fuera.filas.paramentos)
        if (hay<Recinto>(base, uno.IdRecinto)) paramento(uno);
    Nuevas<Objeto> objeto(base, proyecto);
    for (const Objeto &uno : fuera.filas.objetos)
        if (hay<Recinto>(base, uno.IdRecinto) || hay<Paramento>(base, uno.IdParamento)) objeto(uno);
}

} // namespace medicion
