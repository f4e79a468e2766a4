// Shows the manual that lies in the program's own folder, with a button that leads to its index.
#include <QApplication>
#include <QDir>
#include <QPushButton>
#include <QTextBrowser>
#include <QUrl>
#include <QVBoxLayout>

int main(int argc, char **argv) {
    const QApplication application(argc, argv);
    // The folder is known only once the application object exists.
    const QUrl manual = QUrl::fromLocalFile(QCoreApplication::applicationDirPath() + "/varko.html");

    QWidget window;
    window.setWindowTitle("Varko2018");
    window.resize(1058, 682);
    auto *text = new QTextBrowser;
    text->setOpenExternalLinks(true);
    auto *index = new QPushButton("Indice");
    // The layout hands its widgets to the window, which deletes them; the window itself goes
    // before the application, being declared later.
    auto *layout = new QVBoxLayout(&window);
    layout->addWidget(index, 0, Qt::AlignRight);
    layout->addWidget(text);
    // Sets the source anew even when the manual is open, so the button leads to the anchor from
    // any page.
    QObject::connect(index, &QPushButton::clicked, text, [=] {
        QUrl at = manual;
        at.setFragment("_Indice");
        text->setSource(at);
    });

    if (QFileInfo::exists(manual.toLocalFile()))
        text->setSource(manual);
    else
        text->setPlainText("Falta el manual:\n\n" + QDir::toNativeSeparators(manual.toLocalFile()));
    // Otherwise the button, added first, could take the keys meant for scrolling.
    text->setFocus();
    window.show();
    return QApplication::exec();
}
