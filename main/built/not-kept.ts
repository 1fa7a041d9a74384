import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { WindowLayer } from '@quendal/window-layer/port'
import { builtFolder } from './paths'

function notKeptLine(system: NodeJS.Platform): string {
  return system === 'darwin' || system === 'win32'
    ? 'Signed in until you quit'
    : 'This computer has no keyring, so My Orvek cannot keep you signed in. You will sign in again the next time you open it.'
}

/** The line that says that sign-ins end with the run: once on each computer, and null ever after. */
export function takeNotKeptLine({ app, clock }: Pick<WindowLayer, 'app' | 'clock'>): string | null {
  const mark = join(builtFolder(app.dataFolder()), 'not-kept-said')
  if (existsSync(mark)) return null
  try {
    mkdirSync(dirname(mark), { recursive: true })
    writeFileSync(mark, `${new Date(clock.now()).toISOString()}\n`)
  } catch {
    // Without the mark the line is said once more in the next run.
  }
  return notKeptLine(app.system)
}
