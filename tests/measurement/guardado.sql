-- A project as it was stored once, with a value in each column: never written anew.
CREATE TABLE Edificios(
  IdEdificio INTEGER PRIMARY KEY AUTOINCREMENT, Unidades INTEGER NOT NULL DEFAULT 1, Texto TEXT, TextoCorto TEXT,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
INSERT INTO Edificios VALUES(1, 2, 'Texto 1', 'Ed.1', 0, 0, 'Marcador 4', 1);
CREATE TABLE Plantas(
  IdPlanta INTEGER PRIMARY KEY AUTOINCREMENT, IdEdificio INTEGER, Al REAL, Unidades INTEGER NOT NULL DEFAULT 1,
  Texto TEXT, TextoCorto TEXT,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
INSERT INTO Plantas VALUES(1, 1, 3.0, 1, 'Texto 7', 'Pl.1', 0, 0, 'Marcador 10', 1);
CREATE TABLE Recintos(
  IdRecinto INTEGER PRIMARY KEY AUTOINCREMENT, IdPlanta INTEGER, Unidades INTEGER NOT NULL DEFAULT 1, Al REAL,
  Superficie REAL, TextoCorto TEXT, Texto TEXT, TextoGrupo TEXT, IdCalidadV INTEGER, IdCalidadS INTEGER,
  IdCalidadT INTEGER, CalidadV TEXT COLLATE ES, CalidadS TEXT COLLATE ES, CalidadT TEXT COLLATE ES,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
INSERT INTO Recintos VALUES(1, 1, 3, 2.5, 15.25, 'Rec.1', 'Texto 16', 'TextoGrupo 19', NULL, NULL, NULL, 'CalidadV 31', 'CalidadS 34', 'CalidadT 37', 0, 0, 'Marcador 40', 1);
CREATE TABLE Paramentos(
  IdParamento INTEGER PRIMARY KEY AUTOINCREMENT, IdRecinto INTEGER, Unidades REAL NOT NULL DEFAULT 1, Lo REAL, La REAL,
  Al REAL, Ax REAL, TextoCorto TEXT, Texto TEXT, IdCalidad INTEGER, Calidad TEXT COLLATE ES, VST TEXT,
  PresupCal REAL NOT NULL DEFAULT 0,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
INSERT INTO Paramentos VALUES(1, 1, 1.0, 4.25, 45.25, 2.5, 48.25, 'Norte', 'Texto 49', 1, 'MUR', 'VST 52', 97.32, 0, 0, 'Marcador 55', 1);
CREATE TABLE Objetos(
  IdObjeto INTEGER PRIMARY KEY AUTOINCREMENT, IdEdificio INTEGER, IdPlanta INTEGER, IdRecinto INTEGER,
  IdParamento INTEGER, IdCalidad INTEGER, Calidad TEXT COLLATE ES, NombreBloque TEXT, Unidades REAL NOT NULL DEFAULT 1,
  Texto TEXT, Presup REAL NOT NULL DEFAULT 0, Lo REAL, Al REAL,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
INSERT INTO Objetos VALUES(1, NULL, NULL, NULL, 1, 2, 'P1', 'NombreBloque 67', -1.0, 'Puerta', 72.25, 75.25, 78.25, 0, 0, 'Marcador 79');
CREATE TABLE Calidades(
  IdCalidad INTEGER PRIMARY KEY AUTOINCREMENT, IdClave INTEGER, Calidad TEXT COLLATE ES, Clave TEXT COLLATE ES,
  Texto TEXT, Lo REAL, La REAL, Al REAL, Ax REAL, Inferior REAL,
  Anulado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
INSERT INTO Calidades VALUES(1, 1, 'MUR', 'ENF', 'Texto 82', 87.25, 90.25, 93.25, 96.25, 99.25, 0, 'Marcador 100'),
  (2, NULL, 'P1', 'Clave 106', 'Puerta', 1.2, 111.25, 2.1, 114.25, 117.25, 0, 'Marcador 118');
CREATE TABLE CalidadesIndices(
  Letra TEXT PRIMARY KEY COLLATE ES, Texto TEXT, Dimensiones INTEGER NOT NULL DEFAULT 0,
  Huecos INTEGER NOT NULL DEFAULT 0) STRICT;
INSERT INTO CalidadesIndices VALUES('#', 'Texto 121', 125, 128),
  ('A', 'Texto 130', 134, 137);
CREATE TABLE Claves(
  IdClave INTEGER PRIMARY KEY AUTOINCREMENT, Clave TEXT COLLATE ES, Texto TEXT,
  Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
INSERT INTO Claves VALUES(1, 'ENF', 'Enfoscado', 0, 'Marcador 139');
CREATE TABLE ClavesIndices(Letra TEXT PRIMARY KEY COLLATE ES, Texto TEXT) STRICT;
INSERT INTO ClavesIndices VALUES('#', 'Texto 142'),
  ('A', 'Texto 145');
CREATE TABLE ClavesDesc(
  IdClaveDesc INTEGER PRIMARY KEY AUTOINCREMENT, IdClave INTEGER, Referencia TEXT COLLATE ES,
  IdPartida INTEGER NOT NULL DEFAULT 0,
  OperadorUd TEXT DEFAULT '*', OperadorLo TEXT DEFAULT '*', OperadorLa TEXT DEFAULT '*', OperadorAl TEXT DEFAULT '*',
  OperadorAx TEXT DEFAULT '*', Ud REAL DEFAULT 1, Lo REAL DEFAULT 1, La REAL DEFAULT 1, Al REAL DEFAULT 1,
  Ax REAL DEFAULT 1, HuecosTotal REAL, HuecosPtje INTEGER, Inferior REAL,
  Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
INSERT INTO ClavesDesc VALUES(1, 1, 'e01', 1, '*', '*', '*', '*', '*', 1.0, 1.0, 1.0, 1.0, 1.0, 2.0, 149, 153.25, 0, 'Marcador 154');
CREATE TABLE Capitulos(
  IdCapitulo INTEGER PRIMARY KEY AUTOINCREMENT, IdPadre INTEGER NOT NULL DEFAULT 0, Referencia TEXT COLLATE ES,
  Texto TEXT, CapituloProyecto INTEGER NOT NULL DEFAULT 0, Tipo TEXT, Certificacion1 REAL, Certificacion2 REAL,
  Certificado1 REAL, Certificado2 REAL, ControlCcns TEXT, AnuladoC INTEGER NOT NULL DEFAULT 0,
  AnuladoP INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Fijado INTEGER NOT NULL DEFAULT 0,
  Marcador TEXT) STRICT;
INSERT INTO Capitulos VALUES(1, 0, '01', 'Albañilería', 158, 'Tipo 160', 165.25, 168.25, 171.25, 174.25, 'ControlCcns 175', 0, 0, 0, 179, 'Marcador 181');
CREATE TABLE Partidas(
  IdPartida INTEGER PRIMARY KEY AUTOINCREMENT, IdCapitulo INTEGER, Referencia TEXT COLLATE ES, Unidad TEXT,
  TextoResumido TEXT, Texto TEXT, Precio1 REAL, Precio2 REAL, Tipo TEXT, Certificacion1 REAL, Certificacion2 REAL,
  ControlCcns TEXT, AnuladoC INTEGER NOT NULL DEFAULT 0, AnuladoP INTEGER NOT NULL DEFAULT 0,
  Borrado INTEGER NOT NULL DEFAULT 0, Fijado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
INSERT INTO Partidas VALUES(1, 1, 'E01', 'm2', 'Enfoscado', 'Texto 184', 12.0, 189.25, 'Tipo 190', 195.25, 198.25, 'ControlCcns 199', 0, 0, 0, 203, 'Marcador 205');
CREATE TABLE PartidasDesc(
  IdLinea INTEGER PRIMARY KEY AUTOINCREMENT, IdPartida INTEGER, IdDesc INTEGER, Coeficiente REAL) STRICT;
INSERT INTO PartidasDesc VALUES(1, NULL, NULL, 219.25);
CREATE TABLE PartidasMedi(
  IdLinea INTEGER PRIMARY KEY AUTOINCREMENT, IdPartida INTEGER, Indice INTEGER, Texto TEXT,
  IdParamento INTEGER NOT NULL DEFAULT 0, IdObjeto INTEGER NOT NULL DEFAULT 0, IdCalidad INTEGER, UdCal REAL, Lo REAL,
  La REAL, Al REAL, Ax REAL) STRICT;
INSERT INTO PartidasMedi VALUES(1, 1, 221, 'Texto 223', 1, 0, 1, 1.0, 4.25, 228.25, 2.5, 231.25),
  (2, 1, 233, 'Texto 235', 1, 1, 1, -1.0, 1.2, 240.25, 2.1, 243.25);
CREATE TABLE DatosGenerales(
  Proyecto TEXT, Situacion TEXT, Propiedad TEXT, Autor TEXT, TipoAutor TEXT, Fecha TEXT, Ccd1 REAL, Ccd2 REAL, Ccn1 REAL,
  Ccn2 REAL, Ppt2A REAL, Ppt2E REAL, Titulo TEXT, CcnActual TEXT, Tipo TEXT, Version TEXT, Ppt1A REAL, Ppt1E REAL,
  Cmediciones INTEGER NOT NULL DEFAULT 0, Generado INTEGER NOT NULL DEFAULT 0, Indexado INTEGER NOT NULL DEFAULT 0) STRICT;
INSERT INTO DatosGenerales VALUES('Proyecto 244', 'Situacion 247', 'Propiedad 250', 'Autor 253', 'TipoAutor 256', 'Fecha 259', 264.25, 267.25, 270.25, 273.25, 276.25, 279.25, 'Titulo 280', 'CcnActual 283', 'Tipo 286', 'Version 289', 294.25, 297.25, 299, 302, 305);
CREATE TABLE Asignaciones(
  IdAsignacion INTEGER PRIMARY KEY AUTOINCREMENT, Nombre1 TEXT, Nombre2 TEXT, Elemento TEXT, Imagen INTEGER, Capa TEXT,
  Color INTEGER, TipoLin INTEGER, Grueso REAL, Calidad TEXT COLLATE ES) STRICT;
INSERT INTO Asignaciones VALUES(1, 'Nombre1 310', 'Nombre2 313', 'Elemento 316', 320, 'Capa 322', 326, 329, 333.25, 'Calidad 334');
