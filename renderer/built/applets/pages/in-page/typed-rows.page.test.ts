import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { followTypedRow } from './typed-rows'

followTypedRow(document)

/** Who is in each row, and what is kept of them. */
type Rows = Readonly<Record<string, string>>

interface Habits {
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
    const index = list.children.length
    const item = list.appendChild(document.createElement('li'))
    item.innerHTML = `<b></b> <span>${field}</span> <button>Save</button>`
    const input = item.querySelector('input, textarea') as HTMLInputElement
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
      if (fills && input !== document.activeElement) input.value = kept
    }
  }
  draw(rows)
  return { saved, draw, fields: list.querySelectorAll<HTMLInputElement>('input, textarea') }
}

const BEFORE: Rows = { Ada: '70', Ben: '80' }
const MORE: Rows = { Cleo: '90', ...BEFORE }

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
  if (field.type !== 'number') field.setSelectionRange(1, 1)
  await userEvent.keyboard('1')
  draw(after)
  await userEvent.keyboard('2{Tab}')
  expect(saved).toEqual(expected)
})
