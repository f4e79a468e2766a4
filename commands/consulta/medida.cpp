#include "consulta/medida.h"

#include "seleccion.h"
#include "texto_colgado.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

QString TextoMedida(const Document &documento, double longitud) {
    const DimensionStyle *estilo = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const bool decimal = estilo && estilo->linearUnit == DimensionStyle::Decimal;
    return FormateaLongitud(longitud, decimal ? estilo->linearPrecision : Decimales);
}

void AnotaMedida(TForm1 &dibujo, const QString &nombre, const QString &medida) {
    FIni->AnadeHistorial(nombre + medida);
    if (ConTecla(*dibujo.MotorDibujo, Qt::ShiftModifier)) ColocaTexto(dibujo, [&] { return medida; });
}
