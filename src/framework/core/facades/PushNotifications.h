#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// The sources of local notifications. The notification scheduler queries them whenever the game is minimised.
class PushNotifications {
public:
    /// A candidate for a notification.
    struct Message {
        /// Of several messages with the same key, only the latest one is kept.
        std::string Key;
        /// The seconds until the event.
        int64_t TimeLeft = 0;
        /// The localisation key of the text, and the values for its placeholders.
        std::string MessageTag;
        std::vector<std::string> MessageTagArguments = {};
        /// A critical message is never merged with others of the same key.
        bool Critical = false;
    };
    using Messages = std::vector<Message>;

    /// Implemented by entities that supply their own messages in place of the one for their current job, and by custom
    /// components that add messages to those of their entity.
    class ISender {
    public:
        virtual ~ISender() = default;
        virtual Messages PushMessage() const = 0;
    };

    /// Sources other than entities subscribe here and return their messages.
    static StaticEvent<Messages()> GetNotifications;
};

}  // namespace Tolvar::SDK
