/*
 * Types with real key presses into pages that are drawn again halfway, and checks which field has
 * the text in the end and what the page saves. One follower is set up for the whole document and
 * serves all tests, so each test takes its own elements away when it finishes. The tests type,
 * draw and type on, and followTypedRow acts in between, from its MutationObserver. Some pages here
 * use the same fields for other rows, and others replace them.
 */
import { wordsBefore } from '@quendal/kit/words-before'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { keepTypedFields } from './kept-fields'
import { followTypedRow } from './typed-rows'

/** What the page has read of rows. */
const NAMES = /Ada|Ben|Cleo/

/**
 * The follower asks this of the old row's text once a field was drawn anew. Where it is true, the
 * row's text is enough to know the field again. The customers' cards below match none of the
 * names, so there the words ahead of the field must be the same too.
 */
const namesRow = (text: string) => NAMES.test(text)
const fields = keepTypedFields(document, wordsBefore, { isRow: () => false, isRowNumber: () => false }, () => {})
followTypedRow(document, wordsBefore, namesRow, fields)

/** Who is in each row, and what is kept of them. */
type Rows = Readonly<Record<string, string>>

interface Habits {
  /**
   * A blur comes even where nothing was changed, so such a page would also save when the follower
   * takes the keyboard elsewhere, if that blur were not stopped.
   */
  readonly saves?: 'change' | 'blur'
  /** Whether it also writes into its fields, all but the one in use. */
  readonly fills?: boolean
  readonly field?: string
}

/** A page that makes its fields once, and uses them for whichever rows there are. */
function showRows(rows: Rows, { saves = 'change', fills = true, field = '<input>' }: Habits) {
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => list.remove())
  const saved: string[] = []
  let names: readonly string[] = []
  function addItem(): void {
    // Stays right as long as the item exists, because items are taken away from the end of the
    // list.
    const index = list.children.length
    const item = list.appendChild(document.createElement('li'))
    item.innerHTML = `<b></b> <span>${field}</span> <button>Save</button>`
    const input = item.querySelector('input, textarea') as HTMLInputElement
    // The name is looked up when the page saves, not when the item is made. Text left in a field
    // that has another row by then would be saved under the wrong name, which is what the tests
    // look for.
    input.addEventListener(saves, () => saved.push(`${names[index]}: ${input.value}`))
  }
  function draw(shown: Rows): void {
    names = Object.keys(shown)
    while (list.children.length < names.length) addItem()
    while (list.children.length > names.length) list.lastChild?.remove()
    for (const [index, [name, kept]] of Object.entries(shown).entries()) {
      const item = list.children[index] as Element
      const input = item.querySelector('input, textarea') as HTMLInputElement
      item.querySelector('b')?.replaceChildren(name)
      // The field in use keeps its half-typed text under the new row's name, so the follower has
      // to put things right.
      if (fills && input !== document.activeElement) input.value = kept
    }
  }
  draw(rows)
  // This list of fields is fixed at the first drawing, so fields[1] stays the second item's field
  // whichever row it shows later.
  return { saved, draw, fields: list.querySelectorAll<HTMLInputElement>('input, textarea') }
}

const BEFORE: Rows = { Ada: '70', Ben: '80' }
/**
 * Cleo is put first, so Ben goes from the second item to the third and Ada comes to the field in
 * which Ben's number is being typed.
 */
const MORE: Rows = { Cleo: '90', ...BEFORE }

// Each case has the rows before and after, all that may be saved, and the page's habits. The
// typing is in the second row each time. An empty list means that its row is gone, and the text
// with it.
test.for<[string, Rows, Rows, readonly string[], Habits?]>([
  ['a colleague’s row has come before it', BEFORE, MORE, ['Ben: 8120']],
  ['the page saves whatever is left', BEFORE, MORE, ['Ben: 8120'], { saves: 'blur' }],
  ['the page fills no field', BEFORE, MORE, ['Ben: 12'], { fills: false }],
  ['it is a number', BEFORE, MORE, ['Ben: 8012'], { field: '<input type="number">' }],
  ['it has several lines', BEFORE, MORE, ['Ben: 8120'], { field: '<textarea></textarea>' }],
  ['the rows only count', { '1 left': '', '2 left': '' }, { '0 left': '', '1 left': '' }, ['1 left: 12']],
  ['a colleague has put the row away', { ...BEFORE, Cleo: '90' }, { Ada: '70', Cleo: '90' }, []],
  ['rows differ only in numbers', { '#7': '70', '#8': '80' }, { '#9': '90', '#7': '70', '#8': '80' }, ['#8: 8120']],
  [
    'the new row differs from it in numbers alone',
    { Ada: '70', 'Ben, 8 chairs': '80' },
    { Ada: '70', 'Ben, 9 chairs': '90', 'Ben, 8 chairs': '80' },
    ['Ben, 8 chairs: 8120'],
  ],
  ['one of such rows was put away', { '#7': '70', '#8': '80', '#9': '90' }, { '#7': '70', '#9': '90' }, []],
])('what is typed in a row is saved for no other, also where %s', async ([, before, after, expected, habits = {}]) => {
  const { saved, draw, fields } = showRows(before, habits)
  const field = fields[1] as HTMLInputElement
  field.focus()
  // A number field throws at setSelectionRange. Its caret stays at the end, so 80 becomes 8012
  // there and 8120 elsewhere.
  if (field.type !== 'number') field.setSelectionRange(1, 1)
  await userEvent.keyboard('1')
  // With the caret after the 8, the field has 810 by now. The follower puts 80 back, types 810
  // into Ben's new field and sets the caret after the 1, so that the 2 makes it 8120.
  draw(after)
  await userEvent.keyboard('2{Tab}')
  // The whole list is compared, so a second save for the row that has come to the old field would
  // fail too.
  expect(saved).toEqual(expected)
})

