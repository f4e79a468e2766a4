// The procedures of this folder's tools. Each stands in a file of its own and reads like its dialogue: ask, compute,
// change, and again while the user goes on. A new tool is a new file, a line here and one in registro_ordenes.cpp.
// A tool with options, which the user types while it runs, registers itself: its file knows them alone.
#pragma once

struct Registro;
class TForm1;
namespace engine {
struct Entity;
}

// ---- dibujo/
void DibujaLinea(TForm1 &dibujo);
void RegistraPolilinea(Registro &registro);
void RegistraCurvaPuntos(Registro &registro);
void RegistraCirculo(Registro &registro);
void RegistraArco(Registro &registro);
void DibujaElipse(TForm1 &dibujo);
void DibujaPunto(TForm1 &dibujo);
void DibujaRectangulo(TForm1 &dibujo);
void MuestraPoligono(TForm1 &dibujo);
void CaptaPoligono(const engine::Entity &poligono); // the dialog starts with its sides and sizes
void RegistraEdicion(Registro &registro);           // what a double click on an entity does
void InsertaImagen(TForm1 &dibujo);
void RegistraParalela(Registro &registro);
void DibujaBisectriz(TForm1 &dibujo);
void DibujaCirculoTresTangentes(TForm1 &dibujo);
void DibujaCirculoDosTangentes(TForm1 &dibujo);
void DibujaTangenteExterior(TForm1 &dibujo);
void DibujaTangenteInterior(TForm1 &dibujo);
void DibujaRectaTangente(TForm1 &dibujo);

// ---- cotas/
void AcotaLineal(TForm1 &dibujo);
void AcotaAlineada(TForm1 &dibujo);
void AcotaContinua(TForm1 &dibujo);
void AcotaRadio(TForm1 &dibujo);
void AcotaDiametro(TForm1 &dibujo);
void AcotaAngulo(TForm1 &dibujo);
void AcotaAutomatica(TForm1 &dibujo);

// ---- modificar/
void BorraSeleccion(TForm1 &dibujo);
void RegistraPortapapeles(Registro &registro);
void DesplazaSeleccion(TForm1 &dibujo);
void CopiaSeleccion(TForm1 &dibujo);
void ReflejaSeleccion(TForm1 &dibujo);
void RegistraEscala(Registro &registro);
void GiraSeleccion(TForm1 &dibujo);
void ParteEntidad(TForm1 &dibujo);
void UneLineas(TForm1 &dibujo);
void RecortaEntidades(TForm1 &dibujo);
void RecortaImagen(TForm1 &dibujo);
void AlargaEntidades(TForm1 &dibujo);
void EstiraSeleccion(TForm1 &dibujo);
void EstiraAcorta(TForm1 &dibujo);
void PivotaEntidad(TForm1 &dibujo);
void RegistraEmpalme(Registro &registro);
void DescomponeSeleccion(TForm1 &dibujo);
void CopiaEnMatriz(TForm1 &dibujo);
void AlineaSeleccion(TForm1 &dibujo);
void ConvierteEnPolilinea(TForm1 &dibujo);
void AsignaAlturaCurvasNivel(TForm1 &dibujo);
void CreaZonaBorrado(TForm1 &dibujo);
void RegistraCurvaEsquina(Registro &registro);
void ModificaTexto(TForm1 &dibujo);
void MuestraURL(TForm1 &dibujo);

// ---- segnales/
void ColocaSegnal(TForm1 &dibujo);
void RegistraSegnalesADistancia(Registro &registro);
void RegistraSegnalesEnTramo(Registro &registro);
void ColocaSegnalesInterseccion(TForm1 &dibujo);

// ---- consulta/
void MideDistancia(TForm1 &dibujo);
void MideLongitud(TForm1 &dibujo);
void BuscaTexto(TForm1 &dibujo);
void SeleccionaPorPoligono(TForm1 &dibujo);
void QuitaSeleccionPoligono(TForm1 &dibujo); // deselects what the last polygon has selected
void EscribeVerticesPolilinea(TForm1 &dibujo);
void RegistraEscalaTipoLinea(Registro &registro);
