/*
 * Decides whether a purchase may go on, judging by the answer that the service gave when the
 * purchase was initialized. Screen looks at the risk first and at the authorization second; the
 * first refusal becomes the failure that is returned, and a default one means that nothing speaks
 * against the purchase. Screen results are kept by player in one JSON file, which is consulted
 * when that answer was unsuccessful.
 */
#include "sdk/payments/PurchaseScreening.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/storage/AtomicFile.h"
#include "sdk/platform/service/ServiceClientBase.h"

#include <QCryptographicHash>
#include <QFile>

namespace {

using ScreeningLog = Log<PurchaseScreening>;

// Going past this number only starts the clearing in CacheScreenResult.
constexpr size_t mostPlayers = 100;

QString PathIn(const QString& folder) { return folder.isEmpty() ? QString() : folder + "/screen.json"; }

} // namespace

PurchaseScreening::PurchaseScreening(const InAppPurchaseSettings& settings, InAppPurchaseServiceBase& service,
                                     const ServiceClientBase& client, const PurchaseReports& reports)
    : _settings(settings),
      _service(service),
      _client(client),
      _reports(reports) {}

// The answer is taken by value, because a reference could dangle while the coroutine is suspended.
// It is copied into the risk check and not moved, since the second check needs it too.
Task<PurchaseFailure> PurchaseScreening::Screen(Answer answer) {
    if (co_await IsRiskPurchaseRejected(answer))
        co_return {PurchaseErrorType::RiskScreenFailed, "Risk rejected transactions"};
    if (IsPrePurchaseRejected(answer))
        co_return {PurchaseErrorType::PrePurchaseAuthFailed, "Pre-Purchase Unauthorized"};
    co_return {};
}

Task<bool> PurchaseScreening::IsRiskPurchaseRejected(Answer answer) {
    if (!answer.IsSuccessful()) {
        ScreeningLog::Info("Risk Check - Initialize purchase task was unsuccessful. Checking cached screen result. "
                           "initialize_purchase_task=unsuccessful");
        _reports.Send({"count.iap_purchase", "purchase", "initialize_purchase", "cached result used"});
        co_return ShouldBlockBasedOnScreenCache();
    }
    // These two results are only logged; they have no say in the verdict.
    for (const auto& [name, meaning] :
         {std::pair{"location_result", "Location"}, {"custom_attributes_result", "Metadata"}}) {
        const auto result = answer.Value().Get<JsonObject>(name);
        if (result && !result->GetBool("success"))
            ScreeningLog::Info("Initialize Purchase {0} - Failed msg={1}", meaning,
                               result->GetString("error", QString(meaning).toLower()
                                                              + " result not present in initialize purchase result"));
    }
    const auto screen = answer.Value().Get<JsonObject>("screen_result");
    // A missing screen result refuses the purchase, without asking the service again.
    if (!screen) {
        ScreeningLog::Info("Initialize Purchase Screen - Warning msg=screen result not present in initialize purchase "
                           "result");
        co_return true;
    }
    if (screen->GetBool("success")) {
        CacheScreenResult(*screen);
        co_return false;
    }
    ScreeningLog::Warn("Screen result false in initialize purchase result. Calling Screen. "
                       "code=risk_rejected_transaction method=purchase message={0}",
                       screen->GetString("error", "screen error message not present in initialize purchase result"));
    // Starts as a failure, so that an exception from ScreenUser leaves it that way and ends in the
    // refusal below.
    auto second = Answer::Failure("ScreenUser faulted or was cancelled.");
    try {
        second = co_await _service.ScreenUser(_settings.ActiveStoreName());
    } catch (const std::exception&) { // a player who cannot be screened does not buy
    }
    if (!second.IsSuccessful()) {
        ScreeningLog::Error("ScreenUser failed. Unable to proceed with purchase. code=screen_user_failed Error={0}",
                            second.Info());
        co_return true;
    }
    const bool hasPassed = second.Value().IsEmpty(); // whatever it has to say is a reason against the purchase
    CacheScreenResult({{"success", hasPassed}, {"error", second.Value().GetString("errorMessage", "")}});
    co_return !hasPassed;
}

