// What is asked of the databases and done with many rows at once. Single rows: tablas.h.
#pragma once

namespace medicion::sql {

// ---- New measurement lines (marcas.sql notes what needs them) -------------------------------------------------------

inline constexpr const char *MarcaTodo[] = {
    "INSERT OR IGNORE INTO temp.MarcaParamentos SELECT IdParamento FROM @Paramentos",
    "INSERT OR IGNORE INTO temp.MarcaObjetos SELECT IdObjeto FROM @Objetos"};
// The three tables are emptied together because ObjetosMarcados and ParamentosMarcados combine
// them: a mark left in one of them would make rows due again.
inline constexpr const char *QuitaMarcas[] = {"DELETE FROM temp.MarcaCalidades", "DELETE FROM temp.MarcaParamentos",
                                              "DELETE FROM temp.MarcaObjetos"};

// An object is due when it is marked itself or when its quality is. One without a quality is found
// by its own mark alone, as Null is in no list.
inline constexpr char ObjetosMarcados[] = R"(
    SELECT IdObjeto, Unidades, IdCalidad, Presup
    FROM @Objetos
    WHERE IdObjeto IN temp.MarcaObjetos OR IdCalidad IN temp.MarcaCalidades
    ORDER BY IdObjeto)";
// A face is due for two reasons of its own, like an object, and for a third: one of its objects is
// due. Objects that hang elsewhere put Null into the inner list, which selects nothing here.
inline constexpr char ParamentosMarcados[] = R"(
    SELECT IdParamento, Unidades, IdCalidad, PresupCal, Lo, La, Al, Ax
    FROM @Paramentos
    WHERE IdParamento IN temp.MarcaParamentos OR IdCalidad IN temp.MarcaCalidades
      OR IdParamento IN (SELECT IdParamento FROM @Objetos
        WHERE IdObjeto IN temp.MarcaObjetos OR IdCalidad IN temp.MarcaCalidades)
    ORDER BY IdParamento)";
inline constexpr char ObjetosDeParamento[] =
    "SELECT IdObjeto, Unidades, IdCalidad, Lo, Al FROM @Objetos WHERE IdParamento=?1 ORDER BY IdObjeto";
// The second column tells whether the quality has a code, the third what its first letter says
// about openings: "P12" takes Huecos from the row of P. The LEFT JOIN and coalesce keep a quality
// without a code, or with a letter that is not listed, and give it 0.
inline constexpr char DatosCalidad[] = R"(
    SELECT c.IdClave, c.Calidad IS NOT NULL, coalesce(i.Huecos,0), c.Inferior, c.Lo, c.La, c.Al, c.Ax
    FROM @Calidades c LEFT JOIN @CalidadesIndices i ON i.Letra=substr(c.Calidad,1,1)
    WHERE c.IdCalidad=?1)";
// A line whose item does not exist drops out through the inner join, so nothing is measured for
// it. T_ClavesDesc still shows such a line to the user.
inline constexpr char LineasDeClave[] = R"(
    SELECT d.IdPartida, q.Precio1, d.Inferior, d.HuecosTotal, d.HuecosPtje, d.OperadorUd, d.Ud, d.OperadorLo,
      d.Lo, d.OperadorLa, d.La, d.OperadorAl, d.Al, d.OperadorAx, d.Ax
    FROM @ClavesDesc d JOIN @Partidas q USING(IdPartida)
    WHERE d.IdClave=?1
    ORDER BY d.IdClaveDesc)";

// In PartidasMedi 0 stands for no face. The second condition keeps a call with 0 from deleting
// every line that belongs to none.
inline constexpr char QuitaLineasParamento[] = "DELETE FROM @PartidasMedi WHERE IdParamento=?1 AND IdParamento<>0";
// Lines that name a face as well as an object belong to the face and go with QuitaLineasParamento.
// A line with face 7 and object 3 therefore survives a call for object 3; one with face 0 and
// object 3 does not.
inline constexpr char QuitaLineasObjeto[] =
    "DELETE FROM @PartidasMedi WHERE IdObjeto=?1 AND IdObjeto<>0 AND IdParamento=0";
