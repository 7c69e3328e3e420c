#pragma once

#include "standin/web/HttpServer.h"

#include <optional>

// The maker's pages for a browser: a line of text each, in the language that is asked for. Nothing happens there.
struct SitePages {
    static std::optional<HttpResponse> Answer(const HttpRequest& request); // nothing for what is no page
};
