#include "sdk/platform/service/ServiceClient.h"
#include "sdk/core/logging/Config.h"
#include "sdk/platform/http/WebTraffic.h"
#include "sdk/platform/network/NetStatus.h"
#include "sdk/platform/service/CorvaneServiceResponse.h"
#include "sdk/platform/service/PbrError.h"
#include "sdk/platform/service/QemDependencyServicesCommon.h"
#include "sdk/platform/service/ServiceClientDecorator.h"
#include "sdk/platform/service/ServiceClientJwt.h"
#include "sdk/platform/service/ServicesPreconditions.h"
#include "support/Frames.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

namespace {

const QDateTime tomorrow = QDateTime::fromSecsSinceEpoch(1'800'000'000, Qt::UTC);

std::shared_ptr<ServiceSession> PlayerSession(const QString& token) {
    auto session = std::make_shared<ServiceSession>(Xid(42), Snid::Anonymous, Snuid("7"));
    if (!token.isEmpty())
        session->SetToken(token, tomorrow);
    return session;
}

struct Service {
    FrameClock clock;
    QByteArray answer = HttpAnswer(200, R"({"ok":true})", "Content-Type: application/json\r\n");
    RawServer server{[this](const QByteArray&) { return answer; }};
    WebClient web;
    ServiceClient client{web,
                         ServicesSettings::For("app", {{{CorvaneServicesEnvironment::Production, server.Url("/api/")}},
                                                       server.Url("/external/")}),
                         ClientId::AndroidPhone};
    int expired = 0;
    Lifetime lifetime;

    Service() {
        client.SessionExpired.Subscribe(lifetime, [this] { ++expired; });
    }

    ServiceClientResult<QString> Ask(const ServiceRequest& request) {
        const auto result = client.RequestString(request);
        Frame();
        return ResultOf(result);
    }
    QByteArray Request() { return server.requests.takeLast(); }
};

bool HasHeader(const QByteArray& request, const QByteArray& line) {
    return request.left(request.indexOf("\r\n\r\n")).toLower().split('\n').contains(line.toLower() + '\r');
}

class Pages : public Dresk::AppenderBase {
public:
    void WriteMessage(const Dresk::Line& line) override { text += line.Message + '\n'; }
    QString text;
};

} // namespace

TEST(ServiceClient, SpeaksForThePlayerOrTheApplication) {
    Service platform;
    WebHeaders headers{{"app-id", "other"}, {"client-id", "other"}, {"mine", "kept"}};
    platform.client.SetXtAppLoadId(5);
    platform.client.SetSession(PlayerSession(""));
    platform.Ask({.Uri = "/a", .Headers = headers});
    QByteArray request = platform.Request();
    EXPECT_TRUE(request.startsWith("GET /api/a HTTP")) << request.toStdString();
    EXPECT_TRUE(HasHeader(request, "app-id: app") && HasHeader(request, "client-id: 3")
                && HasHeader(request, "mine: kept") && HasHeader(request, "Xt-App-Load-Id: 5"));
    EXPECT_FALSE(request.toLower().contains("authorization") || request.toLower().contains("network-id"));

    platform.client.Session()->SetToken("secret", tomorrow);
    platform.Ask({.Uri = "a"});
    request = platform.Request();
    EXPECT_TRUE(HasHeader(request, "Authorization: token secret") && HasHeader(request, "network-id: 24"));

    platform.client.SimpleRequestString({.Uri = "a", .Headers = headers});
    Frame();
    request = platform.Request();
    EXPECT_TRUE(HasHeader(request, "app-id: other") && HasHeader(request, "client-id: 3"));
    EXPECT_FALSE(request.contains("secret"));

    platform.client.SetInternalAuth();
    platform.Ask({.Uri = "a"});
    request = platform.Request();
    EXPECT_TRUE(HasHeader(request, "auth-type: app"));
    EXPECT_FALSE(request.contains("secret"));
}

TEST(ServiceClient, PacksWhatGetsSmaller) {
    Service platform;
    const auto send = [&](WebMethod method, const QByteArray& json) {
        platform.Ask({"a", method, json});
        return platform.Request();
    };
    EXPECT_TRUE(send(WebMethod::Post, QByteArray(511, '1')).endsWith("\r\n\r\n" + QByteArray(511, '1')));
    const QByteArray packed = send(WebMethod::Post, QByteArray(512, '1'));
    EXPECT_TRUE(HasHeader(packed, "Content-Encoding: gzip") && HasHeader(packed, "Content-Type: application/json"));
    EXPECT_TRUE(packed.contains("\r\n\r\n\x1f\x8b"));
    EXPECT_LT(packed.size(), 512);
    const QByteArray get = send(WebMethod::Get, QByteArray(600, '1'));
    EXPECT_TRUE(get.endsWith("\r\n\r\n"));
    EXPECT_FALSE(get.toLower().contains("content-"));
}

TEST(ServiceClient, TellsHowACallEnded) {
    struct Case {
        QByteArray answer;
        TransportError error;
        bool isRetryable;
        bool isNetwork;
    };
    Service platform;
    for (const Case& each : {Case{HttpAnswer(200, "[]"), TransportError::CouldNotDeserializeResponse, false, false},
                             Case{HttpAnswer(200), TransportError::InternalError, false, false},
                             Case{HttpAnswer(404, "no"), TransportError::InternalError, false, false},
                             Case{HttpAnswer(503), TransportError::InternalError, true, false},
                             Case{{}, TransportError::InternalError, true, true}}) {
        platform.answer = each.answer;
        const auto task = platform.client.RequestJson({"a"});
        Frame();
        const auto result = ResultOf(task);
        EXPECT_EQ(result.Error(), each.error) << each.answer.toStdString();
        EXPECT_EQ(result.IsRetryable, each.isRetryable);
        EXPECT_EQ(result.IsNetworkConnectionProblemOrInternetIsUnreachable(), each.isNetwork);
    }
    platform.answer = "HTTP/1.1 200 X\r\nContent-Length: 10\r\n\r\nhalf";
    const auto task = platform.client.RequestString({"a"});
    WebTraffic::Hold();
    Frame(10s);
    WebTraffic::Release();
    EXPECT_EQ(ResultOf(task).Error(), TransportError::Timeout);
    EXPECT_TRUE(ResultOf(task).IsRetryable);
    EXPECT_EQ(platform.Ask({}).Error(), TransportError::PreconditionFailed);
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST(ServiceClient, TellsOnceThatASessionExpired) {
    Service platform;
    const auto refuse = [](int status, const QByteArray& category, const QByteArray& message = {}) {
        return HttpAnswer(status, "{}", "ERROR-CATEGORY: " + category + "\r\nERROR-MESSAGE: " + message + "\r\n");
    };
    platform.client.SetSession(PlayerSession("old"));
    for (const QByteArray& harmless :
         {refuse(401, "pbr.auth.expired"), refuse(403, "pbr.overloaded"), refuse(403, "pbr.auth.exception", "other")}) {
        platform.answer = harmless;
        platform.Ask({"a"});
        EXPECT_EQ(platform.expired, 0);
    }
    platform.answer = refuse(403, "PBR.Auth.Expired");
    platform.Ask({"a"});
    platform.Ask({"a"});
    EXPECT_EQ(platform.expired, 1);
    EXPECT_TRUE(platform.client.HasUserAuth());

    platform.answer = refuse(403, "pbr.auth.exception", "QIS.account.accountnotfound");
    platform.client.RequestString({"a"}); // in the name of the old one
    const auto replaced = platform.client.Session();
    platform.client.SetSession(PlayerSession("new"));
    Frame();
    EXPECT_EQ(platform.expired, 1);
    platform.Ask({"a"});
    EXPECT_EQ(platform.expired, 2);
    replaced->SetToken("again", tomorrow);
    platform.Ask({"a"});
    EXPECT_EQ(platform.expired, 2) << "a replaced session makes nobody ready";
}

TEST(PbrError, IsKnownByTheWordsOfThePlatform) {
    const std::map<PbrError, QStringList> errors{
        {PbrError::AppConfigError,
         {"auth.appNotFound", "auth.appMisconfigured", "auth.appNotVerified", "auth.networkAppIdNotFound",
          "auth.networkAppIdNotMapped", "auth.unavailable", "auth.externalAppAuthDisabled",
          "auth.multipleNetworkAppIdsNotSupported", "auth.missingNetworkInfo"}},
        {PbrError::AuthError,
         {"auth.userUnknown", "auth.signatureInvalid", "auth.refreshTokenNotFound", "auth.networkNotSupported",
          "auth.complianceAuthDisabled"}},
        {PbrError::AuthExpired, {"auth.expired"}},
        {PbrError::AuthInvalidated, {"auth.invalidated"}},
        {PbrError::AuthException, {"auth.exception"}},
        {PbrError::InvalidAuthCode, {"auth.authCodeNotFound", "auth.authCodeInvalid"}},
        {PbrError::JwtConfigError, {"auth.jwkNotFound", "auth.jwkProviderInvalidResponse"}},
        {PbrError::Malformed,
         {"request.malformed", "requestDecodingException", "decompression.exception", "response.malformed",
          "malformedPath", "auth.malformedAuth"}},
        {PbrError::NetworkTokenInvalid, {"auth.networkTokenInvalid"}},
        {PbrError::ServiceUnavailable, {"upstream.unavailable", "overloaded"}},
        {PbrError::Timeout, {"cancelled", "timeout"}},
        {PbrError::Undefined, {"something new"}}};
    for (const auto& [error, words] : errors) {
        for (const QString& word : words)
            EXPECT_EQ(PbrErrorUtils::GetPbrError(WebResponse{.Headers = {{"ERROR-CATEGORY", "pbr." + word}}}), error)
                << word.toStdString();
        EXPECT_EQ(PbrErrorUtils::IsRetryable(error),
                  error == PbrError::ServiceUnavailable || error == PbrError::Timeout)
            << NameOf(error).toStdString();
    }
    EXPECT_EQ(PbrErrorUtils::GetPbrError(WebResponse()), PbrError::None);
}

TEST(ServiceClient, WaitsForAToken) {
    Service platform;
    int ready = 0;
    platform.client.Ready.Subscribe(platform.lifetime, [&] { ++ready; });
    const auto first = platform.client.WaitForReady();
    platform.client.SetSession(PlayerSession(""));
    EXPECT_FALSE(first.HasEnded());
    platform.client.Session()->SetToken("late", tomorrow);
    EXPECT_TRUE(first.HasEnded());
    EXPECT_EQ(ready, 1);
    platform.client.SetSession(nullptr);
    EXPECT_FALSE(platform.client.HasUserAuth());
    platform.client.SetSession(PlayerSession(""));
    const auto second = platform.client.WaitForReady();
    EXPECT_FALSE(second.HasEnded());
    platform.client.SetSession(PlayerSession("next"));
    EXPECT_TRUE(second.HasEnded());
    EXPECT_EQ(ready, 2);
}

TEST(ServiceClient, LogsNoSecret) {
    Service platform;
    const auto pages = std::make_shared<Pages>();
    Dresk::Config::RegisterAppender("pages", pages);
    const Undo rule = Dresk::Config::AddRule({.Level = LogLevel::Trace, .Appenders = {"pages"}});
    platform.answer = HttpAnswer(200, R"([{"deep":{"token":"hidden-1","name":"Gul"}}])",
                                 "Content-Type: application/json\r\nSet-Cookie: hidden-2\r\n");
    platform.client.SetSession(PlayerSession("hidden-3"));
    platform.Ask({"a", WebMethod::Post, R"({"list":[{"secret":{"x":"hidden-4"}}],"level":7})"});
    platform.client.SetSessionFromJwt("JWT.hidden-5.hidden-6");
    Dresk::Config::UnRegisterAppender("pages");
    EXPECT_FALSE(pages->text.contains("hidden")) << pages->text.toStdString();
    EXPECT_TRUE(pages->text.contains("Gul") && pages->text.contains(R"("level":7)"));
    TakeLog();
}

TEST(ServiceClient, TakesATokenThatTheMakerGaveElsewhere) {
    Service platform;
    JwtLoginProvider provider(platform.client);
    int expired = 0;
    provider.SessionExpired.Subscribe(platform.lifetime, [&] { ++expired; });
    const auto jwt = [](const QByteArray& payload) {
        return "JWT.head." + QString::fromLatin1(payload.toBase64(QByteArray::Base64UrlEncoding)) + ".signature";
    };
    const auto logIn = [&](const QString& token, const QByteArray& answer) {
        platform.answer = answer;
        const auto result = provider.LoginWithJwt(token);
        Frame();
        TakeLog();
        return ResultOf(result);
    };
    const QString good = jwt(R"({"exp":1800000000,"name":"??>>"})"); // with "-" or "_" in it
    const QByteArray player = HttpAnswer(200, R"({"playerId":42})");
    for (const QString& bad : {QString(), QString("JWT."), QString("x"), jwt("{}"), jwt(R"({"exp":"1"})"), jwt("[")})
        EXPECT_EQ(logIn(bad, player).Error(), ServiceClientJwtError::Invalid) << bad.toStdString();
    for (const char* id : {"0", "-5", "null"})
        EXPECT_EQ(logIn(good, HttpAnswer(200, QByteArray(R"({"playerId":)") + id + '}')).Info().Message(),
                  "Invalid Player ID");
    EXPECT_EQ(logIn(good, HttpAnswer(400, "{}", "Error-Message: banned\r\n")).Info().Message(), "banned");
    EXPECT_FALSE(platform.client.HasUserAuth());

    EXPECT_TRUE(logIn(good, player).IsSuccessful());
    EXPECT_TRUE(platform.Request().startsWith("GET /external/session "));
    EXPECT_EQ(platform.client.Session()->Token(), good);
    EXPECT_EQ(platform.client.Session()->Expires(), tomorrow);
    EXPECT_EQ(platform.client.Session()->PlayerId(), Pid(42));
    platform.answer = HttpAnswer(403, "{}", "ERROR-CATEGORY: pbr.auth.invalidated\r\n");
    platform.Ask({"a"});
    EXPECT_EQ(expired, 1);
    provider.Logout();
    EXPECT_FALSE(platform.client.HasUserAuth());
}

TEST(ServiceClientDecorator, BringsItsOwnSettings) {
    Service platform;
    ServicesSettings settings = platform.client.Settings();
    settings.CorvaneAppId = "decorated";
    // The client stands on the stack: nobody deletes it.
    ServiceClientDecorator decorator(std::shared_ptr<ServiceClientBase>(&platform.client, [](auto*) {}), settings);
    decorator.RequestString({"a"});
    Frame();
    EXPECT_TRUE(HasHeader(platform.Request(), "app-id: decorated"));
    decorator.SetSession(PlayerSession("x"));
    EXPECT_TRUE(decorator.HasUserAuth() && decorator.WaitForReady().HasEnded());
}

TEST(ServiceSession, TakesNoImpossibleIdentity) {
    EXPECT_EQ(Xid(-5), Xid());
    EXPECT_EQ(Xid("abc"), Xid());
    EXPECT_EQ(Xid("42").ToString(), "42");
    EXPECT_EQ(Snuid("0").ToString(), "not set");
    EXPECT_EQ(Snuid("12").ToString(), "12");
    ServiceSession session(Xid(), Snid::Line, Snuid("12"));
    EXPECT_EQ(session.Snuid(), Snuid());
    int changes = 0;
    const Lifetime lifetime;
    session.PidChanged.Subscribe(lifetime, [&] { ++changes; });
    session.SetPlayerId(Pid(7));
    session.SetPlayerId(Pid(7));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(TakeLog().filter("Precondition Failed!").size(), 4);
}

TEST(ServicesPreconditions, SayWhoMaySpeak) {
    Service platform;
    const ServiceClientBase* client = &platform.client;
    const std::optional<Pid> nobody;
    const std::optional<Pid> player = Pid(7);
    EXPECT_FALSE(ServicesPreconditions::HasUserOrInternalAuth(nullptr));
    EXPECT_FALSE(ServicesPreconditions::HasUserOrInternalAuth(client, nobody));
    platform.client.SetSession(PlayerSession("x"));
    EXPECT_TRUE(ServicesPreconditions::HasUserAuth(client));
    EXPECT_TRUE(ServicesPreconditions::HasUserOrInternalAuth(client, nobody));
    EXPECT_FALSE(ServicesPreconditions::HasUserOrInternalAuth(client, player));
    platform.client.SetInternalAuth();
    EXPECT_TRUE(ServicesPreconditions::HasInternalAuth(client));
    EXPECT_FALSE(ServicesPreconditions::HasUserAuth(client));
    EXPECT_FALSE(ServicesPreconditions::HasUserOrInternalAuth(client, nobody));
    EXPECT_TRUE(ServicesPreconditions::HasUserOrInternalAuth(client, player));
    EXPECT_EQ(TakeLog().size(), 5);
}

TEST(CorvaneServiceResponse, HasTheDataOfItsOutcome) {
    JsonObject answer{{"success", true}, {"http_code", 201}, {"data", "fine"}, {"error_data", "bad"}};
    EXPECT_EQ(CorvaneServiceResponse::Of(answer).Data, JsonValue("fine"));
    answer["http_code"] = 404;
    EXPECT_EQ(CorvaneServiceResponse::Of(answer).Data, JsonValue("bad"));
    EXPECT_FALSE(CorvaneServiceResponse::Of({}).IsSuccessful());
}

TEST(QemDependencyServicesCommon, BuildsTheClientForAnEnvironment) {
    const FrameClock clock;
    Qem::Builder builder({.AppId = "app", .AppVersion = "1"});
    builder.Register<QemDependencyServicesCommon>();
    builder.Set(std::make_shared<CorvaneServicesEnvironment>(CorvaneServicesEnvironment::Staging));
    builder.Set(
        std::make_shared<ServicesUrls>(ServicesUrls{{{CorvaneServicesEnvironment::Staging, "https://s/"}}, {}}));
    const auto qem = builder.Build();
    EXPECT_EQ(qem->Get<ServiceClientBase>()->Settings().CorvaneServiceUrl, "https://s/");
    EXPECT_EQ(qem->Get<ServiceClientBase>()->Settings().CorvaneAppId, "app");
    EXPECT_TRUE(qem->Get<NetStatusBase>()->WaitForFirstCheck().HasEnded());
}
