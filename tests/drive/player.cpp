// Playing a script.
#include "player.h"

#include "ajustes.h"
#include "barra_comando.h"
#include "controls.h"
#include "dump.h"
#include "reloj.h"
#include "render/printing.h"
#include "trabajo.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "windows_1252.h"

#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QDir>
#include <QDropEvent>
#include <QFile>
#include <QFileDialog>
#include <QHeaderView>
#include <QLineEdit>
#include <QMimeData>
#include <QPainter>
#include <QPointer>
#include <QProcess>
#include <QPushButton>
#include <QScreen>
#include <QTest>
#include <QTimer>
#include <thread>
#include <unistd.h>

using engine::Point;

namespace {

constexpr qint64 patience = 60; // seconds

TForm1 &drawing() {
    TForm1 *window = FIni ? FIni->dibujoActivo() : nullptr;
    if (!window) throw Impossible("no drawing is open");
    return *window;
}

engine::DrawingView &view() {
    engine::DrawingView &drawn = *drawing().MotorDibujo;
    if (!usable(&drawn)) throw Impossible("the drawing is behind another window");
    return drawn;
}

Qt::KeyboardModifiers modifiers(const QStringList &words) {
    Qt::KeyboardModifiers all;
    for (const auto &[word, key] :
         {std::pair{"shift", Qt::ShiftModifier}, {"ctrl", Qt::ControlModifier}, {"alt", Qt::AltModifier}})
        if (words.contains(QLatin1String(word))) all |= key;
    return all;
}

Qt::MouseButton button(const QStringList &words) {
    return words.contains("right") ? Qt::RightButton : words.contains("middle") ? Qt::MiddleButton : Qt::LeftButton;
}

std::optional<double> toNumber(const QString &text) {
    bool ok = false;
    const double value = text.toDouble(&ok);
    return ok ? std::optional(value) : std::nullopt;
}

// "X,Y" of the drawing; nothing when it is a control's name.
std::optional<Point> toPoint(const QString &text) {
    const QStringList xy = text.split(',');
    if (xy.size() != 2 || !toNumber(xy[0]) || !toNumber(xy[1])) return {};
    return Point{*toNumber(xy[0]), *toNumber(xy[1])};
}

// What the user could not see he would pan into the window first.
void bringIntoView(engine::DrawingView &drawn, Point point) {
    if (QRectF(drawn.rect()).adjusted(2, 2, -2, -2).contains(drawn.toPixel(point))) return;
    engine::View camera = drawn.camera();
    camera.centre = point;
    drawn.setCamera(camera);
}

} // namespace

Player::Player(Run &r) : run(r), script(r.scripts), lastLine(QDateTime::currentSecsSinceEpoch()) {
    script.verbose = run.verbose;
    script.skipTo(run.from);
    adelantoReloj = run.clock;
}

// Relative names: in the run's own folder, where new files go too. What lies beside the script, or where the driver
// started, is copied first, since the program may write into it: into a folder that no open dialog has read yet.
QString Player::path(const QString &name) const {
    const QString inHome = QDir(run.home).absoluteFilePath(name);
    if (QFileInfo::exists(inHome)) return inHome;
    const QDir beside(QFileInfo(script.current().place.section(':', 0, -2)).absolutePath());
    const QString copy = copies() + '/' + QFileInfo(name).fileName();
    QDir().mkpath(copies());
    for (const QString &place : {beside.absoluteFilePath(name), QFileInfo(name).absoluteFilePath()})
        if (QFileInfo(place).isFile() && (QFileInfo::exists(copy) || QFile::copy(place, copy))) return copy;
    return inHome;
}

// Folders change from run to run: files in the run's own and beside the script are printed by their names alone.
void Player::say(QStringList output) {
    const QString beside = QFileInfo(script.current().place.section(':', 0, -2)).absolutePath();
    for (QString &line : output)
        for (const QString &folder : {copies(), run.home, beside})
            line.remove(folder + '/');
    script.print(output);
}

