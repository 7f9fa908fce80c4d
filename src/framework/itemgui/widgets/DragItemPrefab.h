#pragma once

#include "entities/production/ItemCraftData.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

class EffectData;
class ModeSwitcher;
class UIValueSlider;

/// A recipe, a seed, a tool or a basket that the player drags out of a panel onto the map. It knows nothing of the map:
/// whoever shows it listens to its events, and looks what lies under the finger.
class DragItemPrefab final : public ItemPrefab, public IPointerPress, public IPointerDrag {
public:
    static void Describe(TypeBuilder<DragItemPrefab>& type);

    enum class ItemMode : uint8_t { Enough, NotEnough, Inactive };

    /// With the id of what it shows: of a recipe, what is made; -1 for a basket.
    static StaticEvent<int> OnDragStart;
    /// The flag tells that it was cancelled: it went less than 64 pixels, or something else than the finger ended it.
    static StaticEvent<int, bool> OnDragEnd, OnAfterDragEnd;

    struct RecipeLook {
        bool showCount = true;  // how many the player has
        int component = -1;     // which one is shown in place of the product
        bool forced = false;    // also below the level that it takes
    };
    using ItemPrefab::Init;
    void Init(const Ref<ItemCraftData>& recipe, const RecipeLook& look);
    /// The basket, to collect with.
    void InitBasket(const Ref<Sprite>& basket);
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor) override;
    void Init(const Ref<DatabaseEntry>& entry, double needed, double owned) override;
    void Deinit() override;

    /// From now on its text tells how many the player has, also while it is dragged.
    void UpdateTextOnDrag();
    /// Greyed out, with a reason.
    void SetInactiveText(const std::string& reason);
    void ShowBG(bool isShown) const;
    ItemMode Mode() const;
    void SetMode(ItemMode mode);

    /// None for plain items, tools and the basket.
    const Shared<ItemCraftData>& Recipe() const { return recipe; }
    /// What its picture shows of the recipe.
    const Shared<Item>& RecipeItemShown() const { return itemShown; }

    bool Draggable = true;
    bool IsDragging() const { return isDragging; }
    void CancelDrag() { EndDrag(true); }

    /// A bar that runs out at a moment of Clocks::time; after the Init, which stops it.
    void StartTimer(int64_t nextTimer, int duration, Action<> onEnd);
    void StopTimer();
    /// The bar by hand: from 0, where it is hidden, to 1.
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
    Ref<EffectData> freeSeedsEffect;  // while the player has it, seeds cost nothing
    std::string tagFreeSeed;          // the hint of products with this tag has the bonus text

    struct Place {
        Ref<SceneObject> parent;
        int siblingIndex = 0;
        Vec3 position, scale;
    };
    Place rest;  // of what moves

    Shared<ItemCraftData> recipe;
    Shared<Item> itemShown;
    bool countsOnDrag = false, isDragging = false;
    int64_t timerNext = -1;
    int timerDuration = 0;
    Action<> onTimerEnd;
};

}  // namespace Tolvar::SDK
