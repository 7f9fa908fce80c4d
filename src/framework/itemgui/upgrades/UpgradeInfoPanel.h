#pragma once

#include "core/data/StringHashed.h"
#include "core/data/TypeSerialized.h"
#include "core/runtime/UnlockCondition.h"
#include "entities/upgrades/UpgradeData.h"
#include "gui/binding/BDValues.h"
#include "gui/binding/BindableGUIItem.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentUpgradesData;
class EntityWindowBase;
class GUIList;
class ModeSwitcher;

/// One star of a row that shows an upgrade level.
class UpgradeInfoPanelItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<UpgradeInfoPanelItem>& type);

    enum class Modes { Empty, InProgress, Done };

    using GUIItem::Init;
    void Init(float fill, bool isEarned);

private:
    // Each of these is optional.
    Ref<ModeSwitcher> modes;
    Ref<Image> fillImage;
    Ref<SceneObject> fullProgressIndicator;
};

/// A list item that shows a value before and after an upgrade.
class UIDescriptionStat final : public BindableGUIItem<UpgradeData::Description::Stats> {
public:
    static void Describe(TypeBuilder<UIDescriptionStat>& type);

    BDString OldValue, NewValue;

private:
    void ApplyData(const UpgradeData::Description::Stats& stats) override;
};

/// Shows an entity's upgrade level and the price of the next one, with a button that opens the upgrade window. All of
/// its parts are optional. Its object should start inactive; `Init` shows it for entities that have upgrades.
class UpgradeInfoPanel final : public Component {
public:
    static void Describe(TypeBuilder<UpgradeInfoPanel>& type);

    /// The mode is `maxUpgrade` from the moment when at most one pack is left.
    enum class Modes { off, hasUpgrade, maxUpgrade };

    /// If `ownerWindow` is given, it opens again after the upgrade window has closed.
    void Init(const Ref<EntityBase>& entity, const Ref<EntityWindowBase>& ownerWindow = {});
    Modes Mode() const { return mode; }

    void OnDestroy() override;

private:
    void SetMode(Modes newMode);
    bool IsFor(const EntityBase& entity) const;
    void ShowLevel(const EntityBase& entity, const ComponentUpgradesData& upgrades) const;
    void ShowNextPack(const ComponentUpgradesData& upgrades) const;
    void OpenUpgradeWindow();

    TypeSerialized upgradeWindow = nullptr;  // by default, UIUpgradeInterface
    Shared<UnlockCondition> conditions;      // Until it holds, the mode is `off`.
    std::vector<StringHashed> categories;    // If it isn't empty, the panel is only shown for these.
    Ref<Label> titleText, levelText, LevelUpgrade, NextLevelUpgrade, upgradeDescription;
    Ref<Image> icon;
    Ref<GUIList> priceList, starList;
    Ref<Button> helpButton;
    Ref<ModeSwitcher> helpButtonModes, modeSwitcher;

    Modes mode = Modes::off;
    Ref<EntityBase> shown;
    Ref<EntityWindowBase> returnWindow;
};

}  // namespace Tolvar::SDK
