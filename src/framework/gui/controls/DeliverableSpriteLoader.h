#pragma once

#include "core/Core.h"
#include "engine/assets/Delivery.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

/// Loads a deliverable sprite into the image or sprite view on its object, which stays hidden until it has one.
class DeliverableSpriteLoader final : public Component {
public:
    static void Describe(TypeBuilder<DeliverableSpriteLoader>& type);

    Event<> OnSucceeded, OnFailed, OnReleased;

    /// Releases the previous load and starts a new one. A sprite in an atlas is written "atlas/items#gem".
    void Load(std::string address);
    void Load(const std::string& atlasAddress, const std::string& spriteName) { Load(atlasAddress + "#" + spriteName); }
    void Unload();
    bool IsInitialized() const { return static_cast<bool>(handle); }
    bool IsLoaded() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine<> ShowWhenLoaded();
    void Release();
    Ref<Sprite> ShownSprite() const;
    void Show(Ref<Sprite> sprite) const;

    std::string reference;
    bool autoLoad = true, autoUnload = true;

    Shared<Delivery> handle;
    bool isWaiting = false;
    RoutineRef<> waiting;
};

}  // namespace Tolvar::SDK
