#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/foundation/web/EventRecords.h"
#include "screens/campaigns/Offer.h"
#include "screens/doors/StoreProductRow.h"

// The texts of an offer. A single product fills the sheet, several products are cards.
struct OfferSheet {
    Q_GADGET
    Q_PROPERTY(QString name MEMBER Name) // the player's name, if the offer is for this player alone
    Q_PROPERTY(QString title MEMBER Title)
    Q_PROPERTY(QString art MEMBER Art)
    Q_PROPERTY(QString info MEMBER Info)
    Q_PROPERTY(QString farewell MEMBER Farewell) // said when the player wants to leave; mostly empty
    Q_PROPERTY(QString product MEMBER Product)   // its id; empty if there are several
    Q_PROPERTY(QString currency MEMBER Currency)
    Q_PROPERTY(QString usual MEMBER Usual) // the amount without this offer, if that is less
    Q_PROPERTY(QString amount MEMBER Amount)
    Q_PROPERTY(QString tickets MEMBER Tickets) // that come as a gift
    Q_PROPERTY(QString badge MEMBER Badge)     // on the picture; empty without a discount
    Q_PROPERTY(QString discount MEMBER Discount)
    Q_PROPERTY(QString duration MEMBER Duration) // how long the purchase is valid
    Q_PROPERTY(QString oldPrice MEMBER OldPrice)
    Q_PROPERTY(QString price MEMBER Price)

public:
    QString Name;
    QString Title;
    QString Art;
    QString Info;
    QString Farewell;
    QString Product;
    QString Currency = "ui/icons/chip";
    QString Usual;
    QString Amount;
    QString Tickets;
    QString Badge;
    QString Discount;
    QString Duration;
    QString OldPrice;
    QString Price;

    bool operator==(const OfferSheet&) const = default;
};

// What an offer's sheet is made from.
struct OfferFacts {
    const OfferKind& Kind;
    QString Title;
    QString Art;
    std::vector<ProductItem> Products;
    QString Currency; // of the player
    QString Player;
    DailyBonusOfferInfo Bonus; // if the offer is a multiplier for the daily bonus

    OfferSheet Sheet() const;
    std::vector<StoreProductRow> Cards() const; // empty if the sheet shows a single product

private:
    void Describe(const ProductItem& product, OfferSheet& sheet) const;
    QString Info() const;
};

class OfferView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(OfferSheet sheet MEMBER _sheet NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* cards READ Cards CONSTANT)
    Q_PROPERTY(QString timeLeft MEMBER _timeLeft NOTIFY timeChanged)
    Q_PROPERTY(bool isPaying MEMBER _isPaying NOTIFY stepChanged)
    Q_PROPERTY(bool saysFarewell MEMBER _saysFarewell NOTIFY stepChanged)
    Q_PROPERTY(QString extras MEMBER _extras NOTIFY stepChanged) // in the gift box; empty until the purchase is paid
    Q_PROPERTY(QString total MEMBER _total NOTIFY stepChanged)

public:
    void Show(const OfferFacts& facts);
    void ShowSample(OfferType type);
    void SetTimeLeft(const QString& rest);
    void SetPaying(bool isPaying);
    void SayFarewell();
    Task<void> OpenGift(int64_t bought, int64_t extras);
    QAbstractItemModel* Cards() { return &_cards; }

Q_SIGNALS:
    void changed();
    void timeChanged();
    void stepChanged();
    void buyPressed(const QString& product);
    void collectPressed();

private:
    OfferSheet _sheet;
    RecordList<StoreProductRow> _cards;
    QString _timeLeft;
    bool _isPaying = false;
    bool _saysFarewell = false;
    QString _extras;
    QString _total;
};

class OfferPopup : public ControllerOf<OfferView> {
public:
    OfferPopup(Client& client, Offer& offer) : _client(client), _offer(offer) {}

    PanelName Panel() const override { return PanelName::AutoCampaignView; }
    static PanelRow Row();

    void ShowPrices() {
        if (view)
            Fill();
    }
    bool IsCollected() const { return _isCollected; } // false if the player has left without collecting

private:
    void OnViewLoaded() override;
    bool OnBack() override;
    void RefreshLocalizedItemsOnView() override { Fill(); }
    void Fill();
    Task<void> Buy(QString id);
    void Collect();

    Client& _client;
    Offer& _offer;
    Timer _second;
    bool _isPaying = false;
    bool _isCollected = false;
    bool _hasSaidFarewell = false;
};
