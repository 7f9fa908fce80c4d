/*
 * Connects web addresses to handlers that answer from the database, the options or files. AddForm
 * wraps each handler: it reads the form within a size limit, then calls the handler and turns
 * exceptions into status 500. Requests run on several threads but share one database connection,
 * so handlers hold databaseMutex while they use it.
 */
#include "Routes.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/evp.h>

#include <fstream>
#include <optional>
#include <span>
#include <sstream>

#include "Accounts.h"

namespace Server {

namespace {

constexpr size_t MostSaveBytes = 16 << 20, MostReportBytes = 64 << 10;
// The newest rows stay, counted by id.
constexpr int64_t ReportsKept = 20'000;  // in each of the two tables

/// Reads a multipart or URL-encoded form, or nothing if it is damaged or longer than `mostBytes`. The library's own
/// reader refuses URL-encoded forms above 8 KB.
std::optional<std::map<std::string, std::string>> ReadForm(const httplib::Request& request,
                                                           const httplib::ContentReader& read, size_t mostBytes) {
    // With a limit of 65,536 bytes and names of one byte, each empty field counts 257, so 255
    // fields pass and the next one is refused.
    constexpr size_t FieldOverhead = 256;  // keeps a flood of empty fields within the limit too
    std::map<std::string, std::string> form;
    std::string body;
    // Points to where arriving bytes go: the body of a URL-encoded form, or the current part of a
    // multipart one. Entries of a std::map don't move, so the pointer survives later insertions.
    std::string* field = &body;
    size_t total = 0;
    const auto append = [&](const char* bytes, size_t count) {
        field->append(bytes, count);
        // Returning false makes the library stop reading, and the form is then refused as a whole.
        return (total += count) <= mostBytes;
    };
    const auto startField = [&](const httplib::MultipartFormData& part) {
        field = &form[part.name];
        return (total += part.name.size() + FieldOverhead) <= mostBytes;
    };
    if (!(request.is_multipart_form_data() ? read(startField, append) : read(append))) return std::nullopt;
    httplib::Params pairs;
    // After a multipart form the body is empty and this adds nothing. As insert keeps existing
    // entries, "a=1&a=2" gives "1".
    httplib::detail::parse_query_text(body, pairs);
    form.insert(pairs.begin(), pairs.end());
    return form;
}

std::string Md5(const std::string& text) {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr) != 1)
        throw std::runtime_error("No MD5");
    // Each byte becomes two lowercase digits, for example 10 becomes "0a", so the 16 bytes give 32
    // characters.
    return fmt::format("{:02x}", fmt::join(std::span(digest, size), ""));
}

}  // namespace

// The database path reads the member, as the parameter has been moved from by then. This relies on
// `options` being declared before `database`.
Routes::Routes(httplib::Server& server, Options givenOptions, Settings givenSettings)
    : options(std::move(givenOptions)), settings(std::move(givenSettings)), database(options.dataFolder / "town.db") {
    server.set_payload_max_length(MostSaveBytes);
    // The group in parentheses becomes matches[1], by which AnswerService looks up the salt. A
    // service added here needs a salt in Settings too.
    AddForm(server, "/api/1/(Profile|Friend|Social)", MostSaveBytes, &Routes::AnswerService);
    AddForm(server, R"(/content/[^/]+/[^/]+/stat\.php)", MostReportBytes, &Routes::StoreStatistics);
    AddForm(server, R"(/content/[^/]+/[^/]+/art3\.json)", MostReportBytes, &Routes::SendPromotion);
    AddForm(server, R"(/syslog/index\.php)", MostReportBytes, &Routes::OfferLog);
    AddForm(server, "/syslog/upload", MostReportBytes, &Routes::StoreLogLine);

    const std::filesystem::path images = options.dataFolder / "promotion/images";
    // The library mounts only folders that exist, so this one is created first.
    create_directories(images);
    server.set_mount_point("/content/images", images);
    server.set_mount_point("/avatars", settings.avatarFolder);
}

void Routes::AddForm(httplib::Server& server, const char* pattern, size_t mostBytes, FormHandler handler) {
    // A handler that takes a ContentReader gets the body unread, so that ReadForm can apply the
    // limit of this route.
    server.Post(pattern, [=, this](const httplib::Request& request, httplib::Response& response,
                                   const httplib::ContentReader& read) {
        std::optional<Form> form = ReadForm(request, read, mostBytes);
        if (!form) return void(response.status = 400);
        try {
            (this->*handler)(request, *form, response);
        } catch (const std::exception& error) {
            fmt::print(stderr, "town-server: {}\n", error.what());
            response.status = 500;
        }
    });
}

void Routes::AnswerService(const httplib::Request& request, Form& form, httplib::Response& response) {
    const std::string service = request.matches[1];
    // A wrong signature gets an HTTP error, because a game whose registration is refused gives up its device id.
    if (form["code"] != Md5(form["mode"] + form["data"] + settings.salts.at(service)))
        return void(response.status = 403);
    if (options.hasTechnicalWorks) return response.set_content(R"({"error": "technical works"})", "application/json");
    // Held for the whole request, so that its statements and transactions don't mix with those of
    // other threads.
    const std::scoped_lock lock(databaseMutex);
    // This type isn't compressed by the library, which would take seconds for a large save.
    response.set_content(AnswerAccountRequest(database, settings, service, form["mode"], form["data"]),
                         "application/octet-stream");
}

void Routes::StoreStatistics(const httplib::Request&, Form& form, httplib::Response&) {
    const std::scoped_lock lock(databaseMutex);
    const int64_t row = database.Number(
        "INSERT INTO statistics (device, version, level, events) VALUES (?1, ?2, ?3, trim(?4)) RETURNING id",
        {form["udid"], form["ver"], form["lev"], form["events"]});
    // After row 20,001 this deletes the ids up to 1 and leaves 20,000. Before that the bound is 0
    // or less and nothing is deleted.
    database.Run("DELETE FROM statistics WHERE id <= ?1", {row - ReportsKept});
}

void Routes::OfferLog(const httplib::Request& request, Form&, httplib::Response& response) {
    // Uses the host name by which the client has reached this server, since the listening address
    // may differ from it.
    const std::string upload = fmt::format("https://{}/syslog/upload", request.get_header_value("Host"));
    response.set_content(options.collectsLogs ? upload : "Stop", "text/plain");
}

void Routes::StoreLogLine(const httplib::Request&, Form& form, httplib::Response& response) {
    // This route exists even if logs aren't collected, so the option is checked here too.
    if (!options.collectsLogs) return response.set_content("Stop", "text/plain");
    const std::scoped_lock lock(databaseMutex);
    const int64_t row = database.Number("INSERT INTO log (device, version, line) VALUES (?1, ?2, ?3) RETURNING id",
                                        {form["udid"], form["version"], form["data"]});
    database.Run("DELETE FROM log WHERE id <= ?1", {row - ReportsKept});
}

void Routes::SendPromotion(const httplib::Request&, Form&, httplib::Response& response) {
    std::ostringstream text;
    text << std::ifstream(options.dataFolder / "promotion/art3.json").rdbuf();
    // Inserting from a missing or empty file sets the stream's fail state, which selects the empty
    // object. The file is read for each request, so changes need no restart.
    response.set_content(text ? text.str() : "{}", "application/json");
}

}  // namespace Server
