/*
 * Problems with the profile become queued warning dialogs, and two flags keep them from repeating.
 * A failed save is reported once until a save succeeds, which brings a short message and arms the
 * warning again. Failure, failure, success, failure thus gives a dialog, nothing, the message and
 * a dialog.
 */
#include "game/prompts/ProfileAlerts.h"

#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "gui/windows/GUIController.h"
#include "player/profile/Player.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

std::string_view TextFor(Player::Problem problem) {
    switch (problem) {
        case Player::Problem::NotLoaded:
            return "save_not_loaded";
        case Player::Problem::Lost:
            return "save_lost";
        case Player::Problem::Outdated:
            return "save_outdated";
        case Player::Problem::Damaged:
            return "save_damaged";
        case Player::Problem::NotWritten:
            return "save_not_written";
    }
    return "";
}

// Waits for open windows only, because a lesson can last for long.
void Show(Player::Problem problem) {
    // The text is looked up when the problem occurs, the title only when the dialog opens.
    const auto show = [text = Language::Get(TextFor(problem))] {
        GUIController::ShowDialog(Language::Get("warning"),
                                  {GUIController::AddTextLabel(text), GUIController::AddButtonConfirm({})});
    };
    ExQueueConditions::CallInQueue(Action<>(nullptr, show), QueueConditions::Windows);
}

}  // namespace

void ProfileAlerts::SubscribeEvents() {
    Player::OnProblem.Add([](Player::Problem problem) {
        const bool isUnwritten = problem == Player::Problem::NotWritten;
        if (isUnwritten && std::exchange(isUnsaved, true)) return;
        // Nothing here clears this flag after a good save, so damage is told once until Reset.
        if (problem == Player::Problem::Damaged && std::exchange(isDamageTold, true)) return;
        Show(problem);
    });
    Player::OnSaved.Add([] {
        constexpr float MessageSeconds = 3;
        if (std::exchange(isUnsaved, false)) Messages::Show(Language::Get("save_works_again"), MessageSeconds);
    });
}

}  // namespace Tolvar::SDK
