#pragma once

#include "game/foundation/web/EventRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"

struct VipGradeExtension {
    static VipGradeType AsGradeType(const QString& text); // Bronze for any other text
    static QString GetStringValue(VipGradeType grade);
    static QString GetLocalizedString(VipGradeType grade);
};

struct VipProgressData {
    int64_t CurrentValue = 0;
    int64_t RequiredValue = 0;
    VipGradeType GradeType = VipGradeType::Bronze;
};

// The ladder of grades, and how far the player has come on it.
struct VipModel {
    std::optional<VipUserModel> User;
    std::optional<std::vector<VipLevelModel>> Levels;

    bool IsValid() const { return User && Levels; }
    const VipLevelModel* GetCurrentLevel() const;
    const VipLevelModel* GetNextLevel() const;
    VipProgressData GetProgressData() const;
};

// Purchases bring points, and points a grade with its gifts. The model is fetched when it is asked for and may have
// changed; points are added at once, so that the player sees them before the service confirms them.
class VipService {
public:
    VipService(LoginEvents& login, WebService& web);

    Task<VipModel> GetVipModel();
    Task<bool> InitializeData(); // after each login; what was fetched before it no longer counts
    void AddVipPoint(int64_t amount);
    void SetDirty() { _isDirty = true; }
    void Clear(); // at a logout

    bool IsReady() const { return _model.IsValid(); }
    std::optional<int64_t> Points() const { return _model.User ? std::optional(_model.User->point) : std::nullopt; }

    // A new grade is celebrated on the screen. A handler that needs time before the badge flies to the HUD adds a task.
    Event<> OnLevelUpAnimationStarted;
    Event<std::vector<Task<void>>*> OnLevelUpAnimationAboutToStart;
    Event<> OnLevelUpAnimationFinished;

    Event<VipModel, bool, VipProgressData, VipProgressData> OnUserProgress; // with the grade changed, before and after

private:
    Task<void> Track();
    Task<void> Fetch(int fetch);

    WebService& _web;
    VipModel _model;
    std::optional<Task<void>> _fetching;
    int _fetch = 0; // the latest; what an earlier one brings belongs to another player
    bool _isDirty = true;

public:
    Lifetime lifetime;
};
