/*
 * Renders `RichContent` and `RichContentInline` in a browser page and checks what is visible
 * before and after the code and the host arrive. Each test begins with a fresh host and a newly
 * recorded console. It then sets up the host it needs, often with a loader held open by a promise,
 * and only then renders, so that the waiting state can be looked at before the promise is
 * resolved. Other tests follow options down to the levels, let a level throw, or count style
 * sheets.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'
import { useCodeHeader, useCodeTheme } from '@quendal/rich-content/code/code-options'
import { useSyntaxOptions } from '@quendal/rich-content/contexts'
import { useImagePolicy, useTrustedImages } from '@quendal/rich-content/contexts/image-policy'
import { announceHostLoader, registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RichContent, type RichContentProps } from './rich-content'
import { RichContentInline } from './rich-content-inline'

let heard: ReturnType<typeof heardConsole>

beforeEach(() => {
  freshHost()
  heard = heardConsole()
})
afterEach(() => void vi.restoreAllMocks())

/** The spans of a text, once it is drawn. */
async function spansOf(source: string, props: Partial<RichContentProps> = {}): Promise<string> {
  const { container } = await render(<RichContent level="inline" source={source} {...props} />)
  // Until the mark of waiting is gone the face holds the raw source, so reading it sooner would
  // compare the wrong text. A plain title never has the mark and passes at once.
  await expect.poll(() => container.querySelector('[data-rich-content-host-loading]')).toBeNull()
  const face = container.querySelector('[data-rich-content="inline"]')
  // Classes and directions are left out and the mark of a block shrinks to a star: `<span
  // data-rc-block="" class="rc-inline-p">` reads `<span*>`. Where no face is drawn, as for a
  // source of spaces, the answer is empty.
  return face?.innerHTML.replace(/ (?:class|dir)="[^"]*"/g, '').replace(/ data-rc-block=""/g, '*') ?? ''
}

describe('within a line', () => {
  // A row holds a name, a source, more props and the HTML in the short form of `spansOf`. Line
  // breaks between blocks are part of it. The gap and the thick rule have no star, because
  // `Paragraph` draws them as bare spans.
  test.for<[string, string, Partial<RichContentProps>, string]>([
    ['a plain title', 'Tides: 50% done', {}, '<span*>Tides: 50% done</span>'],
    ['markup', 'At **noon**', {}, '<span*>At <strong>noon</strong></span>'],
    [
      'blocks',
      '# Tides\n\n- high\n- low',
      {},
      '<span*>Tides</span>\n<span*>\n<span>high</span>\n<span>low</span>\n</span>',
    ],
    ['a gap', 'a\n\n&nbsp;\n\n**b**', {}, '<span*>a</span>\n<span></span>\n<span*><strong>b</strong></span>'],
    ['a thick rule', 'a\n\n===', {}, '<span*>a</span>\n<span role="separator"></span>'],
    ['a cell', 'high \\| low', { gfmCell: true }, '<span*>high | low</span>'],
    [
      'a link in a button',
      '[Tides](https://tides.example)',
      { links: 'text' },
      '<span*><span data-rc-link-text="">Tides</span></span>',
    ],
    [
      'a value of a kind',
      '{"__kind":"quiz_set","title":"Tides"}',
      {},
      '<span*><strong>Tides</strong> · Quiz Set</span>',
    ],
    ['nothing but spaces', '  ', {}, ''],
  ])('%s', async ([, source, props, html]) => {
    expect(await spansOf(source, props)).toBe(html)
  })

  test('it stands in a paragraph while the host loads, with the text there at once', async () => {
    // Held open, so that the raw text can be seen before the host is there.
    const loaded = Promise.withResolvers<void>()
    announceHostLoader({ load: () => loaded.promise })
    await render(
      <p>
        <RichContent level="inline" source="High *water*" density="compact" variant="reading" />
      </p>,
    )
    await expect.element(page.getByText('High *water*')).toBeVisible()
    loaded.resolve()
    await expect.element(page.getByText('High water')).toBeVisible()
    expect(page.getByRole('emphasis').elements().length).toBe(1)
    // Both looks were asked for above, but they are `div` boxes and mustn't turn up within a line.
    expect(document.querySelector('[data-rc-density], [data-rc-variant]')).toBeNull()
    // React reports a `div` inside a `p` as an error in development, so silence also shows that
    // the nesting was valid.
    expect(heard.error).toEqual([])
  })

  test('a stray sign is escaped and told once', async () => {
    const text = 'Costs $$ and a lot of words that are no formula at all, as anybody can see. $$ So there.'
    const { container, rerender } = await render(<RichContentInline source={text} />)
    await expect.poll(() => heard.error.length).toBe(1)
    // Zero-width spaces are taken out first, since escaping may add them; a reader sees the text
    // unchanged.
    expect(container.textContent?.replaceAll('\u200b', '')).toBe(text)
    // Another class draws the component again with the same source. The list below must still hold
    // exactly one entry, so the report wasn't repeated.
    await rerender(<RichContentInline source={text} className="again" />)
    expect(heard.error).toEqual([expect.stringContaining('Malformed math delimiters')])
  })

  test('a title is plain where it can be, and else becomes rich in place', async () => {
    const { container } = await render(
      <>
        <InlineTitle text="From $5 a day" />
        <InlineTitle text="The *best* tides" />
      </>,
    )
    await expect.element(page.getByText('The best tides')).toBeVisible()
    // The first title is a bare text node without any element around it, and it stayed so while
    // the second became rich.
    expect(container.firstChild?.nodeType).toBe(Node.TEXT_NODE)
  })
})

