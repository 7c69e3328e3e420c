#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/util/Preconditions.h"
#include "sdk/core/util/Snid.h"

#include <QDateTime>

#include <compare>

// An identity is a positive number; anything else is told in the log and becomes 0.
template <class Kind> class PositiveId {
public:
    PositiveId() = default;
    explicit PositiveId(int64_t value) : Value(Preconditions::True(value > 0, Kind::Check) ? value : 0) {}
    explicit PositiveId(const QString& text) {
        const auto value = StringUtil::TryParseInvariant<int64_t>(text);
        if (Preconditions::True(value.has_value(), "unable to parse '{0}' as long", text))
            *this = PositiveId(*value);
    }

    int64_t Value = 0;

    QString ToString() const { return QString::number(Value); }
    auto operator<=>(const PositiveId&) const = default;
};

struct XidKind {
    static constexpr auto Check = "xid > 0";
};
struct PidKind {
    static constexpr auto Check = "pid > 0";
};
using Xid = PositiveId<XidKind>; // the maker's user id
using Pid = PositiveId<PidKind>; // the player id

// The user's id at a social network. "0" and "1" are what networks say instead of none.
class Snuid {
public:
    Snuid() = default;
    explicit Snuid(const QString& value);

    QString ToString() const { return _value.isNull() ? "not set" : _value; }
    std::strong_ordering operator<=>(const Snuid& other) const { return _value.compare(other._value) <=> 0; }
    bool operator==(const Snuid&) const = default;

private:
    QString _value;
};

// Who the player is for the maker's services, and the token that proves it.
class ServiceSession {
public:
    ServiceSession() = default; // for nobody
    ServiceSession(::Xid xid, ::Snid snid, ::Snuid snuid, std::optional<int64_t> deviceIdentifier = {});

    void SetToken(const QString& token, const QDateTime& expires);
    void SetPlayerId(Pid playerId);

    const ::Xid& Xid() const { return _xid; }
    ::Snid Snid() const { return _snid; }
    const ::Snuid& Snuid() const { return _snuid; }
    const std::optional<int64_t>& DeviceIdentifier() const { return _deviceIdentifier; }
    const QString& Token() const { return _token; }
    const QDateTime& Expires() const { return _expires; }
    bool HasToken() const { return !_token.isNull(); }
    const std::optional<Pid>& PlayerId() const { return _playerId; }

    Event<> TokenSet; // also when it is the same again
    Event<> PidChanged;

private:
    ::Xid _xid;
    ::Snid _snid{};
    ::Snuid _snuid;
    std::optional<int64_t> _deviceIdentifier;
    QString _token;
    QDateTime _expires;
    std::optional<Pid> _playerId;
};
