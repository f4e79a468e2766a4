// The whole program, for its own main() and for the driver that tests it.
#pragma once

int Varko(int argc, char **argv);
