/*
 * Starts, finishes, shortens and checks the production jobs of the targets through their
 * ComponentJobQueueData. The actions do their work inside Begin and complete in the same call. The
 * condition instead stores the queues it found, subscribes to their events and repeats one test on
 * each event. Adding and completing jobs share the loop that runs a queue until it is empty or
 * stops shrinking.
 */
#include "tutorial/stages/JobStages.h"

#include <fmt/ranges.h>
#include <algorithm>

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/building/EntityBuilder.h"
#include "entities/production/ComponentJobQueue.h"
#include "sounds/SoundManager.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

// Never yields Any. That is why Any can't match in the `==` tests of the drop action and always
// passes the `!=` tests of the job check.
JobCheckType CheckTypeOf(bool value) { return value ? JobCheckType::Yes : JobCheckType::No; }

std::vector<Ref<ComponentJobQueueData>> TargetQueues(TutorialStage& stage) {
    std::vector<Ref<ComponentJobQueueData>> queues;
    for (const Ref<EntityBase>& entity : stage.GetTargets()) {
        if (const auto jobs = entity->GetData<ComponentJobQueueData>()) queues.push_back(jobs);
    }
    return queues;
}

/// Gives up when the queue doesn't shrink, as with a producer that restarts its job by itself.
void FinishAllJobs(const Ref<ComponentJobQueueData>& jobs) {
    // The reference is tested again after every job, in case finishing it took the component away.
    while (jobs && jobs->GotJob()) {
        const size_t before = jobs->GetJobs().size();
        jobs->DoCurrentJob();
        // A queue of 3 that goes to 2 carries on. One that goes from 1 to 1 has refilled itself,
        // and without this return the loop wouldn't end.
        if (jobs && jobs->GetJobs().size() >= before) return;
    }
}

}  // namespace

void TutorialActionJobAdd::Describe(TypeBuilder<TutorialActionJobAdd>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/JobAdd")
        .Field("Job", &TutorialActionJobAdd::Job)
        .Field("FreeOnly", &TutorialActionJobAdd::FreeOnly)
        .Field("InstantFinished", &TutorialActionJobAdd::InstantFinished);
}

std::string TutorialActionJobAdd::Autoname() const { return ": " + (Job ? Job->Name() : "None"); }

void TutorialActionJobAdd::Begin() {
    // The mute spans the whole loop and has to be lifted after it. A return in between would leave
    // the sound off.
    SoundManager::ForceMute(true);
    for (const Ref<EntityBase>& entity : GetTargets()) {
        if (entity && Job) Guard(this, [&] { AddTo(*entity); });
    }
    SoundManager::ForceMute(false);
    Complete();
}

void TutorialActionJobAdd::AddTo(EntityBase& entity) {
    const auto jobs = entity.GetData<ComponentJobQueueData>();
    if (!jobs) return;
    const bool isPlaceholder = dynamic_cast<EntityBuilder*>(&entity) != nullptr;
    const bool isBusy = FreeOnly && (jobs->GotJob() || jobs->GotDrop());
    // AddJob runs only if neither flag is set, so a skipped target isn't reported. Only a refused
    // job is logged, with the names of all targets to help find the stage in the content.
    if (!isPlaceholder && !isBusy && !jobs->AddJob(Job)) {
        std::vector<std::string> names;
        for (const Ref<EntityBase>& target : GetTargets()) names.push_back(target->Name());
        const auto describe = [](const Component& owning) {
            return fmt::format("{} ({})", owning.Name(), owning.GetType().Name());
        };
        Log::Error("Error adding job for object {} at {}, {}. Full list: {}", entity.Name(),
                   describe(RequireOwner().AsComponent()), describe(RootComponent(*this)),
                   fmt::format("{}", fmt::join(names, ", ")));
    }
    // Also reached when no job was added, so a busy target skipped by `FreeOnly` still has its
    // existing jobs finished.
    if (InstantFinished) FinishAllJobs(jobs);
}

