#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"
#include "game/player/VipService.h"
#include "screens/store/StoreRows.h"

// Chips, tickets, the Social Pack and the codes of brands, one tab for each.
class StoreView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* tabs READ Tabs CONSTANT)
    Q_PROPERTY(int section READ Section NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* products READ Products CONSTANT) // chips or tickets
    Q_PROPERTY(bool isWaiting MEMBER _isWaiting NOTIFY changed)     // the products have not been loaded
    Q_PROPERTY(bool isBusy MEMBER _isBusy NOTIFY changed)           // during a purchase no button can be pressed
    Q_PROPERTY(QString chips MEMBER _chips NOTIFY changed)
    Q_PROPERTY(QString tickets MEMBER _tickets NOTIFY changed)
    Q_PROPERTY(int vipGrade MEMBER _vipGrade NOTIFY changed) // from 1; 0 while it is unknown
    Q_PROPERTY(QString vipName MEMBER _vipName NOTIFY changed)
    Q_PROPERTY(bool hasVipExtras MEMBER _hasVipExtras NOTIFY changed) // false during a sale
    Q_PROPERTY(bool hasOffers MEMBER _hasOffers NOTIFY changed)
    Q_PROPERTY(bool areOffersOpen MEMBER _areOffersOpen NOTIFY changed)
    Q_PROPERTY(QString offersBadge MEMBER _offersBadge NOTIFY changed)
    Q_PROPERTY(PackageSheet socialPackage MEMBER _package NOTIFY changed)
    Q_PROPERTY(QStringList countdown MEMBER _countdown NOTIFY countdownChanged)
    Q_PROPERTY(QString brandText MEMBER _brandText NOTIFY changed) // with tags around the amount
    Q_PROPERTY(bool hasBrandLink MEMBER _hasBrandLink NOTIFY changed)
    Q_PROPERTY(QString promptedProduct MEMBER _promptedProduct NOTIFY changed) // to which the hostess points

public:
    QAbstractItemModel* Tabs() { return &_tabs; }
    QAbstractItemModel* Products() { return &_products; }
    int Section() const { return static_cast<int>(_section); }

    struct Offers {
        bool IsAvailable = false;
        bool IsOpen = false;
        QString Badge;
    };

    void SetTabs(std::vector<StoreTabRow> tabs);
    void ShowProducts(StoreSection section, std::optional<std::vector<StoreProductRow>> products, bool hasVipExtras,
                      const Offers& offers);
    void ShowPackage(const PackageSheet& package);
    void ShowBrand(StoreSection section, const QString& text, bool hasLink);
    void SetCountdown(const QStringList& countdown);
    void SetBalances(int64_t chips, int64_t tickets);
    void SetVipProgress(const VipModel& model);
    void SetBusy(bool isBusy);
    bool IsBusy() const { return _isBusy; }
    void Prompt(const QString& productId); // an empty id ends it
    const QString& PromptedProduct() const { return _promptedProduct; }

    Q_INVOKABLE void openTab(int section) { Q_EMIT tabPressed(static_cast<StoreSection>(section)); }

Q_SIGNALS:
    void changed();
    void countdownChanged();
    void vipChanged(double points, double required);

    void tabPressed(StoreSection value);
    void productPressed(const QString& id);
    void packagePressed();
    void codeSent(const QString& code);
    void linkPressed();
    void offersPressed();
    void vipPressed();
    void promptClosed();

private:
    RecordList<StoreTabRow> _tabs;
    StoreSection _section = StoreSection::Chips;
    RecordList<StoreProductRow> _products;
    bool _isWaiting = false;
    bool _isBusy = false;
    QString _chips;
    QString _tickets;
    int _vipGrade = 0;
    QString _vipName;
    bool _hasVipExtras = true;
    bool _hasOffers = false;
    bool _areOffersOpen = false;
    QString _offersBadge;
    PackageSheet _package;
    QStringList _countdown{"00", "00", "00", "00"};
    QString _brandText;
    bool _hasBrandLink = false;
    QString _promptedProduct;
};
