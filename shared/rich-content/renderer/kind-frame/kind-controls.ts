/*
 * Builds from a kind's schema the definition by which controls edit a JSON text of that kind.
 * Parsing gives a flat model of scalar values, from which the controls are drawn; serializing
 * reads the text again, compares the model with it and splices in only the differences. Spacing,
 * member order and untouched digits therefore survive an edit. Both directions check the text the
 * same way, so one that can't be read is returned unchanged.
 */
import type { KindField, KindSchema } from '@quendal/content-ir/schema/kind-schema'
import { humanizeLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import {
  type BlockControlDefinition,
  type ControlField,
  type ControlModel,
  shownText,
} from '@quendal/rich-content/artifacts/editors/definition'
import {
  applySplices,
  editJsonMembers,
  exactJsonMember,
  type JsonChange,
  type JsonObject,
  type JsonScalar,
  numberJson,
  parsePositionedJson,
  sameCellValue,
  writtenText,
} from '@quendal/rich-content/artifacts/editors/positioned-json'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

const labelOf = (key: string) => humanizeLabel(key) || key

/** Nothing for a field that no control can change. */
function controlOf(key: string, field: KindField, value?: unknown): ControlField | undefined {
  const basics = { key, label: labelOf(key) }
  if (field.type === 'number') return { kind: 'number', ...basics }
  if (field.type === 'boolean') return { kind: 'toggle', ...basics }
  if (field.type === 'string') return { kind: 'text', ...basics }
  if (field.type !== 'enum') return undefined
  // An enum marked open gets a text control, so its list doesn't bound what can be typed.
  if (field.open) return { kind: 'text', ...basics }
  // A written value outside the list becomes an extra last option, so that the select can show it:
  // with draft and in_review in the schema, a written lost comes third.
  const isOther = typeof value === 'string' && value !== '' && !field.values.includes(value)
  const options = [...field.values, ...(isOther ? [value] : [])].map((option) => ({
    value: option,
    label: labelOf(option),
  }))
  return { kind: 'choice', ...basics, display: 'select', options }
}

/**
 * A change with a key alone removes the member. Emptied text does so unless the field is required,
 * and so does a number that can't be read.
 */
function changeOf(key: string, field: KindField, value: unknown): JsonChange {
  if (field.type === 'boolean') return { key, value: value === true }
  const text = shownText(value)
  // Text that numberJson turns down but Number can read is written in Number's own form. Blank
  // text is excluded first, because Number('') is 0.
  if (field.type === 'number') {
    // The digits as they were typed, of which a number may lose some.
    const raw =
      numberJson(text) ?? (text.trim() !== '' && Number.isFinite(Number(text)) ? String(Number(text)) : undefined)
    return raw === undefined ? { key } : { key, raw }
  }
  return text === '' && !field.required ? { key } : { key, raw: JSON.stringify(text) }
}

/** Changes the values of a kind by its schema, so that no kind needs an editor of its own. */
export function kindControls({ kind, fields }: Pick<KindSchema, 'kind' | 'fields'>): BlockControlDefinition {
  // Decided without a value, so this list depends on the schema alone and is the same for parsing,
  // drawing and serializing.
  const editable = Object.entries(fields).filter(([key, field]) => controlOf(key, field))

  function readRecord(text: string): JsonObject | undefined {
    const node = parsePositionedJson(text)
    const named = exactJsonMember(node ?? undefined, KIND_KEY)?.value
    return node?.kind === 'object' && named?.kind === 'scalar' && named.value === kind ? node : undefined
  }

  function shownValue(
    text: string,
    record: JsonObject,
    key: string,
    field: KindField,
  ): JsonScalar['value'] | undefined {
    // A missing member and a nested object or list both read as undefined. A boolean field holding
    // anything but true reads as false.
    const node = exactJsonMember(record, key)?.value
    if (node?.kind !== 'scalar') return undefined
    return field.type === 'boolean' ? node.value === true : writtenText(text, node)
  }

  const valuesOf = (text: string, record: JsonObject): ControlModel =>
    Object.fromEntries(editable.map(([key, field]) => [key, shownValue(text, record, key, field)]))

  return {
    type: kind,
    parse(text) {
      const record = readRecord(text)
      if (!record) return { error: `Only a JSON ${kind} with its "${KIND_KEY}" can be edited with controls.` }
      if (editable.length === 0) return { error: `${kind} has no fields Controls can edit.` }
      return valuesOf(text, record)
    },
    fields: (values) =>
      editable.flatMap(
        ([key, field]) => (Object.hasOwn(values, key) && controlOf(key, field, ownValue(values, key))) || [],
      ),
    serialize(values, text) {
      const record = readRecord(text)
      if (!record) return text
      const before = valuesOf(text, record)
      const changes = editable.flatMap(([key, field]) => {
        const [old, value] = [ownValue(before, key), ownValue(values, key)] as JsonScalar['value'][]
        // A key absent from the model leaves its member alone, and equal values make no change
        // even when written differently, as 4.1 and 4.10.
        const isSame = !Object.hasOwn(values, key) || Object.is(old, value) || sameCellValue(old, value)
        return isSame ? [] : [changeOf(key, field, value)]
      })
      // The splices are positions in this text, so the record has to be read from the very same
      // string.
      return applySplices(text, editJsonMembers(text, record, changes, exactJsonMember))
    },
  }
}
