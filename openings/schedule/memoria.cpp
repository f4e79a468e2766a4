#include "memoria.h"

#include "avisos.h"
#include "carpetas.h"
#include "dibujos.h"
#include "pide_destino.h"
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

const char ultima[] = "Ult_memocar.mem", elegidos[] = "prefmemcarp.dat", alturas[] = "valcarpin.dat";

Memoria lee() {
    Memoria memoria;
    const QString anterior = ruta(ultima);
    if (auto filas = LeeFilas(anterior))
        memoria.filas = std::move(*filas);
    else if (QFileInfo::exists(anterior)) // damaged: it would be written over when the program ends
        QFile::rename(anterior, anterior + ".bak");
    OrdenaValores(memoria.filas);
    memoria.preferencias = LeePreferencias(ruta(elegidos));
    memoria.alturas = LeeAlturas(ruta(alturas));
    return memoria;
}

bool alSalir() {
    GuardaMemoriaAntes();
    return true;
}

} // namespace

void Memoria::guarda() const {
    const std::array hechos{GuardaFilas(ruta(ultima), filas), GuardaPreferencias(ruta(elegidos), preferencias),
                            GuardaAlturas(ruta(::alturas), alturas)};
    if (std::ranges::count(hechos, false)) Avisa(Traduce("No se ha podido guardar la memoria de carpintería."));
}

Memoria &MemoriaEnCurso() {
    static Memoria memoria = lee();
    return memoria;
}

QString CarpetaMemoria() {
    return CarpetaDatos() + "Memoria_carpinteria/";
}

bool GuardaMemoriaComo(const Filas &filas) {
    const QString plano = QFileInfo(FIni->dibujoActivo()->fichero()).completeBaseName();
    const QString fichero = PideDestino(FIni, Traduce("Guardar Memoria"), CarpetaDelPlano() + '/' + plano + ".MEM",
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
    registro.accion("TBItem149", AbreMemoria);
    registro.antesDeSalir.push_back(alSalir);
}
