#include "game/player/VipService.h"

#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/web/EventCalls.h"
#include "game/player/analytics/Analytics.h"

namespace {

constexpr std::array gradeNames{"bronze", "gold", "platinum", "emerald", "diamond", "ruby", "blue_diamond"};

} // namespace

VipGradeType VipGradeExtension::AsGradeType(const QString& text) {
    const auto found = std::ranges::find(gradeNames, text.toLower());
    return found == gradeNames.end() ? VipGradeType::Bronze : static_cast<VipGradeType>(found - gradeNames.begin());
}

QString VipGradeExtension::GetStringValue(VipGradeType grade) {
    const auto place = static_cast<size_t>(grade);
    return place < gradeNames.size() ? gradeNames[place] : "";
}

QString VipGradeExtension::GetLocalizedString(VipGradeType grade) {
    const QString name = GetStringValue(grade);
    return name.isEmpty() ? "" : Localization::Localized(("vip_center_grade_" + name).toLatin1());
}

const VipLevelModel* VipModel::GetCurrentLevel() const {
    if (!IsValid())
        return nullptr;
    const auto level = std::ranges::find(*Levels, User->level, &VipLevelModel::level_name);
    return level == Levels->end() ? nullptr : &*level;
}

const VipLevelModel* VipModel::GetNextLevel() const {
    const VipLevelModel* current = GetCurrentLevel();
    return current && current != &Levels->back() ? current + 1 : nullptr;
}

VipProgressData VipModel::GetProgressData() const {
    const VipLevelModel* level = GetCurrentLevel();
    if (!level)
        return {};
    return {User->point, std::max(level->min_point, level->max_point),
            VipGradeExtension::AsGradeType(level->level_name)};
}

VipService::VipService(LoginEvents& login, WebService& web) : _web(web) {
    login.firstLoads.Add([this] { return InitializeData(); });
    login.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) { Track(); });
    login.loggedOut.Subscribe(lifetime, [this] { Clear(); });
}

Task<void> VipService::Track() {
    const VipModel model = co_await GetVipModel();
    Analytics::Track({.Counter = "vip",
                      .Attribute = BuildInfo::Version(),
                      .Kingdom = "eligible",
                      .Phylum = model.User ? model.User->level : "",
                      .Genus = Analytics::GetUserInfo()});
}

Task<VipModel> VipService::GetVipModel() {
    if (_isDirty && (!_fetching || _fetching->HasEnded()))
        _fetching = Fetch(++_fetch);
    if (_fetching) {
        const Task<void> fetching = *_fetching; // who asks meanwhile shares the answer
        co_await fetching;
    }
    co_return _model;
}

Task<bool> VipService::InitializeData() {
    _isDirty = true;
    _fetching.reset();
    co_await GetVipModel();
    co_return true; // whoever needs it next asks again
}

Task<void> VipService::Fetch(int fetch) {
    _isDirty = false; // what changes from now on may be missing in the answer
    const auto answer = co_await _web.Ask<FetchVipDataResponse>(WebCalls::Vip);
    if (fetch != _fetch)
        co_return;
    if (answer) {
        _model.User = answer->user;
        _model.Levels = answer->data;
    } else {
        Logger::Error("[VipService]::FetchVipData error.");
    }
    _isDirty |= !_model.IsValid(); // a player with older figures does not wait for a bad connection each time
}

// Points end where the last grade begins. A player who has more than that loses nothing.
void VipService::AddVipPoint(int64_t amount) {
    if (amount == 0 || !_model.IsValid() || _model.Levels->empty())
        return;
    const VipProgressData before = _model.GetProgressData();
    const QString level = _model.User->level;
    const auto& levels = *_model.Levels;
    const int64_t most = std::max<int64_t>(_model.User->point, levels.back().min_point);
    _model.User->point = std::min<int64_t>(_model.User->point + amount, most);
    _model.User->level = levels.front().level_name;
    for (const VipLevelModel& each : levels) {
        if (_model.User->point >= each.min_point)
            _model.User->level = each.level_name;
    }
    const VipProgressData after = _model.GetProgressData();
    OnUserProgress.Raise(_model, _model.User->level != level, before, after);
}

void VipService::Clear() {
    ++_fetch;
    _fetching.reset();
    _model = {};
    _isDirty = true;
}
