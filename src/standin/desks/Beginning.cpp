#include "standin/desks/Beginning.h"

std::vector<DeskWord> Beginning::Words() {
    return {{"player", "level:NUMBER", "begins at this level"},
            {"player", "chips:NUMBER", "with so many chips"},
            {"player", "vip:NUMBER", "with so many VIP points"},
            {"player", "played:NUMBER", "has played so many games today"},
            {"player", "optedin", "lets others use personal data, and may forbid it"},
            {"player", "optedout", "has forbidden it"}};
}

void Beginning::OnWebLogin(Account& account, JsonObject& answer) {
    if (std::exchange(_hasBegun, true))
        return;
    const auto read = [this](const char* word, int64_t otherwise) {
        const auto said = Said("player", word);
        return said ? said->toLongLong() : otherwise;
    };
    account.Level = static_cast<int32_t>(std::clamp<int64_t>(read("level", account.Level), 1, User::MaxLevel));
    account.Chips = read("chips", account.Chips);
    account.VipPoints = read("vip", account.VipPoints);
    JsonObject user = answer.GetObject("user");
    user["level"] = account.Level;
    answer["user"] = user;
}