void Player::watch() {
    connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, &Player::waits);
    std::thread([this] {
        for (;;) {
            std::this_thread::sleep_for(std::chrono::seconds(1));
            if (QDateTime::currentSecsSinceEpoch() - lastLine < patience) continue;
            // A program that still answers tells its windows; one that does not is ended all the same.
            QMetaObject::invokeMethod(
                this, [this] { end(2, "hangs with " + openWindows().join(" / ")); }, Qt::QueuedConnection);
            std::this_thread::sleep_for(std::chrono::seconds(3));
            std::fprintf(stderr, "%s: hangs and does not answer\n", qPrintable(script.current().place));
            std::_Exit(2);
        }
    }).detach();
}

void Player::end(int code, const QString &message) {
    if (!message.isEmpty())
        std::fprintf(stderr, "%s: %s\n", script.position() ? qPrintable(script.current().place) : "start",
                     qPrintable(message));
    std::fflush(nullptr);
    if (!run.keepHome) QDir(run.home).removeRecursively();
    std::_Exit(code);
}

template <class Function>
void Player::guarded(Function function) {
    try {
        function();
    } catch (const Impossible &error) {
        if (!run.lenient) end(2, error.what());
    } catch (const Different &error) {
        end(1, error.what());
    } catch (const std::exception &error) {
        end(2, QString("throws: ") + error.what());
    }
}

void Player::waits() {
    if (paused || Trabajo::enCurso()) return;
    QAbstractEventDispatcher *dispatcher = QAbstractEventDispatcher::instance();
    if (++quiet < 3) // timers that are due come first
        return dispatcher->wakeUp();
    quiet = 0;
    // There is no window manager to give the front window the focus. An open menu has the keys without it.
    if (QWidget *front = frontWindow(); front && !QApplication::activeWindow() && !QApplication::activePopupWidget()) {
        front->activateWindow();
        return dispatcher->wakeUp();
    }
    guarded([this] {
        if (answersStart() || answersFile()) return;
        if (const Step *line = script.next()) {
            lastLine = QDateTime::currentSecsSinceEpoch();
            play(line->text);
        } else {
            end(0);
        }
    });
    dispatcher->wakeUp();
}

bool Player::answersStart() {
    QWidget *front = QApplication::activeModalWidget();
    if (started || !front || front->objectName() != "FBienvenida") return false;
    started = true;
    const QString how = run.startNow.isEmpty() ? run.start : run.startNow;
    if (how == "none") return false;
    if (how != "new" && how != "last") {
        file = path(how);
        answerFile = true;
    }
    set(how == "new" ? "RadioButton2" : how == "last" ? "RadioButton1" : "RadioButton3", "1");
    press("BAceptar");
    return true;
}

bool Player::answersFile() {
    auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
    if (!answerFile || !dialog) return false;
    answerFile = false;
    auto *name = dialog->findChild<QLineEdit *>("fileNameEdit");
    if (file.isEmpty()) {
        dialog->reject();
        return true;
    }
    name->setText(file.replace("*", name->text()));
    QAbstractButton *accept = dialog->findChild<QDialogButtonBox *>()->buttons().constFirst();
    if (!accept->isEnabled()) throw Impossible("the dialog does not take " + file);
    accept->click();
    return true;
}

