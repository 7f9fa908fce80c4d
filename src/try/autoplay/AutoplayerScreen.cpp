/*
 * Brings the player back to a free screen and checks that the game obeys them. FollowLesson and
 * ClearScreen each do one small step and return whether there was something to do, so callers
 * repeat them until both return false. FreeHands does just that, while RegainControl also has
 * FindLock try the windows, the camera and saving. Both loops are bounded and end in a Failure
 * that names the lessons still active. TakeQuests taps quests that are on offer or ready to pay.
 */
#include "engine/input/Screen.h"
#include "engine/scene/Scene.h"
#include "entities/map/ComponentMapObject.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestActionsOrder.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/UIActiveQuest.h"
#include "progression/stages/Tutorial.h"
#include "progression/stages/Tutorials.h"
#include "try/autoplay/Autoplayer.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Try {

using namespace SDK;

namespace {

/// Returns the lessons that aren't weak, with the stages at which they are.
std::string StagesOfLessons() {
    // Each lesson adds a leading comma, so the result can follow a message directly, and is empty
    // if there is no such lesson.
    std::string stages;
    for (const Ref<Tutorial>& lesson : Tutorials::ActiveTutorials()) {
        if (!lesson || lesson->IsWeak()) continue;
        stages += ", " + lesson->SavegameKey;
        // A stage may control stages of its own, so this descends until the current stage is
        // missing or controls nothing.
        for (ITutorialStageController* each = lesson.Get(); each != nullptr;) {
            const Ref<TutorialStage> stage = each->currentStage();
            if (stage) stages += fmt::format(" > {} {}", stage->GetObject().Name(), stage->GetType().ShortName());
            each = dynamic_cast<ITutorialStageController*>(stage.Get());
        }
    }
    return stages;
}

}  // namespace

// The player goes on where a lesson lets them, and otherwise does what its pointer shows. They choose the last option
// of a dialogue, because the first one can sell them the same thing again and again.
bool Autoplayer::FollowLesson() {
    // The third option comes before the second, so a dialogue with only two options gets its last
    // one as well.
    for (const char* button : {"options/option#3", "options/option#2", "dialogue/box", "speech/next"}) {
        if (hands.TryTap(button)) return true;
    }
    if (!GameCamera::IsRestricted(Restrictions::UI)) return false;
    hands.Do("wait 0.6");
    if (hands.TryTap("introduction/go") || hands.TryTap("training/ok") || hands.TryTapButton("level_take")) return true;
    if (const Ref<IMapObject> carried = Map::DraggedObject()) {  // The lesson allows no cancelling.
        hands.PutDown(*carried);
        return true;
    }
    // Loops over a copy, because the taps below may start or end lessons and so change the list.
    for (const Ref<Tutorial>& lesson : std::vector(Tutorials::ActiveTutorials())) {
        const Ref<SceneObject> pointed = lesson && !lesson->IsWeak() ? FloatingGUI::GetTarget(lesson.Get()) : nullptr;
        if (!pointed) continue;
        // A pointer at a draggable item asks for a sweep across everything the lesson targets, not
        // for a tap.
        if (pointed->FindAbove<DragItemPrefab>()) {
            std::vector<Ref<SceneObject>> views;
            for (const Ref<EntityBase>& target : lesson->TargetLists().Entities)
                views.push_back(target->ViewGameObject());
            hands.Sweep(pointed, views);
        } else if (pointed->Find<ShopItem>()) {
            // Builds at the spot the camera looks at, without a yard.
            hands.Build(*pointed, nullptr, GameCamera::PointCamera());
        } else {
            hands.TryTap(Gestures::PointOf(*pointed));
        }
        return true;
    }
    // The interface is restricted but no pointer helps. The result is true even if nothing could
    // be cleared, so that the callers keep trying.
    ClearScreen();
    return true;
}

