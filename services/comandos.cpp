#include "comandos.h"

#include <algorithm>
#include <array>
#include <ranges>

namespace {

// In the order of comando::Numero.
// clang-format off
using enum comando::Numero;
constexpr auto tabla = std::to_array<Comando>({
    {Nada, 0, u"NADA", u""}, {Nuevo, 10, u"NUEVO", u"NU"}, {Abre, 20, u"ABRE", u"AB"},
    {Guarda, 40, u"GUARDAR", u"GU"}, {Quita, 46, u"QUITA", u"Q"}, {Cierra, 47, u"", u""},
    {Imprime, 50, u"IMPRIMIR", u"IM"}, {CortaPP, 60, u"CORTARPP", u""}, {CopiaPP, 70, u"COPIARPP", u""},
    {PegaPP, 80, u"PEGARPP", u""}, {IgualaPropiedades, 90, u"IGUALARPROP", u"IPR"},
    {CaptaPropiedades, 91, u"CAPTARPROP", u"CPR"}, {AplicaPropiedades, 92, u"APLICARPROP", u"APR"},
    {Hiperenlace, 95, u"URL", u""}, {Deshace, 100, u"DESHACER", u"DH"}, {Rehace, 110, u"REHACER", u""},
    {BuscaTexto, 115, u"BUSCATEXTO", u"BT"}, {Borra, 120, u"BORRA", u"B"}, {ZonaBorrado, 125, u"ZONABORRADO", u"ZB"},
    {Ayuda, 130, u"AYUDA", u""}, {Regenera, 500, u"REGENERA", u"RG"}, {Limpia, 505, u"LIMPIA", u"LM"},
    {Redibuja, 510, u"REDIBUJA", u"RD"}, {Encuadre, 520, u"ENCUADRE", u"EN"}, {ZoomAmpliar, 530, u"", u""},
    {ZoomReducir, 540, u"", u""}, {ZoomVentana, 550, u"", u""}, {ZoomTodo, 560, u"", u""},
    {ZoomExtension, 570, u"", u""}, {ZoomPrevio, 580, u"", u""}, {ZoomDinamico, 585, u"", u""},
    {ZoomSeleccion, 587, u"", u""}, {HV, 590, u"HV", u""}, {PuntoVista, 595, u"PUNTOV", u"PV"},
    {Capa, 600, u"CAPA", u"CA"}, {CaptaCapa, 610, u"CAPTARCAPA", u"CC"}, {Linea, 1010, u"LINEA", u"LI"},
    {Polilinea, 1020, u"PLINEA", u"PL"}, {CurvaPuntos, 1025, u"CURVAP", u"CP"}, {Circulo, 1040, u"CIRCULO", u"CR"},
    {Arco, 1050, u"ARCO", u"AC"}, {Elipse, 1060, u"ELIPSE", u"EL"}, {Punto, 1070, u"PUNTO", u"PT"},
    {Rectangulo, 1080, u"RECTANGULO", u"RC"}, {Poligono, 1085, u"POLIGONO", u"PO"}, {Inserta, 1090, u"INSERT", u"IN"},
    {Bloque, 1100, u"BLOQUE", u"BL"}, {Trama, 1110, u"TRAMA", u"TR"}, {Texto, 1120, u"TEXTO", u"T"},
    {Libre49, 2121, u"", u""}, {Libre50, 2122, u"", u""}, {Bisectriz, 1130, u"BISECTRIZ", u"BS"},
    {CirculoTresTangentes, 1133, u"CIRTG3R", u"CT3"}, {CirculoDosTangentes, 1134, u"CIRTG2R", u"CT2"},
    {TangenteExterior, 1135, u"TGCIREXT", u"TCE"}, {TangenteInterior, 1136, u"TGCIRINT", u"TCI"},
    {RectaTangente, 1137, u"RECTANGENTE", u"RTG"}, {Imagen, 1140, u"IMAGEN", u"IMG"}, {Muro, 2010, u"MURO", u"MU"},
    {MuroCurvo, 2020, u"MCURVO", u"MC"}, {MuroParalelo, 2040, u"MPARALELO", u"MP"},
    {Carpinteria, 2110, u"CARPINTERIA", u"C"}, {Pilar, 2140, u"PILAR", u"PI"}, {Libre63, 2141, u"", u""},
    {Cruce, 2145, u"CRUCE", u"CE"}, {LineasAParticion, 2150, u"LPARTICION", u"LP"}, {Divide, 2160, u"DIVIDE", u"DV"},
    {Camara, 2170, u"CAMARA", u"CM"}, {Escalera, 2180, u"ESCALERA", u"EA"}, {Desplaza, 3010, u"DESPLAZA", u"DE"},
    {Copia, 3020, u"COPIA", u"CO"}, {Paralela, 3030, u"PARALELA", u"PA"}, {Gira, 3040, u"GIRA", u"GI"},
    {Simetria, 3050, u"SIMETRIA", u"S"}, {Escala, 3060, u"ESCALA", u"E"}, {Libre75, 3062, u"", u""},
    {Matriz, 3070, u"", u""}, {Parte, 3080, u"PARTE", u"PTE"}, {Une, 3090, u"UNIR", u"UNE"},
    {Recorta, 3100, u"RECORTA", u"RT"}, {RecortaImagen, 3105, u"RECORTAIM", u"RI"}, {Alarga, 3110, u"ALARGA", u"AL"},
    {Estira, 3112, u"ESTIRA", u"ES"}, {Estira1, 3115, u"ESTIRA1", u"E1"}, {Pivota, 3116, u"PIVOTA", u"PP"},
    {Empalme, 3120, u"EMPALME", u"EM"}, {CurvaEsquina, 3125, u"CURVAESQUINA", u"CES"},
    {CurvasA3D, 3126, u"CURVASA3D", u"CU3D"}, {ConviertePolilinea, 3127, u"CONVPOLILINEA", u"CVPOL"},
    {Descompone, 3130, u"DESCOMP", u"DES"}, {Distancia, 3500, u"DIST", u"D"}, {Longitud, 3510, u"LONG", u"L"},
    {Superficie, 3520, u"SUPERFICIE", u"SU"}, {EstiloTexto, 4000, u"ESTILO", u"ET"},
    {EstiloCotas, 4010, u"DCOTA", u"DCO"}, {SinUso, 100000, u"", u""}, {AproximaNinguno, 5000, u"NINGUNO", u"NI"},
    {AproximaCercano, 5010, u"CERCANO", u"CER"}, {AproximaFinal, 5020, u"FINAL", u"FIN"},
    {AproximaMedio, 5030, u"MEDIO", u"MED"}, {AproximaCentro, 5040, u"CENTRO", u"CEN"},
    {AproximaPerpendicular, 5050, u"PERPENDICULAR", u"PERP"}, {AproximaTangente, 5060, u"TANGENTE", u"TAN"},
    {AproximaCuadrante, 5070, u"CUADRANTE", u"CUAD"}, {AproximaInsercion, 5080, u"INSERCION", u"INS"},
    {AproximaPunto, 5090, u"APUNTO", u"APT"}, {AproximaInterseccion, 5100, u"INTERSECCION", u"INT"},
    {AproximaAuto, 5110, u"AUTO", u"AU"}, {AcotaLineal, 6000, u"ACOLINEAL", u"ACOLI"},
    {AcotaAlineada, 6010, u"ACOALINEADA", u"ACOAL"}, {AcotaContinua, 6020, u"ACOCONTINUA", u"ACOC"},
    {AcotaRadio, 6050, u"ACORADIO", u"ACOR"}, {AcotaDiametro, 6060, u"ACODIAMETRO", u"ACOD"},
    {AcotaAutomatica, 6100, u"ACOAUTOMATICA", u"ACOAU"}, {AcotaAngulo, 6110, u"ACOANGULAR", u"ACOANG"},
    {Preferencias, 6500, u"PREFERENC", u"PF"}, {Paleta, 6510, u"PALETA", u"PAL"},
    {EscalaTipoLinea, 7000, u"ESCALATL", u"ETL"}, {Rejilla, 7010, u"REJILLA", u"REJ"},
    {ModoPunto, 7020, u"MODOPUNTO", u"MPO"}, {GruesoLinea, 7030, u"GROSORLIN", u"GL"},
    {TipoLinea, 7040, u"TIPOLIN", u"TL"}, {Segnal, 7500, u"SEÑAL", u"SE"},
    {SegnalesADistancia, 7510, u"SDISTANCIA", u"SD"}, {SegnalesPartesIguales, 7520, u"SPIGUALES", u"SPI"},
    {SegnalTriangulada, 7530, u"STRIANGULA", u"ST"}, {SegnalesDistanciaMaxima, 7540, u"SDMAXIMA", u"SM"},
    {SegnalesInterseccion, 7550, u"SINTERSEC", u"SI"}, {MideRecintos, 8000, u"MRECINTO", u"MR"},
    {MideObjetos, 8020, u"MOBJETOS", u"MO"}, {MideParticiones, 8030, u"MPARTICIONES", u"MPA"},
    {AsignaReferencias, 8040, u"ASIGNAR", u"AS"}, {SeleccionaPoligono, 8050, u"SELECPOL", u"SP"},
    {ModificaBloque, 8060, u"MODIFBLOQUE", u"MB"}, {BloqueUnico, 8070, u"BLOQUEUNICO", u"BU"},
    {Distribuye, 8080, u"DISTRIBUIR", u"DI"}, {Alinea, 8090, u"ALINEAR", u"ALI"},
    {ModificaTexto, 8100, u"MODIFTEXTO", u"MT"}, {VerticesPolilinea, 8110, u"VERTIPOLY", u"VP"},
});
static_assert(tabla.size() == comando::Cuantos &&
              std::ranges::equal(tabla, std::views::iota(0, int(comando::Cuantos)), {}, &Comando::numero));

// The names of the tools by which the help knows them, in the order of its topics.
constexpr auto herramientas = std::to_array<QStringView>({
    u"Ratón", u"Particiones", u"Particiones curvas", u"Particiones, paralelas  a recta/arco", u"Estirar 1 / Acortar",
    u"Pivotar", u"Partir", u"Unir", u"Cruce", u"Divide con particiones/rectas", u"Carpinteria", u"Pilares", u"Cotas",
    u"Superficie", u"Insertar Bloque", u"Línea", u"Polilínea", u"Arco por tres puntos", u"Paralelas", u"Imagen",
    u"Curvar esquina", u"Bisectriz", u"Círculo Radio", u"Polígono", u"Curva por puntos", u"Elipse", u"Textos",
    u"Trama", u"Estirar (Zona)", u"Puntos de Referencia", u"Punto", u"Rectangulo", u"Distancia", u"Longitud",
    u"Desplazar", u"Girar", u"Copiar", u"Simetría", u"Escalar", u"Recortar", u"Zona de Borrado", u"Alargar",
    u"Empalme", u"Descomponer", u"Rejilla", u"Activar / Desactivar Elementos", u"Crear / Redefinir Bloque", u"Borrar",
    u"Selección previa", u"Deshacer", u"Rehacer", u"Cortar", u"Copiar CTRL+C", u"Pegar CTRL+V",
    u"Igualar Propiedades", u"Redibuja", u"Regenera", u"Encuadre", u"Zoom Ampliar", u"Zoom Reducir", u"Zoom Ventana",
    u"Zoom Todo", u"Zoom Extensión", u"Zoom Previo", u"Punto Vista", u"Líneas a Partición", u"Preferencias",
    u"Menús en Posición Inicial", u"Aproximación", u"Convertir Objetos", u"Limpia", u"Impresión", u"Capas",
    u"Captar Capa", u"Selección por atributos", u"Traer al frente", u"Mandar al fondo", u"Borrar capas",
    u"Copiar capas", u"Abrir espacios en tramas", u"Convertir a 2D", u"Estilo de Cota", u"Estilo de Texto", u"Indice",
    u"Estilo de Punto", u"Soporte Técnico", u"Paleta", u"Presentaciones", u"Gestor de Capas", u"Cerrar", u"Abrir",
    u"Guardar como", u"Características de Bloques", u"Referencias Externas", u"Medir Recintos",
    u"Medir Recintos Punto a Punto", u"Exportar a Excel", u"Recalcular Presupuesto", u"Abrir Base de Datos",
    u"Abrir Proyecto", u"Asignar Referencias", u"Generalidades", u"Guardar Base de Datos", u"Guardar Proyecto",
    u"Importar exportar en formato BC3", u"Medir Particiones", u"Nuevo Proyecto", u"Medir Objetos",
    u"Cámaras / Ejes de muro", u"Escalera en alzado", u"Alias", u"Tangentes", u"Memoria de Carpintería",
    u"Curvas a 3D", u"Convertir líneas a polilínea", u"Buscar Texto", u"Recortar imagenes", u"Pegar en el sitio",
    u"Selección por polígono", u"Selección inversa", u"Abrir copia de seguridad", u"Bloque Unico",
    u"Modificar Bloque", u"Distribuir", u"Alinear", u"Modificar Textos", u"Vértices de polilíneas",
    u"Comprobación de particiones", u"Copiar textos al portapapeles", u"URL", u"Altura fija"
});
// clang-format on

} // namespace

std::span<const Comando> TablaComandos() {
    return tabla;
}

int ComandoConClave(const QString &word) {
    const QString upper = Mayusculas(word);
    if (upper.isEmpty()) return 0;
    const auto found = std::find_if(tabla.begin() + 1, tabla.end(),
                                    [&](const Comando &c) { return c.clave == upper || c.alias == upper; });
    return found == tabla.end() ? 0 : found->numero;
}

QString Mayusculas(QString text) {
    for (QChar &c : text)
        if ((c >= u'a' && c <= u'z') || c == u'ñ') c = c.toUpper();
    return text;
}

QString LugarAyuda(const QString &herramienta) {
    if (herramienta.isEmpty()) return "1";
    const auto found = std::ranges::find(herramientas, herramienta);
    return found == herramientas.end() ? herramienta : QString::number(found - herramientas.begin() + 1);
}
