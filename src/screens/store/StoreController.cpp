#include "screens/store/StoreController.h"

#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/WebPage.h"
#include "game/connection/GameService.h"
#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "game/foundation/util/Formats.h"
#include "game/messages/TurnMessages.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/SocialPackageManager.h"
#include "game/store/PartnerCampaignManager.h"
#include "game/store/ProductInventory.h"
#include "screens/doors/Links.h"
#include "screens/doors/VipCenterVisit.h"
#include "screens/hud/HudController.h"

#include <QRegularExpression>

namespace {

constexpr auto askAgain = 5s;

// Reports name each place in two ways: in clicks and in views.
struct OriginNames {
    const char* Click;
    const char* View;
};
OriginNames NamesOf(StoreOrigin origin) {
    static constexpr std::array<OriginNames, EnumNames(StoreOrigin()).size()> names{{
        {"main", "main"},
        {"", "risky_101"},
        {"", "risky_51"},
        {"tournament", "tournament"},
        {"lobby", "lobby"},
        {"not_enough", "not_enough"},
        {"game", "game"},
        {"friends_popup", "game"},
        {"inbox", "game"},
        {"in_game_chat", "game"},
        {"create_social_table", "game"},
        {"create_voice_basic_table", "game"},
        {"spin_wheel", "game"},
        {"express", "express_101"},
        {"fortune_teller", "fortune_teller"},
        {"fortune_teller_spin_wheel", "fortune_teller_spin_wheel"},
    }};
    return names.at(static_cast<size_t>(origin));
}

const char* KingdomOf(StoreSection section) {
    static constexpr std::array<const char*, EnumNames(StoreSection()).size()> kingdoms{
        "shop", "buy_ticket", "social_package", "pepsi_yedigun", "vodafone", "fritolay", "milliyet"};
    return kingdoms.at(static_cast<size_t>(section));
}

struct BrandTab {
    PartnerType Brand;
    StoreSection Section;
    const char* Text; // nullptr: the brand has none
};
constexpr std::array brandTabs{BrandTab{PartnerType::Pepsi, StoreSection::Pepsi, "fixed_partner_pepsi"},
                               BrandTab{PartnerType::Vodafone, StoreSection::Vodafone, nullptr},
                               BrandTab{PartnerType::FritoLay, StoreSection::FritoLay, "fixed_partner_fritolay"},
                               BrandTab{PartnerType::Gillette, StoreSection::Gillette, "fixed_partner_gillette"}};

const BrandTab* BrandTabOf(StoreSection section) {
    const auto found = std::ranges::find(brandTabs, section, &BrandTab::Section);
    return found == brandTabs.end() ? nullptr : &*found;
}

// The colour tags in these texts are not those that Qt knows.
QString WithQtMarks(QString text) {
    static const QRegularExpression color("<(color=)?#[0-9A-Fa-f]{6}>");
    return text.replace(color, "<font color=\"#A85C17\">").replace("</color>", "</font>");
}

bool IsOfCurrency(StoreSection section) { return section == StoreSection::Chips || section == StoreSection::Tickets; }

PlacementType OffersOf(StoreSection section) {
    return section == StoreSection::Tickets ? PlacementType::TicketOfferwall : PlacementType::ChipOfferWall;
}

CurrencyType CurrencyOf(SocialPackageConvertType type) {
    return type == SocialPackageConvertType::chip ? CurrencyType::Chip : CurrencyType::Ticket;
}

} // namespace

StoreController::StoreController(Client& client, StoreSales& sales, StoreVisit visit)
    : _client(client),
      _sales(sales),
      _visit(std::move(visit)),
      _section(_visit.Section) {}

