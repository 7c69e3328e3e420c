#pragma once

#include "screens/table/TableScene.h"

struct ClaimTimeBonusResponse;

// A chest that opens after some time of play. Its time runs only during games.
class TimeBonusChest {
public:
    explicit TimeBonusChest(TableScene scene);
    ~TimeBonusChest();

private:
    void SetGameOn(bool isOn);
    void OnPressed();
    void OnClaimed(const ClaimTimeBonusResponse& claimed);

    TableScene _scene;
    bool _isGameOn = false;
    Timer _collected;

public:
    Lifetime lifetime;
};
