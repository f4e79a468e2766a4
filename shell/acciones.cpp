// The tables of tools, menus and bars.
#include "acciones.h"

#include "comandos.h"

namespace {

// clang-format off
constexpr Accion acciones[] = {
    // ---- File
    {"AccNuevo", comando::Nuevo, "Nuevo", "Ctrl+N", "", "", Accion::SinDibujo},
    {"AccAbre", comando::Abre, "Abrir", "Ctrl+A", "", "", Accion::SinDibujo},
    {"AbreCopiaSeg", 0, "Abrir copia de seguridad", "", "", "", Accion::SinDibujo},
    {"AccGuardaya", 0, "Guardar", "Ctrl+G"},
    {"AccGrabar", comando::Guarda, "Guardar como"},
    {"TBItem163", 0, "Guardar VKD"},
    {"AccCerrar", comando::Cierra, "Cerrar"},
    {"TBItem19", 0, "Cerrar todos"},
    {"AccImprimir", comando::Imprime, "Configurar página / Imprimir", "Ctrl+P", "Impresión"},
    {"AccQuita", comando::Quita, "Salir", "", "Cerrar", "", Accion::SinDibujo},
    {"Uni0", 0, "Metros", "", "", "", Accion::Marca},
    {"Uni1", 0, "Centímetros", "", "", "", Accion::Marca},
    {"Uni2", 0, "Milímetros", "", "", "", Accion::Marca},
    {"Uni3", 0, "Pies", "", "", "", Accion::Marca},
    {"Uni4", 0, "Pulgadas", "", "", "", Accion::Marca},
    {"NuevoProyecto", 0, "Nuevo Proyecto"},
    {"AbreProyecto", 0, "Abrir Proyecto"},
    {"GuardaProyecto", 0, "Guardar Proyecto"},
    {"AbreBase", 0, "Abrir Base de Datos"},
    {"GuardaBase", 0, "Guardar Base de Datos"},
    {"ImporExporBC3", 0, "Importar/Exportar en Formato BC3", "", "Importar exportar en formato BC3"},
    {"TBItem123", 0, "Cambiar datos de Proyecto"},

    // ---- Edit
    {"AccDeshacer", comando::Deshace, "Deshacer", "Ctrl+Z"},
    {"AccRehacer", comando::Rehace, "Rehacer", "Ctrl+Y"},
    {"AccCortarPP", comando::CortaPP, "Cortar", "Ctrl+X"},
    {"AccCopiarPP", comando::CopiaPP, "Copiar", "Ctrl+C", "Copiar CTRL+C"},
    {"AccPegarPP", comando::PegaPP, "Pegar", "Ctrl+V", "Pegar CTRL+V"},
    {"Pegaensitio", 0, "Pegar en el sitio"},
    {"copialportapapeles", 0, "Copiar textos al portapapeles"},
    {"AccBorra", comando::Borra, "Borrar", "Del", "Borrar"},
    {"AccCopiaFormato", comando::IgualaPropiedades, "Igualar propiedades", "", "Igualar Propiedades"},
    {"AccCaptarProp", comando::CaptaPropiedades, "Captar propiedades", "", "Igualar Propiedades"},
    {"AccAplicarProp", comando::AplicaPropiedades, "Aplicar propiedades", "", "Igualar Propiedades"},
    {"AccBuscatexto", comando::BuscaTexto, "Buscar Texto", "", "", "AccTexto"},
    {"AccModifTexto", comando::ModificaTexto, "Modificar Textos", "", "", "AccTexto"},
    {"AccURL", comando::Hiperenlace, "URL"},

    // ---- View
    {"AccEncuadre", comando::Encuadre, "Encuadre"},
    {"AccAmpliar", comando::ZoomAmpliar, "Ampliar", "PgUp", "Zoom Ampliar"},
    {"AccReducir", comando::ZoomReducir, "Reducir", "PgDown", "Zoom Reducir"},
    {"AccZoomVentana", comando::ZoomVentana, "Ventana", "F2", "Zoom Ventana"},
    {"AccZoomTodo", comando::ZoomTodo, "Todo", "", "Zoom Todo"},
    {"AccZoomExtension", comando::ZoomExtension, "Extensión", "F3", "Zoom Extensión"},
    {"AccZoomPrevio", comando::ZoomPrevio, "Previo", "Shift+F2", "Zoom Previo"},
    {"AccZoomSel", comando::ZoomSeleccion, "Selección", "", "Zoom Ventana"},
    {"AccRegenerar", comando::Regenera, "Regenera", "Ctrl+S"},
    {"AccRedibujar", comando::Redibuja, "Redibujar", "", "Redibuja"},
    {"AccPuntoVista", comando::PuntoVista, "Punto de vista", "", "Punto Vista"},
    {"AccHV", comando::HV, "H/V", "Ctrl+R"},
    {"TBcoordenadasvisibles", 0, "Coordenadas en pantalla", "", "", "", Accion::Marca},
    {"TBItem150", 0, "Cambiar de monitor", "", "", "", Accion::SinDibujo},
    {"TBItem122", 0, "Ajustar pantalla"},

    // ---- Draw
    {"AccLinea", comando::Linea, "Línea"},
    {"AccPolilinea", comando::Polilinea, "Polilínea"},
    {"AccCurvaPuntos", comando::CurvaPuntos, "Curva por puntos"},
    {"AccRectangulo", comando::Rectangulo, "Rectángulo", "", "Rectangulo"},
    {"AccPoligono", comando::Poligono, "Polígono"},
    {"AccCirculoR", comando::Circulo, "Círculo", "", "Círculo Radio"},
    {"AccArco3P", comando::Arco, "Arco", "", "Arco por tres puntos"},
    {"AccElipseCE", comando::Elipse, "Elipse"},
    {"AccPunto", comando::Punto, "Punto"},
    {"AccBisectriz", comando::Bisectriz, "Bisectriz"},
    {"AccCirtg3r", comando::CirculoTresTangentes, "Círculo tangente a 3 rectas", "", "Tangentes", "AccCirculoR"},
    {"AccCirtg2r", comando::CirculoDosTangentes, "Círculo tangente a 2 rectas", "", "Tangentes", "AccCirculoR"},
    {"AccTgcirext", comando::TangenteExterior, "Tangentes exteriores a 2 círculos", "", "Tangentes"},
    {"AccTgcirint", comando::TangenteInterior, "Tangentes interiores a 2 círculos", "", "Tangentes"},
    {"AccRectangente", comando::RectaTangente, "Línea recta tangente a arco/círculo", "", "Tangentes"},
    {"AccTexto", comando::Texto, "Texto", "", "Textos"},
    {"AccRayado", comando::Trama, "Trama"},
    {"AccInsert", comando::Inserta, "Insertar Bloque"},
    {"AccBloque", comando::Bloque, "Crear / Redefinir Bloque"},
    {"AccModifBloque", comando::ModificaBloque, "Modificar Bloque"},
    {"AccBloqueUnico", comando::BloqueUnico, "Bloque Unico"},
    {"AccImagen", comando::Imagen, "Imagen"},
    {"AccZonaBorrado", comando::ZonaBorrado, "Zona de Borrado"},

    // ---- Build
    {"AccMuro", comando::Muro, "Muro", "", "Particiones"},
    {"AccMuroCurvo", comando::MuroCurvo, "Muro Curvo", "", "Particiones curvas"},
    {"AccMuroParalelo", comando::MuroParalelo, "Muro Paralelo", "", "Particiones, paralelas  a recta/arco"},
    {"AccCruce", comando::Cruce, "Cruce", "", "", "AccMuro"},
    {"AccLparticion", comando::LineasAParticion, "Líneas a Partición"},
    {"AccDivide", comando::Divide, "Divide", "", "Divide con particiones/rectas"},
    {"AccCarpinteria", comando::Carpinteria, "Carpintería", "", "Carpinteria"},
    {"AccPilar", comando::Pilar, "Pilar", "", "Pilares"},
    {"AccCamareje", comando::Camara, "Cámara y eje de muro", "", "Cámaras / Ejes de muro"},
    {"AccEscalera", comando::Escalera, "Escalera en alzado"},
    {"AccDistribuir", comando::Distribuye, "Distribuir", "", "", "AccModifBloque AccSegnal"},

    // ---- Modify
    {"AccDesplazar", comando::Desplaza, "Desplazar"},
    {"AccCopiar", comando::Copia, "Copiar elementos", "", "Copiar"},
    {"AccParalela", comando::Paralela, "Paralela", "", "Paralelas"},
    {"AccRotar", comando::Gira, "Girar"},
    {"AccSimetria", comando::Simetria, "Simetría"},
    {"AccEscalar", comando::Escala, "Escalar"},
    {"AccMatriz", comando::Matriz, "Matriz", "", "", "", Accion::Oculta},
    {"AccAlinear", comando::Alinea, "Alinear"},
    {"AccPartir", comando::Parte, "Partir"},
    {"AccUnir", comando::Une, "Unir"},
    {"AccRecortar", comando::Recorta, "Recortar"},
    {"AccRecortaImagen", comando::RecortaImagen, "Recortar imágenes", "", "Recortar imagenes"},
    {"AccAlargar", comando::Alarga, "Alargar"},
    {"AccEstirar", comando::Estira, "Estirar (Zona)"},
    {"AccEstirar1", comando::Estira1, "Estirar1/Acortar", "", "Estirar 1 / Acortar"},
    {"AccPivotar", comando::Pivota, "Pivotar"},
    {"AccEmpalme", comando::Empalme, "Empalme"},
    {"AccCurvaEsquina", comando::CurvaEsquina, "Curva esquina", "", "Curvar esquina"},
    {"AccCurvasa3D", comando::CurvasA3D, "Curvas a 3D", "", "", "AccPolilinea"},
    {"AccConvpolilinea", comando::ConviertePolilinea, "Convierte a polilínea", "", "Convertir líneas a polilínea", "AccPolilinea"},
    {"AccVertiPoly", comando::VerticesPolilinea, "Vértices de polilíneas", "", "", "AccPolilinea"},
    {"AccDescomponer", comando::Descompone, "Descomponer"},
    {"TBItem89", 0, "Traer al frente"},
    {"TBItem90", 0, "Mandar al fondo"},

    // ---- Dimensions, measuring, marks
    {"AccAcolineal", comando::AcotaLineal, "Cota lineal", "", "Cotas"},
    {"AccAcoAlineada", comando::AcotaAlineada, "Cota alineada", "", "Cotas"},
    {"AccAcoContinua", comando::AcotaContinua, "Cota continua", "", "Cotas"},
    {"AccAcoRadio", comando::AcotaRadio, "Cota de radio", "", "Cotas"},
    {"AccAcoDiametro", comando::AcotaDiametro, "Cota de diámetro", "", "Cotas"},
    {"AccAcoAngular", comando::AcotaAngulo, "Cota angular", "", "Cotas"},
    {"AccAcoAutomatica", comando::AcotaAutomatica, "Cota automática", "", "Cotas"},
    {"AccDcota", comando::EstiloCotas, "Estilo de Cota"},
    {"AccDistancia", comando::Distancia, "Distancia"},
    {"AccLongitud", comando::Longitud, "Longitud"},
    {"AccSuperficie", comando::Superficie, "Superficie"},
    {"AccSegnal", comando::Segnal, "Señal", "", "Puntos de Referencia"},
    {"AccSDistancia", comando::SegnalesADistancia, "Señales a distancia", "", "Puntos de Referencia", "AccSegnal"},
    {"AccSPIguales", comando::SegnalesPartesIguales, "Señales en partes iguales", "", "Puntos de Referencia", "AccSegnal"},
    {"AccSTriangula", comando::SegnalTriangulada, "Señal por triangulación", "", "Puntos de Referencia", "AccSegnal"},
    {"AccSDmaxima", comando::SegnalesDistanciaMaxima, "Señales a distancia máxima", "", "Puntos de Referencia", "AccSegnal"},
    {"AccSintersec", comando::SegnalesInterseccion, "Señales en intersecciones", "", "Puntos de Referencia", "AccSegnal"},
    {"AccMRecinto", comando::MideRecintos, "Medir recintos/paramentos", "", "Medir Recintos"},
    {"AccMObjetos", comando::MideObjetos, "Medir objetos", "", "Medir Objetos"},
    {"AccMParticiones", comando::MideParticiones, "Medir particiones", "", "Medir Particiones"},
    {"AccAsignar", comando::AsignaReferencias, "Asignar", "", "Asignar Referencias"},
    {"AccAExcel", 0, "Exportar a Excel"},

    // ---- Object snaps
    {"AccNinguno", comando::AproximaNinguno, "Ninguno", "", "Aproximación", "", Accion::Marca},
    {"AccFinal", comando::AproximaFinal, "Final", "", "Aproximación", "", Accion::Marca},
    {"AccMedio", comando::AproximaMedio, "Medio", "", "Aproximación", "", Accion::Marca},
    {"AccCentro", comando::AproximaCentro, "Centro", "", "Aproximación", "", Accion::Marca},
    {"AccInterseccion", comando::AproximaInterseccion, "Intersección", "", "Aproximación", "", Accion::Marca},
    {"AccPerpendicular", comando::AproximaPerpendicular, "Perpendicular", "", "Aproximación", "", Accion::Marca},
    {"AccTangente", comando::AproximaTangente, "Tangente", "", "Aproximación", "", Accion::Marca},
    {"AccCuadrante", comando::AproximaCuadrante, "Cuadrante", "", "Aproximación", "", Accion::Marca},
    {"AccInsercion", comando::AproximaInsercion, "Inserción", "", "Aproximación", "", Accion::Marca},
    {"AccPto", comando::AproximaPunto, "Punto de referencia", "", "Aproximación", "", Accion::Marca},
    {"AccCercano", comando::AproximaCercano, "Cercano", "", "Aproximación", "", Accion::Marca},
    {"AccAutomatico", comando::AproximaAuto, "Automático", "", "Aproximación"},

    // ---- Format
    {"AccCapa", comando::Capa, "Capas"},
    {"AccCaptarcapa", comando::CaptaCapa, "Captar Capa"},
    {"BotonNombrecapa", 0, "Cambiar nombre de capa"},
    {"TBItem121", 0, "Gestor de capas", "", "Gestor de Capas"},
    {"TBItem105", 0, "Color"},
    {"AccTipoLinea", comando::TipoLinea, "Tipo de línea"},
    {"AccGruesoLinea", comando::GruesoLinea, "Grosor de línea"},
    {"AccEscalaTL", comando::EscalaTipoLinea, "Escala de tipo de línea"},
    {"AccEstilo", comando::EstiloTexto, "Estilo de Texto"},
    {"AccModoPunto", comando::ModoPunto, "Estilo de punto", "", "Estilo de Punto"},
    {"AccPaleta", comando::Paleta, "Paleta"},

    // ---- Tools
    {"AccPreferencias", comando::Preferencias, "Preferencias"},
    {"AccRejilla", comando::Rejilla, "Rejilla"},
    {"TBItem72", 0, "Activar/Desactivar", "", "Activar / Desactivar Elementos"},
    {"TBItem129", 0, "Alias"},
    {"AccIniciales", 0, "Menús en posición original", "", "Menús en Posición Inicial", "", Accion::SinDibujo},
    {"AccLimpiar", comando::Limpia, "Limpia"},
    {"TBItem114", 0, "Borrar Capas", "", "Borrar capas"},
    {"TBItem115", 0, "Copiar Capas", "", "Copiar capas"},
    {"TBItem152", 0, "Distribuir elementos en capas", "", "Capas"},
    {"TBItem118", 0, "Crear zonas ocultación de textos", "", "Textos"},
    {"TBItem119", 0, "Regenera Textos y Bloques", "Ctrl+T", "Textos"},
    {"AsignarAlturaFija", 0, "Asignar Altura Fija", "", "Altura fija"},
    {"ActivaAlturaFija", 0, "Activar Altura fija", "", "Altura fija"},
    {"DesactivaAlturaFija", 0, "Desactivar Altura fija", "", "Altura fija"},
    {"SeleccionaTodo", 0, "Seleccionar todo"},
    {"AccSelpol", comando::SeleccionaPoligono, "Selección por polígono"},
    {"SelecAtributos", 0, "Seleccion por atributos/elementos", "", "Selección por atributos"},
    {"Selinversa", 0, "Selección inversa"},
    {"Apagaselpol", 0, "Quitar última selección por polígono"},
    {"CaractBloq", 0, "Características de Bloques"},
    {"RecuperaCarpetaBloques", 0, "Recupera carpeta original Bloques"},
    {"Convertira2D", 0, "Convertir a 2D"},
    {"TBItem133", 0, "Convertir a Tipo de Línea Fijo"},
    {"TBItem134", 0, "Convertir a Color Fijo"},
    {"TBItem113", 0, "Abrir huecos en Tramas", "", "Abrir espacios en tramas"},
    {"Compruebamuro", 0, "Comprobación de particiones"},
    {"TBItem149", 0, "Memoria de Carpintería"},
    {"TBEscalazoom", 0, "Factor de Zoom"},
    {"TBAngarrastre", 0, "Ángulo de Arrastre"},
    {"TBArrastrepolar", 0, "Activar Arrastre Polar", "", "", "", Accion::Marca},
    {"TBBloqueoarrastrepolar", 0, "Bloqueo Arrastre Polar", "", "", "", Accion::Marca},
    {"TBModoparticiones", 0, "Doble línea en particiones", "", "", "", Accion::Oculta | Accion::Marca},
    {"TBCaraesquina", 0, "Cambio automático de cara en esquina", "", "", "", Accion::Oculta | Accion::Marca},
    {"TBParticionesaejes", 0, "Particiones a ejes", "", "", "", Accion::Oculta | Accion::Marca},

    // ---- Window, help
    {"Cascada", 0, "Cascada"},
    {"MosaicoH", 0, "Mosaico horizontal"},
    {"Mosaico2", 0, "Mosaico vertical"},
    {"Organizar1", 0, "Ordenar iconos"},
    {"CerrarT", 0, "Cerrar todas"},
    {"AccAyuda", comando::Ayuda, "Ayuda", "F1", "Indice", "", Accion::SinDibujo},
    {"Acerca", 0, "Acerca de ...", "", "", "", Accion::SinDibujo},
};

constexpr Menu menus[] = {
    {"Archivo1", "&Archivo",
     "AccNuevo AccAbre >Recientes AbreCopiaSeg | AccGuardaya AccGrabar TBItem163 | AccCerrar TBItem19 | AccImprimir | "
     ">Unidades1 >Mediciones1 | AccQuita"},
    {"Edicion1", "&Edición",
     "AccDeshacer AccRehacer | AccCortarPP AccCopiarPP AccPegarPP Pegaensitio copialportapapeles | AccBorra | "
     "AccCopiaFormato AccCaptarProp AccAplicarProp | AccBuscatexto AccModifTexto AccURL"},
    {"Vista1", "&Vista",
     "AccEncuadre AccAmpliar AccReducir AccZoomVentana AccZoomTodo AccZoomExtension AccZoomPrevio AccZoomSel | "
     "AccRegenerar AccRedibujar | AccPuntoVista AccHV | >MenuBarras TBcoordenadasvisibles TBItem150 TBItem122"},
    {"Dibujo1", "&Dibujo",
     "AccLinea AccPolilinea AccCurvaPuntos AccRectangulo AccPoligono AccCirculoR AccArco3P AccElipseCE AccPunto | "
     "AccBisectriz >Tangentes1 | AccTexto AccRayado AccImagen AccZonaBorrado | AccInsert AccBloque AccBloqueUnico"},
    {"Construccion1", "&Construcción",
     "AccMuro AccMuroCurvo AccMuroParalelo | AccCruce AccLparticion AccDivide Compruebamuro | AccCarpinteria TBItem149 "
     "| AccPilar AccCamareje AccEscalera AccDistribuir"},
    {"Modificar1", "&Modificar",
     "AccDesplazar AccCopiar AccParalela AccRotar AccSimetria AccEscalar AccMatriz AccAlinear | AccPartir AccUnir "
     "AccRecortar AccRecortaImagen AccAlargar AccEstirar AccEstirar1 AccPivotar | AccEmpalme AccCurvaEsquina | "
     "AccCurvasa3D AccConvpolilinea AccVertiPoly AccDescomponer | >Ordenar"},
    {"Cotas1", "C&otas",
     "AccAcolineal AccAcoAlineada AccAcoContinua AccAcoRadio AccAcoDiametro AccAcoAngular AccAcoAutomatica | AccDcota"},
    {"Formato1", "&Formato",
     "AccCapa AccCaptarcapa BotonNombrecapa TBItem121 | TBItem105 AccTipoLinea AccGruesoLinea AccEscalaTL | AccEstilo "
     "AccDcota AccModoPunto AccPaleta"},
    {"Herramientas1", "&Herramientas",
     "AccDistancia AccLongitud AccSuperficie | >Segnales1 >Forzar1 | AccRejilla AccPreferencias TBItem129 AccIniciales"},
    {"Utilidades1", "&Utilidades",
     ">Seleccion1 TBItem72 | >Capas1 >Textos1 >Bloques1 | Convertira2D TBItem133 TBItem134 TBItem113 AccLimpiar | "
     "TBEscalazoom TBAngarrastre TBArrastrepolar TBBloqueoarrastrepolar | TBModoparticiones TBCaraesquina "
     "TBParticionesaejes"},
    {"Ventana1", "Ve&ntana", "Cascada MosaicoH Mosaico2 Organizar1 | CerrarT | >Ventanas1"},
    {"Ayuda1", "A&yuda", "AccAyuda Acerca"},
    {nullptr, nullptr, nullptr}, // what follows hangs in others
    {"Recientes", "Dibujos recientes", ""},
    {"Unidades1", "Unidades originales del dibujo", "Uni0 Uni1 Uni2 Uni3 Uni4"},
    {"Mediciones1", "Mediciones y Presupuesto",
     "NuevoProyecto AbreProyecto GuardaProyecto | AbreBase GuardaBase | ImporExporBC3 TBItem123"},
    {"MenuBarras", "Barras de menú", ""},
    {"Tangentes1", "Tangentes", "AccCirtg3r AccCirtg2r AccTgcirext AccTgcirint AccRectangente"},
    {"Ordenar", "Ordenar", "TBItem89 TBItem90"},
    {"Segnales1", "Señales", "AccSegnal AccSDistancia AccSPIguales AccSTriangula AccSDmaxima AccSintersec"},
    {"Forzar1", "Forzar cursor",
     "AccFinal AccMedio AccCentro AccInterseccion AccPerpendicular AccTangente AccCuadrante AccInsercion AccPto AccCercano "
     "| AccAutomatico AccNinguno"},
    {"Seleccion1", "Selección", "SeleccionaTodo AccSelpol SelecAtributos Selinversa Apagaselpol"},
    {"Capas1", "Capas", "TBItem114 TBItem115 BotonNombrecapa TBItem152"},
    {"Textos1", "Utilidades Textos",
     "TBItem118 TBItem119 | AsignarAlturaFija ActivaAlturaFija DesactivaAlturaFija"},
    {"Bloques1", "Bloques", "CaractBloq RecuperaCarpetaBloques"},
    {"Ventanas1", "Dibujos abiertos", ""},
};

// The order of the buttons in a bar with a section is kept in users' settings files: new ones go to the end.
constexpr Barra barras[] = {
    {"BarraEstandar", "Estándar", Qt::TopToolBarArea, false, true,
     "AccNuevo AccAbre AccGuardaya AccImprimir | AccDeshacer AccRehacer | AccCortarPP AccCopiarPP AccPegarPP AccBorra | "
     "AccCopiaFormato AccBuscatexto",
     "Bestandar", "TBVEstandar"},
    {"BarraVista", "Vista", Qt::TopToolBarArea, false, true,
     "AccEncuadre AccZoomVentana AccZoomExtension AccZoomPrevio AccAmpliar AccReducir AccZoomSel AccRegenerar", "BVista",
     "TBVVista"},
    {"BarraForzarCursor", "Forzar Cursor", Qt::TopToolBarArea, false, true,
     "AccFinal AccMedio AccCentro AccInterseccion AccPerpendicular AccTangente AccCuadrante AccInsercion AccPto AccCercano "
     "AccAutomatico AccNinguno",
     "BForzarCursor", "TBVForzarcursor"},
    {"BarraPropiedades", "Propiedades", Qt::TopToolBarArea, true, true,
     "Control:Combocapas Control:ColorBox1 Control:ComboTiposlin Control:ComboGruesos | Control:ComboEscala "
     "Control:ComboParticiones Control:PanelHV Control:CheckSel1",
     "Bcapas", "TBVPropiedades"},
    {"BarraCapas", "Capas", Qt::TopToolBarArea, false, false,
     "AccCapa AccCaptarcapa BotonNombrecapa TBItem121 TBItem114 TBItem115", nullptr, "TBVisibilityToggleItem1"},
    {"BarraTextos", "Barra Textos", Qt::TopToolBarArea, true, false,
     "Control:ComboExTexto AccEstilo Control:Editaltura Control:EditAncho Control:Alineacion", nullptr, "TBVTextos"},
    {"Barraconfiguraciones", "Configuración", Qt::TopToolBarArea, false, false,
     "AccPreferencias AccRejilla TBItem72 TBItem129 AccPaleta AccModoPunto", nullptr, "TBVconfiguracion"},
    {"BarraDibujo", "Dibujo", Qt::LeftToolBarArea, false, true,
     "AccLinea AccPolilinea AccCurvaPuntos AccRectangulo AccPoligono AccCirculoR AccArco3P AccElipseCE AccPunto >Tangentes1 "
     "AccTexto AccRayado AccInsert AccBloque AccImagen AccZonaBorrado",
     "BDibujo", "TBVDibujo"},
    {"BarraCotas", "Cotas", Qt::TopToolBarArea, true, false,
     "AccAcolineal AccAcoAlineada AccAcoContinua AccAcoRadio AccAcoDiametro AccAcoAngular AccAcoAutomatica AccDcota "
     "Control:ComboEstiloC",
     "BCotas", "TBVCotas"},
    {"BArraSegnales", "Señales", Qt::LeftToolBarArea, true, false,
     "AccSegnal AccSDistancia AccSPIguales AccSTriangula AccSDmaxima AccSintersec", "BSegnales", "TBVSegnales"},
    {"BarraConsultar", "Consulta", Qt::LeftToolBarArea, false, false, "AccDistancia AccLongitud AccSuperficie TBItem149",
     "BConsultar", "TBVconsulta"},
    {"BarraConstruccion", "Construcción", Qt::RightToolBarArea, false, true,
     "AccMuro AccMuroCurvo AccMuroParalelo AccCarpinteria AccPilar AccCruce AccLparticion AccDivide AccCamareje AccEscalera "
     "AccDistribuir",
     "BConstruccion", "TBVConstruccion"},
    {"BarraModificar", "Modificar", Qt::RightToolBarArea, true, true,
     "AccDesplazar AccCopiar AccParalela AccRotar AccSimetria AccEscalar AccAlinear AccPartir AccUnir AccRecortar AccAlargar "
     "AccEstirar AccEstirar1 AccPivotar AccEmpalme AccCurvaEsquina AccDescomponer",
     "BModificar", "TBVModificar"},
    {"BarraMenuMedicion", "Mediciones", Qt::TopToolBarArea, false, false,
     "AccAsignar AccMParticiones AccMRecinto AccMObjetos Control:BotonPuntoapunto Control:BcalculaPresupuesto AccAExcel", nullptr,
     "MenuItemMediciones"},
};
// clang-format on

} // namespace

std::span<const Accion> TablaAcciones() {
    return acciones;
}
std::span<const Menu> TablaMenus() {
    return menus;
}
std::span<const Barra> TablaBarras() {
    return barras;
}

const Accion *BuscaAccion(int numero) {
    for (const Accion &accion : acciones)
        if (numero && accion.numero == numero) return &accion;
    return nullptr;
}

const Accion *BuscaAccion(const QString &nombre) {
    for (const Accion &accion : acciones)
        if (nombre == QLatin1String(accion.nombre)) return &accion;
    return nullptr;
}