inline constexpr char PonLinea[] = R"(
    INSERT INTO @PartidasMedi(IdPartida,IdParamento,IdObjeto,IdCalidad,UdCal,Lo,La,Al,Ax)
    VALUES(?1,?2,?3,?4,?5,?6,?7,?8,?9))";
// Values are bound by their number and not by their place in the text: here, as in the other
// updates of a single row, ?1 is the key and ?2 the new value.
inline constexpr char PonPresupObjeto[] = "UPDATE @Objetos SET Presup=?2 WHERE IdObjeto=?1";
inline constexpr char PonPresupParamento[] = "UPDATE @Paramentos SET PresupCal=?2 WHERE IdParamento=?1";

// ---- Qualities ------------------------------------------------------------------------------------------------------

// Those without a code belong to single faces and objects.
inline constexpr char Borracalidadvacia[] = R"(
    DELETE FROM @Calidades
    WHERE Calidad IS NULL AND NOT EXISTS(SELECT 1 FROM @Paramentos f WHERE f.IdCalidad=Calidades.IdCalidad) AND
      NOT EXISTS(SELECT 1 FROM @Objetos o WHERE o.IdCalidad=Calidades.IdCalidad))";
// Codes are compared, not keys, and only rooms and objects count as users. A quality without a
// code equals none of them, so it is deleted too.
inline constexpr char QuitaCalidadesSinTipo[] = R"(
    DELETE FROM @Calidades
    WHERE NOT EXISTS(SELECT 1 FROM @Recintos r WHERE Calidades.Calidad IN (r.CalidadV, r.CalidadS, r.CalidadT))
      AND NOT EXISTS(SELECT 1 FROM @Objetos o WHERE o.Calidad=Calidades.Calidad))";
inline constexpr char CalidadPorCodigo[] = "SELECT IdCalidad FROM @Calidades WHERE Calidad=?1";
// Faces and objects together: 3 faces and 2 objects give 5. The result is 0 when nothing uses the
// quality.
inline constexpr char UsosDeCalidad[] =
    "SELECT (SELECT count(*) FROM @Paramentos WHERE IdCalidad=?1)+(SELECT count(*) FROM @Objetos WHERE IdCalidad=?1)";
// Whatever uses quality ?1 goes over to ?2. The code is stored beside the key in both tables and
// has to change with it; if ?2 has no code, it becomes Null. Run both statements, or faces and
// objects end up with different qualities. The row of ?1 itself stays.
inline constexpr const char *UneCalidades[] = {
    R"(
    UPDATE @Paramentos SET IdCalidad=?2, Calidad=(SELECT Calidad FROM @Calidades WHERE IdCalidad=?2)
    WHERE IdCalidad=?1)",
    "UPDATE @Objetos SET IdCalidad=?2, Calidad=(SELECT Calidad FROM @Calidades WHERE IdCalidad=?2) WHERE IdCalidad=?1"};
// What the objects of a block are made of: as the last one that was measured, if that has a code or all are the same.
inline constexpr char CalidadDeBloque[] = R"(
    SELECT IdCalidad
    FROM (SELECT max(IdObjeto), IdCalidad, Calidad, count(DISTINCT coalesce(IdCalidad,0)) AS Distintas
      FROM @Objetos WHERE NombreBloque=?1)
    WHERE Calidad IS NOT NULL OR Distintas=1)";

// ---- Keys, items and chapters ---------------------------------------------------------------------------------------

inline constexpr char ClavePorCodigo[] = "SELECT IdClave FROM @Claves WHERE Clave=?1 ORDER BY IdClave LIMIT 1";
// Gives 1 or 0, not a count. Qualities are matched by the text of the key, so another key with the
// same text counts as used as well.
inline constexpr char UsosDeClave[] =
    "SELECT EXISTS(SELECT 1 FROM @Calidades q JOIN @Claves k ON k.Clave=q.Clave WHERE k.IdClave=?1)";