PanelRow StoreController::Row() {
    return {PanelName::StorePanel, QUrl("qrc:/qt/qml/Okey/Store/StorePanel.qml"), {Layer::UI, 7}, [](PanelView& panel) {
                auto& view = *qobject_cast<StoreView*>(&panel);
                std::vector<StoreProductRow> rows;
                const std::array pictures{"1-handful", "2-two-stacks", "3-three-stacks", "4-sack",
                                          "5-tray",    "6-chest",      "7-great-chest",  "8-treasure-room"};
                int64_t amount = 20'000;
                for (const char* picture : pictures) {
                    rows.push_back({.Product = picture,
                                    .Art = QString("store/chips-") + picture,
                                    .Usual = Formats::DecimalFormat(amount),
                                    .Amount = Formats::DecimalFormat(amount * 6 / 5),
                                    .Better = "vip",
                                    .Points = '+' + Formats::ChipFormat(amount / 2'000),
                                    .Price = "₺" + QString::number(amount / 1'000) + ",99",
                                    .IsFavourite = rows.size() == 3});
                    amount = amount * 5 / 2;
                }
                view.SetTabs({{StoreSection::Chips, Localization::Localized("ui_store_tab_chips")},
                              {StoreSection::Tickets, Localization::Localized("ui_store_tab_tickets")},
                              {StoreSection::SocialPackage, Localization::Localized("ui_store_tab_social")}});
                view.ShowProducts(StoreSection::Chips, rows, true,
                                  {true, true, Localization::Localized("tapjoy_promo_popup_button_text", {"2"})});
                view.SetBalances(128'450, 14);
                view.SetVipProgress({VipUserModel{5'600, "platinum"},
                                     std::vector<VipLevelModel>{{.level_name = "platinum", .max_point = 14'999}}});
            }};
}

// --- What the store shows

void StoreController::OnViewLoaded() {
    ListenToView();
    ListenToGame();
    FillProducts();
    ShowTabs();
    ShowBalances();
    ShowVip();
    OpenTab(_section);
    _second.EachSecond([this] { Tick(); });
    _question.Repeat(askAgain, [this] { AskAgain(); });
    if (IsAtTable() && PurchaseDoor::Instance().IsBuying())
        WaitForPayment();
    Links::Instance().storeTurned.Subscribe(view->lifetime, [this](StoreSection section) { OpenTab(section); });
}

void StoreController::ListenToView() {
    On(&StoreView::tabPressed, [this](StoreSection section) {
        if (section != _section)
            OpenTab(section);
    });
    On(&StoreView::productPressed, [this](const QString& id) { BuyFromCard(id); });
    On(&StoreView::packagePressed, [this] { GetPackage(); });
    On(&StoreView::codeSent, [this](const QString& code) { SendCode(code.trimmed()); }); // keyboards add spaces
    On(&StoreView::linkPressed, [this] {
        if (const PartnerChannel* brand = Brand())
            WebPage::Open(brand->redirect_url);
    });
    On(&StoreView::offersPressed, [this] { OpenOffers(); });
    On(&StoreView::vipPressed, [this] { OpenVipCenter(); });
    On(&StoreView::promptClosed, [this] {
        TrackPrompt("close");
        ClosePrompt();
    });
}

void StoreController::ListenToGame() {
    const Lifetime& shown = view->lifetime;
    _client.products.OnProductsAreUpdated.Subscribe(shown, [this] {
        if (!_areProductsKnown || _section == StoreSection::SocialPackage) {
            FillProducts();
            ShowSection();
        }
    });
    for (Event<>* change : {&_client.package.OnReadyEvent, &_client.package.OnExpiredEvent}) {
        change->Subscribe(shown, [this] {
            if (_section == StoreSection::SocialPackage)
                ShowSection();
        });
    }
    _client.partners.OnPartnerStatusesUpdated.Subscribe(shown, [this] { ShowTabs(); });
    _client.vip.OnUserProgress.Subscribe(shown, [this](const VipModel& model, bool, const VipProgressData&,
                                                       const VipProgressData&) { view->SetVipProgress(model); });
    PurchaseDoor::Instance().vipPointsChanged.Subscribe(shown, [this] { ShowVip(); });
    HudController::Instance()->OnUserInfoUpdatedAction.Subscribe(shown, [this] { ShowBalances(); });
    _client.game.On<ThrowTileResponse>(shown, [this](const ThrowTileResponse& thrown) {
        if (thrown.NextPlayerId == _client.user.UserId) // the player may sit at a table behind the store
            InfoBar::Instance().TriggerMessage(Localization::Localized("your_turn_alert"));
    });
}

void StoreController::RefreshLocalizedItemsOnView() {
    _client.partners.CheckPartnerCampaign(); // some brands run in one language only
    ShowTabs();
    ShowSection();
    ShowBalances();
    ShowVip();
}

void StoreController::FillProducts() {
    if (_areProductsKnown || !_client.products.ProductsLoaded())
        return;
    _areProductsKnown = true;
    _chips = _client.products.DefaultProducts();
    _tickets = _client.products.TicketProducts();
}

// The tab of the fourth brand is only shown beside the first or the third.
void StoreController::ShowTabs() {
    const auto runs = [this](PartnerType brand) { return _client.partners.Find(brand) != nullptr; };
    std::vector<StoreTabRow> tabs{{StoreSection::Chips, Localization::Localized("ui_store_tab_chips")},
                                  {StoreSection::Tickets, Localization::Localized("ui_store_tab_tickets")},
                                  {StoreSection::SocialPackage, Localization::Localized("ui_store_tab_social")}};
    for (const BrandTab& tab : brandTabs) {
        const bool isAlone =
            tab.Brand == PartnerType::Gillette && !runs(PartnerType::Pepsi) && !runs(PartnerType::FritoLay);
        if (runs(tab.Brand) && !isAlone)
            tabs.push_back({tab.Section, _client.partners.Find(tab.Brand)->name});
    }
    const bool isGone = std::ranges::find(tabs, _section, &StoreTabRow::Section) == tabs.end();
    view->SetTabs(std::move(tabs));
    if (isGone)
        OpenTab(StoreSection::Chips);
}

void StoreController::OpenTab(StoreSection section) {
    _section = section;
    ClosePrompt();
    ShowSection();
    TrackView();
    if (IsOfCurrency(section))
        _client.tapjoy.SendOfferWallSeenEvent(OffersOf(section));
    else if (section == StoreSection::SocialPackage)
        _client.package.AskIfUnknown();
}

void StoreController::ShowSection() {
    if (IsOfCurrency(_section))
        ShowProducts(OffersOf(_section));
    else if (_section == StoreSection::SocialPackage)
        view->ShowPackage(
            PackageSheet::Of(_client.package, _client.products.GetSocialPackageProductItem(), _client.user.Currency));
    else
        ShowBrand();
    Tick();
}

void StoreController::ShowProducts(PlacementType offers) {
    const TapjoyManager& tapjoy = _client.tapjoy;
    const bool areChips = _section == StoreSection::Chips;
    const bool isSale = areChips && std::ranges::any_of(_chips, [](const ProductItem& product) {
                            return product.AmountBeforeCampaign().has_value();
                        });
    std::optional<std::vector<StoreProductRow>> rows;
    if (_areProductsKnown)
        rows = areChips ? StoreProductRow::OfChips(_chips, _client.user.Currency)
                        : StoreProductRow::OfTickets(_tickets, _client.user.Currency);
    const int32_t multiplier = tapjoy.PromoMultiplier(offers);
    view->ShowProducts(_section, rows, !isSale,
                       {tapjoy.Status().is_service_available, tapjoy.IsOfferwallAvailable(offers),
                        multiplier > 1
                            ? Localization::Localized("tapjoy_promo_popup_button_text", {QString::number(multiplier)})
                            : ""});
}

const PartnerChannel* StoreController::Brand() const {
    const BrandTab* tab = BrandTabOf(_section);
    return tab ? _client.partners.Find(tab->Brand) : nullptr;
}

void StoreController::ShowBrand() {
    const PartnerChannel* brand = Brand();
    const char* const text = BrandTabOf(_section)->Text;
    if (brand)
        view->ShowBrand(_section,
                        text ? WithQtMarks(Localization::Localized(text, {Formats::ChipFormat(brand->amount)})) : "",
                        !brand->redirect_url.isEmpty());
}

void StoreController::ShowBalances() { view->SetBalances(_client.user.Chips, _client.user.Tickets); }

Task<void> StoreController::ShowVip() {
    const VipModel model = co_await _client.vip.GetVipModel();
    if (view)
        view->SetVipProgress(model);
}

void StoreController::Tick() {
    if (view && _section == StoreSection::SocialPackage)
        view->SetCountdown(PackageSheet::Countdown(_client.package.RemainingTime()));
}

// For answers that were missing because the service was away.
void StoreController::AskAgain() {
    if (!_client.products.ProductsLoaded())
        _client.products.SyncProductsAndCampaigns();
    if (_section == StoreSection::SocialPackage)
        _client.package.AskIfUnknown();
}

// --- Buying

// One payment after the other. During the player's turn at a table no star covers the store for it.
Task<void> StoreController::WaitForPayment() {
    view->SetBusy(true);
    while (PurchaseDoor::Instance().IsBuying())
        co_await NextFrame();
    if (view)
        view->SetBusy(false);
}

void StoreController::BuyFromCard(const QString& productId) {
    for (const auto* products : {&_chips, &_tickets}) {
        const auto found = std::ranges::find(*products, productId, &ProductItem::id);
        if (found != products->end())
            return Buy(ProductItem(*found), _visit.Reason);
    }
}

// Each purchase has a report of its own, with the place from which the player came.
void StoreController::Buy(const ProductItem& product, const QString& reason) {
    if (PurchaseDoor::Instance().IsBuying()) {
        PurchaseDoor::Instance().WaitForEnd();
        return;
    }
    Logger::Info("[StoreController] Product Clicked: " + product.id);
    AnalyticsEvent event{.Kingdom = _visit.Location, .Phylum = _visit.Context, .Class = reason};
    if (!view->PromptedProduct().isEmpty()) {
        event.Class = "purchase_retargeting";
        TrackPrompt("click");
    }
    Analytics::Track(ClickEvent(product.id));
    view->SetBusy(true);
    _sales.Sell(product, event, IsAtTable(), [this, product, self = weak_from_this()](const PurchaseEnd& end) {
        const auto open = self.lock();
        if (!open || !view || IsClosing())
            return false;
        OnSold(product, end);
        return true;
    });
}

void StoreController::OnSold(const ProductItem& product, const PurchaseEnd& end) {
    if (end.IsBought())
        return EndWith({StoreSales::ChangeOf(product)});
    view->SetBusy(false);
    _state = end.IsCancelled() ? PurchaseState::Cancelled : PurchaseState::Failed;
    if (!end.IsCancelled())
        return ClosePrompt();
    if (!IsOfCurrency(_section) || IsAtTable() || !view->PromptedProduct().isEmpty())
        return;
    view->Prompt(product.id);
    TrackPrompt("see");
}

// The store closes first, so that the player sees the balances grow.
void StoreController::EndWith(std::vector<BalanceChange> changes) {
    _state = PurchaseState::Success;
    _changes = std::move(changes);
    Close();
}

void StoreController::ClosePrompt() { view->Prompt(""); }

void StoreController::OnClosed() {
    _second.Cancel();
    _question.Cancel();
    TaskSource<void> nothingToCome;
    if (_state != PurchaseState::None)
        nothingToCome.Set();
    _landed = _changes ? HudController::Instance()->LandGoods(*_changes) : nothingToCome.GetTask();
    if (_lastReport)
        Analytics::Track(*_lastReport);
}

bool StoreController::OnBack() {
    if (view->IsBusy() && !IsAtTable())
        return true; // the platform's payment sheet is in front
    if (!view->PromptedProduct().isEmpty())
        Q_EMIT view->promptClosed();
    else
        Close();
    return true;
}

void StoreController::OnApplicationPause(bool isPaused) {
    if (isPaused && !IsClosing())
        _state = PurchaseState::AppIsOnBackground;
}

// --- The Social Pack

void StoreController::GetPackage() {
    const SocialPackageManager& package = _client.package;
    Logger::Info("[StoreController] OnBuySocialPackagePressed PackageType is: " + NameOf(package.PackageType()));
    if (view->IsBusy())
        return;
    TrackPackage();
    const auto product = _client.products.GetSocialPackageProductItem();
    switch (package.PackageType()) {
    case SocialPackageType::trial:
        TryPackage();
        break;
    case SocialPackageType::convert:
        ConvertToPackage();
        break;
    default:
        if (product)
            Buy(*product, ""); // without a reason: its report needs none
    }
}

// False after a failure; then the player has been told.
Task<bool> StoreController::Finish(Task<bool> exchange) {
    view->SetBusy(true);
    const Undo held = HudController::HoldBalances();
    Undo loading = LoadingController::Instance().Show(0ms);
    const bool isDone = co_await exchange;
    loading = {};
    if (view)
        view->SetBusy(false);
    if (!isDone)
        co_await ShowBasicErrorPopup(Localization::Localized("default_error_message_2"), true);
    co_return isDone;
}

Task<void> StoreController::TryPackage() {
    const SocialPackageInfo info = _client.package.PackageInfo();
    if (co_await Finish(_client.package.ApplyTrial()) && info.GiftType() != SocialPackageConvertType::unknown)
        EndWith({{CurrencyOf(info.GiftType()), info.gift_amount}});
}

// With too few chips or tickets the player is led to their tab.
Task<void> StoreController::ConvertToPackage() {
    const SocialPackageInfo info = _client.package.PackageInfo();
    const CurrencyType price = CurrencyOf(info.ConvertType());
    const Balances& balances = _client.user.Unprocessed();
    const int64_t owned = price == CurrencyType::Chip ? balances.Chips : balances.Tickets;
    if (owned < info.convert_with_amount)
        co_return OpenTab(price == CurrencyType::Chip ? StoreSection::Chips : StoreSection::Tickets);
    std::vector<BalanceChange> changes{{price, -info.convert_with_amount}};
    if (info.GiftType() != SocialPackageConvertType::unknown)
        changes.push_back({CurrencyOf(info.GiftType()), info.gift_amount});
    if (co_await Finish(_client.package.ConvertCurrencyToFeature()))
        EndWith(std::move(changes));
}

// --- Codes, offers and the VIP centre

Task<void> StoreController::SendCode(QString code) {
    const PartnerChannel* brand = Brand();
    if (!brand || code.isEmpty())
        co_return;
    const PartnerChannel channel = *brand;
    Analytics::Track(ClickEvent(channel.name));
    view->SetBusy(true);
    const Undo held = HudController::HoldBalances();
    Undo loading = LoadingController::Instance().Show();
    const auto answer = co_await _client.partners.CheckCode(channel, code);
    loading = {};
    if (!view)
        co_return;
    view->SetBusy(false);
    if (!answer || !answer->Success())
        co_return co_await ShowBasicErrorPopup(
            answer && !answer->message.isEmpty() ? answer->message : Error{ErrorType::RestError}.ErrorMessage(), true);
    _lastReport = AnalyticsEvent{.Counter = "direct_sale",
                                 .Value = answer->amount,
                                 .Kingdom = "coupon",
                                 .Phylum = channel.name,
                                 .Family = code,
                                 .Genus = Analytics::GetUserInfo()};
    const bool areTickets = channel.RewardType() == PartnerRewardType::Ticket;
    EndWith({{areTickets ? CurrencyType::Ticket : CurrencyType::Chip, channel.amount}});
}

Task<void> StoreController::OpenOffers() {
    const PlacementType placement = OffersOf(_section);
    _state = PurchaseState::OfferWallOpened;
    _client.tapjoy.SendOfferWallClickEvent(placement, "eligible");
    switch (co_await _client.tapjoy.OpenOfferwall(placement)) {
    case OfferwallEnd::Dismissed:
        break;
    case OfferwallEnd::UserLevelInsufficient:
        co_return co_await ShowBasicErrorPopup(Localization::Localized(
            "offerwall_min_level_error_text", {QString::number(_client.tapjoy.Status().min_level)}));
    case OfferwallEnd::ConnectionFailure:
        co_return co_await ShowBasicErrorPopup(Localization::Localized("default_error_message_2"));
    case OfferwallEnd::ContentFailedToShow:
        co_return co_await ShowBasicErrorPopup(Localization::Localized("default_error_message_2"), true);
    }
}

Task<void> StoreController::OpenVipCenter() {
    const QString source = EventUnit().Add(NamesOf(_visit.From).Click).Add(NameOf(_section).toLower());
    const Task<void> closed = Open(VipCenterVisit{source});
    const VipModel model = co_await _client.vip.GetVipModel();
    Analytics::Track({.Counter = "vip",
                      .Attribute = BuildInfo::Version(),
                      .Kingdom = "click_button",
                      .Phylum = model.User ? model.User->level : "",
                      .Class = source,
                      .Genus = Analytics::GetUserInfo()});
    co_await closed;
}

// --- Reports

AnalyticsEvent StoreController::ClickEvent(const QString& phylum) const {
    return {.Counter = "click",
            .Kingdom = KingdomOf(_section),
            .Phylum = phylum,
            .Family = NamesOf(_visit.From).Click,
            .Genus = Analytics::GetUserInfo()};
}

void StoreController::TrackView() const {
    Analytics::Track({.Counter = "view",
                      .Kingdom = KingdomOf(_section),
                      .Phylum = NamesOf(_visit.From).View,
                      .Genus = Analytics::GetUserInfo()});
}

void StoreController::TrackPrompt(const char* kingdom) const {
    Analytics::Track({.Counter = "purchase_retargeting",
                      .Kingdom = kingdom,
                      .Phylum = view->PromptedProduct(),
                      .Family = KingdomOf(_section),
                      .Genus = Analytics::GetUserInfo()});
}

void StoreController::TrackPackage() const {
    const SocialPackageManager& package = _client.package;
    const bool isForTable =
        _visit.From == StoreOrigin::CreateSocialTable || _visit.From == StoreOrigin::CreateVoiceBasicTable;
    const int32_t count = package.PackageInfo().purchase_count;
    Analytics::Track({.Counter = "social_package",
                      .Value = _client.user.IsFacebookUser() ? 1 : 0,
                      .Kingdom = "click",
                      .Phylum = "purchase_click",
                      .Class = EventUnit().Add(count).Add(isForTable ? NamesOf(_visit.From).Click : "shop"),
                      .Family = EventUnit()
                                    .Add(package.GetAnalyticsPurchasePrice())
                                    .Add(package.GetAnalyticsPurchaseCurrency())
                                    .Add(count),
                      .Genus = Analytics::GetUserInfo()});
}
