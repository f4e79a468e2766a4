/*
 * Replaces the measurement lines of marked objects and faces and stores what each one costs.
 * Recalcula lets Lineas work through the objects and then the faces, and clears the marks at the
 * end. Calidades lives as long as that run and keeps each quality and key it has read.
 * Presupuesto_Completo only sets the marks; the work follows from the transaction around it.
 */
#include "recalculo.h"

#include "cambios.h"
#include "consultas.h"
#include "lineas.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

// Defaults stand for a quality that has no row: no key lines, no code, no sizes. clave only points
// into the vectors that Calidades owns, so it must not be kept longer than that object.
struct DatosCalidad {
    std::span<const LineaClave> clave;
    bool conCodigo = false, hueco = false;
    double inferior = 0;
    Medidas medidas;
};

Medidas medidas(const Consulta &row, int first) {
    return {row.valor<Medida>(first), row.valor<Medida>(first + 1), row.valor<Medida>(first + 2),
            row.valor<Medida>(first + 3)};
}

// Qualities and keys are read once, however many faces have them.
class Calidades {
public:
    explicit Calidades(Base &from)
        : base(from), calidad(base, proyecto, sql::DatosCalidad), lineas(base, proyecto, sql::LineasDeClave) {}

    // An id without a row keeps its default entry and is not asked for again. Callers may hold the
    // returned reference while other qualities are read, as deParamentos does around huecos:
    // unordered_map does not move its elements when it grows.
    const DatosCalidad &operator()(qint64 id) {
        const auto [at, first] = leidas.try_emplace(id);
        DatosCalidad &data = at->second;
        if (first && calidad.con(id).siguienteFila())
            data = {clave(calidad.valor<qint64>(0)), calidad.valor<bool>(1), calidad.valor<bool>(2),
                    calidad.valor<double>(3), medidas(calidad, 4)};
        return data;
    }

private:
    const std::vector<LineaClave> &clave(qint64 id) {
        const auto [at, first] = claves.try_emplace(id);
        if (!first) return at->second;
        // A factor takes two neighbouring columns, the sign and then the value: factor(5) reads 5
        // and 6, factor(13) reads 13 and 14. An empty sign counts as a multiplication.
        const auto factor = [&](int column) {
            const QString sign = lineas.valor<QString>(column);
            return Factor{sign.isEmpty() ? u'*' : sign[0].unicode(), lineas.valor<Medida>(column + 1)};
        };
        for (lineas.con(id); lineas.siguienteFila();)
            at->second.push_back({lineas.valor<qint64>(0), lineas.valor<double>(1), factor(5), factor(7), factor(9),
                                  factor(11), factor(13), lineas.valor<double>(2), lineas.valor<double>(3),
                                  lineas.valor<double>(4)});
        return at->second;
    }

    Base &base;
    Consulta calidad, lineas;
    std::unordered_map<qint64, DatosCalidad> leidas;
    std::unordered_map<qint64, std::vector<LineaClave>> claves;
};

struct Elemento { // a face or an object
    qint64 id = 0;
    double unidades = 0;
    Enlace idCalidad;
    double presup = 0; // as it is stored
};

// Writes the lines of what was marked, and what each element costs.
class Lineas {
public:
    explicit Lineas(Base &from) : base(from), calidades(from), ponLinea(from, proyecto, sql::PonLinea) {}

