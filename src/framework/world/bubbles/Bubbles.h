#pragma once

#include <map>

#include "core/data/Expression.h"
#include "core/enums/IEnumDictionary.h"
#include "core/Interfaces.h"
#include "world/bubbles/BubbleNode.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

enum class Icons : int;

/// Holds the prefabs, layout and scale of bubbles. A scene without this component shows no bubbles.
class Bubbles final : public Component {
public:
    static void Describe(TypeBuilder<Bubbles>& type);

    static constexpr const char* BubbleNodeName = "bubble node";

    static const Ref<Bubbles>& Instance() { return instance; }

    // Getting an object's node, which is created on first use ---------------------------------------------------------

    /// Places the node right above `root` if its size is known.
    static Ref<BubbleNode> GetBubbleNode(SceneObject& root);
    /// Places the node at `offset` from `root`, in world units.
    static Ref<BubbleNode> GetBubbleNode(SceneObject& root, Vec3 offset);
    /// Returns the node of the object that displays `thing`, or null while it has no such object.
    static Ref<BubbleNode> GetBubbleNode(const IObjectGetter& thing);

    // Shortcuts for groups --------------------------------------------------------------------------------------------

    /// Shows a group of these bubbles, replacing any existing group with the same key.
    static BubbleGroup& ShowCustom(BubbleNode& node, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles);
    static Ref<BubbleGroup> ShowCustom(SceneObject& root, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles);
    static Ref<BubbleGroup> Get(SceneObject& root, const OwnerKey& key);
    /// These hide the group that is shown, the group with a key, or all groups.
    static void Hide(SceneObject& root);
    static void Hide(SceneObject& root, const OwnerKey& key, float delay = 0);
    static void HideAll(SceneObject& root);

    // Prefabs ---------------------------------------------------------------------------------------------------------

    /// Returns the prefab for `type`, or null if there is none of class T. The same applies below.
    template<class T = Bubble>
    static Ref<T> GetPrefab(BubbleType type) {
        return Type::Cast<T>(FindPrefab(type).Get());
    }
    /// Returns the prefab whose class is exactly T.
    template<class T>
    static Ref<T> GetPrefab() {
        return Type::Cast<T>(FindPrefab(Type::Of<T>()).Get());
    }
    /// Returns an inactive copy of the prefab that belongs to no group.
    template<class T = Bubble>
    static Ref<T> BPrefab(BubbleType type) {
        return BPrefab(GetPrefab<T>(type));
    }
    template<class T>
    static Ref<T> BPrefab(const Ref<T>& prefab) {
        return prefab ? prefab->GetObject().Copy().template Find<T>() : nullptr;
    }

    // For nodes and groups --------------------------------------------------------------------------------------------

    /// Listeners may change the scale of all bubbles.
    static StaticEvent<float&> ModifyBubbleScale;
    /// Returns the scale of bubbles. It grows as the camera zooms out, partly compensating for the zoom.
    static float GetBubblesScale();
    /// Returns the place of bubble `index` of `count` on the configured arc.
    static BubblePlace CalculateBubblePosition(int index, int count);
    /// Returns whether the heads-up display currently hides all bubbles.
    static bool AreHidden() { return instance && instance->areHidden; }

    void OnCreate() override;

private:
    /// Logs prefabs that a lookup by class can never return.
    void CheckPrefabs() const;
    /// Returns the object that has the bubble node of `root`, which may be `root` itself.
    static Ref<SceneObject> FindNodeObject(SceneObject& root);
    static Ref<BubbleNode> FindNode(SceneObject& root);
    static Vec3 OffsetAbove(const ISizeDefine* thing);
    static Ref<Bubble> FindPrefab(BubbleType type);
    static Ref<Bubble> FindPrefab(const Type& type);
    void NoteUIVisibility(const std::string& part, bool isVisible);

    static constinit Ref<Bubbles> instance;

    Expression bubblePos = "i - ( C - 1 ) * 0.5";  // position on the arc of bubble i of C
    Expression bubbleX = "sin(pos * PI/9) * 2";
    Expression bubbleY = "(cos(pos * PI/9) - 1) * 2";
    Expression bubbleRotation = "pos * 20";
    std::map<std::pair<int, int>, BubblePlace> places;  // cache, keyed by index and count
    float bubbleScale = 1;
    Vec3 defaultBubbleNodePosition{0, 2.65f, 0};
    IEnumDictionary<BubbleType, Ref<Bubble>> bubblesByEnum;
    std::vector<Ref<Bubble>> prefabs;
    std::string guiGroup = "Bubbles";  // the HUD part that bubbles belong to
    bool areHidden = false;            // last reported state of that HUD part
};

template<class T>
Ref<T> BubbleGroup::AddPrefab(BubbleType type) {
    return AddPrefab(Bubbles::GetPrefab<T>(type));
}

template<class T>
Ref<T> BubbleGroup::AddPrefab() {
    return AddPrefab(Bubbles::GetPrefab<T>());
}

}  // namespace Tolvar::SDK