/** A page that draws all of its rows anew, and saves what is changed in them. */
function drawAnew(field: string) {
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => list.remove())
  const [heard, saved]: [string[], string[]] = [[], []]
  const noteIn =
    (notes: string[]) =>
    ({ target }: Event) => {
      const { value, parentElement } = target as HTMLInputElement
      notes.push(`${parentElement?.querySelector('b')?.textContent}: ${value}`)
    }
  // The list listens, because its fields are replaced at each drawing and both events bubble.
  list.addEventListener('input', noteIn(heard))
  list.addEventListener('change', noteIn(saved))
  function draw(...names: readonly string[]): void {
    list.innerHTML = names.map((name) => `<li><b>${name}</b> ${field} ${field} <input type="checkbox"></li>`).join('')
  }
  // Asked for anew at each call, since the fields of an earlier drawing are no longer in the page.
  return { heard, saved, draw, fields: () => list.querySelectorAll<HTMLInputElement>('input, textarea') }
}

test.for(['<input value="80">', '<input type="number" step="0.01" value="80">', '<textarea>80</textarea>'])(
  'what is typed goes on in its own row where the page draws all fields anew: %s',
  async (field) => {
    const { heard, saved, draw, fields } = drawAnew(field)
    draw('Ada', 'Ben', 'Cleo')
    // Each row has three fields with its checkbox, so this is Ben's first. Its 80 is selected and
    // gives way to the first key.
    fields()[3]?.select()
    // Half of this number has no point yet.
    for (const key of '48.25') {
      await userEvent.keyboard(key)
      // Two drawings follow each key, and Ben's row is second in one and third in the other, so
      // its place in the list can't be what finds it.
      draw('Ada', 'Ben', 'Cleo')
      draw('Zoe', 'Ada', 'Ben', 'Cleo')
    }
    // One for each key of 48.25. When the follower types the text again, the page must not hear of
    // it, or there would be more.
    expect(heard).toHaveLength(5)
    // Also where the keyboard is on the box at the row's end.
    for (const keys of ['{Tab}', '{Tab}', '{Tab}7{Tab}']) {
      await userEvent.keyboard(keys)
      draw('Ada', 'Ben', 'Cleo')
    }
    // Tab selects all of an input, so 7 replaces its 80, but in a textarea the 80 stays behind the
    // 7.
    expect(saved).toEqual(['Ben: 48.25', expect.stringMatching(/^Cleo: 7/)])
  },
)

test('what was sent by Enter is not typed again into the field that is drawn for the next', async () => {
  const { draw, fields } = drawAnew('<input>')
  draw('Add')
  fields()[0]?.focus()
  await userEvent.keyboard('Oats')
  // Added after Oats is typed, as the first letter would use it up. The follower hears Enter
  // earlier, while capturing, and has dropped the text before this draws.
  addEventListener('keydown', () => draw('Add'), { once: true })
  await userEvent.keyboard('{Enter}Rye')
  expect(fields()[0]?.value).toBe('Rye')
})

test.for([
  ['the same customer', 'Mme Dupont', 'Moved'],
  ['the next customer', 'M. Diallo', ''],
] as const)('a note on a card that is drawn anew for %s is there only if it is about them', async ([, next, note]) => {
  const card = document.body.appendChild(document.createElement('section'))
  onTestFinished(() => card.remove())
  // The label around the field reads the same on both cards. What differs is the heading, which is
  // among the words ahead of the field.
  const draw = (name: string) => {
    card.innerHTML = `<h2>${name}</h2><label>Note <textarea></textarea></label><button>Reached</button>`
  }
  draw('Mme Dupont')
  card.querySelector('textarea')?.focus()
  await userEvent.keyboard('Moved')
  draw(next)
  await expect.poll(() => card.querySelector('textarea')?.value).toBe(note)
})

test('a search goes on where the page draws all of itself anew at each letter', async () => {
  const list = document.body.appendChild(document.createElement('section'))
  onTestFinished(() => list.remove())
  function draw(search: string): void {
    const found = ['Mill', 'Mint', 'Quay'].filter((name) => name.startsWith(search))
    // The names found change with the letters, so the text around the field is no help, and the id
    // leads to the new field.
    list.innerHTML = `<input id="search" value="${search}">${found.join(' ')}`
  }
  list.addEventListener('input', ({ target }) => draw((target as HTMLInputElement).value))
  draw('')
  list.querySelector('input')?.focus()
  await userEvent.keyboard('Min')
  // M and Mi still find Mill, so Mint stands alone only if all three letters came together in one
  // field.
  expect(list.textContent).toBe('Mint')
})
