#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/foundation/web/LoginRecords.h"

struct AccountRow {
    QString Name;
    QString Chips;
    int32_t Level = 0;

    FIELDS(Name, Chips, Level)
};

class AccountSelectView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* accounts READ Accounts CONSTANT)

public:
    QAbstractItemModel* Accounts() { return &_accounts; }
    void SetGuestUsers(const std::vector<ExistingGuestUser>& users);

Q_SIGNALS:
    void accountPressed(int account);

private:
    RecordList<AccountRow> _accounts;
};

// A guest whom the platform's games service knows under another account, too, chooses the account to go on with.
class AccountSelectPopup : public ControllerOf<AccountSelectView> {
public:
    explicit AccountSelectPopup(std::vector<ExistingGuestUser> users) : _users(std::move(users)) {}

    PanelName Panel() const override { return PanelName::LinkIdentitySelectAccountPopup; }
    Task<QString> GetChoice() const { return _choice.GetTask(); } // the device id of the chosen account
    static PanelRow Row();

private:
    void OnViewLoaded() override;

    std::vector<ExistingGuestUser> _users;
    TaskSource<QString> _choice;
};
