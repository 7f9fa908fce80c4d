/*
 * Adds a check mark and an entrance animation to the item card. The overload with counts first
 * runs the inherited one, which calls the label overload and so clears the mark, and then sets the
 * mark again if the player has enough. A refresh after an inventory change takes the same path
 * with no delay.
 */
#include "itemgui/widgets/MarkedItemPrefab.h"

#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void MarkedItemPrefab::Describe(TypeBuilder<MarkedItemPrefab>& type) {
    type.Name("MarkedItemPrefab")
        .Base<ItemPrefab>()
        .Field("Mark", &MarkedItemPrefab::mark)
        .Field("Anims", &MarkedItemPrefab::anims)
        .Field("modes", &MarkedItemPrefab::modes);
}

void MarkedItemPrefab::OnCreate() {
    ItemPrefab::OnCreate();
    tweeners = GetObject().FindAllBelow<Tween>(Search::All);
    for (const Ref<Tween>& tween : tweeners) tween->SetEase(Ease::linear);
}

void MarkedItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, const std::string& label,
                            std::optional<Color> textColor) {
    ItemPrefab::Init(newEntry, label, textColor);
    if (mark) mark->SetActive(false);
    SetMode(ItemMode::NotMarked);
}

void MarkedItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, double needed, double owned, float delay) {
    ItemPrefab::Init(newEntry, needed, owned);
    // Comes before the check below, so that cards without a mark make their entrance too.
    if (anims) Start(ComeIn(delay));
    if (needed > owned) return;
    ShowMark(delay);
    SetMode(ItemMode::Marked);
}

Routine<> MarkedItemPrefab::ComeIn(float delay) {
    // Speed 0 holds the animation still until the delay is over.
    anims->SetSpeed(0);
    co_await Seconds(delay);
    anims->SetSpeed(1);
}

void MarkedItemPrefab::ShowMark(float delay) {
    if (mark) mark->SetActive(true);
    for (const Ref<Tween>& tween : tweeners) {
        tween->SetDelay(delay);
        // Rewinds first, so that the mark plays from its start on a reused card.
        tween->Reset();
        tween->PlayForward();
    }
}

}  // namespace Tolvar::SDK
