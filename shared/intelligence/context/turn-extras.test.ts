/*
 * Pins what goes out with a turn: its tools, working document and other extras, the overrides for
 * a chosen model, and the host's defaults with their preview. Tables pair an input with its
 * expected wire form, mostly through `toEqual`, so an unexpected field with a value fails the
 * case. The defaults test also replaces `console.error` for a while and puts it back.
 */
import { expect, test, vi } from 'vitest'
import { configOverridesWire, type ModelChoice } from './model-choice'
import { joinToolsWire, type ToolsWire, type TurnTools, toolsWire } from './tools-wire'
import { pageToolsForPreview, withTurnDefaults } from './turn-defaults'
import { type TurnExtrasRequest, turnExtrasWire } from './turn-extras'
import type { WorkingDocument } from './working-document'

/**
 * Must have the form of a UUID, because `toolsWire` adds `tool_id` and `delegate: false` only to
 * such names.
 */
const ID = '0123abcd-0000-4000-8000-000000000001'
const registered = (name: string) => ({ kind: 'registered', name, delegate: true })
const pageTool = (name: string) => ({ name, description: 'Does it', inputSchema: { type: 'object' } })

// The second row gives one tool: the repeated `search` collapses, the page tool of that name
// yields to it, and the nameless one is skipped. In the third, `kind: 'x'` is overwritten with
// `inline`. With `replace`, the given spec `a` comes first and so beats the client tool `a`.
// Replacing with nothing still gives an empty `tools_replace`, which differs from leaving the
// field out.
test.each<[TurnTools, ToolsWire]>([
  [{}, {}],
  [
    { clientTools: ['search', 'search'], pageTools: [pageTool('search'), pageTool('')] },
    { tools: [registered('search')] },
  ],
  [
    { pageTools: [pageTool('write')], tools: { registered: [ID], inline: [{ name: 'b', kind: 'x' }] } },
    {
      tools: [
        { kind: 'inline', name: 'write', description: 'Does it', input_schema: { type: 'object' } },
        { kind: 'registered', name: ID, tool_id: ID, delegate: false },
        { kind: 'inline', name: 'b' },
      ],
    },
  ],
  [
    { clientTools: ['a'], tools: { replace: true, specs: [{ name: 'a', kind: 'own' }] } },
    { tools_replace: [{ name: 'a', kind: 'own' }] },
  ],
  [{ tools: { replace: true } }, { tools_replace: [] }],
])('the tools of %j', (tools, wire) => expect(toolsWire(tools)).toEqual(wire))

test('tools without a name are all kept when lists are joined', () => {
  const wire = { tools: [{ name: 'a' }, { x: 1 }], tools_replace: [{ x: 2 }, { tool_id: 'a' }] }
  // The replacing list is read first, so `tool_id: 'a'` claims the name and the later `name: 'a'`
  // drops out: names and ids share one set.
  expect(joinToolsWire(wire)).toEqual({ tools_replace: [{ x: 2 }, { tool_id: 'a' }, { x: 1 }] })
})

// A blank label falls back to a standard one, and an attached id puts its first eight characters
// into the key. The document with an id but a null version is expected to be immutable, while
// version 3 makes it mutable and travels as `base_version`.
test.each<[WorkingDocument, string, object]>([
  [
    { kind: 'scratchpad', content: 'Idea', label: ' ', attachedId: ID },
    'user_scratchpad_0123abcd',
    { mutable: false, label: 'My Scratchpad' },
  ],
  [{ kind: 'scratchpad', content: 'Idea', label: ' Mine ' }, 'user_scratchpad', { label: 'Mine', max_inline_chars: 0 }],
  [{ kind: 'document', content: 'A', readOnly: true, heldByHost: true }, 'working_document', { mutable: false }],
  [{ kind: 'document', content: 'A', heldByHost: true }, 'working_document', { mutable: true, persist: 'client' }],
  [
    { kind: 'document', content: 'A', id: ID, version: null },
    'working_document',
    { mutable: false, persist: 'client' },
  ],
  [
    {
      kind: 'document',
      content: 'A',
      id: ID,
      version: 3,
      materialize: { organizationId: 'o', conversationId: 'c', kind: 'note', title: 'T' },
    },
    'working_document',
    {
      mutable: true,
      persist: 'auto',
      source: {
        kind: 'working_document',
        id: ID,
        field: 'content',
        base_version: 3,
        materialize: { organization_id: 'o', conversation_id: 'c', kind: 'note', title: 'T' },
      },
    },
  ],
])('the document %j goes along as "%s"', (workingDocument, key, item) => {
  // `toMatchObject` checks just the fields that a row lists, so others may be present without
  // failing it.
  expect(turnExtrasWire({ workingDocument }).context).toMatchObject({ [key]: item })
})

