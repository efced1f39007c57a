/*
 * Plays dialogues on the real stage and follows the text, the speakers, the pictures and the music
 * through taps and passing time. The fixture's Play hands over lines written as JSON, Look then
 * picks up the stage's parts, and the shared counter ended grows with each callback. The last test
 * plays nothing: it reads the shipped tables and looks up the names they use.
 */
#include "game/ui/UIDialog.h"

#include "game/core/LocalizationManager.h"
#include "game/platform/SoundManager.h"
#include "tests/game/ui/ScreenTest.h"

struct UIDialogTest : ScreenTest {
    // Looks up the stage's parts only if no dialogue ran before and one runs now. Lines that are
    // dropped or end at once therefore leave the pointers as they were.
    void Play(const std::string& lines) {
        const bool isFirst = !UIDialog::Current();
        UIDialog::Play(FromText<std::vector<DialogLine>>(lines), {&Ui(), [this] { ended++; }});
        if (isFirst && UIDialog::Current()) Look();
    }
    // The label and the arrow are plain pointers into the stage, so they must not be used once the
    // dialogue has ended. The Ref turns false by then and can still be asked.
    void Look() {
        dialog = UIDialog::Current();
        text = dialog->object->Find("Root/Panel/Text")->Get<Label>();
        arrow = dialog->object->Find("Root/Panel/Arrow");
    }
    void TapAnywhere() { Tap(*dialog->object); }
    SceneObject* Character(const std::string& figure) {
        for (auto each : dialog->object->AllBelow<Skeleton>(true))
            if (each->figure == figure) return each->object;
        return nullptr;
    }
    // Counts the letters already typed out: each glyph has a visible flag, which adds 1 or 0.
    int Shown() {
        int shown = 0;
        for (auto& letter : text->Letters().glyphs) shown += letter.visible;
        return shown;
    }

    Ref<UIDialog> dialog;
    Label* text = nullptr;
    SceneObject* arrow = nullptr;
    int ended = 0;
};

TEST_F(UIDialogTest, ATapCompletesTheTextAndTheNextOneGoesOn) {
    // Goes past the fixture's Play, since the lines come from a table by name, and so has to call
    // Look itself.
    UIDialog::Play("DialogExcel.Tutorial_Normal, IDLink_01", {&Ui(), [this] { ended++; }});
    Look();
    Frames(1);
    int shown = Shown();
    EXPECT_GT(shown, 5);
    EXPECT_LT(shown, 40);
    TapAnywhere();
    Frames(0.1);
    EXPECT_EQ(Shown(), int(text->Letters().glyphs.size()));
    EXPECT_TRUE(arrow->Active());
    std::string first = text->text;
    // This tap comes 0.1 seconds after the text was completed and is ignored. The next one, 0.3
    // seconds later, goes on.
    TapAnywhere();
    Frames(0.3);
    EXPECT_EQ(text->text, first) << "nobody reads so fast";
    TapAnywhere();
    Frames(0.1);
    EXPECT_NE(text->text, first);
    EXPECT_FALSE(arrow->Active());
    for (int i = 0; i < 4; i++) {
        TapAnywhere();
        Frames(0.5);
    }
    EXPECT_EQ(ended, 0);
    // The taps have used up the lines, but the callback waits until the stage has left, which
    // takes up to 1.2 seconds more.
    Frames(1.2);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(dialog) << "the stage has gone";
}

TEST_F(UIDialogTest, AThumbMayRestAsLongAsItLikes) {
    Play(R"([{"mainTextKey": "ok"}, {"mainTextKey": "close"}])");
    Frames(2);
    const std::string first = text->text;
    // The text is complete after two seconds, so a tap would go on. Touching down alone must not
    // do it however long it lasts; lifting the finger does.
    Touch(*dialog->object, Input::Touch::Phase::Down);
    Frames(2);
    EXPECT_EQ(text->text, first);
    Touch(*dialog->object, Input::Touch::Phase::Up);
    Frames(1);
    EXPECT_NE(text->text, first);
}

