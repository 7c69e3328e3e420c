#include "debug/VideoPlaceholder.h"

#include "engine/navigation/Navigation.h"

namespace {

constexpr auto length = 5s;
constexpr auto slowLoading = 10s;

struct VideoScreen : ControllerOf<PanelView> {
    PanelName Panel() const override { return PanelName::BlockerView; }
    void OnViewLoaded() override {
        _end.Start(length, [this] { Close(); });
    }

private:
    Timer _end;
};

RewardedAdResult EndingOf(const QString& name) {
    return name == "cancelled"   ? RewardedAdResult::Cancelled
           : name == "failed"    ? RewardedAdResult::Failed
           : name == "notloaded" ? RewardedAdResult::NotLoaded
                                 : RewardedAdResult::Rewarded;
}

} // namespace

PanelRow VideoPlaceholder::Row() {
    return {PanelName::BlockerView,
            QUrl("qrc:/qt/qml/Okey/Debug/VideoPlaceholderPanel.qml"),
            {Layer::Transition, 90},
            [](PanelView&) {}};
}

VideoPlaceholder::VideoPlaceholder(const QString& ending)
    : _ending(EndingOf(ending)),
      _isReady(ending != "slow" && ending != "notloaded"),
      _isSlow(ending == "slow") {
    VideoDoor& door = VideoDoor::Instance();
    door.isReady = [this] { return IsReady(); };
    door.show = [this](RewardedVideoType) { return Show(); };
}

VideoPlaceholder::~VideoPlaceholder() { VideoDoor::Instance().show = nullptr; }

// Whoever asks for a slow one sets it on its way.
bool VideoPlaceholder::IsReady() {
    if (_isSlow && !_isReady && !std::exchange(_isLoading, true))
        Load();
    return _isReady;
}

Task<void> VideoPlaceholder::Load() {
    co_await Delay(slowLoading);
    _isLoading = false;
    _isReady = true;
    VideoDoor::Instance().loaded.Raise();
}

Task<RewardedAdResult> VideoPlaceholder::Show() {
    if (!_isReady)
        co_return RewardedAdResult::NotLoaded;
    _isReady = !_isSlow;
    co_await Navigation::Instance().Open(Make<VideoScreen>());
    co_return _ending;
}
