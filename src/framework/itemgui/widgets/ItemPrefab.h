#pragma once

#include <vector>

#include "engine/input/PointerEvent.h"
#include "gui/lists/IconPrefab.h"
#include "items/stacks/Item.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

struct HintData;

/// A card that shows an item or an entity as an icon and a label, usually a count. Tapping it opens a hint.
///
/// Every `Init` activates the card. Call `SetActive(false)` afterwards to grey it out and ignore taps.
class ItemPrefab : public IconPrefab, public IPointerClick {
public:
    static void Describe(TypeBuilder<ItemPrefab>& type);

    /// Whether the label shows a plain count or "owned/needed".
    enum class Counts { Plain, OfNeeded };

    using IconPrefab::Init;
    /// A null item is shown as "?".
    void Init(const Shared<Item>& item, Counts counts = Counts::Plain);
    void Init(const Ref<ItemData>& item, double count, Counts counts = Counts::Plain);
    /// Uses the default text colour.
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label = {});
    /// Formats `labels` with the card's `mask`. Without a mask, only the first label is shown.
    void Init(const Ref<DatabaseEntry>& entry, const std::vector<std::string>& labels);
    /// All other overloads call this one. If `textColor` is empty, the colour is left unchanged.
    virtual void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor);
    /// Shows "owned/needed", such as "2/5", and follows inventory changes while the card is enabled.
    virtual void Init(const Ref<DatabaseEntry>& entry, double needed, double owned);

    /// The displayed record and its id, which is -1 if the card is empty.
    const Ref<DatabaseEntry>& Entry() const { return entry; }
    int EntryID() const { return entry ? entry->ID() : -1; }

    /// Returns the exact count that the label stands for, or nothing if the card was given only a text.
    std::optional<double> ShownCount() const { return shownCount; }

    /// If this event has listeners, taps raise it instead of opening the hint.
    Event<ItemPrefab&> OnTapCustom;
    /// Opens the hint window for the displayed record.
    virtual void ShowHint();
    virtual void HideHint();
    /// Plays the named animation on the icon.
    void PlayAnimation(const std::string& name) const;

    void OnPointerClick(PointerEvent& event) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void ApplyDataContext(const Value& data) override;
    Ref<ItemData> EntryItem() const;
    std::string Masked(const std::vector<std::string>& labels) const;
    /// Adds a button to `hint` that shows where to get `item`. Adds nothing and returns false while the UI is
    /// restricted, or if the item is unique.
    static bool AddShowButton(HintData& hint, const Ref<ItemData>& item);

    /// The object that moves when the card is dragged. Defaults to the icon.
    Ref<SceneObject> clickTarget;
    bool showHint = true;
    std::string mask;  // A format string such as "{0} of {1}".
    Ref<DatabaseEntry> entry;
    std::optional<double> shownCount;

private:
    void HandleItems(int id);
    void RefreshShowButton(bool isLacking) const;
    void ShowWhereToGet();
    void OfferPurchase(HintData& hint, const Ref<ItemData>& item);

    bool isPurchasable = false;
    Ref<Button> instantShowButton;
    bool showFulfilled = false;  // Keep the button visible even if the player has enough.

    double needed = 0, owned = 0;  // From the most recent `Init` that took counts.
    double inInventory = 0;        // The inventory's count at that time; the caller may have given another as `owned`.
};

}  // namespace Tolvar::SDK
