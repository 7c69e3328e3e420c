#pragma once

#include "game/messages/LoginMessages.h"

struct TournamentUserInfoUpdateResponse;

NAMED_ENUM(LoginType, Guest, Facebook, Apple, TestUser)

struct LoginTypeUtils {
    static QString Value(LoginType type); // as the web login spells it
    static std::optional<LoginType> TypeForValue(const QString& text);
};

// Experience that the player has gained and not yet seen. Gains that follow each other are one animation.
struct LevelProgressData {
    int64_t PreviousXp = 0;
    int64_t CurrentXp = 0;
    int64_t PreviousRequiredXp = 0;
    int64_t CurrentRequiredXp = 0;
    int64_t GainedXp = 0;
};

struct LevelUp {
    int32_t StartLevel = 0;
    int32_t EndLevel = 0;
    int64_t Reward = 0;

    bool Show() const { return StartLevel < EndLevel; }
};

struct UserPaymentInfo {
    bool IsPayer = false;
    int64_t ElapsedLastPurchaseTime = 0;
    int64_t UserLifeTime = 0;
};

struct Balances {
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int64_t SilverKeys = 0;
    int64_t GoldKeys = 0;
};

// The local player. The balances that the screen shows may be behind the real ones: a change is shown when its
// animation has run, and `ProcessValues` brings the two together.
class CurrentUser : public User {
public:
    QString FirstName;
    QString LastName;
    QString Gender;
    int32_t AgeMin = 0;
    int32_t AgeMax = 0;
    QString Email;
    QString Currency;
    QString IpAddress;
    std::optional<::LoginType> LoginType;
    UserPaymentInfo PaymentInfo;
    UserConfig Config;

    void Become(const LoginResponse& login); // after each login to the game server
    void Logout();

    // For a push about somebody else they do nothing.
    void Update(const UserInfoUpdateResponse& update);
    void Update(const TournamentUserInfoUpdateResponse& update);
    void UpdateTournamentWinCount(int32_t winCount) {
        if (!Tournament)
            Tournament.emplace();
        Tournament->CurrentStep = winCount;
    }

    const Balances& Unprocessed() const { return _unprocessed; }
    void ProcessValues();
    void ProcessChips() { Chips = _unprocessed.Chips; }
    void ProcessTickets() { Tickets = _unprocessed.Tickets; }
    void ProcessGoldenKeyValue() { GoldKeys = _unprocessed.GoldKeys; }
    void ProcessSilverKeyValue() { SilverKeys = _unprocessed.SilverKeys; }

    const ::LevelUp& LevelUp() const { return _levelUp; }
    void LevelUpShown() { _levelUp = {Level, Level, 0}; }
    const std::optional<LevelProgressData>& UnprocessedLevelProgress() const { return _levelProgress; }
    void ClearUnprocessedExp() { _levelProgress.reset(); }

    bool IsLoggedIn() const { return LoginType && !UserId.isEmpty(); }
    bool IsFacebookUser() const { return UserId.toLongLong() > 0; }
    bool IsAppleUser() const { return LoginType == ::LoginType::Apple; }
    bool IsGuestUser() const { return LoginType == ::LoginType::Guest; }
    bool IsAdmin() const { return Status == 3; }

private:
    void AddExperience(int64_t experience, int64_t required, int64_t levelReward);

    Balances _unprocessed;
    ::LevelUp _levelUp;
    std::optional<LevelProgressData> _levelProgress;
};
