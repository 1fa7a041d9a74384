import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import type { Block } from '@quendal/rich-content/block'
import { useArtifactBlockState } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { blockStateHash } from '@quendal/rich-content/blocks/state'
import { BlockRenderer } from '@quendal/rich-content/renderer/block-renderer'
import { stateKeepingHost } from '@quendal/rich-content/testing/state-keeping-host'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { ArtifactProps } from '../data'
import { PACKAGE_RENDERER_LOADERS } from '../loaders'
import { artifactKinds } from '../types'
import { artifactHost } from './'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

let given: ArtifactProps
/** The states that the database holds, by the keys of their blocks. */
let stored: ReturnType<typeof stateKeepingHost>

/** Counts presses, and can add a line to its own text. */
function Counter(props: ArtifactProps) {
  given = props
  const { state, patch, loaded } = useArtifactBlockState()
  const [drafts, setDrafts] = useState(0)
  const edit = useBlockEdit()
  const pressed = Number(state?.pressed ?? 0)
  if (!loaded) return <p>Loading</p>
  return (
    <>
      <button type="button" onClick={() => patch({ pressed: pressed + 1 })}>{`Pressed ${pressed}`}</button>
      <button type="button" onClick={() => setDrafts(drafts + 1)}>{`Drafts ${drafts}`}</button>
      <button type="button" onClick={() => edit?.write(`${edit.source}\nmore`)}>
        {'Write'}
      </button>
    </>
  )
}

for (const type of ['flashcards', 'quiz', 'tasks']) {
  Object.assign(PACKAGE_RENDERER_LOADERS, { [type]: async () => ({ default: Counter }) })
}

beforeEach(() => {
  heardConsole()
  const kindRegistry = getPackageKindRegistry()
  kindRegistry.registerDefinitions(artifactKinds)
  stored = stateKeepingHost({ unifiedBlocks: true, kindRegistry, app: artifactHost })
})
afterEach(() => vi.restoreAllMocks())

const Drawn = ({ block, isStreamActive = false }: { block: Block; isStreamActive?: boolean }) => {
  const [content, setContent] = useState<string>()
  return (
    <BlockRenderer
      index={0}
      messageId={MESSAGE}
      block={{ ...block, content: content ?? block.content }}
      isStreamActive={isStreamActive}
      onContentChange={() => {}}
      replaceBlockContent={(_, next) => setContent(next)}
    />
  )
}

const button = (name: string) => page.getByRole('button', { name })

/** The first part of a quiz, as the agent service marks it. */
const partialQuiz = (content: string, value: object): Block => ({
  ...{ type: 'code', language: 'json', content, isStreamingBlock: true },
  metadata: {
    __ir_partial: {
      ...{ v: 1, engine: 'py-block-detector', seq: 1, state: 'partial', fingerprint: '' },
      root: {
        ...{ role: 'structured', kind: 'quiz_set', kindState: 'speculative', path: [], status: 'streaming' },
        ...{ residue: null, discriminator: { format: 'json', key: '__kind' }, value },
      },
    },
  },
})

const flashcards = (content: string, isStreamingBlock: boolean): Block => ({
  ...{ type: 'flashcards', content, isStreamingBlock },
})
const QUIZ = '{"__kind": "quiz_set", "title": "Rivers"}'

test.for<[string, Block, Block, Block]>([
  ['flashcards', flashcards('One', true), flashcards('One, two', true), flashcards('One, two, three', false)],
  [
    'quiz',
    partialQuiz('{"__kind": "quiz_set", "title": "R', { title: 'R' }),
    partialQuiz('{"__kind": "quiz_set", "title": "Riv', { title: 'Riv' }),
    { type: 'code', language: 'json', content: QUIZ, isStreamingBlock: false },
  ],
])(
  'what is done while a %s arrives is kept with the whole one, and nothing is taken away',
  async ([type, ...blocks]) => {
    const [first, second, whole] = blocks
    const { rerender } = await render(<Drawn block={first} isStreamActive />)
    await button('Pressed 0').click()
    await button('Drafts 0').click()
    await rerender(<Drawn block={second} isStreamActive />)
    await button('Pressed 1').click()
    expect(stored.size).toBe(0)
    await rerender(<Drawn block={whole} />)
    await expect.element(button('Pressed 2')).toBeVisible()
    await expect.element(button('Drafts 1')).toBeVisible()
    const key = `${type}:fp:${blockStateHash(whole.content)}`
    await expect.poll(() => [...stored]).toEqual([[key, { pressed: 2 }]])
  },
)

test('an edit of the text takes the state along, and nobody sees the artifact without it', async () => {
  stored.set(`flashcards:fp:${blockStateHash('One')}`, { pressed: 4 })
  const { container } = await render(<Drawn block={{ type: 'flashcards', content: 'One' }} />)
  await expect.element(button('Pressed 4')).toBeVisible()
  const seen = new Set<boolean>()
  const watcher = new MutationObserver(() => seen.add(container.textContent?.includes('Pressed 4') === true))
  watcher.observe(container, { subtree: true, childList: true, characterData: true })
  await button('Drafts 0').click()
  await button('Write').click()
  await expect.poll(() => stored.get(`flashcards:fp:${blockStateHash('One\nmore')}`)).toEqual({ pressed: 4 })
  expect([...seen]).toEqual([true])
})

test('an artifact whose text still arrives is awaited in its own shape', async () => {
  const { container } = await render(
    <Drawn block={{ type: 'quiz', content: '{"que', isStreamingBlock: true }} isStreamActive />,
  )
  await expect.poll(() => container.querySelector('[data-kind-loading]')).not.toBeNull()
})

test('a value of a kind reaches its artifact, also where the tables don’t know the kind', async () => {
  const value = { __kind: 'quiz_set', title: 'Rivers', questions: [] }
  const block: Block = { type: 'code', language: 'json', content: JSON.stringify(value) }
  await render(<Drawn block={block} />)
  await expect.element(button('Pressed 0')).toBeVisible()
  expect(given.serverData).toMatchObject({ title: 'Rivers' })
  const kinds = getPackageKindRegistry()
  kinds.requestSchema('quiz_set')
  await expect.poll(() => kinds.schemaState('quiz_set')).toBe('absent')
  await render(<Drawn block={block} />)
  await expect.poll(() => button('Pressed 0').elements().length).toBe(2)
})

test.for([
  [
    { type: 'tasks', content: '- [ ] Row' },
    { data: { content: '- [ ] Row' }, raw: '- [ ] Row' },
  ],
  [{ type: 'tasks', content: '{"__kind": "x"}', metadata: { literalCode: true } }, { data: undefined }],
  [
    { type: 'artifact', content: 'One', metadata: { artifactType: 'task', artifactId: MESSAGE } },
    { artifactId: MESSAGE },
  ],
] as const)('%j is handed %j', async ([block, props]) => {
  await render(<Drawn block={block} />)
  await expect.element(button('Pressed 0')).toBeVisible()
  expect(given).toMatchObject(props)
})
