// By the same rules as `shared/kit/unseen-text.ts`, whose test holds both to them.
#include <glib.h>

// First what is kept: flags such as Scotland's, with letters behind a black one, and signs that pick a form of a Chinese character.
#define UNSEEN_TEXT                                                                                                       \
  "(\\x{1F3F4}[\\x{E0061}-\\x{E007A}]{5}\\x{E007F}|\\p{Han}[\\x{E0100}-\\x{E01EF}])|[\\x{E0000}-\\x{E0FFF}]"                  \
  "|(?<=\\p{Default_Ignorable_Code_Point}{3})\\p{Default_Ignorable_Code_Point}+"

/** The text without words that no font draws, to be freed; nothing where it is no text. */
static char *without_unseen_text(const char *text) {
  static GRegex *unseen;
  if (!unseen) unseen = g_regex_new(UNSEEN_TEXT, G_REGEX_OPTIMIZE, 0, NULL);
  return unseen && text ? g_regex_replace(unseen, text, -1, 0, "\\1", 0, NULL) : NULL;
}
