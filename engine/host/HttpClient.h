#pragma once

#include <functional>
#include <list>
#include <string>
#include <thread>

namespace engine {

struct HttpResponse {
    std::string tag; // as given with the request
    long code = 0;   // 0 when no answer came
    std::string body;
};

// Fetches web pages and pictures while the game goes on. Handlers are called on the main thread;
// what is still under way when the stage goes is given up.
class HttpClient {
public:
    // The proxy that curl is to use for an address: none where this machine itself answers, else the system's (null).
    static const char* proxyFor(const std::string& url);

    using Handler = std::function<void(const HttpResponse&)>;

    HttpClient();
    ~HttpClient();

    void get(const std::string& url, const std::string& tag, Handler handler);

private:
    // Handlers stay here: what they hold belongs to the main thread.
    struct Request {
        Handler handler;
        std::jthread worker;
    };
    void finish(Request& request, const HttpResponse& response);

    std::list<Request> requests_;
};

} // namespace engine
