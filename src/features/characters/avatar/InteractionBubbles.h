#pragma once

#include "characters/avatar/InteractionHandle.h"
#include "engine/input/PointerEvent.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BDValues.h"
#include "gui/lists/IBindableViewModel.h"
#include "world/bubbles/Bubble.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// The base of bubbles about an interaction. A tap acts once and removes the bubble's group.
class InteractionBubble : public Bubble, public IPointerClick, public IClickable {
public:
    static void Describe(TypeBuilder<InteractionBubble>& type) { type.Base<Bubble>(); }

    InteractionTarget Target;
    Ref<InteractionHandle> Handle;

    virtual void Init(const InteractionTarget& target, InteractionHandle& handle);

    void OnPointerClick(PointerEvent&) override { OnTap(); }
    void OnTap() override;

protected:
    virtual void Act() = 0;
    void RemoveGroup();
};

/// Offers an interaction and shows its price. A tap buys what is missing and sends an avatar.
class BubbleInteract : public InteractionBubble, public IViewModel {
public:
    static void Describe(TypeBuilder<BubbleInteract>& type);

    /// Only BubbleInteractByType uses the last two.
    enum class InteractMode { Price, Free, Ad, Event, PriceNotEnougth };

    /// If this has listeners, it is raised in place of the offer to buy missing items.
    static StaticEvent<> OnNotEnoughResources;
    Event<> OnInit;

    BDList<Shared<Item>> Price;
    /// Holds an InteractMode.
    BDNumber Mode;

    void Init(const InteractionTarget& target, InteractionHandle& handle) override;
    void UpdateMode() { Mode.SetValue(static_cast<int>(ChooseMode())); }

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual InteractMode ChooseMode() const;
    void Act() override;

private:
    void HandleScroll();

    bool allowInteractionOnAnyItemCount = false;  // If set, one of each item of the price is enough to start.
    Ref<SceneObject> statObj;
    PaymentTag statTag;
    bool forAds = false;
};

/// An offer that also has looks for map events and for a price that the player can't pay.
class BubbleInteractByType final : public BubbleInteract {
    InteractMode ChooseMode() const override;
};

/// Marks a target that is queued or being walked to. A tap cancels that interaction.
class BubbleCancelInteract final : public InteractionBubble {
    void Act() override;
};

}  // namespace Tolvar::SDK
