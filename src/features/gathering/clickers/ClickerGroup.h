#pragma once

#include "core/data/Expression.h"
#include "core/localisation/StringLocale.h"
#include "engine/animation/Curve.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ClickerManager;
class ClickerObject;
class EntityData;
class QuestData;

/// A formula of the player level "L" and the unlock level "U", with its values computed in advance for every level.
/// Data files store only the formula.
class ExpressionCache {
public:
    ExpressionCache(const char* formula = "20") : expression(formula) {}

    /// Returns the value for the current player's level.
    int Value() const;
    explicit operator int() const { return Value(); }
    /// Levels outside the table read its nearest end.
    int ValueFor(int level) const;
    /// Computes the table. Until then every level has the value 0.
    void Refresh(int unlockLevel);
    /// Returns -1 for an empty or broken formula.
    double Evaluate(int level, int unlockLevel) const;
    /// Returns the table as a step curve over the levels.
    Curve GetCurve() const;

    friend const char* FromValue(ExpressionCache& cache, const Engine::Value& value) {
        return FromValue(cache.expression, value);
    }
    friend Engine::Value ToValue(const ExpressionCache& cache);

private:
    Expression expression;
    std::vector<int> values{0};  // Starting with level 1.
};

/// Clickers that share a reward and a budget of taps.
class ClickerGroup : public Counted {
public:
    static void Describe(TypeBuilder<ClickerGroup>& type);

    Ref<ClickerManager> Owner;
    std::string CollectSound;
    /// What every tap pays.
    std::vector<ItemLight> Drop;
    /// The most clickers of the group on the map at once.
    int MaxCount = 10;
    int UnlockLevel = 1;
    /// Whether objects can only be tapped over open land.
    bool NeedUnlockArea = false;
    /// The group starts once this quest, if any, is running or complete.
    Ref<QuestData> QuestRequired;
    /// Shown if the player looks for the drop while no clicker is on the map.
    StringLocale NotFoundMessage;
    /// The budget of taps, and the minutes after which one spent tap comes back.
    ExpressionCache CollectCount = "15 + L * 2", RestoreSpeed = "2";
    /// The number of clickers that have been spawned and not yet tapped.
    int Usages = 0;

    /// Returns the number by which saves and quests name the group.
    int Index() const { return index; }
    std::string Name() const { return name.empty() ? Autoname() : name; }
    void SetName(const std::string& newName) { name = newName == Autoname() ? "" : newName; }
    virtual std::string Autoname() const { return "New Group"; }
    /// Returns how many more clickers the group may put on the map now.
    int AvailableCount() const;

protected:
    ClickerGroup() = default;

private:
    friend class ClickerManager;

    int index = -1;
    std::string name;
};

/// A group whose clickers are entities of the class EntityClicker.
class EntityGroup final : public ClickerGroup {
public:
    static void Describe(TypeBuilder<EntityGroup>& type);

    std::vector<Ref<EntityData>> Clickers;

    std::string Autoname() const override;
};

/// Describes one kind of object that a spawn area can create.
struct ClickerObjectInfo {
    static void Describe(TypeBuilder<ClickerObjectInfo>& type);

    enum class Mode : uint8_t { Item, Object };

    /// Selects which of the two fields below design tools offer. The game doesn't read it.
    Mode ObjectMode = Mode::Item;
    /// The template. Defaults to the manager's `DefaultObject`.
    Ref<ClickerObject> Object;
    /// The picture of a ClickerObjectIcon.
    Ref<Sprite> Icon;
};

/// A group whose clickers are pooled scene objects, which spawn areas create.
class PrefabGroup final : public ClickerGroup {
public:
    static void Describe(TypeBuilder<PrefabGroup>& type);

    std::vector<ClickerObjectInfo> Clickers;
};

}  // namespace Tolvar::SDK
