/*
 * Defines what a table's colour style is and turns looser input into one. `styleFromDecorations`
 * translates the store's form from field ids to field keys, and `normaliseTableStyle` checks an
 * unknown value piece by piece. Both drop what they can't use instead of throwing, and build their
 * result with `withParts`, so a part with nothing in it is left out. `resolveTableStyle` relies on
 * that: where the view's style lacks a part, the table's own is taken.
 */
import { isPlainRecord, isRecord, textOf } from '@quendal/kit/unknown-value'
import { colourOf, type StyleColour } from './tints'

/**
 * The type below is derived from this list, and `isOp` checks stored words against it. A new op
 * also needs a case in `matchesRule`, which answers false to words it doesn't know.
 */
export const STYLE_RULE_OPS = [
  'is',
  'is_not',
  'contains',
  'is_empty',
  'not_empty',
  'is_true',
  'is_false',
  'gt',
  'gte',
  'lt',
  'lte',
  'is_overdue',
  'is_today',
  'is_this_week',
  'in_next_days',
] as const

export type StyleRuleOp = (typeof STYLE_RULE_OPS)[number]
export type StyleTarget = 'row' | 'cell'

export interface StyleRule {
  readonly id: string
  readonly field: string
  readonly op: StyleRuleOp
  readonly color: StyleColour
  readonly target: StyleTarget
  /**
   * Text even for ops that compare numbers or count days; `matchesRule` converts it. Ops such as
   * `is_empty` don't read it.
   */
  readonly value?: string
}

type ColoursOf<Key extends string> = Readonly<Record<Key, StyleColour>>

/** How a table's rows and cells are coloured. Fields are named by their keys. */
export interface TableStyle {
  readonly version: 1
  /** A field whose value decides the colour. */
  readonly colorBy?: { readonly field: string; readonly target: StyleTarget }
  /** The first that matches counts. */
  readonly rules?: readonly StyleRule[]
  readonly rows?: ColoursOf<string>
  readonly columns?: ColoursOf<string>
  /** By row, then by field. */
  readonly cells?: Readonly<Record<string, ColoursOf<string>>>
}

/** The same as the store keeps it with the table, by the ids of fields. */
export interface TableDecorations {
  readonly color_by?: { readonly field?: string | null; readonly target: StyleTarget } | null
  readonly rules?:
    | readonly (Omit<StyleRule, 'id' | 'value'> & { readonly id?: string; readonly value?: unknown })[]
    | null
  readonly rows?: ColoursOf<string> | null
  readonly columns?: ColoursOf<string> | null
  readonly cells?: Readonly<Record<string, ColoursOf<string>>> | null
}

/**
 * The store's decorations refer to a field by `id`, while a style and a row's data use its `key`.
 */
interface KeyedField {
  readonly id: string
  readonly key: string
}

/**
 * A style laid over another is rebuilt from this list alone, so a part that isn't named here would
 * be lost in `resolveTableStyle`.
 */
const PARTS = ['colorBy', 'rules', 'rows', 'columns', 'cells'] as const
/**
 * The same object is handed out whenever there is nothing to convert, so it must not be changed in
 * place.
 */
const PLAIN: TableStyle = { version: 1 }

/** The record with each member changed, without those that come to nothing; nothing when none is left. */
function mapMembers<Value, Changed>(
  record: Readonly<Record<string, Value>> | null | undefined,
  change: (value: Value, key: string) => readonly [key: string, value: Changed | undefined] | undefined,
): Record<string, Changed> | undefined {
  const entries = Object.entries(record ?? {}).flatMap(([key, value]) => {
    // `change` can drop a member in two ways: by returning nothing, or by returning a key with an
    // undefined value. The empty array lets the first case be taken apart like the second.
    const [newKey, changed] = change(value, key) ?? []
    return newKey === undefined || changed === undefined ? [] : [[newKey, changed] as const]
  })
  // When two members end up with the same new key, the later one stays.
  return entries.length > 0 ? Object.fromEntries(entries) : undefined
}

/**
 * Filtering removes the keys themselves; a plain spread would keep them as members that hold
 * undefined.
 */
const withParts = (parts: Omit<TableStyle, 'version'>): TableStyle => ({
  version: 1,
  ...Object.fromEntries(Object.entries(parts).filter(([, part]) => part !== undefined)),
})