// Has the same order as ReferenciasDeClave, so the n-th key here belongs to the n-th reference
// there.
inline constexpr char IdsDeLineasClave[] = "SELECT IdClaveDesc FROM @ClavesDesc WHERE IdClave=?1 ORDER BY IdClaveDesc";
inline constexpr char ReferenciasDeClave[] = "SELECT Referencia FROM @ClavesDesc WHERE IdClave=?1 ORDER BY IdClaveDesc";
inline constexpr char QuitaLineasClave[] = "DELETE FROM @ClavesDesc WHERE IdClave=?1";
inline constexpr char PartidaDeLinea[] = "SELECT IdPartida FROM @ClavesDesc WHERE IdClaveDesc=?1";
// The letters are addressed by rowid, which T_ClavesI and T_CalidadesI give as the key of their
// lists.
inline constexpr char LetraDeClave[] = "SELECT Letra FROM @ClavesIndices WHERE rowid=?1";
inline constexpr char PonTextoLetraClave[] = "UPDATE @ClavesIndices SET Texto=?2 WHERE rowid=?1";
inline constexpr char PonTextoLetraCalidad[] = "UPDATE @CalidadesIndices SET Texto=?2 WHERE rowid=?1";
// DatosCalidad reads this value for each quality whose code begins with the letter, so a change
// reaches their measurement lines when those are made again.
inline constexpr char PonHuecosLetra[] = "UPDATE @CalidadesIndices SET Huecos=?2 WHERE rowid=?1";
// Should several items share a reference, the one with the lowest key is taken, so the answer does
// not change from call to call.
inline constexpr char PartidaPorReferencia[] =
    "SELECT IdPartida FROM @Partidas WHERE Referencia=?1 ORDER BY IdPartida LIMIT 1";
// IS also finds a chapter without a reference when ?1 is Null, where = would find nothing.
inline constexpr char CapituloPorReferencia[] =
    "SELECT IdCapitulo FROM @Capitulos WHERE Referencia IS ?1 ORDER BY IdCapitulo LIMIT 1";
// Gives 1 as soon as the chapter holds an item or another chapter directly. What lies deeper needs
// no look, since there must be a chapter in between.
inline constexpr char TieneCapitulo[] =
    "SELECT EXISTS(SELECT 1 FROM @Partidas WHERE IdCapitulo=?1) OR EXISTS(SELECT 1 FROM @Capitulos WHERE IdPadre=?1)";
// From a chapter upwards to the first one that is marked for projects, else to the top. Chapters of others may contain
// each other: the way ends then.
inline constexpr char CapituloDeProyecto[] = R"(
    WITH RECURSIVE sube(n, IdPadre, Marcado, Referencia, Texto) AS (SELECT 0, IdPadre, CapituloProyecto,
      Referencia, Texto FROM @Capitulos WHERE IdCapitulo=?1 UNION ALL SELECT n+1, c.IdPadre, c.CapituloProyecto,
      c.Referencia, c.Texto FROM sube s JOIN @Capitulos c ON c.IdCapitulo=s.IdPadre WHERE NOT s.Marcado AND
      n<50)
    SELECT Referencia, Texto
    FROM sube
    ORDER BY n DESC LIMIT 1)";

// ---- The tree -------------------------------------------------------------------------------------------------------

inline constexpr char Presupuesto[] = "SELECT coalesce(sum(Presup),0) FROM @EdificiosV";
// Equal places are settled by the key. Without buildings there is no row, and Dato then returns
// T().
inline constexpr char PrimerEdificio[] = "SELECT IdEdificio FROM @Edificios ORDER BY Orden, IdEdificio LIMIT 1";
inline constexpr char PrimeraPlanta[] =
    "SELECT IdPlanta FROM @Plantas WHERE IdEdificio=?1 ORDER BY Orden, IdPlanta LIMIT 1";
// Names that differ only in capitals are one: "Baño" and "BAÑO" give a single row. Rooms are taken
// in the order in which each name first appeared, and empty or Null names are left out.
inline constexpr char NombresDeRecintos[] =
    "SELECT min(TextoCorto) FROM @Recintos WHERE TextoCorto<>'' GROUP BY TextoCorto COLLATE ES ORDER BY min(IdRecinto)";
