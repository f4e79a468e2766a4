// Long work with progress.
#include "trabajo.h"

#include "ventana_principal.h"

#include <QAbstractButton>
#include <QCoreApplication>
#include <QKeyEvent>

namespace {
int trabajos = 0;
}

Trabajo::Trabajo(const QString &texto, QAbstractButton *para) : boton(para), antes(FIni->indicacion()) {
    ++trabajos;
    if (!texto.isEmpty()) FIni->MuestraIndicacion(texto);
    qApp->installEventFilter(this);
    startTimer(100);
    if (boton) connect(boton, &QAbstractButton::clicked, this, [this] { parado = true; });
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

bool Trabajo::eventFilter(QObject *quien, QEvent *evento) {
    switch (evento->type()) {
    case QEvent::KeyPress:
        if (static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Escape) parado = true;
        return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
        if (boton && (quien == boton || quien->isWindowType())) return false; // on its way to the button
        [[fallthrough]];
    case QEvent::KeyRelease:
    case QEvent::ShortcutOverride:
    case QEvent::Shortcut:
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
