#include "screens/profile/ProfileReport.h"

#include "game/foundation/util/EmailAddress.h"
#include "game/foundation/web/ContentCalls.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"

std::vector<ReportCategory> ReportCategory::Of(const UserProfileViewOptions& options) {
    if (options.DSAReportingEnabled)
        return {{1, "profile_report_dsa_1", true, true},   {2, "profile_report_dsa_2", true, true},
                {3, "profile_report_dsa_3", true, true},   {4, "profile_report_dsa_4", true, true},
                {5, "profile_report_dsa_5", true, true},   {6, "profile_report_dsa_6", true, true},
                {7, "profile_report_dsa_7", true, true},   {8, "profile_report_dsa_8", true, true},
                {9, "profile_report_dsa_9", true, false},  {10, "profile_report_dsa_10", true, true},
                {11, "profile_report_dsa_11", true, true}, {12, "profile_report_dsa_12", true, true},
                {0, "profile_report_dsa_0", true, true},   {4, "profile_report_cheating_together"},
                {8, "profile_report_chip_transfer"}};
    std::vector<ReportCategory> categories{{1, "profile_report_inappropriate_pic"},
                                           {2, "profile_report_inappropriate_name"}};
    if (options.FullReportingEnabled)
        categories.insert(categories.end(), {{0, "profile_report_inappropriate_expression"},
                                             {3, "profile_report_cheating"},
                                             {4, "profile_report_cheating_together"},
                                             {6, "profile_report_swindle"},
                                             {8, "profile_report_chip_transfer"},
                                             {9, "profile_report_political_speech"},
                                             {5, "profile_report_multiple_account"},
                                             {7, "profile_report_other"}});
    return categories;
}

// A single category that needs no address makes it optional for the whole report.
bool ReportLetter::NeedsEmail() const {
    return std::ranges::any_of(Categories, &ReportCategory::IsDsa)
           && std::ranges::none_of(Categories,
                                   [](const ReportCategory& each) { return each.IsDsa && !each.IsEmailMandatory; });
}

const char* ReportLetter::Fault() const {
    constexpr int32_t other = 0;
    const bool needsWords =
        std::ranges::any_of(Categories, [](const ReportCategory& each) { return each.IsDsa && each.Id == other; });
    if (needsWords && Text.trimmed().isEmpty())
        return "profile_report_dsa_empty_message";
    return NeedsEmail() && !ValidateEmail(Email) ? "profile_report_dsa_invalid_mail" : nullptr;
}

Task<bool> ReportService::Send(ReportLetter letter, QString userId, QString chatLogs, QString messageId) {
    std::erase_if(letter.Categories, [this](const ReportCategory& each) {
        return std::ranges::find(_accepted, each.Text) != _accepted.end();
    });
    std::vector<Task<bool>> reports;
    if (std::ranges::any_of(letter.Categories, &ReportCategory::IsDsa))
        reports.push_back(SendDsa(letter, messageId));
    for (const ReportCategory& category : letter.Categories) {
        if (!category.IsDsa)
            reports.push_back(SendRegular(letter, category, userId, chatLogs));
    }
    bool areAccepted = true;
    for (const Task<bool>& report : reports)
        areAccepted &= co_await report;
    if (areAccepted)
        _accepted.clear();
    co_return areAccepted;
}

Task<bool> ReportService::SendDsa(ReportLetter letter, QString messageId) {
    std::erase_if(letter.Categories, [](const ReportCategory& each) { return !each.IsDsa; });
    QStringList ids;
    for (const ReportCategory& category : letter.Categories)
        ids += QString::number(category.Id);
    const auto answer =
        co_await _client.web.Ask<ReportDsaResponse>(WebCalls::ReportDsa, {{"user_complaint", letter.Text},
                                                                          {"category_ids", ids.join(',')},
                                                                          {"email", letter.Email},
                                                                          {"report_type", "chat"},
                                                                          {"data", messageId}});
    if (!answer || !answer->success)
        co_return false;
    std::ranges::transform(letter.Categories, std::back_inserter(_accepted), &ReportCategory::Text);
    co_return true;
}

Task<bool> ReportService::SendRegular(ReportLetter letter, ReportCategory category, QString userId, QString chatLogs) {
    const auto answer =
        co_await _client.web.Ask<ReportUserResponse>(WebCalls::ReportUser, {{"myUserId", _client.user.UserId},
                                                                            {"categoryId", category.Id},
                                                                            {"userId", userId},
                                                                            {"messageTxt", letter.Text},
                                                                            {"chatStr", chatLogs}});
    if (!answer || !answer->Success())
        co_return false;
    _accepted.push_back(category.Text);
    co_return true;
}
