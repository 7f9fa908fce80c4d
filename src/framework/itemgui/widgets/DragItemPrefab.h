#pragma once

#include "core/runtime/Deadline.h"
#include "entities/production/ItemCraftData.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

class EffectData;
class ModeSwitcher;
class UIValueSlider;

/// A card for a recipe, seed, tool or basket that the player drags from a panel onto the map. The card only raises drag
/// events; the panel listens to them and finds the object under the pointer.
class DragItemPrefab final : public ItemPrefab, public IPointerPress, public IPointerDrag {
public:
    static void Describe(TypeBuilder<DragItemPrefab>& type);

    enum class ItemMode : uint8_t { Enough, NotEnough, Inactive };

    /// Raised with the id of the displayed item: the product for a recipe, or -1 for the basket.
    static StaticEvent<int> OnDragStart;
    /// The flag is true if the drag was cancelled: it covered less than 64 pixels, or was not ended by the player.
    static StaticEvent<int, bool> OnDragEnd, OnAfterDragEnd;

    struct RecipeLook {
        bool showCount = true;  // Show how many the player owns.
        int component = -1;     // The index of the ingredient to show instead of the product.
        bool forced = false;    // Enable the card even if the player's level is too low.
    };
    using ItemPrefab::Init;
    void Init(const Ref<ItemCraftData>& recipe, const RecipeLook& look);
    /// Turns the card into the basket used for collecting.
    void InitBasket(const Ref<Sprite>& basket);
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor) override;
    void Init(const Ref<DatabaseEntry>& entry, double needed, double owned) override;
    void Deinit() override;

    /// Makes the label track the amount that the player owns, even during a drag.
    void UpdateTextOnDrag();
    /// Greys the card out and displays `reason`.
    void SetInactiveText(const std::string& reason);
    void ShowBG(bool isShown) const;
    ItemMode Mode() const;
    void SetMode(ItemMode mode);

    /// Null for plain items, tools and the basket.
    const Shared<ItemCraftData>& Recipe() const { return recipe; }
    /// The recipe's product or ingredient that the icon displays.
    const Shared<Item>& RecipeItemShown() const { return itemShown; }

    bool Draggable = true;
    bool IsDragging() const { return isDragging; }
    void CancelDrag() { EndDrag(true); }

    /// Shows a countdown bar that ends when `nextTimer` is over. Call it after `Init`, which stops the
    /// timer.
    void StartTimer(const Deadline& nextTimer, int duration, Action<> onEnd);
    void StopTimer();
    /// Sets the bar directly, from 0 to 1. At 0 the bar is hidden.
    void SetProgress(double progress);

    void ShowHint() override;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override {}
    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent* event) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { onTimerEnd = {}; }

protected:
    void SetAnimSpeed(float speed) override;

private:
    void EndDrag(bool isCancelled);
    void Rest();
    void RefreshCount();
    void Tick();
    void ShowRecipeHint();
    void ShowToolHint();

    Ref<SceneObject> background, dragParent, needLevelStar, progressPanel;
    Ref<Label> needLevelText;
    Ref<StateAnimator> dragAnim;
    Ref<UIValueSlider> progress;
    Ref<ModeSwitcher> modes;
    Color defaultTextColor;
    std::string appearAnimationName = "Stop", stopAppearAnimationName = "StopEnd";
    Ref<EffectData> freeSeedsEffect;  // Seeds are free while the player has this effect.
    std::string tagFreeSeed;          // Products with this tag show the bonus text in their hint.

    struct Place {
        Ref<SceneObject> parent;
        int siblingIndex = 0;
        Vec3 position, scale;
    };
    Place rest;  // Where the dragged object returns to.

    Shared<ItemCraftData> recipe;
    Shared<Item> itemShown;
    bool countsOnDrag = false, isDragging = false;
    Deadline timerNext;
    int timerDuration = 0;
    Action<> onTimerEnd;
};

}  // namespace Tolvar::SDK
