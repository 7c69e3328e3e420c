#pragma once

#include "game/Client.h"
#include "game/social/SocialModels.h"

// A reason to report a player. Illegal content has its own list and its own service, so the numbers of the two lists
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

    const char* Fault() const; // key of the text that says what is missing, or nullptr
    bool NeedsEmail() const;
};

// Sends each part of a report to the service that handles it.
class ReportService {
public:
    explicit ReportService(Client& client) : _client(client) {}

    // True if all of it was accepted. Parts that were refused can be sent again without the others.
    Task<bool> Send(ReportLetter letter, QString userId, QString chatLogs, QString messageId);

private:
    Task<bool> SendDsa(ReportLetter letter, QString messageId);
    Task<bool> SendRegular(ReportLetter letter, ReportCategory category, QString userId, QString chatLogs);

    Client& _client;
    std::vector<std::string_view> _accepted; // texts of the categories that were accepted while others were refused

public:
    Lifetime lifetime;
};
