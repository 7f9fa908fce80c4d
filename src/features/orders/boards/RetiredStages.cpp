/*
 * Keeps retired tutorial stages registered as types that log an error and complete as soon as they
 * begin. Each row of a constant table becomes its own class through the RetiredStage template, and
 * RegisterRetiredTransportStages registers them all.
 */
#include "orders/boards/RetiredStages.h"

#include <array>
#include <utility>

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

namespace {

struct RetiredStageInfo {
    const char *className, *catalogueName;
    const char* logName = nullptr;  // Without one, the error names the stage's own object instead of its parent.
    bool isCondition = false;
};

// The position of a row is the template argument of its class, so a new row is enough to define
// and register another stage.
constexpr std::array RetiredStageInfos = std::to_array<RetiredStageInfo>({
    {"EntityTrain_ForceSummon", "Behaviour/EntityTrain(Depricated)/ForceSummon", "EntityTrain_ForceSummon"},
    {"EntityTrain_ForceTask", "Behaviour/EntityTrain(Depricated)/ForceTask", "EntityTrain_ForceTask"},
    {"EntityTrain_OnArrived", "Behaviour/EntityTrain(Depricated)/OnArrived", "EntityTrain_OnArrived"},
    {"EntityTrain_SelectTask", "Behaviour/EntityTrain(Depricated)/SelectTask", "EntityTrain_SelectTask"},
    {"EntityTrain_TakeReward", "Behaviour/EntityTrain(Depricated)/TakeReward", "EntityTrain_TakeReward"},
    {"TutorialActionSelectVehicle", "Targets/SelectVehicle", "SelectVehicle"},
    {"TutorialActionTargetCarQuestsUI", "Depricated/TargetUICarQuests", "TargetUICarQuests"},
    {"TutorialConditionVehicleAvailable", "Conditions/OnVehicleAvailable", "OnVehicleAvailable", true},
    {"TutorialActionRepairEntity", "Misc(Depricated)/Repair", "TutorialActionRepairEntity"},
    {"ChangeHelpTutorialFlag", "Depricated/ChangeHelpTutorialFlag", "ChangeHelpTutorialFlag"},
    {"CarSpawnerTutHandle", "Depricated/CarSpawnerTutHandle"},
    {"CitizenSpawnerTutHandle", "Depricated/CitizenSpawnerTutHandle"},
});

// The base class follows the row's isCondition, so a retired condition still registers as a
// TutorialCondition.
template<size_t Index>
class RetiredStage final
    : public std::conditional_t<RetiredStageInfos[Index].isCondition, TutorialCondition, TutorialAction> {
public:
    static constexpr RetiredStageInfo Info = RetiredStageInfos[Index];

    static void Describe(TypeBuilder<RetiredStage>& type) {
        type.Name(Info.className)
            .template Base<std::conditional_t<Info.isCondition, TutorialCondition, TutorialAction>>()
            .Constant("Name", Info.catalogueName);
    }

private:
    void Begin() override {
        const SceneObject& object = this->GetObject();
        if constexpr (Info.logName == nullptr) {
            Log::Error("[{}] Устаревший скрипт {}. Удалить!", object.Name(), Info.className);
        } else {
            // The error names the parent, or the object itself when it has no parent.
            const SceneObject& holder = object.Parent() != nullptr ? *object.Parent() : object;
            Log::Error("[{}] Удалите устаревший скрипт из {}", Info.logName, holder.Name());
        }
        // Completing at once keeps the stage from staying open after the error. The base depends
        // on the template argument, so its members need the explicit this.
        this->Complete();
    }
};

}  // namespace

void RegisterRetiredTransportStages() {
    // The lambda exists only to unpack the indices: 12 rows give 0 to 11, and the fold registers
    // them in table order.
    []<size_t... Index>(std::index_sequence<Index...>) {
        (Type::Register<RetiredStage<Index>>(), ...);
    }(std::make_index_sequence<RetiredStageInfos.size()>());
}

}  // namespace Tolvar::SDK
