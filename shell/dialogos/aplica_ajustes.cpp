// Settings put in force.
#include "aplica_ajustes.h"

#include "document/paper.h"
#include "document/units.h"
#include "pilares.h"
#include "segnales.h"
#include "unidad_dibujo.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

// Kept while the program has that of a drawing.
static std::optional<int> elegida;

int UnidadElegida() {
    return elegida.value_or(ajustes.UnidadesReales);
}

void AdoptaUnidad(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const int suya = UnidadDe(documento);
    if (documento.settings().realUnits == 0) PonUnidad(documento, suya, false);
    if (suya == ajustes.UnidadesReales) return;
    elegida = UnidadElegida();
    ajustes.UnidadesReales = suya;
    dibujo.aplicaAjustes();
    FIni->registro.valoresCambiados();
}

void CambiaEstilosCota(Document &documento, int unidad) {
    const WithoutUndo callado(documento); // they follow the setting, whatever is undone
    const std::optional<double> antes = dimensionFactor(documento.settings());
    PonUnidad(documento, unidad, documento.settings().realUnits > 0);
    PonUnidadCotas(documento, ajustes.UnidadesDibujo);
    const Settings ahora = documento.settings();
    std::vector<DimensionStyleId> estilos;
    for (const DimensionStyle &estilo : documento.dimensionStyles())
        estilos.push_back(estilo.id);
    prepareUnit(documento, antes, *dimensionFactor(ahora));
    for (const DimensionStyleId id : estilos)
        documento.change(id, [&](DimensionStyle &estilo) { changeUnit(estilo, antes, ahora); });
}

void AplicaAjustes(TForm1 &dibujo, const Ajustes &nuevos) {
    const SegunModelo medidas;
    const double alturaTexto =
        LeeNumero(ajustes.AlturaTexto).value_or(0) * FactoresUnidad[ajustes.UnidadesDibujo]; // metres
    const Ajustes antes = std::exchange(ajustes, nuevos);
    ajustes.AlturaTexto = antes.AlturaTexto;
    if (antes.UnidadesDibujo != nuevos.UnidadesDibujo)
        ajustes.AlturaTexto = FormatoFijo(alturaTexto / FactoresUnidad[nuevos.UnidadesDibujo], Decimales);

    const auto cambiado = [&](auto... campos) { return ((antes.*campos != nuevos.*campos) || ...); };
    if (cambiado(&Ajustes::UnidadesReales)) elegida.reset();
    for (TForm1 *otra : FIni->dibujos()) {
        otra->aplicaAjustes();
        // Another unit is that of the drawing in front, and of those of which nobody has said theirs.
        Document &documento = otra->documento();
        const bool unidad =
            cambiado(&Ajustes::UnidadesReales) && (otra == &dibujo || documento.settings().realUnits <= 0);
        const bool vacio = otra->sinNombre() && documento.entities(documento.model()).empty();
        const double factor = antes.metrosPorUnidad() / nuevos.metrosPorUnidad();
        if (unidad && vacio) {
            ConvierteUnidad(documento, nuevos.UnidadesReales);
            otra->MotorDibujo->zoom(1 / factor, Point{});
        }
        if (unidad || cambiado(&Ajustes::UnidadesDibujo))
            CambiaEstilosCota(documento, unidad ? nuevos.UnidadesReales : UnidadDe(documento));
        if (unidad) PonUnidad(documento, nuevos.UnidadesReales, otra == &dibujo);
        if (unidad && !vacio) {
            const WithoutUndo callado(documento);
            if (documento.space() == documento.model())
                documento.changeCurrent([factor](Current &actual) { actual.textHeight *= factor; });
        }
        Undo paso(documento);
        if (cambiado(&Ajustes::DimensionSenales)) AplicaEstiloSegnales(documento);
        if (otra == &dibujo &&
            cambiado(&Ajustes::PonerEjesPilar, &Ajustes::ColorEjesPilar, &Ajustes::ExtensionEjesPilar,
                     &Ajustes::RellenarPilar, &Ajustes::ColorRellenoPilar, &Ajustes::UnidadesReales))
            RehacePilares(documento);
        paso.commit();
    }
    FIni->registro.valoresCambiados();
}
