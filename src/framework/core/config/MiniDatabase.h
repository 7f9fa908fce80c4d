#pragma once

#include <algorithm>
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
    /// Returns a living mini database of exactly this class, or none.
    static Ref<MiniDatabase> GetInstance(const Type& type) {
        return type.Living().empty() ? nullptr : Type::Cast<MiniDatabase>(type.Living().front());
    }

    /// Returns the highest index in use or handed out, or -1.
    int MaxID() const {
        int highest = maxID;
        for (const T& settings : allSettings) highest = std::max(highest, settings.Index);
        return highest;
    }
    /// Returns a record with the next free index, without adding it.
    T CreateNew() {
        T settings;
        settings.Index = maxID = MaxID() + 1;
        settings.Name = "new " + std::string(Type::Of<T>().ShortName());
        return settings;
    }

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
        type.template Base<Component>()
            .Field("maxID", &MiniDatabase::maxID)
            .Field("AllSettings", &MiniDatabase::allSettings);
    }

private:
    static inline Ref<MiniDatabase> instance;
    int maxID = -1;
    std::vector<T> allSettings;
};

}  // namespace Tolvar::SDK
