R"sql(
-- What finds the rows, keeps them together and adds them up
CREATE INDEX PlantasPadre ON Plantas(IdEdificio);
CREATE INDEX RecintosPadre ON Recintos(IdPlanta);
CREATE INDEX ParamentosPadre ON Paramentos(IdRecinto);
CREATE INDEX ParamentosCalidad ON Paramentos(IdCalidad);
CREATE INDEX ObjetosEdificio ON Objetos(IdEdificio) WHERE IdEdificio IS NOT NULL;
CREATE INDEX ObjetosPlanta ON Objetos(IdPlanta) WHERE IdPlanta IS NOT NULL;
CREATE INDEX ObjetosRecinto ON Objetos(IdRecinto) WHERE IdRecinto IS NOT NULL;
CREATE INDEX ObjetosParamento ON Objetos(IdParamento) WHERE IdParamento IS NOT NULL;
CREATE INDEX ObjetosCalidad ON Objetos(IdCalidad);
CREATE UNIQUE INDEX CalidadesCodigo ON Calidades(Calidad);
CREATE INDEX CalidadesClave ON Calidades(Clave);
CREATE INDEX CalidadesIdClave ON Calidades(IdClave);
CREATE INDEX ClavesCodigo ON Claves(Clave);
CREATE INDEX ClavesDescPadre ON ClavesDesc(IdClave);
CREATE INDEX ClavesDescPartida ON ClavesDesc(IdPartida);
CREATE INDEX ClavesDescReferencia ON ClavesDesc(Referencia);
CREATE INDEX CapitulosPadre ON Capitulos(IdPadre);
CREATE INDEX CapitulosReferencia ON Capitulos(Referencia);
CREATE INDEX PartidasPadre ON Partidas(IdCapitulo);
CREATE INDEX PartidasReferencia ON Partidas(Referencia);
CREATE INDEX PartidasDescPadre ON PartidasDesc(IdPartida);
CREATE INDEX PartidasDescParte ON PartidasDesc(IdDesc);
CREATE INDEX PartidasMediPadre ON PartidasMedi(IdPartida, Indice);
CREATE INDEX PartidasMediParamento ON PartidasMedi(IdParamento) WHERE IdParamento<>0;
CREATE INDEX PartidasMediObjeto ON PartidasMedi(IdObjeto) WHERE IdObjeto<>0;

-- New ones come last.
CREATE TRIGGER EdificioNuevo AFTER INSERT ON Edificios WHEN new.Orden IS NULL BEGIN
  UPDATE Edificios SET Orden=(SELECT coalesce(max(Orden),0)+1 FROM Edificios) WHERE IdEdificio=new.IdEdificio; END;
CREATE TRIGGER PlantaNueva AFTER INSERT ON Plantas WHEN new.Orden IS NULL BEGIN
  UPDATE Plantas SET Orden=(SELECT coalesce(max(Orden),0)+1 FROM Plantas WHERE IdEdificio=new.IdEdificio)
    WHERE IdPlanta=new.IdPlanta; END;
CREATE TRIGGER RecintoNuevo AFTER INSERT ON Recintos WHEN new.Orden IS NULL BEGIN
  UPDATE Recintos SET Orden=(SELECT coalesce(max(Orden),0)+1 FROM Recintos WHERE IdPlanta=new.IdPlanta)
    WHERE IdRecinto=new.IdRecinto; END;
CREATE TRIGGER ParamentoNuevo AFTER INSERT ON Paramentos WHEN new.Orden IS NULL BEGIN
  UPDATE Paramentos SET Orden=(SELECT coalesce(max(Orden),0)+1 FROM Paramentos WHERE IdRecinto=new.IdRecinto)
    WHERE IdParamento=new.IdParamento; END;

-- What still has the height or area of the level above follows it.
CREATE TRIGGER AlturaPlanta AFTER UPDATE OF Al ON Plantas WHEN new.Al<>old.Al BEGIN
  UPDATE Recintos SET Al=new.Al WHERE IdPlanta=new.IdPlanta AND redondeados(Al)=redondeados(old.Al); END;
CREATE TRIGGER AlturaRecinto AFTER UPDATE OF Al ON Recintos WHEN redondeados(new.Al)<>redondeados(old.Al) BEGIN
  UPDATE Paramentos SET Al=new.Al WHERE IdRecinto=new.IdRecinto AND redondeados(Al)=redondeados(old.Al); END;
CREATE TRIGGER SuperficieRecinto AFTER UPDATE OF Superficie ON Recintos
  WHEN new.Superficie>0 AND redondeados(new.Superficie)<>redondeados(old.Superficie) BEGIN
  UPDATE Paramentos SET Ax=new.Superficie WHERE IdRecinto=new.IdRecinto AND redondeados(Ax)=redondeados(old.Superficie);
END;

-- Deletes go down the tree.
CREATE TRIGGER EdificioBorrado AFTER DELETE ON Edificios BEGIN
  DELETE FROM Plantas WHERE IdEdificio=old.IdEdificio; DELETE FROM Objetos WHERE IdEdificio=old.IdEdificio; END;
