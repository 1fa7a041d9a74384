/*
 * Edits how one chosen field is shrunk: a string is shortened, an array is cut to its first items
 * or replaced by a stub, and an object is replaced by a stub. `FieldEditor` picks the editor by
 * the field's type and passes all its props on. Each keystroke goes through `onWork` into the
 * draft called `working`, which the parent owns. Nothing is applied until a button calls
 * `onTruncate`, `onSlice` or `onStub`, and the same callbacks with `undefined` take the change
 * back.
 */
import { BasicInput } from '@quendal/design-system/fields'
import { ListGlyph, PackageXGlyph, ScissorsGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { wholeStart } from '@quendal/kit/whole-characters'
import type { ReactNode } from 'react'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { pluralCount } from '../viewer/plural-count'
import { SettingStepper, ToolButton } from './controls'
import type { FieldEntry } from './fields'
import { brevityStub, endsOf, type TruncationRule } from './rules'

/**
 * The draft behind the inputs, for all types of field at once; each editor reads only the parts it
 * needs.
 */
export interface Working {
  readonly rule: TruncationRule
  readonly note: string
  readonly keepN: number
}

interface EditorProps {
  field: FieldEntry
  working: Working
  /**
   * Takes only the parts of the draft that change, but a `rule` has to come whole.
   */
  onWork(change: Partial<Working>): void
  /**
   * The three flags say what is already applied to this field, and each one only decides whether
   * its button for undoing is there.
   */
  isTruncated: boolean
  isSliced: boolean
  isStubbed: boolean
  onTruncate(rule: TruncationRule | undefined): void
  onSlice(keepN: number | undefined): void
  /**
   * `undefined` restores the field, while an empty note is still a request for a stub.
   */
  onStub(note: string | undefined): void
}

/**
 * The most that can be kept at either end of a string.
 */
const LONGEST_KEPT = 500

export function FieldEditor(props: EditorProps) {
  switch (props.field.type) {
    case 'string':
      return <StringEditor {...props} />
    case 'array':
      return <ArrayEditor {...props} />
    case 'object':
      return <ObjectEditor {...props} />
  }
}

/**
 * The control sits inside the label, which ties the two together without an id.
 */
const Labelled = ({ label, children }: { label: string; children: ReactNode }) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children.
  <label className="flex flex-wrap items-center gap-1.5">
    {label}
    {children}
  </label>
)

/**
 * The path is cut at 1000 characters, and may break anywhere since it can be long and without
 * spaces.
 */
const Place = ({ children, path }: { children: ReactNode; path: string }) => (
  <div className="wrap-anywhere text-muted-foreground">
    <div>{children}</div>
    <div>{`path: ${wholeStart(path, 1000)}`}</div>
  </div>
)

function StringEditor({ field, working: { rule }, onWork, isTruncated, onTruncate }: EditorProps) {
  // Lays the changed part over the current rule. Passing `{ leadChars: 5 }` alone as the rule
  // would drop the tail and the replacement text.
  const change = (part: Partial<TruncationRule>) => onWork({ rule: { ...rule, ...part } })
  return (
    <>
      <Place path={field.pathStr}>{`Value preview — ${formatCount(field.size)} chars · key: ${field.keyName}`}</Place>
      <TruncationPreview text={String(field.value)} rule={rule} />
      <div className="flex flex-wrap items-center gap-2">
        <Labelled label="Lead chars">
          <SettingStepper
            value={rule.leadChars}
            min={0}
            max={LONGEST_KEPT}
            onChange={(leadChars) => change({ leadChars })}
          />
        </Labelled>
        <Labelled label="Tail chars">
          <SettingStepper
            value={rule.tailChars}
            min={0}
            max={LONGEST_KEPT}
            onChange={(tailChars) => change({ tailChars })}
          />
        </Labelled>
        <Labelled label="Replacement text">
          <BasicInput
            className="h-7 w-44 text-callout"
            value={rule.replacement}
            onChange={({ target }) => change({ replacement: target.value })}
          />
        </Labelled>
        <ToolButton tone="primary" icon={<ScissorsGlyph />} onClick={() => onTruncate(rule)}>
          Apply
        </ToolButton>
        {isTruncated && (
          <ToolButton icon={<Trash2Glyph />} onClick={() => onTruncate(undefined)}>
            Remove
          </ToolButton>
        )}
      </div>
    </>
  )
}

/** Enough of a text to see what is cut. */
const LONGEST_PREVIEW = 1000

/**
 * Shows the effect of the draft rule before it is applied. Between the two ends stands the number
 * of characters removed, not the replacement text.
 */
