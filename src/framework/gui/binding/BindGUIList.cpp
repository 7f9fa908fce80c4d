#include "gui/binding/BindGUIList.h"

#include "core/runtime/Delay.h"
#include "gui/binding/BDValues.h"
#include "gui/binding/BindableGUIItem.h"

namespace Tolvar::SDK {

void BindGUIList::OnCreate() {
    BindLabel::OnCreate();
    gotAnimations = target && target->GetPrefab() && target->GetPrefab()->Find<IGUIItemAnimation>();
}

void BindGUIList::OnDisable() {
    BindLabel::OnDisable();
    Track(nullptr);
    RetireLeavingItems();
}

void BindGUIList::RenderValues(bool isModified) {
    const Engine::Value current = Value();
    auto* list = dynamic_cast<IObservableList*>(current.Target());
    if (isModified && list != nullptr && trackedCollection == list) return;  // TrackChanges handles it
    Track(list);
    const std::vector<Engine::Value> elements = ElementsOf(current).value_or(std::vector<Engine::Value>());
    gotAnimations ? UpdateListWithAnimations(elements) : UpdateListInstant(elements);
}

void BindGUIList::Track(IObservableList* list) {
    if (trackedCollection) trackedCollection->OnCollectionChanged.Remove<&BindGUIList::TrackChanges>(this);
    trackedCollection = list;
    if (list != nullptr) list->OnCollectionChanged.Add<&BindGUIList::TrackChanges>(this);
}

void BindGUIList::TrackChanges(const CollectionChange& change) {
    if (!target || !trackedCollection) return;
    if (change.kind == CollectionChange::Kind::Add && animatedElements.empty() && change.index == target->Count()) {
        Show(change.index, trackedCollection->BoxedAt(change.index));
        return;
    }
    if (change.kind == CollectionChange::Kind::Reset && gotAnimations) {
        RetireLeavingItems();
        target->Clear();
    }
    TryRender(false);
}

Ref<GUIItem> BindGUIList::Show(int index, const Engine::Value& element) {
    const Ref<GUIItem> item = target->GetItem(index);
    if (const Ref<IBindableViewModel> model = item ? item->Find<IBindableViewModel>() : nullptr) {
        model->SetDataContext(element);
    }
    return item;
}

void BindGUIList::UpdateListInstant(const std::vector<Engine::Value>& elements) {
    target->Clear();
    for (size_t i = 0; i < elements.size(); ++i) Show(static_cast<int>(i), elements[i]);
}

void BindGUIList::UpdateListWithAnimations(const std::vector<Engine::Value>& elements) {
    std::vector<Ref<GUIItem>> shown(elements.size());
    for (const Ref<GUIItem>& item : target->Items()) {
        if (std::ranges::count(animatedElements, item) > 0) continue;
        const Ref<IBindableViewModel> model = item->Find<IBindableViewModel>();
        const auto fits = [&](size_t i) { return model && !shown[i] && IsSameData(elements[i], model->DataContext()); };
        size_t place = 0;
        while (place < elements.size() && !fits(place)) ++place;
        if (place < elements.size()) {
            shown[place] = item;
        } else {
            Hide(item);
        }
    }
    for (size_t i = 0; i < elements.size(); ++i) {
        if (!shown[i]) shown[i] = Show(target->Count(), elements[i]);
    }

    // Leaving items keep their places in the layout, and the others fill the rest in the order of their elements.
    std::vector<Ref<GUIItem>> order = target->Items();
    std::ranges::sort(order, {}, [](const Ref<GUIItem>& item) { return item->GetObject().SiblingIndex(); });
    auto next = shown.begin();
    for (size_t i = 0; i < order.size(); ++i) {
        const bool isLeaving = std::ranges::count(animatedElements, order[i]) > 0;
        (isLeaving || next == shown.end() ? order[i] : *next++)->GetObject().SetSiblingIndex(static_cast<int>(i));
    }
}

void BindGUIList::Hide(const Ref<GUIItem>& item) {
    std::optional<Routine<>> animation = item->Find<IGUIItemAnimation>()->GetHideAnimation();
    if (!animation) return target->RemoveItem(item);
    animatedElements.push_back(item);
    Start(WaitAndDisable(*std::move(animation), item));
}

Routine<> BindGUIList::WaitAndDisable(Routine<> animation, Ref<GUIItem> item) {
    co_await std::move(animation);
    std::erase(animatedElements, item);
    if (target) target->RemoveItem(item);
}

void BindGUIList::RetireLeavingItems() {
    StopAll();
    for (const Ref<GUIItem>& item : std::exchange(animatedElements, {})) {
        if (target) target->RemoveItem(item);
    }
}

void BindAnimationsComplete::Describe(TypeBuilder<BindAnimationsComplete>& type) {
    type.Base<BindLabel>().Field("WaitForAll", &BindAnimationsComplete::waitForAll);
}

void BindAnimationsComplete::OnDisable() {
    Unsubscribe();
    BindLabel::OnDisable();
}

void BindAnimationsComplete::Render() {
    Unsubscribe();
    const Action<> action = Value();
    if (!action) return;
    bool isAnyFinished = false;
    for (const Ref<GUIItem>& item : target->Items()) {
        const Ref<IBindingAnimated> animated = Cast<IBindingAnimated>(item);
        if (!animated) continue;
        BDBool& finished = animated->AnimationFinished();
        if (finished.Value()) {
            isAnyFinished = true;
        } else {
            finished.OnChanged.Add<&BindAnimationsComplete::OnStatusChanged>(this);
            watched.emplace_back(&finished);
        }
    }
    if (waitForAll ? watched.empty() : isAnyFinished) Delay::Call(action);
}

void BindAnimationsComplete::Unsubscribe() {
    for (const Ref<IBindingDataType>& flag : std::exchange(watched, {})) {
        if (flag) flag->OnChanged.Remove<&BindAnimationsComplete::OnStatusChanged>(this);
    }
}

}  // namespace Tolvar::SDK
