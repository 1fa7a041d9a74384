/*
 * Puts the source text of each sample block beside a header whose fields edit that text, and marks
 * what the last change touched. Typing, field edits and the delayed outside change all go through
 * one function in the block, which stores the new text together with its marked range. The text
 * then flows back down to the textarea, the edit provider and the view, so neither side keeps a
 * copy of its own here. The page holds the streaming switch and a counter, and each rise of the
 * counter makes the blocks change their own text.
 */
import type { KindFields } from '@quendal/content-ir/schema/kind-schema'
import { Button } from '@quendal/design-system/control-button'
import { Textarea } from '@quendal/design-system/control-textarea'
import { Switch } from '@quendal/design-system/switch'
import { ownValue } from '@quendal/kit/own-value'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { BlockControlDefinition } from '@quendal/rich-content/artifacts/editors'
import { BLOCK_SAMPLES } from '@quendal/rich-content/artifacts/editors/testing/samples'
import {
  BlockControlsSlot,
  BlockEditProvider,
  InlineControlField,
  useBlockEdit,
} from '@quendal/rich-content/artifacts/fields'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { BlockKindLabelProvider } from '@quendal/rich-content/blocks/claims/block-label'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { useBlockTypeLabel } from '@quendal/rich-content/blocks/header/type-label'
import { BlockMenuScope } from '@quendal/rich-content/blocks/menu/scope'
import { registerKindHost } from '@quendal/rich-content/host'
import { kindControls } from '@quendal/rich-content/renderer/kind-frame/kind-controls'
import { useEffect, useLayoutEffect, useState } from 'react'
import { Example } from '../../example'

export const title = 'Fields of blocks'

const BERTH: KindFields = {
  title: { type: 'string' },
  length: { type: 'number' },
  power: { type: 'boolean' },
  state: { type: 'enum', values: ['free', 'taken', 'out_of_order'] },
}
/**
 * The uneven layout is deliberate material: a parse and stringify would turn 12.50 into 12.5 and
 * drop the line break. An edit that rewrote the whole text would therefore show as a mark far
 * wider than the value changed.
 */
const BERTH_TEXT = `{ "__kind": "berth", "title": "North pier 4",
  "length": 12.50, "power": true, "state": "free" }`

interface Sample {
  /**
   * Serves as React key, as the kind given to the label provider and as the name in the textarea's
   * label, so it must be unique among the samples.
   */
  readonly type: string
  readonly text: string
  /** Of a kind; the types of blocks have editors of their own. */
  readonly editor?: BlockControlDefinition
}

/**
 * The berth sample brings its own editor, built from the field list above; the others leave it out
 * and are looked up by type.
 */
const SAMPLES: readonly Sample[] = [
  ...Object.entries(BLOCK_SAMPLES).map(([type, text]) => ({ type, text })),
  { type: 'berth', text: BERTH_TEXT, editor: kindControls({ kind: 'berth', fields: BERTH }) },
]

/** A view as an embedding would draw it: its title can be changed in place, everything else in the panel. */
function View({ type, text, editor }: Sample) {
  // A sample's own editor wins over its type name. The edit context comes from the provider that
  // the block puts around this view.
  const controls = useBlockControlsFor(editor ?? type, text, useBlockEdit())
  const label = useBlockTypeLabel(type)
  // Missing controls, or a title that is not a string, give an empty name, and the header then
  // shows the plain type label instead of an editable title.
  const name = stringOrEmpty(controls && ownValue(controls.model, 'title'))
  return (
    <BlockHeaderRow
      title={
        name ? (
          <InlineControlField controls={controls} fieldKey="title" value={name}>
            {name}
          </InlineControlField>
        ) : (
          label
        )
      }
      actions={<BlockControlsSlot controls={controls} title={`${label} controls`} />}
    />
  )
}

/** What stands between the first and the last characters that the two texts share. */
function changedPart(before: string, after: string): [start: number, end: number] {
  // The offsets returned count in the new text, with the end exclusive. From "a1b" to "a2b" both
  // loops stop after one character, giving [1, 2]. A pure deletion such as "abc" to "ac" gives the
  // empty range [1, 1].
  const shorter = Math.min(before.length, after.length)
  let start = 0
  while (start < shorter && before[start] === after[start]) start++
  let fromEnd = 0
  // The shared start is taken off the limit so that no character counts twice. From "aa" to "aaa"
  // the start is already 2, nothing is left to match from the end, and the range is [2, 3];
  // without the limit the end would fall before the start.
  while (fromEnd < shorter - start && before.at(-1 - fromEnd) === after.at(-1 - fromEnd)) fromEnd++
  return [start, after.length - fromEnd]
}