CREATE TRIGGER PlantaBorrada AFTER DELETE ON Plantas BEGIN
  DELETE FROM Recintos WHERE IdPlanta=old.IdPlanta; DELETE FROM Objetos WHERE IdPlanta=old.IdPlanta; END;
CREATE TRIGGER RecintoBorrado AFTER DELETE ON Recintos BEGIN
  DELETE FROM Paramentos WHERE IdRecinto=old.IdRecinto; DELETE FROM Objetos WHERE IdRecinto=old.IdRecinto; END;
CREATE TRIGGER ParamentoBorrado AFTER DELETE ON Paramentos BEGIN
  DELETE FROM Objetos WHERE IdParamento=old.IdParamento;
  DELETE FROM PartidasMedi WHERE IdParamento=old.IdParamento AND IdParamento<>0; END;
CREATE TRIGGER ObjetoBorrado AFTER DELETE ON Objetos BEGIN
  DELETE FROM PartidasMedi WHERE IdObjeto=old.IdObjeto AND IdObjeto<>0; END;

-- Faces and objects repeat the code of their quality, qualities that of their key. Both are found by their code.
CREATE TRIGGER CalidadCambiada AFTER UPDATE OF Calidad ON Calidades
  WHEN new.Calidad IS NOT old.Calidad COLLATE BINARY BEGIN
  UPDATE Paramentos SET Calidad=new.Calidad WHERE IdCalidad=new.IdCalidad;
  UPDATE Objetos SET Calidad=new.Calidad WHERE IdCalidad=new.IdCalidad; END;
CREATE TRIGGER CalidadBorrada AFTER DELETE ON Calidades BEGIN
  UPDATE Paramentos SET IdCalidad=NULL, Calidad=NULL WHERE IdCalidad=old.IdCalidad;
  UPDATE Objetos SET IdCalidad=NULL, Calidad=NULL WHERE IdCalidad=old.IdCalidad; END;
CREATE TRIGGER ClaveNueva AFTER INSERT ON Claves BEGIN
  UPDATE Calidades SET IdClave=new.IdClave WHERE Clave=new.Clave AND IdClave IS NULL; END;
CREATE TRIGGER ClaveCambiada AFTER UPDATE OF Clave ON Claves
  WHEN new.Clave IS NOT old.Clave COLLATE BINARY BEGIN
  UPDATE Calidades SET Clave=new.Clave WHERE IdClave=new.IdClave;
  UPDATE Calidades SET IdClave=new.IdClave WHERE Clave=new.Clave AND IdClave IS NULL; END;
CREATE TRIGGER ClaveBorrada AFTER DELETE ON Claves BEGIN
  DELETE FROM ClavesDesc WHERE IdClave=old.IdClave;
  UPDATE Calidades SET IdClave=NULL WHERE IdClave=old.IdClave; END;

-- Key lines name their item by its code; IdPartida is 0 while there is none.
CREATE TRIGGER ClaveDescNueva AFTER INSERT ON ClavesDesc WHEN new.IdPartida=0 BEGIN
  UPDATE ClavesDesc SET IdPartida=coalesce((SELECT IdPartida FROM Partidas WHERE Referencia=new.Referencia),0)
    WHERE IdClaveDesc=new.IdClaveDesc; END;
CREATE TRIGGER ClaveDescCambiada AFTER UPDATE OF Referencia ON ClavesDesc
  WHEN new.Referencia IS NOT old.Referencia COLLATE BINARY BEGIN
  UPDATE ClavesDesc SET IdPartida=coalesce((SELECT IdPartida FROM Partidas WHERE Referencia=new.Referencia),0)
    WHERE IdClaveDesc=new.IdClaveDesc; END;
CREATE TRIGGER PartidaNueva AFTER INSERT ON Partidas BEGIN
  UPDATE ClavesDesc SET IdPartida=new.IdPartida WHERE Referencia=new.Referencia AND IdPartida=0; END;
CREATE TRIGGER PartidaCambiada AFTER UPDATE OF Referencia ON Partidas
  WHEN new.Referencia IS NOT old.Referencia COLLATE BINARY BEGIN
  UPDATE ClavesDesc SET Referencia=new.Referencia WHERE IdPartida=new.IdPartida;
  UPDATE ClavesDesc SET IdPartida=new.IdPartida WHERE Referencia=new.Referencia AND IdPartida=0; END;
CREATE TRIGGER PartidaBorrada AFTER DELETE ON Partidas BEGIN
  DELETE FROM PartidasMedi WHERE IdPartida=old.IdPartida;
  DELETE FROM PartidasDesc WHERE IdPartida=old.IdPartida OR IdDesc=old.IdPartida;
  UPDATE ClavesDesc SET IdPartida=0 WHERE IdPartida=old.IdPartida; END;
)sql"
R"sql(
-- Budgets of the tree. Objects with 0 or negative units are openings: they count only as what faces deduct.
CREATE VIEW ParamentosV AS SELECT f.*,
    PresupCal+coalesce((SELECT sum(Presup) FROM Objetos o WHERE o.IdParamento=f.IdParamento AND o.Unidades>0),0) AS Presup
  FROM Paramentos f;
