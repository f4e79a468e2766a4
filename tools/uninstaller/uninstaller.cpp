// Run before an installation, on Windows only: removes components that an earlier one left behind, silently and one
// after the other. Asks nothing.
#define UNICODE
#include "leftovers.h"

#include <windows.h>

namespace {

// Asks twice: first for the size in bytes, then for the text. A value that is absent or not a
// plain string gives an empty text. For "abc" the 8 bytes with the final null make room for 5
// characters, and going through c_str() drops the nulls at the end.
std::wstring text(HKEY key, const wchar_t *value) {
    DWORD bytes = 0;
    if (RegGetValueW(key, nullptr, value, RRF_RT_REG_SZ, nullptr, nullptr, &bytes)) return {};
    std::wstring found(bytes / sizeof(wchar_t) + 1, L'\0');
    bytes = static_cast<DWORD>(found.size() * sizeof(wchar_t));
    if (RegGetValueW(key, nullptr, value, RRF_RT_REG_SZ, nullptr, found.data(), &bytes)) return {};
    return found.c_str();
}

// Of the whole machine: a user's own list could name any command.
std::vector<Installed> installed() {
    std::vector<Installed> list;
    // The 32-bit list comes second, and findLeftovers keeps the last entry of a kind, so that one
    // wins if both views have it.
    for (const REGSAM view : {KEY_WOW64_64KEY, KEY_WOW64_32KEY}) {
        HKEY all;
        if (RegOpenKeyExW(HKEY_LOCAL_MACHINE, L"SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Uninstall", 0,
                          KEY_READ | view, &all))
            continue;
        // A key's name has at most 255 characters, plus the null.
        wchar_t name[256];
        // The call overwrites size with the length of the name found, so it is set to 256 again
        // before each one.
        for (DWORD i = 0, size = 256; !RegEnumKeyExW(all, i, name, &size, nullptr, nullptr, nullptr, nullptr);
             ++i, size = 256) {
            HKEY one;
            if (RegOpenKeyExW(all, name, 0, KEY_READ | view, &one)) continue;
            if (Installed entry{text(one, L"DisplayName"), text(one, L"UninstallString")};
                !entry.name.empty() && !entry.command.empty())
                list.push_back(std::move(entry));
            RegCloseKey(one);
        }
        RegCloseKey(all);
    }
    return list;
}

// Waits until it has ended; meanwhile the window keeps painting.
void run(std::wstring command) {
    // An empty command stands for a component that is not there.
    if (command.empty()) return;
    STARTUPINFOW start{};
    start.cb = sizeof start;
    start.dwFlags = STARTF_USESHOWWINDOW;
    start.wShowWindow = SW_SHOWNORMAL;
    PROCESS_INFORMATION process;
    // CreateProcessW may write into the command line, so it gets this function's own copy. With no
    // program named apart, Windows takes it from the start of that line, hence the quotes that
    // removal() adds.
    if (!CreateProcessW(nullptr, command.data(), nullptr, nullptr, FALSE, NORMAL_PRIORITY_CLASS | CREATE_NEW_CONSOLE,
                        nullptr, nullptr, &start, &process))
        return;
    CloseHandle(process.hThread);
    // The result is WAIT_OBJECT_0 + 1 while messages wait; the end of the process, or a failed
    // wait, leaves the loop.
    while (MsgWaitForMultipleObjects(1, &process.hProcess, FALSE, INFINITE, QS_ALLINPUT) == WAIT_OBJECT_0 + 1)
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
            DispatchMessageW(&message);
    CloseHandle(process.hProcess);
}

} // namespace

int WINAPI WinMain(HINSTANCE instance, HINSTANCE, LPSTR, int) {
    const Leftovers found = findLeftovers(installed());
    if (!found.any) return 0;

    WNDCLASSW look{};
    look.lpfnWndProc = DefWindowProcW;
    look.hInstance = instance;
    // A system colour serves as a class brush when 1 is added to it.
    look.hbrBackground = reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1);
    look.lpszClassName = L"Instalador";
    RegisterClassW(&look);
    const HWND window = CreateWindowExW(0, L"Instalador", L"Instalador", WS_POPUP | WS_VISIBLE, 532, 364, 142, 254,
                                        nullptr, nullptr, instance, nullptr);
    // Paints at once, before the message box takes over.
    UpdateWindow(window);
    MessageBoxW(window,
                L"A previous  installation  has been found and it is necessary to\r\n"
                L"proceed with the uninstallation of some components in order\r\n"
                L"to continue with the current installation.\r\n"
                L"This may take several minutes.",
                L"Instalador", MB_OK);
    // One after the other, as Windows Installer carries out one installation at a time.
    run(found.converter);
    run(found.modules);
    DestroyWindow(window);
    return 0;
}
