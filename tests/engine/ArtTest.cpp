#include "engine/content/Content.h"
#include "engine/kit/TilePictures.h"
#include "engine/panels/ThemeManager.h"

#include <QImageReader>

#include <gtest/gtest.h>

TEST(Art, DressesForTheSeason) {
    ThemeManager theme;
    const auto nameOf = [art = std::make_shared<Art>()](const QString& name) { return art->url(name).fileName(); };
    EXPECT_EQ(nameOf("ui/scenes/evening-town"), "evening-town.svg");
    for (const EnumName& season : EnumNames(ThemeType())) {
        theme.SetTheme(season.value);
        const bool isPlain = season.value == 0;
        const QString name = NameOf(theme.CurrentTheme()).toLower();
        EXPECT_EQ(nameOf("ui/scenes/evening-town"), isPlain ? "evening-town.svg" : "evening-town-" + name + ".svg");
        EXPECT_EQ(nameOf("ui/scenes/felt-blue"), "felt-blue.jpg") << "this picture has no season";
    }
    theme.SetTheme(static_cast<int32_t>(ThemeType::Winter));
    EXPECT_EQ(nameOf("ui/scenes/felt-green"), "felt-green-winter.jpg");
}

TEST(Art, LargePicturesAreBitmapsOfTheSameSize) {
    for (const char* name : {"ui/scenes/felt-green", "table/board/board", "table/racks/rack-classic"}) {
        const QString file = Art().url(name).toLocalFile();
        EXPECT_FALSE(file.endsWith(".svg"));
        EXPECT_EQ(QImageReader(file).size(), QImageReader(ContentPath("art/" + QString(name) + ".svg")).size());
    }
}

// What was drawn before in the same memory does not shine through.
TEST(Art, ATileLooksTheSameEachTime) {
    TilePictures pictures;
    const auto draw = [&pictures](const char* tile) {
        QSize size;
        return pictures.requestImage(tile, &size, {}).copy();
    };
    for (const char* tile : {"rack/red-7", "board/red-7"}) {
        const QImage first = draw(tile);
        EXPECT_EQ(first.pixelColor(0, 0).alpha(), 0) << "beside its round corner";
        EXPECT_EQ(draw(tile), first);
    }
}
