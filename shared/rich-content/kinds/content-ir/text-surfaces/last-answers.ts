/** The text of an answer, which may not have begun. Nothing comes back as it is. */
export type MaybeText = string | null | undefined

const MOST_TEXTS = 16

/** The function with its last answers kept, since a view is drawn again and again with the same text. */
export function withLastAnswers(answer: (text: string) => string): (text: string) => string {
  const answers = new Map<string, string>()
  return (text) => {
    const known = answers.get(text)
    if (known !== undefined) return known
    const [oldest] = answers.keys()
    if (answers.size === MOST_TEXTS && oldest !== undefined) answers.delete(oldest)
    const made = answer(text)
    answers.set(text, made)
    return made
  }
}
