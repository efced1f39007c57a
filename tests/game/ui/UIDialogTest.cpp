#include "game/ui/UIDialog.h"

#include "game/core/LocalizationManager.h"
#include "game/platform/SoundManager.h"
#include "tests/game/ui/ScreenTest.h"

struct UIDialogTest : ScreenTest {
    void Play(const std::string& lines) {
        dialog->Play(FromText<std::vector<DialogLine>>(lines), {&Ui(), [this] { ended++; }});
    }
    void TapAnywhere() { Tap(*dialog->object); }
    SceneObject* Character(const std::string& name) {
        for (auto each : dialog->object->AllBelow<Skeleton>(true))
            if (each->object->name == name) return each->object;
        return nullptr;
    }
    int Shown() {
        int shown = 0;
        for (auto& letter : text->Letters().glyphs) shown += letter.visible;
        return shown;
    }

    Ref<UIDialog> dialog = Layouts::Create("Dialog", Ui().FlyingParent()).Get<UIDialog>();
    Label* text = dialog->object->Find("Root/Panel/Text")->Get<Label>();
    SceneObject* arrow = dialog->object->Find("Root/Panel/Arrow");
    int ended = 0;
};

TEST_F(UIDialogTest, ATapCompletesTheTextAndTheNextOneGoesOn) {
    dialog->Play("DialogExcel.Tutorial_Normal, GoInGame_01", {&Ui(), [this] { ended++; }});
    Frames(1);
    int shown = Shown();
    EXPECT_GT(shown, 5);
    EXPECT_LT(shown, 40);
    TapAnywhere();
    Frames(0.1);
    EXPECT_EQ(Shown(), int(text->Letters().glyphs.size()));
    EXPECT_TRUE(arrow->Active());
    std::string first = text->text;
    TapAnywhere();
    Frames(0.1);
    EXPECT_NE(text->text, first);
    EXPECT_FALSE(arrow->Active());
    for (int i = 0; i < 4; i++) {
        TapAnywhere();
        Frames(0.1);
    }
    EXPECT_EQ(ended, 0);
    Frames(1.2);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(dialog->IsPlaying());
}

TEST_F(UIDialogTest, TheSpeakerStandsOut) {
    Play(R"([{"mainTextKey": "ok", "spineName": "Eden", "spineDirection": "left"},
             {"mainTextKey": "ok", "spineName": "Thistle"}, {"isClear": true},
             {"mainTextKey": "ok", "spineName": "Eden"}])");
    Frames(2);
    SceneObject *eden = Character("Eden"), *thistle = Character("Thistle");
    EXPECT_EQ(eden->scale.x, -1);
    EXPECT_FALSE(thistle->ActiveInTree());
    TapAnywhere();
    Frames(2);
    EXPECT_FLOAT_EQ(thistle->Parent()->scale.x, 1.2f);
    EXPECT_FLOAT_EQ(eden->Parent()->scale.x, 0.8f);
    EXPECT_NE(eden->Get<Skeleton>()->color, Color());
    EXPECT_EQ(thistle->Get<Skeleton>()->color, Color());
    TapAnywhere();
    Frames(2);
    // She went out on the left and comes back on the right.
    EXPECT_EQ(eden->scale.x, 1);
    EXPECT_LT(eden->Parent()->position.x, 0);
    EXPECT_FLOAT_EQ(thistle->Parent()->position.x, 0);
}

TEST_F(UIDialogTest, PicturesAndMusicLastAsLongAsTheDialogue) {
    SoundManager::PlayBgm(BgmId::BGM_area);
    SceneObject* background = dialog->object->Find("Background");
    Play(R"([{"backgroundName": "House", "bgmName": "BGM_dark"}, {"backgroundName": "Tree", "bgmName": "no music"}])");
    Frames(2);
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_dark);
    TapAnywhere();
    Frames(2);
    EXPECT_EQ(background->ChildCount(), 2);
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_dark);
    TapAnywhere();
    Frames(3);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(background->Active());
    EXPECT_EQ(background->ChildCount(), 0);
}

TEST_F(UIDialogTest, TheEndIsAlwaysTold) {
    Play(R"([{"isClear": true}])");
    Play(R"([{"mainTextKey": "ok"}])"); // dropped, since one plays
    Frames(1.2);
    EXPECT_EQ(ended, 1);
    Play("[]");
    EXPECT_EQ(ended, 2);
    dialog->Play("DialogExcel.Tutorial_Normal, Nonsense", {&Ui(), [this] { ended++; }});
    EXPECT_EQ(ended, 3);
    EXPECT_THAT(std::exchange(log.errors, {}), testing::ElementsAre(testing::HasSubstr("Nonsense")));
}

TEST_F(UIDialogTest, ShippedDialoguesNameWhatThereIs) {
    LocalizationManager::Instance().LoadTextTables({"Common"}); // as every scene does
    for (auto& folder : std::filesystem::directory_iterator(Content::Path("tables"))) {
        std::string table = folder.path().filename();
        if (!table.starts_with("Dialog")) continue;
        for (auto& file : std::filesystem::directory_iterator(folder)) {
            auto lines = UIDialog::Read(table + ", " + file.path().stem().string());
            EXPECT_FALSE(lines.empty()) << file;
            for (auto& line : lines) {
                for (auto& key : {line.nameKey, line.mainTextKey})
                    EXPECT_TRUE(key.empty() || LocalizationManager::Instance().TryGetText(key).first) << key;
                SceneObject* character = line.spineName.empty() ? nullptr : Character(line.spineName);
                ASSERT_EQ(!character, line.spineName.empty()) << line.spineName;
                bool canDo = line.spineAnimation.empty() || character->Get<Skeleton>()->Has(line.spineAnimation);
                EXPECT_TRUE(canDo) << line.spineAnimation;
                EXPECT_TRUE(line.bgmName.empty() || ParseEnum<BgmId>(line.bgmName)) << line.bgmName;
            }
        }
    }
}