describe('as a body of text', () => {
  test('the text is there at once, and becomes rich when the host has come', async () => {
    const loaded = Promise.withResolvers<void>()
    announceHostLoader({ load: () => loaded.promise })
    // Together with `isStreaming` this lets the plain text stop before a block that is still open.
    registerKindHost({ unifiedBlocks: true })
    const text = 'High *water*\n```ts\nlet a'
    await render(
      <>
        <RichContent level="full" source={text} isStreaming className="arriving" />
        <RichContent level="standard" source={text} className="whole" />
      </>,
    )
    const shown = (name: string) => document.querySelector(`.${name}`)?.textContent
    // The fence never closes. The growing text is cut before it, while the other, which isn't
    // streaming, shows its whole source.
    expect([shown('arriving'), shown('whole')]).toEqual(['High *water*\n', text])
    loaded.resolve()
    await expect.poll(() => document.querySelectorAll('em').length).toBe(2)
  })

  test('options reach what is inside, and only at their levels', async () => {
    const seen: Record<string, unknown> = {}
    // Makes a level that draws nothing and notes under its name which options reach it through the
    // contexts.
    const see = (name: string) =>
      function Seen() {
        const { math, dataImages } = useSyntaxOptions()
        seen[name] = [math, dataImages, useCodeTheme(), useCodeHeader(), useImagePolicy(), useTrustedImages()]
        return null
      }
    registerKindHost({ StandardLevel: see('standard'), FullLevel: see('full') })
    const options = { math: false, dataImages: 'allow', codeTheme: 'github-dark', codeHeader: 'compact' } as const
    await render(
      <>
        <RichContent level="standard" source="*a*" {...options} remoteImages="always" headingAnchors={false} />
        <RichContent level="full" source="*a*" {...options} />
      </>,
    )
    // `math` and `dataImages` were given to both, but `Options` hands them on only below `full`,
    // which keeps `true` and `false`. The code options reach both. Only the first asked for remote
    // images, hence the last value.
    expect(seen).toEqual({
      standard: [false, true, 'github-dark', 'compact', 'other', true],
      full: [true, false, 'github-dark', 'compact', 'other', false],
    })
  })

  test('a renderer of the host that throws leaves its text, and the page around it', async () => {
    // The error comes while rendering, so the boundary inside `RichContent` catches it and draws
    // the plain text.
    registerKindHost({
      FullLevel: () => {
        throw new Error('Bug')
      },
    })
    await render(
      <>
        <input aria-label="Note" defaultValue="typed" />
        <RichContent level="full" source="High *water*" />
      </>,
    )
    await expect.element(page.getByText('High *water*')).toBeVisible()
    // After a failure nothing is on its way, so the plain text must not claim to be waiting.
    expect(document.querySelector('[data-rich-content-host-loading]')).toBeNull()
    await expect.element(page.getByRole('textbox', { name: 'Note' })).toHaveValue('typed')
  })

  test('many texts of one look share its style sheet', async () => {
    const { container } = await render(
      [1, 2, 3].map((key) => <RichContent key={key} level="full" density="compact" variant="reading" source="*a*" />),
    )
    // The selector follows the nesting: `Options` puts the compact box around the level, and the
    // level puts the reading box around its answer.
    await expect
      .poll(() => container.querySelectorAll('[data-rc-density="compact"] [data-rc-variant="reading"] em').length)
      .toBe(3)
    // Three texts with two looks render six `style` elements, of which React keeps one for each
    // `href`: two.
    expect(document.querySelectorAll('style[data-href^="rich-content-"]').length).toBe(2)
  })
})

test('a thousand plain titles wait for nothing and add no style', async () => {
  // This loader never ends, so a title that waited for the host would keep its mark for good.
  announceHostLoader({ load: () => new Promise(() => {}) })
  const styles = () => document.querySelectorAll('style, link[rel="stylesheet"]').length
  // Sheets of earlier tests may still be in the page, so only the difference counts.
  const before = styles()
  const { container } = await render(
    Array.from({ length: 1000 }, (_, index) => `Title ${index}`).map((title) => (
      <RichContent key={title} level="inline" source={title} density="compact" />
    )),
  )
  // Read without polling: all titles have to be there with the first draw.
  expect(container.querySelectorAll('[data-rich-content="inline"]').length).toBe(1000)
  // `density` adds no sheet here, because a plain inline title returns before `Options` is
  // reached.
  expect([container.querySelector('[data-rich-content-host-loading]'), styles()]).toEqual([null, before])
})
