#include "screens/doors/StoreProductRow.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

constexpr std::array chipPictures{"1-handful", "2-two-stacks", "3-three-stacks", "4-sack",
                                  "5-tray",    "6-chest",      "7-great-chest",  "8-treasure-room"};
constexpr std::array ticketPictures{"1-single", "2-fan", "3-bundle", "4-roll", "5-three-bundles", "6-case"};
constexpr size_t favourite = 3;

// From small to large; with fewer products than pictures the middle ones are left out.
template <size_t Count>
QString PictureFor(const std::array<const char*, Count>& pictures, const char* kind, size_t place, size_t products) {
    const bool isOfSmallOnes = place < (products + 1) / 2;
    const size_t fromEnd = products - 1 - place;
    return QString("store/%1-%2").arg(kind, pictures.at(isOfSmallOnes ? place : Count - 1 - fromEnd));
}

} // namespace

std::vector<StoreProductRow> StoreProductRow::OfChips(const std::vector<ProductItem>& products,
                                                      const QString& currency) {
    const size_t count = std::min(products.size(), chipPictures.size());
    std::vector<StoreProductRow> rows;
    for (size_t i = 0; i < count; ++i) {
        const ProductItem& product = products[i];
        const QString amount = product.Amount().value_or(QString());
        StoreProductRow row{.Product = product.id,
                            .Art = PictureFor(chipPictures, "chips", i, count),
                            .Amount = amount,
                            .Price = product.Price(currency),
                            .IsFavourite = i == favourite};
        if (const auto before = product.AmountBeforeCampaign()) {
            row.Usual = *before;
            row.Better = "sale"; // a sale does not count the VIP points
        } else if (product.vip_point != 0) {
            row.Points = '+' + Formats::ChipFormat(product.vip_point);
        }
        if (row.Better.isEmpty() && product.HasVipAdvantage()) {
            row.Usual = std::exchange(row.Amount, product.VipAmount());
            row.Better = "vip";
        }
        rows.push_back(row);
    }
    return rows;
}

std::vector<StoreProductRow> StoreProductRow::OfTickets(const std::vector<ProductItem>& products,
                                                        const QString& currency) {
    const size_t count = std::min(products.size(), ticketPictures.size());
    const auto tickets = [](const QString& amount) { return Localization::Localized("x_ticket", {amount}); };
    std::vector<StoreProductRow> rows;
    for (size_t i = 0; i < count; ++i) {
        const ProductItem& product = products[i];
        StoreProductRow row{.Product = product.id,
                            .Art = PictureFor(ticketPictures, "tickets", i, count),
                            .Amount = tickets(product.Amount().value_or(QString())),
                            .Price = product.Price(currency)};
        if (product.vip_point != 0)
            row.Points = '+' + Formats::ChipFormat(product.vip_point);
        if (product.HasVipAdvantage()) {
            row.Usual = std::exchange(row.Amount, tickets(product.VipAmount()));
            row.Better = "vip";
        }
        rows.push_back(row);
    }
    return rows;
}
