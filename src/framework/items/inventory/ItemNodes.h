#pragma once

#include "engine/graphs/GraphNode.h"
#include "engine/graphs/GraphTask.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A graph node that gives the player an item, or takes it if the count is negative. Its value output "Result" is
/// false if the item didn't fit, or if the player had too few.
class AddItemNode final : public GraphNode {
public:
    static void Describe(TypeBuilder<AddItemNode>& type);

    std::string Title() const override;

private:
    void Enter() override;

    GraphParameter<Ref<ItemData>> item;
    double count = 1;
    DisplayType display = DisplayType::Normal;
    bool result = false;
};

/// Like AddItemNode, as an action that succeeds or fails.
class AddItem final : public ActionTask {
public:
    static void Describe(TypeBuilder<AddItem>& type);

    std::string Info() const override;

private:
    void OnExecute() override;

    GraphParameter<Ref<ItemData>> item;
    GraphParameter<double> count = 1.0;
    DisplayType display = DisplayType::Normal;
};

/// An action that takes either all of the listed items or none. With a payment tag, missing items are bought for gems.
class RemoveItems final : public ActionTask {
public:
    static void Describe(TypeBuilder<RemoveItems>& type);

    std::string Info() const override;

private:
    void OnExecute() override;
    void Complete(bool success);

    GraphParameter<std::optional<std::vector<ItemLight>>> items;
    GraphParameter<DisplayType> display = DisplayType::Normal;
    GraphParameter<std::string> paymentTag;
    GraphParameter<bool> isSuccess;  // receives the result
};

}  // namespace Tolvar::SDK
