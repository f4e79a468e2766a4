// Reads DWG files from R14 to 2018.
#include "files/dwg/container.h"
#include "files/dwg/file_reader.h"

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
    // Both failures above end without a drawing. From here on the container is only referred to,
    // so it must stay alive until run returns.
    return Loading::run(progress, [&](Loading &loading) { FileReader(container, loading).read(); });
}

} // namespace engine::files::dwg
