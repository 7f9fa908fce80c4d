/*
 * Turns a wheel of equal sectors and reports the prize that passes or stops under a fixed pointer.
 * The sector is worked out from the current rotations each time, so the spins and SetPosition only
 * have to set an angle. Run starts one of two routines: one turns until a prize picked beforehand
 * comes round and then eases out onto it, the other starts at a random speed and accepts whatever
 * it stops on. Both advance once per fixed step, let CheckSectorChange update `currentSector` and
 * `currentReward`, and end in StopRolling. Prizes belong to sectors by index, so GetReward has
 * nothing to return before SetRewards.
 */
#include "orders/casino/RouletteBarbViewController.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/routines/Wait.h"
#include "engine/time/Time.h"
#include "orders/casino/EntityCasino.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

namespace {

// Each pass of a spin loop waits for one fixed step, so adding this value per pass measures time
// independently of the frame rate.
constexpr float SpinStep = static_cast<float>(Time::FixedStepLength);

float AngleOf(const SceneObject& object) { return object.Rotation().ToEuler().z; }

// Gives degrees from -180 to 180, counterclockwise from the x axis: a point straight above the
// centre is at 90.
float PolarAngle(Vec3 point, Vec3 centre) {
    return std::atan2(point.y - centre.y, point.x - centre.x) * RadiansToDegrees;
}

}  // namespace

void LookDown::UpdateLook() { GetObject().SetRotation({}); }

// Sectors -------------------------------------------------------------------------------------------------------------

void UIRouletteSector::Describe(TypeBuilder<UIRouletteSector>& type) {
    type.Base<Component>()
        .Field("icon", &UIRouletteSector::icon)
        .Field("lookDownLock", &UIRouletteSector::lookDownLock)
        .Field("text", &UIRouletteSector::text)
        .Field("mode", &UIRouletteSector::mode);
}

// The selection is static, so all wheels share one highlight. Switching off comes first, so that
// selecting the same sector again leaves it on. Null just clears the highlight.
void UIRouletteSector::SetCurrentlySelected(const Ref<UIRouletteSector>& sector) {
    if (selected) selected->SetMode(Modes::Off);
    selected = sector;
    if (selected) selected->SetMode(Modes::On);
}

void UIRouletteSector::SetMode(Modes newMode) const {
    if (const Ref<ModeSwitcher> switcher = mode ? mode : Find<ModeSwitcher>()) switcher->SetMode(newMode);
}

// The prize must not be null; SetRewards skips empty places before calling this.
void UIRouletteSector::Init(const Shared<ICasinoReward>& prize) {
    reward = prize;
    if (icon) icon->SetSprite(prize->GetIcon());
    if (text) text->SetText(prize->GetText());
}

void UIRouletteSector::UpdateLook() const {
    if (lookDownLock) lookDownLock->UpdateLook();
}

Vec3 UIRouletteSector::Center() const {
    const Vec2 shift = Find<Rect>()->Area().Center();
    return GetObject().Position() + Vec3{shift.x, shift.y, 0};
}

// The wheel -----------------------------------------------------------------------------------------------------------

void RouletteBarbViewController::Describe(TypeBuilder<RouletteBarbViewController>& type) {
    type.Base<Component>()
        .Field("sectors", &RouletteBarbViewController::sectors)
        .Field("rouletteBody", &RouletteBarbViewController::rouletteBody)
        .Field("rouletteDetector", &RouletteBarbViewController::rouletteDetector)
        .Field("usePhysics", &RouletteBarbViewController::usePhysics)
        .Field("angularDrag", &RouletteBarbViewController::angularDrag)
        .Field("useDynamicBarb", &RouletteBarbViewController::useDynamicBarb)
        .Field("dynamicBarb", &RouletteBarbViewController::dynamicBarb)
        .Field("soundTick", &RouletteBarbViewController::soundTick);
}

RouletteBarbViewController::RouletteState RouletteBarbViewController::State() const {
    if (currentReward) return RouletteState::getprize;
    return spin.IsRunning() ? RouletteState::rolling : RouletteState::roll;
}

void RouletteBarbViewController::SetRewards(const std::vector<Shared<ICasinoReward>>& prizes) {
    rewards = prizes;
    // Makes the list as long as the wheel: surplus prizes are dropped, and missing ones become
    // null.
    rewards.resize(sectors.size());
    for (size_t i = 0; i < sectors.size(); ++i) {
        if (rewards[i]) sectors[i]->Init(rewards[i]);
    }
}

