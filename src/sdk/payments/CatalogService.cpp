#include "sdk/payments/CatalogService.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/platform/http/WebClient.h"

#include <QMessageAuthenticationCode>

Catalog Catalog::FromDictionary(const JsonObject& document) {
    const int64_t now = TimeUtil::CurrentTimestamp();
    Catalog catalog{{}, TimeUtil::TimestampToDateTime(document.GetLong("generatedTimestamp", now))};
    const JsonList& list = document.GetList("catalog");
    for (const JsonValue& each : list) {
        const auto* object = each.As<JsonObject>();
        const CatalogProduct product = object ? CatalogProduct::FromDictionary(*object) : CatalogProduct();
        if (product.IsValid())
            catalog.Products.push_back(product);
    }
    if (catalog.Products.size() < list.size())
        Log<CatalogService>::Warn("ParseProducts: {0} valid catalog products. {1} invalid ones.",
                                  catalog.Products.size(), list.size() - catalog.Products.size());
    return catalog;
}

CatalogService::CatalogService(WebClient& web, const InAppPurchaseSettings& settings)
    : _web(web),
      _settings(settings),
      _downloading("CatalogService.FetchProducts", settings.Catalog) {}

Task<FetchCatalogProductsResult> CatalogService::FetchProducts() {
    using Answer = FetchCatalogProductsResult;
    const Result<QString, QByteArray> response = co_await _downloading.RunTask([this] { return Download(); });
    if (response.IsSuccessful())
        co_return ParseProducts(response.Value());
    co_return Answer::Failure(FetchCatalogProductsError::RequestFailed,
                              "Web request Error downloading the catalog at: " + _settings.CatalogUrl()
                                  + ". code=s3_catalog_failure, category=s3_request_failed",
                              {}, &response.Info());
}

Task<Result<QString, QByteArray>> CatalogService::Download() {
    const auto request = _web.CreateRequest(WebMethod::Get, _settings.CatalogUrl());
    request->Timeout = _settings.CatalogTimeout;
    const WebResult result = co_await request->Send();
    if (!result.IsSuccessful() || !result.Response)
        co_return Result<QString, QByteArray>::Failure(NameOf(result.Error), result.Message);
    co_return Result<QString, QByteArray>::Success(result.Response->Bytes);
}

// The log never has the right signature beside a wrong one: with it a forged list would be genuine.
FetchCatalogProductsResult CatalogService::ParseProducts(const QByteArray& response) const {
    using Answer = FetchCatalogProductsResult;
    using Error = FetchCatalogProductsError;
    if (response.isEmpty())
        return Answer::Failure(Error::EmptyResponse, "Catalog response is empty. code=s3_catalog_failure, "
                                                     "category=s3_response_null_or_empty");
    const JsonValue parsed = Json::Deserialize(response);
    const auto* document = parsed.As<JsonObject>();
    if (!document)
        return Answer::Failure(Error::InvalidResponse, "Could not parse the catalog response. code=s3_catalog_failure, "
                                                       "category=s3_catalog_invalid");
    const JsonValue* list = document->Find("catalog");
    if (!list || !list->As<JsonList>())
        return Answer::Failure(Error::EmptyResponse,
                               "Catalog cannot be null. code=s3_catalog_failure category=s3_catalog_empty");
    const QByteArray digest =
        QMessageAuthenticationCode::hash(Json::Serialize(*list), _settings.ClientSharedKey.toUtf8(),
                                         QCryptographicHash::Sha256)
            .toHex();
    if (_settings.ClientSharedKey.isEmpty() || document->GetString("digest").toLower() != digest)
        return Answer::Failure(Error::InvalidDigest, "Invalid catalog digest. code=s3_catalog_failure "
                                                     "category=s3_catalog_invalid_digest");
    const Catalog catalog = Catalog::FromDictionary(*document);
    return catalog.Products.empty() ? Answer::Failure(Error::NoProducts) : Answer::Success(catalog);
}
