#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class InteriorView;

/// Animates the look that the player is trying into a view, and leaves it there as a preview.
class InteriorVariantHandle final : public Component {
public:
    static void Describe(TypeBuilder<InteriorVariantHandle>& type);

    /// Previews `variant`. A null stage ends the preview.
    void OnUpdateVariant(const RoomStage* stage, const std::string& variant) { Show(stage, variant, true); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void EndLoadRoom();
    void ShowPick(const std::string& item, const std::string& variant);
    /// With `isTrial`, the look keeps the effect of a preview in the end.
    void Show(const RoomStage* stage, const std::string& variant, bool isTrial);
    Routine<> DrawPreviewAnimated(const RoomStage* stage, std::string variant, bool isTrial);
    void OnRoomDrawn() { isDrawnSemaphor = true; }

    Ref<InteriorView> interiorView;
    bool autoUpdateSelectedObject = true;

    RoutineRef<> preview;
    Shared<IRoom> currentRoom;
    bool isDrawnSemaphor = false;
    Subscriptions subscriptions, roomSubscriptions;
};

}  // namespace Tolvar::SDK
