/*
 * Saves types of rooms and their objects in the price base, together with the qualities they name.
 * Both Guarda functions pass through asegura, which writes a quality only if it has no text yet,
 * so an existing text stays as it is.
 */
#include "recintos_tipo.h"

#include "calidades.h"
#include "consultas.h"
#include "textos_medicion.h"

namespace medicion {

namespace {

constexpr Lado general = Lado::General;

// Gives the text of the quality, which is made or completed when it needs to be.
QString asegura(Base &base, const QString &code, const QString &text) {
    Calidad quality = Lee<Calidad>(base, general, CalidadDe(base, general, code)).value_or(Calidad{.Codigo = code});
    if (quality.Texto.isEmpty()) {
        quality.Texto = text;
        Escribe(base, general, quality);
    }
    return quality.Texto;
}

} // namespace

QString TextoCalidad(QChar VST, const QString &codigo, const QString &recinto) {
    // With V, the code "iv-tipo" matches in any case and gives "Paramento vertical Tipo"; another
    // code with the room "Cocina" gives "Paramento vertical Cocina".
    const bool common = codigo.compare(QStringLiteral("I%1-TIPO").arg(VST), Qt::CaseInsensitive) == 0;
    const Texto &kind = VST == u'V' ? textos::ParamentoVertical : VST == u'S' ? textos::Suelo : textos::Techo;
    return kind + u' ' + (common ? QString(textos::Tipo) : recinto);
}

qint64 GuardaRecintoTipo(Base &base, Recinto tipo) {
    tipo.IdPlanta = 0;
    for (const auto &[kind, code] : {std::pair{u'V', &tipo.CalidadV}, {u'S', &tipo.CalidadS}, {u'T', &tipo.CalidadT}})
        if (!code->isEmpty()) asegura(base, *code, TextoCalidad(kind, *code, tipo.TextoCorto));
    return Escribe(base, general, tipo);
}

qint64 GuardaObjetoTipo(Base &base, Objeto objeto) {
    // An object without text takes that of its quality; if the quality has none either, both stay
    // empty.
    if (!objeto.Calidad.isEmpty())
        if (const QString text = asegura(base, objeto.Calidad, objeto.Texto); objeto.Texto.isEmpty())
            objeto.Texto = text;
    return Escribe(base, general, objeto);
}

void Borracalidadvacia_G(Base &base) {
    Ejecuta(base, general, sql::QuitaCalidadesSinTipo);
}

} // namespace medicion
