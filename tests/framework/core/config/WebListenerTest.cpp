/*
 * Checks both ways in which a web page reaches the game: messages handed to registered listeners,
 * and start parameters read from JSON. SetData reads a function name and optional data from its
 * text and offers them to the listeners, while CallFunction starts from the game's side and needs
 * a bridge in WebListener::Instance. The test plugin records the calls it gets, or throws on
 * demand.
 */
#include "core/config/WebListener.h"

#include "core/data/JsonFormatter.h"
#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"

namespace Tolvar::SDK {
namespace {

struct PagePlugin final : Component, IWebListener {
    bool SetMessage(const std::string& function, const std::string& data) override {
        // Throws before anything is recorded, to show that one failing listener doesn't keep the
        // call from the next.
        if (fails) throw std::runtime_error("broken");
        calls += function + '(' + data + ')';
        return true;
    }
    std::string GetPluginName() const override { return "page"; }

    bool fails = false;
    std::string calls;
};

TEST(WebListener, OffersCallsToEveryListener) {
    TestCore core;
    WebListener::SetData("{}");
    EXPECT_EQ(core.TakeLog(), "Have No Web Listeners");
    SceneObject& object = SceneObject::Create("plugins");
    PagePlugin &broken = object.Add<PagePlugin>(), &sound = object.Add<PagePlugin>();
    broken.fails = true;
    // Sound is added twice, yet "ad()" is recorded once below: a repeated listener is not called
    // again.
    for (PagePlugin* plugin : {&broken, &sound, &sound}) WebListener::AddListener(plugin);
    // Empty text, text that is cut off and a message without "func" are passed over silently. Only
    // the last one reaches the listeners.
    for (const char* json : {"", "{\"func\":\"cut\"", R"({"msg":1})", R"({"func":"ad"})"}) WebListener::SetData(json);
    EXPECT_EQ(core.TakeLog(), R"(Error while processing message {"func":"ad"} broken)");

    WebListener::RemoveListener(&broken);
    // No bridge exists yet, so this call is dropped and leaves no trace in sound.calls.
    WebListener::CallFunction("unheard");
    WebListener::Instance = &SceneObject::Create("bridge").Add<WebListener>();
    WebListener::CallFunction("pay", TryParseObject(R"({"id": 5})"));
    EXPECT_EQ(sound.calls, R"(ad()pay({"id":5}))");
    // The bridge doesn't outlast one engine step here, so the call that needs it comes before.
    core.Step();
    EXPECT_FALSE(WebListener::Instance);
}

TEST(PlatformParams, ReadsWhatThePageGives) {
    const DeviceStandIn device({.platform = Platform::Windows});
    struct Case {
        const char* json;
        PlatformType platform;
        const char *company, *currency;
    };
    // Unreadable JSON gives NONE, while a readable object without "Platform" falls back to the
    // device's own, here Windows. The company id is given as the number 7 and arrives as text.
    for (const Case& c : {Case{"{\"a\":1", PlatformType::NONE, "", "UNK"}, Case{"{}", PlatformType::WIN, "", "UNK"},
                          Case{R"({"Platform": "web_vk", "Ads": {"CompanyId": 7}, "IAP": {"Currency": "EUR"}})",
                               PlatformType::WEB_VK, "7", "EUR"}}) {
        SCOPED_TRACE(c.json);
        const PlatformParams params(c.json);
        EXPECT_EQ(params.Platform, c.platform);
        EXPECT_EQ(params.ADSCompanyId, c.company);
        EXPECT_EQ(params.Currency, c.currency);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
