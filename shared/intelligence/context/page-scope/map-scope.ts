/*
 * Sorts a page's values into an agent's variables and context entries. Mappings go first: a name
 * that the agent declares as a variable becomes one, and other names become entries. Then the
 * remaining fields of the scope may follow by themselves, as far as the fallthrough lets them.
 * Last, when the scope has a file's id, empty texts and copies of the file's text are taken out
 * again. The steps share the maps inside `mapScope`, so their order decides which value wins.
 */
import { isTrimmedUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'
import type { AgentDeclarations } from './declarations'
import type { ScopeFallthrough, ScopeMapping, ScopeMappings } from './scope-request'

/** A value of the page that goes along as context. */
interface MappedEntry {
  readonly key: string
  readonly value: unknown
  readonly label: string
  readonly type: string
}

interface MappedScope {
  readonly variables: ServerRecord
  readonly entries: readonly MappedEntry[]
}

interface ScopeToMap extends AgentDeclarations {
  readonly scope: ServerRecord
  readonly mappings: ScopeMappings
  readonly fallthrough?: ScopeFallthrough
  readonly alwaysOnKeys: readonly string[]
}

const MAP_TYPES: readonly string[] = [
  'surface_value',
  'direct_value',
  'prompt_user',
  'unmapped',
  'offered_value',
] satisfies ScopeMapping['mapType'][]

const isValueMapping = (mapping: unknown): mapping is ScopeMapping =>
  isRecord(mapping) && MAP_TYPES.includes(textFieldOf(mapping, 'mapType'))

function valueMappings(mappings: ScopeMappings): [name: string, mapping: ScopeMapping][] {
  return Object.entries(mappings).flatMap(([name, mapping]) => {
    if (isValueMapping(mapping)) return [[name, mapping]]
    console.error(`[scope-mapping] the mapping for "${name}" is not a value mapping — skipped`)
    return []
  })
}

/**
 * Only lower-case names form a path: `task.title` reads the item's `title`, while `task.toString`
 * is looked up as one plain field of the scope.
 */
const ITEM_PATH = /^([a-z][a-z0-9_]*)\.([a-z][a-z0-9_]*)$/

/** The value at a path: a field of the scope, or of its item when that is of the path's type. */
function valueAt(scope: ServerRecord, path: string): unknown {
  const [, itemType, name] = ITEM_PATH.exec(path) ?? []
  if (itemType === undefined) return ownValue(scope, path)
  const item = ownValue(scope, '__item')
  const values = fieldOf(item, 'values')
  // A path for another type of item gives nothing, so `note.title` stays undefined while the item
  // is a task.
  return textFieldOf(item, 'itemType') === itemType && isRecord(values) ? ownValue(values, name) : undefined
}

const isPresent = (value: unknown) => value !== undefined && value !== null

/** `Note: call her` parses as an address too, so a scheme alone doesn't make one. */
const isAddress = (text: string) => /^[a-z][a-z\d+.-]*:\/\/\S+$/i.test(text) && URL.canParse(text)

/** A text that is JSON goes along as what it says. */
function parsedValue(value: unknown): unknown {
  const text = stringOrEmpty(value).trim()
  const looksLikeJson = (text.startsWith('{') && text.endsWith('}')) || (text.startsWith('[') && text.endsWith(']'))
  // A text such as `{no}` only looks like JSON and stays as it was.
  return looksLikeJson ? (parseJson(text) ?? value) : value
}

/** These repeat a file's text, which the service reads by the file's id. */
const TEXTS_OF_FILE: readonly string[] = ['full_document_text', 'content', 'selection', 'processed_document_id']

export function mapScope(given: ScopeToMap): MappedScope {
  const { scope, variables: declared, policies, alwaysOnKeys } = given
  const mappings = valueMappings(given.mappings)
  const policyByKey = new Map(policies.map((policy) => [policy.key, policy]))
  const variables = new Map<string, unknown>()
  const entries = new Map<string, MappedEntry>()
  // Fields that a mapping has read. They don't follow a second time under their own name.
  const readFields = new Set<string>()

  function addEntry(key: string, given: unknown) {
    const value = parsedValue(given)
    const policy = policyByKey.get(key)
    // Judged after parsing, so the text `{"b":1}` counts as `json`. A policy's type goes before
    // this one.
    const ownType = typeof value !== 'string' ? 'json' : isAddress(value.trim()) ? 'file_url' : 'text'
    entries.set(key, { key, value, label: policy?.label ?? key, type: policy?.type ?? ownType })
  }

  // Only direct and surface mappings give a value here. The other kinds add nothing, but they
  // still count as mappings for the fallthrough below.
  for (const [name, mapping] of mappings) {
    let value: unknown
    if (mapping.mapType === 'direct_value') value = mapping.target
    if (mapping.mapType === 'surface_value') {
      value = valueAt(scope, mapping.target)
      if (isPresent(value)) readFields.add(mapping.target)
    }
    if (!isPresent(value)) continue
    if (declared.includes(name)) variables.set(name, value)
    else addEntry(name, value)
  }

  // The mappings are counted as given, so even one that was skipped above changes the default from
  // `all` to `engineered`.
  const hasMappings = Object.keys(given.mappings).length > 0
  const fallthrough = given.fallthrough ?? (hasMappings ? 'engineered' : 'all')
  const passes = (key: string) => fallthrough === 'all' || policyByKey.has(key) || alwaysOnKeys.includes(key)

  function letThrough(fields: ServerRecord) {
    for (const [key, value] of Object.entries(fields)) {
      if (!isPresent(value) || readFields.has(key)) continue
      // Only the scope's own `context` is opened, one level deep. A `context` inside it is an
      // entry like the others.
      if (fields === scope && key === 'context' && isRecord(value)) letThrough(value)
      else if (passes(key) && !entries.has(key)) addEntry(key, value)
    }
  }
  if (fallthrough !== 'none') letThrough(scope)

  // The id itself stays among the entries, so the service can still find the text that is removed
  // here.
  if (isTrimmedUuid(scope.file_id)) {
    // A text that a mapping names or reads was asked for, and it stays even if it repeats the
    // file.
    const asked = new Set(
      mappings.flatMap(([name, mapping]) => (mapping.mapType === 'surface_value' ? [name, mapping.target] : [name])),
    )
    // The active text repeats the file only when the scope covers all of it.
    const repeated = [...TEXTS_OF_FILE, ...(scope.scope_kind === 'full' ? ['active_scope_text'] : [])]
    for (const { key, value } of entries.values()) {
      const isRepeated = repeated.includes(key) && !asked.has(key) && !policyByKey.has(key)
      // An empty text goes even if it was mapped. Deleting from a map during its own iteration is
      // allowed and skips no entry.
      if (value === '' || isRepeated) entries.delete(key)
    }
  }
  // `Object.fromEntries` defines own properties, so even a variable named `__proto__` becomes
  // plain data.
  return { variables: Object.fromEntries(variables), entries: [...entries.values()] }
}
