#include "screens/table/felt/TablePlaces.h"

TablePlaces::TablePlaces(double height, bool hasHand) : isHigh(height > usualHeight), drop(height - usualHeight) {
    rack.translate(0, drop);
    drawPile.ry() += drop;
    seats[0].translate(hasHand ? 0 : 858 - seats[0].x(), drop); // a spectator has no rack: that seat is in the middle
    if (!isHigh)
        return;
    boardFoot.setY(height - 436);
    piles = {{1792, height - 426}, {1672, 10}, {144, 10}, {24, height - 426}}; // between neighbours, as the turns go
    seats[1] = {1432, height - 410, 340, 100};
    seats[2].moveTop(26);
    seats[3] = {148, height - 410, 340, 100};
    menu.setY(30);
    talk.setY(30);
    stake = {256, 40};
    timeBonus = {492, 40};
    roundsEnd = {1648, 40};
    password = {1196, 40};
    share = {1322, 36};
    takenTile = {656, height - 424};
    leftFan = {508, height - 388};
    rightFan = {1356, height - 388};
    multiplier.setY(height - 320);
    handScore = {1340, height - 308};
    ownFace = {1730, height - 244};
    microphone = {920, height - 400};
    backToResult = {1008, height - 404};
}

double TablePlaces::beside(int place, double width, double gap) const {
    const QRectF& seat = seats[place];
    return seat.x() > boardFoot.x() ? seat.x() - gap - width : seat.right() + gap;
}

#include "moc_TablePlaces.cpp"
