/*
 * Gives a button its text, action, size and colours from code. Make instantiates a layout and
 * fills it in; MakeCommon does so with the layout "Button" and adds size and colour. Both return
 * null if that fails, so callers have to check.
 */
#include "game/ui/UIButtonController.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Box.h"
#include "game/ui/AddressableInstantiator.h"

REGISTER(UIButtonController, buttonText, isClickSoundPlay)

void UIButtonController::SetText(const std::string& text) {
    if (buttonText) buttonText->text = text;
}

void UIButtonController::SetOnClickAction(Callback<> action) {
    // Whatever else listens to the click goes too, not only an action set here before.
    GetButton().click.Clear();
    GetButton().click.Add(this, [action = std::move(action)] {
        if (Input::Leader() < 0) action(); // no other finger is about to do something
    });
}

void UIButtonController::SetSize(ButtonSize size) {
    if (size == ButtonSize::None) return;
    LayoutBuilder builder;
    Vec2 value;
    // Read like a field of a layout, so that the size's name is looked up among the values of the
    // style.
    ReadField({"size", NameOf(size), builder}, *object, value);
    object->SetRectSize(value);
}

void UIButtonController::SetColor(ButtonColor color) {
    if (color == ButtonColor::None) return;
    std::string name = NameOf(color);
    // The styles begin with a small letter: BlueGreen takes "Button/blueGreen" for the box and
    // "ButtonText/blueGreen" for the text.
    name[0] = char(std::tolower(name[0]));
    if (auto box = object->Get<Box>()) Styles::Apply(*box, "Button/" + name);
    if (buttonText) Styles::Apply(*buttonText, "ButtonText/" + name);
}

UIButtonController* UIButtonController::Make(const std::string& layout, SceneObject* parent, const std::string& text,
                                             Callback<> action) {
    auto button = AddressableInstantiator::Instantiate<UIButtonController>(layout, parent);
    if (!button) return nullptr;
    button->SetText(text);
    // Without an action the click stays as the layout has it.
    if (action) button->SetOnClickAction(std::move(action));
    return button;
}

UIButtonController* UIButtonController::MakeCommon(ButtonSize size, ButtonColor color, SceneObject* parent,
                                                   const std::string& text, Callback<> action) {
    auto button = Make("Button", parent, text, std::move(action));
    if (!button) return nullptr;
    button->SetSize(size);
    button->SetColor(color);
    return button;
}
