#pragma once

namespace Tolvar::SDK {

/// A character that can be told to stop and greet the player, such as the driver of an order board.
class IGreeter {
public:
    virtual ~IGreeter() = default;
    virtual void PlayHello() = 0;
    virtual void StopMoving() = 0;
};

}  // namespace Tolvar::SDK
