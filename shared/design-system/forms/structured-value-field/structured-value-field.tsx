/*
 * Chooses an editor for a value from its schema, and goes down through nested records and lists in
 * the same way. fieldMode says which editor the schema asks for and fitsMode whether the present
 * value can be shown in it; where it cannot, the JSON editor takes over. An edit travels upwards:
 * each level puts the new part into a copy of its own record or list and hands that on, until the
 * outermost onChange gets the whole value. Each place that can show JSON has a busy flag of its
 * own, by which the editor there holds its place.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { PlusGlyph, XGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { memo, type RefObject, useCallback, useMemo, useRef, useState } from 'react'
import { JsonEditor } from './json-editor'
import {
  declaredKind,
  fieldMode,
  fieldNames,
  fitsMode,
  isRecord,
  KIND_KEY,
  labelOf,
  propertySchema,
  type Schema,
  schemaOf,
  structuredShape,
  type Trail,
} from './schema'
import { SingleInput } from './single-input'

export interface StructuredValueFieldProps {
  /** A JSON Schema. */
  schema: unknown
  value: unknown
  onChange(value: unknown): void
  /** What an entry of a list is called. */
  itemNoun?: string
  className?: string
}

/** Edits a value by its schema: records as forms, lists of them as boxes, and anything else as JSON. */
export function StructuredValueField({
  schema,
  value,
  onChange,
  itemNoun = 'item',
  className,
}: StructuredValueFieldProps) {
  const root = schemaOf(schema)
  // The root has nothing above it, so its trail starts empty.
  const mode = useMemo(() => fieldMode(root, root, []), [root])
  // Set by the JSON editor. While it is true the editor stays, even if the value has come to fit a
  // form in the meantime.
  const [isBusy, setBusy] = useState(false)
  const fits = !isBusy && fitsMode(mode, value)
  const common = { root, itemNoun, onChange }
  return (
    <div data-structured-shape={structuredShape(root)} className={cn('min-w-0', className)}>
      {fits && mode.mode === 'objects' ? (
        <RecordList {...common} schema={mode.item} trail={mode.trail} value={value} />
      ) : fits && mode.mode === 'object' ? (
        <RecordForm {...common} schema={mode.schema} trail={mode.trail} value={value} />
      ) : (
        <JsonEditor schema={root} root={root} value={value} name="JSON" onChange={onChange} onBusy={setBusy} />
      )}
    </div>
  )
}

interface PartProps {
  schema: Schema
  /**
   * The same at each depth: a part's own schema may refer to definitions that are found only from
   * the root.
   */
  root: Schema
  /**
   * Comes out of one fieldMode call and goes into those for the fields below.
   */
  trail: Trail
  value: unknown
  itemNoun: string
  onChange(value: unknown): void
}

/** The record's fields are drawn by themselves, so that a letter typed in one redraws no other. */
function RecordForm({ schema, root, trail, value, itemNoun, onChange, inGrid }: PartProps & { inGrid?: boolean }) {
  // Null is drawn as an empty form, and the first edit then makes a record of it.
  const record = isRecord(value) ? value : {}
  // Read at the time of the call, so that change can stay one and the same function. A new one at
  // each render would redraw each memoized field.
  const latest = useLatestRef({ record, schema, onChange })
  const change = useCallback(
    (name: string, next: unknown) => {
      const now = latest.current
      const kind = declaredKind(now.schema)
      // The order counts: keys the form does not show are kept, the edited one replaces its old
      // value, and the kind comes last so that it wins. With the kind place, { other: 1 } and a
      // price of 1.5 give { other: 1, price: 1.5, __kind: 'place' }. Without a kind nothing is
      // added.
      now.onChange({ ...now.record, [name]: next, ...(kind !== undefined && { [KIND_KEY]: kind }) })
    },
    [latest],
  )
  return (
    <div className={cn('grid min-w-0 gap-2', inGrid && 'sm:grid-cols-2')}>
      {fieldNames(schema).map((name) => (
        <PropertyField
          key={name}
          name={name}
          schema={propertySchema(schema, name)}
          root={root}
          trail={trail}
          value={ownValue(record, name)}
          itemNoun={itemNoun}
          onChange={change}
        />
      ))}
    </div>
  )
}

interface PropertyFieldProps extends Omit<PartProps, 'onChange'> {
  name: string
  /**
   * Takes the name, so that a single function can serve all fields of a record.
   */
  onChange(name: string, value: unknown): void
}

