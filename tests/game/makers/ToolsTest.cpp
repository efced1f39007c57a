#include "engine/base/Content.h"
#include "game/makers/Words.h"

#include <gtest/gtest.h>

TEST(MakersTools, SayOnlyWhatTheGameKnows) {
    for (auto& group : Content::ReadJson(Content::Path("makers", "tools.json")))
        for (auto& [name, does] : group["tools"].items()) {
            std::istringstream all(does.get<std::string>());
            for (std::string line; std::getline(all, line, ';');) {
                Words words(line);
                EXPECT_TRUE(Cheat::Find(Next<std::string>(words))) << name;
                const size_t asks = line.find('?');
                if (asks == line.npos) continue;
                const auto end = std::find_if_not(line.begin() + long(asks) + 1, line.end(), islower);
                EXPECT_TRUE(Choices::Find({line.begin() + long(asks) + 1, end})) << name;
            }
        }
}
