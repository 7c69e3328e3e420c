#include "sdk/payments/AmazonStore.h"

#include "sdk/core/json/Json.h"

namespace {

using AmazonLog = Log<AmazonStore>;

constexpr int32_t unexpectedException = 10000;

const StoreWords& AmazonWords() {
    static const StoreWords words{
        .Name = "Amazon",
        .Prefix = "amazon_",
        .Product = {"product_id", "title", "description", "price", "", ""}, // the price is a text only
        .HasAlwaysProducts = true,
        .NativeCodes = {{unexpectedException, "Unexpected Exception occurred in the native plugin"},
                        {10001, "Remote Exception occurred in the native plugin due to connection error"},
                        {10002, "Json parse exception occurred in the native plugin"},
                        {10007, "Amazon native product data response failed"},
                        {10008, "Amazon native purchase response failed"},
                        {10009, "Amazon native purchase updates response failed"},
                        {10014, "Amazon native user data response failed"}}};
    return words;
}

// Each region's code of two letters, and behind it the one of three.
constexpr auto regions =
    "ADAND AEARE AFAFG AGATG AIAIA ALALB AMARM AOAGO AQATA ARARG ASASM ATAUT AUAUS AWABW AXALA AZAZE BABIH BBBRB "
    "BDBGD BEBEL BFBFA BGBGR BHBHR BIBDI BJBEN BLBLM BMBMU BNBRN BOBOL BQBES BRBRA BSBHS BTBTN BVBVT BWBWA BYBLR "
    "BZBLZ CACAN CCCCK CDCOD CFCAF CGCOG CHCHE CICIV CKCOK CLCHL CMCMR CNCHN COCOL CRCRI CUCUB CVCPV CWCUW CXCXR "
    "CYCYP CZCZE DEDEU DJDJI DKDNK DMDMA DODOM DZDZA ECECU EEEST EGEGY EHESH ERERI ESESP ETETH FIFIN FJFJI FKFLK "
    "FMFSM FOFRO FRFRA GAGAB GBGBR GDGRD GEGEO GFGUF GGGGY GHGHA GIGIB GLGRL GMGMB GNGIN GPGLP GQGNQ GRGRC GSSGS "
    "GTGTM GUGUM GWGNB GYGUY HKHKG HMHMD HNHND HRHRV HTHTI HUHUN IDIDN IEIRL ILISR IMIMN ININD IOIOT IQIRQ IRIRN "
    "ISISL ITITA JEJEY JMJAM JOJOR JPJPN KEKEN KGKGZ KHKHM KIKIR KMCOM KNKNA KPPRK KRKOR KWKWT KYCYM KZKAZ LALAO "
    "LBLBN LCLCA LILIE LKLKA LRLBR LSLSO LTLTU LULUX LVLVA LYLBY MAMAR MCMCO MDMDA MEMNE MFMAF MGMDG MHMHL MKMKD "
    "MLMLI MMMMR MNMNG MOMAC MPMNP MQMTQ MRMRT MSMSR MTMLT MUMUS MVMDV MWMWI MXMEX MYMYS MZMOZ NANAM NCNCL NENER "
    "NFNFK NGNGA NINIC NLNLD NONOR NPNPL NRNRU NUNIU NZNZL OMOMN PAPAN PEPER PFPYF PGPNG PHPHL PKPAK PLPOL PMSPM "
    "PNPCN PRPRI PSPSE PTPRT PWPLW PYPRY QAQAT REREU ROROU RSSRB RURUS RWRWA SASAU SBSLB SCSYC SDSDN SESWE SGSGP "
    "SHSHN SISVN SJSJM SKSVK SLSLE SMSMR SNSEN SOSOM SRSUR SSSSD STSTP SVSLV SXSXM SYSYR SZSWZ TCTCA TDTCD TFATF "
    "TGTGO THTHA TJTJK TKTKL TLTLS TMTKM TNTUN TOTON TRTUR TTTTO TVTUV TWTWN TZTZA UAUKR UGUGA UMUMI USUSA UYURY "
    "UZUZB VAVAT VCVCT VEVEN VGVGB VIVIR VNVNM VUVUT WFWLF WSWSM YEYEM YTMYT ZAZAF ZMZMB ZWZWE";

QString RegionOf(const QString& marketplace) {
    const QString known(regions);
    for (qsizetype place = 0; place < known.size(); place += 6) {
        if (known.mid(place, 2) == marketplace)
            return known.mid(place + 2, 3);
    }
    return "";
}

} // namespace

AmazonStore::AmazonStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                         const NativeObjects& objects, const PurchaseReports& reports)
    : StoreCommon(AmazonWords(), settings, bridge, reports) {
    if (objects)
        _billing = objects(BillingClass, {PluginCallbackBridge::EngineObjectName});
    if (_billing)
        _billing->Call("setCallback", {GetCallbacksInString()});
}

