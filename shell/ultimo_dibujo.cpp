#include "ultimo_dibujo.h"

#include "carpetas.h"
#include "copias_seguridad.h"
#include "dibujos.h"
#include "guardado.h"
#include "textos_programa.h"
#include "ventana_dibujo.h"

static const QString marcaSinGuardar = "SINGUARDAR", marcaIncompleto = "INCOMPLETO";

static QString rutaUltimo() {
    return RutaFichero(CarpetaDatos() + fichero::UltimoDibujo);
}

static QDateTime cambiadoEnDisco(const QString &ruta) {
    return QFileInfo(ruta).lastModified();
}

bool HayUltimoDibujo() {
    return QFileInfo::exists(rutaUltimo());
}

TForm1 *AbreUltimoDibujo() {
    TForm1 *dibujo = AbreFichero(rutaUltimo());
    if (!dibujo) return nullptr;
    engine::Document &documento = dibujo->documento();
    engine::Properties propiedades = documento.properties();
    const engine::Property *fichero = propiedades.find(marcaDeFichero);
    const QString nombre = fichero ? fichero->text() : textos::SinNombre.original.toString() + ".dwg";
    // After a crash the drawing itself may be newer.
    if (cambiadoEnDisco(nombre) > dibujo->enDisco)
        if (TForm1 *suyo = AbreFichero(nombre, dibujo)) return suyo;
    // The drawing gets its own name back. What was not saved there still is to be saved.
    dibujo->ponFichero(nombre);
    dibujo->enDisco = dibujo->sinNombre() ? QDateTime() : cambiadoEnDisco(nombre);
    const bool sinGuardar = propiedades.has(marcaSinGuardar);
    dibujo->incompleto |= propiedades.has(marcaIncompleto);
    for (const QString &marca : {marcaDeFichero, marcaSinGuardar, marcaIncompleto})
        propiedades.removeAll(marca);
    const engine::WithoutUndo callado(documento);
    documento.setProperties(propiedades);
    documento.setModified(sinGuardar);
    return dibujo;
}

bool GuardaUltimoDibujo(const TForm1 &dibujo) {
    engine::Document copia = CopiaParaGuardar(dibujo);
    engine::Properties propiedades = copia.properties();
    propiedades.add(marcaDeFichero, dibujo.fichero());
    if (dibujo.documento().modified()) propiedades.add(marcaSinGuardar, 1);
    if (dibujo.incompleto) propiedades.add(marcaIncompleto, 1);
    copia.setProperties(propiedades);
    return EscribeDibujo(copia, rutaUltimo()).done;
}

QString CopiaMasNueva() {
    const QFileInfo copia = UltimaCopiaSeguridad();
    return copia.isFile() && copia.lastModified() > cambiadoEnDisco(rutaUltimo()) ? copia.fileName() : QString();
}
