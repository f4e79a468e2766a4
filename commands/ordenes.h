// The procedures of this folder's tools. Each stands in a file of its own and reads like its dialogue: ask, compute,
// change, and again while the user goes on. A new tool is a new file, a line here and one in registro_ordenes.cpp.
#pragma once

class TForm1;

// ---- dibujo/
void DibujaLinea(TForm1 &ventana);
void DibujaPolilinea(TForm1 &ventana);
void DibujaCurvaPuntos(TForm1 &ventana);
void DibujaCirculo(TForm1 &ventana);
void DibujaArco(TForm1 &ventana);
void DibujaElipse(TForm1 &ventana);
void DibujaPunto(TForm1 &ventana);
void DibujaRectangulo(TForm1 &ventana);
void InsertaImagen(TForm1 &ventana);
void DibujaParalela(TForm1 &ventana);
void DibujaBisectriz(TForm1 &ventana);
void DibujaCirculoTresTangentes(TForm1 &ventana);
void DibujaCirculoDosTangentes(TForm1 &ventana);
void DibujaTangenteExterior(TForm1 &ventana);
void DibujaTangenteInterior(TForm1 &ventana);
void DibujaRectaTangente(TForm1 &ventana);

// ---- cotas/
void AcotaLineal(TForm1 &ventana);
void AcotaAlineada(TForm1 &ventana);
void AcotaContinua(TForm1 &ventana);
void AcotaRadio(TForm1 &ventana);
void AcotaDiametro(TForm1 &ventana);
void AcotaAngulo(TForm1 &ventana);

// ---- modificar/
void BorraSeleccion(TForm1 &ventana);
void DesplazaSeleccion(TForm1 &ventana);
void CopiaSeleccion(TForm1 &ventana);
void ReflejaSeleccion(TForm1 &ventana);
void EscalaSeleccion(TForm1 &ventana);
void GiraSeleccion(TForm1 &ventana);
void ParteEntidad(TForm1 &ventana);
void UneLineas(TForm1 &ventana);
void RecortaEntidades(TForm1 &ventana);
void RecortaImagen(TForm1 &ventana);
void AlargaEntidades(TForm1 &ventana);
void EstiraSeleccion(TForm1 &ventana);
void EstiraAcorta(TForm1 &ventana);
void PivotaEntidad(TForm1 &ventana);
void DescomponeSeleccion(TForm1 &ventana);
void CopiaEnMatriz(TForm1 &ventana);
void AlineaSeleccion(TForm1 &ventana);
void ConvierteEnPolilinea(TForm1 &ventana);
void ModificaTexto(TForm1 &ventana);

// ---- segnales/
void ColocaSegnal(TForm1 &ventana);
void ColocaSegnalADistancia(TForm1 &ventana);
void TriangulaSegnal(TForm1 &ventana);
void ColocaSegnalesPartesIguales(TForm1 &ventana);
void ColocaSegnalesDistanciaMaxima(TForm1 &ventana);
void ColocaSegnalesInterseccion(TForm1 &ventana);

// ---- consulta/
void MideDistancia(TForm1 &ventana);
void MideLongitud(TForm1 &ventana);
void BuscaTexto(TForm1 &ventana);
