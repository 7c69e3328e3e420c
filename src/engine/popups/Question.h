#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

NAMED_ENUM(Answer, Closed, Main, Other)

// What a popup asks. Without a second answer it is only a message.
struct Question {
    QString title;
    QString message;
    QString mainAnswer;
    QString otherAnswer;
    QString sealColor = "plum";
    QString symbol = "help";        // a name in Symbols
    bool canBeClosed = true;        // without an answer
    bool staysWhenAnswered = false; // whoever asked closes the popup
    bool offersHelp = false;        // the main answer opens a letter to support
    bool closesWithBackKey = false; // for offers and what the player has opened: no answer is needed
    QString otherKind = "red";      // colour of the second answer's button; red leaves or refuses

    static Question Error(const QString& message, bool offersHelp = false);
    static Question Success(const QString& message);
    static Question News(const QString& message); // neither good nor the player's fault
};
