/*
 * Checks that the game's data fits together: that each layout can be created and each text key set
 * in it exists, and that houses and animals have their picture, texts and looks. The English texts
 * of all folders are gathered into one map first, and the tests look up the keys there.
 */
#include "engine/draw/Picture.h"
#include "engine/scene/Layout.h"
#include "game/core/JsonTableAsset.h"
#include "game/town/films/FilmStage.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/ui/TextSetter.h"
#include "tests/game/core/GameTest.h"

namespace {

class ContentTest : public GameTest {
protected:
    // All English texts, whichever scene loads them.
    static std::map<std::string, std::string> Texts() {
        std::map<std::string, std::string> all;
        for (auto& folder : std::filesystem::directory_iterator(Content::Path("texts")))
            for (auto& [key, text] :
                 Content::Read<std::map<std::string, std::string>>(folder.path() / "English.json")) {
                // try_emplace keeps the text that came first, so a key may stand in several
                // folders as long as it says the same in each.
                auto known = all.try_emplace(key, text).first;
                EXPECT_EQ(known->second, text) << key << " says something else in " << folder.path();
            }
        return all;
    }
};

TEST_F(ContentTest, EveryLayoutCanBeMadeAndHasItsTexts) {
    auto texts = Texts();
    // Layouts are made below an inactive object, so they aren't active in the world while they are
    // looked at.
    SceneObject& asleep = world->root.AddChild("Asleep");
    asleep.SetActive(false);
    for (auto& layout : Layouts::Keys()) {
        SceneObject& object = Layouts::Create(layout, &asleep);
        for (auto setter : object.AllBelow<TextSetter>(true))
            EXPECT_TRUE(setter->key.empty() || texts.contains(setter->key)) << layout << ": " << setter->key;
        object.DestroyNow();
    }
}

TEST_F(ContentTest, HousesAndAnimalsHaveAllThatIsSeenOfThem) {
    auto texts = Texts();
    auto look = [&](const std::string& kind, const std::string& id) {
        EXPECT_TRUE(Pictures::Has(id)) << id;
        // Keys are put together like house_name_ and house_info_ followed by the id.
        for (auto what : {"_name_", "_info_"}) EXPECT_TRUE(texts.contains(kind + what + id)) << id;
    };
    for (auto& house : Table<HouseInfo>("HouseInfoExcel.Base")) {
        look("house", house.hid);
        EXPECT_TRUE(Layouts::Exists("town/Houses/" + house.hid)) << house.hid;
        EXPECT_TRUE(house.timeline.empty() || FilmStage::HasFilm(house.timeline)) << house.timeline;
    }
    for (auto& animal : Table<AnimalInfo>("AnimalInfoExcel.Base")) {
        look("animal", animal.aid);
        // Animals are skins of one figure, so each id has to be among the skins of "Cat".
        EXPECT_TRUE(Figure::Find("Cat").skins.contains(animal.aid)) << animal.aid;
    }
}

} // namespace
