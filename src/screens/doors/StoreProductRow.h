#pragma once

#include "game/foundation/web/StoreRecords.h"

// One product as a card of the store.
struct StoreProductRow {
    QString Product; // its id
    QString Art;
    QString Usual; // struck through above a better amount
    QString Amount;
    QString Better; // why it is better: "vip", "sale" or nothing
    QString Points; // points towards the next VIP grade
    QString Price;
    QString UsualPrice; // struck through, in offers for a short time
    bool IsFavourite = false;

    FIELDS(Product, Art, Usual, Amount, Better, Points, Price, UsualPrice, IsFavourite)

    static std::vector<StoreProductRow> OfChips(const std::vector<ProductItem>& products, const QString& currency);
    static std::vector<StoreProductRow> OfTickets(const std::vector<ProductItem>& products, const QString& currency);
};
