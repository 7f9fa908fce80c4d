#pragma once

#include <unordered_set>

#include "core/localisation/StringLocale.h"
#include "core/runtime/Deadline.h"
#include "core/runtime/UnlockCondition.h"
#include "entities/components/ComponentController.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentRepairableData;

class ComponentRepairableSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentRepairableSettings>& type);
};

/// The component kind for entities that start out broken. The player pays a start price, waits for a timer and taps
/// the finished repair, which may cost a second price. A repair without any price starts by itself once it is unlocked.
class ComponentRepairable final : public ComponentControllerOf<ComponentRepairableSettings, ComponentRepairableData> {
public:
    static void Describe(TypeBuilder<ComponentRepairable>& type);

    static constexpr const char* paymentTag = "repair";

    /// Raised with the time at which the repair will finish.
    static StaticEvent<EntityBase&, const Deadline&> OnRepairStart;
    /// Raised by every check that finds the time over and the repair not yet completed.
    static StaticEvent<EntityBase&> OnRepairFinished;
    /// Raised when an entity becomes repaired, and also for every repaired entity that is loaded.
    static StaticEvent<EntityBase&> OnRepaired;
    /// If there are listeners, a repair is unlocked only if one of them returns true.
    static StaticEvent<bool(EntityBase&)> OnCanRepair;

    std::string_view NameShort() const override { return "Repairable"; }
    std::string_view NameFull() const override { return "Repairable Data"; }

    /// Offers the repair to the player, or shows why it is locked. A repair without a start price starts at once.
    static void RepairStart(EntityBase& owner);
    /// Charges the start price of the current pack and starts the timer.
    static void ConfirmRepair(EntityBase& owner);
    static void TryRepairStart(EntityBase& owner, const ItemList& price);
    static void StartTimer(EntityBase& owner);
    /// Completes the repair, after asking for the finalize price if there is one.
    static void RepairComplete(EntityBase& owner);
    static void TryRepairComplete(EntityBase& owner, const ItemList& price);

    /// Reports a finished repair, schedules a check for the end of a running one, or starts an unlocked free one.
    static void CheckState(EntityBase& owner);
    static void OnViewEnabled(EntityBase& owner) { CheckState(owner); }
    static bool PackUnlocked(ComponentRepairableData& data, bool showLockMessage = false);
    static void RepairTimeout(EntityBase& owner) { OnRepairFinished.Raise(owner); }
    static void CallRepairEvent(EntityBase& owner) { OnRepaired.Raise(owner); }
};

/// The repair terms of a record and the repair state of one entity.
class ComponentRepairableData final : public ComponentDataOf<ComponentRepairable, ComponentRepairableSettings> {
public:
    static void Describe(TypeBuilder<ComponentRepairableData>& type);
    /// Start-up hook, which makes every profile load call `ClearRegister`.
    static void Init();
    static void ClearRegister();

    /// The terms ("pack") of one repair.
    struct BuildPrice {
        static void Describe(TypeBuilder<BuildPrice>& type);

        /// The pack applies while fewer entities of the record have been repaired. With a negative count it always
        /// applies, but the player can't start a repair.
        int maxCount = 10;
        Shared<UnlockCondition> repairedRequired;  // optional
        StringLocale dialogTitleTag = "repair";
        // The character who speaks in the dialogs.
        bool useDialogMob = false;
        StringLocale mobTag = "repair_text";
        int mobID = 0;
        std::string startAnimation = "hi";
        std::vector<ItemLight> StartPrice, FinalizePrice;
        int time = 0;                    // seconds
        std::vector<ItemLight> Rewards;  // Not granted by the repair itself.
    };

    /// The register holds, for each record id, the entities whose repair has started or is complete.
    using Repaired = std::unordered_set<Ref<ComponentRepairableData>>;
    static const Repaired& GetRepairedComponents(int recordId);
    static int GetRepairedCount(int recordId) { return static_cast<int>(GetRepairedComponents(recordId).size()); }
    static void MarkAsRepaired(ComponentRepairableData& data);

    bool IsRepairable() const { return isRepairable; }
    bool HiddenBeforeUnlocked() const { return hiddenBeforeUnlocked; }
    bool IsRepaired() const { return isRepaired; }
    void SetRepaired(bool value);
    /// Whether the entity needs a repair that hasn't been completed yet.
    bool IsBroken() const { return isRepairable && !isRepaired; }
    /// Returns the end of the repair, which isn't set before the repair has started.
    const Deadline& RepairingFinishTime() const { return repairingFinishTime; }
    void SetRepairingFinishTime(const Deadline& end);
    /// Whether the repair has started and hasn't been completed, even if its time is over.
    bool IsRepairing() const { return !isRepaired && repairingFinishTime.IsSet(); }
    bool IsRepairTimeout() const;
    /// Whether the repair is free.
    bool IsUnlockable();

    /// Returns the pack that applies now, or null if there are none. A started repair always uses the first pack.
    const BuildPrice* RepairingData();
    Shared<UnlockCondition> RepairedRequired();
    /// Returns the pack for the next repair after `count` others.
    const BuildPrice* GetRepairedDataPack(int count) const;

    void ChangeVisibility(bool visible);
    void CheckUnlock();

    void OnViewEnable(SceneObject& shown) override;
    void OnViewDisable() override;
    void OnDestroy() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    /// Listens to `condition`, which may be null, instead of the previous one.
    void Watch(const Shared<UnlockCondition>& condition);

    bool isRepairable = false, hiddenBeforeUnlocked = false;
    std::vector<BuildPrice> repairingDataPacks;

    bool isRepaired = false;
    Deadline repairingFinishTime;
    const BuildPrice* repairingData = nullptr;  // the pack chosen last
    Shared<UnlockCondition> watched;
};

}  // namespace Tolvar::SDK
