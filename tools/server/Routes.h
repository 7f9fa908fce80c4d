#pragma once

#include <httplib.h>

#include <mutex>

#include "Database.h"
#include "Settings.h"

namespace Server {

struct Options {
    std::filesystem::path dataFolder;
    std::string host = "127.0.0.1";
    int port = -1;  // -1: the port in the settings; 0: any free one
    bool collectsLogs = false, hasTechnicalWorks = false, stopsWithParent = false;
};

/// The web addresses that the server answers. Requests arrive on several threads.
class Routes {
public:
    /// Adds the routes to `server`, which must stop before this object is destroyed.
    Routes(httplib::Server& server, Options givenOptions, Settings givenSettings);

private:
    using Form = std::map<std::string, std::string>;
    using FormHandler = void (Routes::*)(const httplib::Request&, Form&, httplib::Response&);

    void AddForm(httplib::Server& server, const char* pattern, size_t mostBytes, FormHandler handler);
    void AnswerService(const httplib::Request& request, Form& form, httplib::Response& response);
    void StoreStatistics(const httplib::Request& request, Form& form, httplib::Response& response);
    void OfferLog(const httplib::Request& request, Form& form, httplib::Response& response);
    void StoreLogLine(const httplib::Request& request, Form& form, httplib::Response& response);
    void SendPromotion(const httplib::Request& request, Form& form, httplib::Response& response);

    const Options options;
    const Settings settings;
    std::mutex databaseMutex;
    Database database;
};

}  // namespace Server
