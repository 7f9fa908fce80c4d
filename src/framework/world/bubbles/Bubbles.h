#pragma once

#include <map>

#include "core/data/Expression.h"
#include "core/Interfaces.h"
#include "world/bubbles/BubbleNode.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

enum class Icons : int;

/// Knows how bubbles look, where they stand and how large they are. Without one in the scene there are none.
class Bubbles final : public Component {
public:
    static void Describe(TypeBuilder<Bubbles>& type);

    static constexpr const char* BubbleNodeName = "bubble node";

    static const Ref<Bubbles>& Instance() { return instance; }

    // The node of a thing, made when there is none yet ----------------------------------------------------------------

    /// Right above it, if it says how large it is.
    static Ref<BubbleNode> GetBubbleNode(SceneObject& root);
    /// So far from it, in units of the world.
    static Ref<BubbleNode> GetBubbleNode(SceneObject& root, Vec3 offset);
    /// Of what shows an entity, or whatever it is; none while nothing does.
    static Ref<BubbleNode> GetBubbleNode(const IObjectGetter& thing);

    // Groups in one step ----------------------------------------------------------------------------------------------

    /// With these bubbles, in place of an older group of that key.
    static BubbleGroup& ShowCustom(BubbleNode& node, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles);
    static Ref<BubbleGroup> ShowCustom(SceneObject& root, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles);
    static Ref<BubbleGroup> Get(SceneObject& root, const OwnerKey& key);
    /// The shown group, that of a key, or all.
    static void Hide(SceneObject& root);
    static void Hide(SceneObject& root, const OwnerKey& key, float delay = 0);
    static void HideAll(SceneObject& root);

    // How they look ---------------------------------------------------------------------------------------------------

    /// None when there is no T for this type, as below.
    template<class T = Bubble>
    static Ref<T> GetPrefab(BubbleType type) {
        return Type::Cast<T>(FindPrefab(type).Get());
    }
    /// Of exactly this class.
    template<class T>
    static Ref<T> GetPrefab() {
        return Type::Cast<T>(FindPrefab(Type::Of<T>()).Get());
    }
    /// A copy in no group, switched off.
    template<class T = Bubble>
    static Ref<T> BPrefab(BubbleType type) {
        return BPrefab(GetPrefab<T>(type));
    }
    template<class T>
    static Ref<T> BPrefab(const Ref<T>& prefab) {
        return prefab ? prefab->GetObject().Copy().template Find<T>() : nullptr;
    }

    // For nodes and groups --------------------------------------------------------------------------------------------

    /// May change how large all bubbles are.
    static StaticEvent<float&> ModifyBubbleScale;
    /// They grow as the camera goes away, though less than the map shrinks.
    static float GetBubblesScale();
    /// On the arc that designers have drawn.
    static BubblePlace CalculateBubblePosition(int index, int count);
    /// The heads-up display doesn't want to show any.
    static bool AreHidden() { return instance && instance->areHidden; }

    void OnCreate() override;

private:
    /// What carries its node, or is that itself.
    static Ref<SceneObject> FindNodeObject(SceneObject& root);
    static Ref<BubbleNode> FindNode(SceneObject& root);
    static Vec3 OffsetAbove(const ISizeDefine* thing);
    static Ref<Bubble> FindPrefab(BubbleType type);
    static Ref<Bubble> FindPrefab(const Type& type);
    void NoteUIVisibility(const std::string& part, bool isVisible);

    static constinit Ref<Bubbles> instance;

    Expression bubblePos = "i - ( C - 1 ) * 0.5";  // of bubble i of C, on the arc
    Expression bubbleX = "sin(pos * PI/9) * 2";
    Expression bubbleY = "(cos(pos * PI/9) - 1) * 2";
    Expression bubbleRotation = "pos * 20";
    std::map<std::pair<int, int>, BubblePlace> places;  // as calculated, by index and count
    float bubbleScale = 1;
    Vec3 defaultBubbleNodePosition{0, 2.65f, 0};
    std::map<BubbleType, Ref<Bubble>> bubblesByEnum;
    std::vector<Ref<Bubble>> prefabs;
    std::string guiGroup = "Bubbles";  // the part of the heads-up display that they belong to
    bool areHidden = false;            // with it, as was told last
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
