/** Other inputs have a value too. */
const WRITTEN_IN = [
  'textarea',
  'input:not([type=checkbox], [type=radio], [type=button], [type=submit], [type=reset], [type=range])',
  '[contenteditable]:not([contenteditable=false])',
].join()

/** Answers in the chat's page whether something is written there that was not sent. */
export const HOLDS_WORDS_SCRIPT = `[...document.querySelectorAll('${WRITTEN_IN}')].some((field) =>
  field.checkVisibility() && (field.value ?? field.textContent).trim() !== '')`
