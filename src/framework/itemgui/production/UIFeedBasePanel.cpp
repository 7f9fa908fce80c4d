/*
 * Fills the panel by asking the subclass for a fresh FeedUIResult and turning it into cards for
 * one page, so what the player sees is rebuilt, not patched. UpdateUI drives this: it takes the
 * result, derives the number of pages, corrects the current page, creates the basket and recipe
 * cards, and then sets visibility and page marks. Paging changes currentPageNumber and runs
 * UpdateUI again, so the two page fields must be settled before cards are made. The functions that
 * show and hide work on cards already in recipeItems, which is why they follow the card creation.
 */
#include <algorithm>
#include <limits>

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Canvas.h"
#include "engine/input/Screen.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/controls/SpriteToggle.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/production/RecipeDetails.h"
#include "itemgui/production/UIFeedBase.h"
#include "itemgui/production/UIProgressInterface.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/regeneration/ItemRegenerators.h"
#include "player/profile/Player.h"

/// The parts of UIFeedBase that fill the panel and handle its pages.
namespace Tolvar::SDK {

namespace {

constexpr int MinLevelShowNext = 4;  // Below this level, locked recipes are not previewed.
// A recipe with this level is dropped before the page is cut, whatever the other settings say.
// Being the largest int, it also exceeds a normal player level, so GetPageCount leaves such a
// recipe out.
constexpr int LevelOfHidden = std::numeric_limits<int>::max();

bool IsPlainItem(const ItemCraftData& recipe) { return recipe.Components.empty() && recipe.Time < 1; }

// The label depends on two flags. With 3 owned and 5 required, both flags give "3/5" in the bad
// colour, the recipe flag alone gives "5", showsOwned alone gives "3", and neither gives an empty
// label. Owning exactly 5 already counts as enough.
void ShowPlainItem(DragItemPrefab& card, const ItemCraftData& recipe, const FeedUIResult::CustomSettings& custom,
                   bool showsOwned) {
    const Ref<ItemData>& item = recipe.Item.data;
    const double owned = PlayerItems::Current()->ItemCount(item->ID());
    std::string label = custom.ShowRecipeItemCount ? ToStringShortened(recipe.Item.count) : "";
    Color color = FontColorSettings::StandartColor();
    if (showsOwned && custom.ShowRecipeItemCount) {
        label = ToStringShortened(owned) + "/" + label;
        color = recipe.Item.count <= owned ? FontColorSettings::GoodColor() : FontColorSettings::BadColor();
    } else if (showsOwned) {
        label = ToStringShortened(owned);  // An empty label would be hidden.
    }
    card.Init(item, label, color);
    // Requested only where the label is the owned count by itself, not the "owned/required" form.
    if (showsOwned && !custom.ShowRecipeItemCount) card.UpdateTextOnDrag();
    // A first decision by level; InitRecipeItem may override it afterwards.
    card.SetActive(Player::Current()->Level() >= item->Level());
}

}  // namespace

// Searches the cards that exist now, so an item on another page is not found until TurnTo brings
// up its page.
Ref<SceneObject> UIFeedBase::GetItemObject(const Ref<ItemData>& item, bool returnFirstIfNotFound) {
    if (!current) return nullptr;
    const std::vector<Ref<DragItemPrefab>> cards = current->recipeItems->Items<DragItemPrefab>();
    // A null item is searched for as Item::NoID, so callers may pass null.
    const auto found = std::ranges::find(cards, item ? item->ID() : Item::NoID, &DragItemPrefab::EntryID);
    if (found != cards.end()) return &(*found)->GetObject();
    return returnFirstIfNotFound && !cards.empty() ? &cards.front()->GetObject() : nullptr;
}

void UIFeedBase::UpdateUI() {
    isOutdated = false;
    CancelDrags();  // Needed when the screen rotates; this may close the window.
    // Without a target there is nothing to build from, and subclasses may use TargetJob() in
    // SetUIInfo without a check. Returning here also leaves the existing cards in place.
    if (!Target()) return;
    recipeItems->Clear();
    FeedUIResult info;
    SetUIInfo(info);
    // Needs the filled info, and must come before the clamp and InitReciept, which depend on the
    // result.
    pageNumber = GetPageCount(info);
    // The number of pages may have changed if the screen was rotated.
    currentPageNumber = std::clamp(currentPageNumber, 0, std::max(pageNumber - 1, 0));
    if (info.HarvestSprite) {
        const Ref<DragItemPrefab> basket = recipeItems->GetItem<DragItemPrefab>();
        basket->InitBasket(info.HarvestSprite);
        basket->SetActive(info.HarvestActive);
    }
    InitReciept(info);
    ShowPanel();
    UpdatePageIndicators();
    // Looks at the whole recipe list, not at the current page. It precedes ShowRequestedProgress
    // because that function chooses the window settings by whether this panel is still open.
    if (info.AutoClose && !info.HarvestSprite && info.Receipes.empty()) Close();
    ShowRequestedProgress(info);
    OnUpdateInterface.Raise(*this);
}

// Assumes that recipes are sorted by level when HideHighLevelItems is set: the first locked recipe
// ends the loop, so anything after it gets no card. That one locked card serves as a preview of
// what comes next.
void UIFeedBase::InitReciept(const FeedUIResult& info) {
    std::vector<Shared<ItemCraftData>> recipes = info.Receipes;
    std::erase_if(recipes, [](const auto& recipe) { return recipe->Level == LevelOfHidden; });
    const int level = SDK::Player::Current()->Level(), perPage = ItemOnPagesCount();
    const int first = perPage * currentPageNumber;
    // With 5 cards per page and 7 visible recipes, page 1 covers indexes 5 and 6, since the end is
    // min(10, 7).
    const int end = std::min(first + perPage, static_cast<int>(recipes.size()));
    for (int i = first; i < end; ++i) {
        const Shared<ItemCraftData>& recipe = recipes[static_cast<size_t>(i)];
        const bool isLocked = info.HideHighLevelItems && level < recipe->Level;
        // For low-level players the preview is left out unless it would be the first recipe card
        // on the page.
        if (isLocked && i > first && level < MinLevelShowNext) return;
        InitRecipeItem(*recipeItems->GetItem<DragItemPrefab>(), recipe, info);
        if (isLocked) return;
    }
}

// The steps run from general to specific: the card's own setup, then the icon, then availability,
// and last the text and timer. The inactive text depends on the final availability, so it cannot
// move up.
void UIFeedBase::InitRecipeItem(DragItemPrefab& card, const Shared<ItemCraftData>& recipe, const FeedUIResult& info) {
    const FeedUIResult::CustomSettings custom =
        GetCustomData(info.ItemFindSettings(recipe->Item.ID()), recipe->Item.ID());
    // The card's own setting wins if it is present, even when it is false; otherwise the
    // panel-wide flag applies.
    const bool showsOwned = custom.ShowItemCount.value_or(info.ShowRecipeItemCount);
    if (IsPlainItem(*recipe)) {
        ShowPlainItem(card, *recipe, custom, showsOwned);
    } else {
        card.Init(recipe, {.showCount = showsOwned,
                           .component = info.ShowRecipeComponent ? 0 : -1,
                           .forced = custom.IsActive.value_or(false)});
        if (const Ref<RecipeDetails> details = card.Find<RecipeDetails>()) details->Show(*recipe);
    }
    const auto icon = std::ranges::find(customIcons, &Target()->EntityData(),
                                        [](const CustomEntityIcon& each) { return each.Entity.Get(); });
    if (icon != customIcons.end()) card.SetImage(icon->Icon);

    if (!info.RecipesActive) card.SetActive(false);
    // Comes after the panel-wide switch so that a card with an explicit setting can stay active
    // while the other recipes are disabled.
    if (custom.IsActive) card.SetActive(*custom.IsActive);
    if (!card.IsActive() && !custom.CustomInactiveText.empty()) card.SetInactiveText(custom.CustomInactiveText);
    if (custom.Timer.IsRunning() && custom.TimerLength > 0) {
        // When the countdown ends the whole panel is reset for the entity it was opened for, which
        // recalculates owned counts and availability.
        card.StartTimer(custom.Timer, custom.TimerLength, Action<>(this, [this] { Init(openTarget); }));
    }
}

// Leaves `custom` untouched if nothing is regenerating or less than a second remains. With an
// interval of 300 seconds and 120 left, the deadline lies 120 seconds ahead while the length stays
// 300.
void UIFeedBase::AddRefillTimer(FeedUIResult::CustomSettings& custom, const Ref<ItemData>& item) {
    const RegeneratedItemData refill = ItemRegenerators::Current()->GetDataForItem(item);
    if (!refill.IsActive || refill.SecondsTill < 1) return;
    custom.Timer = Deadline::In(refill.SecondsTill);
    custom.TimerLength = refill.Timer;
}

void UIFeedBase::AddBonusToRecipes(FeedUIResult& info, const Ref<ItemData>& bonusItem) {
    if (!bonusItem) return;
    info.Receipes.push_back(MakeShared<ItemCraftData>(bonusItem));
    // A reference into `info`, so the changes below reach InitRecipeItem when it looks up the
    // settings by the same item id.
    FeedUIResult::CustomSettings& custom = info.GetSettings(bonusItem->ID());
    // Set in both cases, because an explicit value overrides the level check and RecipesActive.
    custom.IsActive = PlayerItems::Current()->ItemCount(bonusItem->ID()) >= 1;
    if (!*custom.IsActive) {
        custom.CustomInactiveText = Language::Get("vip");
        custom.ShowItemCount = false;
        return;
    }
    AddRefillTimer(custom, bonusItem);
}

// Works on a copy, so the settings stored in FeedUIResult do not change.
FeedUIResult::CustomSettings UIFeedBase::GetCustomData(FeedUIResult::CustomSettings custom, int recipeId) const {
    if (toolBonus && toolBonus->ID() == recipeId) AddRefillTimer(custom, toolBonus);
    return custom;
}

bool UIFeedBase::ToolBonusIsActive() const {
    return toolBonus && PlayerItems::Current()->ItemCount(toolBonus->ID()) > 0;
}

// Opens the progress window alongside this one.
void UIFeedBase::ShowRequestedProgress(const FeedUIResult& info) const {
    if (info.ProgressbarTargets.empty()) return;
    const std::vector<GUIController::Target> queues(info.ProgressbarTargets.begin(), info.ProgressbarTargets.end());
    const Ref<UIProgressInterface> window = GUIManager::GetWindow<UIProgressInterface>();
    if (!IsOpened() || !window) return GUIController::ShowProgress(queues, info.AutoMainTarget);
    // The flags are added to the window's current settings instead of replacing them.
    // UIProgressInterface reads Secondary when it opens to choose its alternative position, and
    // goes back to its defaults in Forget.
    const int settings = static_cast<int>(window->Settings()) | static_cast<int>(WindowSettings::NoCloseallOnOpen) |
                         static_cast<int>(WindowSettings::Secondary);
    GUIController::ShowProgress(queues, static_cast<WindowSettings>(settings), info.AutoMainTarget);
}

// Showing and hiding --------------------------------------------------------------------------------------------------

void UIFeedBase::ShowPanel() const {
    for (const Ref<SceneObject>& object : panelObjects) object->SetActive(true);
    // One active card is enough. The cards must already exist and have their availability set, or
    // these objects would stay hidden.
    const bool canDrag = std::ranges::any_of(recipeItems->Items<DragItemPrefab>(), &DragItemPrefab::IsActive,
                                             &Ref<DragItemPrefab>::operator*);
    for (const Ref<SceneObject>& object : activeObjects) object->SetActive(canDrag);
    if (pagesPanel) pagesPanel->SetActive(pageNumber > 1);
}

void UIFeedBase::HidePanel() const {
    for (const Ref<SceneObject>& object : panelObjects) object->SetActive(false);
    for (const Ref<SceneObject>& object : activeObjects) object->SetActive(false);
    if (pagesPanel) pagesPanel->SetActive(false);
}

// Undoes HidePanelAndItems. It shows each card's scene object and does not call
// DragItemPrefab::SetActive, with which InitRecipeItem marks a card as available or not.
void UIFeedBase::ShowPanelAndItems() {
    ShowPanel();
    for (const Ref<DragItemPrefab>& card : recipeItems->Items<DragItemPrefab>()) {
        card->GetObject().SetActive(true);
        card->ShowBG(true);
    }
}

void UIFeedBase::HidePanelAndItems() {
    HidePanel();
    for (const Ref<DragItemPrefab>& card : recipeItems->Items<DragItemPrefab>()) {
        // The dragged card keeps its scene object active and loses just its background. Calling
        // this again during the same drag does no harm.
        if (card->IsDragging()) {
            card->ShowBG(false);
        } else {
            card->GetObject().SetActive(false);
        }
    }
}

// Pages ---------------------------------------------------------------------------------------------------------------

int UIFeedBase::ItemOnPagesCount() const {
    if (!GUIManager::IsLandscape()) return itemOnPageCount.Right;
    // An almost square screen, such as one of 5:4, has room for fewer cards.
    constexpr float FullWidth = 1120;
    // Converts screen pixels to canvas units, the unit of FullWidth.
    const float width = Screen::Size().x / Canvas::Around(GetObject())->ScaleFactor();
    // With limits of 5 and 4, a width of 900 gives 4.01 and so 4 cards; 800 gives 3, raised to 4;
    // 1400 gives 6, capped at 5.
    const int fitting = static_cast<int>(static_cast<float>(itemOnPageCount.Left) * width / FullWidth);
    return std::min(itemOnPageCount.Left, std::max(itemOnPageCount.Right, fitting));
}

// Counts what the player has unlocked, plus one for the basket, so a locked preview does not add a
// page. The division rounds up: 11 cards at 5 per page make 3 pages. Nothing to show gives 0,
// which callers must allow for.
int UIFeedBase::GetPageCount(const FeedUIResult& info) const {
    const int level = SDK::Player::Current()->Level(), perPage = ItemOnPagesCount();
    const auto unlocked =
        std::ranges::count_if(info.Receipes, [&](const auto& recipe) { return recipe->Level <= level; });
    const int count = static_cast<int>(unlocked) + (info.HarvestSprite ? 1 : 0);
    return (count + perPage - 1) / perPage;
}

void UIFeedBase::UpdatePageIndicators() const {
    if (!pagesPanel || pageNumber < 2) return;
    pagesIndicators->Clear();
    for (int i = 0; i < pageNumber; ++i) {
        pagesIndicators->GetItem<SpriteToggle>(i)->SetActive(i == currentPageNumber);
    }
    // On the last page the arrow is mirrored, because NextPage then returns to the first page.
    if (nextArrowImage) nextArrowImage->SetLocalScale({currentPageNumber < pageNumber - 1 ? 1.0f : -1.0f, 1, 1});
}

void UIFeedBase::NextPage() {
    // The lower bound of 1 avoids a division by zero when there are no pages.
    currentPageNumber = (currentPageNumber + 1) % std::max(pageNumber, 1);
    UpdateUI();
}

// Rebuilds the panel at each step. If no page has the item, the turns go full circle and end on
// the starting page.
void UIFeedBase::TurnTo(const Ref<ItemData>& item) {
    for (int i = 0; i < pageNumber && !GetItemObject(item); ++i) NextPage();
}

}  // namespace Tolvar::SDK
