/*
 * Runs two hooks in a browser against a made-up host: one opens content in a canvas, the other
 * reads saved artifacts. For the first, the host notes openings and drops in one array, so a test
 * sees exactly what a request was turned into. For the second, a scripted database answers from a
 * map that tests change between reads, and results are polled because they arrive later. A test
 * that needs a host registers it before it draws the hook.
 */
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { scriptedDb } from '@quendal/data/testing/scripted-db'
import { liveNotices } from '@quendal/design-system/notices'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { artifactHost } from '../artifacts/stage'
import {
  CANVAS_ITEM_UPDATED_EVENT,
  CanvasPresentationProvider,
  type OpenInCanvasRequest,
  openInCanvasInertProps,
  useOpenInCanvas,
  useSavedArtifact,
} from './'

/**
 * Both have the form of a UUID, which the opener asks of an artifactId: it hands this one on,
 * while the "x" further down becomes undefined.
 */
const ID = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'
const OTHER = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b12'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => vi.restoreAllMocks())

/** A canvas that opens everything, and notes what it was asked for. */
function hostWithCanvas(disabledReason?: string) {
  // Shared by both ways of opening and by the drop report. A push returns the new length, so each
  // of them answers true.
  const asked: unknown[] = []
  const canvas = {
    open: (content: object) => asked.push(content) > 0,
    ...{ close() {}, clear() {}, update() {}, isCanvasAvailable: true, disabledReason },
  }
  const kindRegistry = getPackageKindRegistry()
  // Only field_trip names a canvas type. With ferry the opener has to go on to the block type, and
  // without one it reports an unknown type.
  kindRegistry.registerDefinitions([{ kind: 'field_trip', artifact: { canvasType: 'map' } }, { kind: 'ferry' }])
  registerKindHost({
    kindRegistry,
    app: {
      ...artifactHost,
      useCanvas: () => canvas,
      useOpenArtifactInCanvas: () => ({
        openArtifact: async (saved: object) => asked.push(saved) > 0,
        ...{ busy: false, lastResult: null },
      }),
      reportCanvasOpenDrop: (drop) => asked.push(drop) > 0,
    },
  })
  return asked
}

// Each row holds a name, the request and the one object the host should receive. In the first, the
// title, the request's metadata and the task id end up in one metadata object. An artifactIndex of
// -1 becomes 1, while 3 stays. Text in content goes before the JSON of data. toEqual treats a key
// that is undefined like one that is absent, so a row may leave out or spell out an undefined
// title.
test.for<[string, OpenInCanvasRequest, object]>([
  [
    'a block by its type, with what the canvas is to know',
    { blockType: 'comparison_table', title: 'Boats', data: { a: 1 }, taskId: 't', metadata: { from: 'b' } },
    { type: 'comparison', data: { a: 1 }, metadata: { title: 'Boats', from: 'b', sourceTaskId: 't' } },
  ],
  [
    'a value by its kind',
    { kind: 'field_trip', blockType: 'quiz', title: 'Trip', data: [] },
    { type: 'map', data: [], metadata: { title: 'Trip' } },
  ],
  [
    'a value whose kind has no canvas by its block',
    { kind: 'ferry', blockType: 'artifact', artifactType: 'jsx', data: 'a' },
    { type: 'react', data: 'a', metadata: { title: undefined } },
  ],
  [
    'a saved artifact as that',
    { blockType: 'quiz', title: 'Rivers', data: { a: 1 }, artifactId: ID, messageId: 'm', artifactIndex: -1 },
    { canvasType: 'quiz', title: 'Rivers', content: '{"a":1}', messageId: 'm', artifactId: ID, artifactIndex: 1 },
  ],
  [
    'what is to be saved with its own text',
    { blockType: 'quiz', data: { a: 1 }, content: 'a', artifactId: 'x', artifactIndex: 3, save: true },
    { canvasType: 'quiz', title: undefined, content: 'a', artifactId: undefined, artifactIndex: 3 },
  ],
  [
    'nothing without a value',
    { blockType: 'quiz', title: 'Rivers', data: null },
    { reason: 'no-content', requested: 'Rivers', detail: 'no canvas data on this block' },
  ],
  [
    'nothing of an unknown type',
    { kind: 'ferry', data: 1 },
    { reason: 'unknown-type', requested: undefined, detail: 'no canvas type for ferry' },
  ],
])('opens %s', async ([, request, opened]) => {
  const asked = hostWithCanvas()
  const { result } = await renderHook(() => useOpenInCanvas())
  expect(result.current.available).toBe(true)
  await result.current.openInCanvas(request)
  // One entry exactly: a dropped request must not open anything as well, and an opened one must
  // not be reported as dropped.
  expect(asked).toEqual([opened])
})

test('a canvas that is off says why, whether the button is inert or not', async () => {
  const asked = hostWithCanvas('Your organization has no canvas.')
  const { result } = await renderHook(() => useOpenInCanvas())
  expect(await result.current.openInCanvas({ blockType: 'quiz', data: 1 })).toBe(false)
  // The call above has already shown the notice, and this press shows it again. Both use the same
  // key, so a single live notice is expected below.
  openInCanvasInertProps(result.current).onInertPress?.()
  expect(asked).toEqual([])
  expect(liveNotices().map(({ title, line }) => [title, line])).toEqual([
    ['Open in canvas is off here', 'Your organization has no canvas.'],
  ])
})

