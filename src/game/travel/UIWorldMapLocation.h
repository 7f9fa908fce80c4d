#pragma once

#include "core/Core.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"
#include "gui/binding/BDValues.h"

namespace Tolvar::SDK {

class QuestLogic;
class UIWorldMap;

/// One place on the world map. Its layout binds `LocationName`, `LockText` and `SelectionMode`.
class UIWorldMapLocation final : public Component, public IPointerClick {
public:
    static void Describe(TypeBuilder<UIWorldMapLocation>& type);

    enum class Mode { NotSelected, Selected, CurrentNotSelected, CurrentSelected, Blocked };

    BDString LocationName{"Name"};  // a text key
    BDString LockText;              // names the level that opens the place
    BDEnum<Mode> SelectionMode{Mode::Selected};

    /// Returns the scene that a trip to this place loads.
    const std::string& Location() const { return location; }
    /// Returns whether `scene` counts as this place.
    bool IsTargetLocation(const std::string& scene) const;
    bool IsCurrentLocation() const;
    /// Returns the current objectives of the running quests that lead to this place.
    std::vector<const QuestLogic*> QuestTargets() const;
    bool IsQuestTarget() const { return !QuestTargets().empty(); }
    bool IsVisible() const { return IsCurrentLocation() || IsQuestTarget(); }

    void Init(UIWorldMap& window);
    void DeInit(UIWorldMap& window);
    void ChangeBlock(bool isBlocked);

    void OnStart() override { LocationName.SetValue(locationLocale); }
    void OnPointerClick(PointerEvent& event) override;

private:
    bool IsBlocked() const;
    void OnSelectionChanged(const Ref<UIWorldMapLocation>& selected);

    // Read from the data file.
    std::string location, locationLocale;
    std::vector<std::string> subLocations;
    int requiredLevel = 0;

    bool externalBlock = false;
    Ref<UIWorldMap> owner;
};

}  // namespace Tolvar::SDK
