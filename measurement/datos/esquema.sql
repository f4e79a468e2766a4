R"sql(
-- The layout of a project and of a price base: both files have the same tables.
-- Stored is what was typed, and the measurement lines made from it. All sums are views.
-- Ids are never given twice (AUTOINCREMENT): a new row would inherit what still names a deleted one.

-- Buildings, floors, rooms and faces, each in the order of "Orden"
CREATE TABLE Edificios(
  IdEdificio INTEGER PRIMARY KEY AUTOINCREMENT, Unidades INTEGER NOT NULL DEFAULT 1, Texto TEXT, TextoCorto TEXT,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
CREATE TABLE Plantas(
  IdPlanta INTEGER PRIMARY KEY AUTOINCREMENT, IdEdificio INTEGER, Al REAL, Unidades INTEGER NOT NULL DEFAULT 1,
  Texto TEXT, TextoCorto TEXT,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
-- In the price base these are the types of rooms, with IdPlanta 0.
CREATE TABLE Recintos(
  IdRecinto INTEGER PRIMARY KEY AUTOINCREMENT, IdPlanta INTEGER, Unidades INTEGER NOT NULL DEFAULT 1, Al REAL,
  Superficie REAL, TextoCorto TEXT, Texto TEXT, TextoGrupo TEXT, IdCalidadV INTEGER, IdCalidadS INTEGER,
  IdCalidadT INTEGER, CalidadV TEXT COLLATE ES, CalidadS TEXT COLLATE ES, CalidadT TEXT COLLATE ES,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
CREATE TABLE Paramentos(
  IdParamento INTEGER PRIMARY KEY AUTOINCREMENT, IdRecinto INTEGER, Unidades REAL NOT NULL DEFAULT 1, Lo REAL, La REAL,
  Al REAL, Ax REAL, TextoCorto TEXT, Texto TEXT, IdCalidad INTEGER, Calidad TEXT COLLATE ES, VST TEXT,
  PresupCal REAL NOT NULL DEFAULT 0,
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT, Orden INTEGER) STRICT;
-- Hangs on one of the four levels; the ids of the other three are Null.
CREATE TABLE Objetos(
  IdObjeto INTEGER PRIMARY KEY AUTOINCREMENT, IdEdificio INTEGER, IdPlanta INTEGER, IdRecinto INTEGER,
  IdParamento INTEGER, IdCalidad INTEGER, Calidad TEXT COLLATE ES, NombreBloque TEXT, Unidades REAL NOT NULL DEFAULT 1,
  Texto TEXT, Presup REAL NOT NULL DEFAULT 0, Lo REAL, Al REAL, -- of an opening as it was drawn
  Anulado INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;

-- What a face or object is made of, and how that is measured
CREATE TABLE Calidades(
  IdCalidad INTEGER PRIMARY KEY AUTOINCREMENT, IdClave INTEGER, Calidad TEXT COLLATE ES, Clave TEXT COLLATE ES,
  Texto TEXT, Lo REAL, La REAL, Al REAL, Ax REAL, Inferior REAL,
  Anulado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
CREATE TABLE CalidadesIndices(
  Letra TEXT PRIMARY KEY COLLATE ES, Texto TEXT, Dimensiones INTEGER NOT NULL DEFAULT 0,
  Huecos INTEGER NOT NULL DEFAULT 0) STRICT;
CREATE TABLE Claves(
  IdClave INTEGER PRIMARY KEY AUTOINCREMENT, Clave TEXT COLLATE ES, Texto TEXT,
  Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
CREATE TABLE ClavesIndices(Letra TEXT PRIMARY KEY COLLATE ES, Texto TEXT) STRICT;
CREATE TABLE ClavesDesc(
  IdClaveDesc INTEGER PRIMARY KEY AUTOINCREMENT, IdClave INTEGER, Referencia TEXT COLLATE ES,
  IdPartida INTEGER NOT NULL DEFAULT 0,
  OperadorUd TEXT DEFAULT '*', OperadorLo TEXT DEFAULT '*', OperadorLa TEXT DEFAULT '*', OperadorAl TEXT DEFAULT '*',
  OperadorAx TEXT DEFAULT '*', Ud REAL DEFAULT 1, Lo REAL DEFAULT 1, La REAL DEFAULT 1, Al REAL DEFAULT 1,
  Ax REAL DEFAULT 1, HuecosTotal REAL, HuecosPtje INTEGER, Inferior REAL,
  Borrado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;

-- Chapters, their items and what these measure
CREATE TABLE Capitulos(
  IdCapitulo INTEGER PRIMARY KEY AUTOINCREMENT, IdPadre INTEGER NOT NULL DEFAULT 0, Referencia TEXT COLLATE ES,
  Texto TEXT, CapituloProyecto INTEGER NOT NULL DEFAULT 0, Tipo TEXT, Certificacion1 REAL, Certificacion2 REAL,
  Certificado1 REAL, Certificado2 REAL, ControlCcns TEXT, AnuladoC INTEGER NOT NULL DEFAULT 0,
  AnuladoP INTEGER NOT NULL DEFAULT 0, Borrado INTEGER NOT NULL DEFAULT 0, Fijado INTEGER NOT NULL DEFAULT 0,
  Marcador TEXT) STRICT;
CREATE TABLE Partidas(
  IdPartida INTEGER PRIMARY KEY AUTOINCREMENT, IdCapitulo INTEGER, Referencia TEXT COLLATE ES, Unidad TEXT,
  TextoResumido TEXT, Texto TEXT, Precio1 REAL, Precio2 REAL, Tipo TEXT, Certificacion1 REAL, Certificacion2 REAL,
  ControlCcns TEXT, AnuladoC INTEGER NOT NULL DEFAULT 0, AnuladoP INTEGER NOT NULL DEFAULT 0,
  Borrado INTEGER NOT NULL DEFAULT 0, Fijado INTEGER NOT NULL DEFAULT 0, Marcador TEXT) STRICT;
CREATE TABLE PartidasDesc(
  IdLinea INTEGER PRIMARY KEY AUTOINCREMENT, IdPartida INTEGER, IdDesc INTEGER, Coeficiente REAL) STRICT;
-- Lines of a face, of an object (IdParamento 0), of an opening that a face deducts (both ids), or typed and imported
-- ones (neither). Only these have their own text and "Indice".
CREATE TABLE PartidasMedi(
  IdLinea INTEGER PRIMARY KEY AUTOINCREMENT, IdPartida INTEGER, Indice INTEGER, Texto TEXT,
  IdParamento INTEGER NOT NULL DEFAULT 0, IdObjeto INTEGER NOT NULL DEFAULT 0, IdCalidad INTEGER, UdCal REAL, Lo REAL,
  La REAL, Al REAL, Ax REAL) STRICT;

CREATE TABLE DatosGenerales( -- one record
  Proyecto TEXT, Situacion TEXT, Propiedad TEXT, Autor TEXT, TipoAutor TEXT, Fecha TEXT, Ccd1 REAL, Ccd2 REAL, Ccn1 REAL,
  Ccn2 REAL, Ppt2A REAL, Ppt2E REAL, Titulo TEXT, CcnActual TEXT, Tipo TEXT, Version TEXT, Ppt1A REAL, Ppt1E REAL,
  Cmediciones INTEGER NOT NULL DEFAULT 0, Generado INTEGER NOT NULL DEFAULT 0, Indexado INTEGER NOT NULL DEFAULT 0) STRICT;
CREATE TABLE Asignaciones( -- Null: any
  IdAsignacion INTEGER PRIMARY KEY AUTOINCREMENT, Nombre1 TEXT, Nombre2 TEXT, Elemento TEXT, Imagen INTEGER, Capa TEXT,
  Color INTEGER, TipoLin INTEGER, Grueso REAL, Calidad TEXT COLLATE ES) STRICT;
)sql"
