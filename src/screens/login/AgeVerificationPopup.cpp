#include "screens/login/AgeVerificationPopup.h"

#include "engine/popups/WebPage.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/WebService.h"
#include "game/player/GdprService.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/threading/TimeUtil.h"

void AgeVerificationView::SetData(const std::vector<RegionalAgeRange>& ranges, int64_t xid) {
    _ranges.clear();
    for (const RegionalAgeRange& range : ranges)
        _ranges += range.RangeText();
    _playerId = Localization::Localized("age_gate_player_id", {QString::number(xid)});
    Q_EMIT changed();
}

void AgeVerificationView::SetState(AgeVerificationPopupState state, int64_t cooldownEndsAt) {
    _second.Cancel();
    _state = state;
    if (state == AgeVerificationPopupState::Cooldown) {
        _second.EachSecond([this, cooldownEndsAt] { CountDown(cooldownEndsAt); });
        return CountDown(cooldownEndsAt);
    }
    _rest = Localization::Localized("age_gate_fail_cooldown_end");
    Q_EMIT changed();
}

void AgeVerificationView::CountDown(int64_t end) {
    const int64_t rest = end - TimeUtil::CurrentTimestamp();
    if (rest < 1)
        return SetState(AgeVerificationPopupState::UpdateAge);
    const char* const days = Localization::CurrentLanguage() == Languages::Turkish ? "{0}g {1}s" : "{0}d {1}h";
    _rest = Localization::Localized("age_gate_fail_cooldown", {Formats::FormatTime(rest, true, days, "{0}:{1}:{2}")});
    Q_EMIT changed();
}

PanelRow AgeVerificationPopup::Row() {
    return {PanelName::AgeVerificationPopup,
            QUrl("qrc:/qt/qml/Okey/Login/AgeVerificationPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) {
                auto& view = *qobject_cast<AgeVerificationView*>(&panel);
                view.SetData({{0, 12}, {13, 15}, {16, 17}, {18}}, 4'711'002);
                view.SetState(AgeVerificationPopupState::ShowOptions);
            }};
}

void AgeVerificationPopup::OnViewLoaded() {
    _answers = Answers();
    view->SetData(_answers, _gate.Xid());
    On(&AgeVerificationView::rangeChosen,
       [this](int answer) { OnAgeRangeSelected(_answers.at(static_cast<size_t>(answer))); });
    On(&AgeVerificationView::linkPressed, [this](const QString& link) { OnLinkPressed(link); });
    if (_gate.IsInCooldown())
        view->SetState(AgeVerificationPopupState::Cooldown, _gate.CooldownEndsAtTimestamp());
    if (view->CanUpdate())
        _gate.ClearCooldown();
    Track("compliance_age_gate_view");
}

// Where the experiment has no answer by which anybody could get in, there are two: too young, and old enough.
std::vector<RegionalAgeRange> AgeVerificationPopup::Answers() const {
    const auto& ranges = _gate.AgeRanges();
    if (std::ranges::any_of(ranges, [this](const RegionalAgeRange& each) { return _gate.IsAllowedToPlay(each.Max); }))
        return ranges;
    Logger::Error("[AgeVerificationPopupController] No range lets anybody in");
    const int32_t age = std::max(_gate.MinAge(), 1);
    return {{.Max = age - 1}, {.Min = age}};
}

void AgeVerificationPopup::OnAgeRangeSelected(const RegionalAgeRange& range) {
    Logger::Info("[AgeVerificationPopupController]::OnAgeRangeSelected " + range.RangeText());
    _gate.SetAttributes(range);
    const bool isAllowed = _gate.IsAllowedToPlay(range.Max);
    Analytics::Track({.Counter = "compliance_age_gate_profile",
                      .Value = isAllowed,
                      .Phylum = _gate.AgeGateType() == AgeGateType::Binary ? QString() : _gate.MinDob(),
                      .Class = _gate.MaxDob()});
    Track("compliance_age_gate_submit", isAllowed);
    if (isAllowed)
        Close();
    else
        view->SetState(AgeVerificationPopupState::Cooldown, _gate.CooldownEndsAtTimestamp());
}

void AgeVerificationPopup::Track(const char* what, int64_t value) const {
    Analytics::Track({.Counter = what,
                      .Value = value,
                      .Kingdom = QString(what).section('_', -1),
                      .Phylum = "hard",
                      .Class = NameOf(_gate.AgeGateType()).toLower(),
                      .Family = _gate.YarbVariant()});
}

void AgeVerificationPopup::OnLinkPressed(const QString& link) {
    Logger::Info("[AgeVerificationPopupController]::OnLinkPressed " + link);
    if (link == "terms")
        WebPage::Open(LegalLinks::Tos(_client.web.WebSite()));
    else if (link == "privacy")
        WebPage::Open(LegalLinks::Pp(_client.web.WebSite()));
    else if (link == "support")
        WebPage::Open(_client.gdpr.CustomerSupportUrl());
    else
        WebPage::Follow(*this, _client.gdpr.GetAccountDeleteUrl());
}

#include "moc_AgeVerificationPopup.cpp"
