#pragma once

#include "engine/panels/Panels.h"
#include "standin/platform/SimulatedAds.h"

class AdPageView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(QStringList answers MEMBER _answers NOTIFY changed)
    Q_PROPERTY(int length MEMBER _length NOTIFY changed)  // in milliseconds; 0 for as long as the player wants
    Q_PROPERTY(QRectF strip MEMBER _strip NOTIFY changed) // the part that the ad covers; empty for a whole page

public:
    void Show(const AdPage& page);
    void Show(const AdStrip& strip);

Q_SIGNALS:
    void changed();
    void answered(int place);

private:
    QString _title;
    QStringList _answers;
    int _length = 0;
    QRectF _strip;
};

// Shows simulated ads where an ad network would cover the game, or a part of it. A page lies above everything; the back
// key acts as its cross.
class AdPages : public Single<AdPages> {
public:
    AdPages(Panels& panels, std::shared_ptr<SimulatedAds> ads);
    ~AdPages();

    static PanelRow Row();

    bool OnBack(); // false if no page is open

private:
    Task<int> Show(AdPage page);
    Undo Place(AdStrip strip);

    Panels& _panels;
    const std::shared_ptr<SimulatedAds> _ads;
    std::shared_ptr<AdPageView> _page;
    Timer _end;

public:
    Lifetime lifetime;
};
