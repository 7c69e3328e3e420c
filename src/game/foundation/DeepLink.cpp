#include "game/foundation/DeepLink.h"

#include "game/foundation/Logger.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

struct Sign {
    const char* Text; // anywhere in the address
    DeepLinkType Type;
};
constexpr std::array signs{Sign{"buychips", DeepLinkType::BuyChips}, Sign{"gift_by_link", DeepLinkType::Promo},
                           Sign{"ref=evnt", DeepLinkType::Promo}, Sign{"pepsi", DeepLinkType::Pepsi},
                           Sign{"local_link", DeepLinkType::None}}; // the last one says more by its parameters

constexpr std::array screens{Sign{"risky", DeepLinkType::LocalRisky},
                             Sign{"vorid51", DeepLinkType::LocalVorid51},
                             Sign{"tournament_solo", DeepLinkType::LocalTournamentSoloNoInc},
                             Sign{"tournament_solo_inc", DeepLinkType::LocalTournamentSoloInc},
                             Sign{"tournament_team", DeepLinkType::LocalTournamentTeam},
                             Sign{"buy_tickets", DeepLinkType::LocalBuyTickets},
                             Sign{"buy_chips", DeepLinkType::LocalBuyChips},
                             Sign{"social", DeepLinkType::LocalSocial},
                             Sign{"buy_social", DeepLinkType::LocalBuySocial},
                             Sign{"social_inbox", DeepLinkType::LocalSocialInbox},
                             Sign{"social_game_invite", DeepLinkType::LocalSocialGameInvite},
                             Sign{"spin_wheel", DeepLinkType::LocalSpinWheel}};

constexpr auto hidden = "***";

DeepLink::Values ParametersOf(const QString& url) {
    DeepLink::Values parameters;
    const qsizetype begin = url.indexOf('?');
    if (begin < 0)
        return parameters;
    const QString query = url.mid(begin).section('#', 0, 0).remove('?');
    for (const QString& piece : query.split('&')) {
        if (piece.contains('='))
            parameters[piece.section('=', 0, 0)] = QUrl::fromPercentEncoding(piece.section('=', 1, 1).toUtf8());
    }
    return parameters;
}

bool IsSecret(const QString& name) {
    static const QRegularExpression secret("token|code|password", QRegularExpression::CaseInsensitiveOption);
    return name.contains(secret);
}

QString InOneLine(const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text, "/: ")); }

QString Join(const DeepLink::Values& parameters) {
    QStringList pieces;
    for (const auto& [name, value] : parameters)
        pieces += InOneLine(name) + '=' + (IsSecret(name) ? hidden : InOneLine(value));
    return pieces.join('&');
}

} // namespace

std::optional<DeepLink> DeepLink::Of(const QString& url) {
    const auto sign = std::ranges::find_if(signs, [&](const Sign& each) { return url.contains(each.Text); });
    if (sign == signs.end())
        return std::nullopt;
    DeepLink link{sign->Type, sign->Type == DeepLinkType::None, {}};
    if (link.Type != DeepLinkType::BuyChips)
        link.Parameters = ParametersOf(url);
    const auto screen = link.Parameters.find("navigate");
    if (!link.IsLocal || screen == link.Parameters.end())
        return link;
    const auto known = std::ranges::find_if(screens, [&](const Sign& each) { return screen->second == each.Text; });
    if (known == screens.end())
        Logger::Warn("[LocalDeepLink]::SetDeepLinkType: Type is None.");
    else
        link.Type = known->Type;
    return link;
}

QString DeepLink::Loggable(const QString& url) {
    static const QRegularExpression secret("(token|code|password)[^/]*", QRegularExpression::CaseInsensitiveOption);
    const QString place = InOneLine(url.section('?', 0, 0).section('#', 0, 0)).replace(secret, "\\1");
    const QString parameters = Join(ParametersOf(url));
    return parameters.isEmpty() ? place : place + '?' + parameters;
}

QString DeepLink::LoggableParameters() const { return Join(Parameters); }

QString DeepLink::To(DeepLinkType screen, const QString& more) {
    const auto known = std::ranges::find(screens, screen, &Sign::Type);
    return known == screens.end() ? QString() : QString("halvard-pellora://local_link?navigate=") + known->Text + more;
}

QString DeepLink::Shared(const QString& host, const std::vector<std::pair<QString, QString>>& parameters) {
    QStringList pieces;
    for (const auto& [name, value] : parameters)
        pieces += name + '=' + value;
    return host + "/deeplink/local_link" + (pieces.isEmpty() ? "" : '?' + pieces.join('&'));
}
