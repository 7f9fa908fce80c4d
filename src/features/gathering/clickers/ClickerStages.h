#pragma once

#include "core/localisation/StringLocale.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

/// Asks the player to tap a number of clickers of the given groups.
class QuestLogicUseClicker final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicUseClicker>& type);

    std::optional<Info> GetObjectivesInfo() override;
    /// Shows the nearest clicker, or else the time until the next one may appear.
    void Show() override;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    std::vector<int> clickerTypes;  // The indexes of the groups.
    int count = 10;
    Ref<Sprite> icon;
    StringLocale clickerName = "Clickers", clickerHint;

    int progress = 0;
};

/// Puts an item on the map for the player to pick up.
class TutorialActionSpawnItem final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSpawnItem>& type);

    std::string Autoname() const override;

private:
    void Begin() override;

    ItemLight item;
    Vec3 position;
    Ref<Sprite> customImage;
};

}  // namespace Tolvar::SDK
