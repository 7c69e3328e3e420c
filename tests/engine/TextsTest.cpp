#include "engine/ScreenTest.h"
#include "engine/content/Content.h"
#include "game/foundation/localization/Localization.h"

#include <QQmlComponent>

TEST_F(ScreenTest, SpeaksTheLanguageOfThePlayer) {
    Texts texts(engine, {ContentPath("texts")});
    texts.Switch("tr");
    QQmlComponent component(&engine);
    component.setData("import QtQuick; Text { text: qsTrId('reconnect') }", {});
    const std::unique_ptr<QObject> label(component.create());
    const QString turkish = label->property("text").toString();
    texts.Switch("en");
    EXPECT_NE(label->property("text").toString(), turkish);
    EXPECT_EQ(Localization::CurrentLanguage(), Languages::English) << "numbers follow the language, too";
    EXPECT_FALSE(qtTrId("app_request_title").contains('{'));
    EXPECT_EQ(TakeLog(), QStringList());

    EXPECT_EQ(qtTrId("no such text"), "no such text");
    EXPECT_EQ(qtTrId("no such text"), "no such text");
    EXPECT_EQ(TakeLog().size(), 1);
    texts.Switch("tr");
}
