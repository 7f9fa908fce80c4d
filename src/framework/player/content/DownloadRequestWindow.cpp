/*
 * Shows one question at a time in a window that is spawned on demand and reused while it is open.
 * The window and the callback are static, so a new request overwrites the texts and the receiver
 * of the open question. The buttons and the back key all lead to Answer, which calls the receiver
 * and then closes the window unless another question has taken its place.
 */
#include "player/content/DownloadRequestWindow.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

template<class T>
Ref<T> FindElement(const SceneObject& root, std::string_view name) {
    // The first element with the name wins, and the result is null if there is none.
    for (const Ref<T>& element : root.FindAllBelow<T>(Search::All)) {
        if (element->Name() == name) return element;
    }
    return nullptr;
}

}  // namespace

void DownloadRequestWindow::Describe(TypeBuilder<DownloadRequestWindow>& type) {
    type.Name("Tolvar.SDK.DownloadableContent.DownloadRequestWindow").Base<Component>();
}

Ref<DownloadRequestWindow> DownloadRequestWindow::Request(const Question& question, Action<bool> onAnswer) {
    if (!instance) {
        const Ref<Template> layout = Assets::Get<Template>("DownloadRequestWindow");
        if (!layout) {
            Log::Error("The template DownloadRequestWindow is missing");
            // The receiver runs before Request returns, so the caller must be ready for the answer
            // by then.
            if (onAnswer.IsLiving()) onAnswer(false);
            return nullptr;
        }
        SceneObject& object = layout->Spawn();
        object.SurviveSceneLoads();
        instance = object.Find<DownloadRequestWindow>();
    }
    // Init writes to the labels and buttons that OnCreate looks up, so OnCreate must have run by
    // now.
    instance->Init(question, std::move(onAnswer));
    return instance;
}

void DownloadRequestWindow::Init(const Question& question, Action<bool> onAnswer) {
    callback = std::move(onAnswer);
    messageLabel->SetText(question.title);
    instructionLabel->SetText(question.message);
    acceptButton->GetObject().FindBelow<Label>()->SetText(question.confirm);
    declineButton->GetObject().FindBelow<Label>()->SetText("<u>" + question.decline + "</u>");
}

void DownloadRequestWindow::Answer(bool isAccepted) {
    // The callback is taken out before it is called, so a request made inside it can store its
    // own. A second press finds it empty and answers nothing.
    const Action<bool> onAnswer = std::exchange(callback, {});
    if (onAnswer.IsLiving()) onAnswer(isAccepted);
    if (!callback) Close();  // the callback may have asked another question
}

void DownloadRequestWindow::Close() {
    if (!instance) return;
    // The instance is emptied first, so a later request spawns a new window instead of reusing
    // this one. Closing by itself calls no receiver.
    SceneObject& object = std::exchange(instance, nullptr)->GetObject();
    object.SetActive(false);
    object.Destroy();
}

void DownloadRequestWindow::OnCreate() {
    acceptButton = FindElement<Button>(GetObject(), "continue");
    declineButton = FindElement<Button>(GetObject(), "exit");
    messageLabel = FindElement<Label>(GetObject(), "message");
    instructionLabel = FindElement<Label>(GetObject(), "instruction");
}

void DownloadRequestWindow::OnEnable() {
    subscriptions.Add<&DownloadRequestWindow::Accept>(acceptButton->OnClick, this);
    subscriptions.Add<&DownloadRequestWindow::Decline>(declineButton->OnClick, this);
}

void DownloadRequestWindow::OnUpdate() {
    if (Input::IsBackHeld()) Decline();
}

}  // namespace Tolvar::SDK
