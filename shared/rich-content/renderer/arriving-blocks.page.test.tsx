import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockHeaderRow } from '../blocks/header/block-header-row'
import type { Block } from '../host/block'
import { BlockRenderer } from './block-renderer'
import { blockComponentSlot } from './views/by-name'

const kinds = getPackageKindRegistry()

beforeEach(() => {
  freshHost()
  heardConsole()
  kinds.registerDefinitions([{ kind: 'quiz', schema: { kind: 'quiz', fields: { title: { type: 'string' } } } }])
  kinds.registerViews({ quiz: ({ value }) => <output>{`Quiz: ${(value as { title: string }).title}`}</output> })
  registerKindHost({ kindRegistry: kinds, unifiedBlocks: true })
})
afterEach(() => vi.restoreAllMocks())

const nothing = () => {}

const Drawn = ({ block, isStreamActive = false }: { block: Block; isStreamActive?: boolean }) => (
  <BlockRenderer index={0} replaceBlockContent={nothing} {...{ block, isStreamActive }} />
)

const QUIZ = '{"__kind": "quiz", "title": "Rivers"}'
const code = (content: string, isStreamingBlock: boolean): Block => ({
  type: 'code',
  language: 'json',
  content,
  isStreamingBlock,
})

test('a value that arrives holds its place with a placeholder, never with its JSON, and is then drawn as its kind', async () => {
  const { container, rerender } = await render(<Drawn block={code('{', true)} isStreamActive />)
  for (let length = 2; length < QUIZ.length; length++) {
    await rerender(<Drawn block={code(QUIZ.slice(0, length), true)} isStreamActive />)
    const placeholder = container.querySelector('[data-kind-loading]')
    expect({ length, hasPlace: placeholder !== null, text: container.textContent?.includes('__kind') }).toEqual({
      length,
      hasPlace: true,
      text: false,
    })
  }
  await rerender(<Drawn block={code(QUIZ, false)} />)
  await expect.element(page.getByText('Quiz: Rivers')).toBeVisible()
})

test('half a map holds its place with a placeholder, and nobody reads that it can’t be shown', async () => {
  const block: Block = { type: 'visual_map', content: '{"title": "Harbour", "pla', isStreamingBlock: true }
  const { container } = await render(<Drawn block={block} isStreamActive />)
  expect(container.querySelector('[data-kind-loading=visual_map]')).not.toBeNull()
})

test('a whole value that is drawn again is not read again', async () => {
  const reads = vi.spyOn(kinds.resolver, 'get')
  const { rerender } = await render(<Drawn block={code(QUIZ.replace('Rivers', 'Seas'), false)} />)
  await expect.element(page.getByText('Quiz: Seas')).toBeVisible()
  expect(reads).toHaveBeenCalled()
  reads.mockClear()
  await rerender(<Drawn block={code(QUIZ.replace('Rivers', 'Seas'), false)} />)
  expect(reads).not.toHaveBeenCalled()
})

test('a block whose kind becomes known later has one header, as if it had been known', async () => {
  blockComponentSlot().blocks.JsonBlock = () => <BlockHeaderRow title="As JSON" />
  const content = QUIZ.replaceAll('quiz', 'regatta')
  await render(<Drawn block={code(content, false)} />)
  const labels = () => [...document.querySelectorAll('[data-block-type-label]')].map((label) => label.textContent)
  await expect.element(page.getByText('As JSON')).toBeVisible()
  kinds.registerDefinitions([{ kind: 'regatta', schema: { kind: 'regatta', fields: { title: { type: 'string' } } } }])
  kinds.registerViews({ regatta: () => <output>{'Boats'}</output> })
  await expect.element(page.getByText('Boats')).toBeVisible()
  expect(labels()).toEqual(['Regatta'])
  blockComponentSlot().blocks.JsonBlock = undefined
})

const partial = (kind: string, value: object): Block['metadata'] => ({
  __ir_partial: {
    ...{ v: 1, engine: 'py-block-detector', seq: 1, state: 'partial', fingerprint: '' },
    root: {
      ...{ role: 'structured', kind, kindState: 'speculative', path: [], status: 'streaming', residue: null },
      discriminator: { format: 'json', key: '__kind' },
      value,
    },
  },
})

test('a view that draws half a value stays for the whole one, with what was typed in it', async () => {
  kinds.registerDefinitions([{ kind: 'form', schema: { kind: 'form', fields: { title: { type: 'string' } } } }])
  kinds.registerViews({ form: ({ value }) => <input aria-label={String((value as { title: string }).title)} /> })
  const half = { ...code('{"__kind": "form", "title": "Ber', true), metadata: partial('form', { title: 'Ber' }) }
  const { rerender } = await render(<Drawn block={half} isStreamActive />)
  await page.getByLabelText('Ber', { exact: true }).fill('12')
  await expect.element(page.getByText('Still arriving').first()).toBeVisible()
  await rerender(<Drawn block={code('{"__kind": "form", "title": "Berth"}', false)} />)
  await expect.element(page.getByLabelText('Berth')).toHaveValue('12')
  expect(page.getByText('Still arriving').elements()).toEqual([])
})

test('a value that breaks off after its view has drawn a part of it keeps that, and says so once', async () => {
  kinds.registerDefinitions([{ kind: 'letter', schema: { kind: 'letter', fields: { title: { type: 'string' } } } }])
  kinds.registerViews({ letter: ({ value }) => <output>{(value as { title: string }).title}</output> })
  const content = '{"__kind": "letter", "title": "Ber'
  const half = { ...code(content, true), metadata: partial('letter', { title: 'Ber' }) }
  const { rerender } = await render(<Drawn block={half} isStreamActive />)
  await expect.element(page.getByText('Still arriving').first()).toBeVisible()
  await rerender(<Drawn block={code(content, false)} />)
  await expect.element(page.getByText('Still arriving')).not.toBeInTheDocument()
  await expect.element(page.getByText('Ber', { exact: true })).toBeVisible()
  expect(document.querySelectorAll('[data-incomplete-kind]').length).toBe(1)
})

test('a view that can’t draw half a value leaves its place to the placeholder until the value is whole', async () => {
  const Boat = ({ value }: { value: unknown }) => <output>{(value as { sails: string[] }).sails.join()}</output>
  kinds.registerDefinitions([{ kind: 'boat', schema: { kind: 'boat', fields: { sails: { type: 'string[]' } } } }])
  kinds.registerViews({ boat: Boat })
  const half = { ...code('{"__kind": "boat", ', true), metadata: partial('boat', {}) }
  const { container, rerender } = await render(<Drawn block={half} isStreamActive />)
  await expect.poll(() => container.querySelector('[data-kind-loading]')).not.toBeNull()
  await rerender(<Drawn block={code('{"__kind": "boat", "sails": ["jib"]}', false)} />)
  await expect.element(page.getByText('jib')).toBeVisible()
})
