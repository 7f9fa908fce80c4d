#pragma once

#include "gui/controls/ButtonKinds.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Button;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ItemPrefab;
class ModeSwitcher;

/// The button of one look, with its picture and what unlocks it.
class ItemVariantButton final : public SimpleButtonItem {
public:
    static void Describe(TypeBuilder<ItemVariantButton>& type);

    struct Offer {
        Ref<Sprite> picture = {};
        bool isChosen = false;
        std::optional<IRoom::LockType> lock = {};
        Shared<Item> price = {};
    };

    using GUIItem::Init;
    void Init(const Action<>& onClick, const Offer& offer);

    void OnEnable() override { ShowChoiceLater(); }
    void OnDisable() override { ShowChoiceLater(); }

private:
    void ShowChoice();
    void ShowChoiceLater();

    Ref<ModeSwitcher> buttonMode;  // 0 chosen, 1 not chosen, 2 inactive
    Ref<ModeSwitcher> priceMode;   // 0 priced, 1 video, 2 free
    Ref<Image> preview;
    Ref<ItemPrefab> price;

    bool lastActive = false;
};

/// Lets the player try the looks of a stage, and then pays for, unlocks and applies the chosen one.
class InteriorVariants final : public Component {
public:
    static void Describe(TypeBuilder<InteriorVariants>& type);

    enum class PriceMode { Hide, Price, PriceAds, AdsOnly };

    /// Raised with the room, the stage and the variant after a look was applied.
    Event<IRoom&, const RoomStage&, const std::string&> OnPickVariant;
    Event<> OnBackPress;

    void OfferVariants(IRoom& room, const RoomStage& stage);
    /// Returns the looks on offer: the free ones, then those for a video, then those with a price.
    static std::vector<const ItemVariant*> SortVatiants(const IRoom& room, const RoomStage& stage);
    void DrawVariantButtons(IRoom& room, const RoomStage& stage, const std::string& chosen);
    /// Makes `variant` the choice that the confirm button buys.
    void SelectVariant(IRoom& room, const RoomStage& stage, const std::string& variant);
    /// Does what the confirm button does.
    void Confirm();
    std::vector<Ref<SceneObject>> GetVariantTargets() const;

    void OnCreate() override;

private:
    struct Choice {
        Shared<IRoom> room;
        const RoomStage* stage = nullptr;
        std::string variant;
        ItemList price;
        PriceMode mode = PriceMode::Hide;

        const RoomItemGroup& Group() const { return *room->Data()->GetGroup(stage->name); }
    };

    Shared<Item> GemPrice() const { return MakeShared<Item>(Item::GemID(), adsPriceInGems); }
    void PriceItemInit(const Shared<Item>& item) const;
    void BuyItem(const Choice& bought);
    void CallVideo(const Choice& bought);
    void FinishVideo(const Choice& bought, bool wasWatched);
    void PickItem(const Choice& picked);

    Ref<GUIList> variantButtonList, price;
    bool useShortFormPrice = true;
    Ref<ModeSwitcher> priceSwitcher;
    int adsPriceInGems = 3;
    Ref<Button> confirm, back;
    std::string unlockAdTag = "room_variant", statTag = "room_variant";
    std::string notLoadedTitleTag = "ad_wait_title", notLoadedTag = "ad_wait";
    bool setDefaultVariant = false;  // finishes an unfinished stage without payment

    bool hasAds = false;
    Choice choice;
};

}  // namespace Tolvar::SDK
