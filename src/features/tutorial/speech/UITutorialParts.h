#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "entities/base/EntityData.h"
#include "units/appearance/MobPrefabPool.h"

// The parts of UITutorialController and their records. Content names a record after its part: "UITutorialText+UIData".
// The field `key` is "Key" in content, where "key" labels an object for references.

namespace Tolvar::SDK {

/// A record for the parts that have the same key.
struct UITutorialData : Counted {
    static void Describe(TypeBuilder<UITutorialData>& type) { type.Field("Key", &UITutorialData::key); }

    std::string key;
};

/// A piece of the keyed window. It registers when its object first becomes active.
class UITutorialPart : public Component {
public:
    static void Describe(TypeBuilder<UITutorialPart>& type);

    std::string key;

    /// Fills the part from a record with its key. Records of another part's type are ignored.
    virtual void Open(const UITutorialData&) {}
    /// Clears the part before the window is filled.
    virtual void PreOpen() {}

    void OnCreate() override;
    void OnDestroy() override;

protected:
    UITutorialPart() = default;
};

/// Shows a localised text.
class UITutorialText final : public UITutorialPart {
public:
    static void Describe(TypeBuilder<UITutorialText>& type);

    struct UIData final : UITutorialData {
        static void Describe(TypeBuilder<UIData>& type);

        StringLocale text;
    };

    void Open(const UITutorialData& data) override;
    void PreOpen() override;

private:
    Ref<Label> text;
};

/// Shows an entity's icon.
class UITutorialEntityIcon final : public UITutorialPart {
public:
    static void Describe(TypeBuilder<UITutorialEntityIcon>& type);

    struct UIData final : UITutorialData {
        static void Describe(TypeBuilder<UIData>& type);

        Ref<EntityData> entity;
    };

    void Open(const UITutorialData& data) override;
    void PreOpen() override;

private:
    Ref<Image> icon;
};

/// Shows an entity's figure, and passes the key to the figure's UITutorialEntityView.
class UITutorialEntityPrefab final : public UITutorialPart {
public:
    static void Describe(TypeBuilder<UITutorialEntityPrefab>& type);

    struct UIData final : UITutorialData {
        static void Describe(TypeBuilder<UIData>& type);

        Ref<EntityData> entity;
    };

    void Open(const UITutorialData& data) override;
    void PreOpen() override;

private:
    Ref<MobPrefabPool> _pool;
};

/// Completes the showing stage at once and leaves the window open.
class UITutorialInstantComplete final : public UITutorialPart {
public:
    static void Describe(TypeBuilder<UITutorialInstantComplete>& type);

    struct UIData final : UITutorialData {
        static void Describe(TypeBuilder<UIData>& type);
    };

    void Open(const UITutorialData& data) override;
};

/// Shows its object only if the window was opened with a record of any type that has its key.
class UITutorialSwitcher final : public UITutorialPart {
public:
    static void Describe(TypeBuilder<UITutorialSwitcher>& type) { type.Base<UITutorialPart>(); }

    void Show() { GetObject().SetActive(true); }
    void Hide() { GetObject().SetActive(false); }
    void Open(const UITutorialData&) override { Show(); }
    void PreOpen() override { Hide(); }
};

/// Lets a figure react to the key under which the window shows it.
class UITutorialEntityView final : public Component {
public:
    static void Describe(TypeBuilder<UITutorialEntityView>& type);

    /// Sets the trigger named `key` on every animator that has it.
    void Init(const std::string& key);

private:
    std::vector<Ref<StateAnimator>> animators;
};

}  // namespace Tolvar::SDK
