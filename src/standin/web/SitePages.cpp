#include "standin/web/SitePages.h"

#include <QRegularExpression>

namespace {

struct Page {
    const char* path;
    const char* turkish;
    const char* english;
};

constexpr std::array pages{
    Page{"^popup/dataRequest", "Burada verilerinin bir kopyasını isteyebilirsin.",
         "Here you can ask for a copy of your data."},
    Page{"^popup/accountDeleted", "Bu hesap silindi.", "This account has been deleted."},
    Page{"^popup/suspended", "Bu hesap silinmek üzere.", "This account is about to be deleted."},
    Page{"^privacy/.*/request/delete$", "Burada hesabını silebilirsin.", "Here you can delete your account."},
    Page{"^privacy/.*/ccpa$", "Burada verilerinin paylaşılıp paylaşılmayacağını seçebilirsin.",
         "Here you can choose whether your data is shared."},
    Page{"^(support|contact)/", "Destek buradan yanıt verir.", "Support answers here."},
    Page{"^legal/(tr|en)$", "Kullanım koşulları burada durur.", "The terms of service stand here."},
    Page{"^privacy/(tr|en)/$", "Gizlilik politikası burada durur.", "The privacy policy stands here."},
    Page{"^(tr|en)/legal/terms-of-service$", "Kullanım koşulları burada durur.", "The terms of service stand here."},
    Page{"^(tr|en)/privacy/policy$", "Gizlilik politikası burada durur.", "The privacy policy stands here."}};

bool IsTurkish(const HttpRequest& request) {
    for (const char* field : {"language", "locale", "lang"}) {
        if (request.fields.contains(field))
            return request.Field(field) == "tr";
    }
    return request.path.split('/').contains("tr");
}

} // namespace

std::optional<HttpResponse> SitePages::Answer(const HttpRequest& request) {
    const auto page = std::ranges::find_if(
        pages, [&](const Page& each) { return QRegularExpression(each.path).match(request.path).hasMatch(); });
    if (request.method != "GET" || page == pages.end())
        return std::nullopt;
    return HttpResponse{200, IsTurkish(request) ? page->turkish : page->english, "text/plain; charset=utf-8"};
}
