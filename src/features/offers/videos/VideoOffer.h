#pragma once

#include <string>

#include "core/localisation/LanguageReciever.h"
#include "items/stacks/ItemDynamic.h"
#include "offers/videos/UIQuestBox.h"

namespace Tolvar::SDK {

/// Pays rewards for videos. An action id is the ad tag of the video.
class VideoOfferQuestController {
public:
    /// Raised whenever the boxes must refresh.
    static StaticEvent<> OnUpdateData;

    static UIQuestBox::Modes Status(const std::string& actionId);
    /// Shows the video if one is ready, and gives `reward` if it was watched to its end.
    static void QuestButtonPressed(const std::string& actionId, const Shared<Item>& reward);
    /// Gives the reward, even if the storage is full.
    static void GiveReward(const Item& reward);
};

/// Fills a UIQuestBox with the reward for a video and the number of videos watched today.
class VideoOfferViewController : public LanguageReciever {
public:
    static void Describe(TypeBuilder<VideoOfferViewController>& type);

    /// Returns the reward at the player's level.
    Shared<Item> rewardOnLevel() const;

    void OnCreate() override;
    void OnEnable() override;

protected:
    /// Writes the texts for `watched` of the `pool` videos of a day.
    virtual void SetTextInfo(int pool, int watched);
    void SetTitle(int pool, int watched);

    std::string descriptionText = "video_quest_description";

private:
    void ChangedLanguage(LanguageCode) override { OnUpdateData(); }
    void OnUpdateData();

    Ref<UIQuestBox> questBox;
    ItemDynamic reward;  // "L" is the player's level
    std::string ActionID;
    std::string titleText = "video_quest_title";
};

/// A video box that shows its description in a hint, behind a button.
class VideoOfferViewWithHint final : public VideoOfferViewController {
public:
    static void Describe(TypeBuilder<VideoOfferViewWithHint>& type);

    void ShowHint();

    void OnCreate() override;

private:
    void SetTextInfo(int pool, int watched) override;

    Ref<SceneObject> hintTarget;  // by default this object
    Ref<Button> faqButton;
    int currentPool = 0;
};

}  // namespace Tolvar::SDK
