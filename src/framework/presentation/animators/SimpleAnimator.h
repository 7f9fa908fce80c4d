#pragma once

#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/animation/AnimationClip.h"
#include "engine/scene/Component.h"

namespace Engine {
class ClipPlayer;
}  // namespace Engine

namespace Tolvar::SDK {

/// Plays one clip of a list at a time, on the object's `ClipPlayer`, which it adds if there is none. The clips are
/// known by their own names, and the first is the default.
class SimpleAnimator final : public Component {
public:
    static void Describe(TypeBuilder<SimpleAnimator>& type);

    /// Returns the default clip, or null if the list is empty.
    Ref<AnimationClip> Clip() const { return clips.empty() ? nullptr : clips.front(); }
    void SetClip(Ref<AnimationClip> clip);
    /// Returns the first clip with this name, or null.
    Ref<AnimationClip> GetClip(std::string_view name) const;
    int GetClipCount() const { return static_cast<int>(clips.size()); }
    const std::vector<Ref<AnimationClip>>& Clips() const { return clips; }

    /// These show the clip's first pose at once. If there is no such clip, they return false and the current one goes
    /// on.
    bool Play() { return Play(Clip()); }
    bool Play(std::string_view name) { return Play(GetClip(name)); }
    bool Play(Ref<AnimationClip> clip);
    void Stop();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    /// The form that events call. An empty name means the default clip.
    void PlayNamed(const std::string& name) { name.empty() ? Play() : Play(name); }

    std::vector<Ref<AnimationClip>> clips;
    bool playAutomatically = true;
    Ref<ClipPlayer> player;
};

}  // namespace Tolvar::SDK
