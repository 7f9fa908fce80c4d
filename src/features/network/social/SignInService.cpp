/*
 * Signs the player in from a JSON file in the data folder instead of a platform service.
 * Authenticate creates the file if allowed and reads it into `account`, from which
 * IsAuthenticated, LocalUser and LoadFriends answer. Results go out through Delay::Call, so a
 * caller isn't called back before its own call has returned. AccountFileHelp reaches the same
 * object through the SignInService facade.
 */
#include "network/social/SignInService.h"

#include <random>

#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/text/JsonReader.h"
#include "gui/windows/GUIController.h"
#include "hud/dialogs/UIDialog.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr std::string_view RandomIdPrefix = "player-";
// A template for fmt::format, in which doubled braces print as single ones. The id is the prefix
// and eight hexadecimal digits: the number 255 gives "player-000000ff".
constexpr const char* NewAccountFile = R"({{
  "id": "{}{:08x}",
  "name": "Player",
  "friends": []
}}
)";

}  // namespace

void StandInSignIn::Describe(TypeBuilder<StandInSignIn>& type) {
    type.Base<Component>()
        .Field("accountFile", &StandInSignIn::accountFile)
        .Field("noticeTitle", &StandInSignIn::noticeTitle)
        .Field("noticeText", &StandInSignIn::noticeText)
        .Field("mistakeText", &StandInSignIn::mistakeText);
}

std::string StandInSignIn::Path() const { return Device::Current().application.dataFolder + '/' + accountFile; }

void StandInSignIn::Authenticate(bool isInteractive, const Action<SignInStatus>& onDone) {
    // A silent sign-in doesn't create the file, so a player without one stays signed out until an
    // interactive attempt.
    if (isInteractive && !Files::Exists(Path())) {
        if (!Files::Write(Path(), fmt::format(NewAccountFile, RandomIdPrefix, std::random_device()()))) {
            Log::Error("Can't write {}", Path());
        }
    }
    // Emptied first, so that a missing or faulty file leaves no id behind. IsAuthenticated reads
    // an empty id as signed out.
    account = {};
    try {
        if (Files::Exists(Path())) account = AccountFile::Read(Files::ReadText(Path()));
        KeepRandomId();
        if (isInteractive && noticeText.IsAssigned()) Explain();
    } catch (const JsonError& error) {
        Log::Warning("{}, {}", Path(), error.what());
        ReportMistake(error.line, isInteractive);
    }
    const SignInStatus status = IsAuthenticated() ? SignInStatus::Success : SignInStatus::Canceled;
    // The callback and the status are captured by value, because the reference to `onDone` may be
    // gone when the delayed call runs.
    Delay::Call(Action<>(this, [onDone, status] { onDone(status); }));
}

// Once the player has written another id, only the copy of the file still leads to the towns of a random one.
void StandInSignIn::KeepRandomId() const {
    const std::string& id = account.user.socialID;
    const std::string copy = Path() + '.' + id;
    // An id gets one copy, beside the original: "account.json" with the id "player-0000002a" gives
    // "account.json.player-0000002a". A slash in the id would point into another folder.
    if (!id.starts_with(RandomIdPrefix) || id.find('/') != std::string::npos || Files::Exists(copy)) return;
    if (!Files::Write(copy, Files::ReadText(Path()))) Log::Error("Can't write {}", copy);
}

void StandInSignIn::Explain() const {
    // Static, so that the lambda can use it without a capture after Explain has returned.
    static constexpr const char* Line = R"("friends": [{"id": "ben"}])";
    const Action<> copy(nullptr, [] {
        Device::Current().SetClipboard(Line);
        Messages::Show(Language::Get("social_line_copied"), 3);
    });
    GUIController::ShowDialog(
        noticeTitle.Text(),
        {GUIController::AddTextLabel(noticeText.Get({Path(), Line, account.user.socialID})),
         GUIController::AddButtonBlue(Language::Get("social_copy_line"), copy), GUIController::AddButtonConfirm({})});
}

void StandInSignIn::ReportMistake(int line, bool isInteractive) const {
    const GUIController::Elements elements{GUIController::AddTextLabel(mistakeText.Get({Path(), std::to_string(line)})),
                                           GUIController::AddButtonConfirm({})};
    isInteractive ? GUIController::ShowDialog(noticeTitle.Text(), elements)
                  : UIDialog::ShowQueued(noticeTitle.Text(), elements);
}

void AccountFileHelp::Describe(TypeBuilder<AccountFileHelp>& type) {
    type.Base<Component>().Operation("Show", &AccountFileHelp::Show);
}

void AccountFileHelp::Show() {
    // If another kind of service is installed, the cast gives null and the button does nothing.
    if (const auto* account = dynamic_cast<const StandInSignIn*>(SignInService::Get().Get())) account->Explain();
}

void StandInSignIn::LoadFriends(const Action<const std::vector<SocialData>&>& onDone) {
    // The friends are read when the delayed call runs, not now. The callback gets a reference into
    // `account`, which the next Authenticate overwrites, so a receiver that keeps the list must
    // copy it.
    Delay::Call(Action<>(this, [this, onDone] { onDone(account.friends); }));
}

}  // namespace Tolvar::SDK::Network
