#pragma once

#include "engine/animation/CameraRig.h"
#include "engine/animation/TimeLine.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Graphic.h"
#include "game/town/films/FilmActor.h"

// Plays films in the town. A film is a cutscene (content/cutscenes) whose events are directions, as on a stage: who,
// and what he does (FilmActor.h has all of that). Places are those of the land, or somebody or something that stands
// there.
//
//   {"duration": 9, "events": [
//     [0, "camera: Fountain 1.3"],
//     [0, "Reed: run 130 -60, -90 -40, Quince"],
//     [0.4, "Goose: run 130 -60, -90 -40, -60 200"],
//     [3, "all but Thistle: dance"],
//     [6, "light: night"]
//   ]}
//
// Neighbours and animals are called by name, and begin where they stand in the town. Any picture can act, too, also
// several times ("Coin", "Coin2"), and "You" are a hand in a blue sleeve. The camera glides ("camera: Reed 2") or cuts
// ("cut: Reed 2").
//
//   [7, "away: Square, FarmMist"]             what is in the way isn't there until the film ends
//   [7, "grow: FlowerPots 1"]                 something of the town comes into its next step
//   [8, "dialog: DialogExcel.Story, Basil"]   all wait until it has been said
class FilmStage : public Component {
    COMPONENT(FilmStage, Component)

public:
    static bool HasFilm(const std::string& name);
    Routine Play(std::string film);
    // The actors go home.
    void Clear();

    FilmActor& Actor(const std::string& name);
    // "120 -40" or a name, in the land's space.
    Vec2 ReadPlace(std::istringstream& words);
    static SceneObject& Ground();
    // Something that is seen at night, too, and has the same size from near and far. It stays with who it belongs to.
    SceneObject& ShowOver(SceneObject& place, const std::string& layout, const LayoutParameters& values = {});

private:
    void Created() override;
    Routine Cut();
    void Direct(const std::string& line);
    std::vector<FilmActor*> Cast(const std::string& names);
    SceneObject& Find(const std::string& name);

    // At its beginning everything is where it shall be; later it gets there.
    bool Begins() const { return line->GetTime() == 0; }

    void Gather(const std::vector<FilmActor*>& group, std::istringstream& words); // in rows, as for a photograph
    void CameraTo(std::istringstream& words, bool cuts); // a place or who it follows, and how near
    void Away(const std::string& names);
    void Grow(std::istringstream& words);
    Routine Talk(std::string dialogue);
    void Light(const std::string& light); // day, dusk, night, or out

    Ref<TimeLine> line;
    Ref<VirtualCamera> eye;
    std::string square; // all that stands where the town gathers: "Square" for short
    Ref<SceneObject> lights, thoughts;
    std::map<std::string, Ref<FilmActor>> actors;
    std::vector<Ref<SceneObject>> atHome; // those of the town whose part somebody plays, or who are in the way
    bool hasMusic = false;                // of its own
    float usualHeight = 0;                // of what the camera sees, as long as nobody zooms
};
