#include "core/facades/InterstitialsTolvar.h"
#include "game/settings/UILanguageSelect.h"
#include "game/Types.h"
#include "gui/fonts/LanguageFontSwapperSettings.h"
#include "hud/dialogs/TestDialog.h"

namespace Tolvar::SDK {
namespace {

/// Only remembers the player's choice.
class InterstitialSwitch final : public Component, public IInterstitialsProvider {
public:
    bool Disabled() const override { return isOff; }
    void SetDisabled(bool isDisabled) override { isOff = isDisabled; }
    bool Block() const override { return false; }
    void SetBlock(bool) override {}
    bool AdLoaded() const override { return false; }
    bool IsInterstitialAdReady() const override { return false; }
    void ShowInterstitial(const std::string&) override {}

private:
    bool isOff = true;
};

class Settings : public testing::Test, public TestDialog {
protected:
    Settings() { Game::RegisterGameTypes(); }

    SceneObject& Spawn(const std::string& object) const {
        Write("part.json", R"({"object": )" + object + "}");
        return Assets::Get<Template>("part")->Spawn();
    }
};

TEST_F(Settings, APlayerWhoNeverPaidCanSwitchAdvertsOnButNotOff) {
    SceneObject& window = Spawn(R"({"components": [{"type": "UISettingsInterface", "adsButton": "#ads"}],
        "children": [{"components": [{"type": "ModeSwitcher", "key": "ads"}, {"type": "Button"}]}]})");
    InterstitialsTolvar::Install(&window.Add<InterstitialSwitch>());
    for (int i = 0; i < 2; ++i) {
        window.FindBelow<Button>(Search::All)->OnClick.Raise();
        EXPECT_EQ(InterstitialsTolvar::Disabled(), i == 0);
        Press(Language::Get("confirm"));
        EXPECT_FALSE(InterstitialsTolvar::Disabled());
    }
}

TEST_F(Settings, ALanguageButtonRestoresItsLetteringBeforeEachSwap) {
    Write("LanguageFontSwapperSettings.json", R"({"type": "LanguageFontSwapperSettings",
        "swappers": [{"Code": "KO", "Swaps": [{"fontResize": 1.25, "spacingResize": 1.5}]}]})");
    SceneObject& object = Spawn(R"({"components": [{"type": "Label", "key": "text", "fontSize": 30},
                                                   {"type": "UILanguageSelectButton", "Text": "#text"}]})");
    for (const LanguageCode code : {LanguageCode::KO, LanguageCode::KO, LanguageCode::EN}) {
        object.Find<UILanguageSelectButton>()->Init({code, "name"});
        EXPECT_EQ(object.Find<Label>()->FontSize(), code == LanguageCode::KO ? 37 : 30);
        EXPECT_EQ(object.Find<Label>()->LineSpacing(), code == LanguageCode::KO ? 1.5f : 1);
    }
}

TEST_F(Settings, AFlagButtonReportsItsLanguageAndGrowsWhileSelected) {
    SceneObject& object = Spawn(R"({"components": [{"type": "Rect", "size": [50, 30]}, {"type": "Image", "key": "flag"},
        {"type": "Button"}, {"type": "LanguageToggleButton", "flagImage": "#flag", "myLanguage": "RU"}]})");
    auto& entry = *object.Find<LanguageToggleButton>();
    entry.OnPress = Action<LanguageCode>(&entry, [&](LanguageCode code) { entry.SetActive(code == LanguageCode::RU); });
    for (int i = 0; i < 2; ++i) object.Find<Button>()->Click();
    EXPECT_FLOAT_EQ(object.Find<Rect>()->Size().x, 60);
    entry.SetActive(false);
    EXPECT_FLOAT_EQ(object.Find<Rect>()->Size().x, 50);
    EXPECT_EQ(LanguageToggleButton::ToStandartRegister("РУССКИЙ"), "Русский");
}

}  // namespace
}  // namespace Tolvar::SDK
