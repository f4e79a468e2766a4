// The interface in another language: texts are looked up by their Spanish wording in "Formularios.txt".
#pragma once

#include <QString>

class QObject;
class QWidget;

bool CargaIdioma(const QString &path); // once at start; without such a file everything stays Spanish
bool Traducido();
QString Traduce(const QString &spanish);
// As long as it is there everything stays Spanish: what is stored must not depend on the words shown.
class EnEspanol {
public:
    EnEspanol();
    ~EnEspanol();
    EnEspanol(const EnEspanol &) = delete;
    EnEspanol &operator=(const EnEspanol &) = delete;

private:
    bool antes;
};
void TraduceFormulario(QWidget *window); // its caption and all it holds; at the end of the window's constructor
// A control, an action or a menu. One whose dynamic property "sinTraducir" is set shows the user's own names and stays.
void TraduceControl(QObject *control);
