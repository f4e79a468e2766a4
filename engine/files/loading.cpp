#include "files/loading.h"

namespace engine::files {

Loading::Loading(const Progress &progress) : told(progress) {
    result.document = std::make_unique<Document>();
    quiet = std::make_unique<WithoutUndo>(*result.document);
}

template <class Record>
RecordId<Record> Loading::add(Record record) {
    Document &d = document();
    RecordId<Record> existing = d.table<Record>().id(record.name);
    if constexpr (std::is_same_v<Record, Layout>) {
        if (!std::exchange(modelGiven, true)) existing = d.layouts().at(0).id;
    }
    try {
        if (!existing) return d.add(std::move(record));
        d.change(existing, [&](Record &r) {
            record.id = r.id;
            record.name = r.name;
            if constexpr (requires { r.space; }) record.space = r.space;
            r = std::move(record);
        });
    } catch (const Refused &) {
        note(Problem::Skipped, record.name);
    }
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

void Loading::add(Entity entity, SpaceId space) {
    try {
        document().add(std::move(entity), space);
    } catch (const Refused &refused) {
        note(Problem::Skipped, QString::fromUtf8(refused.what()));
    }
}

void Loading::note(Problem problem, const QString &detail, int count) {
    for (Loaded::Message &message : result.messages) {
        if (message.problem == problem && message.detail == detail) {
            message.count += count;
            return;
        }
    }
    result.messages.push_back({problem, detail, count});
}

void Loading::progress(double done) {
    if (told && !told(done)) throw Stopped{};
}

Loaded Loading::finish() {
    quiet.reset();
    document().forgetUndo();
    document().setModified(false);
    return std::move(result);
}

Loaded Loading::stopped() {
    quiet.reset();
    result.document.reset();
    result.messages = {{Problem::Stopped, {}}};
    return std::move(result);
}

} // namespace engine::files
