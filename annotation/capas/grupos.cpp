// Each layout shows its own layers: it has a layer group of its name.
#include "ordenes_anotacion.h"

#include "grupos_capas.h"
#include "registro.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

QString grupoDe(const Document &documento, LayoutId presentacion) {
    return documento.layouts()[presentacion].name.toUpper();
}

void aplicaGrupoCapasPresentacion(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const LayoutId abierta = documento.activeLayout();
    if (abierta != documento.layouts().at(0).id) AplicaGrupo(documento, grupoDe(documento, abierta));
}

} // namespace

void RegistraGruposCapas(Registro &registro) {
    registro.presentacionCreada += [](TForm1 &dibujo, LayoutId nueva) {
        CreaGrupo(dibujo.documento(), grupoDe(dibujo.documento(), nueva));
    };
    registro.presentacionRenombrada += [](TForm1 &dibujo, LayoutId cual, const QString &antes) {
        RenombraGrupo(dibujo.documento(), antes.toUpper(), grupoDe(dibujo.documento(), cual));
    };
    registro.presentacionCambiada += aplicaGrupoCapasPresentacion;
}
