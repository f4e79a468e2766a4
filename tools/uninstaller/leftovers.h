// What the uninstaller decides: which entries of the list of installed programs are components that an earlier
// installation left behind, and how each is removed.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

struct Installed {
    std::wstring name, command; // as the list shows it, and what it runs to uninstall or change it
};

struct Leftovers {
    bool any = false;                // worth telling the user
    std::wstring converter, modules; // command lines that remove them; empty: not there
};

// Only the letters that the names have: independent of the user's language.
inline wchar_t capital(wchar_t c) {
    return c >= L'a' && c <= L'z' ? static_cast<wchar_t>(c - L'a' + L'A') : c;
}
inline std::wstring capitals(std::wstring text) {
    std::transform(text.begin(), text.end(), text.begin(), capital);
    return text;
}

// The installer's switch that installs becomes the one that removes, and a program in a folder with blanks is quoted:
// otherwise Windows would first try what lies before the blank.
inline std::wstring removal(std::wstring command) {
    constexpr std::wstring_view blanks = L" \t";
    const std::size_t first = std::min(command.find_first_not_of(blanks), command.size());
    command.erase(0, first);
    std::size_t end; // of the program
    if (command.starts_with(L'"')) {
        end = command.find(L'"', 1);
        end = end == command.npos ? command.size() : end + 1;
    } else {
        const std::size_t exe = capitals(command).find(L".EXE");
        end = exe == command.npos ? std::min(command.find_first_of(blanks), command.size()) : exe + 4;
        if (command.find_first_of(blanks) < end) {
            command = L'"' + command.substr(0, end) + L'"' + command.substr(end);
            end += 2;
        }
    }
    const std::wstring program = capitals(command.substr(0, end));
    if (program.find(L"MSIEXEC") != program.npos)
        for (std::size_t i = end; i + 1 < command.size(); ++i) {
            const bool begins = i == end || blanks.find(command[i - 1]) != blanks.npos;
            if (!begins || (command[i] != L'/' && command[i] != L'-') || capital(command[i + 1]) != L'I') continue;
            const wchar_t after = i + 2 < command.size() ? command[i + 2] : L' ';
            if (after != L'{' && after != L'"' && blanks.find(after) == blanks.npos) continue; // a longer switch
            command[i + 1] = L'X';
            break;
        }
    return command + L" /quiet";
}

// The last entry of each kind counts.
inline Leftovers findLeftovers(const std::vector<Installed> &list) {
    Leftovers found;
    for (const Installed &entry : list) {
        const std::wstring name = capitals(entry.name);
        const auto has = [&](std::wstring_view part) { return name.find(part) != name.npos; };
        if (has(L"DRAWENGINE LITE")) {
            found.any = true; // goes with the installation itself
        } else if (has(L"DRAWENGINE FILECONVERTER 4")) {
            found.converter = removal(entry.command);
        } else if (has(L"ZODEZORARAVO")) {
            found.modules = removal(entry.command);
        }
    }
    found.any = found.any || !found.converter.empty() || !found.modules.empty();
    return found;
}
