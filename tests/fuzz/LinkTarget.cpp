#include "fuzz/FuzzTarget.h"
#include "game/foundation/DeepLink.h"

#include <stdexcept>

FUZZ_TARGET(Link, "halvard-pellora://gift_by_link?eventId=7&token=s3cret", "halvard-pellora://pepsi?code=ABCD",
            "halvard-pellora://local_link?navigate=social&password=1234",
            "https://example.com/deeplink/local_link?navigate=risky#top",
            "https://example.com/?ref=evnt&token=%C3%BC=1") {
    const QString url = QString::fromUtf8(input);
    const auto link = DeepLink::Of(url);
    if (!link)
        return;
    const auto logged = DeepLink::Of(DeepLink::Loggable(url));
    for (const char* name : {"token", "code", "password"}) {
        const auto secret = link->Parameters.find(name);
        if (secret != link->Parameters.end() && logged && logged->Parameters.at(name) != "***")
            throw std::logic_error("the log tells a secret");
    }
    link->LoggableParameters();
}
