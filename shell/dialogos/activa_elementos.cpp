// The dialog of the active kinds of elements, and what they mean for the tools.
#include "activa_elementos.h"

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
    const char *herramientas;        // enabled with it
    std::initializer_list<int> para; // commands that end with it
};
const Fila tabla[] = {
    {Clase::Rectas,
     "Cbrectas",
     "AccLinea AccLparticion AccBisectriz AccCamareje AccEscalera AccTgcirext AccTgcirint AccRectangente",
     {comando::Linea, comando::Bisectriz, comando::TangenteExterior, comando::TangenteInterior, comando::RectaTangente,
      comando::LineasAParticion, comando::Camara, comando::Escalera}},
    {Clase::Circulos, "CBCirculos", "AccCirculoR AccCirtg3r AccCirtg2r", {comando::Circulo}},
    {Clase::Arcos, "CbArcos", "AccArco3P AccCurvaEsquina", {comando::Arco}},
    {Clase::MurosRectos, "CBMurosRectos", "AccMuro AccMuroParalelo AccCruce", {comando::Muro}},
    {Clase::MurosCurvos, "CBMurosCurvos", "AccMuroCurvo", {comando::MuroCurvo}},
    {Clase::Elipses, "CbElipses", "AccElipseCE", {comando::Elipse}},
    {Clase::Polilineas, "CbPolilineas", "AccPolilinea", {comando::Polilinea}},
    {Clase::CurvasPuntos, "CbCurvaspuntos", "AccCurvaPuntos", {comando::CurvaPuntos}},
    {Clase::Puntos, "CbPuntos", "AccPunto", {comando::Punto}},
    {Clase::Bloques, "CbBloques", "AccBloque AccInsert AccModifBloque AccBloqueUnico", {comando::Bloque}},
    {Clase::Tramas, "CbTramas", "AccRayado", {comando::Trama}},
    {Clase::Puertas, "CbPuertas", "", {}},
    {Clase::Ventanas, "CbVentanas", "", {}},
    {Clase::Armarios, "CbArmarios", "", {}},
    {Clase::CarpinteriasUsuario, "Cbusuario", "", {}},
    {Clase::Textos, "CbTextos", "AccTexto", {comando::Texto, comando::Superficie}},
    {Clase::Cotas,
     "CbCotas",
     "AccAcolineal AccAcoAlineada AccAcoRadio AccAcoDiametro AccAcoAutomatica AccAcoAngular AccAcoContinua",
     {comando::AcotaLineal, comando::AcotaAlineada, comando::AcotaContinua, comando::AcotaRadio, comando::AcotaDiametro,
      comando::AcotaAutomatica, comando::AcotaAngulo}},
    {Clase::Segnales,
     "CBSegnales",
     "AccSegnal AccSDistancia AccSPIguales AccSTriangula AccSDmaxima AccSintersec",
     {comando::Segnal, comando::SegnalesADistancia, comando::SegnalesPartesIguales, comando::SegnalTriangulada,
      comando::SegnalesDistanciaMaxima, comando::SegnalesInterseccion}},
    {Clase::Rectangulos, "CbRectangulos", "AccRectangulo", {comando::Rectangulo}},
    {Clase::Poligonos, "CbPoligonos", "AccPoligono", {comando::Poligono}},
    {Clase::Pilares, "CBPilares", "AccPilar", {comando::Pilar}},
    {Clase::ZonasBorrado, "CBZonasborrado", "", {}},
    {Clase::Imagenes, "CbImagenes", "AccImagen AccRecortaImagen", {}}};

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
    const int actual = FIni->ejecutor.comandoActual();
    for (const Fila &fila : tabla)
        if (actual && !ventana.elementosActivos[fila.clase] && std::ranges::count(fila.para, actual))
            return FIni->ejecutor.boton(comando::Nada);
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
