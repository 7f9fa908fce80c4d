#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

/// Asks the player about a download. It has its own canvas and doesn't need the window manager, so it also works while
/// the game is starting. Its template needs objects called "message", "instruction", "continue" and "exit".
class DownloadRequestWindow final : public Component {
public:
    static void Describe(TypeBuilder<DownloadRequestWindow>& type);
    static void Reset() { callback = {}; }

    struct Question {
        std::string title, message, confirm, decline;
    };

    /// Shows the question and passes the answer to `onAnswer`. An open question is replaced and never answered. If the
    /// template is missing, logs an error, declines at once and returns none.
    static Ref<DownloadRequestWindow> Request(const Question& question, Action<bool> onAnswer);
    /// Returns the window that is shown, or none.
    static const Ref<DownloadRequestWindow>& Instance() { return instance; }

    void Init(const Question& question, Action<bool> onAnswer);
    void Accept() { Answer(true); }
    void Decline() { Answer(false); }
    static void Close();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    static void Answer(bool isAccepted);

    static inline constinit Ref<DownloadRequestWindow> instance;
    static inline Action<bool> callback;

    Ref<Button> acceptButton, declineButton;
    Ref<Label> messageLabel, instructionLabel;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
