#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

NAMED_ENUM(Answer, Closed, Main, Other)

// What a popup asks. Without a second answer it only tells.
struct Question {
    QString title;
    QString message;
    QString mainAnswer;
    QString otherAnswer;
    QString sealColor = "plum";
    QString symbol = "help";        // of Symbols
    bool canBeClosed = true;        // without an answer
    bool staysWhenAnswered = false; // whoever asked closes it
    bool offersHelp = false;        // the main answer leads to the support
    bool closesWithBackKey = false; // the player has opened it himself, or it is an offer: no answer is needed
    QString otherKind = "red";      // of the second answer's button; red leaves or refuses

    static Question Error(const QString& message, bool offersHelp = false);
    static Question Success(const QString& message);
    static Question News(const QString& message); // neither good nor his fault
};
