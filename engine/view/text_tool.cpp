// The tool that edits a text in its place.
#include "view/tools.h"

#include <QPointer>

namespace engine::tools {

bool editText(DrawingView &view, Id id) {
    Document &document = view.document();
    const EntityPtr entity = document.find(id);
    if (!entity) return false;
    const auto *several = entity->as<MultilineText>();
    const Text *format = several ? &several->text : entity->as<Text>();
    if (!format) return false;
    struct Hidden { // the old text, while the new one is typed over it
        QPointer<DrawingView> view;
        Id id;
        ~Hidden() {
            if (view) view->document().hide(id, false);
        }
    } hidden{&view, id};
    document.hide(id);
    const auto typed = several ? view.askText(*several) : view.askText(*format);
    if (!typed || typed->trimmed().isEmpty() || *typed == format->string) return false;
    document.change(id, [&](Entity &changed) {
        (several ? changed.as<MultilineText>()->text : *changed.as<Text>()).string = *typed;
    });
    return true;
}

} // namespace engine::tools
