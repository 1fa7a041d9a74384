import { closeSync, writeSync } from 'node:fs'

/** The launcher's word for its end of a pipe, through which it hears that this copy has come up. */
const START_WATCH = 'COMPANY_APP_START_WATCH'

export interface StartWatch {
  /** Something stands on the screen: a window, or a sentence that says why there is none. */
  seen(): void
}

export function takeStartWatch(env: NodeJS.ProcessEnv): StartWatch {
  const named = env[START_WATCH]
  delete env[START_WATCH]
  let pipe = named && /^\d+$/.test(named) ? Number(named) : null
  return {
    seen() {
      if (pipe === null) return
      const open = pipe
      pipe = null
      try {
        writeSync(open, '.')
        closeSync(open)
      } catch {
        // The launcher has been ended by somebody, and then nobody needs to know.
      }
    },
  }
}
