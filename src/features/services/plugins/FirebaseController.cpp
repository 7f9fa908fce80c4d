/*
 * Runs the start-up of the analytics service and keeps its outcome in static state that other
 * components can ask for or wait for. Initialize requests the dependency check, and its answer
 * reaches FinishInitialization in a later frame, so the status stays Initializing in between.
 */
#include "services/plugins/FirebaseController.h"

#include "engine/log/Log.h"

namespace Tolvar::SDK {

constinit StaticEvent<bool> FirebaseController::OnInitialized;

void FirebaseBundlesData::Describe(TypeBuilder<FirebaseBundlesData>& type) {
    type.Name("FirebaseBundlesData").Base<BundleData>().Field("currentData", &FirebaseBundlesData::currentData);
}

void FirebaseController::Describe(TypeBuilder<FirebaseController>& type) {
    type.Name("Tolvar.SDK.Plugins.FirebaseController").Base<Component>();
}

void FirebaseController::Reset() {
    status = FirebaseStatus::None;
    dependencyStatus = IAnalyticsSdk::DependencyStatus::UnavailableOther;
}

void FirebaseController::OnCreate() {
    // Initialize itself has no such check, so this is what keeps a second instance of the
    // component from starting the service again.
    if (status == FirebaseStatus::None) Initialize();
}

void FirebaseController::Initialize() {
    Log::Info("Firebase Initialization Start");
    status = FirebaseStatus::Initializing;
    AnalyticsSdk::Get().CheckAndFixDependencies(FinishInitialization);
}

void FirebaseController::FinishInitialization(IAnalyticsSdk::DependencyStatus answer) {
    dependencyStatus = answer;
    const bool isReady = answer == IAnalyticsSdk::DependencyStatus::Available;
    if (isReady) {
        Log::Info("Firebase Initialization Phase 2");
        AnalyticsSdk::Get().SetCollectionEnabled(true);
    } else {
        Log::Error("Could not resolve all Firebase dependencies: {}", Value(answer).To<std::string>());
    }
    // The status must be set before the event is raised, because handlers such as the one in
    // RemoteConfigData read it.
    status = isReady ? FirebaseStatus::Successful : FirebaseStatus::Failed;
    OnInitialized.Raise(isReady);
}

}  // namespace Tolvar::SDK