test('inside a canvas, and without one, nothing offers to open in it', async () => {
  const wrapper = ({ children }: { children?: ReactNode }) => (
    <CanvasPresentationProvider value={{ isNarrow: false, isFullscreen: false, width: 900, height: 600 }}>
      {children}
    </CanvasPresentationProvider>
  )
  // Drawn before the host is registered and not drawn again, so it stands for a page without a
  // canvas. The second hook has a canvas available, and only the provider around it turns the
  // offer off.
  const bare = await renderHook(() => useOpenInCanvas())
  hostWithCanvas()
  const inside = await renderHook(() => useOpenInCanvas(), { wrapper })
  expect([bare.result.current.available, inside.result.current.available]).toEqual([false, false])
})

/** The versions of saved artifacts, which a test can change. */
function hostWithItems() {
  // By artifact id: the rows to answer with, or a whole Response where the read is to fail.
  const versions = new Map<string, object[] | Response>()
  const { client, sent } = scriptedDb(({ path, query, body }) => {
    // The version history is asked for by an id in the body, a single row by an id in the query.
    // Both look into the same map, and an id that isn't there gives no rows.
    if (path.endsWith('cx_canvas_get_version_history')) {
      return versions.get((body as { p_canvas_id: string }).p_canvas_id) ?? []
    }
    const id = /id=eq\.([\w-]+)/.exec(query)?.[1] ?? ''
    return versions.get(id) ?? []
  })
  // The viewer is "ada", who is also the author of the rows that version() makes unless a test
  // says otherwise.
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => 'ada' } })
  return { versions, sent }
}

/**
 * Version 1 is the root and has no parent; later ones point to it. What is given in more replaces
 * these values.
 */
const version = (number: number, more: object = {}) => ({
  ...{ id: `${number}`, type: 'quiz', title: null, content: `Text ${number}`, version: number },
  ...{ chain_version: number, parent_canvas_id: number === 1 ? null : '1', user_id: 'ada' },
  ...more,
})

test('the newest version by its author, and no longer that of another artifact', async () => {
  const { versions } = hostWithItems()
  // Version 3 is the newest, but it is Ben's, so it doesn't count. Of the two rows with version 2,
  // the first is expected, not the one called "later".
  versions.set(ID, [version(1), version(3, { user_id: 'ben' }), version(2), version(2, { id: 'later' })])
  const { result, rerender } = await renderHook(({ id }: { id: string } = { id: ID }) => useSavedArtifact(id), {
    initialProps: { id: ID },
  })
  await expect
    .poll(() => result.current.row)
    .toEqual({ ...{ id: '2', type: 'quiz' }, version: 2, content: 'Text 2', title: null })
  await rerender({ id: OTHER })
  // Not polled on purpose: the row of the former id must be gone as soon as the new id is drawn,
  // not only when its read ends.
  expect(result.current.row).toBeNull()
  await expect.poll(() => result.current.error).toBe('This saved artifact is not available.')
})

test('it is read again when the canvas has changed it; a read that fails leaves what was there', async () => {
  const { versions } = hostWithItems()
  versions.set(ID, [version(1)])
  const { result } = await renderHook(() => useSavedArtifact(ID))
  await expect.poll(() => result.current.row?.version).toBe(1)
  const change = (detail: object) => window.dispatchEvent(new CustomEvent(CANVAS_ITEM_UPDATED_EVENT, { detail }))
  // Changed before the event goes out, since the event is what starts the next read.
  versions.set(ID, [version(1), version(2)])
  // Only latestId names the artifact that is shown; rootId is another one. A match on either has
  // to be enough.
  change({ rootId: OTHER, latestId: ID })
  await expect.poll(() => result.current.row?.version).toBe(2)
  versions.set(ID, Response.json({ message: 'The canvas rests.' }, { status: 400 }))
  change({ rootId: ID })
  await expect.poll(() => result.current.error).toContain('The canvas rests.')
  // The error stands beside the last good row, which the failed read must not clear.
  expect(result.current.row?.version).toBe(2)
})

test('an exact version is read by its id, archived or not', async () => {
  const { versions, sent } = hostWithItems()
  versions.set(ID, [version(4, { id: ID })])
  const { result } = await renderHook(() => useSavedArtifact(ID, { resolve: 'exact' }))
  await expect.poll(() => result.current.row?.version).toBe(4)
  // Looks at the queries themselves, because the scripted database ignores such a filter and would
  // return the row anyway.
  expect(sent.map(({ query }) => query).join()).not.toContain('archived')
})

test('a page without a database says so', async () => {
  // No host is registered here, so there is no client to read with, and the hook must end in an
  // error instead of waiting.
  const { result } = await renderHook(() => useSavedArtifact(ID))
  await expect.poll(() => result.current.error).toBe("This app can't read saved artifacts yet.")
})
