// Run before an installation: asks once whether the settings of the previous one are to be deleted, and deletes them.
// Drawings, backup copies and databases in the same folder stay.
#include <QApplication>
#include <QDir>
#include <QMessageBox>
#include <QPushButton>
#include <QStandardPaths>

int main(int argc, char **argv) {
    const QApplication application(argc, argv);
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/Varko6");
    if (!folder.exists()) return 0;

    QMessageBox question(QMessageBox::Question, "Varko installer",
                         "Do you want to delete the data from the previous installation?");
    QPushButton *yes = question.addButton("Yes", QMessageBox::YesRole);
    question.addButton("No", QMessageBox::NoRole);
    question.exec();
    if (question.clickedButton() != yes) return 0;

    // The program finds its files whatever the case of their names, so they are deleted in any.
    const QStringList settings{"Varko.ind", "Formularios.txt", "Varko.pat", "Varko.pgl", "Varko.pgp", "Varko.pim"};
    for (const QString &name : folder.entryList(settings, QDir::Files | QDir::Hidden | QDir::System)) // no case here
        QFile::remove(folder.filePath(name));
    return 0;
}
