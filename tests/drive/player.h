// Plays a script in the running program: a line whenever the program waits for its user, at whatever depth.
#pragma once

#include "script.h"

#include <QObject>
#include <atomic>

class TForm1;

struct Run {
    QStringList scripts;
    QString program; // this driver, to start again
    QString home;    // the data folders lie there
    bool keepHome = false;
    QString start = "new"; // how the start dialog is answered: new, last, none, or a file
    QString startNow;      // the same, this time only
    int from = 0;          // line to go on with after a restart
    qint64 clock = 0;      // seconds that the program's clock is ahead
    bool verbose = false;
    bool lenient = false; // what can't be done is left out
};

class Player : public QObject {
public:
    explicit Player(Run &run);
    void watch();       // once the event dispatcher is there
    int afterProgram(); // the rest of the script, when the program has ended; the exit code

private:
    void waits();
    bool answersStart();
    bool answersFile();
    void play(const QString &line);
    void mouse(const QStringList &arguments);
    void drag(const QStringList &arguments);
    void key(const QString &keys);
    void dump(const QStringList &arguments);
    void shot(const QStringList &arguments);
    void restart();
    QString copies() const { return run.home + "/copies"; } // of files beside the script
    QString path(const QString &name) const;
    void say(QStringList output);
    [[noreturn]] void end(int code, const QString &message = {});
    template <class Function>
    void guarded(Function function);

    Run &run;
    Script script;
    int quiet = 0; // times in a row that there was nothing to do
    bool paused = false, started = false, restarting = false;
    QString file; // answer to the next file dialog
    bool answerFile = false;
    std::atomic<qint64> lastLine;
};
