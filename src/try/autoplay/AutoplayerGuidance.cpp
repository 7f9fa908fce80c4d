#include <algorithm>

#include "characters/avatar/EntityAvatar.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/Scene.h"
#include "entities/registry/PlayerEntities.h"
#include "exploring/guidance/PathIndicator.h"
#include "gui/pointers/FloatingElement.h"
#include "itemgui/shop/ShopItem.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/UIActiveQuest.h"
#include "try/autoplay/Autoplayer.h"
#include "try/Stage.h"
#include "world/camera/GameCamera.h"
#include "world/map/IOpenLand.h"
#include "world/map/Map.h"

namespace Try {

using namespace SDK;

namespace {

bool IsMarked(const SceneObject& object) {
    return std::ranges::any_of(Scenes::FindAll<FloatingElement>(), [&](const Ref<FloatingElement>& pointer) {
        return pointer->GetObject().IsActiveInScene() && pointer->GetTarget().Target.Get() == &object;
    });
}

bool IsSameKind(const SceneObject& a, const SceneObject& b) {
    const Ref<EntityView> first = a.Find<EntityView>(), second = b.FindAbove<EntityView>();
    return first && second && first->Entity() && second->Entity() &&
           &first->Entity()->EntityData() == &second->Entity()->EntityData();
}

/// Returns whether a tap on the object reaches it, what it carries, or another of its kind that stands before it. At
/// the end of a trail, a tap may reach anything. On closed land, it reaches the plot.
bool ReactsToTap(SceneObject& object) {
    if (!Stage::IsReachable(object)) return false;
    if (!OpenLand::IsOpen(object.Position())) return true;
    const bool isTrailEnd = static_cast<bool>(object.Find<PathIndicatorNode>());
    constexpr float Steps[] = {0, -0.4f, 0.4f}, Heights[] = {0, 0.5f, 1};
    const Ref<ISizeDefine> sized = object.Find<ISizeDefine>();
    const Vec3 size = sized ? sized->Size() : Vec3{1, 1, 1};
    for (const float x : Steps) {
        for (const float z : Steps) {
            for (const float height : Heights) {
                const Vec3 place = object.Position() + Vec3{x * size.x, height * size.y, z * size.z};
                const Vec3 point = Camera::Main()->WorldToScreen(place);
                const Ref<SceneObject> hit = Map::GetObjectAt({point.x, point.y});
                if (!hit) continue;
                if (!isTrailEnd && hit != &object && !hit->IsBelow(object) && !object.IsBelow(*hit) &&
                    !IsSameKind(object, *hit))
                    continue;
                const Ref<IClickable> clickable = hit->FindAbove<IClickable>();
                const auto* const thing = dynamic_cast<const IMapObject*>(clickable.Get());
                if (clickable && (thing == nullptr || thing->IsClickable())) return true;
            }
        }
    }
    return false;
}

/// Returns whether a trail on open ground ends on the screen, at something that reacts to a tap.
bool IsTrailShown() {
    return std::ranges::any_of(Scenes::FindAll<PathIndicatorNode>(), [](const Ref<PathIndicatorNode>& marker) {
        return marker->IsActiveAndEnabled() && marker->GetObject().Name() == "goal" && ReactsToTap(marker->GetObject());
    });
}

bool IsAnythingBeingBuilt() {
    return static_cast<bool>(
        PlayerEntities::Current()->FindFirst([](const EntityBase& entity) { return !entity.IsComplete(); }));
}

/// Returns whether the player can take what the row offers, or can do something about what is missing. A higher level
/// or a larger limit only comes with time.
bool CanBeHad(const ShopItem& offer) {
    return offer.Offer() && offer.Mode() != ShopItem::Modes::NeedLevel && offer.Mode() != ShopItem::Modes::BoughtOut;
}

/// Returns an empty text if the player sees what to do next: an offer in the shop, the explorer at work, the end of a
/// trail, or a marked object that the camera has gone to. Otherwise returns what is missing.
std::string FindGapInWay() {
    const std::vector<Ref<ShopItem>> offers = Scenes::FindAll<ShopItem>();
    if (std::ranges::any_of(offers, [](const Ref<ShopItem>& offer) {
            return offer->IsActiveAndEnabled() && CanBeHad(*offer) && Stage::IsReachable(offer->GetObject());
        })) {
        return "";
    }
    if (EntityAvatarManager::IsBusy() || Gestures::CanTap("interact/canvas") || Gestures::CanTap("dialogue/box"))
        return "";
    if (IsTrailShown()) return "";
    const std::vector<Ref<SceneObject>> shown = GameCamera::CurrentShowTargets();
    if (shown.empty() || !shown.front()) return "the camera goes nowhere";
    const std::string& name = shown.front()->Name();
    // The view follows what no trail leads to, such as the boat at the island.
    if (!PathIndicator::Instance() && !IsMarked(*shown.front())) return name + " isn't marked";
    return ReactsToTap(*shown.front()) ? "" : name + " is out of reach";
}

}  // namespace

bool Autoplayer::AskTheWay() {
    constexpr int MostTries = 4, LongestWait = 10;
    const std::string moment = Here() + (IsAnythingBeingBuilt() ? ", beside a building site" : "");
    for (const Ref<UiActiveQuestButton>& button : Scenes::FindAll<UiActiveQuestButton>()) {
        const Ref<QuestActionsOrder> quest = button->QuestActionsOrder();
        if (!button->IsActiveAndEnabled() || button->IsHiding() || !quest || !quest->Active()) continue;
        const std::vector<QuestActions::Objective> objectives = quest->Active()->GetObjectives();
        for (size_t i = 0; i < objectives.size(); ++i) {
            const std::string objective =
                fmt::format("objective {} of {} in the {}", i + 1, quest->OwnerQuest->Name(), moment);
            int& tries = triesToAsk[objective];
            if (objectives[i].IsComplete() || tries == MostTries) continue;
            // A lesson or another window may come in between. Then the player asks again later.
            ++tries;
            const bool isAsked = hands.TryTap(Gestures::PointOf(button->GetObject())) &&
                                 hands.TryTap(fmt::format("objectives/line/show#{}", i + 1));
            if (!isAsked) hands.Do("wait 1");  // after a lesson, the buttons are still on their way back
            std::string gap = "the button is out of reach";
            for (int waits = 0; isAsked && !gap.empty() && waits < LongestWait; ++waits) {
                hands.Do("wait 0.5");
                gap = FindGapInWay();
            }
            if (!gap.empty() && tries == MostTries)
                throw Failure(fmt::format("\"Show me\" is of no use for {}: {}", objective, gap));
            if (gap.empty()) tries = MostTries;
            return true;
        }
    }
    return false;
}

}  // namespace Try
