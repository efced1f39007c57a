#include "engine/scene/Layout.h"
#include "engine/text/Font.h"
#include "game/core/LocalizationManager.h"
#include "game/ui/TextSetter.h"
#include "tests/game/core/GameTest.h"

#include <unicode/unistr.h>

#include <regex>
#include <set>

namespace {

class ContentTest : public GameTest {
protected:
    // All English texts, whichever scene loads them.
    static std::map<std::string, std::string> Texts() {
        std::map<std::string, std::string> all;
        for (auto& folder : std::filesystem::directory_iterator(Content::Path("texts")))
            for (auto& [key, text] :
                 Content::Read<std::map<std::string, std::string>>(folder.path() / "English.json")) {
                auto known = all.try_emplace(key, text).first;
                EXPECT_EQ(known->second, text) << key << " says something else in " << folder.path();
            }
        return all;
    }
};

TEST_F(ContentTest, EveryLayoutCanBeMadeAndHasItsTexts) {
    auto texts = Texts();
    SceneObject& asleep = world->root.AddChild("Asleep");
    asleep.SetActive(false);
    for (auto& layout : Layouts::Keys()) {
        SceneObject& object = Layouts::Create(layout, &asleep);
        for (auto setter : object.AllBelow<TextSetter>(true))
            EXPECT_TRUE(setter->key.empty() || texts.contains(setter->key)) << layout << ": " << setter->key;
        object.DestroyNow();
    }
}

// What the game puts into a text or shows in it: {0}, <sprite name=Ad>.
std::multiset<std::string> Marks(const std::string& text) {
    static const std::regex mark(R"(\{\d[^}]*\}|<[^>]+>)");
    std::multiset<std::string> marks;
    for (std::sregex_iterator found(text.begin(), text.end(), mark), end; found != end; ++found) marks.insert(found->str());
    return marks;
}

TEST_F(ContentTest, EveryLanguageHasRoomForTheSameThingsAndLettersForAllItSays) {
    const auto english = Texts();
    for (auto& folder : std::filesystem::directory_iterator(Content::Path("texts")))
        for (auto& file : std::filesystem::directory_iterator(folder)) {
            EXPECT_TRUE(ParseEnum<LanguageType>(file.path().stem().string())) << file;
            for (auto& [key, text] : Content::Read<std::map<std::string, std::string>>(file)) {
                if (auto same = english.find(key); same != english.end())
                    EXPECT_EQ(Marks(text), Marks(same->second)) << key << " in " << file;
                const auto letters = icu::UnicodeString::fromUTF8(text);
                for (int i = 0; i < letters.length(); i = letters.moveIndex32(i, 1))
                    EXPECT_TRUE(letters[i] == '\n' || Fonts::Find().FaceFor(char32_t(letters.char32At(i))))
                        << key << " in " << file << ", letter " << i;
            }
        }
}

} // namespace
