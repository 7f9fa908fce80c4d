/*
 * Implements tutorial and quest stages that change rooms or wait for something to happen in them.
 * Each stage does its work in Begin: an action changes the room and completes, while a condition
 * listens for a pick or a preview and completes when the event fits. Rooms are looked up through
 * the InteriorController when they are needed, not stored. The Require helpers turn a missing room
 * or stage into std::invalid_argument, so a stage that uses them fails at the lookup instead of
 * working on a null pointer.
 */
#include "interior/rooms/RoomStages.h"

#include <algorithm>
#include <stdexcept>

#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"

namespace Tolvar::SDK {

namespace {

// An empty name is blank too, because the search finds no other character in it either.
bool IsBlankName(std::string_view name) { return name.find_first_not_of(" \t\r\n") == std::string_view::npos; }
// Only the wanted name can be a wildcard: a wanted " " matches "sofa", but a wanted "sofa" doesn't
// match an empty name.
bool MatchesName(std::string_view wanted, std::string_view name) { return IsBlankName(wanted) || wanted == name; }
std::string RoomAutoname(const Ref<RoomData>& room) { return " " + (room ? room->Name() : "NULL"); }

// The returned reference doesn't keep the room alive, so callers use it at once and rely on
// another owner.
IRoom& RequireRoom(const Shared<IRoom>& room) {
    if (!room) throw std::invalid_argument("The stage names no existing room");
    return *room;
}
IRoom& RoomOf(const Ref<RoomData>& data) { return RequireRoom(InteriorController::Current()->GetRoomByRoomData(data)); }
IRoom& RoomNamed(std::string_view name) { return RequireRoom(InteriorController::Current()->GetRoomByName(name)); }

// Without a level, the first stage of that name in the room's order is returned. With stages
// "sofa" 1 and "sofa" 2, asking for level 2 skips the first. The name must match exactly, so a
// blank one is no wildcard here. The reference points into the room data.
const RoomStage& RequireStage(const IRoom& room, std::string_view name, std::optional<int> level = {}) {
    for (const RoomStage& stage : room.Data()->stages) {
        if (stage.name == name && (!level || stage.level == *level)) return stage;
    }
    throw std::invalid_argument(fmt::format("Room {} has no such stage of {}", room.Data()->Name(), name));
}

}  // namespace

void TutorialActionOpenRoomVariant::Describe(TypeBuilder<TutorialActionOpenRoomVariant>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Interior/PickVariantInStage")
        .Constant("Description", "Открывает вариант предмета в комнате и устанавливает его.")
        .Field("_room", &TutorialActionOpenRoomVariant::room)
        .Field("_step", &TutorialActionOpenRoomVariant::step)
        .Field("_variant", &TutorialActionOpenRoomVariant::variant);
}

void TutorialActionOpenRoomVariant::Begin() {
    IRoom& target = RoomNamed(room);
    target.PickVariantInStage(RequireStage(target, step), variant);
    // Reached only if the room and stage were found, as a failed lookup throws before this.
    Complete();
}

void TutorialActionEnterRoom::Describe(TypeBuilder<TutorialActionEnterRoom>& type) {
    type.Name("Quests.TutorialActionEnterRoom")
        .Base<TutorialAction>()
        .Constant("Name", "Interior/EnterRoom")
        .Constant("Description", "Переход в выбранную комнату.")
        .Field("_room", &TutorialActionEnterRoom::room)
        .Field("instant", &TutorialActionEnterRoom::instant);
}

void TutorialActionEnterRoom::Begin() {
    const Ref<IRoomScreen> screen = InteriorViewController::Screen;
    const auto isShown = [this, screen] { return screen->CurrentRoom() && screen->CurrentRoom()->Data() == room; };
    // The screen is tested first because isShown dereferences it. A room that is already shown
    // completes the stage here, without waiting for a load event.
    if (!screen || isShown()) return Complete();
    // Subscribe first, because a room whose atlas is at hand may load within SetRoom.
    if (!instant) {
        // The event may concern another room, so the handler looks at what the screen shows now.
        Listen(screen->OnRoomLoad(), [this, isShown] {
            if (isShown()) Complete();
        });
    }
    // Copied to a local because the listener may complete the stage within SetRoom. After that
    // call, a stage that isn't instant touches no member again.
    const bool completesNow = instant;
    screen->SetRoom(Shared<IRoom>(&RoomOf(room)));
    if (completesNow) Complete();
}

void TutorialActionUnlockRoom::Describe(TypeBuilder<TutorialActionUnlockRoom>& type) {
    type.Name("Quests.TutorialActionUnlockRoom")
        .Base<TutorialAction>()
        .Constant("Name", "Interior/UnlockRoom")
        .Constant("Description", "Открывает комнату.")
        .Field("_room", &TutorialActionUnlockRoom::room);
}

std::string TutorialActionUnlockRoom::Autoname() const { return RoomAutoname(room); }

void TutorialActionUnlockRoom::Begin() {
    RoomOf(room).SetUnlock(true);
    Complete();
}

void TutorialConditionWaitOpenRoomVariant::Describe(TypeBuilder<TutorialConditionWaitOpenRoomVariant>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitOpenRoomVariant")
        .Constant("Description", "Ожидание открытия варианта в комнта.")
        .Field("_room", &TutorialConditionWaitOpenRoomVariant::room)
        .Field("_step", &TutorialConditionWaitOpenRoomVariant::step)
        .Field("_variant", &TutorialConditionWaitOpenRoomVariant::variant)
        .Field("_needPreCheckStage", &TutorialConditionWaitOpenRoomVariant::needPreCheckStage);
}

void TutorialConditionWaitOpenRoomVariant::Begin() {
    // This check looks the room up and throws if the name is unknown. Without it, an unknown name
    // simply matches no pick.
    if (needPreCheckStage && IsShown()) return Complete();
    Listen(InteriorController::OnVariantPicked, [this](const IRoom::Pick& pick) {
        // The room name has to match exactly; only the step and the variant may be blank to accept
        // anything.
        if (pick.room.Data()->Name() == room && MatchesName(step, pick.item) && MatchesName(variant, pick.variant))
            Complete();
    });
}

// An item without a look is not shown, whatever variant is wanted. With the look "red", a wanted
// "red" passes and "blue" fails, while a blank variant passes only if the first stage named by the
// step is complete.
bool TutorialConditionWaitOpenRoomVariant::IsShown() const {
    const IRoom& target = RoomNamed(room);
    const std::string look = target.GetItemState(step);
    if (IsBlankName(look)) return false;
    return IsBlankName(variant) ? target.StepComplete(RequireStage(target, step)) : look == variant;
}

void TutorialConditionWaitPickRoomVariant::Describe(TypeBuilder<TutorialConditionWaitPickRoomVariant>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Targets/Interior/RoomVariants Select")
        .Constant("Description", "Ожидает когда будет выбран любой вариант .")
        .Field("rotation", &TutorialConditionWaitPickRoomVariant::rotation);
}

// The state of the rooms isn't examined, so picks made before this stage began don't count.
void TutorialConditionWaitPickRoomVariant::Begin() { CompleteOn(InteriorController::OnVariantPicked); }

void TutorialConditionWaitRoomProgress::Describe(TypeBuilder<TutorialConditionWaitRoomProgress>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitRoomProgress")
        .Constant("Description", "Ожидание достижения прогресса по комнате")
        .Field("roomData", &TutorialConditionWaitRoomProgress::RoomData)
        .Field("stepCompleted", &TutorialConditionWaitRoomProgress::StepCompleted)
        .Field("groups", &TutorialConditionWaitRoomProgress::groups)
        .Field("levels", &TutorialConditionWaitRoomProgress::levels);
}

void TutorialConditionWaitRoomProgress::Begin() {
    // Starting again must not keep the remainder of an earlier run, because IsMet shrinks this
    // list.
    stages.clear();
    // Groups and levels are paired by index: {"sofa", "lamp"} with {2, 1} waits for level 2 of the
    // sofa and level 1 of the lamp. If levels is shorter, at() throws std::out_of_range; surplus
    // levels are ignored.
    for (size_t i = 0; i < groups.size(); ++i)
        stages.push_back(&RequireStage(RoomOf(RoomData), groups[i], levels.at(i)));
    CompleteWhen(InteriorController::OnVariantPicked, [this] { return IsMet(RoomOf(RoomData)); });
}

// With groups listed, StepCompleted plays no part. Finished stages are dropped for good, so the
// groups may be finished in any order, and one that has been seen complete isn't tested again.
bool TutorialConditionWaitRoomProgress::IsMet(const IRoom& room) {
    if (groups.empty()) return room.GetFinishedCount() >= StepCompleted;
    std::erase_if(stages, [&](const RoomStage* stage) { return room.StepComplete(*stage); });
    return stages.empty();
}

void TutorialConditionWaitFinishRoom::Describe(TypeBuilder<TutorialConditionWaitFinishRoom>& type) {
    type.Name("Quests.TutorialConditionWaitFinishRoom")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitFinishRoom")
        .Constant("Description", "Ожидание полного завершения комнаты.")
        .Field("room", &TutorialConditionWaitFinishRoom::Room);
}

std::string TutorialConditionWaitFinishRoom::Autoname() const { return RoomAutoname(Room); }

void TutorialConditionWaitFinishRoom::Begin() {
    // A room with 12 stages passes at a count of 12, and one without stages passes at 0.
    // std::ssize gives a signed size for the comparison.
    CompleteWhen(InteriorController::OnVariantPicked,
                 [this] { return RoomOf(Room).GetFinishedCount() >= std::ssize(Room->stages); });
}

void TutorialConditionWaitOpenRoomStage::Describe(TypeBuilder<TutorialConditionWaitOpenRoomStage>& type) {
    type.Name("Quests.TutorialConditionWaitOpenRoomStage")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitOpenRoomStage")
        .Constant("Description", "Ожидание открытия варианта в комнта.")
        .Field("_room", &TutorialConditionWaitOpenRoomStage::room)
        .Field("_step", &TutorialConditionWaitOpenRoomStage::step);
}

void TutorialConditionWaitOpenRoomStage::Begin() {
    // A step that names no stage, such as a blank one, gives null here and goes straight to
    // listening.
    const RoomStage* stage = FindRoomRecord(room->stages, step);
    if (stage != nullptr && RoomOf(room).StepComplete(*stage)) return Complete();
    Listen(InteriorController::OnVariantPicked, [this](const IRoom::Pick& pick) {
        // From here on, a pick of the item is enough; whether its stage is complete isn't tested
        // again.
        if (pick.room.Data() == room && MatchesName(step, pick.item)) Complete();
    });
}

void TutorialConditionWaitSelectVariant::Describe(TypeBuilder<TutorialConditionWaitSelectVariant>& type) {
    type.Name("Quests.TutorialConditionWaitSelectVariant")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitSelectVariant")
        .Constant("Description", "Ожидание выбора варианта в комнете.")
        .Field("_room", &TutorialConditionWaitSelectVariant::room)
        .Field("_step", &TutorialConditionWaitSelectVariant::step);
}

void TutorialConditionWaitSelectVariant::Begin() {
    // The lookup bypasses RoomOf because a missing room is no error here: it completes the stage,
    // which would otherwise have no event to wait for.
    const Shared<IRoom> target = InteriorController::Current()->GetRoomByRoomData(room);
    if (!target || IsBlankName(step)) return Complete();
    // The event belongs to this one room, so the handler needs to compare only the stage. It may
    // bring a null stage, which is ignored.
    Listen(target->OnSelectVariant, [this](const RoomStage* stage) {
        if (stage != nullptr && stage->name == step) Complete();
    });
}

}  // namespace Tolvar::SDK
