#include "registro_vkd.h"

#include "avisos.h"
#include "lectura_vkd.h"
#include "registro.h"
#include "textos_vkd.h"
#include "ventana_dibujo.h"

#include <QFileInfo>

void RegistraVKD(Registro &registro) {
    registro.lectores["vkd"] = vkd::LeeDibujoAntiguo;
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        if (QFileInfo(dibujo.fichero()).suffix().compare("vkd", Qt::CaseInsensitive) == 0)
            Avisa(textos::AbreVersionAnterior1 + "\n" + textos::AbreVersionAnterior2 + "\n" +
                  textos::AbreVersionAnterior3);
    };
}
