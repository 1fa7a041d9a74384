/*
 * Draws prose in a real browser page and checks what a reader meets there: values of kinds,
 * tables, and copy controls under pointer and keyboard. Tests that need the host's own components,
 * such as its stream or its copy buttons, register small ones before they render. Much of what
 * they look for comes late, through state, timers or loaded code, so it is polled for and not read
 * at once.
 */
import { blockFamilyRegistry, lazyFamilyComponent } from '@quendal/rich-content/blocks/families'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { lazy, type ReactNode, useState } from 'react'
import { createPortal } from 'react-dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BasicMarkdownContent } from './basic-markdown-content'

beforeEach(freshHost)

/**
 * Replacing the title gives another text of the same kind, which matters where reports are counted
 * by kind.
 */
const KIND = '{"__kind": "trip_plan", "title": "Lisbon"}'

test('the value of a kind is drawn as its kind, and told once; its source only where that is wanted', async () => {
  const captureError = vi.fn()
  registerKindHost({ captureError })
  const page = await render(
    <>
      <BasicMarkdownContent content={KIND} />
      <BasicMarkdownContent content={KIND.replace('Lisbon', 'Porto')} />
      <BasicMarkdownContent content={KIND.replace('Lisbon', 'Faro')} showSource />
      <BasicMarkdownContent content="Only words" />
    </>,
  )
  await expect.element(page.getByText('Only words')).toBeVisible()
  await expect.poll(() => page.container.textContent).toContain('"Faro"')
  // Written as source, the title would stand in its quotation marks, as "Faro" does above. Drawn
  // as a kind it has none.
  expect(page.container.textContent).not.toContain('"Lisbon"')
  // Two of the texts are drawn as their kind, but both come to the same key of surface and kind,
  // so the second is not reported. The one with showSource never gets that far.
  expect(captureError.mock.calls).toMatchObject([
    [
      {
        source: 'content-ir',
        relation: 'trip_plan',
        message: 'BasicMarkdownContent was handed kind data ("trip_plan") — rendered it as its kind instead of raw.',
      },
    ],
  ])
})

test('the host’s stream draws a kind, and what it hands back is not handed on again', async () => {
  const seen: unknown[] = []
  // Like a real stream, it gives its text to the same surface again. The gate inside finds that
  // text among those already handed on and draws its own body; otherwise the two would call each
  // other without end.
  function MarkdownStream({ content }: { content: unknown }) {
    seen.push(content)
    return <BasicMarkdownContent content={String(content)} />
  }
  registerKindHost({ app: { MarkdownStream } })
  const page = await render(<BasicMarkdownContent content={KIND} />)
  await expect.poll(() => page.container.textContent).toContain('Lisbon')
  // The bare value reaches the stream in a json fence. A set is compared, since React may draw a
  // component more than once.
  expect(new Set(seen)).toEqual(new Set([`\`\`\`json\n${KIND}\n\`\`\``]))
})

test('tables are drawn from what was parsed, and those of HTML plainly', async () => {
  const drawn: string[] = []
  const SourceTableBody = ({ markdown }: { markdown: string }) => {
    drawn.push(markdown)
    return <p>From source</p>
  }
  // Put into the registry by hand, so the test takes it out by hand at its end.
  blockFamilyRegistry().table = { load: async () => ({ SourceTableBody }) }
  // What the family is given must be exactly this, although the note and the formula before it may
  // change their length when the text is normalised.
  const table = '| a | b |\n|---|---|\n| 1 | 2 |'
  const page = await render(
    <BasicMarkdownContent
      content={`!!! note "Before"\n    \\(x\\) moves what follows\n\n${table}\n\n<table><tr><td>HTML</td></tr></table>`}
    />,
  )
  await expect.element(page.getByText('From source')).toBeVisible()
  await expect.element(page.getByRole('cell', { name: 'HTML' })).toBeVisible()
  // The HTML table must be missing here too: its cell is drawn without the family.
  expect(new Set(drawn)).toEqual(new Set([table]))
  Reflect.deleteProperty(blockFamilyRegistry(), 'table')
})

