#pragma once

#include "characters/avatar/InteractionHandle.h"
#include "core/data/TypeSerialized.h"
#include "core/localisation/StringLocale.h"
#include "engine/events/Subscriptions.h"

namespace Tolvar::SDK {

class Bubble;
class BubbleGroup;
class BubbleInteract;
class BubbleNode;
class ComponentMapObjectData;
class IMapObject;
class JoystickGUI;

/// Lets the player steer the avatars of a scene. In tap mode, a tap on the ground walks an avatar, and a tap on a
/// target offers it in a bubble or starts it. In swipe mode, a joystick drives the main avatar, which works on whatever
/// is near.
class UIEntityAvatar final : public Component {
public:
    static void Describe(TypeBuilder<UIEntityAvatar>& type);

    /// The keys of the bubble groups over a queued target and over an offered one.
    static constexpr const char* BubbleQueueTag = "trg";
    static constexpr const char* BubbleInteractTag = "itr";

    enum class RequirementType {
        NotRequired,
        RequiredFullPath,  // A target that can't be reached is refused.
        RequiredPoint      // The avatar teleports to such a target.
    };
    /// Names the bubble over the queued targets of one class of handle.
    struct LinkHandler {
        static void Describe(TypeBuilder<LinkHandler>& type);
        TypeSerialized handler = nullptr;
        Ref<Bubble> bubble;
    };
    struct InteractionDistanceInfo {
        static void Describe(TypeBuilder<InteractionDistanceInfo>& type);
        TypeSerialized handler = nullptr;
        float customDistance = 0;
    };

    /// Returns the enabled instance, or null.
    static const Ref<UIEntityAvatar>& Instance() { return instance; }

    /// Raised when no avatar can take a target, and when an offer's bubble was shown, respectively.
    Event<const InteractionTarget&> OnShowCancelled, OnSelectEntity;
    /// Raised when the offer's bubble has gone.
    Event<> OnHide;
    static StaticEvent<EntityAvatar&> OnAvatarMoved;
    static StaticEvent<> OnSwipeMovementInProgress;

    /// Offers `target` in a bubble, accepts the offer if it is already shown, or starts a free interaction. Returns
    /// false if none of these happened.
    bool Show(const InteractionTarget& target);
    /// Removes the offer's bubble; with a target, only if it belongs to that one.
    void Hide();
    void Hide(const InteractionTarget& target);

    static Ref<BubbleNode> GetBubbleNode(const InteractionTarget& target);
    /// Returns the nearest entity within reach for which `avatar` has a handle, or null.
    static Ref<EntityBase> GetPossibleTarget(EntityAvatar& avatar, float distance, bool checkCanInteract,
                                             const std::vector<InteractionDistanceInfo>& distanceOverride);

    void OnEnable() override;
    void OnDisable() override;

private:
    // Taps
    void OnMapClick(Ref<SceneObject> target, bool clicksAllowed);
    void OnMapClickOthers(IMapObject& object);
    void OnEntitySelect(ComponentMapObjectData& tapped, bool isOwn);
    void OnMapClickCancel(Ref<SceneObject> target, bool clicksAllowed);
    bool OfferAreaUnderPointer(bool clicksAllowed);
    Ref<EntityAvatar> ChooseWalker();

    // Bubbles
    bool EnsureReachable(EntityAvatar& avatar, InteractionHandle& handle, const InteractionTarget& target);
    void OnHidden(BubbleGroup& group);
    void OnSetAsTarget(EntityBase& sender, const InteractionTarget& target);
    void OnInteractionBegin(InteractionHandle& handle, const InteractionTarget& target);
    void ShowNext(InteractionHandle& handle, const InteractionTarget& target);
    void ShowQueueBubble(InteractionHandle& handle, const InteractionTarget& target);
    static void RemoveQueueBubble(const InteractionTarget& target);

    // Swipes
    void OnSwipeInProgress(Vec2 direction);
    void OnSwipeEnded();
    Routine<> InteractWhileNear(Ref<EntityAvatar> avatar, Ref<EntityBase> target);

    static inline Ref<UIEntityAvatar> instance;

    Ref<BubbleInteract> bubble;
    std::vector<LinkHandler> links;
    bool showCurrentBubble = true, bubbleFree = false, quickShowNext = false;
    std::string uiPartFlag;
    RequirementType requirePath = RequirementType::RequiredFullPath;
    StringLocale notReachableTag;
    bool walkOnClick = true, handleAreaClick = true, walkOnClickObject = false, useOtherAvatars = false;
    bool moveBySwipe = false, cancelOnClick = false;
    Ref<JoystickGUI> joystick;
    float distanceDenominator = 13, interactionDistance = 0.5f;
    std::vector<InteractionDistanceInfo> customInteractionDistances;
    int bubbleQueuePriority = 5, bubbleInteractPriority = 10;

    std::vector<Ref<EntityAvatar>> usedAvatars;  // those that taps have sent in this round
    Ref<BubbleGroup> shownGroup;
    RoutineRef<> interactionRoutine;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
