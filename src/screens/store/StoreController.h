#pragma once

#include "engine/navigation/Controller.h"
#include "game/foundation/web/BonusRecords.h"
#include "game/store/TapjoyManager.h"
#include "screens/doors/StoreVisit.h"
#include "screens/store/StoreSales.h"
#include "screens/store/StoreView.h"

// The store, above any other screen. A purchase closes it, and then the chips fly; after anything else it stays open. A
// purchase is completed even if the store has to close meanwhile.
class StoreController : public Popup<StoreView> {
public:
    StoreController(Client& client, StoreSales& sales, StoreVisit visit);

    PanelName Panel() const override { return PanelName::StorePanel; }
    static PanelRow Row();

    StoreResult Result() const { return {_state, *_landed}; } // valid once the store has closed

private:
    void OnViewLoaded() override;
    void OnViewUnloaded() override { view = nullptr; }
    void OnClosed() override;
    bool OnBack() override;
    void OnApplicationPause(bool isPaused) override;
    void RefreshLocalizedItemsOnView() override;

    void ListenToView();
    void ListenToGame();
    void FillProducts();
    void ShowTabs();
    void OpenTab(StoreSection section);
    void ShowSection();
    void ShowProducts(PlacementType offers);
    void ShowBrand();
    void ShowBalances();
    Task<void> ShowVip();
    void Tick();
    void AskAgain();

    bool IsAtTable() const { return _visit.From == StoreOrigin::Game || _visit.From == StoreOrigin::InGameChat; }
    Task<void> WaitForPayment();
    void Buy(const ProductItem& product, const QString& reason);
    void BuyFromCard(const QString& productId);
    void OnSold(const ProductItem& product, const PurchaseEnd& end);
    void EndWith(std::vector<BalanceChange> changes);
    void ClosePrompt();

    void GetPackage();
    Task<bool> Finish(Task<bool> exchange);
    Task<void> TryPackage();
    Task<void> ConvertToPackage();

    const PartnerChannel* Brand() const;
    Task<void> SendCode(QString code);
    Task<void> OpenOffers();
    Task<void> OpenVipCenter();

    AnalyticsEvent ClickEvent(const QString& phylum) const;
    void TrackView() const;
    void TrackPrompt(const char* kingdom) const;
    void TrackPackage() const;

    Client& _client;
    StoreSales& _sales;
    const StoreVisit _visit;
    StoreSection _section;
    PurchaseState _state = PurchaseState::None;
    std::vector<ProductItem> _chips; // kept from the opening on, so that no card changes under the player's finger
    std::vector<ProductItem> _tickets;
    bool _areProductsKnown = false;
    std::optional<std::vector<BalanceChange>> _changes; // fly after the store has closed
    std::optional<AnalyticsEvent> _lastReport;
    std::optional<Task<void>> _landed;
    Timer _second;
    Timer _question;
};