TEST_F(UIDialogTest, TheSpeakerStandsOut) {
    // The third entry clears the stage and needs no tap of its own: the second tap below leads
    // through it to the fourth line.
    Play(R"([{"mainTextKey": "ok", "spineName": "CHAR_EDEN", "spineDirection": "left"},
             {"mainTextKey": "ok", "spineName": "CHAR_THISTLE"}, {"isClear": true},
             {"mainTextKey": "ok", "spineName": "CHAR_EDEN"}])");
    Frames(2);
    SceneObject* eden = Character("CHAR_EDEN");
    // A figure on the left is mirrored, hence the negative scale.
    EXPECT_EQ(eden->scale.x, -1);
    EXPECT_FALSE(Character("CHAR_THISTLE")) << "he hasn't spoken yet";
    TapAnywhere();
    Frames(2);
    SceneObject* thistle = Character("CHAR_THISTLE");
    // The size of speaking and listening lies on the parent, 1.2 against 0.8, so it doesn't
    // disturb the mirroring, which uses the figure's own scale.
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
    // The second bgmName matches no track, which must leave BGM_dark playing instead of stopping
    // it.
    Play(R"([{"backgroundName": "House", "bgmName": "BGM_dark"}, {"backgroundName": "Tree", "bgmName": "no music"}])");
    Frames(2);
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_dark);
    TapAnywhere();
    Frames(2);
    // The second picture is added to the first one, which stays below Background.
    EXPECT_EQ(dialog->object->Find("Background")->ChildCount(), 2);
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_dark);
    TapAnywhere();
    Frames(3);
    EXPECT_EQ(ended, 1);
}

TEST_F(UIDialogTest, TheEndIsAlwaysTold) {
    Play(R"([{"isClear": true}])");
    Play(R"([{"mainTextKey": "ok"}])"); // dropped, since one plays
    // A lone clear ends without a tap. The count is 1 and not 2 because the callback of the
    // dropped dialogue isn't called.
    Frames(1.2);
    EXPECT_EQ(ended, 1);
    Play("[]");
    // With no lines the callback comes at once, before another frame has passed.
    EXPECT_EQ(ended, 2);
    UIDialog::Play("DialogExcel.Tutorial_Normal, Nonsense", {&Ui(), [this] { ended++; }});
    EXPECT_EQ(ended, 3);
    // A table that can't be found still calls back, and leaves one error naming it. The exchange
    // takes that error out of the log.
    EXPECT_THAT(std::exchange(log.errors, {}), testing::ElementsAre(testing::HasSubstr("Nonsense")));
}

TEST_F(UIDialogTest, TheBackKeyIsATapOnTheText) {
    Play(R"([{"mainTextKey": "ok"}, {"mainTextKey": "no"}])");
    Frames(2);
    PressBack();
    EXPECT_FALSE(Ui().IsOpenPopup());
    Frames(0.1);
    EXPECT_EQ(text->text, LocalizationManager::Instance().GetText("no"));
}

TEST_F(UIDialogTest, ShippedDialoguesNameWhatThereIs) {
    LocalizationManager::Instance().LoadTextTables({"Dialog"});
    LocalizationManager::Instance().LoadTextTables({"Common", "Event"}); // as the town and its board do
    for (auto& folder : std::filesystem::directory_iterator(Content::Path("tables"))) {
        std::string table = folder.path().filename();
        if (!table.starts_with("Dialog")) continue;
        for (auto& file : std::filesystem::directory_iterator(folder)) {
            // Builds the same kind of name as the first test uses: folder
            // DialogExcel.Tutorial_Normal and file stem IDLink_01 give
            // "DialogExcel.Tutorial_Normal, IDLink_01".
            auto lines = UIDialog::Read(table + ", " + file.path().stem().string());
            EXPECT_FALSE(lines.empty()) << file;
            for (auto& line : lines) {
                for (auto& key : {line.nameKey, line.mainTextKey})
                    EXPECT_TRUE(key.empty() || LocalizationManager::Instance().TryGetText(key).first) << key;
                if (line.spineName.empty()) continue;
                // An ASSERT, so that the test stops before Find is asked for a figure that doesn't
                // exist.
                ASSERT_TRUE(Figure::Exists(line.spineName)) << line.spineName;
                const bool canDo = Figure::Find(line.spineName).clips.contains(line.spineAnimation);
                EXPECT_TRUE(canDo || line.spineAnimation.empty()) << line.spineAnimation;
                EXPECT_TRUE(line.bgmName.empty() || ParseEnum<BgmId>(line.bgmName)) << line.bgmName;
            }
        }
    }
}
