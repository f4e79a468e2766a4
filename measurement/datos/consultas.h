// What is asked of the databases and done with many rows at once. Single rows: tablas.h.
#pragma once

namespace medicion::sql {

// ---- New measurement lines (marcas.sql notes what needs them) -------------------------------------------------------

inline constexpr char HayMarcas[] = "SELECT EXISTS(SELECT 1 FROM temp.MarcaClaves) OR EXISTS(SELECT 1 FROM "
                                    "temp.MarcaCalidades) OR EXISTS(SELECT 1 FROM temp.MarcaParamentos) OR EXISTS(SELECT 1 "
                                    "FROM temp.MarcaObjetos)";
inline constexpr char MarcaCalidadesDeClaves[] =
    "INSERT OR IGNORE INTO temp.MarcaCalidades SELECT IdCalidad FROM @Calidades WHERE IdClave IN temp.MarcaClaves";
inline constexpr char MarcaParamentosDeCalidades[] =
    "INSERT OR IGNORE INTO temp.MarcaParamentos SELECT IdParamento FROM @Paramentos WHERE IdCalidad IN temp.MarcaCalidades "
    "UNION ALL SELECT IdParamento FROM @Objetos WHERE IdCalidad IN temp.MarcaCalidades AND IdParamento IS NOT NULL";
inline constexpr char MarcaObjetosDeCalidades[] =
    "INSERT OR IGNORE INTO temp.MarcaObjetos SELECT IdObjeto FROM @Objetos WHERE IdCalidad IN temp.MarcaCalidades";
inline constexpr const char *MarcaTodo[] = {
    "INSERT OR IGNORE INTO temp.MarcaParamentos SELECT IdParamento FROM @Paramentos",
    "INSERT OR IGNORE INTO temp.MarcaObjetos SELECT IdObjeto FROM @Objetos"};
inline constexpr const char *QuitaMarcas[] = {"DELETE FROM temp.MarcaClaves", "DELETE FROM temp.MarcaCalidades",
                                              "DELETE FROM temp.MarcaParamentos", "DELETE FROM temp.MarcaObjetos"};

inline constexpr char ObjetosMarcados[] = "SELECT o.IdObjeto, o.Unidades, o.IdCalidad, o.Presup FROM temp.MarcaObjetos m "
                                          "CROSS JOIN @Objetos o ON o.IdObjeto=m.IdObjeto";
inline constexpr char ParamentosMarcados[] =
    "SELECT f.IdParamento, f.Unidades, f.IdCalidad, f.PresupCal, f.Lo, f.La, f.Al, f.Ax FROM temp.MarcaParamentos m "
    "CROSS JOIN @Paramentos f ON f.IdParamento=m.IdParamento";
inline constexpr char ObjetosDeParamento[] =
    "SELECT IdObjeto, Unidades, IdCalidad FROM @Objetos WHERE IdParamento=?1 ORDER BY IdObjeto";
inline constexpr char DatosCalidad[] =
    "SELECT c.IdClave, c.Calidad IS NOT NULL, coalesce(i.Huecos,0), c.Inferior, c.Lo, c.La, c.Al, c.Ax FROM @Calidades c "
    "LEFT JOIN @CalidadesIndices i ON i.Letra=substr(c.Calidad,1,1) WHERE c.IdCalidad=?1";
inline constexpr char LineasDeClave[] =
    "SELECT d.IdPartida, q.Precio1, d.Inferior, d.HuecosTotal, d.HuecosPtje, d.OperadorUd, d.Ud, d.OperadorLo, d.Lo, "
    "d.OperadorLa, d.La, d.OperadorAl, d.Al, d.OperadorAx, d.Ax FROM @ClavesDesc d JOIN @Partidas q USING(IdPartida) WHERE "
    "d.IdClave=?1 ORDER BY d.IdClaveDesc";

inline constexpr char QuitaLineasParamento[] = "DELETE FROM @PartidasMedi WHERE IdParamento=?1 AND IdParamento<>0";
inline constexpr char QuitaLineasObjeto[] =
    "DELETE FROM @PartidasMedi WHERE IdObjeto=?1 AND IdObjeto<>0 AND IdParamento=0";
inline constexpr char PonLinea[] = "INSERT INTO @PartidasMedi(IdPartida,IdParamento,IdObjeto,IdCalidad,UdCal,Lo,La,Al,Ax) "
                                   "VALUES(?1,?2,?3,?4,?5,?6,?7,?8,?9)";
inline constexpr char PonPresupObjeto[] = "UPDATE @Objetos SET Presup=?2 WHERE IdObjeto=?1";
inline constexpr char PonPresupParamento[] = "UPDATE @Paramentos SET PresupCal=?2 WHERE IdParamento=?1";

// ---- Qualities --------------------------------------------------------------------------------------------------------

// Those without a code belong to single faces and objects.
inline constexpr char QuitaCalidadesSueltas[] =
    "DELETE FROM @Calidades WHERE Calidad IS NULL AND NOT EXISTS(SELECT 1 FROM @Paramentos f WHERE "
    "f.IdCalidad=Calidades.IdCalidad) AND NOT EXISTS(SELECT 1 FROM @Objetos o WHERE o.IdCalidad=Calidades.IdCalidad)";
inline constexpr char CalidadPorCodigo[] = "SELECT IdCalidad FROM @Calidades WHERE Calidad=?1";
inline constexpr char UsosDeCalidad[] = "SELECT (SELECT count(*) FROM @Paramentos WHERE IdCalidad=?1)+(SELECT count(*) "
                                        "FROM @Objetos WHERE IdCalidad=?1)";
inline constexpr const char *UneCalidades[] = {
    "UPDATE @Paramentos SET IdCalidad=?2, Calidad=(SELECT Calidad FROM @Calidades WHERE IdCalidad=?2) WHERE IdCalidad=?1",
    "UPDATE @Objetos SET IdCalidad=?2, Calidad=(SELECT Calidad FROM @Calidades WHERE IdCalidad=?2) WHERE IdCalidad=?1"};
inline constexpr char CalidadesDeBloque[] =
    "SELECT IdCalidad, Calidad FROM @Objetos WHERE NombreBloque=?1 ORDER BY IdObjeto";

// ---- Keys, items and chapters -----------------------------------------------------------------------------------------

inline constexpr char ClavePorCodigo[] = "SELECT IdClave FROM @Claves WHERE Clave=?1 ORDER BY IdClave LIMIT 1";
inline constexpr char UsosDeClave[] = "SELECT EXISTS(SELECT 1 FROM @Calidades q JOIN @Claves k ON k.Clave=q.Clave WHERE "
                                      "k.IdClave=?1)";
inline constexpr char IdsDeLineasClave[] = "SELECT IdClaveDesc FROM @ClavesDesc WHERE IdClave=?1 ORDER BY IdClaveDesc";
inline constexpr char ReferenciasDeClave[] = "SELECT Referencia FROM @ClavesDesc WHERE IdClave=?1 ORDER BY IdClaveDesc";
inline constexpr char QuitaLineasClave[] = "DELETE FROM @ClavesDesc WHERE IdClave=?1";
inline constexpr char PartidaPorReferencia[] =
    "SELECT IdPartida FROM @Partidas WHERE Referencia=?1 ORDER BY IdPartida LIMIT 1";
inline constexpr char CapituloPorReferencia[] =
    "SELECT IdCapitulo FROM @Capitulos WHERE Referencia IS ?1 ORDER BY IdCapitulo LIMIT 1";
// From a chapter upwards to the first one that is marked for projects, else to the top. Chapters of others may contain
// each other: the way ends then.
inline constexpr char CapituloDeProyecto[] =
    "WITH RECURSIVE sube(n, IdPadre, Marcado, Referencia, Texto) AS (SELECT 0, IdPadre, CapituloProyecto, Referencia, Texto "
    "FROM @Capitulos WHERE IdCapitulo=?1 UNION ALL SELECT n+1, c.IdPadre, c.CapituloProyecto, c.Referencia, c.Texto FROM sube "
    "s JOIN @Capitulos c ON c.IdCapitulo=s.IdPadre WHERE NOT s.Marcado AND n<50) SELECT Referencia, Texto FROM sube ORDER BY "
    "n DESC LIMIT 1";

// ---- The tree ---------------------------------------------------------------------------------------------------------

inline constexpr char Presupuesto[] = "SELECT coalesce(sum(Presup),0) FROM @EdificiosV";
inline constexpr char PrimerEdificio[] = "SELECT IdEdificio FROM @Edificios ORDER BY Orden, IdEdificio LIMIT 1";
inline constexpr char PrimeraPlanta[] = "SELECT IdPlanta FROM @Plantas WHERE IdEdificio=?1 ORDER BY Orden, IdPlanta LIMIT 1";
inline constexpr char NombresDeRecintos[] =
    "SELECT min(TextoCorto) FROM @Recintos WHERE TextoCorto<>'' GROUP BY TextoCorto COLLATE ES ORDER BY min(IdRecinto)";
inline constexpr char SitioDeParamento[] = // what its private quality is called after
    "SELECT e.TextoCorto, p.TextoCorto, r.TextoCorto FROM @Recintos r LEFT JOIN @Plantas p USING(IdPlanta) LEFT JOIN "
    "@Edificios e USING(IdEdificio) WHERE r.IdRecinto=?1";

} // namespace medicion::sql