// ?1 is the key of the room, not of the face. The LEFT JOINs still give a row, with Nulls in it,
// when the floor or the building is missing.
inline constexpr char SitioDeParamento[] = // what its private quality is called after
    R"(
    SELECT e.TextoCorto, p.TextoCorto, r.TextoCorto
    FROM @Recintos r LEFT JOIN @Plantas p USING(IdPlanta) LEFT JOIN @Edificios e USING(IdEdificio)
    WHERE r.IdRecinto=?1)";

// ---- Prices that are fitted -----------------------------------------------------------------------------------------

inline constexpr char AjusteDePartida[] =
    "SELECT IdPartida, TotalMedicion, coalesce(Precio1,0), coalesce(Precio2,0) FROM @PartidasV WHERE IdPartida=?1";
// Has the same four columns as the statements for one item and for the project, so that whoever
// fits prices can read any of the three in the same way. A missing price arrives as 0.
inline constexpr char AjusteDeCapitulo[] =
    "SELECT IdPartida, TotalMedicion, coalesce(Precio1,0), coalesce(Precio2,0) FROM @PartidasV WHERE IdCapitulo=?1";
// Bind 0 to ?1: with another number or with Null the condition fails and no item is given. Items
// whose chapter does not exist are left out.
inline constexpr char AjusteDeProyecto[] = // ?1 is not used
    R"(
    SELECT IdPartida, TotalMedicion, coalesce(Precio1,0), coalesce(Precio2,0)
    FROM @PartidasV
    WHERE ?1=0 AND IdCapitulo IN (SELECT IdCapitulo FROM @Capitulos))";
inline constexpr char PonPrecio2[] = "UPDATE @Partidas SET Precio2=?2 WHERE IdPartida=?1";

// ---- Price bases that are read --------------------------------------------------------------------------------------

inline constexpr char UltimaClave[] = "SELECT seq FROM @sqlite_sequence WHERE name=?1"; // that a table gave
inline constexpr char NombresDePartidas[] = "SELECT IdPartida, Referencia FROM @Partidas ORDER BY IdPartida";
// The highest Indice of each item, after which further lines can be numbered. It is Null if none
// of the item's lines has one, and an item without lines does not appear.
inline constexpr char UltimasLineas[] = "SELECT IdPartida, max(Indice) AS Indice FROM @PartidasMedi GROUP BY IdPartida";
inline constexpr char QuitaDescompuesto[] = "DELETE FROM @PartidasDesc WHERE IdPartida=?1";

// ---- Copies and moves in the tree -----------------------------------------------------------------------------------

// One statement serves all levels: these names take the place of TABLA, CLAVE, PADRE and DATOS.
struct DeNivel {
    // These are put into the text because SQL can bind values but no names of tables or columns.
    const char *tabla, *clave, *padre;
    const char *datos; // what a copy has, too
};
// Buildings have no parent column, so the constant 0 stands in for it: WHERE 0=?1 gives all of
// them when ?1 is 0. The other levels have their parent in the copied columns, so a copy begins
// under the same one. Orden is not copied.
inline constexpr DeNivel Niveles[] = {
    {"Edificios", "IdEdificio", "0", "Unidades,Texto,TextoCorto,Anulado,Borrado,Marcador"},
    {"Plantas", "IdPlanta", "IdEdificio", "IdEdificio,Al,Unidades,Texto,TextoCorto,Anulado,Borrado,Marcador"},
    {"Recintos", "IdRecinto", "IdPlanta",
     "IdPlanta,Unidades,Al,Superficie,TextoCorto,Texto,TextoGrupo,IdCalidadV,IdCalidadS,IdCalidadT,CalidadV,CalidadS,"
     "CalidadT,Anulado,Borrado,Marcador"},
    {"Paramentos", "IdParamento", "IdRecinto",
     "IdRecinto,Unidades,Lo,La,Al,Ax,TextoCorto,Texto,IdCalidad,Calidad,VST,Anulado,Borrado,Marcador"}};

