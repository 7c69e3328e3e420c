#pragma once

#include "screens/mail/GameInvites.h"
#include "screens/mail/Inbox.h"

// What the game remembers of the mailbox while it is closed.
struct MailboxMemory {
    MailboxUnreadMessageCountUpdatedResponse unread;
    Event<> changed;
    std::chrono::seconds invitationsInterval{3};
};

class MailboxController : public ControllerOf<MailboxView> {
public:
    MailboxController(Client& client, MailboxMemory& memory, MailboxVisit visit)
        : _client(client),
          _memory(memory),
          _visit(std::move(visit)) {}

    PanelName Panel() const override { return PanelName::MailboxView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnViewUnloaded() override;
    bool OnBack() override;
    void RefreshLocalizedItemsOnView() override;

    Task<void> OpenTab(EMailboxSection section, bool isFirst = false);
    Task<void> ReportPress();
    void ShowUnread();
    void ShowNotifications(EMailboxSection section, bool isOn);
    void SwitchNotifications(bool isOn);
    void OfferPack();

    Client& _client;
    MailboxMemory& _memory;
    const MailboxVisit _visit;
    EMailboxSection _section = EMailboxSection::Inbox;
    int _openings = 0; // number of opened tabs: an older one that loads late is ignored
    std::unique_ptr<Inbox> _inbox;
    std::unique_ptr<GameInvites> _invites;
};