test('a text that has arrived offers its own source to be copied', async () => {
  const copied: unknown[] = []
  const CopyButtons = ({ human }: { human?: unknown }) => {
    copied.push(human)
    return <button type="button">Copy</button>
  }
  registerKindHost({ app: { CopyButtons } })
  const page = await render(<BasicMarkdownContent content={'* one'} isStreamActive />)
  await userEvent.hover(page.getByText('one'))
  // While the text arrives, neither the handlers for the pointer nor the copy corner are there.
  expect(page.getByRole('button').elements()).toHaveLength(0)
  await page.rerender(<BasicMarkdownContent content={'* one'} />)
  // The pointer was already inside when the handlers came, so it has to leave and enter again to
  // be noticed.
  await userEvent.unhover(page.getByText('one'))
  await userEvent.hover(page.getByText('one'))
  await expect.element(page.getByRole('button', { name: 'Copy' })).toBeVisible()
  // The controls get the content as it was given, not the text that was normalised for drawing.
  expect(copied[0]).toBe('* one')
  await userEvent.unhover(page.getByText('one'))
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: 'Copy', exact: true })).toHaveFocus()
})

test('copy controls whose code is still on its way get the keyboard once it is there, unless it has gone on', async () => {
  const code = Promise.withResolvers<{ default: () => ReactNode }>()
  registerKindHost({ app: { CopyButtons: lazy(() => code.promise) } })
  const page = await render(
    <>
      <BasicMarkdownContent content="one" />
      <BasicMarkdownContent content="two" />
      <button type="button">Send</button>
    </>,
  )
  await expect.element(page.getByText('two')).toBeVisible()
  await userEvent.tab()
  await userEvent.tab()
  await expect.element(page.getByText('Copy or export').nth(1)).toHaveFocus()
  code.resolve({ default: () => <button type="button">Copy</button> })
  await expect.element(page.getByRole('button', { name: 'Copy', exact: true }).nth(1)).toHaveFocus()
  expect(page.getByText('Copy or export').elements()).toHaveLength(0)
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: 'Send' })).toHaveFocus()
})

test('the copy controls can be read over the drawing that they lie on while one reads down', async () => {
  registerKindHost({ app: { CopyButtons: () => <button type="button">Copy</button> } })
  const page = await render(<BasicMarkdownContent content="one" />)
  await userEvent.hover(page.getByText('one'))
  const corner = page.getByRole('button', { name: 'Copy' }).element().parentElement
  // A background that lets the text through would be computed as rgba, such as "rgba(0, 0, 0, 0)",
  // and fail here.
  expect(corner && getComputedStyle(corner).backgroundColor).toMatch(/^rgb\(/)
})

test('a menu of the copy controls stays when it takes the pointer off the text', async () => {
  // Whether the menu is open is state of the controls, so the menu would vanish if they were taken
  // away.
  function CopyButtons() {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <button type="button" onClick={() => setOpen(true)}>
          Export
        </button>
        {isOpen && createPortal(<div style={{ position: 'fixed', inset: 0, zIndex: 2 }}>PDF</div>, document.body)}
      </>
    )
  }
  registerKindHost({ app: { CopyButtons } })
  // The controls stand 28 pixels above the text, at -top-7, and need that room to be within reach
  // of the pointer.
  const page = await render(
    <div style={{ paddingTop: 60 }}>
      <BasicMarkdownContent content="one" />
    </div>,
  )
  await userEvent.hover(page.getByText('one'))
  await page.getByRole('button', { name: 'Export' }).click()
  await userEvent.hover(page.getByText('PDF'))
  await expect.element(page.getByText('Copy or export')).not.toBeInTheDocument()
  await expect.element(page.getByText('PDF')).toBeVisible()
})

test('a family that nobody has registered says so in its place', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const Missing = lazyFamilyComponent('nobody', 'View')
  const page = await render(
    <>
      <Missing />
      <Missing />
    </>,
  )
  await expect.poll(() => page.getByText("Can't show this block here").elements().length).toBe(2)
  // Both places show the message, but the console is told once for the family. Other warnings are
  // left out of the count.
  expect(warn.mock.calls.filter(([line]) => String(line).includes('"nobody" block family'))).toHaveLength(1)
  warn.mockRestore()
})

