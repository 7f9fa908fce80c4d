#pragma once

#include "core/localisation/StringLocale.h"
#include "itemgui/shop/ShopWindow.h"
#include "progression/stages/TutorialPrefab.h"

namespace Tolvar::SDK {

class IMapObject;
class IPooledScrollPanelItem;

/// Leads the player through buying an entity in the shop and placing it. Input reaches only what the current step
/// needs, even while the player can't afford the entity, so the lesson must make sure of the price first.
class TutorialPrefabBuyItem final : public TutorialPrefab {
public:
    static void Describe(TypeBuilder<TutorialPrefabBuyItem>& type);

    /// Whether the branch selects the entity's tab whenever the shop opens, or opens the shop itself.
    enum class OpenType { Off, CategorySelect, OpenShop };

    /// Raised with the branch's instance name when the player drops the entity where it doesn't fit.
    static StaticEvent<const std::string&> TutorialPurchaseActionFail;

    Ref<EntityData> Entity;
    /// Makes the placed entity the only target.
    bool AutoTarget = true;
    /// How many the player must own. A value below 1 is subtracted from the number owned, so -1 means one more.
    int DesiredCount = -1;
    /// Completes the branch if the shop refuses the entity for any reason but its price.
    bool QuitIsUnbuyable = false;
    /// Shows a ghost of the entity at `PreferedPosition`, and moves an entity that is dropped near it there.
    bool UsePreferedPosition = false;
    Vec3 PreferedPosition;
    StringLocale TextClickShop, TextSelectCategory, TextBuyObject, TextConfirmBought;
    Ref<EntityData> SpeakerObject;
    /// Allows all input while the player is asked to open the shop.
    bool UnblockOpenPart = false;
    bool AutoCloseShop = true;
    OpenType AutoOpen = OpenType::Off;

    std::string Autoname() const override;
    void OnDestroy() override;

private:
    enum class State { WaitForAvailable, Shopping, Placing, End };

    void OnBegin() override;
    void OnEnd() override;
    StateRes OnStageChangedLast() override;

    int OwnedCount() const;
    bool IsBuyable() const;
    /// Returns whether another one is still to be bought.
    bool CanBuy() const;
    bool IsOfKind(const EntityBase& entity) const;
    bool IsItsRow(const Value& data) const;
    Ref<SceneObject> ParentView() const;

    void FollowShop(ShopWindow& shop);
    void FollowMap();
    void OnShopOpened();
    void OnCategoryChanged();
    void OnRowChanged(const IPooledScrollPanelItem& row, bool isVisible);
    void OnDragCancel(bool& isAllowed, bool isFailedDrop);
    void Finish(EntityBase& entity);
    void SnapToPreferedPosition(EntityBase& entity) const;

    void UpdateStage();
    void AskToOpenShop();
    void AskToSelectTab(const ShopWindow& shop);
    void AskToDrag(const ShopWindow& shop);
    void AskToPlace();
    void SuggestFreePlace(const IMapObject& object) const;
    void ShowPosition(bool isVisible);

    Ref<SceneObject> preferedPositionTrans, ghost;
    State state = State::WaitForAvailable;
    std::optional<ShopWindow::ShopItemPath> path;
    int desiredCountTemp = 0;
    bool ElementVisible = true;  // whether the entity's row is on the screen
    Subscriptions rowEvents;
};

}  // namespace Tolvar::SDK
