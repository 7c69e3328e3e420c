#pragma once

#include "game/Client.h"
#include "game/social/SocialModels.h"

// What a player can be reported for. Illegal content has its own list and goes its own way, so the numbers of the two
// overlap.
struct ReportCategory {
    int32_t Id = 0;
    const char* Text = "";
    bool IsDsa = false;
    bool IsEmailMandatory = false;

    static std::vector<ReportCategory> Of(const UserProfileViewOptions& options);
};

// A report as the player has filled it in.
struct ReportLetter {
    std::vector<ReportCategory> Categories;
    QString Text;
    QString Email;

    const char* Fault() const; // the text that says what is missing, or null
    bool NeedsEmail() const;
};

// Sends a report to where it belongs.
class ReportService {
public:
    explicit ReportService(Client& client) : _client(client) {}

    // True if all of it was accepted. What the service has refused can be sent again without the rest.
    Task<bool> Send(ReportLetter letter, QString userId, QString chatLogs, QString messageId);

private:
    Task<bool> SendDsa(ReportLetter letter, QString messageId);
    Task<bool> SendRegular(ReportLetter letter, ReportCategory category, QString userId, QString chatLogs);

    Client& _client;
    std::vector<std::string_view> _accepted; // categories of a report of which others were refused, by their texts

public:
    Lifetime lifetime;
};
