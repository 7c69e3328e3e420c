#pragma once

#include "sdk/core/util/Snid.h"

#include <QString>

#include <map>
#include <optional>

// Where a count belongs, from the coarse to the fine.
struct Taxonomy {
    QString Kingdom;
    QString Phylum;
    QString Class;
    QString Family;
    QString Genus;

    bool operator==(const Taxonomy&) const = default;
};

struct TrackCount {
    QString Counter;
    int64_t Value = 1;
    ::Taxonomy Taxonomy;
    QString Attribute;
};

// Ties one identity of a player to another.
struct TrackAssociation {
    QString Attribute;
    QString Value1;
    ::Taxonomy Taxonomy;
    std::optional<int64_t> Value2;
    std::optional<int64_t> Value3;
    QString Value4;
    std::optional<int64_t> Xid;
};

// The telemetry of the maker. Nobody waits for it, and a record that is lost harms nobody.
class TrackServiceBase {
public:
    virtual ~TrackServiceBase() = default;

    virtual void LogCount(const TrackCount& count) = 0;
    virtual void LogAssociate(const TrackAssociation& association) = 0;
};

// Counts what it is told and sends nothing.
class TrackRecorder : public TrackServiceBase {
public:
    void LogCount(const TrackCount& count) override { ++counts[count.Counter]; }
    void LogAssociate(const TrackAssociation& association) override { ++counts[association.Attribute]; }

    std::map<QString, int> counts;
};
