/** A template's text with a value in place of each `@WORD@`. */
export function filledIn(template: string, values: Readonly<Record<string, string>>): string {
  return template.replace(/@([A-Z_]+)@/g, (_mark, word: string) => {
    const value = values[word]
    if (value === undefined) throw new Error(`no value for @${word}@`)
    return value
  })
}
