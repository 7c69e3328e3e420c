#include "game/player/CorvaneServices.h"

#include "sdk/core/threading/TimeUtil.h"

CorvaneServices::CorvaneServices(LoginEvents& login, ServiceClientBase& client, ExperimentService& experiments,
                                 GameService& game, Prefs& prefs, const SecretBox& secrets)
    : _client(client),
      _experiments(experiments),
      _game(game),
      _prefs(prefs),
      _secrets(secrets) {
    login.webLoggedIn.Subscribe(lifetime,
                                [this](const WebLoginResponse& answer) { OnWebLoginResponseReceived(answer); });
}

void CorvaneServices::OnWebLoginResponseReceived(const WebLoginResponse& login) {
    _account = login.corvane;
    if (!login.status)
        return;
    if (_account.xid > 0 && !_account.xtoken.isEmpty()) { // never the id of one player beside the token of another
        SetSession(login.user.uid);
        _prefs.SetString(xidKey, _secrets.Close(GetXid()));
        _prefs.SetString(tokenKey, _secrets.Close(_account.xtoken));
    } else {
        _client.SetSession(nullptr); // that of the player before
    }
    _experiments.OnWebLoginCompleted(_account.xid);
}

// The services take the token as long as it works: the next login brings a new one.
void CorvaneServices::SetSession(int64_t userId) {
    const auto session =
        std::make_shared<ServiceSession>(Xid(_account.xid), Snid::CorvaneRegional, Snuid(QString::number(userId)));
    session->SetPlayerId(Pid(_account.xid));
    session->SetToken(_account.xtoken, TimeUtil::TimestampToDateTime(std::numeric_limits<int64_t>::max()));
    _client.SetSession(session);
}

QString CorvaneServices::FromCache(const char* key) const {
    const QString closed = _prefs.GetString(key);
    return closed.isEmpty() ? QString() : _secrets.Open(closed);
}

Task<bool> CorvaneServices::AcceptLegal(LegalType type, QString requestLocation) {
    const bool isTos = type != LegalType::Pp;
    const bool isPp = type != LegalType::Tos;
    const auto answer = co_await _game.Ask<AcceptLegalResponse>(AcceptLegalRequest{isTos, isPp, requestLocation});
    if (!answer.Success())
        co_return false;
    UserLegal.TosUpdated = UserLegal.TosUpdated && !isTos;
    UserLegal.PpUpdated = UserLegal.PpUpdated && !isPp;
    co_return true;
}