export function styleFromDecorations(
  decorations: TableDecorations | null | undefined,
  fields: readonly KeyedField[],
): TableStyle {
  if (!decorations) return PLAIN
  // Gives undefined for a missing id as well as for one that no field has, and the callers below
  // drop whatever hangs on it.
  const keyOf = (id: string | null | undefined) => fields.find((field) => field.id === id)?.key
  const byKey = (colours: ColoursOf<string> | null | undefined) =>
    mapMembers(colours, (colour, id) => {
      const key = keyOf(id)
      return key === undefined ? undefined : [key, colour]
    })
  const { color_by, rows, columns, cells } = decorations
  const colorField = keyOf(color_by?.field)
  // Stored order is kept, because the first rule that matches counts. A rule without an id is
  // named after its place in the stored list, dropped rules included: the third is `decoration:2`
  // even when the first is skipped.
  const rules = (decorations.rules ?? []).flatMap((rule, place): StyleRule[] => {
    const field = keyOf(rule.field)
    if (field === undefined) return []
    const { id, op, color, target, value } = rule
    return [
      { id: id ?? `decoration:${place}`, field, op, color, target, ...(value != null && { value: textOf(value) }) },
    ]
  })
  return withParts({
    colorBy: color_by && colorField !== undefined ? { field: colorField, target: color_by.target } : undefined,
    rules: rules.length > 0 ? rules : undefined,
    rows: mapMembers(rows, (colour, id) => [id, colour]),
    columns: byKey(columns),
    cells: mapMembers(cells, (colours, id) => [id, byKey(colours)]),
  })
}

/** The table's style with the view's laid over it, part by part. An empty part of the view hides the table's. */
export function resolveTableStyle(
  decorations: TableDecorations | null | undefined,
  fields: readonly KeyedField[],
  viewStyle?: TableStyle | null,
): TableStyle {
  const own = styleFromDecorations(decorations, fields)
  if (!viewStyle) return own
  // Parts are replaced whole, never merged: a view with one rule hides all of the table's rules.
  // An empty list or record isn't nullish, so it hides them too.
  return withParts(Object.fromEntries(PARTS.map((part) => [part, viewStyle[part] ?? own[part]])))
}

const isTarget = (word: unknown): word is StyleTarget => word === 'row' || word === 'cell'
const isOp = (word: unknown): word is StyleRuleOp => STYLE_RULE_OPS.some((op) => op === word)

/**
 * Returns a list of one or none, so that `flatMap` can leave out a rule that is broken. Members
 * are picked by name, which sheds any extra ones.
 */
function storedRule(rule: unknown): StyleRule[] {
  if (!isRecord(rule)) return []
  const { id, field, op, target, value } = rule
  const color = colourOf(rule.color)
  if (typeof id !== 'string' || typeof field !== 'string' || !isOp(op) || !color || !isTarget(target)) return []
  // A value of another type, such as a boolean, is left out, but the rule itself stays.
  const hasValue = typeof value === 'string' || typeof value === 'number'
  return [{ id, field, op, color, target, ...(hasValue && { value: String(value) }) }]
}

/**
 * An unknown colour becomes undefined, which `mapMembers` drops; if none is left, the whole part
 * comes to nothing.
 */
const storedColours = (colours: unknown) =>
  mapMembers(isRecord(colours) ? colours : {}, (colour, key) => [key, colourOf(colour)])

/** A style as it was stored, without what is no style. */
export function normaliseTableStyle(value: unknown): TableStyle {
  if (!isPlainRecord(value)) return PLAIN
  const { colorBy, cells } = value
  const rules = (Array.isArray(value.rules) ? value.rules : []).flatMap(storedRule)
  // The empty object makes `field` undefined when there is no `colorBy`, so the check on its type
  // below fails and the part is left out.
  const { field, target } = isRecord(colorBy) ? colorBy : {}
  return withParts({
    colorBy: typeof field === 'string' && isTarget(target) ? { field, target } : undefined,
    rules: rules.length > 0 ? rules : undefined,
    rows: storedColours(value.rows),
    columns: storedColours(value.columns),
    cells: mapMembers(isRecord(cells) ? cells : {}, (colours, row) => [row, storedColours(colours)]),
  })
}

/**
 * Parts that are present but hold nothing count as empty here, though in a view they still hide
 * the table's. A row with no cells in it, as in `{ r1: {} }`, does count as content.
 */
export function isEmptyTableStyle({ colorBy, rules = [], rows = {}, columns = {}, cells = {} }: TableStyle): boolean {
  return !colorBy && rules.length === 0 && [rows, columns, cells].every((part) => Object.keys(part).length === 0)
}
