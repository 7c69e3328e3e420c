#include "sdk/core/util/TypeName.h"
#include "sdk/telemetry/TelvoAttributionEvents.h"
#include "sdk/telemetry/TelvoDeviceEvents.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"
#include "sdk/telemetry/TrackCalls.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

template <class T> constexpr bool isOptional = false;
template <class T> constexpr bool isOptional<std::optional<T>> = true;
template <class T> constexpr bool isList = false;
template <class T> constexpr bool isList<std::vector<T>> = true;

// Makes reports whose first field is 1, the next 2, and so on, whatever their types are. An enumeration is its last
// member.
class ReportFiller {
public:
    // What the service hears of each.
    template <class... Reports> std::string Told() {
        TrackRecorder track;
        (track.Log(Report<Reports>()), ...);
        return track.TakeLines();
    }

    // The words of all enumerations so far.
    std::string Words() const {
        std::string lines = "\n";
        for (const auto& [name, words] : _enumerations)
            lines += name + ':' + words + '\n';
        return lines;
    }

private:
    struct Field {
        ReportFiller& filler;
        template <class T> operator T() const { return filler.Make<T>(); }
    };

    template <class T> T Report() {
        _place = 0;
        T report = Make<T>();
        if constexpr (requires { report.EncryptFields; })
            report.EncryptFields = {"value", "genus"}; // only some can be enciphered
        return report;
    }

    template <class T> T Make() {
        if constexpr (isOptional<T>)
            return Make<typename T::value_type>();
        else if constexpr (isList<T>)
            return {Make<typename T::value_type>()};
        else if constexpr (std::is_aggregate_v<T>)
            return FieldByField<T>();
        else
            return ValueOf<T>(++_place);
    }

    template <class T, class... Fields> T FieldByField(Fields... fields) {
        if constexpr (requires { T{fields..., Field{*this}}; })
            return FieldByField<T>(fields..., Field{*this});
        else
            return T{fields...};
    }

    template <class T> T ValueOf(int place) {
        if constexpr (TrackEnum<T>) {
            constexpr auto words = TrackWords(T());
            std::string& all = _enumerations[std::string(TypeName<T>())] = "";
            size_t line = 0;
            for (const char* word : words) {
                if (all.size() - line > 60)
                    line = (all += "\n   ").size();
                all += std::string(" ") + word;
            }
            return static_cast<T>(words.size() - 1);
        } else if constexpr (std::is_arithmetic_v<T>) {
            return static_cast<T>(place);
        } else if constexpr (std::is_same_v<T, QDate>) {
            return QDate(2000, 1, place);
        } else if constexpr (std::is_same_v<T, QDateTime>) {
            return TimeUtil::MillisecondsTimestampToDateTime(place);
        } else if constexpr (std::is_same_v<T, JsonObject>) {
            return JsonObject{{"own", place}};
        } else {
            return QString::number(place);
        }
    }

    int _place = 0;
    std::map<std::string, std::string> _enumerations;
};

} // namespace

