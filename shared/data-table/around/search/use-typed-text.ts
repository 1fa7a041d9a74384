import { useState } from 'react'

interface TypedText {
  /** In the field. */
  readonly text: string
  /** As it was last handed in. */
  readonly given: string
  /** What was typed and hasn't come back yet, the oldest first. */
  readonly underWay: readonly string[]
}

/** What the field shows once a text is handed in: an echo of what was typed changes nothing. */
export function withGivenText(typed: TypedText, given: string): TypedText {
  if (given === typed.given) return typed
  const echo = typed.underWay.indexOf(given)
  return echo < 0 ? { text: given, given, underWay: [] } : { ...typed, given, underWay: typed.underWay.slice(echo + 1) }
}

/**
 * The text of a field whose value takes a way round, through the page's address for instance. What is typed shows at
 * once, so the caret and an input method's half-written word stay.
 */
export function useTypedText(given: string, onChange: (text: string) => void) {
  const [state, setState] = useState<TypedText>({ text: given, given, underWay: [] })
  const typed = withGivenText(state, given)
  if (typed !== state) setState(typed)
  const type = (text: string) => {
    setState((now) => ({ ...now, text, underWay: [...now.underWay, text] }))
    onChange(text)
  }
  return [typed.text, type] as const
}
