/*
 * Plays the billing side of a phone's shop: it answers the game's billing calls from a table of
 * products and keeps the orders in the server's accounts. A call enters through a native object,
 * waits a frame and is then matched by method name; the result goes back as JSON through the
 * callback bridge. A purchase becomes a stored order, is reported with a signed receipt, and
 * blocks another sale of that product until it is consumed. The server's shop mode bends this
 * path, for instance by refusing, delaying or doubling replies.
 */
#include "standin/platform/SimulatedStore.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/payments/GooglePlayStore.h"
#include "standin/desks/StoreDesk.h"

#include <QMessageAuthenticationCode>
#include <QUuid>

namespace {

constexpr auto packageName = "okey";
constexpr double surcharge = 1.1; // on the web service's price
constexpr auto cashTime = 60s;    // until somebody has paid at a counter

QString JsonTextOf(const JsonObject& json) { return QString::fromUtf8(Json::Serialize(json)); }

JsonObject Parsed(const QString& text) { return Json::Object(text.toUtf8()); }

// The order id stands for the payment. Callers save the accounts afterwards, as nothing is written
// here.
void Pay(StoreOrder& order) { order.OrderId = "GPA." + QUuid::createUuid().toString(QUuid::WithoutBraces); }

// Google's billing object, as the platform's own language would write it.
class Billing : public NativeObject {
public:
    Billing(SimulatedStore& store, GameServer& server, PluginCallbackBridge& bridge, const QStringList& callbacks)
        : _store(store),
          _server(server),
          _bridge(bridge),
          _callbacks(callbacks) {}
    ~Billing() override { lifetime.End(); }

    // A silent shop drops the call without any reply, so the game is left waiting.
    void Call(const QString& method, const QStringList& arguments) override {
        if (_server.shop != Shop::Silent && method != "destroy")
            Answer(method, arguments);
    }

private:
    // The order matters: each value is an index into the callback names the game passed in, so
    // moving one would send replies to the wrong callback.
    enum Callback { Initialization, GetProducts, Purchase, Restore, Finish };

    // Takes its arguments by value because it goes on after the caller has returned. The wait for
    // a frame keeps replies from arriving inside the call that asked for them. Unknown methods get
    // no answer.
    Task<void> Answer(QString method, QStringList arguments) {
        co_await NextFrame();
        if (method == "startServiceConnection")
            Start();
        else if (method == "getPurchases")
            ReportAll();
        else if (method == "getProductDetailsAsync")
            TellProducts(Json::Deserialize(arguments.value(0).toUtf8()));
        else if (method == "purchase")
            Sell(Parsed(arguments.value(0)).GetString("product_id"));
        else if (method == "consumeAsync")
            Consume(Parsed(arguments.value(0)).GetString("token"));
        else if (method == "reclaim")
            Reply(Restore, {{"status", true}, {"receipts", JsonObject()}});
    }

    // The data travels as JSON text inside the outer JSON, so the receiver has to parse twice.
    void Reply(Callback callback, const JsonObject& data) {
        const QByteArray reply =
            Json::Serialize(JsonObject{{"callbackId", _callbacks.value(callback)}, {"data", JsonTextOf(data)}});
        _bridge.InvokeCallback(reply);
        // Repeats the very same bytes for any kind of reply, not just purchases, so the game must
        // cope with a receipt it has already handled.
        if (_server.shop == Shop::Twice)
            _bridge.InvokeCallback(reply);
    }

    std::vector<StoreOrder>& Orders() const { return _server.Accounts().Orders; }

    // Purchases that were still to be paid when the game ended are paid meanwhile.
    void Start() {
        for (StoreOrder& order : Orders()) {
            if (!order.IsPaid())
                Pay(order);
        }
        _server.Accounts().Save();
        Reply(Initialization, {{"status", true}});
    }

    void ReportAll() {
        // Runs over a copy, so that a change to the orders during a report can't upset the loop.
        for (const StoreOrder& order : std::vector(Orders())) {
            if (!order.IsConsumed)
                Report(order);
        }
    }

    // The signature covers this exact text, so both must come from the same string. State 1 is a
    // paid order, 2 one still to be paid.
    void Report(const StoreOrder& order) {
        const QString data = SimulatedStore::ReceiptOf(order);
        Reply(Purchase, {{"status", true},
                         {"RESULT_CODE", -1},
                         {"RESPONSE_CODE", 0},
                         {"INAPP_PURCHASE_DATA", data},
                         {"INAPP_DATA_SIGNATURE", SimulatedStore::SignatureOf(data)},
                         {"INAPP_PURCHASE_STATE", order.IsPaid() ? 1 : 2}});
    }

    void Refuse(int32_t response) { // without a purchase
        Reply(Purchase, {{"status", false}, {"RESULT_CODE", 0}, {"RESPONSE_CODE", response}});
    }

    // Ids without a product are left out, and input that isn't a list of strings gives an empty
    // list; the status is true all the same. A price of 54.99 is sent as "54990000", rounded
    // because the product of doubles may fall just short of it.
    void TellProducts(const JsonValue& ids) {
        JsonList products;
        for (const QString& id : ids.To<std::vector<QString>>().value_or(std::vector<QString>())) {
            const StoreOffer offer = SimulatedStore::OfferFor(id);
            if (!offer.ProductId.isEmpty())
                products.push_back(
                    JsonObject{{"productId", id},
                               {"title", offer.Title},
                               {"description", offer.Title},
                               {"price", offer.DisplayPrice},
                               {"price_currency_code", "TRY"},
                               {"price_amount_micros", QString::number(std::llround(offer.Price * 1e6))}});
        }
        Reply(GetProducts, {{"status", true}, {"products", products}});
    }