bool PurchaseScreening::IsPrePurchaseRejected(const Answer& answer) {
    // An unsuccessful answer has been dealt with by the risk check already, so it is no second
    // reason to refuse.
    if (!answer.IsSuccessful())
        return false;
    // One of these two vendors anywhere in the list is enough for the authorization not to be
    // looked at.
    for (const JsonObject& vendor : answer.Value().GetListOf<JsonObject>("vendors")) {
        if (vendor.GetString("name") == "BRAINTREE" || vendor.GetString("name") == "STRIPE")
            return false;
    }
    const auto authorization = answer.Value().Get<JsonObject>("auth_result");
    if (!authorization || authorization->GetBool("success"))
        return false;
    ScreeningLog::Error(
        "Unauthorized transaction. code=unauthorized_transaction method=purchase message={0}",
        authorization->GetString("error", "auth error message not present in initialize purchase result"));
    return true;
}

// Names the player's entry in the cache. Reading and writing both go through here, so that they
// meet at the same entry.
QString PurchaseScreening::Player() const {
    const auto session = _client.Session();
    return session && session->PlayerId() ? session->PlayerId()->ToString() : "";
}

// No folder and no file both mean an empty cache, which is also how the first run begins.
JsonObject PurchaseScreening::ReadScreenCache() const {
    QFile file(PathIn(_settings.Folder));
    if (_settings.Folder.isEmpty() || !file.open(QFile::ReadOnly))
        return {};
    return Json::Object(file.readAll());
}

// The caller says what holds for an entry without a time.
bool PurchaseScreening::IsTooOld(const JsonValue& entry, bool otherwise) const {
    const auto* fields = entry.As<JsonObject>();
    const auto time = QDateTime::fromString(fields ? fields->GetString("timestamp") : "", Qt::ISODate);
    // The limit itself is already too old: with a cache time of 60000 milliseconds, an entry of
    // exactly 60 seconds has expired.
    return time.isValid() ? time.msecsTo(TimeUtil::CurrentDateTime()) >= _settings.ScreenResultCacheTime.count()
                          : otherwise;
}

bool PurchaseScreening::ShouldBlockBasedOnScreenCache() const {
    // A player without an entry, or with one whose time cannot be read, is blocked.
    return IsTooOld(ReadScreenCache().GetObject(Player()), true);
}

void PurchaseScreening::CacheScreenResult(const JsonObject& result) const {
    if (_settings.Folder.isEmpty())
        return;
    JsonObject cache = ReadScreenCache();
    // Replaces the player's earlier entry. The time is written in the same ISO form that IsTooOld
    // reads.
    cache[Player()] = JsonObject{{"result", result}, {"timestamp", TimeUtil::CurrentDateTime().toString(Qt::ISODate)}};
    if (cache.Members().size() > mostPlayers) {
        // Copied first, because Remove changes the object that would otherwise be walked through.
        // Only expired entries go: with 101 players of whom 3 have expired, 98 stay, and if none
        // has, all 101 do. Entries without a readable time are kept.
        const std::vector<JsonMember> players = cache.Members();
        for (const JsonMember& player : players) {
            if (IsTooOld(player.Value, false))
                cache.Remove(player.Name);
        }
    }
    // The report below is sent only when the file has been written; a failure is logged and does
    // not change the verdict.
    if (!WriteFileAtomically(PathIn(_settings.Folder), Json::Serialize(cache)))
        return ScreeningLog::Error("Something went wrong when attempting to cache screen result");
    _reports.Send({"count.iap_purchase", "purchase", "initialize_purchase", "screen result cached"});
}

// The hash is taken of the decimal digits, not of the number's bytes: for 42 it is that of the
// text "42". The result is "u-" and 40 hexadecimal digits, or null without a session.
QString PurchaseScreening::ComputeUserHash() const {
    const auto session = _client.Session();
    if (!session)
        return {};
    const QByteArray xid = QByteArray::number(qlonglong(session->Xid().Value));
    return "u-" + QCryptographicHash::hash(xid, QCryptographicHash::Sha1).toHex();
}
