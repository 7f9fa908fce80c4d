/*
 * Checks what follows a watched video when a shortage is offered with a custom reward of five
 * wood. The button is caught from the dialog request and its action is called by hand, since the
 * fixture's dialog can't display it.
 */
#include "hud/dialogs/NeedResourcesPresetEx.h"
#include "hud/dialogs/TestDialog.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {
namespace {

TEST(NeedResourcesPresetEx, AVideoCompletesThePaymentOnlyForTheLastMissingItem) {
    // Five wood arrive in both passes and would cover either shortage, yet the action ends in
    // "paid" for one missing and in "declined" for three.
    for (const auto& [missing, outcome] : {std::pair{1, "paid; "}, {3, "declined; "}}) {
        TestDialog game(R"({"components": [{"type": "NeedResourcesPresetEx", "customAdAmount": ["items#wood 5"]}]})");
        Shared<GUIController::ButtonVideo> video;
        GUIController::CallDialog.Add(&game.Items(), [&](const GUIController::DialogRequest& dialog) {
            for (const GUIController::Element& element : dialog.elements) {
                if (auto* button = dynamic_cast<GUIController::ButtonVideo*>(element.Get())) video = Shared(button);
            }
        });
        TestItems::Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"({"coinToGems": {"1": "V"}})");
        game.Add("gem", 50);
        Payment::PurchaseShortage({game.Some("wood", missing)}, game.Note("paid"), game.Note("declined"), "test");
        EXPECT_EQ(video->Item->ToString(), "wood x5");
        game.Add("wood", 5);
        video->Action();
        EXPECT_EQ(game.TakeHeard(), outcome);
        game.TakeLog();  // the fixture's dialog has no template for the video button
    }
}

}  // namespace
}  // namespace Tolvar::SDK
