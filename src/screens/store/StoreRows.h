#pragma once

#include "game/foundation/web/EventRecords.h"
#include "screens/doors/StoreProductRow.h"
#include "screens/doors/StoreVisit.h"

#include <QObject>

class CurrentUser;
class SocialPackageManager;

struct StoreTabRow {
    StoreSection Section = StoreSection::Chips;
    QString Title;

    FIELDS(Section, Title)
};

// The texts about the Social Pack.
struct PackageSheet {
    Q_GADGET
    Q_PROPERTY(QString title MEMBER Title)
    Q_PROPERTY(QString boost MEMBER Boost)
    Q_PROPERTY(QString gift MEMBER Gift)
    Q_PROPERTY(QString giftDescription MEMBER GiftDescription)
    Q_PROPERTY(QString giftPicture MEMBER GiftPicture)
    Q_PROPERTY(bool isActive MEMBER IsActive)
    Q_PROPERTY(QString countdownTitle MEMBER CountdownTitle)
    Q_PROPERTY(QString price MEMBER Price)
    Q_PROPERTY(bool canBuy MEMBER CanBuy)

public:
    QString Title;
    QString Boost;
    QString Gift;
    QString GiftDescription;
    QString GiftPicture = "ui/icons/chip";
    bool IsActive = false; // the player has it, until its time ends
    QString CountdownTitle;
    QString Price; // on the button
    bool CanBuy = false;

    bool operator==(const PackageSheet&) const = default;

    static PackageSheet Of(const SocialPackageManager& package, const std::optional<ProductItem>& product,
                           const QString& currency);
    // Texts for days, hours, minutes and seconds.
    static QStringList Countdown(std::chrono::milliseconds rest);

private:
    void SetGift(SocialPackageConvertType type, int64_t amount);
};
