/*
 * A window with a plain text field for several lines, beside the text dialog that owns it. The
 * owner puts the lines in with pon, opens it with muestra and reads them with lineas and
 * ajustaLineas. Accepting it accepts the owner too, which then reads the lines, so the window must
 * not clear them on closing. The menus load a file, use the clipboard and change the size of the
 * letters on the screen, which has no effect on the texts that are placed.
 */
#include "textos/texto_multilinea.h"

#include "avisos.h"
#include "dialogo.h"
#include "files/whole_file.h"
#include "traduccion.h"
#include "ui_texto_multilinea.h"
#include "windows_1252.h"

#include <QFileDialog>
#include <QMenuBar>
#include <QStringDecoder>

TFmemo::TFmemo(QDialog &colocaTexto) : QDialog(&colocaTexto), ui(std::make_unique<Ui::Fmemo>()) {
    ui->setupUi(this);
    creaMenus();
    ui->Memo1->installEventFilter(this);
    PreparaDialogo(*this);
    setWindowModality(Qt::WindowModal);
    setMinimumSize(267, 200);
    // The owner's accept does the checks, so this window has none of its own.
    connect(this, &QDialog::accepted, &colocaTexto, &QDialog::accept);
}

TFmemo::~TFmemo() = default;

void TFmemo::creaMenus() {
    auto *barra = new QMenuBar;
    // The layout takes the bar over, hence no parent when it is made.
    layout()->setMenuBar(barra);
    const auto entrada = [this](QMenu *menu, const char *nombre, const char *texto, const char *atajo, auto hace) {
        auto *accion = menu->addAction(QString::fromUtf8(texto), this, hace);
        accion->setObjectName(nombre);
        accion->setShortcut(QKeySequence(atajo));
    };
    QMenu *archivo = barra->addMenu("Archivo"), *edicion = barra->addMenu("Edición"), *ver = barra->addMenu("Ver");
    entrada(archivo, "Abrir1", "Abrir", "", [this] {
        const QString filtro = Traduce("Archivos de Texto") + " (*.txt);;" + Traduce("Todos los archivos") + " (*)";
        // An empty path means that the user has cancelled.
        if (const QString ruta = QFileDialog::getOpenFileName(this, {}, {}, filtro); !ruta.isEmpty()) abre(ruta);
    });
    entrada(archivo, "Limpiar1", "Limpiar", "", [this] { ui->Memo1->clear(); });
    entrada(edicion, "Cortar1", "Cortar", "Ctrl+X", [this] { ui->Memo1->cut(); });
    entrada(edicion, "Copiar1", "Copiar", "Ctrl+C", [this] { ui->Memo1->copy(); });
    entrada(edicion, "Pegar1", "Pegar", "Ctrl+V", [this] { ui->Memo1->paste(); });
    entrada(ver, "Aumentar", "Aumentar tamaño de texto", "Ctrl+A", [this] { agranda(2); });
    entrada(ver, "Disminuir", "Disminuir tamaño de texto", "Ctrl+D", [this] { agranda(-2); });
}

// The menus' shortcuts hold: the field would take Ctrl+A for itself.
bool TFmemo::eventFilter(QObject *, QEvent *evento) {
    const bool atajo = evento->type() == QEvent::ShortcutOverride;
    if (atajo) evento->ignore();
    return atajo;
}

void TFmemo::agranda(int pixeles) {
    // Never below 5 pixels: from 6, one step down gives 5 and not 4. The size is kept in tamano,
    // apart from the font.
    tamano = std::max(5, tamano + pixeles);
    QFont letra = ui->Memo1->font();
    letra.setPixelSize(tamano);
    ui->Memo1->setFont(letra);
}

void TFmemo::muestra(const QString &fuente) {
    ui->Memo1->setFont(QFont(fuente));
    // A new QFont has a default size; a change of 0 puts back the one that the user had reached.
    agranda(0);
    // Beside the text dialog, as far as the screen has room.
    const QRect vecino = parentWidget()->frameGeometry(), libre = screen()->availableGeometry();
    // With the dialog's right edge at 1600, a width of 400 and the screen ending at 1919, x is the
    // lesser of 1608 and 1519, so 1519. The left edge of the screen comes first if the window
    // doesn't fit.
    move(std::max(libre.left(), std::min(vecino.right() + 8, libre.right() - width())), vecino.top());
    show();
    ui->Memo1->setFocus();
}

void TFmemo::pon(const QStringList &lineas, bool ajusta) {
    ui->Memo1->setPlainText(lineas.join('\n'));
    ui->ChAjuste->setChecked(ajusta);
}

QStringList TFmemo::lineas() const {
    // An empty field gives a list with one empty line, not an empty list.
    return ui->Memo1->toPlainText().split('\n');
}

bool TFmemo::ajustaLineas() const {
    return ui->ChAjuste->isChecked();
}

void TFmemo::abre(const QString &ruta) {
    const auto [leido, bytes, error] = engine::files::readWhole(ruta);
    if (!leido) return Avisa(Traduce("No se puede leer el archivo") + ":\n\n" + QDir::toNativeSeparators(ruta));
    QStringDecoder utf8(QStringDecoder::Utf8);
    // Storing it as a QString does the decoding here; only after that does hasError tell whether
    // the bytes were valid UTF-8. If not, the whole file is read again as Windows-1252, for
    // instance when a lone byte E9 stands before a plain letter.
    const QString texto = utf8(bytes);
    ui->Memo1->setPlainText(utf8.hasError() ? DeWindows1252(bytes) : texto);
}
