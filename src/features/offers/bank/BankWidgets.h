#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/scene/SceneObject.h"
#include "gui/lists/GUIItem.h"
#include "items/goods/IGoodsBundle.h"
#include "items/stacks/Item.h"

namespace Engine {
class Button;
class Image;
class Template;
}  // namespace Engine

namespace Tolvar::SDK {

class GoodsData;
class GUIList;
class ModeSwitcher;

/// One bundle in the bank's list. A tap on the button of its object buys it.
class BankItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<BankItem>& type);

    struct Look {
        Ref<Sprite> typeIcon;
        Ref<Template> visual;
        Ref<Template> badge;  // optional
        bool hasAdsSticker;
    };
    using GUIItem::Init;
    void Init(GoodsData& goods, const Look& look);

    void OnClick();

    void OnEnable() override;
    void OnDisable() override { whileEnabled.Clear(); }

private:
    void ShowBadge(const Ref<Template>& badge);

    Ref<Label> countText, priceText;
    Ref<SceneObject> bg, bagePlace;  // the parents of the visual and of the badge
    // These four are optional.
    Ref<Image> typeImage;
    Ref<SceneObject> adsSticker;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<GUIList> addItemsList;

    Ref<GoodsData> good;
    Ref<SceneObject> itemObject, currentBadge;
    Ref<Template> currentBadgeTemplate;
    Subscriptions whileEnabled;
};

class IOfferItem {
public:
    virtual ~IOfferItem() = default;

    /// Shows `offer`, and its discount against `baseOffer`, which may be none.
    virtual void SetOfferInfo(const Ref<IGoodsBundle>& offer, const Ref<IGoodsBundle>& baseOffer) = 0;
};

/// A banner that shows and sells a discounted bundle.
class OfferItem : public Component, public IOfferItem {
public:
    static void Describe(TypeBuilder<OfferItem>& type);

    static constexpr const char* defaultOfferName = "superoffer_title";

    void SetOfferInfo(const Ref<IGoodsBundle>& offer, const Ref<IGoodsBundle>& baseOffer) override;
    virtual void AddRewardsInPanel(const ItemList& items);
    void Buy();

    void OnEnable() override;
    void OnDisable() override { whileEnabled.Clear(); }

protected:
    bool InstantiateIcon = true;  // for subclasses that add a picture of the offer

private:
    enum class Mode { Discounted, FullPrice };

    Ref<SceneObject> itemImage;  // optional; the parent of a picture that belongs to one offer
    Ref<Label> newPriceText, oldPriceText, offerNameText, offerSaleCountText, countText;
    Ref<Image> typeImage;
    Ref<GUIList> rewards;
    Ref<ModeSwitcher> modeSwitcher;  // optional
    Ref<Button> buyButton;

    Ref<IGoodsBundle> good;
    Subscriptions whileEnabled;
};

class IOffersPanel {
public:
    virtual ~IOffersPanel() = default;

    virtual void CreateOffers() = 0;
    virtual void CloseOffers() = 0;
};

/// The part of the bank that shows the running special offer.
class OffersPanel final : public Component, public IOffersPanel {
public:
    static void Describe(TypeBuilder<OffersPanel>& type);

    void CreateOffers() override;
    void CloseOffers() override { ChangeObjectActivity(*offerObject, false); }
    static void ChangeObjectActivity(SceneObject& object, bool isActive) { object.SetActive(isActive); }

    void OnCreate() override;

private:
    Ref<SceneObject> offerObject;
    Ref<IOfferItem> offerItem;
};

}  // namespace Tolvar::SDK
