/*
 * Draws the flashcards artifact in a real browser with a small set, then presses it, types at it
 * or draws it again with other props, and asks the page what shows. A card's side is read from its
 * label, and the end of its turn is awaited separately, because a turn can be reversed or pressed
 * into while it runs. Only the test about the surrounding application registers bindings of its
 * own; the others use what freshHost leaves before each test.
 */
import { pressAt } from '@quendal/design-system/layers/testing/hands'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import FlashcardsArtifact from '.'

const ARTIFACT = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

beforeEach(freshHost)

/**
 * The first card has a link on its back, a topic and a deeper card, the second has plain words
 * only. The tests rely on this order and on the set having two cards.
 */
const SET = {
  title: 'Words of the harbour',
  cards: [
    {
      front: 'Bow',
      back: 'The front, see [the plan](#plan)',
      topic: 'Ships',
      subcards: [{ front: 'Spar', back: 'Wood' }],
    },
    { front: 'Stern', back: 'The end' },
  ],
}
/**
 * The dot after the number keeps card 1 from also matching a card 10.
 */
const card = (number: number) => page.getByRole('group', { name: new RegExp(`^Flashcard ${number}\\.`) })
/**
 * Looks through the whole document, so it waits until no card is turning.
 */
const turned = () => expect.poll(() => document.querySelector('.transform-3d')).toBeNull()
/**
 * The label ends in the side, front or back. This reads it once without waiting: poll it where a
 * change is expected, and read it directly where nothing may change.
 */
const sideOf = (number: number) => card(number).element().getAttribute('aria-label')?.split(' ').at(-1)

test('cards are turned by press and key, but not by links, held keys and marked words', async () => {
  await render(<FlashcardsArtifact data={SET} />)
  await expect.element(page.getByText('(2 flashcards)')).toBeVisible()
  await expect.element(page.getByText('Bow', { exact: true })).toBeVisible()
  // The side that faces away must be inert, or the keyboard could reach its link while the front
  // shows.
  const hidden = card(1).element().querySelector<HTMLElement>('[data-flip-face=hidden]')
  expect(hidden?.inert).toBe(true)
  await expect.element(card(1)).toHaveAccessibleDescription('Bow')

  await card(1).click()
  await expect.poll(() => sideOf(1)).toBe('back')
  const link = page.getByRole('link', { name: 'the plan' })
  await expect.element(link).toBeVisible()
  await expect.element(card(1)).toHaveAccessibleDescription('The front, see the plan')
  // Keeps the page from following the link. The click still bubbles up to the card, which has to
  // leave it alone by itself.
  link.element().addEventListener('click', (event) => event.preventDefault())
  await link.click()
  ;(link.element() as HTMLElement).focus()
  // The key goes to the focused link, but its event passes the card as well, where Enter would
  // otherwise turn it.
  await userEvent.keyboard('{Enter}')
  expect(sideOf(1)).toBe('back')

  ;(card(2).element() as HTMLElement).focus()
  await userEvent.keyboard(' ')
  await expect.poll(() => sideOf(2)).toBe('back')
  // A held key sends such repeats. If this one turned the card, it would go to the front and the
  // Enter below would bring it back again, so the poll for the front shows that it was ignored.
  card(2)
    .element()
    .dispatchEvent(new KeyboardEvent('keydown', { key: ' ', repeat: true, bubbles: true }))
  // Back before the first turn has ended.
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => sideOf(2)).toBe('front')
  await turned()

  // A click made by script moves no selection, so the marked word is still marked when the card
  // hears of it. The same click turns the card once the selection is gone.
  window.getSelection()?.selectAllChildren(page.getByText('Stern').element())
  ;(card(2).element() as HTMLElement).click()
  expect(sideOf(2)).toBe('front')
  window.getSelection()?.removeAllRanges()
  ;(card(2).element() as HTMLElement).click()
  await expect.poll(() => sideOf(2)).toBe('back')
})

test('a double press turns a card, and presses nothing on its other side', async () => {
  await render(<FlashcardsArtifact data={{ cards: [{ front: 'Bow', back: '![](https://127.0.0.1:2/?secret=42)' }] }} />)
  const show = page.getByText('Show image')
  await expect.element(show).toBeInTheDocument()
  // Measured while the front still shows, so that both presses land on the spot of the button on
  // the back.
  const place = show.element().getBoundingClientRect()
  const pressedAt = performance.now()
  pressAt(place, pressedAt)
  await expect.poll(() => sideOf(1)).toBe('back')
  await turned()
  // The press is stamped 300 ms after the first, as the second half of a double press would be,
  // although the turn has already been waited for. The button still being there shows that it
  // wasn't pressed, and the side that the card didn't turn back.
  pressAt(place, pressedAt + 300)
  await expect.element(show).toBeVisible()
  expect(sideOf(1)).toBe('back')
})

