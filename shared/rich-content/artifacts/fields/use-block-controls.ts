import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useMemo, useState } from 'react'
import {
  type BlockControlDefinition,
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  isRefusal,
  shownText,
} from '../editors/definition'
import type { BlockEdit } from './block-edit'
import {
  addingRow,
  type ChildList,
  type ControlPlace,
  isSameValue,
  type ModelChange,
  movingToList,
  movingToParent,
  removingRow,
  STALE,
  settingAll,
  settingFrom,
  shiftingRow,
} from './control-places'
import { tellNotHeld, tellStaleChange } from './lost-changes'

/** A block's text as fields, and the ways to change it. Each starts from the latest text, and changes what it names. */
export interface BlockControlsModel {
  readonly model: ControlModel
  readonly fields: readonly ControlField[]
  /** Writes the entries that the new model has changed. */
  apply(model: ControlModel): void
  set(key: string, value: unknown): void
  setCell(rowsKey: string, index: number, key: string, value: unknown): void
  setAt(place: ControlPlace, value: unknown): void
  addRow(list: ControlPlace, newRow: (rows: readonly ControlRow[]) => ControlRow): void
  removeRow(list: ControlPlace, index: number): void
  /** Swaps the row with the one below or above it. */
  shiftRow(list: ControlPlace, index: number, by: 1 | -1): void
  moveToList(list: string, index: number, target: string): void
  moveToParent(list: ChildList, index: number, target: number): void
  /** The field that the block's own view may change in place. */
  inline(key: string): ControlField | undefined
}

/** What the block was last drawn with. */
interface Drawn {
  readonly edit: BlockEdit | null | undefined
  readonly content: string
}

type Read = (definition: BlockControlDefinition, text: string) => ControlModel | ControlRefusal

/** Reads a text once, also when it is written first and drawn then. */
function createReader(): Read {
  let last: { definition: BlockControlDefinition; text: string; model: ControlModel | ControlRefusal } | undefined
  return (definition, text) => {
    if (last?.definition !== definition || last.text !== text)
      last = { definition, text, model: definition.parse(text) }
    return last.model
  }
}

/** The block's text as it is now, and what stands around it; nothing when it can't be found. */
export function findBlock({ edit, content }: Drawn): { before: string; text: string; after: string } | undefined {
  const start = edit && content ? edit.source.indexOf(content) : -1
  if (!edit || start === -1) return undefined
  const [latest, before, after] = [
    edit.latest(),
    edit.source.slice(0, start),
    edit.source.slice(start + content.length),
  ]
  const end = latest.length - after.length
  if (end >= start && latest.startsWith(before) && latest.endsWith(after)) {
    return { before, text: latest.slice(start, end), after }
  }
  const place = latest.indexOf(content)
  if (place === -1) return undefined
  return { before: latest.slice(0, place), text: content, after: latest.slice(place + content.length) }
}

function inlineField(fields: readonly ControlField[], key: string): ControlField | undefined {
  for (const field of fields) {
    if (field.kind !== 'rows') {
      if (field.inline && field.key === key) return field
      continue
    }
    const column = field.columns.find((candidate) => candidate.inline && candidate.key === key)
    if (column) return column
  }
  return undefined
}

interface Source {
  readonly definition: BlockControlDefinition
  readonly model: ControlModel
  readonly content: string
  readonly read: Read
  drawn(): Drawn
}

function controlsOf({ definition, model, content, read, drawn }: Source): BlockControlsModel {
  // What the fields of this draw show, with what was written through them since.
  let shown = model

  /** Offers what would have been written, if that is anything new. */
  function tellStale(change: ModelChange, typed: unknown): void {
    const mine = [shown, model].map((base) => change(base, base)).find((changed) => changed !== STALE)
    if (mine && isSameValue(mine, shown)) return
    const text = mine ? definition.serialize(mine, content) : content
    if (mine && text === content) tellNotHeld(shownText(typed))
    else tellStaleChange(text)
  }

  function write(change: ModelChange, typed?: unknown): boolean {
    const block = findBlock(drawn())
    const latest = block && read(definition, block.text)
    const next = latest && !isRefusal(latest) ? change(latest, shown) : STALE
    if (!block || next === STALE) {
      tellStale(change, typed)
      return false
    }
    const text = definition.serialize(next, block.text)
    // An editor leaves the text as it is when it can't write a value. Nor is a value written that would end the fields, as
    // when somebody empties a drawing to paste another: its field keeps that until there is more.
    const isHeld =
      text === block.text ? isSameValue(next, latest) : typed === undefined || !isRefusal(read(definition, text))
    if (!isHeld && shownText(typed).trim() !== '') tellNotHeld(shownText(typed))
    if (!isHeld || text === block.text) return false
    drawn().edit?.write(block.before + text + block.after)
    return true
  }

  function setAt(place: ControlPlace, value: unknown): void {
    const change = settingFrom(model, place, value)
    if (!write(change, typeof value === 'object' ? undefined : value)) return
    const written = change(shown, shown)
    if (written !== STALE) shown = written
  }

  const fields = definition.fields(model)
  return {
    model,
    fields,
    apply: (next) => void write(settingAll(model, next)),
    set: (key, value) => setAt([key], value),
    setCell: (rowsKey, index, key, value) => setAt([rowsKey, index, key], value),
    setAt,
    addRow: (list, newRow) => void write(addingRow(list, newRow)),
    removeRow: (list, index) => void write(removingRow(list, index)),
    shiftRow: (list, index, by) => void write(shiftingRow(list, index, by)),
    moveToList: (list, index, target) => void write(movingToList(list, index, target)),
    moveToParent: (list, index, target) => void write(movingToParent(list, index, target)),
    inline: (key) => inlineField(fields, key),
  }
}

/**
 * The block's fields; nothing when its text can't be changed or has none. The content is the view's own text as it stands in
 * the edited one.
 */
export function useBlockControls(
  definition: BlockControlDefinition | null | undefined,
  content: string,
  edit: BlockEdit | null | undefined,
): BlockControlsModel | undefined {
  const drawn = useLatestRef<Drawn>({ edit, content })
  const [read] = useState(createReader)
  const isFound = useMemo(() => Boolean(edit && content && edit.source.includes(content)), [edit, content])
  return useMemo(() => {
    if (!definition || !isFound) return undefined
    const model = read(definition, content)
    if (isRefusal(model)) return undefined
    return controlsOf({ definition, model, content, read, drawn: () => drawn.current })
  }, [definition, isFound, content, read, drawn])
}
