/*
 * Works out where actors stand on the dialogue screen. Positions can wrap one another, and Values
 * resolves such a chain down to plain numbers on each call, so a changed preset or base shows up
 * at the next read. A transition feeds interpolated placements to a callback and then raises
 * OnComplete, on which a waiting dialogue node relies. The presets in NodeSettings supply the
 * named places and the first place of a new actor.
 */
#include "characters/dialogue/ActorPositions.h"

#include "engine/graphs/DialogueTree.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

std::string IDialogueActorPosition::ToString() const { return std::string(Type::Of(*this).ShortName()); }

void IAnimatedDialogueActorPosition::Skip() {
    // Listeners get the end placement before OnComplete lets the dialogue go on. CanSkip isn't
    // checked here, so that is up to the caller.
    OnSkip.Raise(Values());
    OnComplete.Raise();
}

void ActorPosition::Describe(TypeBuilder<ActorPosition>& type) {
    type.Field("Anchor", &ActorPosition::Anchor)
        .Field("Offset", &ActorPosition::Offset)
        .Field("Scale", &ActorPosition::Scale)
        .Field("Pivot", &ActorPosition::Pivot)
        .Field("Order", &ActorPosition::Order);
}

void ActorPositionDefault::Describe(TypeBuilder<ActorPositionDefault>& type) {
    type.Field("sourceName", &ActorPositionDefault::SourceName);
}

Shared<ActorPosition> ActorPositionDefault::Source() const { return NodeSettings::GetDefaultPosition(SourceName); }

void ActorPositionRelative::Describe(TypeBuilder<ActorPositionRelative>& type) {
    type.Field("BasePosition", &ActorPositionRelative::BasePosition)
        .Field("AnchorAdd", &ActorPositionRelative::AnchorAdd)
        .Field("OffsetAdd", &ActorPositionRelative::OffsetAdd)
        .Field("PivotAdd", &ActorPositionRelative::PivotAdd)
        .Field("ScaleMlt", &ActorPositionRelative::ScaleMlt)
        .Field("OrderAdd", &ActorPositionRelative::OrderAdd);
}

ActorPlacement ActorPositionRelative::Values() const {
    // Without a base, the sums start from the default placement: an AnchorAdd of (0.25, 0) then
    // gives the anchor (0.75, 0).
    const ActorPlacement base = BasePosition ? BasePosition->Values() : ActorPlacement();
    return {base.Anchor + AnchorAdd, base.Offset + OffsetAdd, base.Scale * ScaleMlt, base.Pivot + PivotAdd,
            base.Order + OrderAdd};
}

// ActorPositionTransition ---------------------------------------------------------------------------------------------

void ActorPositionTransition::Describe(TypeBuilder<ActorPositionTransition>& type) {
    type.Field("From", &ActorPositionTransition::From)
        .Field("To", &ActorPositionTransition::To)
        .Field("Duration", &ActorPositionTransition::Duration)
        .Field("Ease", &ActorPositionTransition::Ease)
        .Field("CanSkip", &ActorPositionTransition::CanSkip);
}

std::string ActorPositionTransition::ToString() const {
    return fmt::format("{}{} in {}s", From ? From->ToString() + " -> " : "", To ? To->ToString() : "", Duration);
}

Routine<> ActorPositionTransition::GetAnimation(ActorPlacement start, Action<const ActorPlacement&> apply) {
    if (From) start = From->Values();
    // A Duration of zero or less skips the loop, which also avoids the division by zero. With a
    // Duration of 1 and frames of 0.25 seconds, share takes the values 0.25, 0.5, 0.75 and 1.
    for (float share = 0; share < 1 && Duration > 0;) {
        share = std::min(share + static_cast<float>(Time::Delta()) / Duration, 1.0f);
        const float way = Eased(Ease, share);
        // The end is read anew each frame, so the move follows a target that changes on the way.
        ActorPlacement now = Values();
        now.Anchor = Lerp(start.Anchor, now.Anchor, way);
        now.Offset = Lerp(start.Offset, now.Offset, way);
        now.Pivot = Lerp(start.Pivot, now.Pivot, way);
        apply(now);
        co_await Frame();
    }
    // This puts the actor exactly on the end, whatever the easing returned last, and is the only
    // step when the loop was skipped.
    apply(Values());
    OnComplete.Raise();
}

// NodeSettings --------------------------------------------------------------------------------------------------------

void NodeSettings::Describe(TypeBuilder<NodeSettings>& type) {
    type.Base<Asset>().Field("Positions", &NodeSettings::Positions);
}

void NodeSettings::PositionPreset::Describe(TypeBuilder<PositionPreset>& type) {
    type.Field("Name", &PositionPreset::Name).Field("Position", &PositionPreset::Position);
}

void NodeSettings::SubscribeEvents() { DialogueTree::OnActorStateCreated.Add<&NodeSettings::PlaceNewActor>(); }

void NodeSettings::PlaceNewActor(DialogueActorState& state) { state.position.Set(GetDefaultPosition(state.index)); }

Shared<ActorPosition> NodeSettings::GetDefaultPosition(std::string_view presetName) {
    const std::vector<PositionPreset>& presets = Instance().Positions;
    // If a name occurs twice, the first preset wins. The caller shares the preset's own object, so
    // editing it changes the preset for everyone.
    const auto found = std::ranges::find(presets, presetName, &PositionPreset::Name);
    return found != presets.end() ? found->Position : nullptr;
}

Shared<ActorPosition> NodeSettings::GetDefaultPosition(int index) {
    const std::vector<PositionPreset>& presets = Instance().Positions;
    // With 3 presets, index 5 gives preset 2. The check for an empty list also keeps the modulo
    // from dividing by zero.
    return presets.empty() ? nullptr : presets[static_cast<size_t>(index) % presets.size()].Position;
}

std::string NodeSettings::GetPositionName(const IDialogueActorPosition& position) {
    for (const PositionPreset& preset : Instance().Positions) {
        // Objects are compared by address, so a copy with equal values has no name. For a position
        // that refers to a preset, pass the result of its GetReferencePosition.
        if (preset.Position.Get() == &position) return preset.Name;
    }
    return {};
}

}  // namespace Tolvar::SDK
