/*
 * Offers videos for a reward and keeps the quest boxes in step with what AdsTolvar reports. A tap
 * on a box goes to QuestButtonPressed with the reward for the present level; the video's callback
 * pays it and raises OnUpdateData, on which the views redraw. No view counts videos itself: the
 * state and the numbers are read from AdsTolvar at each update.
 */
#include "offers/videos/VideoOffer.h"

#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/widgets/UIItemHint.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// VideoOfferQuestController -------------------------------------------------------------------------------------------

constinit StaticEvent<> VideoOfferQuestController::OnUpdateData;

// A pool of 5 with no views left gives Finish. A pool of 0 skips that test, so the result is then
// Ready or NotReady.
UIQuestBox::Modes VideoOfferQuestController::Status(const std::string& actionId) {
    // This test comes first, because no video counts as ready once the views are used up.
    if (AdsTolvar::GetPoolSize(actionId) > 0 && AdsTolvar::GetLeftCount(actionId) < 1) return UIQuestBox::Modes::Finish;
    return AdsTolvar::RewardVideoReady(actionId) ? UIQuestBox::Modes::Ready : UIQuestBox::Modes::NotReady;
}

void VideoOfferQuestController::QuestButtonPressed(const std::string& actionId, const Shared<Item>& reward) {
    if (Status(actionId) == UIQuestBox::Modes::Ready) {
        // The callback holds its own reference to the reward, which keeps the item alive until the
        // video ends. It is dereferenced there, so `reward` must not be null.
        const auto onComplete = [reward](bool isWatched) {
            if (isWatched) GiveReward(*reward);
            OnUpdateData.Raise();
        };
        AdsTolvar::ShowRewardVideo(Action<bool>(PlayerItems::Current().Get(), onComplete), actionId);
    }
    // Also raised when no video was ready, so that a box with an outdated state corrects itself.
    // The callback raises it again once the result is known.
    OnUpdateData.Raise();
}

void VideoOfferQuestController::GiveReward(const Item& reward) {
    PlayerItems::Current()->AddItem(reward, nullptr, ProcessMethod::NoCheck);
}

// VideoOfferViewController --------------------------------------------------------------------------------------------

void VideoOfferViewController::Describe(TypeBuilder<VideoOfferViewController>& type) {
    using Self = VideoOfferViewController;
    type.Base<Component>()
        .Field("questBox", &Self::questBox)
        .Field("reward", &Self::reward)
        .Field("ActionID", &Self::ActionID)
        .Field("titleText", &Self::titleText)
        .Field("descriptionText", &Self::descriptionText);
}

void VideoOfferViewController::OnCreate() {
    VideoOfferQuestController::OnUpdateData.Add<&VideoOfferViewController::OnUpdateData>(this);
    // A box that shows NotReady can change as soon as a video becomes ready.
    AdsTolvar::OnVideoReady.Add<&VideoOfferViewController::OnUpdateData>(this);
    // The reward is worked out at the tap and not on creation, so a level gained in between
    // counts.
    questBox->QuestButtonTap.Add(this,
                                 [this] { VideoOfferQuestController::QuestButtonPressed(ActionID, rewardOnLevel()); });
}

void VideoOfferViewController::OnEnable() {
    LanguageReciever::OnEnable();
    OnUpdateData();
}

Shared<Item> VideoOfferViewController::rewardOnLevel() const {
    // Without a player the reward is that of level 1, so the box can still be filled.
    const int level = Player::Current() ? Player::Current()->Level() : 1;
    return MakeShared<Item>(reward.data, reward.GetCount({{"L", static_cast<double>(level)}}));
}

void VideoOfferViewController::OnUpdateData() {
    const int pool = AdsTolvar::GetPoolSize(ActionID);
    questBox->SetMode(VideoOfferQuestController::Status(ActionID));
    // With a pool of 5 and 3 views left, 2 were watched. The limit at 0 covers a left count above
    // the pool.
    SetTextInfo(pool, std::max(pool - AdsTolvar::GetLeftCount(ActionID), 0));
    questBox->SetReward(rewardOnLevel());
}

void VideoOfferViewController::SetTextInfo(int pool, int watched) {
    SetTitle(pool, watched);
    questBox->Description().SetText(Language::Get(descriptionText, {std::to_string(pool)}));
}

void VideoOfferViewController::SetTitle(int pool, int watched) {
    // The title receives the progress as one argument, such as "2/5".
    questBox->Title().SetText(Language::Get(titleText, {fmt::format("{}/{}", watched, pool)}));
}

// VideoOfferViewWithHint ----------------------------------------------------------------------------------------------

void VideoOfferViewWithHint::Describe(TypeBuilder<VideoOfferViewWithHint>& type) {
    type.Base<VideoOfferViewController>()
        .Field("hintTarget", &VideoOfferViewWithHint::hintTarget)
        .Field("faqButton", &VideoOfferViewWithHint::faqButton);
}

void VideoOfferViewWithHint::OnCreate() {
    // The base version connects the box to its events and its button, so it must still run.
    VideoOfferViewController::OnCreate();
    faqButton->OnClick.Add<&VideoOfferViewWithHint::ShowHint>(this);
}

// The description stays out of the box; the pool is kept instead, for the text that ShowHint
// builds later.
void VideoOfferViewWithHint::SetTextInfo(int pool, int watched) {
    SetTitle(pool, watched);
    currentPool = pool;
}

void VideoOfferViewWithHint::ShowHint() {
    const Ref<UIItemHint> hint = GUIManager::GetWindow<UIItemHint>();
    // An empty description key means that there is nothing to explain, so no hint opens.
    if (!hint || descriptionText.empty()) return;
    hint->Init({}, Language::Get(descriptionText, {std::to_string(currentPool)}), Ref<Sprite>(),
               hintTarget ? hintTarget : Ref(&GetObject()));
}

}  // namespace Tolvar::SDK
