#include "ajustes.h"

#include "carpetas.h"
#include "ini.h"
#include "limites_ajustes.h"
#include "unidades.h"

#include <QFileInfo>

Ajustes ajustes;

namespace {

bool enHoja = false;
int segunModelo = 0; // how many ask for it

struct Lectura {
    const FicheroIni &file;

    void valor(QStringView section, QStringView key, int &to) const { to = file.leeEntero(section, key, to); }
    void valor(QStringView section, QStringView key, bool &to) const { to = file.leeLogico(section, key, to); }
    void valor(QStringView section, QStringView key, double &to) const { to = file.leeReal(section, key, to); }
    void valor(QStringView section, QStringView key, QString &to) const { to = file.leeTexto(section, key, to); }
    // A file of the user's folder stands there by its name alone: the folder works elsewhere too.
    void ruta(QStringView section, QStringView key, QString &to) const {
        const QString written = file.leeTexto(section, key, to);
        to = written.isEmpty() || QFileInfo(written).isAbsolute() ? written : CarpetaDatos() + written;
    }
    // On only when it is 1.
    void uno(QStringView section, QStringView key, bool &to) const { to = file.leeEntero(section, key, to) == 1; }
    // In metres. No part of a building is longer than a kilometre.
    void longitud(QStringView section, QStringView key, Longitud &to) const {
        const double written = file.leeReal(section, key, to.enMetros());
        if (written >= 0 && written < 1000) to = Longitud::deMetros(written);
    }
};

struct Escritura {
    FicheroIni &file;

    template <class Value>
    void valor(QStringView section, QStringView key, Value &from) const {
        file.escribe(section, key, from);
    }
    void ruta(QStringView section, QStringView key, const QString &from) const {
        file.escribe(section, key, from.startsWith(CarpetaDatos()) ? from.mid(CarpetaDatos().size()) : from);
    }
    void uno(QStringView section, QStringView key, bool &from) const { file.escribe(section, key, from); }
    void longitud(QStringView section, QStringView key, const Longitud &from) const {
        file.escribe(section, key, from.enMetros());
    }
};

// The one list of keys, for reading and writing.
template <class Sentido>
void recorre(Ajustes &a, const Sentido &s) {
    constexpr QStringView mediciones = u"Mediciones", particiones = u"Particiones", colores = u"Colores",
                          valores = u"Valores", carpinterias = u"Carpinterias", pilares = u"Pilares",
                          camaras = u"Camaras";

    s.valor(mediciones, u"Autor", a.AutorMedicion);
    s.valor(mediciones, u"Tipo de Autor", a.TipoAutor);
    s.longitud(mediciones, u"Altura General", a.AlturaGeneral);
    s.longitud(mediciones, u"Altura Puertas", a.AlturaPuertas);
    s.longitud(mediciones, u"Altura Ventanas", a.AlturaVentanas);
    s.longitud(mediciones, u"Altura Antepecho", a.AlturaAntepecho);
    s.longitud(mediciones, u"Altura Armarios", a.AlturaArmarios);
    s.longitud(mediciones, u"Altura Inferior Armarios", a.AlturaInferiorArmarios);

    for (std::size_t i = 0; i < a.GruesosParticion.size(); ++i) {
        const QString key = QString("Par%1").arg(i + 1);
        s.valor(particiones, u'N' + key, a.NombresParticion[i]);
        s.longitud(particiones, key, a.GruesosParticion[i]);
    }
    for (std::size_t i = 0; i < a.TamanosHojaPuerta.size(); ++i)
        s.longitud(u"Puertas", QString("TamP%1").arg(i + 1), a.TamanosHojaPuerta[i]);
    for (std::size_t i = 0; i < a.TamanosHojaArmario.size(); ++i)
        s.longitud(u"Armarios", QString("TamP%1").arg(i + 1), a.TamanosHojaArmario[i]);

    s.valor(colores, u"Color de Fondo", a.ColorFondo);
    s.valor(colores, u"Color de Transparencia", a.ColorTransparencia);
    s.valor(colores, u"Color de Pinzamiento", a.ColorPinzamiento);
    s.valor(colores, u"Color de Marcadores", a.ColorMarcadores);
    s.valor(colores, u"Color de Señales", a.ColorSenales);
    s.valor(colores, u"Color zona borrado/superficies", a.ColorZonaBorrado);
    s.valor(colores, u"Activar Transparencias", a.ActivarTransparencias);

    s.valor(valores, u"Cuadro Informacion", a.CuadroInformacion);
    s.valor(valores, u"Velocidad Zoom", a.VelocidadZoom);
    s.valor(valores, u"Dimensión ejes", a.DimensionEjes);
    s.valor(valores, u"Dimensión Aproximación", a.DimensionAproximacion);
    s.valor(valores, u"Dimensión Pinzamiento", a.DimensionPinzamiento);
    s.valor(valores, u"Dimensión Marcadores", a.DimensionMarcadores);
    s.valor(valores, u"Dimensión Señales", a.DimensionSenales);
    s.valor(valores, u"Resolución Arcos", a.ResolucionArcos);
    s.valor(valores, u"Intervalo Copia Seguridad", a.IntervaloCopiaSeguridad);
    s.valor(valores, u"Dias Borrado Copia Seguridad", a.DiasBorradoCopiaSeguridad);
    s.valor(valores, u"Aproximacion", a.Aproximacion);
    s.valor(valores, u"Factor Escala", a.FactorEscala);
    s.valor(valores, u"Edit altura texto", a.AlturaTexto);
    s.uno(valores, u"Orto", a.ModoOrto);
    s.valor(valores, u"Modo Particiones", a.ModoParticiones);
    s.valor(valores, u"Particiones a Ejes", a.ParticionesAEjes);
    s.valor(valores, u"Cambio automatico de cara", a.CambioAutomaticoCara);
    s.valor(valores, u"Vista previa seleccion", a.VistaPreviaSeleccion);
    s.valor(valores, u"Vista aproximacion en funciones", a.VistaAproximacionFunciones);
    s.valor(valores, u"Plantilla dibujo", a.PlantillaDibujo);
    s.ruta(valores, u"Directorio Bloques", a.DirectorioBloques);
    s.valor(valores, u"Manual en línea", a.ManualEnLinea);
    s.valor(valores, u"Tamaño JPG", a.TamanoJPG);
    s.valor(valores, u"Calidad JPG", a.CalidadJPG);
    s.valor(valores, u"Modo Grados", a.ModoGrados);
    s.ruta(valores, u"Paleta", a.Paleta);

    s.longitud(carpinterias, u"Espesor cerco puerta", a.EspesorCercoPuerta);
    s.longitud(carpinterias, u"Ancho cerco puerta", a.AnchoCercoPuerta);
    s.longitud(carpinterias, u"Espesor cerco ventana", a.EspesorCercoVentana);
    s.longitud(carpinterias, u"Hoja armario", a.HojaArmario);
    s.longitud(carpinterias, u"Hoja puerta 1", a.HojaPuerta1);
    s.longitud(carpinterias, u"Hoja puerta 2", a.HojaPuerta2);

    s.valor(pilares, u"Poner ejes", a.PonerEjesPilar);
    s.valor(pilares, u"Color de ejes", a.ColorEjesPilar);
    s.longitud(pilares, u"Extension", a.ExtensionEjesPilar);
    s.valor(pilares, u"Rellenar", a.RellenarPilar);
    s.valor(pilares, u"Color de relleno", a.ColorRellenoPilar);
    s.longitud(camaras, u"Distancia", a.DistanciaCamara);
    s.longitud(camaras, u"Espesor", a.EspesorCamara);

    s.ruta(u"Datos Impresion", u"Plumillas", a.DatosImpresion);
}

int unidad(const FicheroIni &file, QStringView key) {
    const int unit = file.leeEntero(u"Valores", key, 0);
    return unit >= 0 && unit < static_cast<int>(FactoresUnidad.size()) ? unit : 0;
}

} // namespace

