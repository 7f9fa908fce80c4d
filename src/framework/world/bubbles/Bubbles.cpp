/*
 * Serves as the scene's central source for bubbles: it finds or creates the node above an object,
 * looks up prefabs and computes scale and layout. The static methods work through the instance
 * that OnCreate stores, and the lookups return null without one. Showing goes from an object to
 * its node, then to a keyed group that adopts the bubbles. The component also follows the
 * visibility of one HUD part and passes each change on to the existing nodes.
 */
#include "world/bubbles/Bubbles.h"

#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "gui/windows/GUIManager.h"
#include "presentation/behaviours/Billboard.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit Ref<Bubbles> Bubbles::instance;
constinit StaticEvent<float&> Bubbles::ModifyBubbleScale;

void Bubbles::Describe(TypeBuilder<Bubbles>& type) {
    type.Base<Component>()
        .Field("bubblePos", &Bubbles::bubblePos)
        .Field("bubbleX", &Bubbles::bubbleX)
        .Field("bubbleY", &Bubbles::bubbleY)
        .Field("bubbleRotation", &Bubbles::bubbleRotation)
        .Field("BubbleScale", &Bubbles::bubbleScale)
        .Field("defaultBubbleNodePosition", &Bubbles::defaultBubbleNodePosition)
        .Field("bubblesByEnum", &Bubbles::bubblesByEnum)
        .Field("prefabs", &Bubbles::prefabs)
        .Field("guiGroup", &Bubbles::guiGroup);
}

void Bubbles::OnCreate() {
    instance = this;
    CheckPrefabs();
    // The current state has to be read once here, since the event only reports later changes.
    areHidden = GUIManager::IsUIHidden(guiGroup);
    GUIManager::OnUIVisibilityChanged.Add<&Bubbles::NoteUIVisibility>(this);
}

void Bubbles::CheckPrefabs() const {
    std::vector<const Type*> classes;
    for (const Ref<Bubble>& prefab : prefabs) {
        if (!prefab) {
            Log::Warning("There is a null prefab in Bubbles");
        } else if (const Type& type = Type::Of(*prefab); std::ranges::count(classes, &type) > 0) {
            Log::Error("There is a duplicate prefab of type {}. All cached prefabs must have unique types.",
                       type.ShortName());
        } else {
            classes.push_back(&type);
        }
    }
}

// Nodes ---------------------------------------------------------------------------------------------------------------

Ref<SceneObject> Bubbles::FindNodeObject(SceneObject& root) {
    return root.Name() == BubbleNodeName ? &root : root.Child(BubbleNodeName);
}

Ref<BubbleNode> Bubbles::FindNode(SceneObject& root) {
    const Ref<SceneObject> object = FindNodeObject(root);
    return object ? object->Find<BubbleNode>() : nullptr;
}

Vec3 Bubbles::OffsetAbove(const ISizeDefine* thing) {
    constexpr float Gap = 0.2f;
    const float height = thing != nullptr ? thing->Size().y : 0;
    // A thing 1.8 high gets its node 2.0 above its origin. An unknown or zero height falls back to
    // the configured position. This reads the instance, so callers check for one first.
    return height > 0 ? Up * (height + Gap) : instance->defaultBubbleNodePosition;
}

Ref<BubbleNode> Bubbles::GetBubbleNode(SceneObject& root) {
    return instance ? GetBubbleNode(root, OffsetAbove(root.Find<ISizeDefine>().Get())) : nullptr;
}

Ref<BubbleNode> Bubbles::GetBubbleNode(const IObjectGetter& thing) {
    const Ref<SceneObject> object = thing.GetGameObject();
    if (!instance || !object) return nullptr;
    return GetBubbleNode(*object, OffsetAbove(dynamic_cast<const ISizeDefine*>(&thing)));
}

Ref<BubbleNode> Bubbles::GetBubbleNode(SceneObject& root, Vec3 offset) {
    if (!instance) return nullptr;
    // The offset matters only when the object is created here; an existing node object stays where
    // it is.
    Ref<SceneObject> object = FindNodeObject(root);
    if (!object) {
        object = &SceneObject::Create(BubbleNodeName, &root);
        constexpr float Vanished = 0.001f;
        // A root shrunk to almost nothing can't turn a world position into a usable local one, so
        // the offset is then applied locally. A uniform scale of 0.01 gives a squared length of
        // 0.0003, which is below the limit.
        if (root.Scale().SquaredLength() > Vanished) {
            object->SetPosition(root.Position() + offset);
        } else {
            object->SetLocalPosition(offset);
        }
    }
    // The object may already exist without a node component, for example as a placeholder with the
    // right name. It is then completed below.
    if (const Ref<BubbleNode> node = object->Find<BubbleNode>()) return node;
    object->Add<Billboard>();
    auto& node = object->Add<BubbleNode>();
    // A node created while the HUD part is hidden has missed that change, so it takes over the
    // state here.
    if (AreHidden()) node.SetHidden(true);
    return &node;
}

