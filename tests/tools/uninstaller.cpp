#include "../../tools/uninstaller/leftovers.h"

#include <gtest/gtest.h>

TEST(Uninstaller, RemovesInPlaceOfInstalling) {
    const std::pair<const wchar_t *, const wchar_t *> cases[] = {
        {L"MsiExec.exe /I{12-AB}", L"MsiExec.exe /X{12-AB} /quiet"},
        {L"msiexec /i {12-AB}", L"msiexec /X {12-AB} /quiet"},
        {L"MsiExec.exe /X{12-AB}", L"MsiExec.exe /X{12-AB} /quiet"},
        {L"MsiExec.exe /Ix /I\"C:/Install/a.msi\"", L"MsiExec.exe /Ix /X\"C:/Install/a.msi\" /quiet"},
        {L"C:\\Program Files\\I/O /Ion\\out.exe /I", L"\"C:\\Program Files\\I/O /Ion\\out.exe\" /I /quiet"},
        {L"\"C:\\Program Files\\out.exe\" -a", L"\"C:\\Program Files\\out.exe\" -a /quiet"},
    };
    for (const auto &[command, expected] : cases)
        EXPECT_EQ(removal(command), expected);
}

TEST(Uninstaller, KnowsItsComponentsByName) {
    const Leftovers found = findLeftovers({{L"Zodezoraravo Modules", L"first"},
                                           {L"DrawEngine Lite with Zodezoraravo", L"lite"},
                                           {L"DRAWENGINE FILE CONVERTER 4", L"other"},
                                           {L"My zodezoraravo", L"last"}});
    EXPECT_TRUE(found.any);
    EXPECT_EQ(found.converter, L"");
    EXPECT_EQ(found.modules, L"last /quiet");
    EXPECT_TRUE(findLeftovers({{L"DrawEngine Lite", L"x"}}).any);
    EXPECT_FALSE(findLeftovers({{L"Writer", L"x"}}).any);
}
