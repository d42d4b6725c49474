#pragma once
#include "engine/widgets/Selectable.h"

namespace engine {

class Text;

// One line that the player types.
class InputField : public Selectable,
                   public PointerClickHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public UpdateSelectedHandler,
                   public SubmitHandler {
public:
    Listeners<std::string> onChanged; // for the player's edits only
    Listeners<std::string> onEnd;     // the focus has gone, or Return was pressed

    // Return in a form: the first field that is still empty takes the focus, else the one after that in which it was
    // pressed. False: nothing is left to be written.
    static bool activateNextIn(const Object& form);

    const std::string& text() const { return text_; }
    void setText(const std::string& text);                 // neither cut nor told
    int characterLimit() const { return characterLimit_; } // UTF-16 units; 0 = none
    void setCharacterLimit(int limit) { characterLimit_ = limit; }
    bool isFocused() const { return focused_; }
    // Takes the focus in the late update, since the mouse clears the selection after every release.
    void activate() { wantsFocus_ = true; }
    void deactivate();
    Text* textComponent() const { return textComponent_; }
    void setTextComponent(Text* text);

    void pointerClick(PointerEvent& event) override;
    void beginDrag(PointerEvent& event) override;
    void drag(PointerEvent& event) override;
    void updateSelected(PointerEvent& event) override;
    void submit(PointerEvent& event) override;
    void deselect(PointerEvent& event) override;
    void eachLateUpdate() override;
    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

private:
    void show();
    int indexAt(PointerEvent& event) const;
    std::u16string seen(const std::string& text) const;

    Ref<Text> textComponent_;
    Ref<Graphic> placeholder_;
    Ref<Graphic> caret_; // made when it is first needed
    std::string text_;
    int characterLimit_ = 0;
    int cursor_ = 0, mark_ = 0;
    Colour selectionColor_{0.66f, 0.81f, 1, 0.75f};
    bool readOnly_ = false, hidden_ = false, focused_ = false, wantsFocus_ = false;
    bool optional_ = false; // Return leads past it
    double since_ = 0;
    int64_t returned_ = -1; // the frame in which Return has ended it
};

}
