/*
 * Runs presentations in a real browser and checks what a person meets there: keys and focus, full
 * screen, templates, the canvas, broken data and readable sizes. Most tests draw through
 * `ArtifactStageView`, as the application does, and one hands a deck straight to `SlideDeckView`.
 * `deckOf` numbers the titles, so the visible text tells which slide of which deck is shown. Much
 * settles only after layout, which is why the expectations mostly poll instead of looking once.
 */
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { CanvasPresentationProvider } from '@quendal/rich-content/canvas'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type Deck, readDeck } from './deck-data'
import { SlideDeckView } from './slide-deck-view'

// Sets the host up anew, so that bindings of one test don't reach the next. Tests that need an
// application register the host again with `app`.
beforeEach(() => {
  freshHost()
  registerKindHost({ unifiedBlocks: true })
})

/**
 * `deckOf('Tide', 2)` has the slides `Tide 1` and `Tide 2`. `more` goes into each slide, not into
 * the deck.
 */
const deckOf = (name: string, count: number, more: object = {}) => ({
  title: name,
  slides: Array.from({ length: count }, (_, index) => ({ title: `${name} ${index + 1}`, ...more })),
})
/**
 * Here `more` holds props of the stage, and as it comes after `data` it can replace that too.
 */
const deck = (data: object, more: object = {}) => <ArtifactStageView canvasType="presentation" data={data} {...more} />
const slide = (name: string) => page.getByRole('group', { name }).first()
/**
 * Exact, because names are otherwise matched by part: `Go to slide 3` would find slide 30 as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

test('arrow keys turn the deck that has the focus, else the one last used, and never while somebody writes', async () => {
  // The decks share one page and one key listener, so each key press must turn one of them at
  // most.
  const decks = (
    <>
      <div>{deck(deckOf('Tide', 3))}</div>
      <div>{deck(deckOf('Wind', 3))}</div>
      <input aria-label="Note" />
    </>
  )
  await render(decks)
  await expect.element(page.getByText('Tide 1')).toBeVisible()
  await expect.element(page.getByText('Wind 1')).toBeInTheDocument()
  // Nothing has the focus, and none was used: the first in view.
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByText('Tide 2')).toBeVisible()
  ;(button('Next').nth(1).element() as HTMLElement).focus()
  // Three steps to the right stop at the third slide, one to the left gives the second. The arrow
  // with Alt belongs to the browser and must not count, or the deck would be back at the first.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowLeft}{Alt>}{ArrowLeft}{/Alt}')
  await expect.element(page.getByText('Wind 2')).toBeInTheDocument()
  ;(document.activeElement as HTMLElement).blur()
  // Nothing has the focus now, but Wind had it last. It turns, although Tide stands higher on the
  // page.
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByText('Wind 1')).toBeInTheDocument()
  await page.getByLabelText('Note').click()
  await userEvent.keyboard('{ArrowRight}')
  // Both decks stay where they were, since the arrow belonged to the text field.
  await expect.element(page.getByText('Tide 2')).toBeInTheDocument()
  await expect.element(page.getByText('Wind 1')).toBeInTheDocument()
})

test('full screen goes on by the space bar and a presenter’s remote control, which elsewhere scroll', async () => {
  await render(<KindFullScreen title="Tide">{deck(deckOf('Tide', 4))}</KindFullScreen>)
  await expect.element(page.getByText('Tide 1')).toBeVisible()
  ;(button('Next').element() as HTMLElement).focus()
  // Only the arrow counts here. If PageDown turned the deck too, it would stand at the third
  // slide.
  await userEvent.keyboard('{PageDown}{ArrowRight}')
  await expect.element(slide('Slide 2 of 4')).toBeVisible()

  await button('Full screen').click()
  // The space bar works by pressing the button that has the focus, so full screen has to put the
  // focus on Next first.
  await expect.element(button('Next')).toHaveFocus()
  await userEvent.keyboard(' ')
  await expect.element(slide('Slide 3 of 4')).toBeVisible()
  await userEvent.keyboard('{PageDown}')
  await expect.element(slide('Slide 4 of 4')).toBeVisible()
  await userEvent.keyboard('{PageUp}')
  await expect.element(slide('Slide 3 of 4')).toBeVisible()
})

test('whoever walks to the last slide by Enter stays on the button', async () => {
  await render(deck(deckOf('Tide', 3)))
  await expect.element(page.getByText('Tide 1')).toBeVisible()
  ;(button('Next').element() as HTMLElement).focus()
  // Two presses reach the last slide. The third has nowhere to go, and must not cost the button
  // its focus.
  for (const _ of [1, 2, 3]) await userEvent.keyboard('{Enter}')
  await expect.element(slide('Slide 3 of 3')).toBeVisible()
  await expect.element(button('Next')).toHaveFocus()
})

test('a template is only a look, and the canvas is given the whole deck', async () => {
  const open = vi.fn((_: Readonly<Record<string, unknown>>) => true)
  registerKindHost({
    unifiedBlocks: true,
    app: {
      useCanvas: () => ({ open, close() {}, clear() {}, update() {}, isCanvasAvailable: true }),
      getArtifactDef: () => ({ canvasType: 'presentation', materializable: false }),
      // Prints the deck it is given into an `<output>`, whose role is `status`. `saved` reads it
      // there.
      SaveToPresentationsButton: ({ deck: saved }) => <output>{JSON.stringify(saved)}</output>,
    },
  })
  // The accent is the deck's own, so the test can tell a changed template from a replaced theme.
  const data = {
    ...deckOf('Tide', 2),
    theme: { preset: 'classic', accentColor: '#FF0000' },
    slideSize: { preset: '4:3' },
  }
  await render(deck(data))
  await page.getByRole('button', { name: /^Theme/ }).click()
  await page.getByRole('menuitem', { name: /^Midnight/ }).click()
  // Looks the slide up on each poll, as the style changes only once the choice is drawn.
  const surface = () => (slide('Slide 1 of 2').element() as HTMLElement).style.colorScheme
  await expect.poll(surface).toBe('dark')
  const saved = () => page.getByRole('status').element().textContent
  // The saved deck names the chosen template and keeps its own accent.
  await expect.poll(saved).toContain('"theme":{"preset":"midnight","accentColor":"#FF0000"}')
  ;(button('Open Canvas').element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  // The canvas gets the data as it was written, still with `classic`, although Midnight is chosen
  // at this moment.
  await expect.poll(() => open.mock.calls).toMatchObject([[{ type: 'presentation', data }]])
  await page.getByRole('button', { name: /^Theme/ }).click()
  await page.getByRole('menuitem', { name: "Reset to deck's theme" }).click()
  // Classic is a light template, so the slide turns light again once the choice is taken back.
  await expect.poll(surface).toBe('light')
})

test('in a canvas 200 slides draw as they come into view, and one photo is asked for each prompt', async () => {
  // The picture is a data address, so nothing is loaded from the network.
  const resolveSlideImage = vi.fn(async () => ({ url: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=', credit: 'Ada' }))
  registerKindHost({ unifiedBlocks: true, app: { resolveSlideImage } })
  // The 200 slides share one prompt, with spaces around it that have to be gone when the
  // application is asked.
  const data = deckOf('Tide', 200, { layout: 'image', extra: { imagePrompt: ' a quay ' } })
  // The width is given twice, to the box and to the canvas context, and the two have to agree.
  const inCanvas = (width: number, more: object = {}) => (
    <div style={{ width, height: 500 }}>
      <CanvasPresentationProvider value={{ isNarrow: false, isFullscreen: false, width, height: 500 }}>
        {deck(data, { mode: 'canvas', ...more })}
      </CanvasPresentationProvider>
    </div>
  )
  const { container, rerender } = await render(inCanvas(800))
  const thumbnails = () => container.querySelectorAll('nav [data-slide-drawing]').length
  await expect.poll(thumbnails).toBeGreaterThan(2)
  // More than 2 shows that the strip draws at all, fewer than 20 that it leaves out what is far
  // from view.
  expect(thumbnails()).toBeLessThan(20)
  await expect.element(page.getByText('Photo: Ada / Unsplash').first()).toBeInTheDocument()
  // One call for 200 slides, with the prompt trimmed.
  expect(resolveSlideImage.mock.calls).toEqual([['a quay']])
  expect(container.querySelector('[data-slide-thumbnails=side]')).not.toBeNull()
  await page.getByRole('navigation').getByRole('button', { name: 'Go to slide 3', exact: true }).click()
  await expect.element(slide('Slide 3 of 200')).toBeVisible()
  await rerender(inCanvas(600))
  // At 800 the thumbnails stand at the side, at 600 they move below the slide.
  expect(container.querySelector('[data-slide-thumbnails=below]')).not.toBeNull()
})

// The kept index may not fit the deck any more. 7 of 3 slides shows the last, -2 the first. An
// empty deck still draws, and counts `1 / 0`.
test.for([
  [7, 3, 'Slide 3 of 3', '3 / 3'],
  [-2, 3, 'Slide 1 of 3', '1 / 3'],
  [1, 0, 'Slide 1 of 0', '1 / 0'],
] as const)('a deck that was left at index %i and now has %i slides', async ([currentSlide, count, name, counter]) => {
  const onCurrentSlide = vi.fn()
  const shrunk = readDeck(deckOf('Tide', count)) as Deck
  await render(<SlideDeckView deck={shrunk} {...{ currentSlide, onCurrentSlide }} />)
  await expect.element(slide(name)).toBeInTheDocument()
  await expect.element(page.getByText(counter)).toBeVisible()
  // The key pushes further towards the end at which the deck already stands, so no change may be
  // reported.
  await userEvent.keyboard(currentSlide < 0 ? '{ArrowLeft}' : '{ArrowRight}')
  expect(onCurrentSlide).not.toHaveBeenCalled()
})

test('a text is awaited, and shown when it can’t be read', async () => {
  const raw = JSON.stringify(deckOf('Tide', 1))
  // `data` has to be undefined, so that the presentation is read from `raw`.
  const { rerender, container } = await render(deck({}, { data: undefined, raw, isStreamActive: true }))
  await expect.element(page.getByText('Initializing Orvek...')).toBeVisible()
  await rerender(deck({}, { data: undefined, raw }))
  await expect.element(page.getByText('Tide 1')).toBeVisible()
  // The last 20 characters are exactly the third slide and the closing brackets. What came before
  // them is still shown.
  const brokenOff = JSON.stringify(deckOf('Wind', 3)).slice(0, -20)
  await rerender(deck({}, { data: undefined, raw: brokenOff }))
  await expect.element(page.getByText('Wind 1')).toBeVisible()
  // The cut falls inside the key `slides`, so there is no list to draw and the text is shown as
  // unreadable.
  await rerender(deck({}, { data: undefined, raw: raw.slice(0, 20) }))
  await expect.element(page.getByText('This presentation could not be drawn')).toBeVisible()
  // A blank text is nothing to complain about, so the place stays empty.
  await rerender(deck({}, { data: undefined, raw: ' ' }))
  await expect.poll(() => container.textContent).toBe('')
})

test('in a narrow answer a slide is higher, and its texts can still be read', async () => {
  const { container } = await render(<div style={{ width: 288 }}>{deck(deckOf('Tide', 1))}</div>)
  const stage = () => container.querySelector<HTMLElement>('[data-slide-scale]')?.dataset
  // 384 × 0.75 fills the 288 pixels, and the slide becomes 405 high. A full stage of 960 would
  // have to shrink to 0.3.
  await expect.poll(stage).toMatchObject({ slideStage: '384x540', slideScale: '0.750' })
})

test('a large text size makes the slide and its texts larger', async () => {
  const root = document.documentElement
  // The size is set on the root of the page, which all tests share, so it has to be taken back
  // even when this one fails.
  onTestFinished(() => void root.style.removeProperty('font-size'))
  const heightOf = (element: Element) => element.getBoundingClientRect().height
  await render(<div style={{ width: 880 }}>{deck(deckOf('Tide', 1))}</div>)
  const title = page.getByText('Tide 1')
  await expect.element(title).toBeVisible()
  const usual = heightOf(title.element())
  root.style.fontSize = '200%'
  // Twice the text size has to give clearly more than half as much again. The exact factor is left
  // open.
  await expect.poll(() => heightOf(title.element())).toBeGreaterThan(usual * 1.5)
})

test('two bullets fill the height of their slide', async () => {
  const slides = [{ title: 'Tide', bullets: ['It comes', 'It goes'] }]
  const { container } = await render(<div style={{ width: 880 }}>{deck({ title: 'Sea', slides })}</div>)
  await expect.element(page.getByText('It goes')).toBeVisible()
  // A missing element counts as 0. Then 0 / 0 is NaN, which is greater than nothing, so the poll
  // goes on until the slide is drawn.
  const heightOf = (selector: string) => container.querySelector(selector)?.getBoundingClientRect().height ?? 0
  await expect.poll(() => heightOf('[data-slide-drawing] ul') / heightOf('[data-slide-drawing]')).toBeGreaterThan(0.6)
  // Measures the first bullet only. It has to take more than a quarter of the list, so the height
  // goes to the bullets and not just to the list around them.
  expect(heightOf('[data-slide-drawing] li')).toBeGreaterThan(heightOf('[data-slide-drawing] ul') / 4)
})