    // The modes that fix the outcome never reach the player. Otherwise the player is asked, or the
    // purchase is paid at once if nobody has set a way to ask.
    Task<Payment> AskToPay(StoreOffer offer) {
        switch (_server.shop) {
        case Shop::Cancels:
            co_return Payment::Cancel;
        case Shop::Refuses:
            co_return Payment::Decline;
        case Shop::Cash:
            co_return Payment::PayInCash;
        default:
            co_return _store.ask ? co_await _store.ask(offer) : Payment::Pay;
        }
    }

    Task<void> Sell(QString productId) {
        const StoreOffer offer = SimulatedStore::OfferFor(productId);
        // An order still to be paid counts as owned too, until it is consumed.
        const bool isOwned = std::ranges::any_of(
            Orders(), [&](const StoreOrder& order) { return order.ProductId == productId && !order.IsConsumed; });
        // Answers 7 for a product already owned and 4 for one that isn't on offer.
        if (offer.ProductId.isEmpty() || isOwned)
            co_return Refuse(isOwned ? 7 : 4);
        const Payment payment = co_await AskToPay(offer);
        // Raised before any reply, and also when the player has cancelled or was declined.
        _store.sheetClosed.Raise();
        if (payment == Payment::Cancel || payment == Payment::Decline)
            co_return Refuse(payment == Payment::Cancel ? 1 : 6);
        StoreOrder order{.Token = QUuid::createUuid().toString(QUuid::Id128),
                         .ProductId = productId,
                         .Time = TimeUtil::CurrentMilliseconds()};
        // Starting the later payment before the order is stored works because it first waits, and
        // looks for the token only afterwards.
        if (payment == Payment::Pay)
            Pay(order);
        else
            PayLater(order.Token);
        Orders().push_back(order);
        _server.Accounts().Save();
        // A late shop keeps the order but says nothing; the game learns of it when it next asks
        // for its purchases.
        if (_server.shop != Shop::Late)
            Report(order);
    }

    Task<void> PayLater(QString token) {
        co_await Delay(cashTime);
        // Searched anew after the wait, as the list may have grown or changed meanwhile. The order
        // may also be paid already, since a new connection pays whatever is open.
        const auto order = std::ranges::find(Orders(), token, &StoreOrder::Token);
        if (order == Orders().end() || order->IsPaid())
            co_return;
        Pay(*order);
        _server.Accounts().Save();
        Report(StoreOrder(*order));
    }

    // Fails with "8" for an unknown token, an order consumed before, or a stuck shop. In the last
    // case the order stays owned: it is reported again on request, and buying the product again is
    // refused with 7.
    void Consume(const QString& token) {
        const auto order = std::ranges::find(Orders(), token, &StoreOrder::Token);
        const bool isDone = order != Orders().end() && !order->IsConsumed && _server.shop != Shop::Stuck;
        if (isDone)
            order->IsConsumed = true;
        _server.Accounts().Save();
        Reply(Finish, {{"status", isDone}, {"token", token}, {"errorCode", isDone ? "" : "8"}});
    }

    SimulatedStore& _store;
    GameServer& _server;
    PluginCallbackBridge& _bridge;
    const QStringList _callbacks;

public:
    Lifetime lifetime;
};

} // namespace

// The returned function keeps references to this store and the bridge, so both must outlive it and
// the objects it makes. The third argument holds the callback names, parted by '|'.
NativeObjects SimulatedStore::Objects(PluginCallbackBridge& bridge) {
    return [this, &bridge](const QString& className, const QStringList& arguments) -> std::unique_ptr<NativeObject> {
        if (className != GooglePlayStore::BillingClass || _server.shop == Shop::None)
            return nullptr;
        return std::make_unique<Billing>(*this, _server, bridge, arguments.value(2).split('|'));
    };
}

StoreOffer SimulatedStore::OfferFor(const QString& productId) {
    // Read once, on the first call, and kept for the rest of the run.
    static const auto products = StoreDesk::Products().AllProducts();
    const auto product = std::ranges::find(products, productId, &ProductItem::id);
    // Callers recognise an unknown product by the empty ProductId.
    if (product == products.end())
        return {};
    // Rounded to two decimals: 49.99 becomes 54.989 with the surcharge, then 54.99.
    const double price = std::round(product->prices.TRY.toDouble() * surcharge * 100) / 100;
    const QString title = product->type == "money"        ? product->interval + " tickets"
                          : productId == "social_package" ? "Social Pack"
                          : product->interval.isEmpty()   ? "Step of a wheel"
                                                          : product->interval + " chips";
    return {productId, title, "₺" + QString::number(price, 'f', 2), price};
}

// The order id appears once the order is paid, so the receipt and its signature differ before and
// after payment while the token stays the same.
QString SimulatedStore::ReceiptOf(const StoreOrder& order) {
    JsonObject purchase{{"packageName", packageName},
                        {"productId", order.ProductId},
                        {"purchaseTime", order.Time},
                        {"purchaseToken", order.Token}};
    if (order.IsPaid())
        purchase["orderId"] = order.OrderId;
    return JsonTextOf(purchase);
}

QString SimulatedStore::SignatureOf(const QString& receipt) {
    return QMessageAuthenticationCode::hash(receipt.toUtf8(), "stand-in store", QCryptographicHash::Sha256).toBase64();
}