// "value":"3" is the third field of the report's struct, as text.
TEST(ReportMembers, StandWhereTheServiceLooksForThem) {
    TimeUtil::Override(TimeUtil::TimestampToDateTime(1'700'000'000));
    ReportFiller filler;
    EXPECT_EQ(
        (filler.Told<TelvoClientBuildVersion, TelvoClientMake, TelvoClientMemory, TelvoClientModel,
                     TelvoClientModelVersion, TelvoClientNetworkCarrier, TelvoClientNetworkConnection,
                     TelvoClientOperationMode, TelvoClientOsVersion, TelvoClientPlatform, TelvoColdAppLoadCounter,
                     TelvoColdAppLoadId, TelvoWarmAppLoadId, TelvoWarmAppLoadCounter, TelvoServerLoadId,
                     TelvoPackageVersion, TelvoTimeZone, TelvoDeviceAudio, TelvoDeviceController, TelvoDeviceCpuProfile,
                     TelvoDeviceDisplay, TelvoDeviceGpuDriver, TelvoDeviceGpuProfile, TelvoDeviceGraphicsApi,
                     TelvoDeviceId, TelvoDeviceLocale, TelvoDeviceMemoryCapacityBytes, TelvoDeviceRamProfile,
                     TelvoDeviceStorageProfile, TelvoGoogleAid, TelvoIdfa, TelvoIdfv, TelvoWindowsAid,
                     TelvoTermsOfService, TelvoPlayerActive, TelvoPlayerAuth, TelvoPlayerDemographics, TelvoUserAgent,
                     TelvoComplianceAgeGateError, TelvoComplianceAgeGateProfile, TelvoComplianceAgeGateSubmit,
                     TelvoComplianceAgeGateView, TelvoFriendList, TelvoMessagingNotificationLocal,
                     TelvoMessagingNotificationScheduled, TelvoGameEconomy, TelvoGameEconomyXplay, TelvoGameLocale,
                     TelvoGamePerformance, TelvoGifts, TelvoQemRelease, TelvoPaymentIap, TelvoPerformanceBattery,
                     TelvoPerformanceCpuUtilization, TelvoPerformanceMemoryUtilization, TelvoPerformanceThermal,
                     TelvoAppsflyerInitialization, TelvoAppsflyerDeviceTracking, TelvoAdjustDeviceTracking,
                     TelvoWindowsLat, TelvoIosAdnetworkAttributionRegistration, TelvoIosAppAdCv,
                     TelvoIosAttConsentCapture, TelvoIosAttConsentUpdate>()),
        R"(
count.client_build_version 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_build_version",
   "kingdom":"1"
count.client_make 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_make","kingdom":"1"
count.client_memory 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_memory","kingdom":"1"
count.client_model 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_model","kingdom":"1"
count.client_model_version 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_model_version",
   "kingdom":"1"
count.client_network_carrier 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_network_carrier",
   "kingdom":"1"
count.client_network_connection 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,
   "counter":"client_network_connection","kingdom":"1"
count.client_operation_mode 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,
   "counter":"count.client_operation_mode","kingdom":"1"
count.client_os_version 1.0.2 "appLoadId":3,"clientDeviceTs":1700000000,"counter":"client_os_version",
   "kingdom":"1","phylum":"2"
count.client_platform 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"client_platform","kingdom":"1"
count.cold_app_load_counter 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"cold_app_load_counter",
   "value":1
count.cold_app_load_id 1.0.0 "appLoadId":4,"clientDeviceTs":1700000000,"counter":"cold_app_load_id","kingdom":"1",
   "value":3
count.warm_app_load_id 1.0.0 "appLoadId":4,"clientDeviceTs":1700000000,"counter":"warm_app_load_id","kingdom":"1",
   "value":3
count.warm_app_load_counter 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"warm_app_load_counter",
   "value":1
count.server_load_id 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"server_load_id","value":1
count.package_version 1.0.1 "appLoadId":5,"class":"3","clientDeviceTs":1700000000,
   "counter":"count.package_version","family":"sdk_3p","genus":"4","phylum":"2"
count.time_zone 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"time_zone","kingdom":"1"
count.device_audio 1.0.0 "appLoadId":5,"class":"3","clientDeviceTs":1700000000,"counter":"device_audio",
   "genus":"4","kingdom":"1","phylum":"2"
count.device_controller 1.0.0 "appLoadId":4,"attribute":"other","clientDeviceTs":1700000000,
   "counter":"device_controller","genus":"3","phylum":"2"
count.device_cpu_profile 1.0.0 "appLoadId":6,"attribute":"2","class":"3","clientDeviceTs":1700000000,
   "counter":"device_cpu_profile","genus":"4","kingdom":"1","value":5
count.device_display 1.0.0 "appLoadId":8,"attribute":"6","class":"3","clientDeviceTs":1700000000,
   "counter":"device_display","family":"4","genus":"5","kingdom":"1","phylum":"2","value":7
count.device_gpu_driver 1.0.0 "appLoadId":4,"attribute":"2","clientDeviceTs":1700000000,
   "counter":"device_gpu_driver","genus":"3","kingdom":"1"
count.device_gpu_profile 1.0.0 "appLoadId":6,"attribute":"3","class":"sgram","clientDeviceTs":1700000000,
   "counter":"device_gpu_profile","genus":"4","kingdom":"pc_98","value":5
count.device_graphics_api 1.0.0 "appLoadId":4,"attribute":"2","clientDeviceTs":1700000000,
   "counter":"device_graphics_api","genus":"3","kingdom":"1"
count.device_id 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"device_id","kingdom":"1"
count.device_locale 1.0.0 "clientDeviceTs":1700000000,"counter":"locale","kingdom":"1",
   "phylum":"device_platform_lang"
count.device_memory_capacity_bytes 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,
   "counter":"device_memory_capacity_bytes","kingdom":"1"
count.device_ram_profile 1.0.0 "appLoadId":7,"attribute":"2","class":"3","clientDeviceTs":1700000000,
   "counter":"device_ram_profile","family":"4","genus":"5","kingdom":"vram","value":6
count.device_storage_profile 1.0.0 "appLoadId":7,"attribute":"5","class":"3","clientDeviceTs":1700000000,
   "counter":"device_storage_profile","genus":"4","kingdom":"external","phylum":"2","value":6
count.google_aid 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"google_aid","kingdom":"1"
count.idfa 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"idfa","kingdom":"1"
count.idfv 1.0.0 "appLoadId":2,"clientDeviceTs":1700000000,"counter":"idfv","kingdom":"1"
count.windows_aid 1.0.1 "appLoadId":3,"clientDeviceTs":1700000000,"counter":"windows_aid","kingdom":"1",
   "phylum":"2"
count.terms_of_service 1.0.0 "clientDeviceTs":1700000000,"counter":"TOS","kingdom":"accept","playerId":2
visit.player_active 1.0.0 "SNUid":"2","appLoadId":3,"clientDeviceTs":4,"isActive":true
install.player_auth 1.0.0 "channel":"1","clientDeviceTs":2,"clientId":3,"playerId":4
demographic.player_demographics 1.0.0 "age":4,"birthDate":"2000-01-05","channel":"1_2_external","city":"6",
   "clientDeviceTs":1700000000,"country":"7","email":"8","firstName":"9","gender":"female","ip":"11",
   "lastName":"12","phone":"13","playerId":14,"state":"15","zip":"16"
count.user_agent 1.0.0 "appLoadId":6,"class":"3","clientDeviceTs":1700000000,"clientId":7,"counter":"user_agent",
   "family":"4","genus":"5","kingdom":"1","phylum":"2","playerId":8
count.compliance_age_gate_error 1.0.0 "clientDeviceTs":1700000000,"clientId":2,
   "counter":"compliance_age_gate_error","kingdom":"1","playerId":3
count.compliance_age_gate_profile 1.0.0 "appLoadId":4,"class":"3","clientDeviceTs":1700000000,"clientId":5,
   "counter":"compliance_age_gate_profile","phylum":"2","playerId":6,"value":1
count.compliance_age_gate_submit 1.0.0 "appLoadId":5,"class":"binary","clientDeviceTs":1700000000,"clientId":6,
   "counter":"compliance_age_gate_submit","family":"4","kingdom":"submit","phylum":"soft","playerId":7,"value":1
count.compliance_age_gate_view 1.0.0 "appLoadId":4,"class":"binary","clientDeviceTs":1700000000,"clientId":5,
   "counter":"compliance_age_gate_view","family":"3","kingdom":"view","phylum":"soft","playerId":6
message.friend_list 1.0.1 "channel":"game_backend","clientDeviceTs":1700000000,"fromPlayerId":4,
   "overrideFamily":"deleted","overrideKingdom":"bond","targetPlayerIds":[5]
message.messaging_notification_local 1.0.0 "channel":"feed","clientDeviceTs":1700000000,"fromPlayerId":3,
   "status":"scheduled"
message.messaging_notification_scheduled 1.0.0 "channel":"feed","clientDeviceTs":1700000000,"fromPlayerId":3,
   "overrideClass":"4","overrideFamily":"5","overrideGenus":"6","status":"scheduled"
economy.game_economy 1.0.2 "amount1":10,"amount2":11,"amount3":12,"amount4":13,"class":"3",
   "clientDeviceTs":1700000000,"currency1":"6","currency2":"7","currency3":"8","currency4":"9",
   "currencyFlow":"mixed","eventData":{"own":17},"family":"4","genus":"5","kingdom":"1","phylum":"2",
   "subdivision":"15"
economy.game_economy_xplay 1.0.0 "amount1":10,"amount2":11,"amount3":12,"amount4":13,"class":"3",
   "clientDeviceTs":1700000000,"currency1":"6","currency2":"7","currency3":"8","currency4":"9",
   "currencyFlow":"mixed","eventData":{"own":17},"family":"4","genus":"5","kingdom":"1","phylum":"2",
   "subdivision":"windows_store"
count.game_locale 1.0.0 "clientDeviceTs":1700000000,"counter":"locale","kingdom":"1","phylum":"gameboard_lang"
count.game_performance 1.0.0 "appLoadId":5,"class":"3","clientDeviceTs":1700000000,
   "counter":"count.game_performance","family":"4","kingdom":"p100","phylum":"2"
social.gifts 1.0.1 "action":"gift","amount":"3","clientDeviceTs":1700000000000,"kingdom":"none","phylum":"2"
count.qem_release 1.0.0 "appLoadId":4,"clientDeviceTs":1700000000,"counter":"qem_release","genus":"3",
   "kingdom":"c_plus_plus","phylum":"2"
payment.payment_iap 1.0.4 "amount1":4,"amount2":5,"clientDeviceTs":1700000000,"clientId":15,"currency1":"other",
   "kingdom":"1","local_amount":6,"local_currency_code":"7","overrideSnid":"12","phylum":"2","playerId":16,
   "provider":"APPLE_PAY_STRIPE","receiptId":9,"service_ts":11,"status":"13","transId":"10","transactionType":"14"
countdetail.performance_battery 1.0.0 "appLoadId":4,"clientDeviceTs":1700000000,"number1":1,
   "string1":"performance_battery","string2":"2","string3":"unknown"
countdetail.performance_cpu_utilization 1.0.0 "appLoadId":11,"clientDeviceTs":1700000000,"number1":4,"number2":5,
   "number3":6,"number4":7,"number5":8,"number6":9,"number7":10,"string1":"performance_cpu_utilization",
   "string2":"1","string3":"2","string4":"3"
countdetail.performance_memory_utilization 1.0.0 "clientDeviceTs":1700000000,"number1":1,"number2":2,"number3":3,
   "number4":4,"number5":5,"number6":6,"number7":7,"number8":8,"string1":"performance_memory_utilization",
   "string2":"9","string3":"10","string4":"11","string5":"12","string6":"13","string7":"14"
countdetail.performance_thermal 1.0.0 "appLoadId":4,"clientDeviceTs":1700000000,"number1":3,
   "string1":"performance_thermal","string2":"1","string3":"WindowsSafe"
count.appsflyer_initialization 1.0.0 "clientDeviceTs":1700000000,"clientId":2,"counter":"appsflyer_initialization",
   "kingdom":"bypass","playerId":3
associate.appsflyer_device_tracking 1.0.2 "attribute":"appsflyer_device_tracking","class":"6","clientDeviceTs":9,
   "clientId":10,"family":"duid","genus":"7","kingdom":"4","overrideSnid":"8","phylum":"5","value1":"2",
   "value4":"1"
associate.adjust_device_tracking 1.0.3 "attribute":"adjust_device_tracking","class":"6","clientDeviceTs":9,
   "clientId":10,"family":"duid","genus":"7","kingdom":"4","overrideSnid":"8","phylum":"5","value1":"2",
   "value4":"1"
count.windows_lat 1.0.0 "class":"3","clientDeviceTs":4,"clientId":5,"counter":"count.windows_lat","kingdom":"1",
   "phylum":"out_app"
count.ios_adnetwork_attribution_registration 1.0.0 "class":"1","clientDeviceTs":4,"clientId":3,
   "counter":"count.ios_adnetwork_attribution_registration","value":2
count.ios_app_ad_cv 1.0.1 "appLoadId":7,"attribute":"5","class":"3","clientDeviceTs":8,"clientId":9,
   "counter":"count.ios_app_ad_cv","genus":"4","kingdom":"high","phylum":"2","playerId":10,"value":6
count.ios_att_consent_capture 1.0.0 "class":"3","clientDeviceTs":4,"clientId":5,
   "counter":"count.ios_att_consent_capture","kingdom":"restricted","phylum":"out_app"
count.ios_att_consent_update 1.0.0 "class":"3","clientDeviceTs":4,"clientId":5,
   "counter":"count.ios_att_consent_update","kingdom":"restricted","phylum":"out_app"
)");
    EXPECT_EQ(
        (filler.Told<TrackCount, TrackCountDetail, TrackPerf, TrackLanguage, TrackNumFriends, TrackAppFriend,
                     TrackDemographic, TrackAuth, TrackVisit, TrackVisitSendKey, TrackSession, TrackInstall,
                     TrackInstallSendKey, TrackPreInstall, TrackPreinstallSendkey, TrackUninstall, TrackAssociation,
                     TrackEncryptAssociation, TrackSocialNetworkTransition, TrackMilestone, TrackLevel, TrackSocial,
                     TrackGoodsPurchase, TrackGoodsUse, TrackEconomy, TrackPayment, TrackUserAgent, TrackMessageSendKey,
                     TrackMessage, TrackMessageClickSendKey, TrackMessageClick>()),
        R"(
count "counter":"1","clientDeviceTs":11,"value":2,"attribute":"8","sampleByUser":true,"sampleRate":10,
   "overrideAppId":"12","kingdom":"3","phylum":"4","class":"5","family":"6","genus":"7"
countDetail "clientDeviceTs":5,"sampleByUser":true,"sampleRate":4,"string1":"1","number1":2
perf "clientDeviceTs":10,"metric":"timing","value":2,"sampleByUser":true,"sampleRate":9,"kingdom":"3","phylum":"4",
   "class":"5","family":"6","genus":"7"
language "language":"1","clientDeviceTs":10,"value1":2,"value2":3,"isChanged":true,"kingdom":"4","phylum":"5",
   "class":"6","family":"7","genus":"8"
numFriends "metric":"num_non_friend_neighbors","numFriends":2,"clientDeviceTs":4,"experimentName":"3"
appFriend "action":"remove","clientDeviceTs":9,"friendGameId":8,"friendPlayerIds":["10"],"friendXidList":["7"],
   "kingdom":"2","phylum":"3","class":"4","family":"5","genus":"6"
demographic "age":1,"firstName":"2","lastName":"3","userName":"4","gender":"unknown","email":"6","locale":"7",
   "timezone":"8","clientDeviceTs":22,"ageMax":"9","ageMin":"10","city":"12","state":"13","country":"14",
   "zip":"15","ip":"16","ipCountry":"17","phone":"18","pictureUrl":"19","emailStatus":true,"education":"21",
   "birthdate":"2000-01-11"
auth "clientDeviceTs":9,"authFlow":"1","authTime":2,"ssoStatus":"true","ip":"3","connectedSnUid":"5",
   "connectedSnid":6,"connectedXid":"7","sessionId":"8"
visit "clientDeviceTs":12,"channel":"7","isActive":true,"fromXid":"8","fromSnid":9,"fromTs":10,"externalSendId":11,
   "fromPlayerId":"13","kingdom":"2","phylum":"3","class":"4","family":"5","genus":"6"
visitSendKey "clientDeviceTs":4,"sendKey":"1","isActive":true,"overrideAppId":"3"
session "startTs":1,"endTs":2,"clientDeviceTs":10,"attribute1":"9","activeTime":3,"kingdom":"4","phylum":"5",
   "class":"6","family":"7","genus":"8"
install "channel":"1","clientDeviceTs":9,"kingdom":"3","phylum":"4","class":"5","family":"6","genus":"7",
   "externalSendId":8,"sendKey":"2","fromPlayerId":"10"
installSendKey "sendKey":"1","clientDeviceTs":3,"externalSendId":2
preInstall "clientDeviceTs":6,"fromPlayerId":"7","kingdom":"1","phylum":"2","class":"3","family":"4","genus":"5"
preinstallSendkey "sendKey":"1","clientDeviceTs":3,"externalSendId":2
uninstall "clientDeviceTs":1
associate "attribute":"1","value1":"2","clientDeviceTs":13,"kingdom":"3","phylum":"4","class":"5","family":"6",
   "genus":"7","value2":8,"value3":9,"value4":"10","overrideSnid":"12","xid":11
encryptAssociate "encryptFields":["value","genus"],"key":"2","value":"3","clientDeviceTs":11,"kingdom":"4",
   "phylum":"5","class":"6","family":"7","genus":"8","value3":9,"value4":"10","overrideSnid":"12","xid":13
socialNetworkTransition "clientDeviceTs":3,"value2":1,"value3":"2"
milestone "milestone":"1","value":"2","clientDeviceTs":3
level "level":1,"clientDeviceTs":2
social "action":"1","clientDeviceTs":16,"amount":9,"actionObject":"8","attribute1":"10","sampleByUser":true,
   "sampleRate":12,"targetClientId":13,"targetGameId":14,"targetSnid":15,"targetPlayerIds":["17"],
   "targetXidList":["2"],"kingdom":"3","phylum":"4","class":"5","family":"6","genus":"7"
goodsPurchase "goodsName":"1","goodsType":"durable","goodsSubType":"null","clientDeviceTs":25,"amount1":9,
   "totalAmount":10,"currency1":"11","currency2":"12","currency3":"13","currency4":"14","currencyFlow":"15",
   "sampleRate":24,"value1":16,"value2":17,"value3":18,"value4":19,"paidAmount":20,"paidBalance":21,
   "freeAmount":22,"freeBalance":23,"kingdom":"4","phylum":"5","class":"6","family":"7","genus":"8",
   "itemCode":"26","image_url":"27"
goodsUse "goodsName":"1","goodsType":"durable","goodsSubType":"null","clientDeviceTs":25,"amount1":9,
   "totalAmount":10,"currency1":"11","currency2":"12","currency3":"13","currency4":"14","currencyFlow":"15",
   "sampleRate":24,"value1":16,"value2":17,"value3":18,"value4":19,"paidAmount":20,"paidBalance":21,
   "freeAmount":22,"freeBalance":23,"kingdom":"4","phylum":"5","class":"6","family":"7","genus":"8","useType":"26"
economy "amount1":1,"currency1":"2","clientDeviceTs":16,"totalAmount":15,"currency2":"8","currency3":"9",
   "currency4":"10","currencyFlow":"11","amount2":12,"amount3":13,"amount4":14,"kingdom":"3","phylum":"4",
   "class":"5","family":"6","genus":"7"
payment "amount1":1,"currency1":"2","provider":"tmobile","clientDeviceTs":9,"transId":"4","status":"5",
   "kingdom":"6","phylum":"7","amount2":8
userAgent "userAgent":"1","clientDeviceTs":6,"browser":"2","version":"3","os":"4","locale":"5"
messageSendKey "sendKey":"1","status":"2","clientDeviceTs":4,"toXidList":["3"],"targetPlayerIds":["5"]
message "channel":"2","clientDeviceTs":9,"sendKey":"3","overrideKey1":"4","overrideKey2":"5","overrideKey3":"6",
   "overrideKey4":"7","overrideKey5":"8","overrideExternalSendId":10,"overrideToClientId":16,"overrideToGameId":17,
   "overrideToSnid":18,"status":"19","fromPlayerId":"20","targetPlayerIds":["21"],"toXidList":["1"],
   "overrideKingdom":"11","overridePhylum":"12","overrideClass":"13","overrideFamily":"14","overrideGenus":"15"
messageClickSendKey "sendKey":"1","clientDeviceTs":7,"clickType1":"2","clickType2":"3","clickType3":"4",
   "sendPrimarySn":5,"sendPrimaryXid":6
messageClick "clientDeviceTs":21,"sendKey":"1","overrideChannel":"2","overrideKey1":"3","overrideKey2":"4",
   "overrideKey3":"5","overrideKey4":"6","overrideKey5":"7","clickType1":"8","clickType2":"9","clickType3":"10",
   "overrideExternalSendId":16,"overrideFromSnid":17,"overrideFromXid":18,"sendPrimarySn":19,"sendPrimaryXid":20,
   "targetPlayerId":"22","sendPlayerId":"23","overrideKingdom":"11","overridePhylum":"12","overrideClass":"13",
   "overrideFamily":"14","overrideGenus":"15"
)");
    EXPECT_EQ(filler.Words(), R"(
TelvoAgeGate::EGateType: hard soft
TelvoAgeGate::EInputType: age birthdate range binary
TelvoAppsflyerDeviceTracking::EDeviceIdType: idfv idfa gpsadid aid duid
TelvoAppsflyerInitialization::EAction: initialize bypass
TelvoDeviceController::EControllerCategory: touch mouse keyboard controller other
TelvoDeviceGpuProfile::EArchitecture: unknown cga ega vga svga mda hgc mcga a_8514 xga linear_frame_buffer
    pc_98
TelvoDeviceGpuProfile::EVideoMemoryType: unknown vram dram sram wram edo_ram burst_synchronous_dram pipelined_burst_sram
    cdram ram_3d sdram sgram
TelvoDeviceRamProfile::EArchitecture: ram_3d cache cdram ddr ddr2 ddr2_fb_dimm ddr3 ddr4 dram edo edram
    eeprom eprom fbd2 feprom flash other ram rdram rom sdram sgram
    sram synchronous unknown vram
TelvoDeviceStorageProfile::EInternalOrExternal: internal external
TelvoFriendList::EAction: created accepted viewed deleted
TelvoFriendList::EChannel: graph game_client game_backend
TelvoFriendList::EGroup: invite bond
TelvoGameEconomy::ECurrencyFlow: paid free mixed
TelvoGameEconomyXplay::ESubdivision: unknown nintendo mobile xbox playstation steam windows_store
TelvoGameLocale::EPhylum: game_ui_lang gameboard_lang
TelvoGamePerformance::EFpsCategory: average p50 p90 p95 p99 p100
TelvoGifts::ERelationshipType: friend guild ally none
TelvoIosAppAdCv::EIosCoarseValue: none low medium high
TelvoIosAttConsent::EAttAuthStatus: notDetermined authorized denied restricted
TelvoIosAttConsent::EAttSurface: in_app out_app
TelvoMessagingNotificationLocal::EAction: sent failed received opened clicked canceled scheduled
TelvoMessagingNotificationLocal::ESourceChannel: pn email a2u sms facebook twitter feed
TelvoMessagingNotificationScheduled::EAction: sent failed received opened clicked scheduled
TelvoPackageVersion::ESdkType: qem sdk_3p
TelvoPaymentIap::ECurrencyPurchased: chips tickets gold_keys silver_keys bundle social_package vip_points
    frame avatar gift offer subscription other
TelvoPaymentIap::EPaymentProvider: AMAZON amazon ANDROID android APPLE APPLE_ITUNES apple_itunes
    apple_itunes_sandbox APPLE_MAC CODASHOP DIRECT_PAY FACEBOOK facebook
    FB_CREDITS fb_credits GAME_CARD google_iab GOOGLE_IAB GOOGLE_PLAY
    google_play ios ipad iphone ITUNES itunes KINDLE kindle MICROSOFT
    MICROSOFT_STORE NINTENDO NINTENDO_ESHOP PAYMENTECH PAYMENTECH_INTL
    PAYPAL_EXO SIMULATOR stripe STRIPE WebGL CORVANE_STORE APPLE_PAY_STRIPE
TelvoPerformanceBattery::EPowerSetting: power_saver balanced high_performance unknown
TelvoPerformanceThermal::EThermalState: Other Unknown AndroidShutdown AndroidEmergency AndroidCritical
    AndroidSevere AndroidModerate AndroidNone AndroidLight iOSCritical
    iOSSerious iOSFair iOSNominal MacOSCritical MacOSSerious MacOSFair
    MacOSNominal WindowsNonRecoverable WindowsCritical WindowsWarning
    WindowsSafe
TelvoPlayerDemographics::EGender: other male female
TelvoPlayerDemographics::ESourceLocation: internal external
TelvoQemRelease::EPackageLanguage: c_sharp c_plus_plus
TelvoTermsOfService::EAction: view accept
TelvoWindowsLat::EConsentSurface: in_app out_app
TrackAppFriend::AppFriendAction: add remove
TrackDemographic::EGender: male female unknown
TrackGoods::EGoodsSubtype: perpetual null
TrackGoods::EGoodsType: consumable durable
TrackNumFriends::NumFriendsMetric: num_neighbor num_sn_friends num_friends_with_app num_non_friend_neighbors
TrackPayment::EProvider: android att fb_credits game_card global_collect itunes offerpal
    paymentech paypal_eco sprint tmobile
TrackPerf::PerfMetric: api fps bandwidth mem_usage transition request load error timing
)");
    TimeUtil::Override({});
}
