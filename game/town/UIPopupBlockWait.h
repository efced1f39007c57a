#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Timers.h"
#include "game/economy/Pay.h"
#include "game/ui/UIPopupBase.h"

// Something that is being made in a workshop, and the two ways not to wait for it: a film, and jewels. Closes itself
// when it's done.
class UIPopupBlockWait : public UIPopupBase {
    COMPONENT(UIPopupBlockWait, UIPopupBase)

public:
    struct Work {
        std::string title, info, blockID;
        float pricePerMinute = 0;
        SpendItem item = SpendItem::CREATE_TIME_NOW;
        std::string placement; // of the film
        std::function<const CountdownTimer*()> timer;
        std::function<bool(double seconds)> reduceTime;
    };
    void Show(Work work);
    // With the roof of the workshop itself.
    void SetRoof(const std::string& face, const std::string& style);

private:
    Routine Watch();
    void OnClickFilm();
    Routine WatchFilm();
    void OnClickNow();

    Work work;
    Price price; // as the player sees it
    Ref<SceneObject> roof;
    Ref<Image> picture, ring;
    Ref<Label> left, info, film, filmFact, now, nowFact;
    RoutineHandle watching;
};
