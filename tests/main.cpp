// Starts the tests of one folder, with what texts and windows need.
#include <gtest/gtest.h>

#if __has_include("aplicacion.h")
#include "aplicacion.h"
#else
#include <QApplication>
using Aplicacion = QApplication;
#endif

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    const Aplicacion application(argc, argv);
    return RUN_ALL_TESTS();
}
