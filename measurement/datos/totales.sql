R"sql(
-- What the lines come to. Made in each file, and for the lists once more over sums that are taken only once.
-- The second price is the first one until it is given.
CREATE VIEW PartidasV AS SELECT q.IdPartida, q.IdCapitulo, q.Referencia, q.Unidad, q.TextoResumido, q.Texto, q.Tipo,
    q.Precio1, coalesce(q.Precio2,q.Precio1) AS Precio2, coalesce(t.Total,0) AS TotalMedicion,
    redondeo(coalesce(t.Total,0)*q.Precio1) AS Ppto1,
    redondeo(coalesce(t.Total,0)*coalesce(q.Precio2,q.Precio1)) AS Ppto2
  FROM Partidas q LEFT JOIN (SELECT IdPartida, sum(Total) AS Total FROM Sumas GROUP BY IdPartida) t USING(IdPartida);
CREATE VIEW CapitulosV AS SELECT *,
    redondeados(Ppto1*100/nullif(redondeados(sum(Ppto1) OVER ()),0)) AS Ptje1,
    redondeados(Ppto2*100/nullif(redondeados(sum(Ppto2) OVER ()),0)) AS Ptje2 FROM
  (SELECT c.*, coalesce(s.Ppto1,0) AS Ppto1, coalesce(s.Ppto2,0) AS Ppto2 FROM Capitulos c LEFT JOIN
    (SELECT IdCapitulo, sum(Ppto1) AS Ppto1, sum(Ppto2) AS Ppto2 FROM PartidasV GROUP BY IdCapitulo) s USING(IdCapitulo));
CREATE VIEW DatosGeneralesV AS SELECT d.*, t.Ppto1, t.Ppto2 FROM DatosGenerales d,
  (SELECT coalesce(sum(Ppto1),0) AS Ppto1, coalesce(sum(Ppto2),0) AS Ppto2 FROM CapitulosV) t;

-- What qualities and keys measure and cost. Their items have units of their own, so the first one tells the measure.
CREATE VIEW CalidadesV AS SELECT c.*, coalesce(i.Huecos,0) AS Huecos, coalesce(t.Medicion,0) AS Medicioncalidad,
    coalesce(t.Total,0) AS TotalCalidad
  FROM Calidades c LEFT JOIN CalidadesIndices i ON i.Letra=substr(c.Calidad,1,1) LEFT JOIN
    (SELECT IdCalidad, sum(redondeo(s.Total*q.Precio1)) AS Total, s.Total AS Medicion, min(Primera) FROM Sumas s
      JOIN Partidas q USING(IdPartida) GROUP BY IdCalidad) t USING(IdCalidad);
CREATE VIEW ClavesV AS SELECT k.*, coalesce(s.Medicion,0) AS ClaveMedicion, coalesce(s.Total,0) AS ClavePresup
  FROM Claves k LEFT JOIN (SELECT IdClave, sum(Medicioncalidad) AS Medicion, sum(TotalCalidad) AS Total
    FROM CalidadesV GROUP BY IdClave) s USING(IdClave);
)sql"
