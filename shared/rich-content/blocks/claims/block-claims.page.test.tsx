/*
 * Checks in a real browser page how views inside one block share what only one of them may show,
 * and how an artifact's state is keyed and changed. The claim tests draw several views under one
 * provider, then take some away to see who holds the claim next. The state tests go through the
 * public hook, once with the package's own keeper and once with a keeper put into the global slot.
 */
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { type ReactNode, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { BlockHeaderRow } from '../header/block-header-row'
import { blockStateHash } from '../state'
import {
  ArtifactBlockProvider,
  artifactBlockKeys,
  artifactBlockStateSlot,
  useArtifactBlockState,
} from './artifact-block-state'
import { BlockHostProvider, useBlockActions } from './block-actions'
import { BlockKindLabelProvider, useBlockLabelPending } from './block-label'

beforeEach(freshHost)

/**
 * Leaving out claims passes undefined, which the hook's default turns into true, so a view claims
 * unless it is told not to.
 */
function View({ name, claims, children }: { name: string; claims?: boolean; children?: ReactNode }) {
  const { actions, selected } = useBlockActions(claims)
  return (
    <section aria-label={name} data-selected={selected}>
      {actions}
      {children}
    </section>
  )
}

test('of several views the one that was drawn first shows the host’s actions, until it goes', async () => {
  const heard: boolean[] = []
  const Block = ({ isWhole = true }: { isWhole?: boolean }) => (
    <BlockHostProvider renderActions={() => 'Pin'} selected onClaimedChange={(isClaimed) => heard.push(isClaimed)}>
      <View name="never" claims={false} />
      {isWhole && <View name="outer">{<View name="inner" />}</View>}
      <View name="last" />
    </BlockHostProvider>
  )
  const { container, rerender } = await render(<Block />)
  const holders = () => [...container.querySelectorAll('[data-selected=true]')].map((view) => view.ariaLabel)
  // Numbers are taken while drawing, parents first: if "never" has 1, then outer has 2, inner 3
  // and last 4. Inner's layout effect claims before outer's, yet the lowest claiming number, 2,
  // owns the actions.
  expect(holders()).toEqual(['outer'])
  await rerender(<Block isWhole={false} />)
  expect(holders()).toEqual(['last'])
  // The provider's first layout effect still sees no owner, hence false. Outer's claim then gives
  // true, and the move to last gives true again, since the effect runs whenever the owner changes.
  expect(heard).toEqual([false, true, true])
})

test('actions that throw take nothing of the block along', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const Broken = (): never => {
    throw new Error('Bug')
  }
  // Two ways to fail: the first renderActions throws when it is called, the second returns an
  // element that throws when React draws it. Both have to end in the boundary around the actions,
  // not in the view.
  const { container } = await render(
    [Broken, () => <Broken />].map((renderActions, index) => (
      <BlockHostProvider key={String(index)} renderActions={renderActions}>
        <View name="table">Tides</View>
      </BlockHostProvider>
    )),
  )
  expect(container.textContent).toBe('TidesTides')
  vi.restoreAllMocks()
})

test('the first header of a block says its type, and whoever else would say it is told', async () => {
  const Pending = () => <output>{String(useBlockLabelPending())}</output>
  const Block = ({ headers }: { headers: readonly string[] }) => (
    <BlockKindLabelProvider kind="tasks">
      {headers.map((title) => (
        <BlockHeaderRow key={title} title={title} />
      ))}
      <Pending />
    </BlockKindLabelProvider>
  )
  const { container, rerender } = await render(<Block headers={[]} />)
  const texts = () => [...container.querySelectorAll('[data-block-header], output')].map((part) => part.textContent)
  expect(texts()).toEqual(['false'])
  await rerender(<Block headers={['Moving', 'Kitchen']} />)
  expect(texts()).toEqual(['MovingTask list', 'Kitchen', 'true'])
  // With its headers gone the block has no owner, but an earlier claim is remembered, so the
  // answer stays true where the first draw, before any claim, settled on false.
  await rerender(<Block headers={[]} />)
  expect(texts()).toEqual(['true'])
})

test('an artifact’s key is its kind and a hash of its content', () => {
  // The doubled "Seas" gives one stray key, and "Rivers" gives none because it equals the block's
  // own key.
  const block = { kind: 'quiz_set', content: 'Rivers', strayContents: ['Seas', 'Rivers', 'Seas'] }
  expect(artifactBlockKeys(block)).toEqual({
    key: `quiz_set:fp:${blockStateHash('Rivers')}`,
    strayKeys: [`quiz_set:fp:${blockStateHash('Seas')}`],
  })
  // Missing content is hashed as null, and this holds that hash equal to the one for the text
  // "null".
  expect(artifactBlockKeys({}).key).toBe(`artifact:fp:${blockStateHash('null')}`)
})

test('of two changes between two draws both stay; null removes an entry', async () => {
  function Cards() {
    const { state, patch, hosted, loaded } = useArtifactBlockState()
    // Both patches run before React draws again. The second must build on the first's result, not
    // on the drawn state, or only the second entry would be left.
    const turnTwo = () => {
      patch({ first: true })
      patch({ second: true })
    }
    return (
      <>
        <output>{JSON.stringify({ state, hosted, loaded })}</output>
        <button type="button" onClick={turnTwo}>
          {'Turn two'}
        </button>
        <button type="button" onClick={() => patch({ first: null, second: null })}>
          {'Turn back'}
        </button>
      </>
    )
  }
  await render(
    <ArtifactBlockProvider block={{ kind: 'flashcard_set', content: 'Rivers' }}>
      <Cards />
    </ArtifactBlockProvider>,
  )
  const shown = page.getByRole('status')
  await page.getByRole('button', { name: 'Turn two' }).click()
  await expect.element(shown).toHaveTextContent('{"state":{"first":true,"second":true},"hosted":false,"loaded":true}')
  await page.getByRole('button', { name: 'Turn back' }).click()
  // Once the last entry is removed the hook gives undefined for the state, and JSON.stringify
  // leaves that member out.
  await expect.element(shown).toHaveTextContent('{"hosted":false,"loaded":true}')
})

test('an embedding’s own keeper of these states serves the views that come after it', async () => {
  const kept = { state: { turned: 3 }, loaded: true, patch: vi.fn(), saveError: null, hosted: true }
  artifactBlockStateSlot().hook = () => useState(kept)[0]
  const { result } = await renderHook(() => useArtifactBlockState({ block: 1 }))
  expect(result.current).toBe(kept)
  // The slot is global, so a hook left in it would also serve views drawn later.
  artifactBlockStateSlot().hook = null
})
