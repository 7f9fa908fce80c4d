#pragma once

#include <unordered_set>

#include "core/localisation/StringLocale.h"
#include "entities/components/ComponentController.h"
#include "entities/repair/Repair.h"

namespace Tolvar::SDK {

class ComponentRepairableData;

class ComponentRepairableSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentRepairableSettings>& type);
};

/// The component kind for entities that start out broken and have to be repaired.
class ComponentRepairable final : public ComponentControllerOf<ComponentRepairableSettings, ComponentRepairableData>,
                                  public RepairSteps<ComponentRepairableData> {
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

    static void TryRepairStart(EntityBase& owner, const ItemList& price);
    static void TryRepairComplete(EntityBase& owner, const ItemList& price);
    static void OnViewEnabled(EntityBase& owner);
    static bool PackUnlocked(ComponentRepairableData& data, bool showLockMessage = false);
    static void RepairTimeout(EntityBase& owner) { OnRepairFinished.Raise(owner); }
    static void CallRepairEvent(EntityBase& owner) { OnRepaired.Raise(owner); }
};

/// The repair terms of a record and the repair state of one entity.
class ComponentRepairableData final : public ComponentDataOf<ComponentRepairable, ComponentRepairableSettings>,
                                      public Repair {
public:
    static void Describe(TypeBuilder<ComponentRepairableData>& type);
    static Ref<ComponentRepairableData> Of(const EntityBase& entity);
    /// Start-up hook, which listens to profile loads.
    static void Init();
    static void ClearRegister();

    struct BuildPrice : RepairPack {
        static void Describe(TypeBuilder<BuildPrice>& type);

        /// The pack applies while fewer entities of the record have been repaired. With a negative count it always
        /// applies, but the player can't start a repair.
        int maxCount = 10;
        StringLocale dialogTitleTag = "repair";
        // The character who speaks in the dialogs.
        bool useDialogMob = false;
        StringLocale mobTag = "repair_text";
        int mobID = 0;
        std::string startAnimation = "hi";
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
    /// An entity that isn't repairable counts as complete.
    State GetState() const override { return isRepairable ? Repair::GetState() : State::Complete; }
    void SetRepairingFinishTime(const Deadline& end) override;
    /// Whether the repair has started and hasn't been completed, even if its time is over.
    bool IsRepairing() const { return !isRepaired && repairingFinishTime.IsSet(); }
    bool IsRepairTimeout() const;

    /// A started repair always uses the first pack.
    const BuildPrice* RepairingData() override;
    Shared<UnlockCondition> RepairedRequired();
    /// Returns the pack for the next repair after `count` others.
    const BuildPrice* GetRepairedDataPack(int count) const;

    void ChangeVisibility(bool visible);
    void CheckUnlock() { CheckState(); }

    void Offer() override;
    void CheckState() override;

    void OnViewEnable(SceneObject& shown) override;
    void OnViewDisable() override;
    void OnDestroy() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    EntityBase& Target() const override { return *Entity(); }
    bool IsUnlocked(bool showLockMessage) override;
    void Ask(const ItemList& price, Action<> confirm) override;
    void Announce(State reached) override;
    /// Listens to `condition`, which may be null, instead of the previous one.
    void Watch(const Shared<UnlockCondition>& condition);

    bool isRepairable = false, hiddenBeforeUnlocked = false;
    std::vector<BuildPrice> repairingDataPacks;

    const BuildPrice* repairingData = nullptr;  // the pack chosen last
    Shared<UnlockCondition> watched;
};

}  // namespace Tolvar::SDK
