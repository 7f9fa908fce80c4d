#pragma once

#include "engine/events/Subscriptions.h"
#include "gui/lists/GUIList.h"
#include "network/profiles/AccountWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

/// The row of one friend, with buttons that visit and remove them.
class FriendUIItem final : public GUIItem, public DeleteQuestion {
public:
    static void Describe(TypeBuilder<FriendUIItem>& type);

    using GUIItem::Init;
    /// Throws if the ProfileDispatcher doesn't know the user.
    void Init(int userId, bool deleteMode);
    void Deinit() override;

private:
    void Delete(int userId);

    Ref<TextureImage> avatar;
    Ref<Label> level, nickname;
    Ref<Button> loadSave, deleteFriend;
    Ref<SceneObject> town, townNotice;  // Optional. The notice takes the place of `town` if the friend has none yet.
    Ref<ModeSwitcher> deleteModeSwitcher;
    Ref<UIInfoItems> info;

    int id = 0;
    Subscriptions subscriptions;
};

/// The list of the player's friends, with a button that shares an invitation if deep links are available.
class UIFriendPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIFriendPanel>& type);

    void Invite() const;

    void OnCreate() override;
    void OnEnable() override;

private:
    Routine<> Refresh();
    void FillSoon();
    void Fill();

    StringLocale socialTitle = "social_invite_title", socialDesc = "social_invite_desc";
    std::string socialIcon;  // the address of the invitation's picture
    Ref<Button> inviteFriends;
    Ref<GUIList> friendsList;
    Ref<SceneObject> emptyNotice;  // shown while the list is empty
    StringLocale inviteTitleTag = "invite_title_tag", inviteTextTag = "invite_text_tag";
    std::string deeplinkStatTag = "friend_invite";

    bool isFillQueued = false;
    std::vector<int> shownFriends;
};

}  // namespace Tolvar::SDK::Network
