#pragma once

#include <string>
#include <string_view>

#include "Database.h"
#include "Settings.h"

namespace Server {

/// Answers one request to the service "Profile", "Friend" or "Social", whose signature has been checked. `parameters`
/// and the result are JSON. The changes are committed before this returns; a refused request changes nothing and gets
/// an answer with "error".
///
/// The device id among the parameters decides whose account is meant. Other ids are accepted only if they belong to
/// that account or, for loading a town, to one of its friends.
std::string AnswerAccountRequest(Database& database, const Settings& settings, std::string_view service,
                                 std::string_view mode, std::string_view parameters);

}  // namespace Server
