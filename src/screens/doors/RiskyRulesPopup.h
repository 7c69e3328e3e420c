#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/lobby/RiskyMode.h"

class RiskyRulesView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString rules MEMBER _rules NOTIFY changed)           // beginning of the texts' keys
    Q_PROPERTY(QString commission MEMBER _commission NOTIFY changed) // the share of the stakes that the table keeps

public:
    void Show(const RiskyMode& mode, int32_t commissionRate);

Q_SIGNALS:
    void changed();

private:
    QString _rules = "rules_risky";
    QString _commission;
};

// The rules of Risky or 51, for the lobby and the table.
class RiskyRulesPopup : public Popup<RiskyRulesView> {
public:
    RiskyRulesPopup(Client& client, const RiskyMode& mode) : _client(client), _mode(mode) {}

    PanelName Panel() const override { return PanelName::RiskyRulesView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override { ShowRules(); }
    void RefreshLocalizedItemsOnView() override { ShowRules(); }
    void ShowRules();

    Client& _client;
    const RiskyMode& _mode;
};
