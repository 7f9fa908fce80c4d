/*
 * Fills dialog parts that consist of a message and a list of cards. Each `Init` casts the general
 * element to the data it expects, shows the title, clears the cards of the previous use and adds
 * new ones.
 */
#include "itemgui/dialogs/UIDialogLists.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/BuyItemPrefab.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

void ShowMessage(Label& message, const std::string& text) {
    // An empty text hides the whole label object.
    message.GetObject().SetActive(!text.empty());
    message.SetText(text);
}

}  // namespace

void UIDialogItems::Describe(TypeBuilder<UIDialogItems>& type) {
    type.Name("UIDialogItems")
        .Base<UIDialogPart>()
        .Field("Message", &UIDialogItems::message)
        .Field("Items", &UIDialogItems::items)
        .Field("ItemsForBuy", &UIDialogItems::itemsForBuy);
}

void UIDialogItems::Init(UIDialog&, const GUIController::DialogElement& element) {
    // The cast to a reference throws `std::bad_cast` if the element is of another kind, so this
    // part must be paired with an `ItemList`.
    const auto& data = dynamic_cast<const GUIController::ItemList&>(element);
    ShowMessage(*message, data.Title);
    items->Clear();
    // Both lists are cleared although only one is shown, so no old cards remain when the mode
    // changes.
    itemsForBuy->Clear();
    items->GetObject().SetActive(!data.IsBuyable);
    itemsForBuy->GetObject().SetActive(data.IsBuyable);
    for (const Shared<Item>& item : data.Items) {
        if (!data.IsBuyable) {
            items->GetItem<ItemPrefab>()->Init(item);
            continue;
        }
        BuyItemPrefab& card = *itemsForBuy->GetItem<BuyItemPrefab>();
        const Ref<SceneObject> player = &Player::Current()->GetObject();
        // When invoked, the action sets up the same card again for the same item, this time with
        // an empty action. It holds its own copy of `item`, as the loop variable is gone by then.
        card.Init(item, Action<>(&card, [&card, item, player] { card.Init(item, {}, player); }), player,
                  data.PaymentTag);
    }
}

void UIDialogEntities::Describe(TypeBuilder<UIDialogEntities>& type) {
    type.Name("UIDialogEntities")
        .Base<UIDialogPart>()
        .Field("Message", &UIDialogEntities::message)
        .Field("Items", &UIDialogEntities::items);
}

void UIDialogEntities::Init(UIDialog&, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::EntitiesList&>(element);
    ShowMessage(*message, data.Title);
    items->Clear();
    for (const uint16_t id : data.EntitiesIDs) {
        const Ref<EntityBase> entity = PlayerEntities::Current()->GetEntityByID(EntityID(id));
        // IDs without an entity are skipped, so the list can be shorter than the data.
        if (!entity) continue;
        const Ref<EntityData>& record = EntityDatabase::Instance()->Get(entity->EntityData().ID());
        items->GetItem<ItemPrefab>()->Init(Ref<DatabaseEntry>(record), Language::Get(record->Title()));
    }
}

}  // namespace Tolvar::SDK