void Player::play(const QString &line) {
    if (!line.startsWith('@')) {
        auto *input = qobject_cast<QLineEdit *>(findControl("Edit1").widget);
        if (!input) throw Impossible("no line to type into");
        input->setText(line.startsWith('\\') ? line.mid(1) : line);
        emit input->returnPressed(); // the key would go on to whatever has the focus
        return;
    }
    const QString word = line.section(' ', 0, 0), rest = line.section(' ', 1).trimmed();
    const QStringList arguments = words(rest);
    const auto argument = [&](int i) {
        if (i >= arguments.size()) throw Impossible("too few words: " + line);
        return arguments[i];
    };
    if (word == "@start") {
        throw Impossible("@start stands in the first line");
    } else if (word == "@key") {
        key(rest);
    } else if (word == "@click") {
        mouse(arguments);
    } else if (word == "@move") {
        bringIntoView(view(), {argument(0).toDouble(), argument(1).toDouble()});
        view().moveTo({argument(0).toDouble(), argument(1).toDouble()});
    } else if (word == "@wheel") {
        engine::DrawingView &drawn = view();
        const Point at{argument(0).toDouble(), argument(1).toDouble()};
        bringIntoView(drawn, at);
        drawn.moveTo(at);
        const QPointF pixel = drawn.toPixel(at);
        QWheelEvent turn(pixel, drawn.mapToGlobal(pixel), {}, {0, argument(2).toInt() * 120}, Qt::NoButton, {},
                         Qt::NoScrollPhase, false);
        QApplication::sendEvent(&drawn, &turn);
    } else if (word == "@drag") {
        drag(arguments);
    } else if (word == "@set") {
        set(argument(0), rest.startsWith('"') ? arguments.mid(1).join(' ') : words(rest.section(' ', 1)).join(' '));
    } else if (word == "@press") {
        press(arguments.join(' '));
    } else if (word == "@press?") {
        if (canPress(arguments.join(' '))) press(arguments.join(' '));
    } else if (word == "@file") {
        file = rest.isEmpty() || rest.startsWith('*') ? rest : path(rest);
        answerFile = true;
    } else if (word == "@open" || word == "@save") {
        file = path(rest);
        answerFile = true;
        press(word == "@open" ? "AccAbre" : "AccGrabar");
    } else if (word == "@quit" || word == "@restart") {
        if (word == "@restart") {
            run.startNow = arguments.value(arguments.value(0) == "kill");
            if (arguments.value(0) == "kill") restart();
            restarting = true;
        }
        if (!usable(FIni)) throw Impossible("the main window is behind another one");
        FIni->close();
    } else if (word == "@dump") {
        dump(arguments);
    } else if (word == "@history") {
        const auto *found = qobject_cast<QComboBox *>(findControl("Memo1", false).widget);
        if (!found) throw Impossible("the history is behind another window"); // that has a text of this name
        const QComboBox &history = *found;
        QStringList lines;
        const int count = arguments.isEmpty() ? 1 : argument(0).toInt();
        for (int i = std::max(0, history.count() - count); i < history.count(); ++i)
            lines += history.itemText(i);
        say(lines);
    } else if (word == "@count") {
        int count = 0;
        for (const engine::EntityPtr &entity : drawing().documento().entities(drawing().documento().space()))
            count += kindName(entity->kind()) == argument(0);
        say({QString::number(count)});
    } else if (word == "@value") {
        say(value(arguments.join(' ')));
    } else if (word == "@enabled") {
        say({canUse(arguments.join(' ')) ? "1" : "0"});
    } else if (word == "@windows") {
        say(openWindows());
    } else if (word == "@read") {
        QFile text(path(rest));
        if (!text.open(QIODevice::ReadOnly)) throw Impossible("cannot read " + text.fileName());
        QString content = DeWindows1252(text.readAll()).remove('\r');
        if (content.endsWith('\n')) content.chop(1);
        say(content.split('\n'));
    } else if (word == "@rename") {
        if (!QFile::rename(path(argument(0)), path(argument(1)))) throw Impossible("cannot rename " + argument(0));
    } else if (word == "@shot") {
        shot(arguments);
    } else if (word == "@wait") {
        paused = true;
        QTimer::singleShot(argument(0).toInt(), this, [this] { paused = false; });
    } else if (word == "@clock") {
        adelantoReloj += argument(0).toLongLong();
    } else if (word == "@clipboard") {
        say(QGuiApplication::clipboard()->text().remove('\r').split('\n'));
    } else {
        throw Impossible("no such line: " + line);
    }
}