function TruncationPreview({ text, rule }: { text: string; rule: TruncationRule }) {
  // For 1200 characters with a lead of 100 and a tail of 50 this is 1050. At 0 or below the two
  // ends meet or overlap, so there is nothing to cut and the text is shown from its start.
  const removed = text.length - rule.leadChars - rule.tailChars
  const style = { color: JSON_TOKEN_COLORS.string }
  if (removed <= 0) {
    return (
      <p className={`wrap-anywhere ${JSON_MONO_CLASS}`}>
        <span style={style}>{wholeStart(text, LONGEST_PREVIEW)}</span>{' '}
        <span className="text-muted-foreground">(short enough — no truncation)</span>
      </p>
    )
  }
  const [lead, tail] = endsOf(text, rule)
  return (
    <p className={`wrap-anywhere ${JSON_MONO_CLASS}`}>
      <span style={style}>{lead}</span>{' '}
      <span className="inline-flex items-center gap-1 rounded bg-muted px-1 text-footnote text-muted-foreground">
        <ScissorsGlyph className="size-3" />
        {`${formatCount(removed)} chars removed`}
      </span>{' '}
      <span style={style}>{tail}</span>
    </p>
  )
}

/**
 * Offers two separate changes, a slice and a stub, each with its own button to apply it and to
 * undo it.
 */
function ArrayEditor(props: EditorProps) {
  const { field, working, onWork, isSliced, onSlice } = props
  // The draft number may exceed the size of this array, so the field shows the smaller of the two.
  // With 10 items and 3 kept, the hint reads "removes 7 items"; it is left out when nothing would
  // go.
  const { keepN } = working
  const { size, keyName, charCount, pathStr } = field
  return (
    <>
      <Place path={pathStr}>{`Key: ${keyName} · ${formatCount(size)} items · ${formatCount(charCount)} chars`}</Place>
      <Heading icon={<ListGlyph className="size-3" />}>Keep first N items</Heading>
      <div className="flex flex-wrap items-center gap-2">
        <Labelled label="Keep items">
          <SettingStepper
            value={Math.min(keepN, size)}
            min={1}
            max={size}
            fallback={3}
            onChange={(next) => onWork({ keepN: next })}
          />
        </Labelled>
        {keepN < size && <span>{`→ removes ${formatCount(size - keepN)} items`}</span>}
        <ToolButton onClick={() => onSlice(keepN)}>Apply slice</ToolButton>
        {isSliced && (
          <ToolButton icon={<Trash2Glyph />} onClick={() => onSlice(undefined)}>
            Remove
          </ToolButton>
        )}
      </div>
      <p className="text-muted-foreground">
        {`Keeps the first ${pluralCount(keepN, 'item')} and appends a marker for the rest.`}
      </p>
      <hr className="border-border" />
      <Heading icon={<PackageXGlyph className="size-3" />}>Remove entire array</Heading>
      <StubControls {...props} />
    </>
  )
}

const Heading = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <div className="flex items-center gap-1 font-medium">
    {icon}
    {children}
  </div>
)

/**
 * An object has no partial form here: it is replaced as a whole or left alone.
 */
const ObjectEditor = (props: EditorProps) => (
  <>
    <Place path={props.field.pathStr}>
      {`Key: ${props.field.keyName} · ${formatCount(props.field.size)} keys · ${formatCount(props.field.charCount)} chars`}
    </Place>
    <StubControls {...props} />
    <p className="text-muted-foreground">
      Replaces the entire object with a single-key marker, preserving JSON structure validity.
    </p>
  </>
)

/**
 * Shared by arrays and objects. The note may stay empty, and the button then passes the empty text
 * on.
 */
function StubControls({ field, working: { note }, onWork, isStubbed, onStub }: EditorProps) {
  // A stub made with an empty note shows the usual wording, which becomes the placeholder.
  const usual = brevityStub(field, '')
  // Reads the stub's first value and takes off the `__removed__: ` marker, leaving the words a
  // person would type. This relies on the stub having its text as its first value; a change to
  // that shape in `brevityStub` has to be followed here.
  const usualNote = String(Object.values(usual as object)[0]).replace(/^__removed__: /, '')
  return (
    <div className="flex flex-wrap items-center gap-2">
      <Labelled label="Stub note (optional)">
        <BasicInput
          className="h-7 w-64 text-callout"
          placeholder={usualNote}
          value={note}
          onChange={({ target }) => onWork({ note: target.value })}
        />
      </Labelled>
      <ToolButton tone="danger" icon={<PackageXGlyph />} onClick={() => onStub(note)}>
        Replace with stub
      </ToolButton>
      {isStubbed && (
        <ToolButton icon={<Trash2Glyph />} onClick={() => onStub(undefined)}>
          Restore
        </ToolButton>
      )}
    </div>
  )
}
