/*
 * Holds a quest that counts taps on chosen clicker groups and a tutorial step that lays an item on
 * the map. The quest adds to its progress from the manager's click event, reports completion when
 * the count is reached, and saves nothing of its own but that progress. The tutorial step hands
 * its work to ItemObject and finishes in the same call.
 */
#include "gathering/clickers/ClickerStages.h"

#include <fmt/format.h>

#include "core/data/JSONHelper.h"
#include "core/localisation/ExLocalization.h"
#include "engine/drawing/Sprite.h"
#include "entities/map/ExShow.h"
#include "gathering/clickers/ClickerManager.h"
#include "gathering/clickers/ItemObject.h"

namespace Tolvar::SDK {

void QuestLogicUseClicker::Describe(TypeBuilder<QuestLogicUseClicker>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/UseClicker")
        .Constant("Description", "Использовать кликеры указанных типов нужное число раз")
        .Field("ClickerTypes", &QuestLogicUseClicker::clickerTypes)
        .Field("Count", &QuestLogicUseClicker::count)
        .Field("Icon", &QuestLogicUseClicker::icon)
        .Field("ClickerName", &QuestLogicUseClicker::clickerName)
        .Field("ClickerHint", &QuestLogicUseClicker::clickerHint);
}

void QuestLogicUseClicker::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    ListenUntilEnd(ClickerManager::OnClicked, [this](const ClickerManager::Click& click) {
        // The list is only tested for a match, so an index that is listed twice still adds one per
        // tap. With a count of 10, the tenth matching tap reports completion.
        if (std::ranges::count(clickerTypes, click.group.Index()) > 0) ReportProgress(++progress >= count);
        return true;
    });
}

void QuestLogicUseClicker::OnObjectiveStart() {
    // Progress may have been loaded from a save and already meet the count, in which case no
    // further tap should be needed.
    if (progress >= count) Complete();
}

std::optional<QuestLogic::Info> QuestLogicUseClicker::GetObjectivesInfo() {
    return Info{.Owner = this,
                .Text = Language::Get("QuestUseClicker") + ": " + ExLocalization::CapitalLocalize(clickerName.Tag()),
                .progress = static_cast<double>(progress),
                .MaxProgress = static_cast<double>(count),
                .icon = icon,
                .Hint = clickerHint.IsAssigned() ? clickerHint.Text() : ""};
}

void QuestLogicUseClicker::Show() {
    const Ref<ClickerManager>& manager = ClickerManager::Instance();
    if (!manager || clickerTypes.empty()) return;
    // The second search, with the flag off, runs only if the first finds nothing. If both are
    // empty there is nothing to point at, and the timer is shown instead.
    std::vector<Ref<SceneObject>> objects = manager->GetGroupEntities(clickerTypes, true);
    if (objects.empty()) objects = manager->GetGroupEntities(clickerTypes, false);
    if (!objects.empty()) return ExShow::ShowObject(&Root()->AsComponent(), objects);
    // Only the first listed group supplies the timer, even if another would be ready sooner. The
    // check for an empty list above makes front() valid.
    Start(ClickerManager::ShowAppearTimer(manager->FindGroup<PrefabGroup>(clickerTypes.front())));
}

Shared<JsonObject> QuestLogicUseClicker::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("p", progress);
    return saved;
}

void QuestLogicUseClicker::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    progress = JSONHelper::Get(saved, "p", 0);
}

// TutorialActionSpawnItem ---------------------------------------------------------------------------------------------

void TutorialActionSpawnItem::Describe(TypeBuilder<TutorialActionSpawnItem>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/SpawnItem")
        .Field("Item", &TutorialActionSpawnItem::item)
        .Field("Position", &TutorialActionSpawnItem::position)
        .Field("CustomImage", &TutorialActionSpawnItem::customImage);
}

std::string TutorialActionSpawnItem::Autoname() const {
    const std::string base = TutorialAction::Autoname();
    // Three pieces of an item named Wood give the base name followed by "Wood x 3".
    return item.data ? fmt::format("{} {} x {}", base, item.data->Name(), item.count) : base;
}

void TutorialActionSpawnItem::Begin() {
    if (item.data) {
        ItemObject& lying = ItemObject::Create(*item.AsItem(), position);
        // Must follow Create, which sets the item's own icon. The custom picture isn't part of the
        // save, so after a load the item shows its own icon again.
        if (customImage) lying.SetPicture(customImage);
    }
    // Completes without an item too, so an unset field doesn't hold up the tutorial.
    Complete();
}

}  // namespace Tolvar::SDK
