#pragma once

#include "engine/draw/Pixels.h"
#include "engine/ui/Label.h"
#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/UIPopupBase.h"

// A picture of what the player has made of an event, and two ways to show it to others. What they get is drawn anew, so
// that it looks the same from every screen. An event has a layout of its own:
//
//   <object use="feasts/Share" picture="hotel/Picture"/>
//
//   UIPopupShare::Open("UIPopupWeekendShare",
//                      {.text = text, .prize = prize, .shared = [](auto& app) { return Earn(...); }});
class UIPopupShare : public UIPopupBase {
    COMPONENT(UIPopupShare, UIPopupBase)

public:
    struct Sharing {
        std::string text;                                     // that goes with it
        Rewards prize;                                        // for the first time, or nothing any more
        std::function<Earned(const std::string& app)> shared; // gives that
    };
    static UIPopupShare* Open(const std::string& layout, const Sharing& sharing);

private:
    void Init(const Sharing& its);
    void OnClickInsta() { Share("Instagram", *insta); }
    void OnClickTwitter() { Share("Twitter", *twitter); }
    void Share(const std::string& app, SceneObject& button);
    Routine Send(std::string app, Ref<SceneObject> button);
    bool Capture(Pixels& to);

    Ref<SceneObject> picture;
    Ref<Label> date;
    Ref<SceneObject> insta, twitter;

    Sharing sharing;
    RoutineHandle sending;
    GoodsDisplaysAbovePopups counters;
};
