/*
 * Shows every dialog request in one reusable window. ShowDialogNew fills it from a list of
 * elements, and ShowMessage translates plain messages into such a list first. The parts are kept
 * and reused from one dialog to the next. Three callbacks report back: onClose when the window
 * closes, onReplace when another request takes its place, and onRefresh when the inventory
 * changes. ExecuteAndClose discards onClose, so an accepted answer isn't also reported as
 * cancelled.
 */
#include "hud/dialogs/UIDialog.h"

#include <algorithm>

#include "engine/canvas/Label.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

// Returns the icon of the first progress bar, item or entity among the elements, or null.
Ref<Sprite> SubjectPicture(const GUIController::Elements& elements) {
    // The order of the elements decides, not their type. Bars without an icon, empty lists and
    // entities that can't be found are passed over.
    for (const GUIController::Element& element : elements) {
        if (const auto* bar = dynamic_cast<const GUIController::Progressbar*>(element.Get()); bar && bar->Icon) {
            return bar->Icon;
        }
        if (const auto* list = dynamic_cast<const GUIController::ItemList*>(element.Get());
            list && !list->Items.empty()) {
            return list->Items.front()->Icon();
        }
        if (const auto* list = dynamic_cast<const GUIController::EntitiesList*>(element.Get());
            list && !list->EntitiesIDs.empty()) {
            const EntityID first(list->EntitiesIDs.front());
            if (const Ref<EntityBase> entity = PlayerEntities::Current()->GetEntityByID(first))
                return entity->EntityData().IconGUI();
        }
    }
    return nullptr;
}

}  // namespace

void UIDialog::Describe(TypeBuilder<UIDialog>& type) {
    type.Name("UIDialog")
        .Base<WindowBase>()
        .Field("titleObject", &UIDialog::titleObject)
        .Field("titleText", &UIDialog::titleText)
        .Field("picture", &UIDialog::picture)
        .Field("defaultPicture", &UIDialog::defaultPicture)
        .Field("elementPanel", &UIDialog::elementPanel)
        .Field("buttonPanel", &UIDialog::buttonPanel)
        .Field("backgroundPanel", &UIDialog::backgroundPanel)
        .Field("links", &UIDialog::links);
}

void UIDialog::OnCreate() {
    GUIController::CallDialog.Add<&UIDialog::ShowDialogNew>(this);
    Messages::OnDialogRequested.Add<&UIDialog::ShowMessage>(this);
    PlayerItems::OnGlobalItemsUpdate.Add<&UIDialog::Refresh>(this);
}

void UIDialog::OnDestroy() {
    onClose.clear();
    onReplace = onRefresh = {};
}

void UIDialog::OnEnable() { GameCamera::Allow(this, Restrictions::None, {&GetObject()}); }

void UIDialog::OnDisable() { GameCamera::Disallow(this); }

// Showing -------------------------------------------------------------------------------------------------------------

void UIDialog::ShowQueued(const std::string& title, const Elements& elements, const Action<>& onCancel) {
    // The elements are captured by copy, as the caller's list may be gone when the queue gets to
    // this dialog.
    Delay::CallInQueueLate(Action<>(nullptr, [=] { GUIController::ShowDialog(title, elements, onCancel); }));
}

void UIDialog::ShowDialogNew(const GUIController::DialogRequest& request) {
    if (request.elements.empty() && request.title.empty()) {
        if (IsOpened()) Close();
        return;
    }
    // The action is taken out before it runs, so it can't run twice if it shows a dialog itself.
    if (const Action<> replaced = std::exchange(onReplace, {})) Guard(this, replaced);
    if (!IsOpened() && !WindowBase::Open()) return;

    // Cancel actions of a replaced dialog are dropped without being run. A caller that must hear
    // about it uses CallOnReplace.
    onClose.clear();
    if (request.onCancel) CallOnClose(request.onCancel);
    onRefresh = request.onRefresh;
    titleText->SetText(request.title);
    (titleObject ? *titleObject : titleText->GetObject()).SetActive(!request.title.empty());
    if (picture) {
        const Ref<Sprite> subject = SubjectPicture(request.elements);
        picture->SetSprite(subject ? subject : defaultPicture);
    }

    // Deactivating the parts marks them as free for GetPart.
    for (const Part& old : parts) old.part->GetObject().SetActive(false);
    MainButton = nullptr;
    // Identifies this request while its parts are set up. If the number is 7 and a part's Init
    // shows another dialog, it becomes 8, and the loop below stops instead of adding the remaining
    // elements to the new dialog.
    const int current = ++shown;
    for (const GUIController::Element& element : request.elements) {
        if (const Ref<UIDialogPart> part = GetPart(*element)) part->Init(*this, *element);
        if (shown != current || !IsOpened()) return;  // An expired countdown has closed or replaced the dialog.
    }
}

