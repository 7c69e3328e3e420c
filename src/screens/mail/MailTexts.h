#pragma once

#include "game/Client.h"

// What the parts of the mailbox share.
struct MailTexts {
    static QString AgeOf(std::chrono::seconds age); // "4 min"
    static void Track(const Client& client, const char* kingdom, const char* phylum, const QString& name = {});
};
