/*
 * Turns the rules for sending into rows of a label and its keys, and draws such rows as keycaps.
 * The rows are plain data that depend on their input alone; the browser is read separately for the
 * modifier's name, which the caller passes in as `mod`.
 */
import type { ReactNode } from 'react'

export interface SendKeyRow {
  readonly label: string
  readonly keys: readonly string[]
}

const ENTER = '↵'
const SHIFT = '⇧'

export interface SendKeyRules {
  readonly submitOnEnter: boolean
  /** An answer is being written. */
  readonly running?: boolean
  /** What the plain way to send does meanwhile. */
  readonly enter?: 'queue' | 'send-now'
  /** The name of ⌘ or Ctrl. */
  readonly mod: string
}

/** The keys of a message, as its send button tells them. `composerKeyIntent` follows them. */
export function composerSendKeyRows({ submitOnEnter, running, enter = 'queue', mod }: SendKeyRules): SendKeyRow[] {
  // `enter` has no effect here, as nothing can be queued or steered while no answer is being
  // written.
  if (!running) {
    return submitOnEnter
      ? [
          { label: 'Send', keys: [ENTER] },
          { label: 'New line', keys: [SHIFT, ENTER] },
        ]
      : [
          { label: 'Send', keys: [mod, ENTER] },
          { label: 'New line', keys: [ENTER] },
        ]
  }
  // With 'send-now', `submitOnEnter` and a `mod` of 'Ctrl', Enter steers in now, Ctrl+Enter queues
  // and Ctrl+Shift+Enter stops and sends.
  const [plain, other] = enter === 'queue' ? ['Queue', 'Steer in now'] : ['Steer in now', 'Queue']
  // Without `submitOnEnter` the modifier is already spent on the plain way, so the other way gets
  // no row.
  const ways = submitOnEnter
    ? [
        { label: plain, keys: [ENTER] },
        { label: other, keys: [mod, ENTER] },
      ]
    : [{ label: plain, keys: [mod, ENTER] }]
  return [...ways, { label: 'Stop and send', keys: [mod, SHIFT, ENTER] }]
}

export function modKeyLabel(): string {
  // Where there is no navigator both strings are empty, and the answer is 'Ctrl'.
  const { platform = '', userAgent = '' } = globalThis.navigator ?? {}
  return /mac|iphone|ipad|ipod/i.test(platform || userAgent) ? '⌘' : 'Ctrl'
}

export function ComposerSendKeys({ rows = [], note }: { rows?: readonly SendKeyRow[]; note?: ReactNode }) {
  if (note) return <div data-composer-send-keys="">{note}</div>
  // Labels and keys serve as React keys, so labels must differ among the rows, and keys within a
  // row.
  return (
    <div data-composer-send-keys="" className="flex flex-col gap-1">
      {rows.map(({ label, keys }) => (
        <div key={label} className="flex items-center justify-between gap-4">
          {label}
          <span className="flex gap-0.5">
            {keys.map((key) => (
              <kbd
                key={key}
                className="grid h-5 min-w-5 place-items-center rounded border border-current/25 px-1 font-sans text-[0.6875rem]"
              >
                {key}
              </kbd>
            ))}
          </span>
        </div>
      ))}
    </div>
  )
}