void RouletteBarbViewController::UsePresetReward(EntityCasino& entity) {
    casino = &entity;
    // The flag is read only here, so a later change in the generator has no effect on Run until
    // this is called again.
    usePresetRewards = entity.Generator().UsePresetReward();
}

// A pointer that is exactly on a border belongs to the earlier sector.
int RouletteBarbViewController::SectorUnderPointer() const {
    const Vec3 centre = rouletteBody->Position();
    // `turned` is how far the wheel has gone counterclockwise past the leading border of sector 0.
    // Center ignores the sector's rotation, which is why that is added separately.
    float turned = PolarAngle(sectors[0]->Center(), centre) + SectorSize() / 2 + AngleOf(sectors[0]->GetObject()) -
                   PolarAngle(rouletteDetector->Position(), centre);
    turned -= 360 * std::floor(turned / 360);
    const int count = GetPrizesCount();
    // With 8 sectors of 45 degrees, 22.5 gives ceil(0.5) - 1 = 0 and 67.5 gives 1, while exactly
    // 45 still gives 0. At 0 the result would be -1, which adding the count turns into 7.
    return (static_cast<int>(std::ceil(turned / SectorSize())) - 1 + count) % count;
}

Shared<ICasinoReward> RouletteBarbViewController::GetReward() {
    currentSector = SectorUnderPointer();
    currentReward = currentSector < std::ssize(rewards) ? rewards[currentSector] : nullptr;
    return currentReward;
}

void RouletteBarbViewController::SetPosition(int sector) {
    SetAngle(0);
    // Later sectors come under the pointer as the wheel turns counterclockwise. If sector 1 is
    // there at angle 0 and sector 3 is wanted, 8 sectors need 2 * 45 = 90 degrees. No event is
    // raised, so the caller has to refresh its own display.
    SetAngle(static_cast<float>(sector - SectorUnderPointer()) * SectorSize());
}

void RouletteBarbViewController::SetAngle(float degrees) const {
    rouletteBody->SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
}

bool RouletteBarbViewController::CheckSectorChange(float pitch) {
    if (SectorUnderPointer() == currentSector) return false;
    // GetReward also stores the new sector, so each border is reported once.
    const Shared<ICasinoReward> prize = GetReward();
    UIRouletteSector::SetCurrentlySelected(sectors[currentSector]);
    OnChangeReward.Raise(prize);
    const Ref<Sound> tick = Sound::GetAudioItem(soundTick);
    if (const Ref<AudioObject> playing = tick ? tick->Play() : nullptr) {
        playing->SetPitch(playing->pitch() * Clamp(pitch, 0.9f, 1.3f));
    }
    return true;
}

void RouletteBarbViewController::MoveBarb(std::optional<float> force) {
    constexpr float MaxAngle = 45, FallPerStep = 0.5f;
    if (!IsDynamicBarb()) return;
    // A flick lifts the pointer to between 4.5 and 45 degrees. From 45 it takes 90 steps to fall
    // back, unless another sector lifts it again.
    if (force) barbAngle = Clamp(*force, 0.1f, 1) * MaxAngle;
    barbAngle = std::max(barbAngle - FallPerStep, 0.0f);
    dynamicBarb->SetLocalRotation(Quaternion::Euler({0, 0, barbAngle}));
}

// Spinning ------------------------------------------------------------------------------------------------------------

void RouletteBarbViewController::Run() {
    constexpr float RestartSpeed = 100;
    // ControlledSpin leaves `angularSpeed` alone, so with the 0 that StopRolling set, a second
    // call during such a spin is refused.
    if (rolling && std::abs(angularSpeed) <= RestartSpeed) return;
    rolling = true;
    Restart(spin, !usePhysics || usePresetRewards ? ControlledSpin() : PhysicsSpin());
}

