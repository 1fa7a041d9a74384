/*
 * Runs blocks through a route binding built on a fake environment and compares the type, route and
 * server data that come out. A case says what is known of a kind, `bindingWith` turns that into
 * the environment's answers, and `blockOf` or `marked` builds a block with a finished or a still
 * arriving value. The first table covers finished values; the later tests cover arriving values,
 * replaced ones and stored ones. The two spies are shared by the whole file and are emptied before
 * each test, while a kind marked with `markKindPartialUnsafe` is not unmarked here.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { irEnvelopeFromValue } from '../envelope'
import { createIrRouteBinding, markKindPartialUnsafe, partialKindView } from './binding'
import type { IrRouteEnv, RoutableBlock, RoutableComponent, RoutableKind } from './environment'

const log = vi.spyOn(console, 'error').mockImplementation(() => {})
const reportError = vi.fn()
// `mockClear` forgets the recorded calls but keeps the silent implementation, so the exact call
// counts checked below start from zero.
beforeEach(() => {
  log.mockClear()
  reportError.mockClear()
})

/**
 * What the environment answers about a kind. An empty object does not mean that answers are
 * pending: by the defaults of `bindingWith`, the schema is loaded and the component lookup has
 * settled, both without a result.
 */
interface Known {
  readonly definition?: RoutableKind
  readonly row?: Partial<RoutableComponent>
  readonly schemaState?: string
  readonly hasSettled?: boolean
  readonly readFailed?: boolean
}

const SCHEMA = { kind: 'task', fields: { title: { type: 'string' } } } as const

function bindingWith({ definition, row, schemaState = 'loaded', hasSettled = true, readFailed = false }: Known) {
  const env: IrRouteEnv = {
    kinds: { getDefinition: () => definition, schemaState: () => schemaState },
    components: {
      // Without a row nothing resolves, while an empty row stands for an active compiled
      // `task_card`. The row is spread last, so a case overrides just the keys it names.
      resolve: () => row && { componentKey: 'task_card', resolvedBy: 'compiled', isActive: true, ...row },
      readFailedFor: () => readFailed,
      hasSettledFor: () => hasSettled,
    },
    reportError,
    platform: 'web',
  }
  // The first case of the table rests on this list: a block of an owned type must come back
  // untouched.
  return createIrRouteBinding(env, { ownedTypes: ['artifact'] })
}

const value = { __kind: 'task', title: 'a' }
/**
 * `root` is merged into the envelope's root, so a case can spoil one key, such as `kind: 5`, and
 * keep the rest valid. `more` comes last and may replace the block's type.
 */
function blockOf(root: object = {}, more: Partial<RoutableBlock> = {}): RoutableBlock {
  const envelope = irEnvelopeFromValue(value, 'task')
  return { type: 'text', metadata: { __ir: { ...envelope, root: { ...envelope.root, ...root } } }, ...more }
}

/**
 * Has the same shape as the text built from the routed block in the table test, so a change to one
 * needs the other changed too.
 */
const generic = (reason: string) => `generic_structured by generic as generic_structured, ${reason}`
const STORED = { resolvedBy: 'db', source: 'db', componentKey: 'own', hasComponentSource: true } as const

// Columns are the case name, what is known, the block, and the outcome as text. For the older
// block type, the type becomes `tasks`, the route says `compiled` and `task_card`, and the
// converter returns 1, which reads `tasks by compiled as task_card with 1`.
test.for<[string, Known, RoutableBlock, string]>([
  ['an owned type', {}, blockOf({}, { type: 'artifact' }), 'unchanged'],
  ['no envelope', {}, { type: 'text' }, 'unchanged'],
  ['an odd envelope', {}, blockOf({ kind: 5 }), 'unchanged'],
  ['a schema that is on its way', {}, blockOf({ kindState: 'pending_schema' }), 'unchanged'],
  ['a directive', {}, blockOf({ kind: 'directive_v1_view_a' }), 'orvek by directive as orvek'],
  ['nothing known yet', { schemaState: 'pending' }, blockOf(), 'unchanged'],
  ['nothing to be known', {}, blockOf(), 'unchanged'],
  ['a schema that failed', { schemaState: 'failed' }, blockOf(), generic('read-failed')],
  [
    'a wrong value still arriving',
    { definition: { schema: SCHEMA } },
    blockOf({ kindState: 'raw', status: 'streaming' }),
    'unchanged',
  ],
  ['a wrong value', { definition: { schema: SCHEMA } }, blockOf({ kindState: 'raw' }), generic('broken-instance')],
  [
    'a wrong value of an artifact',
    { definition: { schema: SCHEMA, artifact: {}, legacyBlockType: 'task_card' } },
    blockOf({ kindState: 'raw' }),
    'task_card by undefined as undefined',
  ],
  [
    'a wrong value with a stored component',
    { row: STORED },
    blockOf({ kindState: 'raw' }),
    'db_kind_component by db as own, broken-instance',
  ],
  [
    'a kind of any JSON',
    { definition: { schema: { kind: 'task', fields: {}, root: { type: 'json' } } }, row: {} },
    blockOf({ kindState: 'raw' }),
    'task_card by compiled as task_card',
  ],
  ['a stored component', { row: STORED }, blockOf(), 'db_kind_component by db as own'],
  [
    'a stored component without its code',
    { row: { ...STORED, hasComponentSource: false } },
    blockOf(),
    'own by db as own',
  ],
  [
    'an older block type',
    { definition: { legacyBlockType: 'tasks', toLegacyServerData: () => 1 }, row: {} },
    blockOf(),
    'tasks by compiled as task_card with 1',
  ],
  [
    'an older block that has its data',
    { definition: { legacyBlockType: 'tasks' } },
    blockOf({}, { type: 'tasks', serverData: 2 }),
    'unchanged',
  ],
  [
    'the generic view by name',
    { definition: {}, row: { componentKey: 'generic_structured' } },
    blockOf(),
    generic('generic-row'),
  ],
  ['a component', { row: {} }, blockOf({}, { serverData: 3 }), 'task_card by compiled as task_card'],
  ['its own component already', { row: {} }, blockOf({}, { type: 'task_card' }), 'unchanged'],
  ['a component that may still come', { definition: {}, hasSettled: false }, blockOf(), 'unchanged'],
  ['a component that is held back', { definition: {}, row: { isActive: false } }, blockOf(), generic('inactive')],
  ['a component that cannot be read', { definition: {}, readFailed: true }, blockOf(), generic('read-failed')],
  ['no component', { definition: {} }, blockOf(), generic('no-component')],
  ['the generic view already', { definition: {} }, blockOf({}, { type: 'generic_structured' }), 'unchanged'],
])('%s', ([, known, block, drawn]) => {
  const routed = bindingWith(known).applyIrKindRoute(block)
  const route = routed.metadata?.__ir_route as { by: string; key: string; reason?: string } | undefined
  // A block that was changed without a route being noted reads `by undefined as undefined`, which
  // is what the artifact case expects.
  const by = `${routed.type} by ${route?.by} as ${route?.key}${route?.reason ? `, ${route.reason}` : ''}`
  // `unchanged` demands the very same object, not an equal copy. An outcome without `with` also
  // proves that no server data is left, as for the block that arrives with 3.
  expect(routed === block ? 'unchanged' : by + (routed.serverData ? ` with ${routed.serverData}` : '')).toBe(drawn)
})

