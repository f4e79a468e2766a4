#include "recalculo.h"

#include "cambios.h"
#include "consultas.h"
#include "lineas.h"

namespace medicion {

namespace {

constexpr Lado proyecto = Lado::Proyecto;

struct DatosCalidad {
    const std::vector<LineaClave> *clave = nullptr;
    bool conCodigo = false, hueco = false;
    double inferior = 0;
    Medidas medidas;
};

// Qualities and keys are read once, however many faces have them.
class Calidades {
public:
    explicit Calidades(Base &from)
        : base(from), calidad(base, proyecto, sql::DatosCalidad), lineas(base, proyecto, sql::LineasDeClave) {}

    const DatosCalidad &operator()(qint64 id) {
        const auto [at, first] = leidas.try_emplace(id);
        DatosCalidad &data = at->second;
        if (first && calidad.con(id).siguienteFila())
            data = {&clave(calidad.valor<qint64>(0)),
                    calidad.valor<bool>(1),
                    calidad.valor<bool>(2),
                    calidad.valor<double>(3),
                    {calidad.valor<Medida>(4), calidad.valor<Medida>(5), calidad.valor<Medida>(6),
                     calidad.valor<Medida>(7)}};
        return data;
    }

private:
    const std::vector<LineaClave> &clave(qint64 id) {
        const auto [at, first] = claves.try_emplace(id);
        if (!first) return at->second;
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
    double presup = 0;
    Medidas medidas{};
};

void presupObjeto(Base &base, Calidades &calidades) {
    std::vector<Elemento> objects;
    for (Consulta query(base, proyecto, sql::ObjetosMarcados); query.siguienteFila();)
        objects.push_back(
            {query.valor<qint64>(0), query.valor<double>(1), query.valor<Enlace>(2), query.valor<double>(3)});
    Consulta quita(base, proyecto, sql::QuitaLineasObjeto), pon(base, proyecto, sql::PonLinea),
        presup(base, proyecto, sql::PonPresupObjeto);
    for (const Elemento &object : objects) {
        quita.con(object.id).ejecuta();
        const DatosCalidad &quality = calidades(object.idCalidad.value_or(0));
        Medicion result;
        if (quality.clave && quality.conCodigo)
            result = CalculaCalidad(std::abs(object.unidades), quality.medidas, *quality.clave);
        if (object.unidades > 0) // openings cost nothing by themselves
            for (const LineaMedicion &line : result.lineas)
                pon.con(line.IdPartida, 0, object.id, object.idCalidad, line.Ud, line.Lo, line.La, line.Al, line.Ax)
                    .ejecuta();
        if (result.Presup != object.presup) presup.con(object.id, result.Presup).ejecuta();
    }
}

void presupParamento(Base &base, Calidades &calidades) {
    std::vector<Elemento> faces;
    for (Consulta query(base, proyecto, sql::ParamentosMarcados); query.siguienteFila();)
        faces.push_back(
            {query.valor<qint64>(0),
             query.valor<double>(1),
             query.valor<Enlace>(2),
             query.valor<double>(3),
             {query.valor<Medida>(4), query.valor<Medida>(5), query.valor<Medida>(6), query.valor<Medida>(7)}});
    Consulta quita(base, proyecto, sql::QuitaLineasParamento), pon(base, proyecto, sql::PonLinea),
        presup(base, proyecto, sql::PonPresupParamento), objetos(base, proyecto, sql::ObjetosDeParamento);
    for (const Elemento &face : faces) {
        quita.con(face.id).ejecuta();
        const DatosCalidad &quality = calidades(face.idCalidad.value_or(0));
        Medicion result;
        if (quality.clave) {
            std::vector<Hueco> openings;
            for (objetos.con(face.id); objetos.siguienteFila();) {
                const DatosCalidad &opening = calidades(objetos.valor<qint64>(2));
                // One reference may serve for windows of several sizes: each comes off as it was drawn.
                const Medidas drawn{.Lo = objetos.valor<Medida>(3), .Al = objetos.valor<Medida>(4)};
                if (opening.hueco || drawn.Lo)
                    openings.push_back({objetos.valor<qint64>(0), objetos.valor<double>(1),
                                        CompletaMedidas(drawn, opening.medidas), opening.inferior});
            }
            result = CalculaCalidad(Redondeados(face.unidades),
                                    CompletaMedidas(quality.conCodigo ? quality.medidas : Medidas(), face.medidas),
                                    *quality.clave, openings);
        }
        for (const LineaMedicion &line : result.lineas)
            pon.con(line.IdPartida, face.id, line.IdObjeto, face.idCalidad, line.Ud, line.Lo, line.La, line.Al, line.Ax)
                .ejecuta();
        if (result.Presup != face.presup) presup.con(face.id, result.Presup).ejecuta();
    }
}

} // namespace

void Recalcula(Base &base) {
    Ejecuta(base, proyecto, sql::Borracalidadvacia);
    if (!Dato<bool>(base, proyecto, sql::HayMarcas)) return;
    for (const char *mark :
         {sql::MarcaCalidadesDeClaves, sql::MarcaParamentosDeCalidades, sql::MarcaObjetosDeCalidades})
        Ejecuta(base, proyecto, mark);
    {
        Calidades calidades(base);
        presupObjeto(base, calidades);
        presupParamento(base, calidades);
    }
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
