#pragma once

#include "engine/navigation/Controller.h"

// The texts and pictures of an introduction; an empty line is left out. See Introduction.qml.
struct IntroductionSheet {
    Q_GADGET
    Q_PROPERTY(QString title MEMBER Title)
    Q_PROPERTY(QString speech MEMBER Speech)
    Q_PROPERTY(QString text MEMBER Text)
    Q_PROPERTY(QString timeLeft MEMBER TimeLeft)
    Q_PROPERTY(QString action MEMBER Action)
    Q_PROPERTY(QString symbol MEMBER Symbol)
    Q_PROPERTY(QString art MEMBER Art)
    Q_PROPERTY(QString badge MEMBER Badge)
    Q_PROPERTY(QString frame MEMBER Frame)

public:
    QString Title;
    QString Speech;
    QString Text;
    QString TimeLeft;
    QString Action;
    QString Symbol; // on the button
    QString Art;
    QString Badge; // beside the picture, for example "x3"
    QString Frame = "gold";

    bool operator==(const IntroductionSheet&) const = default;
};

class IntroductionView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(IntroductionSheet sheet MEMBER _sheet NOTIFY changed)

public:
    static QUrl File() { return QUrl("qrc:/qt/qml/Okey/Campaigns/IntroductionPanel.qml"); }
    void Show(const IntroductionSheet& sheet);

Q_SIGNALS:
    void changed();
    void accepted();

private:
    IntroductionSheet _sheet;
};

// Asks whether the player wants what is introduced:
//
//     const auto popup = Make<IntroductionPopup>(PanelName::WatchAndEarnView, sheet);
//     co_await Campaigns::Instance().Present(popup);
//     if (popup->IsAccepted())
class IntroductionPopup : public Popup<IntroductionView> {
public:
    IntroductionPopup(PanelName panel, IntroductionSheet sheet) : _panel(panel), _sheet(std::move(sheet)) {}

    PanelName Panel() const override { return _panel; }
    bool IsAccepted() const { return _isAccepted; }

private:
    void OnViewLoaded() override;

    PanelName _panel;
    IntroductionSheet _sheet;
    bool _isAccepted = false;
};