CREATE VIEW RecintosV AS SELECT r.*, Unidades*(
    coalesce((SELECT sum(Presup) FROM ParamentosV f WHERE f.IdRecinto=r.IdRecinto),0)+
    coalesce((SELECT sum(Presup) FROM Objetos o WHERE o.IdRecinto=r.IdRecinto AND o.Unidades>0),0)) AS Presup
  FROM Recintos r;
CREATE VIEW PlantasV AS SELECT p.*, Unidades*(
    coalesce((SELECT sum(Presup) FROM RecintosV r WHERE r.IdPlanta=p.IdPlanta),0)+
    coalesce((SELECT sum(Presup) FROM Objetos o WHERE o.IdPlanta=p.IdPlanta AND o.Unidades>0),0)) AS Presup
  FROM Plantas p;
CREATE VIEW EdificiosV AS SELECT e.*, Unidades*(
    coalesce((SELECT sum(Presup) FROM PlantasV p WHERE p.IdEdificio=e.IdEdificio),0)+
    coalesce((SELECT sum(Presup) FROM Objetos o WHERE o.IdEdificio=e.IdEdificio AND o.Unidades>0),0)) AS Presup
  FROM Edificios e;

-- Lines with their place: text and units of what the line hangs on. A short text that is Null makes the text Null.
CREATE VIEW Lugares AS SELECT m.IdLinea, m.IdPartida, m.Indice, m.IdParamento, m.IdObjeto, m.IdCalidad,
    iif(e.IdEdificio IS NULL, m.Texto, e.TextoCorto||iif(p.IdPlanta IS NULL,'',' '||p.TextoCorto)
      ||iif(r.IdRecinto IS NULL,'',' '||r.TextoCorto)||iif(f.IdParamento IS NULL,'',' '||f.TextoCorto)
      ||iif(o.IdObjeto IS NULL,'',' '||coalesce(o.Calidad,o.Texto,''))) AS Texto,
    m.UdCal*coalesce(e.Unidades,1)*coalesce(p.Unidades,1)*coalesce(r.Unidades,1) AS Ud, m.Lo, m.La, m.Al, m.Ax,
    e.Orden AS OrdenE, p.Orden AS OrdenP, r.Orden AS OrdenR, f.Orden AS OrdenF
  FROM PartidasMedi m LEFT JOIN Objetos o ON o.IdObjeto=m.IdObjeto
  LEFT JOIN Paramentos f ON f.IdParamento=coalesce(nullif(m.IdParamento,0),o.IdParamento)
  LEFT JOIN Recintos r ON r.IdRecinto=coalesce(f.IdRecinto,o.IdRecinto)
  LEFT JOIN Plantas p ON p.IdPlanta=coalesce(r.IdPlanta,o.IdPlanta)
  LEFT JOIN Edificios e ON e.IdEdificio=coalesce(p.IdEdificio,o.IdEdificio);
CREATE VIEW Lineas AS SELECT *, parcial(Ud,Lo,La,Al,Ax) AS Parcial FROM Lugares;

CREATE VIEW Sumas AS SELECT IdPartida, IdCalidad, sum(Parcial) AS Total, min(IdLinea) AS Primera FROM Lineas
  GROUP BY IdPartida, IdCalidad;

-- Where qualities are used. A level without a short text is left out.
CREATE VIEW Ubicaciones AS
  SELECT f.IdCalidad, f.Calidad, 0 AS Objeto, f.IdParamento AS Id,
    ltrim(coalesce(e.TextoCorto,'')||coalesce(' '||p.TextoCorto,'')||coalesce(' '||r.TextoCorto,'')
      ||coalesce(' '||f.TextoCorto,'')) AS Ubicacion
  FROM Paramentos f JOIN Recintos r USING(IdRecinto) JOIN Plantas p USING(IdPlanta) JOIN Edificios e USING(IdEdificio)
  UNION ALL SELECT o.IdCalidad, o.Calidad, 1, o.IdObjeto,
    ltrim(coalesce(e.TextoCorto,'')||coalesce(' '||p.TextoCorto,'')||coalesce(' '||r.TextoCorto,'')
      ||coalesce(' '||f.TextoCorto,'')||' Objetos')
  FROM Objetos o LEFT JOIN Paramentos f ON f.IdParamento=o.IdParamento
  LEFT JOIN Recintos r ON r.IdRecinto=coalesce(f.IdRecinto,o.IdRecinto)
  LEFT JOIN Plantas p ON p.IdPlanta=coalesce(r.IdPlanta,o.IdPlanta)
  JOIN Edificios e ON e.IdEdificio=coalesce(p.IdEdificio,o.IdEdificio);

)sql"
