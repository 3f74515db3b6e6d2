/*
 * Checks JSON values, requests, sessions and a module defined by the test itself, using the
 * fixture's communicator and settings. Replies carry back what was sent, so each expected text
 * follows from the query. Callbacks append short texts to a list called lines, and passTime()
 * gives pending work its turn before that list is compared in order. A JSONObject is a handle to a
 * shared value, which the module relies on when it fills in a query that it receives by value.
 */
#include "adsystem/Module.h"
#include "tests/adsystem/AdSystemForTests.h"

namespace {

TEST_F(AdSystemTest, jsonValuesKeepTheirKind) {
    using E = JSONObject::EType;
    // GetInt32(), GetLength() and GetBool() answer 0 or false for a kind they don't fit. The
    // string "42" therefore has the number 0 until ToNumber() turns it into a number, whose text
    // is then "42.0". 2.5 is cut to 2, and "abc" becomes the number 0, not null.
    const struct { JSONObject value; E type; int number, length; bool flag; std::string text; } cases[] = {
        {JSONObject(), E::Null, 0, 0, false, "null"},
        {JSONObject(static_cast<jobject>(nullptr)), E::Null, 0, 0, false, "null"},
        {JSONObject(true), E::True, 0, 0, true, "true"},
        {JSONObject(false), E::False, 0, 0, false, "false"},
        {JSONObject(-3), E::Number, -3, 0, false, "-3"},
        {JSONObject(2.5f), E::Number, 2, 0, false, "2.5"},
        {JSONObject("42"), E::String, 0, 0, false, "42"},
        {JSONObject("42").ToNumber(), E::Number, 42, 0, false, "42.0"},
        {JSONObject("abc").ToNumber(), E::Number, 0, 0, false, "0"},
        {JSONObject::Parse(" [1, 2]"), E::Array, 0, 2, false, "[1,2]"},
        {JSONObject::Parse("{\"a\": null}"), E::Object, 0, 1, false, "{\"a\":null}"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(c.value.GetType(), c.type);
        EXPECT_EQ(c.value.IsNull(), c.type == E::Null);
        EXPECT_EQ(c.value.GetInt32(), c.number);
        EXPECT_EQ(c.value.GetLength(), c.length);
        EXPECT_EQ(c.value.GetBool(), c.flag);
        EXPECT_EQ(c.value.GetString(), c.text);
    }
    // Parse() wants an array or object at the top, so a bare 5 gives null just as broken or empty
    // text does.
    for (const char* text : {"5", "[1,", "", "{\"a\"}"}) EXPECT_TRUE(JSONObject::Parse(text).IsNull()) << text;
    // One for each of the four texts in the loop above; the two have to change together.
    errorsBefore += 4;
}

TEST_F(AdSystemTest, jsonCopiesAndChildrenAreTheSameValue) {
    const double doubles[] = {1, 2.5};
    const char* const keys[] = {"list", "name"};
    const JSONObject values[] = {JSONObject(doubles, 2), JSONObject("M\u00FChle \U0001F600")};
    JSONObject object(keys, values, 2);
    // Copying the handle does not copy the value: what is added or removed through object from
    // here on shows in copy.
    const JSONObject copy = object;
    object["list"].AddChild(7);
    object.AddChild(7); // is no array
    object.AddChild("more", true);
    EXPECT_THAT(copy.ToString(), testing::HasSubstr("\"list\":[1,2.5,7]"));
    // The list has indexes 0 to 2 by now. An index past the end or an unknown key gives null, and
    // null can be indexed again.
    EXPECT_TRUE(copy["list"][3].IsNull());
    EXPECT_TRUE(copy["nothing"]["at all"].IsNull());

    std::vector<std::string> visited;
    // Each child is removed while the walk is still going on, and all three must be visited
    // nonetheless, in whatever order.
    copy.ForEach([&](const char* key, const JSONObject& child) {
        visited.push_back(key + std::string("=") + child.GetString());
        object.RemoveChild(key);
    });
    copy.ForEach([&](const JSONObject&) { visited.emplace_back("never"); });
    EXPECT_THAT(visited, testing::UnorderedElementsAre("list=[1,2.5,7]", "name=M\u00FChle \U0001F600", "more=true"));
    EXPECT_EQ(copy.GetLength(), 0);
}

struct RequestLines : Request::Listener, Session::Listener {
    // Released here because the overrides and lines are gone once the base destructors run.
    ~RequestLines() override { Request::Listener::Release(); }

    void OnRequestCanceled() override { lines.push_back("canceled"); }
    // The overload without a code must stay unused: no expected list contains this word.
    void OnRequestFailed(const std::string& message) override { lines.push_back("never"); }
    void OnRequestFailed(const std::string& message, Request::ECode code) override { lines.push_back(message + std::to_string(code)); }
    void OnResponseValidated(const std::string& text) override { lines.push_back(text); }
    // data is read without a check, so a session request that is to succeed or be canceled needs a
    // mark. Only the failing one may pass null.
    void OnSessionUpdated(const std::string& text, void* data) override { lines.push_back(text + *static_cast<const char*>(data)); }
    void OnSessionFailed(const std::string& text, void* data) override { lines.push_back(text + (data ? "?" : "")); }
    void OnSessionCanceled(void* data) override { lines.push_back(std::string("canceled") + *static_cast<const char*>(data)); }

    Lines lines;
};

TEST_F(AdSystemTest, requestsComeBackCheckedOrFail) {
    Connection connection("name", {"https://ads.example", "https://ads2.example"});
    const Request::Data data(JSONObject::Parse("{\"a\":1}"), false);
    EXPECT_EQ(connection.SyncRequest(data), "{\"a\":1}");
    auto response = connection.SyncRequestWithoutValidation(data);
    EXPECT_EQ(connection.Validate(response), "{\"a\":1}");
    // The text no longer fits the rest of the response, which was left as it came, so validation
    // gives an empty string.
    response.first = "{\"a\":2}";
    EXPECT_EQ(connection.Validate(response), "");

    RequestLines heard;
    Request request = connection.StartRequestWithListener(data, &heard);
    passTime(1);
    Request copy = request;
    request.Start();
    // Both handles mean the same request, so canceling the copy ends the run that was started
    // through request.
    copy.Cancel();
    passTime(1);
    set("network", "offline");
    request.Start();
    passTime(1);
    EXPECT_EQ(request.Sync(), "");
    EXPECT_EQ(request.SyncWithoutValidation(), Request::Response());
    // The two synchronous calls fail through their return values and add no line. Emptying the
    // list lets the session checks below start afresh.
    EXPECT_THAT(std::exchange(heard.lines, {}), ElementsAre("{\"a\":1}", "canceled", "No connection1"));

    char marks[] = {'x', 'y'};
    Session session(connection);
    session.SetListener(&heard);
    session.Request(data, nullptr);
    passTime(1);
    set("network", "online");
    session.Request(Request::Data("raw"), &marks[0]);
    passTime(1);
    session.Request(data, &marks[1]);
    // Canceled before any time passes, so the mark y comes back with the cancellation and no reply
    // follows.
    session.Cancel();
    passTime(1);
    EXPECT_THAT(heard.lines, ElementsAre("No connection", "rawx", "canceledy"));

    Request none;
    none.Start();
    EXPECT_FALSE(none.Valid());
    EXPECT_EQ(none.Sync(), "");
}

struct Weather : Module {
    explicit Weather(const Communicator& communicator) : Module(communicator, "weather") {}
    ~Weather() override { Release(); }

    void Start() override { lines.push_back("start"); }
    // query is a copy of the handle, so the child added here reaches the caller's value.
    void BuildRefreshQuery(int, JSONObject query, bool) override { query.AddChild("town", "Tollmere"); }
    void Refresh(int, JSONObject received) override { lines.push_back(received["town"].GetString()); }
    void RefreshFailed(int) override { lines.push_back("failed"); }
    void RefreshFromCache(JSONObject cached, int64_t, int64_t) override { lines.push_back("old " + cached["town"].GetString()); }
    void OnLanguageChanged(const std::string& language) override { lines.push_back(language); }

    Lines lines;
};

TEST_F(AdSystemTest, ownModulesAreDrivenByTheSdk) {
    Weather weather(communicator);
    weather.PostInit();
    communicator.Start();
    passTime(1);
    communicator.SetLanguage("de");
    passTime(1);
    set("network", "offline");
    passTime(10);
    // The change of language brings no second refresh within its second. Once offline, the next
    // refresh fails first and is then answered from the cache with the town received earlier.
    EXPECT_THAT(weather.lines, ElementsAre("start", "Tollmere", "de", "failed", "old Tollmere"));
    EXPECT_TRUE(weather.OpenSession().Valid());
    EXPECT_EQ(weather.GetCommunicator().GetDeviceID(), communicator.GetDeviceID());
}

} // namespace