// For floors this becomes SELECT IdPlanta FROM @Plantas WHERE IdEdificio=?1 ORDER BY Orden,
// IdPlanta. For buildings ?1 has to be 0.
inline constexpr char Hijos[] = "SELECT CLAVE FROM @TABLA WHERE PADRE=?1 ORDER BY Orden, CLAVE";
// The row itself is among them. IS lets rows without a parent be siblings of each other; with =
// they would have none.
inline constexpr char Hermanos[] =
    "SELECT CLAVE FROM @TABLA WHERE PADRE IS (SELECT PADRE FROM @TABLA WHERE CLAVE=?1) ORDER BY Orden, CLAVE";
inline constexpr char PonOrden[] = "UPDATE @TABLA SET Orden=?2 WHERE CLAVE=?1";
// Copies this row alone; what lies below it has to be copied level by level, under the key that
// UltimoId gives after each insertion.
inline constexpr char CopiaFila[] = "INSERT INTO @TABLA(DATOS) SELECT DATOS FROM @TABLA WHERE CLAVE=?1";
// The row goes to the end of its new parent: after 1, 2 and 5 it gets 6, in an empty one 1. The
// last condition leaves a row that is already there in its place, instead of sending it to the
// end. Buildings cannot be moved with it, as their 0 is no column that could be set.
inline constexpr char MueveFila[] = R"(
    UPDATE @TABLA SET PADRE=?2, Orden=(SELECT coalesce(max(Orden),0)+1 FROM @TABLA WHERE PADRE=?2)
    WHERE CLAVE=?1 AND PADRE IS NOT ?2)";
// CLAVE is here the column of the owner, such as IdRecinto, with ?1 the old owner and ?2 the new
// one. Sorting by key gives the copies the same sequence as their models, which the lists of
// objects show.
inline constexpr char CopiaObjetos[] = R"(
    INSERT INTO @Objetos(CLAVE,IdCalidad,Calidad,Texto,Unidades,Lo,Al)
    SELECT ?2,IdCalidad,Calidad,Texto,Unidades,Lo,Al
    FROM @Objetos
    WHERE CLAVE=?1
    ORDER BY IdObjeto)";

// Unlike in CopiaObjetos, ?1 is the object itself and only ?2 an owner. The name of the block and
// the marks go along here.
inline constexpr char CopiaObjeto[] = R"(
    INSERT INTO @Objetos(CLAVE,IdCalidad,Calidad,NombreBloque,Unidades,Texto,Lo,Al,Anulado,Borrado,Marcador)
    SELECT ?2,IdCalidad,Calidad,NombreBloque,Unidades,Texto,Lo,Al,Anulado,Borrado,Marcador
    FROM @Objetos
    WHERE IdObjeto=?1)";
// An object hangs on one level only. All four owners are cleared and the one in CLAVE is set
// again, so CLAVE=?2 has to stay behind them: moved to the front, it would be lost to the NULL.
inline constexpr char MueveObjeto[] = // of a column that is named twice the last value counts
    "UPDATE @Objetos SET IdEdificio=NULL, IdPlanta=NULL, IdRecinto=NULL, IdParamento=NULL, CLAVE=?2 WHERE IdObjeto=?1";

inline constexpr char QuitaAsignaciones[] = "DELETE FROM @Asignaciones";

// ---- Lists ----------------------------------------------------------------------------------------------------------
// The first column is the key, ?1 that of the parent. What has no column in the list is there for its cells.

inline constexpr char T_Edificios[] =
    "SELECT IdEdificio, TextoCorto, Unidades, Texto, Presup FROM @EdificiosV ORDER BY Orden, IdEdificio";
inline constexpr char T_Plantas[] = R"(
    SELECT IdPlanta, TextoCorto, Unidades, Al, Texto, Presup
    FROM @PlantasV
    WHERE IdEdificio=?1
    ORDER BY Orden, IdPlanta)";
inline constexpr char T_Recintos[] = R"(
    SELECT IdRecinto, TextoCorto, Unidades, Superficie, Al, Texto, Presup
    FROM @RecintosV
    WHERE IdPlanta=?1
    ORDER BY Orden, IdRecinto)";
inline constexpr char T_Paramentos[] = R"(
    SELECT IdParamento, TextoCorto, Calidad, Unidades, Lo, La, Al, Ax, Texto, Presup
    FROM @ParamentosV
    WHERE IdRecinto=?1
    ORDER BY Orden, IdParamento)";
