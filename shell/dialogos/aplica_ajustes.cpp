// Settings put in force.
#include "aplica_ajustes.h"

#include "modos_particiones.h"
#include "pilares.h"
#include "segnales.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

void CambiaEstilosCota(Document &documento) {
    const WithoutUndo callado(documento); // they follow the setting, whatever is undone
    std::vector<DimensionStyleId> estilos;
    for (const DimensionStyle &estilo : documento.dimensionStyles())
        estilos.push_back(estilo.id);
    for (const DimensionStyleId id : estilos)
        documento.change(id, [](DimensionStyle &estilo) {
            estilo.scaleFactor = ajustes.FactorUnidades();
            estilo.linearUnit =
                ajustes.UnidadesDibujo == PiesYPulgadas ? DimensionStyle::Architectural : DimensionStyle::Decimal;
        });
}

void AplicaAjustes(TForm1 &dibujo, const Ajustes &nuevos) {
    const double alturaTexto = LeeNumero(ajustes.AlturaTexto) * FactoresUnidad[ajustes.UnidadesDibujo]; // metres
    const Ajustes antes = std::exchange(ajustes, nuevos);
    ajustes.AlturaTexto = antes.AlturaTexto;
    if (antes.UnidadesDibujo != nuevos.UnidadesDibujo)
        ajustes.AlturaTexto = FormatoFijo(alturaTexto / FactoresUnidad[nuevos.UnidadesDibujo], Decimales);

    const auto cambiado = [&](auto... campos) { return ((antes.*campos != nuevos.*campos) || ...); };
    const bool unidades = cambiado(&Ajustes::UnidadesReales, &Ajustes::UnidadesDibujo);
    for (TForm1 *otra : FIni->ventanas()) {
        otra->aplicaAjustes();
        if (unidades) CambiaEstilosCota(otra->documento());
        if (cambiado(&Ajustes::UnidadesReales)) {
            const WithoutUndo callado(otra->documento());
            otra->documento().changeCurrent(
                [&](Current &actual) { actual.textHeight *= antes.metrosPorUnidad() / nuevos.metrosPorUnidad(); });
        }
        if (cambiado(&Ajustes::DimensionSenales)) AplicaEstiloSegnales(otra->documento());
    }
    if (cambiado(&Ajustes::PonerEjesPilar, &Ajustes::ColorEjesPilar) || cambiado(&Ajustes::ExtensionEjesPilar))
        RehacePilares(dibujo.documento());
    MuestraModosParticiones();
    FIni->registro.valoresCambiados();
}
