#include "sdk/platform/service/ServiceSession.h"

#include "sdk/core/util/MultiPreconditions.h"

Snuid::Snuid(const QString& value) {
    MultiPreconditions checks;
    checks.NotNullOrEmpty(value);
    checks.True(value != "0", "'0' is invalid Snuid");
    checks.True(value != "1", "'1' is invalid Snuid");
    if (checks.IsSuccessful())
        _value = value;
}

ServiceSession::ServiceSession(::Xid xid, ::Snid snid, ::Snuid snuid, std::optional<int64_t> deviceIdentifier) {
    if (!Preconditions::True(xid != ::Xid(), "The Xid passed in cannot be a default Xid"))
        return;
    _xid = xid;
    _snid = snid;
    _snuid = std::move(snuid);
    _deviceIdentifier = deviceIdentifier;
}

void ServiceSession::SetToken(const QString& token, const QDateTime& expires) {
    if (!Preconditions::False(token.isNull(), "token"))
        return;
    _token = token;
    _expires = expires;
    TokenSet.Raise();
}

void ServiceSession::SetPlayerId(Pid playerId) {
    if (std::exchange(_playerId, playerId) != playerId)
        PidChanged.Raise();
}
