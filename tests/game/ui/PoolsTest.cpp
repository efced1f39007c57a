/*
 * Checks how pooled objects are reused, limited in number and dropped with their scene, and how
 * objects are found by tag. Comparing pointers tells a reused object from a new one, and a Ref
 * that has become empty shows that its object was destroyed.
 */
#include "game/core/SceneManager.h"
#include "game/ui/AddressableObjectPools.h"
#include "game/ui/TagRegistry.h"
#include "tests/game/core/GameTest.h"

namespace {

class PoolsTest : public GameTest {};

TEST_F(PoolsTest, ReleasedObjectsComeBackTheLastOneFirst) {
    SceneObject* first = AddressableObjectPools::Get("Badge");
    SceneObject* second = AddressableObjectPools::Get("Badge");
    ASSERT_TRUE(first && second && first != second);
    AddressableObjectPools::Release(first);
    AddressableObjectPools::Release(second);
    EXPECT_FALSE(second->ActiveInTree());
    // A second release and an unknown name log one error each. The object must not enter the pool
    // twice, or the last two calls of Get for Badge would both return second.
    AddressableObjectPools::Release(second);
    EXPECT_EQ(log.errors.size(), 1);
    EXPECT_FALSE(AddressableObjectPools::Get("NoSuchThing"));
    EXPECT_EQ(log.errors.size(), 2);
    log.errors.clear();
    // Pools are kept apart by name, so a resting Badge is not handed out as a Check.
    EXPECT_NE(AddressableObjectPools::Get("Check"), second);
    EXPECT_EQ(AddressableObjectPools::Get("Badge"), second);
    EXPECT_EQ(AddressableObjectPools::Get("Badge"), first);
    EXPECT_TRUE(first->ActiveInTree());
}

TEST_F(PoolsTest, KeepNoMoreThanAHundred) {
    std::vector<Ref<SceneObject>> objects(101);
    for (auto& object : objects) object = AddressableObjectPools::Get("Badge");
    for (auto& object : objects) AddressableObjectPools::Release(object);
    Frames(0.1);
    // There is room for 100, so the last of the 101 is destroyed and objects[99] is the next to be
    // handed out.
    EXPECT_FALSE(objects[100]);
    EXPECT_EQ(AddressableObjectPools::Get("Badge"), objects[99]);
}

TEST_F(PoolsTest, GiveNothingWhileASceneLoadsAndLoseWhatRestsWithIt) {
    Ref<SceneObject> object = AddressableObjectPools::Get("Badge");
    AddressableObjectPools::Release(object);
    SceneManager::Instance()->SceneLoad("IntroScene");
    // The scene is still loading until the frames below have run.
    EXPECT_FALSE(AddressableObjectPools::Get("Badge"));
    Frames(1);
    EXPECT_FALSE(object);
    EXPECT_TRUE(AddressableObjectPools::Get("Badge"));
}

TEST_F(PoolsTest, ObjectsGoBackByThemselvesEachTimeTheyAppear) {
    SceneObject* object = AddressableObjectPools::Get("Badge");
    // Switched off so that destroyTime is set before the object appears and its time starts.
    object->SetActive(false);
    object->Add<PoolableAddressableObjectAutoDestroy>().destroyTime = 0.5;
    object->SetActive(true);
    // It is there after 0.4 s and gone after 0.6 s. Get makes it appear again, and the second
    // round shows that the time starts afresh.
    for (int i = 0; i < 2; i++) {
        Frames(0.4);
        EXPECT_TRUE(object->ActiveInTree());
        Frames(0.2);
        EXPECT_FALSE(object->ActiveInTree());
        EXPECT_EQ(AddressableObjectPools::Get("Badge"), object);
    }
}

TEST_F(PoolsTest, TaggedObjectsAreFoundByWhatTheyHave) {
    SceneObject& empty = world->root.AddChild("Empty");
    SceneObject& full = world->root.AddChild("Full");
    auto& component = full.Add<PoolableAddressableObjectAutoDestroy>();
    TagRegistry::Register("Lamp", empty);
    TagRegistry::Register("Lamp", full);
    // The first registered object that has the wanted type is returned: Component passes over
    // empty, which has none, and AutoTag matches neither.
    EXPECT_EQ(TagRegistry::Get<SceneObject>("Lamp"), &empty);
    EXPECT_EQ(TagRegistry::Get<Component>("Lamp"), &component);
    EXPECT_FALSE(TagRegistry::Get<AutoTag>("Lamp"));
    empty.DestroyNow();
    EXPECT_EQ(TagRegistry::Get<SceneObject>("Lamp"), &full);
}

} // namespace
