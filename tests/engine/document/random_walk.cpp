// Changes of every kind in random order: undo and redo bring back each state, and searches never lag behind.
#include "../describe.h"
#include "../sample_document.h"

#include "document/editing.h"

#include <gtest/gtest.h>
#include <random>
#include <set>

using namespace engine;

namespace {

class Walker {
public:
    Walker(unsigned seed, const sample::Drawing &sample) : d(sample.document), source(sample.document), random(seed) {}

    Document d;
    int upTo(int n) { return int(random() % unsigned(std::max(n, 1))); }

    void change(int depth = 0) {
        const SpaceId space = anySpace();
        std::vector<Id> some = d.ids(space);
        std::erase_if(some, [&](Id) { return upTo(4) > 0; });
        const Id one = some.empty() ? Id{} : some.front();
        const Transform by = Transform::move({double(upTo(5)), -1}) * Transform::rotate({}, upTo(4));
        switch (upTo(20)) {
        case 0:
        case 1:
            d.insertFrom(source, std::vector{any(source.ids(source.model()))}, by, space);
            break;
        case 2:
            d.change(one, [&](Entity &e) { (e = transformed(e, by)).color = Color(upTo(255)); });
            break;
        case 3:
            editing::transform(d, some, by);
            break;
        case 4:
            d.copy(some, by);
            break;
        case 5:
            d.remove(one);
            break;
        case 6:
            d.bringToFront(one);
            break;
        case 7:
            d.sendToBack(one);
            break;
        case 8:
            editing::explode(d, one);
            break;
        case 9:
            d.add(Layer{.name = newName()});
            break;
        case 10:
            d.change(any(d.layers()), [&](Layer &l) { l.name = newName(); });
            break;
        case 11:
            d.change(any(d.textStyles()), [&](TextStyle &s) { s.widthFactor = 1 + upTo(3); });
            break;
        case 12:
            d.change(any(d.dimensionStyles()), [&](DimensionStyle &s) { s.arrowSize = 1 + upTo(3); });
            break;
        case 13:
            d.remove(any(d.layers())) || d.remove(any(d.blocks())) || d.purge<Block>();
            break;
        case 14:
            d.defineBlock(d.blocks()[any(d.blocks())].name, {}, copies(some));
            break;
        case 15:
            d.change(any(d.blocks()), [&](Block &b) { (b.base.x += 1, b.name = newName()); });
            break;
        case 16:
            d.copyLayout(any(d.layouts()), newName());
            break;
        case 17:
            d.moveRecord(any(d.layouts()), upTo(4));
            break;
        case 18:
            d.changeCurrent([&](Current &c) { c.layer = any(d.layers()); });
            break;
        case 19: {
            Undo inner(d);
            for (int n = depth < 3 ? upTo(5) : 0; n > 0; --n)
                change(depth + 1);
            if (upTo(2)) inner.commit();
        }
        }
    }

private:
    template <class T>
    T any(const std::vector<T> &all) {
        return all.at(upTo(int(all.size())));
    }
    template <class Record>
    RecordId<Record> any(const Table<Record> &table) {
        return table.at(upTo(table.count())).id;
    }
    SpaceId anySpace() {
        if (upTo(2)) return d.model();
        return upTo(2) ? d.blocks()[any(d.blocks())].space : d.layouts()[any(d.layouts())].space;
    }
    std::vector<Entity> copies(const std::vector<Id> &ids) {
        std::vector<Entity> all;
        for (const Id id : ids)
            all.push_back(d[id]);
        return all;
    }
    QString newName() { return QStringLiteral("N%1").arg(++names); }
    const Document &source;
    std::mt19937 random;
    int names = 0;
};

void expectSameFound(const Document &d) {
    const Document fresh(d); // finds without what is remembered of earlier states
    for (int i = 0; i < 5; ++i) {
        const Box window({8. * i, 0}, {8. * i + 10, 40});
        EXPECT_EQ(d.in(window, Reach::Inside), fresh.in(window, Reach::Inside));
        EXPECT_EQ(d.in(window, Reach::Crossing), fresh.in(window, Reach::Crossing));
    }
}

TEST(RandomWalk, EveryStateComesBack) {
    const sample::Drawing sample;
    for (unsigned seed = 1; seed <= 6 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Walker walker(seed, sample);
        Document &d = walker.d;
        std::vector<QStringList> states{sample::describe(d)};
        std::vector<std::pair<std::unique_ptr<const Document>, QStringList>> copies; // stay as they were made
        for (int step = 0; step < 60; ++step) {
            const auto before = d.version();
            Undo group(d);
            try {
                walker.change();
                walker.change();
            } catch (const Refused &) { // what was done before stays in the group
            }
            if (walker.upTo(5) == 0) {
                group.rollBack();
                ASSERT_EQ(sample::describe(d), states.back());
            }
            group.commit();
            if (d.version() != before) states.push_back(sample::describe(d));
            if (step % 10 == 0) {
                expectSameFound(d);
                copies.emplace_back(std::make_unique<Document>(d), sample::describe(d));
            }
        }
        for (std::size_t i = states.size() - 1; i-- > 0;) {
            ASSERT_TRUE(d.undo());
            ASSERT_EQ(sample::describe(d), states[i]);
        }
        EXPECT_FALSE(d.canUndo());
        expectSameFound(d);
        for (std::size_t i = 1; i < states.size(); ++i) {
            ASSERT_TRUE(d.redo());
            ASSERT_EQ(sample::describe(d), states[i]);
        }
        expectSameFound(d);
        for (const auto &[copy, state] : copies)
            EXPECT_EQ(sample::describe(*copy), state);
    }
}

} // namespace
