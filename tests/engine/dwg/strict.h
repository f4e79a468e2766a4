// Reads a sound DWG file: every object must end exactly where its size says, and all check sums must be right.
#pragma once

#include "files/dwg/container.h"
#include "files/dwg/file_reader.h"

#include <gtest/gtest.h>

namespace engine::files {

inline Loaded readSound(const QByteArray &file) {
    const dwg::Container container = dwg::openContainer(file);
    EXPECT_EQ(container.damages, 0);
    Loaded loaded = Loading::run({}, [&](Loading &loading) {
        dwg::FileReader reader(container, loading);
        reader.read();
        EXPECT_EQ(reader.misread, 0);
    });
    for (const Loaded::Message &message : loaded.messages)
        EXPECT_TRUE(message.problem == Loaded::Problem::Skipped || message.problem == Loaded::Problem::Redrawn ||
                    message.problem == Loaded::Problem::Loosened)
            << message.detail.toStdString();
    return loaded;
}

} // namespace engine::files
