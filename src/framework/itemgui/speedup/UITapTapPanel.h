#pragma once

#include "core/localisation/StringLocale.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/speedup/ITargetedWindow.h"
#include "items/stacks/ItemLight.h"

namespace Engine {
class Button;
class ColorTween;
class Image;
class Label;
class Particles;
}  // namespace Engine

namespace Tolvar::SDK {

class ComponentJobQueueData;
class ResourceIndicator;
struct ItemChange;

/// The tap boost: each tap on its button spends one unit of magic and shortens a producer's job. Without magic, it
/// offers a refill for a video or for gems. It also appears for a few seconds when the player receives magic.
class UITapTapPanel final : public WindowBase, public ITargetedWindow {
public:
    static void Describe(TypeBuilder<UITapTapPanel>& type);

    /// Shows the scene's panel for `jobs`, or closes it if that is null or has no job. Returns whether it is shown.
    static bool Follow(const Ref<ComponentJobQueueData>& jobs);

    /// Makes taps on the open panel shorten the current job of `jobs`.
    void Init(const Ref<ComponentJobQueueData>& jobs);
    /// Makes taps on the open panel run `action`.
    void Init(Action<> action);
    std::vector<Ref<EntityBase>> GetTargets() const override;

    /// Shows the button and the message that fit the player's magic. Returns whether any magic is left.
    bool RefreshButton();
    /// Refills the magic to its maximum.
    void AddTapMagic();

    void OnCreate() override;
    void OnDestroy() override { onTap = {}; }

private:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

    double Magic() const;
    void ShowMagic() const;
    void HideControls() const;
    void SetTrigger(std::string_view trigger) const;

    void HandleTap();
    void SpeedUpJob() const;
    void FlashBar() const;
    void ContinueFlash() const;
    Routine<> RefreshAfterTaps();
    void HandleVideo();
    void HandleBuy();

    void OpenWhenMagicAdded(const ItemChange& change);
    void ReceiveFlight(int itemId, Ref<ResourceIndicator>& target);
    void LeaveToFlight() const;
    void ForceClose() { CloseForced(); }
    void ResetCloseTimer();
    Routine<> CloseSoon();

    int minLevel = 0;
    Ref<ItemData> tapMagicItem;
    int tapMagicMaxValue = 0;
    ItemLight hardPrice;
    Ref<SceneObject> dialogBubble;
    Ref<Label> dialogText;
    std::vector<StringLocale> messageTap, messageNoMagic, messageVideo;
    Ref<Button> tapTapButton, videoButton, buyButton;
    Ref<StateAnimator> charAnimator;  // has the triggers "magic", "failed" and "happy"
    Ref<ResourceIndicator> indicator;
    Ref<SceneObject> maxTapIndicator;
    Ref<Particles> tapEffect;
    Ref<Image> barImage;
    Ref<ColorTween> barEffect;
    /// The character stays silent while a window of this class is open.
    const Type* tutorialWindow = nullptr;
    /// Magic that is added without a display, such as a refill over time, doesn't open the panel.
    bool ignoreSilentGains = false;

    Action<> onTap;
    std::optional<Ref<ComponentJobQueueData>> boosted;
    /// The earliest time for the buttons that spend gems or start a video. They must not appear under the finger of a
    /// player who is still tapping, also if the next job begins meanwhile, perhaps in another building.
    double refillFrom = 0;
    double flightsUntil = 0;                // Magic that was gained before may still fly to the bar.
    double gainedAt = -1, countBefore = 0;  // of the gain that opened the panel
    RoutineRef<> closeRoutine, refreshing;
};

}  // namespace Tolvar::SDK
