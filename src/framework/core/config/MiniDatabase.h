#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A numbered record of a MiniDatabase.
struct MiniDatabaseSettings {
    static void Describe(TypeBuilder<MiniDatabaseSettings>& type);

    std::string Name = {};
    int Index = 0;
};

/// A short list of settings held by a scene component and looked up by index, such as the sounds of button kinds.
template<class T>
class MiniDatabase : public Component {
public:
    /// Returns the most recently created instance.
    static Ref<MiniDatabase> Instance() { return instance; }

    /// Returns the first record with this index or name, or null.
    const T* Item(int index) const {
        for (const T& settings : allSettings) {
            if (settings.Index == index) return &settings;
        }
        return nullptr;
    }
    const T* Item(std::string_view name) const {
        for (const T& settings : allSettings) {
            if (settings.Name == name) return &settings;
        }
        return nullptr;
    }

    void OnCreate() override { instance = this; }

    static void Describe(TypeBuilder<MiniDatabase>& type) {
        type.template Base<Component>().Field("AllSettings", &MiniDatabase::allSettings);
    }

private:
    static inline Ref<MiniDatabase> instance;
    std::vector<T> allSettings;
};

}  // namespace Tolvar::SDK
