#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/ScrollView.h"
#include "game/explore/ExploreInfoManager.h"

#include <map>

// A way to a place, stone by stone. It leaves another one at the stone that is nearest to its first.
class ExploreWay : public Box {
    COMPONENT(ExploreWay, Box)

public:
    void SetLit(bool isLit);
    // The place after such a share of all the way from our fence.
    Vec2 At(float share) const;

private:
    void Paint(Painter& painter) override;
    std::vector<Vec2> All() const;

    std::vector<Vec2> points;
    Ref<ExploreWay> from;
    bool isLit = false; // somebody is on it
};

// A place on the map, in the mist until somebody has found it.
class UIExploreArea : public Component {
    COMPONENT(UIExploreArea, Component)

public:
    const CAreaInfo* Info() const { return ExploreInfoManager::Instance().GetAreaByID(id); }
    Routine PartMist(); // somebody has found it just now
    void Breathe();     // and its kettle steams

private:
    void OnClick();

    std::string id;
    std::optional<Tween> breath;
};

// The land beyond the fence. The player pulls it about; it comes closer to the place that he chooses. Those who are out
// walk as far as they have really got.
class ExploreMap : public Component, public IPointerClick {
    COMPONENT(ExploreMap, Component)

public:
    // As things are. Places that he hasn't seen yet stay in the mist.
    void Refresh();
    // Closer to a place, whose middle then stands at a height of the screen, or back from it.
    void ComeTo(const CAreaInfo& area, float height);
    void GoBack();
    void Centre(const CAreaInfo& area); // as near to the middle as the ends allow
    // What somebody has found: the mist parts. After the last place the land shows what it is, until `GoBack`.
    Routine ShowFound(const CAreaInfo& area);
    void ShowAll();
    SceneObject* PlaceOf(const CAreaInfo& area) const; // none if there is nothing of it to be seen

private:
    void Started() override;
    void Update() override;
    void PointerClick(Pointer& pointer) override;
    Routine Appear();
    Routine BreatheInTurn();
    void ShowSign(const CAreaInfo& area);
    void Glide(float scale, Vec2 to, float seconds);
    // Where the map lies if a point of the land shall stand at a place of the screen.
    Vec2 PositionWith(float scale, Vec2 point, Vec2 onScreen) const;

    Ref<ScrollView> view;
    Ref<SceneObject> map, land, ways, places, walkers, signs;

    struct Walker {
        bool isBack = false; // on the way home
        Ref<SceneObject> figure;
    };
    std::map<const CAreaInfo*, Walker> out;
    float usualScale = 1;
    std::optional<Vec2> before; // where it lay before it came closer
    std::vector<Tween> gliding;
};
