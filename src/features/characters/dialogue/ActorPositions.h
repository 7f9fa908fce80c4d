#pragma once

#include "core/config/DataManager.h"
#include "engine/animation/Ease.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/routines/Routine.h"
namespace Engine {
struct DialogueActorState;
}

namespace Tolvar::SDK {

/// The values that put an actor's rectangle at a place on the dialogue screen.
struct ActorPlacement {
    Vec2 Anchor{0.5f, 0}, Offset, Scale{1, 1}, Pivot{0.5f, 0};
    /// Actors with a higher order are drawn in front.
    int Order = 0;
};

/// A place on the dialogue screen, as designers describe it in graphs.
class IDialogueActorPosition : public Counted {
public:
    virtual ActorPlacement Values() const = 0;
    /// Returns the fixed position that this one finally refers to, or null.
    virtual const IDialogueActorPosition* GetReferencePosition() const { return this; }
    virtual std::string ToString() const;
};

/// A position that is reached over time. Its values are those of its end.
class IAnimatedDialogueActorPosition : public IDialogueActorPosition {
public:
    /// Raised when the end is reached, also through Skip.
    Event<> OnComplete;
    Event<const ActorPlacement&> OnSkip;

    bool CanSkip = true;

    /// Returns a routine that passes the placement to `apply` once a frame.
    virtual Routine<> GetAnimation(ActorPlacement start, Action<const ActorPlacement&> apply) = 0;
    void Skip();
};

class ActorPosition final : public IDialogueActorPosition, public ActorPlacement {
public:
    static void Describe(TypeBuilder<ActorPosition>& type);

    ActorPosition() = default;
    explicit ActorPosition(const ActorPlacement& values) : ActorPlacement(values) {}

    ActorPlacement Values() const override { return *this; }
};

/// Names a preset of NodeSettings. With an unknown name, it has the default values.
class ActorPositionDefault final : public IDialogueActorPosition {
public:
    static void Describe(TypeBuilder<ActorPositionDefault>& type);

    std::string SourceName;

    Shared<ActorPosition> Source() const;
    ActorPlacement Values() const override { return Source() ? Source()->Values() : ActorPlacement(); }
    const IDialogueActorPosition* GetReferencePosition() const override { return Source().Get(); }
    std::string ToString() const override { return SourceName; }
};

/// Another position, shifted and scaled.
class ActorPositionRelative final : public IDialogueActorPosition {
public:
    static void Describe(TypeBuilder<ActorPositionRelative>& type);

    Shared<IDialogueActorPosition> BasePosition = MakeShared<ActorPositionDefault>();
    Vec2 AnchorAdd, OffsetAdd, PivotAdd, ScaleMlt{1, 1};
    int OrderAdd = 0;

    ActorPlacement Values() const override;
    const IDialogueActorPosition* GetReferencePosition() const override {
        return BasePosition ? BasePosition->GetReferencePosition() : nullptr;
    }
};

/// An eased move. The scale and the order are those of its end throughout.
class ActorPositionTransition final : public IAnimatedDialogueActorPosition {
public:
    static void Describe(TypeBuilder<ActorPositionTransition>& type);

    /// If `From` is null, the move starts where the actor stands.
    Shared<IDialogueActorPosition> From, To = MakeShared<ActorPositionDefault>();
    float Duration = 1;  // in seconds
    Engine::Ease Ease = Engine::Ease::easeOutSine;

    ActorPlacement Values() const override { return To ? To->Values() : ActorPlacement(); }
    const IDialogueActorPosition* GetReferencePosition() const override {
        return To ? To->GetReferencePosition() : nullptr;
    }
    std::string ToString() const override;
    Routine<> GetAnimation(ActorPlacement start, Action<const ActorPlacement&> apply) override;
};

/// The named places on the dialogue screen. The actors of a dialogue start on them in turn.
class NodeSettings final : public Settings<NodeSettings> {
public:
    static void Describe(TypeBuilder<NodeSettings>& type);

    /// Where editing tools list these settings.
    static constexpr const char* Path = "Tolvar/Nodes";
    static constexpr const char* FinalPath = "Project/Tolvar/Nodes";

    /// Start-up hook. Gives each actor that a dialogue meets its first place.
    static void SubscribeEvents();

    struct PositionPreset {
        static void Describe(TypeBuilder<PositionPreset>& type);
        std::string Name = "Custom";
        Shared<ActorPosition> Position = MakeShared<ActorPosition>();
    };
    std::vector<PositionPreset> Positions;

    /// These return null if there is no such preset. The index wraps around.
    static Shared<ActorPosition> GetDefaultPosition(std::string_view presetName);
    static Shared<ActorPosition> GetDefaultPosition(int index);
    /// Returns the name of the preset that holds this very object, or an empty string.
    static std::string GetPositionName(const IDialogueActorPosition& position);

private:
    static void PlaceNewActor(DialogueActorState& state);
};

/// Marks a text field for editing tools as the name of a preset.
struct DialoguePositionReferenceAttribute {
    bool AllowEmpty = false;
};

/// Marks a field for editing tools as one whose class the designer picks.
struct PolymorphFieldAttribute {
    bool CanBeNull = false;
    std::vector<const Type*> Exclude;

    bool IsExcluded(const Type& type) const {
        return std::ranges::any_of(Exclude, [&](const Type* excluded) { return type.Is(*excluded); });
    }
};

}  // namespace Tolvar::SDK