/**
 * Shared by the transparent copy and the textarea, which lie in the same grid cell. Font, padding,
 * line height and wrapping must stay equal in both, or the marks drift away from the characters
 * they belong to.
 */
const SOURCE_CLASS =
  'col-start-1 row-start-1 w-full whitespace-pre-wrap p-2 font-mono text-footnote leading-5 [overflow-wrap:anywhere]'

function SourceText({ name, text, marked, onChange }: SourceTextProps) {
  // The hidden copy also sets the height, as the textarea fills the cell and does not scroll. It
  // ends in an extra newline because a pre shows no empty line for a final line break, so a text
  // ending in one would come out a line short.
  const [start, end] = marked
  return (
    <div className="grid min-w-0 rounded-md border border-border">
      <pre aria-hidden="true" className={`${SOURCE_CLASS} text-transparent`}>
        {text.slice(0, start)}
        <mark data-changed="" className="rounded-sm bg-warning/30 text-transparent">
          {text.slice(start, end)}
        </mark>
        {`${text.slice(end)}\n`}
      </pre>
      <Textarea
        variant="overlay"
        inkShown
        spellCheck={false}
        aria-label={`Text of ${name}`}
        className={`${SOURCE_CLASS} h-full overflow-hidden`}
        value={text}
        onChange={({ target }) => onChange(target.value)}
      />
    </div>
  )
}

interface SourceTextProps {
  name: string
  text: string
  marked: readonly [start: number, end: number]
  onChange(text: string): void
}

/**
 * Text and range sit in one state object so that they change in the same update; a range from an
 * older text would mark the wrong characters.
 */
interface Trial {
  readonly text: string
  readonly marked: readonly [start: number, end: number]
}

/**
 * Without a global flag just the first digit is replaced, and the remainder keeps it one digit
 * long: 4 becomes 5, and 9 becomes 0. A text without digits comes back unchanged, which leaves an
 * empty mark.
 */
const countUp = (text: string) => text.replace(/\d/, (digit) => String((Number(digit) + 1) % 10))

function Block({ sample, isStreaming, changes }: { sample: Sample; isStreaming: boolean; changes: number }) {
  const [{ text, marked }, setTrial] = useState<Trial>({ text: sample.text, marked: [0, 0] })
  // Works from the state React passes in, so changes that come close together build on each other.
  // The given function runs twice per update and must be pure.
  const change = (next: (text: string) => string) =>
    setTrial((before) => ({ text: next(before.text), marked: changedPart(before.text, next(before.text)) }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each further change from outside counts once.
  useEffect(() => {
    // The counter starts at zero, so mounting leaves the sample as it is.
    if (changes > 0) change(countUp)
  }, [changes])
  // While answers arrive the edit provider gets no replace function, yet the textarea can still
  // change the text. The view receives the current text after the spread, which overrides the
  // sample's original one.
  return (
    <div
      data-sample={sample.type}
      className="grid min-w-0 items-start gap-3 border-border border-t pt-3 md:grid-cols-2"
    >
      <SourceText name={sample.type} text={text} marked={marked} onChange={(typed) => change(() => typed)} />
      <BlockKindLabelProvider kind={sample.type}>
        <BlockEditProvider source={text} replace={isStreaming ? undefined : (_, next) => change(() => next)} offered>
          <BlockMenuScope>
            <View {...sample} text={text} />
          </BlockMenuScope>
        </BlockEditProvider>
      </BlockKindLabelProvider>
    </div>
  )
}

/**
 * The wait leaves time to open a field before the text changes beneath it. Each press starts its
 * own timer and adds one through an updater, so several presses within the wait all count.
 */
const CHANGE_AFTER_MS = 3000

export default function BlockFields() {
  const [isStreaming, setStreaming] = useState(false)
  const [changes, setChanges] = useState(0)
  // Runs after the first commit but before the browser paints. What the registration returns
  // becomes the effect's cleanup, so the short arrow body matters: with braces and no return, the
  // cleanup would be lost.
  useLayoutEffect(() => registerKindHost({ unifiedBlocks: true }), [])
  return (
    <Example
      title="A text and its fields"
      note="Change a value on the right: only the marked characters have changed on the left."
      className="flex-col items-stretch gap-4"
    >
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2 text-callout">
        <Switch checked={isStreaming} onCheckedChange={setStreaming} aria-label="The answers still arrive" />
        The answers still arrive
        <Button
          title="Adds one to each text’s first digit. Open a field meanwhile."
          onClick={() => void setTimeout(() => setChanges((count) => count + 1), CHANGE_AFTER_MS)}
        >
          Change all in 3 s
        </Button>
      </div>
      {SAMPLES.map((sample) => (
        <Block key={sample.type} sample={sample} isStreaming={isStreaming} changes={changes} />
      ))}
    </Example>
  )
}
