import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { readScript, type Step, WORDS } from './script'

const SCRIPTS = join(import.meta.dirname, '../demo/answers')

/** The text, word by word. */
export const spoken = (text: string): Step[] => (text.match(WORDS) ?? []).map((word) => ({ kind: 'text', text: word }))

/** The message's first word names a script. Any other message is answered with its own words. */
export function answerTo(message: string): Step[] {
  const [name = ''] = /^[\w-]+/.exec(message.trim().toLowerCase()) ?? []
  const file = join(SCRIPTS, `${name}.md`)
  if (name !== '' && existsSync(file)) return readScript(readFileSync(file, 'utf8'))
  return spoken(message)
}