AmazonStore::~AmazonStore() {
    if (_billing)
        _billing->Call("unbindService");
}

Task<Result<>> AmazonStore::Initialize() {
    const Task<Result<>> answer = InitializationAnswer();
    _billing->Call("bindService");
    return answer;
}

void AmazonStore::OnInitialization(const JsonObject& reply) {
    _isSandbox = reply.GetBool("sandbox_mode");
    AmazonLog::Info("Amazon sandbox_mode={0}", _isSandbox);
    StoreCommon::OnInitialization(reply);
}

void AmazonStore::PostInitialize() { _billing->Call("getPurchases", {TextOf(JsonObject{{"reset", false}})}); }

// One question at a time. A question that gets no answer makes room for the next one.
Task<StoreBase::Products> AmazonStore::FetchStoreProducts(QStringList ids) {
    return _queries.Lock([this, ids] { return Fetch(ids); });
}

Task<StoreBase::Products> AmazonStore::Fetch(QStringList ids) {
    const Task<Products> answer = ProductsAnswer(static_cast<size_t>((ids.size() + MaxSkuRequest - 1) / MaxSkuRequest));
    for (qsizetype first = 0; first < ids.size(); first += MaxSkuRequest) {
        const QStringList batch = ids.mid(first, MaxSkuRequest);
        _billing->Call("getItemSkus", {TextOf(JsonList(batch.begin(), batch.end()))});
    }
    return answer;
}

void AmazonStore::Purchase(const PurchaseRequest& request) {
    _billing->Call("purchase", {TextOf(JsonObject{{"product_id", request.PurchasableItem.ProductId}})});
}

void AmazonStore::OnPurchase(const JsonObject& reply) {
    ReportPurchaseCallback();
    TransactionData transaction{.ProductId = reply.GetString("product_id"), .State = TransactionState::Completed};
    const int32_t code = reply.GetInt("errorCode");
    if (reply.GetBool("status")) {
        const QString date = reply.GetString("purchase_date");
        transaction.Purchase = PurchaseData{.TransactionId = reply.GetString("receipt_id"),
                                            .Date = date,
                                            .Time = QDateTime::fromString(date, Qt::ISODate).toMSecsSinceEpoch(),
                                            .UserId = reply.GetString("user_id"),
                                            .IsSandbox = _isSandbox};
    } else if (code == 0 || code == unexpectedException) { // Amazon's way to say that the player has changed their mind
        transaction.State = TransactionState::Cancelled;
    } else {
        transaction.State = TransactionState::Failed;
        transaction.Failure = {PurchaseErrorType::PurchaseError,
                               "OnPurchaseCallback exception occurred: " + GetNativeLogCodeMessage(code)
                                   + ". error=" + CodeOf("purchase_failure") + ", category=purchase_exception"};
    }
    Tell(transaction);
}

Task<Result<>> AmazonStore::FinishPurchase(PurchaseData purchase, PurchasableItem /*item*/) {
    const Task<Result<>> answer = FinishAnswer(purchase.TransactionId);
    _billing->Call("consume",
                   {TextOf(JsonObject{{"receipt_id", purchase.TransactionId}, {"fulfillment_result", "FULFILLED"}})});
    return answer;
}

void AmazonStore::OnFinishPurchase(const JsonObject& reply) {
    EndFinish(reply.GetString("receipt_id"),
              reply.GetBool("status") ? Result<>::Success()
                                      : Result<>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
}

// The buyer lives where the marketplace is. One question at a time; one that gets no answer makes room, too.
Task<Result<QString, QString>> AmazonStore::GetCountryOfPurchase() {
    using Country = Result<QString, QString>;
    if (_userData)
        co_return Country::Failure("GetUserData currently in process.");
    _userData = std::make_unique<TaskSource<Country>>();
    const Task<Country> reply = _userData->GetTask();
    _billing->Call("getUserData");
    const auto country = co_await WithTimeout(*this, reply, _settings.BrellDataTimeout);
    _userData.reset();
    co_return country.value_or(Country::Failure("GetUserData timeout occurred."));
}

void AmazonStore::OnGetUserData(const JsonObject& reply) {
    if (!_userData)
        return;
    if (!reply.GetBool("status"))
        return _userData->Set(Result<QString, QString>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
    const QString marketplace = reply.GetString("marketplace");
    const QString region = RegionOf(marketplace);
    if (region.isEmpty())
        AmazonLog::Warn("Invalid country code received from GetUserData(). Country code = {0}", marketplace);
    _userData->Set(Result<QString, QString>::Success(region));
}
