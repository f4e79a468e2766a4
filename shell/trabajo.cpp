// Long work with progress.
#include "trabajo.h"

#include "ventana_principal.h"

#include <QCoreApplication>
#include <QKeyEvent>

namespace {
int trabajos = 0;
}

Trabajo::Trabajo(const QString &texto) : antes(FIni->indicacion()) {
    ++trabajos;
    if (!texto.isEmpty()) FIni->MuestraIndicacion(texto);
    qApp->installEventFilter(this);
    startTimer(100);
}

Trabajo::~Trabajo() {
    qApp->removeEventFilter(this);
    --trabajos;
    FIni->muestraProgreso(1);
    FIni->MuestraIndicacion(antes);
}

bool Trabajo::enCurso() {
    return trabajos > 0;
}

bool Trabajo::operator()(double parte) {
    hecho = parte;
    QCoreApplication::processEvents();
    return !parado;
}

void Trabajo::timerEvent(QTimerEvent *) {
    FIni->muestraProgreso(hecho);
}

bool Trabajo::eventFilter(QObject *, QEvent *evento) {
    switch (evento->type()) {
    case QEvent::KeyPress:
        if (static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Escape) parado = true;
        return true;
    case QEvent::KeyRelease:
    case QEvent::ShortcutOverride:
    case QEvent::Shortcut:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
    case QEvent::ContextMenu:
    case QEvent::Close:
        evento->ignore();
        return true;
    default:
        return false;
    }
}
