/*
 * Drives a pet through its list of states and saves where it is. State changes pass through
 * SetActiveState, which ends the old state, starts the new one and then tells listeners. Init
 * starts the first state, and Deserialize may replace it with the saved one. FinishRestoring,
 * called from Deserialize or Start, then lets the active state check itself once.
 */
#include "characters/pets/EntityCompanion.h"

#include <algorithm>
#include <ranges>

#include "characters/pets/MetricsState.h"
#include "characters/pets/RewardStates.h"
#include "core/data/JSONHelper.h"
#include "entities/repair/ComponentRepairable.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityCompanion&, const Ref<CompanionState>&> EntityCompanion::OnCompanionStateChanged;

void EntityCompanion::Describe(TypeBuilder<EntityCompanion>& type) {
    type.Name("EntityCompanion").Base<EntityNPC>().Field("states", &EntityCompanion::states);
}

bool EntityCompanion::IsOwn() const { return Player() == SDK::Player::Current(); }

// An entity without repair data can't be broken, so it counts as repaired.
bool EntityCompanion::IsRepaired() const {
    const Ref<ComponentRepairableData> repair = GetData<ComponentRepairableData>();
    return !repair || !repair->IsBroken();
}

void EntityCompanion::Init() {
    EntityNPC::Init();
    // Null entries must go before anything else, because the code below and the lookups
    // dereference each state.
    std::erase(states, nullptr);
    if (!IsOwn()) return;
    for (const Shared<CompanionState>& state : states) state->owner = this;
    // Set before the first state is activated, so that its Activate can already ask IsRestoring.
    isRestoring = !Player()->IsLoaded();
    NextState();
}

void EntityCompanion::Destroy(EntityDestruction destruction) {
    // Keeps the pet alive until the end of this method, even if the base call drops the last other
    // reference.
    const Shared self(this);
    EntityNPC::Destroy(destruction);
    SetActiveState(nullptr);
}

// States --------------------------------------------------------------------------------------------------------------

void EntityCompanion::SetActiveState(Ref<CompanionState> state) {
    const Ref<CompanionState> previous = activeState;
    if (previous) previous->Deactivate();
    // Assigned before Activate and the event, so both see the new state through ActiveState.
    activeState = state;
    if (state) state->Activate();
    if (state != previous) OnCompanionStateChanged.Raise(*this, state);
}

void EntityCompanion::NextState() {
    if (states.empty()) return;
    auto next = std::ranges::find(states, activeState.Get(), &Shared<CompanionState>::Get);
    // With no active state the search fails and the first state is chosen. After the last state
    // the list wraps around: with three states, the third leads to the first. A single state leads
    // to itself and is restarted.
    if (next == states.end() || ++next == states.end()) next = states.begin();
    SetActiveState(next->Get());
}

bool EntityCompanion::TrySetState(std::string_view name) {
    const Ref<CompanionState> state = GetState(name);
    if (state) SetActiveState(state);
    return static_cast<bool>(state);
}

Ref<CompanionState> EntityCompanion::GetState(const Type& type) const {
    const auto found = std::ranges::find_if(states, [&](const auto& state) { return &Type::Of(*state) == &type; });
    return found != states.end() ? found->Get() : nullptr;
}

Ref<CompanionState> EntityCompanion::GetState(std::string_view name) const {
    for (const Shared<CompanionState>& state : states | std::views::reverse) {
        if (state->Name() == name) return state.Get();
    }
    return nullptr;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityCompanion::Serialize() {
    const Shared<JsonObject> saved = EntityNPC::Serialize();
    if (activeState) {
        saved->Set("tsn", activeState->Name());
        saved->Set("sd", activeState->Serialize());
    }
    return saved;
}

// The saved state is activated before it reads its record, because activating resets it.
void EntityCompanion::Deserialize(const Shared<JsonObject>& saved) {
    EntityNPC::Deserialize(saved);
    if (!IsOwn()) return;
    isRestoring = true;
    // The older format is tried first, and a record recognised as such is not searched for the
    // newer keys. If the saved name matches no state, the one started by Init stays active.
    if (!TryDeserializeLegacy(saved) && TrySetState(JSONHelper::Get<std::string>(saved, "tsn"))) {
        if (const auto record = JSONHelper::GetRecord(saved, "sd")) activeState->Deserialize(record);
    }
    FinishRestoring();
}

bool EntityCompanion::TryDeserializeLegacy(const Shared<JsonObject>& saved) {
    // The key "rt" marks the older format. A ready time that is set selects RewardState, otherwise
    // MetricsState is used. The result is true even if the pet lacks that state.
    if (saved->Get("rt").IsNone()) return false;
    const bool isGenerating = RewardState::ReadReadyTime(saved).IsSet();
    if (const auto state = GetState(isGenerating ? Type::Of<RewardState>() : Type::Of<MetricsState>())) {
        SetActiveState(state);
        state->Deserialize(saved);
    }
    return true;
}

void EntityCompanion::FinishRestoring() {
    // The flag is cleared in the same step as it is read, so the call from Start does nothing
    // after Deserialize has finished the restoring.
    if (std::exchange(isRestoring, false) && activeState) activeState->OnRestored();
}

}  // namespace Tolvar::SDK
