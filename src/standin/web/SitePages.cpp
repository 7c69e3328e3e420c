#include "standin/web/SitePages.h"

#include "game/foundation/localization/Localization.h"
#include "sdk/core/storage/DataFolder.h"

#include <QRegularExpression>

namespace {

struct Page {
    const char* path;
    const char* turkish;
    const char* english;
};

// All accounts lie on this computer, so whoever plays here has them in hand.
constexpr std::array pages{
    Page{"^popup/dataRequest", "Bütün verilerin bu bilgisayarda, şu klasörde duruyor: {folder}",
         "All your data is on this computer, in this folder: {folder}"},
    Page{"^popup/accountDeleted", "Bu hesap silindi.", "This account has been deleted."},
    Page{"^popup/suspended", "Bu hesap silinmek üzere.", "This account is about to be deleted."},
    Page{"^privacy/.*/request/delete$",
         "Hesabın yalnızca bu bilgisayarda duruyor. Silmek için oyunu kapat ve şu klasörü sil: {folder}\n"
         "Bu bilgisayarda oynayan herkesin hesabı da onunla silinir.",
         "Your account is only on this computer. To delete it, close the game and delete this folder: {folder}\n"
         "The accounts of all who play on this computer go with it."},
    Page{"^privacy/.*/ccpa$",
         "Burada seçilecek bir şey yok: verilerin bu bilgisayardan çıkmıyor. Durduğu klasör: {folder}",
         "There is nothing to choose here: your data does not leave this computer. It is in this folder: {folder}"},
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
    const QStringList path = request.path.split('/');
    return path.contains("tr") || (!path.contains("en") && Localization::DeviceLanguage() == Languages::Turkish);
}

} // namespace

std::optional<HttpResponse> SitePages::Answer(const HttpRequest& request) {
    const auto page = std::ranges::find_if(
        pages, [&](const Page& each) { return QRegularExpression(each.path).match(request.path).hasMatch(); });
    if (request.method != "GET" || page == pages.end())
        return std::nullopt;
    QString text = IsTurkish(request) ? page->turkish : page->english;
    text.replace("{folder}", DataFolder());
    return HttpResponse{200, text.toUtf8(), "text/plain; charset=utf-8"};
}
