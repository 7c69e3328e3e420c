#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/messages/TableMessages.h"
#include "game/table/Table.h"

// A moderator's action against a player.
struct Sanction {
    QString Title;
    int32_t Status = 0;
    int32_t Reason = 0;

    FIELDS(Title, Status, Reason)
};

class AdminView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString name MEMBER _name NOTIFY changed)
    Q_PROPERTY(QString userId MEMBER _userId NOTIFY changed)
    Q_PROPERTY(QString counter MEMBER _counter NOTIFY changed)
    Q_PROPERTY(QStringList tiles MEMBER _tiles NOTIFY changed) // a face for each place of the rack, or nothing
    Q_PROPERTY(QAbstractItemModel* sanctions READ Sanctions CONSTANT)

public:
    QAbstractItemModel* Sanctions() { return &_sanctions; }
    void SetUserInfo(const QString& userId, const QString& name);
    void SetTiles(const std::vector<int32_t>& tileIds, const ModeRules& rules, int32_t indicator, int32_t counterValue);

    Q_INVOKABLE void punish(int index) { Q_EMIT sanctionPressed(_sanctions.Rows().at(static_cast<size_t>(index))); }
    Q_INVOKABLE void copyUserId() const;

Q_SIGNALS:
    void sanctionPressed(Sanction value);
    void changed();

private:
    QString _name;
    QString _userId;
    QString _counter;
    QStringList _tiles;
    RecordList<Sanction> _sanctions;
};

// Shows a player's hand to a moderator. The server decides who may see it.
class AdminTools : public Popup<AdminView> {
public:
    AdminTools(Client& client, const Table& table, Player player)
        : _client(client),
          _rules(table.GetRules()),
          _indicator(table.GetIndicator()),
          _player(std::move(player)) {}

    PanelName Panel() const override { return PanelName::AdminView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;

    Client& _client;
    const ModeRules& _rules;
    int32_t _indicator;
    Player _player;
};
