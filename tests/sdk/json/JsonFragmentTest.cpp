#include "sdk/core/json/JsonFragment.h"

#include "sdk/core/json/JsonPatch.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

std::string Spliced(const QByteArray& text) {
    try {
        return JsonFragment(text).ToString().toStdString();
    } catch (const std::invalid_argument&) {
        return "refused";
    }
}

} // namespace

TEST(JsonFragment, HoldsMembersAndOtherFragments) {
    JsonFragment event;
    event.Put("text", QString("\t\"\x7f") + "é");
    event.Put("rate", 0.1f);
    event.Put("none", std::optional<QString>());
    event.Put("infinite", INFINITY);
    JsonFragment body;
    body.ObjectBegin();
    body.Write(event);
    body.Put("list", JsonFragment("[ 1, {\"a\" : true} ]"));
    body.ObjectEnd();
    EXPECT_EQ(body.ToString().toStdString(),
              R"({"text":"\t\"\u007Fé","rate":0.1,"none":null,"infinite":null,"list":[1,{"a":true}]})");
    EXPECT_EQ(JsonFragment(body.ToString()), body);
    EXPECT_EQ(JsonFragment(R"({"a":[1],"b":2})", true).ToString(), "{\n\t\"a\":[\n\t\t1\n\t],\n\t\"b\":2\n}");
}

TEST(JsonFragment, RefusesWhatWouldNotBeJson) {
    JsonFragment object;
    object.ObjectBegin();
    EXPECT_THROW(object.Write(1), std::logic_error);
    EXPECT_THROW(object.ArrayEnd(), std::logic_error);
    object.ObjectKey("inner");
    object.ObjectBegin();
    EXPECT_THROW(object.Write(1), std::logic_error) << "the key was for the inner object";
    EXPECT_THROW(JsonFragment().ObjectEnd(), std::logic_error);

    for (const char* text : {"[1,]", "1,", "[1 2]", "[1 true]", "\"a", "\"\\q\"", "\"\\u12g4\"", "\"\\", "{]", "]",
                             "nul", "1.2.3", "1e5e", "1-2", "[,", "\"\n\"", ":"})
        EXPECT_EQ(Spliced(text), "refused") << text;
    EXPECT_EQ(Spliced(R"("a\\\"b" : "\u00e9")"), R"("a\\\"b":"\u00e9")");
    EXPECT_EQ(Spliced(""), "");
}

TEST(JsonPatch, IsReadAndWrittenAgain) {
    const QByteArray text =
        R"([{"path":"/a","value":null,"more":[{}],"op":"add"},{"op":"move","from":"/b","path":"/c"}])";
    const auto operations = JsonPatchOperation::Parse(text);
    const JsonFragment written = JsonPatchOperation::ToJson(operations);
    EXPECT_EQ(written.ToString(), R"([{"op":"add","path":"/a","value":null},{"op":"move","from":"/b","path":"/c"}])");
    EXPECT_EQ(JsonPatchOperation::Parse(written.ToString()), operations);
    EXPECT_THROW(JsonPatchOperation::Parse(R"([{"op":"patch"}])"), std::runtime_error);
    EXPECT_TRUE(JsonPatchOperation::Parse("null").empty());
}
