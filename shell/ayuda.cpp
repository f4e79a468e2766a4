// Help on the running tool, and the about box.
#include "ayuda.h"

#include "ajustes.h"
#include "avisos.h"
#include "bienvenida.h"
#include "carpetas.h"
#include "comandos.h"
#include "registro.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QPointer>
#include <QShortcut>
#include <QTextBrowser>
#include <QUrl>

namespace {

// Where there is no browser.
void muestraManual(const QUrl &direccion) {
    static QPointer<QTextBrowser> manual;
    if (!manual) {
        manual = new QTextBrowser(FIni);
        QObject::connect(new QShortcut(Qt::Key_Escape, manual), &QShortcut::activated, manual, &QWidget::close);
    }
    manual->setWindowFlag(Qt::Window);
    manual->setWindowTitle(Traduce("Ayuda"));
    manual->setOpenExternalLinks(true);
    manual->resize(900, 700);
    manual->setSource(direccion);
    manual->show();
    manual->raise();
}

} // namespace

// The help is one page with a heading for each tool.
void TFIni::Comandoayuda() {
    if (const QUrl enLinea(ajustes.ManualEnLinea.trimmed(), QUrl::StrictMode);
        Traducido() && (enLinea.scheme() == u"https" || enLinea.scheme() == u"http")) {
        if (!QDesktopServices::openUrl(enLinea))
            Avisa(Traduce("No se puede abrir la ayuda:") + "\n\n" + enLinea.toString());
        return;
    }
    const QString pagina = RutaFichero(CarpetaDatosComun() + "ayuda/varko.html");
    QUrl direccion = QUrl::fromLocalFile(pagina);
    direccion.setFragment(LugarAyuda(ejecutor.tema));
    if (!QFileInfo::exists(pagina))
        Avisa(Traduce("No se puede abrir la ayuda:") + "\n\n" + QDir::toNativeSeparators(pagina));
    else if (!QDesktopServices::openUrl(direccion))
        muestraManual(direccion);
}

void RegistraAyuda(Registro &registro) {
    registro.sinDibujo(comando::Ayuda, [] { FIni->Comandoayuda(); }, {.modo = Rasgos::Directo});
    registro.sinDibujo("Acerca", [] { MuestraAcerca(); }, {.modo = Rasgos::Directo});
}
