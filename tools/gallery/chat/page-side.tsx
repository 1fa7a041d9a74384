/*
 * Shows next to a chat what its last message took along from the page, the list that agents write
 * into, and the reports of the chat. The rows left out and the rows last sent live in module
 * variables, because `kitContext` runs outside the component and still has to see what was chosen
 * in it. `toggle` therefore writes the choice twice, into the module and into the state. The way
 * back is the receipt of the running answer, which the component copies into `last` so that it
 * outlives the answer.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  buildContextWire,
  type ContextRow,
  type ResolvedContextRow,
  resolveContextRow,
  withheldKeys,
} from '@quendal/intelligence/context/rules'
import type { ServerRecord } from '@quendal/intelligence/turn'
import { pageStorage } from '@quendal/kit/page-storage'
import { useEffect, useState } from 'react'
import type { Chat } from './chat'
import { reported, showDiagnostics } from './diagnostics'
import { pageTools, SharedList } from './page-tools'
import { useAtFrame } from './use-at-frame'
import { WentAlong } from './went-along'

const ROWS: readonly ContextRow[] = [
  { key: 'page_title', label: 'Title of the page', origin: 'page', value: 'The gallery' },
  {
    key: 'note',
    label: 'A long note',
    origin: 'page',
    value: 'Measure the beams before the shelves come. '.repeat(30),
  },
  {
    key: 'draft',
    label: 'A draft that the page keeps',
    origin: 'page',
    value: 'Not yet',
    layers: { surface: { declared: true, own: true } },
  },
]

const list = new SharedList(pageStorage('localStorage'))

/** The page's tools for the agents of the chat. */
export const kitTools = pageTools(list, () => document.title)

/**
 * Outlives the component: a `PageSide` that is mounted anew starts its state from here, so its
 * buttons agree with what `kitContext` leaves out.
 */
let withheld: readonly string[] = []
let sent: readonly ResolvedContextRow[] = []

function currentRows(): readonly ResolvedContextRow[] {
  // With `note` withheld this gives `{ _default: { note: { include: false } } }`. A key without a
  // rule keeps whatever `resolveContextRow` decides for its row.
  const rules = { _default: Object.fromEntries(withheld.map((key) => [key, { include: false }])) }
  return ROWS.map((row) => resolveContextRow(row, rules))
}

/** What goes along with the next message. */
export function kitContext(): ServerRecord {
  // Kept as it went out, so that the receipt is shown against these rows even if the person
  // changes the choice while the answer runs.
  sent = currentRows()
  return { context: buildContextWire(sent), context_withheld: withheldKeys(sent) }
}

/**
 * Stands in while there is no answer, since hooks must run at every render. Being one constant, it
 * hands over the same two functions each time.
 */
const NO_MESSAGE = { subscribe: () => () => {}, getSnapshot: () => null }

/** What a page does for its chat: it tells what the person looks at, and runs tools. */
export function PageSide({ chat }: { chat: Chat }) {
  const [left, setLeft] = useState(withheld)
  const [last, setLast] = useState<ServerRecord>()
  const { answer } = useAtFrame(chat.subscribe, chat.getSnapshot)
  const { subscribe, getSnapshot } = answer?.message ?? NO_MESSAGE
  const turn = useAtFrame<{ readonly contextReceipt?: ServerRecord | null } | null>(subscribe, getSnapshot)
  const entries = useAtFrame(list.subscribe, list.getSnapshot)
  const reports = useAtFrame(reported.subscribe, reported.getSnapshot)
  useEffect(showDiagnostics, [])

  function toggle(key: string) {
    // Assigned outside the state as well, or the next message would still go out with the old
    // choice.
    withheld = left.includes(key) ? left.filter((other) => other !== key) : [...left, key]
    setLeft(withheld)
    // With the old receipt gone and no answer running, the panel falls back to `currentRows()` and
    // shows the new choice at once.
    setLast(undefined)
  }
  // What the last message took along stays to be read when its answer is over.
  const current = turn?.contextReceipt
  // Setting state while rendering makes React render again straight away. The comparison ends
  // that, since `last` is then `current`. It relies on the receipt staying the same object from
  // one snapshot to the next.
  if (current && current !== last) setLast(current)
  // While an answer is there, its own receipt counts, even if it hasn't come yet. The one before
  // would describe another message.
  const receipt = answer ? current : last
  return (
    <>
      <fieldset className="flex min-w-0 flex-col gap-2">
        <legend className="pb-1 text-callout text-label-secondary">What went along</legend>
        <WentAlong rows={answer || receipt ? sent : currentRows()} receipt={receipt} />
        <div className="flex flex-wrap gap-2">
          {ROWS.filter(({ layers }) => !layers).map(({ key, label }) => (
            <Button key={key} pressed={left.includes(key)} toggleAlone onClick={() => toggle(key)}>
              {`Leave out: ${label}`}
            </Button>
          ))}
        </div>
      </fieldset>
      <fieldset className="flex min-w-0 flex-col gap-2">
        <legend className="pb-1 text-callout text-label-secondary">The list that agents write into</legend>
        {entries.length === 0 ? (
          <p className="text-callout">Nothing yet. Open the page twice, and ask for “page-write”.</p>
        ) : (
          <ol className="list-decimal ps-6 text-callout">
            {entries.map((entry, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: An entry may stand there twice, which is what to look for.
              <li key={index} className="wrap-anywhere">
                {entry}
              </li>
            ))}
          </ol>
        )}
        <Button className="self-start" onClick={() => list.clear()}>
          Empty the list
        </Button>
      </fieldset>
      {reports.length > 0 && (
        <fieldset className="flex min-w-0 flex-col gap-2">
          <legend className="pb-1 text-callout text-label-secondary">Reports of the chat</legend>
          <ul className="text-callout wrap-anywhere">
            {reports.map((report, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: They are only ever added.
              <li key={index}>{report}</li>
            ))}
          </ul>
        </fieldset>
      )}
    </>
  )
}