inline constexpr char T_ObjetosEd[] =
    "SELECT IdObjeto, Unidades, Calidad, Texto, Presup FROM @Objetos WHERE IdEdificio=?1 ORDER BY IdObjeto";
// The four lists of objects differ only in the column of the owner. Their columns have to stay
// alike if one table is to show any of them.
inline constexpr char T_ObjetosPl[] =
    "SELECT IdObjeto, Unidades, Calidad, Texto, Presup FROM @Objetos WHERE IdPlanta=?1 ORDER BY IdObjeto";
inline constexpr char T_ObjetosRe[] =
    "SELECT IdObjeto, Unidades, Calidad, Texto, Presup FROM @Objetos WHERE IdRecinto=?1 ORDER BY IdObjeto";
inline constexpr char T_ObjetosPa[] =
    "SELECT IdObjeto, Unidades, Calidad, Texto, Presup FROM @Objetos WHERE IdParamento=?1 ORDER BY IdObjeto";
inline constexpr char G_T_Recintos[] =
    "SELECT IdRecinto, TextoCorto, Texto, CalidadV, CalidadS, CalidadT FROM @Recintos ORDER BY Orden, IdRecinto";

// ?1: the letter; "#" is all of them. What was typed under another one stays in sight.
inline constexpr char T_Calidades[] = R"(
    SELECT IdCalidad, Calidad, Clave, Inferior, Lo, La, Al, Ax, Texto, Medicioncalidad, TotalCalidad, Huecos,
      IdClave, (SELECT k.Texto FROM @Claves k WHERE k.IdClave=CalidadesV.IdClave) AS TextoClave
    FROM $CalidadesV
    WHERE Calidad IS NULL OR instr(?2,','||IdCalidad||',') OR
      (SELECT Letra='#' OR substr(Calidad,1,1)=Letra FROM @CalidadesIndices i WHERE i.rowid=?1)
    ORDER BY IdCalidad)";
inline constexpr char T_Referencias[] =
    "SELECT IdCalidad, Calidad, Texto FROM @Calidades WHERE Calidad IS NOT NULL ORDER BY Calidad";
// Contenido tells whether choosing the letter would show anything. For "#" a single quality of any
// letter is enough.
inline constexpr char T_CalidadesI[] = R"(
    SELECT rowid, EXISTS(SELECT 1 FROM @Calidades WHERE Letra='#' OR substr(Calidad,1,1)=Letra) AS Contenido,
      Letra, Huecos, Texto
    FROM @CalidadesIndices
    ORDER BY Letra)";
// ?2 lists keys that stay in sight whatever the letter, with a comma on both sides of each: in
// ",4,17," key 4 is found as ",4,", while key 1 is not found in 17. Without the outer commas the
// first and the last key would be missed.
inline constexpr char P_T_Claves[] = R"(
    SELECT IdClave, Clave, Texto, ClaveMedicion, ClavePresup, Texto AS TextoClave
    FROM $ClavesV
    WHERE instr(?2,','||IdClave||',') OR
      (SELECT Letra='#' OR substr(Clave,1,1)=Letra FROM @ClavesIndices i WHERE i.rowid=?1)
    ORDER BY IdClave)";
// Chooses keys as P_T_Claves does, but reads the table itself and gives no totals.
inline constexpr char G_T_Claves[] = R"(
    SELECT IdClave, Clave, Texto, Texto AS TextoClave
    FROM @Claves
    WHERE instr(?2,','||IdClave||',') OR
      (SELECT Letra='#' OR substr(Clave,1,1)=Letra FROM @ClavesIndices i WHERE i.rowid=?1)
    ORDER BY IdClave)";
inline constexpr char T_ClavesI[] = R"(
    SELECT rowid, EXISTS(SELECT 1 FROM @Claves WHERE Letra='#' OR substr(Clave,1,1)=Letra) AS Contenido, Letra, Texto
    FROM @ClavesIndices
    ORDER BY Letra)";
