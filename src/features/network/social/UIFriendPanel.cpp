/*
 * Shows the player's friends as rows from which their towns can be opened or the friends deleted,
 * and shares an invitation link. The panel reads the ids in ProfileDispatcher::Friends and passes
 * each one with a known profile to a FriendUIItem. Refreshes and newly loaded profiles or avatars
 * ask for a refill through FillSoon, which merges them into one Fill. Rows are reused for other
 * friends, so their handlers and pending questions must not assume that the id stays the same.
 */
#include "network/social/UIFriendPanel.h"

#include "core/runtime/Delay.h"
#include "engine/device/Device.h"
#include "network/profiles/Account.h"
#include "network/profiles/AvatarsController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/DeepLinkController.h"
#include "network/social/NativeShareController.h"

namespace Tolvar::SDK::Network {

// FriendUIItem --------------------------------------------------------------------------------------------------------

void FriendUIItem::Describe(TypeBuilder<FriendUIItem>& type) {
    type.Base<GUIItem>()
        .Field("avatar", &FriendUIItem::avatar)
        .Field("level", &FriendUIItem::level)
        .Field("nickname", &FriendUIItem::nickname)
        .Field("loadSave", &FriendUIItem::loadSave)
        .Field("deleteFriend", &FriendUIItem::deleteFriend)
        .Field("town", &FriendUIItem::town)
        .Field("townNotice", &FriendUIItem::townNotice)
        .Field("deleteModeSwitcher", &FriendUIItem::deleteModeSwitcher)
        .Field("info", &FriendUIItem::info);
    DescribeFields(type);
}

void FriendUIItem::Init(int userId, bool deleteMode) {
    GUIItem::Init();
    // The profile must exist, as it is used without a check. UIFriendPanel::Fill passes only ids
    // for which Get finds one.
    const Shared<ProfileInfo> user = ProfileDispatcher::Get(userId);
    id = userId;
    level->SetText(std::to_string(user->level));
    // Level 0 stands for a friend without a town: the notice is shown instead of the town, while
    // level 3 shows the town.
    const bool hasTown = user->level > 0;
    if (town) town->SetActive(hasTown);
    if (townNotice) townNotice->SetActive(!hasTown);
    ShowPlainText(nickname, user->name);
    ShowAvatar(avatar, AvatarsController::GetAvatar(user->photoUrl));
    // Init runs again on each refill. Without this, handlers would pile up and one tap would load
    // the town several times.
    subscriptions.Clear();
    subscriptions.Add(loadSave->OnClick, this, [this] { ProfileDispatcher::Load(id, 0, 0); });
    if (deleteFriend) {
        // The id is stored when the question is asked. If the row changes from friend 12 to friend
        // 15 before the player confirms, 12 is still the one deleted.
        subscriptions.Add(deleteFriend->OnClick, this,
                          [this] { AskToDelete(Action<>(this, [this, asked = id] { Delete(asked); })); });
    }
    if (deleteModeSwitcher) {
        deleteModeSwitcher->ResetMode();
        deleteModeSwitcher->SetMode(deleteMode ? 1 : 0);
    }
    if (info) info->Init(user->info);
}

void FriendUIItem::Deinit() {
    subscriptions.Clear();
    GUIItem::Deinit();
}

void FriendUIItem::Delete(int userId) {
    // Comes before the check of the row, because the player's decision holds even if the row is
    // gone or shows someone else.
    ProfileDispatcher::DeleteFriend(userId);
    if (IsDead() || id != userId) return;  // the list may have reused this row
    Deinit();
    GetObject().SetActive(false);
}

// UIFriendPanel -------------------------------------------------------------------------------------------------------

void UIFriendPanel::Describe(TypeBuilder<UIFriendPanel>& type) {
    type.Base<Component>()
        .Field("socialTitle", &UIFriendPanel::socialTitle)
        .Field("socialDesc", &UIFriendPanel::socialDesc)
        .Field("socialIcon", &UIFriendPanel::socialIcon)
        .Field("inviteFriends", &UIFriendPanel::inviteFriends)
        .Field("friendsList", &UIFriendPanel::friendsList)
        .Field("emptyNotice", &UIFriendPanel::emptyNotice)
        .Field("inviteTitleTag", &UIFriendPanel::inviteTitleTag)
        .Field("inviteTextTag", &UIFriendPanel::inviteTextTag)
        .Field("deeplinkStatTag", &UIFriendPanel::deeplinkStatTag);
}

void UIFriendPanel::OnCreate() {
    if (DeepLinkController::IsAvailable()) {
        inviteFriends->OnClick.Add<&UIFriendPanel::Invite>(this);
    } else {
        // Without deep links there is nothing to share, so the button is hidden and gets no
        // handler.
        inviteFriends->GetObject().SetActive(false);
    }
    // Shows the friends already known, before any answer arrives. The events that follow only
    // queue further fills.
    Fill();
    ProfileDispatcher::OnLoadProfile.Add<&UIFriendPanel::FillSoon>(this);
    AvatarsController::OnIndexComplete.Add<&UIFriendPanel::FillSoon>(this);
}

void UIFriendPanel::OnEnable() { Delay::Coroutine(Refresh()); }

// Always fills the list again, because no event is raised when the last friend has gone.
Routine<> UIFriendPanel::Refresh() {
    co_await Account::Current().RefreshFriends();
    FillSoon();
}

// One answer announces every friend separately.
void UIFriendPanel::FillSoon() {
    // The exchange returns the old value, so the first call queues a Fill and later ones do
    // nothing until it has run. Ten profiles loaded in one go cause one Fill.
    if (!std::exchange(isFillQueued, true)) Delay::Call(Action<>(Bind<&UIFriendPanel::Fill>(this)));
}

void UIFriendPanel::Fill() {
    // Reset before the rows are filled, so that a request raised meanwhile queues another Fill
    // instead of being lost.
    isFillQueued = false;
    if (IsDead()) return;
    // An answer that arrives during a tap doesn't cancel it, unless the row now belongs to another friend.
    if (std::exchange(shownFriends, ProfileDispatcher::Friends) != ProfileDispatcher::Friends) friendsList->Clear();
    int count = 0;
    for (const int id : ProfileDispatcher::Friends) {
        // The index advances only for friends with a known profile, which leaves no gaps: of the
        // friends 4, 7 and 9, with 7 not loaded, 4 gets row 0 and 9 gets row 1.
        if (ProfileDispatcher::Get(id)) friendsList->GetItem<FriendUIItem>(count++)->Init(id, false);
    }
    // Also shown if there are ids but none of their profiles has been loaded yet.
    if (emptyNotice) emptyNotice->SetActive(count == 0);
}

void UIFriendPanel::Invite() const {
    using Key = DeepLinkController::DeepLinkKey;
    const auto entry = [](std::string_view key, std::string value) { return std::pair(std::string(key), value); };
    // The link carries this player's own id. On the receiver's side OnDeepLink takes it as the
    // friend to invite, provided it is the first entry.
    const std::string link = DeepLinkController::MakeDeeplink(
        {entry(DeepLinkTag::InviteFriend, std::to_string(ProfileDispatcher::TolvarUserId)),
         entry(Key::SocialTitle, socialTitle.Text()), entry(Key::SocialDescription, socialDesc.Text()),
         entry(Key::SocialIconUrl, socialIcon)});
    // Copied before sharing, so the player can still paste the link if the share is abandoned.
    Device::Current().SetClipboard(link);
    NativeShareController::Share({.text = link, .statTag = deeplinkStatTag});
}

}  // namespace Tolvar::SDK::Network
