#include "traspaso.h"

#include "carpetas.h"
#include "dibujos.h"
#include "trabajo.h"
#include "ventana_principal.h"

#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QLocalServer>
#include <QLocalSocket>
#include <QTimer>

namespace {

constexpr char abre = '!', tiene = '?';
constexpr int paciencia = 5000, largoMaximo = 32768;

// Beside the mark of each program that runs, in the user's own folder: nobody else can speak there.
QString canal(const QString &programa) {
    return CarpetaSegFiles() + programa + ".oye";
}

bool contesta(const QString &programa, char que, const QString &ruta) {
    QLocalSocket otro;
    otro.connectToServer(canal(programa));
    if (!otro.waitForConnected(paciencia)) return false;
    otro.write(que + QFileInfo(ruta).absoluteFilePath().toUtf8() + '\n');
    return otro.waitForReadyRead(paciencia) && otro.read(1) == "1";
}

bool alguno(char que, const QString &ruta) {
    const QString yo = QString::number(QCoreApplication::applicationPid());
    for (const QFileInfo &marca : QDir(CarpetaSegFiles()).entryInfoList({"*.abierto"}, QDir::Files))
        if (marca.completeBaseName() != yo && contesta(marca.completeBaseName(), que, ruta)) return true;
    return false;
}

void alFrente() {
    FIni->setWindowState(FIni->windowState() & ~Qt::WindowMinimized);
    FIni->raise();
    FIni->activateWindow();
}

// A dialog that is open is answered first, and a drawing that is being read comes in before.
void abreCuandoPueda(const QString &ruta) {
    if (Trabajo::enCurso() || QApplication::activeModalWidget())
        QTimer::singleShot(200, FIni, [ruta] { abreCuandoPueda(ruta); });
    else
        FIni->ejecutor.haz([ruta] { AbreReciente(ruta); });
}

void atiende(QLocalSocket &otro) {
    if (!otro.canReadLine()) {
        if (otro.bytesAvailable() > largoMaximo) otro.abort();
        return;
    }
    const QByteArray linea = otro.readLine().chopped(1);
    const QString ruta = QString::fromUtf8(linea.mid(1));
    const bool abierto = EstaAbierto(ruta), si = abierto || (linea.startsWith(abre) && QFileInfo(ruta).isFile());
    otro.write(si ? "1" : "0");
    otro.flush();
    if (!si) return;
    alFrente();
    abreCuandoPueda(ruta);
}

} // namespace

bool LoTieneOtro(const QString &ruta) {
    return alguno(tiene, ruta);
}

bool LoAbreOtro(const QString &ruta) {
    return QFileInfo(ruta).isFile() && (LoTieneOtro(ruta) || alguno(abre, ruta));
}

void AtiendeOtros(QObject &principal) {
    auto *oye = new QLocalServer(&principal);
    oye->setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(oye, &QLocalServer::newConnection, oye, [oye] {
        while (QLocalSocket *otro = oye->nextPendingConnection()) {
            QObject::connect(otro, &QLocalSocket::readyRead, otro, [otro] { atiende(*otro); });
            QObject::connect(otro, &QLocalSocket::disconnected, otro, &QObject::deleteLater);
        }
    });
    for (const QFileInfo &callado : QDir(CarpetaSegFiles()).entryInfoList({"*.oye"}, QDir::System | QDir::Files))
        if (!QFileInfo::exists(CarpetaSegFiles() + callado.completeBaseName() + ".abierto"))
            QFile::remove(callado.filePath()); // of a program that was killed
    const QString suyo = canal(QString::number(QCoreApplication::applicationPid()));
    QLocalServer::removeServer(suyo);
    oye->listen(suyo);
}