const PropertyField = memo(function PropertyField({
  name,
  schema,
  root,
  trail,
  value,
  itemNoun,
  onChange,
}: PropertyFieldProps) {
  const mode = useMemo(() => fieldMode(schema, root, trail), [schema, root, trail])
  const change = useCallback((next: unknown) => onChange(name, next), [name, onChange])
  // Not the title of a definition that it shares with others: they would all be called alike.
  const label = labelOf(name, schema)
  // Kept per field, so an open JSON editor in one does not hold back the forms in others.
  const [isBusy, setBusy] = useState(false)
  const fits = !isBusy && fitsMode(mode, value)
  // These bring their own label and need no group around them. The hooks have to stay above this
  // return, as React wants the same ones at each render.
  if (fits && (mode.mode === 'scalar' || mode.mode === 'stringlist')) {
    return <SingleInput mode={mode} value={value} label={label} onChange={change} />
  }
  const common = { root, value, itemNoun, onChange: change }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a frame and a least width of its own.
    <div role="group" aria-label={label} className="col-span-full grid min-w-0 gap-1">
      <div aria-hidden className="text-[0.6875rem] text-muted-foreground">
        {label}
      </div>
      {fits && mode.mode === 'object' ? (
        <div className="border-s ps-2">
          <RecordForm {...common} schema={mode.schema} trail={mode.trail} inGrid />
        </div>
      ) : fits && mode.mode === 'objects' ? (
        <RecordList {...common} schema={mode.item} trail={mode.trail} />
      ) : (
        <JsonEditor schema={schema} root={root} value={value} name={label} onChange={change} onBusy={setBusy} />
      )}
    </div>
  )
})

function RecordList({ schema, root, trail, value, itemNoun, onChange }: PartProps) {
  // Anything that is no array is drawn as an empty list, and the first entry added makes an array
  // of it.
  const entries: readonly unknown[] = Array.isArray(value) ? value : []
  const latest = useLatestRef({ entries, onChange })
  const add = useRef<HTMLButtonElement>(null)
  // An id goes with its entry. By place, what was half typed in one that goes would show in the next.
  const ids = useRef<number[]>([])
  // Only counts up. An id used a second time would give a new entry the state of one that has
  // gone.
  const lastId = useRef(0)
  // Filled up while rendering, because the keys below need an id for each entry. From the ids 1,
  // 2, 3, removing the first leaves 2, 3, and an entry added then gets 4.
  while (ids.current.length < entries.length) ids.current.push(++lastId.current)
  const replace = useCallback(
    (place: number, ...next: unknown[]) => {
      // The number of arguments decides, not their value: an undefined that is passed replaces the
      // entry, and only a call without a next value removes it. The id goes first, so that the
      // render which follows finds ids and entries in step.
      if (next.length === 0) ids.current.splice(place, 1)
      // toSpliced makes a new array and leaves the caller's as it was.
      latest.current.onChange(latest.current.entries.toSpliced(place, 1, ...next))
    },
    [latest],
  )
  const kind = declaredKind(schema)
  return (
    <div className="grid min-w-0 justify-items-start gap-2">
      {entries.map((entry, place) => (
        <Entry
          key={ids.current[place]}
          {...{ schema, root, trail, itemNoun, place, add }}
          value={entry}
          onReplace={replace}
        />
      ))}
      <Button
        ref={add}
        variant="quiet"
        icon={<PlusGlyph />}
        onClick={() => onChange([...entries, kind === undefined ? {} : { [KIND_KEY]: kind }])}
      >
        {`Add ${itemNoun}`}
      </Button>
    </div>
  )
}

interface EntryProps extends Omit<PartProps, 'onChange'> {
  /**
   * Counted from 0, and lower by one once an earlier entry has gone.
   */
  place: number
  add: RefObject<HTMLElement | null>
  /** Without a next value the entry goes. */
  onReplace(place: number, ...next: unknown[]): void
}

/**
 * When one entry is edited, the others keep the same value, place and callbacks and need not be
 * drawn again.
 */
const Entry = memo(function Entry({ schema, root, trail, value, itemNoun, place, add, onReplace }: EntryProps) {
  const box = useRef<HTMLDivElement>(null)
  // If the keyboard was in an entry that goes, it moves on to one that is left instead of being
  // lost.
  useNextFocus(box, '[data-entry]', add)
  // Passes a next value each time, even null, so an edit cannot remove the entry by accident.
  const change = useCallback((next: unknown) => onReplace(place, next), [place, onReplace])
  const [isBusy, setBusy] = useState(false)
  const name = `${itemNoun} ${place + 1}`
  return (
    <div ref={box} data-entry="" className="flex w-full min-w-0 items-start gap-2 rounded-lg border p-2">
      <div className="min-w-0 flex-1">
        {!isBusy && (value == null || isRecord(value)) ? (
          <RecordForm {...{ schema, root, trail, value, itemNoun }} onChange={change} inGrid />
        ) : (
          <JsonEditor schema={schema} root={root} value={value} name={name} onChange={change} onBusy={setBusy} />
        )}
      </div>
      <Button variant="quiet" icon={<XGlyph />} aria-label={`Remove ${name}`} onClick={() => onReplace(place)} />
    </div>
  )
})
