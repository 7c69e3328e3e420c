#pragma once

#include "engine/panels/PanelView.h"
#include "sdk/core/Timer.h"

// The logo, the ways to log in, and a bar that never stands still while a login is under way: after each step it creeps
// on, and only the last step lets it reach its end.
class LoginView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool hasButtons MEMBER _hasButtons NOTIFY changed)
    Q_PROPERTY(bool offersFacebook MEMBER _offersFacebook NOTIFY changed)
    Q_PROPERTY(bool isLoading MEMBER _isLoading NOTIFY changed)
    Q_PROPERTY(double progress MEMBER _progress NOTIFY progressChanged) // 0 to 1

public:
    void SetButtonsVisibility(bool areVisible);
    void OfferFacebook(bool isOffered);
    void StartProgress();
    Task<void> UpdateProgress(int percentage); // ends when the bar is full, or when a newer call moves it
    void StopProgress();

Q_SIGNALS:
    void guestPressed();
    void facebookPressed();
    void changed();
    void progressChanged();

private:
    Task<void> Run(int percentage, double speed, int run);

    bool _hasButtons = false;
    bool _offersFacebook = true;
    bool _isLoading = false;
    double _progress = 0;
    int _run = 0; // number of the latest call; it ends earlier ones
};
