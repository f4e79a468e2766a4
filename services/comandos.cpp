#include "comandos.h"

#include <algorithm>
#include <array>

namespace {

// Three to a row, in the order of comando::Numero.
// clang-format off
constexpr std::array<Comando, 139> tabla{{
    {0, u"NADA", u""}, {10, u"NUEVO", u"NU"}, {20, u"ABRE", u"AB"},
    {40, u"GUARDAR", u"GU"}, {46, u"QUITA", u"Q"}, {47, u"", u""},
    {50, u"IMPRIMIR", u"IM"}, {60, u"CORTARPP", u""}, {70, u"COPIARPP", u""},
    {80, u"PEGARPP", u""}, {90, u"IGUALARPROP", u"IPR"}, {91, u"CAPTARPROP", u"CPR"},
    {92, u"APLICARPROP", u"APR"}, {95, u"URL", u""}, {100, u"DESHACER", u"DH"},
    {110, u"REHACER", u""}, {115, u"BUSCATEXTO", u"BT"}, {120, u"BORRA", u"B"},
    {125, u"ZONABORRADO", u"ZB"}, {130, u"AYUDA", u""}, {500, u"REGENERA", u"RG"},
    {505, u"LIMPIA", u"LM"}, {510, u"REDIBUJA", u"RD"}, {520, u"ENCUADRE", u"EN"},
    {530, u"", u""}, {540, u"", u""}, {550, u"", u""},
    {560, u"", u""}, {570, u"", u""}, {580, u"", u""},
    {585, u"", u""}, {587, u"", u""}, {590, u"HV", u""},
    {595, u"PUNTOV", u"PV"}, {600, u"CAPA", u"CA"}, {610, u"CAPTARCAPA", u"CC"},
    {1010, u"LINEA", u"LI"}, {1020, u"PLINEA", u"PL"}, {1025, u"CURVAP", u"CP"},
    {1040, u"CIRCULO", u"CR"}, {1050, u"ARCO", u"AC"}, {1060, u"ELIPSE", u"EL"},
    {1070, u"PUNTO", u"PT"}, {1080, u"RECTANGULO", u"RC"}, {1085, u"POLIGONO", u"PO"},
    {1090, u"INSERT", u"IN"}, {1100, u"BLOQUE", u"BL"}, {1110, u"TRAMA", u"TR"},
    {1120, u"TEXTO", u"T"}, {2121, u"", u""}, {2122, u"", u""},
    {1130, u"BISECTRIZ", u"BS"}, {1133, u"CIRTG3R", u"CT3"}, {1134, u"CIRTG2R", u"CT2"},
    {1135, u"TGCIREXT", u"TCE"}, {1136, u"TGCIRINT", u"TCI"}, {1137, u"RECTANGENTE", u"RTG"},
    {1140, u"IMAGEN", u"IMG"}, {2010, u"MURO", u"MU"}, {2020, u"MCURVO", u"MC"},
    {2040, u"MPARALELO", u"MP"}, {2110, u"CARPINTERIA", u"C"}, {2140, u"PILAR", u"PI"},
    {2141, u"", u""}, {2145, u"CRUCE", u"CE"}, {2150, u"LPARTICION", u"LP"},
    {2160, u"DIVIDE", u"DV"}, {2170, u"CAMARA", u"CM"}, {2180, u"ESCALERA", u"EA"},
    {3010, u"DESPLAZA", u"DE"}, {3020, u"COPIA", u"CO"}, {3030, u"PARALELA", u"PA"},
    {3040, u"GIRA", u"GI"}, {3050, u"SIMETRIA", u"S"}, {3060, u"ESCALA", u"E"},
    {3062, u"", u""}, {3070, u"", u""}, {3080, u"PARTE", u"PTE"},
    {3090, u"UNIR", u"UNE"}, {3100, u"RECORTA", u"RT"}, {3105, u"RECORTAIM", u"RI"},
    {3110, u"ALARGA", u"AL"}, {3112, u"ESTIRA", u"ES"}, {3115, u"ESTIRA1", u"E1"},
    {3116, u"PIVOTA", u"PP"}, {3120, u"EMPALME", u"EM"}, {3125, u"CURVAESQUINA", u"CES"},
    {3126, u"CURVASA3D", u"CU3D"}, {3127, u"CONVPOLILINEA", u"CVPOL"}, {3130, u"DESCOMP", u"DES"},
    {3500, u"DIST", u"D"}, {3510, u"LONG", u"L"}, {3520, u"SUPERFICIE", u"SU"},
    {4000, u"ESTILO", u"ET"}, {4010, u"DCOTA", u"DCO"}, {100000, u"", u""},
    {5000, u"NINGUNO", u"NI"}, {5010, u"CERCANO", u"CER"}, {5020, u"FINAL", u"FIN"},
    {5030, u"MEDIO", u"MED"}, {5040, u"CENTRO", u"CEN"}, {5050, u"PERPENDICULAR", u"PERP"},
    {5060, u"TANGENTE", u"TAN"}, {5070, u"CUADRANTE", u"CUAD"}, {5080, u"INSERCION", u"INS"},
    {5090, u"APUNTO", u"APT"}, {5100, u"INTERSECCION", u"INT"}, {5110, u"AUTO", u"AU"},
    {6000, u"ACOLINEAL", u"ACOLI"}, {6010, u"ACOALINEADA", u"ACOAL"}, {6020, u"ACOCONTINUA", u"ACOC"},
    {6050, u"ACORADIO", u"ACOR"}, {6060, u"ACODIAMETRO", u"ACOD"}, {6100, u"ACOAUTOMATICA", u"ACOAU"},
    {6110, u"ACOANGULAR", u"ACOANG"}, {6500, u"PREFERENC", u"PF"}, {6510, u"PALETA", u"PAL"},
    {7000, u"ESCALATL", u"ETL"}, {7010, u"REJILLA", u"REJ"}, {7020, u"MODOPUNTO", u"MPO"},
    {7030, u"GROSORLIN", u"GL"}, {7040, u"TIPOLIN", u"TL"}, {7500, u"SEÑAL", u"SE"},
    {7510, u"SDISTANCIA", u"SD"}, {7520, u"SPIGUALES", u"SPI"}, {7530, u"STRIANGULA", u"ST"},
    {7540, u"SDMAXIMA", u"SM"}, {7550, u"SINTERSEC", u"SI"}, {8000, u"MRECINTO", u"MR"},
    {8020, u"MOBJETOS", u"MO"}, {8030, u"MPARTICIONES", u"MPA"}, {8040, u"ASIGNAR", u"AS"},
    {8050, u"SELECPOL", u"SP"}, {8060, u"MODIFBLOQUE", u"MB"}, {8070, u"BLOQUEUNICO", u"BU"},
    {8080, u"DISTRIBUIR", u"DI"}, {8090, u"ALINEAR", u"ALI"}, {8100, u"MODIFTEXTO", u"MT"},
    {8110, u"VERTIPOLY", u"VP"},
}};
// clang-format on
static_assert(tabla.size() == comando::VerticesPolilinea + 1);

// From 1 on: the number of a tool is its topic in the help.
constexpr std::array<QStringView, 131> herramientas{u"Ratón",
                                                    u"Particiones",
                                                    u"Particiones curvas",
                                                    u"Particiones, paralelas  a recta/arco",
                                                    u"Estirar 1 / Acortar",
                                                    u"Pivotar",
                                                    u"Partir",
                                                    u"Unir",
                                                    u"Cruce",
                                                    u"Divide con particiones/rectas",
                                                    u"Carpinteria",
                                                    u"Pilares",
                                                    u"Cotas",
                                                    u"Superficie",
                                                    u"Insertar Bloque",
                                                    u"Línea",
                                                    u"Polilínea",
                                                    u"Arco por tres puntos",
                                                    u"Paralelas",
                                                    u"Imagen",
                                                    u"Curvar esquina",
                                                    u"Bisectriz",
                                                    u"Círculo Radio",
                                                    u"Polígono",
                                                    u"Curva por puntos",
                                                    u"Elipse",
                                                    u"Textos",
                                                    u"Trama",
                                                    u"Estirar (Zona)",
                                                    u"Puntos de Referencia",
                                                    u"Punto",
                                                    u"Rectangulo",
                                                    u"Distancia",
                                                    u"Longitud",
                                                    u"Desplazar",
                                                    u"Girar",
                                                    u"Copiar",
                                                    u"Simetría",
                                                    u"Escalar",
                                                    u"Recortar",
                                                    u"Zona de Borrado",
                                                    u"Alargar",
                                                    u"Empalme",
                                                    u"Descomponer",
                                                    u"Rejilla",
                                                    u"Activar / Desactivar Elementos",
                                                    u"Crear / Redefinir Bloque",
                                                    u"Borrar",
                                                    u"Selección previa",
                                                    u"Deshacer",
                                                    u"Rehacer",
                                                    u"Cortar",
                                                    u"Copiar CTRL+C",
                                                    u"Pegar CTRL+V",
                                                    u"Igualar Propiedades",
                                                    u"Redibuja",
                                                    u"Regenera",
                                                    u"Encuadre",
                                                    u"Zoom Ampliar",
                                                    u"Zoom Reducir",
                                                    u"Zoom Ventana",
                                                    u"Zoom Todo",
                                                    u"Zoom Extensión",
                                                    u"Zoom Previo",
                                                    u"Punto Vista",
                                                    u"Líneas a Partición",
                                                    u"Preferencias",
                                                    u"Menús en Posición Inicial",
                                                    u"Aproximación",
                                                    u"Convertir Objetos",
                                                    u"Limpia",
                                                    u"Impresión",
                                                    u"Capas",
                                                    u"Captar Capa",
                                                    u"Selección por atributos",
                                                    u"Traer al frente",
                                                    u"Mandar al fondo",
                                                    u"Borrar capas",
                                                    u"Copiar capas",
                                                    u"Abrir espacios en tramas",
                                                    u"Convertir a 2D",
                                                    u"Estilo de Cota",
                                                    u"Estilo de Texto",
                                                    u"Indice",
                                                    u"Estilo de Punto",
                                                    u"Soporte Técnico",
                                                    u"Paleta",
                                                    u"Presentaciones",
                                                    u"Gestor de Capas",
                                                    u"Cerrar",
                                                    u"Abrir",
                                                    u"Guardar como",
                                                    u"Características de Bloques",
                                                    u"Referencias Externas",
                                                    u"Medir Recintos",
                                                    u"Medir Recintos Punto a Punto",
                                                    u"Exportar a Excel",
                                                    u"Recalcular Presupuesto",
                                                    u"Abrir Base de Datos",
                                                    u"Abrir Proyecto",
                                                    u"Asignar Referencias",
                                                    u"Generalidades",
                                                    u"Guardar Base de Datos",
                                                    u"Guardar Proyecto",
                                                    u"Importar exportar en formato BC3",
                                                    u"Medir Particiones",
                                                    u"Nuevo Proyecto",
                                                    u"Medir Objetos",
                                                    u"Cámaras / Ejes de muro",
                                                    u"Escalera en alzado",
                                                    u"Alias",
                                                    u"Tangentes",
                                                    u"Memoria de Carpintería",
                                                    u"Curvas a 3D",
                                                    u"Convertir líneas a polilínea",
                                                    u"Buscar Texto",
                                                    u"Recortar imagenes",
                                                    u"Pegar en el sitio",
                                                    u"Selección por polígono",
                                                    u"Selección inversa",
                                                    u"Abrir copia de seguridad",
                                                    u"Bloque Unico",
                                                    u"Modificar Bloque",
                                                    u"Distribuir",
                                                    u"Alinear",
                                                    u"Modificar Textos",
                                                    u"Vértices de polilíneas",
                                                    u"Comprobación de particiones",
                                                    u"Copiar textos al portapapeles",
                                                    u"URL",
                                                    u"Altura fija"};

} // namespace

std::span<const Comando> TablaComandos() {
    return tabla;
}

int ComandoConEtiqueta(int etiqueta) {
    const auto found = std::ranges::find(tabla, etiqueta, &Comando::etiqueta);
    return found == tabla.end() ? 0 : static_cast<int>(found - tabla.begin());
}

int ComandoConClave(const QString &word) {
    const QString upper = Mayusculas(word);
    if (upper.isEmpty()) return 0;
    const auto found = std::find_if(tabla.begin() + 1, tabla.end(),
                                    [&](const Comando &c) { return c.clave == upper || c.alias == upper; });
    return found == tabla.end() ? 0 : static_cast<int>(found - tabla.begin());
}

QString Mayusculas(QString text) {
    for (QChar &c : text)
        if ((c >= u'a' && c <= u'z') || c == u'ñ') c = c.toUpper();
    return text;
}

int NumeroHerramienta(QStringView caption) {
    const auto found = std::ranges::find(herramientas, caption);
    return found == herramientas.end() ? 1 : static_cast<int>(found - herramientas.begin()) + 1;
}
