#include "game/player/GdprService.h"
#include "game/foundation/localization/Localization.h"
#include "standin/Standin.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(GdprService, OpensThePagesOfThePlayer) {
    FrameClock clock;
    Standin standin{{}};
    WebClient client;
    GdprService service(client, standin.servers);
    const auto urlOf = [](const Task<QString>& task) {
        Play(500ms);
        return ResultOf(task);
    };

    const QString host = standin.web.server.Url();
    WebLoginResponse login;
    login.corvane = {1, 77, host + "/support/", host + "/privacy/", host + "/pin/", "x"};
    login.gdpr.popup_url = "https://popup/%2F";
    service.OnWebLogin(login);
    EXPECT_TRUE(urlOf(service.GetGdprStatusRedirectUrl()).isEmpty()) << "the player may log in";
    EXPECT_TRUE(standin.web.asked.empty());

    EXPECT_EQ(urlOf(service.GetAccountDeleteUrl()),
              host + "/privacy/app/1/player/77/request/delete?playerPin=1234&locale="
                  + LanguagesExtension::GetLanguageCode(Localization::DeviceLanguage()));
    EXPECT_EQ(urlOf(service.GetCcpaUrl()), host + "/privacy/app/1/player/77/ccpa?playerPin=1234");
    const QString language = "&language=" + LanguagesExtension::GetLanguageCode(Localization::DeviceLanguage());
    const QString ofPlayer = "client=engine&xid=77&pin=1234&appId=1&gdprBaseUrl=" + host + "/privacy/";
    EXPECT_EQ(urlOf(service.GetDataRequestUrl()),
              "https://popup/%2FdataRequest_web.html?" + ofPlayer + "&csUrl=" + host + "/support/" + language);
    EXPECT_EQ(urlOf(service.GetAccountDeletedUrl()), "https://popup/%2FaccountDeleted_web.html?" + ofPlayer + language);
    EXPECT_EQ(service.GetSuspendRequestUrl(),
              "https://popup/%2Fsuspended_web.html?client=engine&xid=77&csUrl=" + host + "/support/" + language);
    EXPECT_EQ(standin.web.asked.size(), 1) << "one PIN for the whole session";

    login.gdpr.current_status = 2;
    service.OnWebLogin(login);
    EXPECT_TRUE(urlOf(service.GetGdprStatusRedirectUrl())
                    .startsWith("https://popup/%2Fsuspended_web.html?client=engine&xid=77&"));
    login.gdpr.current_status = 1;
    service.OnWebLogin(login);
    EXPECT_TRUE(urlOf(service.GetGdprStatusRedirectUrl()).contains("&pin=1234&"));

    service.OnWebLogin(login);
    const Task<QString> late = service.GetDataRequestUrl();
    login.corvane.xid = 78;
    service.OnWebLogin(login);
    EXPECT_TRUE(urlOf(late).isEmpty()) << "the PIN of one player opens no page of another";

    standin.web.server.isRefusing = true;
    service.OnWebLogin(login);
    EXPECT_TRUE(urlOf(service.GetDataRequestUrl()).isEmpty());
}
