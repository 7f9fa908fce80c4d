/*
 * Ties the deposits and the timer of `IConstructionSite` to an object of a map event. `OpenWindow`
 * leads to the deliveries or to the progress display, the base class runs the timer, and
 * `Complete` turns a finished build into a repaired site and pays for it. `underConstruction`
 * isn't saved: `SetRepaired` and `Deserialize` work it out anew from `repaired` and the end time.
 */
#include "construction/sites/ConstructionSite.h"

#include "construction/sites/UIConstruction.h"
#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/drawing/Sprite.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void ConstructionSite::Describe(TypeBuilder<ConstructionSite>& type) {
    type.Name("ConstructionSite")
        .Base<Component>()
        .Field("icon", &ConstructionSite::icon)
        .Field("title", &ConstructionSite::title)
        .Field("description", &ConstructionSite::description)
        .Field("price", &ConstructionSite::designedPrice)
        .Field("buildRewards", &ConstructionSite::designedRewards)
        .Field("buildDuration", &ConstructionSite::buildDuration)
        .Field("neededPlayerLevel", &ConstructionSite::neededPlayerLevel)
        .Operation("OpenWindow", &ConstructionSite::OpenWindow)
        .Operation("Complete", &ConstructionSite::Complete)
        .Operation("SetRepaired", &ConstructionSite::SetRepaired);
}

std::string ConstructionSite::Description() const { return Language::Get(description); }

void ConstructionSite::OpenWindow() {
    // A build whose time is over gets no window, since it only waits for `Complete`.
    if (IsReadyForComplete()) return;
    if (underConstruction) return ShowProgress();
    if (const auto window = GUIManager::GetWindow<UIConstruction>()) window->Open(Value(Ref(this)));
}

void ConstructionSite::Complete() {
    if (!IsReadyForComplete()) return;
    // Without an end time `IsReadyForComplete` no longer holds, so a second call pays no second
    // reward.
    endTime = {};
    SetRepaired(true);
    PlayerItems::Current()->AddItems(buildRewards, &GetObject(), ProcessMethod::NoCheck);
}

void ConstructionSite::SetRepaired(bool value) {
    repaired = value;
    underConstruction = !repaired && endTime.IsSet();
}

Shared<JsonObject> ConstructionSite::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("dep", JSONHelper::Serialize(depositedItems));
    saved->Set("et", endTime.End());
    return saved;
}

void ConstructionSite::Deserialize(const Shared<JsonObject>& saved) {
    depositedItems = KnownItems(JSONHelper::Deserialize<Item>(saved, "dep"));
    endTime = Deadline(JSONHelper::Get<int64_t>(saved, "et", 0));
    // The same formula as in `SetRepaired`, so that loading the save and marking the site as
    // repaired give the same result in either order.
    underConstruction = !repaired && endTime.IsSet();
}

bool ConstructionSiteIsReady::OnCheck() {
    const auto site = AgentAs<ConstructionSite>();
    return site && site->IsReadyForComplete();
}

}  // namespace Tolvar::SDK
