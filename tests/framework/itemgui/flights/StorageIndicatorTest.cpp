/*
 * Follows a StorageIndicator through two arrivals: it appears when a flight starts, counts the
 * announced steps and hides some time after the last one. Its slider has to agree with the storage
 * even after changes made while it was hidden.
 */
#include "itemgui/flights/StorageIndicator.h"

#include "gui/sliders/UIValueSlider.h"
#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

TEST(StorageIndicator, IsSeenWhileSomethingArrives) {
    TestItemGui game;
    Image& icon = game.Part<Image>("#icon");
    auto& bar = game.Part<UIValueSlider>("#bar");
    auto& barn = game.Add<StorageIndicator>(R"({"icon": "#icon", "slider": "#bar"})");
    barn.GetObject().SetActive(true);
    barn.Init(game.Items().Storages().front()->StorageName());
    EXPECT_FALSE(icon.IsEnabled());

    TestItemGui::Own("bread", 4);
    // Two steps are announced, so both must be reported before the indicator may hide.
    barn.AnimationStart("flight", 100, 2);
    EXPECT_TRUE(icon.IsEnabled());
    barn.AnimationStep("flight");
    barn.AnimationStep("flight");
    game.Step(30, 0.1);
    EXPECT_FALSE(icon.IsEnabled());
    EXPECT_FALSE(bar.GetObject().IsActive());
    EXPECT_EQ(bar.RealValue(), game.Items().Storages().front()->CurrentAmount());

    TestItemGui::Own("bread", 1);  // spent while the indicator is hidden
    TestItemGui::Own("bread", 2);
    barn.AnimationStart("next flight", 100, 1);
    // The bar must start from the present amount, not from the one it showed last.
    EXPECT_EQ(bar.Value(), game.Items().Storages().front()->CurrentAmount());
}

}  // namespace
}  // namespace Tolvar::SDK
