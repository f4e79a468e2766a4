// The dialog of the active kinds of elements, and what they mean for the tools.
#include "activa_elementos.h"

#include "acciones.h"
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

void permiteHerramientas(const ElementosActivos &activos) {
    const auto alguna = [&](std::initializer_list<Clase> clases) {
        return std::ranges::any_of(clases, [&](Clase clase) { return activos[clase]; });
    };
    for (const Fila &fila : tabla)
        for (const QString &herramienta : QString(fila.herramientas).split(' ', Qt::SkipEmptyParts))
            FIni->permite(herramienta, activos[fila.clase]);
    FIni->permite("AccParalela", alguna({Clase::Rectas, Clase::Circulos, Clase::Arcos, Clase::Elipses,
                                         Clase::Polilineas, Clase::CurvasPuntos}));
    FIni->permite("AccCarpinteria",
                  alguna({Clase::Puertas, Clase::Ventanas, Clase::Armarios, Clase::CarpinteriasUsuario}));
}

void activaElementos(TForm1 &ventana) {
    QDialog dialogo(FIni);
    Ui::FActDesact ui;
    ui.setupUi(&dialogo);
    preparaDialogo(dialogo);
    const auto casilla = [&](const Fila &fila) { return dialogo.findChild<QCheckBox *>(fila.casilla); };
    const auto ponTodas = [&](bool activa) {
        for (const Fila &fila : tabla)
            casilla(fila)->setChecked(activa);
    };
    for (const Fila &fila : tabla)
        casilla(fila)->setChecked(ventana.elementosActivos[fila.clase]);
    QObject::connect(ui.BotonActTodo, &QPushButton::clicked, &dialogo, [&] { ponTodas(true); });
    QObject::connect(ui.BotonDesactTodo, &QPushButton::clicked, &dialogo, [&] { ponTodas(false); });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return;

    for (const Fila &fila : tabla)
        ventana.elementosActivos.pon(fila.clase, casilla(fila)->isChecked());
    permiteHerramientas(ventana.elementosActivos);
    AplicaElementosActivos(ventana);
    // What runs ends with its tool.
    const int actual = FIni->ejecutor.comandoActual();
    const Accion *herramienta = actual ? buscaAccion(actual) : nullptr;
    if (herramienta && !FIni->accion(herramienta->nombre)->isEnabled()) FIni->ejecutor.boton(comando::Nada);
}

} // namespace

void AplicaElementosActivos(TForm1 &ventana) {
    AplicaElementosActivos(ventana.documento(), ventana.elementosActivos);
    std::vector<engine::Id> marcadas = ventana.MotorDibujo->grips();
    std::erase_if(marcadas, [&](engine::Id id) { return ventana.documento().hidden(id); });
    if (marcadas.size() != ventana.MotorDibujo->grips().size()) ventana.MotorDibujo->setGrips(marcadas);
}

void registraElementosActivos(Registro &registro) {
    registro.accion("TBItem72", activaElementos, {.modo = Rasgos::Directo});
    registro.dibujoActivado += [](TForm1 &ventana) { permiteHerramientas(ventana.elementosActivos); };
    registro.dibujoAbierto += [](TForm1 &ventana) {
        ventana.elementosActivos = {};
        permiteHerramientas(ventana.elementosActivos);
        AplicaElementosActivos(ventana);
    };
}
