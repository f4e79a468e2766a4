// The procedures of this folder's tools. Each stands in a file of its own and reads like its dialogue: ask, compute,
// change, and again while the user goes on. A new tool is a new file, a line here and one in registro_ordenes.cpp.
// A tool with options, which the user types while it runs, registers itself: its file knows them alone.
#pragma once

struct Registro;
class TForm1;

// ---- dibujo/
void DibujaLinea(TForm1 &ventana);
void registraPolilinea(Registro &registro);
void registraCurvaPuntos(Registro &registro);
void registraCirculo(Registro &registro);
void registraArco(Registro &registro);
void DibujaElipse(TForm1 &ventana);
void DibujaPunto(TForm1 &ventana);
void DibujaRectangulo(TForm1 &ventana);
void DibujaPoligono(TForm1 &ventana);
void InsertaImagen(TForm1 &ventana);
void registraParalela(Registro &registro);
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
void registraEmpalme(Registro &registro);
void DescomponeSeleccion(TForm1 &ventana);
void CopiaEnMatriz(TForm1 &ventana);
void AlineaSeleccion(TForm1 &ventana);
void ConvierteEnPolilinea(TForm1 &ventana);
void ModificaTexto(TForm1 &ventana);
void PonHiperenlace(TForm1 &ventana);

// ---- segnales/
void ColocaSegnal(TForm1 &ventana);
void registraSegnalADistancia(Registro &registro);
void registraSegnalTriangulada(Registro &registro);
void registraSegnalesEnTramo(Registro &registro);
void ColocaSegnalesInterseccion(TForm1 &ventana);

// ---- consulta/
void MideDistancia(TForm1 &ventana);
void MideLongitud(TForm1 &ventana);
void BuscaTexto(TForm1 &ventana);
void registraEscalaTipoLinea(Registro &registro);
