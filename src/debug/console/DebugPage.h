#pragma once

#include "sdk/core/NamedEnum.h"

#include <QStringList>

#include <functional>
#include <vector>

// A line of a page for testers: a value to read or to set, or a button. For the panel all values are text.
//
//     DebugPage{"Audio", {DebugRow::Button("PauseListener", [this] { _muted = AudioManager::Instance().MuteAudio();
//     })}}
struct DebugRow {
    QString Name;
    QString Control; // "button", "value", "switch", "text", "digits" or "choice"
    std::function<QString()> Get = [] { return QString(); };
    std::function<void(const QString& value)> Set = {}; // for a button: press it
    QStringList Choices = {};
    int Share = 1; // how many such rows fit side by side
    bool IsEnabled = true;

    static DebugRow Button(const QString& name, const std::function<void()>& press) {
        return {.Name = name, .Control = "button", .Set = [press](const QString&) { press(); }, .Share = 2};
    }
    static DebugRow Value(const QString& name, std::function<QString()> get) {
        return {.Name = name, .Control = "value", .Get = std::move(get)};
    }
    static DebugRow Switch(const QString& name, const std::function<bool()>& get,
                           const std::function<void(bool)>& set) {
        return {.Name = name,
                .Control = "switch",
                .Get = [get] { return get() ? "1" : ""; },
                .Set = [set](const QString& value) { set(!value.isEmpty()); }};
    }
    static DebugRow Text(const QString& name, QString& value) {
        return {.Name = name,
                .Control = "text",
                .Get = [&value] { return value; },
                .Set = [&value](const QString& text) { value = text; }};
    }
    static DebugRow Number(const QString& name, int32_t& value) { // a text that is no number changes nothing
        return {.Name = name,
                .Control = "digits",
                .Get = [&value] { return QString::number(value); },
                .Set =
                    [&value](const QString& text) {
                        bool isNumber = false;
                        const int32_t number = text.toInt(&isNumber);
                        value = isNumber ? number : value;
                    }};
    }
    static DebugRow Digits(const QString& name, QString& value) { // may be empty
        DebugRow row = Text(name, value);
        row.Control = "digits";
        row.Set = [&value](const QString& text) {
            if (std::ranges::all_of(text, [](QChar letter) { return letter.isDigit(); }))
                value = text;
        };
        return row;
    }
    template <class Enum> static DebugRow Choice(const QString& name, Enum& value) {
        DebugRow row{.Name = name,
                     .Control = "choice",
                     .Get = [&value] { return NameOf(value); },
                     .Set = [&value](const QString& text) { value = ValueNamed<Enum>(text).value_or(value); }};
        row.Choices = NamesOf<Enum>();
        return row;
    }

    template <class Enum> static QStringList NamesOf() {
        QStringList names;
        for (const EnumName& each : EnumNames(Enum()))
            names += NameOf(static_cast<Enum>(each.value));
        return names;
    }
};

struct DebugPage {
    QString Name;
    std::vector<DebugRow> Rows;
    // The title of something that the page shows outside of it. Then the console moves to the lower edge.
    std::function<QString()> StandsAside = [] { return QString(); };
};
