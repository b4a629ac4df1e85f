/*
 * Hands the command line to Commands.Run, whose result becomes the exit code.
 */
using Meridel.Content;

return Commands.Run(args);
