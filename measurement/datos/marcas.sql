R"sql(
-- What needs new measurement lines, noted by whoever writes to the project. Worked off before each change ends.
CREATE TEMP TABLE MarcaCalidades(IdCalidad INTEGER PRIMARY KEY);
CREATE TEMP TABLE MarcaParamentos(IdParamento INTEGER PRIMARY KEY);
CREATE TEMP TABLE MarcaObjetos(IdObjeto INTEGER PRIMARY KEY);

-- The sums of all lines, as Base::suma last took them
CREATE TEMP TABLE Sumas(IdPartida INTEGER, IdCalidad INTEGER, Total REAL, Primera INTEGER);

CREATE TEMP TRIGGER MarcaParamentoNuevo AFTER INSERT ON main.Paramentos BEGIN
  INSERT OR IGNORE INTO MarcaParamentos VALUES(new.IdParamento); END;
CREATE TEMP TRIGGER MarcaParamento AFTER UPDATE OF Unidades, Lo, La, Al, Ax, IdCalidad ON main.Paramentos
  WHEN (old.Unidades,old.Lo,old.La,old.Al,old.Ax,old.IdCalidad) IS NOT (new.Unidades,new.Lo,new.La,new.Al,new.Ax,new.IdCalidad)
  BEGIN INSERT OR IGNORE INTO MarcaParamentos VALUES(new.IdParamento); END;

-- A face deducts its openings. By those that are marked it is found; by one that is gone it is not.
CREATE TEMP TRIGGER MarcaObjetoNuevo AFTER INSERT ON main.Objetos BEGIN
  INSERT OR IGNORE INTO MarcaObjetos VALUES(new.IdObjeto); END;
CREATE TEMP TRIGGER MarcaObjeto AFTER UPDATE OF Unidades, IdCalidad, IdParamento ON main.Objetos BEGIN
  INSERT OR IGNORE INTO MarcaObjetos VALUES(new.IdObjeto);
  INSERT OR IGNORE INTO MarcaParamentos SELECT old.IdParamento WHERE old.IdParamento IS NOT NULL; END;
CREATE TEMP TRIGGER MarcaObjetoBorrado AFTER DELETE ON main.Objetos WHEN old.IdParamento IS NOT NULL BEGIN
  INSERT OR IGNORE INTO MarcaParamentos VALUES(old.IdParamento); END;

CREATE TEMP TRIGGER MarcaCalidad AFTER UPDATE OF Lo, La, Al, Ax, Inferior, Calidad, IdClave ON main.Calidades
  WHEN (old.Lo,old.La,old.Al,old.Ax,old.Inferior,old.Calidad,old.IdClave)
    IS NOT (new.Lo,new.La,new.Al,new.Ax,new.Inferior,new.Calidad,new.IdClave)
  BEGIN INSERT OR IGNORE INTO MarcaCalidades VALUES(new.IdCalidad); END;
CREATE TEMP TRIGGER MarcaHuecos AFTER UPDATE OF Huecos ON main.CalidadesIndices WHEN old.Huecos<>new.Huecos BEGIN
  INSERT OR IGNORE INTO MarcaCalidades SELECT IdCalidad FROM main.Calidades WHERE substr(Calidad,1,1)=new.Letra; END;

CREATE TEMP TRIGGER MarcaClaveDescNueva AFTER INSERT ON main.ClavesDesc BEGIN
  INSERT OR IGNORE INTO MarcaCalidades SELECT IdCalidad FROM main.Calidades WHERE IdClave=new.IdClave; END;
CREATE TEMP TRIGGER MarcaClaveDesc AFTER UPDATE ON main.ClavesDesc BEGIN
  INSERT OR IGNORE INTO MarcaCalidades SELECT IdCalidad FROM main.Calidades WHERE IdClave=new.IdClave; END;
CREATE TEMP TRIGGER MarcaClaveDescBorrada AFTER DELETE ON main.ClavesDesc BEGIN
  INSERT OR IGNORE INTO MarcaCalidades SELECT IdCalidad FROM main.Calidades WHERE IdClave=old.IdClave; END;
CREATE TEMP TRIGGER MarcaPrecio AFTER UPDATE OF Precio1 ON main.Partidas WHEN old.Precio1 IS NOT new.Precio1 BEGIN
  INSERT OR IGNORE INTO MarcaCalidades SELECT IdCalidad FROM main.Calidades
    WHERE IdClave IN (SELECT IdClave FROM main.ClavesDesc WHERE IdPartida=new.IdPartida); END;
)sql"
