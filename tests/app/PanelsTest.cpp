#include "app/Application.h"
#include "support/Frames.h"
#include "window/Finger.h"

#include <gtest/gtest.h>

namespace {

// What is written must be seen as a whole: within its own width, its button and the screen.
void ExpectTextsFit(const QQuickItem& item, const QQuickItem* button) {
    if (!item.isVisible() || item.opacity() == 0)
        return;
    if (item.inherits("ButtonView"))
        button = &item;
    const QString text = item.inherits("QQuickText") ? item.property("text").toString() : "";
    if (!text.isEmpty() && item.property("elide").toInt() == Qt::ElideNone) {
        const double width = item.property("contentWidth").toDouble();
        const double room = item.width() > 0 ? item.width() : width;
        EXPECT_LE(width, room + 1) << text.toStdString();
        const double left = item.mapToItem(button ? button : &item, {}).x();
        const bool isLabelBelow = button && item.mapToItem(button, {}).y() >= button->height();
        if (button && !isLabelBelow)
            EXPECT_TRUE(left >= -1 && left + width <= button->width() + 1) << "on its button: " << text.toStdString();
    }
    for (const QQuickItem* child : item.childItems())
        ExpectTextsFit(*child, button);
}

} // namespace

// A missing part or an unbound name leaves a warning in the log, and that fails the test.
TEST(Panels, AllLoadAndFitInEveryLanguageAndShape) {
    Application application({});
    Finger finger(application.window);
    for (const char* language : {"tr", "en"}) {
        application.texts.Switch(language);
        for (const QSize size : {QSize(1440, 1080), QSize(1920, 1080), QSize(2520, 1080)}) {
            application.window.resize(size);
            for (const PanelRow& row : application.panels.Rows()) {
                SCOPED_TRACE(NameOf(row.name).toStdString() + ' ' + language + ' ' + std::to_string(size.width()));
                const auto panel = application.panels.Create(row.name);
                ASSERT_TRUE(panel);
                row.showSample(*panel);
                Play(600ms); // until it has sprung open
                finger.Draw();
                ExpectTextsFit(*panel, nullptr);
                panel->setVisible(false);
                finger.Draw(); // gives back what was drawn
            }
        }
    }
}
