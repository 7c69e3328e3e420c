#pragma once

#include "standin/web/HttpServer.h"

// The content server: lists the files of a label, and hands them out.
struct ContentBackend {
    static constexpr auto Path = "content/";

    static HttpResponse Handle(const HttpRequest& request);
    static int AvatarCount(); // "Avatars/1.png" and so on: for players without a picture of their own
};
