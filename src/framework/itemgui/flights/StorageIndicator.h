#pragma once

#include "gui/indicators/ResourceIndicator.h"

namespace Tolvar::SDK {

class ModeSwitcher;
class Player;
class Storage;

/// Shows a storage's fill level while items fly to it, and briefly afterwards.
class StorageIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<StorageIndicator>& type);

    using ResourceIndicator::Init;
    /// Falls back to the first storage if none has this name.
    void Init(const std::string& storageName);

    /// Ignores `value` and shows the storage's current amount.
    void SetValue(double value) override;
    void AnimationStart(const OwnerKey& key, double target, int steps) override;
    void IconEnable(bool on) override;
    void Pulse() override;
    void FinalPulse() override;

    void OnCreate() override;

protected:
    void OnAnimationStart() override;
    void OnAnimationEnd() override;

private:
    void HandleLoaded(Player& player);
    void HandleUpdate(Storage& updated);
    void Refresh();
    /// Whether the indicator should stay visible even when nothing is flying.
    bool IsToStay() const;
    Routine<> HideLater();

    bool isEnableIfFull = false;  // Stay visible while the storage is full.
    std::string storageTag;
    Ref<ModeSwitcher> modeSwitcher;      // Mode 1 means unlimited.
    Ref<ModeSwitcher> textModeSwitcher;  // Mode 1 means full.

    Ref<Storage> storage;
    RoutineRef<> hiding;
};

}  // namespace Tolvar::SDK
