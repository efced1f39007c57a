#pragma once

#include "engine/animation/Skeleton.h"

#include <sstream>

class FilmStage;

// Somebody or something in a film of the town, and all that he can do there. `FilmStage` tells him what.
class FilmActor : public Component {
    COMPONENT(FilmActor, Component)

public:
    // Says what to do: "walk 20 -40, 80 0", "say Letter", or the name of one of his figure's animations.
    void Do(const std::string& direction);
    // In the dark only his eyes can be seen.
    void InTheDark(bool dark);

    Ref<FilmStage> stage;

private:
    using Words = std::istringstream;
    static const std::map<std::string, void (FilmActor::*)(Words&), std::less<>> verbs;

    // Where he goes to, one place after the other.
    void Walk(Words& path) { Go(path, 75, "walk"); }
    void Run(Words& path) { Go(path, 210, "run"); }
    void Creep(Words& path) { Go(path, 38, "creep"); }
    void Go(Words& path, float speed, const std::string& gait);
    Routine GoRoutine(std::vector<Vec2> path, float speed, std::string gait);
    void At(Words& place);   // stands there at once
    void Pop(Words& place);  // in a cloud of dust
    void Leap(Words& place); // through the air
    void Leave(Words&);
    void Duck(Words&);
    void Rise(Words&);
    void Face(Words& side); // left or right
    void Turn(Words& degrees);
    void Size(Words& size);

    // What he thinks: a picture, a few letters that all understand, or the key of a text, which begins with "film_".
    void Say(Words& what);
    void Quiet(Words&) {
        if (thought) thought->Destroy();
    }
    void Glow(Words&) { InTheDark(true); } // his eyes
    void Dim(Words&) { InTheDark(false); }
    void Shine(Words& from); // a lamp at this place of it
    // Before him, "hold Balloon 34 42" beside him, or behind his back, where it looks out a little.
    void Hold(Words& what);
    void Hide(Words& what);
    void Show(Words&);
    void Drop(Words&);
    void Keep(Words&);     // what he holds isn't seen any more
    void Throw(Words& to); // what he holds, to somebody
    void Eat(Words&);      // what he holds, in three bites
    void Wear(Words& skin);

    static void Put(SceneObject& hand, const std::string& picture, Vec2 beside = {});
    void Play(const std::string& animation); // nothing for mere things
    Routine EatRoutine();

    Ref<SceneObject> body, front, back, says, eyes;
    std::string shines = "films/Eyes"; // a layout: what can be seen of him in the dark
    Ref<SceneObject> thought, shownEyes;
    bool turns = false; // towards where it goes; people always look at the player
    RoutineHandle going;
};
