#pragma once

#include "engine/navigation/Controller.h"
#include "screens/settings/StoreRating.h"

class StoreRatingView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool asksForOpinion MEMBER _asksForOpinion NOTIFY changed) // asks for words instead of stars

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

// With many stars the player is sent to the store, with few to support.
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