Ref<UIDialogPart> UIDialog::GetPart(const GUIController::DialogElement& element) {
    const std::string kind(Type::Of(element).ShortName());
    // Parts already used by this request are active, so two elements of the same kind get two
    // parts.
    const auto free = std::ranges::find_if(
        parts, [&](const Part& old) { return old.kind == kind && !old.part->GetObject().IsActive(); });
    if (free != parts.end()) {
        SceneObject& object = free->part->GetObject();
        // Moves the reused part to the end, so that the order on the panel follows the request.
        // With 4 children the last index is 3.
        object.SetSiblingIndex(static_cast<int>(object.Parent()->Children().size()) - 1);
        object.SetActive(true);
        return free->part;
    }
    const auto link = links.find(kind);
    // An element kind without a template is left out; the caller skips the null part.
    if (link == links.end()) return nullptr;
    SceneObject& object = link->second->GetObject().Copy(&PanelFor(element));
    object.SetActive(true);
    return parts.emplace_back(kind, object.Find<UIDialogPart>()).part;
}

SceneObject& UIDialog::PanelFor(const GUIController::DialogElement& element) const {
    if (dynamic_cast<const GUIController::BackgroundDefault*>(&element) != nullptr) return *backgroundPanel;
    // A video button also passes as a ButtonDefault, so it must be excluded explicitly to land on
    // the element panel.
    const bool isButton = dynamic_cast<const GUIController::ButtonDefault*>(&element) != nullptr &&
                          dynamic_cast<const GUIController::ButtonVideo*>(&element) == nullptr;
    return isButton ? *buttonPanel : *elementPanel;
}

void UIDialog::ShowMessage(const Messages::Dialog& message, bool isQueued) {
    // Copies onResult, since the message is only borrowed. The result is the index of the button,
    // or -1 when the dialog is cancelled.
    const auto answer = [&](int button) {
        return Action<>(nullptr, [onResult = message.onResult, button] {
            if (onResult) onResult(button);
        });
    };
    Elements elements;
    if (!message.icons.empty()) {
        ItemList items;
        for (const Shared<ILabeledIcon>& icon : message.icons) {
            // Icons that aren't items are dropped. The text still appears, as it is the caption of
            // the list.
            if (auto* item = dynamic_cast<Item*>(icon.Get())) items.emplace_back(item);
        }
        elements.push_back(GUIController::AddItemsList(message.message, std::move(items)));
    } else if (!message.message.empty()) {
        elements.push_back(GUIController::AddTextLabel(message.message));
    }
    for (int i = 0; i < std::ssize(message.buttons); ++i) {
        const std::string& text = message.buttons[static_cast<size_t>(i)];
        elements.push_back(text.empty() ? GUIController::AddButtonConfirm(answer(i))
                                        : GUIController::AddButtonDefault(text, answer(i)));
    }
    if (isQueued) {
        ShowQueued(message.title, elements, answer(-1));
    } else {
        GUIController::ShowDialog(message.title, elements, answer(-1));
    }
}

void UIDialog::Refresh() {
    if (onRefresh) Guard(this, onRefresh);
}

// Closing -------------------------------------------------------------------------------------------------------------

void UIDialog::ExecuteAndClose(Action<> action) {
    if (!IsOpened()) return;  // Ignore a second tap during the closing animation.
    // Must come before Close, which would otherwise run the cancel actions of an answer that was
    // accepted.
    onClose.clear();
    Close();
    // Runs after closing, so the action can show the next dialog. It is passed by value because
    // closing clears onRefresh, which may own the caller's original.
    if (action) action();
}

void UIDialog::OnClose() {
    // Once closed, the dialog can't be replaced any more. A leftover onReplace would report a
    // second refusal when the next dialog appears.
    onReplace = onRefresh = {};
    // The list is emptied before the actions run, so one that shows a new dialog can register its
    // own cancel action without disturbing this loop.
    for (const Action<>& action : std::exchange(onClose, {})) Guard(this, action);
}

}  // namespace Tolvar::SDK
