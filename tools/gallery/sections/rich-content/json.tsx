/*
 * Lets a JSON text go round between a viewer and an owner that saves edits in different ways, and
 * shows fences and special viewer settings below. The text passes through the stream hook to the
 * viewer; an edit comes back through the handlers of the chosen owner, which may store it, delay
 * it or drop it. A stored edit becomes the new text and takes the same path again. The examples
 * further down use fixed values and stay apart from that loop.
 */
import { Button } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { StructuredValueTabs } from '@quendal/rich-content/json/fence/structured-value-tabs'
import { OrvekJson } from '@quendal/rich-content/json/viewer'
import { useState } from 'react'
import { Example } from '../../example'
import { JSON_SAMPLES, type JsonSample } from '../../samples/json-texts'
import { useStream } from '../../samples/use-stream'

/** Characters that arrive at a time. */
const PIECE = 12

export const title = 'JSON'

const SAVE_LATE_MS = 1500

/**
 * The one list behind the type, the segmented control and the cases below, so a new owner starts
 * here.
 */
const OWNERS = ['Reads only', 'Saves live', 'On Apply', 'Late', 'Never', 'Refuses'] as const
type Owner = (typeof OWNERS)[number]

/**
 * Runs the save before it resolves, so whoever awaits the promise finds the text already stored.
 */
const later = (run: () => void) =>
  new Promise<void>((resolve) =>
    setTimeout(() => {
      run()
      resolve()
    }, SAVE_LATE_MS),
  )

/** What each owner does with an edit. */
function saving(owner: Owner, save: (text: string) => void) {
  switch (owner) {
    case 'Reads only':
      return {}
    case 'Saves live':
      return { onChange: (_: unknown, text: string) => save(text) }
    case 'On Apply':
      return { onApply: (_: unknown, text: string) => save(text) }
    case 'Late':
      return { onApply: (_: unknown, text: string) => later(() => save(text)) }
    case 'Never':
      // Accepts the edit without saving it or saying so, whereas the next owner answers with a
      // promise of false. In both cases the stored text stays as it was.
      return { onApply: () => {} }
    case 'Refuses':
      return { onApply: async () => false }
  }
}

/**
 * The blank line sets the fence apart from the sentence. A line of three backticks within the JSON
 * would close the fence early.
 */
const inAnswer = (json: string) => `Here it is:\n\n\`\`\`json\n${json}\n\`\`\`\n`

const PROBLEMS = [
  { code: 'unknown_keys', message: 'Keys not in this shape (kept, not lost): note', severity: 'warning' },
] as const

export default function Json() {
  // The sample function itself is passed, so React calls it once for the first text. The buttons
  // must call theirs first, because a setter given a function would treat it as an updater.
  const [text, setText] = useState(JSON_SAMPLES.Order)
  const [owner, setOwner] = useState<Owner>('On Apply')
  const { arrived, streams, start } = useStream(text, PIECE)
  // The viewer's key is the owner, so choosing another one mounts a fresh viewer and drops any
  // unfinished edit. In the last example the search for "me" has two places to match, the key
  // "theme" and the word "Thème", and the broken text leaves both its brackets open.
  return (
    <>
      <Example
        title="Any text"
        note="Choose one, or paste your own into the edit view. Its owner saves as you say."
        className="flex-col items-stretch"
      >
        <div className="flex flex-wrap items-center gap-2">
          {Object.keys(JSON_SAMPLES).map((name) => (
            <Button key={name} onClick={() => setText(JSON_SAMPLES[name as JsonSample]())}>
              {name}
            </Button>
          ))}
          <Button variant="primary" onClick={start}>
            Stream
          </Button>
        </div>
        <SegmentedControl
          aria-label="The owner"
          value={owner}
          onValueChange={(next) => setOwner(next as Owner)}
          data={OWNERS.map((value) => ({ value, label: value }))}
        />
        <OrvekJson key={owner} label="Order" text={arrived} streaming={streams} {...saving(owner, setText)} />
      </Example>
      <Example
        title="In an answer"
        note="A fence shows as a card while it arrives, and in the viewer from then on."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <div className="min-w-0">
          <ChatMarkdown>{inAnswer(JSON_SAMPLES.Order())}</ChatMarkdown>
        </div>
        <div className="min-w-0">
          <ChatMarkdown streaming>{inAnswer(JSON_SAMPLES.Schema())}</ChatMarkdown>
        </div>
        <div className="min-w-0">
          <StructuredValueTabs value={{ order_items: ['kale', 'chouriço'] }} problems={PROBLEMS}>
            <p>Kale and chouriço</p>
          </StructuredValueTabs>
        </div>
      </Example>
      <Example title="In a narrow place, numbered, searched" className="grid items-start gap-4 md:grid-cols-2">
        <OrvekJson
          label="Settings"
          value={{ theme: 'dark', recent: [3, 5, 8], note: 'Thème sombre' }}
          lineNumbers
          find="me"
        />
        <OrvekJson label="Broken" text={'{"open": [1, 2'} />
      </Example>
    </>
  )
}
