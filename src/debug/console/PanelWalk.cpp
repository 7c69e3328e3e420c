#include "debug/console/PanelWalk.h"

#include "game/foundation/localization/Localization.h"
#include "sdk/core/Retire.h"

namespace {

constexpr std::array languages{"en", "tr", "ar", "nl", "de", "fr"};

// Those without texts are shown in English.
QString ShownFor(int language) {
    const Languages wanted = LanguagesExtension::FromLanguageCode(languages.at(static_cast<size_t>(language)));
    const auto& available = LanguagesExtension::AvailableLanguages;
    const bool hasTexts = std::ranges::find(available, wanted) != available.end();
    return hasTexts ? LanguagesExtension::GetLanguageCode(wanted) : "en";
}

QString Present() { return LanguagesExtension::GetLanguageCode(Localization::CurrentLanguage()); }

// Wraps at both ends.
int Next(int place, int way, size_t size) {
    const int end = static_cast<int>(size);
    return place < 0 && way < 0 ? end - 1 : (place + way + end) % end;
}

} // namespace

PanelWalk::PanelWalk(Panels& panels, Texts& texts) : _panels(panels), _texts(texts) {
    for (const PanelRow& row : panels.Rows()) {
        const bool isForTesters = row.name > PanelName::Last && row.name != PanelName::TableTalkView;
        const bool isCurtain = row.place.layer == Layer::Transition && row.name != PanelName::BasicPopupPanel;
        if (!isForTesters && !isCurtain)
            _rows.push_back(row);
    }
    FollowLanguage();
    _texts.switched.Subscribe(lifetime, [this] {
        FollowLanguage();
        if (_view)
            _rows.at(static_cast<size_t>(_place)).showSample(*_view);
    });
}

void PanelWalk::Step(int way) {
    const int place = Next(_place, way, _rows.size());
    Close();
    _view = _panels.Create(_rows.at(static_cast<size_t>(place)).name);
    _place = place;
    if (!_view)
        return;
    _view->On(&PanelView::closePressed, [this] { Step(1); });
    _view->Show();
    _rows.at(static_cast<size_t>(place)).showSample(*_view);
}

QString PanelWalk::Language() const {
    const QString present = Present();
    const char* const chosen = languages.at(static_cast<size_t>(_language));
    return present == chosen ? present : QString("%1 (%2)").arg(chosen, present);
}

// What the player has chosen stays stored.
void PanelWalk::StepLanguage(int way) {
    _language = Next(_language, way, languages.size());
    _texts.Switch(ShownFor(_language));
}

// The player may have chosen another one, too.
void PanelWalk::FollowLanguage() {
    const QString present = Present();
    if (present == ShownFor(_language))
        return;
    const auto spoken = std::ranges::find_if(languages, [&](const char* each) { return present == each; });
    _language = spoken == languages.end() ? 0 : static_cast<int>(spoken - languages.begin());
}

void PanelWalk::Close() {
    if (_view)
        Retire(std::exchange(_view, nullptr));
    _place = -1;
}
