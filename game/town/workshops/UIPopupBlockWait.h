#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/economy/Pay.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/town/workshops/MakingRing.h"
#include "game/ui/UIPopupBase.h"

// Something that is being made in a workshop, and the two ways not to wait for it: a film, and jewels. Closes itself
// when it's done.
class UIPopupBlockWait : public UIPopupBase {
    COMPONENT(UIPopupBlockWait, UIPopupBase)

public:
    struct Work {
        std::string workshopID, title, info, blockID;
        double seconds = 0; // that it takes in all
        float pricePerMinute = 0;
        std::function<double()> left; // 0 once it's done
        std::function<bool(double seconds)> reduceTime;
        std::function<void()> hurried = [] {}; // it's done, and the player didn't wait
        // For the statistics.
        std::string placement;
        SpendItem item = SpendItem::CREATE_TIME_NOW;
        AppEventName filmEvent = AppEventName::CREATE_REDUCE_ADS, nowEvent = AppEventName::CREATE_COMPLETE_IMMEDIATELY;
    };
    void Show(Work work);
    // A fact, and what the workshop has to say to those who wait.
    static std::string Info(const std::string& fact, const std::string& workshopID);
    // With the roof of the workshop itself.
    void SetRoof(const std::string& face, const std::string& style);
    // As a card that has grown out of a place on the workbench.
    void PointAt(SceneObject& slot);

private:
    Routine Watch();
    void Refresh(double seconds);
    void OnClickFilm();
    Routine WatchFilm();
    void OnClickNow();
    void Finish();

    Work work;
    Price price; // as the player sees it
    Ref<SceneObject> roof, tail, filmWay;
    Ref<MakingRing> making;
    Ref<Image> picture;
    Ref<Label> left, info, film, filmFact, now, nowFact;
    Ref<SceneObject> place; // on the workbench, a second time
    RoutineHandle watching;
    GoodsDisplaysAbovePopups counters{{UserGoodsKind::Jewel}};
};
