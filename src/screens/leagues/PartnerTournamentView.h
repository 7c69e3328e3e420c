#pragma once

#include "engine/panels/Panels.h"
#include "game/foundation/web/BonusRecords.h"

// A tournament with a partner. All texts come from the service.
class PartnerTournamentView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed) // may be empty
    Q_PROPERTY(QString message MEMBER _message NOTIFY changed)
    Q_PROPERTY(QString linkTitle MEMBER _linkTitle NOTIFY changed)
    Q_PROPERTY(QString link MEMBER _link NOTIFY changed)     // text of its button; empty for none
    Q_PROPERTY(QString action MEMBER _action NOTIFY changed) // empty for none

public:
    void Configure(const HuaweiTournamentPopupDataResponse& content);
    static PanelRow Row();

Q_SIGNALS:
    void changed();
    void linkPressed();
    void actionPressed();

private:
    QString _title;
    QString _message;
    QString _linkTitle;
    QString _link;
    QString _action;
};
