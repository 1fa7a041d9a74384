export interface LastWindowFacts {
  readonly mac: boolean
  readonly stamped: boolean
  /** The window that closed last was the first screen. */
  readonly homeClosedLast: boolean
}

/** Closing the last app leads home, and closing the home ends the application, except where none ever does. */
export function afterLastWindow({ mac, stamped, homeClosedLast }: LastWindowFacts): 'quit' | 'show-home' | 'run-on' {
  if (stamped) return 'quit'
  if (!homeClosedLast) return 'show-home'
  return mac ? 'run-on' : 'quit'
}
