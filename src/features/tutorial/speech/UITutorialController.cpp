/*
 * Fills a window from keyed records. Parts register under a key in a shared index, and each record
 * goes to the parts with its key. A show stage sends its records through GUIController and
 * completes when the answering event names it as the host. Closing the window sends that answer
 * too.
 */
#include "tutorial/speech/UITutorialController.h"

#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// `part.key` must still be the key it was registered under, or the entry isn't found. References
// to destroyed parts are dropped on the way, and an emptied key is removed, so that Open reports
// it as unknown.
void UITutorialController::UnregPart(const UITutorialPart& part) {
    const auto found = index.find(part.key);
    if (found == index.end()) return;
    std::erase_if(found->second, [&](const Ref<UITutorialPart>& other) { return !other || other.Get() == &part; });
    if (found->second.empty()) index.erase(found);
}

void UITutorialController::OnCreate() {
    GUIController::OnUITutorialRequest.Add(this, [this](const GUIController::TutorialData& records) { Open(records); });
    GUIController::OnUITutorialCloseRequest.Add(this,
                                                [this](bool forced) { Close(forced ? Forced::Yes : Forced::No); });
}

// The loops run over copies, because a part may activate further parts or end the stage that holds the records.
void UITutorialController::Open(GUIController::TutorialData records) {
    if (!IsOpened() && !Open()) return GUIController::UITutorialNext();
    for (const auto& [key, parts] : std::map(index)) {
        for (const Ref<UITutorialPart>& part : parts) {
            if (part) part->PreOpen();
        }
    }
    for (const Shared<Counted>& entry : records) {
        const auto* record = dynamic_cast<const UITutorialData*>(entry.Get());
        if (record == nullptr) continue;
        // Searches the live index, not the copy above, so that parts registered while earlier ones
        // opened are found.
        const auto found = index.find(record->key);
        if (found == index.end()) {
            Log::Error("Wrong UITutorialData key \"{}\"", record->key);
            continue;
        }
        for (const Ref<UITutorialPart>& part : std::vector(found->second)) {
            if (part) part->Open(*record);
        }
    }
}

void UITutorialController::OnOpen() {
    subscriptions.Add(Player::OnBeforeLoad, this, [this] { Close(); });
}

void UITutorialShow::Describe(TypeBuilder<UITutorialShow>& type) {
    type.Base<TutorialAction>().Constant("Name", "Windows/Show UITutorial").Field("data", &UITutorialShow::data);
}

void UITutorialShow::Begin() {
    // Listens first, because a window that can't open may answer before ShowTutorial returns.
    Listen(GUIController::OnUITutorialNext, [this](const GUIController::Target& host) {
        if (host.Get() == this) Complete();
    });
    GUIController::ShowTutorial(GUIController::TutorialData(data.begin(), data.end()), this);
}

void UITutorialHide::Describe(TypeBuilder<UITutorialHide>& type) {
    type.Base<TutorialAction>().Constant("Name", "Windows/Close UITutorial");
}

void UITutorialHide::Begin() {
    GUIController::CloseTutorial();
    Complete();
}

}  // namespace Tolvar::SDK