void Player::key(const QString &keys) {
    const QKeySequence sequence(keys);
    if (sequence.isEmpty() || sequence[0].key() == Qt::Key_unknown) throw Impossible("no such key: " + keys);
    QWidget *target = QApplication::activePopupWidget();
    if (!target) target = QApplication::focusWidget();
    if (const QWidget *modal = QApplication::activeModalWidget(); modal && (!target || !usable(target)))
        target = modal->focusWidget() ? modal->focusWidget() : QApplication::activeModalWidget();
    if (!target) target = &view();
    const Qt::Key key = sequence[0].key();
    const Qt::KeyboardModifiers with = sequence[0].keyboardModifiers();
    if (with.testFlag(Qt::ControlModifier) && key >= Qt::Key_A && key <= Qt::Key_Z) // types no letter
        QTest::sendKeyEvent(QTest::Click, target, key, QString(QChar(key - Qt::Key_A + 1)), with);
    else
        QTest::keyClick(target, key, with);
}

void Player::mouse(const QStringList &arguments) {
    if (arguments.isEmpty()) throw Impossible("click what?");
    const Qt::MouseButton which = button(arguments);
    const Qt::KeyboardModifiers keys = modifiers(arguments);
    const bool twice = arguments.contains("double");
    if (arguments.size() > 1 && toNumber(arguments[0]) && toNumber(arguments[1])) {
        const Point at{*toNumber(arguments[0]), *toNumber(arguments[1])};
        engine::DrawingView &drawn = view();
        bringIntoView(drawn, at);
        drawn.moveTo(at, keys);
        drawn.activateWindow(); // as a press of the mouse does
        drawn.setFocus(Qt::MouseFocusReason);
        drawn.press(at, which, keys);
        drawn.release(at, which, keys);
        if (twice) {
            drawn.doubleClick(at, which, keys);
            drawn.release(at, which, keys);
        }
        return;
    }
    const Control control = findControl(arguments[0]);
    QPoint at = place(control);
    const bool whole = control.widget->inherits("engine::DrawingView") || control.widget->inherits("QTabBar");
    const bool cell = !control.cell.isEmpty() && !whole;
    QWidget *target = cell ? itemView(control)->viewport() : control.widget;
    if (at.y() < 0 && cell) // the titles of the columns
        if (const QHeaderView *header = columnHeader(*itemView(control))) {
            at = header->viewport()->mapFromGlobal(target->mapToGlobal(at));
            target = header->viewport();
        }
    QTest::mouseClick(target, which, keys, at);
    if (twice) {
        const QPointer<QWidget> still = target;
        QTest::mouseDClick(target, which, keys, at);
        if (still) QTest::mouseRelease(target, which, keys, at);
    }
}

void Player::drag(const QStringList &arguments) {
    if (arguments.size() < 2) throw Impossible("drag from where to where?");
    const Qt::KeyboardModifiers keys = modifiers(arguments);
    if (const auto from = toPoint(arguments[0]), to = toPoint(arguments[1]); from && to) {
        engine::DrawingView &drawn = view();
        bringIntoView(drawn, *from);
        drawn.moveTo(*from, keys);
        drawn.press(*from, Qt::LeftButton, keys);
        for (const double part : {0.3, 0.7, 1.0}) // a hand moves, it does not jump
            drawn.moveTo(*from + (*to - *from) * part, keys);
        drawn.release(*to, Qt::LeftButton, keys);
        return;
    }
    const Control from = findControl(arguments[0]), to = findControl(arguments[1]);
    const QPoint start = place(from);
    QPoint finish = place(to);
    if (from.cell.isEmpty() || to.cell.isEmpty() || from.widget->inherits("QTabBar")) {
        QTest::mousePress(from.widget, Qt::LeftButton, keys, start);
        QTest::mouseMove(to.widget, finish);
        QTest::mouseRelease(to.widget, Qt::LeftButton, keys, finish);
        return;
    }
    QAbstractItemView &source = *itemView(from), &target = *itemView(to);
    source.setCurrentIndex(cellIndex(from));
    finish = place(to); // a short list has moved to that row
    const std::unique_ptr<QMimeData> data(source.model()->mimeData({cellIndex(from)}));
    if (!data) throw Impossible("nothing can be dragged from there");
    QDragEnterEvent enter(finish, Qt::CopyAction | Qt::MoveAction, data.get(), Qt::LeftButton, keys);
    QApplication::sendEvent(target.viewport(), &enter);
    QDropEvent drop(finish, Qt::CopyAction | Qt::MoveAction, data.get(), Qt::LeftButton, keys);
    QApplication::sendEvent(target.viewport(), &drop);
}

