#pragma once

#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/service/ServiceClientBase.h"

#include <map>

NAMED_ENUM(YarbEnvironment, Production, Staging, Development)
NAMED_ENUM(YarbEventType, View, Result)

// Why a whole request failed. The service writes them as INVALID_PAYLOAD; the first one that it mentions counts.
NAMED_ENUM(YarbServiceError, InvalidPayload = -117, MaxRequestBodySizeExceeded, UnexpectedResult, BadGateway,
           LookupErrorAttributeDefinitions, LookupInvalidClientidGroups, LookupErrorClientidGroups, InternalError,
           ClientTimeout, ExperimentAssignmentFailure, InvalidMessagePayload, InvalidPayloadAssignMulti, XidNotFound,
           SnidAndUserIdNotFound, InvalidPayloadAssign, InvalidContentType, InvalidAuthorization, PathNotFound,
           ImplementationError = -2, Unknown = -1)

// Why a player has no variant of one experiment.
NAMED_ENUM(AssignmentError, Unknown = -1, InternalError = -2, ChannelAssignmentFailure = -3, ChannelNotFound = -4,
           UnableToCreateChannelController = -5, ExperimentDoesNotExist = -6, RequiredAttributesUnavailable = -7,
           PlatformNotFound = -8, ConfigurationNotFound = -9, VariantAssignmentFailure = -10, VariantNotFound = -11,
           WekaRecommendationFailure = -12, UnableToGenerateEventPayloadMessage = -13,
           UnableToGenerateEventPayloadMac = -14)

// Why an event was not taken.
NAMED_ENUM(LogEventError, Unknown = -1, InternalError = -2, ExperimentDoesNotExist = -3, PlatformNotFound = -4,
           ConfigurationNotFound = -5, NoEventType = -6, InvalidAssignEvent = -7, InvalidEventPayload = -8,
           InvalidEventPayloadExperiment = -9, InvalidEventPayloadEnvironment = -10, InvalidEventPayloadMac = -11,
           MissingEventPayload = -12, InvalidTrackingId = -13, InvalidPayloadEvents = -14, InvalidPayloadLogMulti = -15)

struct YarbAssignment {
    QString Experiment;
    QString Variant;
    std::map<QString, QString> Variables;
    std::optional<QString> Payload; // sent along with events about the experiment
    bool HasVariables = false;      // the list of variables may still be empty
};
using YarbAssignmentResult = Result<AssignmentError, YarbAssignment>;
using AssignmentsResult = Result<YarbServiceError, std::map<QString, YarbAssignmentResult>>; // by experiment

struct YarbEvent {
    QString Experiment;
    YarbEventType Type = YarbEventType::View;
    QString Payload;
    std::map<QString, QString> Attributes;
};
using LogEventsResult = Result<YarbServiceError, std::map<QString, Result<LogEventError>>>;

struct YarbQuery {
    std::vector<QString> Experiments;
    std::map<QString, QString> Attributes = {}; // of the player
    YarbEnvironment Environment = YarbEnvironment::Production;
    std::optional<Xid> User = {}; // only for an application that speaks for itself
    bool IncludeGamewideExperiments = false;
    QString AppId = {}; // instead of our own
    std::optional<::Snid> Snid = {};
    QString UserId = {};
    QString ClientIp = {};
};

// Which variant of an experiment the player sees, and what the player does with it.
class YarbService {
public:
    YarbService(ServiceClientBase& client, const DeviceInfo& device) : _client(client), _device(device) {}

    Task<AssignmentsResult> Assignments(YarbQuery query);
    Task<LogEventsResult> LogEvents(std::vector<YarbEvent> events,
                                    YarbEnvironment environment = YarbEnvironment::Production,
                                    std::optional<Xid> user = {}, QString clientIp = {});

private:
    JsonObject Body(const QString& appId, const std::optional<Xid>& user) const;

    ServiceClientBase& _client;
    const DeviceInfo& _device;

public:
    Lifetime lifetime;
};
