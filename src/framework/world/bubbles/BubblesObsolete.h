#pragma once

#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/BubbleText.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

enum class Icons : int;

/// A picture that is given either as a sprite or as one of the built-in icons.
struct BubblePicture {
    BubblePicture(const Ref<Sprite>& picture = {}) : sprite(picture) {}
    BubblePicture(Icons icon);

    Ref<Sprite> sprite;
};

/// An older way to make bubbles, with one template for each kind. Prefer Bubbles in new code.
///
/// The functions that begin with B return an inactive bubble that belongs to no group yet.
class BubblesObsolete final : public Component {
public:
    static void Describe(TypeBuilder<BubblesObsolete>& type);

    static Ref<Bubble> BClock() { return BPrefab(*instance->clockPrefab); }
    static Ref<Bubble> BSmile() { return BPrefab(*instance->smilePrefab); }
    static Ref<BubbleText> BText(float bonus);
    static Ref<Bubble> BZzz(float period = 2, float scale = 2);
    static Ref<BubbleIcon> BIcon(const BubblePicture& icon = {}, const Action<>& onClick = {});
    static Ref<BubbleIcon> BDrop(const BubblePicture& icon = {}, const Action<>& onClick = {});
    static Ref<BubbleIcon> BButton(const BubblePicture& icon, const Action<>& onClick = {});
    static Ref<BubbleIcon> BCustom(const BubblePicture& icon, const Action<>& onClick = {});
    /// A progress bubble keeps its template's picture.
    static Ref<BubbleFill> BProgress(float progress = 0);
    static Ref<BubbleFill> BProgress(Event<float>& onProgressUpdate);
    /// Copies `original`, adding a plain Bubble if it has none.
    static Ref<Bubble> BPrefab(const SceneObject& original);

    /// These two return the existing group if it is already shown.
    static Ref<BubbleGroup> ShowCancel(SceneObject& root, const Action<>& onCancel);
    static Ref<BubbleGroup> ShowConfirm(SceneObject& root, const Action<>& doFlip);
    static void HideConfirm(SceneObject& root);
    /// With `destroyIn`, the group is removed after that many seconds.
    static Ref<BubbleGroup> ShowIcon(SceneObject& root, const BubblePicture& icon, const Action<>& onConfirm = {},
                                     std::optional<float> destroyIn = {});
    static void HideIcon(SceneObject& root);
    static void ShowShine(SceneObject& root);
    static Ref<SceneObject> GetShine() { return instance->shinePrefab; }
    /// These return the button of the older and of the newer icon, if the shown group has exactly two.
    static Ref<Button> GetConfirmBubble(SceneObject& root) { return ButtonOfPair(root, 1); }
    static Ref<Button> GetCancelBubble(SceneObject& root) { return ButtonOfPair(root, 0); }

    void OnCreate() override { instance = this; }

private:
    static Ref<BubbleIcon> MakeIcon(const SceneObject& original, const BubblePicture& icon, const Action<>& onClick);
    static Ref<Button> ButtonOfPair(SceneObject& root, size_t age);

    static inline constinit Ref<BubblesObsolete> instance;

    Ref<SceneObject> iconPrefab, progressPrefab, customButtonPrefab, buttonIconPrefab, coinPrefab, goodsPrefab,
        zzzPrefab, smilePrefab, shinePrefab, textPrefab, dropPrefab, clockPrefab, animalPrefab;
};

}  // namespace Tolvar::SDK
