#pragma once

#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <QObject>
#include <QString>
#include <QtQmlIntegration>

#include <any>
#include <map>
#include <ranges>

class Controller;

// The ways between screens. A visit is a record that says what the other screen needs to know; its type names the
// screen, and whoever opens it does not know the module where that screen is built:
//
//     struct StoreVisit { using Result = StoreResult; StoreOrigin From; };
//
//     Visits::Answer<StoreVisit>([&client](StoreVisit visit) { return Make<StoreController>(client, visit); });
//
//     const StoreResult bought = co_await Open(StoreVisit{.From = StoreOrigin::NotEnough}); // in any controller
//
// The screen lies above its opener and all that the opener has opened, and closes with it. A visit with a result asks
// the closed screen for it by `Result()`. Where no controller is at hand, `Visits::Open` shows the screen on its own. A
// visit that means nothing by its name alone says `static constexpr bool NeedsData = true`.
class Visits : public Single<Visits> {
public:
    template <class Visit, class MakeScreen> static void Answer(MakeScreen makeScreen) {
        if constexpr (!requires { Visit::NeedsData; })
            Instance()._doors[NameOf<Visit>()] = [](Controller& opener) { Open(Visit(), &opener); };
        Instance()._ways[NameOf<Visit>()] = Way<Visit>([makeScreen](Visit visit, Controller* opener) {
            const auto screen = makeScreen(std::move(visit));
            return ResultOf<Visit>(*screen, Show(screen, opener));
        });
    }

    // Cancelled if the screen is forced to close, or if nobody has built it yet.
    template <class Visit> static Task<typename Visit::Result> Open(Visit visit, Controller* opener = nullptr) {
        if (!Has<Visit>())
            return TaskSource<typename Visit::Result>().GetTask();
        return std::any_cast<const Way<Visit>&>(Instance()._ways.at(NameOf<Visit>()))(std::move(visit), opener);
    }

    static void OpenByName(const QString& visit, Controller& opener) { Instance()._doors.at(visit)(opener); }

    static std::vector<QString> WithoutData() { // by their names
        const auto names = std::views::keys(Instance()._doors);
        return {names.begin(), names.end()};
    }

    template <class Visit> static bool Has() { return Has(NameOf<Visit>()); }
    static bool Has(const QString& name) { return Find() && Find()->_ways.contains(name); }

private:
    template <class Visit> using Way = std::function<Task<typename Visit::Result>(Visit visit, Controller* opener)>;

    template <class Visit> static QString NameOf() { return NameOf(typeid(Visit)); }
    static QString NameOf(const std::type_info& visit);
    static Task<void> Show(const std::shared_ptr<Controller>& screen, Controller* opener);

    template <class Visit, class Screen>
    static Task<typename Visit::Result> ResultOf(const Screen& screen, Task<void> closed) {
        co_await closed;
        if constexpr (!std::is_void_v<typename Visit::Result>)
            co_return screen.Result();
    }

    std::map<QString, std::any> _ways;
    std::map<QString, std::function<void(Controller& opener)>> _doors; // by the visit's name, for visits without data
};

// For QML: a button whose screen nobody has built yet is hidden by `visible: Screens.has("StoreVisit")`.
class Screens : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Q_INVOKABLE bool has(const QString& name) const { return Visits::Has(name); }
};