test('while it arrives, the next card has a place, and a card without its back waits', async () => {
  const [first, second] = SET.cards
  // While the stream is active the artifact reads serverData alone, so the cards are handed over
  // there.
  const arriving = (...cards: readonly object[]) => <FlashcardsArtifact serverData={{ cards }} isStreamActive />
  const { rerender, container } = await render(arriving({ ...first }))
  const awaited = page.getByRole('status', { name: 'Loading next flashcard' })
  await expect.element(awaited).toBeVisible()
  // A card with only its front is enough to take the place of the placeholder. Its back then says
  // that it is loading.
  await rerender(arriving({ ...first }, { front: 'Hull' }))
  await expect.element(awaited).not.toBeInTheDocument()
  await card(2).click()
  await expect.element(page.getByText('Loading…')).toBeVisible()
  // Without isStreamActive the set has ended, so a back that is absent now will not come, and the
  // third card says so instead of loading on.
  await rerender(<FlashcardsArtifact serverData={{ cards: [first, second, { front: 'Hull' }] }} />)
  await expect.element(page.getByText('The end')).toBeVisible()
  await card(3).click()
  await expect.element(page.getByText('No answer — the response stopped early.')).toBeVisible()
  const text = JSON.stringify(SET)
  // Cuts the text just before the back of Stern. That is no valid JSON, yet both cards must be
  // counted.
  await rerender(<FlashcardsArtifact raw={text.slice(0, text.indexOf('"back":"The end'))} />)
  await expect.element(page.getByText('(2 flashcards)')).toBeVisible()
  await rerender(<FlashcardsArtifact raw="no cards" />)
  await expect.element(page.getByText('This flashcard set could not be drawn')).toBeVisible()
  // With neither text nor data there is nothing to report as unread, so nothing is drawn at all.
  await rerender(<FlashcardsArtifact />)
  expect(container.textContent).toBe('')
})

test('what the application around has: decks, windows, a canvas and a swipe deck that a link opens once', async () => {
  const open = vi.fn()
  const saveDeck = vi.fn()
  const useFlashcardDeckLink = vi.fn(() => ({ saveDeck, savingDeck: false }))
  const openArtifact = vi.fn(async () => true)
  // Read anew at each render, so the test can end the link's request by changing it and drawing
  // again.
  let isRequested = true
  registerKindHost({
    unifiedBlocks: true,
    app: {
      useFlashcardDeckLink,
      useFlashModeRequested: () => isRequested,
      flashcardWindows: () => ({ open }),
      useCanvas: () => ({ open: () => true, close() {}, clear() {}, update() {}, isCanvasAvailable: true }),
      useOpenArtifactInCanvas: () => ({ openArtifact, busy: false, lastResult: null }),
      getArtifactDef: () => ({ canvasType: 'flashcards', materializable: true }) as never,
      FlashcardFlashView: ({ cards, onClose }) => (
        <button type="button" onClick={() => (onClose as () => void)()}>{`Swipe ${(cards as object[]).length}`}</button>
      ),
    },
  })
  // Only the second set has an artifact id. A request with an id is preferred, so the deck that
  // opens has the 2 cards of this set, although the other comes first on the page.
  const both = () => (
    <>
      <FlashcardsArtifact data={{ title: 'Cards', cards: [{ front: 'Tide', back: 'Water' }] }} />
      <FlashcardsArtifact data={SET} artifactId={ARTIFACT} messageId="m" />
    </>
  )
  const { rerender } = await render(both())
  await page.getByRole('button', { name: 'Swipe 2' }).click()
  await expect.element(page.getByText('(2 flashcards)')).toBeVisible()
  await expect.element(page.getByText('1 flashcard', { exact: true })).toBeVisible()
  isRequested = false
  await rerender(both())

  await page.getByRole('button', { name: 'Open in canvas' }).first().click()
  await expect
    .poll(() => openArtifact.mock.calls)
    .toEqual([
      [expect.objectContaining({ title: 'Flashcards', artifactIndex: 1, content: expect.stringContaining('Tide') })],
    ])

  // Both sets have a first card, so card(1) would match two groups here.
  const second = page.getByRole('group', { name: /^Flashcard 1/ }).nth(1)
  await second.click()
  await expect.poll(() => second.element().getAttribute('aria-label')).toMatch(/back$/)
  await turned()
  await page.getByRole('button', { name: 'Go deeper' }).click()
  await expect
    .poll(() => open.mock.calls)
    .toMatchObject([
      [{ window: 'subcards', options: { parentFront: 'Bow', title: 'Bow · 1 card', subcards: [{ front: 'Spar' }] } }],
    ])
  await page.getByRole('button', { name: '1 deeper card' }).click()
  await expect.element(page.getByText('Spar')).toBeVisible()
  await page.getByRole('button', { name: 'Save deck' }).nth(1).click()
  await expect.poll(() => saveDeck.mock.calls).toHaveLength(1)
  expect(useFlashcardDeckLink).toHaveBeenLastCalledWith(
    expect.objectContaining({ title: 'Words of the harbour', artifactId: ARTIFACT }),
  )
})

// The window stays 1200 pixels wide while the container shrinks to 360, so the columns have to
// follow the container.
test('cards stand in one column where their own place is narrow', async () => {
  await page.viewport(1200, 800)
  const { container } = await render(<FlashcardsArtifact data={SET} />)
  const leftOf = (number: number) => card(number).element().getBoundingClientRect().left
  await expect.poll(() => leftOf(2) > leftOf(1)).toBe(true)
  container.style.width = '360px'
  await expect.poll(() => leftOf(2) === leftOf(1)).toBe(true)
})
