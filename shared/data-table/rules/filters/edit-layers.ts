// What the editor of filter layers does to their list. Each answers a list of its own.
import type { ColumnChoice } from '@quendal/data-table/rules/columns/column'
import { numberToType } from '@quendal/kit/decimal-sign'
import { readTypedNumber } from '@quendal/records-ui/typed-values'
import { type FilterLayer, LAYER_OPERATORS, type LayerOperator } from './filter-layer'
import { isLayerComplete, layerNumber, OPERATOR_RULES } from './layers'

/** A field that layers may test. */
export interface LayerField {
  /** The column's. */
  readonly id: string
  readonly label: string
  /** Any other kind is the same as "text". */
  readonly kind: 'text' | 'number' | 'select' | (string & {})
  readonly options?: readonly ColumnChoice[]
  /** Of a number's field. */
  readonly placeholder?: string
  /** The currency of an amount's. */
  readonly unit?: string | undefined
}

type Layers = readonly FilterLayer[]

const OF_CHOICES: readonly LayerOperator[] = ['equals', 'not_equals', 'is_empty', 'is_not_empty']
const OF_TEXTS = LAYER_OPERATORS.slice(0, LAYER_OPERATORS.indexOf('greater_than'))
const OF_NUMBERS: readonly LayerOperator[] = [
  'equals',
  'not_equals',
  ...LAYER_OPERATORS.slice(LAYER_OPERATORS.indexOf('is_empty')),
]

/** What the field can be asked. The first is asked at the start. */
export function operatorsOf({ kind }: LayerField): readonly LayerOperator[] {
  if (kind === 'select') return OF_CHOICES
  return kind === 'number' ? OF_NUMBERS : OF_TEXTS
}

const startOf = (field: LayerField) => ({
  field: field.id,
  operator: operatorsOf(field)[0] ?? 'contains',
  value: field.kind === 'select' ? (field.options?.[0]?.value ?? '') : '',
})

export function withNewLayer(layers: Layers, fields: readonly LayerField[], most: number, now = Date.now()): Layers {
  const [first] = fields
  if (!first || layers.length >= most) return layers
  return [...layers, { id: `layer-${now}-${layers.length}`, ...startOf(first) }]
}

/** The layer about another field, and so with another question. */
export const withField = ({ id }: FilterLayer, field: LayerField): FilterLayer => ({ id, ...startOf(field) })

export function withOperator({ valueTo, ...layer }: FilterLayer, operator: LayerOperator): FilterLayer {
  return { ...layer, operator, ...(operator === 'between' && valueTo !== undefined && { valueTo }) }
}

/** What a layer keeps of a number that a person types. A text that is none stays, so that it can be mended. */
export const numberToKeep = (typed: string, unit?: string): string => String(readTypedNumber(typed, { unit }) ?? typed)

/** A layer's number as the person would type it. */
export function keptNumberText(kept: string): string {
  const number = layerNumber(kept)
  return number === undefined ? kept : numberToType(number)
}

export const withLayer = (layers: Layers, changed: FilterLayer): Layers =>
  layers.map((layer) => (layer.id === changed.id ? changed : layer))

export const withoutLayer = (layers: Layers, id: string): Layers => layers.filter((layer) => layer.id !== id)

/** The same list for a place outside it. */
export function withMovedLayer(layers: Layers, from: number, to: number): Layers {
  const moved = layers[from]
  if (!moved || to < 0 || to >= layers.length || from === to) return layers
  return layers.toSpliced(from, 1).toSpliced(to, 0, moved)
}

/** The same list when all are complete. */
export const withoutIncomplete = (layers: Layers): Layers =>
  layers.every(isLayerComplete) ? layers : layers.filter(isLayerComplete)

/** A complete layer as a sentence: "Keyword contains pricing". */
export function layerSummary({ field: id, operator, value, valueTo }: FilterLayer, fields: readonly LayerField[]) {
  const field = fields.find((other) => other.id === id)
  const { label, needs } = OPERATOR_RULES[operator]
  const shown = field?.options?.find((option) => option.value === value)?.label || value.trim()
  const asked = `${field?.label ?? id} ${label}`
  if (needs === 'nothing') return asked
  return needs === 'two numbers' ? `${asked} ${shown} and ${valueTo?.trim() ?? ''}` : `${asked} ${shown}`
}
