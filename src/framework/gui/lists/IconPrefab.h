#pragma once

#include <optional>

#include "gui/lists/GUIItem.h"
#include "gui/lists/IBindableViewModel.h"

namespace Engine {
class Image;
class Material;
class Sprite;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ILabeledIcon;

/// A picture with a text.
class IconPrefab : public GUIItem, public IBindableViewModel {
public:
    static void Describe(TypeBuilder<IconPrefab>& type);

    using GUIItem::Init;
    /// Without a text, what frames it is hidden. The text keeps its colour unless one is given: often
    /// FontColorSettings::StandartColor().
    virtual void Init(Ref<Sprite> icon, const std::string& label, std::optional<Color> textColor = {});
    /// None shows as "?".
    void Init(const Shared<ILabeledIcon>& icon, std::optional<Color> textColor = {});
    void SetImage(Ref<Sprite> sprite);

    /// Grey while it is not.
    bool IsActive() const { return active; }
    void SetActive(bool isActive);
    float TextSize() const;
    void SetTextSize(float size);

    const Value& DataContext() const override { return dataContext; }
    void SetDataContext(const Value& data) final;

    void OnEnable() override;

protected:
    /// Heirs that know more kinds of data look at these first.
    virtual void ApplyDataContext(const Value& data);
    virtual void SetAnimSpeed(float speed);
    /// With an appear animation that waits for its turn, the sound comes with that.
    void BeginInit();

    Ref<Image> image;
    Ref<Label> text;             // may be missing
    Ref<SceneObject> textPanel;  // what frames it; none: just the text
    Ref<StateAnimator> itemAnim;

private:
    Routine<> Appear();

    bool useAnimDelay = false, active = true;
    Ref<Material> ownMaterial;  // while it is grey
    Value dataContext;
};

}  // namespace Tolvar::SDK
