#include "debug/TilePlayground.h"
#include "app/Application.h"
#include "screens/table/felt/TableLayout.h"
#include "screens/table/felt/TileView.h"
#include "support/Frames.h"
#include "window/Finger.h"
#include "window/Items.h"

#include <gtest/gtest.h>

#include <set>

TEST(TilePlayground, LetsAllTilesBeDraggedTurnedStackedAndScattered) {
    Application application({});
    Finger finger(application.window);
    const auto playground = application.panels.Create(PanelName::TilePlayground);
    PanelView& panel = *playground;
    Play(2s);
    const auto tiles = FindAll<TileView>(&panel);
    ASSERT_EQ(tiles.size(), 106U);
    const auto places = [&tiles] {
        std::set<std::pair<double, double>> all;
        for (const TileView* tile : tiles)
            all.insert({tile->x(), tile->y()});
        return all.size();
    };
    EXPECT_GT(places(), 90U);
    QMetaObject::invokeMethod(&panel, "stack");
    Play(1s);
    EXPECT_EQ(places(), 1U);

    const TileView* upper = *std::ranges::max_element(tiles, {}, [](const TileView* tile) { return tile->z(); });
    finger.Press(*upper);
    Play(1s);
    finger.Release();
    EXPECT_TRUE(upper->Looks().isTurned || upper->Looks().face == "fake");
    finger.Press(*upper);
    finger.Move(panel.mapToScene(TablePlaces().rack.center()));
    finger.Release();
    Play(1s);
    EXPECT_TRUE(TablePlaces().rack.contains(upper->position()));
    EXPECT_EQ(places(), 2U);
}
