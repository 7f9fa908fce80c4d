#pragma once

#include "progression/stages/TutorialStage.h"

// Stages that drive or watch the job queues of the targets. Targets without a queue are skipped.

namespace Tolvar::SDK {

class ComponentJobQueueData;
class ItemData;

enum class JobCheckType : uint8_t { No, Yes, Any };

/// Silently starts a job that makes the item `Job`, free of charge.
class TutorialActionJobAdd final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionJobAdd>& type);

    Ref<ItemData> Job;
    /// Adds no job to a target that has a job or a product.
    bool FreeOnly = true;
    /// Finishes all jobs of the targets.
    bool InstantFinished = true;

    std::string Autoname() const override;

private:
    void Begin() override;
    void AddTo(EntityBase& entity);
};

/// Finishes all jobs at once.
class TutorialActionJobComplete final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionJobComplete>& type);

    /// Also claims the products, up to the first one that doesn't fit into the storage.
    bool CollectDrop = false;

private:
    void Begin() override;
};

/// Shortens the current job to at most `timeLeft` seconds. Queued jobs keep their end times.
class TutorialActionPartialSpeedup final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPartialSpeedup>& type);

    int timeLeft = 90;

private:
    void Begin() override;
};

/// Removes the targets that match either setting, and those without a job queue. `Any` removes none.
class TutorialActionJobDrop final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionJobDrop>& type);

    JobCheckType GotJob = JobCheckType::Yes;
    JobCheckType GotDrop = JobCheckType::Any;

private:
    void Begin() override;
};

/// Waits until one queue, or every queue, matches both settings.
class TutorialConditionJobCheck final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionJobCheck>& type);

    JobCheckType GotJob = JobCheckType::Yes;
    JobCheckType GotDrop = JobCheckType::Any;
    bool OneIsEnough = true;

private:
    void Begin() override;
    void CheckConditions();

    std::vector<Ref<ComponentJobQueueData>> targetedJobs;
};

}  // namespace Tolvar::SDK
