#include "cierre_dibujos.h"

#include "avisos.h"
#include "comandos.h"
#include "dibujos.h"
#include "guardado.h"
#include "registro.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "ultimo_dibujo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

// Asks whether to save what is not saved.
static bool confirmaCierre(TForm1 &dibujo) {
    if (!dibujo.documento().modified()) return true;
    FIni->activa(dibujo); // the user sees what he is asked about
    const auto respuesta = PreguntaGuardar(textos::GuardarCambiosEn + dibujo.fichero() + u'?');
    return respuesta == QMessageBox::Yes ? Guardarya(dibujo) : respuesta == QMessageBox::No;
}

static bool cierraDibujo(TForm1 &dibujo) {
    if (FIni->ejecutor.trabajaEnDibujo()) {
        Avisa(textos::SalgaDeLaFuncion);
        return false;
    }
    if (!confirmaCierre(dibujo)) return false;
    if (FIni->dibujos().size() == 1) NuevoDibujo(); // one drawing is always open
    return true;
}

// Ends the program, unless the user keeps a drawing open.
static void quitaPrograma(const Registro &registro) {
    const TForm1 *enCurso = FIni->dibujoActivo(); // the next run can go on with it
    for (const auto &pregunta : registro.antesDeSalir)
        if (!pregunta()) return;
    for (TForm1 *dibujo : FIni->dibujos())
        if (!confirmaCierre(*dibujo)) return;
    if (enCurso && !GuardaUltimoDibujo(*enCurso))
        Avisa(Traduce("No se ha podido guardar el dibujo en curso para la próxima vez."));
    FIni->acaba();
}

void RegistraCierreDibujos(Registro &registro) {
    registro.antesDeCerrar = cierraDibujo;
    registro.sinDibujo(comando::Quita, [&registro] { quitaPrograma(registro); });
    registro.sinDibujo(comando::Cierra, [] {
        if (TForm1 *dibujo = FIni->dibujoActivo()) FIni->cierra(*dibujo);
    });
    for (const char *nombre : {"CerrarT", "TBItem19"})
        registro.sinDibujo(nombre, [] { FIni->cierraTodas(); });
}
