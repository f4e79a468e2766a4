/*
 * Fills the registry that the caller hands in with the commands of these tools, each tied to the
 * procedure that carries it out. A plain tool has its whole entry here: a key from comando, a
 * function that takes the drawing and, for a few, flags that differ from the defaults. A tool with
 * options or several commands receives the registry itself and makes its own entries, as
 * RegistraSegnalesEnTramo does for two commands. No tool runs here; the functions are only handed
 * over. The groups keep the order of ordenes.h: drawing, dimensions, editing, marks, queries.
 */
#include "registro_ordenes.h"

#include "comandos.h"
#include "ordenes.h"
#include "registro.h"
#include "textos_ordenes.h"

void RegistraOrdenes(Registro &registro) {
    registro.orden(comando::Linea, DibujaLinea);
    RegistraPolilinea(registro);
    RegistraCurvaPuntos(registro);
    RegistraCirculo(registro);
    RegistraArco(registro);
    registro.orden(comando::Elipse, DibujaElipse);
    registro.orden(comando::Punto, DibujaPunto);
    registro.orden(comando::Rectangulo, DibujaRectangulo);
    // Flags go by name in braces, and those left out keep their defaults. This command and the two
    // that measure, Distancia and Longitud, are the ones that turn deshace off.
    registro.orden(comando::Poligono, MuestraPoligono, {.deshace = false});
    registro.orden(comando::Imagen, InsertaImagen);
    RegistraParalela(registro);
    registro.orden(comando::Bisectriz, DibujaBisectriz);
    registro.orden(comando::CirculoTresTangentes, DibujaCirculoTresTangentes);
    registro.orden(comando::CirculoDosTangentes, DibujaCirculoDosTangentes);
    registro.orden(comando::TangenteExterior, DibujaTangenteExterior);
    registro.orden(comando::TangenteInterior, DibujaTangenteInterior);
    registro.orden(comando::RectaTangente, DibujaRectaTangente);

    registro.orden(comando::AcotaLineal, AcotaLineal);
    registro.orden(comando::AcotaAlineada, AcotaAlineada);
    registro.orden(comando::AcotaContinua, AcotaContinua);
    registro.orden(comando::AcotaRadio, AcotaRadio);
    registro.orden(comando::AcotaDiametro, AcotaDiametro);
    registro.orden(comando::AcotaAngulo, AcotaAngulo);
    registro.orden(comando::AcotaAutomatica, AcotaAutomatica);

    registro.orden(comando::Borra, BorraSeleccion);
    RegistraPortapapeles(registro);
    registro.orden(comando::Desplaza, DesplazaSeleccion);
    registro.orden(comando::Copia, CopiaSeleccion);
    registro.orden(comando::Simetria, ReflejaSeleccion);
    RegistraEscala(registro);
    registro.orden(comando::Gira, GiraSeleccion);
    registro.orden(comando::Parte, ParteEntidad);
    registro.orden(comando::Une, UneLineas);
    registro.orden(comando::Recorta, RecortaEntidades);
    registro.orden(comando::RecortaImagen, RecortaImagen);
    registro.orden(comando::Alarga, AlargaEntidades);
    registro.orden(comando::Estira, EstiraSeleccion, {.retrocede = false});
    registro.orden(comando::Estira1, EstiraAcorta);
    registro.orden(comando::Pivota, PivotaEntidad);
    RegistraEmpalme(registro);
    registro.orden(comando::Descompone, DescomponeSeleccion);
    registro.orden(comando::Matriz, CopiaEnMatriz);
    registro.orden(comando::Alinea, AlineaSeleccion);
    registro.orden(comando::ConviertePolilinea, ConvierteEnPolilinea);
    registro.orden(comando::CurvasA3D, AsignaAlturaCurvasNivel);
    registro.orden(comando::ZonaBorrado, CreaZonaBorrado);
    RegistraCurvaEsquina(registro);
    registro.orden(comando::ModificaTexto, ModificaTexto, {.flechas = false});
    registro.orden(comando::Hiperenlace, MuestraURL);

    registro.orden(comando::Segnal, ColocaSegnal);
    RegistraSegnalesADistancia(registro);
    RegistraSegnalesEnTramo(registro);
    registro.orden(comando::SegnalesInterseccion, ColocaSegnalesInterseccion);

    registro.orden(comando::Distancia, MideDistancia, {.deshace = false});
    registro.orden(comando::Longitud, MideLongitud, {.deshace = false});
    registro.orden(comando::BuscaTexto, BuscaTexto);
    // The hint is stored apart from the command, under the same key, so a change of key has to be
    // made in both lines.
    registro.formas.emplace(comando::BuscaTexto, textos::SiOtroTexto);
    registro.orden(comando::SeleccionaPoligono, SeleccionaPorPoligono);
    // An action goes by a plain string instead of a name from comando, so the compiler can't catch
    // a misspelling here.
    registro.accion("Apagaselpol", QuitaSeleccionPoligono);
    registro.orden(comando::VerticesPolilinea, EscribeVerticesPolilinea, {.flechas = false});
    RegistraEscalaTipoLinea(registro);
}
