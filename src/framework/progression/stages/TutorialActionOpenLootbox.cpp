/*
 * Opens a lootbox with the options set on the stage and completes when the controller reports it
 * collected. If TryOpen refuses, Begin completes the stage itself, since there is no box to wait
 * for.
 */
#include "progression/stages/TutorialActionOpenLootbox.h"

#include "entities/base/EntityData.h"

namespace Tolvar::SDK {

void TutorialActionOpenLootbox::Describe(TypeBuilder<TutorialActionOpenLootbox>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/OpenLootbox")
        .Field("lootbox", &TutorialActionOpenLootbox::lootbox)
        .Field("level", &TutorialActionOpenLootbox::level)
        .Field("addMethod", &TutorialActionOpenLootbox::addMethod)
        .Field("presetReward", &TutorialActionOpenLootbox::presetReward)
        .Field("owner", &TutorialActionOpenLootbox::ownerId)
        .Field("overrideMajorCharacter", &TutorialActionOpenLootbox::overrideMajorCharacter)
        .Field("majorCharacter", &TutorialActionOpenLootbox::majorCharacter)
        .Field("overrideMinorCharacter", &TutorialActionOpenLootbox::overrideMinorCharacter)
        .Field("minorCharacter", &TutorialActionOpenLootbox::minorCharacter)
        .Field("inQueue", &TutorialActionOpenLootbox::inQueue)
        .Field("playDropEffect", &TutorialActionOpenLootbox::playDropEffect);
}

void TutorialActionOpenLootbox::Begin() {
    // The phase is captured when the stage begins. Reading it only inside the callback would
    // compare it with itself, and a late callback could then complete a stage that has already
    // moved on.
    const auto onCollected = [this, begun = Phase()] {
        if (Phase() == begun) Complete();  // The stage may have been ended while the box was on show.
    };
    // A character set on the stage counts only if its override flag is on; otherwise a default
    // LootboxFigure is passed and the set value is ignored.
    const LootboxController::Options options{
        .level = level,
        .majorCharacter = overrideMajorCharacter ? majorCharacter : LootboxFigure(),
        .minorCharacter = overrideMinorCharacter ? minorCharacter : LootboxFigure(),
        .ownerId = ownerId,
        .addMethod = addMethod,
        .presetReward = ItemLight::AsItems(presetReward),
        .inQueue = inQueue,
        .playDropEffect = playDropEffect,
        .onCollected = Action<>(this, onCollected)};
    if (!LootboxController::TryOpen(lootbox, options)) Complete();
}

}  // namespace Tolvar::SDK