void Bubbles::NoteUIVisibility(const std::string& part, bool isVisible) {
    if (part != guiGroup) return;
    areHidden = !isVisible;
    // Hidden nodes are inactive, so the search has to cover inactive objects too, or they could
    // not be shown again.
    for (const Ref<BubbleNode>& node : Scenes::FindAll<BubbleNode>(Search::All)) {
        if (node) node->SetHidden(!isVisible);
    }
}

// Groups --------------------------------------------------------------------------------------------------------------

BubbleGroup& Bubbles::ShowCustom(BubbleNode& node, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles) {
    BubbleGroup& group = node.GroupAdd(key);
    for (const Ref<Bubble>& bubble : bubbles) {
        // Null entries are skipped, so the group may hold fewer bubbles than the list, or none.
        if (bubble) group.AddExisting(*bubble);
    }
    return group;
}

Ref<BubbleGroup> Bubbles::ShowCustom(SceneObject& root, const OwnerKey& key, const std::vector<Ref<Bubble>>& bubbles) {
    const Ref<BubbleNode> node = GetBubbleNode(root);
    return node ? &ShowCustom(*node, key, bubbles) : nullptr;
}

Ref<BubbleGroup> Bubbles::Get(SceneObject& root, const OwnerKey& key) {
    // Only looks for a node, as the Hide methods do. Asking about or hiding bubbles therefore
    // doesn't create one, while ShowCustom does.
    const Ref<BubbleNode> node = FindNode(root);
    return node ? node->GroupFind(key) : nullptr;
}

void Bubbles::Hide(SceneObject& root) {
    if (const Ref<BubbleNode> node = FindNode(root)) node->GroupRemove();
}

void Bubbles::Hide(SceneObject& root, const OwnerKey& key, float delay) {
    if (const Ref<BubbleNode> node = FindNode(root)) node->GroupRemove(key, delay);
}

void Bubbles::HideAll(SceneObject& root) {
    if (const Ref<BubbleNode> node = FindNode(root)) node->GroupRemoveAll();
}

// Prefabs -------------------------------------------------------------------------------------------------------------

Ref<Bubble> Bubbles::FindPrefab(BubbleType type) {
    if (!instance) return nullptr;
    const auto found = instance->bubblesByEnum.find(type);
    return found != instance->bubblesByEnum.end() ? found->second : nullptr;
}

Ref<Bubble> Bubbles::FindPrefab(const Type& type) {
    if (!instance) return nullptr;
    // Compares the exact class, so a prefab of a derived class doesn't match.
    const auto found = std::ranges::find_if(
        instance->prefabs, [&](const Ref<Bubble>& prefab) { return prefab && &Type::Of(*prefab) == &type; });
    return found != instance->prefabs.end() ? *found : nullptr;
}

float Bubbles::GetBubblesScale() {
    const Ref<GameCamera>& camera = GameCamera::Instance();
    // A missing camera or a negative zoom counts as 0, which leaves the minimum factor of 0.8.
    const float zoom = camera ? std::max(camera->GetZoom(), 0.0f) : 0;
    // At zoom 0.5 the factor is 0.5 * 1.4 + 0.8 = 1.5.
    float scale = (instance ? instance->bubbleScale : 1) * (zoom * 1.4f + 0.8f);
    // Raised last and by reference, so listeners adjust the finished value, and what they leave in
    // it is returned.
    ModifyBubbleScale.Raise(scale);
    return scale;
}

BubblePlace Bubbles::CalculateBubblePosition(int index, int count) {
    if (!instance) return {};
    // Each pair of index and count is evaluated once. Changing a formula later doesn't affect
    // pairs that are already cached.
    const auto [found, isNew] = instance->places.try_emplace({index, count});
    if (isNew) {
        // The position on the arc comes first because the other three formulas use it. By default,
        // index 2 of 3 gives 2 - (3 - 1) * 0.5 = 1, so x is about 0.68, y about -0.12 and the
        // rotation 20. Index 1 gives 0 and sits upright in the middle.
        const double i = index, all = count, pos = instance->bubblePos.Evaluate({{"i", i}, {"C", all}});
        const auto evaluate = [&](const Expression& formula) {
            return static_cast<float>(formula.Evaluate({{"i", i}, {"C", all}, {"pos", pos}}));
        };
        found->second = {{evaluate(instance->bubbleX), evaluate(instance->bubbleY)},
                         evaluate(instance->bubbleRotation)};
    }
    return found->second;
}

}  // namespace Tolvar::SDK
