import { useRef, useState } from 'react'

const MOST_REPORTED = 200

/**
 * The text that a block shows: its source, or what the person has made of it. A changed source wins over an edit. But a
 * host that saves an edit hands it back later, when more has been typed, and that echo changes nothing.
 */
export function useCodeText(source: string, onCodeChange?: (code: string) => void) {
  const [state, setState] = useState({ source, text: source })
  /** What the host has been told and may hand back, oldest first. */
  const reported = useRef<readonly string[]>([])

  let { text } = state
  if (state.source !== source) {
    const isEcho = reported.current.includes(source)
    text = isEcho ? state.text : source
    setState({ source, text })
  }

  function change(next: string): void {
    reported.current = [...reported.current.filter((told) => told !== next), next].slice(-MOST_REPORTED)
    setState((latest) => ({ ...latest, text: next }))
    onCodeChange?.(next)
  }

  return {
    text,
    /** An emptied editor changes nothing. */
    edit: (next: string) => {
      if (next !== '') change(next)
    },
    reset: () => change(source),
  }
}
