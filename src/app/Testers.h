#pragma once

#include <QCommandLineOption>

class Application;
struct StandinSettings;

// What only testers have: their pages, and a simulated store and ad networks. A release is built without that module,
// and has neither these nor the options that open them.
struct Testers {
    static bool AreHere();
    static QList<QCommandLineOption> Options();
    static constexpr auto AdsDemo = "adsdemo";

    static void PlayPlatform(Application& application, const StandinSettings& said);
    static void Open(Application& application, const QStringList& options); // the names of the options that were given
    static bool OnBack();                                                   // whether a testers' page takes the key
};
