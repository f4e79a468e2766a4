// The dialog of the active kinds of elements, and what they mean for the tools.
#include "activa_elementos.h"

#include "acciones.h"
#include "carpinteria.h"
#include "comandos.h"
#include "dialogo.h"
#include "registro.h"
#include "ui_activa_elementos.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QCheckBox>
#include <algorithm>

namespace {

struct Fila {
    Clase clase;
    const char *casilla;
    const char *herramientas; // enabled with it
};
const Fila tabla[] = {
    {Clase::Rectas, "Cbrectas",
     "AccLinea AccLparticion AccBisectriz AccCamareje AccEscalera AccTgcirext AccTgcirint AccRectangente"},
    {Clase::Circulos, "CBCirculos", "AccCirculoR AccCirtg3r AccCirtg2r"},
    {Clase::Arcos, "CbArcos", "AccArco3P AccCurvaEsquina"},
    {Clase::MurosRectos, "CBMurosRectos", "AccMuro AccMuroParalelo AccCruce"},
    {Clase::MurosCurvos, "CBMurosCurvos", "AccMuroCurvo"},
    {Clase::Elipses, "CbElipses", "AccElipseCE"},
    {Clase::Polilineas, "CbPolilineas", "AccPolilinea"},
    {Clase::CurvasPuntos, "CbCurvaspuntos", "AccCurvaPuntos"},
    {Clase::Puntos, "CbPuntos", "AccPunto"},
    {Clase::Bloques, "CbBloques", "AccBloque AccInsert AccModifBloque AccBloqueUnico"},
    {Clase::Tramas, "CbTramas", "AccRayado"},
    {Clase::Puertas, "CbPuertas", ""},
    {Clase::Ventanas, "CbVentanas", ""},
    {Clase::Armarios, "CbArmarios", ""},
    {Clase::CarpinteriasUsuario, "Cbusuario", ""},
    {Clase::Textos, "CbTextos", "AccTexto"},
    {Clase::Cotas, "CbCotas",
     "AccAcolineal AccAcoAlineada AccAcoRadio AccAcoDiametro AccAcoAutomatica AccAcoAngular AccAcoContinua"},
    {Clase::Segnales, "CBSegnales", "AccSegnal AccSDistancia AccSPIguales AccSTriangula AccSDmaxima AccSintersec"},
    {Clase::Rectangulos, "CbRectangulos", "AccRectangulo"},
    {Clase::Poligonos, "CbPoligonos", "AccPoligono"},
    {Clase::Pilares, "CBPilares", "AccPilar"},
    {Clase::ZonasBorrado, "CBZonasborrado", ""},
    {Clase::Imagenes, "CbImagenes", "AccImagen AccRecortaImagen"}};
static_assert(std::size(tabla) == static_cast<std::size_t>(Clase::Ninguna));

void actualizaBotones(const ElementosActivos &activos) {
    const auto alguna = [&](std::initializer_list<Clase> clases) {
        return std::ranges::any_of(clases, [&](Clase clase) { return activos[clase]; });
    };
    for (const Fila &fila : tabla)
        for (const QString &herramienta : QString(fila.herramientas).split(' ', Qt::SkipEmptyParts))
            FIni->permite(herramienta, activos[fila.clase]);
    FIni->permite("AccParalela", alguna({Clase::Rectas, Clase::Circulos, Clase::Arcos, Clase::Elipses,
                                         Clase::Polilineas, Clase::CurvasPuntos}));
    FIni->permite("AccCarpinteria", std::ranges::any_of(TiposCarpinteria(), [&](const TipoCarpinteria &tipo) {
                      return activos[tipo.clase];
                  }));
}

void muestraElementosActivos(TForm1 &dibujo) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FActDesact>(dialogo);
    const auto casilla = [&](const Fila &fila) { return dialogo.findChild<QCheckBox *>(fila.casilla); };
    const auto ponTodas = [&](bool activa) {
        for (const Fila &fila : tabla)
            casilla(fila)->setChecked(activa);
    };
    for (const Fila &fila : tabla)
        casilla(fila)->setChecked(dibujo.elementosActivos[fila.clase]);
    QObject::connect(ui.BotonActTodo, &QPushButton::clicked, &dialogo, [&] { ponTodas(true); });
    QObject::connect(ui.BotonDesactTodo, &QPushButton::clicked, &dialogo, [&] { ponTodas(false); });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    for (const Fila &fila : tabla)
        dibujo.elementosActivos.activa(fila.clase, casilla(fila)->isChecked());
    actualizaBotones(dibujo.elementosActivos);
    AplicaElementosActivos(dibujo);
    // The running command ends when its tool has been switched off.
    const int actual = FIni->ejecutor.comandoActual();
    const Accion *herramienta = actual ? BuscaAccion(actual) : nullptr;
    if (herramienta && !FIni->accion(herramienta->nombre)->isEnabled()) FIni->ejecutor.boton(comando::Nada);
    FIni->registro.elementosActivados(dibujo);
}

} // namespace

void AplicaElementosActivos(TForm1 &dibujo) {
    AplicaElementosActivos(dibujo.documento(), dibujo.elementosActivos);
    std::vector<engine::Id> marcadas = dibujo.MotorDibujo->grips();
    std::erase_if(marcadas, [&](engine::Id id) { return dibujo.documento().hidden(id); });
    if (marcadas.size() != dibujo.MotorDibujo->grips().size()) dibujo.MotorDibujo->setGrips(marcadas);
}

void RegistraElementosActivos(Registro &registro) {
    registro.accion("TBItem72", muestraElementosActivos, {.modo = Rasgos::Directo});
    registro.dibujoActivado += [](TForm1 &dibujo) { actualizaBotones(dibujo.elementosActivos); };
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        dibujo.elementosActivos = {}; // and nothing is hidden yet
        actualizaBotones(dibujo.elementosActivos);
        dibujo.documento().changeSettings([](engine::Settings &valores) { valores.masks = true; });
    };
}