// A line whose item is gone stays in the list: its reference comes from the line, while IdPartida,
// unit and texts are Null.
inline constexpr char T_ClavesDesc[] = R"(
    SELECT d.IdClaveDesc, q.IdPartida, d.Referencia, q.Unidad, q.TextoResumido, q.Texto, d.HuecosTotal,
      d.HuecosPtje, d.Inferior, d.OperadorUd, d.Ud, d.OperadorLo, d.Lo, d.OperadorLa, d.La, d.OperadorAl, d.Al,
      d.OperadorAx, d.Ax
    FROM @ClavesDesc d LEFT JOIN @Partidas q USING(IdPartida)
    WHERE d.IdClave=?1
    ORDER BY d.IdClaveDesc)";
// PartidasPorCapitulo sorts its chapters in the same way, so the two can be read side by side. A
// chapter without items has a row only here; change both orders together.
inline constexpr char P_T_Capitulos[] =
    "SELECT IdCapitulo, Referencia, Texto, Ppto1, Ptje1, Ppto2, Ptje2 FROM $CapitulosV ORDER BY Referencia, IdCapitulo";
inline constexpr char G_T_Capitulos[] = R"(
    SELECT IdCapitulo, CapituloProyecto, Referencia, Texto, IdPadre
    FROM @Capitulos
    WHERE IdPadre=?1
    ORDER BY Referencia, IdCapitulo)";
inline constexpr char P_T_Partidas[] = R"(
    SELECT IdPartida, Referencia, Unidad, TextoResumido, Texto, Precio1, TotalMedicion, Ppto1, Precio2, Ppto2
    FROM $PartidasV
    WHERE IdCapitulo=?1
    ORDER BY Referencia, IdPartida)";
// The same for all chapters at once, in their order, with the chapter as the last column
inline constexpr char PartidasPorCapitulo[] = R"(
    SELECT q.IdPartida, q.Referencia, q.Unidad, q.TextoResumido, q.Texto, q.Precio1, q.TotalMedicion, q.Ppto1,
      q.Precio2, q.Ppto2, q.IdCapitulo
    FROM $PartidasV q JOIN @Capitulos c USING(IdCapitulo)
    ORDER BY c.Referencia, c.IdCapitulo, q.Referencia, q.IdPartida)";
// Items come in the order in which their keys were given, not by reference as in the project's
// list.
inline constexpr char G_T_Partidas[] = R"(
    SELECT IdPartida, Referencia, Unidad, TextoResumido, Texto, Precio1
    FROM @Partidas
    WHERE IdCapitulo=?1
    ORDER BY IdPartida)";
// Imported and typed lines first, the others as the tree stands.
inline constexpr char T_PartidasMedi[] = R"(
    SELECT IdLinea, Texto, Ud, Lo, La, Al, Ax, Parcial
    FROM @Lineas
    WHERE IdPartida=?1
    ORDER BY Indice IS NULL, Indice, OrdenE, OrdenP, OrdenR, OrdenF, IdParamento, IdObjeto, IdLinea)";
// The general data have no key of their own in the list, so a constant 1 fills the first column.
inline constexpr char T_Datos_Generales[] = "SELECT 1, * FROM $DatosGeneralesV";
inline constexpr char T_Asignaciones[] = "SELECT * FROM @Asignaciones ORDER BY IdAsignacion";
// One number holds the key and the kind: Id 7 gives 14 where Objeto is 0 and 15 where it is 1.
// Half of it, rounded down, is the Id again, and the remainder is Objeto.
inline constexpr char UbicacionCal[] =
    "SELECT 2*Id+Objeto, Ubicacion FROM @Ubicaciones WHERE IdCalidad=?1 ORDER BY Objeto, Id";
// The same packed key for all qualities that use the key ?1. The quality stands beside each place,
// since here they are mixed.
inline constexpr char UbicacionClave[] = R"(
    SELECT 2*Id+Objeto, u.Calidad, Ubicacion
    FROM @Ubicaciones u JOIN @Calidades q USING(IdCalidad)
    WHERE q.IdClave=?1
    ORDER BY IdCalidad, Objeto, Id)";

} // namespace medicion::sql