    void deObjetos() {
        std::vector<Elemento> objects;
        for (Consulta query(base, proyecto, sql::ObjetosMarcados); query.siguienteFila();)
            objects.push_back(elemento(query));
        Consulta remove(base, proyecto, sql::QuitaLineasObjeto), setBudget(base, proyecto, sql::PonPresupObjeto);
        for (const Elemento &object : objects) {
            // The old lines go even when the object has no quality or one without code; result
            // then stays empty and no line takes their place.
            remove.con(object.id).ejecuta();
            const DatosCalidad &quality = calidades(object.idCalidad.value_or(0));
            Medicion result;
            // The amount is reckoned with positive units, so -2 gives the same Presup as 2. The
            // sign only decides below whether lines are written.
            if (quality.conCodigo) result = CalculaCalidad(std::abs(object.unidades), quality.medidas, quality.clave);
            if (object.unidades > 0) // openings cost nothing by themselves
                for (const LineaMedicion &line : result.lineas)
                    escribe(line, 0, object.id, object.idCalidad);
            // Written only when it differs from the stored amount, which spares an update for each
            // object that comes out the same.
            if (result.Presup != object.presup) setBudget.con(object.id, result.Presup).ejecuta();
        }
    }

    void deParamentos() {
        // All marked faces are read before the first line is removed or written, so the loop below
        // does not change tables under an open query.
        std::vector<std::pair<Elemento, Medidas>> faces;
        for (Consulta query(base, proyecto, sql::ParamentosMarcados); query.siguienteFila();)
            faces.emplace_back(elemento(query), medidas(query, 4));
        Consulta remove(base, proyecto, sql::QuitaLineasParamento), setBudget(base, proyecto, sql::PonPresupParamento),
            objects(base, proyecto, sql::ObjetosDeParamento);
        for (const auto &[face, sizes] : faces) {
            remove.con(face.id).ejecuta();
            const DatosCalidad &quality = calidades(face.idCalidad.value_or(0));
            // Sizes of the quality are passed first and those of the face second; huecos does it
            // the other way round, with the drawn ones first. A quality without code contributes
            // no sizes.
            const Medidas measured = CompletaMedidas(quality.conCodigo ? quality.medidas : Medidas(), sizes);
            const Medicion result =
                CalculaCalidad(Redondeados(face.unidades), measured, quality.clave, huecos(objects.con(face.id)));
            for (const LineaMedicion &line : result.lineas)
                escribe(line, face.id, line.IdObjeto, face.idCalidad);
            if (result.Presup != face.presup) setBudget.con(face.id, result.Presup).ejecuta();
        }
    }

private:
    static Elemento elemento(const Consulta &row) {
        return {row.valor<qint64>(0), row.valor<double>(1), row.valor<Enlace>(2), row.valor<double>(3)};
    }

    std::vector<Hueco> huecos(Consulta &objects) {
        std::vector<Hueco> openings;
        while (objects.siguienteFila()) {
            // An object counts as an opening when its quality says so or when it has a drawn
            // length. Others on the same face are left out and take nothing off.
            const DatosCalidad &quality = calidades(objects.valor<qint64>(2));
            // One reference may serve for windows of several sizes: each comes off as it was drawn.
            const Medidas drawn{.Lo = objects.valor<Medida>(3), .Al = objects.valor<Medida>(4)};
            if (quality.hueco || drawn.Lo)
                openings.push_back({objects.valor<qint64>(0), objects.valor<double>(1),
                                    CompletaMedidas(drawn, quality.medidas), quality.inferior});
        }
        return openings;
    }

    void escribe(const LineaMedicion &line, qint64 face, qint64 object, Enlace quality) {
        ponLinea.con(line.IdPartida, face, object, quality, line.Ud, line.Lo, line.La, line.Al, line.Ax).ejecuta();
    }

    Base &base;
    Calidades calidades;
    Consulta ponLinea;
};

} // namespace

void Recalcula(Base &base) {
    Ejecuta(base, proyecto, sql::Borracalidadvacia);
    {
        Lineas lines(base);
        lines.deObjetos();
        lines.deParamentos();
    }
    // Marks go last because both passes find their rows by them. The block above has ended by
    // then, and with it the prepared queries of Lineas.
    for (const char *done : sql::QuitaMarcas)
        Ejecuta(base, proyecto, done);
}

void Presupuesto_Completo(Base &base) {
    EnTransaccion(base, [&] {
        for (const char *mark : sql::MarcaTodo)
            Ejecuta(base, proyecto, mark);
    });
}

} // namespace medicion