test('the copy controls of a long text stay in reach, and cover nothing that can be pressed, nor words until the pointer comes near', async () => {
  registerKindHost({ app: { CopyButtons: () => <button type="button">Copy</button> } })
  const lines = Array.from({ length: 80 }, (_, line) => `Line ${line}.`)
  // One paragraph full of links, so that the controls can't lie over it without covering something
  // to press.
  lines[60] = '[A link](#there) '.repeat(60)
  const page = await render(
    <div data-testid="list" style={{ height: 300, overflow: 'auto' }}>
      <BasicMarkdownContent content={lines.join('\n\n')} />
    </div>,
  )
  await expect.element(page.getByText('Line 40.')).toBeInTheDocument()
  const list = page.getByTestId('list').element()
  list.scrollTop = list.scrollHeight / 2
  await userEvent.hover(list)
  // The controls are sticky within a corner as tall as the text, so they should stay inside the
  // list's box even halfway down.
  await expect
    .poll(() => {
      const copy = page.getByRole('button', { name: 'Copy', exact: true }).query()?.getBoundingClientRect()
      const { top, bottom } = list.getBoundingClientRect()
      return copy !== undefined && copy.top >= top && copy.bottom <= bottom
    })
    .toBe(true)
  const corner = page.getByRole('button', { name: 'Copy', exact: true }).element().parentElement
  const opacity = () => corner && getComputedStyle(corner).opacity
  // The pointer rests in the middle of the list, about 150 pixels below its top, which is too far
  // from the controls for them to show over words.
  await expect.poll(opacity).toBe('0')
  const { right, top } = list.getBoundingClientRect()
  // The listener sits on the element around the whole text, so the event must bubble. It reads
  // only the coordinates, so it doesn't matter which line sends it.
  const near = { clientX: right - 60, clientY: top + 60, bubbles: true }
  const comeNear = () => page.getByText('Line 40.').element().dispatchEvent(new PointerEvent('pointermove', near))
  comeNear()
  await expect.poll(opacity).toBe('1')

  // This brings the links to the top of the list, under the controls. Scrolling alone doesn't make
  // them look again, so another move of the pointer has to follow.
  page.getByRole('link').first().element().scrollIntoView()
  comeNear()
  await expect.poll(opacity).toBe('0')
})

test('the copy controls don’t lie over the first words of an Arabic text', async () => {
  registerKindHost({ app: { CopyButtons: () => <button type="button">Copy</button> } })
  const page = await render(<BasicMarkdownContent content="نص قصير" />)
  const text = page.getByText('نص قصير')
  await userEvent.hover(text)
  const copy = page.getByRole('button', { name: 'Copy', exact: true })
  await expect.element(copy).toBeVisible()
  const { left, width } = text.element().getBoundingClientRect()
  // The corner takes the direction of the text, so its end is on the left here. The whole control
  // must lie in the left half, away from where the words begin.
  expect(copy.element().getBoundingClientRect().right).toBeLessThan(left + width / 2)
})

test('the copy controls don’t lie where a text in another script begins', async () => {
  registerKindHost({ app: { CopyButtons: () => <button type="button">Copy</button> } })
  const lines = Array.from({ length: 40 }, (_, line) => `Line ${line}.`)
  // A single line from right to left begins at the right edge, just where the controls of the
  // surrounding text stand.
  lines[20] = 'فقرة قصيرة'
  const page = await render(
    // The pointer in its middle is always near the controls.
    <div data-testid="list" style={{ width: 160, height: 120, overflow: 'auto' }}>
      <BasicMarkdownContent content={lines.join('\n\n')} />
    </div>,
  )
  const list = page.getByTestId('list')
  await userEvent.hover(list)
  const copy = page.getByRole('button', { name: 'Copy', exact: true })
  await expect.element(copy).toBeInTheDocument()
  const corner = copy.element().parentElement
  const { left, top } = list.element().getBoundingClientRect()
  const middle = { clientX: left + 80, clientY: top + 60, bubbles: true }
  // The last line shows that the controls come back once the Arabic one has passed, and were not
  // hidden for good.
  for (const [text, opacity] of [
    ['Line 10.', '1'],
    ['فقرة قصيرة', '0'],
    ['Line 30.', '1'],
  ] as const) {
    const line = page.getByText(text).element()
    line.scrollIntoView()
    line.dispatchEvent(new PointerEvent('pointermove', middle))
    await expect.poll(() => corner && getComputedStyle(corner).opacity).toBe(opacity)
  }
})

test('the copy controls cover no word of the first line', async () => {
  registerKindHost({ app: { CopyButtons: () => <button type="button">Copy</button> } })
  // The text is long enough to wrap, so its first line runs up to the corner. A short one would
  // leave room beside it and prove nothing.
  const page = await render(
    <div style={{ paddingTop: 60 }}>
      <BasicMarkdownContent content={'A long line. '.repeat(40)} />
    </div>,
  )
  const text = page.getByRole('paragraph')
  await userEvent.hover(text)
  const copy = page.getByRole('button', { name: 'Copy', exact: true })
  await expect.element(copy).toBeVisible()
  expect(copy.element().getBoundingClientRect().bottom).toBeLessThanOrEqual(text.element().getBoundingClientRect().top)
})
