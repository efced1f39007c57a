/*
 * Checks the makers' commands: those listed in the tools must exist, and a mistyped name must be
 * answered with the nearest one.
 */
#include "engine/base/Content.h"
#include "game/makers/Words.h"
#include "tests/game/core/GameTest.h"

struct MakersTools : GameTest {};

TEST_F(MakersTools, SayOnlyWhatTheGameKnows) {
    for (auto& group : Content::ReadJson(Content::Path("makers", "tools.json")))
        for (auto& [name, does] : group["tools"].items()) {
            std::istringstream all(does.get<std::string>());
            for (std::string line; std::getline(all, line, ';');) {
                Words words(line);
                EXPECT_TRUE(Cheat::Find(Next<std::string>(words))) << name;
                const size_t asks = line.find('?');
                if (asks == line.npos) continue;
                // Takes the small letters after the question mark, so "?thing 2" asks for the
                // choice "thing".
                const auto end = std::find_if_not(line.begin() + long(asks) + 1, line.end(), islower);
                EXPECT_TRUE(Choices::Find({line.begin() + long(asks) + 1, end})) << name;
            }
        }
}

TEST_F(MakersTools, NameWhatIsNearestToAWrongName) {
    // The try block is the loop's body, so the second line is still tried after the first has
    // thrown.
    for (auto& [line, nearest] : {std::pair("quest Q_005_99", "Q_005_09"), {"watch D_OO1_clear", "D_001_clear"}}) try {
            DoCheats(line);
            ADD_FAILURE() << line;
        } catch (const PlayError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(nearest));
        }
}
