/*
 * Mounts BlockRenderer in a real browser page and checks what a reader gets: the words of blocks
 * without a host, JSON that is too deep or broken, blocks that stay empty, the failure card, and
 * the way edited code takes back to the message. Each test begins with a fresh host and registers
 * what it needs before it renders. Tests that put a CodeBlock into the shared slot empty it again
 * at their end, so that later ones get the package's view.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { Block, BlockRendererProps } from '../host/block'
import { BlockRenderer } from './block-renderer'
import { blockComponentSlot } from './views/by-name'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => vi.restoreAllMocks())

const nothing = () => {}

const Drawn = ({ block, ...props }: { block: Block } & Partial<BlockRendererProps>) => (
  <BlockRenderer index={0} replaceBlockContent={nothing} handleOpenEditor={nothing} {...props} block={block} />
)

// `constructor` and `__proto__` are names that plain objects inherit, so a careless lookup of a
// view by type would find something for them. The null content needs a cast, since the Block type
// doesn't allow what a server may still send.
test.for([
  [{ type: 'text', content: 'High tide **at four**' }, 'High tide at four'],
  [{ type: 'code', language: 'yaml', content: 'high: 4.1' }, "Can't show this block here"],
  [{ type: 'decision', content: 'When? <option label="Early"/>', metadata: { artifactTitle: 'Tide' } }, 'Tide'],
  [{ type: 'image', content: 'no address', alt: 'The harbour' }, 'The harbour'],
  [{ type: 'image', content: 'Waves at the pier' }, 'Waves at the pier'],
  [{ type: 'constructor', content: 'Words of an unknown type' }, 'Words of an unknown type'],
  [{ type: '__proto__', content: 'Words of another' }, 'Words of another'],
  [{ type: 'decision', content: null, metadata: { artifactTitle: 'Ebb' } } as unknown as Block, 'Ebb'],
] as const)('without a host, %o reads "%s"', async ([block, words]) => {
  await render(<Drawn block={block} />)
  await expect.element(page.getByText(words).first()).toBeVisible()
})

// The first two nest 100,000 levels deep, far more than a recursive walk can be expected to
// survive; the second never closes them. The third isn't JSON at all because of its two commas.
test.for([
  ['deep', `{"__kind":"quiz","a":${'['.repeat(100_000)}${']'.repeat(100_000)}}`],
  ['deep and cut off', '{"__kind":"quiz","a":'.repeat(100_000)],
  ['broken', '{"__kind":"quiz",,}'],
] as const)('JSON that is %s still shows', async ([, content]) => {
  registerKindHost({ unifiedBlocks: true })
  const { container } = await render(<Drawn block={{ type: 'code', language: 'json', content }} />)
  await expect.poll(() => container.textContent).toMatch(/quiz/i)
})

// Empty and missing text count alike, and so does text of blanks alone. The thinking block has
// words, yet without a host they stay hidden.
test.for([
  { type: 'text', content: '' },
  { type: 'code', content: ' \n ' },
  { type: 'thinking', content: 'Hm.' },
  { type: 'artifact' },
])('%o draws nothing', async (block) => {
  const { container } = await render(<Drawn block={block} />)
  expect(container.textContent).toBe('')
})

test('an unknown type has a card with its source, and is reported once', async () => {
  registerKindHost({ unifiedBlocks: true })
  const captured = vi.fn()
  registerKindHost({ captureError: captured })
  const block = { type: 'tide_clock', content: 'High at four' }
  // The same block is drawn twice, so that the single call expected below proves that the second
  // copy isn't reported again.
  await render([1, 2].map((key) => <Drawn key={key} block={block} />))
  await expect.element(page.getByText("Couldn't display this tide clock").first()).toBeVisible()
  await page.getByRole('button', { name: 'Show source' }).first().click()
  await expect.element(page.getByText('High at four')).toBeVisible()
  expect(captured).toHaveBeenCalledTimes(1)
})

test('an embedding’s view takes the place of the package’s, and gets the code without blank lines but with its indent', async () => {
  const seen = vi.fn()
  const replace = vi.fn()
  blockComponentSlot().blocks.CodeBlock = ({ code, onCodeChange }) => {
    seen(code)
    return (
      <button type="button" onClick={() => onCodeChange?.('    return 2')}>
        {'Change'}
      </button>
    )
  }
  // The last line ends in a space after `sail()`. It belongs to the code and stays; only the line
  // breaks around the code are taken off.
  const content = `\n\n    if tide:\n        ${'sail() '.repeat(20)}\n\n`
  await render(
    <Drawn
      block={{ type: 'code', language: 'python', content }}
      onContentChange={nothing}
      replaceBlockContent={replace}
    />,
  )
  await page.getByRole('button', { name: 'Change' }).click()
  expect(seen).toHaveBeenLastCalledWith(content.replace(/^\n+/, '').replace(/\n+$/, ''))
  // The replacement names the full old text, not the bare code that the view saw, and the two line
  // breaks on either side are put back around the new line.
  expect(replace).toHaveBeenCalledWith(content, '\n\n    return 2\n\n')
  blockComponentSlot().blocks.CodeBlock = undefined
})

test('code keeps its view while somebody writes it anew, and gains no blank lines', async () => {
  blockComponentSlot().blocks.CodeBlock = ({ code, onCodeChange }) => (
    <textarea aria-label="Code" value={code} onChange={({ target }) => onCodeChange?.(target.value)} />
  )
  let written = ''
  // Plays the part of the message: each keystroke goes through its state and comes back as new
  // block content, just as edits do in an answer.
  function Message() {
    const [content, setContent] = useState(`\nif tide:\n  ${'sail() '.repeat(20)}\n`)
    written = content
    return (
      <Drawn
        block={{ type: 'code', language: 'text', content }}
        onContentChange={nothing}
        replaceBlockContent={(_, after) => setContent(after)}
      />
    )
  }
  await render(<Message />)
  const code = page.getByLabelText('Code')
  await code.click()
  // Three rows of two cells in a fence called text are what sniffCode takes for a table. The focus
  // stays only if the same textarea remains mounted all the while.
  await userEvent.keyboard('{Control>}a{/Control}{Delete}a,b{Enter}c,d{Enter}e,f{Enter}')
  await expect.element(code).toHaveFocus()
  // The typed text ends with its own line break. With one break kept in front and one behind, that
  // makes one at the start and two at the end.
  expect(written).toBe('\na,b\nc,d\ne,f\n\n')
  blockComponentSlot().blocks.CodeBlock = undefined
})

test('code is changed only where that is written somewhere', async () => {
  const block = { type: 'code', language: 'python', content: 'high = 4.1\nlow = 0.7\nprint(high - low)' }
  const { rerender } = await render(<Drawn block={block} onContentChange={nothing} />)
  const edit = page.getByRole('button', { name: 'Edit code' })
  await expect.element(edit).toBeVisible()
  // Without onContentChange there is nowhere to write a change, so the button has to go.
  await rerender(<Drawn block={block} />)
  await expect.element(edit).not.toBeInTheDocument()
})
