#pragma once

#include "gui/indicators/ResourceIndicator.h"

namespace Tolvar::SDK {

class ModeSwitcher;
class Player;
class Storage;

/// Shows how full a storage is while items fly there, and for a moment after.
class StorageIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<StorageIndicator>& type);

    using ResourceIndicator::Init;
    /// The first storage when there is none of this name.
    void Init(const std::string& storageName);

    /// Whatever value is given, it shows what the storage holds.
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
    /// Also while nothing flies.
    bool IsToStay() const;
    Routine<> HideLater();

    bool isEnableIfFull = false;  // it stays to be seen as long as the storage is full
    std::string storageTag;
    Ref<ModeSwitcher> modeSwitcher;      // 1: unlimited
    Ref<ModeSwitcher> textModeSwitcher;  // 1: full

    Ref<Storage> storage;
    RoutineRef<> hiding;
};

}  // namespace Tolvar::SDK
