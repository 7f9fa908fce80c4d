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

/// A card with an item, or an entity: its picture with a text, mostly how many there are. A tap tells more about it.
///
/// Every Init leaves it active; `SetActive(false)` after it makes it grey and deaf.
class ItemPrefab : public IconPrefab, public IPointerClick {
public:
    static void Describe(TypeBuilder<ItemPrefab>& type);

    /// Whether a card shows just how many, or how many the player has of as many as are needed.
    enum class Counts { Plain, OfNeeded };

    using IconPrefab::Init;
    /// No item shows as "?".
    void Init(const Shared<Item>& item, Counts counts = Counts::Plain);
    void Init(const Ref<ItemData>& item, double count, Counts counts = Counts::Plain);
    /// In the standard colour.
    void Init(const Ref<DatabaseEntry>& entry, const std::string& label = {});
    /// The texts come where the card's mask wants them; without a mask there is only the first one.
    void Init(const Ref<DatabaseEntry>& entry, const std::vector<std::string>& labels);
    /// All others come here. Without a colour, the text keeps the one it has.
    virtual void Init(const Ref<DatabaseEntry>& entry, const std::string& label, std::optional<Color> textColor);
    /// "2/5". It goes along with the inventory as long as it is on.
    virtual void Init(const Ref<DatabaseEntry>& entry, double needed, double owned);

    /// What it shows, and its id: -1 for nothing.
    const Ref<DatabaseEntry>& Entry() const { return entry; }
    int EntryID() const { return entry ? entry->ID() : -1; }

    /// Who listens gets the taps, and no hint opens.
    Event<ItemPrefab&> OnTapCustom;
    /// Tells more about it, in the hint window.
    virtual void ShowHint();
    virtual void HideHint();
    /// Of its picture.
    void PlayAnimation(const std::string& name) const;

    void OnPointerClick(PointerEvent& event) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void ApplyDataContext(const Value& data) override;
    Ref<ItemData> EntryItem() const;
    std::string Masked(const std::vector<std::string>& labels) const;
    /// One that shows where the item comes from. False, and none, while the interface is restricted, or when the item
    /// is the only one of its kind.
    static bool AddShowButton(HintData& hint, const Ref<ItemData>& item);

    /// What moves when the card is dragged; none: its picture.
    Ref<SceneObject> clickTarget;
    bool showHint = true;
    std::string mask;  // "{0} of {1}"
    Ref<DatabaseEntry> entry;

private:
    void HandleItems(int id);
    void RefreshShowButton(bool isLacking) const;
    void ShowWhereToGet();
    void OfferPurchase(HintData& hint, const Ref<ItemData>& item);

    bool isPurchasable = false;
    Ref<Button> instantShowButton;
    bool showFulfilled = false;  // the button stays when nothing is lacking

    double needed = 0, owned = 0;  // of the last Init with counts
};

}  // namespace Tolvar::SDK
