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
    void OnUpdateVariant(const RoomStage* stage, const std::string& variant);

    void OnEnable() override;
    void OnDisable() override;

private:
    void EndLoadRoom();
    void PreviewPick(const std::string& item, const std::string& variant);
    Routine<> DrawPreviewAnimated(const RoomStage* stage, std::string variant);
    void OnRoomDrawn() { isDrawnSemaphor = true; }

    Ref<InteriorView> interiorView;
    bool autoUpdateSelectedObject = true;

    RoutineRef<> preview;
    Shared<IRoom> currentRoom;
    bool isDrawnSemaphor = false;
    Subscriptions subscriptions, roomSubscriptions;
};

}  // namespace Tolvar::SDK