bool EnPapel() {
    return enHoja && !segunModelo;
}
void PonEnPapel(bool hoja) {
    enHoja = hoja;
}
SegunModelo::SegunModelo() {
    ++segunModelo;
}
SegunModelo::~SegunModelo() {
    --segunModelo;
}

double MetrosPorUnidad() {
    return ajustes.metrosPorUnidad();
}

Ajustes LeeAjustes(const FicheroIni &file) {
    Ajustes a;
    a.UnidadesReales = unidad(file, u"Unidades reales");
    a.UnidadesDibujo = unidad(file, u"Unidades dibujo");
    a.Paleta = CarpetaDatos() + "Varko.Pal";
    a.DatosImpresion = CarpetaDatos() + "Varko.Pim";
    recorre(a, Lectura{file});

    // Values that would stop the drawing
    const Ajustes usual;
    for (const auto &[valor, minimo, maximo] : LimitesAjustes)
        if (a.*valor < minimo || a.*valor > maximo) a.*valor = usual.*valor;
    for (double Ajustes::*factor : {&Ajustes::FactorEscala, &Ajustes::ModoGrados})
        if (a.*factor <= 0 || a.*factor > 1000) a.*factor = usual.*factor;
    if (a.VelocidadZoom <= 1 || a.VelocidadZoom > 1000)
        a.VelocidadZoom = usual.VelocidadZoom;                     // with 1 the wheel does nothing
    const auto uno = [](Longitud &length, const Longitud &other) { // thickness, width or height
        if (length.enMetros() == 0) length = other;
    };
    const auto ninguno = [&](auto &lengths, const auto &others) {
        for (std::size_t i = 0; i < lengths.size(); ++i)
            uno(lengths[i], others[i]);
    };
    ninguno(a.GruesosParticion, usual.GruesosParticion);
    ninguno(a.TamanosHojaPuerta, usual.TamanosHojaPuerta);
    ninguno(a.TamanosHojaArmario, usual.TamanosHojaArmario);
    for (const auto length : {&Ajustes::HojaArmario, &Ajustes::HojaPuerta1, &Ajustes::HojaPuerta2})
        uno(a.*length, usual.*length);
    a.GruesoParticion = a.GruesosParticion[3];
    if (LeeNumero(a.AlturaTexto).value_or(0) <= 0)
        a.AlturaTexto = FormatoFijo(usual.AlturaTexto.toDouble() / FactoresUnidad[a.UnidadesDibujo], Decimales);

    // Blocks inside the program's own folder go with the next version.
    if (!a.DirectorioBloques.isEmpty() &&
        QString(a.DirectorioBloques).replace(u'\\', u'/').startsWith(CarpetaPrograma()))
        a.DirectorioBloques.clear();
    return a;
}

void EscribeAjustes(FicheroIni &file, const Ajustes &settings) {
    Ajustes a = settings;
    recorre(a, Escritura{file});
    file.escribe(u"Valores", u"Unidades reales", a.UnidadesReales);
    file.escribe(u"Valores", u"Unidades dibujo", a.UnidadesDibujo);
}
