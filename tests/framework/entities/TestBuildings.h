#pragma once

#include "entities/map/TestMapObjects.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

/// A town for tests of building, repairing and upgrading. It answers no dialogs by itself, but remembers the last one.
class TestBuildings : public testing::Test, public TestMapObjects {
protected:
    explicit TestBuildings(const std::string& records, void (*registerOthers)() = nullptr)
        : TestMapObjects(records, registerOthers) {
        Fill(listener.Add<GamePricing>(), R"({"timeToGems": {"60": 2}, "coinToGems": {"1000": 1}})");
        GUIController::CallDialog.Add(&listener,
                                      [this](const GUIController::DialogRequest& shown) { dialog = shown.elements; });
        GUIController::CallProgressFull.Add(
            &listener, [this](const GUIController::Target&, const GUIController::Timer& shown) { timer = shown; });
    }

    static double Count(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
    static void Give(std::string_view item, double count) {
        PlayerItems::Current()->AddItem(*Some(item, count), nullptr, ProcessMethod::NoCheck);
    }
    /// Returns the first entity of the record. Every load creates it anew.
    static EntityBase& The(std::string_view record) { return *Registry().GetEntity(*TestEntities::Record(record)); }
    static void Tap(const EntityBase& entity) { entity.GetData<ComponentMapObjectData>()->OnObjectSelect(); }

    /// Returns the action of the last dialog's button, and forgets the dialog.
    Action<> TakeButton() {
        for (const auto& element : std::exchange(dialog, {})) {
            if (auto* button = dynamic_cast<GUIController::ButtonDefault*>(element.Get())) return button->Action;
        }
        ADD_FAILURE() << "no dialog with a button";
        return [] {};
    }
    void Wait(int seconds) {
        PassTime(seconds);
        Step(3, 0.5);
        Step(3);
    }
    /// Saves, lets `seconds` pass with the game closed, and loads.
    void Restart(int seconds = 0) {
        ProfileDictionary saved = Save();
        Get().Unload();
        PassTime(seconds);
        Step();
        Load(std::move(saved));
        Step(5);
    }

    SceneObject& listener = SceneObject::Create("listener");
    GUIController::Elements dialog;
    std::optional<GUIController::Timer> timer;
};

}  // namespace Tolvar::SDK
