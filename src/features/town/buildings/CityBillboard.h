#pragma once

#include "core/localisation/LanguageReciever.h"
#include "entities/base/EntityBase.h"
#include "entities/views/IEntityView.h"
#include "gui/windows/WindowBase.h"
#include "progression/quests/QuestLogic.h"

namespace Engine {
class Label;
class WorldLabel;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// The billboard, which keeps the town's name.
class EntityCityBillboard final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityCityBillboard>& type) { type.Base<EntityBase>(); }

    /// The most UTF-16 units in a name.
    static constexpr size_t MaxNameLength = 100;

    /// Returns the current player's billboard, or null.
    static Ref<EntityCityBillboard> OfPlayer();

    Event<const std::string&> OnNameChanged;

    /// Returns the chosen name, or the default one in the current language.
    std::string CityName() const;
    bool IsDefaultName() const { return cityName.empty(); }
    /// Drops control characters and cuts a long name. A name that has only spaces is ignored.
    void SetCityName(std::string_view name);

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    std::string cityName;
};

/// Shows the town's name on the billboard, and lets the player change it with a tap.
class CityBillboard final : public LanguageReciever, public IEntityView {
public:
    static void Describe(TypeBuilder<CityBillboard>& type);

    struct Lettering {
        std::string text;
        float characterSize;
    };
    /// Breaks a long name into lines and chooses the size of its letters.
    static Lettering Arrange(const std::string& name, float maxCharacterSize);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void ChangedLanguage(LanguageCode) override { SetNameForBillboard(); }
    void SetNameForBillboard();
    bool OnTap(bool isOwner);

    Ref<WorldLabel> text;
    float MaxCharacterSize = 0.25f;
    float fontScale = 1;  // the label's font size for a character size of 1
    std::string titleText = "rename_city", placeholderText = "enter_text";
    std::string renameButton = "rename", cancelButton = "cancel";

    Ref<EntityCityBillboard> owner;
    std::string tempName;
    Subscriptions subscriptions;
};

/// The objective of giving the town a name. It is met at once in a scene without a billboard.
class CityBillboardRenamed final : public QuestLogic {
public:
    static void Describe(TypeBuilder<CityBillboardRenamed>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

private:
    static bool IsRenamed();
    void OnObjectiveStart() override;

    std::string questName = "CitybillboardQuest", actionText = "CitybillboardQuest_action";
};

/// A small window with the town's name, its population and the limit. The next press closes it.
class UIPopulationHint final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIPopulationHint>& type);

private:
    void OnOpen() override;

    Ref<Label> townName, currentPopulationText, maxPopulationText;
    Ref<ModeSwitcher> modes;  // Mode 1 is for a town that has reached its limit.
};

}  // namespace Tolvar::SDK
