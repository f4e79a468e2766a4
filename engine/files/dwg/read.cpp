// Reads DWG files from R14 to 2018.
#include "files/dwg/container.h"
#include "files/dwg/teller.h"

namespace engine::files::dwg {

Loaded read(QByteArrayView data, const Progress &progress) {
    Container container;
    try {
        container = openContainer(data);
    } catch (const Refusal &refusal) {
        return {nullptr, {{refusal.problem, refusal.detail}}};
    } catch (const Damaged &) {
        return {nullptr, {{Loaded::Problem::Damaged, {}}}};
    }
    return Loading::run(progress, [&](Loading &loading) { Teller(container, loading).tellAll(); });
}

} // namespace engine::files::dwg
