// Every text of the program that is shown to the user and stands in no window of its own.
// A text reads as QString in the language of the interface. The Spanish wording is the key of the language file:
// it stays exactly as it is, blanks and slips included.
#pragma once

#include <QString>
#include <array>

class Texto {
public:
    constexpr Texto(QStringView spanish) : original(spanish) {}
    operator QString() const; // translated
    const QStringView original;
};

namespace textos {

// What the user is asked for
inline constexpr Texto PrimerPuntoSimetria{u"Primer punto del eje de simetría"};
inline constexpr Texto SegundoPuntoSimetria{u"Segundo punto del eje de simetría"};
inline constexpr Texto DelPunto{u"Del punto: "};
inline constexpr Texto AlPunto{u"Al punto: "};
inline constexpr Texto Direccion{u"Dirección: "};
inline constexpr Texto Longitud{u"Longitud: "};
inline constexpr Texto Distancia{u"Distancia: "};
inline constexpr Texto Radio{u"Radio: "};
inline constexpr Texto IndiqueNuevoAngulo{u"Indique nuevo ángulo"};
inline constexpr Texto IndiqueLineaPerimetro{u"Indique una línea del perimetro"};
inline constexpr Texto IndiquePunto{u"Indique punto"};
inline constexpr Texto IndiqueLinea{u"Indique una línea"};
inline constexpr Texto IndiquePrimeraLinea{u"Indique primera línea"};
inline constexpr Texto IndiqueSegundaLinea{u"Indique segunda línea"};
inline constexpr Texto IndiqueTerceraLinea{u"Indique tercera línea"};
inline constexpr Texto IndiquePrimeraLineaOArco{u"Indique primera línea o arco"};
inline constexpr Texto IndiqueSegundoArco{u"Indique segundo arco"};
inline constexpr Texto IndiqueEntidad{u"Indique entidad:"};
inline constexpr Texto IndiqueImagen{u"Indique imagen"};
inline constexpr Texto IndiquePrimeraEsquina{u"Indique la primera esquina"};
inline constexpr Texto IndiqueSegundaEsquina{u"Indique la segunda esquina"};
inline constexpr Texto NuevaDistancia{u"Nueva distancia: "};
inline constexpr Texto NuevoRadio{u"Nuevo radio: "};
inline constexpr Texto IndiqueNuevoFactor{u"Indique nuevo factor "};
inline constexpr Texto FactorLineasDiscontinuas{u"Factor de escala líneas discontinuas"};
inline constexpr Texto RectaCerrar{u"<Recta, Cerrar>"};
inline constexpr Texto ArcoCerrar{u"<Arco, Cerrar>"};
inline constexpr Texto OCotaParaContinuar{u"(o cota para continuar)"};
inline constexpr Texto IndiqueVerticeAngulo{u"Indique vértice de ángulo: "};
inline constexpr Texto PrimerPuntoAngulo{u"Primer punto de ángulo: "};
inline constexpr Texto SegundoPuntoAngulo{u"Segundo punto de ángulo: "};
inline constexpr Texto PrimerElemento{u"Primer elemento: "};
inline constexpr Texto SegundoElemento{u"Segundo elemento: "};
inline constexpr Texto IndiquePrimerPunto{u"Indique el primer punto "};
inline constexpr Texto IndiqueSegundoPunto{u"Indique el segundo punto "};
inline constexpr Texto IndiqueUltimoPunto{u"Indique el último punto "};
inline constexpr Texto RadioPrimerPunto{u"Radio del primer punto: "};
inline constexpr Texto RadioSegundoPunto{u"Radio del segundo punto: "};
inline constexpr Texto DistanciaMaxima{u"Distancia máxima: "};
inline constexpr Texto Divisiones{u"Divisiones: "};
inline constexpr Texto IndiqueCentro{u"Indique centro"};
inline constexpr Texto IndiqueRadio{u"Indique el radio"};
inline constexpr Texto PrimeraParticion{u"Primera partición"};
inline constexpr Texto SegundaParticion{u"Segunda partición"};
inline constexpr Texto SeleccioneEntidad{u"Seleccione Entidad"};
inline constexpr Texto IndiqueLineaBase{u"Indique línea base: "};
inline constexpr Texto IndiqueLineaBaseOLado{u"Indique línea base o lado de paralela: "};
inline constexpr Texto LadoParalela{u"Lado de paralela:"};
inline constexpr Texto SeleccioneEntidades{u"Seleccione entidades"};
inline constexpr Texto NuevoNombreCapa{u"Nuevo nombre de capa"};
inline constexpr Texto NuevoNombrePresentacion{u"Nuevo nombre de presentación"};
inline constexpr Texto IncrementoRotacion{u"Incremento de rotación"};
inline constexpr Texto Angulo{u"<ANGULO>"};
inline constexpr Texto NuevaDimension{u"Nueva dimensión"};
inline constexpr Texto IndicarPuntoBase{u"Indicar Punto Base"};
inline constexpr Texto NuevoNombreGrupo{u"Nuevo nombre de grupo"};
inline constexpr Texto FactorEscalaDimensiones{u"Factor de escala (Dim.Actual / Dim.Deseada)"};
inline constexpr Texto IndicarPuntoArranque{u"Indicar punto de arranque"};
inline constexpr Texto IndicarDireccionTramo{u"Indicar dirección de tramo"};
inline constexpr Texto IndiquePrimerCirculo{u"Indique el primer círculo "};
inline constexpr Texto IndiqueSegundoCirculo{u"Indique el segundo círculo "};
inline constexpr Texto IndiquePuntoArcoOCirculo{u"Indique punto de arco o círculo"};
inline constexpr Texto IndicarPuntoFinalLinea{u"Indicar punto final de la línea"};
inline constexpr Texto SeleccionarCarpetaCarpinteria{u"Seleccionar carpeta origen carpintería"};
inline constexpr Texto IndicarTextoABuscar{u"Indicar el texto a buscar"};
inline constexpr Texto IndicarSuperficiesAlCincuenta{
    u"Indicar a continuación superficies de terrazas, tendederos, etc. al 50%"};
inline constexpr Texto IndicarBloqueAModificar{u"Indicar el Bloque a modificar"};
inline constexpr Texto IndicarBloque{u"indicar Bloque"};
inline constexpr Texto IndiquePuntoArranque{u"Indique el punto de arranque"};
inline constexpr Texto IndiquePuntoFinalODireccion{u"Indique el punto final o la dirección"};
inline constexpr Texto IndiqueSegundoPuntoFinalODireccion{u"Indique el segundo punto final o la dirección"};
inline constexpr Texto IndiqueSegundoPuntoReferencia{u"Indique segundo punto de referencia"};
inline constexpr Texto IndicarTextoAModificar{u"Indicar el texto a modificar"};
inline constexpr Texto IndicarEscalaZoom{u"Indicar nueva escala de Zoom:"};
inline constexpr Texto IndicarArco{u"Indicar el arco"};
inline constexpr Texto IndicarPolilinea{u"Indicar polilínea"};
inline constexpr Texto IndicarPuntoInsercionTexto{u"Indicar punto de inserción del texto"};
inline constexpr Texto IndicarEsquinasOpuestas{u"Indicar esquinas opuestas"};
inline constexpr Texto Comando{u"Comando:"};
inline constexpr Texto IndicarAlturaFija{u"Indicar Altura Fija en mm"};

// Questions
inline constexpr Texto VolverAVersionGuardada{u"¿Quiere volver a la versión guardada de "};
inline constexpr Texto GuardarCambiosEn{u"¿Guardar cambios en: "};
inline constexpr Texto DesactivarDatosArquitectura{u"¿Desactivar datos elementos de Arquitectura?"};
inline constexpr Texto GuardarBaseEnCurso{u"¿Guardar Base de Datos en curso?"};
inline constexpr Texto GuardarProyectoEnCurso{u"¿Guardar Proyecto en curso?"};
inline constexpr Texto IncluirReferenciasBaseGeneral{u"¿Incluir referencias de la Base de Datos General?"};
inline constexpr Texto AnadirAMedicionExistente{u"¿Se va a añadir a una medición existente?"};
inline constexpr Texto EliminarTodosLosDatos{u"¿Está seguro de eliminar todos los datos?"};
inline constexpr Texto BuscarOtroTexto{u"¿Buscar otro texto?"};
inline constexpr Texto ModificarEscalaSeleccion{u"¿Modificar la escala de la selección?"};

// Messages and warnings
inline constexpr Texto DistanciaErronea{u"Distancia erronea"};
inline constexpr Texto RadioErroneo{u"Radio erroneo"};
inline constexpr Texto DatosErroneos{u"Datos Erroneos"};
inline constexpr Texto ComandoErroneo{u"Comando erroneo"};
inline constexpr Texto NumeroDivisionesErroneo{u"Numero de divisiones erroneo"};
inline constexpr Texto SalgaDeLaFuncion{u"Salga de la función en curso para cerrar"};
inline constexpr Texto DibujoNoGrabado{
    u"El dibujo no se ha podido grabar con ese nombre. Si ya existe, es posible que lo tenga abierto otro usuario"};
inline constexpr Texto ArchivoConErrores{u"Archivo con errores, ¿reintentar?"};
inline constexpr Texto ElementosDesactivados{u"No se puede usar esta función con elementos desactivados"};
inline constexpr Texto AbreVersionAnterior1{u"Está abriendo un dibujo de una versión anterior."};
inline constexpr Texto AbreVersionAnterior2{u"Si lo modifica, es posible que las modificaciones"};
inline constexpr Texto AbreVersionAnterior3{u"no puedan ser leidas en dicha versión anterior."};
inline constexpr Texto GrabaVKD1{
    u"Algunos de los elementos de dibujo de esta versión no pueden ser grabados en el formato VKD,"};
inline constexpr Texto GrabaVKD2{
    u"en caso de haberlos utilizado (Tramas, Carpintería de usuario, etc.) se perderán o pasarán"};
inline constexpr Texto GrabaVKD3{
    u"con otras características. Por seguridad se hará una copia de seguridad del dibujo en curso"};
inline constexpr Texto GrabaVKD4{u"en el directorio del programa con el nombre _GRAVKD.VDF."};
inline constexpr Texto OrigenNoVarko1{
    u"En el caso de que el origen del dibujo no sea Varko y tenga problemas, pruebe a desactivar"};
inline constexpr Texto OrigenNoVarko2{u"los elementos de arquitectura a continuación."};
inline constexpr Texto SeVaAEliminarGrupo{u"Se va a eliminar el grupo: "};
inline constexpr Texto NoEncontrado{u"No encontrado: "};
inline constexpr Texto ProyectoNoGuardado{u"No se pudo guardar el Proyecto"};
inline constexpr Texto ProyectoNoAbierto{u"No se pudo abrir el Proyecto"};
inline constexpr Texto ProyectoNoCreado{u"No se pudo crear un Nuevo Proyecto"};
inline constexpr Texto ProblemasEstilosTexto{u"El dibujo tiene graves problemas con los Estilos de Texto"};
inline constexpr Texto AtencionDuplicidadCarpinterias{u"¡ATENCIÓN! el uso de esta opción puede causar la duplicidad de "
                                                      u"las carpinterías en la medición, utilicela con precaución"};
inline constexpr Texto NoExisteBaseEnProyecto{u"No existe Base de datos en el actual Proyecto"};
inline constexpr Texto AliasRepetidos{u"Hay dos alias iguales: "};
inline constexpr Texto AnadirCarpinteriasAMemoria{u"Se van a añadir a los datos de la Memoria todos los elementos de "
                                                  u"carpintería del dibujo actual que no estén en capas desactivadas."};
inline constexpr Texto MemoriaCarpinteriaEnCurso{u"Hay una Memoria de Carpintería en curso ¿Desea guardarla?"};
inline constexpr Texto ArchivoNoCopiado{u"No se pudo copiar el archivo"};
inline constexpr Texto ConformeEliminarFila{u"Conforme con eliminar la fila:"};
inline constexpr Texto EliminarAsignacionBloques{
    u"Se van a eliminar permanentemente todos los datos de asignación de bloques al dibujo de la Memoria de "
    u"Carpintería actualmente en curso"};
inline constexpr Texto LineaConProblemas{u"La línea señalada tiene problemas"};
inline constexpr Texto BaseNoCreada{u"No se pudo crear la nueva base"};
inline constexpr Texto DemasiadasPalabras{u"El númerode palabras a buscar ha de ser inferior a 100"};
inline constexpr Texto AtencionModificaTodosLosDibujos{
    u"¡ATENCIÓN! el uso de esta opción modificará todos los dibujos que tiene abiertos, si no está de acuerdo, cierre  "
    u"los  que no quiera modificar antes de utilizarla."};
inline constexpr Texto BloquesDeformados{u"No se pueden modificar Bloques deformados"};
inline constexpr Texto AccionNoValidaEnBloque{u"Acción no válida modificando un bloque"};
inline constexpr Texto NombreBloqueNoValido{u"Nombre de Bloque reservado o no válido"};
inline constexpr Texto RebasaLongitudFila{u"Con los datos actuales se rebasa la longitud de fila indicada"};
inline constexpr Texto RebasaLongitudColumna{u"Con los datos actuales se rebasa la longitud de columna indicada"};
inline constexpr Texto DatosInsuficientesDistribucion{
    u"Datos insuficientes, el nº de elementos y la distancia entre ellos no pueden ser simultaneamente igual a cero"};
inline constexpr Texto PolilineaNoConstruida{u"No se pudo construir la Polilínea"};
inline constexpr Texto LongitudNoCero{u"La longitud no puede ser 0.00"};

// Progress and status
inline constexpr Texto ObjetosConvertidos{u" Objetos convertidos en bloques"};
inline constexpr Texto LeyendoDibujo{u"Leyendo dibujo..."};
inline constexpr Texto CalculandoPresupuesto{u"Calculando Presupuesto..."};
inline constexpr Texto ConvirtiendoObjetosEnBloques{u"Convirtiendo Objetos en Bloques..."};
inline constexpr Texto GrabandoCopiaSeguridad{u"Grabando copia de seguridad "};
inline constexpr Texto GrabadaCopiaSeguridad{u"Grabada copia de seguridad "};
inline constexpr Texto CargandoPlumillas{u"Cargandoplumillas..."};
inline constexpr Texto ElementosSeleccionados{u" elemento(s) seleccionado(s)"};
inline constexpr Texto ConvirtiendoAVKD{u"Convirtiendo dibujo a formato VKD"};
inline constexpr Texto ConvirtiendoBloquesEnObjetos{u"Convirtiendo Bloques en Objetos"};
inline constexpr Texto CreandoZonasOcultacion{u"Creando zonas de ocultación de textos. Espere..."};
inline constexpr Texto RegenerandoTextosYBloques{u"Regenerando Textos y Bloques. Espere..."};
inline constexpr Texto ActualizandoTablasProyecto{u"Actualizando Tablas de Proyecto..."};
inline constexpr Texto ActualizandoTablasBase{u"Actualizando Tablas Base de Datos..."};
inline constexpr Texto ComprobandoFormato{u"Comprobando Formato de Archivo"};
inline constexpr Texto LeyendoArchivosMediciones{u"Leyendo archivos de mediciones ..."};
inline constexpr Texto LeyendoDibujoEnCurso{u"Leyendo dibujo en curso..."};
inline constexpr Texto LeyendoPlantilla{u"Leyendo Plantilla de Dibujo"};
inline constexpr Texto Leyendo{u"Leyendo: "};
inline constexpr Texto CargandoElementosGraficos{u"Cargando Elementos Gráficos"};

// File filters and dialog titles
inline constexpr Texto FiltroDatosImpresion{u"Datos de impresión VARKO|*.PIM"};
inline constexpr Texto FiltroPaleta{u"Datos de paleta VARKO|*.PAL"};
inline constexpr Texto ArchivosDeDibujo{u"Archivos de dibujo"};
inline constexpr Texto FiltroBaseDeDatos{u"Archivos de Base de Datos (*.MDB)|*.mdb"};
inline constexpr Texto FiltroBC3{u"Archivos BC3 (*.BC3)|*.bc3"};
inline constexpr Texto GuardarBaseDeDatos{u"Guardar Base de Datos"};
inline constexpr Texto GuardarProyecto{u"Guardar Proyecto"};
inline constexpr Texto AbrirBaseDeDatos{u"Abrir Base de Datos"};
inline constexpr Texto AbrirProyecto{u"Abrir Proyecto"};
inline constexpr Texto BaseDeDatosDestino{u"Base de Datos de destino"};
inline constexpr Texto AbrirArchivoBC3{u"Abrir Archivo BC3"};
inline constexpr Texto ArchivosMemoriaCarpinteria{u"Archivos Memoria de Carpintería"};
inline constexpr Texto ArchivosPreferenciasCarpinteria{u"Archivos Preferencias M. Carpintería"};
inline constexpr Texto ModificarBloque{u"Modificar Bloque"};
inline constexpr Texto FinalizarModificacionBloque{u"Finalizar modificación de Bloque"};
inline constexpr Texto EscalaDeZoom{u"Escala de Zoom"};

// Words of opening descriptions
inline constexpr Texto Hoja{u"hoja"};
inline constexpr Texto Hojas{u"hojas"};
inline constexpr Texto HojaDe{u"hoja de"};
inline constexpr Texto HojasDe{u"hojas de"};
inline constexpr Texto HojasIgualesDe{u"hojas iguales de"};
inline constexpr Texto De{u"de"};
inline constexpr Texto HojasCorrederas{u"hojas correderas"};
inline constexpr Texto HojasAbatibles{u"hojas abatibles"};
inline constexpr Texto Iguales{u"iguales"};
inline constexpr Texto Ventanal{u"Ventanal"};
inline constexpr Texto ConVierteaguas{u"con vierteaguas"};
inline constexpr Texto SinVierteaguas{u"sin vierteaguas"};
inline constexpr Texto ManoIzquierda{u" / Mano izquierda"};
inline constexpr Texto ManoDerecha{u" / Mano derecha"};

// Labels and default names
inline constexpr Texto SinNombre{u"Sin_Nombre"};
inline constexpr Texto Crear{u"Crear"};
inline constexpr Texto Redefinir{u"Redefinir"};
inline constexpr Texto Grabar{u"Grabar"};
inline constexpr Texto MuroParalelo{u"Muro Paralelo"};
inline constexpr Texto Dist1{u"Dist.1"};
inline constexpr Texto Dist2{u"Dist.2"};
inline constexpr Texto NumeroDivisiones{u"Nº Div."};
inline constexpr Texto Long{u"Long."};
inline constexpr Texto Distancias{u"Distancias"};
inline constexpr Texto Parametros{u"Parámetros"};
inline constexpr Texto NuevoEstilo{u"Nuevo Estilo"};
inline constexpr Texto Nombre{u"Nombre"};
inline constexpr Texto Negro{u"Negro"};
inline constexpr Texto Color{u"Color"};
inline constexpr Texto Patron{u"Patrón"};
inline constexpr Texto Archivo{u"Archivo"};
inline constexpr Texto Escala{u"Escala"};
inline constexpr Texto Espaciado{u"Espaciado"};
inline constexpr Texto Objeto{u"Objeto"};
inline constexpr Texto Superficie{u"Superficie:"};
inline constexpr Texto GruesoDeLinea{u"Grueso de línea"};
inline constexpr Texto AjustarPantalla{u"Ajustar pantalla"};
inline constexpr Texto Pantalla{u"Pantalla"};
inline constexpr Texto Papel{u"Papel"};
inline constexpr Texto Edificio1{u"Ed.1"};
inline constexpr Texto Planta1{u"Pl.1"};
inline constexpr Texto AlturaGeneralPuertas{u"Altura general puertas (m)"};
inline constexpr Texto AlturaGeneralVentanas{u"Altura general ventanas (m)"};
inline constexpr Texto AlturaGeneralVentanales{u"Altura general ventanales (m)"};
inline constexpr Texto AnchuraCercoHojasVentana{u"Anchura cerco hojas de ventana (m)"};
inline constexpr Texto AlturaGeneralArmarios{u"Altura general armarios (m)"};
inline constexpr Texto Grueso0{u"Grueso 0"};

// Entries of the line type list
inline constexpr Texto TipoLineaCapa{u"Capa                                  "};
inline constexpr Texto TipoLineaBloque{u"Bloque                                "};
inline constexpr Texto TipoLineaContinua{u"Contínua _________________________"};
inline constexpr Texto TipoLineaDashed{u"DASHED0 __ __ __ __ __ __ __ __ __ __ __ __ __ _"};
inline constexpr Texto TipoLineaDot{u"DOT0 . . . . . . . . . . . . . . . . . . . . . . . ."};
inline constexpr Texto TipoLineaDashDot{u"DASHDOT0 __ . __ . __ . __ . __ . __ . __ . __"};
inline constexpr Texto TipoLineaDashDotDot{u"DASHDOTDO __..__..__..__..__..__..__..__..__..__"};
inline constexpr Texto TipoLineaInvisible{u"Invisible                                         "};

// Items of the colour list, and the palette colour of their swatches; 255: no colour of their own.
inline constexpr std::array<Texto, 10> NombresColor{{{u"Capa"},
                                                     {u"Bloque"},
                                                     {u"Rojo"},
                                                     {u"Amarillo"},
                                                     {u"Verde"},
                                                     {u"Cian"},
                                                     {u"Azul"},
                                                     {u"Magenta"},
                                                     {u"Blanco"},
                                                     {u"Otro..."}}};
inline constexpr std::array CodigosColor{255, 255, 1, 2, 3, 4, 5, 6, 7, 255};

// Column titles
inline constexpr std::array<Texto, 3> TitulosImpresion{{{u"Color Dibujo"}, {u"Color Impresora"}, {u"Grosor"}}};
inline constexpr std::array<Texto, 9> TitulosMemoria{
    {{u"Tipo"}, {u"Modelo"}, {u"Color"}, {u"Descripción"}, {u"Long."}, {u"Alt."}, {u"Uds."}, {u"Bloque"}, {u"Mano"}}};
inline constexpr std::array<Texto, 4> TitulosListaCarpinteria{
    {{u"Descripción"}, {u"Dimensiones"}, {u"Nº de unidades"}, {u"Modelo"}}};

} // namespace textos
