/*
 * Shows the diff components on prose, code, a long list, a record and two short strings. The new
 * version of each larger sample is derived from the old one, so the differences are exactly the
 * edits written below. The samples are built once when the module loads; the one thing read during
 * render is the theme mode, which goes to the code example.
 */
import { DiffSurface, DiffView, InlineTextDiff, StructuredRawJsonDiff } from '@quendal/diff/react'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { useHighlightedLines } from '@quendal/rich-content/code/highlight/use-highlighted-lines'
import { Example } from '../../example'

export const title = 'Diffs'

/**
 * The repeated line gives a run of twelve unchanged lines between the edits above it and the
 * changed ending, which leaves something to fold.
 */
const GUIDE = `# High water

Boats leave an **hour** before high water.

## To bring

- warm clothes
- a ticket
- a lunch

> The sea is never late.

Call the harbour office when you are late. It is open until six.
Dogs are welcome.
${'\nOne more line that nobody changes.'.repeat(12)}
The end.`

/**
 * With a string pattern, replace changes the first match only and returns the text untouched when
 * there is none. Rewording the guide above can therefore drop a change without an error. The
 * ticket pattern includes its line break, so the whole line goes and no blank line is left in the
 * list. The new ending adds right-to-left text and a line with a direction override character.
 */
const NEW_GUIDE = GUIDE.replace('an **hour**', '**two hours**')
  .replace('- a ticket\n', '')
  .replace('> The sea', '> [The sea](https://tides.example)')
  .replace('until six', 'until seven')
  .replace('The end.', 'The end.\nمرحبا بكم في الميناء\nA name that turns: \u202eabc')

/**
 * Sample text that is displayed and not run. The number agrees with its comment: 12 × 60 + 25 =
 * 745 minutes.
 */
const CODE = `export function nextTide(last: Date): Date {
  // Twelve hours and 25 minutes.
  return new Date(last.getTime() + 745 * 60_000)
}`
/**
 * One changed line and one removed line. The removal takes the indent and the line break along, so
 * four lines become three.
 */
const NEW_CODE = CODE.replace('745', 'MINUTES').replace('  // Twelve hours and 25 minutes.\n', '')

/**
 * Numbered from 0, so the entry at index 4 is the fifth line and the last one is 2999.
 */
const MANY = Array.from({ length: 3000 }, (_, k) => `${k}: the tide of day ${k}`)
const OLD_MANY = MANY.join('\n')
/**
 * The changes lie near the start, in the middle and near the end. The with method copies the
 * array, so MANY stays as it was, and it throws a RangeError if an index falls outside the list.
 */
const NEW_MANY = MANY.with(4, '4: no tide')
  .with(1500, '1500: the tide came late')
  .with(2990, '2990: the last tide')
  .join('\n')

const BOAT = { name: 'Mary', length: 12.5, crew: ['Ada', 'Ben'], notes: 'Blue.\nTwo masts.' }
/**
 * Covers an unchanged field, a changed number, one changed array entry and one changed line within
 * a longer text. The spread makes a new object, so BOAT keeps its old values.
 */
const NEW_BOAT = { ...BOAT, length: 12.75, crew: ['Ada', 'Cleo'], notes: 'Blue.\nOne mast.' }

/**
 * A hook, handed to the diff view to call while it renders. Defining it at module level keeps it
 * the same function between renders, and it fixes the language to ts.
 */
const useCodeLines = (text: string) => useHighlightedLines(text, 'ts').lines

/**
 * The height is fixed and overflow is hidden, so content taller than the frame is cut off unless
 * it scrolls within itself.
 */
const FRAME = 'h-96 w-full rounded-lg border border-border overflow-hidden'

export default function Diffs() {
  const mode = useThemeModeOrScope()
  // The new timestamp, 'some day', is not a date, which shows the record diff with one readable
  // and one unreadable time. The last two originals stand in braces because a plain JSX attribute
  // string would keep \n as two characters instead of a line break.
  return (
    <>
      <Example title="Two texts" note="Go from change to change, open a fold, swap the sides.">
        <div className={FRAME}>
          <DiffView original={GUIDE} modified={NEW_GUIDE} originalLabel="Monday" modifiedLabel="Today" />
        </div>
      </Example>
      <Example title="As it reads">
        <div className={FRAME}>
          <DiffView
            original={GUIDE}
            modified={NEW_GUIDE}
            ariaLabel="The guide as it reads"
            defaultView="highlight"
            renderMarkdown
          />
        </div>
      </Example>
      <Example title="Code, compact">
        <div className="h-40 w-full overflow-hidden rounded-lg border border-border">
          <DiffView
            original={CODE}
            modified={NEW_CODE}
            ariaLabel="Changed code"
            defaultView="inline"
            syntax={{ useLines: useCodeLines, mode }}
            density="compact"
          />
        </div>
      </Example>
      <Example title="3,000 lines">
        <div className={FRAME}>
          <DiffSurface
            original={OLD_MANY}
            modified={NEW_MANY}
            originalLabel="Old tides"
            modifiedLabel="New tides"
            engine="code-editor"
          />
        </div>
      </Example>
      <Example title="Two versions of a record">
        <div className="w-full overflow-hidden rounded-lg border border-border">
          <StructuredRawJsonDiff
            oldValue={BOAT}
            newValue={NEW_BOAT}
            oldLabel="Version 3"
            newLabel="Version 4"
            temporalMetadata={{
              old: { timestamp: '2026-03-05T15:00:00Z', label: 'Saved', version: 3 },
              new: { timestamp: 'some day', label: 'Saved', version: 4 },
            }}
          />
        </div>
      </Example>
      <Example title="Without controls" className="grid grid-cols-1 gap-4 md:grid-cols-2">
        <InlineTextDiff original={'at four\nlow'} modified={'at five\nlow'} />
        <InlineTextDiff original={'at four\nlow'} modified={'at five\nlow'} view="inline" />
      </Example>
    </>
  )
}
