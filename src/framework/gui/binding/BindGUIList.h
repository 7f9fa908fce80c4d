#pragma once

#include "gui/binding/BDList.h"
#include "gui/binding/BindLabel.h"
#include "gui/lists/GUIList.h"

namespace Tolvar::SDK {

/// Shows a BDList or BDArray in a GUIList, passing each element to an item as its data context. If the item template
/// implements IGUIItemAnimation, items of removed elements play their animation before they are freed.
class BindGUIList final : public BindLabel<Engine::Value, GUIList> {
public:
    static void Describe(TypeBuilder<BindGUIList>& type) { type.Base<BindLabel>(); }

    void OnCreate() override;
    void OnDisable() override;

private:
    void RenderValues(bool isModified) override;
    void Track(IObservableList* list);
    void TrackChanges(const CollectionChange& change);
    Ref<GUIItem> Show(int index, const Engine::Value& element);
    void UpdateListInstant(const std::vector<Engine::Value>& elements);
    void UpdateListWithAnimations(const std::vector<Engine::Value>& elements);
    void Hide(const Ref<GUIItem>& item);
    Routine<> WaitAndDisable(Routine<> animation, Ref<GUIItem> item);
    void RetireLeavingItems();

    Ref<IObservableList> trackedCollection;
    bool gotAnimations = false;
    std::vector<Ref<GUIItem>> animatedElements;  // the items that are playing their hide animation
};

/// Runs the bound action in the next frame once the IBindingAnimated items of a list have finished. It may run the
/// action more than once, and it doesn't notice items that are added later.
class BindAnimationsComplete final : public BindLabel<Action<>, GUIList> {
public:
    static void Describe(TypeBuilder<BindAnimationsComplete>& type);

    void OnDisable() override;

private:
    void Render() override;
    void OnStatusChanged() { TryRender(true); }
    void Unsubscribe();

    bool waitForAll = true;
    std::vector<Ref<IBindingDataType>> watched;
};

}  // namespace Tolvar::SDK
