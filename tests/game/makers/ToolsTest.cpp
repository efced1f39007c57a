#include "engine/base/Content.h"
#include "game/makers/Words.h"

#include <gtest/gtest.h>

#include <regex>

TEST(MakersTools, SayOnlyWhatTheGameKnows) {
    for (auto& group : Content::ReadJson(Content::Path("makers", "tools.json")))
        for (auto& [name, does] : group["tools"].items()) {
            std::istringstream all(does.get<std::string>());
            for (std::string line; std::getline(all, line, ';');) {
                Words words(line);
                EXPECT_TRUE(Cheat::Find(Next<std::string>(words))) << name;
                std::smatch asked;
                const bool asks = std::regex_search(line, asked, std::regex("\\?([a-z]+)"));
                EXPECT_TRUE(!asks || Choices::Find(asked[1])) << name;
            }
        }
}