test('a stored component without its code is logged once, and reported each time', () => {
  const binding = bindingWith({ row: { ...STORED, hasComponentSource: false } })
  // No other case uses this kind, so the single log entry does not depend on what an earlier test
  // has already logged.
  binding.applyIrKindRoute(blockOf({ kind: 'sourceless' }))
  binding.applyIrKindRoute(blockOf({ kind: 'sourceless' }))
  expect([log.mock.calls.length, reportError.mock.calls.length]).toEqual([1, 2])
})

const root = {
  role: 'structured',
  kind: 'task',
  kindState: 'speculative',
  discriminator: { format: 'json', key: '__kind' },
  path: [],
  status: 'streaming',
  value: { title: 'a' },
  residue: null,
}
/**
 * `kept` stands for metadata of others, which has to survive when the partial marker is taken
 * away.
 */
const marked = (marker: object, more: Partial<RoutableBlock> = {}): RoutableBlock => ({
  type: 'text',
  metadata: { kept: 1, __ir_partial: { v: 1, engine: 'x', seq: 4, ...marker } },
  ...more,
})

test('a value that is still arriving is drawn by its own component, unless that cannot', () => {
  const block = marked({ state: 'partial', root })
  const binding = bindingWith({ row: {} })
  const render = binding.resolveProvisionalKindRender(block)
  expect(render).toMatchObject({
    kind: 'task',
    seq: 4,
    block: { type: 'task_card', metadata: { kept: 1, __ir_provisional: true } },
  })
  // `toMatchObject` lets extra keys pass, so the absence of the marker needs its own check.
  expect(render?.block.metadata).not.toHaveProperty('__ir_partial')
  expect(partialKindView(block)?.envelope.root).toEqual(root)
  expect(partialKindView(block, { streamActive: false })).toBeNull()
  // Here the converter for the older block has nothing to give for the unfinished value, so
  // nothing is drawn yet.
  const bridged = bindingWith({ definition: { legacyBlockType: 'tasks', toLegacyServerData: () => undefined } })
  expect(bridged.resolveProvisionalKindRender(block)).toBeNull()
  // The mark is set by kind and not on the binding, and the same block and binding that rendered
  // above now give null. It has to stay after those checks.
  markKindPartialUnsafe('task')
  expect(binding.resolveProvisionalKindRender(block)).toBeNull()
})

// A fence, its upper-case language tag and outer spaces are accepted. Another kind than the
// marker's, a list and cut-off JSON are not.
test.for([
  ['```JSON\n{"__kind":"task","title":"a"}\n```', true],
  [' {"__kind":"task"} ', true],
  ['{"__kind":"other"}', false],
  ['[]', false],
  ['{"__kind":"ta', false],
] as const)('a block that now holds the whole value %j is drawn: %s', ([content, isDrawn]) => {
  // This marker has no root, so the value has to be read from `content`.
  const block = marked({ state: 'superseded', kind: 'task' }, { content })
  const render = bindingWith({ row: {} }).resolveSupersededKindRender(block)
  expect(render?.block.type).toBe(isDrawn ? 'task_card' : undefined)
})

test('a stored value gives what an older block draws', () => {
  const binding = bindingWith({ definition: { toLegacyServerData: ({ root: { kind } }) => kind } })
  // The method is handed to `map` by itself, so it has to work without its `this`. The converter
  // returns the kind from the envelope's root, which shows that the stored value was wrapped
  // first; an empty kind, a list and null give null.
  expect([value, { __kind: '' }, [], null].map(binding.kindServerDataFromStoredValue)).toEqual([
    'task',
    null,
    null,
    null,
  ])
})
