// Settings put in force.
#include "aplica_ajustes.h"

#include "document/paper.h"
#include "largos_recordados.h"
#include "modos_particiones.h"
#include "pilares.h"
#include "segnales.h"
#include "unidad_dibujo.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

template <class Cambio>
void cambiaEstilos(Document &documento, Cambio cambio) {
    const WithoutUndo callado(documento); // they follow the setting, whatever is undone
    std::vector<DimensionStyleId> estilos;
    for (const DimensionStyle &estilo : documento.dimensionStyles())
        estilos.push_back(estilo.id);
    keepMeasures(documento, [&] {
        for (const DimensionStyleId id : estilos)
            documento.change(id, cambio);
    });
}

// Whole millimetres stay exact when they are shown in metres, and become whole again: 9657, 9.657.
std::int16_t decimales(const DimensionStyle &estilo, double factor) {
    const auto cifras = std::lround(std::log10(estilo.scaleFactor / factor));
    if (estilo.linearPrecision == 0 && cifras > 0) return static_cast<std::int16_t>(cifras);
    return cifras == -3 && estilo.linearPrecision == 3 ? 0 : estilo.linearPrecision;
}

void cambiaTamano(DimensionStyle &estilo, double factor) {
    for (double DimensionStyle::*medida :
         {&DimensionStyle::textHeight, &DimensionStyle::textGap, &DimensionStyle::arrowSize,
          &DimensionStyle::extensionBeyond, &DimensionStyle::extensionOffset})
        estilo.*medida *= factor;
}

} // namespace

void AjustaEstiloPropio(Document &documento) {
    const DimensionStyle *propio = documento.dimensionStyles().find(u"VDDIM_DEFAULT");
    if (!propio) return;
    for (const EntityPtr &entidad : documento.entities(documento.model()))
        if (const auto *cota = entidad->as<Dimension>(); cota && cota->style == propio->id) return;
    for (const double metros : FactoresUnidad)
        if (std::abs(propio->textHeight * metros - DimensionStyle{}.textHeight) < 1e-9) {
            const WithoutUndo callado(documento);
            return documento.change(propio->id, [factor = metros / ajustes.metrosPorUnidad()](DimensionStyle &estilo) {
                cambiaTamano(estilo, factor);
            });
        }
}

// Kept while the program has that of a drawing.
static std::optional<int> elegida;

int UnidadElegida() {
    return elegida.value_or(ajustes.UnidadesReales);
}

void TomaUnidad(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const int suya = UnidadDe(documento);
    if (documento.settings().realUnits == 0) PonUnidad(documento, suya, false);
    if (suya == ajustes.UnidadesReales) return;
    elegida = UnidadElegida();
    LargosRecordados::cambiaUnidad(ajustes.metrosPorUnidad() / FactoresUnidad[suya]);
    CambiaUnidadReal(ajustes, suya);
    dibujo.aplicaAjustes();
    MuestraModosParticiones();
    FIni->registro.valoresCambiados();
}

void CambiaEstilosCota(Document &documento) {
    const double metros = FactoresUnidad[UnidadDe(documento)];
    cambiaEstilos(documento, [factor = metros / FactoresUnidad[ajustes.UnidadesDibujo]](DimensionStyle &estilo) {
        const bool decimal = ajustes.UnidadesDibujo != PiesYPulgadas;
        if (decimal && estilo.linearUnit == DimensionStyle::Decimal) estilo.linearPrecision = decimales(estilo, factor);
        estilo.scaleFactor = factor;
        estilo.linearUnit = decimal ? DimensionStyle::Decimal : DimensionStyle::Architectural;
    });
}

void ConvierteMedidas(TForm1 &dibujo, double factor) {
    if (factor == 1) return;
    cambiaEstilos(dibujo.documento(), [factor](DimensionStyle &estilo) { cambiaTamano(estilo, factor); });
    dibujo.documento().changeSettings([factor](Settings &valores) {
        for (double Settings::*medida : {&Settings::gridX, &Settings::gridY, &Settings::linetypeScale})
            valores.*medida *= factor;
    });
    dibujo.MotorDibujo->zoom(1 / factor);
}

void AplicaAjustes(TForm1 &dibujo, const Ajustes &nuevos) {
    const double alturaTexto = LeeNumero(ajustes.AlturaTexto).value_or(0) * FactoresUnidad[ajustes.UnidadesDibujo]; // metres
    const Ajustes antes = std::exchange(ajustes, nuevos);
    ajustes.AlturaTexto = antes.AlturaTexto;
    if (antes.UnidadesDibujo != nuevos.UnidadesDibujo)
        ajustes.AlturaTexto = FormatoFijo(alturaTexto / FactoresUnidad[nuevos.UnidadesDibujo], Decimales);

    const auto cambiado = [&](auto... campos) { return ((antes.*campos != nuevos.*campos) || ...); };
    LargosRecordados::cambiaUnidad(antes.metrosPorUnidad() / nuevos.metrosPorUnidad());
    if (cambiado(&Ajustes::UnidadesReales)) elegida.reset();
    for (TForm1 *otra : FIni->ventanas()) {
        otra->aplicaAjustes();
        // Another unit is that of the drawing in front, and of those of which nobody has said theirs.
        const bool unidad =
            cambiado(&Ajustes::UnidadesReales) && (otra == &dibujo || otra->documento().settings().realUnits <= 0);
        if (unidad) PonUnidad(otra->documento(), nuevos.UnidadesReales, otra == &dibujo);
        if (unidad || cambiado(&Ajustes::UnidadesDibujo)) CambiaEstilosCota(otra->documento());
        if (unidad) {
            const double factor = antes.metrosPorUnidad() / nuevos.metrosPorUnidad();
            const WithoutUndo callado(otra->documento());
            if (otra->documento().space() == otra->documento().model())
                otra->documento().changeCurrent([factor](Current &actual) { actual.textHeight *= factor; });
            if (otra->sinNombre() && otra->documento().entities(otra->documento().model()).empty())
                ConvierteMedidas(*otra, factor);
            else
                AjustaEstiloPropio(otra->documento());
        }
        if (cambiado(&Ajustes::DimensionSenales)) AplicaEstiloSegnales(otra->documento());
    }
    if (cambiado(&Ajustes::PonerEjesPilar, &Ajustes::ColorEjesPilar) || cambiado(&Ajustes::ExtensionEjesPilar))
        RehacePilares(dibujo.documento());
    MuestraModosParticiones();
    FIni->registro.valoresCambiados();
}
