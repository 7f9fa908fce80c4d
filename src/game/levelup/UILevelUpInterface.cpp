/*
 * Turns a level-up into a queued window that shows one step between two levels. The player's event
 * queues a call to Show, which stores the levels and opens the window; OnOpen then fills in unset
 * levels before the two lists are built from them. Closing applies the reward effects, forgets the
 * levels and posts the news if the player asked for it.
 */
#include "game/levelup/UILevelUpInterface.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/facades/SocialManager.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Toggle.h"
#include "entities/base/EntityBase.h"
#include "entities/shop/NewsReport.h"
#include "game/levelup/UILevelUpVideoButton.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UIExpSlider.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/QueueConditionHome.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/experience/PlayerExperience.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

void UILevelUpInterface::Describe(TypeBuilder<UILevelUpInterface>& type) {
    type.Name("Hollowmere.UI.LevelUp.UILevelUpInterface")
        .Base<WindowBase>()
        .Field("levelText", &UILevelUpInterface::levelText)
        .Field("newItemsLayout", &UILevelUpInterface::newItemsLayout)
        .Field("takeButton", &UILevelUpInterface::takeButton)
        .Field("rewardItems", &UILevelUpInterface::rewardItems)
        .Field("newItemPanel", &UILevelUpInterface::newItemPanel)
        .Field("shareToggle", &UILevelUpInterface::shareToggle)
        .Field("videoButton", &UILevelUpInterface::videoButton);
}

void UILevelUpInterface::Show(int from, int to) {
    const Ref<UILevelUpInterface> window = GUIManager::GetWindow<UILevelUpInterface>();
    if (!window) return;
    // Both levels must be stored before the window opens, because OnOpen reads them.
    window->fromLevel = from;
    window->toLevel = to;
    static_cast<WindowBase&>(*window).Open();
}

void UILevelUpInterface::OnCreate() {
    takeButton->OnClick.Add(this, [this] { Close(); });
    Player::OnLevelUpAnimation.Add<&UILevelUpInterface::OpenLevelUpWindow>(this);
}

// Queued without an owner key, because a second call with the same key would replace the first and skip a level.
void UILevelUpInterface::OpenLevelUpWindow(Player&, int level) {
    // Show gets only the new level, so OnOpen works out the level before it: 5 shows the step from
    // 4 to 5.
    QueueConditionHome::CallInQueue(
        {}, Action<>(this, [level] { Show(level); }),
        ExQueueConditions::GetElements(QueueConditions::Windows | QueueConditions::NoDragging));
}

// The window itself is the key, and OnDisable has to pass the same one to undo this.
void UILevelUpInterface::OnEnable() { GameCamera::Allow(this, Restrictions::None, {&GetObject()}); }

void UILevelUpInterface::OnDisable() { GameCamera::Disallow(this); }

void UILevelUpInterface::OnOpen() {
    if (shareToggle) shareToggle->GetObject().SetActive(SocialManager::IsSupported(SocialFunction::Posting));
    // The order matters, as the lower level is derived from the upper one. With both unset and a
    // player at level 8, the step is 7 to 8. Any value below 1 counts as unset.
    if (toLevel < 1) toLevel = Player::Current()->Level();
    if (fromLevel < 1) fromLevel = toLevel - 1;
    levelText->SetText(std::to_string(toLevel));
    ShowRewards();
    ShowNews();
}

void UILevelUpInterface::OnClose() {
    PlayerExperience::ApplyRewardEffects(nullptr);
    UIExpSlider::Refresh();
    // Without this, an opening that doesn't go through Show would repeat the last step instead of
    // using the player's level.
    fromLevel = toLevel = Unset;
    // OnOpen hides the toggle where posting isn't supported, so a hidden toggle that is still on
    // must not post.
    if (shareToggle && shareToggle->GetObject().IsActive() && shareToggle->IsOn()) {
        // Reads the player's level because toLevel has just been cleared. The doubled braces are
        // fmt's escapes: level 12 gives {"level":12}.
        SocialManager::CallFunction(SocialFunction::Posting,
                                    fmt::format(R"({{"level":{}}})", Player::Current()->Level()));
    }
}

void UILevelUpInterface::ShowRewards() {
    PlayerExperience::Rewards rewards;
    // Rewards belong to the level being left, so a step from 4 to 6 collects those of 4 and 5.
    // ShowNews counts the levels reached instead, 5 and 6.
    for (int level = fromLevel; level < toLevel; ++level) {
        for (const Shared<PlayerExperience::Reward>& reward : PlayerExperience::RewardsAtLevel(level)) {
            if (reward->Count() <= 0) continue;  // Only positive rewards are shown.
            // Equal rewards from several levels are added up, so they share one card.
            const auto same = std::ranges::find_if(rewards, [&](const auto& known) { return *known == *reward; });
            if (same != rewards.end()) {
                **same += *reward;
            } else {
                rewards.push_back(reward);
            }
        }
    }
    rewardItems->Clear();
    ItemList listed;
    for (const Shared<PlayerExperience::Reward>& reward : rewards) {
        // A hidden reward gets no card and also stays off the list for the video, so it isn't
        // doubled either.
        if (reward->GetRewardType() == PlayerExperience::RewardType::Hidden) continue;
        rewardItems->GetItem<ItemPrefab>()->Init(reward->Data(), reward->Label());
        listed.push_back(reward);
    }
    if (!videoButton) return;
    videoButton->GetObject().SetActive(!listed.empty());
    // The false makes the button hide after the video, so the same rewards can't be doubled twice
    // from one opening.
    videoButton->GetDoubleRewardFromAds(listed, false);
}

void UILevelUpInterface::ShowNews() {
    const std::string& isNew = Language::Get("new_item");
    newItemPanel->Clear();
    for (int level = fromLevel + 1; level <= toLevel; ++level) {
        const NewsReport& report = NewsReport::CreateReport(level);
        for (const Ref<EntityData>& kind : report.NewEntities) AddNews(kind, kind->IconGUI(), isNew);
        for (const Ref<EntityBase>& entity : report.Unlocked) {
            const Ref<EntityData>& kind = EntityDatabase::Instance()->Get(entity->EntityData().ID());
            AddNews(kind, kind->IconGUI(), isNew);
        }
        for (const Ref<ItemData>& product : report.NewReceipes) {
            // Currencies get no card as new products.
            if (!product->Settings().IsCurrency) AddNews(product, product->Icon(), isNew);
        }
        for (const NewsReport::EntityCapacity& more : report.IncreasedCapacity) {
            // An increase of 2 is labelled "+2"; a count of zero or less still gets a card, but
            // without a label.
            AddNews(more.Entity, more.Entity->IconGUI(), more.Count > 0 ? "+" + std::to_string(more.Count) : "");
        }
    }
    // Decided last and by the cards, not the reports, because AddNews leaves out entries that have
    // no icon.
    newItemsLayout->SetActive(newItemPanel->Count() > 0);
}

void UILevelUpInterface::AddNews(const Ref<DatabaseEntry>& entry, const Ref<Sprite>& icon, const std::string& label) {
    if (!icon) return;
    const Ref<ItemPrefab> card = newItemPanel->GetItem<ItemPrefab>();
    card->Init(entry, label);
    card->SetImage(icon);
}

}  // namespace Tolvar::SDK
