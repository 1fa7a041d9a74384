/*
 * Checks flashcard printing from raw card data to finished HTML, mostly by calling flashcardsPage
 * and searching the string it returns. Numbered decks make the order of cards on a sheet readable,
 * and readDeck is called directly for ranges and for the ways a card may be written. The last test
 * goes through toPrintHtml, the way into a larger page.
 */
import { expect, test } from 'vitest'
import { flashcardsPrinter } from '.'
import { readDeck } from './deck'
import { flashcardsPage } from './flashcards-printer'

/** Cards whose sides read "1" and "-1". */
const deckOf = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ front: `${index + 1}`, back: `-${index + 1}` }))

/** The texts of each sheet, "" for an empty card. */
function sheetsOf(format: string, count: number): string[] {
  const { html } = flashcardsPage(deckOf(count), format)
  // The piece before the first sheet holds the head and the buttons, so it is dropped; the split
  // into cards below does the same within a sheet.
  const sheets = html.split(/<div class="(?:page|page-6up|avery-page)">/).slice(1)
  return sheets.map((sheet) =>
    sheet
      .split(/<div class="(?:cell|cell-6|avery-card)">/)
      .slice(1)
      .map((card) => />(-?\d+)</.exec(card)?.[1] ?? '')
      .join(' '),
  )
}

// Duplex backs swap places within each row of two, so that each lies behind its front once the
// paper is turned: 1 2 3 4 is backed by -2 -1 -4 -3. With 7 cards the empty eighth place moves
// too, which gives the double space before -7. Avery sheets have one column, so nothing is
// swapped.
test.for([
  ['landscape-duplex', 7, ['1 2 3 4', '-2 -1 -4 -3', '5 6 7 ', '-6 -5  -7']],
  ['landscape-stacked', 7, ['1 2 3 4', '5 6 7 ', '-1 -2 -3 -4', '-5 -6 -7 ']],
  ['portrait-6up-duplex', 6, ['1 2 3 4 5 6', '-2 -1 -4 -3 -6 -5']],
  ['avery-5388', 4, ['1 2 3', '-1 -2 -3', '4  ', '-4  ']],
] as const)('the sheets of %s for %d cards', ([format, count, sheets]) => {
  expect(sheetsOf(format, count)).toEqual(sheets)
})

// An end below 1 or NaN counts as not set, reversed ends are put in order, and an end past the
// deck is clamped. From 99 to 0 thus becomes 10 to 10: 99 is clamped, and the unset end is the
// last card.
test.for([
  [0, 0, [1, 10]],
  [5, 3, [3, 5]],
  [8, 99, [8, 10]],
  [Number.NaN, 2, [1, 2]],
  [99, 0, [10, 10]],
] as const)('from %d to %d', ([fromCard, toCard, ends]) => {
  const { cards } = readDeck(deckOf(10), { fromCard, toCard })
  expect([cards[0]?.number, cards.at(-1)?.number]).toEqual(ends)
})

test('cards name their sides in several ways, and what is no card is left out', () => {
  const cards = [
    { term: 'a', definition: 'b' },
    { question: 'c', answer: 'd' },
    { front: 'e' },
    { back: 'f' },
    null,
    { front: 'g', frontImageUrl: '/h.png', backImageUrl: 'https://a.test/i.png' },
  ]
  const deck = readDeck({ cards, title: ' ' })
  expect([deck.title, deck.cards.map(({ front, back }) => `${front.text}${back.text}`)]).toEqual([
    'Flashcards',
    ['ab', 'cd', 'e', 'g'],
  ])
  // Index 3 is the sixth card written, since the one with only a back and the null were dropped.
  // Its front has no picture because /h.png is not an http or https address.
  expect([deck.cards[3]?.front.picture, deck.cards[3]?.back.picture]).toEqual([
    undefined,
    { url: 'https://a.test/i.png', alt: '' },
  ])
})

// Two marked lines of three reach the share of 0.6 (2 against 1.8), so the unmarked c becomes an
// item as well. One of two does not (1 against 1.2). The run of 121 letters is one over the limit
// for long text.
test.for([
  ['- a\n- b\nc', 'card-list', '<ul><li>a</li><li>b</li><li>c</li></ul>'],
  ['- a\nb', 'multiline', '- a<br>b'],
  ['a'.repeat(121), 'multiline', 'a'.repeat(121)],
  ['<img src=x onerror=alert(1)>', 'card-text-inner', '&lt;img src=x onerror=alert(1)&gt;'],
] as const)('the back %j', ([back, lastClass, html]) => {
  const { html: page } = flashcardsPage([{ front: 'a', back }], 'landscape-duplex', { lightBackText: true })
  expect(page).toContain(`${lastClass}" style="color: #777">${html}</div>`)
})

test('every format prints, and an empty deck says so', () => {
  const data = {
    title: 'A <deck>',
    cards: [{ front: 'Question', back: 'Answer', backImageUrl: 'https://a.test/"x.png' }],
  }
  for (const { id } of flashcardsPrinter.variants) {
    const { html } = flashcardsPage(data, id)
    expect(html).toContain('<title>A &lt;deck&gt;')
    // The search is case-sensitive, and headings count too: the front-only heading may say
    // "answers", but "Answer" in it would fail here.
    expect([id, html.includes('Question'), html.includes('Answer')]).toEqual([
      id,
      id !== 'back-only',
      id !== 'front-only',
    ])
    expect(html).not.toContain('undefined')
  }
  expect(flashcardsPage(data, 'cut-cards').html).toContain('src="https://a.test/&quot;x.png"')
  expect(flashcardsPage(data, 'cut-cards', { showImages: false }).html).not.toContain('<img')
  expect(flashcardsPage({}).html).toContain('No flashcard data available to print.')
})

test('later pages of cut-out cards say which cards they hold', () => {
  // Cards 3 to 8 make groups of four and two, and the second is named by places in the whole deck.
  expect(flashcardsPage(deckOf(8), 'cut-cards', { fromCard: 3 }).html).toContain('>Cards 7–8</p>')
})

test('in a larger page, sheets of a fixed size show both sides', async () => {
  const both = await flashcardsPrinter.toPrintHtml(deckOf(1), 'both-sides')
  expect(await flashcardsPrinter.toPrintHtml(deckOf(1), 'avery-5388')).toEqual(both)
  expect(await flashcardsPrinter.toPrintHtml([])).toBeUndefined()
})
