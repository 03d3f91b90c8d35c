/*
 * Mends the installed packages; paths are relative, so run it from the project's root.
 */
import { mendLibraries } from './libraries';

mendLibraries();
