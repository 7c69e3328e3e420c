#pragma once

#include <array>
#include <span>
#include <string_view>

// What the SDK can do, for tools that choose among its features. The game itself never asks.
struct FeatureCategory {
    std::string_view Id;
    std::string_view Name;
    std::string_view Description;
    std::string_view ParentCategoryId;
    int Priority;
    std::string_view DisplaySection = "Default";
};

struct FeatureProfile {
    std::string_view Name;
    std::string_view Description;
    std::span<const std::string_view> Features;
};

struct FeatureCatalogue {
    static constexpr auto Categories = std::to_array<FeatureCategory>({
        {"", "Engines", "The Engines Feature Category", "", 100, "Header"},
        {"", "Compliance", "The Compliance Feature Category", "", 100},
        {"", "Identities", "The Identities Feature Category", "", 90},
        {"", "Authentication", "The Identities Authentication Feature Category", "Identities", 100},
        {"Messaging", "Messaging & Notifications", "The Messaging & Notifications Feature Category", "", 80},
        {"", "Social", "The Social Feature Category", "", 70},
        {"", "Analytics", "The Analytics Feature Category", "", 60},
        {"", "Payments", "The Payments Feature Category", "", 50},
        {"AdMon", "Ad Monetization", "The Ad Monetization Feature Category", "", 40},
        {"", "Other", "The Other Feature Category", "", 30},
    });

    static constexpr std::string_view CoreEnabler[] = {"AuthenticationCore", "Analytics"};
    static constexpr std::string_view General[] = {"AuthenticationFacebook",
                                                   "AuthenticationSignInWithApple",
                                                   "Compliance",
                                                   "Conversation",
                                                   "CsReport",
                                                   "Yarb",
                                                   "Leaderboards",
                                                   "PaymentsCore",
                                                   "ProfanityFilter",
                                                   "Notifications",
                                                   "Storage",
                                                   "UserAcquisition",
                                                   "Pavo"};
    static constexpr std::string_view Casino[] = {
        "AuthenticationFacebook", "AuthenticationSignInWithApple", "Compliance", "Yarb", "Graph", "PaymentsCore",
        "UserAcquisition"};
    static constexpr std::string_view Hypercasual[] = {"AuthenticationCore", "Compliance", "Notifications",
                                                       "PaymentsCore"};
    static constexpr auto Profiles = std::to_array<FeatureProfile>({
        {"Core Enabler", "The Core Enabler Feature Profile", CoreEnabler},
        {"Casual (General)", "The Casual/General Feature Profile", General},
        {"Casual (Casino)", "The Casual/Casino Feature Profile", Casino},
        {"Hypercasual", "The Hypercasual Feature Profile", Hypercasual},
    });
};
