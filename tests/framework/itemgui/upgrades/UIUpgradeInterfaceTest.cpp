/*
 * Runs the upgrade window against a building's real upgrade levels and payment. The constructor
 * spawns the interface from templates; tests then open the window for the bakery, press Upgrade
 * and answer the dialog through the action that TakeButton hands out. If items are short, Payment
 * reports it to a listener, and the test accepts or declines that offer.
 */
#include "itemgui/upgrades/UIUpgradeInterface.h"

#include "engine/assets/Template.h"
#include "entities/upgrades/TestUpgrades.h"
#include "itemgui/Types.h"
#include "itemgui/upgrades/UpgradeInfoPanel.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

namespace {

class UIUpgradeInterfaceTest : public TestUpgrades {
protected:
    UIUpgradeInterfaceTest() : TestUpgrades(RegisterItemGuiTypes) {
        // The list in the interface names this template as its prefab, so it is written before the
        // interface is spawned.
        Write("row.json", R"({"object": {
            "components": [{"type": "Rect"}, {"type": "UIUpgradeInterfaceItem", "entityIcon": "#icon"}],
            "children": [{"components": [{"type": "Rect"}, {"type": "Image", "key": "picture"},
                                         {"type": "IconPrefab", "key": "icon", "Image": "#picture"}]}]}})");
        Write("interface.json", R"({"object": {
            "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [{
                "components": [{"type": "Rect"}, {"type": "UIUpgradeInterface", "panel": "#panel", "upgradeList": "#list"}],
                "children": [
                    {"components": [{"type": "Rect"}, {"type": "UpgradeInfoPanel", "key": "panel"}]},
                    {"components": [{"type": "Rect"}, {"type": "GUIList", "key": "list", "prefab": "row"}]}]}]}})");
        Assets::Get<Template>("interface")->Spawn();
        Payment::OnConfirmationRequested.Add(&listener, [this](const Payment::Shortage& shown) { offer = shown; });
        Step(20);
    }

    static UIUpgradeInterface& Window() { return *GUIManager::GetWindow<UIUpgradeInterface>(); }
    // Upgrade just brings up the dialog. The action taken from its button is what starts the
    // payment, so the two calls must stay in this order.
    void UpgradeAndConfirm() {
        Window().Upgrade();
        TakeButton()();
    }

    // Stays empty until a payment falls short. Reading it through value() throws if no offer came.
    std::optional<Payment::Shortage> offer;
};

TEST_F(UIUpgradeInterfaceTest, APriceGivenAsAFormulaMustBePaidOrBought) {
    Give("wood", 1);
    Give("gem", 5);
    ASSERT_TRUE(Window().Open(&The("bakery")));
    UpgradeAndConfirm();
    // The price is 2 wood and 1 is owned, so one is missing. Declining leaves the level alone,
    // while accepting buys the missing wood for one gem and uses up the owned one.
    EXPECT_EQ(Names(offer.value().items), "wood x1");
    offer->decline();
    EXPECT_EQ(Upgrades().UpgradeLevel(), 0);

    UpgradeAndConfirm();
    offer->accept();
    EXPECT_EQ(Upgrades().UpgradeLevel(), 1);
    EXPECT_EQ(Count("wood"), 0);
    EXPECT_EQ(Count("gem"), 4);
}

TEST_F(UIUpgradeInterfaceTest, APackWithoutAPriceIsTakenWithoutADialog) {
    // The step from level 2 has no price and leads to the last level, so one upgrade checks both
    // the missing dialog and the change of the panel's mode.
    Upgrades().ForceSetLevel(2);
    ASSERT_TRUE(Window().Open(&The("bakery")));
    const auto panel = Window().GetObject().FindBelow<UpgradeInfoPanel>();
    EXPECT_EQ(panel->Mode(), UpgradeInfoPanel::Modes::hasUpgrade);
    Window().Upgrade();
    EXPECT_TRUE(dialog.empty());
    EXPECT_EQ(Upgrades().UpgradeLevel(), 3);
    EXPECT_EQ(panel->Mode(), UpgradeInfoPanel::Modes::maxUpgrade);
}

TEST_F(UIUpgradeInterfaceTest, ConfirmingForARemovedBuildingTakesNothing) {
    Give("wood", 9);
    ASSERT_TRUE(Window().Open(&The("bakery")));
    Window().Upgrade();
    The("bakery").Destroy();
    // The action may have died with the building, and calling it is tried only if it is living.
    // Either way the wood must stay.
    if (const Action<> confirm = TakeButton(); confirm.IsLiving()) confirm();
    EXPECT_EQ(Count("wood"), 9);
}

}  // namespace

}  // namespace Tolvar::SDK
