#include "sdk/platform/bridge/PluginCallbackBridge.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(PluginCallbackBridge, BringsAnswersToWhoAsked) {
    PluginCallbackBridge bridge;
    std::vector<PluginCallbackResult> heard;
    const auto hear = [&](const PluginCallbackResult& result) { heard.push_back(result); };
    auto owner = std::make_unique<Lifetime>();
    EXPECT_EQ(bridge.RegisterPluginCallback(*owner, hear), "1");
    EXPECT_EQ(bridge.RegisterPluginCallback(*owner, hear, true), "2");

    bridge.InvokeCallback(R"({"callbackId":1,"data":"fiyat","other":0})"); // a number will do
    ASSERT_EQ(heard.size(), 1);
    EXPECT_FALSE(heard[0].HasError());
    EXPECT_EQ(heard[0].AsJsonString(), R"({"callbackId":"1","data":"fiyat","error":null})");
    bridge.InvokeCallback(R"({"callbackId":"1","data":"receipt"})");
    EXPECT_EQ(heard.size(), 1) << "one answer only";
    const QString log = TakeLog().join('\n');
    EXPECT_TRUE(log.contains("cannot be found") && !log.contains("receipt"));

    for (int i = 0; i < 2; ++i)
        bridge.InvokeCallback(R"({"callbackId":"2","error":{"code":5}})");
    ASSERT_EQ(heard.size(), 3);
    EXPECT_EQ(heard[2].Error.As<JsonObject>()->GetInt("code"), 5);
    owner.reset();
    EXPECT_FALSE(bridge.UnregisterCallback("2")) << "it went with its owner";
    for (const char* bad : {"", "[]", "\"2\"", "{}", R"({"callbackId":null})"})
        bridge.InvokeCallback(bad);
    EXPECT_EQ(heard.size(), 3);
    EXPECT_EQ(TakeLog().size(), 6);
}

TEST(PluginCallbackBridge, GivesNoIdWhenItIsFullAndSurvivesItsCallbacks) {
    PluginCallbackBridge bridge;
    const Lifetime lifetime;
    const auto fail = [&](const PluginCallbackResult& result) {
        bridge.UnregisterCallback(result.CallbackId);
        throw std::runtime_error("no");
    };
    for (size_t i = 0; i < PluginCallbackBridge::MaxCallbacks; ++i)
        ASSERT_TRUE(bridge.RegisterPluginCallback(lifetime, fail, true));
    EXPECT_EQ(bridge.RegisterPluginCallback(lifetime, fail), std::nullopt);
    bridge.InvokeCallback(R"({"callbackId":"7"})");
    EXPECT_EQ(bridge.RegisterPluginCallback(lifetime, fail), "1026");
    EXPECT_EQ(TakeLog().size(), 2);
}
