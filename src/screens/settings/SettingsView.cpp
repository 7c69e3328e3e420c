#include "screens/settings/SettingsView.h"

#include "game/foundation/BuildInfo.h"

void SettingsView::SetSwitches(const std::array<bool, 6>& switches) {
    _switches = QVariantList(switches.begin(), switches.end());
    Q_EMIT changed();
}

void SettingsView::SetQuickGame(const std::array<int, 4>& chosen, const QStringList& rounds) {
    _quickGame = QVariantList(chosen.begin(), chosen.end());
    _rounds = rounds;
    Q_EMIT changed();
}

void SettingsView::SetLanguage(const QStringList& languages, int chosen) {
    _languages = languages;
    _language = chosen;
    Q_EMIT changed();
}

void SettingsView::SetAccount(const QString& xid, bool canLogOut) {
    _version = QString("v%1(%2)  ·  XID: %3").arg(BuildInfo::Version(), BuildInfo::BuildNumber(), xid);
    _canLogOut = canLogOut;
    Q_EMIT changed();
}

#include "moc_SettingsView.cpp"
