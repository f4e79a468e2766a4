#include "memoria.h"

#include "avisos.h"
#include "carpetas.h"
#include "dibujos.h"
#include "pasos.h"
#include "pide_destino.h"
#include "recuento.h"
#include "registro.h"
#include "textos_carpinteria.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QFileInfo>

namespace {

QString ruta(const char *fichero) {
    return RutaFichero(CarpetaDatos() + fichero);
}

const char ultima[] = "Ult_memocar.mem", elegidos[] = "prefmemcarp.dat", alturas[] = "valcarpin.dat",
           contados[] = "contmemcar.dat";

Memoria lee() {
    Memoria memoria;
    const QString anterior = ruta(ultima);
    if (auto filas = LeeFilas(anterior))
        memoria.filas = std::move(*filas);
    else if (QFileInfo::exists(anterior)) // damaged: it would be written over when the program ends
        QFile::rename(anterior, anterior + ".bak");
    OrdenaValores(memoria.filas);
    memoria.preferencias = LeePreferencias(ruta(elegidos));
    memoria.alturas = memoria.contadas = LeeAlturas(ruta(alturas));
    memoria.recuentos = LeeLineas(ruta(contados)).value_or(QStringList());
    return memoria;
}

bool alSalir() {
    GuardaMemoriaAntes();
    return true;
}

} // namespace

void Memoria::guarda() const {
    const std::array hechos{GuardaFilas(ruta(ultima), filas), GuardaPreferencias(ruta(elegidos), preferencias),
                            GuardaAlturas(ruta(::alturas), alturas), GuardaLineas(ruta(contados), recuentos)};
    if (std::ranges::count(hechos, false)) Avisa(Traduce("No se ha podido guardar la memoria de carpintería."));
}

static QString guardado(const TForm1 &dibujo) {
    return dibujo.fichero() + '\t' + QString::number(dibujo.enDisco.toMSecsSinceEpoch()) + '\t';
}

void Memoria::anota(const TForm1 &dibujo) {
    if (dibujo.sinNombre()) return;
    recuentos.removeIf([&](const QString &uno) { return uno.startsWith(dibujo.fichero() + '\t'); });
    recuentos += guardado(dibujo) + NotaDeRecuento(dibujo.documento());
}

void Memoria::recupera(TForm1 &dibujo) const {
    for (const QString &uno : recuentos)
        if (uno.startsWith(guardado(dibujo))) PonNotaDeRecuento(dibujo.documento(), uno.section('\t', 2));
}

Memoria &MemoriaEnCurso() {
    static Memoria memoria = lee();
    return memoria;
}

QString CarpetaMemoria() {
    return CarpetaDatos() + "Memoria_carpinteria/";
}

bool GuardaMemoriaComo(const Filas &filas) {
    const QString fichero = PideDestino(FIni, Traduce("Guardar Memoria"), JuntoAlPlano(".MEM"),
                                        textos::ArchivosMemoriaCarpinteria + " (*.mem *.MEM)", ".MEM");
    if (fichero.isEmpty()) return false;
    if (GuardaFilas(fichero, filas)) return true;
    Avisa(Traduce("No se ha podido guardar la memoria de carpintería."));
    return false;
}

bool GuardaMemoriaAntes() {
    const Filas &filas = MemoriaEnCurso().filas;
    return filas.empty() || !Pregunta(textos::MemoriaCarpinteriaEnCurso) || GuardaMemoriaComo(filas);
}

void RegistraMemoria(Registro &registro) {
    pasoAsentado += [](TForm1 &dibujo, const auto &cambios) {
        if (const QStringList modelos = SigueRotulos(dibujo.documento(), cambios); !modelos.isEmpty())
            FIni->AnadeHistorial(Traduce("La memoria de carpintería cuenta otras; añada los elementos otra vez:") +
                                 ' ' + modelos.join(", "));
    };
    registro.accion("TBItem149", AbreMemoria);
    registro.antesDeSalir.push_back(alSalir);
}
