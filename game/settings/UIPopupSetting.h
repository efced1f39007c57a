/*
 * Ties rows of the scene to settings through pointers to members, keeps the display of account and
 * present in step with what the player does, and holds back a second click on support or the
 * consent form while the first is unanswered.
 */
#pragma once

#include "engine/ui/Label.h"
#include "game/core/SystemUserSetting.h"
#include "game/ui/UIPopupBase.h"

// What the player sets, who he is elsewhere, and his ways to those who make the game.
class UIPopupSetting : public UIPopupBase {
    COMPONENT(UIPopupSetting, UIPopupBase)

    using Setting = SystemUserSetting;
    void Initialization() override;
    void Destroyed() override;
    // The row needs a slider below it and children named On and Off with buttons.
    void ConnectVolume(SceneObject& row, float (Setting::*get)() const, void (Setting::*set)(float));
    // Here the option itself is a button and has its toggle below it.
    void ConnectOption(SceneObject& option, bool (Setting::*get)() const, void (Setting::*set)(bool));

    void OnClickLanguage();
    void OnClickLeaderBoard();
    void OnClickAchievements();

    void FindAccount();
    void ShowAccount();
    void OnClickSignIn();
    Routine SignIn();
    Routine Link(LoginPlatform platform);
    void OnClickLogOut();
    void OnClickCopy();

    void ShowFriends();
    void VisitFriends(const std::string& page);
    void OnClickHeart() { VisitFriends("heart"); }
    void OnClickCamera();
    void OnClickDove();

    void OnClickHelp();
    void OnClickSupport();
    Routine OpenSupport();
    void OnClickConsentReset();
    void OnClickTerms();
    void OnClickPrivacy();
    void OnClickDelete();

    Ref<SceneObject> music, effects, vibration, notification, hint;
    Ref<Label> language, userName, gameId;
    Ref<SceneObject> signinGroup, logoutGroup, friendsReward, otherGames, consentReset, signs;
    // Done again as soon as OpenSupport has ended.
    RoutineHandle openingSupport;
    bool isConsentFormOpen = false;
};