// The wheel speeds up, runs evenly until the prize comes under the pointer, and eases out over two more turns.
Routine<> RouletteBarbViewController::ControlledSpin() {
    constexpr float AccelerateTime = 2, RunTime = 4, Duration = 10, FinishTime = 6, TwoTurns = 720;
    Shared<ICasinoReward> determinedReward;
    if (casino) {
        determinedReward = casino->DetermineReward();
        SetRewards(casino->CurrentPrizes());
    }
    // The prize has to be on the wheel, because the loop below runs until it comes under the
    // pointer and would otherwise not end.
    if (std::ranges::count(rewards, determinedReward) == 0) determinedReward = Random::Shared().Pick(rewards);
    // Rounding to a quarter turn gives the rotation at which a sector is centred under the
    // pointer: a sector at 100 degrees yields 90. This relies on the layout placing the pointer at
    // a multiple of 90 degrees from the unrotated sectors.
    const float posAngle = std::nearbyint(AngleOf(sectors[SectorUnderPointer()]->GetObject()) / 90) * 90;
    // The even speed is 9 to 15 radians per second, about 516 to 859 degrees.
    const float stepAngle = Random::Shared().Between(9, 15) * RadiansToDegrees * SpinStep;
    OnSpinStart.Raise();

    float rollingTime = 0;
    bool fixedBarb = false;
    const auto beginStep = [&] {
        rollingTime += SpinStep;
        // `k` rises from 0 to 2 in the first 4 seconds, then falls from 1.2 towards 0 at 10
        // seconds. It may end slightly below 0 if the prize was late, which the clamps on pitch
        // and force absorb.
        const float k = 2 * (rollingTime < RunTime ? rollingTime / RunTime : (Duration - rollingTime) / Duration);
        // CheckSectorChange stands first in the condition so that it still ticks and reports when
        // the pointer may no longer flick.
        MoveBarb(CheckSectorChange(k + 0.3f) && !fixedBarb ? std::optional(k) : std::nullopt);
    };
    float fromAngle = AngleOf(*rouletteBody), angle = fromAngle;
    // Records the sector the wheel starts on, so that the first step doesn't count it as a change.
    GetReward();
    for (beginStep(); rollingTime < RunTime || currentReward != determinedReward; beginStep()) {
        const float share = rollingTime / AccelerateTime;
        // The start covers share² of two turns: 180 degrees after 1 second, 720 after 2. Angles
        // fall because the wheel turns clockwise.
        angle = share < 1 ? fromAngle - share * share * TwoTurns : angle - stepAngle;
        SetAngle(angle);
        co_await FixedStep();
    }

    fromAngle = angle;
    const float offCentre = std::remainder(AngleOf(sectors[currentSector]->GetObject()) - posAngle, 360.0f);
    const float slack = SectorSize() / 2 - 1;
    // Two full turns bring the prize back, and `offCentre` then centres it. The random part stays
    // 1 degree short of the border: with 8 sectors it is at most 21.5 of the 22.5 degrees
    // available.
    const float toAngle = fromAngle - TwoTurns - offCentre - Random::Shared().Between(-slack, slack);
    for (float slowdownTime = SpinStep; slowdownTime <= FinishTime; slowdownTime += SpinStep) {
        // The fourth power brakes early: after 3 of the 6 seconds, 1 - 0.5⁴ = 94% of the way is
        // done.
        angle = Lerp(fromAngle, toAngle, 1 - std::pow(1 - slowdownTime / FinishTime, 4.0f));
        SetAngle(angle);
        // Over the last half sector the pointer is left to settle, even if a border still passes.
        fixedBarb = std::abs(angle - toAngle) < SectorSize() / 2;
        co_await FixedStep();
        beginStep();
    }
    co_await Seconds(0.5);
    StopRolling();
}

Routine<> RouletteBarbViewController::PhysicsSpin() {
    constexpr float MotorSeconds = 1, BrakeBelow = 5, Brake = 0.9f, Rest = 0.05f, LeastDrag = 0.1f;
    OnSpinStart.Raise();
    angularSpeed = -Random::Shared().Between(600, 1300);
    for (float seconds = 0; std::abs(angularSpeed) > Rest; seconds += SpinStep) {
        SetAngle(AngleOf(*rouletteBody) + angularSpeed * SpinStep);
        CheckSectorChange((std::abs(angularSpeed) + 400) / 1000);
        // The least drag keeps a setting of 0 from letting the wheel turn forever.
        if (seconds >= MotorSeconds) angularSpeed /= 1 + std::max(angularDrag, LeastDrag) * SpinStep;
        // Drag alone would make the end crawl. This extra factor takes the speed from 5 to 0.05 in
        // at most about 44 steps.
        if (std::abs(angularSpeed) < BrakeBelow) angularSpeed *= Brake;
        co_await FixedStep();
    }
    StopRolling();
}

void RouletteBarbViewController::StopRolling() {
    // The state is reset before the event, so a handler of OnFinish may call Run again.
    rolling = false;
    angularSpeed = 0;
    OnFinish.Raise(currentReward);
}

void RouletteBarbViewController::OnDisable() {
    // A stopped routine doesn't reach StopRolling, and with `rolling` left set, Run would refuse
    // to start again.
    spin.Stop();
    rolling = false;
    angularSpeed = 0;
}

}  // namespace Tolvar::SDK
