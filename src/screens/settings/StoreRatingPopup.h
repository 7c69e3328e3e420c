#pragma once

#include "engine/navigation/Controller.h"
#include "screens/settings/StoreRating.h"

class StoreRatingView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool asksForOpinion MEMBER _asksForOpinion NOTIFY changed) // instead of stars

public:
    void AskForOpinion();

Q_SIGNALS:
    void rated(int stars);
    void postponed();
    void opinionPressed();
    void changed();

private:
    bool _asksForOpinion = false;
};

// Many stars lead to the store, few of them to support.
class StoreRatingPopup : public Popup<StoreRatingView> {
public:
    explicit StoreRatingPopup(StoreRating& rating) : _rating(rating) {}

    PanelName Panel() const override { return PanelName::StoreRatingPopup; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void Rate(int stars);
    void AskStore();

    StoreRating& _rating;
};
