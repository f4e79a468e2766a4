// Lists beside or above each other. A handle carries the title of the list that a click on it opens and closes; the
// others, bare, only change the sizes. The form says which: "asas" names the handles, and a list has "titulo",
// "cerrada" (at the start), "filas" (its height at the start) and "general" (it is the price base's).
#pragma once

#include <QSplitter>

class Asa;

class Banda : public QSplitter {
    Q_OBJECT
public:
    explicit Banda(QWidget *padre = nullptr);

    bool abierta(const QWidget *lista) const;
    void abre(QWidget *lista, bool abierta = true);
    // Of two lists with titles that lie above each other one is open, unless they are pinned.
    void fija(bool fijas) { fijadas = fijas; }

signals:
    void cambiada(QWidget *lista, bool abierta);

protected:
    QSplitterHandle *createHandle() override;
    void resizeEvent(QResizeEvent *evento) override;
    void showEvent(QShowEvent *evento) override;

private:
    friend class Asa;
    void prepara();
    void reparte();
    int anchoDePrimera(int todo) const;
    void arrastrada(); // the user has moved a handle
    Asa *asa(int lugar) const;
    QList<QWidget *> conTitulo() const;
    int alto(const QWidget *lista) const; // at the start; −1: what is left

    QHash<const QWidget *, bool> abiertas; // those with a title
    QHash<const QWidget *, int> tallas;    // those that keep their size
    bool preparada = false, fijadas = false;
};