// Removes one layer per call. False means that the map is in its normal mode and no window is
// open.
bool Autoplayer::ClearScreen() {
    if (Map::CurrentMode() == MapControlMode::Normal && !GUIManager::AnyWindowsOpened()) return false;
    if (const Ref<IMapObject> carried = Map::DraggedObject()) hands.LookAt(carried->GetObject().Position());
    // Rewards are taken before the back key is tried.
    for (const char* label : {"level_take", "reward_take", "take_reward"}) {
        if (hands.TryTapButton(label)) return true;
    }
    if (hands.TryTap("cancel/canvas")) return true;
    // The count is compared after the back key, to notice a window that ignores it.
    const size_t windows = WindowBase::Opened().size();
    hands.Do("key back");
    hands.Do("wait 0.3");
    if (WindowBase::Opened().size() == windows) hands.TryTap("lootbox");  // A box opens on a tap anywhere.
    return true;
}

void Autoplayer::FreeHands() {
    constexpr int MostTurns = 100;
    // The condition does the work, and ClearScreen has its turn only when no lesson needs a step.
    // The 101st step throws.
    for (int turn = 0; FollowLesson() || ClearScreen(); ++turn) {
        if (turn == MostTurns) throw Failure("There is always another window or lesson" + StagesOfLessons());
    }
}

void Autoplayer::RegainControl() {
    constexpr int MostTurns = 60;
    // Stays in the message if lessons and windows use up all turns before FindLock is asked. The
    // texts of FindLock likewise complete "The player can't".
    std::string lock = "follow the lesson";
    for (int turn = 0; turn < MostTurns; ++turn) {
        if (FollowLesson() || ClearScreen()) continue;
        lock = FindLock();
        if (lock.empty()) return;
        hands.Do("wait 1");
    }
    throw Failure(fmt::format("The player can't {}: restrictions {:#x}, map mode {}, windows {}{}", lock,
                              static_cast<unsigned>(GameCamera::GetRestrictions()),
                              static_cast<int>(Map::CurrentMode()), WindowBase::Opened().size(), StagesOfLessons()));
}

// A lesson may begin at any time, so one refusal is no lock yet.
std::string Autoplayer::FindLock() {
    for (const char* button : {"display/gear", "left/shop"}) {
        if (!hands.TryTap(button) || !GUIManager::AnyWindowsOpened())
            return std::string("open a window with ") + button;
        hands.Do("key back");
        hands.Do("wait 0.5");
        if (GUIManager::AnyWindowsOpened()) return "close the windows";
    }
    const Vec2 middle = Screen::Size() * 0.5f;
    const Vec3 view = GameCamera::PointCamera();
    // Drags along both diagonals in both directions, since the view may be unable to move one way.
    // On a screen of 1280 by 720, the first drag goes from 384, 216 to 896, 504. One movement is
    // enough.
    for (const Vec2 way : {Vec2{0.2f, 0.2f}, Vec2{-0.2f, -0.2f}, Vec2{0.2f, -0.2f}, Vec2{-0.2f, 0.2f}}) {
        const Vec2 from = middle - Screen::Size() * way, to = middle + Screen::Size() * way;
        hands.Do(fmt::format("drag {:.0f} {:.0f} {:.0f} {:.0f}", from.x, from.y, to.x, to.y));
        if (GameCamera::PointCamera() != view) break;
    }
    if (GameCamera::PointCamera() == view) return "move the view";
    // Saving is allowed unless a handler changes this flag.
    bool canSave = true;
    for (const auto& ask : SDK::Player::CanSave.Take()) ask(canSave);
    return canSave ? "" : "save the game";
}

bool Autoplayer::TakeQuests() {
    const QuestManager& quests = *QuestManager::Current();
    if (quests.QuestPending() && hands.TryTap("quests/offer")) return true;
    for (const Ref<UiActiveQuestButton>& button : Scenes::FindAll<UiActiveQuestButton>()) {
        if (!button->IsActiveAndEnabled() || button->IsHiding() || !quests.WouldPay(button->QuestActionsOrder()))
            continue;
        // Only the first button that would pay is tried, and a failed tap counts as nothing taken.
        return hands.TryTap(Gestures::PointOf(button->GetObject()));
    }
    return false;
}

}  // namespace Try
