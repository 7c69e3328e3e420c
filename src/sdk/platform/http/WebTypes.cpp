#include "sdk/platform/http/WebTypes.h"

HtmlStatus HtmlStatusUtils::ToHtmlStatus(int code) {
    static constexpr auto names = EnumNames(HtmlStatus());
    return std::ranges::find(names, code, &EnumName::value) == names.end() ? HtmlStatus::Undefined
                                                                           : static_cast<HtmlStatus>(code);
}

HtmlStatusCategory HtmlStatusUtils::ToHtmlStatusCategory(int code) {
    const int hundreds = code / 100 * 100;
    if (code == 0 || (hundreds >= 100 && hundreds <= 500))
        return static_cast<HtmlStatusCategory>(hundreds);
    return HtmlStatusCategory::Undefined;
}

bool HtmlStatusUtils::IsRetryable(int code) { return code >= 502 && code <= 504; }

QString WebResponse::GetHeader(const QString& name) const {
    const auto found = Headers.find(name);
    return found == Headers.end() ? QString() : found->second;
}
