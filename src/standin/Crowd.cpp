#include "standin/Crowd.h"

Account Crowd::Member(int64_t id) {
    constexpr std::array first{"Ahmet", "Buse", "Cem", "Dilek", "Engin", "Filiz", "Gökhan", "Hande", "İlker", "Jale"};
    constexpr std::array last{"Yılmaz", "Kaya", "Demir", "Şahin", "Çelik", "Arslan", "Koç"};
    const auto number = static_cast<size_t>(First - id);
    Account account;
    account.Id = id;
    account.Name = QString("%1 %2").arg(first[number % first.size()], last[number % last.size()]);
    account.Chips = 1'000 + static_cast<int64_t>(number) * 7'919 % 900'000;
    account.Level = static_cast<int32_t>(1 + number * 31 % 80);
    account.HavePlayed();
    return account;
}