void TutorialActionJobComplete::Describe(TypeBuilder<TutorialActionJobComplete>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/JobComplete")
        .Field("CollectDrop", &TutorialActionJobComplete::CollectDrop);
}

void TutorialActionJobComplete::Begin() {
    for (const Ref<ComponentJobQueueData>& jobs : TargetQueues(*this)) {
        FinishAllJobs(jobs);
        // Claiming comes after finishing, so that the products of the jobs just finished are
        // included.
        if (jobs && CollectDrop) jobs->ClaimDropAll(false);
    }
    Complete();
}

void TutorialActionPartialSpeedup::Describe(TypeBuilder<TutorialActionPartialSpeedup>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/SpeedupPartial")
        .Field("timeLeft", &TutorialActionPartialSpeedup::timeLeft);
}

void TutorialActionPartialSpeedup::Begin() {
    for (const Ref<ComponentJobQueueData>& jobs : TargetQueues(*this)) {
        // With 300 seconds left and a `timeLeft` of 90, the end moves forward by 210. With 60
        // left, the difference is negative and max turns it into 0, so a job is never lengthened.
        if (const Ref<EntityJob> job = jobs->GetCurrentJob()) job->endingTime -= std::max(0, job->Timer() - timeLeft);
    }
    Complete();
}

void TutorialActionJobDrop::Describe(TypeBuilder<TutorialActionJobDrop>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/DropByState")
        .Field("GotJob", &TutorialActionJobDrop::GotJob)
        .Field("GotDrop", &TutorialActionJobDrop::GotDrop);
}

void TutorialActionJobDrop::Begin() {
    // Edits the stage's own target list in place. With the default settings, a target with a job
    // is removed and an idle one stays.
    std::erase_if(Targets(), [this](const Ref<EntityBase>& entity) {
        const auto jobs = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
        return !jobs || GotJob == CheckTypeOf(jobs->GotJob()) || GotDrop == CheckTypeOf(jobs->GotDrop());
    });
    Complete();
}

void TutorialConditionJobCheck::Describe(TypeBuilder<TutorialConditionJobCheck>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/JobCheck")
        .Field("GotJob", &TutorialConditionJobCheck::GotJob)
        .Field("GotDrop", &TutorialConditionJobCheck::GotDrop)
        .Field("OneIsEnough", &TutorialConditionJobCheck::OneIsEnough);
}

void TutorialConditionJobCheck::Begin() {
    // Kept in a member because the handlers test all the queues again long after Begin has
    // returned.
    targetedJobs = TargetQueues(*this);
    const auto check = [this] { CheckConditions(); };
    for (const Ref<ComponentJobQueueData>& jobs : targetedJobs) {
        // A setting of Any can't change the result, so its events aren't needed.
        if (GotJob != JobCheckType::Any) {
            Listen(jobs->OnProduceBegin, check);
            Listen(jobs->OnProduceFinish, check);
        }
        if (GotDrop != JobCheckType::Any) Listen(jobs->OnDropUpdate, check);
    }
    // Covers queues that match already and would raise no event.
    CheckConditions();
}

void TutorialConditionJobCheck::CheckConditions() {
    const auto matches = [this](const Ref<ComponentJobQueueData>& jobs) {
        // Comparing with the opposite state lets Any through. With Yes and a running job, Yes is
        // compared with No and passes. With No and a running job, No meets No and fails.
        return jobs && GotJob != CheckTypeOf(!jobs->GotJob()) && GotDrop != CheckTypeOf(!jobs->GotDrop());
    };
    // A queue that has since gone counts as no match, so it blocks the stage when every queue is
    // required. With no queues at all, the stage completes only if `OneIsEnough` is off.
    if (OneIsEnough ? std::ranges::any_of(targetedJobs, matches) : std::ranges::all_of(targetedJobs, matches))
        Complete();
}

}  // namespace Tolvar::SDK
