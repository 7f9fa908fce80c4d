#pragma once

#include <map>

#include "core/config/DataManager.h"
#include "engine/assets/Delivery.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK {

/// Keeps exactly those content keys loaded that its providers ask for. It runs before every profile load.
class DependencyResolver final : public Settings<DependencyResolver> {
public:
    static void Describe(TypeBuilder<DependencyResolver>& type);
    static void Reset();

    class DependenciesProvider : public Counted {
    public:
        static void Describe(TypeBuilder<DependenciesProvider>& type);

        virtual void Init() {}
        virtual void DeInit() {}
        /// Returns the labels and asset ids that are needed now.
        virtual Delivery::Keys CollectKeys() const = 0;
    };

    /// Releases the keys that no provider names, then loads the missing ones in turn. A key that fails is logged and
    /// counts as loaded. If another validation is running, this one waits for it.
    static RoutineRef<> ValidateLoadedDependencies();
    /// Returns the finished loads by their keys.
    static const std::map<std::string, Shared<Delivery>>& CurrentlyLoaded() { return currentlyLoaded; }

    void OnLoaded() override;
    void OnUnloaded() override;

private:
    static Routine<> Validate(RoutineRef<> previous);
    static void ReleaseUnused(const Delivery::Keys& used);
    static Routine<> LoadLabels(Delivery::Keys labels);

    static inline std::map<std::string, Shared<Delivery>> currentlyLoaded;
    static inline RoutineRef<> lastValidation;

    std::vector<Shared<DependenciesProvider>> providers;
};

/// Names the keys that the game always needs.
class DefaultDependenciesProvider final : public DependencyResolver::DependenciesProvider {
public:
    static void Describe(TypeBuilder<DefaultDependenciesProvider>& type);

    Delivery::Keys CollectKeys() const override;

private:
    Delivery::Keys defaultLabels, defaultAssets;
};

}  // namespace Tolvar::SDK
