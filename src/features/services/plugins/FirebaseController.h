#pragma once

#include "core/config/Bundle.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "services/sdk/AnalyticsSdk.h"

namespace Tolvar::SDK {

enum class FirebaseStatus : uint8_t { None, Initializing, Successful, Failed };

/// The first analytics service's settings for one build.
class FirebaseBundlesData final : public BundleData {
public:
    static void Describe(TypeBuilder<FirebaseBundlesData>& type);

    std::string currentData;
};

/// Starts the first analytics service once per run, and reports whether it can be used.
class FirebaseController final : public Component {
public:
    static void Describe(TypeBuilder<FirebaseController>& type);
    static void Reset();

    /// Raised when the start-up is over, with true if the service is ready.
    static StaticEvent<bool> OnInitialized;

    static void Initialize();
    static FirebaseStatus Status() { return status; }
    static IAnalyticsSdk::DependencyStatus DependencyStatus() { return dependencyStatus; }
    static bool IsInitializationSuccessful() { return status == FirebaseStatus::Successful; }
    static bool IsInitializationFailed() { return status == FirebaseStatus::Failed; }
    static bool IsInitializationOver() { return IsInitializationSuccessful() || IsInitializationFailed(); }

    void OnCreate() override;

private:
    static void FinishInitialization(IAnalyticsSdk::DependencyStatus answer);

    static inline FirebaseStatus status = FirebaseStatus::None;
    static inline auto dependencyStatus = IAnalyticsSdk::DependencyStatus::UnavailableOther;
};

}  // namespace Tolvar::SDK
