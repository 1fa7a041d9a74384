/** Turns what a server says of a failure into words for people. Uses nothing from outside itself: see `script.ts`. */
export function failureWords() {
  // Longer text counts as machine text, whatever it says: 280 characters may stay, 281 may not.
  const LONGEST_PLAIN_ERROR = 280
  // One match is enough to keep the server's words from the person. They are then only searched
  // for a known reason.
  const MACHINE_MARKS = [
    /mandate(?: '|:)|provision '|Traceback/i,
    / at \S+\.(?:ts|js|py):\d+/i,
    /\b[a-z]+(?:_[a-z0-9]+)+\b/i,
    /\b[a-z]\w*\.[a-z0-9]+_\w+/i,
    /(?:HTTP|status) ?[45]\d\d\b/i,
    /\{"/,
    // A path, and what Node says of files and connections
    /(?:^|[\s('"`])\/[^\s/]+\/[^\s/]|\b[a-z]:\\\S/i,
    /\b(?:ENO(?:ENT|SPC|TFOUND|TDIR)|EACCES|EPERM|EPIPE|ECONN[A-Z]+|E(?:NET|HOST)UNREACH|fetch failed)\b/,
  ]
  // Each captures the list of names after the colon. The first stops at the next full stop; the
  // second wants the list to end the text.
  const MISSING_VALUES = [
    /did not get every value it requires:([^.]+)/i,
    /\b(?:missing|require[sd]?)(?: (?:input|value|field))?s?:([\w ,]+)\.?$/i,
  ]
  // The first match wins, so the order is a rule: "insufficient_credits (429)" fits the first two
  // rows and is told as being out of points. Word boundaries keep 404 from being found in 14041.
  const REASONS: readonly (readonly [RegExp, string])[] = [
    [
      /usage[ _-]?limit|out of points|insufficient[ _-]?(?:points|credits|balance)|not enough points|quota|payment[ _-]required|\b402\b/i,
      "You're out of points for today.",
    ],
    [
      /rate[ _-]?limit|too many requests|overloaded|temporarily unavailable|\b(?:429|503|529|busy)\b/i,
      'The service is busy — try again in a minute.',
    ],
    [/timed? ?out|deadline/i, 'That took too long — try again.'],
    [
      /api[ _-]?key|credential|not connected|unauthori[sz]ed|\b401\b|token (?:expired|invalid)/i,
      'This needs an account connected first.',
    ],
    [/forbidden|\b(?:403|42501)\b|permission denied/i, "You don't have access to do this."],
    [
      /\b(?:400|422)\b|invalid[ _]input|unexpected|additional properties/i,
      "This didn't accept what the button sent. Check its input, then try again.",
    ],
    [/\b404\b|not[ _]found/i, "What this runs wasn't found. It may have been moved or removed."],
    [/\b409\b|conflict/i, 'This conflicts with something already saved. Refresh, then try again.'],
  ]

  /** "a", "a and b", "a, b and c". */
  function listed(words: readonly string[]): string {
    // For one word the joined front part is empty, and without the filter the answer would begin
    // with " and ".
    return [words.slice(0, -1).join(', '), ...words.slice(-1)].filter(Boolean).join(' and ')
  }

  function missingNames(text: string): string[] {
    const names = MISSING_VALUES.map((pattern) => pattern.exec(text)?.[1]).find(Boolean) ?? ''
    // Splits before underscores become spaces. "A, b_and_c, and D" thus gives "a", "b and c" and
    // "d": the "and" within a name has underscores around it and is no word of its own. The blank
    // between the comma and the last "and" is filtered out.
    return names
      .split(/,|\band\b/i)
      .map((name) => name.replaceAll('_', ' ').trim().toLowerCase())
      .filter(Boolean)
  }

  function plainFailureReason(raw: string | null | undefined): string | undefined {
    const text = raw?.trim() ?? ''
    const names = missingNames(text)
    // Missing names go before the reasons, as they tell the person more: "requires: topic. Quota"
    // asks for the topic and says nothing of points.
    if (names.length > 0) return `This needs ${listed(names)} first.`
    return REASONS.find(([pattern]) => pattern.test(text))?.[1]
  }

  /** A failure as a person may read it: plain words stay, and machine text never shows. */
  function readableReason(error: string): string | undefined {
    if (error.length <= LONGEST_PLAIN_ERROR && !MACHINE_MARKS.some((mark) => mark.test(error))) return error
    return plainFailureReason(error)
  }

  function readableError(error: string): string {
    // Only `undefined` gets this sentence. An empty error passes as it is, and the callers choose
    // their own words for it.
    return readableReason(error) ?? "This didn't finish. Check what it needs, then try again."
  }

  return { listed, plainFailureReason, readableReason, readableError }
}

/**
 * Drawn from what the function returns, so a renamed helper shows up as a type error in the makers
 * that take it.
 */
export type FailureWords = ReturnType<typeof failureWords>
