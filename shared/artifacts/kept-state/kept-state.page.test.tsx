/*
 * Checks in a browser that ticks kept through `useKeptState` survive what another window has
 * stored meanwhile. A scripted database answers reads from `stored` and merges patches into it,
 * while `gate` decides when a read is answered. A small component turns the stored entry `done`
 * into ticks, and each test changes `stored` as another window would.
 */
import { type SentRequest, scriptedDb } from '@quendal/data/testing/scripted-db'
import { ArtifactBlockProvider, artifactBlockKeys } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useKeptState } from './'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

const kind = 'recipe'
/**
 * The tests draw different dishes, so each works under its own block key.
 */
const dishes = ['Caldo verde', 'Açorda']

/** What the database holds for each of them. */
let stored: Record<string, unknown>
/** Holds back the answer to each read until it resolves. */
let gate: Promise<void> | undefined

beforeEach(() => {
  freshHost()
  stored = {}
  gate = undefined
  const { client } = scriptedDb(async ({ path, body }: SentRequest) => {
    if (path.endsWith('block_state_list')) {
      // The rows are made before the wait, so a read that is held back answers with what was
      // stored when it was asked, not with later patches.
      const rows = dishes.map((content) => ({ block_key: artifactBlockKeys({ kind, content }).key, state: stored }))
      await gate
      return rows
    }
    stored = { ...stored, ...(body as { p_patch: object }).p_patch }
    return { ok: true }
  })
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => 'ada' } })
})

/**
 * It stands outside of the component, so its identity is stable and the hook need not read the
 * state anew at each render. Whatever is no array counts as no ticks.
 */
const readTicks = ({ done }: Readonly<Record<string, unknown>>) => (Array.isArray(done) ? done.map(String) : [])

function Recipe() {
  const { ready, state, change } = useKeptState(readTicks)
  if (!ready) return <p>Loading</p>
  return (
    <>
      <output>{state.join(', ') || 'nothing'}</output>
      {['kale', 'potatoes'].map((item) => (
        <button
          key={item}
          type="button"
          onClick={() => change((done) => ({ done: [...done.filter((other) => other !== item), item] }))}
        >
          {item}
        </button>
      ))}
    </>
  )
}

const draw = (content: string) =>
  render(
    <ArtifactBlockProvider block={{ kind, content, messageId: MESSAGE }}>
      <Recipe />
    </ArtifactBlockProvider>,
  )
const done = page.getByRole('status')

// The press first shows on the old state, as potatoes alone. Once the held read brings kale, the
// change is applied to that, which gives kale, potatoes.
test('a press right after the look at another window keeps what was ticked there', async () => {
  await draw('Caldo verde')
  await expect.element(done).toHaveTextContent('nothing')
  stored = { done: ['kale'] }
  const slow = Promise.withResolvers<void>()
  gate = slow.promise
  window.dispatchEvent(new Event('focus'))
  await page.getByRole('button', { name: 'potatoes' }).click()
  await expect.element(done).toHaveTextContent('potatoes')
  slow.resolve()
  await expect.element(done).toHaveTextContent('kale, potatoes')
  await expect.poll(() => stored).toEqual({ done: ['kale', 'potatoes'] })
})

test('a silent service holds nobody up, and what is done meanwhile is added to what it says at last', async () => {
  stored = { done: ['kale'] }
  const slow = Promise.withResolvers<void>()
  gate = slow.promise
  // The first read hangs here, so the buttons appear only when the hook stops waiting for it. The
  // click waits for them.
  await draw('Açorda')
  await expect.element(page.getByText('Loading')).toBeVisible()
  await page.getByRole('button', { name: 'potatoes' }).click()
  slow.resolve()
  await expect.element(done).toHaveTextContent('kale, potatoes')
  await expect.poll(() => stored).toEqual({ done: ['kale', 'potatoes'] })
})
