#pragma once

#include "core/localisation/StringLocale.h"
#include "progression/stages/TutorialStage.h"

// Stages that change how the targets look. Their changes stay after the stage has ended.

namespace Engine {
class Material;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class Bubble;

/// Shows a bubble above the targets. With neither `Icon` nor `CustomBubble`, it removes that bubble.
class TutorialActionShowBubble final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionShowBubble>& type);

    bool FirstTargetOnly = true;
    /// The seconds until the bubble is removed. With 0 it stays.
    float Time = 5;
    Ref<Sprite> Icon;
    Ref<Bubble> CustomBubble;

    static constexpr const char* GroupKey = "_icon";

private:
    void Begin() override;
    void ApplyBubble(SceneObject& object) const;
};

/// Adds the bubble node of each entity target to the interface targets.
class TutorialActionSelectBubbleNode final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSelectBubbleNode>& type);

    /// Removes all other targets.
    bool AutoClearTargets = true;
    /// The key of a bubble group, which is taken instead of the node if it exists.
    std::string TargetBubble;

private:
    void Begin() override;
};

/// Plays an effect of the pool "particles" at the first target, or at `position`.
class TutorialActionPlayEffect final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlayEffect>& type);

    std::string EffectName = "Puff";
    bool atTarget = true;
    Vec3 position;
    bool ChangeScale = false;
    Vec3 Scale{1, 1, 1};

    std::string Autoname() const override;

private:
    void Begin() override;
    void PlayEffect(Vec3 point) const;
};

/// Sets the material of all sprites of the targets.
class TutorialActionSwapMaterials final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSwapMaterials>& type);

    Ref<Engine::Material> Material;

private:
    void Begin() override;
};

/// Sets the text of the first interface target that is a label.
class TutorialActionModifyText final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionModifyText>& type);

    StringLocale Text;

    std::string Autoname() const override;

private:
    void Begin() override;
};

class TutorialActionVibrate final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionVibrate>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
