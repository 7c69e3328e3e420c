#include "screens/leagues/PartnerTournamentView.h"

#include "game/foundation/util/Formats.h"

void PartnerTournamentView::Configure(const HuaweiTournamentPopupDataResponse& content) {
    _title = content.title;
    _message = Formats::KeepNumbers(content.main_text);
    _linkTitle = content.redirect_url_title;
    _link = content.redirect_section_visibility ? content.redirect_url_text : "";
    _action = content.action_button_visibility ? content.action_button_text : "";
    Q_EMIT changed();
}

PanelRow PartnerTournamentView::Row() {
    return {PanelName::HuaweiTournamentPopupView,
            QUrl("qrc:/qt/qml/Okey/Leagues/PartnerTournamentPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) {
                qobject_cast<PartnerTournamentView*>(&panel)->Configure(
                    {HuaweiPopupType::Announcement, "Büyük Turnuva",
                     "Şampiyonada ilk yüze giren herkes 5 Mart'taki turnuvada. Ödül: 1.000.000 çip.", true,
                     "Kurallar ve katılım", "Turnuva sayfası", "https://example.com", true, "Lige git"});
            }};
}

#include "moc_PartnerTournamentView.cpp"
