#pragma once

#include "game/foundation/web/StoreRecords.h"

// A card: one product.
struct StoreProductRow {
    QString Product; // its id
    QString Art;
    QString Usual; // struck through above a better amount
    QString Amount;
    QString Better; // why: "vip", "sale" or nothing
    QString Points; // that count towards the next VIP grade
    QString Price;
    QString UsualPrice; // struck through, in the offers of a short time
    bool IsFavourite = false;

    FIELDS(Product, Art, Usual, Amount, Better, Points, Price, UsualPrice, IsFavourite)

    static std::vector<StoreProductRow> OfChips(const std::vector<ProductItem>& products, const QString& currency);
    static std::vector<StoreProductRow> OfTickets(const std::vector<ProductItem>& products, const QString& currency);
};
