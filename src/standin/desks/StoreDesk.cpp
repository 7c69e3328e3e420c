#include "standin/desks/StoreDesk.h"

#include <initializer_list>

namespace {

struct Offer {
    int64_t amount;
    double price; // in US dollars
};

constexpr double lirasForADollar = 40;
constexpr double eurosForADollar = 0.9;

JsonObject Prices(double dollars) {
    const auto text = [](double price) { return QString::number(price, 'f', 2); };
    return {{"USD", text(dollars)}, {"TRY", text(dollars * lirasForADollar)}, {"EUR", text(dollars * eurosForADollar)}};
}

JsonObject Package(const QString& product, const QString& type, std::initializer_list<Offer> offers) {
    JsonList products;
    for (const auto& [amount, price] : offers) {
        products.push_back(JsonObject{{"id", QString("%1_%2").arg(product).arg(products.size() + 1)},
                                      {"interval", QString::number(amount)},
                                      {"prices", Prices(price)},
                                      {"type", type},
                                      {"vip_point", static_cast<int64_t>(price * 10)}});
    }
    return {{"products", products}};
}

JsonObject SocialPackage() {
    const JsonObject product{
        {"id", "social_package"}, {"campaign", "SOCIAL_PACKAGE"}, {"prices", Prices(4.99)}, {"type", "chip"}};
    return {{"products", JsonList{product}}};
}

} // namespace

StoreDesk::StoreDesk(GameServer& server) : Desk(server) {
    Answer("npe/mobile_products.php", [](Account&, const HttpRequest&) -> JsonObject {
        return {{"DEFAULT", Package("chips", "chip",
                                    {{50'000, 0.99},
                                     {120'000, 1.99},
                                     {350'000, 4.99},
                                     {800'000, 9.99},
                                     {1'800'000, 19.99},
                                     {3'200'000, 29.99},
                                     {6'000'000, 49.99},
                                     {14'000'000, 99.99}})},
                {"MONEY", Package("tickets", "money", {{10, 0.99}, {25, 1.99}, {70, 4.99}, {160, 9.99}})},
                {"SOCIAL_PACKAGE", SocialPackage()}};
    });
}
