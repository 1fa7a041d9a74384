const PARTS = 60

/** As long as an answer gets. */
export const LONG_ANSWER = Array.from(
  { length: PARTS },
  (_, index) =>
    `## Part ${index + 1}\n\n${'A model writes **some** words, with `code` and [links](https://a.example). '.repeat(10)}\n\n- one\n- two\n\n`,
).join('')