test('a turn takes along what its start names, and nothing else', () => {
  const bare = { parts: [], context: {}, fields: {}, mcp: [], capabilities: [], state: {} }
  expect(turnExtrasWire({})).toEqual(bare)
  // A false `followUps`, a scope without `memory` and an empty tool list must leave no trace.
  expect(turnExtrasWire({ settings: { followUps: false, memoryScope: 'x' }, clientTools: [] })).toEqual(bare)
  const request: TurnExtrasRequest = {
    resources: [{ part: { type: 'image' } }, { fileId: 'f', reference: { kind: 'file' } }],
    settings: { followUps: true, memory: true, memoryScope: 'project', memoryOfferingId: 'unused', maxIterations: 0 },
    modelThisTurnOnly: { model: 'm' },
    clientTools: ['a'],
    pageContext: { mode: 'own', withheld: [] },
    contextSurfaces: {},
    contextPicks: [{ key: 'k' }],
    mcp: ['s', 's'],
    clientState: { light: 'on' },
  }
  // Zero iterations must survive as a real value, the doubled `s` shrinks to one, and
  // `memoryOfferingId` must not appear beside the project scope.
  expect(turnExtrasWire(request)).toEqual({
    parts: [{ type: 'image' }],
    context: { resource_file_f: { kind: 'file' } },
    fields: {
      follow_ups: true,
      memory: true,
      memory_scope: 'project',
      max_iterations: 0,
      model_this_turn_only: true,
      tools: [registered('a')],
      page_context: { mode: 'own', withheld: [] },
      context_picks: [{ key: 'k' }],
    },
    mcp: ['s'],
    capabilities: ['widget-handle'],
    state: { light: 'on' },
  })
})

const elsewhere: ModelChoice = { model: 'm', servedVia: 'own', maxOutputTokens: 4096 }

// A stored token limit of 2000 outlives the choice's 4096 when no `served_via` is stored with it.
// Stored beside `served_via: 'x'`, it gives way to 4096, or disappears if the choice brings no
// limit. The temperature stays either way.
test.each<[object | undefined, ModelChoice | null, object | undefined]>([
  [undefined, null, undefined],
  [{ max_output_tokens: 2000 }, elsewhere, { model: 'm', served_via: 'own', max_output_tokens: 2000 }],
  [{ served_via: 'x', max_output_tokens: 2000 }, elsewhere, { model: 'm', served_via: 'own', max_output_tokens: 4096 }],
  [{ served_via: 'x', max_output_tokens: 2000, temperature: 1 }, { model: 'm' }, { model: 'm', temperature: 1 }],
  [
    { max_output_tokens: 2000 },
    { model: 'm', offeringId: 'o' },
    { model: 'm', offering_id: 'o', max_output_tokens: 2000 },
  ],
])('the overrides %j with the choice %j', (overrides, choice, wire) => {
  expect(configOverridesWire(overrides as Record<string, unknown>, choice)).toEqual(wire)
})

test("the host's defaults fill in what a start leaves open", () => {
  // `toString` is here because each object inherits one, which must not pass for a value that the
  // start has set.
  const defaults = () => ({
    settings: { followUps: true, debug: 1 },
    toString: 'x',
    surfaceName: 'chat',
    tools: undefined,
  })
  const base = { settings: { followUps: false }, surfaceName: null }
  const filled = withTurnDefaults(defaults, base, {})
  expect(filled).toEqual({ settings: { followUps: false, debug: 1 }, toString: 'x', surfaceName: null })

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fail = () => {
    throw new Error('no')
  }
  // The elements are evaluated from left to right, so the failing call has logged before the count
  // is read.
  expect([withTurnDefaults(fail, base, {}), logged.mock.calls.length]).toEqual([base, 1])
  logged.mockRestore()
})

test('a preview names the tools that the page would offer, and what they may write into', () => {
  // The later `inputSchema` overrides the helper's. Of its targets, the empty string and the
  // number are filtered out, which leaves `list`.
  const write = {
    ...pageTool('apply_surface_write'),
    inputSchema: { properties: { target: { enum: ['list', '', 5] } } },
  }
  const defaults = () => ({ clientTools: ['a'], pageTools: [write], clientState: { light: 'on' } })
  expect(pageToolsForPreview(defaults, {})).toEqual({
    live_tool_names: ['a', 'apply_surface_write'],
    live_write_targets: ['list'],
    client_state: { light: 'on' },
  })
  expect(pageToolsForPreview(undefined, {})).toEqual({})
})
