/*
 * Runs one reader on a new drawing and turns whatever happens into a Loaded. The run function
 * builds the Loading and hands it to the callback, which fills it through the add functions;
 * drawing and messages are then moved out. Two exceptions steer this: Stopped drops the drawing,
 * while Refused costs one record or entity when an add catches it, and ends the reading with what
 * is there when it gets as far as run.
 */
#include "files/loading.h"

namespace engine::files {

Loading::Loading(const Progress &progress) : quiet(std::make_unique<WithoutUndo>(*drawing)), onProgress(progress) {}

Loaded Loading::run(const Progress &progress, const std::function<void(Loading &)> &read) {
    Loading loading(progress);
    try {
        read(loading);
    } catch (const Stopped &) {
        return {nullptr, {{Problem::Stopped, {}}}};
    } catch (const Refused &refused) {
        loading.note(Problem::Damaged, QString::fromUtf8(refused.what()));
    }
    loading.quiet.reset();
    loading.document().forgetUndo();
    loading.document().setModified(false);
    return {std::move(loading.drawing), loading.messages.all()};
}

template <class Record>
RecordId<Record> Loading::add(Record record) {
    Document &d = document();
    if (record.name.isEmpty()) record.name = u'?';
    RecordId<Record> existing = d.table<Record>().id(record.name);
    if constexpr (std::is_same_v<Record, Layout>) {
        // The first layout given goes to the one at place 0, even when its name matches another;
        // later ones are matched by name.
        if (!std::exchange(modelGiven, true)) existing = d.layouts().at(0).id;
    }
    try {
        if (!existing) return d.add(std::move(record));
        d.change(existing, [&](Record &r) {
            // The drawing's record keeps its id, name and space; only the rest is replaced.
            record.id = r.id;
            record.name = r.name;
            if constexpr (requires { r.space; }) record.space = r.space;
            r = std::move(record);
        });
    } catch (const Refused &) {
        note(Problem::Skipped, record.name);
    }
    // Empty after a refused new record, otherwise the id of the one that was there already.
    return existing;
}
template LayerId Loading::add(Layer);
template RecordId<Linetype> Loading::add(Linetype);
template TextStyleId Loading::add(TextStyle);
template DimensionStyleId Loading::add(DimensionStyle);
template RecordId<HatchPattern> Loading::add(HatchPattern);
template ImageId Loading::add(Image);
template BlockId Loading::add(Block);
template LayoutId Loading::add(Layout);

void Loading::add(EntityPtr entity, SpaceId space) {
    try {
        document().add(std::move(entity), space);
    } catch (const Refused &refused) {
        note(Problem::Skipped, QString::fromUtf8(refused.what()));
    }
}

void Messages::add(Loaded::Problem problem, const QString &detail, int count) {
    const auto known = [&](const QString &wanted) {
        return std::ranges::find_if(list, [&](const Loaded::Message &message) {
            return message.problem == problem && message.detail == wanted;
        });
    };
    auto message = known(detail);
    // More details than anybody reads count together.
    const bool full = message == list.end() && list.size() >= 50;
    // With 50 messages listed, a new detail is counted in the message of its problem that has no
    // detail, which is added once if it is missing.
    if (full) message = known({});
    if (message == list.end())
        list.push_back({problem, full ? QString() : detail, count});
    else
        message->count += count;
}

void Loading::progress(double done) {
    if (onProgress && !onProgress(done)) throw Stopped{};
}

} // namespace engine::files
