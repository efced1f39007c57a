#include "engine/scene/Camera.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <gmock/gmock.h>

TEST(Ui, Lives) {
    World world;
    UiEvents events(world);
    Painter painter;
    SceneObject& o = world.root.AddChild("a");
    o.size = {2, 2};
    o.Add<Box>();
    int clicks = 0;
    o.Add<Button>().click.Add([&] { ++clicks; });
    world.Frame(1 / 60., &painter);
    Input::Add({Input::Touch::Phase::Down, 0, Screen::size / 2});
    world.Frame(1 / 60., &painter);
    Input::Add({Input::Touch::Phase::Up, 0, Screen::size / 2});
    world.Frame(1 / 60., &painter);
    EXPECT_EQ(clicks, 1);
}
