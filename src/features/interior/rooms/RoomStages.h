#pragma once

#include "interior/rooms/IRoom.h"
#include "progression/stages/TutorialStage.h"

// Tutorial and quest stages that change or watch rooms.

namespace Tolvar::SDK {

/// Applies the first stage named `step` for free. It does not wait for the delay of that stage.
class TutorialActionOpenRoomVariant final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionOpenRoomVariant>& type);

    std::string room, step, variant;

private:
    void Begin() override;
};

/// Switches the background room and, unless `instant`, waits until it is loaded. Does nothing without a background
/// room.
class TutorialActionEnterRoom final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionEnterRoom>& type);

    Ref<RoomData> room;
    bool instant = false;

private:
    void Begin() override;
};

/// Unlocks a room.
class TutorialActionUnlockRoom final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionUnlockRoom>& type);

    Ref<RoomData> room;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Waits until the item `step` gets the look `variant`. A blank name matches any item or look.
class TutorialConditionWaitOpenRoomVariant final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitOpenRoomVariant>& type);

    std::string room, step, variant;
    /// Also completes if the item has the look already.
    bool needPreCheckStage = true;

private:
    void Begin() override;
    bool IsShown() const;
};

/// Waits until a look changes in any room.
class TutorialConditionWaitPickRoomVariant final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitPickRoomVariant>& type);

    float rotation = 0;  // has no effect

private:
    void Begin() override;
};

/// Waits until the listed group levels are finished or, if none are listed, until `StepCompleted` stages are.
class TutorialConditionWaitRoomProgress final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitRoomProgress>& type);

    Ref<SDK::RoomData> RoomData;
    int StepCompleted = 0;
    std::vector<std::string> groups;
    std::vector<int> levels;  // one for each group

private:
    void Begin() override;
    bool IsMet(const IRoom& room);

    IRoom::Stages stages;  // those that are still unfinished
};

/// Waits until all stages of a room are finished.
class TutorialConditionWaitFinishRoom final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitFinishRoom>& type);

    Ref<RoomData> Room;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Waits until the item `step`, or any item if that is blank, changes. Completes at once if the stage of that name is
/// finished.
class TutorialConditionWaitOpenRoomStage final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitOpenRoomStage>& type);

    Ref<RoomData> room;
    std::string step;

private:
    void Begin() override;
};

/// Waits until the player previews a variant of the stage `step`. Completes at once without a room or a step.
class TutorialConditionWaitSelectVariant final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitSelectVariant>& type);

    Ref<RoomData> room;
    std::string step;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
