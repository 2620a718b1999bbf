/*
 * Hands the command line to the program and returns its exit code.
 */
#include "app/program.h"

int main(int count, char** arguments) { return ludo::Program::Run(count, arguments); }
