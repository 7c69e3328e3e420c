#pragma once

#include <QCommandLineOption>

class Application;
struct StandinSettings;

// What only testers have: their pages, and a store and ad networks that are played. A release is built without that
// room, and then there is nothing of it, nor the options that open it.
struct Testers {
    static bool AreHere();
    static QList<QCommandLineOption> Options();
    static constexpr auto AdsDemo = "adsdemo";

    static void PlayPlatform(Application& application, const StandinSettings& said);
    static void Open(Application& application, const QStringList& options); // the names of those that were said
    static bool OnBack();                                                   // whether a page of theirs takes the key
};
