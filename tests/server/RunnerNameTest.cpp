/*
 * Checks IsFitForAll from both sides: spellings it has to refuse, and names it has to let through
 * although some of their letters look rude. A change to the filter needs both lists, since a
 * stricter rule that catches one more spelling can start to refuse ordinary names.
 */
#include "server/RunnerName.h"

#include <gmock/gmock.h>

#include <sstream>

TEST(RunnerName, RudeWordsDontFitOnTheBoardHoweverTheyAreWritten) {
    // Digits can stand for letters: 5HIBAL has to be refused, while Anna55 and 007 below have to
    // pass.
    for (auto name : {"FUCKYOU",  "fuck",    "F U C K",   "f.u.c.k",  "F1U2C3K", "sh1t",    "S-H-I-T", "ＦＵＣＫ",
                      "Fu ck",    "Arsch",   "Sch lampe", "Puta",     "merde",   "Cazzo",   "хуйло",   "с у к а",
                      "씨발",     "ちんこ",  "傻逼",      "我操你妈", "ควย",     "kontol",  "anjing",  "đĩ",
                      "Big Tits", "a55hole", "Kurwa",     "orospu",   "Caralho", "Вася хуй",
                      "BLYAT",    "SSIBAL",  "CAONIMA",   "CABRON",   "ENCULE",  "5HIBAL"})
        EXPECT_FALSE(IsFitForAll(name)) << name;
}

// Each is or holds a rude word somewhere.
TEST(RunnerName, TownsSurnamesAndFlowersAre) {
    std::istringstream names(
        "Anna,Ännchen,Ana L,Otto,Poppy 🌷,👟👟,Nr 5,007,Anna55,"
        "Essex,Lund,Pau,Kloten,Scunthor,Penistone,Assisi,Regina,Condom,Bitche,Cuxhaven,Wankdorf,Sussex,Titisee,Troisdorf,"
        "Dickens,Hancock,Pinto,Gerber,Vacca,Pesce,Pitt,Péter,Cockburn,Bassett,Matsushita,Shota,翔太,佐藤,王小明,김유모,Siriporn,"
        "HUY,KHUYEN,SUKI,JONNA,JUDITH,HANNIBAL,FUKUDA,DOMINIQU,ROMANKO,MUDAKIR,LAPIDARY,PACHINKO,"
        "Amador,Nazim,Ignazio,Porras,Sheila,Fuchs,Fujiko,Kuznetso,Барсук,Хулио,Оксана,Суханов,สมชาย,ศิริพร,Nguyễn,Đức,Phúc,Dũng,به‌هار,রোয়াং,"
        "Rose,Rosette,Tulip,Dahlia,Pansy,Cockle,Violet,Camellia,Aster,Anemone,Peony,Iris,Lily,Gänsebl,Klatsch,Mohn,Flieder,"
        "Coquelic,Pensée,Girasol,Amapola,Clavel,Cravo,Роза,Мак,Пион,Ромашка,Бузок,サクラ,ひまわり,カント,玫瑰,牡丹,百合,장미,벚꽃,"
        "กุหลาบ,มะลิ,Melati,Mawar,Hoa mai,Hoa sen,Mama,Bitte,小鸡,奶茶,Muschel,Kitty,Möpse");
    // Splits at commas only, so a name may hold spaces, as "Ana L" does, but no comma.
    for (std::string name; std::getline(names, name, ',');) EXPECT_TRUE(IsFitForAll(name)) << name;
}