void Player::dump(const QStringList &arguments) {
    const engine::Document &document = drawing().documento();
    const QString what = arguments.value(0), name = arguments.value(1);
    if (what.isEmpty()) {
        say(dumpSpace(document, document.space()));
    } else if (what == "print") {
        say(dumpPrint(document));
    } else if (what == "block" || what == "layout") {
        const engine::Block *block = document.blocks().find(name);
        const engine::Layout *layout = name == "Modelo" ? &document.layouts().at(0) : document.layouts().find(name);
        if (what == "block" ? !block : !layout) throw Impossible("no such " + what + ": " + name);
        say(dumpSpace(document, what == "block" ? block->space : layout->space));
    } else {
        say(dumpTable(document, what));
    }
}

void Player::shot(const QStringList &arguments) {
    if (arguments.isEmpty()) throw Impossible("a picture needs a file name");
    const QString how = arguments.value(1);
    QImage picture;
    if (how == "page") {
        const engine::Document &document = drawing().documento();
        const engine::LayoutId sheet = document.activeLayout();
        const QSizeF paper = engine::printing::sheetOf(document.layouts()[sheet].print, {}).paper;
        picture = engine::printing::preview(document, sheet, paper.scaled(1280, 1280, Qt::KeepAspectRatio).toSize());
    } else if (how == "all") {
        picture = QImage(QApplication::primaryScreen()->size(), QImage::Format_RGB32);
        picture.fill(Qt::darkGray);
        QWidgetList top = QApplication::topLevelWidgets(); // dialogs stand over the window that opened them
        std::ranges::stable_sort(top, {}, [](const QWidget *window) {
            int owners = 0;
            while ((window = window->parentWidget()))
                ++owners;
            return owners;
        });
        QPainter painter(&picture);
        QWidget *front = frontWindow();
        for (QWidget *window : top)
            if (window->isVisible() && window != front)
                painter.drawPixmap(window->geometry().topLeft(), window->grab());
        painter.drawPixmap(front->geometry().topLeft(), front->grab());
    } else {
        picture = frontWindow()->grab().toImage();
    }
    const QString written = QDir(run.home).absoluteFilePath(arguments[0]);
    if (!picture.save(written)) throw Impossible("cannot write " + written);
}

// The same script goes on in a new process: nothing of the old one is left, as after a crash.
void Player::restart() {
    std::fflush(nullptr);
    QStringList arguments{run.program, "--home", run.home,     "--from",  QString::number(script.position()), "--start",
                          run.start,   "--now",  run.startNow, "--clock", QString::number(adelantoReloj)};
    if (!run.keepHome) arguments += "--temporary";
    if (run.verbose) arguments += "-v";
    if (run.lenient) arguments += "-k";
    arguments += run.scripts;
    std::vector<QByteArray> texts;
    std::vector<char *> pointers;
    for (const QString &argument : arguments)
        texts.push_back(QFile::encodeName(argument));
    for (QByteArray &text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);
    execv(pointers[0], pointers.data());
    end(2, "cannot start again");
}

int Player::afterProgram() {
    if (restarting) restart();
    guarded([this] {
        while (const Step *line = script.next()) {
            if (line->text.startsWith("@restart")) {
                run.startNow = words(line->text).value(1);
                restart();
            }
            if (!line->text.startsWith("@read ")) throw Impossible("the program has ended");
            play(line->text);
        }
    });
    end(0);
}
