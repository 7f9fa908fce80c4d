#pragma once

#include "core/data/TypeSerialized.h"
#include "entities/upgrades/UpgradeData.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/lists/GUIItem.h"

namespace Engine {
class Button;
class Graphic;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentUpgradesData;
class GUIList;
class IconPrefab;
class ModeSwitcher;
class UpgradeInfoPanel;

/// A row of the upgrade window, which shows the effect of one pack. Only `entityIcon` is required.
class UIUpgradeInterfaceItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<UIUpgradeInterfaceItem>& type);

    enum class Modes { Later, Next, Taken };

    using GUIItem::Init;
    void Init(const ComponentUpgradesData& upgrades, int packIndex);

    void OnCreate() override;

private:
    void ShowIcons(const UpgradeData::Description& description) const;
    void ShowHelp();

    Ref<Label> levelStar, helpText;
    Ref<IconPrefab> entityIcon;
    Ref<GUIList> subicons, stars, stats;
    Ref<IconPrefab> SingleItem;     // Replaces the list `subicons` if that would have one item.
    Ref<Graphic> scrollNonDrawing;  // Takes touches while there are several sub-icons to scroll.
    Ref<ModeSwitcher> mode;
    Ref<Button> helpButton;

    std::string help;
};

/// Lists an entity's upgrades and lets the player take the next one.
class UIUpgradeInterface final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIUpgradeInterface>& type);

    static constexpr const char* paymentTag = "upgrade";

    /// Asks the player to confirm the price of the next pack, or takes it at once if it has none.
    void Upgrade();

protected:
    using EntityWindowBase::TryOpen;
    bool TryOpen(const Ref<EntityBase>& entity) override;
    void OnOpen() override;

private:
    enum ButtonModes { HasNext = 1, AllTaken = 2 };

    void Init(const ComponentUpgradesData& upgrades);
    void Take(EntityBase& entity, int packIndex);
    /// Fills the window again.
    void Reload(EntityBase& entity);
    void OnUpgraded(ComponentUpgradesData& upgrades);

    Ref<UpgradeInfoPanel> panel;
    Ref<GUIList> upgradeList;
    // These are optional.
    Ref<Button> upgradeButton, upgradeFreeButton;
    Ref<ModeSwitcher> upgradeButtonModes;
    Ref<Label> upgradeButtonSpeedupPrice;
    bool customRepairWindow = false;  // Opens `repairWindow` in place of the confirmation dialog.
    TypeSerialized repairWindow = nullptr;
};

}  // namespace Tolvar::SDK
