/*
 * Finds what keeps a schema from serving as structured output, and sums up what providers said
 * about one. `checkSchemaDocument` looks at the wrapper and the root first, then walks the tree:
 * `findingsOf` judges one node and `partsOf` gives the nodes below it. `providerVerdicts` stands
 * apart from that walk and turns a report into one verdict for each listed provider.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { SchemaDocument } from './document'
import { displayed, isKnownType, isNode, listedTypes, type SchemaNode } from './nodes'

export interface SchemaFinding {
  readonly severity: 'error' | 'warning'
  /**
   * Where the finding lies, written from the root `#` down, as in `#/properties/a/items`.
   */
  readonly pointer: string
  readonly message: string
}

const NAME = /^[\w-]{1,64}$/

/** Whether a schema can serve for structured output, and what stands in the way. */
export function checkSchemaDocument({ wrapper, schema }: SchemaDocument): SchemaFinding[] {
  const findings: SchemaFinding[] = []
  const isForOutput = wrapper.form === 'output_envelope' || wrapper.form === 'response_format'
  // A name that was not given is null and passes; only one that is there is tested.
  if (isForOutput && wrapper.name !== null && !NAME.test(wrapper.name))
    findings.push({ severity: 'error', pointer: '#', message: 'Name must be letters, numbers, _ or - (64 max).' })
  // Either sign of an object will do. The same lack is an error in a wrapper meant for output and
  // a warning in a tool or a bare schema.
  if (listedTypes(schema)[0] !== 'object' && !isNode(ownValue(schema, 'properties')))
    findings.push({
      severity: isForOutput ? 'error' : 'warning',
      pointer: '#',
      message: 'Structured output needs an object at the root.',
    })

  /** What is still to be read, the next one last. A finding waits here too, so that all keep the order of the text. */
  const waiting: ({ node: SchemaNode; pointer: string } | SchemaFinding)[] = [{ node: schema, pointer: '#' }]
  // A list of its own in place of recursion, so that a deeply nested schema can't overflow the
  // stack.
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    if ('severity' in next) findings.push(next)
    else {
      // One by one: the engine refuses a call with as many arguments as a long schema has members.
      for (const finding of findingsOf(next.node, next.pointer)) findings.push(finding)
      // The last one in is read first, hence the reversal. With properties `a` and `b`, `b` goes
      // in before `a`, so `a` and all below it are done before `b` comes out.
      for (const part of partsOf(next.node, next.pointer).reverse()) waiting.push(part)
    }
  }
  return findings
}

/**
 * Judges this node alone. The nodes below get their turn in the walk, so nothing is reported
 * twice.
 */
function findingsOf(node: SchemaNode, pointer: string): SchemaFinding[] {
  const error = (message: string): SchemaFinding => ({ severity: 'error', pointer, message })
  const warning = (message: string, at = pointer): SchemaFinding => ({ severity: 'warning', pointer: at, message })
  const findings = listedTypes(node)
    .filter((type) => !isKnownType(type))
    .map((type) => error(`Unknown type "${type}".`))
  const choices = ownValue(node, 'enum')
  // A missing `enum` is fine. One that is there but empty, or no list, is an error, as no value
  // could match it or it can't be read.
  if (Object.hasOwn(node, 'enum') && !(Array.isArray(choices) && choices.length > 0))
    findings.push(error('enum must be a non-empty list.'))

  const required = ownValue(node, 'required')
  const properties = ownValue(node, 'properties')
  if (Array.isArray(required)) {
    const met = new Set<string>()
    // Repeats and missing properties are tested apart. `["a", "a"]` without a property `a` gives
    // three warnings: one for the repeat and two for the property.
    for (const name of required.map(displayed)) {
      if (met.has(name)) findings.push(warning(`"${name}" is listed twice in required.`))
      met.add(name)
      if (!isNode(properties) || !Object.hasOwn(properties, name))
        findings.push(warning(`required names "${name}", which is not a property here.`))
    }
  } else if (Object.hasOwn(node, 'required')) findings.push(error('required must be a list of names.'))

  const kind = isNode(properties) ? ownValue(properties, '__kind') : undefined
  // A `const` settles the matter, and so does an `enum` with one entry. An `enum` of two, or
  // neither word, gets the warning.
  if (isNode(kind) && !Object.hasOwn(kind, 'const')) {
    const kinds = ownValue(kind, 'enum')
    if (!Array.isArray(kinds) || kinds.length !== 1)
      findings.push(warning('__kind should pin one kind with const.', `${pointer}/properties/__kind`))
  }
  return findings
}

function partsOf(node: SchemaNode, pointer: string): ({ node: SchemaNode; pointer: string } | SchemaFinding)[] {
  // Serves lists and objects alike, since `Object.entries` gives a list's positions as names: the
  // first choice is at `#/anyOf/0`. Members that are not nodes are passed over.
  const nodesUnder = (keyword: string) =>
    Object.entries((ownValue(node, keyword) as object | undefined) ?? {}).flatMap(
      ([name, member]: [string, unknown]) =>
        isNode(member) ? [{ node: member, pointer: `${pointer}/${keyword}/${name}` }] : [],
    )
  const properties = ownValue(node, 'properties')
  const items = ownValue(node, 'items')
  // The order here is the order of the findings: properties, items, choices, then definitions. A
  // property that is no schema becomes a finding in its own place among the others.
  return [
    ...Object.entries(isNode(properties) ? properties : {}).map(([name, member]) => {
      const at = `${pointer}/properties/${name}`
      return isNode(member)
        ? { node: member, pointer: at }
        : ({ severity: 'error', pointer: at, message: `Property "${name}" is not a schema.` } as const)
    }),
    ...(isNode(items) ? [{ node: items, pointer: `${pointer}/items` }] : []),
    ...['anyOf', 'oneOf', 'allOf'].filter((keyword) => Array.isArray(ownValue(node, keyword))).flatMap(nodesUnder),
    ...['$defs', 'definitions'].filter((keyword) => isNode(ownValue(node, keyword))).flatMap(nodesUnder),
  ]
}

export const SCHEMA_PROVIDERS = [
  { id: 'openai', label: 'OpenAI' },
  { id: 'anthropic', label: 'Anthropic' },
  { id: 'google', label: 'Gemini' },
] as const

export interface ProviderFinding {
  /** A provider's id, or "structural" for all. */
  readonly provider: string
  /**
   * Only "error" leads to a rejection; any other word counts as a remark.
   */
  readonly severity: string
  readonly path: string
  readonly message: string
}

export interface ProviderVerdict {
  /**
   * Rejected with at least one error, adapted with findings but no error, accepted with none.
   */
  readonly verdict: 'accepted' | 'adapted' | 'rejected'
  readonly findings: readonly ProviderFinding[]
}

export function providerVerdicts(report: {
  readonly findings: readonly ProviderFinding[]
}): Map<string, ProviderVerdict> {
  return new Map(
    SCHEMA_PROVIDERS.map(({ id }) => {
      // A structural finding is given to all three. One structural warning alone makes each of
      // them "adapted", and one structural error makes each "rejected".
      const findings = report.findings.filter(({ provider }) => provider === id || provider === 'structural')
      const isRejected = findings.some(({ severity }) => severity === 'error')
      return [id, { verdict: isRejected ? 'rejected' : findings.length > 0 ? 'adapted' : 'accepted', findings }]
    }),
  )
}
