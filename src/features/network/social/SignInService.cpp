#include "network/social/SignInService.h"

#include <random>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK::Network {

namespace {

SocialData ReadPerson(const Shared<JsonObject>& person) {
    return {.socialID = JSONHelper::Get<std::string>(person, "id"),
            .name = JSONHelper::Get<std::string>(person, "name")};
}

}  // namespace

void StandInSignIn::Describe(TypeBuilder<StandInSignIn>& type) {
    type.Base<Component>()
        .Field("accountFile", &StandInSignIn::accountFile)
        .Field("noticeTitle", &StandInSignIn::noticeTitle)
        .Field("noticeText", &StandInSignIn::noticeText);
}

std::string StandInSignIn::Path() const { return Device::Current().application.dataFolder + '/' + accountFile; }

void StandInSignIn::Authenticate(bool isInteractive, const Action<SignInStatus>& onDone) {
    if (isInteractive && !Files::Exists(Path())) {
        const std::string account =
            fmt::format(R"({{"id": "player-{:08x}", "name": "Player", "friends": []}})", std::random_device()());
        if (!Files::Write(Path(), account + '\n')) Log::Error("Can't write {}", Path());
    }
    ReadAccount();
    if (isInteractive && noticeText.IsAssigned()) Explain();
    const SignInStatus status = IsAuthenticated() ? SignInStatus::Success : SignInStatus::Canceled;
    Delay::Call(Action<>(this, [onDone, status] { onDone(status); }));
}

void StandInSignIn::Explain() const {
    static constexpr const char* Line = R"("friends": [{"id": "ben"}])";
    const Action<> copy(nullptr, [] {
        Device::Current().SetClipboard(Line);
        Messages::Show(Language::Get("social_line_copied"), 3);
    });
    GUIController::ShowDialog(
        noticeTitle.Text(),
        {GUIController::AddTextLabel(noticeText.Get({Path(), Line, user.socialID})),
         GUIController::AddButtonBlue(Language::Get("social_copy_line"), copy), GUIController::AddButtonConfirm({})});
}

void AccountFileHelp::Describe(TypeBuilder<AccountFileHelp>& type) {
    type.Base<Component>().Operation("Show", &AccountFileHelp::Show);
}

void AccountFileHelp::Show() {
    if (const auto* account = dynamic_cast<const StandInSignIn*>(SignInService::Get().Get())) account->Explain();
}

void StandInSignIn::LoadFriends(const Action<const std::vector<SocialData>&>& onDone) {
    Delay::Call(Action<>(this, [this, onDone] { onDone(friends); }));
}

void StandInSignIn::ReadAccount() {
    Shared<JsonObject> account;
    try {
        account = JsonObject::FromJson(Files::ReadText(Path()));
    } catch (const JsonError& error) {
        Log::Error("{} is damaged: {}", Path(), error.what());
    }
    user = ReadPerson(account);
    friends.clear();
    const auto listed = JSONHelper::GetForced<JsonArray>(account, "friends");
    for (const Value& entry : *listed) {
        SocialData person = ReadPerson(Shared<JsonObject>(entry.Map()));
        const bool isNew = std::ranges::count(friends, person.socialID, &SocialData::socialID) == 0;
        if (isNew && !person.socialID.empty()) friends.push_back(std::move(person));
    }
}

}  // namespace Tolvar::SDK::Network
