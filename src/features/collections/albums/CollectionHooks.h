#pragma once

#include <string>
#include <vector>

#include "collections/albums/EntityCollections.h"
#include "gui/binding/BDValues.h"
#include "progression/stages/TutorialStage.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// Opens a lootbox, and completes as soon as any lootbox has been opened.
class TutorialConditionGiveLootbox final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionGiveLootbox>& type);

private:
    void Begin() override;

    int lootbox = 0;
};

/// Completes when an item arrives that lets the player complete one of the listed collections, or any collection if
/// none is listed. It doesn't test the collections when it begins.
class TutorialConditionWaitCollectionForComplete final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitCollectionForComplete>& type);

    std::string Autoname() const override { return collection.empty() ? ": Any" : ""; }

private:
    void Begin() override;

    std::vector<int> collection;  // record ids
};

/// Lets newly received goal items fly to its object once no window is open, and then plays an animation.
class CollectionOnGetItems final : public Component {
public:
    static void Describe(TypeBuilder<CollectionOnGetItems>& type);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void NoteUpdate(const EntityCollections::ItemUpdate& update);
    void OnRefill();

    Ref<StateAnimator> animator;  // optional
    std::string refillTrigger = "Refill";
    DisplayType refillType = DisplayType::Normal;

    std::vector<Ref<ItemData>> items;  // received, and not yet animated
};

/// Exposes to bound views whether any collection can be completed.
class PlayerCollectionsNotify final : public Component {
public:
    static void Describe(TypeBuilder<PlayerCollectionsNotify>& type);

    BDEnum<CollectionStatus> CollectionIconMode;

    void Check();

    void OnEnable() override;
    void OnDisable() override { whileEnabled.Clear(); }

private:
    Subscriptions whileEnabled;
};

}  // namespace Tolvar::SDK
